namespace Kiv.Server;

/// <summary>A person at a match: a player, or without a seat an observer.</summary>
internal sealed class Viewer(HostedMatch match, string openId, MatchSeat? seat, Client? client)
{
    private readonly List<(SessionEnvelope Envelope, TransportProtocol Protocol)> _outbox = [];
    private readonly Queue<long> _pings = new();
    private (long Second, int Count) _requests;

    public HostedMatch Match => match;
    public string OpenId => openId;
    public MatchSeat? Seat => seat;

    /// <summary>The client that is in the match. After a new login, the new client has to rejoin first.</summary>
    public Client? Client { get; private set; } = client;

    public bool IsConnected => Client is { IsLoggedIn: true, IsLost: false, Session.IsConnected: true };

    /// <summary>The others wait until this client has loaded.</summary>
    public bool IsLoading => Seat != null && Progress < 100 && Client is { IsLoggedIn: true, IsLost: false };

    /// <summary>The client gets the room as soon as it has arrived on "pvp".</summary>
    public bool IsOnHisWay { get; set; }

    public long? WantsSnapshotSince { get; set; }

    /// <summary>Snapshots are costly, so the client gets none sooner than this.</summary>
    public long NextSnapshotAt { get; set; }

    /// <summary>Gets all messages from the snapshot on, and none from before.</summary>
    public bool HasSnapshot { get; set; }

    /// <summary>Those of the player's basic skills that are free of charge.</summary>
    public List<int> FreeSkills { get; set; } = [];

    /// <summary>Of the client's loading, in percent.</summary>
    public uint Progress { get; set; }

    /// <summary>The client has asked for its player, and was not lost since.</summary>
    public bool IsDriving { get; set; }

    /// <summary>The client has driven its player at least once, perhaps before a new login.</summary>
    public bool HasDriven { get; set; }

    public long? AwaySince { get; set; }
    public uint RoundTripInMs { get; private set; }
    public int MovesSent { get; set; }

    /// <summary>For a developer: also gets the places where the server expects the players.</summary>
    public bool SeesPredictions { get; set; }
    public int RevivalsBought { get; set; }
    public long SilentUntil { get; set; }

    /// <summary>Starts over, perhaps with another client.</summary>
    public void Attach(Client newClient)
    {
        Client = newClient;
        HasSnapshot = false;
        IsDriving = false;
        AwaySince = null;
        WantsSnapshotSince = null;
        _outbox.Clear();
        _pings.Clear();
    }

    public void Send(object message, TransportProtocol protocol = TransportProtocol.kDefault) =>
        _outbox.Add((message as SessionEnvelope ?? SessionEnvelope.Of(message), protocol));

    /// <summary>On the server's own thread.</summary>
    public void Flush()
    {
        foreach (var (envelope, protocol) in _outbox)
            Client?.Session.Send(envelope, protocol);
        _outbox.Clear();
    }

    /// <summary>Returns how many the client has made in this second.</summary>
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
