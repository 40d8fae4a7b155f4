/*
 * Holds two benchmarks that play the same persons through the chosen modes, starting from the form
 * of a new account. The first one keeps that form and plays each mode separately through
 * Tournament. The second one plays rows of 16 matches, where each result gives the form for the
 * next match. Rows don't depend on each other and run in parallel, but the matches of a row must
 * stay in order. Both load the tables before they play.
 */
using Kiv.Server;

namespace Kiv.Bench;

/// <summary>
/// Plays the first matches of five kinds of people with a new account, and whole rows of matches. After each match, the computer players follow the
/// person's form, as on the server. KIV_MODES=moles,duel plays only modes with such a name.
/// </summary>
internal static class RowBench
{
    private const int Length = 16, FirstMatches = 2;

    private static int NewForm => Bots.LevelOf(playerLevel: 1);

    [Bench("first")]
    private static void PlayFirstMatches(Report report)
    {
        Tournament.LoadTables();
        Console.WriteLine(Tournament.Header);
        foreach (var person in Person.Chosen)
        {
            var wins = new List<double>();
            foreach (var mode in BotsBench.ChosenModes)
            {
                var played = Tournament.Play(BotsBench.SeedsOr(40), seed => person.Enter(mode, NewForm, seed), person.Act);
                Console.WriteLine(played.Describe($"{mode.Name}, {person.Name}"));
                if (mode.Teams == 2)
                    wins.Add(played.FirstSideWins);
            }
            // The list is empty if no chosen mode has two teams, and Average would throw then.
            if (wins.Count > 0)
                report.Add($"first.{person.Name}.wins", 100 * wins.Average(), "% of the first matches between two teams");
        }
    }

    /// <summary>The figures leave out the first two matches, after which the form begins to fit.</summary>
    [Bench("row")]
    private static void Run(Report report)
    {
        Tournament.LoadTables();
        var modes = BotsBench.ChosenModes.Where(static mode => mode.Teams == 2).ToList();
        foreach (var person in Person.Chosen)
        {
            var ends = Enumerable.Range(0, BotsBench.SeedsOr(64)).AsParallel().SelectMany(row => PlayRow(row)).ToList();
            // Sorted by the number and not by the key, since the key is text and would put 10
            // before 2.
            Console.WriteLine($"{person.Name}, match by match: {Describe(ends.GroupBy(static end => $"{end.Number + 1}").OrderBy(static match => match.First().Number))}");
            // Comes after the line above, which still shows these matches. All figures below cover
            // matches 3 to 16.
            ends.RemoveAll(static end => end.Number < FirstMatches);
            Console.WriteLine($"{person.Name}, mode by mode: {Describe(ends.GroupBy(static end => end.Mode))}");
            report.Add($"row.{person.Name}.wins", 100 * ends.Average(static end => end.Match.Success), "% of the matches");
            report.Add($"row.{person.Name}.level", ends.Average(static end => end.Form), "on average");
            report.Add($"row.{person.Name}.trapped_by_mates", ends.Average(static end => end.Match.PersonTrapsByMates), "times a match");

            List<(int Number, string Mode, int Form, PlayedMatch Match)> PlayRow(int row)
            {
                var (played, form) = (new List<(int, string, int, PlayedMatch)>(), NewForm);
                for (var number = 0; number < Length; number++)
                {
                    // The row shifts the first mode, and the step of five changes it within the
                    // row. With four modes, row 0 plays 0, 1, 2, 3 and row 1 plays 1, 2, 3, 0.
                    var mode = modes[(row + number * 5) % modes.Count];
                    // Gives each match of a person its own seed: row 0 uses 0 to 15, row 1 uses 16
                    // to 31. Other persons get the same seeds.
                    var match = PlayedMatch.Play(person.Enter(mode, form, row * Length + number), person.Act);
                    // Stores the form that this match was played with, so it must come before the
                    // update.
                    played.Add((number, mode.Name, form, match));
                    form = MatchRecords.FormAfter(form, match.Success);
                }
                return played;
            }
        }

        static string Describe(IEnumerable<IGrouping<string, (int Number, string Mode, int Form, PlayedMatch Match)>> groups) =>
            string.Join(", ", groups.Select(static group => $"{group.Key}: {100 * group.Average(static end => end.Match.Success):0} %"));
    }
}
