/*
 * Keeps the account's values in two groups of observable fields: ServerDataDef for what the server
 * sends and CustomDataDef for what the client tracks itself. Assigning a field runs the callback
 * passed to its constructor, if there is one, then the OnChanged handlers, then the subscribers.
 * DataGroup resets each group when it is constructed and again on Reset, without running any of
 * these. A reset gives numbers and flags their default, and gives texts, lists and messages a new
 * empty object. Code that kept a reference to an earlier list therefore holds the old one and must
 * read Value again.
 */
namespace Kiv.Client.Models;

/// <summary>The player's own account. Times are Unix seconds of the server's clock.</summary>
public static partial class UserData
{
    /// <summary>
    /// Each value must stay a public field. DataGroup collects them with GetFields, so a private
    /// field or a property would be skipped by Reset and carry one account's value into the next
    /// session.
    /// </summary>
    public sealed class ServerDataDef : ServerDataBase
    {
        public readonly DataField<long> Virir = new();
        public readonly DataField<long> Cash = new();
        public readonly DataField<long> Diamond = new();
        public readonly DataField<int> Level = new();
        public readonly DataField<long> Exp = new();
        public readonly DataField<int> VIPLevel = new();
        public readonly DataField<long> VIPExp = new();
        public readonly DataField<string> Nickname = new();
        public readonly DataField<string> ClubName = new();
        /// <summary>
        /// Editing this list in place notifies nobody, because only the setter of Value does. Call
        /// Renotify after such a change, or assign a new list. The same holds for the other list,
        /// set and dictionary fields.
        /// </summary>
        public readonly DataField<List<PbLadderProfile>> LadderProfiles = new();
        public readonly DataField<string> ProfileUrl = new();
        /// <summary>
        /// The callback runs on each assignment, even of the same URL, and before any listener, so
        /// listeners see the model after its own reaction. Reset writes the value directly and
        /// doesn't run it.
        /// </summary>
        public readonly DataField<string> UploadedPictureUrl = new(Manager.Callbacks.OnChangeUploadedImageUrl, false);
        public readonly DataField<List<int>> ProfileBoxImages = new();
        public readonly DataField<List<PbProfileBox.PbProfileBorder>> ProfileBoxBorders = new();
        public readonly DataField<int> ProfileImageIndex = new(Manager.Callbacks.OnChangeProfileImageIndex, false);
        public readonly DataField<int> ProfileBorderImageIndex = new(Manager.Callbacks.OnProfileBorderImageIndexChanged, false);
        public readonly DataField<long> ProfileEditCount = new();
        /// <summary>
        /// Once User.IsValid is true, PlayerPreferences puts this id before its keys, so "volume"
        /// for player 42 is stored as "42-volume". It is also what GetLocalCharacterKey returns.
        /// Values stored under one id aren't found under another.
        /// </summary>
        public readonly DataField<string> LoginID = new();
        public readonly DataField<Gender> Gender = new();
        public readonly DataField<string> Greeting = new();

        /// <summary>Tutorial n is stored in bit (n - 1) % 64 of word (n - 1) / 64.</summary>
        public readonly DataField<List<long>> TutorialFlags = new();
        public readonly DataField<int> SavedReplayCount = new();
        public readonly DataField<long> CorePowder = new();
        public readonly DataField<long> SkillPowder = new();
        public readonly DataField<long> CharacterPowder = new();
        public readonly DataField<long> PetPowder = new();
        public readonly DataField<long> DailyVirirEarned = new();
        public readonly DataField<long> DailyVirirLimit = new();
        public readonly DataField<long> DailyVirirLimitResetTimestamp = new();
        public readonly DataField<int> CostumePointTotal = new();
        public readonly DataField<int> DiceCount = new();
        public readonly DataField<long> DiceNextUpdateTimestamp = new();
        public readonly DataField<int> DailyReportLimit = new();
        public readonly DataField<List<PbReportCount>> ReportCounts = new();
        public readonly DataField<int> CreditPoint = new();
        /// <summary>
        /// Reset leaves 0, which is long past in Unix seconds, so a comparison with the server's
        /// clock finds no ban until a value arrives.
        /// </summary>
        public readonly DataField<long> ChatBannedUntilTs = new();
        public readonly DataField<long> ReportNextRefreshTimeStamp = new();
        /// <summary>
        /// Volatile, so a result lives only while it is being delivered. The callback and the
        /// listeners must use the value passed to them, because reading Value at any other time
        /// throws. Someone who subscribes after the assignment doesn't receive the result.
        /// </summary>
        public readonly DataField<SCMatchResult> MatchResult = new(Manager.Callbacks.OnMatchResult, true);
        public readonly DataField<ShopPriceType> EventShopDrawDiscountPriceType = new();
        public readonly DataField<int> EventShopDrawDiscountPrice = new();
        public readonly DataField<PbEventShop> EventShop = new();
        public readonly DataField<int> DailyShopRefreshCount = new();
        public readonly DataField<long> DailyShopNextRefreshTs = new();
        /// <summary>
        /// CustomDataDef has a field of the same name whose elements are DailySlotInfo. Only an
        /// assignment to this one runs OnChangeDailyShopInfo.
        /// </summary>
        public readonly DataField<List<DailyShopInfo>> DailyShopInfos = new(Manager.Callbacks.OnChangeDailyShopInfo, false);
        public readonly DataField<int> CurruentMiniGameType = new();
        public readonly DataField<long> MiniGameTopRecord = new();
        public readonly DataField<PlayMode> LastPlayMode = new();

        /// <summary>True until the lobby has registered the local notifications, once in each session.</summary>
        public readonly DataField<bool> IsNeedLocalPushProcess = new(true, false);
        public readonly DataField<long> LastTimeBoxRewardTime = new();
        /// <summary>
        /// Null after every reset, where new() would have put an empty PartnerInfo that looks like
        /// a partner. Readers must check for null.
        /// </summary>
        public readonly DataField<SCShowPartner.PartnerInfo?> MyPartnerInfo = DataField<SCShowPartner.PartnerInfo?>.Optional();
        public readonly DataField<long> RegisterTime = new();
    }

    /// <summary>
    /// A DataField holds its value in memory only. What must survive a restart has to be stored
    /// separately, for example through PlayerPreferences.
    /// </summary>
    public sealed class CustomDataDef : CustomDataBase
    {
        public readonly DataField<HotTimeData> AttendanceData = new();
        public readonly DataField<HotTimeInfo> AttendanceConsecutiveInfo = new();
        public readonly DataField<HotTimeInfo> AttendanceCumulativeInfo = new();
        public readonly DataField<bool> IsAttendancePopupShown = new();
        public readonly DataField<bool> IsEventCenterPopupShown = new();
        public readonly DataField<bool> IsAttendanceForReturnedUserPopupShown = new();
        public readonly DataField<HotTimeData> HotTimeData = new();
        public readonly DataField<HotTimeInfo> HotTimeQuestInfo = new();
        public readonly DataField<HotTimeInfo> HotTimeLoginInfo = new();
        public readonly DataField<HotTimeData> RotationSkillData = new();
        public readonly DataField<int> TrainingGroundPlayCount = new();
        public readonly DataField<SCEventCenterData> EventCenterData = new();
        public readonly DataField<HashSet<int>> NewProfileBoxBorders = new();

        /// <summary>Receives true when the server announces that a partnership has begun, and false when it has ended.</summary>
        public readonly DataField<bool> PartnerChanged = new(volatilizeValue: true);
        public readonly DataField<SCMatchSchedule> MatchScheduleData = new();
        /// <summary>
        /// MatchScheduleData holds an empty object after a reset, not null, so a null check can't
        /// tell whether a schedule has arrived. This flag goes back to false together with it.
        /// </summary>
        public readonly DataField<bool> MatchScheduleDataReceived = new();
        public readonly DataField<List<GameMode>> PlayableGameModesToday = new();
        /// <summary>
        /// GameModeToDateTimesExpireTime decides when these times are out of date. A reset sets it
        /// to DateTime.MinValue, which any current time exceeds, so the empty dictionary already
        /// counts as expired.
        /// </summary>
        public readonly DataField<Dictionary<GameMode, (DateTime Open, DateTime Close)>> GameModeToDatetimes = new();

        /// <summary>The moment after which the open times are out of date. The next query then updates them.</summary>
        public readonly DataField<DateTime> GameModeToDateTimesExpireTime = new();

        /// <summary>The moment after which other modes are open, so screens must be rebuilt.</summary>
        public readonly DataField<DateTime> GameModeExpireTime = new();
        public readonly DataField<Dictionary<GameMode, GameMode>> CurrentGameModeGroups = new();
        public readonly DataField<Dictionary<GameMode, GameMode>> NextGameModeGroup = new();
        public readonly DataField<bool> IsTutorialStandard1Started = new();
        public readonly DataField<bool> IsTutorialEnterMatchStarted = new();

        /// <summary>
        /// Like the other flags here, it returns to false when the group is reset, so it remembers
        /// something for one session and not for the device.
        /// </summary>
        public readonly DataField<bool> IsNoticeOpendAtLobby = new();
        public readonly DataField<bool> IsGuxBannerOpendAtLobby = new();
        public readonly DataField<bool> IsGuxPromotion1OpendAtLobby = new();
        public readonly DataField<bool> IsGuxPromotion2OpendAtLobby = new();
        public readonly DataField<bool> IsSeasonClosedPopupOpend = new();
        public readonly DataField<bool> IsClubNotificationAtLobby = new();
        public readonly DataField<bool> IsClubWaitingListNotificationAtClub = new();
        public readonly DataField<bool> IsClubAttendanceNotificationAtClub = new();
        public readonly DataField<int> WinningStreakCount = new();
        public readonly DataField<string> WatchingTarget = new();
        public readonly DataField<bool> IsWatching = new();
        public readonly DataField<int> UnlockContentsIDToNotify = new();

        /// <summary>The player's level at the start of the last battle on the island. 0 if the island has shown what has changed since.</summary>
        public readonly DataField<int> LevelBeforeIslandBattle = new();
        public readonly DataField<RewardedAdSource> TimeRewardRewardedAdState = new();
        public readonly DataField<List<ShopBannerData>> ShopBannerList = new();
        public readonly DataField<List<DailySlotInfo>> DailyShopInfos = new();

        /// <summary>Never assigned. Its OnChanged handlers receive the id of each item that the player gains.</summary>
        public readonly DataField<int> OnRefreshNewTag = new();

        /// <summary>
        /// Reads only the quest events. The login and attendance events are reached through
        /// GetHotTimeInfo. The sequence belongs to the object held at the time of the call, so a
        /// caller that keeps it doesn't follow a later assignment.
        /// </summary>
        public IEnumerable<PbTimedEventInfo> GetTimedEvents() => HotTimeQuestInfo.Value.List;

        /// <summary>Returns null for events in which the player makes no progress.</summary>
        public HotTimeInfo? GetHotTimeInfo(TimedEventType type) => type switch
        {
            TimedEventType.TET_ATTEND_CUMULATIVE => AttendanceCumulativeInfo.Value,
            TimedEventType.TET_ATTEND_CONSECUTIVE => AttendanceConsecutiveInfo.Value,
            TimedEventType.TET_HOTTIME_LOGIN => HotTimeLoginInfo.Value,
            TimedEventType.TET_HOTTIME_QUEST => HotTimeQuestInfo.Value,
            _ => null,
        };
    }
}
