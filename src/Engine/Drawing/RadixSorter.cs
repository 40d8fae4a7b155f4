namespace Kiv.Engine.Drawing;

/// <summary>Sorts numbers byte by byte. Equal numbers keep their order.</summary>
internal sealed class RadixSorter
{
    private readonly int[] _starts = new int[256];
    private ulong[] _keys = new ulong[1024];
    private ulong[] _keysAfter = new ulong[1024];
    private int[] _order = new int[1024];
    private int[] _orderAfter = new int[1024];
    private ulong _differing;
    private int _count;

    public void Add(ulong key)
    {
        if (_count == _keys.Length)
        {
            Array.Resize(ref _keys, _count * 2);
            Array.Resize(ref _keysAfter, _count * 2);
            Array.Resize(ref _order, _count * 2);
            Array.Resize(ref _orderAfter, _count * 2);
        }
        if (_count > 0)
            _differing |= key ^ _keys[0];
        _keys[_count++] = key;
    }

    /// <summary>Returns the indices of the added keys, sorted by key, and then removes all keys.</summary>
    public ReadOnlySpan<int> Sort(int count)
    {
        for (var i = 0; i < count; i++)
            _order[i] = i;

        // PERF: skips bytes that are the same in all keys. Usually only a part of the depth differs.
        for (var shift = 0; shift < 64; shift += 8)
            if ((_differing >> shift & 0xFF) != 0)
                SortBy(shift, count);
        (_count, _differing) = (0, 0);
        return _order.AsSpan(0, count);
    }

    private void SortBy(int shift, int count)
    {
        Array.Clear(_starts);
        for (var i = 0; i < count; i++)
            _starts[(byte)(_keys[i] >> shift)]++;
        var start = 0;
        for (var value = 0; value < 256; value++)
            (_starts[value], start) = (start, start + _starts[value]);
        for (var i = 0; i < count; i++)
        {
            var target = _starts[(byte)(_keys[i] >> shift)]++;
            _keysAfter[target] = _keys[i];
            _orderAfter[target] = _order[i];
        }
        (_keys, _keysAfter) = (_keysAfter, _keys);
        (_order, _orderAfter) = (_orderAfter, _order);
    }
}
