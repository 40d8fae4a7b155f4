using System.Runtime.InteropServices;

namespace Kiv.Engine.Platform;

/// <summary>Accepts all draw calls without drawing. Benchmarks and hosts without a picture use it.</summary>
public sealed class RecordingDevice : IGraphicsDevice
{
    private readonly Dictionary<int, long> _held = [];
    private int _names;

    /// <summary>
    /// The memory that a graphics card would need for the textures and meshes, without the smaller versions of the textures.
    /// </summary>
    public long HeldBytes => _held.Values.Sum();

    /// <summary>The calls since the last <see cref="Forget"/>, in order.</summary>
    public List<DrawCall> Calls { get; } = [];
    public List<MeshCall> MeshCalls { get; } = [];
    public List<DrawPass> Passes { get; } = [];

    /// <summary>The vertices that were sent last.</summary>
    public Vertex[] Vertices { get; private set; } = [];
    public int[] Indices { get; private set; } = [];

    /// <summary>Whether to keep copies of the triangles, which takes time.</summary>
    public bool KeepTriangles { get; set; }

    public void Forget()
    {
        Calls.Clear();
        MeshCalls.Clear();
        Passes.Clear();
    }

    public int CreateTexture(in TextureSpec spec) => Hold((long)spec.Width * spec.Height * (spec.AlphaOnly ? 1 : 4));

    public void WriteTexture(int texture, int level, in PixelArea area, ReadOnlySpan<byte> pixels) { }

    public void DeleteTexture(int texture) => _held.Remove(texture);

    public int CreateProgram(string name, string vertexSource, string fragmentSource) => ++_names;

    public int CreateMesh(ReadOnlySpan<MeshVertex> vertices, ReadOnlySpan<int> indices) =>
        Hold(MemoryMarshal.AsBytes(vertices).Length + MemoryMarshal.AsBytes(indices).Length);

    public void DeleteMesh(int mesh) => _held.Remove(mesh);

    public void BeginPass(in DrawPass pass) => Passes.Add(pass);

    public void Send(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<int> indices)
    {
        if (!KeepTriangles)
            return;
        Vertices = vertices.ToArray();
        Indices = indices.ToArray();
    }

    public void Draw(in DrawCall call) => Calls.Add(call);

    public void DrawMesh(in MeshCall call) => MeshCalls.Add(call);

    public void ReadPixels(in PixelArea area, Span<byte> pixels) => pixels.Clear();

    public void Dispose() { }

    private int Hold(long bytes)
    {
        _held[++_names] = bytes;
        return _names;
    }
}
