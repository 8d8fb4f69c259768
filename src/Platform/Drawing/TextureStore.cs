using Kelvarin.Engine;
using Silk.NET.OpenGL;
using Texture = Kelvarin.Engine.Texture;

namespace Kelvarin.Platform;

/// <summary>The textures that are on the graphics device. It takes their changes, and frees what is gone or forgotten.</summary>
sealed unsafe class TextureStore
{
    readonly GL _gl;
    readonly int _largest;
    readonly List<Record> _records = [];
    readonly uint _nothing, _white, _broken;

    sealed class Record(TextureStore store, Texture texture, uint id)
    {
        public readonly TextureStore Store = store;
        public readonly WeakReference<Texture> Texture = new(texture);
        public readonly uint Id = id;

        /// <summary>Fixed from the start; other filters can be chosen later.</summary>
        public readonly bool HasCopies = texture is { Filter: TextureFilter.Shrinkable, Format: TextureFormat.Color } and not RenderTexture;

        public uint Frame, Depth;
        public (TextureFilter, TextureWrap, TextureWrap) Sampling;
    }

    public TextureStore(GL gl)
    {
        _gl = gl;
        _largest = gl.GetInteger(GetPName.MaxTextureSize);
        _nothing = Plain(0);
        _white = Plain(uint.MaxValue);
        _broken = Plain(0xffff00ff);
    }

    /// <summary>The device's number for a texture, with all changes sent. One that is gone is transparent; none is white.</summary>
    public uint Id(Texture? texture, RenderTexture? target = null)
    {
        if (texture is null) return _white;
        // A picture can't be read while it is drawn.
        if (texture.IsDestroyed || texture == target) return _nothing;
        if (texture.Device is not Record record || record.Store != this)
        {
            if (texture.Width > _largest || texture.Height > _largest) return TooLarge(texture);
            record = Create(texture);
        }
        else if (texture.ChangedRows is var (from, to) && from < to) Send(texture, record, from, to);
        if (record.Sampling != (texture.Filter, texture.WrapX, texture.WrapY)) SetSampling(texture, record);
        return record.Id;
    }

    /// <summary>Draws into a texture from now on, or into the window for none. Says no when it can't.</summary>
    public bool Aim(RenderTexture? target)
    {
        uint frame = 0;
        if (target is not null)
        {
            Id(target);
            if (target.IsDestroyed || target.Device is not Record record) return false;
            if (record.Frame == 0) MakeFrame(target, record);
            frame = record.Frame;
        }
        _gl.BindFramebuffer(FramebufferTarget.Framebuffer, frame);
        return true;
    }

    void MakeFrame(RenderTexture target, Record record)
    {
        record.Frame = _gl.GenFramebuffer();
        _gl.BindFramebuffer(FramebufferTarget.Framebuffer, record.Frame);
        _gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0,
            TextureTarget.Texture2D, record.Id, 0);
        record.Depth = _gl.GenRenderbuffer();
        _gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, record.Depth);
        // Masks need the stencil even where depth isn't asked for.
        _gl.RenderbufferStorage(RenderbufferTarget.Renderbuffer, InternalFormat.Depth24Stencil8, (uint)target.Width, (uint)target.Height);
        _gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, FramebufferAttachment.DepthStencilAttachment,
            RenderbufferTarget.Renderbuffer, record.Depth);
        _gl.Disable(EnableCap.ScissorTest);
        _gl.ColorMask(true, true, true, true);
        _gl.DepthMask(true);
        _gl.ClearColor(0, 0, 0, 0);
        _gl.Clear(ClearBufferMask.ColorBufferBit | ClearBufferMask.DepthBufferBit | ClearBufferMask.StencilBufferBit);
        _gl.Enable(EnableCap.ScissorTest);
    }

    uint TooLarge(Texture texture)
    {
        // Told once.
        if (texture.Device != this)
            Log.Error($"Texture \"{texture.Name}\" of {texture.Width} x {texture.Height} is too large for this graphics device");
        texture.Device = this;
        return _broken;
    }

    public void FreeGone()
    {
        for (int i = _records.Count - 1; i >= 0; i--)
        {
            var record = _records[i];
            if (record.Texture.TryGetTarget(out var texture) && !texture.IsDestroyed) continue;
            Free(record);
            if (texture is not null) texture.Device = null;
            _records[i] = _records[^1];
            _records.RemoveAt(_records.Count - 1);
        }
    }

    public int Count => _records.Count;

    void Free(Record record)
    {
        _gl.DeleteTexture(record.Id);
        if (record.Frame == 0) return;
        _gl.DeleteFramebuffer(record.Frame);
        _gl.DeleteRenderbuffer(record.Depth);
    }

    Record Create(Texture texture)
    {
        var record = new Record(this, texture, _gl.GenTexture());
        texture.Device = record;
        _records.Add(record);
        // Before there are pixels: drivers take the room for all smaller copies unless they know how many there will be.
        SetSampling(texture, record);
        var (inside, outside) = Formats(texture);
        for (int level = 0; level <= (record.HasCopies ? Texture.SmallerCopies : 0); level++)
        {
            var (width, height) = (Math.Max(texture.Width >> level, 1), Math.Max(texture.Height >> level, 1));
            _gl.TexImage2D(TextureTarget.Texture2D, level, inside, (uint)width, (uint)height, 0, outside, PixelType.UnsignedByte, null);
        }
        if (texture.Format == TextureFormat.Coverage)
        {
            // Read as white with alpha multiplied in, so that shaders needn't know the difference.
            int* red = stackalloc int[] { (int)GLEnum.Red, (int)GLEnum.Red, (int)GLEnum.Red, (int)GLEnum.Red };
            _gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureSwizzleRgba, red);
        }
        if (texture is not RenderTexture && texture.UsedRows is var (from, to) && from < to) Send(texture, record, from, to);
        return record;
    }

    void Send(Texture texture, Record record, int from, int to)
    {
        (from, to) = (Math.Max(from, 0), Math.Min(to, texture.Height));
        if (texture is not RenderTexture && from < to) SendPixels(texture, record, from, to);
        texture.ChangesTaken();
    }

    void SendPixels(Texture texture, Record record, int from, int to)
    {
        _gl.BindTexture(TextureTarget.Texture2D, record.Id);
        fixed (byte* pixels = &texture.Pixels[from * texture.Width * texture.BytesPerPixel])
            _gl.TexSubImage2D(TextureTarget.Texture2D, 0, 0, from, (uint)texture.Width, (uint)(to - from),
                Formats(texture).Outside, PixelType.UnsignedByte, pixels);
        if (record.HasCopies) SmallerCopies.Send(_gl, texture, from, to);
    }

    void SetSampling(Texture texture, Record record)
    {
        record.Sampling = (texture.Filter, texture.WrapX, texture.WrapY);
        _gl.BindTexture(TextureTarget.Texture2D, record.Id);
        Set(TextureParameterName.TextureMinFilter, texture.Filter switch
        {
            TextureFilter.Sharp => GLEnum.Nearest,
            _ when record.HasCopies => GLEnum.LinearMipmapNearest,
            _ => GLEnum.Linear,
        });
        Set(TextureParameterName.TextureMaxLevel, (GLEnum)(record.HasCopies ? Texture.SmallerCopies : 0));
        // Down to half size the picture itself is the sharpest source.
        _gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureLodBias, record.HasCopies ? -0.5f : 0);
        Set(TextureParameterName.TextureMagFilter, texture.Filter == TextureFilter.Sharp ? GLEnum.Nearest : GLEnum.Linear);
        Set(TextureParameterName.TextureWrapS, Wrap(texture.WrapX));
        Set(TextureParameterName.TextureWrapT, Wrap(texture.WrapY));

        static GLEnum Wrap(TextureWrap wrap) => wrap switch
        {
            TextureWrap.Repeat => GLEnum.Repeat,
            TextureWrap.Mirror => GLEnum.MirroredRepeat,
            _ => GLEnum.ClampToEdge,
        };
    }

    void Set(TextureParameterName name, GLEnum value) => _gl.TexParameter(TextureTarget.Texture2D, name, (int)value);

    uint Plain(uint color)
    {
        uint id = _gl.GenTexture();
        _gl.BindTexture(TextureTarget.Texture2D, id);
        _gl.TexImage2D(TextureTarget.Texture2D, 0, InternalFormat.Rgba8, 1, 1, 0, PixelFormat.Rgba, PixelType.UnsignedByte, &color);
        Set(TextureParameterName.TextureMinFilter, GLEnum.Nearest);
        Set(TextureParameterName.TextureMagFilter, GLEnum.Nearest);
        return id;
    }

    static (InternalFormat Inside, PixelFormat Outside) Formats(Texture texture) =>
        texture.Format == TextureFormat.Color ? (InternalFormat.Rgba8, PixelFormat.Rgba) : (InternalFormat.R8, PixelFormat.Red);
}
