using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class StringCfg
{
    [Stored, Slots(1)] public string MusicLock = "音乐APP升级到Lv{0}解锁";
    [Stored] public string PinballNotYet = "「弹珠挑战」还在路上，过些日子再来看看吧";
}
