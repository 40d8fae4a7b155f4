namespace Kiv.Server;

/// <summary>
/// One transaction: a request, a timer, or work from outside the server. Its changes, messages and timers take effect at the commit. The
/// reply is sent first, then everything else in order.
/// </summary>
public sealed class Call
{
    private readonly Client? _client;
    private readonly List<Action> _last = [], _afterCommit = [];

    internal Call(KivServer server, Database database, Client? client)
    {
        (Server, _client, Data) = (server, client, new Documents(database));
        var now = server.Options.Time.GetUtcNow();
        Now = now.ToUnixTimeSeconds();
        Calendar = new Calendar(now, database.FirstDay, server.Options.TimeZoneOffset, Data);
    }

    public KivServer Server { get; }
    public Documents Data { get; }

    /// <summary>The time in seconds since 1970 (UTC). It stays the same during the call.</summary>
    public long Now { get; }

    public Calendar Calendar { get; }
    public Random Random => Server.Random;

    /// <summary>The client that sent the request.</summary>
    public Client Client => _client ?? throw new InvalidOperationException("This call is no request.");

    /// <summary>The account of the player who sent the request.</summary>
    public Account Me => Find(Client.OpenId) ?? throw new Refusal(EC_USER_NO_EXIST);

    public IEnumerable<Account> Accounts => Data.Keys<Profile>().Select(openId => new Account(this, openId));

    /// <summary>
    /// Returns the stored time from which something grows. A time after now comes from a wrong date, and counts as now. Store the result, or
    /// nothing grows until that date.
    /// </summary>
    public long Past(long time) => Math.Min(time, Now);

    /// <summary>Whether a pause of this length since the stored time goes on. If the time is after now, it doesn't.</summary>
    public bool IsWithin(long since, long seconds) => Now >= since && Now - since < seconds;

    /// <summary>Returns the stored end of a pause of this length. As in <see cref="Past"/>, it can't have begun after now.</summary>
    public long EndOf(long pauseEnd, long length) => Past(pauseEnd - length) + length;

    public Account? Find(string? openId) => openId != null && Data.Find<Profile>(openId) != null ? new Account(this, openId) : null;

    public Account? FindByNickname(string? nickname) => Find(Nicknames.OwnerOf(this, nickname ?? ""));

    /// <summary>Calls all methods with <see cref="ListenerAttribute"/> for the event's class, and returns after them.</summary>
    public void Raise(object happened) => Server.Handlers.Raise(this, happened);

    /// <summary>Runs the action at the end of the call, when everything else in it is done.</summary>
    public void AtLast(Action action) => _last.Add(action);

    /// <summary>Runs the action after the commit. Use it for effects outside the documents, which can't be rolled back.</summary>
    public void AfterCommit(Action action) => _afterCommit.Add(action);

    /// <summary>Sends the message to the client that sent the request. Use <see cref="Account.Push"/> for other players.</summary>
    public void Push(object message) => Push(Client, message);

    public void Push(Client client, object message)
    {
        var envelope = SessionEnvelope.Of(message);
        AfterCommit(() => client.Session.Send(envelope));
    }

    /// <summary>
    /// Moves the player's session to "pvp" or back to "game". <see cref="Moved"/> is raised when the client arrives there, unless it was
    /// there already.
    /// </summary>
    public void Redirect(Account account, string flavor)
    {
        var openId = account.OpenId;
        AfterCommit(() => Server.FindClient(openId)?.Session.Redirect(flavor));
    }

    /// <summary>
    /// Runs the work after the delay, as a call of its own. The work must find its accounts again by their ids. If the server stops first,
    /// the work is lost.
    /// </summary>
    public void Later(TimeSpan delay, Action<Call> work) => AfterCommit(() => Server.Schedule(delay, work));

    /// <summary>Ends the client's login and session. If there is a reason, it is sent to the client first.</summary>
    public void Dismiss(Client client, ForceQuitReason? reason = null)
    {
        if (Find(client.OpenId) is { } account)
        {
            var openId = account.OpenId;
            Raise(new LoggedOut(account, IsReplaced: reason == ForceQuitReason.FQR_DUPLICATE));
            // This comes later, because a full disk would undo the whole logout.
            AfterCommit(() => Server.Run(later => later.Find(openId)?.Profile.LastSeenAt = Now));
        }
        if (reason != null)
            Push(client, new SCForceQuit { reason = reason.Value });
        AfterCommit(() =>
        {
            Server.SetLogin(client, null);
            client.Session.Close();
        });
    }

    internal void CountMessageTo(string openId)
    {
        if (_client?.OpenId is not { } sender || sender == openId || Server.FindClient(openId) == null)
            return;
        var (quota, key) = (Server.Service<Quotas>().Messages, (Shares.Of(_client.Session.Origin, sender), openId));
        Refusal.If(quota.IsUsedUp(key, Server.Uptime), EC_NOT_PASSED_MSG_INTERVAL);
        quota.Use(key, Server.Uptime);
    }

    internal void RunLast() => _last.ForEach(static action => action());

    internal void RunAfterCommit() => _afterCommit.ForEach(action => action.SafeInvoke());
}
