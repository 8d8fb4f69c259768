using System.Numerics;
using System.Runtime.CompilerServices;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>One draw call: quads that share a state, or a sub-mesh.</summary>
public record struct DrawCall
{
    public int View;
    public int FirstQuad;
    public int Quads;
    public Material? Material;
    public Textures Textures;

    public Mesh? Mesh;
    public int SubMesh;

    /// <summary>For a skinned mesh the bones place the vertices, and this only tells whether it is mirrored.</summary>
    public Matrix4x4 World;
    public uint Color;

    /// <summary>The mesh's matrices in <see cref="DrawQueue.Bones"/>; none for a rigid one.</summary>
    public int FirstBone, Bones;

    /// <summary>The layer of the mesh's object, for lights with a culling mask.</summary>
    public int Layer;

    /// <summary>In the view's space, already intersected with the outer clips; null means the whole view.</summary>
    public Rect? Clip;

    /// <summary>How many stencil masks enclose it, and whether this call itself writes or removes the next one.</summary>
    public int MaskDepth;
    public MaskStep MaskStep;

    /// <summary>Draws outside the innermost mask instead of inside.</summary>
    public bool IsOutsideMask;
}

public enum MaskStep { None, Begin, End }

/// <summary>The textures of one draw call; each vertex names its slot.</summary>
[InlineArray(Count)]
public struct Textures : IEquatable<Textures>
{
    public const int Count = 4;

    /// <summary>The slot of vertices that have a colour but no texture.</summary>
    public const ushort None = Count;

    Texture? _first;

    public readonly bool Equals(Textures other)
    {
        for (int i = 0; i < Count; i++)
            if (this[i] != other[i]) return false;
        return true;
    }

    public override readonly bool Equals(object? obj) => obj is Textures other && Equals(other);

    public override readonly int GetHashCode() => HashCode.Combine(_first);
}
