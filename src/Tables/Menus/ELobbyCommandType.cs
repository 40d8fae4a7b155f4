namespace Kiv.Tables.Menus;

/// <summary>What the lobby can be asked to bring up. Tables, notices and links carry these names.</summary>
public enum ELobbyCommandType
{
    kUndefined,
    kOpenShop, kOpenShopGacha, kOpenMoneyShop,
    kOpenPreferences, kOpenPreferencesBasic, kOpenPreferencesInterface, kOpenPreferencesSound, kOpenPreferencesChat,
    kOpenMailbox, kOpenMailboxSystem, kOpenMailboxGift, kOpenMailboxRequest,
    kOpenChat, kOpenChatGlobal, kOpenChatFriends, kOpenChatGuild,
    kOpenCharacter, kOpenCharacterClothes, kOpenCharacterClothesPemmo,
    kOpenPet,
    kOpenArcadeCenter,
    kOpenBubblePassQuest, kOpenBubblePass, kOpenBubblePassBox,
    kOpenRanking, kOpenRankingAll, kOpenRankingFriends, kOpenRankingWeekly,
    kOpenSkill, kOpenSkillSuperSkill, kOpenSkillBasicSkill,
    kOpenFriend, kOpenFriendSNSFriends, kOpenFriendGameFriends, kOpenFriendFindFriends, kOpenFriendNearbyPersons, kOpenFriendRecentCompanion,
    kOpenFriendRequests,
    kOpenInvitation,
    kOpenTrainingRoom, kOpenTrainingRoomSuperSkill,
    kOpenAttendance,
    kOpenCoreLab,
    kOpenTrainingGround,
    kOpenTreasureIsland,
    kOpenLevelGuide,
    kOpenMyProfile, kOpenMyProfilePartner,
    kOpenClub,
    kOpenSeasonEvent, kOpenEventShop, kOpenSpecialEventShop,
    kTryCustomMatch,
    kOpenLobby,
    kOpenGacha, kOpenGachaGrowth, kOpenGachaSpecial,
    kOpenBingoBook,
}

/// <summary>Commands by name. A deep link is the prefix followed by exactly one name.</summary>
public static class LobbyCommandUtility
{
    public const string INJECTION_FRONT_PATTERN = "http://kiv.game.invalid/";

    private static readonly Dictionary<string, ELobbyCommandType> InjectCommandTypes = Enum.GetValues<ELobbyCommandType>().ToDictionary(type => $"{type}");

    public static bool TryGetCommandType(string? key, out ELobbyCommandType commandType) => InjectCommandTypes.TryGetValue(key ?? "", out commandType);

    public static bool IsURIForAppInjection(string? uri) => uri?.StartsWith(INJECTION_FRONT_PATTERN, StringComparison.Ordinal) == true;

    public static bool TryGetCommandTypeFromURI(string? uri, out ELobbyCommandType commandType) =>
        TryGetCommandType(IsURIForAppInjection(uri) ? uri![INJECTION_FRONT_PATTERN.Length..] : null, out commandType);
}
