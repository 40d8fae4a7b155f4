using Kiv.Protocol;
using Kiv.Simulation.Referee;

namespace Kiv.Bench;

/// <summary>How fast computer players think, and how good their matches are.</summary>
internal static class BotsBench
{
    [Bench("bots")]
    private static void Run(Report report)
    {
        Tournament.LoadTables();
        var settings = Create(GameMode.GM_21_INDIV_SURVIVAL_16, 5, 16, teams: 0, _ => 10, 1);
        report.Add("bots.realtime_factor", 60_000 / Report.MedianMs(9, () => PlayMinute(settings)), "x");
    }

    [Bench("tournament")]
    private static void Measure(Report report)
    {
        Tournament.LoadTables();
        Console.WriteLine("duel 10 against 1:  " + Tournament.Play(100, i => Create(GameMode.GM_STANDARD_1V1, 1, 2, 2, p => p == 0 ? 10 : 1, (ulong)i)));
        Console.WriteLine("3 against 3, equal: " + Tournament.Play(100, i => Create(GameMode.GM_21_STANDARD_3V3, 3, 6, 2, _ => 5, (ulong)i)));
    }

    internal static LocalMatchSettings Create(GameMode mode, int map, int players, int teams, Func<int, int> levelOf, ulong seed) => new()
    {
        Mode = mode,
        MapID = map,
        Seed = seed,
        Players =
        [
            .. Enumerable.Range(0, players).Select(i => new MatchPlayer(i % 4 + 1, teams > 0 ? i % teams : i)
            {
                AI = new(1, 0, (uint)levelOf(i)),
            }),
        ],
    };

    private static void PlayMinute(LocalMatchSettings settings)
    {
        using var match = new LocalMatch(settings);
        for (var tick = 0; tick < 3600; tick++)
            match.Update(1 / 60f);
    }
}
