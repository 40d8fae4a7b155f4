using System.Net;
using System.Net.Sockets;

namespace Kiv.Wire;

/// <summary>
/// Accepts connections and datagrams on one port, and opens, resumes, moves and ends the sessions on them.
/// Whatever a peer does wrong ends its connection, and no more. One thread uses it.
/// </summary>
public sealed partial class SessionServer : IDisposable
{
    // In seconds.
    public const double OpeningTime = 10;
    public const double KeepingTime = 300;
    private const double MovingTime = 90;
    private const double LeavingTime = 2;
    private const double SilenceOfPinger = 30;

    // No request is anywhere near this long; files go by HTTP.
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

    /// <summary>Throws a <see cref="SocketException"/> when the port is in use; port 0 takes a free one.</summary>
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
                // A port that is free for TCP may be taken for UDP.
                if (address.Port != 0 || attempt == 10)
                    throw;
            }
        }
        Port = _listener!.Port;
    }

    /// <summary>Every message but the session's own, once and in order; datagrams as they come.</summary>
    public event Action<ServerSession, SessionEnvelope, TransportProtocol>? Received;

    /// <summary>A redirect is done.</summary>
    public event Action<ServerSession>? Moved;

    public event Action<ServerSession>? Closed;

    public int Port { get; }

    public int ConnectionCount => _peers.Count;

    /// <summary>The last update left messages unread, so the next one should not wait.</summary>
    public bool IsBehind { get; private set; }

    internal double Now => _time.GetElapsedTime(_start).TotalSeconds;

    /// <summary>Reads what has arrived, and raises the events.</summary>
    public void Update()
    {
        for (var count = 0; count < ConnectionsPerTurn && _listener.Accept() is { } link; count++)
            Admit(link);
        ReadPeers();
        ReadDatagrams();
        if (Now >= _nextSweep)
            Sweep();
    }

    /// <summary>Hands all that was sent to the network.</summary>
    public void Flush()
    {
        for (var i = _peers.Count - 1; i >= 0; i--)
            Flush(_peers[i]);
    }

    /// <summary>Raises nothing; clients notice a lost connection.</summary>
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

    /// <summary>Serves one message; false when none is there.</summary>
    private bool Read(Peer peer)
    {
        var start = Now;
        try
        {
            if (peer.IsDropped || peer.Connection.Receive(RequestLimit(peer)) is not { } envelope)
                return false;
            if (!peer.IsLeaving)
                Handle(peer, envelope);
            // The reply doesn't wait for the other clients' turns.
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

    /// <summary>Whatever went wrong, and be it for lack of memory, costs this connection only.</summary>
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

    /// <summary>The redirected session takes over the id, the sequence numbers and the connection with which its client arrived.</summary>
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
                    // A client that could name another address would let the server send its datagrams there.
                    || !Origin.Plain(from.Address).Equals(peer.Connection.Link.Remote.Address))
                    continue;
                var start = Now;
                var envelope = peer.Connection.Cipher!.Open(frame, isDatagram: true);
                (peer.DatagramAddress, session.LastHeard) = (from, Now);
                Received.SafeInvoke(session, envelope, TransportProtocol.kUdp);
                Charge(peer, start);
            }
            catch (WireException)
            {
                // A datagram's sender can be forged, so a bad one ends nothing.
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

    /// <summary>Closing the socket at once could discard the closing message on some systems.</summary>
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
