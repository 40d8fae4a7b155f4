using System.Net;
using System.Net.Sockets;

namespace Kiv.Wire;

/// <summary>
/// Accepts connections and datagrams on one port, and opens, continues, moves and ends the sessions. If a client does something wrong, only
/// its own connection ends. All calls must come from the same thread.
/// </summary>
public sealed partial class SessionServer : IDisposable
{
    // How many seconds a client has to open a session. The next constants are in seconds, too.
    public const double OpeningTime = 10;
    public const double KeepingTime = 300;

    // Clients that send no moves send a heartbeat every 5 s.
    internal const double DatagramPatience = 6;

    private const double MovingTime = 90;
    private const double LeavingTime = 2;
    private const double SilenceOfPinger = 30;

    // This is much more than any request needs. Files are sent by HTTP.
    private const int MaxRequestLength = 128 << 10;
    private const int MaxRequestLengthOfStranger = 16 << 10;

    private const int ConnectionsPerTurn = 64, MostDatagramsPerTurn = 1024;

    private readonly IStreamListener _listener;
    private readonly IDatagramSocket _datagrams;
    private readonly KeyPair _keys;
    private readonly TimeProvider _time;
    private readonly long _start;
    private readonly List<Peer> _peers = [];
    private readonly Dictionary<ulong, Peer> _peersByCipher = [];
    private readonly Dictionary<Guid, ServerSession> _sessions = [];
    private readonly byte[] _datagramBuffer = new byte[ushort.MaxValue];
    private double _nextSweep;

    /// <summary>
    /// Opens the port, or any free port if the number is 0. Throws a <see cref="SocketException"/> if the port is in use.
    /// </summary>
    public SessionServer(INetwork network, IPEndPoint address, KeyPair keys, TimeProvider time)
    {
        (_keys, _time, _start) = (keys, time, time.GetTimestamp());
        for (var attempt = 0; _datagrams == null; attempt++)
        {
            _listener = network.Listen(address);
            try
            {
                _datagrams = network.OpenDatagrams(new IPEndPoint(address.Address, _listener.Port));
            }
            catch (SocketException)
            {
                _listener.Dispose();
                // The port was free for TCP but not for UDP, so try another one.
                if (address.Port != 0 || attempt == 10)
                    throw;
            }
        }
        Port = _listener!.Port;
    }

    /// <summary>
    /// Raised for every message, except those of the session itself. Messages over TCP come once and in order.
    /// Datagrams come as they arrive.
    /// </summary>
    public event Action<ServerSession, SessionEnvelope, TransportProtocol>? Received;

    /// <summary>Raised when a session has moved to another server.</summary>
    public event Action<ServerSession>? Moved;

    public event Action<ServerSession>? Closed;

    public int Port { get; }

    public int ConnectionCount => _peers.Count;

    /// <summary>Whether the last update left messages unread. The next one should then follow at once.</summary>
    public bool IsBehind { get; private set; }

    internal double Now => _time.GetElapsedTime(_start).TotalSeconds;

    /// <summary>Reads what has arrived, and raises the events.</summary>
    public void Update()
    {
        var end = Now + LongestTurn;
        for (var count = 0; count < ConnectionsPerTurn && Now <= end && _listener.Accept() is { } link; count++)
            Admit(link);
        ReadPeers();
        ReadDatagrams();
        if (Now >= _nextSweep)
            Sweep();
    }

    /// <summary>Sends everything that is waiting.</summary>
    public void Flush()
    {
        for (var i = _peers.Count - 1; i >= 0; i--)
            Flush(_peers[i]);
    }

    /// <summary>Closes the port. No events are raised, and clients only notice a lost connection.</summary>
    public void Dispose()
    {
        Flush();
        _listener.Dispose();
        _datagrams.Dispose();
        while (_peers.Count > 0)
            Drop(_peers[^1]);
    }

    internal void Close(ServerSession session)
    {
        if (session.IsClosed)
            return;
        session.IsClosed = true;
        _sessions.Remove(session.Id);
        _replyBytes.Remove(session);
        if (session.Peer is { } peer)
            Dismiss(peer, session.Id.ToByteArray());
        session.Peer = null;
        Closed.SafeInvoke(session);
    }

    internal void SendDatagram(Peer? peer, SessionEnvelope envelope)
    {
        if (peer?.DatagramAddress is not { } address)
            return;
        var datagram = peer.Connection.Cipher!.Seal(envelope, isDatagram: true).ToBytes();
        if (datagram.Length <= Frame.MaxDatagramLength)
            _datagrams.Send(datagram, address);
    }

    /// <summary>Handles one message of a client. Returns false if there is none.</summary>
    private bool Read(Peer peer)
    {
        var start = Now;
        try
        {
            if (peer.IsDropped || peer.Connection.Receive(RequestLimit(peer)) is not { } envelope)
                return false;
            var backlog = peer.Connection.Backlog;
            if (!peer.IsLeaving)
                Handle(peer, envelope);
            ChargeReply(peer, peer.Connection.Backlog - backlog);
            // Send the reply now, and don't wait until all other clients have had their turn.
            Flush(peer);
            return true;
        }
        catch (Exception error)
        {
            Fail(peer, error);
            return false;
        }
        finally
        {
            Charge(peer, start);
        }
    }

    private void Flush(Peer peer)
    {
        if (peer.IsDropped)
            return;
        try
        {
            peer.Session?.Reliability.SendAck(peer.Connection);
            peer.Connection.Flush();
            if (peer.Connection.Backlog > UnreadLimit(peer.Session))
                Drop(peer);
        }
        catch (Exception error)
        {
            Fail(peer, error);
        }
    }

    /// <summary>Ends a connection after any error, even if there wasn't enough memory. All others go on.</summary>
    private void Fail(Peer peer, Exception error)
    {
        Drop(peer);
        if (error is not IOException)
            Debug.LogException(error);
    }

    private void Handle(Peer peer, SessionEnvelope envelope)
    {
        if (peer.Session is not { } session)
        {
            Open(peer, envelope.sid);
            return;
        }
        peer.Pings |= envelope.msgtype == SessionMessages.ClientPing;
        peer.Deadline = Now + (peer.Pings ? SilenceOfPinger : KeepingTime);
        session.LastHeard = Now;
        if (!session.Reliability.Accept(envelope))
            return;
        if (envelope.msgtype == SessionMessages.ClientPing)
            peer.Connection.Send(envelope with { seq = null, ack = null });
        else if (envelope.msgtype == SessionMessages.Closed || session.UnreadBytes > UnreadLimit(session))
            Close(session);
        else if (envelope.msgtype == SessionMessages.RedirectConnect)
            FinishMove(session, envelope.ReadBody<SessionRedirectConnectMessage>().token);
        else if (envelope.Type == MessageType.cs_redirect_ack)
            BeginMove(session);
        else if (envelope.Type == MessageType.cs_heartbeat)
            peer.DatagramMissed = Now;
        else if (envelope.Type != null)
            Received.SafeInvoke(session, envelope, TransportProtocol.kTcp);
    }

    private void Open(Peer peer, byte[]? id)
    {
        var session = id == null ? NewSession(peer) : id.Length == 16 ? _sessions.GetValueOrDefault(new Guid(id)) : null;
        if (session == null)
        {
            Dismiss(peer, id);
            return;
        }
        // A new connection sends everything again that the client hasn't confirmed. The session stays, and the client soon tries again.
        if (HasTooMuch(session, peer.Origin) || session.UnreadBytes > MostReplyBytes / 2 && HasTooMuch(peer.Origin))
        {
            Drop(peer);
            return;
        }
        Attach(session, peer);
        _peersByCipher[peer.Connection.Cipher!.Id] = peer;
        peer.Connection.Send(new SessionEnvelope { msgtype = SessionMessages.Opened, sid = session.Id.ToByteArray() });
        session.Reliability.Resume(peer.Connection);
    }

    private ServerSession NewSession(Peer peer)
    {
        MakeRoomForSession();
        var session = new ServerSession(this, peer.Origin) { Id = new Guid(SodiumStreamEncryption.GetRandomBytes(16)) };
        return _sessions[session.Id] = session;
    }

    private void Attach(ServerSession session, Peer peer)
    {
        session.LastHeard = Now;
        if (session.Peer is { } old)
            Drop(old);
        (session.Peer, session.Host, session.Origin, peer.Session, peer.Deadline) = (peer, peer.Connection.Host, peer.Origin, session, Now + KeepingTime);
    }

    private void BeginMove(ServerSession session)
    {
        session.BeginMove(Port);
        session.Deadline = Now + MovingTime;
    }

    /// <summary>
    /// Ends a move. The client has arrived with a new session, and the old session takes over its id, its
    /// message numbers and its connection.
    /// </summary>
    private void FinishMove(ServerSession arrival, string token)
    {
        if (arrival.IsTrusted || _sessions.Values.FirstOrDefault(other => other.RedirectToken?.Equals(token) == true && other != arrival) is not { } session)
        {
            arrival.AnswerRedirect(SessionRedirectConnectMessage.Result.INVALID_TOKEN);
            return;
        }
        var peer = arrival.Peer!;
        arrival.Peer = null;
        Close(arrival);
        _sessions.Remove(session.Id);
        (session.Id, session.Reliability) = (arrival.Id, arrival.Reliability);
        _sessions[session.Id] = session;
        Attach(session, peer);
        session.FinishMove();
        Moved.SafeInvoke(session);
    }

    private void ReadDatagrams()
    {
        var end = Now + LongestTurn;
        for (var count = 0; count < MostDatagramsPerTurn && Now <= end && _datagrams.TryReceive(_datagramBuffer, out var length, out var from); count++)
        {
            try
            {
                if (Frame.Read(_datagramBuffer.AsSpan(0, length), length, out _) is not { } frame
                    || _peersByCipher.GetValueOrDefault(Cipher.IdOf(frame)) is not { Session: { } session } peer
                    // Without this check, a client could make the server send datagrams to somebody else's address.
                    || !Origin.Plain(from.Address).Equals(peer.Connection.Link.Remote.Address))
                    continue;
                var start = Now;
                var envelope = peer.Connection.Cipher!.Open(frame, isDatagram: true);
                peer.DatagramAddress = from;
                peer.DatagramHeard = session.LastHeard = Now;
                Received.SafeInvoke(session, envelope, TransportProtocol.kUdp);
                Charge(peer, start);
            }
            catch (WireException)
            {
                // Anybody can forge the sender of a datagram, so a wrong one doesn't end the connection.
            }
        }
    }

    private void Sweep()
    {
        var now = Now;
        _nextSweep = now + 0.5;
        foreach (var peer in _peers.FindAll(peer => now > peer.Deadline))
            Drop(peer);
        foreach (var session in _sessions.Values.Where(IsOver).ToArray())
            Close(session);
        FreeMemory();
        ForgetLoads();

        bool IsOver(ServerSession session) =>
            session.UnreadBytes > UnreadLimit(session) || ((!session.IsConnected || session.RedirectToken != null) && now > session.Deadline);
    }

    private static int RequestLimit(Peer peer) => peer.IsTrusted ? MaxRequestLength : MaxRequestLengthOfStranger;

    /// <summary>
    /// Sends the last message and closes the connection later. On some systems the message could be lost if the socket was closed at once.
    /// </summary>
    private void Dismiss(Peer peer, byte[]? id)
    {
        peer.Connection.Send(new SessionEnvelope { msgtype = SessionMessages.Closed, sid = id });
        (peer.Session, peer.IsLeaving, peer.Deadline) = (null, true, Now + LeavingTime);
    }

    private void Drop(Peer peer)
    {
        if (!_peers.Remove(peer))
            return;
        peer.IsDropped = true;
        if (peer.Connection.Cipher is { } cipher)
            _peersByCipher.Remove(cipher.Id);
        peer.Connection.Dispose();
        if (peer.Session is not { } session)
            return;
        (session.Peer, peer.Session) = (null, null);
        if (session.RedirectToken == null)
            session.Deadline = Now + KeepingTime;
    }
}
