using Kiv.Engine.Platform;

namespace Kiv.Engine.Drawing;

/// <summary>A picture that cameras draw on and sprites can show.</summary>
public sealed class RenderTarget : IDisposable
{
    private readonly IGraphicsDevice? _device;

    public RenderTarget(Graphics graphics, int width, int height)
    {
        (Width, Height) = (width, height);
        _device = graphics.Renderer?.Device;
        Texture = _device?.CreateTexture(new TextureSpec(width, height) { Target = true }) ?? 0;
        Content = new Texture(width, height, () => throw new InvalidOperationException("A render target has no file."));
        graphics.Renderer?.Adopt(Content, Texture);
    }

    public int Width { get; }
    public int Height { get; }

    /// <summary>The texture with the finished picture.</summary>
    public Texture Content { get; }

    internal int Texture { get; }

    public void Dispose() => _device?.DeleteTexture(Texture);
}
