namespace Kelvarin.Game;

/// <summary>Lists the player's friends, to invite them into a room.</summary>
public sealed partial class InviteFriends : RoomPage
{
    [Stored] SceneObject _itemAnchorParent;
    [Stored] Label _noFriendTip;

    FreeUsedList<InviteFriendItem> _rows = null!;
    int _roomId;

    public override ModuleEnum ModuleEnum => base.ModuleEnum | ModuleEnum.Phone;

    protected override string Title => StrCfg.InviteFriend;
    protected override int RoomId => _roomId;

    public override void Dispatch(ModuleEnum setTag, uint messageTag, IUnPackable iUnPackable)
    {
        base.Dispatch(setTag, messageTag, iUnPackable);
        if (IsRunning && Phone.ChangesContacts(iUnPackable)) Refresh();
    }

    public void Display(int roomId)
    {
        _roomId = roomId;
        Show();
    }

    protected override void OnCreate() => _rows = this.CreatePool<InviteFriendItem>();

    protected override void OnEnable()
    {
        base.OnEnable();
        Refresh();
    }

    async void Refresh()
    {
        _rows.Recycle();
        var contacts = await Player.Current.Phone.GetContactInfosAsync().While(this.BeginRefresh());
        _noFriendTip.Text = StrCfg.NoContactTips;
        _noFriendTip.Object.IsActive = contacts.Count == 0;
        foreach (long id in contacts) _rows.Alloc(_itemAnchorParent).Display(_roomId, id);
    }
}
