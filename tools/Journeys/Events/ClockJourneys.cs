/*
 * Checks that the features bound to the calendar still work when the clock jumps by years, across
 * the end of a season and at the start of a new day. ComeBack moves the clock and goes through
 * what greets a returning player, and TakeEverything then collects from one feature after the
 * other. Both leave the player in the lobby or on the way to it through BackToLobby, which the
 * next step relies on. The account is kept through all rounds, so later rounds meet what earlier
 * ones bought and won.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Models;
using Kiv.Common;
using Kiv.Engine.Input;
using Kiv.Journeys.Tutorials;
using Kiv.Protocol;
using Kiv.Server;
using static Kiv.Client.Ui.UISlotType;
using static Kiv.Journeys.Events.EventSteps;

namespace Kiv.Journeys.Events;

/// <summary>An account takes something from every feature that depends on the calendar, for several dates.</summary>
internal static class ClockJourneys
{
    /// <summary>
    /// Must be long enough for the player to count as returned, since ComeBack waits for that
    /// popup.
    /// </summary>
    private const int DaysAway = 20;

    [Journey("Events")]
    private static void Everything_works_in_2040_in_2020_and_across_a_season_end(Driver game)
    {
        game.Begin(14);
        game.ShowsEvents = true;
        // That is 5150 days ahead. Going back 7314 days and then forward 20 ends 2144 days, almost
        // six years, before the start.
        ComeBack(game, 14 * 365 + 40);
        game.Look("lobby");
        TakeEverything(game, round: 0);

        // The way back is a step of its own, so that ComeBack moves the clock forward and the
        // player has been away.
        game.Days(-20 * 365 - 14);
        ComeBack(game, DaysAway);
        // When the clock is set back, the season goes on until the next month, so everything that was bought and won in it remains.
        TakeEverything(game, round: 1, isNewSeason: false);

        // Stops 30 seconds before the season ends. With 20 days and 30 seconds left, this gives
        // 20.0 days. Everything up to the open upgrade popup has to fit into the rest.
        ComeBack(game, game.Server.Server.Run(static call => call.Calendar.PassSeason.End - call.Now - 30) / 86400.0);
        var season = Pass.season;
        // Without points, the comparison with 0 after the season's end would prove nothing.
        game.Check(Pass.exp > 0, "the player has points to lose");
        game.Click("Lobby/Pass");
        game.Click("MainUI/Ranks");
        game.Click("BPASS:WORD_PREMIUM_PASS_UPGRADE");
        game.See(kBubblePass_PurchasePremiumPassPopup);
        // The season ends while the popup is open. The client must notice this by itself and close
        // the popup, since its offer belonged to the old season.
        game.Until(() => Pass.season == season + 1 && DataManager.BubblePass.IsInSeason, 45);
        game.Check(!game.IsShown(kBubblePass_PurchasePremiumPassPopup), "the upgrade's price is over");
        BackToLobby(game);
        game.Equal((1, 0L), (Pass.grade, Pass.exp));
        TakeEverything(game, round: 2);
    }

    [Journey("Events")]
    private static void A_new_day_hardly_keeps_the_player_from_clicking(Driver game)
    {
        game.Begin(14);
        game.ShowsEvents = true;
        game.Relaunch();
        game.PassEntryPopups();
        // The traffic of the launch must be over before counting starts, so that only the new
        // day's requests are measured.
        game.Until(static () => GameStageLobby.Instance.IsIdle);
        game.Line.Latency = TimeSpan.FromMilliseconds(100);
        var blocked = 0;
        // Counts the steps in which the view still waits for a reply. Times the length of a frame,
        // this gives seconds: at 0.02 s, 30 steps make 0.6 s and pass, but 50 make 1 s and fail.
        game.Stepping += () => blocked += GameStageLobby.Instance.NetworkUIView!.IsReplyDue ? 1 : 0;
        game.Server.MoveClock(TimeSpan.FromDays(1));
        // The client keeps its own idea of the server's time. Both clocks are moved, so that the
        // day changes for both without a relaunch.
        ServerTime.SetCurrentUtcServerTime(ServerTime.UtcNow.AddDays(1));
        game.Run(6);
        game.Check(blocked * Driver.Frame < 0.8f, $"the screen was blocked for {blocked * Driver.Frame:0.00} s");
    }

    private static void ComeBack(Driver game, double days)
    {
        game.Days(days);
        game.Run(0.5f);
        game.See(kAttendanceForReturnedUserPopup);
        game.Click("ClaimAll");
        game.TakeReward();
        game.Click("ReturnedUser/Close");
        game.See(kAttendance);
        game.PassEntryPopups();
        // Rewards that the player hadn't claimed may have brought points for the pass.
        if (game.IsShown(kBubblePass_RankUpPopup))
            game.Click("RankUpPopup/COMMON:WORD_OK");
        // The same window must also open from the banner in the event list, after it has been
        // closed once.
        game.Click("Lobby/EventOpen");
        game.Click("EventList/EVENT:TITLE_COMEBACK");
        game.Click("BigBanner");
        game.Click("ReturnedUser/Close");
        game.Click("EventCenter/Close");
        BackToLobby(game);
        // The pass may still be loading after the jump, and callers read its season and points
        // next.
        game.Until(static () => DataManager.BubblePass.IsInSeason, 5);
    }

    /// <summary>
    /// The order matters: DoEverything completes the quests whose rewards are claimed afterwards.
    /// The round also picks the bingo cell, since in a season that goes on, the cell of the round
    /// before is already cleared.
    /// </summary>
    private static void TakeEverything(Driver game, int round, bool isNewSeason = true)
    {
        game.DoEverything();
        game.See(kGrowthGuide_Panel_Notification);
        TakeEventRewards(game);
        TakeQuestRewards(game, round);
        ClimbThePass(game, isNewSeason);
        PlayBingo(game, isNewSeason, cell: round);
        GoRoundTheIsland(game);
        BackToLobby(game);
        game.Click("Lobby/SeasonEvent");
        Claim(game, "SeasonEventPopup/Claim");
        BackToLobby(game);
    }

    private static void TakeEventRewards(Driver game)
    {
        game.Click("Lobby/EventOpen");
        foreach (var tab in new[] { "GIFT", "WEEK" })
        {
            game.Click($"EventList/EVENT:TITLE_{tab}");
            game.Run(0.5f);
            Claim(game, "QuestList/Claim");
        }
        game.Click("EventCenter/Close");
    }

    private static void TakeQuestRewards(Driver game, int round)
    {
        game.Click("Lobby/GrowthGuide");
        game.Click("FrameWnd/Daily");
        // The rewards are claimed on the page of the pass.
        game.Check(game.IsShown("QuestScrollData/Claim"));
        BackToLobby(game);
        // The quests for newcomers are looked at in the first round only.
        if (round > 0)
            return;
        game.Click("Lobby/NewbieQuest");
        game.Until(() => game.IsShown("QuestSlots/Claim"), 2);
        game.Key(Key.Escape);
    }

    private static void ClimbThePass(Driver game, bool isNewSeason)
    {
        game.Click("Lobby/Pass");
        game.Click("MainUI/Quests");
        game.ClaimEach("QuestScrollData");
        var quests = DataManager.Quest.CustomData.DailyQuestContext.Value.DailyQuests;
        // A completed quest may stay unclaimed only if it is a premium one, since the pass may not
        // have been bought yet.
        game.Check(quests.All(static quest => quest.rewarded || !quest.completed || quest.is_premium_quest));
        if (isNewSeason)
        {
            game.Click("QuestScrollData/GetPass");
            game.Click("PremiumQuestInfoPopup/ButtonPurchase");
            game.Click("PurchasePremiumPassPopup/Premium");
            game.Click("OkCancelMessageBox/Confirm");
            game.Click("RankUpPopup/COMMON:WORD_OK");
        }
        // This holds in both cases: the pass was bought just now, or in an earlier round of the
        // same season.
        game.Equal(BubblePassStatus.BUBBLE_PASS_PREMIUM, Pass.status);
        game.Key(Key.Escape);
    }

    private static void PlayBingo(Driver game, bool isNewSeason, int cell)
    {
        game.Click("Lobby/ButtonBingoBook");
        if (isNewSeason)
            game.Click("NewSeason/COMMON:WORD_OK");
        game.Check(!game.View.Shows("COMMON:WORD_COSTUME_LEFT_MINUTE"), "the boards have time left");
        game.Click($"Cell{cell}");
        game.Click("Popup_Enter/Play");
        BoardJourneys.EndMinigame(game, Client.Minigames.Minigame.EFinishType.kCleared);
        game.TakeReward();
        BackToLobby(game);
    }

    private static void GoRoundTheIsland(Driver game)
    {
        // There is no relaunch here, so the field is set before the island is opened. For the same
        // reason the island is closed before the next change.
        game.OnServer(static account => account.Get<TreasureIsland>().LandId = 1023);
        game.Click("Lobby/TreasureIslandOpen");
        game.Click("TREASURE:WORD_ROLL");
        game.Click("RollDiceConfirm");
        game.See("TREASURE:WORD_LAP");
        game.TakeReward();
        game.Key(Key.Escape);
        game.OnServer(static account => TreasureIsland.Of(account).LandId = 1020);
        game.OnServer(static account => TreasureIsland.Of(account).NextAction = TreasureActionType.TIAT_ENTER_STAGE);
        game.Click("Lobby/TreasureIslandOpen");
        BoardJourneys.WinBattle(game);
    }

    /// <summary>A reward may bring points for the pass, and these may bring a new rank.</summary>
    private static void Claim(Driver game, string button)
    {
        game.Click(button);
        game.TakeReward();
        // IsShown doesn't wait, so a popup for a new rank gets time to appear first.
        game.Run(4);
        if (game.IsShown(kBubblePass_RankUpPopup))
            game.Click("RankUpPopup/COMMON:WORD_OK");
    }

    /// <summary>
    /// Presses Escape until the lobby is idle, and not at all if it already is. The popup of the
    /// season event is asked for separately, so an idle lobby alone doesn't end the loop. After
    /// eight presses the journey fails instead of going on forever.
    /// </summary>
    private static void BackToLobby(Driver game)
    {
        game.Run(0.5f);
        for (var presses = 0; !GameStageLobby.Instance.IsIdle || game.IsShown(kSeasonEventPopup); presses++)
        {
            game.Check(presses < 8, "Escape leads to the lobby");
            game.Key(Key.Escape);
            game.Run(0.5f);
        }
    }
}
