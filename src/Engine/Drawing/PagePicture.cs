using System.Runtime.InteropServices;
using Kiv.Engine.Platform;

namespace Kiv.Engine.Drawing;

/// <summary>
/// The pixels of a texture and of its smaller versions, on their way to the graphics card. It can be created on any thread. PERF: this
/// memory isn't managed by the garbage collector. It is large and needed only for one frame, so it would cause frequent full collections.
/// </summary>
internal sealed unsafe class PagePicture : SafeHandle
{
    // Each texture also exists in half and quarter size. Its border of four pixels is still one pixel wide in the smallest version, so
    // neighbouring textures never mix.
    public const int Levels = 2;
    public const int Rim = 1 << Levels;

    public PagePicture(Texture texture, bool hasRim, int smallerLevels) : base(0, ownsHandle: true)
    {
        (Width, Height) = hasRim ? (WithRim(texture.Width), WithRim(texture.Height)) : (texture.Width, texture.Height);
        SmallerLevels = smallerLevels;
        handle = (nint)NativeMemory.Alloc((nuint)StartOf(smallerLevels + 1), sizeof(uint));
        texture.ReadInto(PixelsOf(0)[(hasRim ? Rim * Width + Rim : 0)..], Width);
        if (hasRim)
            FillRim(texture.Width, texture.Height);
        for (var level = 1; level <= smallerLevels; level++)
            Halve(level);
    }

    public int Width { get; }
    public int Height { get; }
    public int SmallerLevels { get; }
    public override bool IsInvalid => handle == 0;

    public static int WithRim(int length) => (length + 3 * Rim - 1) / Rim * Rim;

    /// <summary>Sends the pixels to the graphics card, and frees the memory.</summary>
    public void Send(IGraphicsDevice device, int page, int x, int y)
    {
        for (var level = 0; level <= SmallerLevels; level++)
            device.WriteTexture(page, level, new PixelArea(x >> level, y >> level, WidthOf(level), HeightOf(level)), MemoryMarshal.AsBytes(PixelsOf(level)));
        Dispose();
    }

    protected override bool ReleaseHandle()
    {
        NativeMemory.Free((void*)handle);
        return true;
    }

    private int WidthOf(int level) => Math.Max(1, Width >> level);

    private int HeightOf(int level) => Math.Max(1, Height >> level);

    private int StartOf(int level) => level == 0 ? 0 : StartOf(level - 1) + WidthOf(level - 1) * HeightOf(level - 1);

    private Span<uint> PixelsOf(int level) => new((uint*)handle + StartOf(level), WidthOf(level) * HeightOf(level));

    /// <summary>
    /// Repeats the outermost pixels around the picture. The border is wider at the right and bottom if that is needed to make the size
    /// divisible.
    /// </summary>
    private void FillRim(int width, int height)
    {
        var pixels = PixelsOf(0);
        for (var y = Rim; y < Rim + height; y++)
        {
            var row = pixels.Slice(y * Width, Width);
            for (var x = 0; x < Rim; x++)
                row[x] = row[Rim];
            for (var x = Rim + width; x < Width; x++)
                row[x] = row[x - 1];
        }
        for (var y = 0; y < Height; y++)
            if (Math.Clamp(y, Rim, Rim + height - 1) is var nearest && nearest != y)
                pixels.Slice(nearest * Width, Width).CopyTo(pixels[(y * Width)..]);
    }

    /// <summary>PERF: adds the four channels of a pixel in a single number, in which each channel has sixteen bits.</summary>
    private void Halve(int level)
    {
        const ulong Channels = 0x00FF_00FF_00FF_00FF, Rounding = 0x0002_0002_0002_0002;
        var from = PixelsOf(level - 1);
        var to = PixelsOf(level);
        var width = WidthOf(level);
        var height = HeightOf(level);
        var stride = WidthOf(level - 1);
        var (right, below) = (stride > 1 ? 1 : 0, HeightOf(level - 1) > 1 ? stride : 0);
        for (var y = 0; y < height; y++)
            for (var x = 0; x < width; x++)
            {
                var at = 2 * (y * stride + x);
                var sum = Spread(from[at]) + Spread(from[at + right]) + Spread(from[at + below]) + Spread(from[at + right + below]);
                var mean = (sum + Rounding) >> 2 & Channels;
                to[y * width + x] = (uint)(mean | mean >> 24);
            }

        static ulong Spread(ulong pixel) => pixel & 0x00FF_00FF | (pixel & 0xFF00_FF00) << 24;
    }
}
