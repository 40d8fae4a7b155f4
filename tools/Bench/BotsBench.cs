/*
 * Plays local matches between computer players and reports how fast they run, how strong the
 * levels are, and how each mode and map goes. The methods marked with Bench are the entry points.
 * They load the tables first, because settings and matches need them, and then build their
 * settings with Create. Tournament.Play runs most matches, but MeasureTag steps its own to see who
 * is caught and when. Seeds count up from 1, so each run gets the same matches. Other benchmarks
 * use Modes and Create too.
 */
using Kiv.Protocol;
using Kiv.Simulation.Events;
using Kiv.Simulation.Referee;
using Kiv.Tables.Match;

namespace Kiv.Bench;

/// <summary>Measures how fast computer players think, and how good their matches are.</summary>
internal static class BotsBench
{
    /// <summary>
    /// Must stand above Modes: static fields are set in the order of the text, so Modes would
    /// otherwise hold null for the duel. Measure picks with i % 3, which needs at least three maps
    /// here.
    /// </summary>
    private static readonly int[] DuelMaps = [1, 7, 13];

    /// <summary>
    /// All modes of local matches, with the number of players, the number of teams (0 if everybody plays alone), and the maps.
    /// </summary>
    internal static readonly (string Name, GameMode Mode, int Players, int Teams, int[] Maps)[] Modes =
    [
        ("duel", GameMode.GM_STANDARD_1V1, 2, 2, DuelMaps),
        ("splash 2-2", GameMode.GM_21_STANDARD_2V2, 4, 2, [1, 2, 7, 13, 14, 22]),
        ("splash 3-3", GameMode.GM_21_STANDARD_3V3, 6, 2, [3, 8, 24]),
        ("splash 4-4", GameMode.GM_STANDARD, 8, 2, [4, 10]),
        ("free for all 4", GameMode.GM_SCORING_INDIV, 4, 0, [2, 6, 14]),
        ("free for all 8", GameMode.GM_SCORING_INDIV, 8, 0, [9, 15, 25]),
        ("last team 3-3", GameMode.GM_21_TEAM_ELIMINATION_3V3, 6, 2, [8, 3]),
        ("last team 4-4", GameMode.GM_21_CLASSIC_4V4, 8, 2, [10, 4]),
        ("bounty 3-3", GameMode.GM_21_BOUNTY_3V3, 6, 2, [3, 24, 8]),
        ("bounty 4-4", GameMode.GM_21_BOUNTY_4V4, 8, 2, [10, 11]),
        ("pearls 8", GameMode.GM_21_INDIV_EAT_DUMPLING, 8, 0, [9, 15]),
        ("pearls 4-4", GameMode.GM_21_TEAM_EAT_DUMPLING, 8, 2, [11, 30]),
        ("acorn 3-3", GameMode.GM_21_TEAM_MOVE_DUMPLING_3V3, 6, 2, [4, 26]),
        ("acorn 4-4", GameMode.GM_21_TEAM_MOVE_DUMPLING, 8, 2, [4, 26]),
        ("ball 4-4", GameMode.GM_21_TEAM_RUGBY_4V4, 8, 2, [16, 27]),
        ("sandbars 4-4", GameMode.GM_SCORING_TEAM, 8, 2, [11, 30]),
        ("tag 12", GameMode.GM_21_ZOMBIE, 12, 0, [17, 23]),
        ("pearls 2-2", GameMode.GM_CLOVER, 4, 2, [2, 14]),
        ("acorn 2-2", GameMode.GM_FLAG, 4, 2, [4, 26]),
        ("moles 2-2", GameMode.GM_ZOREVURO, 4, 2, [19, 29]),
        ("hold out 2", GameMode.GM_ZOREVURO_COOP, 2, 1, [19, 29]),
        ("worms 2-2", GameMode.GM_WORM, 4, 2, [20, 31]),
        ("king 6", GameMode.GM_JUGGERNAUT, 6, 0, [9, 15, 25]),
        ("lives 3-3", GameMode.GM_21_ELIMINATION_3V3, 6, 2, [21, 28]),
        ("survival 16", GameMode.GM_21_INDIV_SURVIVAL_16, 16, 0, [5, 18]),
        ("survival 8 pairs", GameMode.GM_SURVIVAL_TEAM, 16, 8, [12, 5, 18]),
    ];

    /// <summary>The modes whose names contain a word of KIV_MODES, such as "splash,duel". Without it, all modes.</summary>
    internal static IEnumerable<(string Name, GameMode Mode, int Players, int Teams, int[] Maps)> ChosenModes =>
        Modes.Where(static mode => (Environment.GetEnvironmentVariable("KIV_MODES")?.Split(',') ?? [""]).Any(mode.Name.Contains));

    /// <summary>The number of matches of each kind: KIV_SEEDS, or else the usual one.</summary>
    internal static int SeedsOr(int usual) => int.TryParse(Environment.GetEnvironmentVariable("KIV_SEEDS"), out var seeds) ? seeds : usual;

    [Bench("bots")]
    private static void Run(Report report)
    {
        Tournament.LoadTables();
        // The same match with the same seed is played each time, so that the times can be
        // compared.
        var settings = Create(GameMode.GM_21_INDIV_SURVIVAL_16, 5, 16, teams: 0, _ => 10, 1);
        // Warms up first: after some seconds the runtime replaces precompiled code by faster code, as on a server that runs for long.
        Report.MedianMs(25, () => PlayMinute(settings));
        // A minute of play is 60,000 ms. If computing it takes 500 ms, the factor is 120.
        report.Add("bots.realtime_factor", 60_000 / Report.MedianMs(9, () => PlayMinute(settings)), "x");
    }

    /// <summary>
    /// Plays each mode between computer players of one level. KIV_LEVELS=1,5,10 plays them at each of these levels.
    /// </summary>
    [Bench("tournament")]
    private static void Measure(Report report)
    {
        Tournament.LoadTables();
        var matches = SeedsOr(200);
        Console.WriteLine(Tournament.Header);
        // Levels are parsed one at a time, so a wrong one throws only after those before it have
        // been played.
        foreach (var level in (Environment.GetEnvironmentVariable("KIV_LEVELS") ?? "5").Split(',').Select(int.Parse))
        {
            foreach (var (name, mode, players, teams, maps) in ChosenModes)
            {
                // Maps take turns, and the seed doesn't depend on the level, so each level meets
                // the same maps and seeds. With 200 matches on 6 maps, the first two maps get 34
                // matches and the others 33.
                var played = Tournament.Play(matches, i => Create(mode, maps[i % maps.Length], players, teams, _ => level, (ulong)i + 1));
                Console.WriteLine(played.Describe($"{name}, level {level}"));
            }
        }
        // Player 0 is the side whose wins are counted. FirstSideWins is a share, so 0.9 is
        // reported as 90 %.
        var duels = Tournament.Play(matches, i => Create(GameMode.GM_STANDARD_1V1, DuelMaps[i % 3], 2, 2, player => player == 0 ? 10 : 1, (ulong)i + 1));
        report.Add("bots.level_10_beats_1", 100 * duels.FirstSideWins, "%");
        duels = Tournament.Play(matches, i => CreateWithWanderer(DuelMaps[i % 3], (ulong)i + 1), Wander);
        report.Add("bots.level_1_beats_wanderer", 100 * duels.FirstSideWins, "%");
    }

    /// <summary>Plays every map in all its modes, with players of all levels. KIV_MAP=22 plays only that map.</summary>
    [Bench("boards")]
    private static void PlayBoards(Report report)
    {
        const int Matches = 24;
        Tournament.LoadTables();
        var (count, rest, chosen) = (0, 0f, Environment.GetEnvironmentVariable("KIV_MAP"));
        Console.WriteLine(Tournament.Header);
        foreach (var map in MapsTable.Get()!.Rows.Where(map => chosen == null || $"{map.ID}" == chosen))
        {
            foreach (var mode in map.EnableGameMode.Select(mode => GameModesTable.GetTableRow(mode)!))
            {
                // A map with fewer starting places than the mode has players gets a smaller match.
                var players = Math.Min(mode.PlayerCount, LocalMatch.CountStarts(map.ID));
                // A negative number of teams becomes 0, which means for Create that everybody
                // plays alone.
                var teams = Math.Max(0, mode.TeamCount);
                // Levels go round from 1 to 10: player 3 in match 9 gets 1 + 12 % 10 = 3. In 24
                // matches each place has had all ten levels.
                var played = Tournament.Play(Matches, i =>
                    Create((GameMode)mode.ID, map.ID, players, teams, player => 1 + (i + player) % 10, (ulong)i + 1));
                Console.WriteLine(played.Describe($"{map.JsonPath} {mode.ID}"));
                (count, rest) = (count + played.Matches, Math.Max(rest, played.LongestRest));
            }
        }
        report.Add("boards.matches", count, "without an exception");
        report.Add("boards.longest_rest", rest, "s that somebody who could walk stood still");
    }

    /// <summary>
    /// Measures how the matches of tag end on each map, for each kind of person among average computer players.
    /// </summary>
    [Bench("tag")]
    private static void MeasureTag(Report report)
    {
        // The counts below are printed as percentages, which is right only for 100 matches.
        const int Matches = 100, Others = 5;
        Tournament.LoadTables();
        foreach (var map in Modes.Single(mode => mode.Mode == GameMode.GM_21_ZOMBIE).Maps)
        {
            foreach (var person in Person.Chosen)
            {
                // Matches run in parallel, each with its own counters. They finish in any order,
                // which doesn't matter for the sorting and averages below.
                var matches = Enumerable.Range(1, Matches).AsParallel().Select(seed =>
                {
                    using var match = new LocalMatch(Create(GameMode.GM_21_ZOMBIE, map, 12, 0, player => player == 0 ? person.Level : Others, (ulong)seed));
                    var (core, me) = (match.Core, match.Core.Players[0]);
                    var (exits, escapes, hunters, first, caught) = (0, 0, 0, 0f, 0f);
                    core.Events.RegisterEventCallback<ZombieWarpStateChangedEventData>(_ => exits++);
                    core.Events.RegisterEventCallback<ZombieWarpPlayerEscapedEventData>(_ => escapes++);
                    while (!match.IsOver)
                    {
                        // Looks before each update. While there is at most one hunter, first
                        // follows the clock, so it ends up as the time of the first catch. In the
                        // same way, caught follows the clock until player 0 is a hunter. Somebody
                        // who is never caught gets nearly the whole length of the match.
                        hunters = core.Players.Count(player => player.HasZombiePolymorphBuff);
                        first = hunters <= 1 ? core.PlayTime : first;
                        caught = me.HasZombiePolymorphBuff ? caught : core.PlayTime;
                        person.Act(match);
                        match.Update(1 / 60f);
                    }
                    // Hunters have won if nobody escaped and the match still ended before its time
                    // was up.
                    return (Seconds: core.PlayTime, First: first, Caught: caught, HasExits: exits > 0, Escapes: escapes,
                        IsHunt: escapes == 0 && match.TimeLeft > 0, IsWon: match.Ranks.First(rank => rank.Player == me).Outcome == MatchOutcome.Win);
                }).ToList();
                // Once sorted, the entries at 10, 50 and 90 of 100 show an early, a middle and a
                // late end.
                var ends = matches.Select(match => match.Seconds).Order().ToList();
                Console.WriteLine($"map {map}, {person.Name}: ends after {ends[Matches / 10]:0}, {ends[Matches / 2]:0}, {ends[Matches * 9 / 10]:0} s, "
                    + $"first catch {matches.Average(match => match.First):0} s ({matches.Count(match => match.First > 30)} % after 30 s), "
                    + $"exits open {matches.Count(match => match.HasExits)} %, somebody escapes {matches.Count(match => match.Escapes > 0)} %, "
                    + $"{matches.Average(match => match.Escapes):0.0} escape, hunters win {matches.Count(match => match.IsHunt)} %, "
                    + $"the player is caught after {matches.Average(match => match.Caught):0} s and wins {matches.Count(match => match.IsWon)} %");
            }
        }
    }

    /// <summary>The second player has no AI. <see cref="Wander"/> moves them instead.</summary>
    private static LocalMatchSettings CreateWithWanderer(int map, ulong seed)
    {
        var settings = Create(GameMode.GM_STANDARD_1V1, map, 2, 2, _ => 1, seed);
        return settings with { Players = [settings.Players[0], settings.Players[1] with { AI = null }] };
    }

    /// <summary>
    /// Turns the second player four times a second. The direction depends on the match's clock, so it is the same in every run.
    /// </summary>
    private static void Wander(LocalMatch match)
    {
        var quarter = (uint)(match.Core.CurrentTime * 4);
        // The product wraps around at 32 bits, which scatters neighbouring quarters. Quarter 1
        // gives 2654435761, then 5 after % 7, 1 after % 4, and so the direction 90. Quarter 2
        // gives 180. Only 0, 90, 180 and 270 can come out.
        match.Core.Events.SendEvent(new UserMoveInputEventData(1, true, quarter * 2654435761 % 7 % 4 * 90));
    }

    /// <summary>
    /// Deals players to the teams in turn, with the same characters on each side: six players in
    /// two teams get characters 1, 1, 2, 2, 3, 3 and teams 0, 1, 0, 1, 0, 1. With 0 teams each
    /// player is a team of their own, and characters 1 to 4 repeat. The log throws, so that a
    /// message from a match is an error and can't go unnoticed.
    /// </summary>
    internal static LocalMatchSettings Create(GameMode mode, int map, int players, int teams, Func<int, int> levelOf, ulong seed) => new()
    {
        Mode = mode,
        MapID = map,
        Seed = seed,
        Log = (message, error) => throw new InvalidOperationException(message, error),
        Players =
        [
            .. Enumerable.Range(0, players).Select(i => new MatchPlayer((teams > 0 ? i / teams : i) % 4 + 1, teams > 0 ? i % teams : i)
            {
                AI = new(1, 0, (uint)levelOf(i)),
            }),
        ],
    };

    private static void PlayMinute(LocalMatchSettings settings)
    {
        using var match = new LocalMatch(settings);
        // 3600 ticks of 1/60 s are one minute. The loop doesn't ask whether the match is over, so
        // each run makes the same number of updates.
        for (var tick = 0; tick < 3600; tick++)
            match.Update(1 / 60f);
    }
}
