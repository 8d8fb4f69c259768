/*
 * Lists the phone's themes; HomeChecks requires that WallpaperId names a wallpaper of level 1 and
 * that the weather styles cover each theme's Id.
 */
using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class ThemeCfg
{
    [Stored] public int Id;
    [Stored] public int WallpaperId;
    [Stored, Font] public string TimeFont = "";
    [Stored] public Color SystemBarColor;
    [Stored, Sprite] public string TipBar = "";
    [Stored] public string ThemeName = "";
    [Stored, Sprite] public string ThemeIcon = "";
}

[AtLeast(1)]
public sealed partial class ThemeCfgs : ScriptIdCfg<ThemeCfg>;
