using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class StringCfg
{
    [Stored, Slots(1)] public string MusicLock = "音乐APP升级到Lv{0}解锁";
}
