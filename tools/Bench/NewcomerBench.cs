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
            foreach (var (label, form, isFirst) in new[] { ("first", 0, true), ("form_0", 0, false), ("form_3", 3, false) })
            {
                var successes = Enumerable.Range(0, Matches).AsParallel()
                    .Select(i => Play(mode, maps[i % maps.Length], players, teams, form, isFirst, (ulong)i + 1));
                report.Add($"newcomer.{name.Replace(' ', '_')}.{label}", 100 * successes.Average(), "% of the other sides beaten");
            }
        }
    }

    /// <summary>
    /// Plays first matches of a newcomer who plays, and of one who stands still. The team should need the newcomer, and no computer player should
    /// stand still for long.
    /// </summary>
    [Bench("first")]
    private static void PlayFirstMatches(Report report)
    {
        Tournament.LoadTables();
        foreach (var (name, mode, players, teams, maps) in BotsBench.Modes.Where(mode => mode.Players > 2))
        {
            foreach (var (label, acts) in new[] { ("plays", Acts), ("still", 0) })
            {
                var played = Tournament.Play(
                    Matches / 2, i => CreateFirst(mode, maps[i % maps.Length], players, teams, (ulong)i + 1), match => Hold(match, acts));
                Console.WriteLine($"{name}, {label}: {played}");
            }
        }
    }

    internal static LocalMatchSettings CreateFirst(GameMode mode, int map, int players, int teams, ulong seed)
    {
        var (rivals, mates) = Bots.LevelsAtForm(0);
        var settings = BotsBench.Create(mode, map, players, teams, player => player == 0 ? OwnLevel : teams > 0 && player % teams == 0 ? mates : rivals, seed);
        return Arrange(settings, teams, rivals, isFirst: true);
    }

    /// <summary>The newcomer plays against rivals of this level.</summary>
    internal static LocalMatchSettings Create(GameMode mode, int map, int players, int teams, int rivals, ulong seed) =>
        Arrange(BotsBench.Create(mode, map, players, teams, player => player == 0 ? OwnLevel : rivals, seed), teams, rivals, isFirst: false);

    internal static void Hold(LocalMatch match, int acts = Acts) =>
        ((AIView)match.Core.AIViews[0]).IsActive = match.Core.CurrentTime % (Acts + Hesitates) < acts;

    /// <summary>
    /// Lets the team-mates help the newcomer in a first match, gentle rivals give way, and all keep a match between two teams close, as the server
    /// does.
    /// </summary>
    internal static LocalMatchSettings Arrange(LocalMatchSettings settings, int teams, int rivals, bool isFirst) => settings with
    {
        Players =
        [
            .. settings.Players.Select((player, i) => i == 0 || player.AI is not { } brain ? player : player with
            {
                AI = (teams == 0 || i % teams != 0 ? brain with { WeakRival = rivals == Bots.GentleRival ? 0 : null }
                    : isFirst ? brain with { Level = Bots.Helper, Beginner = 0 } : brain) with { KeepsClose = teams == 2 },
            }),
        ],
    };

    private static double Play(GameMode mode, int map, int players, int teams, int form, bool isFirst, ulong seed)
    {
        var (rivals, mates) = Bots.LevelsAtForm(form);
        var settings = BotsBench.Create(mode, map, players, teams, player => player == 0 ? OwnLevel : teams > 0 && player % teams == 0 ? mates : rivals, seed);
        using var match = new LocalMatch(Arrange(settings, teams, rivals, isFirst));
        while (!match.IsOver)
        {
            ((AIView)match.Core.AIViews[0]).IsActive = match.Core.CurrentTime % (Acts + Hesitates) < Acts;
            match.Update(1 / 60f);
        }
        var me = match.Ranks.First(rank => rank.Player.UID == 0);
        var others = match.Ranks.Where(rank => rank.Player.Team != me.Player.Team).DistinctBy(rank => rank.Player.Team).ToList();
        return me.Outcome == MatchOutcome.Draw ? 0.5
            : others.Count == 0 || mode == GameMode.GM_21_ZOMBIE ? me.Outcome == MatchOutcome.Win ? 1 : 0
            : others.Average(other => other.Place > me.Place ? 1 : 0);
    }
}
