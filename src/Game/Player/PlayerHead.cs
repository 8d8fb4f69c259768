namespace Kelvarin.Game;

/// <summary>
/// The picture of a player, a story character or a room, with the frame and the name beside it. It follows every change by itself. The
/// pictures belong to the window that it stands in, so another window gets the id and never a sprite.
/// </summary>
public sealed partial class PlayerHead : AssetNodeWidget, INotifierEventListener
{
    /// <summary>An empty ring.</summary>
    const string UnknownHead = "head_unknown";

    /// <summary>Hidden for a room.</summary>
    [Stored] Image? _frame;
    [Stored] Label? _name;

    long _playerId;
    int _roomId;
    bool _isOutdated;

    public NotifierEventType AttentionEvents => NotifierEventType.PlayerInfoUpdate | NotifierEventType.RoomInfoUpdate;

    /// <summary>Raised after each drawing, for what else a row shows of the same player or room.</summary>
    public Signal Drawn { get; } = new();

    /// <param name="playerId">Also the short id of a story character.</param>
    public void Display(long playerId) => Display(playerId, 0);

    public void DisplayRoom(int roomId) => Display(0, roomId);

    public void DispatchEvent(NotifierEvent e)
    {
        bool isShown = _roomId != 0 ? (e as RoomInfoUpdateEvent)?.RoomId == _roomId
            : _playerId != 0 && (e as PlayerInfoUpdateEvent)?.PlayerId == _playerId;
        if (isShown) Refresh();
    }

    protected override void OnEnable()
    {
        if (_isOutdated) Refresh();
    }

    void Display(long playerId, int roomId)
    {
        (_playerId, _roomId) = (playerId, roomId);
        Refresh();
    }

    /// <summary>A hidden head waits until it is seen: a pooled row has no window to load pictures for.</summary>
    void Refresh()
    {
        _isOutdated = !IsRunning;
        if (_isOutdated) return;
        if (_roomId != 0) DrawRoom();
        else DrawPlayer();
        Drawn.Invoke();
    }

    void DrawRoom()
    {
        var room = DynamicCaches.GetRoomCache(_roomId);
        Draw(HeadSprites.GroupHead(room.Head, AssetRoot), room.Name);
        _frame?.Object.IsActive = false;
    }

    void DrawPlayer()
    {
        var player = DynamicCaches.GetPlayerCache(_playerId);
        // A player whom this game has never met has no name before the server's answer.
        bool isUnknown = player.Name == "" && _playerId >= Player.MiniPlayerId;
        Draw(isUnknown ? UnknownHead.LoadSprite(AssetRoot) : HeadSprites.Head(player.Head, AssetRoot), player.Name);
        if (_frame is null) return;
        _frame.Object.IsActive = !isUnknown;
        _frame.Sprite = HeadSprites.Frame(player.Frame, AssetRoot);
    }

    void Draw(Sprite head, string name)
    {
        Get<Image>()!.Sprite = head;
        _name?.Text = name;
    }
}
