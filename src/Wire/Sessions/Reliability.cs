namespace Kiv.Wire;

/// <summary>Numbers a session's messages and keeps them until the peer has them, so that a new connection goes on where the old one broke.</summary>
internal sealed class Reliability
{
    private const int EnvelopeOverhead = 128;

    private readonly Queue<SessionEnvelope> _kept = new();
    private uint _lastSent;
    private uint? _lastReceived;

    /// <summary>About the memory that unacknowledged messages take.</summary>
    public long KeptBytes { get; private set; }

    public bool OwesAck { get; private set; }

    public static int SizeOf(SessionEnvelope envelope) => envelope.Body.Length + EnvelopeOverhead;

    /// <summary>Without a connection the message is only kept.</summary>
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
        // The last acknowledgement may have been lost with the old connection.
        OwesAck = _lastReceived != null;
        SendAck(connection);
        foreach (var envelope in _kept)
            connection.Send(envelope);
    }

    /// <summary>False for a message that came before. Throws when one was skipped.</summary>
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
