using Kiv.Client.Platform;
using Kiv.Client.Tutorials;
using Kiv.Client.Widgets;
using Kiv.Engine.Ui;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Menus;
using static Kiv.Tables.Menus.ELobbyCommandType;

namespace Kiv.Client.Lobby;

// Runs lobby commands. Screens, quests, notices and links don't open other screens directly: they send a command, and the lobby checks
// whether it may run now.
public sealed partial class GameStageLobby
{
    public void ExecuteLobbyCommand(ELobbyCommandType commandType, LobbyCommandArgs? args = null)
    {
        switch (commandType)
        {
            case kOpenShop:
                Shops.OpenShop(args as ShopCommandArgs ?? new ShopCommandArgs());
                break;
            case kOpenShopGacha:
                Shops.OpenShop(new StOpenShopData(EShopMode.kShop, ShopTableEnums.ECategory.kGacha));
                break;
            case kOpenMoneyShop:
                Shops.OpenShop(new StOpenShopData(EShopMode.kNewShop, ShopTableEnums.ECategory.kMoney));
                break;
            case kOpenSpecialEventShop:
                Shops.OpenSpecialEventShop();
                break;
            case kOpenGacha or kOpenGachaGrowth or kOpenGachaSpecial:
                OpenGacha(commandType, args);
                break;
            case kOpenMyProfileReplay:
                OpenMyProfile(commandType);
                break;
            case kOpenMyProfile or kOpenMyProfilePartner:
                OpenMyProfile(commandType);
                LobbyTutorials.TryStart(this, ETutorialType.kGuidePartner);
                break;
            case kOpenCharacter:
                OpenScreenOf(commandType, args);
                LobbyTutorials.TryStart(this, ETutorialType.kGuideChangeCharacter);
                break;
            case kOpenSkill or kOpenSkillSuperSkill:
                OpenScreenOf(commandType, args);
                LobbyTutorials.TryStart(this, ETutorialType.kGuideGainSkillAndTrainingMenu);
                break;
            case kOpenCharacterClothes or kOpenCharacterClothesPemmo:
                OpenScreenOf(commandType, args);
                LobbyTutorials.GiveGiftOf(ETutorialType.kGuideChangeCharacter);
                break;
            case kOpenSkillBasicSkill:
                OpenScreenOf(commandType, args);
                LobbyTutorials.GiveGiftOf(ETutorialType.kGuideGainSkillAndTrainingMenu);
                break;
            case kOpenCoreLab when LobbyTutorials.TryStart(this, ETutorialType.kGuideCoreLab):
                // The guide itself opens the laboratory, with cores to practise on.
                break;
            case kOpenTrainingGround:
                OpenTrainingGround();
                break;
            case kTryCustomMatch:
                MatchEntry.OnTryCustomMatch();
                break;
            case kOpenMonsterMode:
                LobbyUI!.ModeSwitchButton.Value!();
                break;
            case kOpenLobby:
                Screens.ResetAllStageImpls();
                // The player comes here to play a match for a quest, so the focus begins at Play.
                EventSystem.Current?.ForgetFocus();
                break;
            default:
                OpenScreenOf(commandType, args);
                break;
        }
    }

    /// <summary>Whether the feature behind the command is locked. The command then only shows the player how to unlock it.</summary>
    public static bool IsLocked(ELobbyCommandType command) => RouteOf(command)?.Feature?.IsUnlock() == false;

    public void OnNoticeBoardSentCommand(ELobbyCommandType command)
    {
        if (IsMyStageEnabled())
            ExecuteLobbyCommand(command);
    }

    /// <param name="link">The link as it is written in the tables. An empty link does nothing.</param>
    public void FollowLink(string link)
    {
        if (IsMyStageEnabled() && LobbyCommandUtility.TryReadLink(link, out var command, out var number))
            ExecuteLobbyCommand(command, LobbyCommandArgs.Of(command, number));
    }

    /// <summary>
    /// Follows a link in a notice, which names a lobby command or a web page. If the command is unknown, the notice stays open.
    /// </summary>
    public void OnClickPopupNoticeHyperlink(string? url, Action closeCurrentNotice, Action closeAllNotices)
    {
        if (LobbyCommandUtility.TryGetCommandTypeFromURI(url, out var command, out var number))
        {
            closeAllNotices();
            ExecuteLobbyCommand(command, LobbyCommandArgs.Of(command, number));
        }
        else if (!LobbyCommandUtility.IsURIForAppInjection(url) && Web.ParseAddress(url) != null)
        {
            PlatformManager.Instance.OpenURLWithFullScreenWebView(url!);
            closeCurrentNotice();
        }
    }

    public void OpenProfile(string loginID, string nickname) => Screens.Open(ELobbyScreen.kProfile, new PlayerCommandArgs(loginID, nickname));

    public void OpenPresentFlower(string loginID) => Screens.Open(ELobbyScreen.kPresentFlower, new PlayerCommandArgs(loginID));

    /// <summary>Plays a replay that the player has chosen in a profile.</summary>
    public void ReplayTransition(StageContext replay) => UISceneManager.MoveNext(StageEnum.kGameReplay, replay, ignoreGlobalBackBtnVisibility: true);

    public static void EnterPlaza() =>
        Server.SendPlazaJoin(UISceneManager.IfStillHere<SCPlazaJoin>(OnPlazaJoinReceived, Server.SendPlazaQuit));

    public void OnLogout() => Server.SendCSLogout(new CSLogout(), static () => PlatformManager.Instance.Logout());

    private static void OnPlazaJoinReceived(SCPlazaJoin reply)
    {
        if (reply.result != ErrorCode.EC_OK)
        {
            Tell.Box(reply.result);
            return;
        }

        UISceneManager.Rewind(StageEnum.kLobby);
        UISceneManager.MoveNext(StageEnum.kPlaza, new PlazaJoinContext(reply));
    }

    /// <summary>
    /// The screen that a command opens, the feature that must be unlocked for it, and whether all other screens close first.
    /// </summary>
    private static (ELobbyScreen Screen, EUnlockIdForContents? Feature, bool IsAlone)? RouteOf(ELobbyCommandType command) => command switch
    {
        kOpenPreferences or kOpenPreferencesBasic or kOpenPreferencesInterface or kOpenPreferencesSound => (ELobbyScreen.kPreferences, null, true),
        kOpenMailbox or kOpenMailboxSystem or kOpenMailboxGift or kOpenMailboxRequest => (ELobbyScreen.kMail, null, false),
        kOpenChat or kOpenChatGlobal or kOpenChatFriends or kOpenChatGuild => (ELobbyScreen.kChat, null, false),
        kOpenCharacter or kOpenCharacterClothes or kOpenCharacterClothesPemmo => (ELobbyScreen.kCharacter, null, true),
        kOpenPet => (ELobbyScreen.kPet, EUnlockIdForContents.kPet, true),
        kOpenArcadeCenter => (ELobbyScreen.kArcadeCenter, EUnlockIdForContents.kArcadeTab, true),
        kOpenBubblePassQuest or kOpenBubblePass or kOpenBubblePassBox => (ELobbyScreen.kBubblePass, EUnlockIdForContents.kBubblePass, true),
        kOpenRankingWeekly => (ELobbyScreen.kRanking, null, false),
        kOpenSkill or kOpenSkillSuperSkill or kOpenSkillBasicSkill => (ELobbyScreen.kSkill, null, true),
        kOpenFriend => (ELobbyScreen.kFriends, null, true),
        kOpenInvitation => (ELobbyScreen.kPartyInvitation, null, false),
        kOpenTrainingRoom or kOpenTrainingRoomSuperSkill => (ELobbyScreen.kTrainingMenu, EUnlockIdForContents.kTraining, true),
        kOpenAttendance => (ELobbyScreen.kAttendance, null, false),
        kOpenCoreLab => (ELobbyScreen.kCoreLab, EUnlockIdForContents.kCoreLaboratory, true),
        kOpenTreasureIsland => (ELobbyScreen.kTreasureIsland, EUnlockIdForContents.kTreasureIsland, true),
        kOpenLevelGuide => (ELobbyScreen.kLevelGuide, null, true),
        kOpenClub => (ELobbyScreen.kClub, EUnlockIdForContents.kJoinClub, false),
        kOpenSeasonEvent => (ELobbyScreen.kSeasonEvent, null, false),
        kOpenEventShop => (ELobbyScreen.kEventShop, null, false),
        kOpenBingoBook => (ELobbyScreen.kBingoBook, EUnlockIdForContents.kBingoBook, false),
        _ => null,
    };

    private void OpenScreenOf(ELobbyCommandType command, LobbyCommandArgs? args)
    {
        if (RouteOf(command) is not var (screen, feature, isAlone) || !Screens.Has(screen))
            return;
        // The island is the only screen that asks for the party before the level.
        if ((screen == ELobbyScreen.kTreasureIsland && Refuses(screen))
            || (feature != null && PopupImplLockedContent.Instance.ContentsLockProcess(feature.Value)) || Refuses(screen))
            return;
        if (feature != null)
            LobbyBadges.Visit(feature.Value);
        if (isAlone)
            Screens.ForceCloseAllStageImpls();
        Screens.Open(screen, args, command);
        if (screen == ELobbyScreen.kFriends)
            Promotions.CheckPartnerPromotion();
    }

    /// <summary>Returns true, and shows the reason, if the screen can't be opened during a search or in a party.</summary>
    private bool Refuses(ELobbyScreen screen)
    {
        var reason = screen switch
        {
            ELobbyScreen.kTrainingMenu when Matching.IsUnderWay => "TRAINING:MSG_ENTRY_REFUSED_MATCHING",
            ELobbyScreen.kTrainingMenu when Party.IsEngaged => "TRAINING:MSG_ENTRY_REFUSED_PARTY",
            ELobbyScreen.kTreasureIsland when Party.IsEngaged => "COMMON:MSG_CANNOT_USE_IN_PARTY",
            ELobbyScreen.kTreasureIsland when Matching.IsUnderWay => "COMMON:MSG_CANNOT_WHILE_MATCHING",
            ELobbyScreen.kBingoBook when Party.HasFriend => "COMMON:MSG_CANNOT_USE_IN_PARTY",
            ELobbyScreen.kBingoBook when Matching.State != EMatchingStateType.kSelectMode => "COMMON:MSG_CANNOT_WHILE_MATCHING",
            _ => null,
        };
        if (reason != null)
            Tell.Line(reason, screen == ELobbyScreen.kTrainingMenu ? 1.5f : 1, isModal: screen != ELobbyScreen.kBingoBook);
        return reason != null;
    }

    /// <summary>
    /// Opens the training ground, unless the player searches for a match or is in a party. Outside the lobby they wouldn't see that a match
    /// was found.
    /// </summary>
    private void OpenTrainingGround()
    {
        if (GameStageContainer.GetScene(StageEnum.kTrainingGround) == null || Refuses(ELobbyScreen.kTrainingMenu))
            return;
        Screens.ForceCloseAllStageImpls();
        UISceneManager.MoveNext(StageEnum.kTrainingGround);
    }

    private void OpenGacha(ELobbyCommandType command, LobbyCommandArgs? args)
    {
        if (!Screens.Has(ELobbyScreen.kGacha))
            return;
        Server.SendCSSCGachaInfo(new CSGachaInfo(), UISceneManager.IfStillHere<SCGachaInfo>(reply =>
        {
            if (reply.result == ErrorCode.EC_OK)
                Screens.OpenAlone(ELobbyScreen.kGacha, args, command);
        }));
    }

    private void OpenMyProfile(ELobbyCommandType command)
    {
        if (!Screens.Has(ELobbyScreen.kProfile))
            return;
        var me = DataManager.User.ServerData;
        if (command == kOpenMyProfile)
            DataManager.Profiles.ClearUserProfiles();
        Server.SendRequestSocialProfile(me.LoginID, LobbyTopBar.RefreshTopUserInfoFromProfile, forceUpdateCache: true);
        Screens.Open(ELobbyScreen.kProfile, new PlayerCommandArgs(me.LoginID, me.Nickname), command);
    }
}
