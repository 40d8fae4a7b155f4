namespace Kiv.Common;

/// <summary>A list that can grow and shrink at both ends. It keeps its memory when it gets shorter.</summary>
public sealed class SmallList<T>
{
    private const int SmallestCapacity = 64;

    private T[] _data = [];

    public int Count { get; private set; }

    public T this[int index]
    {
        get => _data[index];
        set => _data[index] = value;
    }

    public void Clear() => Count = 0;

    /// <summary>Returns the first element. If the list is empty, returns the default.</summary>
    public T? First() => Count == 0 ? default : _data[0];

    /// <summary>Returns the last element. If the list is empty, returns the default.</summary>
    public T? Last() => Count == 0 ? default : _data[Count - 1];

    public void Add(T item) => Insert(item, Count);

    public void AddStart(T item) => Insert(item, 0);

    public void Insert(T item, int index)
    {
        if (Count == _data.Length)
            Array.Resize(ref _data, Math.Max(2 * Count, SmallestCapacity));
        Array.Copy(_data, index, _data, index + 1, Count - index);
        _data[index] = item;
        Count++;
    }

    /// <summary>Removes the element and returns it. If the list is empty, returns the default.</summary>
    public T? RemoveAt(int index)
    {
        if (Count == 0)
            return default;
        var removed = _data[index];
        Count--;
        Array.Copy(_data, index + 1, _data, index, Count - index);
        _data[Count] = default!;
        return removed;
    }

    /// <inheritdoc cref="RemoveAt"/>
    public T? RemoveStart() => RemoveAt(0);

    /// <inheritdoc cref="RemoveAt"/>
    public T? RemoveEnd() => RemoveAt(Count - 1);

    /// <summary>Removes the first element that equals the item, and returns that element. If there is none, returns the default.</summary>
    public T? Remove(T item) => IndexOf(item) is >= 0 and var index ? RemoveAt(index) : default;

    public bool Contains(T item) => IndexOf(item) >= 0;

    private int IndexOf(T item) => Array.IndexOf(_data, item, 0, Count);
}
