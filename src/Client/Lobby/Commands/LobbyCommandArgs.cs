using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Menus;

namespace Kiv.Client.Lobby;

/// <summary>The arguments with which a screen opens. Screens ignore arguments that they don't use.</summary>
public record LobbyCommandArgs
{
    public static LobbyCommandArgs Empty { get; } = new();

    /// <summary>
    /// Turns the number in a link into arguments: an attendance event, a rank of the pass, a set in the shop, or food for the pet.
    /// </summary>
    /// <param name="number">0 if the link has none.</param>
    public static LobbyCommandArgs Of(ELobbyCommandType command, long number) => (command, number) switch
    {
        (ELobbyCommandType.kOpenAttendance, _) => new AttendanceCommandArgs(number),
        (ELobbyCommandType.kOpenBubblePass, > 0) => new BubblePassCommandArgs((int)number),
        (ELobbyCommandType.kOpenShop, > 0) => new ShopCommandArgs(ShopTableEnums.ECategory.kRecommend, CenterFocusing: true, ShopID: (int)number),
        (ELobbyCommandType.kOpenPet, > 0) => new PetCommandArgs(IsOpeningWithPurchasePetFoodPopup: true),
        _ => Empty,
    };
}

/// <param name="ShopID">A row of the shop's table. The character puts its costume on at once.</param>
public sealed record ShopCommandArgs(ShopTableEnums.ECategory Category = default, int SubCategory = 0, int ItemID = 0, bool CenterFocusing = false,
    int ShopID = 0) : LobbyCommandArgs;

/// <param name="Draw">The draw for which the player comes. If it is free, the focus begins there.</param>
public sealed record GachaCommandArgs(EGachaIds Draw) : LobbyCommandArgs;

public sealed record TrainingRoomCommandArgs(int TrainingId) : LobbyCommandArgs;

/// <param name="Id">The id of the attendance event.</param>
public sealed record AttendanceCommandArgs(long Id) : LobbyCommandArgs;

public sealed record BubblePassCommandArgs(int SubIndex) : LobbyCommandArgs;

public sealed record FriendChatCommandArgs(FollowFriendInfo FriendInfo) : LobbyCommandArgs;

/// <summary>The quest that the growth guide shows.</summary>
public sealed record GrowthGuideCommandArgs(int QuestId) : LobbyCommandArgs;

public sealed record LevelGuideCommandArgs(int TargetLevel) : LobbyCommandArgs;

public sealed record SkillCommandArgs(int SkillId) : LobbyCommandArgs;

public sealed record PetCommandArgs(bool IsOpeningWithPurchasePetFoodPopup) : LobbyCommandArgs;

/// <summary>The player whose profile is shown, or who gets a flower.</summary>
public sealed record PlayerCommandArgs(string LoginID, string Nickname = "") : LobbyCommandArgs
{
    public EProfileTab Tab { get; init; }
}

public enum EProfileTab { kSocialProfile, kMessageBoard, kPartner, kGameProfile }

public enum EShopMode { kShop, kPresentShop, kNewShop, kNewPresentShop }

public enum EShopCommandType { kEmpty, kOpenPurchasePopup, kOpenRequestPopup, kPresentPopup, kPreviewCostume }

/// <summary>What the shop does after it has opened.</summary>
/// <param name="Wish">The mail with another player's wish, if the player wants to send that item as a gift.</param>
public sealed record BaseShopCommand(EShopCommandType Command, List<int> ShopIDs, string OpenID = "", MailInfo? Wish = null);

/// <summary>The arguments with which the shop opens. The shop always gets this type, whichever command opened it.</summary>
public sealed record StOpenShopData(EShopMode ShopMode = default, ShopTableEnums.ECategory Category = default, int SubCategory = 0) : LobbyCommandArgs
{
    public int ItemID { get; init; }
    public bool CenterFocusing { get; init; }
    public float ScrollerOffsetRatio { get; init; }
    public BaseShopCommand? Command { get; init; }
}
