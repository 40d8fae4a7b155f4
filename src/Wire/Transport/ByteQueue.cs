namespace Kiv.Wire;

/// <summary>Bytes on their way into or out of a connection. It grows by doubling, and only for bytes that are really there.</summary>
public sealed class ByteQueue
{
    private const int Step = 4096;

    private byte[] _buffer = new byte[Step];
    private int _start;

    public int Length { get; private set; }

    public ReadOnlySpan<byte> Bytes => _buffer.AsSpan(_start, Length);

    public void Add(ReadOnlySpan<byte> bytes)
    {
        bytes.CopyTo(Room(bytes.Length));
        Length += bytes.Length;
    }

    public void Remove(int count)
    {
        Length -= count;
        _start = Length == 0 ? 0 : _start + count;
        // One long message must not hold its memory for as long as the connection lasts.
        if (Length == 0 && _buffer.Length > 16 * Step)
            _buffer = new byte[Step];
    }

    /// <summary>Reads once; false when nothing was there.</summary>
    public bool ReceiveFrom(IStreamLink link)
    {
        var count = link.Receive(Room(Step));
        Length += count;
        return count > 0;
    }

    /// <summary>Hands over as much as the link takes.</summary>
    public void SendTo(IStreamLink link)
    {
        if (Length > 0)
            Remove(link.Send(Bytes));
    }

    private Span<byte> Room(int least)
    {
        if (_start + Length + least > _buffer.Length)
        {
            var target = Length + least > _buffer.Length ? new byte[Math.Max(2 * _buffer.Length, Length + least)] : _buffer;
            Bytes.CopyTo(target);
            (_buffer, _start) = (target, 0);
        }
        return _buffer.AsSpan(_start + Length);
    }
}
