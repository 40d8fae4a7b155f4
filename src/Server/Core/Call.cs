namespace Kiv.Server;

/// <summary>
/// One transaction: a request, a timer, or work from outside. Nothing that it changes, sends or schedules takes effect before the commit. Then
/// the reply is sent, and after it the rest in order.
/// </summary>
public sealed class Call
{
    private readonly Client? _client;
    private readonly List<Action> _afterCommit = [];

    internal Call(KivServer server, Database database, Client? client)
    {
        (Server, _client, Data) = (server, client, new Documents(database));
        var now = server.Options.Time.GetUtcNow();
        Now = now.ToUnixTimeSeconds();
        Calendar = new Calendar(now, database.FirstDay, server.Options.TimeZoneOffset, Data);
    }

    public KivServer Server { get; }
    public Documents Data { get; }

    /// <summary>In seconds since 1970, UTC. It stands still during the call.</summary>
    public long Now { get; }

    public Calendar Calendar { get; }
    public Random Random => Server.Random;

    /// <summary>The client that sent the request.</summary>
    public Client Client => _client ?? throw new InvalidOperationException("This call is no request.");

    /// <summary>The account of who asks.</summary>
    public Account Me => Find(Client.OpenId) ?? throw new Refusal(EC_USER_NO_EXIST);

    public IEnumerable<Account> Accounts => Data.Keys<Profile>().Select(openId => new Account(this, openId));

    public Account? Find(string? openId) => openId != null && Data.Find<Profile>(openId) != null ? new Account(this, openId) : null;

    public Account? FindByNickname(string? nickname) => Find(Nicknames.OwnerOf(this, nickname ?? ""));

    /// <summary>Lets every <see cref="ListenerAttribute"/> method for the event's class hear it, now.</summary>
    public void Raise(object happened) => Server.Handlers.Raise(this, happened);

    /// <summary>For side effects outside the documents, which can't be rolled back.</summary>
    public void AfterCommit(Action action) => _afterCommit.Add(action);

    /// <summary>To the client that sent the request. <see cref="Account.Push"/> reaches anybody.</summary>
    public void Push(object message) => Push(Client, message);

    public void Push(Client client, object message)
    {
        var envelope = SessionEnvelope.Of(message);
        AfterCommit(() => client.Session.Send(envelope));
    }

    /// <summary>Moves the player's session to "pvp" or back to "game"; <see cref="Moved"/> follows unless it is there already.</summary>
    public void Redirect(Account account, string flavor)
    {
        var openId = account.OpenId;
        AfterCommit(() => Server.FindClient(openId)?.Session.Redirect(flavor));
    }

    /// <summary>Runs as a call of its own, unless the server stops before. It must find its accounts anew, by their ids.</summary>
    public void Later(TimeSpan delay, Action<Call> work) => AfterCommit(() => Server.Schedule(delay, work));

    /// <summary>Ends the client's login and its session. If there is a reason, the client gets it first.</summary>
    public void Dismiss(Client client, ForceQuitReason? reason = null)
    {
        if (Find(client.OpenId) is { } account)
        {
            account.Profile.LastSeenAt = Now;
            Raise(new LoggedOut(account, IsReplaced: reason == ForceQuitReason.FQR_DUPLICATE));
        }
        if (reason != null)
            Push(client, new SCForceQuit { reason = reason.Value });
        AfterCommit(() =>
        {
            Server.SetLogin(client, null);
            client.Session.Close();
        });
    }

    internal void RunAfterCommit() => _afterCommit.ForEach(action => action.SafeInvoke());
}
