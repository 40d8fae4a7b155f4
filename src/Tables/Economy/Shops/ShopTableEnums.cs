namespace Kiv.Tables.Economy.Shops;

/// <summary>What the category columns of the shop mean.</summary>
public static class ShopTableEnums
{
    public enum ECategory
    {
        kRecommend = 0,
        kSet = 1,
        kCostume = 2,
        kDecoration = 3,
        kEtcDecoration = 4,
        kGameItem = 5,
        kBenefit = 6,
        kGacha = 7,
        kColaboGacha = 8,
        kPiece = 9,
        kMoney = 10,
        kPackage = 13,
    }

    public enum EBenefitSubCategory { kMegaphone, kEmoticon }

    public enum EGachaCategory { kGrowth, kSpecial }
}
