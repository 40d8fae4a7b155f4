using System.Globalization;

namespace Kiv.Tables.Menus;

/// <summary>The screens that the lobby can open. Tables, notices and links use these names.</summary>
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
    kOpenMonsterMode,
    kOpenMyProfileReplay,
}

/// <summary>Finds lobby commands by name. A deep link is the prefix and a link as in the tables.</summary>
public static class LobbyCommandUtility
{
    public const string INJECTION_FRONT_PATTERN = "http://kiv.game.invalid/";

    private static readonly Dictionary<string, ELobbyCommandType> InjectCommandTypes = Enum.GetValues<ELobbyCommandType>().ToDictionary(type => $"{type}");

    public static bool TryGetCommandType(string? key, out ELobbyCommandType commandType) => InjectCommandTypes.TryGetValue(key ?? "", out commandType);

    /// <summary>
    /// Reads a link from a table. It is a command, and can have the number of what it should show, such as "kOpenShop:1001".
    /// </summary>
    /// <param name="number">0 if the link has none.</param>
    public static bool TryReadLink(string link, out ELobbyCommandType commandType, out int number)
    {
        var parts = link.Split(':');
        number = 0;
        return TryGetCommandType(parts[0], out commandType)
            && (parts.Length == 1 || (parts.Length == 2 && int.TryParse(parts[1], CultureInfo.InvariantCulture, out number)));
    }

    public static bool IsURIForAppInjection(string? uri) => uri?.StartsWith(INJECTION_FRONT_PATTERN, StringComparison.Ordinal) == true;

    public static bool TryGetCommandTypeFromURI(string? uri, out ELobbyCommandType commandType, out int number) =>
        TryReadLink(IsURIForAppInjection(uri) ? uri![INJECTION_FRONT_PATTERN.Length..] : "", out commandType, out number);
}
