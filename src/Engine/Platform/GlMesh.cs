/*
 * Keeps a vertex array with its vertex and index buffers, and draws them as indexed triangles.
 * ForSprites and ForMeshes create the objects and describe the byte layout of one vertex type;
 * Write then fills both buffers, and Draw uses the whole index list or a part of it. The
 * constructor leaves the array and buffers bound, because the layout calls that follow act on
 * those bindings.
 */
using Silk.NET.OpenGL;

namespace Kiv.Engine.Platform;

/// <summary>Triangles in the memory of the graphics card.</summary>
internal sealed unsafe class GlMesh
{
    private readonly GL _gl;
    private readonly uint _array;
    private readonly uint _vertices;
    private readonly uint _indices;

    private GlMesh(GL gl)
    {
        _gl = gl;
        _array = gl.GenVertexArray();
        _vertices = gl.GenBuffer();
        _indices = gl.GenBuffer();
        // The array must be bound before the index buffer, because it is the array that remembers
        // that binding.
        gl.BindVertexArray(_array);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, _vertices);
        gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, _indices);
    }

    private int _count;

    public int Name => (int)_array;

    public static GlMesh ForSprites(GL gl)
    {
        var mesh = new GlMesh(gl);
        var size = (uint)sizeof(Vertex);
        // Two floats take 8 bytes, so the second pair starts at 8 and the byte groups at 16 and
        // 20. The offsets must follow the fields of Vertex.
        mesh.Floats(0, 2, size, 0);
        mesh.Floats(1, 2, size, 8);
        mesh.Bytes(2, size, 16);
        mesh.Bytes(3, size, 20);
        return mesh;
    }

    public static GlMesh ForMeshes(GL gl)
    {
        var mesh = new GlMesh(gl);
        var size = (uint)sizeof(MeshVertex);
        mesh.Floats(0, 3, size, 0);
        mesh.Floats(1, 3, size, 12);
        mesh.Floats(2, 2, size, 24);
        mesh.Bytes(3, size, 32);
        // Without normalizing, a byte of 3 reaches the shader as 3.0 instead of 3/255.
        mesh.Bytes(4, size, 36, normalized: false);
        mesh.Bytes(5, size, 40);
        return mesh;
    }

    public void Write(ReadOnlySpan<byte> vertices, ReadOnlySpan<int> indices, BufferUsageARB usage)
    {
        _count = indices.Length;
        _gl.BindVertexArray(_array);
        // Binding the array restores the index buffer but not this one, so it needs its own bind.
        _gl.BindBuffer(BufferTargetARB.ArrayBuffer, _vertices);
        _gl.BufferData(BufferTargetARB.ArrayBuffer, vertices, usage);
        _gl.BufferData(BufferTargetARB.ElementArrayBuffer, indices, usage);
    }

    public void Draw() => Draw(0, _count);

    public void Draw(int first, int count)
    {
        _gl.BindVertexArray(_array);
        // OpenGL expects an offset in bytes here: a first index of 6 becomes 24.
        _gl.DrawElements(PrimitiveType.Triangles, (uint)count, DrawElementsType.UnsignedInt, (void*)(first * sizeof(int)));
    }

    public void Delete()
    {
        _gl.DeleteVertexArray(_array);
        _gl.DeleteBuffer(_vertices);
        _gl.DeleteBuffer(_indices);
    }

    private void Floats(uint place, int count, uint size, int offset)
    {
        _gl.EnableVertexAttribArray(place);
        _gl.VertexAttribPointer(place, count, VertexAttribPointerType.Float, false, size, (void*)offset);
    }

    private void Bytes(uint place, uint size, int offset, bool normalized = true)
    {
        _gl.EnableVertexAttribArray(place);
        _gl.VertexAttribPointer(place, 4, VertexAttribPointerType.UnsignedByte, normalized, size, (void*)offset);
    }
}
