using Kiv.Client.Platform;
using Kiv.Engine.Content;
using R3;

namespace Kiv.Client.Launch;

/// <summary>
/// Asks the version server with a ticket again and again until it names a game server. The ticket is stored, so that players who restart
/// keep their place in the queue.
/// </summary>
internal sealed class LoginQueue : IDisposable
{
    private const string IdKey = "VersionTicketId", IssuerKey = "VersionIssuerId", TicketKey = "VersionTicket";

    /// <summary>
    /// The usual wait between two requests, in seconds. If the server asks for a wait of this length or more, the connection is closed
    /// meanwhile.
    /// </summary>
    private const double UsualDelay = 5;

    private const double ShortestDelay = 1, LongestDelay = 60, RedirectPatience = 5, AnswerPatience = 15;

    private readonly Preferences _preferences;
    private readonly IDisposable _redirects;

    /// <summary>The current request with its time limit, or the wait before the next request.</summary>
    private readonly SerialDisposable _attempt = new();

    private CSTryLoginWithTicket _ticket;
    private bool _hasPlace;

    public LoginQueue(Preferences preferences)
    {
        _preferences = preferences;
        _ticket = ReadTicket();
        _redirects = Server.SubscribeServerMessage<SCRedirect>(MessageType.sc_redirect, redirect => End(() => Redirect = redirect));
        Poll();
    }

    public SCRedirect? Redirect { get; private set; }
    public Exception? Failure { get; private set; }

    private static KivVersionServerManager Server => KivVersionServerManager.Instance;

    public void Dispose()
    {
        _redirects.Dispose();
        _attempt.Dispose();
    }

    private static IDisposable After(double seconds, Action action) => Observable.Timer(TimeSpan.FromSeconds(seconds)).Subscribe(_ => action());

    private CSTryLoginWithTicket ReadTicket() =>
        long.TryParse(_preferences.GetString(IdKey), out var id) && int.TryParse(_preferences.GetString(IssuerKey), out var issuer)
            && _preferences.Has(TicketKey)
            ? new CSTryLoginWithTicket { ticket_id = id, issuer_id = issuer, ticket = _preferences.GetString(TicketKey) }
            : new CSTryLoginWithTicket();

    // Asks the server once. The queue itself has no time limit, but each request has one, because the server may be gone.
    private void Poll() => _attempt.Disposable = Disposable.Combine(
        Server.SendCSSCTryLoginWithTicket(_ticket, OnReply, OnError), After(_hasPlace ? UsualDelay : AnswerPatience, OnSilence));

    /// <summary>
    /// The server hasn't replied in time. A player with a place in the queue connects again, because the server soon gives the place away.
    /// </summary>
    private void OnSilence()
    {
        if (!_hasPlace)
        {
            End(() => Failure = new ConnectionFailureException(nameof(KivVersionServerManager)));
            return;
        }
        Server.StopTransport();
        Poll();
    }

    private void OnReply(SCTryLoginWithTicket reply)
    {
        if (reply.result == ErrorCode.EC_OK)
        {
            _attempt.Disposable = Disposable.Combine(
                Server.SubscribeServerMessageWithAutoReconnect<SCRedirect>(MessageType.sc_redirect, null, OnError), After(RedirectPatience, Poll));
            return;
        }
        _hasPlace = reply.ShouldSerializeticket();
        _ticket = new CSTryLoginWithTicket { ticket_id = reply.ticket_id, issuer_id = reply.issuer_id, ticket = reply.ticket };
        if (reply.result is ErrorCode.EC_LOGIN_TICKET_NEW or ErrorCode.EC_LOGIN_TICKET_EXPIRE)
            KeepTicket();
        var delay = Math.Clamp(reply.ShouldSerializeretry_delay_ms() ? reply.retry_delay_ms / 1000.0 : UsualDelay, ShortestDelay, LongestDelay);
        if (delay >= UsualDelay)
            Server.StopTransport();
        _attempt.Disposable = After(delay, Poll);
    }

    private void OnError(Exception error)
    {
        if (error is SessionClosedException)
            _attempt.Disposable = After(UsualDelay, Poll);
        else
            End(() => Failure = error);
    }

    private void KeepTicket()
    {
        _preferences.Set(IdKey, _ticket.ticket_id.ToString());
        _preferences.Set(IssuerKey, _ticket.issuer_id.ToString());
        _preferences.Set(TicketKey, _ticket.ticket);
        _preferences.Save();
    }

    private void End(Action conclude)
    {
        Dispose();
        conclude();
        Server.StopTransport();
    }
}
