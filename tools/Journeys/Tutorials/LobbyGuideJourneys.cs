/*
 * Plays the guides of the lobby and its screens and checks their rewards, their marks as cleared
 * and the ways out of them. A journey enters the lobby with an account made for the case, then
 * starts a guide by hand, or turns ShowsTutorials on and opens the screen that brings it.
 * PlayGuide goes straight to the end, while a PlayerBot stops where a condition holds so that the
 * journey can interfere. Afterwards the guide must no longer run, and the lobby must be idle again
 * or show just the window that was left open.
 */
using Kiv.Client.Growth;
using Kiv.Client.Lobby;
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Stages;
using Kiv.Client.Tutorials;
using Kiv.Client.Ui;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Journeys.Growth;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables.Menus;
using static Kiv.Client.Tutorials.ETutorialType;
using static Kiv.Journeys.Lobby.LobbyDriver;
using static Kiv.Journeys.Tutorials.TutorialDriver;

namespace Kiv.Journeys.Tutorials;

/// <summary>The guides that don't start by themselves. The bot plays each one to its end.</summary>
internal static class LobbyGuideJourneys
{
    private const int Twirla = 2, TwirlaPiece = 140002, Shockwave = 1003011, ShockwavePiece = 130018;

    [Journey("Tutorials")]
    private static void Character_guide_gets_a_second_character(Driver game)
    {
        game.EnterLobbyUnguided(static account => account.With(TwirlaPiece, 10));
        TheLobby.ExecuteLobbyCommand(ELobbyCommandType.kOpenCharacter);
        StartGuide(kGuideChangeCharacter);
        var bot = new PlayerBot(game);
        bot.PlayUntil(() => game.IsShown(UISlotType.kCharacter_UpgradeResultPopup));
        game.Run(0.5f);
        game.Shot("new character");
        bot.PlayUntil(() => game.IsShown("GUIDE:MISSION_CHARACTER_06"));
        bot.PlayUntil(static () => !Manager.IsRunning);
        game.Run(1);
        game.CheckTidy();
        game.Check(DataManager.Characters.IsAvailableCharacter(Twirla) && Manager.IsTutorialCleared(kGuideChangeCharacter) && TheLobby.IsIdle);
        // A guide that is cleared asks for nothing when it is started again.
        game.Equal(0, game.PlayGuide(kGuideChangeCharacter).Asked.Count);
    }

    [Journey("Tutorials")]
    private static void Guide_goes_on_where_it_was_after_each_cut_of_the_line(Driver game)
    {
        game.EnterLobbyUnguided(static account => account.With(TwirlaPiece, 10));
        TheLobby.ExecuteLobbyCommand(ELobbyCommandType.kOpenCharacter);
        // Starting at -3 makes the first cut possible as soon as the time is above 0.
        var (cuts, backAt) = (0, -3.0);
        using var watch = game.Host.On(FramePhase.End, () =>
        {
            var now = game.Host.Clock.UnscaledTime;
            // Cuts the line only while a reply is awaited, which is when it hurts most. A cut at
            // second 10 sets backAt to 30: the line is restored after 30, and the next cut can't
            // come before 33, so the client has time to reconnect.
            if (!game.Line.IsDown && now > backAt + 3 && KivGameServerManager.Instance.IsWaitingReply)
                (game.Line.IsDown, backAt, cuts) = (true, now + 20, cuts + 1);
            else if (now > backAt)
                game.Line.IsDown = false;
        });
        game.PlayGuide(kGuideChangeCharacter);
        // At least two cuts are needed to show that the guide recovers more than once.
        game.Check(cuts > 1);
        game.Check(DataManager.Characters.IsAvailableCharacter(Twirla) && Manager.IsTutorialCleared(kGuideChangeCharacter));
    }

    [Journey("Tutorials")]
    private static void Skill_guide_arms_shockwave_and_starts_its_training(Driver game)
    {
        game.EnterLobbyUnguided(static account => account.With(ShockwavePiece, 5));
        // Kept to prove below that the guide changes the super skill alone and leaves both basic
        // skills in their slots.
        var before = DataManager.Inventory.CustomData.AccountEquippedSkill.Value;
        var bot = new PlayerBot(game);
        StartGuide(kGuideGainSkillAndTrainingMenu);
        bot.PlayUntil(() => game.IsShown("WIDGET:MSG_SKIP"));
        game.Run(0.5f);
        game.Shot("show");
        game.Check(!game.IsShown(UISlotType.kGuide_Leave), "there is one way to skip at a time");
        bot.PlayUntil(() => game.IsShown("GUIDE:MISSION_TRAINING_01"));
        game.Check(game.IsShown(UISlotType.kGuide_Leave));
        game.Shot("the new skill is in its slot");
        bot.PlayUntil(() => game.IsShown("GUIDE:MISSION_TRAINING_02"));
        game.Run(0.5f);
        game.Shot("a line to read");
        bot.PlayUntil(static () => GameStageContainer.Instance.CurrentStage == StageEnum.kTutorial);
        var armed = DataManager.Inventory.CustomData.AccountEquippedSkill.Value;
        game.Equal((Shockwave, before.BasicSkill1, before.BasicSkill2), (armed.SuperSkill, armed.BasicSkill1, armed.BasicSkill2));

        game.See("TRAINING:MSG_SHOCKWAVE_SCRIPT_1", atMost: 15);
        game.Key(Key.Escape);
        game.Run(0.5f);
        game.Check(!game.IsShown("OkCancel/Confirm"), "the player can't leave this lesson");
        // The mark alone isn't enough, as a request might still be open when it is set.
        new PlayerBot(game) { ShootsLines = false, ShootsTasks = false }
            .PlayUntil(static () => Manager.IsTutorialCleared(kTrainingShockwave) && OpenRequest.Current == null);
        game.Check(Manager.IsTutorialCleared(kGuideGainSkillAndTrainingMenu));
        game.CheckTidy();
    }

    [Journey("Tutorials")]
    private static void Skill_guide_can_be_left_before_its_training(Driver game)
    {
        game.EnterLobbyUnguided(static account => account.With(ShockwavePiece, 5));
        StartGuide(kGuideGainSkillAndTrainingMenu);
        new PlayerBot(game) { ShootsLines = false, ShootsTasks = false }.PlayUntil(() => game.IsShown("GUIDE:MISSION_TRAINING_03"));
        game.Run(1);
        // This Escape ends the guide, and everything of it must be gone a second later. The two
        // after it close the screens that the guide has opened.
        game.Key(Key.Escape);
        game.Run(1);
        game.CheckTidy();
        game.Key(Key.Escape);
        game.Run(1);
        game.Key(Key.Escape);
        game.Until(static () => TheLobby.IsIdle);
    }

    [Journey("Tutorials")]
    private static void The_arrow_back_ends_the_skill_guide(Driver game)
    {
        game.EnterLobbyUnguided(static account => account.With(ShockwavePiece, 5));
        StartGuide(kGuideGainSkillAndTrainingMenu);
        new PlayerBot(game) { ShootsLines = false, ShootsTasks = false }
            .PlayUntil(() => game.IsShown(UISlotType.kDetailedSkill_Main) && OpenRequest.Current is TargetRequest);
        game.Run(1);
        // A real click at the arrow's place, since the guide lets only its target be used by name.
        // That click ends the guide, and the second one goes back.
        game.MovePointer(Looks.AreaOf(game.Find("Back").Object).Center);
        game.ClickPointer();
        game.Until(static () => !Manager.IsRunning, atMost: 1);
        game.Click("Back");
        game.Until(static () => TheLobby.IsIdle);
    }

    [Journey("Tutorials")]
    private static void Escape_ends_every_guide_at_any_step(Driver game)
    {
        game.EnterLobbyUnguided(static account => account.AtLevel(9).With(ShockwavePiece, 5));
        foreach (var guide in new[] { kTutorialNarration1, kTutorialNarration2, kTutorialNarration3, kGuideChangeCharacter, kGuideGainSkillAndTrainingMenu,
            kGuideCoreLab, kGuideLevelGuide })
        {
            // The guide is ended twice, after one step and after three. The server forgets the first time, so that it pays the reward again.
            foreach (var steps in new[] { 1, 3 })
            {
                game.WithAccount(static account => account.Profile.TutorialFlags = [0, 0]);
                StartGuide(guide);
                var bot = new PlayerBot(game) { ShootsLines = false, ShootsTasks = false };
                // Stops after the wanted number of steps, or earlier if the guide is over by
                // itself.
                bot.PlayUntil(() => !Manager.IsRunning || bot.Asked.Count >= steps);
                game.Run(0.3f);
                // A guide that ended before it asked so much has no later step to escape from, so
                // the larger count is dropped too.
                if (!Manager.IsRunning)
                    break;
                game.Key(Key.Escape);
                game.Until(static () => !Manager.IsRunning, atMost: 1, $"the end of {guide}");
                // The one key press must end the guide without also asking whether to quit the
                // game.
                game.Check(!game.IsShown(UISlotType.kGlobal_QuitGamePopup));
                game.CheckTidy();
                UISceneManager.Rewind(StageEnum.kLobby);
                // Closes what the guide has left open, one Escape a second, until the lobby is
                // idle without a popup. The next guide has to start from there.
                for (game.Run(1); !TheLobby.IsIdle || UISceneManager.HasOpenPopup; game.Run(1))
                    game.Key(Key.Escape);
            }
        }
    }

    [Journey("Tutorials")]
    private static void Level_guide_fetches_the_pieces_of_level_four(Driver game)
    {
        game.EnterLobbyUnguided(level: 4);
        game.Equal(7, game.PlayGuide(kGuideLevelGuide).Asked.Count, "lines and steps");
        game.Check(Manager.IsTutorialCleared(kGuideLevelGuide) && TheLobby.IsIdle);
        // The account was given no pieces here, so these twenty must come from the rewards that
        // the guide fetches.
        game.Equal(20, DataManager.Characters.GetCharacterInfo(Twirla)!.PieceCount);
        game.Equal(0, game.PlayGuide(kGuideLevelGuide).Asked.Count);
    }

    [Journey("Tutorials")]
    private static void Partner_guide_explains_the_tab_of_the_profile(Driver game)
    {
        game.EnterLobbyUnguided(level: 20);
        TheLobby.ExecuteLobbyCommand(ELobbyCommandType.kOpenMyProfile);
        game.Equal(3, game.PlayGuide(kGuidePartner).Asked.Count);
        game.Check(Manager.IsTutorialCleared(kGuidePartner) && game.IsShown("kProfile_FrameWnd"));
        game.Check(TutorialController_UI.Find("PROFILE_PARTNER_REQUEST") != null);
    }

    [Journey("Tutorials")]
    private static void Partner_guide_leaves_a_player_alone_who_wants_to_see_replays(Driver game)
    {
        game.EnterLobbyUnguided(Befriend, level: 9);
        game.ShowsTutorials = true;
        // The friends are fetched before the profile is opened, with half a second for the answer.
        KivGameServerManager.Instance.SendCSSCFriendList(new() { list_type = FriendListType.FLT_FRIEND });
        game.Run(0.5f);
        TheLobby.ExecuteLobbyCommand(ELobbyCommandType.kOpenMyProfileReplay);
        game.Run(0.5f);
        game.Check(!Manager.IsRunning && game.IsShown("kProfile_FrameWnd"));
        game.Shot("replays");
        game.Key(Key.Escape);
        // Opening the profile the usual way starts the guide at once. This proves that it was due
        // all along and was held back only for the replays.
        TheLobby.ExecuteLobbyCommand(ELobbyCommandType.kOpenMyProfile);
        game.Check(Manager.IsRunning);
    }

    [Journey("Tutorials")]
    private static void Guides_take_their_short_way_for_a_player_without_pieces(Driver game)
    {
        game.EnterLobbyUnguided(HearAnnouncements);
        // The character screen isn't open yet, so the guide waits for it in vain and must not be
        // marked as cleared. With the screen open, the loop below clears it.
        game.PlayGuide(kGuideChangeCharacter);
        game.Check(!Manager.IsTutorialCleared(kGuideChangeCharacter), "a guide whose screen never opens gives up");
        TheLobby.ExecuteLobbyCommand(ELobbyCommandType.kOpenCharacter);
        foreach (var guide in new[] { kGuideChangeCharacter, kGuideGainSkillAndTrainingMenu })
        {
            game.PlayGuide(guide);
            game.Run(1);
            game.Check(Manager.IsTutorialCleared(guide) && TheLobby.IsIdle);
        }
        // Both guides were cleared without handing out the character or the skill, for which the
        // pieces were missing.
        game.Check(!DataManager.Characters.IsAvailableCharacter(Twirla) && !DataManager.Inventory.HasSuperSkill(Shockwave));
    }

    [Journey("Tutorials")]
    private static void Guides_to_what_is_under_maintenance_are_cleared_without_a_word(Driver game)
    {
        game.EnterLobbyUnguided(level: 20);
        DataManager.Maintenance.SetUnavailableContents([(int)MaintenanceContent.MC_SHOP, (int)MaintenanceContent.MC_PROFILE]);
        // The tuple is evaluated from left to right, so the guide has been played before its mark
        // is read.
        foreach (var guide in new[] { kGuideCoreLab, kGuidePartner })
            game.Equal((0, true), (game.PlayGuide(guide).Asked.Count, Manager.IsTutorialCleared(guide)));
    }

    [Journey("Tutorials")]
    private static void Core_guide_that_is_cut_off_takes_its_cores_with_it(Driver game)
    {
        game.EnterLobbyUnguided();
        StartGuide(kGuideCoreLab);
        new PlayerBot(game) { ShootsLines = false, ShootsTasks = false }.PlayUntil(static () => OpenRequest.Current is TargetRequest);
        // Takes the guide away from outside, in the middle of a step. The laboratory must close
        // with it, because it shows cores that belong to the guide, and the guide stays uncleared.
        game.Host.Root.Find<GuideScript>()!.Dispose();
        game.Until(static () => TheLobby.IsIdle);
        game.Check(!game.IsShown("CoreListScrollView") && !Manager.IsTutorialCleared(kGuideCoreLab));
        game.CheckTidy();
    }

    [Journey("Tutorials")]
    private static void Who_skips_the_core_guide_stays_in_the_laboratory_with_their_own_cores(Driver game)
    {
        game.EnterLobbyUnguided(HearAnnouncements, level: 5);
        game.ShowsTutorials = true;
        game.Click("CoreLabOpen");
        new PlayerBot(game) { ShootsLines = false, ShootsTasks = false }.PlayUntil(static () => OpenRequest.Current is TargetRequest);
        game.Click("Skip");
        game.Run(1);
        // Skipping differs from being cut off: the laboratory stays open.
        game.Check(game.IsShown("CoreListScrollView") && !Manager.IsRunning);
        game.Shot("skipped");
        game.Key(Key.Escape);
        game.Until(static () => TheLobby.IsIdle);
        game.CheckTidy();
    }

    [Journey("Tutorials")]
    private static void Core_guide_practises_on_cores_of_its_own(Driver game)
    {
        game.EnterLobbyUnguided(HearAnnouncements, level: 9);
        var coins = DataManager.User.ServerData.Virir.Value;
        game.Hands = Hands.Keys;
        game.PlayGuide(kGuideCoreLab);
        game.Check(Manager.IsTutorialCleared(kGuideCoreLab) && TheLobby.IsIdle);
        game.Click("CoreLabOpen");
        game.Click("ToggleBtn_02");
        game.Shot("after the guide");
        // After a new launch the values come from the server and not from what the guide has
        // shown. Single fails if a practice core was kept; level 0, six pieces and the same coins
        // show that the practice cost nothing.
        game.Relaunch();
        var core = DataManager.Inventory.ServerData.CoreInventory.Value.Single();
        game.Equal((0u, 6u, coins), (core.core_level, core.core_count, DataManager.User.ServerData.Virir.Value));
    }

    [Journey("Tutorials")]
    private static void A_click_beside_the_button_does_not_end_the_core_guide(Driver game)
    {
        game.EnterLobbyUnguided(HearAnnouncements, level: 5);
        StartGuide(kGuideCoreLab);
        var bot = new PlayerBot(game) { ShootsLines = false, ShootsTasks = false };
        bot.PlayUntil(() => game.IsShown("Button_Upgrade_01"));
        game.Run(1);
        // A point away from the button that the guide asks for.
        game.MovePointer(new(-300, -250));
        game.ClickPointer();
        game.Run(0.5f);
        bot.PlayUntil(static () => !Manager.IsRunning);
        // A guide that was broken off isn't running either, so only the mark shows that it was
        // played to its end.
        game.Check(Manager.IsTutorialCleared(kGuideCoreLab));
    }

    [Journey("Tutorials")]
    private static void Escape_closes_what_a_guide_has_left_open(Driver game)
    {
        game.EnterLobbyUnguided(level: 4);
        StartGuide(kGuideLevelGuide);
        new PlayerBot(game) { ShootsLines = false, ShootsTasks = false }.PlayUntil(() => game.IsShown(UISlotType.kQuest_ReceiveSuccessPopup));
        game.Run(1);
        // Each Escape may close one thing only: first the guide, with the reward popup still
        // there, then the popup, then the screen below it.
        game.Key(Key.Escape);
        game.Until(static () => !Manager.IsRunning, atMost: 1);
        game.Run(0.5f);
        game.Check(game.IsShown(UISlotType.kQuest_ReceiveSuccessPopup));
        game.Key(Key.Escape);
        game.Until(() => !game.IsShown(UISlotType.kQuest_ReceiveSuccessPopup), atMost: 1);
        game.Key(Key.Escape);
        game.Until(static () => TheLobby.IsIdle, atMost: 1);
    }

    [Journey("Tutorials")]
    private static void Grinding_is_explained_once_and_the_keys_that_turn_its_pages_grind_nothing(Driver game)
    {
        game.EnterLobbyUnguided(static account => account.With(140001, 28));
        game.Click("CharacterChange");
        game.Click("Grind");
        game.Check(Manager.IsRunning);
        var bot = new PlayerBot(game);
        bot.PlayUntil(static () => !Manager.IsRunning);
        // Item 140001 is the piece of character 1. Two pages were turned and all 28 pieces are
        // left, so no key press has reached the window beneath.
        game.Equal((2, 28), (bot.Asked.Count, DataManager.Characters.GetCharacterInfo(1)!.PieceCount));
        game.Key(Key.Escape);
        // Opened a second time, the window must come without the guide, or CheckTidy would find
        // it.
        game.Click("Grind");
        game.CheckTidy();
    }

    [Journey("Tutorials")]
    private static void The_guide_to_level_rewards_waits_for_the_lobby(Driver game)
    {
        game.EnterLobbyUnguided(static account =>
        {
            HearAnnouncements(account);
            account.With(140001, 28);
        }, level: 6);
        game.ShowsTutorials = true;
        game.Click("CharacterChange");
        game.Click("Grind");
        new PlayerBot(game).PlayUntil(static () => !Manager.IsRunning);
        // The guide to level rewards is due at this level. This second gives it the chance to
        // start too early, over the open window.
        game.Run(1);
        game.Check(!Manager.IsRunning && game.IsShown(UISlotType.kGlobal_GrindingPopup), "nobody speaks over the window");
        game.Key(Key.Escape);
        game.Run(0.5f);
        game.Key(Key.Escape);
        game.Until(static () => Manager.CurrentTutorial?.TutorialType == kGuideLevelGuide, atMost: 5);
    }

    [Journey("Tutorials")]
    private static void The_back_button_leaves_the_pages_on_grinding(Driver game)
    {
        game.EnterLobbyUnguided(static account =>
        {
            HearAnnouncements(account);
            account.With(140001, 28);
        });
        game.Click("CharacterChange");
        game.Row(0, "CharacterScrollView").Click();
        game.Click("Grind");
        game.Run(0.5f);
        game.Check(Manager.IsRunning);
        // The button must end the guide only. The grinding window under it has to stay until
        // Escape closes it.
        game.Pad(PadButton.East);
        game.Until(static () => !Manager.IsRunning, atMost: 2);
        game.See(UISlotType.kGlobal_GrindingPopup);
        game.Key(Key.Escape);
        game.CheckTidy();
    }

    [Journey("Tutorials")]
    private static void Long_Arm_is_explained_when_it_is_first_chosen(Driver game)
    {
        game.EnterLobbyUnguided(HearAnnouncements, level: 5);
        game.ShowsTutorials = true;
        var view = game.Open<ProxyData_DetailedSkill>("SkillOpen", UISlotType.kDetailedSkill_Main);
        game.Click("BasicTab");
        game.RowOf(view.SkillList, "Skills", LobbyTutorials.LongArm).Click();
        // Putting the skill into the slot is what starts the explanation, which then must come
        // within two seconds.
        game.Click("Slot1");
        game.Until(static () => Manager.IsRunning, atMost: 2);
        new PlayerBot(game).PlayUntil(static () => !Manager.IsRunning);
        game.Check(Manager.IsTutorialCleared(kGuideArrow));
        game.CheckTidy();
    }

    [Journey("Tutorials")]
    private static void Small_guides_clear_what_they_should(Driver game)
    {
        game.EnterLobbyUnguided();
        game.PlayGuide(kGuideArrow);
        // The first of these guides isn't cleared by being played, the second is. Both leave a
        // search for a match under way, which has to be cancelled before the next guide starts.
        foreach (var (guide, isClearedBeforeTheMatch) in new[] { (kGuideStandard1, false), (kGuideStandard2, true) })
        {
            game.PlayGuide(guide);
            game.Equal(isClearedBeforeTheMatch, Manager.IsTutorialCleared(guide));
            game.Click("Lobby/Cancel");
            game.Until(static () => !TheLobby.Matching.IsUnderWay);
        }
        ETutorialType[] rest = [kGuideStandard1Result, kGuideStandard2Result, kGuideStandard1Reward];
        Array.ForEach(rest, guide => game.PlayGuide(guide));
        // kGuideStandard1 was still open after the loop, so one of the later guides must have
        // cleared it. They are played after it for that reason.
        game.Check(rest.Append(kGuideStandard1).Append(kGuideArrow).All(Manager.IsTutorialCleared));
        // The account started without extra pieces, so these five were given by the guides played
        // here.
        game.Equal(5, DataManager.Inventory.GetSkillPieceInfoFromSkillId(Shockwave)!.Count);
    }
}
