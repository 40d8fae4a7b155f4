using Kiv.Protocol;
using Kiv.Server;
using Kiv.Simulation.Bots;
using Kiv.Simulation.Referee;

namespace Kiv.Bench;

/// <summary>
/// Measures how a clumsy new player does in each mode against the computer players that the server chooses: in a first
/// match, after many losses, and at an average form.
/// </summary>
internal static class NewcomerBench
{
    private const int Matches = 80, OwnLevel = 2;

    /// <summary>The new player moves for four seconds, and then looks for the right key for one second.</summary>
    private const int Acts = 4, Hesitates = 1;

    [Bench("newcomer")]
    private static void Run(Report report)
    {
        Tournament.LoadTables();
        foreach (var (name, mode, players, teams, maps) in BotsBench.Modes)
        {
            foreach (var (label, form, isFirst) in new[] { ("first", 0, true), ("form_0", 0, false), ("form_4", 4, false) })
            {
                var successes = Enumerable.Range(0, Matches).AsParallel()
                    .Select(i => Play(mode, maps[i % maps.Length], players, teams, form, isFirst, (ulong)i + 1));
                report.Add($"newcomer.{name.Replace(' ', '_')}.{label}", 100 * successes.Average(), "% of the other sides beaten");
            }
        }
    }

    /// <summary>
    /// Plays the first match of each kind of new player. The team should need the newcomer, both sides should score, and no computer player
    /// should stand still for long.
    /// </summary>
    [Bench("first")]
    private static void PlayFirstMatches(Report report)
    {
        Tournament.LoadTables();
        foreach (var (name, mode, players, teams, maps) in BotsBench.ChosenModes.Where(static mode => mode.Players > 2))
        {
            foreach (var (label, level, acts) in RowBench.Players)
            {
                var played = Tournament.Play(
                    Matches / 2, i => Create(mode, maps[i % maps.Length], players, teams, level, form: 0, isFirst: true, (ulong)i + 1), match =>
                    {
                        // The computer players do for this player what they do for people.
                        match.Core.Players[0].SetAIPattern(isAI: false, 0, 0, 0);
                        Hold(match, acts);
                    });
                Console.WriteLine(played.Describe($"{name}, {label}"));
            }
        }
    }

    internal static LocalMatchSettings CreateFirst(GameMode mode, int map, int players, int teams, ulong seed) =>
        Create(mode, map, players, teams, OwnLevel, form: 0, isFirst: true, seed);

    /// <summary>The first player plays at the level of their own, and the others as the server chooses at this form.</summary>
    internal static LocalMatchSettings Create(GameMode mode, int map, int players, int teams, int own, int form, bool isFirst, ulong seed)
    {
        var settings = BotsBench.Create(mode, map, players, teams, player => player == 0 ? own : Bots.LevelAtForm(form), seed);
        return !isFirst || mode == GameMode.GM_21_ZOMBIE ? settings : settings with
        {
            Players =
            [
                .. settings.Players.Select((player, i) =>
                    i == 0 ? player : player with
                {
                    AI = new(1, 0, teams > 0 && i % teams == 0 ? (uint)Bots.HelperAtForm(form) : player.AI!.Value.Level) { Beginner = 0 },
                }),
            ],
        };
    }

    internal static void Hold(LocalMatch match, int acts = Acts) =>
        ((AIView)match.Core.AIViews[0]).IsActive = match.Core.CurrentTime % (Acts + Hesitates) < acts;

    private static double Play(GameMode mode, int map, int players, int teams, int form, bool isFirst, ulong seed)
    {
        using var match = new LocalMatch(Create(mode, map, players, teams, OwnLevel, form, isFirst, seed));
        while (!match.IsOver)
        {
            Hold(match);
            match.Update(1 / 60f);
        }
        var me = match.Ranks.First(rank => rank.Player.UID == 0);
        var others = match.Ranks.Where(rank => rank.Player.Team != me.Player.Team).DistinctBy(rank => rank.Player.Team).ToList();
        return me.Outcome == MatchOutcome.Draw ? 0.5
            : others.Count == 0 || mode == GameMode.GM_21_ZOMBIE ? me.Outcome == MatchOutcome.Win ? 1 : 0
            : others.Average(other => other.Place > me.Place ? 1 : 0);
    }
}
