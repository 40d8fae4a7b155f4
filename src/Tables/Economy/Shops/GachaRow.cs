namespace Kiv.Tables.Economy.Shops;

/// <summary>What a draw costs and gives.</summary>
public abstract class GachaRow
{
    public int ID { get; init; }
    /// <summary>Between two free draws; 0 when there are none.</summary>
    public int FreeInterval { get; init; }
    /// <summary>An EMoneyType value; without one only tickets pay for the draw.</summary>
    public int MoneyType { get; init; }
    public int Price { get; init; }
    public int RewardCount { get; init; }
    public int BonusCount { get; init; }
    public int RewardType { get; init; }
    public int RewardCategory { get; init; }
    public int BonusRewardType { get; init; }
    public int BonusRewardCategory { get; init; }

    public EMoneyType GetMoney() => Enum.IsDefined((EMoneyType)MoneyType) ? (EMoneyType)MoneyType : EMoneyType.kNone;

    /// <summary>How much a draw gives: "5", or "5+1" with a bonus.</summary>
    public string GetCountText() => BonusCount == 0 ? $"{RewardCount}" : $"{RewardCount}+{BonusCount}";
}
