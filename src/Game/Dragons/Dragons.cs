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

    /// <summary>Loads the dragons, unless that has been done.</summary>
    public async CoroutineTask CheckDragonSynchronized() { }

    /// <summary>The player's dragons by id.</summary>
    public Dictionary<int, Dragon> DragonDict { get; } = [];
}

/// <summary>One of the player's dragons.</summary>
public sealed class Dragon
{
    public int Id { get; set; }
    public int Level { get; set; }
}
