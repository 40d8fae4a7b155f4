namespace Kiv.Server;

/// <summary>A person at a match: a player with a seat, or an observer without one.</summary>
internal sealed class Viewer(HostedMatch match, string openId, MatchSeat? seat, Client? client)
{
    private readonly List<(SessionEnvelope Envelope, TransportProtocol Protocol)> _outbox = [];
    private readonly Queue<long> _pings = new();
    private (long Second, int Count) _requests;

    public HostedMatch Match => match;
    public string OpenId => openId;
    public MatchSeat? Seat => seat;

    /// <summary>The client that takes part in the match. After a new login, the new client has to rejoin first.</summary>
    public Client? Client { get; private set; } = client;

    public bool IsConnected => Client is { IsLoggedIn: true, IsLost: false, Session.IsConnected: true };

    /// <summary>If true, the other players wait until this client has loaded.</summary>
    public bool IsLoading => Seat != null && Progress < 100 && Client is { IsLoggedIn: true, IsLost: false };

    /// <summary>The client is still on the way to "pvp", and is sent the room when it arrives there.</summary>
    public bool IsOnTheWay { get; set; }

    public long? WantsSnapshotSince { get; set; }

    /// <summary>Snapshots are costly, so the client gets the next one no sooner than this.</summary>
    public long NextSnapshotAt { get; set; }

    /// <summary>The client has been sent a snapshot. From then on it gets all messages.</summary>
    public bool HasSnapshot { get; set; }

    /// <summary>The player's basic skills that cost nothing in this match.</summary>
    public List<int> FreeSkills { get; set; } = [];

    /// <summary>How much the client has loaded, in percent.</summary>
    public uint Progress { get; set; }

    /// <summary>The client has asked for control of its player, and hasn't lost the connection since.</summary>
    public bool IsDriving { get; set; }

    /// <summary>The player's client has controlled the player at least once, perhaps before a new login.</summary>
    public bool HasDriven { get; set; }

    /// <summary>The client hasn't had control of its player since then. Only taking control ends this.</summary>
    public long? AwaySince { get; set; }

    /// <summary>The player has come back since then, and was given time to load.</summary>
    public bool HasReturned { get; set; }

    /// <summary>How long the client has had control of its player, and how long it hasn't, until the player was out for good.</summary>
    public long ControlledInMs { get; set; }

    /// <inheritdoc cref="ControlledInMs"/>
    public long AbsentInMs { get; set; }
    public uint RoundTripInMs { get; private set; }
    public int MovesSent { get; set; }

    /// <summary>For developers: the client is also sent the positions at which the server expects the players.</summary>
    public bool SeesPredictions { get; set; }
    public int RevivalsBought { get; set; }
    public long SilentUntil { get; set; }

    /// <summary>Lets the viewer join again from the start, perhaps with another client.</summary>
    public void Attach(Client newClient)
    {
        Client = newClient;
        HasSnapshot = false;
        IsDriving = false;
        WantsSnapshotSince = null;
        _outbox.Clear();
        _pings.Clear();
    }

    public void Send(object message, TransportProtocol protocol = TransportProtocol.kDefault) =>
        _outbox.Add((message as SessionEnvelope ?? SessionEnvelope.Of(message), protocol));

    /// <summary>Must run on the server's own thread.</summary>
    public void Flush()
    {
        foreach (var (envelope, protocol) in _outbox)
            Client?.Session.Send(envelope, protocol);
        _outbox.Clear();
    }

    /// <summary>Counts a request, and returns how many the client has sent in this second.</summary>
    public int CountRequest(long now)
    {
        _requests = (now / 1000, _requests.Second == now / 1000 ? _requests.Count + 1 : 1);
        return _requests.Count;
    }

    public void NotePing(long now) => _pings.Enqueue(now);

    public void NoteAnswer(long now)
    {
        const long Longest = 1000;
        if (_pings.TryDequeue(out var sent))
            RoundTripInMs = (uint)Math.Min(now - sent, Longest);
    }
}
