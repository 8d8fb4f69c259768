namespace Kelvarin.Engine;

/// <summary>The names of the 32 layers; a mask has one bit for each.</summary>
public static class Layers
{
    static readonly string[] _names =
    [
        "Default", "UI", "Player", "Monster", "Prop", "Obstacle", "Trap", "PlayerBullet", "MonsterBullet", "ShadowCaster",
        "Wall", "Ball", "Stage", "Effect",
    ];

    public static IReadOnlyList<string> Names => _names;

    /// <summary>Returns the layer's index, or -1 for an unknown name.</summary>
    public static int Named(string name) => Array.IndexOf(_names, name);

    /// <summary>Returns the mask of these layers; unknown names are ignored.</summary>
    public static int Mask(params ReadOnlySpan<string> names)
    {
        int mask = 0;
        foreach (string name in names)
            if (Named(name) is >= 0 and var layer) mask |= 1 << layer;
        return mask;
    }
}
