/*
 * Plays matches of the different modes through LocalMatch and checks scores, ranks, returns after
 * a pop, the closing field, the special rules of tag, juggernaut and flags, and players who leave.
 * Create sets up a match on a map with enough start cells, and makes an exception of what the
 * match logs. Tests then force a situation with Pop, Put or an event and let time pass with Run or
 * AdvanceTo, because the match works out the consequences in its updates. Create deals players to
 * teams in turn, so with two teams, players 0 and 1 are rivals while 0 and 2 are mates.
 */
using System.Numerics;
using Kiv.Common;
using Kiv.Protocol;
using Kiv.Simulation.Board;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;
using Xunit;

namespace Kiv.Simulation.Tests.Referee;

public class LocalMatchTests
{
    private const float Tick = 1 / 60f;

    public LocalMatchTests() => TestTables.Load();

    /// <summary>All modes in the tables. Each one needs a map with room for its players.</summary>
    public static TheoryData<GameMode> Modes()
    {
        // The test runner asks for this data before it creates an instance of the class, so the
        // constructor can't have loaded the tables yet.
        TestTables.Load();
        return [.. GameModesTable.Get()!.Rows.Where(mode => mode.ID != (int)GameMode.GM_21_RANDOM_MODE).Select(mode => (GameMode)mode.ID)];
    }

    [Theory]
    [MemberData(nameof(Modes))]
    public void Every_mode_runs_from_the_start_to_its_ranks(GameMode mode)
    {
        using var match = Wanderers.Play(Create(mode));

        var row = GameModesTable.GetTableRow((int)mode)!;
        // Durations are in milliseconds in the table, so 150000 means 150 s. The clock may run
        // past that by two ticks at most.
        Assert.True(match.Core.CurrentTime <= row.Duration * 0.001f + 2 * Tick);
        Assert.Equal(match.Core.PlayerCount, match.Ranks.Count);
        Assert.Equal(1, match.Ranks[0].Place);
        // Being first and not losing have to go together in both directions. A draw counts as not
        // losing, so tied players share place 1.
        Assert.All(match.Ranks, rank => Assert.Equal(rank.Place == 1, rank.Outcome != MatchOutcome.Lose));
        var revives = ModeRules.Get(mode, match.Core.PlayerCount).Revives;
        // Where the rules allow no return, nobody may have revived or died more than once.
        Assert.All(match.Ranks, rank => Assert.True(revives || (rank.Revives == 0 && rank.Deaths <= 1)));
    }

    /// <summary>The maps have two start cells for each pair.</summary>
    [Theory]
    [InlineData(5)]
    [InlineData(12)]
    [InlineData(18)]
    public void Big_teams_in_a_match_of_pairs_begin_side_by_side(int map)
    {
        // The order gives each team four players in a mode meant for pairs, so a team needs the
        // start cells of two pairs. Those must be chosen near each other, or a rival would start
        // closer than six cells.
        MatchPlayer[] players = [.. new[] { 0, 0, 1, 1, 0, 0, 1, 1 }.Select(static team => new MatchPlayer(1, team))];
        using var match = new LocalMatch(new() { Mode = GameMode.GM_SURVIVAL_TEAM, MapID = map, Players = players });
        Assert.All(match.Core.Players, player => Assert.All(match.Core.FindEnemyPlayers(player),
            rival => Assert.True(StCellCoord.CalcBetweenCellCount(player.TargetCoord, rival.TargetCoord) >= 6)));
    }

    [Fact]
    public void Pops_score_and_the_popped_spill_their_gains_and_come_back_far_from_rivals()
    {
        using var match = Create(GameMode.GM_21_STANDARD_2V2);
        Run(match, 1);
        var (killer, victim) = (match.Core.Players[0], match.Core.Players[1]);
        // These are six gains: two of power, two of speed, the kick and the throw. The pop has to
        // spill exactly as many items.
        victim.Power += 2;
        victim.SpeedLevel += 2;
        victim.CanKick = victim.CanThrow = true;
        PlayerDeathEventData? death = null;
        match.Core.Events.RegisterEventCallback<PlayerDeathEventData>(data => death = data);

        Pop(match, killer, victim);
        Assert.NotNull(death);
        Assert.Equal((victim, killer, 6, false), (death.DeadPlayer, death.PlayerWhoKilled, death.DropItemList.Count, death.IsPermanentDeathEvent));
        Assert.Equal((victim.MinPowerLevel, victim.MinSpeedLevel), (victim.PowerStatLevel, victim.SpeedStatLevel));
        // The items land between 0.5 s and 1.1 s after the pop. Until then, their UIDs are known
        // from the event but not on the board.
        Run(match, 0.5f);
        Assert.All(death.DropItemList, drop => Assert.False(match.Core.TryGetTileObject(drop.ItemUID, out _), "the items are in the air"));
        Run(match, 0.6f);
        Assert.All(death.DropItemList, drop => Assert.True(match.Core.TryGetTileObject(drop.ItemUID, out _)));
        Assert.Equal((1, 1, 1), (match.Ranks[0].Place, match.Ranks[0].TeamScore, match.Ranks[0].Kills));

        // The expected cell is the one of the victim's team whose nearest rival is farthest away.
        // With nearest rivals at 3 and 8 cells, the second cell wins. It can be worked out before
        // the return because nobody moves in this match.
        var start = match.Core.StartingTiles.Where(tile => tile.StartingGroup == victim.Team)
            .MaxBy(tile => match.Core.FindEnemyPlayers(victim).Min(rival => StCellCoord.CalcBetweenCellCount(tile.Coordinate, rival.TargetCoord)))!;
        Run(match, match.Core.InGame.ReviveDurationInMs * 0.001f + 0.1f);
        Assert.IsType<Player.PlayerNeutralState>(victim.State);
        Assert.Equal(start.Coordinate, victim.TargetCoord);
        // The pop has lowered the levels to their minimum, but the returned player has full power.
        Assert.Equal(victim.MaxPowerLevel, victim.Power);
    }

    [Fact]
    public void A_trapped_player_behind_a_bubble_is_out_of_reach()
    {
        var match = TestMatch.On("..AB", constants: InGameConfigTable.Get());
        // The bubble lies on the cell of the trapped player, and its fuse of 9 s outlasts the
        // test, so it is in the way the whole time.
        match.AddBubble('B', TestMatch.Cell(3, 0), power: 1, fuse: 9);
        match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(match['B']);
        // A walks towards B for half a second. Without the bubble in between, the touch would end
        // the trap.
        Assert.True(match.Hold('A', EDirectionType.kRight).Run(0.5f)['B'].IsInBalloonState);
    }

    /// <summary>The result lists what each player has brought in, and it adds up to the score of the team.</summary>
    [Fact]
    public void A_zone_scores_for_the_players_of_the_team_who_are_there_or_else_took_it()
    {
        // The first and third player are in team 0, the second and fourth in team 1.
        using var match = new LocalMatch(new() { Mode = GameMode.GM_SCORING_TEAM, MapID = 11, Players = [new(1), new(2, 1), new(3), new(4, 1)] });
        Run(match, 1);
        var (taker, rival, mate, start) = (match.Core.Players[0], match.Core.Players[1], match.Core.Players[2], match.Core.Players[0].Position);
        // Two corners of the same zone let two players be in it without standing on one cell.
        var (corner, otherCorner) = (match.Core.DominionInfo!.Zones[0].LeftBottom.Center, match.Core.DominionInfo.Zones[0].RightTop.Center);
        // The mate only looks in.
        Put(mate, otherCorner);
        // Half a second is too short to take the zone, so the mate must still have 0 points when
        // the taker's are counted.
        Run(match, 0.5f);
        Put(taker, corner);
        Put(mate, start);
        Run(match, 10);
        // The taker leaves after ten seconds, but the zone goes on scoring for whoever took it.
        // Taking it costs some of the 20 s, hence a range of 10 to 20 points.
        Put(taker, start);
        Run(match, 10);
        var held = ScoreOf(taker);
        Assert.InRange(held, 10, 20);
        Assert.Equal((0, held), (ScoreOf(mate), match.Ranks[0].TeamScore));

        // The mate holds it against a rival.
        Put(mate, otherCorner);
        Put(rival, corner);
        Run(match, 10);
        // While a mate is in the zone, the points go to the mate who is there and no longer to the
        // absent taker. About ten seconds bring about ten points.
        Assert.Equal(held, ScoreOf(taker));
        Assert.InRange(ScoreOf(mate), 9, 11);

        Put(mate, start);
        Run(match, 20);
        // Once the mate has left, the first team still scores until the rival has taken the zone.
        // These points go to the taker again, but there can't be more than ten of them.
        Assert.InRange(ScoreOf(taker), held, held + 10);
        Assert.InRange(ScoreOf(rival), 10, 20);

        // Two take it back together.
        var (first, second) = (ScoreOf(taker), ScoreOf(mate));
        Put(rival, start);
        Put(taker, corner);
        Put(mate, otherCorner);
        Run(match, 10);
        Put(taker, start);
        Put(mate, start);
        Run(match, 10);
        // The points of a zone taken by two are shared between them after both have left. Each
        // gets 5 to 10, and an odd point makes a difference of 1 at most.
        Assert.InRange(ScoreOf(taker) - first, 5, 10);
        Assert.InRange(ScoreOf(taker) - first - (ScoreOf(mate) - second), -1, 1);

        int ScoreOf(Player player) => match.Ranks.Single(rank => rank.Player == player).Score;

        void Put(Player player, Vector2 place) => match.Core.PerformSetPlayerPosition(player, place, player.FacingAngle, stopped: true, ignorePass: true);
    }

    [Fact]
    public void Players_without_a_team_come_back_on_any_start_cell()
    {
        // On this map, each start cell belongs to another team in the modes with teams.
        const int Logs = 6;
        using var match = new LocalMatch(new() { Mode = GameMode.GM_SCORING_INDIV, MapID = Logs, Players = [new(1), new(2), new(3), new(4)] });
        Run(match, 1);
        var (victim, rival) = (match.Core.Players[0], match.Core.Players[1]);
        var start = victim.TargetCoord;
        // The rival stands on the cell where the victim began, so a return to that cell would be
        // the worst choice.
        match.Core.PerformSetPlayerPosition(rival, start.Center, rival.FacingAngle, stopped: true, ignorePass: true);
        // TryPop needs no killer, so the rival can stay where it was put.
        match.Core.TryPop(victim);
        Run(match, 6);
        Assert.IsType<Player.PlayerNeutralState>(victim.State);
        Assert.NotEqual(start, victim.TargetCoord);
    }

    [Fact]
    public void The_goal_ends_the_match()
    {
        using var match = Create(GameMode.GM_STANDARD_1V1);
        Run(match, 1);
        // The third pop reaches the goal. The check at the top of the loop makes sure that two
        // pops don't end the match already.
        for (var i = 0; i < 3; i++)
        {
            Assert.False(match.IsOver);
            Pop(match, match.Core.Players[0], match.Core.Players[1]);
            // The pause is long enough for the victim to return, since the next round pops the
            // same player again.
            Run(match, 6);
        }
        Assert.True(match.IsOver);
        Assert.Equal([MatchOutcome.Win, MatchOutcome.Lose], match.Ranks.Select(rank => rank.Outcome));
    }

    [Theory]
    [InlineData(GameMode.GM_SCORING_INDIV, MatchOutcome.Win, MatchOutcome.Win, MatchOutcome.Lose)]
    [InlineData(GameMode.GM_SURVIVAL_TEAM, MatchOutcome.Win, MatchOutcome.Win, MatchOutcome.Lose)]
    [InlineData(GameMode.GM_STANDARD_1V1, MatchOutcome.Draw, MatchOutcome.Draw)]
    public void Equal_sides_share_the_win_except_in_a_match_of_two(GameMode mode, params MatchOutcome[] expected)
    {
        using var match = Create(mode);
        Run(match, 1);
        var players = match.Core.Players;
        if (players.Count > 2)
        {
            // The first two players pop the last two, which puts them level with each other and
            // ahead of the third player, who has popped nobody.
            Pop(match, players[0], players[^1]);
            Pop(match, players[1], players[^2]);
            // Half a pair with a pop is ahead of a whole pair without one.
            if (mode == GameMode.GM_SURVIVAL_TEAM)
            {
                // Players 8 and 9 are the mates of players 0 and 1, because Create deals the teams
                // in turn.
                match.Core.TryPop(players[8]);
                match.Core.TryPop(players[9]);
            }
        }
        match.End();
        // End doesn't settle the ranks at once, so a tick has to follow before they are read.
        Run(match, Tick);
        // Ranks are put back in the order of the players, and as many of them are compared as the
        // row lists: three in the larger modes, both in the duel.
        Assert.Equal(expected, match.Ranks.OrderBy(rank => rank.Player.UID).Take(expected.Length).Select(rank => rank.Outcome));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Remote_bubbles_burst_when_their_owner_is_out_for_good(bool leaves)
    {
        const int RemoteBubble = 2005011;
        using var match = Create(GameMode.GM_21_INDIV_SURVIVAL_16);
        Run(match, 1);
        var (core, owner) = (match.Core, match.Core.Players[0]);
        // The fuse is 1000 s away, so within this test the bubble can burst just because its owner
        // is out.
        var bubble = Bubble.Create(core, new()
        {
            Coordinate = owner.TargetCoord, BubbleItemId = RemoteBubble, ExpireGameTime = core.CurrentTime + 1000, OwnerUID = owner.UID, Team = owner.Team,
        });
        core.PerformPlaceBubble(core.TileAt(owner.TargetCoord)!, bubble, core.CurrentTimestamp);
        // The bubble must survive four seconds while its owner is in. The same four seconds after
        // the owner is out have to be enough for it to burst.
        Run(match, 4);
        Assert.Single(core.GetAllBubbles());
        if (leaves)
            core.RemovePlayer(owner);
        else
            core.TryPop(owner);
        Run(match, 4);
        Assert.Empty(core.GetAllBubbles());
    }

    [Fact]
    public void A_bounty_grows_with_every_pop_in_a_row_and_the_last_phase_adds_one_point()
    {
        using var match = Create(GameMode.GM_21_BOUNTY_3V3, duration: 40);
        Run(match, 1);
        var players = match.Core.Players;
        Pop(match, players[0], players[1]);
        Pop(match, players[0], players[3]);
        // The bounty begins at 1 and grows by one with each pop, so two pops make 3. Each of them
        // brought one point, because the victims had a bounty of 1.
        Assert.Equal(3, players[0].Bounty);
        Pop(match, players[5], players[0]);
        Assert.Equal((1, 2), (players[0].Bounty, players[5].Bounty));
        // Popping a player brings that player's bounty, here 3. The victim falls back to 1, while
        // the killer rises to 2.
        Assert.Equal(3, ScoreOf(players[5]));
        // With a length of 40 s, these twelve seconds are enough to reach the last phase.
        Run(match, 12);
        Assert.Equal((true, 2), (match.Core.EnabledFeverMode, ScoreOf(players[0])));
        Pop(match, players[0], players[5]);
        // The victim's bounty of 2 and the extra point of the last phase make 3, on top of the 2
        // points from before.
        Assert.Equal(2 + 3, ScoreOf(players[0]));

        int ScoreOf(Player player) => match.Ranks.Single(rank => rank.Player == player).Score;
    }

    [Theory]
    [InlineData(GameMode.GM_21_CLASSIC_4V4, 110)]
    [InlineData(GameMode.GM_21_INDIV_SURVIVAL_16, 150)]
    public void Computer_players_are_soon_done_once_nobody_else_is_in(GameMode mode, int seconds)
    {
        using var match = Create(mode, brains: new(1, 0, 5));
        // Without a pattern, this player is no longer played by the computer. It stands for the
        // last human, whose pop leaves computer players among themselves.
        match.HandOver(match.Core.Players[0], pattern: null);
        Run(match, 1);
        Pop(match, match.Core.Players[^1], match.Core.Players[0]);
        // The limit is in seconds of the match, not in real time, and it is checked after the pop.
        Run(match, seconds);
        Assert.True(match.IsOver);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_player_who_returns_to_the_closing_field_has_six_seconds_again(bool isFirstPoppedByRival)
    {
        using var match = Create(GameMode.GM_21_ELIMINATION_3V3, brains: new(1, 0, 5));
        match.HandOver(match.Core.Players[0], pattern: null);
        // Player 0 uses up its three lives, so the rest of the match is played by computer players
        // alone. Eight seconds are enough to return between two pops.
        for (var life = 0; life < 3; life++)
        {
            Run(match, 8);
            Pop(match, match.Core.Players[^1], match.Core.Players[0]);
        }
        // Clever computer players would never stay outside long enough.
        match.Core.Players.ForEach(player => player.DisableMoveProgrammatically = true);
        // These hold when each player left the field, when each last returned, and how many
        // seconds passed between a return and a pop by the field.
        var (outside, returns, lasted) = (new Dictionary<Player, float>(), new Dictionary<Player, float>(), new List<float>());
        match.Core.Events.RegisterEventCallback<RespawnEventData>(data => returns[data.TargetPlayer] = data.EventTimestamp.MsToSec());
        match.Core.Events.RegisterEventCallback<MagneticFieldStatusEventData>(data =>
        {
            foreach (var (player, status) in data.Status)
            {
                // Each new status ends the old entry. A start then makes a new one with the
                // current time, so the longest time outside can be found below.
                outside.Remove(player);
                if (status == MagneticFieldStatus.MFS_START)
                    outside[player] = match.Core.CurrentTime;
                else if (status == MagneticFieldStatus.MFS_DEAD && returns.TryGetValue(player, out var at))
                    lasted.Add(match.Core.CurrentTime - at);
            }
        });
        if (isFirstPoppedByRival)
        {
            // Waits until somebody has been outside for more than five of the six seconds.
            while (!outside.Values.Any(since => match.Core.CurrentTime - since > 5))
                Run(match, Tick);
            var late = outside.MinBy(entry => entry.Value).Key;
            // A rival pops that player just before the field would. If the old countdown went on
            // into the next life, the field would pop the player too soon after the return.
            Pop(match, match.Core.Players.Last(player => player.Team != late.Team), late);
        }
        Run(match, 80);
        // Without this check, the next one would pass even if the field had popped nobody after a
        // return.
        Assert.NotEmpty(lasted);
        // The countdown is six seconds, and 5.9 leaves room for the ticks at both ends.
        Assert.All(lasted, seconds => Assert.True(seconds > 5.9f, $"{seconds}"));
    }

    [Fact]
    public void A_player_outside_the_closing_field_is_popped_after_six_seconds()
    {
        using var match = Create(GameMode.GM_21_INDIV_SURVIVAL_16);
        // The player nearest to the origin is taken, and then moved to the middle of the outermost
        // cell there.
        var corner = match.Core.Players.MinBy(player => player.Position.LengthSquared())!;
        var popped = new List<(Player Player, float At)>();
        match.Core.Events.RegisterEventCallback<PlayerDeathEventData>(data => popped.Add((data.DeadPlayer, match.Core.CurrentTime)));
        match.Core.PerformSetPlayerPosition(corner, new(0.5f, 0.5f), corner.FacingAngle, stopped: true, ignorePass: true);

        // At this moment the edge has passed the cell but the six seconds aren't over, so the
        // player is outside and still in the match.
        Run(match, 68);
        // Whoever joins now learns that this player is outside.
        Assert.Contains(KeyValuePair.Create(corner, MagneticFieldStatus.MFS_START),
            match.TakeSnapshot().Records.OfType<MagneticFieldStatusEventData>().Single().Status);
        Run(match, 7);

        // The edge begins to move after 60 s. It has left the outermost cells after the first half of its nine seconds.
        var (_, at) = Assert.Single(popped, pop => pop.Player == corner);
        // The countdown can't begin before 60 s, and begins at the latest when the edge has left
        // the cell 4.5 s later. With 0.1 s to spare, the pop falls between 66 s and 70.6 s.
        Assert.InRange(at, 60 + 6, 60 + 4.6f + 6);
    }

    [Fact]
    public void The_field_closes_before_the_end_of_a_short_match_too()
    {
        using var match = Create(GameMode.GM_21_INDIV_SURVIVAL_16, duration: 140);
        RecvMagneticFieldShrinkEventData? last = null;
        match.Core.Events.RegisterEventCallback<RecvMagneticFieldShrinkEventData>(step => last = step);
        // In the middle, nobody is caught by the field, so the match can't end early for want of
        // players.
        foreach (var player in match.Core.Players)
            Put(match, player, new(match.Core.Width / 2, match.Core.Height / 2));
        Run(match, 135);
        Assert.False(match.IsOver);
        // Five seconds before the end, the corners of the remaining area must be four cells apart
        // in each direction, although the match is shorter than usual.
        Assert.Equal(new StCellCoord(4, 4), new(last!.SafeTopRight.X - last.SafeBottomLeft.X, last.SafeTopRight.Y - last.SafeBottomLeft.Y));
    }

    [Fact]
    public void Nobody_wins_survival_from_inside_a_bubble()
    {
        using var match = Create(GameMode.GM_21_INDIV_SURVIVAL_16);
        var leader = match.Core.Players[0];
        Run(match, 1);
        // The pop would put the leader in front, if the leader weren't trapped at the end.
        Pop(match, leader, match.Core.Players[^1]);
        match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(leader);
        Run(match, Tick);
        match.End();
        Run(match, Tick);
        // Of the 16 players, 14 are free and come before the trapped leader, and the popped one
        // comes after. That makes place 15.
        Assert.Equal(15, match.Ranks.Single(rank => rank.Player == leader).Place);
    }

    [Fact]
    public void The_last_one_left_in_survival_wins_even_from_inside_a_bubble()
    {
        using var match = Create(GameMode.GM_21_INDIV_SURVIVAL_16);
        var (last, drowned) = (match.Core.Players[0], match.Core.Players[^1]);
        Run(match, 1);
        // The player who is to drown gets the only credited pop, so staying in longest has to
        // weigh more than popping in the final ranks.
        Pop(match, drowned, match.Core.Players[1]);
        foreach (var other in match.Core.Players.Skip(2).SkipLast(1))
            match.Core.TryPop(other);
        match.Core.PerformSetPlayerPosition(drowned, new(0.5f, 0.5f), drowned.FacingAngle, stopped: true, ignorePass: true);

        // This stops shortly before the field can pop the player in the corner, which takes at
        // least 66 s.
        Run(match, 64);
        // The last player is pushed back into a bubble before each tick, so it is trapped in the
        // very tick that ends the match.
        for (; !match.IsOver; Run(match, Tick))
            match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(last);
        Assert.Equal((last, 1), (match.Ranks[0].Player, match.Ranks.Count(static rank => rank.Place == 1)));
    }

    [Fact]
    public void Boxes_hold_what_the_table_says()
    {
        // Counts broken boxes by the item in them. The key 0 stands for a box without an item.
        var counts = new Dictionary<int, int>();
        // Several seeds are added up, because the boxes of one board are too few for a steady
        // share.
        for (ulong seed = 1; seed <= 12; seed++)
        {
            using var match = Create(GameMode.GM_21_STANDARD_2V2, seed);
            match.Core.Events.RegisterEventCallback<TileObjectChangeEventData>(change =>
            {
                if (change is { ChangeType: ETileObjectChange.kDestroyed, TileObj: TileObject box })
                    counts[box.Item] = counts.GetValueOrDefault(box.Item) + 1;
            });
            match.Update(Tick);
            // The list is a copy, because breaking a box changes the board that is being searched.
            foreach (var box in match.Core.GetTileObjects<TileObject>().Where(box => box.CanBreak).ToList())
                match.Core.Events.SendEvent(new DestroyedObjectsEventData([new(box.UID, 0, [match.Core.Players[0].UID], 0)], 0));
            Run(match, 0.1f);
        }
        // Boxes without an item never form rows of four, so there are fewer of them than the 55 % in the table.
        Assert.InRange((double)counts[0] / counts.Values.Sum(), 0.42, 0.58);
        Assert.True(counts[ItemObject.BubbleItemID] > counts[ItemObject.SpeedItemID] / 2);
    }

    /// <summary>Lets many gifts fall, and checks which kinds never come.</summary>
    [Theory]
    [InlineData(GameMode.GM_STANDARD, 1, 1, new int[0])]
    [InlineData(GameMode.GM_STANDARD, 0, 1, new[] { 3038, 3039 })]
    [InlineData(GameMode.GM_STANDARD, 1, 0, new[] { 3040, 3041 })]
    [InlineData(GameMode.GM_CLOVER, 1, 1, new[] { 3014, 3037 })]
    [InlineData(GameMode.GM_FLAG, 1, 1, new[] { 3014, 3037 })]
    public void Nothing_falls_that_players_cannot_use(GameMode mode, int superSpeed, int basicSpeed, int[] missing)
    {
        // A speed of 0 switches off a class of skills, and gifts that serve this class have to
        // disappear with it.
        using var match = Create(mode, speeds: (superSpeed, basicSpeed));
        var table = RefereeTable.Get()!.Referee;
        using var loot = new Loot(match.Core, ModeRules.Get(mode, match.Core.PlayerCount), table, hasCoins: false);
        // With 5000 gifts, even a rare kind falls at least once, so a kind that is missing
        // afterwards is one that can't fall.
        var fallen = Enumerable.Range(0, 5000).SelectMany(_ => loot.DropGift(new(4.5f, 4.5f))).Select(static drop => drop.ItemID).ToHashSet();
        // What is left of the table has to match the row exactly, in ascending order. So the test
        // also fails if a useful gift is held back.
        Assert.Equal(missing, table.Drops.Select(static drop => drop.Item).Except(fallen).Order());
    }

    [Fact]
    public void In_tag_a_rider_who_lands_on_an_exit_leaves_the_door()
    {
        using var match = Create(GameMode.GM_21_ZOMBIE);
        Run(match, 1);
        var rider = match.Core.Players[0];
        var exit = match.Core.GetTileObjects<TileObject>().First(static thing => thing.Specialty.IsSpecialty(EMapObjectSpecialty.kZombieWarp));
        // A coin on the exit gives the landing player something to take from the same cell.
        match.Core.InjectItem(ItemObject.CoinItemID, exit.Coordinate);
        rider.SetVehicle(Vehicle.Create(vehicleId: 2, itemId: 0, invokedSkillId: 0));
        Run(match, 1);
        Assert.True(rider.Riding.IsFlyingVehicle);
        Put(match, rider, exit.Coordinate);
        rider.RideOff();
        Run(match, 0.1f);
        // The coin has to be gone and the exit still there, so landing may clear the item but not
        // the door.
        Assert.Equal([exit], match.Core.TileAt(exit.Coordinate)!.Objects);
    }

    [Fact]
    public void In_tag_who_is_caught_in_the_air_lands()
    {
        using var match = Create(GameMode.GM_21_ZOMBIE);
        Run(match, 1);
        // Everybody is in the air before the hunt begins, so whoever becomes the hunter is caught
        // flying.
        foreach (var player in match.Core.Players)
            player.SetVehicle(Vehicle.Create(vehicleId: 2, itemId: 0, invokedSkillId: 0));
        Run(match, 8);
        // The two values have to differ for each player: a hunter is on the ground, and everybody
        // else still flies.
        Assert.All(match.Core.Players, player => Assert.NotEqual(player.HasZombiePolymorphBuff, player.Riding.IsFlyingVehicle));
    }

    [Fact]
    public void In_tag_players_who_are_trapped_when_the_hunt_begins_take_part_in_it()
    {
        using var match = Create(GameMode.GM_21_ZOMBIE);
        // This is just before the hunter is chosen. With the others trapped, player 0 is the
        // single free candidate.
        Run(match, 2.9f);
        foreach (var player in match.Core.Players.Skip(1))
            match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(player);
        Run(match, 8);
        Assert.Equal([match.Core.Players[0]], match.Core.Players.FindAll(static player => player.HasZombiePolymorphBuff));
        // The others were trapped when the hunt began, but after eight seconds they must have the
        // fog of the runners like anybody else.
        Assert.All(match.Core.Players.Skip(1), player => Assert.True(player.HasAbnormalityType(EBuffType.kZombieFog)));
    }

    [Fact]
    public void In_tag_the_caught_hunt_too_and_the_free_win()
    {
        using var match = Create(GameMode.GM_21_ZOMBIE);
        Run(match, 8);
        var hunters = match.Core.Players.FindAll(player => player.HasZombiePolymorphBuff);
        Assert.Single(hunters);
        // The fog belongs to the runners, so it has to be there exactly where the player is no
        // hunter.
        Assert.All(match.Core.Players, player => Assert.Equal(!hunters.Contains(player), player.HasAbnormalityType(EBuffType.kZombieFog)));

        // A touched player becomes a hunter, whether trapped or not. At first the player looks infected, and stays on the board.
        var trapped = match.Core.Players.Find(player => !hunters.Contains(player))!;
        match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(trapped);
        var escapes = new List<PlayerEscapedEventData>();
        match.Core.Events.RegisterEventCallback<PlayerEscapedEventData>(escapes.Add);
        match.Core.TouchPlayer(hunters[0], trapped, isByBody: true);
        Run(match, 1);
        // The touch ends the trap, but it is no rescue, so the event names no saviour.
        Assert.Null(Assert.Single(escapes).Saviour);
        Assert.Equal((true, true, false), (trapped.HasZombiePolymorphBuff, trapped.HasInfectionBuff, trapped.HasAbnormalityType(EBuffType.kZombieFog)));
        Assert.IsType<Player.PlayerNeutralState>(trapped.State);

        // A popped hunter is still one.
        match.Core.ChangePlayerStateForcibly<Player.PlayerDeadState>(trapped);
        Run(match, 0.2f);
        // A pop takes neither the transformation nor the team of the hunters from the player.
        Assert.Equal((true, 1), (trapped.HasZombiePolymorphBuff, trapped.Team));

        // Nobody moves, so the other runners stay free until the time is up and win.
        Run(match, 130);
        Assert.True(match.IsOver);
        // The first hunter loses as well, because some runners are still free at the end.
        Assert.All(match.Ranks, rank => Assert.Equal(
            rank.Player == trapped || hunters.Contains(rank.Player) ? MatchOutcome.Lose : MatchOutcome.Win, rank.Outcome));
    }

    [Fact]
    public void In_tag_who_has_caught_somebody_wins_with_the_hunters_and_so_do_the_last_runners()
    {
        using var match = Create(GameMode.GM_21_ZOMBIE);
        Run(match, 8);
        var first = match.Core.Players.Find(player => player.HasZombiePolymorphBuff)!;
        var runners = match.Core.Players.FindAll(player => player != first);
        // The first runner is caught and then catches the second one. So one caught player has a
        // catch of its own and the other has none.
        Catch(first, runners[0]);
        Catch(runners[0], runners[1]);
        foreach (var runner in runners[2..])
            Catch(first, runner);
        Assert.True(match.IsOver);
        // The winners are the first hunter, the caught runner with a catch, and the last three
        // runners. The second runner caught nobody and was caught early, so it loses.
        Player[] winners = [first, runners[0], .. runners[^3..]];
        Assert.Equivalent(winners, match.Ranks.Where(rank => rank.Outcome == MatchOutcome.Win).Select(rank => rank.Player), strict: true);
        Assert.All(match.Ranks, rank => Assert.Equal(winners.Contains(rank.Player), rank.WinBonus > 0));

        void Catch(Player hunter, Player runner)
        {
            match.Core.TouchPlayer(hunter, runner, isByBody: true);
            // Five seconds let the change to a hunter finish before the new hunter catches
            // somebody or the next runner is touched.
            Run(match, 5);
        }
    }

    [Fact]
    public void In_tag_a_hunter_wins_if_all_runners_leave()
    {
        using var match = Create(GameMode.GM_21_ZOMBIE);
        Run(match, 8);
        // FindAll returns a new list, so players can be removed from the match during the loop.
        foreach (var runner in match.Core.Players.FindAll(player => !player.HasZombiePolymorphBuff))
            match.Core.RemovePlayer(runner);
        Run(match, 0.1f);
        // One winner who hasn't left must remain, which is the hunter. Those who left lose.
        Assert.False(Assert.Single(match.Ranks, rank => rank.Outcome == MatchOutcome.Win).HasLeft);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void In_tag_who_reaches_an_open_exit_has_won_whatever_comes(bool leaves)
    {
        using var match = Create(GameMode.GM_21_ZOMBIE);
        List<StCellCoord> exits = [];
        match.Core.Events.RegisterEventCallback<ZombieWarpStateChangedEventData>(exit => exits.Add(exit.Coord));
        Run(match, 8);
        CatchAllBut(4);
        // Runs until one second before the exits open. If 60 s are left and they open 30 s before
        // the end, this runs 29 s. The two seconds that follow then cross the moment.
        Run(match, match.TimeLeft - match.Core.GameModeConfig.ScoringZombieWarpStartBefore - 1);
        Assert.Empty(exits);
        Run(match, 2);
        Assert.Equal(2, exits.Count);

        var (hunter, runner) = (match.Core.Players.Find(p => p.HasZombiePolymorphBuff)!, match.Core.Players.Find(p => !p.HasZombiePolymorphBuff)!);
        // A hunter on an open exit must gain nothing by it. The other exit is for the runner.
        Put(match, hunter, exits[0]);
        Put(match, runner, exits[1]);
        Run(match, 0.1f);
        // In one of the cases, the runner leaves the match after the escape, and the win must
        // still count.
        if (leaves)
            match.Core.RemovePlayer(runner);
        CatchAllBut(0);
        Assert.True(match.IsOver && match.TimeLeft > 0);
        // The hunters have caught the others, yet the one who escaped is the single winner. A
        // hunter on an exit doesn't share the win.
        Assert.Equal(runner, Assert.Single(match.Ranks, rank => rank.Outcome == MatchOutcome.Win).Player);

        void CatchAllBut(int left)
        {
            var catcher = match.Core.Players.Find(player => player.HasZombiePolymorphBuff)!;
            // Dead players are passed over, so the touch goes to runners who are still on the
            // board.
            var runners = match.Core.Players.FindAll(player => player is { HasZombiePolymorphBuff: false, State: not Player.PlayerDeadState });
            foreach (var free in runners.Skip(left))
            {
                match.Core.TouchPlayer(catcher, free, isByBody: true);
                Run(match, 3.1f);
            }
        }
    }

    [Fact]
    public void In_tag_the_last_two_get_a_vaccine_that_hunters_can_neither_take_nor_beat()
    {
        using var match = Create(GameMode.GM_21_ZOMBIE);
        Run(match, 8);
        var hunter = match.Core.Players.Find(player => player.HasZombiePolymorphBuff)!;
        var runners = match.Core.Players.FindAll(player => !player.HasZombiePolymorphBuff);
        foreach (var caught in runners[2..])
        {
            // There must be no vaccine as long as more than two runners are free.
            Assert.Null(FindVaccine());
            // The mark that shows where runners are appears when three are left, that is, before
            // the last catch of this loop.
            Assert.Equal(caught == runners[^1], runners[0].HasAbnormalityType(EBuffType.kZombieTargetNavigationVisible));
            match.Core.TouchPlayer(hunter, caught, isByBody: true);
            Run(match, 3.1f);
        }
        // The trap tests that a hunter who gets out of it doesn't get back the bubbles a normal
        // player has.
        match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(hunter);
        Run(match, 8);
        Assert.True(hunter.HasDisableBubble, "a trap gives a hunter no bubbles");

        var (home, cell) = (hunter.TargetCoord, FindVaccine()!.Coordinate);
        // The hunter stands on the vaccine first and goes home again. Had the hunter taken it, the
        // runner would find nothing and be caught at once below.
        Put(match, hunter, cell);
        Run(match, 0.2f);
        Put(match, hunter, home);
        Put(match, runners[0], cell);
        Run(match, 0.2f);
        Put(match, hunter, cell);
        // The hunter now shares the cell with the protected runner. The vaccine has to hold for
        // seven seconds, and be over two seconds later, when the hunter is still there.
        Run(match, 7);
        Assert.False(runners[0].HasZombiePolymorphBuff);
        Run(match, 2);
        Assert.True(runners[0].HasZombiePolymorphBuff);

        ItemObject? FindVaccine() => match.Core.GetTileObjects<ItemObject>().FirstOrDefault(item => item.ItemID == ItemObject.VaccineItemID);
    }

    [Fact]
    public void The_last_life_is_for_good()
    {
        using var match = Create(GameMode.GM_21_ELIMINATION_3V3);
        var (killer, victim) = (match.Core.Players[0], match.Core.Players[1]);
        // A player has three lives, so the pops leave 2, 1 and 0. Each round starts with a check
        // that the victim has returned.
        foreach (var livesLeft in new[] { 2, 1, 0 })
        {
            Run(match, 8);
            Assert.IsType<Player.PlayerNeutralState>(victim.State);
            Pop(match, killer, victim);
            Assert.Equal(livesLeft, victim.Life);
        }
        // After the last life, even 20 s bring no return.
        Run(match, 20);
        Assert.IsType<Player.PlayerDeadState>(victim.State);
    }

    [Fact]
    public void Where_lives_decide_late_pops_count_once()
    {
        using var match = Create(GameMode.GM_21_ELIMINATION_3V3);
        var players = match.Core.Players;
        Run(match, 8);
        // Player 0 pops the three rivals once each, which gives team 0 three points and costs team
        // 1 three lives.
        foreach (var victim in new[] { 1, 3, 5 })
            Pop(match, players[0], players[victim]);
        // The two pops that follow fall into the last five seconds, where other modes would count
        // an extra point for each.
        Run(match, match.TimeLeft - 5);
        foreach (var victim in new[] { 0, 2 })
            Pop(match, players[1], players[victim]);
        Assert.Equal((0, 3, 2), (match.Ranks[0].Player.Team, match.Ranks[0].TeamScore, match.Ranks[^1].TeamScore));
        // Each team begins with 3 * 3 = 9 lives. Team 0 has lost two and team 1 three, which
        // leaves 7 and 6.
        Assert.Equal((7, 6), (match.GetDecidingScore(0), match.GetDecidingScore(1)));
    }

    [Fact]
    public void The_juggernaut_scores_by_the_second_and_loses_hearts_and_the_player_who_pops_it_is_the_next()
    {
        using var match = Create(GameMode.GM_JUGGERNAUT);
        var first = match.Core.Players[1];
        Run(match, 5);
        // The first pop of the match turns the killer into the juggernaut.
        Pop(match, first, match.Core.Players[0]);
        Run(match, 3.7f);
        // Less than four seconds as juggernaut have brought two points and cost no hit point yet.
        Assert.Equal((first, 2, 3), (match.Ranks[0].Player, match.Ranks[0].Score, first.HP));

        // Two bubbles on its own cell each cost the juggernaut a heart, but they neither trap it
        // nor take its super skill.
        foreach (var shown in new[] { 1, 0 })
        {
            var water = Bubble.Create(match.Core, new() { Coordinate = first.TargetCoord, OwnerUID = first.UID, Team = first.Team });
            match.Core.PerformPlaceBubble(match.Core.TileAt(first.TargetCoord)!, water, match.Core.CurrentTimestamp);
            Run(match, 1);
            Assert.Equal((shown, false, 9031011), (first.RezozeroState, first.IsInBalloonState, first.SuperSkillId));
        }
        Run(match, 2);
        // No further bubble was placed, yet the juggernaut is trapped once the hearts are used up.
        Assert.True(first.IsInBalloonState);

        var heir = match.Core.Players.Find(player => player != first)!;
        Pop(match, heir, first);
        Run(match, 8);
        // The transformation has to move to the player who made the pop, and no second juggernaut
        // may remain.
        Assert.Equal(heir, Assert.Single(match.Core.Players, player => player.HasPolymorphBuff));
        Assert.Equal(1, first.HP);
    }

    [Fact]
    public void A_juggernaut_goes_on_aiming_when_time_costs_a_hit_point()
    {
        using var match = Create(GameMode.GM_JUGGERNAUT);
        var holder = match.Core.Players[1];
        Run(match, 5);
        Pop(match, holder, match.Core.Players[0]);
        Run(match, 6);
        // The cast begins while the juggernaut still has its three hit points. One is lost during
        // the two seconds that follow, and the charging must not stop.
        holder.TryCastSkill(holder.SuperSkillId);
        Run(match, 2);
        Assert.Equal((2, true), (holder.HP, holder.IsCharging(holder.SuperSkillId)));
    }

    [Fact]
    public void Time_takes_each_hit_point_of_a_juggernaut_who_rides_and_then_traps_them()
    {
        using var match = Create(GameMode.GM_JUGGERNAUT);
        var holder = match.Core.Players[1];
        Run(match, 5);
        Pop(match, holder, match.Core.Players[0]);
        Run(match, 1.5f);
        holder.SetVehicle(Vehicle.Create(vehicleId: 1, itemId: 0, invokedSkillId: 0));
        // Time costs about one hit point in six seconds, so three become 2 and then 1, and the
        // vehicle stays in both cases.
        foreach (var left in new[] { 2, 1 })
        {
            Run(match, 6);
            Assert.Equal((left, false), (holder.HP, holder.Riding is EmptyVehicle));
        }
        Run(match, 6);
        // The third loss is the one that traps, and here the rider has to lose the vehicle too.
        Assert.True(holder is { IsInBalloonState: true, Riding: EmptyVehicle });
    }

    [Fact]
    public void Computer_players_catch_worms()
    {
        using var match = Create(GameMode.GM_WORM, brains: new(1, 0, 6));
        var caught = 0;
        match.Core.Events.RegisterEventCallback<MonsterKilledEventData>(_ => caught++);
        Run(match, 100);
        // At least four worms must be caught in 100 s, and the points must be no fewer than the
        // worms, as each is worth at least one.
        Assert.InRange(caught, 4, match.Ranks.Sum(rank => rank.Score));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_crushed_flag_comes_back_where_it_was_found(bool isByGiant)
    {
        using var match = Create(GameMode.GM_FLAG);
        Run(match, 0.1f);
        // Sorting by hash has no meaning of its own. It gives both lists the same order, so that
        // they can be compared.
        var flags = match.Core.GetTileObjects<FlagItemObject>().Select(flag => flag.Coordinate).OrderBy(cell => cell.GetHashCode()).ToArray();
        Assert.NotEmpty(flags);
        // The flag disappears either by the event for a discarded item or by clearing its cell,
        // and both ways have to lead to the same return.
        if (isByGiant)
            match.Core.Events.SendEvent(new DiscardItemEventData(match.Core.GetTileObject<FlagItemObject>(flags[0])!.UID, match.Core.CurrentTimestamp));
        else
            match.Core.RemoveAllTileObjects(flags[0]);
        Run(match, 0.1f);
        // The flag is gone at first and comes back later, so the test can't pass just because it
        // was never removed.
        Assert.Equal(flags.Length - 1, match.Core.GetTileObjects<FlagItemObject>().Count());
        Run(match, 1.1f);
        Assert.Equal(flags, match.Core.GetTileObjects<FlagItemObject>().Select(flag => flag.Coordinate).OrderBy(cell => cell.GetHashCode()));
    }

    [Fact]
    public void Water_that_hits_while_a_flag_changes_hands_neither_loses_nor_doubles_it()
    {
        using var match = Create(GameMode.GM_FLAG);
        Run(match, 6);
        var (core, player) = (match.Core, match.Core.Players[0]);
        var flag = core.GetTileObjects<FlagItemObject>().Single().Coordinate;
        // First the water hits while the player takes up the flag. The player has to end up
        // trapped without it, with the flag still on its cell.
        WalkIntoWater(flag);
        Assert.Equal((typeof(Player.PlayerInBalloonState), false), (player.State?.GetType(), player.HasFlag));
        Assert.NotNull(core.GetTileObject<FlagItemObject>(flag));

        // Twenty seconds give the player time to be back in play, before the flag is carried to a
        // base.
        Run(match, 20);
        Put(match, player, flag);
        Run(match, 0.2f);
        Assert.True(player.HasFlag);
        // Now the water hits while the flag is handed in at the player's own base. The point must
        // count once, and one flag must appear again.
        WalkIntoWater(core.FlagBases.First(home => home.IsAlly(player.Team)).Coordinate);
        Assert.Equal((typeof(Player.PlayerInBalloonState), false), (player.State?.GetType(), player.HasFlag));
        Assert.Equal(1, match.Ranks.Sum(rank => rank.Score));
        Run(match, 8);
        Assert.Single(core.GetTileObjects<FlagItemObject>());

        void WalkIntoWater(StCellCoord cell)
        {
            // The bubble goes on a free neighbour in the same row or column. A diagonal neighbour
            // wouldn't do, as water spreads in straight lines.
            var side = core.TilesAround(cell, 1).First(tile => !tile.HasObject && (tile.Coordinate.X == cell.X || tile.Coordinate.Y == cell.Y));
            var rival = core.Players.First(other => other.Team != player.Team);
            var bubble = Bubble.Create(core, new()
            {
                Coordinate = side.Coordinate, Power = 1, ExpireGameTime = core.CurrentTime, OwnerUID = rival.UID, Team = rival.Team,
            });
            core.PerformPlaceBubble(side, bubble, core.CurrentTimestamp);
            // The bubble is due at once, and the player is put on the cell a moment after it. So
            // arriving and being hit fall together.
            Run(match, 0.1f);
            Put(match, player, cell);
            Run(match, 0.2f);
        }
    }

    [Fact]
    public void Worms_caught_while_holding_out_leave_gifts_but_no_points()
    {
        using var match = Create(GameMode.GM_ZOREVURO_COOP, brains: new(1, 0, 8));
        var gifts = 0;
        match.Core.Events.RegisterEventCallback<MonsterKilledEventData>(_ => gifts++);
        Run(match, 100);
        Assert.True(gifts > 0);
        // The score has to equal the full seconds of play, so a caught worm must add nothing:
        // after 100.4 s it is 100.
        Assert.All(match.Ranks, rank => Assert.Equal((int)match.Core.PlayTime, rank.Score));
    }

    [Fact]
    public void Players_who_survive_the_spouts_share_the_seconds_and_the_last_pop_ends_it()
    {
        using var match = Create(GameMode.GM_ZOREVURO_COOP);
        Run(match, 3);
        var (first, second) = (match.Core.Players[0], match.Core.Players[1]);
        // A player who isn't out can't be revived, so this first try has to fail.
        Assert.False(match.TryRevive(first));
        match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(first);
        // Nobody frees the player, so the trap ends with a pop within these 6.2 seconds.
        Run(match, 6.2f);
        Assert.IsType<Player.PlayerDeadState>(first.State);
        Assert.True(match.TryRevive(first));
        // The revived player is in again, so a second try has to fail like the first.
        Assert.False(match.TryRevive(first));

        Run(match, 300);
        // Time is left on the clock, so it was the last pop that ended the match.
        Assert.True(match.TimeLeft > 0 && second.State is Player.PlayerDeadState);
        // The first player has one revive and the second none. Adding one for the second makes the
        // expected value 1 for both, and both have the full seconds as team score.
        Assert.All(match.Ranks, rank => Assert.Equal((1, (int)match.Core.PlayTime), (rank.Revives + (rank.Player == second ? 1 : 0), rank.TeamScore)));
    }

    [Fact]
    public void After_an_intro_the_shield_and_the_length_count_from_its_end_and_a_late_host_catches_up()
    {
        // The match starts at 3 s, and AdvanceTo takes times that include this intro. So 13 s
        // means ten seconds of play.
        using var match = Create(GameMode.GM_STANDARD_1V1, startTime: 3);
        match.AdvanceTo(2.9f);
        Assert.False(match.Core.HasStarted);
        // One step leads from the intro to 1.5 s of play, as for a host that was late. The start
        // must not be skipped, so the shield has to be up.
        match.AdvanceTo(4.5f);
        Assert.True(match.Core.Players[0].IsSpawnBarrierActive);
        match.AdvanceTo(13);
        Assert.False(match.Core.Players[0].IsSpawnBarrierActive);
        // The length is 150 s, and ten of them are used. Counted from zero, 137 s would be left.
        Assert.Equal(140, match.TimeLeft, 0.05f);
        match.AdvanceTo(32);
        // At 32 s, 29 s have been played, and at 34 s, 31 s. The shorter trap lies between them,
        // so it too has to count from the end of the intro.
        Assert.Equal(4.5f, match.Core.GetBalloonOutDuration(match.Core.Players[0], 0), 0.001f);
        match.AdvanceTo(34);
        Assert.Equal(4.2f, match.Core.GetBalloonOutDuration(match.Core.Players[0], 0), 0.001f);
    }

    [Fact]
    public void The_last_phase_begins_as_the_clock_turns_to_its_seconds()
    {
        using var match = Create(GameMode.GM_STANDARD_1V1);
        // With a length of 150 s, 31 s are left at 119 s. That is when a clock that drops
        // fractions goes on to 30.
        match.AdvanceTo(118.9f);
        Assert.False(match.Core.EnabledFeverMode);
        match.AdvanceTo(119.1f);
        Assert.True(match.Core.EnabledFeverMode);
    }

    [Fact]
    public void A_bubble_that_bounces_by_itself_was_not_thrown_by_the_first_player()
    {
        using var match = Create(GameMode.GM_STANDARD_1V1);
        Run(match, 1);
        var (core, cell) = (match.Core, match.Core.Players[1].TargetCoord);
        List<ViewTask> orders = [];
        core.OnPushViewTask += orders.Add;
        // Player 0 is allowed to throw, so the animation would appear if the missing thrower were
        // mistaken for UID 0.
        core.Players[0].CanThrow = true;
        var bubble = Bubble.Create(core, new() { Coordinate = cell, Power = 1, ExpireGameTime = core.CurrentTime + 2, OwnerUID = 1, Team = 1 });
        core.PerformPlaceBubble(core.TileAt(cell)!, bubble, core.CurrentTimestamp);
        core.Events.SendEvent(new ThrowBubbleEventData(bubble, EDirectionType.kUp, ThrowBubbleEventData.EStatus.kBouncing, core.CurrentTimestamp));
        Run(match, 1);
        // The bubble has to have moved, or the empty list below would prove nothing.
        Assert.NotEqual(cell, bubble.Coordinate);
        Assert.Empty(orders.OfType<PlayerViewThrowAnimTask>());
    }

    [Fact]
    public void A_snapshot_names_what_is_gone_from_the_board()
    {
        using var match = Create(GameMode.GM_21_STANDARD_2V2);
        Run(match, 1);
        var box = match.Core.GetTileObjects<TileObject>().First(box => box.CanBreak).UID;
        match.Core.Events.SendEvent(new DestroyedObjectsEventData([new(box, 0, [0], 0)], 0));
        Run(match, 0.1f);
        // Whoever joins later builds the board from the map, so the snapshot has to list the UID
        // of each box that is gone.
        Assert.Equal([box], match.TakeSnapshot().DestroyedObjects);
    }

    [Fact]
    public void Survivors_begin_without_a_super_skill_and_find_one_that_fell_from_the_sky()
    {
        using var match = Create(GameMode.GM_21_INDIV_SURVIVAL_16);
        var me = match.Core.Players[0];
        Assert.All(match.Core.Players, player => Assert.Equal(0, player.SuperSkillId));
        // Twenty seconds are enough for the first super skill to fall and to lie on the board.
        Run(match, 20);
        var gift = match.Core.GetTileObjects<ItemObject>().First(static item => item.ItemID is 3042 or 1006011);
        Put(match, me, gift.Coordinate);
        Run(match, 0.2f);
        // The found skill must be usable at once, so no cooldown may be left on it.
        Assert.True(me.SuperSkillId > 0 && me.TryGetSkillAvailability(me.SuperSkillId, out var left, out _) && left <= 0);
    }

    [Fact]
    public void Without_super_skills_none_fall_from_the_sky()
    {
        using var match = Create(GameMode.GM_21_INDIV_SURVIVAL_16, speeds: (0, 1));
        var drops = new List<int>();
        match.Core.Events.RegisterEventCallback<AirPlaneStartEventData>(plane => drops.AddRange(plane.DropItemList.Select(static drop => drop.ItemID)));
        Run(match, 55);
        // Something has to fall at all, or the check for the missing kinds would pass on an empty
        // list.
        Assert.NotEmpty(drops);
        Assert.DoesNotContain(drops, static item => item is 3042 or 1006011);
    }

    [Fact]
    public void The_last_one_who_has_not_left_wins_a_survival_match()
    {
        using var match = Create(GameMode.GM_21_INDIV_SURVIVAL_16);
        Run(match, 1);
        // The range makes a copy without player 0, so RemovePlayer can change the list of the
        // match during the loop.
        foreach (var leaver in match.Core.Players[1..])
        {
            // The match has to go on until the last rival leaves, so this is checked before each
            // departure.
            Assert.False(match.IsOver);
            match.Core.RemovePlayer(leaver);
            Run(match, 0.1f);
        }
        Assert.True(match.IsOver);
        // Those who left keep a rank but can't win, and player 0 is the one winner.
        Assert.All(match.Ranks, rank => Assert.Equal((rank.Player.UID != 0, rank.Player.UID == 0), (rank.HasLeft, rank.Outcome == MatchOutcome.Win)));
    }

    /// <summary>
    /// Lets players leave during a match, first of all those who are trapped, popped, casting a skill or carrying something.
    /// </summary>
    [Theory]
    [MemberData(nameof(Modes))]
    public void Players_may_leave_at_any_moment(GameMode mode)
    {
        using var match = Create(mode, brains: new(1, 0, 8));
        var count = match.Core.PlayerCount;
        for (var next = 20f; !match.IsOver && match.Core.CurrentTime < 70;)
        {
            match.Update(Tick);
            // From 20 s on, at most one busy player leaves in three seconds. That spreads the
            // departures over many different moments.
            if (match.Core.CurrentTime > next && !match.IsOver && match.Core.Players.Find(IsBusy) is { } leaver)
            {
                match.Core.RemovePlayer(leaver);
                next = match.Core.CurrentTime + 3;
            }
        }
        Assert.Equal(count, match.Ranks.Count);
        // A player who leaves is taken from the count of the match but stays in the ranks. With 8
        // at the start and 5 left, three ranks must be marked.
        Assert.Equal(count - match.Core.PlayerCount, match.Ranks.Count(rank => rank.HasLeft));

        // Players with an even UID leave while trapped and those with an odd one while popped, so
        // both cases turn up in the same match.
        static bool IsBusy(Player player) => player.HasFlag || player.HasPolymorphBuff || player.HasActivateSkill(player.SuperSkillId)
            || (player.UID % 2 == 0 ? player.IsInBalloonState : player.State is Player.PlayerDeadState);
    }

    /// <summary>
    /// Moves a player straight to the middle of a cell, even one that can't be entered on foot, and
    /// keeps the direction it faces.
    /// </summary>
    private static void Put(LocalMatch match, Player player, StCellCoord cell) =>
        match.Core.PerformSetPlayerPosition(player, cell.Center, player.FacingAngle, stopped: true, ignorePass: true);

    /// <summary>
    /// Gives the first map that allows the mode and has a start for each player, or null if there
    /// is none. Create relies on finding one and fails with an exception otherwise.
    /// </summary>
    private static MapsTable.MapsData? FindMap(GameModesTable.GameModesData mode) => MapsTable.Get()!.Rows
        .FirstOrDefault(map => map.EnableGameMode.Contains(mode.ID) && LocalMatch.CountStarts(map.ID) >= mode.PlayerCount);

    /// <summary>
    /// Fills the match with as many players as the mode takes, with characters 1 to 4 in turn. A
    /// mode without teams has a count of 0, which is raised to 1 to avoid a division by zero.
    /// Without brains, players stand still unless the test moves them. Whatever the match logs is
    /// thrown, so a hidden error fails the test.
    /// </summary>
    private static LocalMatch Create(
        GameMode mode, ulong seed = 1, AIPattern? brains = null, float startTime = 0, (int, int)? speeds = null, float? duration = null)
    {
        var row = GameModesTable.GetTableRow((int)mode)!;
        return new(new()
        {
            Mode = mode,
            MapID = FindMap(row)!.ID,
            Players = [.. Enumerable.Range(0, row.PlayerCount).Select(i => new MatchPlayer(1 + i % 4, i % Math.Max(1, row.TeamCount)) { AI = brains })],
            StartTime = startTime,
            Duration = duration,
            SkillSpeeds = speeds,
            Seed = seed,
            Log = (message, error) => throw new InvalidOperationException(message, error),
        });
    }

    /// <summary>
    /// Runs at least the given time in whole ticks, so a rest shorter than a tick still costs one.
    /// A time of zero or less runs nothing.
    /// </summary>
    private static void Run(LocalMatch match, float seconds)
    {
        for (var left = seconds; left > 0; left -= Tick)
            match.Update(Tick);
    }

    /// <summary>
    /// Pops in two steps, because a touch pops a rival who is trapped: first the bubble, then the
    /// touch. The three ticks let the match handle the pop, its events and its points before the
    /// caller looks at them.
    /// </summary>
    private static void Pop(LocalMatch match, Player killer, Player victim)
    {
        match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(victim);
        match.Core.TouchPlayer(killer, victim, isByBody: true);
        Run(match, 3 * Tick);
    }
}
