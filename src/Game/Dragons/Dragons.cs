using NetMsg.Wallpaper;

namespace Kelvarin.Game;

public sealed class Dragons : ServerModule
{
    /// <summary>The home page's wallpaper pleases dragons of its element.</summary>
    public void ApplyWallpaperEffect(ApplyWallpaperEffectP msg) { }
}
