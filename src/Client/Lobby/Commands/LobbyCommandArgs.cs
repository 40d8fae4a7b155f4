using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Menus;

namespace Kiv.Client.Lobby;

/// <summary>What a screen is to show when it opens. A screen ignores arguments that it doesn't know.</summary>
public record LobbyCommandArgs
{
    public static LobbyCommandArgs Empty { get; } = new();

    /// <summary>Of a link that names what its command shows: an attendance event, a rank of the pass, an offer of the shop, or food for the pet.</summary>
    public static LobbyCommandArgs Of(ELobbyCommandType command, long? number) => (command, number) switch
    {
        (ELobbyCommandType.kOpenAttendance, _) => new AttendanceCommandArgs(number ?? 0),
        (ELobbyCommandType.kOpenBubblePass, { } rank) => new BubblePassCommandArgs((int)rank),
        (ELobbyCommandType.kOpenShop, { } offer) => new ShopCommandArgs(ShopTableEnums.ECategory.kRecommend, CenterFocusing: true, ShopID: (int)offer),
        (ELobbyCommandType.kOpenPet, { } food) => new PetCommandArgs(IsOpeningWithPurchasePetFoodPopup: food > 0),
        _ => Empty,
    };
}

/// <param name="ShopID">A row of the shop whose costume is tried on at once.</param>
public sealed record ShopCommandArgs(ShopTableEnums.ECategory Category = default, int SubCategory = 0, int ItemID = 0, bool CenterFocusing = false,
    int ShopID = 0) : LobbyCommandArgs;

public sealed record TrainingRoomCommandArgs(int TrainingId) : LobbyCommandArgs;

/// <param name="Id">Of the attendance event.</param>
public sealed record AttendanceCommandArgs(long Id) : LobbyCommandArgs;

public sealed record BubblePassCommandArgs(int SubIndex) : LobbyCommandArgs;

public sealed record FriendChatCommandArgs(FollowFriendInfo FriendInfo) : LobbyCommandArgs;

public sealed record LevelGuideCommandArgs(int TargetLevel) : LobbyCommandArgs;

public sealed record SkillCommandArgs(int SkillId) : LobbyCommandArgs;

public sealed record PetCommandArgs(bool IsOpeningWithPurchasePetFoodPopup) : LobbyCommandArgs;

/// <summary>Whose profile to show, or whom to give a flower.</summary>
public sealed record PlayerCommandArgs(string LoginID, string Nickname = "") : LobbyCommandArgs
{
    public EProfileTab Tab { get; init; }

    /// <summary>A picture of the player's album, to be shown at once.</summary>
    public string? PictureUrl { get; init; }
}

public enum EProfileTab { kSocialProfile, kMessageBoard, kPartner, kGameProfile }

public enum EShopMode { kShop, kPresentShop, kNewShop, kNewPresentShop }

public enum EShopCommandType { kEmpty, kOpenPurchasePopup, kOpenRequestPopup, kPresentPopup, kPreviewCostume }

/// <summary>What the shop does once it is open.</summary>
/// <param name="Wish">The mail with the wish that a gift is to grant.</param>
public sealed record BaseShopCommand(EShopCommandType Command, List<int> ShopIDs, string OpenID = "", MailInfo? Wish = null);

/// <summary>How the shop opens. The shop always gets this, whatever the command was.</summary>
public sealed record StOpenShopData(EShopMode ShopMode = default, ShopTableEnums.ECategory Category = default, int SubCategory = 0) : LobbyCommandArgs
{
    public int ItemID { get; init; }
    public bool CenterFocusing { get; init; }
    public float ScrollerOffsetRatio { get; init; }
    public BaseShopCommand? Command { get; init; }
}
