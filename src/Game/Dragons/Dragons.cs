using NetMsg.Wallpaper;

namespace Kelvarin.Game;

public sealed class Dragons : ServerModule
{
    /// <summary>Two dragons have become one, which the home page still has to tell.</summary>
    public bool HasFuseDragonBall { get; set; }

    /// <summary>The home page's wallpaper pleases dragons of its element.</summary>
    public void ApplyWallpaperEffect(ApplyWallpaperEffectP msg) { }

    /// <summary>Loads the dragons, unless this one is known.</summary>
    public async CoroutineTask CheckDragonSynchronized(int dragonId) { }
}
