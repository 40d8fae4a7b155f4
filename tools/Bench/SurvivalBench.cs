using Kiv.Protocol;
using Kiv.Simulation.Events;
using Kiv.Simulation.Referee;

namespace Kiv.Bench;

/// <summary>
/// Measures how players go out in survival, where one person plays against computer players: by pops or by the tide. The person counts as one for
/// the match, so the tide doesn't wait after they are out.
/// </summary>
internal static class SurvivalBench
{
    private const int Matches = 40;

    [Bench("survival")]
    private static void Run(Report report)
    {
        Tournament.LoadTables();
        var (name, mode, players, teams, maps) = BotsBench.Modes.Single(mode => mode.Mode == GameMode.GM_21_INDIV_SURVIVAL_16);
        foreach (var level in new[] { Server.Bots.GentleRival, 2, 4 })
        {
            var ends = Enumerable.Range(0, Matches).AsParallel().Select(i =>
                Play(NewcomerBench.Create(mode, maps[i % maps.Length], players, teams, level, (ulong)i + 1))).ToList();
            Console.WriteLine($"{name}, level {level}: {ends.Average(end => end.Popped):0.0} popped, {ends.Average(end => end.Drowned):0.0} drowned, "
                + $"{ends.Count(end => end.EndsWithPop)} of {Matches} matches end with a pop, {ends.Average(end => end.Seconds):0} s, the person is out after "
                + $"{ends.Average(end => end.PersonOut ?? end.Seconds):0} s on place {ends.Average(end => end.Place):0.0}, the winner popped "
                + $"{ends.Average(end => end.WinnerPops):0.0}, {ends.Count(end => end.IsDraw)} draws");
        }
    }

    private static End Play(LocalMatchSettings settings)
    {
        using var match = new LocalMatch(settings);
        var (core, end) = (match.Core, new End());
        core.Players[0].SetAIPattern(isAI: false, 0, 0, 0);
        core.Events.RegisterEventCallback<PlayerDeathEventData>(death =>
        {
            end.EndsWithPop = death.PlayerWhoKilled != null;
            _ = end.EndsWithPop ? end.Popped++ : end.Drowned++;
            if (death.DeadPlayer == core.Players[0])
                end.PersonOut = core.PlayTime;
        });
        while (!match.IsOver)
        {
            NewcomerBench.Hold(match);
            match.Update(1 / 60f);
        }
        end.Seconds = core.PlayTime;
        end.Place = match.Ranks.First(rank => rank.Player.UID == 0).Place;
        end.WinnerPops = match.Ranks[0].Kills;
        end.IsDraw = match.Ranks[0].Outcome == MatchOutcome.Draw;
        return end;
    }

    private sealed class End
    {
        public int Popped { get; set; }

        public int Drowned { get; set; }

        public bool EndsWithPop { get; set; }

        public float Seconds { get; set; }

        public float? PersonOut { get; set; }

        public int Place { get; set; }

        public int WinnerPops { get; set; }

        public bool IsDraw { get; set; }
    }
}
