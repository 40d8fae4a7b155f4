namespace Kiv.Tables.Items;

/// <summary>The kinds of items. The comments say what the columns Type2 and Type3 mean for each kind.</summary>
public enum EItemType1
{
    kNone = 0,
    /// <summary>Type2 is the character who can wear the item, and Type3 the place on the body.</summary>
    kEquip = 1,
    kSkillTicket = 2,
    /// <summary>Type2 is a value of EBoosterType.</summary>
    kBoost = 3,
    /// <summary>Type2 is the kind of money.</summary>
    kMoney = 4,
    kMegaphone = 5,
    kCore = 6,
    kProfileBorder = 7,
    /// <summary>Type2 is the skill.</summary>
    kSkillPiece = 8,
    /// <summary>Type2 is the character.</summary>
    kCharacterPiece = 9,
    /// <summary>Type2 is a value of ESocialItemType.</summary>
    kSocialItem = 10,
    kTreasureIslandDice = 11,
    /// <summary>Type2 is the character, and Type3 the character's emoji.</summary>
    kEmoticon = 12,
    kBubblePass = 13,
    /// <summary>Type2 is the pet.</summary>
    kPetPiece = 14,
    kPetFood = 15,
    /// <summary>Type2 is the draw for which the ticket is.</summary>
    kGachaTicket = 16,
    kBingoTicket = 17,
    /// <summary>Type2 is 1 for equipment, 2 for material, 3 for a key and 4 for a ticket. For a ticket, Type3 is the draw.</summary>
    kMMItem = 30,
    kEtc = 999,
}

public enum EItemGrade { kNonGraded, kDGrade, kCGrade, kBGrade, kAGrade, kSGrade, kMax }

public static class ItemGradeExtension
{
    /// <summary>Returns the letter of a grade. It is empty for items without a grade.</summary>
    public static string Letter(this EItemGrade grade) => grade is > EItemGrade.kNonGraded and < EItemGrade.kMax ? $"{"NDCBAS"[(int)grade]}" : "";
}

public enum EBoosterType { kVirir = 1, kExp = 2 }

public enum ESocialItemType { kFlower = 1, kRing = 2 }

/// <summary>The boosters that the shop sells.</summary>
public enum EBoostItem { kNone = 0, kVirirBoost = 3011001, kExpBoost = 3021001 }

/// <summary>Items of the season pass.</summary>
public enum EBubblePassIds
{
    kBubblePoint = 13010001,
    kFreePassToken = 13020001,
    kVirirBoostToken = 13030001,
    kExpBoostToken = 13040001,
    kVirirLimitToken1 = 13050001,
    kVirirLimitToken2 = 13050002,
    kPreminumPass = 13060001,
}

public enum EBingoItemIds { kKey = 17011001, kTicketEasy = 17020001, kTicketNormal = 17021001, kTicketHard = 17022001 }

public enum EMoneyItemIds
{
    kItem_Virir = 1001,
    kItem_Cash = 1002,
    kItem_Exp = 1004,
    kItem_ActivePoint = 1005,
    kItem_SuperSkillPowder = 1006,
    kItem_CharacterPowder = 1007,
    kItem_CorePowder = 1008,
    kItem_Diamond = 1009,
    kItem_PetPowder = 1013,
    kItem_RedVirir = 1014,
    kItem_ClubExp = 1015,
    kItem_ClubPoint = 1016,
}

public enum EBingoDifficulty { kEasy, kNormal, kHard }
