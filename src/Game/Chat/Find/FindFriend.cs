using NetMsg.App;
using NetMsg.Phone;

namespace Kelvarin.Game;

/// <summary>Looks a player up by id and sends a friend request. One button leads through its three states.</summary>
public sealed partial class FindFriend : ChatFrame
{
    /// <summary>What the button does; an index into its captions and its sounds.</summary>
    public enum ButtonStateType { FindFriend, AddFriend, CloseHint }

    [Stored] RadioGroup _widgets;
    [Stored] MutexShowItem _findWidget, _resultWidget, _hintWidget;
    [Stored] TextField _idInput;
    [Stored] PlayerHead _resultHead;
    [Stored] Label _selfId, _hintText, _resultId, _hintDescription;
    [Stored] SceneObject _cautionIcon, _successIcon;
    [Stored] Button _button, _focusBtn, _callBtn;

    ButtonStateType _state;
    long _foundId;

    protected override string Title => StrCfg.FindFriend;

    /// <summary>What the player is told about the answer to a friend request.</summary>
    public static string TextOf(AddContactR result, StringCfg texts) => result switch
    {
        AddContactR.Success => texts.ReqSend,
        AddContactR.Limit => Chat.OrUpgrade(texts.AddLimit),
        AddContactR.Already => texts.AddAlready,
        AddContactR.TargetInBlackList => texts.CPRTargetInBlackList,
        AddContactR.InBlackList => texts.InBlack,
        AddContactR.Again => texts.ACRRAgain,
        _ => texts.NotExists,
    };

    public void DisplayFind()
    {
        Show();
        _idInput.Text = "";
        AskForId();
    }

    public void DisplayAdd(long id)
    {
        Show();
        _foundId = id;
        _idInput.Text = _resultId.Text = id.ToString();
        _resultHead.Display(id);
        SetState(ButtonStateType.AddFriend, _resultWidget);
    }

    protected override void OnCreate()
    {
        _focusBtn.Clicked.Add(_idInput.Select);
        _callBtn.Clicked.Add(OnCallClick);
        _button.Clicked.Add(OnButtonClick);
    }

    protected override void OnWake()
    {
        _selfId.Text = string.Format(StrCfg.ID, Player.Current.PlayerId);
        _hintText.Text = StrCfg.AddFriendHint;
    }

    void SetState(ButtonStateType state, MutexShowItem widget)
    {
        _state = state;
        World.Part<PointerEvents>().EndClick();
        _button.SetText(ChatCfg.Str.BtnFuncText[(int)state]);
        _button.Get<UiInteractAudio>()!.SetAudioIndex((int)state);
        _widgets.NotifySelected(widget);
    }

    void ShowHint(string text, bool isCaution = true)
    {
        _hintDescription.Text = text;
        (_cautionIcon.IsActive, _successIcon.IsActive) = (isCaution, !isCaution);
        SetState(ButtonStateType.CloseHint, _hintWidget);
    }

    void OnButtonClick()
    {
        if (_state == ButtonStateType.FindFriend) Search();
        else if (_state == ButtonStateType.AddFriend) Add();
        else AskForId();
    }

    void AskForId()
    {
        SetState(ButtonStateType.FindFriend, _findWidget);
        _idInput.Select();
    }

    async void Search()
    {
        if (!long.TryParse(_idInput.Text, out long id))
        {
            ShowHint(StrCfg.InputInfoNull);
            return;
        }
        // The smaller ids belong to the story's characters.
        var found = id < Player.MiniPlayerId ? null : await DynamicCaches.GetPlayerCacheSync(id).While(this.BeginRefresh());
        if (found is not { Name: not "" }) ShowHint(StrCfg.AddNotExists);
        else DisplayAdd(id);
    }

    async void Add()
    {
        if (_foundId == Player.Current.PlayerId)
        {
            ShowHint(StrCfg.AddSelf);
            return;
        }
        var reply = await Player.Current.Phone.RequestAddContactAsync(_foundId).While(this.BeginRefresh());
        bool isSent = reply.Result == AddContactR.Success;
        if (isSent) _idInput.Text = "";
        ShowHint(TextOf(reply.Result, StrCfg), isCaution: !isSent);
    }

    void OnCallClick()
    {
        FrameStack.Backrack(2);
        (WindowManager.Show(AppType.Phone) as PhoneManager)?.ShowPhoneNumber(_resultId.Text);
    }
}
