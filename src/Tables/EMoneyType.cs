using Kiv.Protocol;

namespace Kiv.Tables;

public enum EMoneyType
{
    kNone = 0,
    kVirir = 1,
    kCash = 2,
    kCp = 3,
    kExp = 4,
    kActivePoint = 5,
    kSuperSkillPowder = 6,
    kCharacterPowder = 7,
    kCorePowder = 8,
    kDiamond = 9,
    kFreeDiamond = 10,
    kDiamondVtPub = 11,
    kDiamondVtWeb = 12,
    kPetPowder = 13,
    kRedVirir = 14,
    kClubExp = 15,
    kClubPoint = 16,
    kMax = 17,
    kMMTicket = 18,
    kLocalizePrice = 100,
}

public static class EMoneyTypeExtension
{
    private const int FirstMoneyItem = 1000;

    /// <summary>Returns the id of the item that stands for this kind of money.</summary>
    public static int ToItemID(this EMoneyType money) => FirstMoneyItem + (int)money;

    /// <summary>Returns the error that says that a player has too little of this money.</summary>
    public static ErrorCode ToShortage(this EMoneyType money) => money switch
    {
        EMoneyType.kVirir => ErrorCode.EC_SHOP_NOT_ENOUGH_VIRIR,
        EMoneyType.kCash => ErrorCode.EC_SHOP_NOT_ENOUGH_CASH,
        EMoneyType.kSuperSkillPowder => ErrorCode.EC_SHOP_NOT_ENOUGH_SKILL_POWDER,
        EMoneyType.kCharacterPowder => ErrorCode.EC_SHOP_NOT_ENOUGH_CHARACTER_POWDER,
        EMoneyType.kCorePowder => ErrorCode.EC_SHOP_NOT_ENOUGH_CORE_POWDER,
        >= EMoneyType.kDiamond and <= EMoneyType.kDiamondVtWeb => ErrorCode.EC_SHOP_NOT_ENOUGH_DIAMOND,
        EMoneyType.kPetPowder => ErrorCode.EC_SHOP_NOT_ENOUGH_PET_POWDER,
        EMoneyType.kRedVirir => ErrorCode.EC_SHOP_NOT_ENOUGH_RED_VIRIR,
        EMoneyType.kMMTicket => ErrorCode.EC_MM_INSUFFICIENT_TICKET,
        _ => ErrorCode.EC_INVEN_NOT_ENOUGH_ITEM,
    };

    /// <summary>
    /// Returns the id of the item that stands for this kind of price. Kinds without such an item have the one for "no money".
    /// </summary>
    public static int ToItemID(this ShopPriceType price) => price switch
    {
        ShopPriceType.SPT_VIRIR or ShopPriceType.SPT_CASH or ShopPriceType.SPT_SKILL_POWDER or ShopPriceType.SPT_CORE_POWDER
            or ShopPriceType.SPT_DIAMOND or ShopPriceType.SPT_FREE_DIAMOND or ShopPriceType.SPT_PET_POWDER => FirstMoneyItem + (int)price,
        _ => FirstMoneyItem,
    };
}
