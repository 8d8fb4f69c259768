/*
 * Runs the choice of targets for one active skill, from Display to Complete or Cancel. BeginChoser
 * works through the skill's chosers in order: it adds the choser's parameter, clears the board's
 * marks and executes the choser, and the ShowSelect overloads put the candidates on screen.
 * Selections arrive through the On...Select methods, which test the kind of the current choser
 * before Pick stores the candidate. A set _card marks a running choice; both endings clear it
 * through Close and then let UseSkillOperator offer the next waiting card. The picks stay in
 * Parameters until they are read.
 */
using NetMsg.CardBattle;
using Script.UI.CardBattle.Agents.Contexts;
using Script.UI.CardBattle.Servers.Battlefields;
using Script.UI.CardBattle.Servers.Skills;

namespace Kelvarin.Game;

/// <summary>Aims a skill: shows the candidates of one choice after the other and collects the picks.</summary>
public sealed partial class SkillSelectOprator : Operator, ISkillSelector
{
    /// <summary>The board positions at which the row and column buttons are placed.</summary>
    static readonly int[] _rowPositions = [2, 3, 8, 9], _colPositions = [0, 2, 4];

    /// <summary>
    /// The index in each array is the row or column that a click reports and that a choser's
    /// candidates refer to, so the order of the stored buttons matters.
    /// </summary>
    [Stored] RowButton[] _rowSelectBtns = [];
    [Stored] Button[] _colSelectBtns = [];
    [Stored] BoardRenderer _boardRenderer;

    /// <summary>For each <see cref="Camp"/>, the vertical anchor (X) and the height (Y) of a column button.</summary>
    [Stored] List<Vector2> _columnPos = [];
    [Stored] Button _cancelButton;
    [Stored] Label _promptText, _skillText, _cancelText;

    /// <summary>Shown while a skill is aimed that is lost when the choice is cancelled.</summary>
    [Stored] Label _lastChanceText;

    List<ActiveSkillChoser> _chosers = [];
    List<SkillParameter> _parameters = [];
    Card? _card;
    int _choserIndex = -1, _choserAmount = -1;

    public bool IsComplete { get; private set; }

    public bool IsSelecting => _card is not null;

    /// <summary>
    /// Hands the list over and leaves a new empty one behind, so a second read yields nothing and
    /// later picks can't change what the caller got.
    /// </summary>
    public List<SkillParameter> Parameters
    {
        get
        {
            (var parameters, _parameters) = (_parameters, []);
            return parameters;
        }
    }

    /// <summary>
    /// Tests IsSelecting first because the list and the index outlive the choice, and before the
    /// first choice the index is -1, which would throw.
    /// </summary>
    ActiveSkillChoser? Choser => IsSelecting ? _chosers[_choserIndex] : null;

    protected override void OnCreate()
    {
        _cancelButton.Clicked.Add(Cancel);
        foreach (var (row, button) in _rowSelectBtns.Index()) button.Clicked.Add(() => Agent.Handle(new ClickRow(row)));
        foreach (var (column, button) in _colSelectBtns.Index()) button.Clicked.Add(() => Agent.Handle(new ClickColumn(column)));
    }

    public void Display(Card card)
    {
        Object.IsActive = true;
        _card = card;
        IsComplete = false;
        _parameters = [];
        _chosers = ((ActiveSkill)card.Skill).GetChoser();
        _skillText.Text = card.Skill.Cfg.Describe;
        _lastChanceText.Object.IsActive = UseSkillOperator.IsEntrySkill(card);
        _lastChanceText.Text = Manager.StrCfg.BattleEntrySkillHint;
        _cancelText.Text = UseSkillOperator.CancelTextOf(card);
        _boardRenderer.HideCaption();
        Manager.ReturnButton.Interactable = false;
        BeginChoser(0);
    }

    public void ShowSelect(ActiveSkillCardChoser choser)
    {
        ShowPrompt(Manager.StrCfg.BattleChooseCard);
        MarkCards(choser);
    }

    public void ShowSelect(ActiveSkillFieldChoser choser)
    {
        ShowPrompt(Manager.StrCfg.BattleChooseField);
        foreach (int position in choser.Fields) _boardRenderer[position].ShowCanChose(true);
    }

    public void ShowSelect(ActiveSkillRowChoser choser)
    {
        ShowPrompt(Manager.StrCfg.BattleChooseRow);
        foreach (int row in choser.Rows)
        {
            // The button is moved onto the field listed for its row, so row 0 goes to board
            // position 2 and row 3 to position 9.
            _rowSelectBtns[row].Transform.Position = _boardRenderer[_rowPositions[row]].Transform.Position;
            _rowSelectBtns[row].Object.IsActive = true;
        }
    }

    public void ShowSelect(ActiveSkillColumnChoser choser)
    {
        ShowPrompt(Manager.StrCfg.BattleChooseColumn);
        var extent = _columnPos[(int)choser.Camp];
        foreach (int column in choser.Columns)
        {
            var rect = _colSelectBtns[column].Object.Rect!;
            rect.AnchorMin = rect.AnchorMin with { Y = extent.X };
            rect.AnchorMax = rect.AnchorMax with { Y = extent.X };
            rect.Height = extent.Y;
            rect.Position = rect.Position with { X = _boardRenderer[_colPositions[column]].Transform.Position.X };
            rect.Object.IsActive = true;
        }
    }

    public void OnFieldSelect(int position)
    {
        if (Choser is not (ActiveSkillCardChoser or ActiveSkillFieldChoser)) return;
        // The rules may know of a mark that the screen hasn't shown yet.
        if (((ActiveSkill)_card!.Skill).WouldMarkTwice(position)) FlyTip.Refuse(Manager.StrCfg.RepeatMarkHint);
        else Pick(position);
    }

    public void OnRowSelect(int row)
    {
        if (Choser is ActiveSkillRowChoser) Pick(row);
    }

    public void OnColumnSelect(int column)
    {
        if (Choser is ActiveSkillColumnChoser) Pick(column);
    }

    public void Cancel()
    {
        if (!IsSelecting) return;
        // Close has to come before DisplayNext: while IsSelecting is true,
        // UseSkillOperator.Display puts a waiting card back into its queue, and the loop in
        // DisplayNext would never end.
        Close();
        Agent.CancelUseSkill();
        Manager.BattleRenderer.UseSkillOperator.DisplayNext();
    }

    public override void ForceClose() => Cancel();

    protected override void OnFrame()
    {
        if (_card is null) return;
        // The deadline, or the end of the battle, reaches the rules before its event is shown.
        if (!UseSkillOperator.CanUse(_card)) Cancel();
        else if (Choser is ActiveSkillCardChoser choser) MarkCards(choser);
    }

    /// <summary>A card that was played a moment ago is marked as soon as it has a view.</summary>
    void MarkCards(ActiveSkillCardChoser choser)
    {
        foreach (int position in choser.Fields)
        {
            if (_boardRenderer[position] is { Card: not null, State: not FieldRenderer.StateType.Chose } field) field.ShowCanChose(true);
        }
    }

    void BeginChoser(int index)
    {
        _choserIndex = index;
        _choserAmount = _chosers[index].Number;
        // The parameter is added before Execute so that Pick finds the current step's at the end
        // of the list. ResetState also comes first, or it would wipe the candidates that Execute
        // has shown.
        _parameters.Add(_chosers[index].MakeSkillParameter());
        ResetState();
        _chosers[index].Execute(this);
    }

    void Pick(int candidate)
    {
        var choser = _chosers[_choserIndex];
        if (!choser.Candidates.Contains(candidate)) return;
        choser.Picks(_parameters[^1])!.Add(candidate);
        // With Number 2, the first pick leaves 1 and waits, and the second leaves 0 and starts the
        // next choser or completes the skill. A candidate outside the list has already been
        // ignored and costs nothing.
        if (--_choserAmount > 0) return;
        if (_choserIndex + 1 < _chosers.Count) BeginChoser(_choserIndex + 1);
        else Complete();
    }

    void Complete()
    {
        IsComplete = true;
        // The position is read now because Close clears _card. The spent card must also leave
        // HideRecord beforehand, since Close runs the glow checks before it empties that list.
        var spent = _boardRenderer[_card!.Field.Position].Card;
        var offer = Manager.BattleRenderer.UseSkillOperator;
        offer.HideRecord.RemoveAll(card => card == spent);
        Close();
        offer.DisplayNext();
    }

    void Close()
    {
        _card = null;
        Object.IsActive = false;
        foreach (var field in _boardRenderer) field.TriggerSkillGlowCheck();
        Manager.BattleRenderer.UseSkillOperator.HideRecord.Clear();
        Manager.ReturnButton.Interactable = true;
    }

    void ResetState()
    {
        foreach (var button in _rowSelectBtns) button.Object.IsActive = false;
        foreach (var button in _colSelectBtns) button.Object.IsActive = false;
        foreach (var field in _boardRenderer) field.ShowNone();
    }

    void ShowPrompt(string prompt)
    {
        var texts = Manager.StrCfg;
        // Without candidates the prompt gives way to the no-target text. Steps are counted from 1:
        // the second of three chosers passes 2 and 3 to the format, and a single choser shows the
        // bare prompt.
        if (_chosers[_choserIndex].Candidates.Count == 0) prompt = texts.BattleNoTarget;
        _promptText.Text = _chosers.Count > 1 ? string.Format(texts.BattleChooseStep, prompt, _choserIndex + 1, _chosers.Count) : prompt;
    }
}
