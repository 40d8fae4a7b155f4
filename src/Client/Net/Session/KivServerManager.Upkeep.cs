using System.Collections;
using Kiv.Wire;
using R3;

namespace Kiv.Client.Net;

// What keeps a session going: redirects, the heartbeat of a match, and periods in which the connection must be kept.
public abstract partial class KivServerManager
{
    public const float UDP_HEARTBEAT_INTERVAL_IN_SEC = 5;

    private const double RedirectTimeout = 30;

    private int _redirectNotices;
    private double _redirectDeadline;
    private float _heartbeatTimeLeft = UDP_HEARTBEAT_INTERVAL_IN_SEC;
    private (double ExpireUptime, bool IsTriggered)? _shortTermReconnection;

    /// <summary>From the acknowledgement of a redirect to its end. Nothing is sent meanwhile.</summary>
    public bool IsRedirecting { get; private set; }

    public bool CanSendUDPHeartbeat { get; private set; }
    public float UDPHeartbeatSendInterval { get; private set; } = UDP_HEARTBEAT_INTERVAL_IN_SEC;

    public void LetSendUDPHeartbeat(float interval, bool immediately)
    {
        CanSendUDPHeartbeat = true;
        UDPHeartbeatSendInterval = interval;
        _heartbeatTimeLeft = immediately ? 0 : interval;
    }

    /// <summary>False when that is the interval already. The running countdown is kept.</summary>
    public bool SetUDPHeartbeatInterval(float interval)
    {
        if (interval == UDPHeartbeatSendInterval)
            return false;
        UDPHeartbeatSendInterval = interval;
        return true;
    }

    public void StopSendUDPHeartbeat() => (CanSendUDPHeartbeat, _heartbeatTimeLeft) = (false, UDP_HEARTBEAT_INTERVAL_IN_SEC);

    /// <summary>Takes a new UDP socket, and calls back on the next frame unless the result is disposed before.</summary>
    public IDisposable RestartUDPTransport(Action? onReconnected)
    {
        SessionContext?.CloseUdp();
        return Observable.NextFrame().Subscribe(_ => onReconnected.SafeInvoke());
    }

    /// <summary>Waits for something that needs the server, but not for ever. The time begins anew once a lost connection is back.</summary>
    public IEnumerator WaitFor(Func<bool> condition, float atMost)
    {
        for (var left = atMost; left > 0 && !condition(); left -= Engine.Scene.Host.Current.Clock.UnscaledDelta)
        {
            // A cut line is silent for some seconds before the connection counts as lost.
            if (IsSessionAvailable && (!IsConnected || Silence > Configure.TransportOption.PingInterval + 1))
                left = atMost;
            yield return null;
        }
    }

    /// <summary>A connection lost within that time counts as required until it is back.</summary>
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
            // The time in which the server has to name the other one. It doesn't run without a connection, nor on the way.
            if (!IsConnected || SessionContext is { IsRedirecting: true })
                _redirectDeadline = Uptime + RedirectTimeout;
            else if (Uptime >= _redirectDeadline)
                CloseSession(ESessionEventType.kRedirectTimeout);
        }
        else if (_redirectNotices > 0 && StagedTransmission == null && CanSendMessage)
        {
            // Only with an idle queue, since the new server would not answer what the old one was asked.
            // A notice comes only once, so it waits through a lost connection.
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
