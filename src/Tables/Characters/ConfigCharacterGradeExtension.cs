using static Kiv.Tables.Characters.ConfigCharacterGradeTable;

namespace Kiv.Tables.Characters;

public static class ConfigCharacterGradeExtension
{
    public static int GetNextLevelNeedPieceCount(this ConfigCharacterGradeData? row, int currentGrade) => Growth.Step(row?.LevelupCount, currentGrade);

    public static int GetPrice(this ConfigCharacterGradeData? row, int currentGrade) => Growth.Step(row?.LevelupPrice, currentGrade);

    /// <summary>Whether the player has enough money for the next grade. Returns the price in any case.</summary>
    public static bool CanUpgradeUserWallet(this ConfigCharacterGradeData? row, int currentGrade, long virir, long cash, out int needPrice)
    {
        needPrice = row.GetPrice(currentGrade);
        return Growth.CanPay(row?.LevelupPriceType, needPrice, virir, cash);
    }
}
