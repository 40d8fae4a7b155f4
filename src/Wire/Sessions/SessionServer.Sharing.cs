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

    /// <summary>
    /// How many bytes of replies an address may get at once. They are forgotten like the loads, so it can get about 1 MB in five seconds.
    /// </summary>
    private const double MostReplyBytes = 512 << 10;

    /// <summary>
    /// How many bytes of replies each address and each player has got recently. What a new connection sends again counts too. So a player can't
    /// get more by connecting or logging in again.
    /// </summary>
    private readonly Dictionary<object, double> _replyBytes = [];

    /// <summary>How many seconds of the server's time the clients of each network have used recently.</summary>
    private readonly Dictionary<IPNetwork, double> _loads = [];

    /// <summary>Whether an address is banned. Its connections are closed at once.</summary>
    public Func<IPAddress, bool> IsBanned { get; set; } = _ => false;

    /// <summary>Ends all sessions and connections of an address. Clients still get what was sent before.</summary>
    public void Expel(IPAddress address)
    {
        foreach (var session in _sessions.Values.Where(session => session.Origin.Address.Equals(address)).ToArray())
            Close(session);
        foreach (var peer in _peers.FindAll(peer => !peer.IsLeaving && peer.Origin.Address.Equals(address)))
            Drop(peer);
    }

    private static int UnreadLimit(ServerSession? session) => session is { IsTrusted: true } ? MaxUnreadBytes : MaxUnreadBytesOfStranger;

    /// <summary>
    /// Accepts a connection. If there are too many, another one has to go: the oldest without a login, of the address that has most of
    /// these. If only a few are without a login, it is the newest login of the address with the most connections.
    /// </summary>
    private void Admit(IStreamLink link)
    {
        var origin = new Origin(link.Remote.Address);
        if (IsBanned(origin.Address))
        {
            link.Dispose();
            return;
        }
        _peers.Add(new Peer(Connection.FromClient(link, _keys), origin) { Deadline = Now + OpeningTime });
        if (_peers.Count <= MaxPeers)
            return;
        var arrivals = _peers.FindAll(static peer => !peer.IsTrusted);
        var crowded = arrivals.Count > PlacesForArrivals ? arrivals : _peers.AsEnumerable().Reverse().Where(static peer => peer.IsTrusted);
        Drop(Origin.CrowdIn(crowded, static peer => peer.Origin)[0]);
    }

    /// <summary>
    /// If there are too many sessions, ends one whose client isn't connected. It is taken from the address with the most such sessions, and
    /// is the one that would end first.
    /// </summary>
    private void MakeRoomForSession()
    {
        if (_sessions.Count < MaxSessions)
            return;
        var crowd = Origin.CrowdIn(_sessions.Values.Where(static session => !session.IsConnected), static session => session.Origin);
        if (crowd.MinBy(static session => (session.IsTrusted, session.Deadline)) is { } least)
            Close(least);
    }

    /// <summary>
    /// Reads one message of each client in turn, until the time is over. If this wasn't enough last time, the clients who have used the
    /// least time come first. So a client that sends too much has to wait for all others. Clients whose replies fill the host's line wait too.
    /// </summary>
    private void ReadPeers()
    {
        var end = Now + LongestTurn;
        var turn = new Queue<Peer>(IsBehind ? _peers.OrderBy(peer => LoadOf(peer, 0)).ThenBy(peer => LoadOf(peer, 1)).ThenBy(peer => LoadOf(peer, 2))
            .ThenBy(static peer => peer.Load) : _peers);
        while (Now <= end && turn.TryDequeue(out var peer))
        {
            if (!MustRest(peer) && Read(peer))
                turn.Enqueue(peer);
        }
        IsBehind = turn.Count > 0;

        double LoadOf(Peer peer, int level) => _loads.GetValueOrDefault(peer.Origin.Networks[Math.Min(level, peer.Origin.Networks.Count - 1)]);
    }

    /// <summary>Leaves a connection unread whose player has got too many bytes.</summary>
    private bool MustRest(Peer peer)
    {
        if (peer.Session == null || !HasTooMuch(peer.Session, peer.Origin))
            return false;
        peer.Connection.Link.Rest();
        return true;
    }

    /// <summary>
    /// Whether an address has got too many bytes, and this player of it more than an even share. Behind a private address there may be many
    /// homes, so each player counts alone.
    /// </summary>
    private bool HasTooMuch(ServerSession session, Origin origin)
    {
        // PERF: most players have got next to nothing.
        var bytes = _replyBytes.GetValueOrDefault(KeyOf(session));
        if (bytes <= MostReplyBytes / _peers.Count)
            return false;
        var sharers = origin.Address.IsPrivate() ? 1 : HasTooMuch(origin) ? _peers.Count(other => other.Origin.Share == origin.Share) : 0;
        return sharers > 0 && bytes > MostReplyBytes / sharers;
    }

    private bool HasTooMuch(Origin origin) => !origin.Address.IsPrivate() && _replyBytes.GetValueOrDefault(origin.Share) > MostReplyBytes;

    /// <summary>Before the login, each session counts alone.</summary>
    private static object KeyOf(ServerSession session) => (object?)session.Player ?? session;

    private void ChargeReply(Peer peer, int bytes)
    {
        Add(peer.Origin.Share);
        if (peer.Session != null)
            Add(KeyOf(peer.Session));

        void Add(object key) => _replyBytes[key] = _replyBytes.GetValueOrDefault(key) + bytes;
    }

    private void Charge(Peer peer, double since)
    {
        var time = Now - since;
        peer.Load += time;
        foreach (var network in peer.Origin.Networks)
            _loads[network] = _loads.GetValueOrDefault(network) + time;
    }

    /// <summary>Makes the time and the bytes that clients have used count less and less.</summary>
    private void ForgetLoads()
    {
        const double kept = 0.8;
        _peers.ForEach(static peer => peer.Load *= kept);
        Forget(_loads, 1e-4);
        Forget(_replyBytes, 1);

        static void Forget<TKey>(Dictionary<TKey, double> used, double negligible) where TKey : notnull
        {
            foreach (var (key, amount) in used.ToArray())
            {
                if (amount < negligible)
                    used.Remove(key);
                else
                    used[key] = amount * kept;
            }
        }
    }

    /// <summary>
    /// Ends sessions if the messages that wait for clients need too much memory. It begins with the addresses that need the most.
    /// </summary>
    private void FreeMemory()
    {
        while (_sessions.Values.Sum(static session => session.HeldBytes) > MaxUnreadBytesOfAll)
        {
            var crowd = Origin.CrowdIn(_sessions.Values, static session => session.Origin, static session => session.HeldBytes);
            Close(crowd.MaxBy(static session => session.HeldBytes)!);
        }
    }
}
