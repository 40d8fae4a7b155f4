using Kiv.Protocol;

namespace Kiv.Tables.Economy;

/// <summary>The skills that a player owns.</summary>
public interface ISkillInventory
{
    bool HasSuperSkill(int skillId);
    /// <summary>Returns how many times the player can still use a basic skill.</summary>
    int GetSkillCount(int skillId);
    /// <summary>Whether the skill is free at the moment.</summary>
    bool IsInFreePass(int skillId);
}

/// <summary>Which skills the screens offer, and which of them a player can choose.</summary>
public static class SkillChoice
{
    /// <summary>
    /// Returns the skills of a class in their order. Skills of later versions are left out. <paramref name="forBots"/> can limit the list
    /// to skills that computer players use, or to the others.
    /// </summary>
    public static List<SkillDescriptionTable.SkillDescriptionData> GetSkills(ESkillClassType skillClass, int contentsVersion, bool? forBots = null) =>
    [
        .. from row in SkillDescriptionTable.Get()?.Rows ?? []
           let skill = SkillTable.GetTableRow(row.ID)
           where skill != null && skill.ContentsVersion <= contentsVersion
           where row.GetSkillClassType() == skillClass && row.SkillAvailable && (forBots ?? row.AIAvailable) == row.AIAvailable
           orderby skill.Order
           select row,
    ];

    /// <summary>Whether players pay for each use of a basic skill in this match.</summary>
    public static bool TakesTickets(GameMode mode, bool isTreasureIsland) =>
        isTreasureIsland || GameModesTable.GetTableRow((int)mode) is not { ShowFreePass: false };

    /// <summary>Returns the price of one use for a player without a ticket.</summary>
    public static (EMoneyType Money, int Price) PriceOf(int skillId) =>
        SkillDescriptionTable.GetTableRow(skillId) is { } row ? ((EMoneyType)row.IngamePurchaseMoneyType, row.IngamePurchasePrice) : default;

    /// <summary>
    /// Whether the player can choose a skill. They always can if it is a super skill. A basic skill must be free, or the player must
    /// own it or have enough money for it.
    /// </summary>
    public static bool IsSelectableSkill(int id, ISkillInventory inventory, IWallet wallet)
    {
        var row = SkillDescriptionTable.GetTableRow(id);
        return row.GetSkillClassType() switch
        {
            ESkillClassType.kSuperSkill => true,
            ESkillClassType.kNormalSkill => inventory.IsInFreePass(id) || inventory.GetSkillCount(id) >= 1
                || wallet.GetMoneyQuantity((EMoneyType)row!.IngamePurchaseMoneyType) >= row.IngamePurchasePrice,
            _ => false,
        };
    }
}
