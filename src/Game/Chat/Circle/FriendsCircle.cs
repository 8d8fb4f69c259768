using NetMsg.Player;

namespace Kelvarin.Game;

/// <summary>The chat app's tab with the posts of the player and their friends, newest first.</summary>
public sealed partial class FriendsCircle : Widget, IMessageListener
{
    /// <summary>The vertical anchors of the send button: centred while the player has no friends, otherwise low.</summary>
    const float CentredAnchor = 0.5f, LowAnchor = 0.1f;

    const string Draft = "post";

    [Stored] ListView _loopList;
    [Stored] Button _sendbtn, _cancelBtn, _confirmBtn;
    [Stored] SceneObject _editPopoup, _sendText;
    [Stored] Label _refusalText, _timesText, _lengthText;
    [Stored] TextField _input;

    /// <summary>Current until the tab is left.</summary>
    AwaitScope _visit;
    bool _isLoading;

    public ModuleEnum ModuleEnum => ModuleEnum.Player;

    static ChatManager Manager => ChatManager.Current;
    static Chat Chat => Player.Current.Chat;
    static int Reward => Chat.Limits.BatteryRwdNum;

    public override void Show()
    {
        base.Show();
        Manager.TitleArea.SetTitle(Manager.StrCfgs.Moment);
    }

    /// <summary>A new day allows new posts.</summary>
    public void Dispatch(ModuleEnum setTag, uint messageTag, IUnPackable iUnPackable)
    {
        if (IsRunning && iUnPackable is DayRefreshP) RefreshSendButton();
    }

    protected override void OnCreate()
    {
        _loopList.Begin<FriendsCircleItem>(0, ShowPost);
        _loopList.EndNear.Add(LoadMore);
        _sendbtn.Clicked.Add(OpenEditor);
        _cancelBtn.Clicked.Add(DropPost);
        _confirmBtn.Clicked.Add(Post);
        _input.CharacterLimit = ChatLimits.Post;
        _input.ValueChanged.Add(ShowLength);
        _input.KeepDraft(() => Draft);
        _input.EndEdit.Add(text => _input.SetWithoutNotify(text.SensitiveFilter()));
    }

    protected override async void OnEnable()
    {
        (_visit, _isLoading) = (this.BeginRefresh(), true);
        _sendbtn.Object.IsActive = false;
        _loopList.SetCount(0);
        await Chat.RefrehCircleAsync(0).While(_visit);
        _isLoading = false;
        _loopList.SetCount(Chat.CircleInfosCount);
        RefreshSendButton();
    }

    protected override void OnDisable()
    {
        this.BeginRefresh();
        CloseEditor();
    }

    void ShowPost(FriendsCircleItem row, int index)
    {
        if (Player.Instance?.Chat.GetCircleInfoByIndex(index) is { } post) row.Display(post, isLast: index == Chat.CircleInfosCount - 1);
    }

    async void LoadMore()
    {
        if (_isLoading || Player.Instance is null) return;
        _isLoading = true;
        int count = Chat.CircleInfosCount;
        await Chat.RefrehCircleAsync(count).While(_visit);
        _isLoading = false;
        if (Chat.CircleInfosCount == count) return;
        _loopList.SetCount(Chat.CircleInfosCount, resetPosition: false);
        _loopList.Refresh();
    }

    async void RefreshSendButton()
    {
        var visit = _visit;
        bool hasContacts = (await Player.Current.Phone.GetContactInfosAsync().While(visit)).Count > 0;
        int times = await Chat.GetCircleTimesAsync().While(visit);
        bool canPost = hasContacts && times > 0;
        _sendbtn.Interactable = _sendText.IsActive = canPost;
        _refusalText.Object.IsActive = !canPost;
        _refusalText.Text = hasContacts ? Manager.StrCfgs.FriCirlNoTimes : Manager.StrCfgs.FriCirNoContacts;
        _timesText.Text = $"今天还能发{times}条，每条+{Reward}体力";
        var rect = _sendbtn.Object.Rect!;
        rect.AnchorMin = rect.AnchorMax = new(0.5f, hasContacts ? LowAnchor : CentredAnchor);
        rect.AnchoredPosition = Vector2.Zero;
        _sendbtn.Object.IsActive = true;
    }

    void OpenEditor()
    {
        _editPopoup.IsActive = true;
        _input.RestoreDraft(Draft);
        ShowLength(_input.Text);
        _input.Select();
    }

    void CloseEditor() => _editPopoup.IsActive = false;

    void DropPost()
    {
        _input.Text = "";
        CloseEditor();
    }

    void ShowLength(string text) => _lengthText.Text = string.Format(Manager.StrCfgs.Fraction, text.Length, ChatLimits.Post);

    void Post()
    {
        string text = VisibleText.Of(_input.Text).SensitiveFilter();
        if (text == "")
        {
            SimpleMsgBox.Instance.DisplayCaution(Manager.StrCfgs.InputInfoNull);
            return;
        }
        int before = Player.Current.Stamina;
        Chat.SendFriendCircle(text, Reward);
        int gained = Player.Current.Stamina - before;
        DropPost();
        _loopList.SetCount(Chat.CircleInfosCount);
        // A post doesn't wait for the battery to have room.
        if (gained > 0) SimpleMsgBox.Instance.DisplayRwd(MsgBoxRwdType.BatteryRwd, gained);
        RefreshSendButton();
    }
}
