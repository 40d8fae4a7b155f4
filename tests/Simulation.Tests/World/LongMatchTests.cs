/*
 * Feeds random moves and bubbles to four players on each of the 18 maps and looks at the board
 * three times per second of game time. The map's ID seeds both the match and the input, so a
 * failing map fails again in the same tick. Check compares what tiles, objects and players say
 * about each other.
 */
using Kiv.Protocol;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
using Xunit;

namespace Kiv.Simulation.Tests.World;

/// <summary>Tests whole matches on the game's maps, in which players act at random.</summary>
public class LongMatchTests
{
    /// <summary>
    /// Game time, not real time: at 60 ticks per second this makes 3600 updates.
    /// </summary>
    private const int Seconds = 60;

    public static TheoryData<int> Maps => [.. Enumerable.Range(1, 18)];

    [Theory]
    [MemberData(nameof(Maps))]
    public void The_board_stays_whole(int mapId)
    {
        TestTables.Load();
        const int Count = 4;
        // Log throws, so anything the match reports as a problem ends the test instead of going
        // unnoticed.
        using var match = new LocalMatch(new LocalMatchSettings
        {
            Mode = GameMode.GM_STANDARD,
            MapID = mapId,
            Seed = (ulong)mapId,
            Players = [.. Enumerable.Range(0, Count).Select(i => new MatchPlayer(i % 4 + 1, i % 2))],
            Log = (message, error) => throw new InvalidOperationException(message, error),
        });
        // A generator apart from the match's own, so that choosing input doesn't shift the match's
        // random numbers.
        var input = new SimRandom((ulong)mapId);
        for (int tick = 0; tick < Seconds * 60; tick++)
        {
            var player = match.Core.Players[input.Next(Count)];
            // One tick in four, on average, turns the chosen player to an angle from 0 to 350 in
            // steps of 10.
            if (input.Next(4) == 0)
                match.Core.Events.SendEvent(new UserMoveInputEventData(player.UID, true, input.Next(36) * 10));
            if (input.Next(10) == 0)
                match.Core.Events.SendEvent(new UserBubbleButtonDownEventData(player.UID));
            // The first half is played without kicks and throws. Later each player gets both when
            // first chosen, and the values are written again each time in case the match has
            // changed them.
            player.CanKick = player.CanThrow = tick > Seconds * 30;
            match.Update(1 / 60f);
            if (tick % 20 == 0)
                Check(match.Core);
        }
    }

    private static void Check(GameCore core)
    {
        foreach (var tile in core.AllTiles)
        {
            foreach (var tileObject in tile.ObjectCaches)
            {
                Assert.Equal(tile.Coordinate, tileObject.Coordinate);
                // Finds the same instance by its UID. Two objects with one UID, or one missing
                // from the index, would fail here.
                Assert.Same(tileObject, core.GetTileObject<TileObjectBase>(tileObject.UID));
            }
        }
        foreach (var player in core.Players)
        {
            var tile = core.TileAt(player.TargetCoord);
            Assert.NotNull(tile);
            // Dead players and those in the air may be over a closed tile. For the others, the
            // cell they are heading for must be open on the ground.
            Assert.True(
                player.State is Player.PlayerDeadState || player.InTheAir || tile.CanMoveThrough(inTheAir: false),
                $"{player} stands in a wall\n{BoardText.Draw(core)}");
            Assert.InRange(player.UsedBubbleCount, 0, 20);
        }
    }
}
