using Kelvarin.Engine;
using Silk.NET.OpenGL;

namespace Kelvarin.Platform;

/// <summary>What a render texture is drawn through. With several samples it draws into separate buffers, and resolves them.</summary>
sealed unsafe class FrameBuffer : IDisposable
{
    readonly GL _gl;
    readonly int _width, _height;
    readonly uint _resolved, _depth, _sampledColor, _sampledDepth;
    bool _isDepthStale;

    public FrameBuffer(GL gl, uint color, RenderTexture texture)
    {
        (_gl, _width, _height) = (gl, texture.Width, texture.Height);
        // Masks need the stencil even where no depth is asked for.
        _depth = gl.GenTexture();
        gl.BindTexture(GLEnum.Texture2D, _depth);
        gl.TexParameter(GLEnum.Texture2D, GLEnum.TextureMinFilter, (int)GLEnum.Nearest);
        gl.TexParameter(GLEnum.Texture2D, GLEnum.TextureMagFilter, (int)GLEnum.Nearest);
        gl.TexParameter(GLEnum.Texture2D, GLEnum.TextureWrapS, (int)GLEnum.ClampToEdge);
        gl.TexParameter(GLEnum.Texture2D, GLEnum.TextureWrapT, (int)GLEnum.ClampToEdge);
        gl.TexImage2D(GLEnum.Texture2D, 0, InternalFormat.Depth24Stencil8, (uint)_width, (uint)_height, 0, GLEnum.DepthStencil,
            GLEnum.UnsignedInt248, null);
        Id = _resolved = gl.GenFramebuffer();
        gl.BindFramebuffer(GLEnum.Framebuffer, _resolved);
        gl.FramebufferTexture2D(GLEnum.Framebuffer, GLEnum.ColorAttachment0, GLEnum.Texture2D, color, 0);
        gl.FramebufferTexture2D(GLEnum.Framebuffer, GLEnum.DepthStencilAttachment, GLEnum.Texture2D, _depth, 0);

        var cleared = ClearBufferMask.DepthBufferBit | ClearBufferMask.StencilBufferBit;
        int samples = Math.Min(texture.Samples, gl.GetInteger(GLEnum.MaxSamples));
        if (samples > 1)
        {
            Id = gl.GenFramebuffer();
            gl.BindFramebuffer(GLEnum.Framebuffer, Id);
            _sampledColor = AttachSampled(GLEnum.ColorAttachment0, GLEnum.Rgba8, samples);
            _sampledDepth = AttachSampled(GLEnum.DepthStencilAttachment, GLEnum.Depth24Stencil8, samples);
            cleared |= ClearBufferMask.ColorBufferBit;
        }
        gl.Scissor(0, 0, (uint)_width, (uint)_height);
        gl.ColorMask(true, true, true, true);
        gl.DepthMask(true);
        gl.ClearColor(0, 0, 0, 0);
        gl.Clear(cleared);
    }

    /// <summary>The frame buffer to draw into.</summary>
    public uint Id { get; }

    /// <summary>Resolves the samples into the texture. Changes the bound frame buffer.</summary>
    public void Resolve()
    {
        if (Id == _resolved) return;
        Copy(ClearBufferMask.ColorBufferBit);
        _isDepthStale = true;
    }

    /// <summary>Returns the depth texture, resolved if need be; <paramref name="bound"/> stays the target.</summary>
    public uint ReadDepth(FrameBuffer? bound)
    {
        if (!_isDepthStale) return _depth;
        _isDepthStale = false;
        Copy(ClearBufferMask.DepthBufferBit);
        _gl.BindFramebuffer(GLEnum.Framebuffer, bound?.Id ?? 0);
        return _depth;
    }

    public void Dispose()
    {
        _gl.DeleteFramebuffer(_resolved);
        _gl.DeleteTexture(_depth);
        if (Id == _resolved) return;
        _gl.DeleteFramebuffer(Id);
        _gl.DeleteRenderbuffer(_sampledColor);
        _gl.DeleteRenderbuffer(_sampledDepth);
    }

    void Copy(ClearBufferMask what)
    {
        _gl.BindFramebuffer(GLEnum.ReadFramebuffer, Id);
        _gl.BindFramebuffer(GLEnum.DrawFramebuffer, _resolved);
        _gl.Disable(EnableCap.ScissorTest);
        _gl.BlitFramebuffer(0, 0, _width, _height, 0, 0, _width, _height, what, GLEnum.Nearest);
        _gl.Enable(EnableCap.ScissorTest);
    }

    uint AttachSampled(GLEnum attachment, GLEnum format, int samples)
    {
        uint buffer = _gl.GenRenderbuffer();
        _gl.BindRenderbuffer(GLEnum.Renderbuffer, buffer);
        _gl.RenderbufferStorageMultisample(GLEnum.Renderbuffer, (uint)samples, format, (uint)_width, (uint)_height);
        _gl.FramebufferRenderbuffer(GLEnum.Framebuffer, attachment, GLEnum.Renderbuffer, buffer);
        return buffer;
    }
}
