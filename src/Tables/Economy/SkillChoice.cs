using Kiv.Protocol;

namespace Kiv.Tables.Economy;

/// <summary>The skills that a player owns.</summary>
public interface ISkillInventory
{
    bool HasSuperSkill(int skillId);
    /// <summary>How many uses of a basic skill are left.</summary>
    int GetSkillCount(int skillId);
    /// <summary>Whether the skill is free at present.</summary>
    bool IsInFreePass(int skillId);
}

/// <summary>Which skills screens offer, and which of them the player may take.</summary>
public static class SkillChoice
{
    /// <summary>The skills of a class in their order, without those of later versions; only those for bots or only the others on request.</summary>
    public static List<SkillDescriptionTable.SkillDescriptionData> GetSkills(ESkillClassType skillClass, int contentsVersion, bool? forBots = null) =>
    [
        .. from row in SkillDescriptionTable.Get()?.Rows ?? []
           let skill = SkillTable.GetTableRow(row.ID)
           where skill != null && skill.ContentsVersion <= contentsVersion
           where row.GetSkillClassType() == skillClass && row.SkillAvailable && (forBots ?? row.AIAvailable) == row.AIAvailable
           orderby skill.Order
           select row,
    ];

    /// <summary>Whether each use of a basic skill is paid for in such a match.</summary>
    public static bool TakesTickets(GameMode mode, bool isTreasureIsland) =>
        isTreasureIsland || GameModesTable.GetTableRow((int)mode) is not { ShowFreePass: false };

    /// <summary>The price of one use without a ticket.</summary>
    public static (EMoneyType Money, int Price) PriceOf(int skillId) =>
        SkillDescriptionTable.GetTableRow(skillId) is { } row ? ((EMoneyType)row.IngamePurchaseMoneyType, row.IngamePurchasePrice) : default;

    /// <summary>Super skills always; basic ones that are free, owned or within the player's means.</summary>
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
