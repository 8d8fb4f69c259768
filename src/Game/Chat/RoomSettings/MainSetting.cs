using NetMsg.Chat;

namespace Kelvarin.Game;

/// <summary>A room's settings as its owner sees them. Edits go into a working copy, which is sent when the page is left.</summary>
public sealed partial class MainSetting : RoomPage
{
    /// <summary>The working copy of the room's options.</summary>
    public sealed record Cache(int Head, int Type, int Tags, string Describe, string Name);

    [Stored] TextField _roomNameInput, _changDescribeInput;
    [Stored] DropDown _roomTypeDropdown;
    [Stored] Button _nameEditBtn, _describeEditBtn, _addTimeButton, _inviteButton;
    [Stored] ActivityRewardItem _hostReward;
    [Stored] Label _roomTimer, _diamondTxt;
    [Stored] SceneObject _content;

    int _roomId;

    /// <summary>Null, and the page empty, until it has loaded and if the room is gone.</summary>
    RoomInfo? _roomInfo;
    Cache _cache = new(0, 0, 0, "", "");

    protected override string Title => StrCfg.GroupSeting;
    protected override int RoomId => _roomId;

    public override Action? BackAction => _roomNameInput.CancelAction ?? _changDescribeInput.CancelAction ?? base.BackAction;

    public void Display(int roomId)
    {
        _roomId = roomId;
        Show();
    }

    public override void Hide()
    {
        // A text that is still being edited counts too.
        World.Part<PointerEvents>().Select(null);
        base.Hide();
    }

    /// <summary>Who closes the game here leaves the page too.</summary>
    protected override void OnQuit() => Hide();

    protected override void OnCreate()
    {
        CreatePickers();
        _hostReward.Initialize(index: 0);
        _nameEditBtn.Clicked.Add(_roomNameInput.Select);
        _describeEditBtn.Clicked.Add(_changDescribeInput.Select);
        _roomNameInput.EndEdit.Add(_ => _cache = _cache with { Name = Accept(_roomNameInput, ChatCfg.RoomNameLimt, _cache.Name) });
        _changDescribeInput.EndEdit.Add(_ =>
            _cache = _cache with { Describe = Accept(_changDescribeInput, ChatCfg.RoomDescLimt, _cache.Describe) });
        _roomTypeDropdown.ValueChanged.Add(index => _cache = _cache with { Type = index + 1 });
        _addTimeButton.Clicked.Add(OnAddTimeClick);
        _inviteButton.Clicked.Add(() => Manager.InviteFriendsPanel.Display(_roomId));
    }

    protected override void OnWake() => _diamondTxt.Text = $"-{ChatCfg.BuyTimePrice}";

    protected override async void OnEnable()
    {
        base.OnEnable();
        _content.IsActive = false;
        _roomInfo = await Chat.GetRoomInfoAsync(_roomId).While(this.BeginRefresh());
        if (_roomInfo is not { } room) return;
        _cache = new(room.Head, room.Type, room.Tags.Data, room.Describe, room.Name);
        _changeHeadImg.Sprite = Manager.GetGroupHeadSprite(room.Head);
        (_roomNameInput.Text, _changDescribeInput.Text) = (room.Name, room.Describe);
        _roomTypeDropdown.SetWithoutNotify(room.Type - 1);
        ShowRewards();
        RefreshTagRow();
        _content.IsActive = true;
        Run(RoomLifeText.CountDown(() => room.LifeTime, ShowLife));
    }

    protected override void ShowRewards()
    {
        if (_roomInfo is { } room) _hostReward.Refresh(room, room.OwnerActivity, ChatCfg.HostActivityReward);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        HidePickers();
        if (_roomInfo is { } room && Player.Instance is { } player) SendChanges(player.Chat, room, _cache);
        _roomInfo = null;
    }

    static void SendChanges(Chat chat, RoomInfo room, Cache edited)
    {
        int roomId = room.RoomId;
        if (room.Head != edited.Head) chat.ChangeRoomNumOptionReq(roomId, RoomNumOption.Head, edited.Head);
        if (room.Type != edited.Type) chat.ChangeRoomNumOptionReq(roomId, RoomNumOption.Type, edited.Type);
        if (room.Tags.Data != edited.Tags) chat.ChangeRoomNumOptionReq(roomId, RoomNumOption.Tags, edited.Tags);
        if (room.Describe != edited.Describe) chat.ChangeRoomStrOptionReq(roomId, RoomStrOption.Describe, edited.Describe);
        if (room.Name != edited.Name) chat.ChangeRoomStrOptionReq(roomId, RoomStrOption.Name, edited.Name);
        (room.Head, room.Type, room.Tags) = (edited.Head, edited.Type, new(edited.Tags));
        (room.Describe, room.Name) = (edited.Describe, edited.Name);
    }

    /// <summary>Returns the input's filtered text if its length is allowed, otherwise the previous one; the input then shows it.</summary>
    string Accept(TextField input, TextLimt limit, string previous)
    {
        string text = VisibleText.Of(input.Text).SensitiveFilter();
        if (text.Length < limit.Min || text.Length > limit.Max)
        {
            ShowCaution(string.Format(StrCfg.TextOutLimit, limit.Min, limit.Max));
            text = previous;
        }
        input.SetWithoutNotify(text);
        return text;
    }

    void ShowLife(int secondsLeft)
    {
        _addTimeButton.Interactable = secondsLeft <= ChatCfg.BuyTimeOpenLimit;
        _roomTimer.Text = RoomLifeText.Long(secondsLeft);
    }

    async void OnAddTimeClick()
    {
        var result = await Chat.BuyTimeAsync(_roomId, ChatCfg.BuyTimePrice, ChatCfg.BuyTimeValue).While(this);
        if (result == BuyTimeResult.Success) _addTimeButton.Interactable = false;
        // Only the owner gets here, so the room must have been deleted.
        else if (result == BuyTimeResult.NoPower) ShowCaution(StrCfg.JRInvalid);
        else if (result == BuyTimeResult.MoneyLess) ShowCaution(StrCfg.BTDiamondLess);
        else ShowCaution(ChatCfg.Str.NotInBuyTime);
    }
}
