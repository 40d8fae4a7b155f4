/*
 * Plays one simulated match with random input and reports how much faster than real time it runs
 * and how much it allocates in a tick. Run loads the tables first, since the constructor reads
 * them, then hands PlayMinute to the Report helpers. Their calls share one _core and one _input,
 * so a simulated minute goes on from the board and the random sequence that the last one left.
 */
using System.Text.Json;
using System.Text.Json.Nodes;
using Kiv.Common;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables;
using Kiv.Tables.Match;

namespace Kiv.Bench;

/// <summary>Measures a match of sixteen players who run, place bubbles, are popped and come back, on a board of 15 x 13 cells.</summary>
internal sealed class MatchBench
{
    private const int Players = 16;
    private const int Columns = 15;
    private const int Rows = 13;
    private const float Tick = 1 / 60f;
    private const int TicksPerRun = 60 * 60;

    private readonly SingleGameCore _core = new(new SimEnvironment(1));
    private readonly SimRandom _input = new(2);

    private MatchBench()
    {
        _core.LoadMap(CreateMap(), InGameConfigTable.Get()!);
        _core.Initialize(GameCore.StInitializerConfigure.Default with { GameDuration = 180 });
        for (int i = 0; i < Players; i++)
        {
            // Uses the even columns of rows 0 and 12: i = 9 gives column 2, row 12. CreateMap
            // leaves cells with two even coordinates free, so both must change together.
            var player = _core.CreatePlayerAt<SinglePlayerRole>(new GameCore.StPlayerCreationConfig
            {
                UID = (uint)(i + 1),
                Team = i % 4,
                StartingCoordinate = new StCellCoord(i % 8 * 2, i / 8 * 12),
                CharacterType = 1,
                MaxHP = 1,
                InitialHP = 1,
                EscapedHP = 1,
                AsStartWithNeutralState = true,
            });
            player.Power = 3;
            player.BubbleLevel = 3;
            player.CanKick = true;
        }
        _core.Start(0);
    }

    [Bench("match")]
    private static void Run(Report report)
    {
        GameTables.Load(FolderTextSource.OfProject());

        var match = new MatchBench();
        double milliseconds = Report.MedianMs(41, match.PlayMinute);
        // A run covers 60,000 ms of game time, so a median of 100 ms gives a factor of 600.
        report.Add("match.realtime_factor", TicksPerRun * Tick * 1000 / milliseconds, "x");
        report.Add("match.alloc_bytes", Report.AllocatedBytes(3, match.PlayMinute) / TicksPerRun, "bytes/tick");
    }

    /// <summary>A map with rocks on every second cell and boxes between them.</summary>
    internal static JsonElement CreateMap()
    {
        var tiles = new JsonArray();
        for (int i = 0; i < Columns * Rows; i++)
        {
            int x = i % Columns;
            int y = i / Columns;
            // Cells with one odd coordinate get a box only in rows 2 to 10 and only if x + y isn't
            // a multiple of 3: (3, 2) gets one, (1, 2) stays free.
            string? key = (x % 2, y % 2) switch
            {
                (1, 1) => "rock",
                (0, 0) => null,
                _ => y is > 1 and < 11 && (x + y) % 3 != 0 ? "box" : null,
            };
            var tile = new JsonObject { ["visual"] = i % 2 == 0 ? "floor_a" : "floor_b", ["starting"] = key == null };
            if (key != null)
                tile["objects"] = new JsonArray(new JsonObject { ["key"] = key });
            tiles.Add(tile);
        }
        return JsonSerializer.SerializeToElement(new JsonObject
        {
            ["rows"] = Rows, ["cols"] = Columns, ["theme"] = "forest", ["tiles"] = tiles,
        });
    }

    private void PlayMinute()
    {
        for (int tick = 0; tick < TicksPerRun; tick++)
        {
            // One player is picked in each tick. If it is dead, it comes back with a chance of 1
            // in 8, so after 16 x 8 = 128 ticks on average; otherwise it goes on to the input
            // below.
            var player = _core.Players[_input.Next(Players)];
            if (player.State is Player.PlayerDeadState && _input.Next(8) == 0)
                _core.RespawnPlayer(player);
            else if (_input.Next(3) == 0)
                _core.Events.SendEvent(new UserMoveInputEventData(player.UID, true, _input.Next(4) * 90));
            else if (_input.Next(4) == 0)
                _core.Events.SendEvent(new UserBubbleButtonDownEventData(player.UID));
            _core.Update(Tick);
        }
    }
}
