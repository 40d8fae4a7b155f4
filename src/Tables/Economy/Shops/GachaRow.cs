using Kiv.Protocol;
using Kiv.Tables.Config;

namespace Kiv.Tables.Economy.Shops;

/// <summary>What a draw costs, and what it gives.</summary>
public abstract class GachaRow
{
    public int ID { get; init; }
    /// <summary>The time between two free draws; 0 if there are no free draws.</summary>
    public int FreeInterval { get; init; }
    /// <summary>0 if players can pay only with tickets.</summary>
    [ValueOf<EMoneyType>] public int MoneyType { get; init; }
    public int Price { get; init; }
    public int RewardCount { get; init; }
    public int BonusCount { get; init; }
    /// <summary>The kind of item that players get; 0 for pieces of every kind.</summary>
    [ValueOf<EItemType1>] public int RewardType { get; init; }
    public int RewardCategory { get; init; }
    [ValueOf<EItemType1>] public int BonusRewardType { get; init; }
    public int BonusRewardCategory { get; init; }

    public EMoneyType GetMoney() => Enum.IsDefined((EMoneyType)MoneyType) ? (EMoneyType)MoneyType : EMoneyType.kNone;

    /// <summary>Returns how many tickets the button "use all" takes at most.</summary>
    public int GetAllTicketLimit() => ConfigGlobalTable.GetInt("UseAllTicket:" + (ShopGachaType)ID switch
    {
        ShopGachaType.SGT_NORMAL_GACHA => "NormalGachaLimit",
        ShopGachaType.SGT_SPECIAL_GACHA => "SpecialGachaLimit",
        ShopGachaType.SGT_NORMAL_MULTI or ShopGachaType.SGT_PREMIUM_MULTI or ShopGachaType.SGT_PREMIUM_MULTI_CHARACTER
            or ShopGachaType.SGT_PREMIUM_MULTI_SKILL or ShopGachaType.SGT_MULTI_PET => "MultiTicketsLimit",
        _ => "SingleTicketsLimit",
    }, 100);

    /// <summary>
    /// Whether the last capsule makes sure that the player can use something at once. It does so in big draws with pieces of every kind.
    /// </summary>
    public bool CompletesSomething() => RewardType == 0 && BonusCount > 0;

    /// <summary>Returns how many items a draw gives, as "5", or as "5+1" with a bonus.</summary>
    public string GetCountText() => BonusCount == 0 ? $"{RewardCount}" : $"{RewardCount}+{BonusCount}";
}
