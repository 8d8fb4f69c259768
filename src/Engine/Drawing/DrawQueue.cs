using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>One draw call: quads that share a state, or a mesh.</summary>
public struct DrawCall
{
    public int View;
    public int FirstQuad;
    public int Quads;
    public Mesh? Mesh;
    public Matrix4x4 World;
    public uint Color;
    public Material? Material;
    public Textures Textures;

    /// <summary>In the view's space, already cut with all clips around it; none means the whole view.</summary>
    public Rect? Clip;

    /// <summary>How many stencil masks lie around it, and whether this call itself writes the next one or takes it away.</summary>
    public int MaskDepth;
    public MaskStep MaskStep;
}

public enum MaskStep { None, Begin, End }

/// <summary>The textures of one draw call; a vertex names its slot.</summary>
[System.Runtime.CompilerServices.InlineArray(Count)]
public struct Textures
{
    public const int Count = 4;

    /// <summary>The slot of vertices that have a colour but no texture.</summary>
    public const uint None = Count;

    Texture? _first;
}

/// <summary>
/// Everything that is drawn in a frame, in order. Components add quads and meshes; neighbours with the same state become one
/// draw call. A renderer (or a test) reads <see cref="Views"/>, <see cref="Calls"/> and <see cref="Vertices"/>.
/// </summary>
public sealed class DrawQueue
{
    Vertex[] _vertices = new Vertex[16384];
    DrawCall[] _calls = new DrawCall[256];
    readonly List<View> _views = [];
    readonly Stack<Rect?> _clips = [];
    int _vertexCount, _callCount, _maskDepth;
    MaskStep _maskStep;
    Rect? _clip;

    /// <summary>Window pixels for one logical unit; text is rasterised at this scale and placed on whole pixels.</summary>
    public float PixelScale { get; set; } = 1;

    /// <summary>What the texts in this queue are drawn with.</summary>
    public GlyphCache Glyphs { get; } = new();

    public ReadOnlySpan<Vertex> Vertices => _vertices.AsSpan(0, _vertexCount);
    public ReadOnlySpan<DrawCall> Calls => _calls.AsSpan(0, _callCount);
    public IReadOnlyList<View> Views => _views;

    /// <summary>Empties the queue for the next frame; its memory stays.</summary>
    public void Reset()
    {
        Array.Clear(_calls, 0, _callCount);
        _vertexCount = _callCount = 0;
        _views.Clear();
        Glyphs.NextFrame(PixelScale);
    }

    /// <summary>
    /// What follows belongs to this view, until the next one begins. It starts without clips and masks, also when whoever drew before
    /// broke off in the middle.
    /// </summary>
    public void Begin(in View view)
    {
        _views.Add(view);
        _clips.Clear();
        (_clip, _maskDepth, _maskStep) = (null, 0, MaskStep.None);
    }

    /// <summary>Cuts what follows to a rectangle, inside the clips that are there already.</summary>
    public void PushClip(Rect clip)
    {
        _clips.Push(_clip);
        _clip = _clip is { } outer ? outer.Intersect(clip) : clip;
    }

    public void PopClip() => _clip = _clips.Pop();

    /// <summary>
    /// The shapes drawn between <see cref="BeginMask"/> and <see cref="UseMask"/> limit what follows to where they are opaque.
    /// Draw the same shapes again between <see cref="EndMask"/> and <see cref="DropMask"/> to lift it.
    /// </summary>
    public void BeginMask() => _maskStep = MaskStep.Begin;

    public void UseMask()
    {
        _maskStep = MaskStep.None;
        _maskDepth++;
    }

    public void EndMask() => _maskStep = MaskStep.End;

    public void DropMask()
    {
        _maskStep = MaskStep.None;
        _maskDepth--;
    }

    /// <summary>
    /// Room for <paramref name="count"/> quads, four vertices each: lower left, upper left, upper right, lower right.
    /// Fill it before the next call to the queue. The slots are set already. Without a texture they are plain colour.
    /// </summary>
    public Span<Vertex> Quads(Texture? texture, Material? material, int count)
    {
        int first = _vertexCount;
        int end = first + count * 4;
        if (end > _vertices.Length) Array.Resize(ref _vertices, Math.Max(end, _vertices.Length * 2));
        uint slot = Slot(texture, material, first / 4);
        _calls[_callCount - 1].Quads += count;
        _vertexCount = end;
        var quads = _vertices.AsSpan(first, count * 4);
        foreach (ref var vertex in quads) vertex.Slot = slot;
        return quads;
    }

    /// <summary>One upright quad. <paramref name="uv"/> begins at the picture's upper left corner.</summary>
    public void Quad(Texture? texture, Rect area, Rect uv, uint color, Material? material = null)
    {
        var quad = Quads(texture, material, 1);
        (quad[0].Position, quad[0].Uv, quad[0].Color) = (new(area.X, area.Y, 0), new(uv.X, uv.YMax), color);
        (quad[1].Position, quad[1].Uv, quad[1].Color) = (new(area.X, area.YMax, 0), new(uv.X, uv.Y), color);
        (quad[2].Position, quad[2].Uv, quad[2].Color) = (new(area.XMax, area.YMax, 0), new(uv.XMax, uv.Y), color);
        (quad[3].Position, quad[3].Uv, quad[3].Color) = (new(area.XMax, area.Y, 0), new(uv.XMax, uv.YMax), color);
    }

    public void Add(Mesh mesh, Material material, in Matrix4x4 world, uint color = uint.MaxValue)
    {
        ref var call = ref NewCall(material, _vertexCount / 4);
        (call.Mesh, call.World, call.Color) = (mesh, world, color);
    }

    uint Slot(Texture? texture, Material? material, int firstQuad)
    {
        if (_callCount > 0)
        {
            ref var last = ref _calls[_callCount - 1];
            if (last.Mesh is null && last.Material == material && last.View == _views.Count - 1 && last.Clip == _clip
                && last.MaskDepth == _maskDepth && last.MaskStep == _maskStep)
            {
                if (texture is null) return Textures.None;
                for (int i = 0; i < Textures.Count; i++)
                {
                    if (last.Textures[i] == texture) return (uint)i;
                    if (last.Textures[i] is not null) continue;
                    if (i > 0 && !(texture.SharesCalls && last.Textures[0]!.SharesCalls)) break;
                    // Glyphs of one line may lie in many textures; pictures rather begin a call that costs less for each pixel.
                    if (i > 1 && texture.Format != TextureFormat.Coverage) break;
                    last.Textures[i] = texture;
                    return (uint)i;
                }
            }
        }
        NewCall(material, firstQuad).Textures[0] = texture;
        return texture is null ? Textures.None : 0u;
    }

    ref DrawCall NewCall(Material? material, int firstQuad)
    {
        if (_views.Count == 0) throw new InvalidOperationException("Nothing can be drawn before a view begins");
        if (_callCount == _calls.Length) Array.Resize(ref _calls, _calls.Length * 2);
        ref var call = ref _calls[_callCount++];
        call = new DrawCall
        {
            View = _views.Count - 1,
            FirstQuad = firstQuad,
            Material = material,
            Clip = _clip,
            MaskDepth = _maskDepth,
            MaskStep = _maskStep,
        };
        return ref call;
    }
}
