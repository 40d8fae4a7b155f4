using System.Numerics;
using Kiv.Protocol;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
using Xunit;

namespace Kiv.Simulation.Tests.Bots;

/// <summary>Tests whole matches between computer players, in every mode and on every map.</summary>
public class BotMatchTests
{
    private const float Tick = 1 / 60f;
    private const float LongestRest = 10;

    public static TheoryData<GameMode, int, int, int> Matches => new()
    {
        { GameMode.GM_STANDARD_1V1, 7, 2, 2 },
        { GameMode.GM_21_STANDARD_2V2, 1, 4, 2 },
        { GameMode.GM_21_STANDARD_2V2, 2, 4, 2 },
        { GameMode.GM_21_STANDARD_2V2, 7, 4, 2 },
        { GameMode.GM_21_STANDARD_2V2, 13, 4, 2 },
        { GameMode.GM_21_STANDARD_2V2, 14, 4, 2 },
        { GameMode.GM_21_BOUNTY_3V3, 3, 6, 2 },
        { GameMode.GM_21_STANDARD_3V3, 24, 6, 2 },
        { GameMode.GM_21_TEAM_ELIMINATION_3V3, 8, 6, 2 },
        { GameMode.GM_21_CLASSIC_4V4, 10, 8, 2 },
        { GameMode.GM_SCORING_INDIV, 6, 4, 0 },
        { GameMode.GM_21_INDIV_EAT_DUMPLING, 9, 8, 0 },
        { GameMode.GM_21_INDIV_EAT_DUMPLING, 15, 8, 0 },
        { GameMode.GM_21_TEAM_MOVE_DUMPLING, 4, 8, 2 },
        { GameMode.GM_21_TEAM_RUGBY_4V4, 16, 8, 2 },
        { GameMode.GM_SCORING_TEAM, 11, 8, 2 },
        { GameMode.GM_21_ZOMBIE, 17, 12, 0 },
        { GameMode.GM_21_INDIV_SURVIVAL_16, 5, 16, 0 },
        { GameMode.GM_21_INDIV_SURVIVAL_16, 18, 16, 0 },
        { GameMode.GM_SURVIVAL_TEAM, 12, 16, 8 },
        { GameMode.GM_WORM, 20, 4, 2 },
        { GameMode.GM_ZOREVURO, 19, 4, 2 },
        { GameMode.GM_ZOREVURO_COOP, 19, 2, 1 },
        { GameMode.GM_JUGGERNAUT, 9, 6, 0 },
        { GameMode.GM_21_ELIMINATION_3V3, 21, 6, 2 },
    };

    [Theory]
    [MemberData(nameof(Matches))]
    public void Nobody_stands_about(GameMode mode, int map, int players, int teams)
    {
        using var match = Create(mode, map, players, teams, _ => 5);
        var rests = new (Vector2 Position, float Since)[players];
        var traps = 0;
        match.Core.Events.RegisterEventCallback<InBubbledEventData>(_ => traps++);
        while (!match.IsOver)
        {
            match.Update(Tick);
            for (var i = 0; i < players; i++)
            {
                var player = match.Core.Players[i];
                Assert.True(float.IsFinite(player.Position.X + player.Position.Y));
                if (player.State is not Player.PlayerNeutralState || !player.CanHandleControl || Vector2.Distance(player.Position, rests[i].Position) > 0.3f)
                    rests[i] = (player.Position, match.Core.CurrentTime);
                if (match.Core.CurrentTime - rests[i].Since > LongestRest)
                    Assert.Fail($"{player} stands about\n{BoardText.Draw(match.Core)}");
            }
        }
        // In tag nobody needs to be trapped, since players are caught by touch.
        Assert.True(traps > 0 || mode == GameMode.GM_21_ZOMBIE);
    }

    /// <summary>With fewer pops, the teams would stay far from the goal.</summary>
    [Theory]
    [InlineData(GameMode.GM_21_STANDARD_3V3, 6, 3, 24, 10)]
    [InlineData(GameMode.GM_ZOREVURO, 4, 19, 29, 15)]
    public void Where_pops_decide_they_come_often(GameMode mode, int players, int map, int otherMap, int mostSeconds)
    {
        var (pops, seconds) = (0, 0f);
        var gate = new Lock();
        Parallel.For(1, 33, seed =>
        {
            using var match = Create(mode, seed % 2 == 0 ? map : otherMap, players, 2, _ => 1, (ulong)seed);
            match.Core.Events.RegisterEventCallback<PlayerDeathEventData>(_ => Interlocked.Increment(ref pops));
            while (!match.IsOver)
                match.Update(Tick);
            lock (gate)
                seconds += match.Core.PlayTime;
        });
        Assert.True(seconds / pops < mostSeconds, $"every {seconds / pops:0.0} s");
    }

    /// <summary>A team that has lost all zones takes one back, so that the others don't run away with the match.</summary>
    [Fact]
    public void No_team_holds_all_zones_for_long()
    {
        const int Matches = 32;
        var seconds = Enumerable.Range(1, Matches).AsParallel().Sum(seed =>
        {
            using var match = Create(GameMode.GM_SCORING_TEAM, 11, 8, 2, _ => 901, (ulong)seed);
            var (holders, held) = (new int[match.Core.DominionInfo!.Zones.Count], 0f);
            Array.Fill(holders, -1);
            match.Core.Events.RegisterEventCallback<ZoneStateEventData>(zone => holders[zone.Zone] = zone.Holder);
            for (; !match.IsOver; held += holders[0] >= 0 && holders.Distinct().Count() == 1 ? Tick : 0)
                match.Update(Tick);
            return held;
        });
        Assert.True(seconds / Matches < 22, $"{seconds / Matches:0.0} s");
    }

    [Theory]
    [InlineData(GameMode.GM_21_TEAM_RUGBY_4V4, 27, 2)]
    [InlineData(GameMode.GM_21_TEAM_RUGBY_4V4, 27, 8)]
    [InlineData(GameMode.GM_21_TEAM_MOVE_DUMPLING, 4, 8)]
    public void Most_carriers_get_home(GameMode mode, int map, int level)
    {
        var (carries, arrived) = (0, 0);
        Parallel.For(1, 9, seed =>
        {
            using var match = Create(mode, map, 8, 2, _ => level, (ulong)seed);
            match.Core.Events.RegisterEventCallback<PlayerFlagStateChangedEventData>(carrier => _ = carrier.HasFlag ? Interlocked.Increment(ref carries) : 0);
            match.Core.Events.RegisterEventCallback<FlagBaseStateChangedEventData>(goal => _ = goal.Player != null ? Interlocked.Increment(ref arrived) : 0);
            while (!match.IsOver)
                match.Update(Tick);
        });
        Assert.InRange(arrived, 0.75 * carries, carries);
    }

    /// <summary>The first player is a person who stands still. Their team-mates must not win the match for them.</summary>
    [Fact]
    public void In_bounty_a_person_who_does_nothing_seldom_wins()
    {
        const int Matches = 96;
        var wins = Enumerable.Range(1, Matches).AsParallel().Count(seed =>
        {
            using var match = Create(GameMode.GM_21_BOUNTY_3V3, seed % 2 == 0 ? 3 : 24, 6, 2, _ => 1, (ulong)seed);
            match.HandOver(match.Core.Players[0], pattern: null);
            while (!match.IsOver)
                match.Update(Tick);
            return match.GetDecidingScore(0) > match.GetDecidingScore(1);
        });
        Assert.InRange(wins, 0, 0.4 * Matches);
    }

    /// <summary>The first player is a person who stands still, so the tide soon closes in on the gentle players who are left.</summary>
    [Fact]
    public void In_survival_most_players_are_popped_by_rivals_and_few_drown()
    {
        var (popped, drowned) = (0, 0);
        Parallel.For(1, 41, seed =>
        {
            using var match = Create(GameMode.GM_21_INDIV_SURVIVAL_16, seed % 2 == 0 ? 5 : 18, 16, 0, _ => 901, (ulong)seed);
            match.HandOver(match.Core.Players[0], pattern: null);
            match.Core.Events.RegisterEventCallback<PlayerDeathEventData>(death =>
                _ = death.PlayerWhoKilled != null ? Interlocked.Increment(ref popped) : Interlocked.Increment(ref drowned));
            while (!match.IsOver)
                match.Update(Tick);
        });
        Assert.True(drowned < popped / 6, $"{popped} popped, {drowned} drowned");
    }

    /// <summary>Each player who is caught hunts, too. If all did so as well as they can, hardly anybody would be free when the exits open.</summary>
    [Fact]
    public void In_tag_somebody_is_often_free_when_the_exits_open()
    {
        const int Matches = 32;
        var open = Enumerable.Range(1, Matches).AsParallel().Count(seed =>
        {
            using var match = Create(GameMode.GM_21_ZOMBIE, seed % 2 == 0 ? 17 : 23, 12, 0, _ => 5, (ulong)seed);
            var areOpen = false;
            match.Core.Events.RegisterEventCallback<ZombieWarpStateChangedEventData>(_ => areOpen = true);
            while (!match.IsOver && !areOpen)
                match.Update(Tick);
            return areOpen;
        });
        Assert.True(open > Matches / 2, $"{open} of {Matches}");
    }

    /// <summary>
    /// Plays until the result is clear, so that it doesn't depend on the seed. A win counts +1 and a loss -2. Two equal players would pass
    /// this test once in a hundred times. A player who wins four out of five matches would fail it twice in a thousand times.
    /// </summary>
    [Fact]
    public void Better_players_win()
    {
        var score = 0;
        for (var seed = 1ul; score is > -14 and < 10 && seed <= 200; seed++)
        {
            using var match = Create(GameMode.GM_STANDARD_1V1, 1, 2, 2, player => player == 0 ? 10 : 1, seed);
            while (!match.IsOver)
                match.Update(Tick);
            score += match.Ranks[0].Player.UID == 0 ? 1 : -2;
        }
        Assert.Equal(10, score);
    }

    private static LocalMatch Create(GameMode mode, int map, int players, int teams, Func<int, int> levelOf, ulong seed = 1)
    {
        TestTables.Load();
        return new LocalMatch(new()
        {
            Mode = mode,
            MapID = map,
            Seed = seed,
            Players =
            [
                .. Enumerable.Range(0, players).Select(i => new MatchPlayer((teams > 0 ? i / teams : i) % 4 + 1, teams > 0 ? i % teams : i)
                {
                    AI = new(1, 0, (uint)levelOf(i)),
                }),
            ],
            Log = (message, error) => throw new InvalidOperationException(message, error),
        });
    }
}
