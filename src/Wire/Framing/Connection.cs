namespace Kiv.Wire;

/// <summary>
/// Sends and receives envelopes over one TCP connection. The client and the server both use it. The server sends a greeting, the
/// client answers with its key, and everything after that is encrypted. Throws an <see cref="IOException"/> if the connection fails
/// or the other side breaks the rules.
/// </summary>
public sealed class Connection : IDisposable
{
    private const string Greeting = "HELLO!-";
    private const string OfferedCipher = "104";

    private readonly ByteQueue _incoming = new();
    private readonly ByteQueue _outgoing = new();
    private Func<Frame, Cipher> _handshake = null!;

    // PERF: an incomplete frame isn't read again before enough bytes are there. Otherwise a slow sender would cost time in every step.
    private int _awaitedLength = 1;

    private Connection(IStreamLink link) => Link = link;

    public IStreamLink Link { get; }

    /// <summary>Null until both sides have exchanged their keys.</summary>
    public Cipher? Cipher { get; private set; }

    /// <summary>On the server, this is the name or the address that the client has used for the server.</summary>
    public string Host { get; private set; } = "";

    /// <summary>How many bytes are still waiting to be sent.</summary>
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

    /// <summary>Returns the next envelope, or null if none has arrived.</summary>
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

    /// <summary>Adds an envelope to those that the next <see cref="Flush"/> sends.</summary>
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
