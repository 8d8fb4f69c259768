using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class StringCfg
{
    [Stored, Slots(1)] public string MusicLock = "音乐APP升级到Lv{0}解锁";
    [Stored] public string MusicIsMuted = "音乐在设置里关掉了，打开后才能听到";
}
