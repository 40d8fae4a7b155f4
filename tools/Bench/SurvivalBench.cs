using Kiv.Protocol;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;

namespace Kiv.Bench;

/// <summary>
/// Measures survival for one person against computer players: how long each kind of person lasts, and how evenly the field thins out around them. The person
/// counts as one for the match, so the tide doesn't wait after they are out.
/// </summary>
internal static class SurvivalBench
{
    private const int Matches = 80;

    private static readonly float[] Quarters = [0.25f, 0.5f, 0.75f];

    [Bench("survival")]
    private static void Run(Report report)
    {
        Tournament.LoadTables();
        var mode = BotsBench.Modes.Single(mode => mode.Mode == GameMode.GM_21_INDIV_SURVIVAL_16);
        foreach (var person in Person.Chosen)
        {
            var ends = Enumerable.Range(0, Matches).AsParallel().Select(seed => Play(person.Enter(mode, person.Level, seed), person)).ToList();
            Console.WriteLine($"{person.Name} among players of level {person.Level}: lasts {ends.Select(end => end.PersonOut).Order().ElementAt(Matches / 2):0} s, "
                + $"{Share(end => end.Place <= mode.Players / 2)} in the upper half, {Share(end => end.Place == 1)} wins; "
                + $"{string.Join(", ", Quarters.Select((share, i) => $"{Left(i):0.0} left at {share:P0}"))}; {ends.Average(end => end.Drowned):0.0} drowned, "
                + $"{Share(end => end.EndsWithPop)} end with a pop after {ends.Average(end => end.Seconds):0} s");

            string Share(Func<End, bool> isSo) => $"{100 * ends.Count(isSo) / Matches} %";

            // The player sees only the matches that they are still in.
            double Left(int quarter) => ends.Where(end => end.Left.Count > quarter).Select(end => end.Left[quarter]).DefaultIfEmpty().Average();
        }
    }

    private static End Play(LocalMatchSettings settings, Person person)
    {
        using var match = new LocalMatch(settings);
        var (core, end) = (match.Core, new End());
        core.Events.RegisterEventCallback<PlayerDeathEventData>(death =>
        {
            end.EndsWithPop = death.PlayerWhoKilled != null;
            end.Drowned += end.EndsWithPop ? 0 : 1;
            if (death.DeadPlayer == core.Players[0])
                end.PersonOut = core.PlayTime;
        });
        while (!match.IsOver)
        {
            person.Act(match);
            match.Update(1 / 60f);
            if (end.PersonOut == 0 && end.Left.Count < Quarters.Length && core.PlayTime >= Quarters[end.Left.Count] * core.PlayDuration)
                end.Left.Add(core.Players.Count(static player => player.State is not Player.PlayerDeadState));
        }
        end.Seconds = core.PlayTime;
        end.PersonOut = end.PersonOut == 0 ? end.Seconds : end.PersonOut;
        end.Place = match.Ranks.First(static rank => rank.Player.UID == 0).Place;
        return end;
    }

    private sealed class End
    {
        /// <summary>How many players were left after each quarter of the time, as long as the person was one of them.</summary>
        public List<int> Left { get; } = [];

        public int Drowned { get; set; }

        public bool EndsWithPop { get; set; }

        public float Seconds { get; set; }

        public float PersonOut { get; set; }

        public int Place { get; set; }
    }
}
