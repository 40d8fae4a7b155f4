namespace Kiv.Tables.Characters;

/// <summary>One skill of a pet at its level.</summary>
/// <param name="Chance">Thousandths.</param>
/// <param name="Count">Uses in a match.</param>
public readonly record struct PetSkill(int SkillId, int Chance, int Count);

public static class PetTableExtension
{
    /// <summary>The outcome of a blessing that adds a use; all others add to the chance.</summary>
    public const int OneMoreUse = 1000;

    private static readonly int[] UnlockLevels = [1, 5, 10];

    /// <summary>The skills that the pet has learnt by that level.</summary>
    /// <param name="blessing">For each skill an index into its outcomes, -1 for none.</param>
    public static IEnumerable<PetSkill> GetSkills(this PetTable.PetData row, int level, IReadOnlyList<int>? blessing = null) =>
        Enumerable.Range(0, Math.Min(UnlockLevels.Length, row.SkillList.Length))
            .Where(slot => row.SkillList[slot] != 0 && level >= UnlockLevels[slot])
            .Select(slot => row.GetSkill(slot, level, slot < blessing?.Count ? blessing[slot] : -1));

    /// <summary>A skill that is still locked has the values of the level that unlocks it.</summary>
    /// <param name="slot">0 to 2.</param>
    public static PetSkill GetSkill(this PetTable.PetData row, int slot, int level, int blessing = -1)
    {
        var blessings = PetBlessingTable.GetTableRow(row.BlessingType);
        var (chances, counts, outcomes) = slot switch
        {
            0 => (row.Skill1Prob, row.Skill1Count, blessings?.Skill1Effect),
            1 => (row.Skill2Prob, row.Skill2Count, blessings?.Skill2Effect),
            _ => (row.Skill3Prob, row.Skill3Count, blessings?.Skill3Effect),
        };
        var outcome = outcomes?.ElementAtOrDefault(blessing) ?? 0;
        return new(row.SkillList[slot], AtLevel(chances) + (outcome == OneMoreUse ? 0 : outcome), AtLevel(counts) + (outcome == OneMoreUse ? 1 : 0));

        int AtLevel(int[] values) => values.ElementAtOrDefault(Math.Min(Math.Max(level, UnlockLevels[slot]), values.Length) - 1);
    }
}
