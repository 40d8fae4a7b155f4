/*
 * Goes through the menus that lead into a training and checks where the player arrives afterwards,
 * what was paid and what is ticked. LogIn prepares an account with the needed level and skills,
 * Choose walks from the lobby to a row of the training menu, and Play and Finish let the bot
 * complete the training. They have to be called in this order, since each relies on the screen
 * that the one before it leaves open. IsSettled decides when a completed training is over for the
 * client, the flags and the menu alike.
 */
using Kiv.Client.Growth;
using Kiv.Client.Lobby;
using Kiv.Client.Match;
using Kiv.Client.Models;
using Kiv.Client.Stages;
using Kiv.Client.Tutorials;
using Kiv.Client.Ui;
using Kiv.Engine.Input;
using Kiv.Journeys.Growth;
using Kiv.Journeys.Interface;
using Kiv.Server;
using Kiv.Tables.Match;
using static Kiv.Client.Tutorials.ETutorialType;
using static Kiv.Journeys.Tutorials.TutorialDriver;

namespace Kiv.Journeys.Tutorials;

/// <summary>Tests the ways into a training and out of it, with the real server.</summary>
internal static class TrainingMenuJourneys
{
    /// <summary>
    /// The first two are positions in the list of categories, so they change if the categories are
    /// reordered. The other two are ids of skills, by which rows and inventory pieces are found
    /// wherever they stand.
    /// </summary>
    private const int SuperSkills = 1, BasicSkills = 2, Toad = 1016011, Shockwave = 1003011;
    /// <summary>
    /// Asked at the first clear of kTrainingFreezer and left out at later ones, so it tells the two
    /// apart.
    /// </summary>
    private const string Closing = "TRAINING:MSG_REMOTEBOMB_SCRIPT_7";

    /// <summary>
    /// Looked up at each use and null while the menu isn't there. Callers use the null-forgiving
    /// operator only after a step that has opened it.
    /// </summary>
    private static ProxyData_TrainingMenuUI? Menu => KivUIs.Instance.FindProxyBySlotType<ProxyData_TrainingMenuUI>(UISlotType.kTrainingMenu_Main);

    /// <summary>Whether the player is back in the menu, and the menu counts the training as cleared.</summary>
    internal static bool IsSettled(ETutorialType training) => GameStageContainer.Instance.CurrentStage == StageEnum.kLobby
        && Manager.ClearedTrainings.Count == 0 && Manager.IsTutorialCleared(training) && Menu is { TrainingEntryItems.Value: { } rows } menu
        && menu.ClearedTrainingsCountLabel.Value == $"{rows.Cast<TrainingEntryScrollItemData>().Count(static row => row.IsCleared)}";

    private static long Coins => DataManager.User.ServerData.Virir.Value;

    /// <summary>
    /// The menu shows another button for each case: TrainingBtn_Money while the reward is still to
    /// be had, TrainingBtn once the training is cleared. Clicking by these names therefore also
    /// checks which offer is made.
    /// </summary>
    [Journey("Trainings")]
    private static void First_clear_is_paid_and_ticked_for_good_and_the_second_is_not(Driver game)
    {
        LogIn(game);
        var coins = Coins;
        Choose(game, BasicSkills, kTrainingFreezer);
        game.Check(game.Find("TrainingBtn_Money").Shows("+"), "the coins are a reward, and no price");
        game.Check(Play(game, "TrainingBtn_Money").Asked.Contains(Closing));
        game.Equal((coins + 100, "1"), (Coins, Menu!.ClearedTrainingsCountLabel.Value));
        game.Shot("ticked");

        // The count and the coins are compared again after a new start, so they have to come from
        // what was stored.
        game.Relaunch();
        game.Until(() => GameStageLobby.Instance.IsIdle);
        Choose(game, BasicSkills, kTrainingFreezer);
        game.Equal("1", Menu!.ClearedTrainingsCountLabel.Value);
        game.Check(!Play(game, "TrainingBtn").Asked.Contains(Closing));
        game.Equal(coins + 100, Coins);
    }

    /// <summary>
    /// During the first visit neither Escape nor the pad's Start button may bring up the question
    /// about leaving or the Back button. Playing on to the end is what clears the training, and
    /// with it the guide that leads to it.
    /// </summary>
    [Journey("Trainings")]
    private static void Shockwave_offers_the_way_out_and_ends_the_guide_to_it(Driver game)
    {
        LogIn(game);
        Choose(game, SuperSkills, kTrainingShockwave);
        game.Click("TrainingBtn_Money");
        game.See(UISlotType.kInGame_GamePadView, atMost: 15);
        foreach (var ask in new Action[] { () => game.Key(Key.Escape), () => game.Pad(PadButton.Start) })
        {
            ask();
            game.Run(0.5f);
            game.Check(!game.IsShown("TRAINING:MSG_RETURN_CONFIRM") && !game.IsShown("TopUserInfo/Back"));
        }
        Finish(game, kTrainingShockwave);
        game.Check(Manager.IsTutorialCleared(kTrainingShockwave) && Manager.IsTutorialCleared(kGuideGainSkillAndTrainingMenu));
    }

    /// <summary>
    /// Starts from the page of a skill instead of the menu, leaves in the middle, and then looks
    /// for three kinds of traces: a tick, a list that has moved, and changed rules of the game.
    /// </summary>
    [Journey("Trainings")]
    private static void Skill_leads_to_its_training_and_leaving_that_leaves_no_tick_and_no_rule(Driver game)
    {
        LogIn(game);
        // Kept from before the training, to be compared with the value in the free training ground
        // at the end. A lesson that changed the fuse or the clock and didn't restore it would be
        // noticed there.
        var fuse = InGameConfigTable.Get()!.InGame.BubbleExpireInMs;
        var skills = game.Open<ProxyData_DetailedSkill>("SkillOpen", UISlotType.kDetailedSkill_Main);
        game.RowOf(skills.SkillList, "Skills", Toad).Click();
        game.Click("GoTrainingRoomBtn_Money");
        game.See(UISlotType.kTrainingMenu_Main);
        game.Shot("opened on the skill");
        game.Click("TrainingBtn_Money");
        game.UntilStage(StageEnum.kTutorial);
        new PlayerBot(game) { ShootsLines = false }.PlayUntil(static () => OpenRequest.Current is GoalRequest { What: "TRAINING:MSG_TOAD_SCRIPT_4" });

        game.Click("TopUserInfo/Back");
        game.Click("OkCancel/Confirm");
        game.See(UISlotType.kTrainingMenu_Main, atMost: 10);
        game.CheckTidy();
        game.Equal(("0", false), (Menu!.ClearedTrainingsCountLabel.Value, Manager.IsTutorialCleared(kTrainingToad)));
        var list = Menu.TrainingEntryItems;
        var place = list.Value!.FindIndex(static row => row.ContentsItemId == (int)kTrainingToad);
        // The row must lie within the part of the list that is in view. If it weren't in the list
        // at all, FindIndex would give -1 and the first comparison would fail.
        game.Check(place >= list.GetStartDataIndexInCurrentView!() && place <= list.GetEndDataIndexInCurrentView!(), "the list is still at the same place");

        UISceneManager.MoveNext(StageEnum.kTrainingGround);
        game.See("TRAINING:WORD_FREE_TRAINING", atMost: 10);
        var core = ((GameStageTrainingGround)GameStageContainer.Instance.CurrentStageComponent!).Match.Core;
        game.Equal((fuse, 1f), (core.InGame.BubbleExpireInMs, game.Host.Clock.Scale));
    }

    /// <summary>
    /// Plays with keys only, because then the focus shows where the player is. Each way back must
    /// put it on the button that led away: first TrainingBtn, then the Training row, then the row
    /// for free training.
    /// </summary>
    [Journey("Trainings")]
    private static void The_way_back_from_a_training_leads_to_the_buttons_that_led_there(Driver game)
    {
        LogIn(game);
        game.Hands = Hands.Keys;
        game.Click("Lobby/Practice");
        game.Row(1).Click();
        game.See(UISlotType.kTrainingMenu_Main);
        game.Click("TrainingBtn");
        game.See(UISlotType.kInGame_GamePadView, atMost: 15);
        game.Key(Key.Escape);
        game.Click("OkCancel/Confirm");
        game.See(UISlotType.kTrainingMenu_Main, atMost: 10);
        game.CheckFocus("TrainingBtn");
        game.Run(1);
        game.Key(Key.Escape);
        game.See(UISlotType.kPractice);
        game.Run(1);
        // The focused object may lie deeper than the row itself, so the check asks whether it is
        // somewhere below the row and not whether it is the row.
        game.Check(game.Focused!.Object.IsBelow(game.Row(1).Object), "the focus is on Training");
        game.Key(Key.Right);
        game.Key(Key.Return);
        game.UntilStage(StageEnum.kTrainingGround);
        game.Run(1.5f);
        game.Key(Key.Escape);
        game.See(UISlotType.kPractice, atMost: 10);
        game.Run(1);
        game.Check(game.Focused!.Object.IsBelow(game.Row(2).Object), "the focus is on Free training");
    }

    /// <summary>
    /// Sets up the account on the server before the client reads it. Level 14 and a piece of grade
    /// 1 for both skills are what these journeys build on. It returns only when the lobby is idle,
    /// so the next click isn't lost.
    /// </summary>
    private static void LogIn(Driver game)
    {
        game.ShootsNewScreens = false;
        game.LogIn(account =>
        {
            account.AtLevel(14);
            foreach (var skill in new[] { Toad, Shockwave })
                account.Inventory.Edit(SkillPopupHelper.PieceOf(skill)).Grade = 1;
        });
        game.Until(() => GameStageLobby.Instance.IsIdle);
    }

    /// <summary>
    /// Expects the lobby to be open. The category is chosen by its position, the training by its
    /// id, so the order of the trainings within a category doesn't matter.
    /// </summary>
    private static void Choose(Driver game, int category, ETutorialType type)
    {
        game.Click("Lobby/Practice");
        game.Row(1).Click();
        game.Row(category, "Categories").Click();
        game.RowOf(Menu!.TrainingEntryItems, "Trainings", (int)type).Click();
    }

    /// <summary>
    /// Always waits for kTrainingFreezer to be settled, so it may be used only after that training
    /// has been chosen.
    /// </summary>
    private static PlayerBot Play(Driver game, string button)
    {
        game.Click(button);
        game.UntilStage(StageEnum.kTutorial);
        return Finish(game, kTrainingFreezer);
    }

    /// <summary>
    /// Reaching the lobby isn't enough here: the bot plays on through the reward until the record
    /// is gone and the menu's count agrees with its ticked rows. Only then are the coins and labels
    /// ready to be compared.
    /// </summary>
    private static PlayerBot Finish(Driver game, ETutorialType training)
    {
        var bot = new PlayerBot(game) { ShootsLines = false, ShootsTasks = false };
        bot.PlayUntil(() => IsSettled(training));
        game.CheckTidy();
        return bot;
    }
}
