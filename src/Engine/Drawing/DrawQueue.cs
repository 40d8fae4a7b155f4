using Kiv.Engine.Platform;

namespace Kiv.Engine.Drawing;

/// <summary>The settings of a draw call. Two neighbouring items can share a call only if all of these are equal.</summary>
internal readonly record struct Paint(int Program, int Texture, ShaderValues? Values, PixelArea Clip)
{
    /// <summary>Whether these are plain sprites on a shared texture page. Pictures of meshes can then be drawn in the same call.</summary>
    public bool TakesFigures { get; init; }

    /// <summary>
    /// Whether these are pictures of meshes. Their shader can also draw plain sprites, so they can join the previous call if it allows
    /// that.
    /// </summary>
    public bool IsFigure { get; init; }
}

/// <summary>
/// Collects triangles, sorts them, and draws them in as few calls as their order allows. PERF: only the list of indices is sorted. The
/// vertices stay where they are.
/// </summary>
internal sealed class DrawQueue
{
    private readonly List<Paint> _paints = [];
    private readonly RadixSorter _sorter = new();
    private Vertex[] _vertices = new Vertex[4096];
    private int[] _ownIndices = new int[1024];
    private int[] _indices = new int[6144];
    private Item[] _items = new Item[1024];
    private int _vertexCount;
    private int _ownIndexCount;
    private int _itemCount;

    public int VertexCount => _vertexCount;

    /// <summary>Returns four vertices for each quad. The caller fills them anticlockwise, starting at the lower left.</summary>
    public Span<Vertex> AddQuads(int count, scoped in Paint paint, SortKey sort)
    {
        Add(new Item(PaintNumber(paint), _vertexCount, -1, count * 6), sort);
        return TakeVertices(count * 4);
    }

    public Span<Vertex> AddTriangles(int vertexCount, ReadOnlySpan<int> indices, scoped in Paint paint, SortKey sort)
    {
        Grow(ref _ownIndices, _ownIndexCount + indices.Length);
        Add(new Item(PaintNumber(paint), _vertexCount, _ownIndexCount, indices.Length), sort);
        indices.CopyTo(_ownIndices.AsSpan(_ownIndexCount));
        _ownIndexCount += indices.Length;
        return TakeVertices(vertexCount);
    }

    /// <summary>Returns the vertices of an existing quad, for callers that fill them later.</summary>
    public Span<Vertex> CornersAt(int first) => _vertices.AsSpan(first, 4);

    public void Flush(IGraphicsDevice device)
    {
        var order = _sorter.Sort(_itemCount);
        Grow(ref _indices, _vertexCount / 4 * 6 + _ownIndexCount);
        var end = 0;
        foreach (var number in order)
            end = WriteIndices(in _items[number], end);
        device.Send(_vertices.AsSpan(0, _vertexCount), _indices.AsSpan(0, end));

        var first = 0;
        var next = 0;
        var last = -1;
        var figures = -1;
        foreach (var number in order)
        {
            ref var item = ref _items[number];
            if (item.Paint != last && last >= 0 && _paints[item.Paint] != _paints[last])
            {
                if (Joins(item.Paint, last))
                {
                    figures = item.Paint;
                    next += item.IndexCount;
                    continue;
                }
                Draw(device, last, figures, first, next);
                (first, figures) = (next, -1);
            }
            last = item.Paint;
            next += item.IndexCount;
        }
        Draw(device, last, figures, first, next);
        Clear();
    }

    private bool Joins(int figure, int sprites) =>
        _paints[figure].IsFigure && _paints[sprites].TakesFigures && _paints[figure].Clip == _paints[sprites].Clip;

    /// <param name="figures">The number of the settings for mesh pictures among these sprites, or -1 if there are none.</param>
    private void Draw(IGraphicsDevice device, int number, int figures, int first, int next)
    {
        if (next == first)
            return;
        var (paint, shading) = (_paints[number], _paints[figures < 0 ? number : figures]);
        device.Draw(new DrawCall(shading.Program, paint.Texture, first, next - first) { Values = shading.Values, Clip = paint.Clip });
    }

    private int WriteIndices(in Item item, int end)
    {
        var first = item.FirstVertex;
        var target = _indices.AsSpan(end, item.IndexCount);
        if (item.FirstIndex >= 0)
        {
            var own = _ownIndices.AsSpan(item.FirstIndex, item.IndexCount);
            for (var i = 0; i < own.Length; i++)
                target[i] = first + own[i];
            return end + item.IndexCount;
        }
        for (var i = 0; i + 5 < target.Length; i += 6, first += 4)
        {
            target[i] = first;
            target[i + 1] = first + 1;
            target[i + 2] = first + 2;
            target[i + 3] = first;
            target[i + 4] = first + 2;
            target[i + 5] = first + 3;
        }
        return end + item.IndexCount;
    }

    private void Add(in Item item, SortKey sort)
    {
        Grow(ref _items, _itemCount + 1);
        _items[_itemCount++] = item;
        _sorter.Add(sort.Value);
    }

    private Span<Vertex> TakeVertices(int count)
    {
        Grow(ref _vertices, _vertexCount + count);
        var taken = _vertices.AsSpan(_vertexCount, count);
        _vertexCount += count;
        return taken;
    }

    // PERF: neighbouring items usually have the same settings, so it is enough to compare with the last few.
    private int PaintNumber(scoped in Paint paint)
    {
        for (var i = _paints.Count - 1; i >= Math.Max(0, _paints.Count - 16); i--)
            if (_paints[i] == paint)
                return i;
        _paints.Add(paint);
        return _paints.Count - 1;
    }

    private void Clear()
    {
        _paints.Clear();
        (_vertexCount, _ownIndexCount, _itemCount) = (0, 0, 0);
    }

    private static void Grow<T>(ref T[] array, int needed)
    {
        if (array.Length < needed)
            Array.Resize(ref array, Math.Max(needed, array.Length * 2));
    }

    private readonly record struct Item(int Paint, int FirstVertex, int FirstIndex, int IndexCount);
}
