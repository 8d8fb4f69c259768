namespace Kelvarin.Game;

/// <summary>A friend with a button that invites them into a room, as often as it is pressed.</summary>
public sealed partial class InviteFriendItem : AssetNodeWidget
{
    [Stored] PlayerHead _head;
    [Stored] Button _inviteBtn;

    int _roomId;
    long _playerId;

    public void Display(int roomId, long playerId)
    {
        (_roomId, _playerId) = (roomId, playerId);
        _head.Display(playerId);
    }

    protected override void OnCreate() => _inviteBtn.Clicked.Add(OnInviteClick);

    async void OnInviteClick()
    {
        var chat = Player.Current.Chat;
        int roomId = _roomId;
        int invitedId = await chat.InviteInRoomReqAsync(_playerId, roomId).While(this);
        var texts = Helper.getCfg<StringCfg>(AssetRoot);
        if (invitedId != 0)
        {
            _ = SimpleMsgBox.Instance.DisplayCaution(texts.InviteFriends, sound: "sound_confirm");
            return;
        }
        bool isFull = await chat.GetRoomInfoAsync(roomId).While(this) is { } room && room.MemberNum >= room.MemberLimit;
        _ = SimpleMsgBox.Instance.DisplayCaution(isFull ? texts.Full : texts.InviteFailed);
    }
}
