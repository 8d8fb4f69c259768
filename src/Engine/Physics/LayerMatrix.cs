namespace Kelvarin.Engine;

/// <summary>Which <see cref="Layers"/> touch each other. It holds for collisions and triggers; queries have masks of their own.</summary>
public sealed class LayerMatrix
{
    readonly int[] _masks = new int[32];

    internal LayerMatrix() => Reset();

    internal int Version { get; private set; }

    public bool this[int a, int b]
    {
        get => (_masks[a & 31] >> b & 1) != 0;
        set
        {
            if (this[a, b] == value) return;
            _masks[a & 31] ^= 1 << b;
            if (a != b) _masks[b & 31] ^= 1 << a;
            Version++;
        }
    }

    /// <summary>Back to the default: everything touches everything, except for bullets, traps and props.</summary>
    public void Reset()
    {
        Array.Fill(_masks, -1);
        Version++;
        Restrict("PlayerBullet", "Monster", "Obstacle", "Wall", "Default");
        Restrict("MonsterBullet", "Player", "Obstacle", "Wall", "Default");
        Restrict("Trap", "Player", "Monster");
        Restrict("Prop", "Player");
    }

    void Restrict(string name, params ReadOnlySpan<string> touched)
    {
        int layer = Layers.Named(name);
        int mask = Layers.Mask(touched);
        for (int other = 0; other < _masks.Length; other++) this[layer, other] = (mask >> other & 1) != 0;
    }
}
