/*
 * Walks new players through the lobby's guides, narrations and notices and checks when each one
 * comes, ends and pays. A journey enters the lobby guided or unguided, lets a PlayerBot or single
 * keys answer the open requests, and then reads Manager, LobbyTutorials and the popups on screen.
 * WithAccount changes the account on the server, while DataManager holds what the client knows, so
 * some journeys have to set both. PlayUpTo, PlayAgain and ComeBack share the way through a short
 * match back to the lobby.
 */
using System.Numerics;
using Kiv.Client.Lobby;
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Rankings;
using Kiv.Client.Shops;
using Kiv.Client.Stages;
using Kiv.Client.Tutorials;
using Kiv.Client.Ui;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Kiv.Journeys.Online;
using Kiv.Journeys.Shops;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables.Characters;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Guides;
using Kiv.Tables.Items;
using Kiv.Tables.Menus;
using Kiv.Tables.Texts;
using static Kiv.Client.Tutorials.ETutorialType;
using static Kiv.Journeys.Lobby.LobbyDriver;
using static Kiv.Journeys.Tutorials.TutorialDriver;

namespace Kiv.Journeys.Tutorials;

/// <summary>The guides that start by themselves, in the order in which new players see them.</summary>
internal static class NewPlayerJourneys
{
    /// <summary>
    /// Id of the inventory item whose count PlayUpTo measures against AccrueExp.
    /// </summary>
    private const int Experience = 1004;

    /// <summary>
    /// Read from the client's data, so it shows a new level only after the client has learned of
    /// it.
    /// </summary>
    private static int Level => DataManager.User.ServerData.Level;

    /// <summary>
    /// One long run in which each step needs the state that the one before has left: sign-up, first
    /// guide, first match, second guide, then one level after another. The switches for tutorials,
    /// events and seasons must be on before Launch.
    /// </summary>
    [Journey("Tutorials")]
    private static void New_player_is_led_from_the_first_start_to_level_eight(Driver game)
    {
        (game.ShowsTutorials, game.ShowsEvents, game.ShowsSeasons, game.ShootsNewScreens) = (true, true, true, true);
        game.Launch();
        game.UntilStage(StageEnum.kTutorial);
        new PlayerBot(game) { ShootsLines = false, ShootsTasks = false }.PlayUntil(() => game.IsShown(UISlotType.kLogin_SignUp));
        game.Until(() => !game.IsShown(UISlotType.kGuide_WrapperUI));
        game.SignUp();

        // Attendance may open several windows in a row, so Escape is repeated until none is left.
        for (game.Run(4); game.IsShown(UISlotType.kAttendance); game.Run(0.5f))
            game.Key(Key.Escape);
        game.Check(Manager.IsRunning, "nothing but attendance comes before the first guide");
        game.Check(!TheLobby.LobbyUI!.ActiveMatchGuideEffect, "no arrow points at Play during the guide");
        var bot = new PlayerBot(game);
        bot.PlayUntil(static () => TheLobby.Matching.IsUnderWay);
        game.Run(0.8f);
        game.Shot("searching");
        game.UntilStage(StageEnum.kGamePlay, atMost: 60);
        // The search alone doesn't complete the guide. It counts as cleared only after the player
        // has come back from the match, which is checked below.
        game.Check(!Manager.IsRunning && !Manager.IsTutorialCleared(kTutorialEnterMatch));
        game.Until(static () => ServedMatch.Shown?.End != null, atMost: 400);
        ComeBack(game);
        game.Until(static () => Manager.IsTutorialCleared(kTutorialEnterMatch), atMost: 5);
        game.See("GUIDE:MSG_WELCOME_01", atMost: 5);
        game.Run(0.5f);
        game.Shot("second tutorial");
        bot.PlayUntil(static () => Manager.IsTutorialCleared(kTutorial2Reward) && !Manager.IsRunning);
        game.CheckTidy();

        (int, ETutorialType, int, Action)[] levels =
        [
            (3, kTutorialNarration1, 140002, () => LearnOn("CharacterChange", kGuideChangeCharacter)),
            (4, kTutorialNarration2, 130018, () => LearnOn("SkillOpen", kGuideGainSkillAndTrainingMenu)),
            (5, kTutorialNarration3, 6011002, () => LearnOn("CoreLabOpen", kGuideCoreLab)),
        ];
        // Each round reaches the level, lets the narration play, checks on the server that its
        // gift has arrived, and then opens the button that starts the matching guide.
        foreach (var (level, narration, gift, learn) in levels)
        {
            // After the second tutorial, the player may already have this level.
            if (Level < level)
                PlayUpTo(game, level);
            bot.PlayUntil(() => Manager.IsTutorialCleared(narration) && !Manager.IsRunning);
            game.WithAccount(account => game.Check(account.Inventory.Count(gift) > 0));
            game.CheckTidy();
            learn();
        }
        // From here on a level must bring no guide by itself, so nothing but the match and its
        // windows is played through.
        for (var level = 6; level <= 8; level++)
        {
            PlayUpTo(game, level);
            game.Check(!Manager.IsRunning, "no guide is left");
            game.Shot($"level {level}");
        }
        game.Equal<int>(DataManager.Season.ServerData.CurrentSeason, StageImplSeason.GetLastCheckedSeason(DataManager.User.ServerData.LoginID));
        // The partner guide is due only for a player with friends. The friend is added on the
        // server, so the client has to ask for its friend list before the Profile button is
        // clicked.
        game.WithAccount(Befriend);
        KivGameServerManager.Instance.SendCSSCFriendList(new() { list_type = FriendListType.FLT_FRIEND });
        LearnOn("kGlobal_TopUserInfo/Profile", kGuidePartner);
        // Of all that the bot was asked, only keys with a row in the speech table are spoken
        // lines. None may have come twice in the whole run, and a failure lists those that did.
        var lines = bot.Asked.Where(static key => SpeechTableTable.GetTableRow(key) != null);
        game.Equal("", string.Join(' ', lines.CountBy(static key => key).Where(static line => line.Value > 1).Select(static line => line.Key)));
        // After a new start, what has been cleared must still be known, so that no guide is
        // offered again.
        game.Relaunch();
        game.Check(!Manager.HasScriptToRun(StageEnum.kLobby));

        // Clicks the button, checks that exactly this guide starts, plays it and rewinds to the
        // lobby, where the next match can begin.
        void LearnOn(string button, ETutorialType guide)
        {
            Rest();
            game.Click(button);
            game.Equal(guide, Manager.CurrentTutorial?.TutorialType);
            // The guide to the skills leads on into a training, so it is over only when
            // kTrainingShockwave is cleared and nothing is asked any more. For the others it is
            // enough that no guide runs.
            bot.PlayUntil(() => guide == kGuideGainSkillAndTrainingMenu
                ? Manager.IsTutorialCleared(kTrainingShockwave) && OpenRequest.Current == null : !Manager.IsRunning);
            game.Run(1);
            game.Check(Manager.IsTutorialCleared(guide));
            game.Shot($"after {guide}");
            game.CheckTidy();
            UISceneManager.Rewind(StageEnum.kLobby);
        }

        // Notices about trophies appear as soon as nothing else is shown.
        void Rest()
        {
            game.Run(1);
            game.PassEntryPopups();
            for (; game.IsShown(UISlotType.kProfile_Popup_AchievementNoticePopup); game.Run(1))
                game.Key(Key.Escape);
            game.Check(!Manager.IsRunning, $"nothing starts by itself between the matches, but {Manager.CurrentTutorial?.TutorialType} does");
        }
    }

    /// <summary>
    /// Runs the same news twice: first with a normal return to the lobby, then with a relaunch from
    /// the result screen. In both cases the windows must come in a fixed order: unlocked contents,
    /// bubble pass rank, trophies.
    /// </summary>
    [Journey("Tutorials")]
    private static void Good_news_reaches_a_new_player_at_once_or_at_the_next_login(Driver game)
    {
        game.EnterLobby(level: 10);
        foreach (var isCutOff in new[] { false, true })
        {
            new ServedMatch(game, GameMode.GM_STANDARD, seconds: 3).WaitForStart();
            // Granted on the server while the match is running, so the lobby has to show it
            // afterwards. The second round uses higher counts, because the first ones have already
            // been reached.
            game.WithAccount(account =>
            {
                Achievements.Count(account, EFeat.kTrap, isCutOff ? 5000 : 50);
                Achievements.Count(account, EFeat.kRescue, isCutOff ? 100 : 10);
                account.Inventory.Grant((int)EBubblePassIds.kBubblePoint, 250);
            });
            game.UntilStage(StageEnum.kGameScoreResult, atMost: 120);
            if (isCutOff)
                game.Relaunch();
            else
                ServedMatch.ReturnToLobby(game);
            for (game.Run(1); game.IsShown(UISlotType.kUnlockedContents_Popup); game.Run(1))
                game.Key(Key.Escape);
            game.See(UISlotType.kBubblePass_RankUpPopup);
            game.Shot("ranks");
            // The text about bubble points has to wait until the last window is closed.
            game.Check(!TheLobby.LobbyUI!.ActiveBubblePointText, "what the match has brought appears after the windows");
            game.Key(Key.Escape);
            // Each Escape closes one notice and the next must follow quickly. Two are expected
            // after the normal return and three after the relaunch.
            for (var trophies = isCutOff ? 3 : 2; trophies > 0; trophies--)
            {
                game.See(UISlotType.kProfile_Popup_AchievementNoticePopup, atMost: 1);
                game.Run(0.3f);
                game.Key(Key.Escape);
            }
            game.Run(1);
            game.Check(TheLobby.IsIdle && !UISceneManager.HasOpenPopup);
            // The text about points is required only after a normal return. After a relaunch
            // either state passes.
            game.Check(isCutOff || TheLobby.LobbyUI!.ActiveBubblePointText);
        }
    }

    [Journey("Tutorials")]
    private static void A_trophy_that_arrives_while_another_is_shown_comes_next(Driver game)
    {
        game.EnterLobby(level: 5);
        // In the second round the notice of the first trophy is still open, so See succeeds at
        // once. What matters is that the second trophy is granted meanwhile and has to wait its
        // turn.
        foreach (var feat in new[] { EFeat.kWin, EFeat.kRescue })
        {
            game.WithAccount(account => Achievements.Count(account, feat, 10));
            game.See(UISlotType.kProfile_Popup_AchievementNoticePopup);
            game.Run(5);
        }
        game.Key(Key.Escape);
        game.See(UISlotType.kProfile_Popup_AchievementNoticePopup, atMost: 1);
        game.Run(0.3f);
        game.Key(Key.Escape);
        game.Run(1);
        game.Check(!UISceneManager.HasOpenPopup, "each comes once");
        // The same notice must also come outside the lobby, and Escape must close it without
        // leaving the shop.
        game.OpenShop("Piece");
        game.WithAccount(static account => Achievements.Count(account, EFeat.kPurchase, 25));
        game.See(UISlotType.kProfile_Popup_AchievementNoticePopup, atMost: 1);
        game.Shot("in the shop");
        game.Key(Key.Escape);
        game.Check(UISceneManager.GetLastScene() is StageImplShop, "the shop stays open");
    }

    [Journey("Tutorials")]
    private static void A_slow_answer_about_the_first_match_still_leads_to_the_team_match(Driver game)
    {
        game.EnterLobbyUnguided(level: 1);
        // Sets the mark that the first guide leaves when it has begun, as if the player had
        // started this match from it. Tutorials are switched on only now, so that the entry into
        // the lobby stays unguided.
        DataManager.User.CustomData.IsTutorialEnterMatchStarted.Value = game.ShowsTutorials = true;
        new ServedMatch(game, GameMode.GM_STANDARD, seconds: 3).WaitForStart();
        game.UntilStage(StageEnum.kGameScoreResult, atMost: 120);
        // The delay begins after the match, so it falls on the answers that the lobby waits for
        // when it opens.
        game.Line.Latency = TimeSpan.FromMilliseconds(200);
        ServedMatch.ReturnToLobby(game);
        game.See("GUIDE:MSG_WELCOME_01", atMost: 2);
    }

    [Journey("Tutorials")]
    private static void The_arrow_to_Play_is_shown_only_while_Enter_would_press_Play(Driver game)
    {
        game.EnterLobbyAsNewPlayer(level: 2);
        // Guides and windows are closed first, because the arrow can't be judged before the lobby
        // is idle.
        for (; Manager.IsRunning || !TheLobby.IsIdle; game.Run(1))
            game.Key(Key.Escape);
        game.Until(static () => TheLobby.LobbyUI!.ActiveMatchGuideEffect, atMost: 5);
        // Down moves the focus away from Play, so Enter would press something else and the arrow
        // must go. Up brings both back.
        game.Key(Key.Down);
        game.Run(0.1f);
        game.Check(!TheLobby.LobbyUI!.ActiveMatchGuideEffect);
        game.Key(Key.Up);
        game.Run(0.1f);
        game.Check(TheLobby.LobbyUI!.ActiveMatchGuideEffect);
    }

    [Journey("Tutorials")]
    private static void The_button_of_a_new_screen_is_lit_for_a_moment(Driver game)
    {
        game.Hands = Hands.Mouse;
        game.EnterLobbyAsNewPlayer(level: 3);
        // Stops in the short time in which the narration is already cleared but the guide layer
        // still locks the screen.
        new PlayerBot(game) { ShootsLines = false, ShootsTasks = false }.PlayUntil(() => Manager.IsTutorialCleared(kTutorialNarration1) && IsLit());
        game.Run(0.5f);
        game.Shot("lit button");
        // Two clicks on the lit button must neither open the screen nor end the guide early. After
        // the lock has gone, the same button must work.
        for (var click = 0; click < 2; click++)
        {
            game.ClickTarget("CharacterChange");
            game.Run(0.5f);
            game.Check(IsLit() && Manager.IsRunning && !game.IsShown(UISlotType.kChangeCharacter_Main), "the screen stays dark while it is blocked");
        }
        game.Until(static () => !Manager.IsRunning, atMost: 2);
        game.CheckTidy();
        game.Click("CharacterChange");
        game.Until(() => game.IsShown(UISlotType.kChangeCharacter_Main), atMost: 2);

        // False as well when there is no guide layer, since the pattern doesn't match null.
        bool IsLit() => game.Host.Root.Find<GuideLayer>() is { Locker.Object.ActiveSelf: true };
    }

    [Journey("Tutorials")]
    private static void A_screen_whose_announcement_was_missed_still_brings_its_gift(Driver game)
    {
        // The player enters without guides, so no announcement has been heard. At level 3 opening
        // the screen must not replace it, because it can still come.
        game.EnterLobbyUnguided(level: 3);
        game.Click("CharacterChange");
        game.Run(1);
        game.Check(!Manager.IsTutorialCleared(kTutorialNarration1), "the announcement is still to come");
        game.Key(Key.Escape);
        game.Run(1);
        // Only the client's level is raised. At level 5 the announcements for levels 3 and 4 are
        // past, so opening each screen has to clear its narration and bring the gift.
        DataManager.User.ServerData.Level.Value = 5;
        TheLobby.ExecuteLobbyCommand(ELobbyCommandType.kOpenSkillBasicSkill);
        game.Until(static () => Manager.IsTutorialCleared(kTutorialNarration2), atMost: 2);
        game.Key(Key.Escape);
        game.Run(1);
        game.Click("CharacterChange");
        game.Until(static () => Manager.IsTutorialCleared(kTutorialNarration1), atMost: 2);
        game.Shot("gift");
        game.Equal(10, DataManager.Characters.GetCharacterInfo(2)!.PieceCount);
    }

    [Journey("Tutorials")]
    private static void First_search_that_comes_to_nothing_frees_the_lobby(Driver game)
    {
        game.EnterLobbyAsNewPlayer(level: 1);
        new PlayerBot(game).PlayUntil(static () => OpenRequest.Current is TargetRequest);
        game.Run(0.5f);
        game.Shot("ways into a match");
        game.ClickTarget("MatchSelect_L");
        game.Until(() => game.IsShown(UISlotType.kLobby_ArcadeCenter) && OpenRequest.Current is TargetRequest);
        game.Run(0.5f);
        game.Shot("modes");
        // Nobody else is searching, so the search has to run into its timeout.
        game.ClickTarget("ModeBtn_Survival");
        game.See("EC_MATCH_CANCELLED_TIMEOUT_YOU", atMost: 30);
        game.Until(static () => !Manager.IsRunning, atMost: 2);
        // The guide is neither cleared nor allowed: a failed search ends it for this session
        // without counting as done.
        game.Check(!Manager.IsTutorialCleared(kTutorialEnterMatch));
        game.Check(!LobbyTutorials.Allows(kTutorialEnterMatch), "the guide doesn't start again after a match that the player finds alone");
        game.CheckTidy();

        // If the player quits during the guide, it starts again next time. Then the keys alone are enough to play it.
        game.Relaunch();
        game.PassEntryPopups();
        game.Relaunch();
        game.PassEntryPopups();
        // Each Enter has to bring the player closer to a search, and 8 presses are the limit.
        // Without it, a lost focus would keep the loop running for ever.
        for (var presses = 0; !TheLobby.Matching.IsUnderWay; presses++)
        {
            game.Check(presses < 8, "Enter leads into a search");
            game.Key(Key.Return);
            game.Run(0.5f);
        }
        // The mark must be set even when the player has used only keys.
        game.Check(DataManager.User.CustomData.IsTutorialEnterMatchStarted);
    }

    /// <summary>
    /// Leaves two guides by Escape, the first at its first target and the second after a relaunch.
    /// Leaving the first still clears it and pays the coins.
    /// </summary>
    [Journey("Tutorials")]
    private static void Escape_ends_the_first_guide_at_any_step(Driver game)
    {
        game.EnterLobbyAsNewPlayer(level: 1);
        new PlayerBot(game).PlayUntil(static () => OpenRequest.Current is TargetRequest);
        game.Key(Key.Escape);
        game.Until(static () => !Manager.IsRunning, atMost: 1);
        game.See("Coins x100");
        game.Run(1);
        game.CheckTidy();
        // The same Escape must not also reach the lobby behind the guide, where it would ask
        // whether to quit the game.
        game.Check(!game.IsShown(UISlotType.kGlobal_QuitGamePopup) && Manager.IsTutorialCleared(kTutorialEnterMatch));
        game.Relaunch();
        game.PassEntryPopups();
        game.See("GUIDE:MSG_WELCOME_01");
        game.Run(0.5f);
        game.Key(Key.Escape);
        game.Until(static () => !Manager.IsRunning, atMost: 2);
        // Play must be within reach again as soon as the second guide has been left.
        game.Click("Lobby/Play");
    }

    [Journey("Tutorials")]
    private static void The_first_match_is_the_one_on_the_card(Driver game)
    {
        game.EnterLobbyAsNewPlayer(level: 1);
        new PlayerBot(game).PlayUntil(static () => OpenRequest.Current is TargetRequest);
        game.Run(0.5f);
        game.Shot("card");
        // The label is kept before the click, because it is compared again with the mode of the
        // search that the card starts.
        var card = TheLobby.LobbyUI!.LastMatchModeLabel.Value;
        game.Equal(I18N.Get(GameMode.GM_21_CASUAL_MODE.CurrentMode().Row()!.DisplayMatchName), card);
        game.ClickTarget("PlayMatch");
        game.Until(static () => TheLobby.Matching.IsUnderWay);
        game.Equal(card, I18N.Get(TheLobby.Matching.GameMode.CurrentMode().Row()!.DisplayMatchName));
    }

    [Journey("Tutorials")]
    private static void A_new_player_who_hammers_on_a_key_starts_one_search(Driver game)
    {
        game.EnterLobbyAsNewPlayer(level: 1);
        // Press and release follow each other without a pause, as with a player who hits the key
        // wildly. The limit of 200 turns a guide that gets stuck into a failure.
        for (var presses = 0; !TheLobby.Matching.IsUnderWay; presses++)
        {
            game.Check(presses < 200, "the key leads into a search");
            game.Press(Key.Space);
            game.Release(Key.Space);
        }
        game.Check(!game.Host.Root.Find<GuideLayer>()!.Locker.Object.ActiveSelf, "nothing else is offered any more");
        game.Shot("searching");
        // One more press must leave the running search alone.
        game.Key(Key.Space);
        game.Run(0.5f);
        game.Check(TheLobby.Matching.IsUnderWay);
    }

    [Journey("Tutorials")]
    private static void An_invitation_during_the_first_guide_is_refused(Driver game)
    {
        game.EnterLobbyAsNewPlayer(level: 1);
        new PlayerBot(game).PlayUntil(static () => OpenRequest.Current is TargetRequest);
        // Ann is a second client on the server. Succeed demands that the server accepts her
        // request, so the missing popup must be due to the guide on this side.
        game.Server.AddPlayer("Ann").Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = DataManager.User.ServerData.LoginID });
        game.Run(1);
        game.Check(Manager.IsRunning && !game.IsShown(UISlotType.kGlobal_InvitePartyPopup));
    }

    [Journey("Tutorials")]
    private static void The_news_of_a_level_can_be_read_in_a_party(Driver game)
    {
        // A narration can be read in a party, unlike the guide at level 2, which ends it.
        ReturnInParty(game, level: 3);
        game.PassEntryPopups();
        game.Check(Manager.IsRunning);
        new PlayerBot(game).PlayUntil(static () => !Manager.IsRunning);
        game.Check(Manager.IsTutorialCleared(kTutorialNarration1) && DataManager.Invitations.CustomData.HasParty);
    }

    /// <summary>
    /// The match interrupts the narration before it is finished, so it must not count as cleared
    /// and has to start again on the next visit to the lobby.
    /// </summary>
    [Journey("Tutorials")]
    private static void The_news_of_a_level_comes_again_after_a_match_that_a_friend_has_started(Driver game)
    {
        var ann = ReturnInParty(game, level: 3);
        game.PassEntryPopups();
        game.Run(1);
        // Ann starts the match and confirms it first, so it depends only on this player's click on
        // Accept.
        ann.Succeed<SCPairingJoinMatch>(new CSPairingJoinMatch { game_mode = GameMode.GM_21_REVIVAL_MODE });
        game.See(UISlotType.kMatchingConfirm);
        ann.Send(new CSMatchConfirm());
        game.Run(0.5f);
        game.Shot("found during the news");
        game.Click("MatchingConfirm/Accept");
        game.UntilStage(StageEnum.kScoringMatchingRoom);
        game.CheckTidy();
        UISceneManager.Rewind(StageEnum.kLobby);
        game.UntilStage(StageEnum.kLobby);
        game.PassEntryPopups();
        game.Check(Manager.IsRunning && Manager.CurrentTutorial!.TutorialType == kTutorialNarration1);
    }

    /// <summary>Forms a party in the lobby, and comes back to it with the guides that are due.</summary>
    private static ProtocolClient ReturnInParty(Driver game, int level)
    {
        // Enters unguided, because a running guide would keep the invitation away. Tutorials are
        // switched on only when the party exists.
        game.EnterLobbyUnguided(level: level);
        var ann = game.Server.AddPlayer("Ann");
        ann.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = DataManager.User.ServerData.LoginID });
        game.Click("InviteParty/Accept");
        game.Until(static () => DataManager.Invitations.CustomData.HasParty);
        game.ShowsTutorials = true;
        // Guides are looked for on entering the lobby, so the journey leaves it for the training
        // ground and returns.
        UISceneManager.MoveNext(StageEnum.kTrainingGround);
        game.UntilStage(StageEnum.kTrainingGround);
        UISceneManager.Rewind(StageEnum.kLobby);
        game.UntilStage(StageEnum.kLobby);
        return ann;
    }

    /// <summary>
    /// The guide at level 2 leads into a match of its own, so the party is dissolved. Ann must be
    /// told as well, which Take checks on her connection.
    /// </summary>
    [Journey("Tutorials")]
    private static void A_guide_in_the_lobby_ends_the_party(Driver game)
    {
        var ann = ReturnInParty(game, level: 2);
        game.Until(static () => !DataManager.Invitations.CustomData.HasParty, atMost: 1);
        ann.Take<SCPairingQuit>();
        game.PassEntryPopups();
        game.Check(Manager.IsRunning);
    }

    /// <summary>
    /// Covers three endings: the player follows the news, leaves it open, or closes it with Escape.
    /// Only news that has been dealt with stays away on the next visit.
    /// </summary>
    [Journey("Tutorials")]
    private static void What_a_level_has_opened_is_told_on_the_next_visit(Driver game)
    {
        game.EnterLobbyUnguided(level: 14);
        DataManager.User.CustomData.UnlockContentsIDToNotify.Value = (int)EUnlockIdForContents.kCharacter;
        Return();
        game.Click("ShortCutButton");
        game.Run(1);
        game.Shot("following the news");
        game.Click("Back");
        Return();
        game.Run(1);
        game.Check(!game.IsShown(UISlotType.kUnlockedContents_Popup));

        // The window is left unanswered here, so it must come back after a stage change and even
        // after a relaunch.
        DataManager.User.CustomData.UnlockContentsIDToNotify.Value = (int)EUnlockIdForContents.kMonsterMode;
        Return();
        game.Until(() => game.IsShown(UISlotType.kUnlockedContents_Popup), atMost: 1);
        Return();
        game.Until(() => game.IsShown(UISlotType.kUnlockedContents_Popup), atMost: 1);
        game.Relaunch();
        game.Until(() => game.IsShown(UISlotType.kUnlockedContents_Popup), atMost: 1);
        game.Run(0.5f);
        game.Key(Key.Escape);
        game.Until(() => GameStageLobby.Instance.IsIdle, atMost: 1);
        // Escape has used up the news, so it is set once more to test where the short cut of this
        // content leads.
        DataManager.User.CustomData.UnlockContentsIDToNotify.Value = (int)EUnlockIdForContents.kMonsterMode;
        Return();
        game.Click("ShortCutButton");
        game.UntilStage(StageEnum.kMMLobby);
        game.Run(1);
        game.CheckTidy();

        // Leaves the lobby and enters it again, since the news is shown on entry.
        void Return()
        {
            UISceneManager.MoveNext(StageEnum.kTrainingGround);
            game.UntilStage(StageEnum.kTrainingGround);
            UISceneManager.Rewind(StageEnum.kLobby);
            game.UntilStage(StageEnum.kLobby);
        }
    }

    [Journey("Tutorials")]
    private static void Other_windows_follow_a_guide_at_once_only_after_the_guide_to_the_skills(Driver game)
    {
        game.EnterLobbyUnguided(level: 5);
        game.ShowsTutorials = true;
        foreach (var knowsSkills in (bool[])[false, true])
        {
            // A tutorial with id n is marked by bit n - 1, and the second word stays 0. The client
            // and the server's account each get an array of their own through the spread, so a
            // change to one doesn't reach the other.
            long[] cleared = [knowsSkills ? 1L << ((int)kGuideGainSkillAndTrainingMenu - 1) : 0, 0];
            game.WithAccount(account => account.Profile.TutorialFlags = [.. cleared]);
            DataManager.User.ServerData.TutorialFlags.Value = [.. cleared];
            // Queues a notice about the ladder that competes with the guide. It must follow the
            // guide when the skills are known, and stay away otherwise.
            TheLobby.LadderPaneltyNotShown.Add(new() { rank_mode = RankingMode.RM_LADDER_REVIVAL });
            UISceneManager.MoveNext(StageEnum.kTrainingGround);
            game.UntilStage(StageEnum.kTrainingGround);
            UISceneManager.Rewind(StageEnum.kLobby);
            game.UntilStage(StageEnum.kLobby);
            game.Until(static () => Manager.IsRunning, atMost: 2);
            for (game.Run(1); Manager.IsRunning; game.Run(0.1f))
                game.Key(Key.Escape);
            game.Run(1.5f);
            game.Equal(knowsSkills, game.IsShown(UISlotType.kRevivalLadderDegradeNoticePopup));
        }
    }

    /// <summary>
    /// Looks in each frame for focus stops that belong to the lobby's main slot or the top user
    /// info. A single one would let a key press something behind the guide.
    /// </summary>
    [Journey("Tutorials")]
    private static void Keys_reach_nothing_of_the_lobby_while_a_guide_runs(Driver game)
    {
        game.EnterLobbyAsNewPlayer(level: 4);
        game.PressArrow(Vector2.UnitY);
        for (var frame = 0; !Manager.IsTutorialCleared(kTutorialNarration2) || Manager.IsRunning; frame++)
        {
            game.Check(frame < 3000, "Enter leads through the guide");
            var stray = FocusStop.Collect().Find(static stop =>
                stop.Object.FindAbove<UISlot>()?.SlotType is UISlotType.kLobby_Main or UISlotType.kGlobal_TopUserInfo);
            game.Check(stray == null, $"{stray?.Object} is out of reach in frame {frame}");
            // Even and odd frames send opposite key events, so Enter is struck again and again
            // instead of being held.
            game.Tell(new KeyEvent(Key.Return, frame % 2 == 0));
        }
    }

    [Journey("Tutorials")]
    private static void A_guide_can_be_left_with_the_mouse(Driver game)
    {
        game.EnterLobbyAsNewPlayer(level: 1);
        game.Until(static () => Manager.IsRunning);
        game.Run(1);
        game.Shot("way out");
        game.Click("TUTORIAL:WORD_SKIP");
        game.Until(static () => !Manager.IsRunning, atMost: 1);
        // Skipping with the mouse must clear the guide too. This is allowed a little more time
        // than the end of the guide itself.
        game.Until(static () => Manager.IsTutorialCleared(kTutorialEnterMatch), atMost: 2);
        game.CheckTidy();
    }

    /// <summary>
    /// The connection is cut at the first confirmation, and the bot still has to reach the end.
    /// After a relaunch the narration is cleared and the count is exactly 10, so the gift was
    /// neither lost nor paid twice.
    /// </summary>
    [Journey("Tutorials")]
    private static void Narration_survives_a_lost_connection_and_pays_once(Driver game)
    {
        game.EnterLobbyAsNewPlayer(level: 3);
        var bot = new PlayerBot(game) { ShootsLines = false, ShootsTasks = false };
        bot.PlayUntil(static () => OpenRequest.Current is ConfirmRequest);
        game.Server.Network.Cut();
        bot.PlayUntil(static () => !Manager.IsRunning);
        game.CheckTidy();
        game.Relaunch();
        game.Check(Manager.IsTutorialCleared(kTutorialNarration1));
        game.Equal(10, DataManager.Characters.GetCharacterInfo(2)!.PieceCount);
    }

    /// <summary>
    /// Checks the choice of narrations without entering the lobby, by setting level and flags on
    /// the client. Ids are plain numbers here. At level 5, for example, a player with nothing
    /// cleared gets only 87, while one who has cleared 85 gets 86 and 87.
    /// </summary>
    [Journey("Tutorials")]
    private static void Each_level_gets_the_narrations_that_are_due(Driver game)
    {
        game.Prepare();
        (int Level, int[] Cleared, int[] Due)[] cases =
        [
            (2, [], [82]), (2, [82], [2]), (2, [50, 82], []), (3, [], [85]), (4, [], [86]),
            (5, [], [87]), (5, [85], [86, 87]), (9, [], [87]), (9, [85], [86, 87]), (10, [23], []), (10, [23, 86], [87]),
        ];
        foreach (var (level, cleared, due) in cases)
        {
            var user = DataManager.User.ServerData;
            user.Level.Value = level;
            // Packs the cleared ids into two words of 64 bits. Id 82 belongs to word 1, and since
            // C# uses only the low six bits of a shift count for a long, 81 becomes 17 and bit 17
            // is set. Id 50 sets bit 49 of word 0.
            user.TutorialFlags.Value = [.. Enumerable.Range(0, 2).Select(word => cleared.Where(id => id / 64 == word).Sum(static id => 1L << (id - 1)))];
            var found = Manager.GetTutorialIdsToAutorun(StageEnum.kLobby).Where(LobbyTutorials.Allows).Select(static type => (int)type);
            // The level stands on both sides, so a failure shows which case it belongs to.
            game.Equal($"{level}: {string.Join(' ', due)}", $"{level}: {string.Join(' ', found)}");
        }
    }

    [Journey("Tutorials")]
    private static void Guides_come_while_a_feature_is_new_and_only_to_those_who_need_them(Driver game)
    {
        // The account has heard the announcements and owns the gifts and a friend, so that in the
        // cases below only the level decides which guides are due.
        game.EnterLobbyUnguided(static account =>
        {
            HearAnnouncements(account);
            account.With(140002, 10).With(130018, 5);
            Befriend(account);
        });
        (int Level, ETutorialType[] Due)[] cases =
        [
            (3, [kGuideChangeCharacter]), (4, [kGuideChangeCharacter, kGuideGainSkillAndTrainingMenu, kGuideArrow]),
            (5, [kGuideCoreLab, kGuideChangeCharacter, kGuideGainSkillAndTrainingMenu, kGuideArrow]),
            (6, [kGuideCoreLab, kGuideGainSkillAndTrainingMenu, kGuideArrow, kGuideLevelGuide]), (7, [kGuideCoreLab, kGuideLevelGuide]),
            (8, [kGuidePartner]), (11, []), (40, []),
        ];
        foreach (var (level, due) in cases)
        {
            DataManager.User.ServerData.Level.Value = level;
            CheckDue(level, due);
        }
        // The changes from here on add up. Owning this character takes away the guide to changing
        // characters at level 3 and the level guide at level 7, and leaves only the core lab
        // there.
        DataManager.Characters.CustomData.AvailableCharacterIDs.Value.Add((int)ECharacterIds.kZeviz);
        DataManager.User.ServerData.Level.Value = 3;
        CheckDue(3, []);
        DataManager.User.ServerData.Level.Value = 7;
        CheckDue(7, [kGuideCoreLab]);
        // With the shop under maintenance, the guide to the core lab must not be offered either.
        DataManager.Maintenance.SetUnavailableContents([(int)MaintenanceContent.MC_SHOP]);
        CheckDue(7, []);
        DataManager.User.ServerData.Level.Value = 8;
        // Without game friends the partner guide has nobody to show, so level 8 brings nothing.
        DataManager.Friend.CustomData.FriendTypeOpenIDs.Value[FriendsData.EFriendType.kGameFriend] = [];
        CheckDue(8, []);

        // Enum.GetValues returns the types in the order of their values, so each expected list has
        // to be written in that order as well.
        void CheckDue(int level, ETutorialType[] due) =>
            game.Equal($"{level}: {string.Join(' ', due)}", $"{level}: {string.Join(' ', Enum.GetValues<ETutorialType>().Where(LobbyTutorials.Allows))}");
    }

    /// <summary>
    /// Plays a short match. Before it, the player has all but one point of the experience for this level. Returns how many windows opened in
    /// the lobby after the match.
    /// </summary>
    private static int PlayUpTo(Driver game, int level)
    {
        // If the level needs 500 points and the account has 320, 179 are added to make 499, and
        // the match has to bring the last one. An account that already has more gets nothing,
        // because Max stops at 0.
        var enough = UserExpTable.GetTableRow(level)!.AccrueExp - 1;
        game.WithAccount(account => account.With(Experience, Math.Max(0, enough - account.Inventory.Count(Experience))));
        var windows = PlayAgain(game);
        // The level must match exactly, so a match that lifted the player past it would fail here.
        game.Equal(level, Level);
        return windows;
    }

    private static int PlayAgain(Driver game)
    {
        new ServedMatch(game, GameMode.GM_STANDARD, seconds: 3).WaitForStart();
        return ComeBack(game);
    }

    /// <summary>
    /// Waits for the result screen, returns to the lobby and closes what opens there. The number of
    /// closed windows is the result, and callers who need only the lobby may ignore it.
    /// </summary>
    private static int ComeBack(Driver game)
    {
        game.UntilStage(StageEnum.kGameScoreResult, atMost: 120);
        ServedMatch.ReturnToLobby(game);
        return game.PassEntryPopups();
    }
}
