namespace Kiv.Wire;

/// <summary>Bytes that wait to be sent, or that have arrived. When the buffer is full, its size doubles.</summary>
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
        // After a long message, the buffer gets small again. Otherwise it would need that memory until the connection ends.
        if (Length == 0 && _buffer.Length > 16 * Step)
            _buffer = new byte[Step];
    }

    /// <summary>Reads from the connection once. Returns false if nothing has arrived.</summary>
    public bool ReceiveFrom(IStreamLink link)
    {
        var count = link.Receive(Room(Step));
        Length += count;
        return count > 0;
    }

    /// <summary>Sends as many bytes as the connection accepts.</summary>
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
