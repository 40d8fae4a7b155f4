using System.Numerics;

namespace Kiv.Engine.Platform;

/// <summary>
/// The few things that drawing asks of a graphics card. Everything is named by numbers above 0 that the device gives out.
/// Pixels are rows from top to bottom, colours multiplied by their alpha.
/// </summary>
public interface IGraphicsDevice : IDisposable
{
    int CreateTexture(in TextureSpec spec);

    void WriteTexture(int texture, int level, in PixelArea area, ReadOnlySpan<byte> pixels);

    void DeleteTexture(int texture);

    int CreateProgram(string name, string vertexSource, string fragmentSource);

    /// <summary>Seen from outside, corners follow each other anticlockwise.</summary>
    int CreateMesh(ReadOnlySpan<MeshVertex> vertices, ReadOnlySpan<int> indices);

    void DeleteMesh(int mesh);

    /// <summary>Chooses where the following calls draw, and clears it if asked.</summary>
    void BeginPass(in DrawPass pass);

    /// <summary>Hands over the triangles that the following <see cref="Draw"/> calls refer to.</summary>
    void Send(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<int> indices);

    void Draw(in DrawCall call);

    void DrawMesh(in MeshCall call);

    /// <summary>Reads four bytes a pixel from what the last pass drew into.</summary>
    void ReadPixels(in PixelArea area, Span<byte> pixels);
}

public readonly record struct PixelArea(int X, int Y, int Width, int Height);

public readonly record struct TextureSpec(int Width, int Height)
{
    /// <summary>One byte a pixel, read as alpha, in place of four.</summary>
    public bool AlphaOnly { get; init; }

    /// <summary>How many levels of half the size follow; the caller writes them.</summary>
    public int SmallerLevels { get; init; }

    public bool Repeat { get; init; }

    /// <summary>Passes may draw into it.</summary>
    public bool Target { get; init; }
}

/// <summary>One render pass: one target and one camera.</summary>
public readonly record struct DrawPass(PixelArea Viewport, Matrix4x4 View)
{
    /// <summary>Texture to draw into, or 0 for the window.</summary>
    public int Target { get; init; }

    /// <summary>Meshes will be drawn.</summary>
    public bool NeedsDepth { get; init; }

    /// <summary>Red, green, blue and alpha to fill the viewport with first.</summary>
    public Vector4? Clear { get; init; }
}

/// <summary>A run of triangles with one texture and one look.</summary>
public readonly record struct DrawCall(int Program, int Texture, int FirstIndex, int IndexCount)
{
    public ShaderValues? Values { get; init; }

    /// <summary>Nothing is drawn outside; an empty area means no limit.</summary>
    public PixelArea Clip { get; init; }
}

public readonly record struct MeshCall(int Program, int Texture, int Mesh)
{
    public ShaderValues? Values { get; init; }

    /// <summary>Where the whole view lies; it may reach beyond what is drawn into.</summary>
    public PixelArea Viewport { get; init; }
    public PixelArea Clip { get; init; }

    /// <summary>From each bone's resting place to its place in the world.</summary>
    public ReadOnlyMemory<Matrix4x4> Bones { get; init; }

    /// <summary>The z in the middle of the mesh, and how far it may reach to both sides.</summary>
    public Vector2 Depth { get; init; }

    /// <summary>Draws only the faces that look away.</summary>
    public bool BackFaces { get; init; }
}
