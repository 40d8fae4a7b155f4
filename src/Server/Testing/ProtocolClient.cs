namespace Kiv.Server;

/// <summary>
/// A client without a game, which only sends and receives messages. Tests use it to call handlers, and journeys use it as another player.
/// </summary>
public sealed class ProtocolClient : IDisposable
{
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(20);

    private readonly TimeProvider _time;
    private readonly Action _wait;

    /// <param name="wait">Lets a moment pass while the client waits for a message: a step of the server, or a short sleep.</param>
    public ProtocolClient(INetwork network, TimeProvider time, ServerAddress server, Action wait)
    {
        (_time, _wait) = (time, wait);
        Session = new ClientSession(server.Host, new SessionOption(network, time, server.PublicKey));
        Session.Received += OnReceived;
        Session.SessionEvent += (type, _) => IsClosed |= type == SessionEventType.kClosed;
        Session.FlavorAnnounced += flavor => Flavor = flavor;
        Session.Connect(server.Port, new TransportOption { PingInterval = 4, PingTimeout = 7 });
    }

    public ClientSession Session { get; }

    /// <summary>The messages that have arrived and that no test has taken yet.</summary>
    public List<object> Inbox { get; } = [];

    /// <summary>The player's record from the login.</summary>
    public PbUser User { get; private set; } = new();

    public string OpenId => User.open_id;
    public string Flavor { get; private set; } = "game";
    public bool IsClosed { get; private set; }

    public static string SecretOf(string openId) => $"the secret of {openId}".PadRight(32, '.');

    public static CSLogin LoginOf(string openId) => new()
    {
        version = (int)KivProtocolVersion.KIV_PROTOCOL_VERSION,
        open_id = openId,
        ignore_device_id = true,
        authtoken = { new AuthToken { token_value = SecretOf(openId) } },
    };

    public static CSSignup SignupOf(string openId, string nickname) => new()
    {
        version = (int)KivProtocolVersion.KIV_PROTOCOL_VERSION,
        open_id = openId,
        nickname = nickname,
        language_type = LanguageType.LT_ENGLISH,
        authtoken = { new AuthToken { token_value = SecretOf(openId) } },
    };

    public PbUser Login(string openId) => User = Succeed<SCLogin>(LoginOf(openId)).user;

    public PbUser Signup(string openId, string nickname) => User = Succeed<SCSignup>(SignupOf(openId, nickname)).user;

    public void Send(object message, TransportProtocol protocol = TransportProtocol.kDefault) => Session.Send(SessionEnvelope.Of(message), protocol);

    public TReply Ask<TReply>(object request)
    {
        var earlier = Inbox.Count;
        Send(request);
        return Take<TReply>(earlier);
    }

    /// <summary>Sends the request and returns the reply. Throws unless the reply's result is EC_OK.</summary>
    public TReply Succeed<TReply>(object request) where TReply : class
    {
        var reply = Ask<TReply>(request);
        return Replies.ResultOf(reply) == EC_OK ? reply : throw new InvalidOperationException($"{request.GetType().Name}: {Replies.ResultOf(reply)}");
    }

    /// <summary>Waits for a message of this class, and removes the oldest one from the inbox.</summary>
    public T Take<T>() => Take<T>(0);

    public void Until(Func<bool> condition, string what = "a condition")
    {
        for (var start = _time.GetTimestamp(); !condition(); Update())
        {
            if (_time.GetElapsedTime(start) > Patience)
                throw new TimeoutException($"Waited in vain for {what}. Inbox: {string.Join(", ", Inbox.Select(message => message.GetType().Name))}");
            _wait();
        }
    }

    public void Update() => Session.Update();

    public void Dispose() => Session.Dispose();

    private T Take<T>(int from)
    {
        var index = -1;
        Until(() => (index = Inbox.FindIndex(from, message => message is T)) >= 0, typeof(T).Name);
        var taken = (T)Inbox[index];
        Inbox.RemoveAt(index);
        return taken;
    }

    private void OnReceived(SessionEnvelope envelope)
    {
        if (envelope.Type == MessageType.sc_redirect_notice)
            Send(new CSRedirectAck());
        else if (envelope.ReadMessage() is { } message)
            Inbox.Add(message);
    }
}
