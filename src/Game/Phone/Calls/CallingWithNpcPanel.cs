using Kelvarin.Game.NpcChat;

namespace Kelvarin.Game;

/// <summary>
/// A call with a story character: a dialogue graph whose lines are spoken. Each step is stored as soon as it is over, so a call that is cut
/// short goes on from there when the player dials the number. A choice repeats the line that asks for it.
/// </summary>
public sealed partial class CallingWithNpcPanel : ConversationFrame
{
    const float PauseAfterLine = 0.5f, PauseAfterChoice = 1, EndSeconds = 1.5f, TurnSeconds = 0.5f;

    /// <summary>The angles of the answer area: below the screen, and upright.</summary>
    const float Resting = 180, Upright = 360;

    [Stored] public Label Times, PhoneText;

    /// <summary>Swings in from below while there is something to choose.</summary>
    [Stored] public RectTransform AnswerRT;
    [Stored] public ChooseButton LeftChose, RightChose;
    [Stored] Button _hangUpBtn;
    [Stored] PlayerHead _head;

    /// <summary>The waves beside the character's head.</summary>
    [Stored] SceneObject _speaking;

    readonly ActionAwaiter<(string Text, int NextId)> _actionAwaiter = new();
    readonly TimerValueRef _timer = new();
    FreeUsedList<DialogVoiceItem> _npcFuList = null!;
    FreeUsedList<TextDialogItem> _textFuList = null!;
    NpcInfo _npcInfo = null!;
    DialogueTree _content = null!;
    IDialogueNode? _node;

    protected override Label Clock => Times;

    /// <summary>Goes on where the character's talk stands.</summary>
    public void CallingWith(NpcInfo npcInfo)
    {
        (_npcInfo, _content) = (npcInfo, DialogueTree.Load(npcInfo.Tree, AssetRoot));
        GoTo(_content.Resume(npcInfo.NodeId));
        Show();
    }

    void GoTo(int nodeId)
    {
        _node = _content.Item(nodeId);
        if (_node is Say) _npcInfo.NodeId = nodeId;
        else if (_node is not Branch) Player.Current.Chat.EndCall(_npcInfo, _node is ChatProcessCheck { CheckId: var next } ? next : 0);
    }

    protected override void OnCreate()
    {
        _npcFuList = this.CreatePool<DialogVoiceItem>(static bubble => bubble.Initialize());
        _textFuList = this.CreatePool<TextDialogItem>("RightTextDialogItem", static bubble => bubble.Initialize());
        LeftChose.Initialize(_actionAwaiter);
        RightChose.Initialize(_actionAwaiter);
        _hangUpBtn.Clicked.Add(Close);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        _head.Display(_npcInfo.NpcId);
        PhoneText.Text = $"{_npcInfo.NpcId}";
        AnswerRT.LocalAngles = new(0, 0, Resting);
        _speaking.IsActive = false;
        Talk(this.BeginRefresh());
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        _timer.Stop();
        AnswerRT.KillTweens();
        _npcFuList.Recycle();
        _textFuList.Recycle();
        Scroll.Clear();
    }

    /// <summary>Closing the screen ends it at whatever it awaits.</summary>
    async void Talk(AwaitScope call)
    {
        while (true)
        {
            switch (_node)
            {
                case Say line:
                    await SayAsync(line).While(call);
                    break;
                case Branch choice:
                    await ChooseAsync(choice, call).While(call);
                    break;
                default:
                    End(call);
                    return;
            }
        }
    }

    async CoroutineTask SayAsync(Say line)
    {
        var bubble = _npcFuList.Alloc();
        bubble.Display(SpokenLine.TextOf(line.Content, AssetRoot));
        Scroll.AddNewItem(bubble);
        bubble.Object.IsActive = true;
        bubble.PlayAnimation();
        _speaking.IsActive = true;
        // The last line counts as heard once it can be read, because a quick reader hangs up while it is still being spoken.
        bool isLast = _content.Item(line.NextId) is not (Say or Branch);
        if (isLast) GoTo(line.NextId);
        await AudioManager.Play(AudioChannelType.Mutex, line.Content);
        bubble.StopAnimation();
        _speaking.IsActive = false;
        if (!isLast) GoTo(line.NextId);
        await this.Delay(PauseAfterLine, _timer);
    }

    async CoroutineTask ChooseAsync(Branch choice, AwaitScope call)
    {
        LeftChose.Refresh(choice.Branches1.Choise, choice.Branches1.NextId);
        RightChose.Refresh(choice.Branches2.Choise, choice.Branches2.NextId);
        AnswerRT.RotateTo(Upright, TurnSeconds);
        var (text, nextId) = await _actionAwaiter.While(call);
        AnswerRT.RotateTo(Resting, TurnSeconds);
        var bubble = _textFuList.Alloc();
        bubble.Display(text);
        Scroll.AddNewItem(bubble);
        bubble.Object.IsActive = true;
        GoTo(nextId);
        await this.Delay(PauseAfterChoice, _timer);
    }

    async void End(AwaitScope call)
    {
        if (!call.IsCurrent) return;
        StopClock();
        await this.Delay(EndSeconds, _timer);
        Close();
    }
}
