/*
 * Drives the client and its server through the quest, event, calendar and pass screens, and checks
 * what is shown and where the keyboard focus stands. Each journey starts with Begin, which logs in
 * an account of a chosen level and may change it further. Later changes go through OnServer, often
 * followed by Relaunch so that the client starts out from the new data. The results are read back
 * from the client's DataManager or from the screen itself. Pauses between the steps belong to the
 * journeys, because windows open, close and hand on the focus over time.
 */
using System.Numerics;
using Kiv.Client.Events;
using Kiv.Client.Figures;
using Kiv.Client.Lobby;
using Kiv.Client.Match;
using Kiv.Client.Models;
using Kiv.Client.Stages;
using Kiv.Client.Widgets;
using Kiv.Engine.Input;
using Kiv.Journeys.Interface;
using Kiv.Journeys.Social;
using Kiv.Journeys.Tutorials;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables.Economy.Quests;
using Kiv.Tables.Items;
using Kiv.Tables.Texts;
using static Kiv.Client.Ui.UISlotType;
using static Kiv.Journeys.Events.EventSteps;

namespace Kiv.Journeys.Events;

internal static class QuestJourneys
{
    /// <summary>
    /// Walks through the level guide and the daily quests in one session, so each part relies on
    /// what the earlier ones left: the account starts at level 4 with its quests counted up, claims
    /// the daily rewards, and is raised to level 5 only near the end.
    /// </summary>
    [Journey("Events")]
    private static void Claims_quests_and_levels(Driver game)
    {
        game.Begin(4);
        game.DoEverything();
        game.Run(0.3f);
        // The notice waits until the player has closed the window that opens right now.
        game.Key(Key.Escape);
        // Escape in the lobby opens this window, and the second Escape closes it again. The notice
        // must not be expected before that.
        game.See(kGlobal_QuitGamePopup);
        game.Run(1);
        game.Key(Key.Escape);
        game.See(kGrowthGuide_Panel_Notification);
        game.Look("toast");
        game.Click("Lobby/GrowthGuide");
        game.Run(0.1f);
        // The notice belongs to the lobby. Its absence is checked just 0.1 seconds after the guide
        // opens, so it has to go with the change of screen rather than run out by itself.
        game.Check(!game.IsShown(kGrowthGuide_Panel_Notification), "the notice covers no screen");
        game.Look("levels");
        game.Check(game.Host.Root.FindAll<ThingToTryScrollItem>().Count(static row => row.Done.ActiveSelf) == 2, "the things to try are done");
        // The list counts from zero, so index 1 is level 2, which an account of level 4 has
        // passed. Index 19 below is the twentieth entry and brings the message that it has not
        // been reached.
        GameStageLobby.Instance.GetStageImpl<StageImplGrowthGuide>()!.SelectItem(GuideLevel.All[1].Row.QuestID2);
        game.Run(1);
        game.Look("level 2");
        game.RowWith("UnlockedContentsList", "UNLOCK:NAME_DAILY_SHOP").Click("Go");
        game.See(kLobby_DailyShopPopup);
        game.Look("daily shop");
        game.Key(Key.Escape);
        GameStageLobby.Instance.GetStageImpl<StageImplGrowthGuide>()!.SelectItem(GuideLevel.All[19].Row.QuestID2);
        game.See("QUEST:MSG_NOT_REACHED");
        game.Hands = Hands.Keys;
        game.Click("AdventureMapList/Stop");
        // The path winds, so on the way there may be the rewards of the level.
        for (var presses = 0; presses < 3 && game.Focused!.Object.Name != "Levels"; presses++)
            game.Key(Key.Left);
        // The loop above gives up after three presses even if the focus is elsewhere, so this
        // check is what makes the journey fail then.
        game.CheckFocus("Levels");
        game.Click("FrameWnd/Daily");
        game.CheckFocus("Claim");
        game.Hands = Hands.Mouse;
        game.Look("daily quests to claim");
        // Read before claiming, because every claim lowers the count. ClaimEach returns how many
        // rewards it took, which has to equal this number, and the count must then be 0.
        var due = DataManager.Quest.CustomData.AvailableDailyQuestRewardCount;
        game.Equal(due, game.ClaimEach("QuestScrollData"));
        game.Equal(0, DataManager.Quest.CustomData.AvailableDailyQuestRewardCount);
        game.Check(DataManager.Quest.CustomData.AvailableMainQuestRewardCount > 0, "the level gifts wait on their own page");
        game.Look("daily");
        game.Click("FrameWnd/Coins");
        game.Look("coins");
        game.Click("FrameWnd/Levels");
        game.Wheel("AdventureMapList", -20);
        game.Run(0.5f);
        // Taken after the wheel has moved the list. Going to the coins page and back must show the
        // same text again, so the list has to keep its place when the page changes.
        var levels = game.Find("AdventureMapList").Text;
        game.Click("FrameWnd/Coins");
        game.Click("FrameWnd/Levels");
        game.Equal(levels, game.Find("AdventureMapList").Text);
        game.Key(Key.Escape);
        // The same command opens different pages depending on the quest it is given: the quest of
        // a level leads to that level, while the id of a daily quest, as used below, leads to the
        // panel of daily quests.
        GameStageLobby.Instance.Screens.Open(ELobbyScreen.kGrowthGuide, new GrowthGuideCommandArgs(GuideLevel.All[19].Row.QuestID2));
        game.See("QUEST:MSG_NOT_REACHED");
        game.Key(Key.Escape);
        var daily = DataManager.Quest.CustomData.DailyQuestContext.Value.DailyQuests[^1];
        GameStageLobby.Instance.Screens.Open(ELobbyScreen.kGrowthGuide, new GrowthGuideCommandArgs(daily.quest_id));
        game.See(kGrowthGuide_Panel_DailyQuests);
        game.Key(Key.Escape);
        GameStageLobby.Instance.Screens.Open(ELobbyScreen.kGrowthGuide, new GrowthGuideCommandArgs(GuideLevel.All[3].Row.QuestID2));
        game.See("UNLOCK:NAME_MONSTER");
        // Sets the party on the client only, so that Go is refused with a message. It has to be
        // cleared again before the second Go, which is expected to reach the match lobby.
        DataManager.Invitations.CustomData.HasParty.Value = true;
        game.Click("Go");
        game.See("COMMON:MSG_CANNOT_SWITCH_IN_PARTY");
        game.Check(game.IsShown("UNLOCK:NAME_MONSTER"), "the page stays open");
        DataManager.Invitations.CustomData.HasParty.Value = false;
        game.Click("Go");
        game.UntilStage(StageEnum.kMMLobby);

        // Changed on the server before the relaunch, so that the client starts with level 5 and
        // its gift can be claimed below.
        game.OnServer(static account => account.AtLevel(5));
        game.Relaunch();
        game.Click("LevelGuide");
        game.Look("guide");
        game.Click("TooltipButton");
        game.See(kGlobal_Tooltip, atMost: 1);
        game.MovePointer(Vector2.Zero);
        // The tooltip must go within a second once the pointer has moved to the corner, away from
        // its button.
        game.Until(() => !game.IsShown(kGlobal_Tooltip), atMost: 1);
        game.Wheel("LevelGuideScrollItemList", 40);
        game.Look("arrow");
        game.See("QUEST:WORD_MY_LEVEL");
        game.Click("RewardGuideLeftButton");
        game.Run(1.1f);
        // Taken before the claim for the comparison at the end. Had there been 3 gifts, 2 must be
        // left after the claim, and the day that passes must add none to them but bring one daily
        // reward.
        var gifts = DataManager.Quest.CustomData.AvailableMainQuestRewardCount;
        game.Click(StageImplLevelGuide.GenerateTutorialKey(5));
        game.TakeReward();
        game.Days(1);
        game.Equal((gifts - 1, 1), (DataManager.Quest.CustomData.AvailableMainQuestRewardCount, DataManager.Quest.CustomData.AvailableDailyQuestRewardCount));
    }

    /// <summary>
    /// Claims four daily quests with Return alone, then checks that the focus goes to the quests
    /// still open and that the arrow keys lead out of the list and back.
    /// </summary>
    [Journey("Events")]
    private static void Leads_from_quest_to_quest(Driver game)
    {
        game.Begin(2);
        game.OnServer(static account =>
        {
            var daily = DailyQuests.Of(account);
            // Writes the counters of the first four quests directly, well above what they ask, and
            // leaves the others open. The relaunch below lets the client load them.
            daily.QuestIds[..4].ForEach(quest => daily.Counters[quest] = 1000);
        });
        game.Relaunch();
        game.Hands = Hands.Keys;
        game.Click("Lobby/GrowthGuide");
        game.Click("ClaimLevel");
        game.TakeReward();
        game.Click("FrameWnd/Daily");
        game.Run(0.3f);
        for (var quest = 0; quest < 4; quest++)
        {
            // No arrow key is pressed in this loop, so the focus must reach the next Claim by
            // itself each time the reward window closes.
            game.CheckFocus("Claim");
            game.Key(Key.Return);
            // The first Return claims and this window must answer it. The second Return closes the
            // window, after a pause for it to settle.
            game.See(kQuest_ReceiveSuccessPopup);
            game.Run(0.5f);
            game.Key(Key.Return);
            game.Run(0.5f);
        }
        game.Shot("open quest");
        // With nothing left to claim, an open quest heads the list, and the focus is expected on
        // the shortcut button of that first row.
        game.Equal(game.Row(0, "QuestScrollData").Object.Find<QuestScrollItem>()!.BtnShortCut.Object, game.Focused?.Object);
        game.Key(Key.Up);
        game.CheckFocus("BtnPurchasePremiumPass");
        game.Key(Key.Down);
        game.Check(game.Focused?.Object.FindAbove<QuestScrollItem>() != null, "Down leads back to the open quests");
    }

    [Journey("Events")]
    private static void Leads_on_from_reward_to_reward_and_back_to_its_button(Driver game)
    {
        game.Begin(2);
        game.Hands = Hands.Keys;
        game.Click("Lobby/GrowthGuide");
        // The range is built once, from the count before the first claim. A loop that compared
        // with the live count would stop halfway: with 4 rewards it would end after 2, when the
        // count had fallen to 2 as well.
        foreach (var _ in Enumerable.Range(0, DataManager.Quest.CustomData.AvailableMainQuestRewardCount))
        {
            game.CheckFocus("ClaimLevel");
            game.Key(Key.Return);
            game.Run(0.5f);
            game.Key(Key.Return);
            game.Run(1.2f);
        }
        game.Equal(0, DataManager.Quest.CustomData.AvailableMainQuestRewardCount);
        game.Key(Key.Escape);
        // Escape returns to the lobby, where the focus must stand on the button that led into the
        // guide.
        game.CheckFocus("GrowthGuideButton");
    }

    /// <summary>
    /// Takes the gifts of two calendars and four event quests by pressing only Return, then looks
    /// at calendars opened from their events.
    /// </summary>
    [Journey("Events")]
    private static void Claims_rewards_with_one_key(Driver game)
    {
        // Without a day the daily quests are drawn again for level 10.
        game.Begin(10, static account => account.Get<DailyQuests>().Day = null);
        // Set before the relaunch because the calendars open by themselves while the player enters
        // the lobby.
        game.ShowsEvents = true;
        game.Relaunch();
        game.Hands = Hands.Keys;
        for (var calendar = 0; calendar < 2; calendar++)
        {
            // The second calendar follows the first without any input, so each round waits up to 5
            // seconds for its Claim button.
            game.Until(() => game.IsShown("Attendance/Claim"), atMost: 5);
            game.Run(0.5f);
            game.Key(Key.Return);
            game.See(kQuest_ReceiveSuccessPopup);
            game.Run(0.5f);
            game.Key(Key.Return);
            game.Run(0.5f);
        }
        game.Check(!game.IsShown(kAttendance), "each calendar closes after its last gift");
        game.PassEntryPopups();
        game.DoEverything();

        game.Click("Lobby/EventOpen");
        game.Click("EventList/EVENT:TITLE_WEEK");
        for (var quest = 0; quest < 4; quest++)
        {
            game.Run(0.5f);
            game.CheckFocus("Claim");
            game.Key(Key.Return);
            game.See(kQuest_ReceiveSuccessPopup);
            game.Run(0.5f);
            game.Key(Key.Return);
        }
        game.Run(0.5f);
        // Another event has a reward too.
        game.CheckFocus("Tab");
        game.Key(Key.Escape);

        game.Click("Lobby/EventOpen");
        game.Click("EventList/EVENT:TITLE_MONTH");
        game.Run(0.3f);
        game.CheckFocus("OpenBanner");
        game.Key(Key.Return);
        game.See(kAttendance);
        game.Key(Key.Escape);
        game.Run(0.5f);
        // Closing the calendar leads back to the list of events, with the focus on its Close
        // button.
        game.CheckFocus("Close");

        // The item has to be owned before the calendar opens, since the check below expects a
        // different name in place of this gift.
        game.OnServer(static account => account.Inventory.Edit(120015).Count = 1);
        game.Click("EventList/EVENT:TITLE_STREAK");
        game.Run(0.3f);
        game.Click("OpenBanner");
        game.Run(1);
        game.Shot("owner");
        game.Check(!game.Find("Attendance").Text.Contains(I18N.Get("ITEM:NAME_DUCKLING")), "a player who has the ring sees what they get instead");
    }

    /// <summary>
    /// Follows the quests for new players from the first day to the last. Both rewards of the first
    /// row are claimed, then the clock moves on to the seventh day.
    /// </summary>
    [Journey("Events")]
    private static void Takes_the_first_steps(Driver game)
    {
        game.Begin(10);
        game.Click("Lobby/NewbieQuest");
        game.Look("first day");
        game.Row(0, "QuestSlots").Click("Bonus/Go");
        game.See(kLevelGuide);
        game.Key(Key.Escape);
        game.OnServer(static account => account.AtLevel(10));
        game.Relaunch();
        game.DoEverything();
        game.Click("Lobby/NewbieQuest");
        game.Look("first day to claim");
        foreach (var quest in new[] { "Main", "Bonus" })
        {
            game.Row(0, "QuestSlots").Click($"{quest}/Claim");
            game.TakeReward();
        }
        // Both rewards of the day are taken, so nothing may be left to claim before the next day
        // comes.
        game.Check(!DataManager.Quest.CustomData.NewbieQuestInfo.Value.HasAnyReward());
        game.Look("claimed");
        // Six days after day 1 is day 7, whose row has index 6. The list must be scrolled before
        // that row can be clicked.
        game.Days(6);
        game.DoEverything();
        game.Click("Lobby/NewbieQuest");
        game.Run(0.3f);
        game.Wheel("QuestSlots", 60);
        game.Look("last day");
        game.Row(6, "QuestSlots").Click("Main/Claim");
        // The last reward asks for one more confirmation before the usual reward window, and it
        // ends with the message about the premium pass.
        game.Click("COMMON:WORD_OK");
        game.TakeReward();
        game.See("BPASS:MSG_GOT_PREMIUM");
    }

    [Journey("Events")]
    private static void Reads_only_of_quests_that_are_open(Driver game)
    {
        const int PopsTwo = 1106;
        game.Begin(2, static account =>
        {
            // Leaves the account a single daily quest with a counter of 1, so that one report
            // completes it and no other daily quest can bring a notice.
            var daily = DailyQuests.Of(account);
            (daily.QuestIds, daily.Counters) = ([PopsTwo], new() { [PopsTwo] = 1 });
        });
        // One enemy raises the counter from 1 to 2, which the notice must show as (2/2).
        game.OnServer(static account => account.Report(EQuestType.kKillEnemy));
        game.See(kGrowthGuide_Panel_Notification);
        game.Look("one quest");
        game.Check(game.Find("Panel_Notification").Text.Contains("(2/2)"), game.Find("Panel_Notification").Text);
    }

    /// <summary>
    /// Goes through the whole pass: previews, a new rank from a quest, the purchase of premium and
    /// points, and finally the reward box after a relaunch.
    /// </summary>
    [Journey("Events")]
    private static void Climbs_the_pass(Driver game)
    {
        game.Begin(10, static account =>
        {
            // Lies just short of a new rank, so that the first quest claimed below brings one.
            account.With((int)EBubblePassIds.kBubblePoint, 395);
            // Draws the daily quests again. The first ones were drawn when the account was new and could claim all of them.
            account.Get<DailyQuests>().Day = null;
        });
        game.DoEverything();
        game.Click("Lobby/Pass");
        game.Click("MainUI/Ranks");
        game.Look("ranks");
        game.Click("AboutPoints");
        game.See("BPASS:MSG_POINTS");
        game.Key(Key.Escape);
        game.Check(game.IsShown(kBubblePass_MainUI) && !game.IsShown("BPASS:MSG_POINTS"), "Escape closes only the note");
        game.Row(4, "RankList").Click("Premium");
        game.Look("preview");
        TurnRound(game, "RewardPreviewPopup/Figure");
        game.Shot("preview from behind");
        game.Click("RewardPreviewPopup/Close");
        TurnRound(game, "Panel_Main/Figure");
        var figure = game.Find("Panel_Main").Object.Find<ProxyData_GameControl_PlayerSlot_DecorationSet>()!.GetDecoration();
        // The walking reward comes first, so that the second round also proves that the figure
        // stops walking when another reward is previewed.
        foreach (var (rank, walks) in new[] { (21, true), (4, false) })
        {
            game.Row(rank, "RankList").Click("Premium");
            game.Click("RewardPreviewPopup/Close");
            game.Until(() => walks == figure.GetCharacter()!.MeshAnimatorState is JOVMeshCharacter.EState.kWalk);
        }
        game.Row(11, "RankList").Click("Premium");
        game.Look("emotion");
        game.Click("RewardPreviewPopup/Close");
        game.Hands = Hands.Keys;
        game.Click("MainUI/Quests");
        game.CheckFocus("Claim");
        game.Hands = Hands.Mouse;
        game.Look("quests");
        game.Click("QuestScrollData/Claim");
        game.Run(0.5f);
        // Claiming has already earned the rank, but its window must wait until the player has
        // closed the one with the reward.
        game.Check(!game.IsShown(kBubblePass_RankUpPopup), "the reward comes first");
        game.TakeReward();
        game.See("BPASS:WORD_RANK_UP");
        game.Look("rank up");
        game.Click("RankUpPopup/COMMON:WORD_OK");
        game.Click("QuestScrollData/GetPass");
        game.Look("premium quests");
        game.Click("PremiumQuestInfoPopup/ButtonPurchase");
        game.Click("PurchasePremiumPassPopup/Premium");
        ConfirmUntil(game, "BPASS:MSG_GOT_PREMIUM");
        game.Click("RankUpPopup/COMMON:WORD_OK");
        game.Run(1.5f);
        game.Click("MainUI/Ranks");
        game.Click("ButtonPurchaseBubblePoint");
        game.Click("Max");
        game.Click("PurchaseBubblePointPopup/Buy");
        game.Click("RankUpPopup/COMMON:WORD_OK");
        // Sets both kinds of points directly on the server. The client learns of them through the
        // relaunch, and 2900 points have to show as grade 30.
        game.OnServer(static account => (SeasonPass.Of(account).QuestPoints, SeasonPass.Of(account).Points) = (50, 2900));

        game.Relaunch();
        game.Equal((30, BubblePassStatus.BUBBLE_PASS_PREMIUM), (Pass.grade, Pass.status));
        game.Click("Lobby/PassQuest");
        game.Click("OpenBox");
        game.TakeReward();
        game.Click("MainUI/Box");
        game.Row(7, "RewardItemDataList").Click("Reward");
        game.Click("RewardPreviewPopup/Close");
        game.Run(0.5f);
        game.Look("box");
        game.Click("Panel_RewardBox/Open");
        game.Click("COMMON:WORD_OK");
        game.Run(1);
        game.Look("opened");
        // The window must outlast Escape, since its own button is clicked next.
        game.Key(Key.Escape);
        game.Click("RewardBoxOpenPopup/COMMON:WORD_OK");
    }

    /// <summary>
    /// Enters a room while a reward is still on screen, and checks that the news of the rank is
    /// kept for the return to the lobby instead of being lost or shown in the room.
    /// </summary>
    [Journey("Events")]
    private static void Hears_of_a_rank_after_the_room_that_took_them_from_the_reward(Driver game)
    {
        game.Begin(10, static account =>
        {
            account.With((int)EBubblePassIds.kBubblePoint, 195);
            account.Get<DailyQuests>().Day = null;
        });
        game.DoEverything();
        game.Click("Lobby/PassQuest");
        game.Click("QuestScrollData/Claim");
        game.See(kQuest_ReceiveSuccessPopup);
        // Called directly, because the reward window still covers the lobby and its buttons.
        GameStageLobby.Instance.MatchEntry.OnTryCustomMatch();
        game.UntilStage(StageEnum.kCustomMatchingRoom);
        game.Check(!game.IsShown(kQuest_ReceiveSuccessPopup) && !game.IsShown(kBubblePass_RankUpPopup));
        game.Key(Key.Escape);
        game.See("BPASS:WORD_RANK_UP");
        // Ten seconds without input show that the window does not close by itself.
        game.Run(10);
        game.Check(game.IsShown(kBubblePass_RankUpPopup), "the new rank waits for the player");
    }

    [Journey("Events")]
    private static void A_link_leads_to_a_rank_of_the_pass(Driver game)
    {
        game.Begin(10);
        // Delays the replies, so that the one with the player's own rank comes after the preview
        // has opened. The list must still show rank 28 then.
        game.Line.Latency = TimeSpan.FromMilliseconds(100);
        GameStageLobby.Instance.FollowLink("kOpenBubblePass:28");
        game.See(kBubblePass_RewardPreviewPopup);
        // The screen has asked for the prices, and the reply contains the player's own rank.
        game.Run(1);
        game.Check(game.Find("RankList").Shows("28"));
        game.Shot("rank 28");
    }

    /// <summary>
    /// Presses OK unless the window of a new rank has already come up. That window has an OK of its
    /// own, which the caller presses afterwards, so it must be left open here.
    /// </summary>
    private static void ConfirmUntil(Driver game, string text)
    {
        game.Run(0.5f);
        if (!game.IsShown(kBubblePass_RankUpPopup))
            game.Click("COMMON:WORD_OK");
        game.See(text);
    }

    /// <summary>
    /// Drags 180 to the right across the figure at the given place and compares its rotation before
    /// and after. The place must contain a figure.
    /// </summary>
    private static void TurnRound(Driver game, string place)
    {
        var figure = game.Find(place).Object.Find<JOVMeshCharacter>()!;
        var before = figure.GetCharacterRotation();
        game.Drag(place, new(180, 0));
        game.Check(before != figure.GetCharacterRotation(), "a figure that can be turned round");
    }
}
