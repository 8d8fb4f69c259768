using System.Text;
using System.Text.RegularExpressions;
using Kelvarin.Game.NpcChat;
using NetMsg.App;

namespace Kelvarin.Game;

/// <summary>
/// The wish app: a robot that types on a console and offers two numbered answers. The first active mission with a talk of its own decides
/// what it talks about. Nothing of it is stored, so each visit begins anew.
/// </summary>
[WindowOf(AppType.WishMission, IsQuick = true)]
public sealed partial class WishManager : AppWindow
{
    [Stored] Button _backBtn;
    [Stored] ScrollView _scrollRect;
    [Stored] Label _upperText, _lowerText;
    [Stored, Child<Label>(0)] SceneObject _offlineObj;
    [Stored, Child<Button>(0), Child<Button>(1)] SceneObject _btnParent;

    readonly StringBuilder _dialogCache = new(100);

    /// <summary>The markup in <see cref="_dialogCache"/>, which takes no time to type.</summary>
    int _markupLength;
    string _treeName = "";
    DialogueTree _curDialogueTree = null!;

    /// <summary>The line to say next or, while the answers are shown, the choice that they belong to. 0 when the talk has ended.</summary>
    int _curDialogId;

    protected override Button BackButton => _backBtn;

    WishCfg Cfg => Helper.getCfg<WishCfg>(this);

    public override void Initialize()
    {
        for (int i = 0; i < 2; i++)
        {
            int answer = i;
            _btnParent.GetChildComponent<Button>(i)!.Clicked.Add(() => OnAnswer(answer));
        }
        _offlineObj.GetChildComponent<Label>(0)!.Text = string.Format(Cfg.OfflineFmt, Cfg.RobotName);
    }

    public override async CoroutineTask CheckSynchronized(App app)
    {
        var missions = Helper.getCfg<WishMissionCfgs>(this);
        var active = await Player.Current.WishMission.GetTasksAsync();
        _treeName = active.Select(id => missions[id]?.Tree).FirstOrDefault(tree => !string.IsNullOrEmpty(tree)) ?? Cfg.IdleDialogName;
    }

    public override void OnRefresh(App app)
    {
        var player = Player.Current;
        _upperText.Text = string.Format(Cfg.UpperContent, player.PlayerId, player.AppSets.SystemLevel).TrimEnd();
        _lowerText.Text = "";
        _dialogCache.Clear();
        _markupLength = 0;
        _btnParent.IsActive = _offlineObj.IsActive = false;
        _curDialogueTree = DialogueTree.Load(_treeName, this);
        _curDialogId = _curDialogueTree.InitialId;
        DisplayNewDialog();
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        _lowerText.KillTweens();
    }

    /// <summary>A call has interrupted the typing.</summary>
    public override void OnResume()
    {
        base.OnResume();
        if (_backBtn.IsInteractable) return;
        Write("");
        OnRobotTypeEnd();
    }

    /// <summary>Types the robot's next line and the answers to it.</summary>
    void DisplayNewDialog()
    {
        int before = _dialogCache.Length - _markupLength;
        if (_curDialogueTree.Item(_curDialogId) is Say line)
        {
            _dialogCache.AppendFormat(null, Cfg.ThemeFmt, Cfg.RobotName, line.Content).Append('\n');
            _curDialogId = line.NextId;
        }
        if (_curDialogueTree.Item(_curDialogId) is Branch choice)
        {
            _dialogCache.Append(Cfg.ChoiceColorHeader)
                .Append(Cfg.ChoiceZeroHeader).Append(FmtChoice(choice.Branches1.Choise)).Append('\n')
                .Append(Cfg.ChoiceOneHeader).Append(FmtChoice(choice.Branches2.Choise)).Append('\n')
                .Append(Cfg.ChoiceColorTailer);
            _markupLength += Cfg.ChoiceColorHeader.Length + Cfg.ChoiceColorTailer.Length;
        }

        SetTyping(true);
        float length = _dialogCache.Length - _markupLength;
        _lowerText.TypeTo(_dialogCache.ToString(), length / Cfg.TypeSpeed)
            .OnUpdate(ScrollToEnd)
            .OnComplete(OnRobotTypeEnd)
            .GoTo(before / Cfg.TypeSpeed)
            .Play();
    }

    /// <summary>Breaks an answer into lines that begin below its first character.</summary>
    string FmtChoice(string answer)
    {
        string indent = "\n" + new string(' ', Cfg.ChoiceZeroHeader.Length);
        return string.Join(indent, Regex.Matches(answer, Cfg.ChoiceWidthRegex).Select(part => part.Value));
    }

    void OnRobotTypeEnd()
    {
        SetTyping(false);
        bool hasEnded = _curDialogId == 0;
        (_offlineObj.IsActive, _btnParent.IsActive) = (hasEnded, !hasEnded);
        if (hasEnded) return;
        string prompt = string.Format(Cfg.AnswerHeaderFmt, Player.Current.PlayerId);
        Log.Info(prompt);
        Write(prompt);
    }

    void OnAnswer(int answer)
    {
        if (_curDialogueTree.Item(_curDialogId) is not Branch choice) return;
        _btnParent.IsActive = false;
        Write(string.Format(Cfg.AnswerFmt, answer) + "\n");
        _curDialogId = choice.GetNextId(answer);
        DisplayNewDialog();
    }

    void Write(string text)
    {
        _lowerText.Text = _dialogCache.Append(text).ToString();
        ScrollToEnd();
    }

    void ScrollToEnd()
    {
        _scrollRect.Content!.ForceLayout();
        _scrollRect.VerticalNormalizedPosition = 0;
    }

    /// <summary>Nobody leaves in the middle of a line.</summary>
    void SetTyping(bool isTyping) => _backBtn.Interactable = !isTyping;
}
