namespace Kiv.Wire;

/// <summary>
/// Numbers the messages of a session, and keeps them until they have reached the other side. A new connection can then
/// continue where the old one ended.
/// </summary>
internal sealed class Reliability
{
    private const int EnvelopeOverhead = 128;

    private readonly Queue<SessionEnvelope> _kept = new();
    private uint _lastSent;
    private uint? _lastReceived;

    /// <summary>About how much memory the messages need that the other side hasn't confirmed.</summary>
    public long KeptBytes { get; private set; }

    public bool OwesAck { get; private set; }

    public static int SizeOf(SessionEnvelope envelope) => envelope.Body.Length + EnvelopeOverhead;

    /// <summary>Sends a message. Without a connection, only keeps it for later.</summary>
    public void Send(SessionEnvelope envelope, Connection? connection)
    {
        envelope = envelope with { seq = ++_lastSent };
        _kept.Enqueue(envelope);
        KeptBytes += SizeOf(envelope);
        connection?.Send(OwesAck ? envelope with { ack = TakeAck() } : envelope);
    }

    public void SendAck(Connection connection)
    {
        if (OwesAck)
            connection.Send(new SessionEnvelope { ack = TakeAck() });
    }

    public void Resume(Connection connection)
    {
        // The last confirmation may have been lost with the old connection, so send it again.
        OwesAck = _lastReceived != null;
        SendAck(connection);
        foreach (var envelope in _kept)
            connection.Send(envelope);
    }

    /// <summary>Returns false if the message has already arrived before. Throws if one before it is missing.</summary>
    public bool Accept(SessionEnvelope envelope)
    {
        while (_kept.TryPeek(out var oldest) && oldest.seq < envelope.ack)
            KeptBytes -= SizeOf(_kept.Dequeue());
        if (envelope.seq is not { } seq)
            return true;
        if (seq <= _lastReceived)
            return false;
        if (seq > _lastReceived + 1)
            throw new WireException($"Message {seq} came after message {_lastReceived}.");
        (_lastReceived, OwesAck) = (seq, true);
        return true;
    }

    private uint? TakeAck()
    {
        OwesAck = false;
        return _lastReceived + 1;
    }
}
