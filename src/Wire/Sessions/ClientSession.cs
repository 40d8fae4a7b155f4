namespace Kiv.Wire;

/// <summary>
/// The client's side of a session. It goes on after a connection is lost: <see cref="Reconnect"/> continues it, and no
/// message is missing or comes twice. The server can also move it to another server. All events are raised in
/// <see cref="Update"/>, or in the call that causes them.
/// </summary>
public sealed partial class ClientSession(string host, SessionOption option) : IDisposable
{
    /// <summary>
    /// How many seconds the first attempts to connect can take. An attempt that began without a network may never succeed, so it ends soon.
    /// Later attempts can take longer, because a slow network needs time for three round trips.
    /// </summary>
    private const double FirstPatience = 4;

    private readonly long _start = option.Time.GetTimestamp();
    private string _host = host;
    private int _port;
    private TransportOption _transport = new();
    private Connection? _connection;
    private Reliability _reliability = new();
    private byte[]? _id;
    private bool _hasAskedToOpen;
    private bool _isOpen;
    private double _openDeadline;
    private double _patience = FirstPatience;
    private double _nextAck;
    private double _nextPing;
    private double? _echoDeadline;
    private double _lastHeard;

    /// <summary>Raised for every message, except those of the session itself.</summary>
    public event Action<SessionEnvelope>? Received;

    /// <summary>Raised with the id of the session.</summary>
    public event Action<SessionEventType, string>? SessionEvent;

    /// <summary>Raised when the session moves to another server. The text is the flavor of that server.</summary>
    public event Action<string>? FlavorAnnounced;

    public event Action<TransportProtocol, string>? TransportError;

    /// <summary>Empty until the server has opened the session.</summary>
    public string Id { get; private set; } = "";

    public bool IsConnected => _isOpen && !IsRedirecting;

    /// <summary>Whether the client is trying to connect.</summary>
    public bool IsConnecting => _connection != null && !_isOpen;

    /// <summary>How long the last ping took, in milliseconds.</summary>
    public int PingTime { get; private set; }

    /// <summary>How many seconds ago something last arrived from the server.</summary>
    public double Silence => Now - _lastHeard;

    private double Now => option.Time.GetElapsedTime(_start).TotalSeconds;

    public void Connect(int port, TransportOption transport)
    {
        (_port, _udpPort, _transport) = (port, port, transport);
        Reconnect();
    }

    /// <summary>Connects again. Does nothing if there is a connection or an attempt.</summary>
    public void Reconnect()
    {
        if (_connection != null)
            return;
        var serverKey = KeyPair.ParsePublicKey(option.ServerKey);
        _connection = Connection.ToServer(option.Network.Connect(_host, _port), _host, serverKey);
        _openDeadline = Now + Math.Min(_patience, _transport.ConnectionTimeout);
        _patience = Math.Min(2 * _patience, _transport.ConnectionTimeout);
    }

    /// <summary>Ends the connection, but not the session.</summary>
    public void Stop()
    {
        if (IsRedirecting)
        {
            // The server waits for the client for some time, so try again later.
            Disconnect();
            _nextAttempt = Now + AttemptInterval;
        }
        else if (_connection != null)
        {
            Disconnect();
            SessionEvent.SafeInvoke(SessionEventType.kStopped, Id);
        }
    }

    /// <summary>
    /// Sends a message. A message over TCP is kept until it has reached the server. A datagram is lost if there is no connection.
    /// </summary>
    public void Send(SessionEnvelope envelope, TransportProtocol protocol = TransportProtocol.kDefault)
    {
        if (protocol == TransportProtocol.kUdp)
        {
            SendDatagram(envelope);
        }
        else if (_heldBack != null)
        {
            _heldBack.Add(envelope);
        }
        else
        {
            _reliability.Send(envelope, _isOpen ? _connection : null);
            TryFlush();
        }
    }

    public void Update()
    {
        if (IsRedirecting)
            PursueRedirect();
        if (_connection is not { } connection)
            return;
        try
        {
            // A handler can end the connection or the session, so check this each time.
            while (_connection == connection && connection.Receive() is { } envelope)
            {
                _lastHeard = Now;
                Handle(envelope);
            }
            if (_connection != connection)
                return;
            KeepAlive(connection);
            connection.Flush();
        }
        catch (IOException error)
        {
            TransportError.SafeInvoke(TransportProtocol.kTcp, error.Message);
            Stop();
        }
        ReceiveDatagrams();
    }

    /// <summary>Ends the session for good, and informs the server if possible. No events are raised.</summary>
    public void Dispose()
    {
        if (_isOpen)
            _connection!.Send(new SessionEnvelope { msgtype = SessionMessages.Closed });
        TryFlush();
        Disconnect();
        _heldBack = null;
    }

    private void Handle(SessionEnvelope envelope)
    {
        if ((envelope.sid != null && _id != null && !envelope.sid.SequenceEqual(_id)) || !_reliability.Accept(envelope))
            return;
        switch (envelope.msgtype)
        {
            case SessionMessages.Opened: OnOpened(envelope.sid); break;
            case SessionMessages.Closed: OnClosed(); break;
            case SessionMessages.ClientPing: OnEcho(envelope.ReadBody<SessionPingMessage>()); break;
            case SessionMessages.ServerPing: _connection!.Send(envelope with { seq = null, ack = null }); break;
            case SessionMessages.Redirect: StartRedirect(envelope.ReadBody<SessionRedirectMessage>()); break;
            case SessionMessages.RedirectConnect: FinishRedirect(envelope.ReadBody<SessionRedirectConnectMessage>()); break;
            default:
                if (envelope.Type != null)
                    Received.SafeInvoke(envelope);
                break;
        }
    }

    private void OnOpened(byte[]? id)
    {
        if (id is not { Length: 16 or 36 })
            throw new WireException("The server gave no session id.");
        var (isNew, connection) = (_id == null, _connection!);
        (_id, Id, _isOpen) = (id, SessionEnvelope.StringifySessionID(id), true);
        (_nextPing, _patience) = (Now, FirstPatience);
        _reliability.Resume(connection);
        if (IsRedirecting)
            return;
        SessionEvent.SafeInvoke(SessionEventType.kConnected, Id);
        if (isNew && _connection == connection)
            SessionEvent.SafeInvoke(SessionEventType.kOpened, Id);
    }

    private void OnClosed()
    {
        if (IsRedirecting)
        {
            FailRedirect();
            return;
        }
        var id = Id;
        Forget();
        SessionEvent.SafeInvoke(SessionEventType.kClosed, id);
    }

    private void OnEcho(SessionPingMessage echo)
    {
        _echoDeadline = null;
        PingTime = echo.ShouldSerializetimestamp() ? (int)((option.Time.GetElapsedTime(_start).Ticks - echo.timestamp) / TimeSpan.TicksPerMillisecond) : 0;
    }

    private void KeepAlive(Connection connection)
    {
        var now = Now;
        if (connection.Cipher != null && !_hasAskedToOpen)
        {
            _hasAskedToOpen = true;
            connection.Send(new SessionEnvelope { msgtype = SessionMessages.Empty, sid = _id });
        }
        if (!_isOpen && now > _openDeadline)
            throw new WireException("The server did not answer in time.");
        if (!_isOpen)
            return;
        if (now > _echoDeadline)
            throw new WireException("[TCP] Didn't received a ping message for a long time.");
        if (now >= _nextAck)
        {
            _nextAck = now + option.DelayedAckInterval;
            _reliability.SendAck(connection);
        }
        if (_transport.PingInterval > 0 && now >= _nextPing)
        {
            _nextPing = now + _transport.PingInterval;
            _echoDeadline ??= now + _transport.PingTimeout;
            var ping = new SessionPingMessage { timestamp = option.Time.GetElapsedTime(_start).Ticks };
            connection.Send(SessionEnvelope.Of(SessionMessages.ClientPing, MessageType.cs_ping, ping));
        }
    }

    private void TryFlush()
    {
        try
        {
            _connection?.Flush();
        }
        catch (IOException)
        {
            // Nothing to do here: the next update fails in the same way, and reports it.
        }
    }

    private void Disconnect()
    {
        _connection?.Dispose();
        (_connection, _isOpen, _hasAskedToOpen, _echoDeadline) = (null, false, false, null);
        CloseUdp();
    }

    private void Forget()
    {
        Disconnect();
        (_id, Id, _reliability) = (null, "", new Reliability());
    }
}
