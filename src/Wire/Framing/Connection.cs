namespace Kiv.Wire;

/// <summary>
/// Envelopes over one TCP link, for either end. The server greets, the client answers with its key, and all after that is encrypted.
/// Throws an <see cref="IOException"/> when the link fails or the peer breaks the rules.
/// </summary>
public sealed class Connection : IDisposable
{
    private const string Greeting = "HELLO!-";
    private const string OfferedCipher = "104";

    private readonly ByteQueue _incoming = new();
    private readonly ByteQueue _outgoing = new();
    private Func<Frame, Cipher> _handshake = null!;

    // PERF: a frame that isn't all there is not looked at again before it can be, or a slow sender would cost time in every step.
    private int _awaitedLength = 1;

    private Connection(IStreamLink link) => Link = link;

    public IStreamLink Link { get; }

    /// <summary>Null until the keys are exchanged.</summary>
    public Cipher? Cipher { get; private set; }

    /// <summary>On the server: the name or address by which the client came.</summary>
    public string Host { get; private set; } = "";

    /// <summary>Bytes that the link hasn't taken yet.</summary>
    public int Backlog => _outgoing.Length;

    public static Connection ToServer(IStreamLink link, string host, byte[] serverKey)
    {
        var connection = new Connection(link);
        connection._handshake = greeting => connection.AnswerGreeting(greeting, host, serverKey);
        return connection;
    }

    public static Connection FromClient(IStreamLink link, KeyPair keys)
    {
        var connection = new Connection(link);
        var salt = SodiumStreamEncryption.GetRandomBytes(Cipher.SaltLength);
        connection.Write(new Frame(Greeting + OfferedCipher, []) { Salt = Convert.ToHexStringLower(salt) });
        connection._handshake = answer =>
        {
            connection.Host = Uri.CheckHostName(answer.Host) == UriHostNameType.Unknown ? link.Local.Address.ToString() : answer.Host!;
            return Cipher.ForServer(keys, Cipher.ReadHeader(answer, KeyPair.Length), salt);
        };
        return connection;
    }

    /// <summary>The next envelope, or null while none is there.</summary>
    public SessionEnvelope? Receive(int maxBodyLength = Frame.MaxBodyLength)
    {
        while (ReadFrame(maxBodyLength) is { } frame)
        {
            if (Cipher != null)
                return Cipher.Open(frame, isDatagram: false);
            Cipher = _handshake(frame);
        }
        return null;
    }

    /// <summary>Leaves with the next <see cref="Flush"/>.</summary>
    public void Send(SessionEnvelope envelope) =>
        Write((Cipher ?? throw new WireException($"Message encryption failed. type:{OfferedCipher}")).Seal(envelope, isDatagram: false));

    public void Flush() => _outgoing.SendTo(Link);

    public void Dispose() => Link.Dispose();

    private void Write(Frame frame) => _outgoing.Add(frame.ToBytes());

    private Frame? ReadFrame(int maxBodyLength)
    {
        do
        {
            if (_incoming.Length < _awaitedLength || Frame.Read(_incoming.Bytes, maxBodyLength, out _awaitedLength) is not { } frame)
                continue;
            _incoming.Remove(_awaitedLength);
            _awaitedLength = 1;
            return frame;
        }
        while (_incoming.ReceiveFrom(Link));
        return null;
    }

    private Cipher AnswerGreeting(Frame greeting, string host, byte[] serverKey)
    {
        if (greeting.Encryption is not { } offer || !offer.StartsWith(Greeting, StringComparison.Ordinal)
            || !offer[Greeting.Length..].Split(',').Contains(OfferedCipher))
            throw new WireException("The server offers no cipher that is known here.");
        var keys = KeyPair.Create();
        var body = new SessionEnvelope { msgtype = SessionMessages.PublicKey }.ToBytes();
        Write(new Frame(Cipher.Prefix + Convert.ToHexStringLower(keys.PublicKey), body) { IsFirst = true, Host = host });
        return Cipher.ForClient(keys, serverKey, Cipher.ReadHex(greeting.Salt, Cipher.SaltLength));
    }
}
