namespace Kiv.Wire;

// Moving to another server. From its start to its end nothing else is reported, so the owner keeps its login data.
public sealed partial class ClientSession
{
    private const double AttemptInterval = 1;

    private double _redirectDeadline;
    private double _nextAttempt;

    /// <summary>What was sent during the redirect; null while none runs.</summary>
    private List<SessionEnvelope>? _heldBack;

    public bool IsRedirecting => _heldBack != null;

    private void StartRedirect(SessionRedirectMessage redirect)
    {
        var id = Id;
        Forget();
        (_host, _port, _udpPort) = (redirect.host, PortOf(TransportProtocol.kTcp), PortOf(TransportProtocol.kUdp));
        _heldBack = [];
        var request = new SessionRedirectConnectMessage { token = redirect.token };
        _reliability.Send(SessionEnvelope.Of(SessionMessages.RedirectConnect, MessageType._cs_redirect_connect, request), null);
        Reconnect();
        _redirectDeadline = Now + option.RedirectTimeout;
        SessionEvent.SafeInvoke(SessionEventType.kRedirectStarted, id);
        FlavorAnnounced.SafeInvoke(redirect.flavor);

        int PortOf(TransportProtocol protocol) => (ushort?)redirect.ports.Find(port => port.protocol == (int)protocol)?.port ?? 0;
    }

    /// <summary>Tries again after each failure, until the time is over.</summary>
    private void PursueRedirect()
    {
        if (Now > _redirectDeadline)
            FailRedirect();
        else if (Now >= _nextAttempt)
            Reconnect();
    }

    private void FinishRedirect(SessionRedirectConnectMessage answer)
    {
        if (_heldBack is not { } heldBack)
            return;
        if (answer.result != SessionRedirectConnectMessage.Result.OK)
        {
            FailRedirect();
            return;
        }
        _heldBack = null;
        foreach (var envelope in heldBack)
            Send(envelope);
        SessionEvent.SafeInvoke(SessionEventType.kRedirectSucceeded, Id);
    }

    private void FailRedirect()
    {
        _heldBack = null;
        Forget();
        SessionEvent.SafeInvoke(SessionEventType.kRedirectFailed, Id);
    }
}
