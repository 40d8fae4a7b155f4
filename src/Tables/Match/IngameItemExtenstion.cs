using static Kiv.Tables.Match.IngameItemTable;

namespace Kiv.Tables.Match;

public static class IngameItemExtenstion
{
    private const int EffectUnit = 10_000_000;

    /// <summary>Splits the effect of an item into its kind and a number. The number is a vehicle, a skill or an amount.</summary>
    public static bool TryGetItemEffect(this IngameItemData? row, out EIngameItemEffectType kind, out int parameter)
    {
        var value = row?.ItemEffect ?? 0;
        kind = value is >= EffectUnit and < (int)EIngameItemEffectType.kMax * EffectUnit
            ? (EIngameItemEffectType)(value / EffectUnit)
            : EIngameItemEffectType.kNone;
        parameter = value % EffectUnit;
        return row != null;
    }

    /// <summary>
    /// Returns the path of the item's picture, or null if it has none. An item that changes the super skill has the icon of that skill.
    /// </summary>
    public static string? GetIconSprite(this IngameItemData? row, string mapTheme)
    {
        if (row is not { ResourcePath.Length: > 0 })
            return null;
        row.TryGetItemEffect(out var kind, out var skillId);
        return kind switch
        {
            EIngameItemEffectType.kChangeSuperSkill => SkillDescriptionTable.GetTableRow(skillId)?.IconResource,
            EIngameItemEffectType.kRandomChangeSuperSkill => $"UI/Icons/Skills/image/slice/{row.ID}",
            _ => $"Ingame/Map/{mapTheme}/{row.ResourcePath}",
        };
    }

    /// <summary>Returns the item that gives a skill. If there are several, returns the last one.</summary>
    public static IngameItemData? GetIngameItemDataFromSkillId(int skillId) =>
        skillId > 0 && SkillTable.GetTableRow(skillId) != null
            ? IngameItemTable.Get()?.Rows.LastOrDefault(row => row.PassiveSkillID == skillId)
            : null;
}
