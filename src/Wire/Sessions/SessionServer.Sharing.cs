using System.Net;

namespace Kiv.Wire;

// How clients share the server: its places, its time and its memory.
public sealed partial class SessionServer
{
    public const int MaxPeers = 1000;

    /// <summary>So many connections may be on their way to a session or a login, however many players there are.</summary>
    private const int PlacesForArrivals = 100;

    private const int MaxSessions = 4000;

    /// <summary>Seconds. Matches and timers wait no longer than this and one request.</summary>
    private const double LongestTurn = 0.005;

    private const int MaxUnreadBytesOfAll = 128 << 20;
    private const int MaxUnreadBytes = 4 << 20;
    private const int MaxUnreadBytesOfStranger = 64 << 10;

    private readonly Dictionary<IPAddress, Origin> _origins = [];

    /// <summary>Connections from such an address are closed at once.</summary>
    public Func<IPAddress, bool> IsBanned { get; set; } = _ => false;

    /// <summary>Ends all sessions and connections of the address.</summary>
    public void Expel(IPAddress address)
    {
        foreach (var session in _sessions.Values.Where(session => session.Origin.Address.Equals(address)).ToArray())
            Close(session);
        foreach (var peer in _peers.FindAll(peer => peer.Origin.Address.Equals(address)))
            Drop(peer);
    }

    private static int UnreadLimit(ServerSession? session) => session is { IsTrusted: true } ? MaxUnreadBytes : MaxUnreadBytesOfStranger;

    /// <summary>
    /// A connection too many costs the address that has the most of them its oldest one without a login. When few are without, because players fill
    /// the server, it costs the newest login of the largest crowd.
    /// </summary>
    private void Admit(IStreamLink link)
    {
        var address = Origin.AddressOf(link.Remote.Address);
        if (IsBanned(address))
        {
            link.Dispose();
            return;
        }
        if (!_origins.TryGetValue(address, out var origin))
            _origins[address] = origin = new Origin(address);
        _peers.Add(new Peer(Connection.FromClient(link, _keys), origin) { Deadline = Now + OpeningTime });
        if (_peers.Count <= MaxPeers)
            return;
        var arrivals = _peers.FindAll(static peer => !peer.IsTrusted);
        Drop(arrivals.Count > PlacesForArrivals ? CrowdIn(arrivals).First() : CrowdIn(_peers.FindAll(static peer => peer.IsTrusted)).Last());

        static IEnumerable<Peer> CrowdIn(List<Peer> peers) => peers.GroupBy(static peer => peer.Origin).MaxBy(static crowd => crowd.Count())!;
    }

    /// <summary>A session too many ends one that waits for its client to come back: the first to run out of the address that has the most.</summary>
    private void MakeRoomForSession()
    {
        if (_sessions.Count < MaxSessions)
            return;
        var crowd = _sessions.Values.Where(static session => !session.IsConnected).GroupBy(static session => session.Origin)
            .MaxBy(static sessions => sessions.Count());
        if (crowd?.MinBy(static session => (session.IsTrusted, session.Deadline)) is { } least)
            Close(least);
    }

    /// <summary>
    /// One message of each client in turn, until the time is over. If some had to wait in the last turn, those go first whose address, and then who
    /// themselves, have taken the least of the server's time: a client that keeps the server busy has to wait for all others.
    /// </summary>
    private void ReadPeers()
    {
        var end = Now + LongestTurn;
        var turn = new Queue<Peer>(IsBehind ? _peers.OrderBy(static peer => peer.Origin.Load).ThenBy(static peer => peer.Load) : _peers);
        while (Now <= end && turn.TryDequeue(out var peer))
        {
            if (Read(peer))
                turn.Enqueue(peer);
        }
        IsBehind = turn.Count > 0;
    }

    private void Charge(Peer peer, double since)
    {
        peer.Load += Now - since;
        peer.Origin.Load += Now - since;
    }

    /// <summary>What was long ago counts less and less.</summary>
    private void ForgetLoads()
    {
        const double kept = 0.8, negligible = 1e-4;
        _peers.ForEach(static peer => peer.Load *= kept);
        foreach (var origin in _origins.Values)
            origin.Load *= kept;
        var inUse = _peers.Select(static peer => peer.Origin).Concat(_sessions.Values.Select(static session => session.Origin)).ToHashSet();
        foreach (var (address, _) in _origins.Where(entry => entry.Value.Load < negligible && !inUse.Contains(entry.Value)).ToArray())
            _origins.Remove(address);
    }

    /// <summary>Messages that clients don't fetch may fill only so much memory. The addresses that hold the most lose their sessions first.</summary>
    private void FreeMemory()
    {
        var total = _sessions.Values.Sum(static session => session.HeldBytes);
        if (total <= MaxUnreadBytesOfAll)
            return;
        var holders = _sessions.Values.GroupBy(static session => session.Origin)
            .OrderByDescending(static crowd => crowd.Sum(static session => session.HeldBytes))
            .SelectMany(static crowd => crowd.OrderByDescending(static session => session.HeldBytes));
        foreach (var session in holders.ToArray())
        {
            if (total <= MaxUnreadBytesOfAll)
                return;
            total -= session.HeldBytes;
            Close(session);
        }
    }
}
