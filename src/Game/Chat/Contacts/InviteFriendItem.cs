namespace Kelvarin.Game;

/// <summary>A friend with a button that invites them into a room, as often as it is pressed.</summary>
public sealed partial class InviteFriendItem : AssetNodeWidget, INotifierEventListener
{
    [Stored] Image _head, _frame;
    [Stored] Label _name;
    [Stored] Button _inviteBtn;

    int _roomId;
    long _playerId;

    public NotifierEventType AttentionEvents => NotifierEventType.PlayerInfoUpdate;

    public void Display(int roomId, long playerId)
    {
        (_roomId, _playerId) = (roomId, playerId);
        var friend = DynamicCaches.GetPlayerCache(playerId);
        _head.Sprite = HeadSprites.Head(friend.Head, AssetRoot);
        _frame.Sprite = HeadSprites.Frame(friend.Frame, AssetRoot);
        _name.Text = friend.Name;
    }

    public void DispatchEvent(NotifierEvent e)
    {
        if (IsRunning && e is PlayerInfoUpdateEvent update && update.PlayerId == _playerId) Display(_roomId, _playerId);
    }

    protected override void OnCreate() => _inviteBtn.Clicked.Add(OnInviteClick);

    async void OnInviteClick()
    {
        int invitedId = await Player.Current.Chat.InviteInRoomReqAsync(_playerId, _roomId).While(this);
        var texts = Helper.getCfg<StringCfg>(AssetRoot);
        if (invitedId != 0) _ = SimpleMsgBox.Instance.DisplayCaution(texts.InviteFriends, sound: "sound_confirm");
        else _ = SimpleMsgBox.Instance.DisplayCaution(texts.InviteFailed);
    }
}
