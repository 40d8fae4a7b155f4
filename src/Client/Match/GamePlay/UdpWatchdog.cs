using R3;

namespace Kiv.Client.Match;

/// <summary>
/// Watches the UDP connection. It pings often until the server's moves arrive, and seldom after that. If the moves stop, it opens a new
/// socket. If nothing at all arrives, it reconnects long before the session would notice the loss.
/// </summary>
internal sealed class UdpWatchdog : IDisposable
{
    private const float KnockInterval = 0.2f, LongestSilence = 6;

    /// <summary>
    /// In seconds. During a match a message arrives at least every tenth of a second, or every second where UDP is blocked.
    /// </summary>
    private const double TimeToWorry = 1.5, TimeToReconnect = 4;

    private readonly KivGameServerManager _server = KivGameServerManager.Instance;
    private readonly IDisposable _moves;
    private IDisposable? _restart;
    private float _silence;

    /// <summary>Seconds of play in which nothing at all has arrived. Pauses don't count, because a paused server sends nothing.</summary>
    private double _lineSilence;

    public UdpWatchdog()
    {
        _moves = _server.ObserveMessage<SCUDPMatchMove>(MessageType.sc_udp_match_move).Subscribe(_ =>
        {
            // Where UDP is blocked, the moves come over TCP.
            if (!_server.HearsDatagrams)
                return;
            _silence = 0;
            _server.SetUDPHeartbeatInterval(KivServerManager.UDP_HEARTBEAT_INTERVAL_IN_SEC);
        });
        Knock();
    }

    /// <summary>True when nothing has arrived for a while. What the user does now reaches the server late or never.</summary>
    public bool IsLineSilent => _lineSilence > TimeToWorry;

    /// <summary>Call this once a frame, but not while the match is paused.</summary>
    public void Update(float delta)
    {
        _lineSilence = Math.Min(_lineSilence + delta, _server.Silence);
        if (_server.IsConnected && _lineSilence > TimeToReconnect)
            _server.StopTransport();
        if ((_silence += delta) < LongestSilence)
            return;
        _silence = 0;
        _restart?.Dispose();
        _restart = _server.RestartUDPTransport(Knock);
    }

    public void Dispose()
    {
        _moves.Dispose();
        _restart?.Dispose();
        _server.StopSendUDPHeartbeat();
    }

    private void Knock() => _server.LetSendUDPHeartbeat(KnockInterval, immediately: true);
}
