/*
 * Lets weak computer players play, and checks averages over many seeds or a limit over a long
 * time, because a single short match says little where chance plays a part. Create sets up a match
 * of two against two from the seed alone, and isIdle names the teams that get no AI and therefore
 * stand still. The tests advance the matches tick by tick and measure from outside, by events,
 * bubbles, positions or the score. Each seed has a match of its own, so the longer tests can count
 * in parallel.
 */
using System.Numerics;
using Kiv.Common;
using Kiv.Protocol;
using Kiv.Simulation.Board;
using Kiv.Simulation.Bots;
using Kiv.Simulation.Events;
using Kiv.Simulation.Referee;
using Xunit;

namespace Kiv.Simulation.Tests.Bots;

/// <summary>Tests that the weakest computer player is slow, but does nothing silly.</summary>
public class WeakBotTests
{
    private static readonly int[] Maps = [1, 2, 7, 13, 14];

    [Fact]
    public void It_steps_out_of_its_own_water()
    {
        const int Matches = 200;
        var soaked = 0;
        for (var seed = 0; seed < Matches; seed++)
        {
            using var match = Create(seed, isIdle: _ => false);
            HashSet<uint> players = [];
            // A trap counts only when the trapped player is among those whose bubbles made the
            // burst. The set counts a player once in a match, so the average below is a share of
            // 800 players, of whom at most 5 percent may be caught.
            match.Core.Events.RegisterEventCallback<InBubbledEventData>(trap =>
                players.UnionWith(trap.BurstInvokePlayers.Where(uid => uid == trap.TargetPlayer.UID)));
            while (match.Core.CurrentTime < 10)
                match.Update(TestMatch.Tick);
            soaked += players.Count;
        }
        Assert.InRange(soaked / (4f * Matches), 0, 0.05f);
    }

    [Fact]
    public void It_beats_a_team_that_stands_still()
    {
        const int Matches = 200;
        var wins = Enumerable.Range(0, Matches).AsParallel().Count(seed =>
        {
            using var match = Create(seed, isIdle: team => team == 0);
            while (!match.IsOver)
                match.Update(TestMatch.Tick);
            // A draw or a missing score counts as no win.
            return match.Core.TryGetScoreInfo(out var score) && score!.GetTeamScore(1) > score.GetTeamScore(0);
        });
        Assert.InRange(wins, 0.9 * Matches, Matches);
    }

    [Fact]
    public void It_soon_attacks_a_rival_who_stands_still()
    {
        const int Matches = 100;
        var attacked = Enumerable.Range(0, Matches).AsParallel().Count(seed =>
        {
            using var match = Create(seed, isIdle: team => team == 0);
            while (match.Core.PlayTime < 30)
            {
                match.Update(TestMatch.Tick);
                // The idle team places nothing, so a bubble within three cells of one of its
                // players comes from the attackers.
                if (match.Core.GetAllBubbles().Any(bubble => match.Core.Players.Exists(player =>
                    player.Team == 0 && Vector2.Distance(player.Position, bubble.Coordinate.Center) <= 3)))
                    return true;
            }
            return false;
        });
        Assert.InRange(attacked, 0.8 * Matches, Matches);
    }

    [Theory]
    [InlineData(EMapSurfaceType.kNormal)]
    [InlineData(EMapSurfaceType.kIce)]
    public void It_never_stands_about_for_long(EMapSurfaceType surface)
    {
        const float Longest = 3;
        var match = TestMatch.On("""
            .............
            .............
            ......A......
            .............
            .............
            """);
        foreach (var tile in match.Core.Tiles)
            tile.Surface = surface;
        _ = new AIView(match.Core, match['A'], 1, 0, level: 1);
        var (place, since) = (match['A'].Position, 0f);
        while (match.Core.PlayTime < 120)
        {
            match.Run(TestMatch.Tick);
            // The clock starts again when A is more than 0.3 away from the stored place, and also
            // while a bubble lies on the board, since waiting for a burst is not idling.
            if (Vector2.Distance(match['A'].Position, place) > 0.3f || match.Core.GetAllBubbles().Any())
                (place, since) = (match['A'].Position, match.Core.PlayTime);
            Assert.True(match.Core.PlayTime - since < Longest, $"{match}, {match.Core.PlayTime} s");
        }
    }

    /// <summary>Counts how often a player turns back three times in a row, each time within a second.</summary>
    [Fact]
    public void It_seldom_walks_to_and_fro_between_two_cells()
    {
        const int Matches = 100, Minutes = 1;
        var count = Enumerable.Range(0, Matches).AsParallel().Sum(seed =>
        {
            using var match = Create(seed, isIdle: _ => false);
            var ways = match.Core.Players.ToDictionary(player => player, _ => new List<(StCellCoord Cell, float Time)>());
            while (match.Core.PlayTime < 60 * Minutes)
            {
                match.Update(TestMatch.Tick);
                foreach (var (player, way) in ways)
                {
                    if (way.Count == 0 || way[^1].Cell != player.TargetCoord)
                        way.Add((player.TargetCoord, match.Core.PlayTime));
                }
            }
            // Entries are added only when the cell changes, so five entries X, Y, X, Y, X mean
            // three turns. They count when the fifth comes less than 3 seconds after the first,
            // and a sixth entry Y can count once more. A way with fewer than five entries gives an
            // empty range.
            return ways.Values.Sum(way => Enumerable.Range(4, Math.Max(0, way.Count - 4)).Count(i => way[i].Time < way[i - 4].Time + 3
                && way[i].Cell == way[i - 2].Cell && way[i - 1].Cell == way[i - 3].Cell && way[i - 2].Cell == way[i - 4].Cell));
        });
        Assert.InRange(count / (4f * Matches * Minutes), 0, 1);
    }

    [Fact]
    public void It_takes_the_crown_from_a_weak_king()
    {
        const int Matches = 40;
        const uint Newcomer = 2, Gentlest = 901;
        TestTables.Load();
        var (crowns, trapped, popped) = (0, 0, 0);
        Parallel.For(0, Matches, seed =>
        {
            using var match = new LocalMatch(new()
            {
                Mode = GameMode.GM_JUGGERNAUT,
                MapID = seed % 2 == 0 ? 9 : 15,
                Seed = (ulong)seed,
                Players =
                [
                    .. Enumerable.Range(0, 6).Select(i =>
                        new MatchPlayer(i + 1, i) { AI = new(1, 0, i > 0 ? Gentlest : Newcomer) }),
                ],
            });
            var king = match.Core.CurrentRezozeroPlayerUID;
            match.Core.Events.RegisterEventCallback<InBubbledEventData>(trap => Count(ref trapped, trap.TargetPlayer.UID));
            match.Core.Events.RegisterEventCallback<PlayerDeathEventData>(death => Count(ref popped, death.DeadPlayer.UID));
            while (!match.IsOver)
            {
                match.Update(TestMatch.Tick);
                // The new holder is stored even when no such player exists, but only an existing
                // player adds a crown. This comes after Update, so the callbacks still see the old
                // king while a death that costs the crown is reported.
                if (match.Core.CurrentRezozeroPlayerUID != king && match.Core.GetPlayerByUID(king = match.Core.CurrentRezozeroPlayerUID) != null)
                    Interlocked.Increment(ref crowns);
            }

            // Counts only what happens to player 0 while that player is king. The matches run in
            // parallel and share the counters, hence Interlocked.
            void Count(ref int count, uint player)
            {
                if (player == 0 && king == 0)
                    Interlocked.Increment(ref count);
            }
        });
        Assert.InRange(crowns / (float)Matches, 8, 15);
        Assert.InRange(popped / (float)trapped, 0.8f, 1);
    }

    private static LocalMatch Create(int seed, Func<int, bool> isIdle)
    {
        TestTables.Load();
        // Seats alternate between teams 0 and 1. The first number of each player runs from 1 to 12
        // and starts over: seed 10 gives 11, 12, 1 and 2.
        return new(new()
        {
            Mode = GameMode.GM_21_STANDARD_2V2,
            MapID = Maps[seed % Maps.Length],
            Seed = (ulong)seed,
            Players = [.. Enumerable.Range(0, 4).Select(i => new MatchPlayer((seed + i) % 12 + 1, i % 2) { AI = isIdle(i % 2) ? null : new(1, 0, 1) })],
        });
    }
}
