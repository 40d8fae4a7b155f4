using System.Numerics;
using Kiv.Client.Lobby;
using Kiv.Client.Match;
using Kiv.Client.Models;
using Kiv.Client.Rooms;
using Kiv.Client.Stages;
using Kiv.Client.Tutorials;
using Kiv.Client.Ui;
using Kiv.Client.Util;
using Kiv.Client.Widgets;
using Kiv.Common;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Kiv.Server;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using static Kiv.Client.Tutorials.ETutorialType;
using static Kiv.Journeys.Lobby.LobbyDriver;
using static Kiv.Journeys.Tutorials.TutorialDriver;

namespace Kiv.Journeys.Tutorials;

internal static class TeamMatchJourneys
{
    private const string NeedleTip = "TUTORIAL_02:MSG_GAMETIP_EVENT_04", ShieldTip = "TIP:MSG_COMMON_15";

    private static StageEnum Stage => GameStageContainer.Instance.CurrentStage;

    [Journey("Tutorials")]
    private static void Team_match_is_three_presses_away_and_its_room_shows_both_skills(Driver game)
    {
        // A rival of this match usually has this name.
        game.EnterLobbyUnguided(static account => account.Rename("Momo"), level: 1);
        StartGuide(kTutorial2);
        game.Click("OkCancel/Confirm");
        game.See("GUIDE:MISSION_PLAY_MATCH_BASIC", atMost: 1);
        game.See("GAMEMODE:NAME_BOUNTY4", atMost: 1);
        game.Check(TheLobby.LobbyUI!.LastMatchDurationLabel == "1:30");
        game.ClickTarget("PlayMatch");
        game.Until(static () => Stage == StageEnum.kGuideMatchingRoom);
        game.See("GUIDE:MSG_MATCHROOM_01", atMost: 2);
        game.Until(() => OpenRequest.Current is TargetRequest && !game.IsShown(UISlotType.kCrossTransitionPopup), atMost: 1);
        var menu = ((GameStageGuideMatchingRoom)GameStageContainer.GetScene(Stage)!).ProxyQuickMenu;
        game.Check(menu.EnableSkill1Button && menu.EnableSkill2Button, "both skills that stand below the player's name are open");
        game.Check(!game.IsShown("SuperSkill"), "no lock looks as if the player had lost the super skill");
        game.Equal(1, game.View.Texts.Count(static text => text == "Momo"));
        game.Shot("own things");
        game.ClickTarget("Button_Ready");
        game.UntilStage(StageEnum.kTutorial);
    }

    [Journey("Tutorials")]
    private static void Second_tutorial_leads_through_room_match_and_result_to_its_reward(Driver game)
    {
        game.EnterLobbyUnguided(level: 1);
        game.ShowsTutorials = true;
        var (bot, coins) = (new PlayerBot(game), DataManager.User.ServerData.Virir.Value);
        // The player has taken an item and popped a rival in an earlier match.
        game.Host.Preferences.Set(BeginnerTipsUISystem.PLAYERPREF_KEY, """{"20022":1,"20019":1}""");
        game.Stepping += () => game.Check(!game.View.Shows("TUTORIAL_02:MSG_GAMETIP_EVENT_03") && !game.View.Shows("TUTORIAL_02:MSG_GAMETIP_EVENT_08"));
        StartGuide(kTutorial2);
        bot.PlayUntil(() => game.IsShown("GUIDE:MISSION_PLAY_MATCH_BASIC"));
        game.Run(1);
        game.Shot("way into a match");
        bot.PlayUntil(static () => Stage == StageEnum.kGuideMatchingRoom && OpenRequest.Current is TargetRequest);
        game.Until(() => !game.IsShown(UISlotType.kCrossTransitionPopup), atMost: 2);
        game.Check(!TheLobby.Matching.IsUnderWay);
        game.Shot("ready without a hand");
        game.Run(5.5f);
        LoadingUIWithTutorial.MarkAsShown(LoadingUIWithTutorial.BasicPage);
        bot.PlayUntil(static () => Stage == StageEnum.kTutorial);
        game.See("LOADINGTUTO:TITLE_STAT_ITEM");
        game.Run(1);
        game.Shot("loading");
        bot.PlayUntil(() => game.IsShown("RESULT:WORD_WIN") || game.IsShown("RESULT:WORD_DRAW") || game.IsShown("RESULT:WORD_LOSE"));
        game.Check(!game.IsShown("RemainTime"), "the end shows the scores and no clock, as in any match");
        game.Run(0.6f);
        game.Shot("end");
        game.Stepping += () => game.Check(Stage != StageEnum.kGuideResult || game.View.Texts.Any(), "no black picture comes before the result");
        bot.PlayUntil(() => game.IsShown("COMMON:WORD_REWARD"));
        game.Equal(game.WithAccount(static account => account.Get<WinGauge>().Wins) > 0, game.IsShown("RESULT:WORD_WINS"));
        game.Shot("result");
        bot.PlayUntil(static () => Stage == StageEnum.kLobby);
        game.See(UISlotType.kGuide_RewardPopup);
        game.Run(0.6f);
        game.Shot("reward");
        game.ShowsTutorials = false;
        bot.PlayUntil(static () => !Manager.IsRunning);
        game.Check(new[] { kTutorial2, kTutorial2Reward, kTraining2 }.All(Manager.IsTutorialCleared) && Manager.StepOverStorage.Count == 0);
        // Of these coins, 100 are for the new level.
        game.Equal((2, coins + 500), (DataManager.User.ServerData.Level.Value, DataManager.User.ServerData.Virir.Value));
        game.CheckTidy();
        game.Equal((int)GameStageGuideMatchingRoom.FIXED_GAME_MODE, DevicePreferences.Instance.LastMatchMode, "the mode that Play offers");
        game.Shot("lobby");
    }

    [Journey("Tutorials")]
    private static void Offer_of_the_second_tutorial_is_declined_by_Escape_for_good(Driver game)
    {
        game.EnterLobbyAsNewPlayer(level: 1, static account => account.Profile.TutorialFlags = [0, 1L << ((int)kTutorialEnterMatch - 65)]);
        game.See("GUIDE:MSG_WELCOME_01", atMost: 10);
        game.Run(0.5f);
        game.Shot("offer");
        game.Key(Key.Escape);
        game.Until(static () => !Manager.IsRunning, atMost: 2);
        game.CheckTidy();
        game.Run(1);
        game.Relaunch();
        game.Run(2);
        game.Check(!Manager.IsRunning && Manager.IsTutorialCleared(kTutorial2));
        game.Equal((1, 0L), (DataManager.User.ServerData.Level.Value, DataManager.User.ServerData.Exp.Value));
    }

    [Journey("Tutorials")]
    private static void Enter_that_leaves_the_results_does_not_accept_the_team_match(Driver game)
    {
        game.EnterLobbyUnguided(level: 1);
        StartGuide(kTutorial2);
        game.See("GUIDE:MSG_WELCOME_01");
        for (var press = 0; press < 5; press++)
        {
            // Unlike Key, this doesn't wait until the question takes presses.
            game.Press(Key.Return);
            game.Release(Key.Return);
            game.Run(0.7f);
        }
        game.See("GUIDE:MSG_WELCOME_01");
        game.Run(0.3f);
        game.Key(Key.Return);
        game.See("GUIDE:MISSION_PLAY_MATCH_BASIC");
    }

    [Journey("Tutorials")]
    private static void Accepted_offer_of_the_second_tutorial_can_still_be_left_in_the_lobby(Driver game)
    {
        game.EnterLobbyUnguided(level: 1);
        foreach (var leave in (Action[])[() => game.Key(Key.Escape), () => game.Click("Skip")])
        {
            game.WithAccount(static account => account.Profile.TutorialFlags = [0, 0]);
            StartGuide(kTutorial2);
            game.Click("OkCancel/Confirm");
            game.See("GUIDE:MISSION_PLAY_MATCH_BASIC");
            game.Run(0.5f);
            game.See("GAMEMODE:NAME_BOUNTY4");
            leave();
            game.Until(static () => !Manager.IsRunning, atMost: 1);
            game.See("GAMEMODE:NAME_SPLASH3", atMost: 1.1f);
            game.CheckTidy();
            game.Check(Manager.IsTutorialCleared(kTutorial2) && TheLobby.IsIdle);
            game.Click("Lobby/Play");
            game.Until(static () => TheLobby.Matching.IsUnderWay);
            TheLobby.Matching.RequestCancelMatch(onPairing: false);
            game.Until(static () => !TheLobby.Matching.IsUnderWay);
        }
    }

    [Journey("Tutorials")]
    private static void Second_tutorial_can_be_left_in_its_room_and_in_its_match(Driver game)
    {
        game.EnterLobbyUnguided(level: 1);
        foreach (var (stage, leave) in new (StageEnum, Action)[]
            {
                (StageEnum.kGuideMatchingRoom, () => game.Key(Key.Escape)), (StageEnum.kGuideMatchingRoom, () => game.Click("Skip")),
                (StageEnum.kTutorial, () => game.Key(Key.Escape)),
            })
        {
            game.WithAccount(static account => account.Profile.TutorialFlags = [0, 0]);
            StartGuide(kTutorial2);
            var bot = new PlayerBot(game) { ShootsLines = false, ShootsTasks = false };
            bot.PlayUntil(() => Stage == stage && (stage != StageEnum.kTutorial || OpenRequest.Current is GoalRequest));
            game.Run(2);
            leave();
            if (stage == StageEnum.kTutorial)
            {
                game.See("TUTORIAL:MSG_SKIP_TUTORIAL");
                game.Run(0.5f);
                game.Shot("leaving the match");
                game.Click("OkCancel/Confirm");
            }
            game.UntilStage(StageEnum.kLobby);
            game.Until(static () => Manager.IsTutorialCleared(kTutorial2), atMost: 2);
            game.CheckTidy();
            game.Equal(1, DataManager.User.ServerData.Level.Value);
        }
    }

    [Journey("Tutorials")]
    private static void Team_match_as_a_training_is_paid_as_one_and_leaves_the_level_alone(Driver game)
    {
        game.EnterLobbyUnguided(level: 1);
        var coins = DataManager.User.ServerData.Virir.Value;
        game.Hands = Hands.Pad;
        game.StartTraining(kTraining2);
        var bot = new PlayerBot(game) { ShootsLines = false, ShootsTasks = false };
        bot.PlayUntil(() => bot.Asked.Contains("touch"));
        var match = game.Host.Root.Find<MatchScript>()!.GameCon;
        game.Check(match.GameLogic.Players.TrueForAll(player => player.Team == match.GameLogic.MyPlayer!.Team || player.Bounty > 0),
            "the number of points is over each rival before the first pop");
        match.TimeUIActivate(3);
        bot.PlayUntil(() => game.Host.Clock.Scale < 1);
        game.Run(0.6f);
        game.Check(match.SpriteView.Camera is var camera && camera.Window == camera.Camera.Area, "no frame lies around the last moment");
        bot.PlayUntil(() => game.IsShown("RESULT:WORD_DRAW") || game.IsShown("RESULT:WORD_WIN") || game.IsShown("RESULT:WORD_LOSE"));
        game.Run(1);
        game.Shot("result");
        game.Key(Key.Escape);
        game.Check(!SharedOkCancelMessagebox.Instance.IsShowing, "nobody leaves without the reward any more");
        bot.PlayUntil(static () => Stage == StageEnum.kLobby);
        GameStageLobby.Instance.StartRoutine(Trainings.ResolveCleared());
        bot.PlayUntil(static () => Manager.IsTutorialCleared(kTraining2) && OpenRequest.Current == null);
        game.Equal((1, coins + 100), (DataManager.User.ServerData.Level.Value, DataManager.User.ServerData.Virir.Value));
        game.CheckTidy();
    }

    [Journey("Tutorials")]
    private static void Result_without_a_match_shows_a_win_and_pays_both_rewards(Driver game)
    {
        game.EnterLobbyUnguided(level: 1);
        game.ShowsTutorials = true;
        UISceneManager.MoveNext(StageEnum.kGuideResult);
        game.See(UISlotType.kScoreResult_LevelUp);
        game.Run(2);
        game.Shot("level up");
        game.Key(Key.Return);
        game.Until(() => game.IsShown("OkayButton"));
        game.Run(0.1f);
        game.Shot("page without a hand");
        game.Key(Key.Return);
        game.Check(!game.IsShown("OkayButton"), "Enter closes the page before the hand points to OK");
        game.Run(3);
        game.Check(game.Host.Root.Find<GuideMark>() is not { Arrow: not null }, "the hand waits until the player has seen the page");
        game.Run(4);
        game.Shot("hand");
        var bot = new PlayerBot(game) { ShootsLines = false };
        bot.PlayUntil(static () => Stage == StageEnum.kLobby);
        game.See(UISlotType.kGuide_RewardPopup);
        game.Check(Manager.IsTutorialCleared(kTutorial2) && Manager.IsTutorialCleared(kTutorial2Reward));
        game.Key(Key.Space);
        game.Check(!game.IsShown(UISlotType.kGuide_RewardPopup), "the key that went on with the speech takes the reward, too");
    }

    [Journey("Tutorials")]
    private static void White_cover_goes_when_the_second_tutorial_is_cut_off_under_it(Driver game)
    {
        game.EnterLobbyUnguided(level: 1);
        StartGuide(kTutorial2);
        new PlayerBot(game) { ShootsLines = false, ShootsTasks = false }.PlayUntil(() => game.IsShown(UISlotType.kCrossTransitionPopup));
        UISceneManager.MoveNext(StageEnum.kTrainingGround);
        game.UntilStage(StageEnum.kTrainingGround);
        game.Check(!Manager.IsRunning && !game.IsShown(UISlotType.kCrossTransitionPopup));
    }

    [Journey("Tutorials")]
    private static void Careful_player_still_hears_about_both_skills_of_the_team_match(Driver game)
    {
        var match = StartAlone(game);
        var me = match.Players[0];
        // This rival would be trapped near the player, which brings a tip.
        match.KillPlayer(match.Players[4]);
        match.SummonItem(3009, me.TargetCoord);
        game.Run(9);
        var box = me.TargetCoord + (1, 0);
        match.SummonItem(3010, box);
        match.GameLogic.Events.SendEvent(new PublishItemEventData(new PublishItemEventData.StReservation(box, 3010, 0, 0, EItemDropReason.kUnboxed)));
        game.Run(2);
        game.Check(!game.Host.Clock.IsPaused, "the player has already collected an item, so no tip says how");
        game.See(TutorialKeys.Text(ShieldTip), atMost: 25);
        game.Run(0.5f);
        game.Shot("shield");
        game.Check(match.CheckAnyBubbleExist(), "the tip comes with the water that it speaks of");
        game.Key(Key.X);
        game.Run(1.5f);
        game.Check(!match.CheckAnyBubbleExist() && !me.IsInBalloonState, "the umbrella has held");
        game.See(TutorialKeys.Text(NeedleTip), atMost: 25);
        game.Key(Key.Return);
        game.See("TUTORIAL:MSG_TOUCH_TO_CONTINUE");
        game.Check(game.View.Shows(TutorialKeys.Text(NeedleTip)), "a press that was meant for the match doesn't close the tip");
        game.Run(2);
        game.Shot("pin");
        game.Key(Key.Return);
        game.Run(0.5f);
        game.Check(!game.Host.Clock.IsPaused && !game.View.Shows(TutorialKeys.Text(NeedleTip)), "the match goes on");
        game.Run(8);
        game.Check(!game.View.Shows(TutorialKeys.Text(ShieldTip)) && !game.View.Shows(TutorialKeys.Text(NeedleTip)), "each tip comes once");
        match.KillPlayer(me);
        match.GameLogic.ReportDeath(me, match.Players[7]);
        game.See("TUTORIAL_02:MSG_GAMETIP_EVENT_10", atMost: 8);
        game.Run(1.5f);
        game.Shot("back");
        game.Key(Key.Right);
        game.Run(0.2f);
        game.Check(game.Host.Clock.IsPaused, "a player who is still walking doesn't close the tip");
        game.Key(Key.Return);
        game.Run(0.2f);
        game.Check(!game.Host.Clock.IsPaused, "one press is enough as soon as the text asks for it");
        game.Until(() => match.Presentation.Info.FeverBannerActive, atMost: 30);
        match.KillPlayer(match.Players[4]);
        match.GameLogic.ReportDeath(match.Players[4], me);
        game.Run(2);
        game.Check(!game.Host.Clock.IsPaused, "no tip stops the last phase of the match");
    }

    [Journey("Tutorials")]
    private static void Tips_of_the_team_match_wait_for_the_right_key_and_a_lost_session_under_one_frees_the_clock(Driver game)
    {
        var match = StartAlone(game);
        var me = match.Players[0];
        // This rival would come to the player and be trapped as well, which brings a tip.
        match.KillPlayer(match.Players[4]);
        game.Run(4);

        // The player stands on their own bubble twice. The first time, the shield is ready.
        game.Key(Key.Space);
        AnswerTip(ShieldTip, wrong: Key.Z, right: Key.X);
        game.Check(!me.IsInBalloonState, "the shield has held");
        game.Key(Key.Space);
        AnswerTip(NeedleTip, wrong: Key.X, right: Key.Z);
        game.Check(!me.IsInBalloonState, "the needle has freed the player");
        game.Key(Key.Space);
        game.Shot("free");
        game.Run(2.8f);
        game.Check(!me.IsInBalloonState && !match.CheckAnyBubbleExist(), "the next bubble doesn't trap the player again at once");

        // Tips that can wait leave some time to play between them.
        game.Run(4.2f);
        var levels = Levels();
        match.SummonItem(3009, me.TargetCoord);
        game.See("TUTORIAL_02:MSG_GAMETIP_EVENT_12", atMost: 7);
        game.See("TUTORIAL:MSG_TOUCH_TO_CONTINUE", atMost: 2);
        game.Shot("values");
        game.Equal(1, TutorialController_UI.Find("StatsView")!.Get<Fade>()!.Alpha, "the panel that the tip points to is fully visible");
        game.Key(Key.Return);
        game.Run(4);
        game.Check(Levels() != levels, "the item has raised a level");
        match.KillPlayer(me);
        match.GameLogic.ReportDeath(me, match.Players[4]);
        game.Run(1);
        game.Shot("popped");
        game.Equal(levels, Levels(), "a popped player drops what they have picked up");
        game.Equal((0, 2, 3), (match.MyScore, match.OppScore, match.Players[4].Bounty));
        game.See("TUTORIAL_02:MSG_GAMETIP_EVENT_10", atMost: 7);
        game.Shot("back");
        NetworkUIComponent.ReturnToLauncher();
        game.UntilStage(StageEnum.kLaunch);
        game.CheckTidy();

        (int, int, int) Levels() => (me.BubbleStatLevel, me.PowerStatLevel, me.SpeedStatLevel);

        void AnswerTip(string tip, Key wrong, Key right)
        {
            game.See(TutorialKeys.Text(tip), atMost: 6);
            game.Run(0.3f);
            game.Shot("skill");
            game.Key(wrong);
            game.Check(game.Host.Clock.IsPaused, $"{wrong} doesn't answer {tip}");
            game.Key(right);
            game.Run(2);
        }
    }

    [Journey("Tutorials")]
    private static void Mates_in_the_team_match_leave_a_trapped_rival_to_the_player_for_a_moment(Driver game)
    {
        var match = StartAlone(game);
        var (me, mate, rival) = (match.Players[0], match.Players[1], match.Players[4]);
        game.Until(() => Vector2.Distance(rival.Position, me.Position) < 3.5f, atMost: 15);
        for (var stroll = 0; stroll < 4; stroll++)
        {
            var place = rival.Position;
            game.Until(() => Vector2.Distance(rival.Position, place) > 0.5f, atMost: 3);
            game.Check(rival.TargetCoord != me.TargetCoord, "the rival strolls round the player");
        }
        match.GameLogic.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(rival);
        match.GameLogic.TouchPlayer(mate, rival, isByBody: true);
        game.Run(0.5f);
        game.Check(rival.IsInBalloonState, "a mate who stands there takes nothing away");
        game.Shot("arrow");
        game.Run(3);
        match.GameLogic.TouchPlayer(mate, rival, isByBody: true);
        game.Until(() => match.MyScore == 2, atMost: 1);
    }

    [Journey("Tutorials")]
    private static void Number_over_a_rival_is_explained_soon_after_the_team_match_begins(Driver game)
    {
        var match = StartAlone(game);
        var (me, core, camera) = (match.Players[0], match.GameLogic, match.SpriteView.Camera);
        Put(me, new(core.Width / 2f, core.Height / 2f));
        for (var step = 0; step < 280; step++)
        {
            foreach (var (i, rival) in match.Players[4..].Index())
                Put(rival, new(me.Position.X - 5 + 3 * i, camera.Window.Bottom));
            game.Run(0.05f);
        }
        game.Check(!game.IsShown("TUTORIAL_02:MSG_GAMETIP_EVENT_13"), "half a rival isn't enough");
        game.Key(Key.D1);
        game.Check(match.PadView.ShowsTip, "a free player who presses the pin reads what it is for");
        Put(match.Players[4], me.Position + new Vector2(2, -2));
        game.See("TUTORIAL_02:MSG_GAMETIP_EVENT_13", atMost: 20);
        game.Run(0.5f);
        game.Shot("number");
        game.Check(!match.PadView.ShowsTip, "nothing lies under the text that asks to continue");
        game.Check(match.MyScore + match.OppScore == 0, "the first rival needn't be popped before");

        void Put(Player player, Vector2 place) => core.PerformSetPlayerPosition(player, place, player.FacingAngle, stopped: true, ignorePass: true);
    }

    [Journey("Tutorials")]
    private static void Player_who_uses_the_pin_at_once_is_not_told_about_it(Driver game)
    {
        var match = StartAlone(game);
        var me = match.Players[0];
        game.Run(4);
        match.GameLogic.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(me);
        game.Run(0.2f);
        game.Key(Key.Z);
        for (var part = 0; part < 10; part++)
        {
            game.Run(0.2f);
            game.Check(!game.Host.Clock.IsPaused && !game.View.Shows(TutorialKeys.Text(NeedleTip)));
        }
        game.Check(!me.IsInBalloonState, "one press is enough");
        game.Check(me.IsSpawnBarrierActive, "the next bubble doesn't trap the player again at once");
    }

    [Journey("Tutorials")]
    private static void Umbrella_for_which_a_tip_asks_opens_before_the_water_is_there(Driver game)
    {
        var match = StartAlone(game);
        var (me, core) = (match.Players[0], match.GameLogic);
        match.KillPlayer(match.Players[4]);
        game.Run(5.5f);
        // The fuse gets longer until there is just enough time for the tip.
        for (var fuse = 10u; match.GameCoreUpdate; fuse += 10)
        {
            game.Check(fuse < 200, "the tip comes before the water");
            core.Events.SendEvent(new PlacedBubbleEventData(match.Players[5].UID, UIDHolder.NewLocalUID(core, UIDBase.Bubble), Bubble.PlainBubble, ShadowId: 0,
                me.TargetCoord, Power: 1, DelayMs: 0, core.CurrentTimestamp + fuse - (uint)(core.GetBubbleExplodeTime() * 1000), EDirectionType.kNone));
            game.Run(0.25f);
            if (me.IsInBalloonState)
                core.Events.SendEvent(new PlayerEscapeEventData(me));
            game.Run(match.GameCoreUpdate ? 1 : 0);
        }
        game.See(TutorialKeys.Text(ShieldTip), atMost: 1);
        game.Shot("umbrella in time");
        game.Key(Key.X);
        game.Run(0.5f);
        game.Check(me.HasShield && !me.IsInBalloonState, "the umbrella has held");
    }

    [Journey("Tutorials")]
    private static void Player_who_stands_still_in_the_team_match_is_trapped_and_gets_little_help(Driver game)
    {
        var match = Start(game);
        var wasTrapped = false;
        game.Stepping += () => wasTrapped |= match.Players[0].IsInBalloonState;
        while (match.GameLogic.PlayTime < 89)
        {
            game.Run(1);
            // These presses answer the tips, and do nothing else.
            foreach (var key in new[] { Key.Return, Key.Z, Key.X })
                if (game.Host.Clock.IsPaused)
                    game.Key(key);
        }
        game.Check(wasTrapped, "the player is trapped now and then");
        game.Check(match.MyScore >= match.OppScore, $"the player's team doesn't lose: {match.MyScore} to {match.OppScore}");
        var pops = match.Players.ConvertAll(static player => player.KillCount);
        game.Check(pops[1..4].Sum() <= pops[0] + 1, $"the mates leave the rivals to the player: {string.Join(' ', pops)}");
    }

    /// <summary>Starts the match as a training. The computer players stand still.</summary>
    private static TutorialController_Game StartAlone(Driver game)
    {
        var match = Start(game);
        match.Players[1..].ForEach(other => match.TryActivateAIView(other, false));
        return match;
    }

    private static TutorialController_Game Start(Driver game)
    {
        game.EnterLobbyUnguided();
        game.StartTraining(kTraining2);
        var bot = new PlayerBot(game) { ShootsLines = false, ShootsTasks = false };
        bot.PlayUntil(static () => OpenRequest.Current is GoalRequest);
        var match = game.Host.Root.Find<MatchScript>()!.GameCon;
        game.Check(!game.Host.Clock.IsPaused, "the match goes on while the player reads its rule");
        game.Equal(8, match.Players.DistinctBy(static player => player.CharacterType).Count());
        return match;
    }
}
