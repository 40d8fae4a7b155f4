/*
 * Answers a client's requests to rejoin, watch, quit or look up a match, and to buy a revival in
 * it. A handler finds the caller's Viewer through ViewerOf or SeatedOf, which refuse the call if
 * there is none, and puts off changes to the match until the call has committed. Rejoin and Watch
 * both end in Bring, which shows the room at once or redirects the client to "pvp". In the second
 * case OnMoved finishes the job, and the viewer's IsOnTheWay flag links the two halves. A viewer
 * without a seat is an observer, and many of the checks here rest on that.
 */
using Kiv.Simulation.Referee;

namespace Kiv.Server;

/// <summary>The requests for joining and leaving a match.</summary>
internal static class MatchHandlers
{
    private const int MostObservers = 8;

    /// <summary>The match sends the reply later, in a tick in which nothing on its board is half done.</summary>
    [Handler]
    private static void AskForSnapshot(Call call, CSMatchInitData request)
    {
        var viewer = ViewerOf(call);
        viewer.FreeSkills = SkillFees.FreeSkillsOf(call.Me, viewer);
        viewer.Match.AskForSnapshot(viewer, call.Client);
    }

    [Handler]
    private static SCMatchGetMap GetMap(Call call, CSMatchGetMap request) =>
        new() { compressed_map_file = GZip.Compress(LocalMatch.ReadMapFile(ViewerOf(call).Match.Order.Room.map_id)) };

    [Handler]
    private static SCMatchGetGameConfig GetConfig(Call call, CSMatchGetGameConfig request) =>
        new() { game_config = ViewerOf(call).Match.ConfigText, game_config_hash = ViewerOf(call).Match.ConfigHash };

    [Handler]
    private static SCCheckMatchExist CheckForMatch(Call call, CSCheckMatchExist request)
    {
        // The empty reply means that no time is left, because the match hasn't begun. Someone with
        // neither a room nor a match is refused by SeatedOf.
        if (WaitsInRoom(call))
            return new();
        var viewer = SeatedOf(call);
        // The clamp comes before the cast, since a negative number would turn into a huge uint.
        // For example, 2500 gives 2 and -3000 gives 0.
        return new() { time_left = (uint)Math.Max(0, viewer.Match.TimeLeftFor(viewer) / 1000) };
    }

    [Handler]
    private static SCMatchRejoin Rejoin(Call call, CSMatchRejoin request)
    {
        // There are three cases: a seat in a match leads back to the match, an absent player in a
        // waiting room is brought to the room, and a present one gets only the empty reply.
        if (!WaitsInRoom(call))
            Bring(call, SeatedOf(call));
        // A client that is there has the room already. To describe it takes time, and a client could ask again and again.
        else if (!Room.Of(call.Me)!.SeatOf(call.Me).IsPresent)
            RoomLife.Bring(call.Me);
        return new();
    }

    [Handler]
    private static SCWatchMatch Watch(Call call, CSWatchMatch request)
    {
        Refusal.If(Matches.IsIn(call.Me) || Room.Of(call.Me) != null || Matchmaker.IsSearching(call.Me), EC_WATCH_MATCH_INVALID_STATE);
        var target = call.Find(request.target_openid) ?? throw new Refusal(EC_WATCH_MATCH_INVALID_TARGET);
        // The pattern rejects a target without a club first. Otherwise two people without clubs
        // would count as members of the same one.
        Refusal.Unless(target.Profile.ClubId is { } club && club == call.Me.Profile.ClubId, EC_WATCH_MATCH_CLUB_MEMBERS_ONLY);
        // The target must have a seat, so nobody can watch by way of another observer.
        var match = Matches.Find(call.Server, target.OpenId) is { Seat: not null } player ? player.Match : throw new Refusal(EC_WATCH_MATCH_INVALID_TARGET);
        // Only viewers without a seat count, so players don't use up places: with seven observers
        // one more gets in, with eight none.
        Refusal.If(match.Viewers.Count(viewer => viewer.Seat == null) >= MostObservers, EC_WATCH_MATCH_OBSERVER_ALREADY_FULL);
        var watcher = new Viewer(match, call.Me.OpenId, null, call.Client);
        call.AfterCommit(() =>
        {
            match.Viewers.Add(watcher);
            call.Server.Service<Matches>().Admit(watcher);
        });
        Bring(call, watcher);
        return new();
    }

    /// <summary>A player who quits a running match is sent a result, and then leaves the room with a second request.</summary>
    [Handler]
    private static void Quit(Call call, CSQuitMatch request)
    {
        // Without a seat there is nothing to give up, so this is the second request, or an
        // observer's. It only leaves the room.
        if (Matches.Find(call.Server, call.Client.OpenId) is not { Seat: not null } player)
        {
            Usage.NoteDelays(call, request.tcp_stats, request.udp_stats);
            Leave(call);
            return;
        }
        call.AfterCommit(() =>
        {
            // Sends the result to the client that asked, even if the player has logged in again since.
            player.Attach(call.Client);
            call.Server.Service<Matches>().Dismiss(player);
        });
    }

    [Handler]
    private static SCWatchQuit StopWatching(Call call, CSWatchQuit request)
    {
        Refusal.If(Matches.Find(call.Server, call.Client.OpenId)?.Seat != null, EC_WATCH_MATCH_INVALID_STATE);
        Leave(call);
        return new();
    }

    [Handler]
    private static SCReviveByDiamond BuyRevival(Call call, CSReviveByDiamond request)
    {
        var viewer = ViewerOf(call);
        var judged = viewer.Match.Judged;
        var player = viewer.Match.Act(viewer, null);
        // The price depends on how many revivals this viewer has bought so far. A price of zero or
        // less means that none is for sale, and the next check refuses it.
        var cost = viewer.Match.CostOfRevival(viewer.RevivalsBought);
        Refusal.Unless(player != null && judged.CanRevive(player) && cost > 0, EC_REVIVE_INVALID_CONDITION);
        Refusal.If(call.Me.Inventory.Diamond < cost, EC_REVIVE_NOT_ENOUGH_DIAMOND);
        call.Me.Inventory.Charge(EMoneyType.kDiamond, cost);
        call.AfterCommit(() => viewer.RevivalsBought += judged.TryRevive(player) ? 1 : 0);
        // RevivalsBought rises only after the commit, so the 1 is added by hand. The first
        // purchase costs CostOfRevival(0), and its reply names CostOfRevival(1).
        return new() { next_revive_cost = viewer.Match.CostOfRevival(viewer.RevivalsBought + 1) };
    }

    /// <summary>A player who is still in a match can't search for another, since the second one would never start.</summary>
    [Listener]
    private static void RefuseSearch(Call call, SearchAsked asked) => Refusal.If(Matches.IsIn(asked.Account), EC_GAME_MATCH_ALREADY_MATCHED);

    [Listener]
    private static void OnMoved(Call call, Moved moved)
    {
        if (moved.Flavor == "pvp" && Matches.Find(call.Server, moved.Account.OpenId) is { IsOnTheWay: true } viewer)
            ShowRoom(moved.Account, viewer);
    }

    /// <summary>Only players can come back to a match. An observer who logs out leaves it.</summary>
    [Listener]
    private static void OnLogout(Call call, LoggedOut logout) => StopWatching(logout.Account);

    private static void Leave(Call call)
    {
        StopWatching(call.Me);
        call.Raise(new LeftRoom(call.Me));
        call.Redirect(call.Me, "game");
    }

    /// <summary>
    /// Does nothing for a player with a seat, so a logout keeps the seat free for Rejoin.
    /// </summary>
    private static void StopWatching(Account account)
    {
        var server = account.Call.Server;
        if (Matches.Find(server, account.OpenId) is { Seat: null } watcher)
            account.Call.AfterCommit(() => server.Service<Matches>().Dismiss(watcher));
    }

    private static void Bring(Call call, Viewer viewer)
    {
        call.AfterCommit(() =>
        {
            viewer.Attach(call.Client);
            viewer.Match.Welcome(viewer);
            viewer.IsOnTheWay = true;
        });
        // ShowRoom registers a step that clears IsOnTheWay, after the step above that sets it. The
        // flag ends up cleared only if the steps run in that order.
        if (call.Client.Session is { Flavor: "pvp", IsRedirecting: false })
            ShowRoom(call.Me, viewer);
        else
            call.Redirect(call.Me, "pvp");
    }

    private static void ShowRoom(Account account, Viewer viewer)
    {
        var room = viewer.Match.DescribeRoom(viewer);
        // Observers get the bare room. Players get it wrapped, with a flag that tells whether the
        // match has started.
        account.Push(viewer.Seat == null ? room : new SCMatchRoomRejoined { room_info = room, started = viewer.Match.HasStarted });
        account.Push(viewer.Match.DescribeStart());
        account.Call.AfterCommit(() => viewer.IsOnTheWay = false);
    }

    private static bool WaitsInRoom(Call call) => Room.Of(call.Me) != null && !Matches.IsIn(call.Me);

    /// <summary>
    /// Accepts observers as well as players, unlike SeatedOf.
    /// </summary>
    private static Viewer ViewerOf(Call call) => Matches.Find(call.Server, call.Client.OpenId) ?? throw new Refusal(EC_GAME_MATCH_NOT_FOUND);

    private static Viewer SeatedOf(Call call) =>
        Matches.Find(call.Server, call.Client.OpenId) is { Seat: not null } viewer ? viewer : throw new Refusal(EC_GAME_MATCH_NO_PREVIOUS_MATCH);
}
