/*
 * Connects the lobby's buttons to commands and screens, and keeps their visibility, locks and
 * countdowns up to date. The constructor binds the click actions once, registers the data that
 * calls for a refresh and requests the newbie quest info. Refresh recomputes everything shown from
 * the party, the match search, unlock levels and server data, and ends with EachSecond, which
 * handles just the parts that depend on the clock. ShowGains stands apart: it consumes the pending
 * ranking points, so a second call shows none.
 */
using Kiv.Client.Shops;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Economy;
using Kiv.Tables.Items;
using Kiv.Tables.Menus;
using static Kiv.Tables.Menus.ELobbyCommandType;

namespace Kiv.Client.Lobby;

/// <summary>
/// The row of buttons at the lower edge and the column of events. Sets what each button opens, when it is visible and when it is locked.
/// </summary>
internal sealed class LobbyMenu : ILobbyPart
{
    private readonly GameStageLobby _lobby;
    private readonly ProxyData_Lobby _view;

    public LobbyMenu(GameStageLobby lobby, ProxyData_Lobby view)
    {
        (_lobby, _view) = (lobby, view);
        BindDock();
        BindEvents();
        SocialPages.SetSocialMiniPopupArea(view);
        lobby.RefreshOn(DataManager.Billing.ServerData.PaidPurchaseHistory);
        lobby.RefreshOn(DataManager.Inventory.CustomData.BoosterInfos);
        lobby.RefreshOn(DataManager.Invitations.CustomData.InvitationStatus);
        lobby.RefreshOn(DataManager.User.ServerData.LadderProfiles);
        // Visits to screens count for the first steps before these open.
        KivGameServerManager.Instance.SendCSSCNewbieQuestInfo();
    }

    public void Refresh()
    {
        // The enum value is the index into Has, so the view needs an entry for each ELobbyScreen
        // value.
        foreach (var screen in Enum.GetValues<ELobbyScreen>())
            _view.Has[(int)screen].Value = _lobby.Screens.Has(screen);
        ShowLocks();
        ShowEvents();
        ShowStanding();
        // Sets the countdowns right away, so they don't show old values until the next tick.
        EachSecond();
    }

    public void EachSecond()
    {
        var shop = DataManager.User.ServerData.EventShop.Value;
        // The end time doubles as the condition: an event shop that is locked, not offered or not
        // yet started passes 0, which lies in the past and so hides the button.
        ShowUntil(_view.ActiveEventShopButton, _view.EvenShopPeriodText,
            Offers(ELobbyScreen.kEventShop, EUnlockIdForContents.kEventShop) && ServerTime.UtcNow.ToTimestamp() > shop.start_ts ? shop.end_ts : 0);
        ShowUntil(_view.ActiveBoosterExp, _view.ExpBooster, DataManager.Inventory.GetShopBoosterExpireTimestamp(EBoostItem.kExpBoost));
        ShowUntil(_view.ActiveBoosterVirir, _view.VirirBooster, DataManager.Inventory.GetShopBoosterExpireTimestamp(EBoostItem.kVirirBoost));
    }

    /// <summary>Shows the points that the last match has added to the weekly ranking.</summary>
    public void ShowGains()
    {
        var gain = DataManager.Match.CustomData.WeeklyRankingPointDelta;
        // Switched off first, so that a new gain turns the flag from false to true even if the
        // last effect left it on.
        _view.ActiveWeeklyRankingPointEffect.Value = false;
        _view.WeeklyRankingPointDelta.Value = $"+ {gain.Value}";
        _view.ActiveWeeklyRankingPointEffect.Value = gain.Value != 0;
        // Spent once shown. A gain of 30 shows "+ 30" now, and the next call finds 0 and leaves
        // the effect off.
        gain.Value = 0;
    }

    private static void ShowUntil(ProxyData.BoolField isShown, ProxyData.StringField timeLeft, long end)
    {
        // Both times are in Unix seconds. An end of 1000 at time 940 leaves one minute; at time
        // 1000 nothing is left, so the control is hidden and its text emptied.
        var left = TimeSpan.FromSeconds(end - ServerTime.UtcNow.ToTimestamp());
        isShown.Value = left > TimeSpan.Zero;
        timeLeft.Value = isShown ? DateTimeUtility.LeftTimeToString(left) : "";
    }

    private static void ShowLock(ProxyData.BoolField isLocked, ProxyData.StringField level, EUnlockIdForContents feature)
    {
        isLocked.Value = !feature.IsUnlock();
        // The level text is set whether or not the feature is locked; isLocked alone tells the two
        // apart.
        level.Value = ModeAccess.LimitText(feature.RequiredLevel());
    }

    private bool Offers(ELobbyScreen screen, EUnlockIdForContents feature) => _lobby.Screens.Has(screen) && feature.IsUnlock();

    /// <summary>
    /// Builds a click action that tests the lock at the time of the click, so a level gained since
    /// binding counts. ContentsLockProcess returning true stops the command. Without a feature
    /// there is no test here and the command runs directly.
    /// </summary>
    private Action Run(ELobbyCommandType command, EUnlockIdForContents? feature = null, LobbyCommandArgs? args = null) => () =>
    {
        if (feature == null || !PopupImplLockedContent.Instance.ContentsLockProcess(feature.Value))
            _lobby.ExecuteLobbyCommand(command, args);
    };

    /// <summary>
    /// Makes no unlock check of its own. For the event buttons bound with it, ShowEvents hides the
    /// button while the feature is locked.
    /// </summary>
    private Action Open(ELobbyScreen screen) => () => _lobby.Screens.Open(screen);

    private void BindDock()
    {
        _view.CharacterChange.Value = Run(kOpenCharacter, EUnlockIdForContents.kCharacter);
        _view.SkillOpen.Value = Run(kOpenSkillSuperSkill, EUnlockIdForContents.kSkill, new SkillCommandArgs(0));
        _view.InviteFrined.Value = Run(kOpenInvitation, EUnlockIdForContents.kFriendInvitation);
        _view.ShopOpen.Value = Run(kOpenShop);
        _view.PetOpen.Value = Run(kOpenPet);
        _view.CoreLabOpen.Value = Run(kOpenCoreLab);
        _view.FriendOpen.Value = Run(kOpenFriend);
        _view.ClubOpen.Value = Run(kOpenClub);
        _view.RankingOpen.Value = Open(ELobbyScreen.kRanking);
    }

    private void BindEvents()
    {
        // GuideBubble also uses this action for messages that bring none of their own, so a change
        // here alters what a click on the bubble does.
        _view.GrowthGuideButton.Value = () => _lobby.Screens.OpenAlone(ELobbyScreen.kGrowthGuide);
        _view.NewbieQuestButton.Value = Open(ELobbyScreen.kNewbieQuest);
        _view.EventOpen.Value = Open(ELobbyScreen.kEventCenter);
        _view.DailyShopOpen.Value = Open(ELobbyScreen.kDailyShop);
        _view.EventShopOpen.Value = Run(kOpenEventShop);
        _view.SpecialEventShopButton.Value = Run(kOpenSpecialEventShop);
        // The target of a method group is fixed here, unlike in the lambdas, which read _lobby
        // when clicked. Shops, and MatchEntry below, must therefore exist before the menu is
        // built.
        _view.OpenFirstPaidPurchaseButton.Value = _lobby.Shops.OpenFirstPaidPurcahsePopup;
        _view.GachaButton.Value = Run(kOpenGacha);
        _view.ButtonBingoBook.Value = Run(kOpenBingoBook);
        _view.TreasureIslandOpen.Value = Run(kOpenTreasureIsland);
        // These commands also run when the player clicks a disabled button, because they show why the screen can't be opened.
        (_view.ButtonBingoBook.Refused, _view.TreasureIslandOpen.Refused) = (_view.ButtonBingoBook.Value, _view.TreasureIslandOpen.Value);
        _view.ModeSwitchButton.Value = _view.ModeSwitchButton.Refused = _lobby.MatchEntry.OnTryMonsterMode;
        _view.PlazaButton.Value = GameStageLobby.EnterPlaza;
        // Runs on a click while the button is disabled, which ShowLocks does during a match
        // search, and tells the player why.
        _view.PlazaButton.Refused = static () => Tell.Line(ErrorCode.EC_PLAZA_IN_MATCHING);
        _view.NextLevelContentsButton.Value = () => _lobby.GetStageImpl<StageImplContentUnlockList>()?.Open(null);
    }

    private void ShowLocks()
    {
        ShowLock(_view.ActiveLockCharacter, _view.TextCharacterUnlockLevel, EUnlockIdForContents.kCharacter);
        ShowLock(_view.ActiveLockSkill, _view.TextSkillUnlcokLevel, EUnlockIdForContents.kSkill);
        ShowLock(_view.ActiveLockPet, _view.TextPetUnlockLevel, EUnlockIdForContents.kPet);
        ShowLock(_view.ActiveLockedCoreLab, _view.TextCoreLaUnlockableLevel, EUnlockIdForContents.kCoreLaboratory);
        ShowLock(_view.ActiveClubButtonLocked, _view.ClubLimitLevel, EUnlockIdForContents.kJoinClub);
        ShowLock(_view.BubblePassButtonLockActive, _view.BubblePassLimitLevel, EUnlockIdForContents.kBubblePass);
        ShowLock(_view.TreasureIslandContentsLockActive, _view.TreasureIslandLimitLevel, EUnlockIdForContents.kTreasureIsland);
        ShowLock(_view.FriendInvitationContentsLockActive, _view.FriendInvitationLimitLevel, EUnlockIdForContents.kFriendInvitation);
        _view.ActiveShopBlocked.Value = !ShopEntrances.IsShopAvailable;
        _view.RankingBlockedMarkActive.Value = !DataManager.Maintenance.IsAvailableContent(MaintenanceContent.MC_RANKING);
        // Enable is separate from the lock marks above: those follow the player's level, these
        // follow the party and the search. A button can be unlocked and still disabled.
        _view.TreasureIslandOpen.Enable = !_lobby.Party.IsEngaged && !_lobby.Matching.IsUnderWay;
        _view.PlazaButton.Enable = !_lobby.Matching.IsUnderWay;
        _view.ModeSwitchButton.Enable = !_lobby.Party.HasFriend;
        // Needs the search to be in the mode selection state itself, as well as no partner.
        _view.ButtonBingoBook.Enable = !_lobby.Party.HasFriend && _lobby.Matching.State == EMatchingStateType.kSelectMode;
    }

    private void ShowEvents()
    {
        _view.ActiveEventButton.Value = Offers(ELobbyScreen.kEventCenter, EUnlockIdForContents.kEventCenter);
        _view.ActiveDailyShopButton.Value = Offers(ELobbyScreen.kDailyShop, EUnlockIdForContents.kDailyShop);
        _view.ActiveBingoBookButton.Value = Offers(ELobbyScreen.kBingoBook, EUnlockIdForContents.kBingoBook);
        // Being offered isn't enough: the button stays hidden while the quest info has no slots.
        _view.NewbieQuestButtonActive.Value = Offers(ELobbyScreen.kNewbieQuest, EUnlockIdForContents.kNewbieQuest)
            && DataManager.Quest.CustomData.NewbieQuestInfo.Value.SlotInfos.Count > 0;
        _view.ActiveFirstPaidPurcaseButton.Value = Offers(ELobbyScreen.kFirstPurchase, EUnlockIdForContents.kFirstPurchase)
            && PopupImplPackagePurchase.CanBuyFirstPurchase();
        _view.ActiveModeSwitchButton.Value = EUnlockIdForContents.kMonsterMode.IsUnlock();
        // Null when the feature is locked or no sale is on. The button, its label and the new tag
        // all derive from this one value, so they can't disagree.
        var sale = EUnlockIdForContents.kSpecialEventShop.IsUnlock() ? _lobby.Shops.SpecialSale : null;
        _view.ActiveSpecialEventShopButton.Value = sale != null;
        _view.SpecialEventShopButtonLabel.Value = sale?.LobbyButtonLabel ?? "";
        _view.ActiveSpecialEventShopNewTag.Value = sale != null && ShopEntrances.IsNew(sale);
        SocialPages.ShowSurvey(_view);
        // The first entry among the coming unlocks, or null when there are none, which hides the
        // button.
        var next = ContentsUnlockTable.GetDefault().GetNextUnlockContentsByCurrentLevel(DataManager.User.ServerData.Level).FirstOrDefault();
        _view.ActiveNextLevelContentsButton.Value = next != null;
        _view.NextLevelContentSprite.Value = JOVResources.Load<Sprite>(next?.Spritepath);
    }

    private void ShowStanding()
    {
        // Without a ladder profile the season and score fields keep what they had.
        if (DataManager.User.GetBestLadderProfile() is not { } best)
            return;
        _view.SeasonInfoText.Value = I18N.Format("RANKED:WORD_SEASON_NUMBER", DataManager.Season.ServerData.CurrentSeason.Value);
        // A group other than casual or survival falls through to the revival label, so a new mode
        // group needs its own case here.
        _view.BestScoreModeText.Value = I18N.Get(DataManager.User.GetGameModeGroupByRankingMode(best.ranking_mode) switch
        {
            GameMode.GM_21_CASUAL_MODE => "GAMEMODE:WORD_GROUP_CASUAL",
            GameMode.GM_21_SURVIVAL_MODE => "GAMEMODE:WORD_GROUP_SURVIVAL",
            _ => "GAMEMODE:WORD_GROUP_REVIVAL",
        });
        _view.BestScoreTierSprite.Value = UIResourceWrapper.LoadLadderSprite((int)best.ladder_tier);
        _view.BestScoreText.Value = $"{best.ladder_rating}";
    }
}
