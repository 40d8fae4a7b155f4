using Kiv.Simulation.Referee;
using Kiv.Tables.Skills;

namespace Kiv.Bench;

/// <summary>
/// Measures whether a skill is useless or unbeatable. Equal computer players each have another skill, and one of them has none.
/// </summary>
internal static class SkillBench
{
    private const int Matches = 1200;

    [Bench("skills")]
    private static void Run(Report report)
    {
        Tournament.LoadTables();
        int[] skills = [0, .. SkillDescriptionTable.Get()!.Rows.Where(row => row.AIAvailable).Select(row => row.ID)];
        var tallies = Rivalry.Play(Matches, skills, skill => new MatchPlayer(4) { Skills = new(skill, 0, 0, 0) });
        var average = tallies.Values.Average(tally => tally.Worth);
        foreach (var (skill, tally) in tallies)
        {
            var name = $"skills.{skill}.{SkillDescriptionTable.GetTableRow(skill)?.IconResource.Split('/')[^1] ?? "none"}";
            report.Add(name, tally.Worth / average, $"of average, {tally.CastsAMinute:F1} casts a minute: {SkillUtility.Summarize(skill)}");
        }
    }
}
