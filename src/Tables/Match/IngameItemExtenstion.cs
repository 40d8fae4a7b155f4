using static Kiv.Tables.Match.IngameItemTable;

namespace Kiv.Tables.Match;

public static class IngameItemExtenstion
{
    private const int EffectUnit = 10_000_000;

    /// <summary>Takes an item's effect apart into its kind and the parameter: a vehicle, a skill or an amount.</summary>
    public static bool TryGetItemEffect(this IngameItemData? row, out EIngameItemEffectType kind, out int parameter)
    {
        var value = row?.ItemEffect ?? 0;
        kind = value is >= EffectUnit and < (int)EIngameItemEffectType.kMax * EffectUnit
            ? (EIngameItemEffectType)(value / EffectUnit)
            : EIngameItemEffectType.kNone;
        parameter = value % EffectUnit;
        return row != null;
    }

    /// <summary>The item that grants a skill, the last one when there are several.</summary>
    public static IngameItemData? GetIngameItemDataFromSkillId(int skillId) =>
        skillId > 0 && SkillTable.GetTableRow(skillId) != null
            ? IngameItemTable.Get()?.Rows.LastOrDefault(row => row.PassiveSkillID == skillId)
            : null;
}
