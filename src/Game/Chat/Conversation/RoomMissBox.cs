namespace Kelvarin.Game;

/// <summary>Tells the player that a room has been deleted, and offers friend requests to some of its former members.</summary>
public sealed partial class RoomMissBox : Widget
{
    [Stored] PlayerHead _headIcon;
    [Stored] SceneObject _itemParent, _hintObj;
    [Stored] Button _confirmBtn;

    FreeUsedList<RecommendItem> _freeUsedList = null!;
    int _roomId;

    public void Display(int roomId, List<long> recommends)
    {
        Show();
        _roomId = roomId;
        _headIcon.DisplayRoom(roomId);
        _hintObj.IsActive = _itemParent.IsActive = recommends.Count > 0;
        foreach (long playerId in recommends) _freeUsedList.Alloc(_itemParent).Refresh(playerId);
    }

    public override void Hide()
    {
        base.Hide();
        _freeUsedList.Recycle();
    }

    protected override void OnCreate()
    {
        _freeUsedList = this.CreatePool<RecommendItem>();
        _confirmBtn.Clicked.Add(OnConfirmClick);
    }

    void OnConfirmClick()
    {
        Hide();
        Player.Current.Chat.RepDeleteRoom(_roomId);
        Player.Current.Chat.RemoveRecommendInfo(_roomId);
        FrameStack.Backrack();
    }
}
