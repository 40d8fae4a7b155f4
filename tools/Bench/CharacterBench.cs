/*
 * Plays the characters against each other twice, once with four zeros as skills and once with the
 * skills a new MatchPlayer has, and compares each character's worth with the average.
 */
using Kiv.Simulation.Referee;
using Kiv.Tables.Characters;

namespace Kiv.Bench;

/// <summary>Measures whether all characters are equally good, with and without their own skills.</summary>
internal static class CharacterBench
{
    private const int Matches = 900;

    [Bench("characters")]
    private static void Run(Report report)
    {
        Tournament.LoadTables();
        var rows = CharacterTable.Get()!.Rows.Where(row => row.OwnSuperSkillId > 0).ToArray();
        int[] characters = [.. rows.Select(row => row.ID)];
        var plain = Rivalry.Play(Matches, characters, id => new MatchPlayer(id) { Skills = new(0, 0, 0, 0) });
        var skilled = Rivalry.Play(Matches, characters, id => new MatchPlayer(id));
        foreach (var row in rows)
        {
            // The average is that of the same series, so 1 is average and 1.1 is a tenth better.
            report.Add($"characters.{row.Name}", skilled[row.ID].Worth / skilled.Values.Average(tally => tally.Worth), "of average");
            report.Add($"characters.{row.Name}.without_skill", plain[row.ID].Worth / plain.Values.Average(tally => tally.Worth), "of average");
            report.Add($"characters.{row.Name}.casts", skilled[row.ID].CastsAMinute, "a minute");
        }
    }
}
