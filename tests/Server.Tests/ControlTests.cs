/*
 * Drives matches on a test server with scripted clients, then compares match results and accounts
 * with how those clients behaved. Find raises a found match and brings the people into its room,
 * Load takes one client through loading, and Start runs both with the ready step between them.
 * After that, tests move simulated time on with World.Run, and some call Behave once a second to
 * send what a habit asks for. A test that needs somebody to stay in the room, or to leave before
 * loading, calls Find itself. Judges and accounts are read straight from the server.
 */
using Kiv.Simulation.Bots;
using static Kiv.Protocol.MatchResult.MatchResultType;

namespace Kiv.Server.Tests;

/// <summary>What a match pays and costs players who let the server play for them, or who let the others wait.</summary>
public sealed class ControlTests : ServerTest
{
    private const RankingMode Revival = RankingMode.RM_LADDER_REVIVAL;

    public enum Habit { Honest, LoadsSlowly, LosesTheLine, ShowsUpNowAndThen, NeverThere }

    /// <summary>
    /// The order counts: values up to LosesTheLineInTheRoom take effect before Ann and Bob load,
    /// the later ones after. A new exit from the room must stand before that value, or the
    /// comparisons in the test put it in the wrong phase.
    /// </summary>
    public enum Exit
    {
        QuitsInTheRoom, ClosesTheGameInTheRoom, LosesTheLineInTheRoom,
        QuitsWhileLoading, ClosesTheGameWhileLoading, LosesTheLineWhileLoading, NeverLoads, NeverLoadsAShortMatch,
    }

    [Theory]
    [InlineData(Habit.Honest, true)]
    [InlineData(Habit.LoadsSlowly, true)]
    [InlineData(Habit.LosesTheLine, true)]
    [InlineData(Habit.ShowsUpNowAndThen, false)]
    public void A_win_pays_players_whose_own_client_was_there_for_half_of_it(Habit habit, bool isPaid)
    {
        var ann = World.AddPlayer("Ann", static account => account.Rated(Revival, 1500));
        var slot = Start(ann);
        var judge = Matches.JudgeOf(World.Server, ann.OpenId)!;
        // The slot serves as the player's UID in the core, and further down as the index into the
        // results.
        var own = judge.Core.GetPlayerByUID((uint)slot)!;
        // JudgeOf returns null once the match is over, which ends the loop. The judge has to be
        // fetched before that.
        for (var second = 0; Matches.JudgeOf(World.Server, ann.OpenId) != null; second++)
        {
            // Nobody moves, so Ann's team wins by the only pop.
            foreach (var view in judge.Core.AIViews.OfType<AIView>())
                view.IsActive = false;
            // One reported death at second 20 decides the match. It comes before Behave in the
            // same pass, so it is in even when LosesTheLine cuts the connection in that second.
            if (second == 20)
                judge.Core.ReportDeath(judge.Core.Players.First(rival => rival.OriginTeamId != own.OriginTeamId), own);
            Behave(ann, habit, second);
            World.Run(1);
        }
        var result = ann.Take<SCMatchResult>().results[slot];
        Assert.Equal(MRT_WIN, result.result);
        // All three gains must agree with isPaid. A player who was hardly there still gets
        // MRT_WIN, but no experience, weekly points or rating above zero.
        Assert.Equal((isPaid, isPaid, isPaid), (result.exp_delta > 0, result.weekly_ranking_point_delta > 0, result.ladder_rating_delta > 0));
    }

    [Fact]
    public void A_client_that_never_takes_control_gains_nothing()
    {
        var ann = World.AddPlayer("Ann");
        for (var match = 0; match < 3; match++)
        {
            Start(ann);
            for (var second = 0; With(ann, Matches.IsIn); second++)
            {
                Behave(ann, Habit.NeverThere, second);
                World.Run(1);
            }
            // The client must be back in the "game" flavor with an empty inbox, or the next Start
            // could take messages left over from this match.
            ann.Send(new CSQuitMatch());
            ann.Until(() => ann.Flavor == "game");
            ann.Inbox.Clear();
        }
        Assert.Equal((1000, 0, 0), With(ann, static account => (account.LadderOf(Revival).ladder_rating,
            account.Get<Scores>().PointsIn(RankingMode.RM_WEEKLY_RANKING), account.Inventory.Count(EMoneyType.kExp))));
    }

    [Fact]
    public void A_player_who_returns_at_the_last_moment_has_time_to_load_but_only_once()
    {
        var ann = World.AddPlayer("Ann");
        Start(ann);
        ann.Send(new CSMatchChangeUserController());
        // Ann plays for 10 seconds, is away for 55, and returns without ever taking control again.
        World.Run(10);
        ann.Dispose();
        World.Run(55);
        var again = World.Connect();
        again.Login(ann.OpenId);
        again.Succeed<SCMatchRejoin>(new CSMatchRejoin());
        // 50 seconds after the return she still has her place. 15 seconds after that, 65 in all,
        // she has lost it, so the time to load runs out somewhere between.
        World.Run(50);
        Assert.True(With(again, Matches.IsIn));
        // If this second rejoin gave her the same time again, at least 50 seconds, she would still
        // be in the match 15 seconds later.
        again.Succeed<SCMatchRejoin>(new CSMatchRejoin());
        World.Run(15);
        Assert.False(With(again, Matches.IsIn));
        Assert.Equal(MRT_QUIT, again.Take<SCMatchResult>().results.Find(static entry => entry.nickname == "Ann")!.result);
    }

    [Theory]
    [InlineData(Habit.Honest)]
    [InlineData(Habit.ShowsUpNowAndThen)]
    public void Leaving_after_two_minutes_costs_everybody_the_same(Habit habit)
    {
        var (ann, bob) = (World.AddPlayer("Ann", static account => account.Rated(Revival, 1500)), World.AddPlayer("Bob"));
        Start(ann, bob);
        for (var second = 0; second < 120; second++)
        {
            Behave(ann, habit, second);
            World.Run(1);
        }
        ann.Send(new CSQuitMatch());
        ann.Take<SCMatchResult>();
        // The rating falls by 38, from 1500 to 1462. The credit falls by 10, as an untouched
        // account has 100, which the maintenance test relies on. Both habits must give the same
        // numbers, so being away beforehand neither adds to the cost nor lowers it.
        Assert.Equal((90, 1462), With(ann, static account => (account.Profile.CreditPoint, account.LadderOf(Revival).ladder_rating)));
    }

    /// <summary>Ann and Bob are ready, load and play. Cid has let others wait once today already.</summary>
    [Theory]
    [InlineData(Exit.QuitsInTheRoom, true)]
    [InlineData(Exit.ClosesTheGameInTheRoom, true)]
    [InlineData(Exit.LosesTheLineInTheRoom, false)]
    [InlineData(Exit.QuitsWhileLoading, true)]
    [InlineData(Exit.ClosesTheGameWhileLoading, true)]
    [InlineData(Exit.LosesTheLineWhileLoading, false)]
    [InlineData(Exit.NeverLoads, true)]
    [InlineData(Exit.NeverLoadsAShortMatch, true)]
    public void Letting_others_wait_is_an_absence_unless_the_line_was_lost(Exit exit, bool isAbsence)
    {
        var (ann, bob, cid) = (World.AddPlayer("Ann"), World.AddPlayer("Bob"), World.AddPlayer("Cid", static account => account.Profile.CreditPoint = 60));
        // One absence alone brings no waiting time, as the maintenance test shows. With this one
        // on record, a second makes seconds_apart positive, so the test can tell whether the exit
        // was counted.
        World.Server.Run(call => Absences.Note(call.Find(cid.OpenId)!));
        Find(ann, bob, cid);
        var found = World.Time.GetTimestamp();
        if (exit <= Exit.LosesTheLineInTheRoom)
            Leave();
        World.Run(10);
        Load(ann);
        Load(bob);
        // Cid never calls Load, whichever exit is tested. These exits only differ in what he does
        // once the other two have loaded.
        if (exit > Exit.LosesTheLineInTheRoom)
            Leave();
        var judge = Matches.JudgeOf(World.Server, ann.OpenId)!;
        ann.Until(() => judge.Core.HasStarted);
        // Cid could choose for 20 seconds, and could load for ten more. Then comes the intro.
        Assert.InRange(World.Time.GetElapsedTime(found).TotalSeconds, 20, 35);
        ann.Send(new CSMatchChangeUserController());
        bob.Send(new CSMatchChangeUserController());
        while (With(cid, Matches.IsIn))
        {
            World.Run(1);
            // Ends the match early while Cid still has his place, so the absence must also be
            // counted when the match is over before he is removed.
            if (exit == Exit.NeverLoadsAShortMatch && judge.Core.PlayTime > 30)
                judge.End();
        }
        var again = World.Connect();
        again.Login(cid.OpenId);
        Assert.Equal(isAbsence, again.Succeed<SCJoinMatch>(new CSJoinMatch { game_mode = GameMode.GM_21_RANDOM_MODE }).seconds_apart > 0);
        Assert.Equal(60, With(cid, static account => account.Profile.CreditPoint));

        // NeverLoads and NeverLoadsAShortMatch match no case here: Cid sends nothing and keeps his
        // connection.
        void Leave()
        {
            switch (exit)
            {
                case Exit.QuitsInTheRoom or Exit.QuitsWhileLoading:
                    cid.Send(new CSQuitMatch());
                    break;
                case Exit.ClosesTheGameInTheRoom or Exit.ClosesTheGameWhileLoading:
                    cid.Send(new CSLogout());
                    break;
                case Exit.LosesTheLineInTheRoom or Exit.LosesTheLineWhileLoading:
                    // The cut takes no player and hits everybody, so Ann and Bob must reconnect
                    // while Cid stays away. The second in between lets the server run with the
                    // connections gone.
                    World.Network.Cut();
                    World.Run(1);
                    ann.Session.Reconnect();
                    bob.Session.Reconnect();
                    break;
            }
        }
    }

    /// <summary>
    /// Ann and Bob play, Cid fights on the island, and Dan and Eve have let others wait once today already, and now meet in a room.
    /// </summary>
    [Fact]
    public void Maintenance_ends_matches_and_costs_nobody_anything()
    {
        var (ann, bob, dan, eve) = (World.AddPlayer("Ann"), World.AddPlayer("Bob"), World.AddPlayer("Dan"), World.AddPlayer("Eve"));
        // Puts Cid right before a stage. The last assertion expects the same action again, so the
        // interrupted fight must not count as done.
        var cid = World.AddPlayer("Cid", static account =>
            (account.AtLevel(14).Get<TreasureIsland>().LandId, account.Get<TreasureIsland>().NextAction) = (1002, TreasureActionType.TIAT_ENTER_STAGE));
        // With one absence on record, another one noted by the maintenance would show as a waiting
        // time above zero.
        foreach (var player in new[] { dan, eve })
            World.Server.Run(call => Absences.Note(call.Find(player.OpenId)!));
        Start(ann, bob);
        cid.Succeed<SCTreasureIslandEnterLand>(new CSTreasureIslandEnterLand());
        Find(dan, eve);
        World.Run(1);
        Assert.True(With(ann, Matches.IsIn) && With(cid, Matches.IsIn));
        World.Server.Run(Switches.BeginMaintenance);
        World.Run(1);
        // The flag is cleared so that the logins and searches below run on a server that is open
        // again.
        World.Server.Switches.IsUnderMaintenance = false;
        Assert.All([ann, bob, cid], player => Assert.False(With(player, Matches.IsIn)));
        foreach (var player in new[] { eve, dan })
        {
            var again = World.Connect();
            again.Login(player.OpenId);
            Assert.Equal(0u, again.Succeed<SCJoinMatch>(new CSJoinMatch { game_mode = GameMode.GM_21_RANDOM_MODE }).seconds_apart);
        }
        // Credit is checked only after another 150 seconds, so that a penalty that comes late
        // would show as well.
        World.Run(150);
        Assert.All([ann, bob], player => Assert.Equal(100, With(player, static account => account.Profile.CreditPoint)));
        Assert.Equal(TreasureActionType.TIAT_ENTER_STAGE, With(cid, static account => account.Get<TreasureIsland>().NextAction));
    }

    /// <summary>
    /// Cases match exact seconds, so callers must count up from 0 without gaps: if 70 were skipped,
    /// the network would stay down. Where no case matches, the client sends nothing.
    /// </summary>
    private void Behave(ProtocolClient player, Habit habit, int second)
    {
        switch (habit, second)
        {
            case (Habit.Honest or Habit.LosesTheLine, 0) or (Habit.LoadsSlowly, 55) or (Habit.LosesTheLine, 72):
                player.Send(new CSMatchChangeUserController());
                break;
            // The network is down for 50 seconds, from 20 to 70, and the client takes control
            // again at 72, two seconds after it reconnects.
            case (Habit.LosesTheLine, 20):
                World.Network.IsDown = true;
                World.Network.Cut();
                break;
            case (Habit.LosesTheLine, 70):
                World.Network.IsDown = false;
                player.Session.Reconnect();
                break;
            // Takes control at 0, 50, 100 and so on, and asks for a snapshot one second later, at
            // 1, 51 and 101.
            case (Habit.ShowsUpNowAndThen, _) when second % 50 == 0:
                player.Send(new CSMatchChangeUserController());
                break;
            // A client that has just come back asks for a snapshot, too.
            case (Habit.ShowsUpNowAndThen, _) when second % 50 == 1:
            // Asks at 39, 79, 119 and so on. The client is heard from but never takes control.
            case (Habit.NeverThere, _) when second % 40 == 39:
                player.Send(new CSMatchInitData());
                break;
        }
    }

    /// <summary>Starts a ranked match for these people and computer players. Returns the first one's slot.</summary>
    private int Start(params ProtocolClient[] people)
    {
        var slot = Find(people);
        // Everybody gets ready before anybody loads. In a single loop the first player would look
        // for SCMatchStart while the others were not ready yet.
        foreach (var player in people)
            player.Succeed<SCToggleMatchReady>(new CSToggleMatchReady());
        foreach (var player in people)
            Load(player);
        return slot;
    }

    private int Find(params ProtocolClient[] people)
    {
        // The index becomes the party number, so these people count as strangers to each other: 0
        // for the first, 1 for the second.
        var found = people.Select(static (player, party) => new FoundPlayer(player.OpenId, party)).ToList();
        World.Server.Run(call => call.Raise(new MatchFound((int)GameMode.GM_21_STANDARD_2V2, found, 0)));
        // ToList takes the message from each inbox at once. Left lazy, the query would read only
        // the slots that are asked for.
        var slots = people.Select(static player => player.Take<SCMatchRoomJoined>().slot_index).ToList();
        foreach (var player in people)
            player.Until(() => player.Flavor == "pvp");
        return slots[0];
    }

    private static void Load(ProtocolClient player)
    {
        player.Take<SCMatchStart>();
        player.Succeed<SCMatchInitData>(new CSMatchInitData());
        player.Send(new CSMatchLoadingComplete { progress = 100 });
    }
}
