using System.Collections;
using Kelvarin.Engine;
using Kelvarin.Game;
using Script.UI.CardBattle.Agents;

namespace Kelvarin.Desktop.Drive;

/// <summary>Plays a card battle with the mouse, choosing its moves by what the screen shows.</summary>
sealed class BattlePlaySteps(Driver driver)
{
    /// <summary>Seconds to wait for the computer's turn and two fights.</summary>
    const double TurnTimeout = 120;

    static BattleRenderer Screen => CardBattleManager.Current.BattleRenderer;

    static Agent Agent => CardBattleManager.Agent;

    PointerSteps Pointer => driver.Steps<PointerSteps>();

    [Step("wait my turn", "until the battle waits for the player's move, or is over")]
    public IEnumerable WaitForTurn() => driver.Until(() =>
        Screen.IsOver || (Screen.IsIdle && Screen.ViewTarget.IsInTurn) ? null : $"the screen is at {Screen.RenderAction?.GetType().Name}",
        TurnTimeout);

    [Step("expect hand COUNT", "until the player's hand shows this many cards")]
    public Condition HasHand(int count) => () => Screen.ViewTarget.Hands.Count == count ? null : $"it has {Screen.ViewTarget.Hands.Count}";

    [Step("expect field NAME STATE", "until this board position is in the state None, Chose, Skill or DragIn")]
    public Condition IsInState(string name, FieldRenderer.StateType state) =>
        () => Field(name).State == state ? null : $"its state is {Field(name).State}";

    [Step("expect field NAME holds SKIN", "until this board position shows this card; 0 for none")]
    public Condition Holds(string name, int skinId) =>
        () => (Field(name).Card?.SkinId ?? 0) == skinId ? null : $"it holds {Field(name).Card?.SkinId ?? 0}";

    [Step("play turn", "drags every card that fits onto the board, uses the skills that are ready, and ends the turn")]
    public IEnumerable PlayTurn()
    {
        HashSet<FieldCardRenderer> tried = [];
        yield return WaitForTurn();
        while (!Screen.IsOver && NextMove(tried) is { } move)
        {
            yield return move;
            yield return WaitForTurn();
        }
        if (Screen.IsOver) yield break;
        yield return Pointer.Tap("_endTrun");
        yield return driver.Until(() => Screen.ViewTarget.IsInTurn && !Screen.IsOver ? "the turn goes on" : null);
    }

    [Step("play battle", "plays turns until the battle is over")]
    public IEnumerable PlayBattle()
    {
        while (!Screen.IsOver) yield return PlayTurn();
    }

    static FieldRenderer Field(string name) =>
        Screen.BoardRenderer.FirstOrDefault(field => field.Object.Name == name) ?? throw new StepException($"the board has no {name}");

    /// <param name="tried">The cards whose skill was opened in this turn.</param>
    IEnumerable? NextMove(HashSet<FieldCardRenderer> tried)
    {
        if (Screen.UseSkillOperator.Object.IsActive) return UseSkill();
        foreach (var field in Screen.BoardRenderer)
        {
            if (field.State == FieldRenderer.StateType.Skill && tried.Add(field.Card!)) return Pointer.Tap(field.Object.Name);
        }
        var viewer = Agent.GetViewTarget();
        var free = Screen.BoardRenderer.Where(field =>
            field.PlayerId == viewer.PlayerId && field is { Card: null, Operator.CanPlayCard: true });
        // Where no card stands opposite, the crystal is open to attack.
        var place = free.MinBy(field => Screen.BoardRenderer.Count(other => other.Card is not null && ColumnOf(other) == ColumnOf(field)));
        var affordable = Screen.ViewTarget.Hands.Index().Where(card => card.Item.Cfg.Price <= viewer.Stamina).ToList();
        if (place is null || affordable.Count == 0) return null;
        return Play(affordable.MaxBy(card => card.Item.Cfg.Attack).Index, place);
    }

    static int ColumnOf(FieldRenderer field) => Agent.Server.Board[field.Position].PositionToColumn();

    IEnumerable Play(int handIndex, FieldRenderer place)
    {
        yield return Pointer.Drag($"hand{handIndex}", place.Object.Name);
        yield return driver.Until(() => place.Card is null && !Screen.IsOver ? $"the card didn't arrive on {place.Object.Name}" : null);
    }

    /// <summary>Aims at the opponent's side where it can, and cancels if there is no target.</summary>
    IEnumerable UseSkill()
    {
        yield return Pointer.Tap("_confirm");
        var selector = Screen.SkillSelectOprator;
        ulong before = Agent.Server.StateHash;
        bool isCancelled = false;
        while (selector.IsSelecting)
        {
            var lanes = selector.Object.Children.Where(lane => lane.IsActive && lane.Get<Button>() is not null);
            var fields = Screen.BoardRenderer
                .Where(field => field.State == FieldRenderer.StateType.Chose && !(Agent.IsMarkCardSkill() && field.Card?.Buffs.Count > 0))
                .OrderBy(field => field.PlayerId == Agent.ViewTargetId);
            var target = lanes.Concat(fields.Select(field => field.Object)).FirstOrDefault();
            isCancelled = target is null;
            yield return Pointer.Tap(target?.Name ?? "_cancelButton");
        }
        // The game server may take a moment, and the skill may change the hand.
        if (!isCancelled) yield return driver.Until(() => Agent.Server.StateHash == before ? "the skill had no effect" : null);
    }
}
