using Kiv.Common;
using Kiv.Protocol;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Tables.Match;
using Xunit;

namespace Kiv.Simulation.Tests.Referee;

public class LocalMatchTests
{
    private const float Tick = 1 / 60f;

    public LocalMatchTests() => TestTables.Load();

    /// <summary>Every mode that the tables offer on some map, but for the hunt, whose hunters need their skills.</summary>
    public static TheoryData<GameMode> Modes()
    {
        TestTables.Load();
        return [.. GameModesTable.Get()!.Rows.Where(mode => mode.ID != (int)GameMode.GM_21_ZOMBIE && FindMap(mode) != null).Select(mode => (GameMode)mode.ID)];
    }

    [Theory]
    [MemberData(nameof(Modes))]
    public void Every_mode_runs_from_the_start_to_its_ranks(GameMode mode)
    {
        using var match = Wanderers.Play(Create(mode));

        var row = GameModesTable.GetTableRow((int)mode)!;
        Assert.True(match.Core.CurrentTime <= row.Duration * 0.001f + 2 * Tick);
        Assert.Equal(match.Core.PlayerCount, match.Ranks.Count);
        Assert.Equal(1, match.Ranks[0].Place);
        Assert.All(match.Ranks, rank => Assert.Equal(rank.Place == 1, rank.Outcome != MatchOutcome.Lose));
        Assert.All(match.Ranks, rank => Assert.True(row.ReviveAfterDeath || (rank.Revives == 0 && rank.Deaths <= 1)));
    }

    [Fact]
    public void Pops_score_the_popped_spill_half_their_gains_and_come_back_far_from_rivals()
    {
        using var match = Create(GameMode.GM_21_STANDARD_2V2);
        Run(match, 1);
        var (killer, victim) = (match.Core.Players[0], match.Core.Players[1]);
        victim.Power += 2;
        victim.SpeedLevel += 2;
        PlayerDeathEventData? death = null;
        match.Core.Events.RegisterEventCallback<PlayerDeathEventData>(data => death = data);

        Pop(match, killer, victim);
        Assert.NotNull(death);
        Assert.Equal((victim, killer, 2, false), (death.DeadPlayer, death.PlayerWhoKilled, death.DropItemList.Count, death.IsPermanentDeathEvent));
        Assert.Equal((victim.MinPowerLevel, victim.MinSpeedLevel), (victim.PowerStatLevel, victim.SpeedStatLevel));
        Assert.Equal((1, 1, 1), (match.Ranks[0].Place, match.Ranks[0].TeamScore, match.Ranks[0].Kills));

        var start = match.Core.StartingTiles.Where(tile => tile.StartingGroup == victim.Team)
            .MaxBy(tile => match.Core.FindEnemyPlayers(victim).Min(rival => StCellCoord.CalcBetweenCellCount(tile.Coordinate, rival.TargetCoord)))!;
        Run(match, match.Core.InGame.ReviveDurationInMs * 0.001f + 0.1f);
        Assert.IsType<Player.PlayerNeutralState>(victim.State);
        Assert.Equal(start.Coordinate, victim.TargetCoord);
        Assert.Equal(victim.MaxPowerLevel, victim.Power);
    }

    [Fact]
    public void The_goal_ends_the_match()
    {
        using var match = Create(GameMode.GM_STANDARD_1V1);
        Run(match, 1);
        for (var i = 0; i < 3; i++)
        {
            Assert.False(match.IsOver);
            Pop(match, match.Core.Players[0], match.Core.Players[1]);
            Run(match, 6);
        }
        Assert.True(match.IsOver);
        Assert.Equal([MatchOutcome.Win, MatchOutcome.Lose], match.Ranks.Select(rank => rank.Outcome));
    }

    [Fact]
    public void A_bounty_grows_with_every_pop_in_a_row()
    {
        using var match = Create(GameMode.GM_21_BOUNTY_3V3);
        Run(match, 1);
        var players = match.Core.Players;
        Pop(match, players[0], players[1]);
        Pop(match, players[0], players[3]);
        Assert.Equal(3, players[0].Bounty);
        Pop(match, players[5], players[0]);
        Assert.Equal((1, 2), (players[0].Bounty, players[5].Bounty));
        Assert.Equal(3, match.Ranks.Single(rank => rank.Player == players[5]).Score);
    }

    [Fact]
    public void Whoever_stays_outside_the_closing_field_is_popped_after_six_seconds()
    {
        using var match = Create(GameMode.GM_21_INDIV_SURVIVAL_16);
        var corner = match.Core.Players.MinBy(player => player.Position.LengthSquared())!;
        var popped = new List<(Player Player, float At)>();
        match.Core.Events.RegisterEventCallback<PlayerDeathEventData>(data => popped.Add((data.DeadPlayer, match.Core.CurrentTime)));
        match.Core.PerformSetPlayerPosition(corner, new(0.5f, 0.5f), corner.FacingAngle, stopped: true, ignorePass: true);

        Run(match, 60);

        // The edge begins to move at 45 s, and leaves the outermost cells in the first half of its nine seconds.
        var (_, at) = Assert.Single(popped, pop => pop.Player == corner);
        Assert.InRange(at, 45 + 6, 45 + 4.6f + 6);
    }

    [Fact]
    public void Boxes_hold_what_the_table_says()
    {
        var counts = new Dictionary<int, int>();
        for (ulong seed = 1; seed <= 12; seed++)
        {
            using var match = Create(GameMode.GM_21_STANDARD_2V2, seed);
            match.Core.Events.RegisterEventCallback<TileObjectChangeEventData>(change =>
            {
                if (change is { ChangeType: ETileObjectChange.kDestroyed, TileObj: TileObject box })
                    counts[box.Item] = counts.GetValueOrDefault(box.Item) + 1;
            });
            match.Update(Tick);
            foreach (var box in match.Core.GetTileObjects<TileObject>().Where(box => box.CanBreak).ToList())
                match.Core.Events.SendEvent(new DestroyedObjectsEventData([new(box.UID, 0, [match.Core.Players[0].UID], 0)], 0));
            Run(match, 0.1f);
        }
        // Rows of four empty boxes don't happen, so fewer stay empty than the table's 55 %.
        Assert.InRange((double)counts[0] / counts.Values.Sum(), 0.42, 0.58);
        Assert.True(counts[ItemObject.BubbleItemID] > counts[ItemObject.SpeedItemID] / 2);
    }

    [Fact]
    public void In_tag_the_caught_hunt_too_and_the_free_win()
    {
        using var match = Create(GameMode.GM_21_ZOMBIE);
        Run(match, 8);
        var hunters = match.Core.Players.FindAll(player => player.HasZombiePolymorphBuff);
        Assert.Equal(2, hunters.Count);

        // Trapped or not, whoever is touched joins in and stays on the board.
        var trapped = match.Core.Players.Find(player => !hunters.Contains(player))!;
        match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(trapped);
        match.Core.TouchPlayer(hunters[0], trapped, isByBody: true);
        Run(match, 1);
        Assert.True(trapped.HasZombiePolymorphBuff);
        Assert.IsType<Player.PlayerNeutralState>(trapped.State);

        Run(match, 130);
        Assert.True(match.IsOver);
        Assert.All(match.Ranks, rank => Assert.Equal(
            rank.Player == trapped || hunters.Contains(rank.Player) ? MatchOutcome.Lose : MatchOutcome.Win, rank.Outcome));
    }

    private static MapsTable.MapsData? FindMap(GameModesTable.GameModesData mode) => MapsTable.Get()!.Rows
        .FirstOrDefault(map => map.EnableGameMode.Contains(mode.ID) && LocalMatch.CountStarts(map.ID) >= mode.PlayerCount);

    private static LocalMatch Create(GameMode mode, ulong seed = 1)
    {
        var row = GameModesTable.GetTableRow((int)mode)!;
        return new(new()
        {
            Mode = mode,
            MapID = FindMap(row)!.ID,
            Players = [.. Enumerable.Range(0, row.PlayerCount).Select(i => new MatchPlayer(1 + i % 4, i % Math.Max(1, row.TeamCount)))],
            Seed = seed,
            Log = (message, error) => throw new InvalidOperationException(message, error),
        });
    }

    private static void Run(LocalMatch match, float seconds)
    {
        for (var left = seconds; left > 0; left -= Tick)
            match.Update(Tick);
    }

    private static void Pop(LocalMatch match, Player killer, Player victim)
    {
        match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(victim);
        match.Core.TouchPlayer(killer, victim, isByBody: true);
        Run(match, 3 * Tick);
    }
}
