/*
 * Holds the values and click actions that the lobby's main view, the island behind it and the
 * click blocker display. There is no logic here: parts such as SkillSummary and helpers such as
 * SocialPages write to the Value of a field and put their actions into the button fields. The
 * field objects are readonly and created with the view, so code changes what a field holds and not
 * the field itself; FriendPortrait is the exception. A text, its visibility flag and its button
 * are separate fields, and the writer has to keep them in step.
 */
using Kiv.Client.Widgets;

namespace Kiv.Client.Lobby;

/// <summary>The lobby's main view. Some screens fill their own part of it.</summary>
public sealed class ProxyData_Lobby : ProxyData
{
    /// <summary>False while a screen covers the lobby.</summary>
    public readonly BoolField ActiveControls = new();
    public readonly ButtonField PlazaButton = new();

    /// <summary>Whether each screen exists. The button of a missing screen is hidden.</summary>
    [FieldIndexer(typeof(ELobbyScreen))] public readonly BoolField[] Has = Populate<BoolField, ELobbyScreen>();

    /// <summary>Whether the button of each screen has a blue dot.</summary>
    [FieldIndexer(typeof(ELobbyScreen))] public readonly BoolField[] HasNews = Populate<BoolField, ELobbyScreen>();

    /// <summary>Whether the button of each screen says "New", because the player hasn't been there yet.</summary>
    [FieldIndexer(typeof(ELobbyScreen))] public readonly BoolField[] IsNew = Populate<BoolField, ELobbyScreen>();

    // The front of the Play card.
    public readonly BoolField ActiveModeButtonGroup = new(), ActiveWaitLeaderChoiceRoot = new(), ActiveMatchGuideEffect = new(), LadderInRestActive = new(),
        LastMatchLockedByScheduleActive = new(), LastMatchLockedByCreditActive = new(), LastMatchLockedByLevelOrCreditActive = new(),
        LastMatchPeriodLabelActive = new(), ActiveRandomMatchLockedByCredit = new(), ArcadeModeButtonLockActive = new(), AIMatchContentsLockActive = new(),
        CustomMatchLockActive = new(), IsActiveProtectiveMechanism = new();
    /// <summary>
    /// The lock flags above are separate from these buttons. Setting a flag doesn't remove the
    /// action, so both have to be considered when a mode is locked.
    /// </summary>
    public readonly ButtonField LastMatchButtonField = new(), OnClickRandomMatchButton = new(), ArcadeModeButton = new(), TeamMatchButtton = new(),
        OnClickPracticeButton = new(), CustomMatchButton = new();
    /// <summary>
    /// LastMatchPeriodLabel has its own flag, LastMatchPeriodLabelActive, so writing the text alone
    /// doesn't show it.
    /// </summary>
    public readonly StringField LastMatchGroupLabel = new(), LastMatchModeLabel = new(), LastMatchLineupLabel = new(), LastMatchDurationLabel = new(),
        LastMatchLockedMessage = new(), LastMatchPeriodLabel = new(), AIProtectivePlayCount = new(),
        ModeSelectLockLevelLabel = new(), AIMatchLimitLevel = new(),
        CustomMatchLimitLevel = new();
    public readonly SpriteField LastMatchImage = new();

    // The choice of the computer's level.
    public readonly BoolField ActiveAISelectableUIGroup = new(), ActiveAI1vs1 = new();
    /// <summary>
    /// The three levels and the cancel button belong to one group, which ActiveAISelectableUIGroup
    /// shows or hides as a whole.
    /// </summary>
    public readonly ButtonField OnClickEasyAIMatching = new(), OnClickNormalAIMatching = new(), OnClickHardAIMatching = new(),
        OnClickCancelSelectingAILevel = new();
    /// <summary>
    /// Holds the state of the toggle. ActiveAI1vs1 is a separate flag and doesn't change with it.
    /// </summary>
    public readonly ToggleField AI1vs1 = new();

    // The search for a match.
    public readonly BoolField ActiveMatchingUIGroup = new(), ActiveExpectedMatchTime = new(), ActiveLadderMark = new(), ActiveRandomMark = new(),
        ActiveExperimentalMark = new(), MatchingTimeRemainderUIActivation = new();
    /// <summary>
    /// The times are texts, so the writer has to format the seconds and write them again as time
    /// passes.
    /// </summary>
    public readonly StringField MatchingStateText = new(), ElapseMatcingTime = new(), ExpectedMatchTime = new(),
        MatchingGroupLabel = new(), LadderTextCurrent = new(), LadderRatingLabel = new(), LadderMatchingSeasonInfoLabel = new(),
        SeasonPeriodOnLadderMatching = new();
    public readonly SpriteField RandomMatchSprite = new(), MatchingGroupTitleBackGround = new(), LadderMarkCurrent = new(),
        LadderTypeCurrent = new();
    public readonly AnimatorField RandomSelectedAnimation = new();
    public readonly ButtonField MatchCancel = new();

    // The equipped skills.
    public readonly BoolField ActiveSuperSkillSlot = new(), SelectedSuperSkillLevelActive = new(), SelectedSuperSkillRotationActive = new(),
        ActiveInsufficientEquippedGameItem = new();
    /// <summary>
    /// SkillSummary.Refresh gets the level's background from the same call as its text, so the two
    /// always match.
    /// </summary>
    public readonly SpriteField SelectedSuperSkillSprite = new(), SelectedSuperSkillLevelBgSprite = new();
    /// <summary>
    /// Both texts can be out of date while hidden. InsufficientGameItem keeps its last message when
    /// no skill is scarce, and only ActiveInsufficientEquippedGameItem takes it off the screen.
    /// </summary>
    public readonly StringField SelectedSuperSkillLevel = new(), InsufficientGameItem = new();
    /// <summary>
    /// The first opens the skill screen at the super skill and also carries its tooltip. The second
    /// looks up the scarce skill at the time of the click.
    /// </summary>
    public readonly ButtonField OnOn_OffSuperSkillWindow = new(), OnGoToGameItemShop = new();
    /// <summary>
    /// Slot 0 shows BasicSkill1 and slot 1 shows BasicSkill2. SkillSummary uses these fixed
    /// indices, so fewer than two slots would make its constructor throw. The number stands in the
    /// attribute and in the call, and both must agree.
    /// </summary>
    [FieldCapacity(2)] public readonly GameItemSet[] GameItemSlots = Populate<GameItemSet>(2);

    // The signs around the player's character.
    public readonly BoolField ClubLabelActive = new(), ActvieLeaderMarkForMyCharacter = new(), ActiveBoosterVirir = new(), ActiveBoosterExp = new(),
        IsWriting = new();
    /// <summary>
    /// The two booster texts are shown with ActiveBoosterVirir and ActiveBoosterExp, and the club's
    /// name with ClubLabelActive.
    /// </summary>
    public readonly StringField ClubLabel = new(), VirirBooster = new(), ExpBooster = new();
    public readonly ChatBubbleField PlayerChatBubbble = new(), FriendChatBubble = new();
    public readonly EventField OnEventShowEmoticonMe = new(), OnEventShowEmoticonFriend = new();

    // The party.
    public readonly BoolField ActiveFriendInviteBtn = new(), FriendInvitationContentsLockActive = new(), ActiveInviteNow = new(), ActiveUserInfo = new(),
        ActiveLeadermarkForFriend = new(), InvitedFriendClubLabelActive = new(), FriendIsComputer = new();
    public readonly ButtonField InviteFrined = new(), OnCancelInvitation = new(), LeaveParty = new(), OnFriendProfileClick = new();
    public readonly StringField FriendInvitationLimitLevel = new(), InvitedFriendnickName = new(), InvitedFriendLv = new(),
        InvitedFriendClubLabel = new(), WaitingFriendLabel = new(), LeaderStateLabel = new();
    public readonly SpriteField FriendLadderTier = new();
    /// <summary>
    /// Has the same length as FriendSkillSprites, so one slot number serves both arrays. Change the
    /// two lengths together.
    /// </summary>
    [FieldCapacity(3)] public readonly BoolField[] FriendSkillsActive = Populate<BoolField>(3);
    [FieldCapacity(3)] public readonly SpriteField[] FriendSkillSprites = Populate<SpriteField>(3);
    /// <summary>
    /// Not readonly and not created here, unlike the other fields. The null! only quiets the
    /// compiler, so using the portrait before it has been assigned throws.
    /// </summary>
    public Portrait FriendPortrait = null!;

    // The row of buttons at the lower edge.
    public readonly ButtonField CharacterChange = new(), ShopOpen = new(), SkillOpen = new(), PetOpen = new(), CoreLabOpen = new(), FriendOpen = new(),
        ClubOpen = new(), RankingOpen = new();
    public readonly BoolField ActiveNewEquipment = new(), ActiveShopRedDot = new(), DetailSkillManagmentRoomNotifyActive = new(), ActivePetRedDot = new(),
        ActiveCoreGachaRedDot = new(), ActiveClubRedDot = new(), ActiveWeeklyRankingPointEffect = new();
    /// <summary>
    /// Seven of the eight buttons above have a lock or block flag here. FriendOpen has none.
    /// </summary>
    public readonly BoolField ActiveLockCharacter = new(), ActiveShopBlocked = new(), ActiveLockSkill = new(), ActiveLockPet = new(),
        ActiveLockedCoreLab = new(), ActiveClubButtonLocked = new(), RankingBlockedMarkActive = new();
    /// <summary>
    /// The unlock levels cover the character, skills, pets, core lab and club. The shop and the
    /// ranking can be blocked too but have no level text in this group.
    /// </summary>
    public readonly StringField TextCharacterUnlockLevel = new(), TextSkillUnlcokLevel = new(), TextPetUnlockLevel = new(), TextCoreLaUnlockableLevel = new(),
        ClubLimitLevel = new(), WeeklyRankingPointDelta = new(), SeasonInfoText = new(), BestScoreModeText = new(), BestScoreText = new();
    public readonly SpriteField BestScoreTierSprite = new();

    // The season pass.
    public readonly BoolField BubblePassButtonLockActive = new(), BubblePassProgressActivation = new();
    public readonly BoolField BubblePassRedDotActive = new(), ActiveBubblePointText = new();
    public readonly ButtonField BubblePassButton = new(), BubblePassQuestButton = new();
    /// <summary>
    /// BubblePassProgressLabel and BubblePassProgressSlider show the same progress in two fields,
    /// so write both when it changes.
    /// </summary>
    public readonly StringField BubblePassLimitLevel = new(), BubblePassRankLabel = new(), BubblePassProgressLabel = new(), BubblePassQuestLabel = new(),
        BubblePassQuestProgressLabel = new(), BubblePointText = new();
    public readonly SliderField BubblePassProgressSlider = new();
    /// <summary>
    /// A different number of effects needs a change in the attribute and in the call.
    /// </summary>
    [FieldCapacity(5)] public readonly BoolField[] ActiveBubblePointEffects = Populate<BoolField>(5);

    // The column of events.
    public readonly ButtonField GrowthGuideButton = new(), NewbieQuestButton = new(), EventOpen = new(), DailyShopOpen = new(), EventShopOpen = new(),
        SpecialEventShopButton = new(), OpenFirstPaidPurchaseButton = new(), GachaButton = new(), ButtonBingoBook = new(), TreasureIslandOpen = new(),
        SeasonEventButton = new(), NextLevelContentsButton = new(), ModeSwitchButton = new();
    /// <summary>
    /// Each of these three has a visibility flag in the next group: ActivePackageShopButton,
    /// ActivationBoxManagementRoomButton and ActiveTimeRewardButton.
    /// </summary>
    public readonly ButtonField PackageShopOpen = new(), BoxManagmentRoomOpenButton = new(), TimeRewardButton = new();
    public readonly BoolField ActivePackageShopButton = new(), PackageShopNewTagActive = new(), ActivationBoxManagementRoomButton = new(),
        BoxManagmentRoomNotifyActive = new(), ActiveWinningBoxEffect = new(), ActiveTimeRewardButton = new(), ActiveTimeRewardRedDot = new();
    /// <summary>
    /// GrowthGuideButton, GachaButton and TreasureIslandOpen have no visibility flag in this group.
    /// The treasure island has a lock flag instead, with its level in TreasureIslandLimitLevel.
    /// </summary>
    public readonly BoolField NewbieQuestButtonActive = new(), ActiveEventButton = new(), ActiveDailyShopButton = new(), ActiveEventShopButton = new(),
        ActiveSpecialEventShopButton = new(), ActiveFirstPaidPurcaseButton = new(), ActiveBingoBookButton = new(), ActiveSeasonEventButton = new(),
        ActiveNextLevelContentsButton = new(), ActiveModeSwitchButton = new(), IsMonsterModeNew = new(), TreasureIslandContentsLockActive = new();

    public readonly BoolField ActiveGrowthGuideRedDot = new(), NewbieQuestNewTagActive = new(), ActiveEventCenterRedDot = new(), ActiveDailyShopRedDot = new(),
        ActiveSpecialEventShopNewTag = new(), ActiveGachaRedDot = new(),
        ActiveSeasonEventReddot = new(), ActiveSeasonEventWinCountSlider = new();
    /// <summary>
    /// SeasonEventRemainingTime is plain text and doesn't count down by itself.
    /// </summary>
    public readonly StringField TreasureIslandLimitLevel = new(), GrowthGuideRedDotCount = new(), GachaTicketCount = new(),
        EvenShopPeriodText = new(), SpecialEventShopButtonLabel = new(),
        SeasonEventTitle = new(), SeasonEventRemainingTime = new(), SeasonEventWinCountText = new();
    public readonly SpriteField SeasonEventButtonSprite = new(), NextLevelContentSprite = new(), GrowthGuideTipSign = new();
    /// <summary>
    /// Shown through ActiveSeasonEventWinCountSlider. The count beside it, SeasonEventWinCountText,
    /// has to be written separately.
    /// </summary>
    public readonly SliderField SeasonEventWinCountSlider = new();

    // The speech bubble with quests and tips.
    public readonly BoolField ActiveGrowthGuideSpeechBubble = new();
    public readonly StringField GrowthGuideTipText = new();
    public readonly ButtonField GrowthGuideTipButton = new();

    // The button for a survey on the web.
    public readonly BoolField ActiveSurveyButton = new(), ActiveSurveyNewTag = new();
    /// <summary>
    /// Set by SocialPages.ShowSurvey only when a survey fits the player's level. Without one the
    /// old action stays, but ActiveSurveyButton hides the button.
    /// </summary>
    public readonly ButtonField SurveyOpen = new();

    // The buttons for the game's web pages.
    public readonly BoolField ActiveButtonSocialPlus = new(), ActiveMiniPopupSocial = new(), ActiveButtonFacebook = new(),
        ActiveButtonPortalCafe = new(), ActiveButtonKivTv = new();
    /// <summary>
    /// ButtonSocialPlus opens the small popup. Each of the other three closes it and then opens its
    /// page. ButtonSocialPlus is itself shown only if at least one of them is.
    /// </summary>
    public readonly ButtonField ButtonSocialPlus = new(), ButtonFacebook = new(), ButtonPortalCafe = new(), ButtonKivTv = new();
    /// <summary>
    /// Its Value is the action that closes the popup. SocialPages.Bind copies it into the page
    /// buttons, so it must be set before they are bound.
    /// </summary>
    public readonly MiniPopupField MiniPopupSocial = new();

    // Short notices.
    public readonly BoolField OnlineUserNoticeActive = new(), ActiveFollowPopup = new(), ActiveFollowBackButton = new();
    public readonly StringField OnlineUserNoticeLabel = new(), FollowPopupContent = new();
    public readonly ButtonField FollowPopupFollowButton = new(), FollowPopupProfileButton = new();

    /// <summary>One of the two basic skills.</summary>
    public sealed class GameItemSet
    {
        /// <summary>
        /// WarningMaskActive depends on FreePass: SkillSummary shows the mask only for a skill that
        /// has no free pass and can't be selected.
        /// </summary>
        public readonly BoolField Active = new(), FreePass = new(), WarningMaskActive = new();
        public readonly SpriteField Sprite = new(), FreePassIcon = new();
        /// <summary>
        /// Carries a colour as well as the text. SkillSummary derives both from the same count.
        /// </summary>
        public readonly StringField Count = new();
        public readonly ButtonField Button = new();
    }
}

/// <summary>The island behind the lobby, with the places for the player and the partner.</summary>
public sealed class ProxyData_LobbyBackground : ProxyData
{
    [FieldIndexer(typeof(ELobbyCharacterSlot))]
    public readonly CommonProxySets.CharacterSlotSet[] CharacterSlotSets = Populate<CommonProxySets.CharacterSlotSet, ELobbyCharacterSlot>();

    /// <summary>
    /// The values index CharacterSlotSets: kMe is 0 and kFriend is 1. Reordering them would swap
    /// the two places.
    /// </summary>
    public enum ELobbyCharacterSlot { kMe, kFriend }
}

/// <summary>Blocks all clicks while the platform shows its own pages.</summary>
public sealed class ProxyData_BlockerForBanner : ProxyData
{
    /// <summary>
    /// Controls only the circle, so clicks can be blocked with or without it.
    /// </summary>
    public readonly BoolField EnableLoadingCircle = new();
}
