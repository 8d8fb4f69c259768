namespace Kelvarin.Game;

/// <summary>An event. Kinds that carry data have their own subclass.</summary>
public class NotifierEvent(NotifierEventType type)
{
    public NotifierEventType Type { get; } = type;
}

/// <summary>Another player's name, head, frame or online state changed.</summary>
public sealed class PlayerInfoUpdateEvent(long playerId) : NotifierEvent(NotifierEventType.PlayerInfoUpdate)
{
    public long PlayerId { get; } = playerId;
}

public sealed class RoomInfoUpdateEvent(int roomId) : NotifierEvent(NotifierEventType.RoomInfoUpdate)
{
    public int RoomId { get; } = roomId;
}

/// <summary>A card that can be sent by post was gained.</summary>
public sealed class GetMailableCardEvent(int mailableCfgId) : NotifierEvent(NotifierEventType.GetMailableCard)
{
    public int MailableCfgId { get; } = mailableCfgId;
}

public sealed class RefreshThemeEvent(int theme) : NotifierEvent(NotifierEventType.RefreshTheme)
{
    public int Theme { get; } = theme;
}

public sealed class RefreshMusic(int musicId) : NotifierEvent(NotifierEventType.RefreshMusic)
{
    public int MusicId { get; } = musicId;
}

public sealed class RefreshWallpaper(int wallpaperId) : NotifierEvent(NotifierEventType.RefreshWallpaper)
{
    public int WallpaperId { get; } = wallpaperId;
}

public interface INotifierEventListener : IListener
{
    /// <summary>The kinds of event to receive; must not change during the listener's life.</summary>
    NotifierEventType AttentionEvents { get; }

    void DispatchEvent(NotifierEvent e);
}
