namespace Kelvarin.Game;

[Flags]
public enum NotifierEventType
{
    Invalid = 0,
    Lost = 1,
    Connecting = 2,
    ConnectSuccess = 4,
    ConnectFailed = 8,
    PlayerInitFinish = 16,
    UpdateSystemLevel = 32,
    UpdateGold = 64,
    UpdateDiamond = 128,
    UpdateStamina = 256,
    NewChatInfo = 512,
    NewMailReceive = 1024,
    PlayerInfoUpdate = 2048,
    RoomInfoUpdate = 4096,
    GetMailableCard = 8192,
    NewInvite = 16384,

    /// <summary>A web request of the update, history or bulletin screens.</summary>
    NetRequestFailed = 32768,
    RefreshTheme = 65536,
    RefreshMusic = 131072,
    RefreshWallpaper = 262144,
    End,
}
