using System.Collections;
using Kiv.Wire;
using R3;

namespace Kiv.Client.Net;

// Keeps a session running: redirects, the heartbeat of a match, and periods in which the connection must be kept.
public abstract partial class KivServerManager
{
    public const float UDP_HEARTBEAT_INTERVAL_IN_SEC = 5;

    private const double RedirectTimeout = 30;

    private int _redirectNotices;
    private double _redirectDeadline;
    private float _heartbeatTimeLeft = UDP_HEARTBEAT_INTERVAL_IN_SEC;
    private (double ExpireUptime, bool IsTriggered)? _shortTermReconnection;

    /// <summary>True from the acknowledgement of a redirect until its end. The client sends nothing in between.</summary>
    public bool IsRedirecting { get; private set; }

    public bool CanSendUDPHeartbeat { get; private set; }
    public float UDPHeartbeatSendInterval { get; private set; } = UDP_HEARTBEAT_INTERVAL_IN_SEC;

    public void LetSendUDPHeartbeat(float interval, bool immediately)
    {
        CanSendUDPHeartbeat = true;
        UDPHeartbeatSendInterval = interval;
        _heartbeatTimeLeft = immediately ? 0 : interval;
    }

    /// <summary>Returns false if the interval is already the same. The current countdown continues.</summary>
    public bool SetUDPHeartbeatInterval(float interval)
    {
        if (interval == UDPHeartbeatSendInterval)
            return false;
        UDPHeartbeatSendInterval = interval;
        return true;
    }

    public void StopSendUDPHeartbeat() => (CanSendUDPHeartbeat, _heartbeatTimeLeft) = (false, UDP_HEARTBEAT_INTERVAL_IN_SEC);

    /// <summary>Opens a new UDP socket. The callback runs in the next frame, unless the returned object is disposed first.</summary>
    public IDisposable RestartUDPTransport(Action? onReconnected)
    {
        SessionContext?.CloseUdp();
        return Observable.NextFrame().Subscribe(_ => onReconnected.SafeInvoke());
    }

    /// <summary>
    /// Waits for a condition that depends on the server, but only for a limited time. The time starts again when a lost connection is back.
    /// </summary>
    public IEnumerator WaitFor(Func<bool> condition, float atMost)
    {
        for (var left = atMost; left > 0 && !condition(); left -= Engine.Scene.Host.Current.Clock.UnscaledDelta)
        {
            // After a cable is pulled out, it takes some seconds until the connection counts as lost. So silence stops the countdown too.
            if (IsSessionAvailable && (!IsConnected || Silence > Configure.TransportOption.PingInterval + 1))
                left = atMost;
            yield return null;
        }
    }

    /// <summary>If the connection is lost within this time, the client must restore it.</summary>
    public void SetConnectionEnsureUntil(float seconds)
    {
        var (expireUptime, isTriggered) = _shortTermReconnection ?? default;
        _shortTermReconnection = (Math.Max(expireUptime, Uptime + seconds), isTriggered);
    }

    public void UnsetShortTermReconnection() => _shortTermReconnection = null;

    protected virtual void OnRedirectNoticed()
    {
        _redirectNotices++;
        if (!IsRedirecting)
            InvokeSessionEvent(ESessionEventType.kRedirectNoticed, SessionID);
    }

    private void HandleRedirect()
    {
        if (IsRedirecting)
        {
            // The server must send the other server's address before the deadline. The time doesn't count while the connection is lost or
            // the client is changing servers.
            if (!IsConnected || SessionContext is { IsRedirecting: true })
                _redirectDeadline = Uptime + RedirectTimeout;
            else if (Uptime >= _redirectDeadline)
                CloseSession(ESessionEventType.kRedirectTimeout);
        }
        else if (_redirectNotices > 0 && StagedTransmission == null && CanSendMessage)
        {
            // Waits until the queue is empty, because the new server wouldn't answer requests to the old one. The server sends each notice
            // only once, so it is kept while the connection is lost.
            _redirectNotices--;
            IsRedirecting = SendMessageImmediate(MessageType.cs_redirect_ack, new CSRedirectAck());
            _redirectDeadline = Uptime + RedirectTimeout;
        }
    }

    private void HandleUDPHeartbeat()
    {
        if (!CanSendUDPHeartbeat || !CanSendMessage)
            return;
        _heartbeatTimeLeft -= Engine.Scene.Host.Current.Clock.UnscaledDelta;
        if (_heartbeatTimeLeft > 0)
            return;
        _heartbeatTimeLeft = UDPHeartbeatSendInterval;
        SendMessageImmediate(MessageType.cs_heartbeat, new CSHeartbeat(), TransportProtocol.kUdp);
        // This tells the server that its datagrams don't arrive.
        if (!HearsDatagrams)
            SendMessageImmediate(MessageType.cs_heartbeat, new CSHeartbeat());
    }

    private void UpdateShortTermReconnection()
    {
        if (_shortTermReconnection is not var (expireUptime, isTriggered))
            return;
        if (Uptime > expireUptime && (IsConnected || !isTriggered))
            _shortTermReconnection = null;
        else if (!IsConnected)
            _shortTermReconnection = (expireUptime, true);
    }
}
