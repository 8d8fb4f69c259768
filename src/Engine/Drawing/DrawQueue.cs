using System.Numerics;
using System.Runtime.InteropServices;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Everything that is drawn in a frame, in order. Components add quads and meshes; neighbours with the same state become one
/// draw call. A renderer (or a test) reads <see cref="Views"/>, <see cref="Calls"/> and <see cref="Vertices"/>.
/// </summary>
public sealed partial class DrawQueue
{
    Vertex[] _vertices = new Vertex[16384];
    DrawCall[] _calls = new DrawCall[256];
    Matrix4x4[] _bones = new Matrix4x4[256];
    readonly List<View> _views = [];
    readonly Stack<Rect?> _clips = [];
    int _vertexCount, _callCount, _boneCount, _maskDepth;
    bool _isOutsideMask;
    MaskStep _maskStep;
    Rect? _clip;
    (Rect? Clip, int MaskDepth) _suspended;

    /// <summary>Window pixels for one logical unit; text is rasterised at this scale and placed on whole pixels.</summary>
    public float PixelScale { get; set; } = 1;

    /// <summary>The factor for the borders and tiles of pictures on the canvas that is being painted.</summary>
    internal float PictureScale { get; set; } = 1;

    /// <summary>The frame is drawn by the processor, without a graphics card: expensive effects should stay off.</summary>
    public bool IsSoftware { get; set; }

    /// <summary>The glyphs of the texts in this queue.</summary>
    public GlyphCache Glyphs { get; } = new();

    /// <summary>A texture to upload in this frame although nothing draws it yet.</summary>
    public Texture? Preload { get; set; }

    public ReadOnlySpan<Vertex> Vertices => _vertices.AsSpan(0, _vertexCount);
    public ReadOnlySpan<DrawCall> Calls => _calls.AsSpan(0, _callCount);
    public IReadOnlyList<View> Views => _views;

    /// <summary>The skinning matrices of all meshes, from the mesh's space to the world.</summary>
    public ReadOnlySpan<Matrix4x4> Bones => _bones.AsSpan(0, _boneCount);

    /// <summary>The view that is being filled.</summary>
    public ref readonly View View => ref CollectionsMarshal.AsSpan(_views)[^1];

    /// <summary>Empties the queue for the next frame; its memory stays.</summary>
    public void Reset()
    {
        Array.Clear(_calls, 0, _callCount);
        _vertexCount = _callCount = _boneCount = 0;
        AgeTemporaries();
        _views.Clear();
        Preload = null;
        Glyphs.NextFrame(PixelScale);
    }

    /// <summary>
    /// What follows belongs to this view, until the next one begins. It starts without clips and masks, even if the code that drew
    /// before threw an exception.
    /// </summary>
    public void Begin(in View view)
    {
        _views.Add(view);
        _clips.Clear();
        (_clip, _maskDepth, _maskStep, _isOutsideMask) = (null, 0, MaskStep.None, false);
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

    /// <param name="outside">Shows what follows only where the shapes are not. No further mask can be nested in such a one.</param>
    public void UseMask(bool outside = false)
    {
        _isOutsideMask = outside;
        _maskStep = MaskStep.None;
        _maskDepth++;
    }

    public void EndMask() => (_maskStep, _isOutsideMask) = (MaskStep.End, false);

    public void DropMask()
    {
        _maskStep = MaskStep.None;
        _maskDepth--;
    }

    /// <summary>Lifts all clips and masks until <see cref="ResumeMasks"/>. Calls can't be nested.</summary>
    public void SuspendMasks() => (_suspended, _clip, _maskDepth) = ((_clip, _maskDepth), null, 0);

    public void ResumeMasks() => (_clip, _maskDepth) = _suspended;

    /// <summary>
    /// Reserves <paramref name="count"/> quads, four vertices each: lower left, upper left, upper right, lower right. A triangle repeats
    /// its last vertex. Fill them before the next call to the queue. Without a texture they are plain colour.
    /// </summary>
    public Span<Vertex> Quads(Texture? texture, Material? material, int count)
    {
        int first = _vertexCount;
        int end = first + count * 4;
        if (end > _vertices.Length) Array.Resize(ref _vertices, Math.Max(end, _vertices.Length * 2));
        ushort slot = Slot(texture, material, first / 4);
        _calls[_callCount - 1].Quads += count;
        _vertexCount = end;
        var quads = _vertices.AsSpan(first, count * 4);
        foreach (ref var vertex in quads) (vertex.Custom, vertex.Slot) = (default, slot);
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

    /// <summary>The vertices from an earlier length of <see cref="Vertices"/> on, to change what was just added.</summary>
    public Span<Vertex> VerticesFrom(int first) => _vertices.AsSpan(first, _vertexCount - first);

    /// <summary>Draws all sub-meshes with one material.</summary>
    public void Add(Mesh mesh, Material material, in Matrix4x4 world, uint color = uint.MaxValue)
    {
        for (int i = 0; i < mesh.SubMeshes.Length; i++) AddSubMesh(mesh, i, material, world, color);
    }

    /// <summary>Returns the call, so that its bones and layer can be set before the next use of the queue.</summary>
    public ref DrawCall AddSubMesh(Mesh mesh, int subMesh, Material material, in Matrix4x4 world, uint color)
    {
        ref var call = ref NewCall(material, _vertexCount / 4);
        (call.Mesh, call.SubMesh, call.World, call.Color) = (mesh, subMesh, world, color);
        return ref call;
    }

    /// <summary>Reserves skinning matrices at the end of <see cref="Bones"/>.</summary>
    public Span<Matrix4x4> AddBones(int count)
    {
        if (_boneCount + count > _bones.Length) Array.Resize(ref _bones, (_boneCount + count) * 2);
        _boneCount += count;
        return _bones.AsSpan(_boneCount - count, count);
    }

    ushort Slot(Texture? texture, Material? material, int firstQuad)
    {
        if (_callCount > 0)
        {
            ref var last = ref _calls[_callCount - 1];
            if (last.Mesh is null && last.Material == material && last.View == _views.Count - 1 && last.Clip == _clip
                && last.MaskDepth == _maskDepth && last.MaskStep == _maskStep && last.IsOutsideMask == _isOutsideMask)
            {
                if (texture is null) return Textures.None;
                for (int i = 0; i < Textures.Count; i++)
                {
                    if (last.Textures[i] == texture) return (ushort)i;
                    if (last.Textures[i] is not null) continue;
                    if (i > 0 && !(texture.SharesCalls && last.Textures[0]!.SharesCalls)) break;
                    // Glyphs of one line may lie in many textures; a third picture starts a new call, which is cheaper per pixel.
                    if (i > 1 && texture.Format != TextureFormat.Coverage) break;
                    last.Textures[i] = texture;
                    return (ushort)i;
                }
            }
        }
        NewCall(material, firstQuad).Textures[0] = texture;
        return texture is null ? Textures.None : (ushort)0;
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
            IsOutsideMask = _isOutsideMask,
        };
        return ref call;
    }
}
