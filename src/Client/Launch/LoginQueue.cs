using Kiv.Client.Platform;
using Kiv.Engine.Content;
using R3;

namespace Kiv.Client.Launch;

/// <summary>Polls the version server with a ticket until it names a game server. The ticket is stored, so that a player who restarts keeps the place.</summary>
internal sealed class LoginQueue : IDisposable
{
    private const string IdKey = "VersionTicketId", IssuerKey = "VersionIssuerId", TicketKey = "VersionTicket";

    /// <summary>Seconds. From this delay on the connection isn't kept between two tries.</summary>
    private const double UsualDelay = 5;

    private const double ShortestDelay = 1, LongestDelay = 60, RedirectPatience = 5, AnswerPatience = 15;

    private readonly Preferences _preferences;
    private readonly IDisposable _redirects;

    /// <summary>The request in flight with its time limit, or the wait for the next.</summary>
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

    /// <summary>The player has a place in the queue, and the connection has been lost.</summary>
    public bool IsReconnecting { get; private set; }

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

    // Waiting in the queue has no time limit, but each poll has: the server may be gone.
    private void Poll() => _attempt.Disposable = Disposable.Combine(
        Server.SendCSSCTryLoginWithTicket(_ticket, OnReply, OnError), After(_hasPlace ? UsualDelay : AnswerPatience, OnSilence));

    /// <summary>A player who has a place goes on asking for it, since the server soon gives away what nobody asks for.</summary>
    private void OnSilence()
    {
        if (!_hasPlace)
        {
            End(() => Failure = new ConnectionFailureException(nameof(KivVersionServerManager)));
            return;
        }
        IsReconnecting = true;
        Server.StopTransport();
        Poll();
    }

    private void OnReply(SCTryLoginWithTicket reply)
    {
        IsReconnecting = false;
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
