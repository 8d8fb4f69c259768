/*
 * Adds the wallpaper texts to StringCfg; {0} in WallpaperLock is the app level needed.
 */
using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class StringCfg
{
    [Stored] public string Wallpaper = "壁纸";
    [Stored, Slots(1)] public string WallpaperLock = "壁纸APP升级到Lv{0}解锁";
    [Stored] public string Locked = "还未解锁";
}
