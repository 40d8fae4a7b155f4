namespace Kiv.Tables.Economy.Shops;

/// <summary>The values of the columns for categories in the shop.</summary>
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

    public enum EPieceSubcategory { kCharacterPiece, kSuperSkillPiece, kCorePiece, kPetPiece }

    public enum EBenefitSubCategory { kMegaphone, kEmoticon }

    public enum EGachaCategory { kGrowth, kSpecial }
}

/// <summary>Converts the numbers in the shop's category columns. An unknown number counts as the first value.</summary>
public static class ShopTableEnumUtility
{
    public static ShopTableEnums.ECategory GetShopCategory(int typeID) =>
        Enum.IsDefined((ShopTableEnums.ECategory)typeID) ? (ShopTableEnums.ECategory)typeID : ShopTableEnums.ECategory.kRecommend;

    public static ShopTableEnums.EPieceSubcategory GetShopPieceSubcategory(int subcategoryID) =>
        Enum.IsDefined((ShopTableEnums.EPieceSubcategory)subcategoryID) ? (ShopTableEnums.EPieceSubcategory)subcategoryID
            : ShopTableEnums.EPieceSubcategory.kCharacterPiece;
}
