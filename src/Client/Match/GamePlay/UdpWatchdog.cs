using R3;

namespace Kiv.Client.Match;

/// <summary>
/// Pings often until the server's moves arrive and seldom after that; when they stop, it starts over on a new socket. When nothing at all arrives,
/// the connection is given up and made again, long before its own pings would notice.
/// </summary>
internal sealed class UdpWatchdog : IDisposable
{
    private const float KnockInterval = 0.2f, LongestSilence = 6;

    /// <summary>In seconds. In a match something arrives every tenth of a second, or every second where datagrams are blocked.</summary>
    private const double TimeToWorry = 1.5, TimeToReconnect = 4;

    private readonly KivGameServerManager _server = KivGameServerManager.Instance;
    private readonly IDisposable _moves;
    private IDisposable? _restart;
    private float _silence;

    /// <summary>Seconds of play in which nothing at all has arrived. A paused server says nothing, and that doesn't count.</summary>
    private double _lineSilence;

    public UdpWatchdog()
    {
        _moves = _server.ObserveMessage<SCUDPMatchMove>(MessageType.sc_udp_match_move).Subscribe(_ =>
        {
            _silence = 0;
            _server.SetUDPHeartbeatInterval(KivServerManager.UDP_HEARTBEAT_INTERVAL_IN_SEC);
        });
        Knock();
    }

    /// <summary>Nothing arrives any more. Whatever the user does now comes late, or never.</summary>
    public bool IsLineSilent => _lineSilence > TimeToWorry;

    /// <summary>Not called while the match is paused.</summary>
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
