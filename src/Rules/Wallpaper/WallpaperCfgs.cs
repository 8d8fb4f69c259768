using Kelvarin.Data;
using NetMsg.Dragon;

namespace Kelvarin.Rules;

public enum ClickEffect { Default, NeonLogo }

public sealed partial class WallpaperCfg
{
    [Stored] public int Id;
    [Stored] public string Name = "";

    /// <summary>The thumbnail in the wallpaper app.</summary>
    [Stored, Sprite] public string Wallpaper = "";

    /// <summary>The level of the wallpaper app that unlocks it.</summary>
    [Stored] public int Level;
    [Stored, Sprite] public string Background = "";

    /// <summary>The animated character shown on it; empty for none.</summary>
    [Stored, CharacterModel] public string CharacterModel = "";
    [Stored] public string Effect = "";

    /// <summary>Dragons of this element grow happier by <see cref="HappyInc"/>.</summary>
    [Stored] public DragonAttribute Attribute;
    [Stored] public int HappyInc;
    [Stored] public bool Clickable;
    [Stored] public ClickEffect ClickEffect;

    /// <summary>Level 0, an app that isn't installed, counts as 1: themes use those wallpapers too.</summary>
    public bool IsUnlockedAt(int appLevel) => Level <= Math.Max(1, appLevel);
}

public sealed partial class WallpaperCfgs : ScriptIdCfg<WallpaperCfg>;
