using Kelvarin.Data;
using Kelvarin.Engine;
using Silk.NET.OpenGL;
using Texture = Kelvarin.Engine.Texture;

namespace Kelvarin.Platform;

/// <summary>The textures that are on the graphics device. It uploads their changes, and frees disposed and collected ones.</summary>
sealed unsafe class TextureStore
{
    /// <summary>
    /// Added to the logarithm of the shrinking that chooses a mipmap. Down to half size the picture itself is the sharpest source. Exactly
    /// there, rounding must not choose between two levels.
    /// </summary>
    public const float MipmapBias = -0.55f;

    readonly GL _gl;
    readonly int _largest;
    readonly List<Record> _records = [];
    readonly uint _nothing, _white, _broken;
    readonly bool _isSoftware;
    readonly Dictionary<(TextureWrap, TextureWrap), uint> _wholeSamplers = [];
    FrameBuffer? _bound;

    sealed class Record(TextureStore store, Texture texture, uint id)
    {
        public readonly TextureStore Store = store;
        public readonly WeakReference<Texture> Texture = new(texture);
        public readonly uint Id = id;

        /// <summary>Fixed at creation, though the filter can change later.</summary>
        public readonly int Mipmaps = texture is RenderTexture || texture.Format != TextureFormat.Color ? 0 : texture.Filter switch
        {
            TextureFilter.Shrinkable => Kelvarin.Engine.Texture.Mipmaps,
            TextureFilter.Mipmapped => int.Log2(Math.Max(texture.Width, texture.Height)),
            _ => 0,
        };

        public FrameBuffer? Frame;
        public (TextureFilter, TextureWrap, TextureWrap) Sampling;
    }

    public TextureStore(GL gl, bool isSoftware)
    {
        (_gl, _isSoftware) = (gl, isSoftware);
        _largest = gl.GetInteger(GetPName.MaxTextureSize);
        _nothing = Plain(0);
        _white = Plain(uint.MaxValue);
        _broken = Plain(0xffff00ff);
    }

    /// <summary>The device's id of a texture, with all changes uploaded. A disposed one is transparent; null is white.</summary>
    public uint Id(Texture? texture, RenderTexture? target = null)
    {
        if (texture is null) return _white;
        if (texture is DepthTexture { Owner: var owner })
            return owner != target && owner.Device is Record { Frame: { } frame } ? frame.ReadDepth(_bound) : _white;
        // A texture can't be read while it is the target.
        if (texture.IsDestroyed || texture == target) return _nothing;
        if (texture.Device is not Record record || record.Store != this)
        {
            if (texture.Width > _largest || texture.Height > _largest) return TooLarge(texture);
            record = Create(texture);
        }
        else if (texture.Changes.Length > 0) Send(texture, record);
        if (record.Sampling != (texture.Filter, texture.WrapX, texture.WrapY)) SetSampling(texture, record);
        return record.Id;
    }

    /// <summary>Makes a texture the target, or the window for null. Returns false when the texture can't be drawn into.</summary>
    public bool BindTarget(RenderTexture? target)
    {
        _bound?.Resolve();
        _bound = null;
        if (target is not null)
        {
            Id(target);
            if (target.IsDestroyed || target.Device is not Record record) return false;
            _bound = record.Frame ??= new FrameBuffer(_gl, record.Id, target);
        }
        _gl.BindFramebuffer(FramebufferTarget.Framebuffer, _bound?.Id ?? 0);
        return true;
    }

    uint TooLarge(Texture texture)
    {
        // Logged only once.
        if (texture.Device != this)
            Log.Error($"Texture \"{texture.Name}\" of {texture.Width} x {texture.Height} is too large for this graphics device");
        texture.Device = this;
        return _broken;
    }

    public void FreeUnused()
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
        record.Frame?.Dispose();
    }

    Record Create(Texture texture)
    {
        var record = new Record(this, texture, _gl.GenTexture());
        texture.Device = record;
        _records.Add(record);
        // First, because drivers allocate all mipmap levels unless they know how many there will be.
        SetSampling(texture, record);
        var (inside, outside) = Formats(texture);
        // Mipmaps add up to a third.
        if (_isSoftware) Allocator.PreferHugePages(texture.Width * texture.Height * texture.BytesPerPixel / 3 * 4);
        for (int level = 0; level <= record.Mipmaps; level++)
        {
            var (width, height) = (Math.Max(texture.Width >> level, 1), Math.Max(texture.Height >> level, 1));
            // New memory on a graphics card may hold anything.
            fixed (byte* clear = texture is RenderTexture ? new byte[width * height * 4] : null)
                _gl.TexImage2D(TextureTarget.Texture2D, level, inside, (uint)width, (uint)height,
                    0, outside, PixelType.UnsignedByte, clear);
        }
        if (texture.Format == TextureFormat.Coverage)
        {
            // Sampled as premultiplied white, so that shaders needn't know the difference.
            int* red = stackalloc int[] { (int)GLEnum.Red, (int)GLEnum.Red, (int)GLEnum.Red, (int)GLEnum.Red };
            _gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureSwizzleRgba, red);
        }
        texture.RepeatChanges();
        if (texture.Changes.Length > 0) Send(texture, record);
        return record;
    }

    void Send(Texture texture, Record record)
    {
        _gl.BindTexture(TextureTarget.Texture2D, record.Id);
        var whole = new Rect(0, 0, texture.Width, texture.Height);
        foreach (var change in texture.Changes)
            if (change.Intersect(whole) is { Width: > 0, Height: > 0 } area) SendPixels(texture, record, area);
        texture.ChangesTaken();
    }

    void SendPixels(Texture texture, Record record, Rect area)
    {
        var (x, y, width, height) = ((int)area.X, (int)area.Y, (uint)area.Width, (uint)area.Height);
        _gl.PixelStore(PixelStoreParameter.UnpackRowLength, texture.Width);
        fixed (byte* pixels = &texture.Pixels[(y * texture.Width + x) * texture.BytesPerPixel])
            _gl.TexSubImage2D(TextureTarget.Texture2D, 0, x, y, width, height, Formats(texture).Outside, PixelType.UnsignedByte, pixels);
        _gl.PixelStore(PixelStoreParameter.UnpackRowLength, 0);
        if (record.Mipmaps > 0) MipmapUpload.Send(_gl, texture, area, record.Mipmaps);
    }

    void SetSampling(Texture texture, Record record)
    {
        record.Sampling = (texture.Filter, texture.WrapX, texture.WrapY);
        _gl.BindTexture(TextureTarget.Texture2D, record.Id);
        Set(TextureParameterName.TextureMinFilter, texture.Filter switch
        {
            TextureFilter.Sharp => GLEnum.Nearest,
            TextureFilter.Mipmapped when record.Mipmaps > 0 && !_isSoftware => GLEnum.LinearMipmapLinear,
            _ when record.Mipmaps > 0 => GLEnum.LinearMipmapNearest,
            _ => GLEnum.Linear,
        });
        Set(TextureParameterName.TextureMaxLevel, (GLEnum)record.Mipmaps);
        _gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureLodBias, record.Mipmaps > 0 ? MipmapBias : 0);
        Set(TextureParameterName.TextureMagFilter, texture.Filter == TextureFilter.Sharp ? GLEnum.Nearest : GLEnum.Linear);
        Set(TextureParameterName.TextureWrapS, Wrap(texture.WrapX));
        Set(TextureParameterName.TextureWrapT, Wrap(texture.WrapY));
    }

    static GLEnum Wrap(TextureWrap wrap) => wrap switch
    {
        TextureWrap.Repeat => GLEnum.Repeat,
        TextureWrap.Mirror => GLEnum.MirroredRepeat,
        _ => GLEnum.ClampToEdge,
    };

    /// <summary>A sampler that reads the texture without its mipmaps. 0, which is the texture's own sampling, if it has none.</summary>
    public uint WholeSampler(Texture texture)
    {
        if (texture.Device is not Record { Mipmaps: > 0 } || texture.Filter == TextureFilter.Sharp) return 0;
        var wrap = (texture.WrapX, texture.WrapY);
        if (_wholeSamplers.TryGetValue(wrap, out uint sampler)) return sampler;
        sampler = _gl.GenSampler();
        _gl.SamplerParameter(sampler, SamplerParameterI.MinFilter, (int)GLEnum.Linear);
        _gl.SamplerParameter(sampler, SamplerParameterI.MagFilter, (int)GLEnum.Linear);
        _gl.SamplerParameter(sampler, SamplerParameterI.WrapS, (int)Wrap(texture.WrapX));
        _gl.SamplerParameter(sampler, SamplerParameterI.WrapT, (int)Wrap(texture.WrapY));
        return _wholeSamplers[wrap] = sampler;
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
