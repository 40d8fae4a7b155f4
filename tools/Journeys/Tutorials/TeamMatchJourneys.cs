/*
 * Drives the client through the team match in its two forms, the guided kTutorial2 and the
 * training kTraining2, and checks stages, texts, rewards and what remains after the player leaves.
 * Every journey gets a Driver, which enters the lobby and lets time pass; where requests have to
 * be answered, a PlayerBot plays until a condition holds. The lobby comes first, then the guide or
 * training, and coins or levels are read before the steps that may change them. Start and
 * StartAlone prepare a running match whose rule pages have been read. Handlers added to Stepping
 * watch the screen while time runs.
 */
using Kiv.Client.Match;
using Kiv.Client.Models;
using Kiv.Client.Rooms;
using Kiv.Client.Stages;
using Kiv.Client.Tutorials;
using Kiv.Client.Ui;
using Kiv.Client.Widgets;
using Kiv.Common;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Kiv.Server;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Events;
using Kiv.Simulation.World;
using static Kiv.Client.Tutorials.ETutorialType;
using static Kiv.Journeys.Lobby.LobbyDriver;
using static Kiv.Journeys.Tutorials.TutorialDriver;

namespace Kiv.Journeys.Tutorials;

internal static class TeamMatchJourneys
{
    /// <summary>The pages at the start of the match: about the score, the clock and the points for a pop.</summary>
    private static readonly string[] Rules =
        ["TUTORIAL_02:MSG_GAMETIP_EVENT_01", "TUTORIAL_02:MSG_GAMETIP_EVENT_02", "TUTORIAL_02:MSG_GAMETIP_EVENT_13"];

    /// <summary>
    /// Both keys go through TutorialKeys.Text before they are looked for on the screen, unlike the
    /// pages in Rules, which are looked for as they are.
    /// </summary>
    private const string NeedleTip = "TUTORIAL_02:MSG_GAMETIP_EVENT_04", ShieldTip = "TIP:MSG_COMMON_15";

    /// <summary>
    /// Read anew at each use, so a condition given to PlayUntil follows the stage as it changes.
    /// Being static, it can also be used in static lambdas.
    /// </summary>
    private static StageEnum Stage => GameStageContainer.Instance.CurrentStage;

    /// <summary>
    /// Stops the bot at the request to press the ready button, so that the room can be examined
    /// before the match starts. The nickname is set at the start because the journey later counts
    /// how often exactly this text is on the screen.
    /// </summary>
    [Journey("Tutorials")]
    private static void Room_of_the_team_match_shows_both_skills_and_the_name_of_the_user_once(Driver game)
    {
        game.EnterLobbyUnguided(static account => account.Profile.Nickname = "Noodle", level: 1);
        StartGuide(kTutorial2);
        var bot = new PlayerBot(game) { ShootsLines = false, ShootsTasks = false };
        bot.PlayUntil(static () => Stage == StageEnum.kGuideMatchingRoom && OpenRequest.Current is TargetRequest);
        game.Check(!TheLobby.Matching.IsUnderWay, "the button starts no search");
        // Asked holds the requests in the order in which the bot met them: two lines of welcome,
        // the target in the lobby, then two lines in the room. An added, missing or swapped line
        // changes the joined string.
        game.Equal("GUIDE:MSG_WELCOME_01 GUIDE:MSG_WELCOME_02 GuideTarget GUIDE:MSG_MATCHROOM_01 GUIDE:MSG_MATCHROOM_02",
            string.Join(' ', bot.Asked));
        // The room is examined only after the transition's cover has gone, otherwise the picture
        // would show the cover instead of the things below it.
        game.Until(() => !game.IsShown(UISlotType.kCrossTransitionPopup), atMost: 1);
        var menu = ((GameStageGuideMatchingRoom)GameStageContainer.GetScene(Stage)!).ProxyQuickMenu;
        game.Check(menu.EnableSkill1Button && menu.EnableSkill2Button, "both skills that stand below the player's name are open");
        game.Check(!game.IsShown("SuperSkill"), "no lock looks as if the player had lost the super skill");
        // Counts the texts that are equal to each name as a whole, in the order of the array:
        // "Noodle" must be there once, "Red Twirla" three times, and the two blue names twice
        // each. A second label with the user's name would turn the first number into 2.
        game.Equal("1 3 2 2", string.Join(' ', new[] { "Noodle", "Red Twirla", "Blue Tiko", "Blue Twirla" }
            .Select(name => game.View.Texts.Count(text => text == name))));
        game.Shot("own things");
        game.ClickTarget("Button_Ready");
        game.UntilStage(StageEnum.kTutorial);
    }

    /// <summary>
    /// Plays the whole guided path in one go: lobby, room, loading, match, result, reward and lobby
    /// again. The coins are read before the guide starts, because the last comparison expects
    /// exactly 500 more, together with level 2.
    /// </summary>
    [Journey("Tutorials")]
    private static void Second_tutorial_leads_through_room_match_and_result_to_its_reward(Driver game)
    {
        game.EnterLobbyUnguided(level: 1);
        game.ShowsTutorials = true;
        var (bot, coins) = (new PlayerBot(game), DataManager.User.ServerData.Virir.Value);
        StartGuide(kTutorial2);
        bot.PlayUntil(() => game.IsShown("GUIDE:MISSION_PLAY_MATCH_BASIC"));
        game.Run(1);
        game.Shot("way into a match");
        bot.PlayUntil(static () => Stage == StageEnum.kGuideMatchingRoom && OpenRequest.Current is TargetRequest);
        game.Until(() => !game.IsShown(UISlotType.kCrossTransitionPopup), atMost: 2);
        game.Check(!TheLobby.Matching.IsUnderWay);
        game.Shot("ready without a hand");
        game.Run(5.5f);
        bot.PlayUntil(static () => Stage == StageEnum.kTutorial);
        game.See("LOADINGTUTO:TITLE_POP");
        game.Run(1);
        game.Shot("loading");
        // The outcome of the match isn't fixed, so each of the three endings counts. If the bot
        // waited for a win alone, a draw or a defeat would leave it waiting in vain.
        bot.PlayUntil(() => game.IsShown("RESULT:WORD_WIN") || game.IsShown("RESULT:WORD_DRAW") || game.IsShown("RESULT:WORD_LOSE"));
        game.Check(!game.IsShown("RemainTime"), "the end shows the scores and no clock, as in any match");
        game.Run(0.6f);
        game.Shot("end");
        // This check runs at each step from here to the end of the journey. It passes at once on
        // other stages; on kGuideResult at least one text must be visible, so even a single empty
        // step between the match and the result is noticed.
        game.Stepping += () => game.Check(Stage != StageEnum.kGuideResult || game.View.Texts.Any(), "no black picture comes before the result");
        bot.PlayUntil(() => game.IsShown("COMMON:WORD_REWARD"));
        // The match of the tutorial must not count as a win, neither in the server's account nor
        // on the page. Both values are compared as one tuple, so a failure shows them together.
        game.Equal((0, false), (game.WithAccount(static account => account.Get<WinGauge>().Wins), game.IsShown("RESULT:WORD_WINS")));
        game.Shot("result");
        bot.PlayUntil(static () => Stage == StageEnum.kLobby);
        game.See(UISlotType.kGuide_RewardPopup);
        game.Run(0.6f);
        game.Shot("reward");
        game.ShowsTutorials = false;
        bot.PlayUntil(static () => !Manager.IsRunning);
        // Finishing the guide must also mark its reward and the training form of the same match as
        // cleared, and leave no step waiting in StepOverStorage.
        game.Check(new[] { kTutorial2, kTutorial2Reward, kTraining2 }.All(Manager.IsTutorialCleared) && Manager.StepOverStorage.Count == 0);
        // Of these coins, 100 are for the new level.
        game.Equal((2, coins + 500), (DataManager.User.ServerData.Level.Value, DataManager.User.ServerData.Virir.Value));
        game.CheckTidy();
        game.Shot("lobby");
    }

    [Journey("Tutorials")]
    private static void Second_tutorial_is_left_by_Escape_for_good(Driver game)
    {
        // Flags count from 1 with 64 to a word, so id 65 is bit 0 of the second word and the shift
        // is the id minus 65. An id of 70 would give 1L << 5. Only kTutorialEnterMatch is flagged
        // here, which leaves kTutorial2 open to start by itself.
        game.EnterLobbyAsNewPlayer(level: 1, static account => account.Profile.TutorialFlags = [0, 1L << ((int)kTutorialEnterMatch - 65)]);
        game.See("GUIDE:MSG_WELCOME_01", atMost: 10);
        game.Run(0.5f);
        game.Shot("first line");
        game.Key(Key.Escape);
        game.Until(static () => !Manager.IsRunning, atMost: 2);
        game.CheckTidy();
        game.Run(1);
        // The new start shows that the skip was stored and not just remembered by the running
        // client: the guide stays away and counts as cleared. Level 1 with no experience shows
        // that skipping earned nothing.
        game.Relaunch();
        game.Run(2);
        game.Check(!Manager.IsRunning && Manager.IsTutorialCleared(kTutorial2));
        game.Equal((1, 0L), (DataManager.User.ServerData.Level.Value, DataManager.User.ServerData.Exp.Value));
    }

    /// <summary>
    /// Tries both ways out, the Escape key and the Skip button, one after the other in the same
    /// session.
    /// </summary>
    [Journey("Tutorials")]
    private static void Second_tutorial_can_be_left_in_the_lobby(Driver game)
    {
        game.EnterLobbyUnguided(level: 1);
        foreach (var leave in (Action[])[() => game.Key(Key.Escape), () => game.Click("Skip")])
        {
            // Clears the flags for each round. Without this, the flag from the first round would
            // still be set, and the second check of IsTutorialCleared would prove nothing.
            game.WithAccount(static account => account.Profile.TutorialFlags = [0, 0]);
            StartGuide(kTutorial2);
            game.See("GUIDE:MSG_WELCOME_01");
            game.Run(0.5f);
            leave();
            game.Until(static () => !Manager.IsRunning, atMost: 1);
            game.CheckTidy();
            game.Check(Manager.IsTutorialCleared(kTutorial2) && TheLobby.IsIdle);
            // A search that really starts shows that the lobby obeys the player again after the
            // guide. It is cancelled and awaited, so that the next round begins without a search
            // under way.
            game.Click("Lobby/Play");
            game.Until(static () => TheLobby.Matching.IsUnderWay);
            TheLobby.Matching.RequestCancelMatch(onPairing: false);
            game.Until(static () => !TheLobby.Matching.IsUnderWay);
        }
    }

    /// <summary>
    /// Runs three cases, Escape and Skip in the room and Escape in the match. Each starts from
    /// empty flags with a new bot, must end in the lobby with the tutorial cleared, and must leave
    /// the player at level 1.
    /// </summary>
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
            // In the room, reaching the stage is enough. In the match, the bot goes on until a
            // goal is asked for, so that the player leaves during play and not while the stage is
            // still being built up or explained.
            bot.PlayUntil(() => Stage == stage && (stage != StageEnum.kTutorial || OpenRequest.Current is GoalRequest));
            game.Run(2);
            leave();
            // Leaving the match asks for confirmation first, while the room is left at once.
            // Without this click the question would stay open and the lobby would never come.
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

    /// <summary>
    /// Plays the same match through StartTraining instead of the guide. The reward is 100 coins and
    /// the level stays at 1, whereas the guided form leads to level 2 and 500 coins.
    /// </summary>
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
        game.Check(match.Players.TrueForAll(static player => player.Bounty == 2), "the number of points is over each player before the first pop");
        match.TimeUIActivate(3);
        // A clock slower than 1 is how the journey recognises the slow last moment of the match.
        // The camera has to be examined while it lasts, before the bot plays on to the result.
        bot.PlayUntil(() => game.Host.Clock.Scale < 1);
        game.Run(0.6f);
        // The pattern "is var" always matches and only gives the camera a name, so the check rests
        // on the comparison: the window must cover the camera's whole area.
        game.Check(match.SpriteView.Camera is var camera && camera.Window == camera.Camera.Area, "no frame lies around the last moment");
        bot.PlayUntil(() => game.IsShown("RESULT:WORD_DRAW") || game.IsShown("RESULT:WORD_WIN") || game.IsShown("RESULT:WORD_LOSE"));
        game.Run(1);
        game.Shot("result");
        game.Key(Key.Escape);
        game.Check(!SharedOkCancelMessagebox.Instance.IsShowing, "nobody leaves without the reward any more");
        bot.PlayUntil(() => game.View.Texts.Any(static text => text.EndsWith("x100", StringComparison.Ordinal)));
        game.Run(0.3f);
        game.Shot("reward");
        bot.PlayUntil(static () => Stage == StageEnum.kLobby);
        // The training must already be flagged when the lobby appears, and no record may be left
        // in ClearedTrainings that the lobby would still have to settle.
        game.Check(Manager.IsTutorialCleared(kTraining2) && Manager.ClearedTrainings.Count == 0, "the match itself has reported the training");
        game.Equal((1, coins + 100), (DataManager.User.ServerData.Level.Value, DataManager.User.ServerData.Virir.Value));
        game.CheckTidy();
    }

    /// <summary>
    /// Jumps straight to kGuideResult, so the page has no match to take its outcome from. It must
    /// still show the rise in level and lead to the reward in the lobby, with both the tutorial and
    /// its reward cleared.
    /// </summary>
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
        // The two waits enclose the moment at which the hand appears: after one second there must
        // be none, after two there must be one. A change of the delay beyond these limits breaks
        // one of the two checks.
        game.Run(1);
        game.Check(!HasHand(), "the hand waits until the player has seen the page");
        game.Run(1);
        game.Shot("hand");
        game.Check(HasHand());
        var bot = new PlayerBot(game) { ShootsLines = false };
        bot.PlayUntil(static () => Stage == StageEnum.kLobby);
        game.See(UISlotType.kGuide_RewardPopup);
        game.Check(Manager.IsTutorialCleared(kTutorial2) && Manager.IsTutorialCleared(kTutorial2Reward));
        game.Key(Key.Space);
        game.Check(!game.IsShown(UISlotType.kGuide_RewardPopup), "the key that went on with the speech takes the reward, too");

        bool HasHand() => game.Host.Root.FindAll<GuideMark>().Exists(static mark => mark.Hand != null);
    }

    /// <summary>
    /// Changes the stage at the very moment the cover is up. The guide that put it there is cut off
    /// and can't take it away itself, so the journey checks that the cover is gone and that no
    /// tutorial counts as running.
    /// </summary>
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

    /// <summary>
    /// Runs through the tips in a fixed order: shield, needle, item, and return after a pop. The
    /// order matters, since the shield used for the first bubble is what makes the second one trap
    /// the player.
    /// </summary>
    [Journey("Tutorials")]
    private static void Tips_of_the_team_match_wait_for_the_right_key_and_a_lost_session_under_one_frees_the_clock(Driver game)
    {
        var match = StartAlone(game);
        var me = match.Players[0];
        game.Run(4);

        // The player stands on their own bubble twice. The first time, the shield is ready.
        game.Key(Key.Space);
        AnswerTip(ShieldTip, wrong: Key.Z, right: Key.X);
        game.Check(!me.IsInBalloonState, "the shield has held");
        game.Key(Key.Space);
        AnswerTip(NeedleTip, wrong: Key.X, right: Key.Z);
        game.Check(!me.IsInBalloonState, "the needle has freed the player");
        game.Shot("free");

        // Kept as a tuple and compared by value: the levels must differ after the item and be
        // equal to this again after the pop.
        var levels = Levels();
        match.SummonItem(3009, me.TargetCoord);
        game.See("TUTORIAL_02:MSG_GAMETIP_EVENT_12", atMost: 7);
        game.Run(1.1f);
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
        // A pop pays the victim's bounty and raises that of the player who popped. With 2 points
        // over each player at the start, the other team gets 2 and Players[4] goes from 2 to 3,
        // while the own score stays at 0.
        game.Equal((0, 2, 3), (match.MyScore, match.OppScore, match.Players[4].Bounty));
        game.Equal(0, new ModeGoal(match.GameLogic).Score, "no bar leads to a goal, because only the time ends this match");
        game.See("TUTORIAL_02:MSG_GAMETIP_EVENT_10", atMost: 7);
        game.Shot("back");
        // The session ends while the tip is still open and unanswered. CheckTidy then has to find
        // nothing left over from it.
        NetworkUIComponent.ReturnToLauncher();
        game.UntilStage(StageEnum.kLaunch);
        game.CheckTidy();

        (int, int, int) Levels() => (me.BubbleStatLevel, me.PowerStatLevel, me.SpeedStatLevel);

        // Waits for the tip, presses the wrong key and expects the clock to stay paused, then
        // presses the right one. The two seconds after that give the skill time to work before the
        // caller looks at the player's state.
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

    /// <summary>
    /// Sends bubbles with growing fuses to the player's cell until one leaves enough time for the
    /// shield tip, then answers at once. It shows that a tip at the shortest possible notice still
    /// lets the umbrella open in time.
    /// </summary>
    [Journey("Tutorials")]
    private static void Umbrella_for_which_a_tip_asks_opens_before_the_water_is_there(Driver game)
    {
        var match = StartAlone(game);
        var (me, core) = (match.Players[0], match.GameLogic);
        // While the pin isn't ready, a trapped player gets no tip about it.
        me.ApplySkillCooltimeExpires(2002011, 1000);
        game.Run(5.5f);
        // The fuse gets longer until there is just enough time for the tip.
        for (var fuse = 10u; match.GameCoreUpdate; fuse += 10)
        {
            // Fuses run from 10 to 190 ms in steps of 10, which makes 19 attempts at most. The
            // loop ends earlier as soon as a tip stops the game core.
            game.Check(fuse < 200, "the tip comes before the water");
            // The bubble is dated back so that it bursts in fuse milliseconds, whatever its normal
            // life is. If that were 3 seconds, a fuse of 10 would place it 2990 ms in the past.
            core.Events.SendEvent(new PlacedBubbleEventData(match.Players[5].UID, UIDHolder.NewLocalUID(core, UIDBase.Bubble), Bubble.PlainBubble, ShadowId: 0,
                me.TargetCoord, Power: 1, DelayMs: 0, core.CurrentTimestamp + fuse - (uint)(core.GetBubbleExplodeTime() * 1000), EDirectionType.kNone));
            // A quarter of a second is longer than the longest fuse of 190 ms, so without a tip
            // the bubble has burst by now. A trapped player is then freed by an event, so that the
            // next attempt starts from the same state.
            game.Run(0.25f);
            if (me.IsInBalloonState)
                core.Events.SendEvent(new PlayerEscapeEventData(me));
            // After a tip has stopped the core no more time may pass here, because the tip has to
            // be seen and answered while it is fresh.
            game.Run(match.GameCoreUpdate ? 1 : 0);
        }
        game.See(TutorialKeys.Text(ShieldTip), atMost: 1);
        game.Shot("umbrella in time");
        game.Key(Key.X);
        game.Run(0.5f);
        game.Check(me.HasShield && !me.IsInBalloonState, "the umbrella has held");
    }

    /// <summary>Starts the match as a training. The computer players stand still.</summary>
    private static TutorialController_Game StartAlone(Driver game)
    {
        var match = Start(game);
        // The range leaves out Players[0], the one that the journeys steer. The others can move
        // until this line, as Start has already let the match begin.
        match.Players[1..].ForEach(other => match.TryActivateAIView(other, false));
        return match;
    }

    /// <summary>
    /// Returns the match as soon as the rules have been read and the clock runs. It fails if the
    /// pages come in another order, or if a second or more of play has passed by then.
    /// </summary>
    private static TutorialController_Game Start(Driver game)
    {
        game.EnterLobbyUnguided();
        game.StartTraining(kTraining2);
        var (bot, pages) = (new PlayerBot(game) { ShootsLines = false, ShootsTasks = false }, new List<string>());
        // Adds the pages that are visible in this step and not yet recorded, so pages ends up in
        // the order of first appearance without duplicates. ToList finishes the query over pages
        // before the list grows.
        game.Stepping += () => pages.AddRange(Rules.Except(pages).Where(game.View.Shows).ToList());
        // All pages having appeared isn't enough, because the last one still holds the clock. The
        // bot must answer it, too, before the match is handed over.
        bot.PlayUntil(() => pages.Count == Rules.Length && !game.Host.Clock.IsPaused);
        game.Equal(string.Join(' ', Rules), string.Join(' ', pages));
        var match = game.Host.Root.Find<MatchScript>()!.GameCon;
        game.Check(match.GameLogic.PlayTime < 1, "the match waits until the player has read its rules");
        return match;
    }
}
