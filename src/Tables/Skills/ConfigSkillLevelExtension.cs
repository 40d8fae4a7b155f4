using static Kiv.Tables.Skills.ConfigSkillLevelTable;

namespace Kiv.Tables.Skills;

public static class ConfigSkillLevelExtension
{
    public static int GetNextLevelNeedPieceCount(this ConfigSkillLevelData? row, int currentLevel) => Growth.Step(row?.LevelupCount, currentLevel);

    public static int GetPrice(this ConfigSkillLevelData? row, int currentLevel) => Growth.Step(row?.LevelupPriceValue, currentLevel);

    /// <summary>Whether the player has enough money for the next level. Returns the price in any case.</summary>
    public static bool CanUpgradeUserWallet(this ConfigSkillLevelData? row, int currentLevel, long virir, long cash, out int needPrice)
    {
        needPrice = row.GetPrice(currentLevel);
        return Growth.CanPay(row?.LevelupPriceType, needPrice, virir, cash);
    }

    /// <summary>Returns "35/40", or "35/-" if there is no higher level.</summary>
    public static string GetPieceCountAndNextString(this ConfigSkillLevelData? row, int currentLevel, int pieceCount, int nextLevelPieceCount)
    {
        if (row == null)
            return "";
        return nextLevelPieceCount < 1 || currentLevel == row.MaxLevel ? $"{pieceCount}/-" : $"{pieceCount}/{nextLevelPieceCount}";
    }

    /// <summary>Returns the path of the picture behind a level number.</summary>
    public static string GetSkillLevelBgSprite(bool isRotation, bool isMaxLevel) =>
        "UI/Commons/Unclassified/image/slice/level_tag_" + (isRotation ? "rotation" : isMaxLevel ? "max" : "normal");

    public static string GetSkillLevelDispString(bool isMaxLevel, int level) => isMaxLevel ? "MAX" : $"{level}";

    public static bool TryGetSkillLevelDispAndLevelBgSprite(int skillId, int level, bool isInRotation, out string levelText, out string? bgSprite)
    {
        (levelText, bgSprite) = ("", null);
        if (ConfigSkillLevelTable.GetTableRow(skillId) is not { } row)
            return false;
        var isMax = level >= row.MaxLevel;
        (levelText, bgSprite) = (GetSkillLevelDispString(isMax, level), GetSkillLevelBgSprite(isInRotation, isMax));
        return true;
    }

    /// <summary>Returns how much of <paramref name="whole"/> the value is, from 0 to 1. If the whole is 0, returns 1.</summary>
    public static float GetSafeSliderValue(float value, float whole) => whole <= 0 ? 1 : Math.Clamp(value / whole, 0, 1);
}
