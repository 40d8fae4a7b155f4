namespace Kiv.Server;

/// <summary>A client that only speaks the protocol, and follows redirects: a journey's other player, or the caller of a handler under test.</summary>
public sealed class ProtocolClient : IDisposable
{
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(20);

    private readonly TimeProvider _time;
    private readonly Action _wait;

    /// <param name="wait">Lets a moment pass while it waits: a step of the server, or a short sleep.</param>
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

    /// <summary>All that has come and was not taken yet.</summary>
    public List<object> Inbox { get; } = [];

    /// <summary>As of the login.</summary>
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

    /// <summary>Throws unless the reply says EC_OK.</summary>
    public TReply Succeed<TReply>(object request) where TReply : class
    {
        var reply = Ask<TReply>(request);
        return Replies.ResultOf(reply) == EC_OK ? reply : throw new InvalidOperationException($"{request.GetType().Name}: {Replies.ResultOf(reply)}");
    }

    /// <summary>Waits for a message of that class, and takes the oldest out of the inbox.</summary>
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
