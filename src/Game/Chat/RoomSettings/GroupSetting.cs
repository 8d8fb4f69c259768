using NetMsg.Chat;

namespace Kelvarin.Game;

/// <summary>A room's settings as a member sees them: its activity rewards, inviting friends, and leaving.</summary>
public sealed partial class GroupSetting : RoomPage
{
    [Stored] Image _head;
    [Stored] Label _name, _describe, _roomTimer, _exitCoolDownTxt;
    [Stored] SceneObject _rewardItemAnchorParent;
    [Stored] Button _exitButton, _inviteButton;

    readonly List<ActivityRewardItem> _rewardItems = [];
    RoomInfo _roomInfo = null!;

    protected override string Title => StrCfg.GroupSeting;
    protected override int RoomId => _roomInfo.RoomId;

    /// <summary>Opens the page, unless the room is gone.</summary>
    public async void Display(int roomId)
    {
        var opener = FrameStack.Top;
        var room = await Chat.GetRoomInfoAsync(roomId).While(this.BeginRefresh());
        if (room is null || FrameStack.Top != opener) return;
        _roomInfo = room;
        Show();
    }

    protected override void OnCreate()
    {
        _exitButton.Clicked.Add(() => SimpleMsgBox.Instance.DisplayCancel(StrCfg.ExitGroup, Exit));
        _inviteButton.Clicked.Add(() => Manager.InviteFriendsPanel.Display(_roomInfo.RoomId));
    }

    protected override void OnWake()
    {
        for (int i = 0; i < ChatCfg.ActivityReward.Length; i++)
        {
            _rewardItems.Add(this.Instantiate<ActivityRewardItem>(_rewardItemAnchorParent));
            _rewardItems[i].Initialize(i);
        }
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        _head.Sprite = Manager.GetGroupHeadSprite(_roomInfo.Head);
        (_name.Text, _describe.Text) = (_roomInfo.Name, _roomInfo.Describe);
        ShowRewards();
        Run(RoomLifeText.CountDown(() => _roomInfo.JoinTime + ChatCfg.ExitCooDownlTime, ShowExitCooldown));
        Run(RoomLifeText.CountDown(() => _roomInfo.LifeTime, left => _roomTimer.Text = RoomLifeText.Long(left)));
    }

    protected override void ShowRewards()
    {
        for (int i = 0; i < _rewardItems.Count; i++) _rewardItems[i].Refresh(_roomInfo, _roomInfo.TotalActivity, ChatCfg.ActivityReward[i]);
    }

    void ShowExitCooldown(int seconds)
    {
        _exitCoolDownTxt.Text = $"{seconds / 60:D2}:{seconds % 60:D2}";
        _exitCoolDownTxt.Object.Parent!.IsActive = seconds > 0;
        _exitButton.Interactable = seconds == 0;
    }

    async void Exit()
    {
        // The pages that are still open find there that the player has left.
        await Chat.GetRoomsAsync().While(this);
        // The room may have been deleted while the question was open.
        if (!IsInFrameStack) return;
        Chat.ExitRoomReq(_roomInfo.RoomId);
        FrameStack.Close(this);
    }
}
