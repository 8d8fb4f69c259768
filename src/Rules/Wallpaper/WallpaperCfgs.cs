using Kelvarin.Data;
using NetMsg.Dragon;

namespace Kelvarin.Rules;

public enum ClickEffect { Default, NeonLogo }

public sealed partial class WallpaperCfg
{
    [Stored] public int Id;
    [Stored, Sprite] public string Wallpaper = "";

    /// <summary>Of the wallpaper app.</summary>
    [Stored] public int Level;
    [Stored, Sprite] public string Background = "";

    /// <summary>Empty where nobody lives on the wallpaper.</summary>
    [Stored, CharacterModel] public string CharacterModel = "";
    [Stored] public string Effect = "";

    /// <summary>Dragons of this element grow happier by <see cref="HappyInc"/>.</summary>
    [Stored] public DragonAttribute Attribute;
    [Stored] public int HappyInc;
    [Stored] public bool Clickable;
    [Stored] public ClickEffect ClickEffect;
}

public sealed partial class WallpaperCfgs : ScriptIdCfg<WallpaperCfg>;
