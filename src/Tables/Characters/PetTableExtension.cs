using Kiv.Protocol;
using Kiv.Tables.Config;

namespace Kiv.Tables.Characters;

/// <summary>One skill of a pet at the pet's level.</summary>
/// <param name="Chance">In thousandths.</param>
/// <param name="Count">How many times the pet can use the skill in a match.</param>
public readonly record struct PetSkill(int SkillId, int Chance, int Count);

public static class PetTableExtension
{
    /// <summary>The result of a blessing that adds one more use. All other results add to the chance.</summary>
    public const int OneMoreUse = 1000;

    public const int SkillCount = 3;

    private static readonly int[] UnlockLevels = [1, 5, 10];

    public static int GetUnlockLevel(int slot) => UnlockLevels[slot];

    /// <summary>Returns the possible results of a blessing for this skill. If it can't be blessed, there are none.</summary>
    public static int[] GetOutcomes(this PetTable.PetData row, int slot) => PetBlessingTable.GetTableRow(row.BlessingType) is not { } blessings ? []
        : slot switch { 0 => blessings.Skill1Effect, 1 => blessings.Skill2Effect, _ => blessings.Skill3Effect };

    public static (EMoneyType Money, int Price) GetBlessingPrice(PetBlessingOption option)
    {
        var kind = option == PetBlessingOption.PBO_PREMIUM ? "Premium" : "Normal";
        return ((EMoneyType)ConfigGlobalTable.GetInt($"Pet:{kind}BlessingMoneyType"), ConfigGlobalTable.GetInt($"Pet:{kind}BlessingMoneyAmount"));
    }

    /// <summary>Returns the skills that the pet has at this level.</summary>
    /// <param name="blessing">The chosen result for each skill, as an index; -1 for none.</param>
    public static IEnumerable<PetSkill> GetSkills(this PetTable.PetData row, int level, IReadOnlyList<int>? blessing = null) =>
        Enumerable.Range(0, Math.Min(UnlockLevels.Length, row.SkillList.Length))
            .Where(slot => row.SkillList[slot] != 0 && level >= UnlockLevels[slot])
            .Select(slot => row.GetSkill(slot, level, slot < blessing?.Count ? blessing[slot] : -1));

    /// <summary>
    /// Returns a skill with its values at this level. If the pet doesn't have the skill yet, returns the values that it will have at first.
    /// </summary>
    /// <param name="slot">From 0 to 2.</param>
    public static PetSkill GetSkill(this PetTable.PetData row, int slot, int level, int blessing = -1)
    {
        var (chances, counts) = slot switch
        {
            0 => (row.Skill1Prob, row.Skill1Count),
            1 => (row.Skill2Prob, row.Skill2Count),
            _ => (row.Skill3Prob, row.Skill3Count),
        };
        var outcome = row.GetOutcomes(slot).ElementAtOrDefault(blessing);
        return new(row.SkillList[slot], AtLevel(chances) + (outcome == OneMoreUse ? 0 : outcome), AtLevel(counts) + (outcome == OneMoreUse ? 1 : 0));

        int AtLevel(int[] values) => values.ElementAtOrDefault(Math.Min(Math.Max(level, UnlockLevels[slot]), values.Length) - 1);
    }
}
