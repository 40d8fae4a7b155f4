using System.Net;

namespace Kiv.Wire;

// How the server divides its places, time and memory between the clients.
public sealed partial class SessionServer
{
    public const int MaxPeers = 1000;

    /// <summary>How many clients can be connected without a login, however many players there are.</summary>
    private const int PlacesForArrivals = 100;

    private const int MaxSessions = 4000;

    /// <summary>
    /// For how many seconds the server reads messages before matches and timers get their turn. The last message can take longer.
    /// </summary>
    private const double LongestTurn = 0.005;

    private const int MaxUnreadBytesOfAll = 128 << 20;
    private const int MaxUnreadBytes = 4 << 20;
    private const int MaxUnreadBytesOfStranger = 64 << 10;

    private readonly Dictionary<IPAddress, Origin> _origins = [];

    /// <summary>Whether an address is banned. Its connections are closed at once.</summary>
    public Func<IPAddress, bool> IsBanned { get; set; } = _ => false;

    /// <summary>Ends all sessions and connections of an address.</summary>
    public void Expel(IPAddress address)
    {
        foreach (var session in _sessions.Values.Where(session => session.Origin.Address.Equals(address)).ToArray())
            Close(session);
        foreach (var peer in _peers.FindAll(peer => peer.Origin.Address.Equals(address)))
            Drop(peer);
    }

    private static int UnreadLimit(ServerSession? session) => session is { IsTrusted: true } ? MaxUnreadBytes : MaxUnreadBytesOfStranger;

    /// <summary>
    /// Accepts a connection. If there are too many, another one has to go: the oldest without a login, of the address that has most of
    /// these. If only a few are without a login, it is the newest login of the address with the most connections.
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

    /// <summary>
    /// If there are too many sessions, ends one whose client isn't connected. It is taken from the address with the most such sessions, and
    /// is the one that would end first.
    /// </summary>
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
    /// Reads one message of each client in turn, until the time is over. If this wasn't enough last time, the clients who have used the
    /// least time come first. So a client that sends too much has to wait for all others.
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

    /// <summary>Makes the time that clients have used count less and less.</summary>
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

    /// <summary>
    /// Ends sessions if the messages that wait for clients need too much memory. It begins with the addresses that need the most.
    /// </summary>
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
