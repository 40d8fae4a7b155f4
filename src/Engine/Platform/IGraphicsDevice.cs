using System.Numerics;

namespace Kiv.Engine.Platform;

/// <summary>
/// The functions of a graphics card that the engine needs. Textures, meshes and programs are numbers above 0 that the device assigns.
/// Pixels are stored in rows from top to bottom, with colours multiplied by their alpha.
/// </summary>
public interface IGraphicsDevice : IDisposable
{
    int CreateTexture(in TextureSpec spec);

    void WriteTexture(int texture, int level, in PixelArea area, ReadOnlySpan<byte> pixels);

    void DeleteTexture(int texture);

    int CreateProgram(string name, string vertexSource, string fragmentSource);

    /// <summary>The vertices of each triangle must be in anticlockwise order, seen from outside the mesh.</summary>
    int CreateMesh(ReadOnlySpan<MeshVertex> vertices, ReadOnlySpan<int> indices);

    void DeleteMesh(int mesh);

    /// <summary>Sets the target of the next draw calls, and clears it if the pass has a colour for that.</summary>
    void BeginPass(in DrawPass pass);

    /// <summary>Sends the triangles to which the next <see cref="Draw"/> calls refer.</summary>
    void Send(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<int> indices);

    void Draw(in DrawCall call);

    void DrawMesh(in MeshCall call);

    /// <summary>Reads the target of the last pass, with four bytes per pixel.</summary>
    void ReadPixels(in PixelArea area, Span<byte> pixels);
}

public readonly record struct PixelArea(int X, int Y, int Width, int Height);

public readonly record struct TextureSpec(int Width, int Height)
{
    /// <summary>Whether each pixel has only one byte, which is its alpha.</summary>
    public bool AlphaOnly { get; init; }

    /// <summary>The number of smaller versions, each half as large as the one before. The caller writes them.</summary>
    public int SmallerLevels { get; init; }

    public bool Repeat { get; init; }

    /// <summary>Whether passes can draw on the texture.</summary>
    public bool Target { get; init; }
}

/// <summary>A series of draw calls with the same target and camera.</summary>
public readonly record struct DrawPass(PixelArea Viewport, Matrix4x4 View)
{
    /// <summary>The texture on which to draw, or 0 for the window.</summary>
    public int Target { get; init; }

    /// <summary>Whether the pass contains meshes.</summary>
    public bool NeedsDepth { get; init; }

    /// <summary>The colour with which the viewport is filled first, as red, green, blue and alpha.</summary>
    public Vector4? Clear { get; init; }
}

/// <summary>A series of triangles with the same texture and shader.</summary>
public readonly record struct DrawCall(int Program, int Texture, int FirstIndex, int IndexCount)
{
    public ShaderValues? Values { get; init; }

    /// <summary>The area outside which nothing is drawn. An empty area means no limit.</summary>
    public PixelArea Clip { get; init; }
}

public readonly record struct MeshCall(int Program, int Texture, int Mesh)
{
    public ShaderValues? Values { get; init; }

    /// <summary>The position of the whole view. It can extend beyond the target.</summary>
    public PixelArea Viewport { get; init; }
    public PixelArea Clip { get; init; }

    /// <summary>For each bone, the matrix from the resting pose to the world.</summary>
    public ReadOnlyMemory<Matrix4x4> Bones { get; init; }

    /// <summary>The z of the mesh's middle, and how far the mesh can extend from it in both directions.</summary>
    public Vector2 Depth { get; init; }

    /// <summary>Whether to draw only the triangles that face away from the viewer.</summary>
    public bool BackFaces { get; init; }
}
