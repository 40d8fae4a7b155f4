using Kiv.Simulation.Referee;

namespace Kiv.Server;

/// <summary>
/// The running matches. In each step of the server, the matches that are due run in parallel on worker threads while the server's own
/// thread waits. So handlers, which run between the steps, may call a match without a lock.
/// </summary>
public sealed class Matches : IDisposable
{
    private readonly List<HostedMatch> _running = [];
    private readonly List<HostedMatch> _due = [];
    private readonly Dictionary<string, Viewer> _viewers = [];
    private KivServer _server = null!;

    public int Count => _running.Count;

    /// <summary>
    /// Starts a match and notifies its players, who should be on "pvp" by now. <see cref="MatchEnded"/> follows, unless a fault ends the
    /// match.
    /// </summary>
    public static void Start(Call call, MatchOrder order)
    {
        var match = new HostedMatch(call.Server, order, (ulong)call.Random.NextInt64());
        foreach (var viewer in match.Viewers)
        {
            Refusal.If(Find(call.Server, viewer.OpenId) != null, EC_GAME_MATCH_ALREADY_MATCHED);
            var account = new Account(call, viewer.OpenId);
            // A player who has just restarted the game comes back to the room first, and is sent to the match from there.
            viewer.IsOnTheWay = account.Client is { Session.IsRedirecting: true };
            account.Push(match.DescribeStart());
            call.Redirect(account, "pvp");
        }
        call.AfterCommit(() => call.Server.Service<Matches>().Add(call.Server, match));
    }

    /// <summary>Whether the account plays in a running match, may still come back to one, or watches one.</summary>
    public static bool IsIn(Account account) => OrderOf(account) != null;

    /// <summary>Whether the account plays in a running match, or may still come back to one.</summary>
    public static bool HasSeat(Account account) => Find(account.Call.Server, account.OpenId)?.Seat != null;

    public static MatchOrder? OrderOf(Account account) => Find(account.Call.Server, account.OpenId)?.Match.Order;

    /// <summary>The judge of the player's match. Tests and journeys use it to set up situations.</summary>
    public static LocalMatch? JudgeOf(KivServer server, string openId) => Find(server, openId)?.Match.Judged;

    public void Dispose() => _running.ForEach(match => match.Dispose());

    internal static Viewer? Find(KivServer server, string? openId) => server.Service<Matches>()._viewers.GetValueOrDefault(openId ?? "");

    /// <summary>Ends all running matches. They don't count.</summary>
    internal void CallOff() => _running.ForEach(match => match.CallOff());

    internal void Admit(Viewer viewer) => _viewers[viewer.OpenId] = viewer;

    /// <summary>Removes a viewer from the match. A player gets a result, and an observer doesn't.</summary>
    internal void Dismiss(Viewer viewer)
    {
        _viewers.Remove(viewer.OpenId);
        var (finish, isExcused) = (viewer.Match.DescribeFinish(viewer), viewer.Match.IsExcused(viewer));
        if (viewer.Match.Remove(viewer) is not { } result)
            return;
        if (finish != null)
            Conclude(finish, finish.Result, [viewer]);
        else
            Conclude(new MatchQuit(viewer.Match.Order, viewer.Seat!, result, isExcused) { SkillUses = viewer.Match.SkillUses }, result, [viewer]);
    }

    private void Add(KivServer server, HostedMatch match)
    {
        _server = server;
        if (_running.Count == 0)
            server.Stepping += Step;
        _running.Add(match);
        match.Viewers.ForEach(Admit);
    }

    private void Step()
    {
        var now = _server.WallclockInMs;
        _due.AddRange(_running.Where(match => match.IsDue(now)));
        if (_due is [var only])
            only.Guard(() => only.Step(now));
        else if (_due.Count > 0)
            Parallel.ForEach(_due, match => match.Guard(() => match.Step(now)));
        _due.Clear();
        for (var i = _running.Count - 1; i >= 0; i--)
            Settle(_running[i], now);
    }

    private void Settle(HostedMatch match, long now)
    {
        while (!match.IsBroken && match.FindLost(now) is { } lost)
            Dismiss(lost);
        match.Viewers.ForEach(viewer => viewer.Flush());
        if (!match.IsBroken && !match.IsOver)
            return;
        _running.Remove(match);
        if (_running.Count == 0)
            _server.Stepping -= Step;
        match.Viewers.ForEach(viewer => _viewers.Remove(viewer.OpenId));
        using (match)
        {
            MatchEnded? ended = null;
            match.Guard(() => ended = match.DescribeEnd());
            if (ended != null)
                Conclude(ended, ended.Result, match.Viewers);
            else
                Abort(match);
        }
    }

    /// <summary>
    /// Sends the result to the viewers. If paying the rewards fails, they get the result without them, so that nobody is stuck in a
    /// finished match.
    /// </summary>
    private void Conclude(object happened, SCMatchResult result, List<Viewer> viewers)
    {
        var unpaid = GameStageCopyUtility.CopyForOthers(result);
        try
        {
            _server.Run(call =>
            {
                call.Raise(happened);
                foreach (var viewer in viewers)
                {
                    if (viewer.Client is not { } client || call.Find(client.OpenId) is not { } account)
                        continue;
                    call.Raise(new ResultSending(account, result));
                    call.Push(client, GameStageCopyUtility.CopyForOthers(result, viewer.Seat?.Slot));
                    if (viewer.IsOnTheWay)
                        RoomLife.SendBack(account);
                }
            });
        }
        catch (Exception error)
        {
            Debug.LogException(error);
            unpaid.is_disk_full = Database.IsFull(error);
            viewers.ForEach(viewer => viewer.Client?.Session.Send(SessionEnvelope.Of(unpaid)));
        }
    }

    /// <summary>Sends the players of a match without a result back to the lobby. The match doesn't count.</summary>
    private static void Abort(HostedMatch match)
    {
        foreach (var session in match.Viewers.Select(viewer => viewer.Client?.Session).OfType<ServerSession>())
        {
            session.Send(SessionEnvelope.Of(new SCMatchRoomLeft()));
            session.Redirect("game");
        }
    }
}
