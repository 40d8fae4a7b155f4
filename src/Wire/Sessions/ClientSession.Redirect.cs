namespace Kiv.Wire;

// How a session moves to another server. During this time it reports nothing else, so that its owner doesn't drop the data of the login.
public sealed partial class ClientSession
{
    private const double AttemptInterval = 1;

    private double _redirectDeadline;
    private double _nextAttempt;

    /// <summary>The messages that were sent during the move; null if there is none at the moment.</summary>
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

    /// <summary>Tries to connect again after each failure, until the time for the move is over.</summary>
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
