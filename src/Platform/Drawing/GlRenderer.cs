using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;
using Silk.NET.OpenGL;

namespace Kelvarin.Platform;

/// <summary>Executes a <see cref="DrawQueue"/> on the graphics device, in order.</summary>
public sealed class GlRenderer
{
    /// <summary>
    /// The environment variable that makes any driver draw as with a graphics card ("card") or without one ("software").
    /// </summary>
    public const string DrawingVariable = "KELVARIN_DRAWING";

    readonly GL _gl;
    readonly TextureStore _textures;
    readonly MeshStore _meshes;
    readonly QuadBuffer _quads;
    readonly ShaderLibrary _shaders;
    long _viewsBegun;
    Area _viewport;
    Matrix4x4 _projection;
    bool _isUpsideDown;

    /// <summary>Whole pixels of a target, from its lower left corner.</summary>
    readonly record struct Area(int X, int Y, int Width, int Height);

    /// <summary>Needs the drawing context of a window on this thread.</summary>
    internal GlRenderer(GL gl)
    {
        _gl = gl;
        _gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        _gl.PixelStore(PixelStoreParameter.PackAlignment, 1);
        _gl.Enable(EnableCap.Blend);
        _gl.Enable(EnableCap.ScissorTest);
        _gl.DepthFunc(DepthFunction.Lequal);
        IsSoftware = Environment.GetEnvironmentVariable(DrawingVariable) switch
        {
            "card" => false,
            "software" => true,
            _ => IsSoftwareDriver(gl.GetStringS(StringName.Renderer) ?? ""),
        };
        _textures = new TextureStore(gl, IsSoftware);
        _meshes = new MeshStore(gl, IsSoftware);
        _quads = new QuadBuffer(gl);
        _shaders = new ShaderLibrary(gl);
    }

    /// <summary>It draws in the way that is fast without a graphics card, where the driver uses the processor.</summary>
    public bool IsSoftware { get; }

    /// <summary>Draw calls of the last frame.</summary>
    public int Calls { get; private set; }

    /// <summary>Textures that are on the device now.</summary>
    public int TextureCount => _textures.Count;

    /// <summary>Meshes that are on the device now.</summary>
    public int MeshCount => _meshes.Count;

    public void Draw(DrawQueue queue, int windowWidth, int windowHeight)
    {
        _textures.FreeUnused();
        _meshes.FreeUnused();
        Calls = 0;
        _gl.Scissor(0, 0, (uint)windowWidth, (uint)windowHeight);
        Clear(Color.Black, true);
        _quads.Send(queue.Vertices);

        var calls = queue.Calls;
        int next = 0;
        for (int i = 0; i < queue.Views.Count; i++)
        {
            var view = queue.Views[i];
            bool canDraw = _textures.BindTarget(view.Target);
            if (canDraw) Begin(view);
            for (; next < calls.Length && calls[next].View == i; next++)
                if (canDraw) Draw(calls[next], view, queue);
        }
        _textures.BindTarget(null);
    }

    internal void Upload(Engine.Texture texture) => _textures.Id(texture);

    static bool IsSoftwareDriver(string name) => ((string[])["llvmpipe", "softpipe", "software", "swiftshader", "basic render"])
        .Any(word => name.Contains(word, StringComparison.OrdinalIgnoreCase));

    /// <summary>Reads the back buffer; call it before the swap.</summary>
    internal unsafe Screenshot Read(int width, int height)
    {
        byte[] pixels = new byte[width * height * 4];
        _gl.BindFramebuffer(FramebufferTarget.Framebuffer, 0);
        fixed (byte* first = pixels) _gl.ReadPixels(0, 0, (uint)width, (uint)height, PixelFormat.Rgba, PixelType.UnsignedByte, first);
        // OpenGL returns the bottom row first.
        int stride = width * 4;
        byte[] row = new byte[stride];
        for (int i = 0; i < height / 2; i++)
        {
            var upper = pixels.AsSpan(i * stride, stride);
            var lower = pixels.AsSpan((height - 1 - i) * stride, stride);
            upper.CopyTo(row);
            lower.CopyTo(upper);
            row.CopyTo(lower);
        }
        return new Screenshot(width, height, pixels);
    }

    void Begin(in View view)
    {
        _viewsBegun++;
        _isUpsideDown = view.Target is not null;
        var whole = view.Target is { } target ? new Rect(0, 0, target.Width, target.Height) : Screen.Pixels;
        var exact = new Rect(whole.X + view.Viewport.X * whole.Width, whole.Y + view.Viewport.Y * whole.Height,
            view.Viewport.Width * whole.Width, view.Viewport.Height * whole.Height);
        // Our textures have their top row first, OpenGL's targets the bottom one.
        if (_isUpsideDown) exact = exact with { Y = whole.Height - exact.YMax };

        _viewport = Around(exact);
        _gl.Viewport(_viewport.X, _viewport.Y, (uint)_viewport.Width, (uint)_viewport.Height);
        // A viewport has whole pixels. The projection makes up for the rounding, or text would blur.
        var stretch = exact.Size / new Vector2(Math.Max(_viewport.Width, 1), Math.Max(_viewport.Height, 1));
        var shift = (exact.Center - new Vector2(_viewport.X + _viewport.Width / 2f, _viewport.Y + _viewport.Height / 2f)) * 2
            / new Vector2(Math.Max(_viewport.Width, 1), Math.Max(_viewport.Height, 1));
        var fit = Matrix4x4.Identity;
        (fit.M11, fit.M22, fit.M41, fit.M42) = (stretch.X, _isUpsideDown ? -stretch.Y : stretch.Y, shift.X, shift.Y);
        _projection = view.Projection * fit;

        if (view.Clear is null && !view.ClearDepth) return;
        _gl.Scissor(_viewport.X, _viewport.Y, (uint)_viewport.Width, (uint)_viewport.Height);
        Clear(view.Clear, view.ClearDepth);
    }

    void Clear(Color? color, bool depth)
    {
        var what = ClearBufferMask.StencilBufferBit;
        if (color is { } c)
        {
            _gl.ColorMask(true, true, true, true);
            _gl.ClearColor(c.R * c.A, c.G * c.A, c.B * c.A, c.A);
            what |= ClearBufferMask.ColorBufferBit;
        }
        if (depth)
        {
            _gl.DepthMask(true);
            what |= ClearBufferMask.DepthBufferBit;
        }
        _gl.Clear(what);
    }

    void Draw(in DrawCall call, in View view, DrawQueue queue)
    {
        if (call.Material is { IsDestroyed: true } || call.Mesh is { IsDestroyed: true }) return;
        var clip = call.Clip is { } rect ? Pixels(rect) : _viewport;
        if (clip.Width <= 0 || clip.Height <= 0) return;
        _gl.Scissor(clip.X, clip.Y, (uint)clip.Width, (uint)clip.Height);
        SetMask(call);
        if (call.Mesh is null)
        {
            DrawQuads(call, view, queue);
            return;
        }
        var bones = queue.Bones.Slice(call.FirstBone, call.Bones);
        DrawMesh(call, view, bones, ShaderSwitches.None);
        // The outline comes second, so that the depth test spares most of its pixels.
        if (call.Material!.DrawsOutline && view.UsesDepth) DrawMesh(call, view, bones, ShaderSwitches.Outline);
    }

    void DrawQuads(in DrawCall call, in View view, DrawQueue queue)
    {
        int slots = call.Textures[1] is null ? 1 : call.Textures[2] is null ? 2 : Textures.Count;
        // Uploading binds textures too, so all are uploaded before any is bound.
        Span<uint> ids = stackalloc uint[Textures.Count];
        for (int i = 0; i < slots; i++) ids[i] = _textures.Id(call.Textures[i], view.Target);
        var quads = queue.Vertices.Slice(call.FirstQuad * 4, call.Quads * 4);
        bool isSplit = IsSoftware && (slots == 1 || TextureRuns.AreCheaper(quads, slots, PixelsPerUnit(view, quads[0].Position)));
        Use(call, view, isSplit ? 1 : slots, ShaderSwitches.None).SetLights(view.Lighting ?? Lighting.Even, -1);
        _gl.Disable(EnableCap.CullFace);
        if (isSplit)
        {
            DrawRuns(call, quads, ids);
            return;
        }
        for (int i = slots - 1; i >= 0; i--) Bind(i, ids[i]);
        _quads.Draw(call.FirstQuad, call.Quads);
    }

    /// <summary>The size of one unit at this place, which is far larger in a camera's view than in the interface's.</summary>
    float PixelsPerUnit(in View view, Vector3 at)
    {
        var to = view.Projection;
        float depth = Math.Abs(at.X * to.M14 + at.Y * to.M24 + at.Z * to.M34 + to.M44);
        return new Vector3(to.M12, to.M22, to.M32).Length() * _viewport.Height / 2 / Math.Max(depth, 0.01f);
    }

    void DrawRuns(in DrawCall call, ReadOnlySpan<Vertex> quads, ReadOnlySpan<uint> ids)
    {
        var toPixels = _projection * Matrix4x4.CreateScale(_viewport.Width / 2f, _viewport.Height / 2f, 1);
        for (int next = call.FirstQuad; !quads.IsEmpty;)
        {
            var (slot, count) = TextureRuns.First(quads);
            uint sampler = 0;
            // Choosing a mipmap for each pixel takes a software driver longer than reading the texture.
            if (call.Textures[slot] is { } texture && _textures.WholeSampler(texture) is > 0 and var whole)
            {
                (bool needMipmaps, count) = TextureRuns.FirstAlike(quads[..(count * 4)], texture, toPixels);
                if (!needMipmaps) sampler = whole;
            }
            Bind(0, ids[slot], sampler);
            _quads.Draw(next, count);
            next += count;
            quads = quads[(count * 4)..];
        }
    }

    void DrawMesh(in DrawCall call, in View view, ReadOnlySpan<Matrix4x4> bones, ShaderSwitches pass)
    {
        var mesh = call.Mesh!;
        if (pass == ShaderSwitches.None && call.Material!.Has(ShaderTraits.Surfaces))
        {
            foreach (var run in _meshes.RunsOf(mesh, call.SubMesh))
            {
                SelectMesh(call, view, bones, run.Needs);
                _meshes.Draw(mesh, run.First, run.Count);
            }
            return;
        }
        SelectMesh(call, view, bones, pass);
        bool isRough = IsSoftware && call.Material!.Has(ShaderTraits.Rough) && _viewport.Height <= RoughTriangles.LargestView;
        if (isRough && mesh.SubMeshes.Length == 1)
        {
            _meshes.DrawRough(mesh);
            return;
        }
        var (first, count) = mesh.RangeOf(call.SubMesh);
        _meshes.Draw(mesh, first, count);
    }

    /// <summary>Selects the shader with everything that it needs for a mesh.</summary>
    void SelectMesh(in DrawCall call, in View view, ReadOnlySpan<Matrix4x4> bones, ShaderSwitches switches)
    {
        var material = call.Material!;
        var picture = material.GetTexture(Material.Picture);
        uint pictureId = _textures.Id(picture, view.Target);
        switches |= ShaderSwitches.Mesh | (bones.IsEmpty ? 0 : ShaderSwitches.Skinned);
        var shader = Use(call, view, picture is null ? 0 : 1, switches);
        shader.SetLights(view.Lighting ?? Lighting.Even, 1 << call.Layer);
        shader.SetMesh(call.World, bones, call.Color, material.GetVector(Material.PictureArea));
        // The sky never reads a mipmap.
        bool isWhole = IsSoftware && shader.Source.Has(ShaderTraits.Sky);
        Bind(0, pictureId, isWhole && picture is not null ? _textures.WholeSampler(picture) : 0);

        bool isOutline = (switches & ShaderSwitches.Outline) != 0;
        Switch(EnableCap.CullFace, isOutline || (shader.Source.Has(ShaderTraits.Cull) && material.GetFloat(Material.TwoSided) == 0));
        _gl.CullFace(isOutline ? TriangleFace.Front : TriangleFace.Back);
        bool isMirrored = call.World.GetDeterminant() < 0;
        _gl.FrontFace(isMirrored == _isUpsideDown ? FrontFaceDirection.CW : FrontFaceDirection.Ccw);
    }

    /// <summary>Selects the call's shader, and sets its view, material, depth and blend state.</summary>
    Shader Use(in DrawCall call, in View view, int slots, ShaderSwitches switches)
    {
        bool isMask = call.MaskStep != MaskStep.None;
        if (isMask) switches |= ShaderSwitches.Mask;
        if (view.Lighting is { } lighting && call.Material?.Source is { } source)
        {
            if (source.UsesFog && lighting.Fog is not null) switches |= ShaderSwitches.Fog;
            if (source.UsesLamps && lighting.Lamps.Count > 0) switches |= ShaderSwitches.Lamps;
        }
        var shader = _shaders.Get(call.Material?.Shader ?? ShaderSource.DefaultName, new(slots, switches, call.Material?.Features ?? 0));
        _gl.UseProgram(shader.Id);
        if (shader.View != _viewsBegun)
        {
            shader.View = _viewsBegun;
            // Outlines are as wide in a small view as in one that fills the screen.
            var eye = view.Eye with { Zoom = view.Eye.Zoom * _viewport.Height / Screen.Pixels.Height };
            shader.SetView(_projection, eye, view.Lighting ?? Lighting.Even);
        }
        shader.SetMaterial(call.Material, _textures, view.Target);

        var traits = shader.Source;
        Switch(EnableCap.DepthTest, view.UsesDepth && !isMask);
        _gl.DepthMask(traits.Has(ShaderTraits.Depth));
        bool adds = traits.Has(ShaderTraits.Add);
        Switch(EnableCap.Blend, adds || !(view.Replaces || traits.Has(ShaderTraits.Opaque)));
        // Added light leaves alpha alone, so that it still adds when its texture is drawn over something else.
        if (adds) _gl.BlendFuncSeparate(BlendingFactor.One, BlendingFactor.One, BlendingFactor.Zero, BlendingFactor.One);
        else _gl.BlendFunc(BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha);
        Calls++;
        return shader;
    }

    void Switch(EnableCap capability, bool isOn)
    {
        if (isOn) _gl.Enable(capability);
        else _gl.Disable(capability);
    }

    /// <param name="sampler">0 for the texture's own sampling.</param>
    void Bind(int unit, uint texture, uint sampler = 0)
    {
        _gl.BindSampler((uint)unit, sampler);
        _gl.ActiveTexture(TextureUnit.Texture0 + unit);
        _gl.BindTexture(TextureTarget.Texture2D, texture);
    }

    /// <summary>The stencil counts the masks that cover each pixel; a call draws only where all of its masks do.</summary>
    void SetMask(in DrawCall call)
    {
        bool isMask = call.MaskStep != MaskStep.None;
        _gl.ColorMask(!isMask, !isMask, !isMask, !isMask);
        if (!isMask && call.MaskDepth == 0)
        {
            _gl.Disable(EnableCap.StencilTest);
            return;
        }
        _gl.Enable(EnableCap.StencilTest);
        _gl.StencilFunc(StencilFunction.Equal, call.MaskDepth - (call.IsOutsideMask ? 1 : 0), 255);
        _gl.StencilOp(StencilOp.Keep, StencilOp.Keep, call.MaskStep switch
        {
            MaskStep.Begin => StencilOp.Incr,
            MaskStep.End => StencilOp.Decr,
            _ => StencilOp.Keep,
        });
    }

    /// <summary>The pixels of a rectangle in the view's space, inside the view.</summary>
    Area Pixels(Rect rect)
    {
        var (a, b) = (OnTarget(rect.Min), OnTarget(rect.Max));
        var (min, max) = (Vector2.Min(a, b), Vector2.Max(a, b));
        int left = Math.Max((int)MathF.Round(min.X), _viewport.X), bottom = Math.Max((int)MathF.Round(min.Y), _viewport.Y);
        int right = Math.Min((int)MathF.Round(max.X), _viewport.X + _viewport.Width);
        int top = Math.Min((int)MathF.Round(max.Y), _viewport.Y + _viewport.Height);
        return new Area(left, bottom, right - left, top - bottom);
    }

    Vector2 OnTarget(Vector2 point)
    {
        var at = Vector4.Transform(new Vector4(point, 0, 1), _projection);
        // Clamped, so that far-away points still fit into an int.
        var part = Vector2.Clamp(new Vector2(at.X, at.Y) / at.W, new(-2), new(2)) / 2 + new Vector2(0.5f);
        return new Vector2(_viewport.X, _viewport.Y) + part * new Vector2(_viewport.Width, _viewport.Height);
    }

    static Area Around(Rect exact)
    {
        // The tolerance keeps float errors from adding a pixel.
        int left = (int)MathF.Floor(exact.X + 0.01f), bottom = (int)MathF.Floor(exact.Y + 0.01f);
        return new Area(left, bottom, (int)MathF.Ceiling(exact.XMax - 0.01f) - left, (int)MathF.Ceiling(exact.YMax - 0.01f) - bottom);
    }
}
