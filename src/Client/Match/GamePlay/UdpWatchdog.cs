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

    /// <summary>A paused server says nothing, so its silence counts anew afterwards.</summary>
    private double _trustedUntil;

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
    public bool IsLineSilent => _server.Silence > TimeToWorry && Now >= _trustedUntil;

    private static double Now => Host.Current.Clock.UnscaledTime;

    public void Update(float delta)
    {
        if (Host.Current.Clock.IsPaused)
            _trustedUntil = Now + TimeToReconnect;
        if (Now < _trustedUntil)
            return;
        if (_server.IsConnected && _server.Silence > TimeToReconnect)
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
