using NetMsg.Chat;

namespace Kelvarin.Server;

/// <summary>System notices, broadcast to all players.</summary>
sealed class ChatModule : Module
{
    SystemNoticeInfo? _notice;

    [Command("shows a notice on every home page for some minutes")]
    public void Announce(string notice, int minutes)
    {
        _notice = new(notice, World.Now, World.Now + minutes * 60);
        foreach (var player in World.Online) player.Push(new NewSystemNoticeP(_notice));
    }

    public void PushNotice(Player player, CheckSystemNoticeQ _)
    {
        if (_notice is { } notice && notice.EndTime >= World.Now) player.Push(new NewSystemNoticeP(notice));
    }
}
