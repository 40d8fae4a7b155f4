/*
 * Looks for shared state between matches in three ways: matches on several threads must give the
 * same hashes as one played alone, reflection searches the simulation for static fields that can
 * change, and two equal matches are stepped side by side. The first and third rely on StateHash,
 * taken after each tick, so a difference shows up in the tick in which it arises. Randomness must
 * come only from the seeds.
 */
using System.Collections;
using System.Reflection;
using System.Runtime.CompilerServices;
using Kiv.Common;
using Kiv.Protocol;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
using Xunit;

namespace Kiv.Simulation.Tests.World;

/// <summary>Tests that matches share nothing. So several can run at the same time, and each can be repeated exactly.</summary>
public class MatchIsolationTests
{
    /// <summary>
    /// The letters are the players' starting cells. Play draws its players from the same four
    /// letters, so the two have to be changed together.
    /// </summary>
    private const string Board = """
        A.+..=.B
        .#.#+#.#
        ..++.++.
        =#.#.#+#
        C.+.*..D
        """;

    [Fact]
    public void Matches_on_several_threads_run_as_alone()
    {
        ulong[] alone = Play(seed: 7);
        var together = new ulong[4][];
        // The first match repeats seed 7 next to three others with seeds 101 to 103.
        Parallel.For(0, together.Length, i => together[i] = Play(seed: i == 0 ? 7u : 100u + (uint)i));

        Assert.Equal(alone, together[0]);
        // Guards the check above: if the hashes didn't depend on the seed, that check would pass
        // without proving anything.
        Assert.NotEqual(alone, together[1]);
    }

    [Fact]
    public void Only_the_bus_on_screen_is_a_static_that_changes()
    {
        // Constants are left out, and readonly fields count only if their type is a collection
        // that can change. Compiler-generated types are skipped, but the backing field of an
        // automatic property sits in an ordinary type and is found. A new changeable static
        // therefore fails this test.
        var changing =
            from type in typeof(GameCore).Assembly.GetTypes()
            where !type.IsDefined(typeof(CompilerGeneratedAttribute))
            from field in type.GetFields(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
            where !field.IsLiteral && (!field.IsInitOnly || IsChangeable(field.FieldType))
            // Matches don't read these settings, which are about the connection to the server.
            where type != typeof(GameConfig)
            select $"{type.Name}.{field.Name}";
        Assert.Equal(["EventManager.<Instance>k__BackingField"], changing);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(5)]
    public void Matches_of_casting_bots_can_be_played_again(int firstCharacter)
    {
        TestTables.Load();
        using LocalMatch first = Start(), second = Start();
        var casts = 0;
        // Counting in the first match is enough, because the second has to match it in every tick.
        first.Core.Events.RegisterEventCallback<SkillStateChangeEventData>(change =>
            casts += change.ToStateType == ESkillStateType.kCast ? 1 : 0);
        for (var tick = 0; tick < 60 * 60; tick++)
        {
            first.Update(1 / 60f);
            second.Update(1 / 60f);
            if (StateHash.Of(first.Core) != StateHash.Of(second.Core))
                Assert.Fail($"The matches differ from tick {tick} on.");
        }
        // Without enough casts, the test would say little about skills.
        Assert.True(casts > 4, $"{casts} skills were used.");

        // Called twice with the same settings and seed. The eight bots take characters 1 to 8 or 5
        // to 12, so the two cases together cover 1 to 12.
        LocalMatch Start() => new(new()
        {
            Mode = GameMode.GM_STANDARD,
            MapID = 4,
            Seed = 11,
            Players = [.. Enumerable.Range(0, 8).Select(i => new MatchPlayer(firstCharacter + i, i % 2) { AI = new(1, 0, 8) })],
            Log = (message, error) => throw new InvalidOperationException(message, error),
        });
    }

    /// <summary>
    /// A readonly List or Dictionary counts as changeable. Strings are enumerable too and need
    /// their own exception, while arrays and the Frozen collections are let through.
    /// </summary>
    private static bool IsChangeable(Type type) =>
        !type.IsArray && !type.Name.StartsWith("Frozen") && typeof(IEnumerable).IsAssignableFrom(type) && type != typeof(string);

    /// <summary>Plays with four players who walk, place bubbles and trap each other at random.</summary>
    private static ulong[] Play(uint seed)
    {
        var match = TestMatch.On(Board, teams: "AB CD", seed);
        var input = new SimRandom(seed);
        // One hash for each of the 1800 ticks, so the comparison covers the whole course of the
        // match and not just its end.
        var hashes = new ulong[60 * 30];
        for (int tick = 0; tick < hashes.Length; tick++)
        {
            char player = "ABCD"[input.Next(4)];
            if (input.Next(12) == 0)
                match.Hold(player, (EDirectionType)(1 + input.Next(4)));
            if (input.Next(40) == 0)
                match.PressBubble(player);
            match.Run(TestMatch.Tick);
            hashes[tick] = StateHash.Of(match.Core);
        }
        return hashes;
    }
}
