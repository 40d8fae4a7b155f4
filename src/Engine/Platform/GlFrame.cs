/*
 * Wraps an OpenGL framebuffer that draws either into a caller's texture or into a multisampled
 * colour buffer of its own. The constructor binds the new framebuffer and leaves it bound, and the
 * attaching calls that follow rely on that. CopyTo transfers a rectangle of colour to another
 * framebuffer, and Delete frees the GL objects created here.
 */
using Silk.NET.OpenGL;

namespace Kiv.Engine.Platform;

/// <summary>A target for drawing other than the window, with a depth buffer.</summary>
internal sealed class GlFrame
{
    private const uint Samples = 4;

    private readonly GL _gl;
    private readonly (int Width, int Height) _size;
    private readonly uint _color;
    private readonly uint _depth;

    private GlFrame(GL gl, int width, int height, uint samples)
    {
        _gl = gl;
        _size = (width, height);
        Name = gl.GenFramebuffer();
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, Name);
        _depth = AddBuffer(FramebufferAttachment.DepthAttachment, InternalFormat.DepthComponent24, samples);
        // With 0 samples the colour comes from the caller's texture, so _color stays 0 and Delete
        // skips it.
        if (samples > 0)
            _color = AddBuffer(FramebufferAttachment.ColorAttachment0, InternalFormat.Rgba8, samples);
    }

    public uint Name { get; }
    public int Width => _size.Width;
    public int Height => _size.Height;

    public static GlFrame ForTexture(GL gl, uint texture, int width, int height)
    {
        var frame = new GlFrame(gl, width, height, 0);
        gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, texture, 0);
        return frame;
    }

    /// <summary>Creates a target with several samples per pixel. They are combined when the picture is copied.</summary>
    public static GlFrame ForSamples(GL gl, int width, int height) => new(gl, width, height, Samples);

    public void CopyTo(uint frame, in PixelArea area)
    {
        var left = area.X;
        var bottom = area.Y;
        var right = area.X + area.Width;
        var top = area.Y + area.Height;
        _gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, Name);
        _gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, frame);
        // Both rectangles are the same, because OpenGL can't scale while it combines samples. An
        // area of (10, 20, 30, 40) has the corners (10, 20) and (40, 60).
        _gl.BlitFramebuffer(left, bottom, right, top, left, bottom, right, top, ClearBufferMask.ColorBufferBit, BlitFramebufferFilter.Nearest);
    }

    public void Delete()
    {
        // The texture passed to ForTexture isn't deleted here, so it stays the caller's to delete.
        _gl.DeleteFramebuffer(Name);
        _gl.DeleteRenderbuffer(_depth);
        if (_color != 0)
            _gl.DeleteRenderbuffer(_color);
    }

    private uint AddBuffer(FramebufferAttachment place, InternalFormat format, uint samples)
    {
        var buffer = _gl.GenRenderbuffer();
        _gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, buffer);
        // A sample count of 0 gives ordinary storage, which matches a plain texture as the colour
        // attachment.
        _gl.RenderbufferStorageMultisample(RenderbufferTarget.Renderbuffer, samples, format, (uint)_size.Width, (uint)_size.Height);
        _gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, place, RenderbufferTarget.Renderbuffer, buffer);
        return buffer;
    }
}
