/*
 * Plays through the client's events, boxes, notices and timed rewards as a user would, and
 * compares what is on screen and in the account with what is expected. A method marked as a
 * journey begins with an account, and where it changes tables, flags or the clock for the client's
 * start, it does so before the relaunch or restart that has to show them. From there it clicks,
 * presses keys and lets time run, with waits that have a limit where an answer or an animation is
 * due. Server and client state can both be reached directly, so a journey may edit the account,
 * the served tables or the client's static data between two clicks. ClaimDays and ClaimAttendance
 * at the end carry the player past the calendars that would otherwise cover the lobby.
 */
using System.Numerics;
using System.Text;
using Kiv.Client.Events;
using Kiv.Client.Launch;
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Client.Widgets;
using Kiv.Common;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Journeys.Launch;
using Kiv.Journeys.Online;
using Kiv.Journeys.Social;
using Kiv.Journeys.Tutorials;
using Kiv.Journeys.Widgets;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables;
using Kiv.Tables.Economy.Events;
using Kiv.Tables.Economy.Passes;
using Kiv.Tables.Economy.Quests;
using Kiv.Tables.Items;
using Kiv.Tables.Match;
using Kiv.Tables.Menus;
using R3;
using static Kiv.Client.Ui.UISlotType;
using static Kiv.Journeys.Events.EventSteps;
using static Kiv.Journeys.Lobby.LobbyDriver;

namespace Kiv.Journeys.Events;

internal static class EventJourneys
{
    /// <summary>
    /// Three launches on one day. In the first, both calendars are closed with their gifts
    /// unclaimed; in the second, the one in front is claimed and the rest passed over; in the
    /// third, the month's calendar has to come, because its gift is still due.
    /// </summary>
    [Journey("Events")]
    private static void Each_calendar_with_a_gift_opens_in_its_turn(Driver game)
    {
        game.Begin(8);
        game.ShowsEvents = true;
        game.Relaunch();
        // The array holds the expected order: the calendar for days in a row first, then the one
        // for the month. The text of the first must be absent from the second, which is why the
        // flag itself is the expected value.
        foreach (var isStreak in new[] { true, false })
        {
            game.See(kAttendance);
            game.Look(isStreak ? "days in a row" : "month");
            game.Equal(isStreak, game.IsShown("ATTENDANCE:MSG_CONSECUTIVE_ATT_DESCRIPTION"));
            game.Key(Key.Escape);
            game.Run(0.5f);
        }
        game.PassEntryPopups();
        // Going to the shop and back enters the lobby again within the same session. The unclaimed
        // gifts must not bring the calendars back there, whereas the relaunch below does.
        game.Click("Lobby/Shop");
        game.Run(1);
        game.Click("Back");
        game.Run(2);
        game.Check(!game.IsShown(kAttendance), "they open once a day");
        game.Relaunch();
        game.Click("Attendance/Claim");
        game.TakeReward();
        game.PassEntryPopups();
        game.Relaunch();
        game.See("ATTENDANCE:MSG_CUMULATIVE_ATT_DESCRIPTION");
    }

    /// <summary>
    /// The client shows an old price while the server already has a new one. The purchase must be
    /// refused with a message and cost nothing, and a fresh popup must then sell at the new price.
    /// </summary>
    [Journey("Events")]
    private static void Dice_and_points_are_not_sold_at_a_price_that_came_meanwhile(Driver game)
    {
        game.Begin(14);
        var (before, tables) = (Coins, game.Server.Server.Service<ServedTables>());
        game.Click("Lobby/TreasureIslandOpen");
        game.Click("ChargeDice");
        // The popup is already open at 500 when the price becomes 600. The first press leaves the
        // coins at their old sum, and the second, in a reopened popup, takes 600, so the check
        // below would also notice a hidden charge of 500.
        Change<InGameConfigTable>("dice_purchase_value\": 500", "dice_purchase_value\": 600");
        Buy("MassPurchasePopup");
        game.Click("ChargeDice");
        game.Click("MassPurchasePopup/Buy");
        game.Until(() => Coins == before - 600, atMost: 3);
        game.Key(Key.Escape);

        game.Click("Lobby/Pass");
        game.Click("MainUI/Ranks");
        game.Click("ButtonPurchaseBubblePoint");
        Change<ConfigBubblePassTable>("\"BubblePointPrice\",\"IntValue\":10", "\"BubblePointPrice\",\"IntValue\":20");
        Buy("PurchaseBubblePointPopup");

        // The page asks for the table when it opens. Over a slow line, the table arrives only now.
        void Change<T>(string from, string to) where T : Table<T>, new()
        {
            // Replace returns the text unchanged if it doesn't find the old price, so the literals
            // must match the served table exactly. Their spacing differs: one has a blank after
            // the colon, the other has none.
            tables.Replace<T>(Encoding.UTF8.GetString(tables.TextOf<T>()).Replace(from, to));
            DataTableLoader.Instance.TryUpdateFile(Table<T>.Get()).Subscribe(static _ => { });
            game.Run(1);
        }

        void Buy(string popup)
        {
            var coins = Coins;
            game.Click($"{popup}/Buy");
            game.See("SHOP:MSG_NEW_PRICES");
            game.ShotAtRest($"new price in {popup}");
            // One comparison covers both results: the coins are as before the press, and the popup
            // with the outdated price is gone.
            game.Equal((coins, false), (Coins, game.IsShown(popup)));
        }
    }

    /// <summary>
    /// Each kind of popup is interrupted once by a trip to another stage and has to be in front
    /// again after the return. Only then does Escape close it, and the loop goes on until the lobby
    /// has nothing left to show.
    /// </summary>
    [Journey("Events")]
    private static void What_opens_in_the_lobby_comes_back_until_the_player_has_closed_it(Driver game)
    {
        (game.ShowsEvents, game.ShowsSeasons) = (true, true);
        game.LogIn(static account => account.AtLevel(14).WithTutorialsDone());
        var seen = new List<UISlotType>();
        // The second between two rounds gives the next popup time to open. It runs after a
        // continue as well, so a round without a popup just waits for the next one.
        for (game.Run(1); !TheLobby.IsIdle; game.Run(1))
        {
            // The window for the pass's new season leads to the pass.
            if (Front() == default && UISceneManager.GetLastScene() != TheLobby)
                game.Key(Key.Escape);
            // Nothing in front doesn't mean the end, as the lobby may still be about to open
            // something. The loop's own condition decides that.
            if (Front() == default)
                continue;
            // Two calendars share a slot, and the first one would return each time.
            if (!seen.Contains(Front()))
            {
                // The slot is noted before leaving, so that seen[^1] below still names it when
                // Front() is asked again after the return.
                seen.Add(Front());
                Leave();
                game.Run(1);
                game.Equal(seen[^1], Front());
            }
            game.Key(Key.Escape);
        }
        game.Equal((true, true, true, true), (seen.Contains(kAttendance), seen.Contains(kEventCenter), seen.Contains(kSeason_SeasonBeganPopup),
            seen.Contains(kBubblePass_SeasonStartPopup)), string.Join(' ', seen));

        // A reward window that was opened directly, and not by the lobby's own sequence, has to
        // survive the trip too. After one Escape the lobby must be idle, so the window has come
        // back once and not twice.
        new PopupImplCommonReward([new() { item = new() { item_id = 1001, count_delta = 500 } }]).Show();
        Leave();
        game.Until(() => Front() == kQuest_ReceiveSuccessPopup, atMost: 2);
        game.Run(0.5f);
        game.Key(Key.Escape);
        game.Run(2);
        game.Check(TheLobby.IsIdle && Front() == default);

        void Leave()
        {
            // Moves on to another stage and rewinds, waiting for each stage to arrive. Without the
            // first wait, the rewind could begin before the lobby has been left.
            UISceneManager.MoveNext(StageEnum.kTrainingGround);
            game.UntilStage(StageEnum.kTrainingGround);
            UISceneManager.Rewind(StageEnum.kLobby);
            game.UntilStage(StageEnum.kLobby);
        }

        // Takes the popup with the highest sorting order and leaves out the full-screen blocker,
        // which would otherwise hide the real one. Without any popup, MaxBy yields null and the
        // result is the default slot type, which the loop above reads as nothing.
        UISlotType Front() => game.ShownSlots.Where(static slot => slot is { IsPopup: true, SlotType: not kGlobal_FullBlockScreen })
            .MaxBy(static slot => slot.Row.StartSortingOrder)?.SlotType ?? default;
    }

    /// <summary>A late answer and a double press must not pay twice, nor take the press that was meant for another window.</summary>
    [Journey("Events")]
    private static void A_double_press_over_a_slow_line_claims_once(Driver game)
    {
        game.Begin(8, static account => account.Get<DailyQuests>().Day = null);
        game.ShowsEvents = true;
        game.Relaunch();
        // The delay must be longer than the 0.1 seconds between the two presses in ClaimTwice. At
        // 400 milliseconds, the second press falls before the answer to the first.
        game.Line.Latency = TimeSpan.FromMilliseconds(400);
        ClaimTwice("Attendance/Claim");
        game.PassEntryPopups();
        game.DoEverything();
        game.Run(1);
        game.Click("Lobby/GrowthGuide");
        ClaimTwice("ClaimLevel");
        game.Click("FrameWnd/Daily");
        ClaimTwice("QuestScrollData/Claim");
        game.Key(Key.Escape);
        game.Run(1);
        game.Click("LevelGuide");
        ClaimTwice(StageImplLevelGuide.GenerateTutorialKey(3));

        // Presses a claim button twice and checks that the account has grown by exactly what the
        // reward window shows. With 100 of an item before and 50 shown, it must hold 150
        // afterwards; a second payment would make it 200.
        void ClaimTwice(string button)
        {
            game.Until(() => game.IsShown(button), atMost: 10);
            game.Run(0.5f);
            var before = Owned();
            game.Click(button);
            game.Run(0.1f);
            // Presses again where the pointer already is, without looking for the button, because
            // by now it may be covered or gone.
            game.ClickPointer();
            game.See(kQuest_ReceiveSuccessPopup);
            game.Run(2);
            game.Shot($"claimed with {button.Split('/')[^1]}");
            // The expected gains are read from the window itself, so the journey needs no fixed
            // amounts. An entry with a count of 0 is taken as one item. The check for at least one
            // entry keeps the loop below from passing on an empty list.
            var shown = game.Host.Root.FindAll<MailRewardSlotScrollItem>().Where(static item => item.Object.IsActive).Select(static item => item.Data).ToList();
            game.Check(shown.Count > 0);
            // The points are kept in the pass, and not in the inventory.
            foreach (var item in shown.Where(static item => item.ItemID != (int)EBubblePassIds.kBubblePoint))
                game.Equal(before[item.ItemID] + Math.Max(1, item.ItemCount), Owned()[item.ItemID], $"{item.ItemName} of {button}");
            game.TakeReward();
            // TakeReward deals with one window. If the second press had brought another, it would
            // be showing after this second.
            game.Run(1);
            game.Check(!game.IsShown(kQuest_ReceiveSuccessPopup), "one window shows it");
        }

        // Counts the account's inventory for all rows of the item table, including items it has
        // none of. That way the lookup for an item won for the first time finds a 0 and not a
        // missing key.
        Dictionary<int, int> Owned() =>
            game.WithAccount(static account => ItemTable.Get()!.Rows.ToDictionary(static row => row.ID, row => account.Inventory.Count(row.ID)));
    }

    /// <summary>
    /// Goes through a change of day on a low and on a higher level. On both, the calendar must come
    /// before the event center, and a visit to the shop must not bring either of them back.
    /// </summary>
    [Journey("Events")]
    private static void Each_day_begins_with_its_gift_and_the_other_news_follow(Driver game)
    {
        game.Begin(2);
        game.ShowsEvents = true;
        foreach (var level in new[] { 2, 9 })
        {
            game.OnServer(account => account.AtLevel(level));
            game.Days(1);
            game.See(kAttendance);
            game.Look($"new day on level {level}");
            ClaimDays(game);
            game.See(kEventCenter);
            game.Look($"events on level {level}");
            game.PassEntryPopups();
            game.Click("Lobby/Shop");
            game.Key(Key.Escape);
            game.Run(1);
            game.Check(TheLobby.IsIdle, "each comes once a day");
        }
    }

    [Journey("Events")]
    private static void Attends_and_looks_through_the_events(Driver game)
    {
        game.Begin(14);
        game.ShowsEvents = true;
        game.Relaunch();
        game.See(kAttendance);
        game.Look("attendance");
        // The coins are read before the calendars are claimed, so the 600 is the sum over all
        // gifts that ClaimAttendance takes, not that of a single calendar.
        var before = Coins;
        ClaimAttendance(game);
        game.Equal(before + 600, Coins);
        game.See(kEventCenter);
        game.Click("EventList/EVENT:TITLE_GIFT");
        game.Look("gift");
        game.Key(Key.Return);
        game.TakeReward();
        game.DoEverything();
        game.Click("EventList/EVENT:TITLE_WEEK");
        game.Click("QuestList/Claim");
        game.TakeReward();
        game.Look("week");
        foreach (var tab in new[] { "EVENING", "MONTH", "BOOST", "ROTATION", "SEASON", "TOUR" })
        {
            // The list is scrolled once, at BOOST. The tabs before it are clicked from the list's
            // first position, and those after it from where this scroll has left it.
            game.Wheel("EventList", tab == "BOOST" ? 20 : 0);
            game.Click($"EventList/EVENT:TITLE_{tab}");
            game.Look(tab.ToLowerInvariant());
            // The hours are given in UTC but have to appear in local time. In a zone two hours
            // ahead of UTC, 10 and 13 must read 12:00 to 15:00.
            if (tab == "BOOST")
                game.See($"{Clock(10)} to {Clock(13)}");
        }
        game.Row(0, "BannerList").Click("Banner");
        game.See(kBubblePass_MainUI);

        // A second launch on the same day: the event center comes again, but the calendars don't,
        // since their gifts are taken. The dot of the tab with a text must stay off as well, so
        // reading it has outlasted the session.
        game.Relaunch();
        game.See(kEventCenter);
        game.Check(!game.IsShown(kAttendance), "nothing more is due today");
        game.Check(!DataManager.User.CustomData.EventCenterData.Value.center_list.Find(static tab => tab.content_text != null)!.NeedToShowRedDot(),
            "read stays read");
        game.Days(1);
        game.See(kAttendance);
        // The pattern matches a list of exactly two entries: the first day's reward is no longer
        // available, and the second day's is.
        game.Check(DataManager.User.CustomData.AttendanceConsecutiveInfo.Value.List[0].available_rewards is [false, true]);
        ClaimAttendance(game);
        game.Wheel("EventList", 20);
        game.Click("EventList/EVENT:TITLE_TOUR");
        // Follows a whole chain away from the event center: banner, pass, quests, and the quest's
        // button to the lobby. The event center was left open behind it and must not return there.
        game.Row(0, "BannerList").Click("Banner");
        game.Click("MainUI/Quests");
        game.Click("QuestScrollData/Go");
        game.Run(1);
        game.Shot("way to Play");
        game.Check(!game.IsShown(kEventCenter), "the events don't come back when the quest has led to the lobby");
        game.PassEntryPopups();
        game.Run(1);
        game.Check(TheLobby.IsIdle, "the news of the day go on");

        // Returns an hour of the server's evening in the player's own time zone.
        static string Clock(int utcHour) => $"{ServerTime.UtcNow.Date.AddHours(utcHour).ToLocalTime():HH:mm}";
    }

    [Journey("Events")]
    private static void A_new_day_begins_while_the_player_looks_at_the_events(Driver game)
    {
        game.Begin(8);
        game.ShowsEvents = true;
        // Moves the clock to 15 seconds before the server's day ends. With 54000 seconds left, it
        // moves by 53985. This happens before the relaunch, so the client logs in on the old day
        // and lives through the change.
        game.Server.MoveClock(TimeSpan.FromSeconds(game.Server.Server.Run(static call => call.Calendar.Day.End - call.Now) - 15));
        game.Relaunch();
        ClaimAttendance(game);
        game.Click("EventList/EVENT:TITLE_STREAK");
        // The banner opens the calendar again after today's gift was taken, so it has no claim
        // button at first. The button must appear by itself within 20 seconds, which covers the 15
        // that are left of the day.
        game.Click("BigBanner");
        game.See(kAttendance);
        game.Check(!game.IsShown("Attendance/Claim"));
        game.Until(() => game.IsShown("Attendance/Claim"), atMost: 20);
        game.Shot("next day's gift");
        game.Click("Attendance/Close");
        game.Check(game.IsShown("BigBanner"), "the tab stays open");
        game.Shot("new day");
        // Scrolls the list back the other way, because the tab with the gift is near its
        // beginning.
        game.Wheel("EventList", -40);
        game.Click("EventList/EVENT:TITLE_GIFT");
        // The coins are read only now, so the 100 belong to the quest of the new day alone and not
        // to the calendars claimed earlier.
        var before = Coins;
        game.Click("QuestList/Claim");
        game.TakeReward();
        game.Equal(before + 100, Coins);
    }

    [Journey("Events")]
    private static void A_new_day_begins_between_two_calendars(Driver game)
    {
        game.Begin(8);
        game.ShowsEvents = true;
        // Three calendars, of which the middle one (ID 6) has a single day and the other two have
        // seven. When the day changes while the first is open, the middle one must drop out of the
        // sequence and the third must follow directly.
        EventPatternTable.Get()!.LoadDataFromText("""
            [
              {"ID": 5, "Type": 2, "Every": 7, "Days": 7, "PatternID": 3, "RewardDays": 7, "Title": "EVENT:TITLE_STREAK", "Banners": ["UI/Events/art/banner_streak"]},
              {"ID": 6, "Type": 1, "Every": 1, "Days": 1, "PatternID": 1, "RewardDays": 1, "Title": "EVENT:TITLE_MONTH", "Banners": ["UI/Events/art/banner_month"]},
              {"ID": 7, "Type": 1, "Every": 7, "Days": 7, "PatternID": 1, "RewardDays": 7, "Title": "EVENT:TITLE_MONTH", "Banners": ["UI/Events/art/banner_month"]}
            ]
            """);
        game.Server.MoveClock(TimeSpan.FromSeconds(game.Server.Server.Run(static call => call.Calendar.Day.End - call.Now) - 15));
        game.Relaunch();
        game.See(kAttendance);
        // Rows count from 0, so row 1 is the second day. Its button appears when the day changes
        // under the open calendar, although the first day's gift was never claimed.
        game.Until(() => game.Row(1, "Attendance").Has("Claim"), atMost: 20);
        game.Click("Attendance/Close");
        // One second is a deliberately short limit: the third calendar has to open with the new
        // day's gift already in place, and not catch up later.
        game.Until(() => game.Row(1, "Attendance").Has("Claim"), atMost: 1, "the second calendar is over, and the third has a new gift too");
        game.Click("Attendance/Close");
        game.See(kEventCenter);
    }

    [Journey("Events")]
    private static void Each_tab_keeps_its_dot_until_it_is_read(Driver game)
    {
        game.Begin(8);
        game.ShowsEvents = true;
        // Two tabs with nothing but a text, so that a dot can only depend on whether the text was
        // read. Dots() lists them in the order of the client's list: the season first, then the
        // gift.
        EventPatternTable.Get()!.LoadDataFromText("""
            [
              {"ID": 1, "Every": 1, "Days": 1, "Title": "EVENT:TITLE_SEASON", "Text": "EVENT:MSG_SEASON"},
              {"ID": 2, "Every": 1, "Days": 1, "Title": "EVENT:TITLE_GIFT", "Text": "EVENT:MSG_GIFT"}
            ]
            """);
        game.Relaunch();
        game.See(kEventCenter);
        game.Equal("True True", Dots());
        // Closing the window without clicking a tab counts as reading none, so both dots stay and
        // the lobby's button keeps its own.
        game.Key(Key.Escape);
        game.Equal("True True", Dots());
        game.Until(static () => TheLobby.LobbyUI!.ActiveEventCenterRedDot, atMost: 2);
        game.Click("Lobby/EventOpen");
        game.Click("EventList/EVENT:TITLE_GIFT");
        game.Equal("True False", Dots());
        // Reading the second of two tabs clears the last dot. Only after that may the lobby's
        // button lose its dot, for which it gets two seconds.
        game.Click("EventList/EVENT:TITLE_SEASON");
        game.Equal("False False", Dots());
        game.Key(Key.Escape);
        game.Until(static () => !TheLobby.LobbyUI!.ActiveEventCenterRedDot, atMost: 2);

        static string Dots() => string.Join(' ', DataManager.User.CustomData.EventCenterData.Value.center_list.Select(tab => tab.NeedToShowRedDot()));
    }

    [Journey("Events")]
    private static void The_evening_begins_while_the_player_looks_at_its_quests(Driver game)
    {
        game.Begin(8);
        game.ShowsEvents = true;
        game.Relaunch();
        game.See(kAttendance);
        // The start of the evening is taken from the data the client received at the launch above,
        // so it needn't be repeated here as a fixed hour. That is why this journey launches twice.
        var evening = DataManager.User.CustomData.HotTimeData.Value.List.Find(static data =>
            data is { timed_event_type: TimedEventType.TET_HOTTIME_QUEST, begin_sec: > 0 })!;
        // Moves the clock to 15 seconds before the next start. Adding a day and taking the
        // remainder keeps the distance positive when today's start has passed: from 72000 to a
        // start at 36000, it is 50400 seconds, and the clock moves by 50385.
        game.Server.MoveClock(TimeSpan.FromSeconds((evening.begin_sec - ServerTime.UtcNow.TimeOfDay.TotalSeconds + 86400) % 86400 - 15));
        game.Relaunch();
        ClaimAttendance(game);
        game.Click("EventList/EVENT:TITLE_EVENING");
        game.See("COMMON:WORD_EVENT_TIME");
        // Looks within the quest list alone for the note about the event's time. It must vanish
        // while the tab stays open, and 20 seconds cover the 15 that remain.
        game.Until(() => !game.Find("QuestList").Shows("COMMON:WORD_EVENT_TIME"), atMost: 20);
        game.Shot("evening");
    }

    [Journey("Events")]
    private static void Comes_back_after_a_long_time(Driver game)
    {
        const int Beanie = 120003, Crown = 120002;
        game.Begin(6);
        game.ShowsEvents = true;
        // The crown gets a limit of 60 and the beanie none. The 100 days of absence are longer
        // than that, so the mail must report the crown as expired.
        game.OnServer(static account => account.With(Beanie).With(Crown, 60));
        game.Days(100);
        game.See(kAttendanceForReturnedUserPopup);
        game.Look("comeback");
        game.Click("ClaimAll");
        game.TakeReward();
        game.Shot("comeback claimed");
        game.Click("ReturnedUser/Close");
        ClaimDays(game);
        game.PassEntryPopups();
        game.Click("TopUserInfo/Mail");
        game.Shot("mail");
        game.RowWith("Mails", "MAILBOX:MSG_TIME_OVER").Click("Open");
        game.See("ITEM:NAME_CROWN");
        game.Shot("the crown's days are over");
        game.OnServer(static account => account.AtLevel(10));
        game.Relaunch();
        game.PassEntryPopups();
        game.Click("Lobby/EventOpen");
        game.Click("EventList/EVENT:TITLE_COMEBACK");
        game.Look("banner");
        game.Click("BigBanner");
        game.Click("ReturnedUser/Close");
        game.Click("EventCenter/Close");
        // Makes the client forget that it has shown the season's window. It can then come up again
        // after the match below.
        PopupImplBubblePassSeasonStart.LastShownSeason = 0;
        new ServedMatch(game, GameMode.GM_STANDARD, seconds: 3).WaitForStart();
        game.UntilStage(StageEnum.kGameScoreResult, atMost: 120);
        ServedMatch.ReturnToLobby(game);
        // Closes whatever else opens after the match, one popup a round. The condition is checked
        // before Escape is pressed, so the window that is waited for isn't closed itself.
        for (game.Run(1); !game.IsShown(kBubblePass_SeasonStartPopup); game.Run(1))
            game.Key(Key.Escape);
        game.Look("season");
        game.Click("SeasonStartPopup/WIDGET:WORD_GO");
        game.See(kBubblePass_MainUI);
    }

    [Journey("Events")]
    private static void Wins_the_season_event_in_any_year(Driver game)
    {
        game.Begin(13);
        // The first round plays on the present day, the second 14 × 365 = 5110 days later. The
        // season must have its event in both, without a table that lists the years.
        foreach (var days in new[] { 0, 14 * 365 })
        {
            game.Days(days);
            // The client has to know that a season is running before the quests are done, as the
            // reward below depends on that event.
            game.Until(static () => DataManager.BubblePass.IsInSeason, 5);
            game.DoEverything();
            game.Relaunch();
            game.Click("Lobby/SeasonEvent");
            game.Look($"season{days}");
            game.Key(Key.Return);
            game.TakeReward();
            game.Click("SeasonEventPopup/Shortcut");
            game.Check(!game.IsShown(kSeasonEventPopup), "the shortcut leads away");
        }
    }

    [Journey("Events")]
    private static void Uses_a_skill_for_nothing_under_a_free_pass(Driver game)
    {
        const int umbrella = 2003011;
        game.Begin(6, static account =>
        {
            // The umbrella is the second skill, hence the key D2 below. Both its own count and the
            // currency are set to 0, so nothing but the free pass can pay for it.
            account.Get<Loadout>().Skills = [2002011, umbrella];
            (account.Inventory.Edit(umbrella).Count, account.Inventory.Edit(EMoneyType.kVirir.ToItemID()).Count) = (0, 0);
        });
        var pass = new HottimeBuffInfo { free_pass = { new HottimeBuffInfo.FreePass { all_pass = true, level_max = int.MaxValue } } };
        // Ann stands still, while a computer player might trap the user before the skill is ready.
        var ann = WatchingJourneys.AddFriend(game);
        var match = new ServedMatch(game, GameMode.GM_STANDARD_1V1, seconds: 90, buffs: pass, friend: ann);
        WatchingJourneys.Load(game, ann);
        match.WaitForStart();
        game.Until(IsReady, 60);
        game.Run(0.5f);
        game.Shot("free");
        // Uses the skill although the player has neither a ticket nor a coin.
        game.Key(Key.D2);
        game.Run(0.5f);
        // Readiness means a ratio of at least 1. Using the skill lets it fall below that, so a
        // press that was refused would leave it ready and fail here.
        game.Check(!IsReady(), "it was used");

        static bool IsReady() => ServedMatch.Core.MyPlayer!.TryGetSkillAvailability(umbrella, out _, out var ratio) && ratio >= 1;
    }

    [Journey("Events")]
    private static void Opens_a_box_and_reads_notices(Driver game)
    {
        game.Begin(12);
        game.Click("Lobby/MyBoxes");
        game.Look("waiting");
        game.DoEverything();
        game.Days(1);
        game.Until(static () => TheLobby.LobbyUI!.BoxManagmentRoomNotifyActive);
        game.Until(static () => TheLobby.IsIdle);
        // Sets the flag by hand and then leaves the lobby, because the effect is expected when the
        // player comes back to it. Waiting for an idle lobby first keeps popups from covering the
        // button.
        DataManager.Match.CustomData.CanShowWinningBoxEffect.Value = true;
        game.Click("Lobby/Practice");
        game.Click("Back");
        game.Until(static () => TheLobby.LobbyUI!.ActiveWinningBoxEffect);
        game.Run(0.5f);
        game.Shot("a win for a box");
        game.Click("Lobby/MyBoxes");
        game.Look("ready");
        // The win is reported while the window with the boxes is open, and the effect on a box
        // must light up there without reopening it.
        game.OnServer(static account => account.Report(EQuestType.kWinningMatch));
        game.Until(() => game.Find("BoxScrollViewItemData").Object.FindAll<BoxMinifiedScrollItem>().Exists(static box => box.WinEffect.ActiveSelf));
        game.Shot("win");
        var before = Coins;
        game.Row(0, "BoxScrollViewItemData").Click("Box");
        game.Run(1.2f);
        game.Look("opened");
        game.Click("BOX:WORD_NEXT");
        game.Until(() => Coins == before + 200, 3);
        game.Click("BoxOpenPopUp/COMMON:WORD_OK");
        // An end time at the maximum keeps the notice from expiring, however far the journey's
        // clock has moved. It is added while the boxes are open and has to show up after they are
        // closed.
        NoticeManager.Instance.AddOrUpdateNoticeData(ENoticeSceneType.kLoggedInSceneWindow,
            new("news") { EndTime = DateTime.MaxValue, MessageTitle = "News", MessageContent = "The tide is high." });
        game.Key(Key.Escape);
        game.See("The tide is high.");
        game.Look("notice");
        game.Click("NoticeTextPopup/Okay");
        // The address of this notice is a lobby command instead of a web page, so the button on
        // the board must open the level guide within the game.
        NoticeManager.Instance.AddOrUpdateNoticeData(ENoticeSceneType.kLoggedInSceneWindow, new("levels")
        {
            EndTime = DateTime.MaxValue, MessageTitle = "Rewards for every level", MessageContent = "See what waits for you on your way up.",
            MessageUrl = $"{LobbyCommandUtility.INJECTION_FRONT_PATTERN}{ELobbyCommandType.kOpenLevelGuide}",
        });
        game.Click("Menu");
        game.Shot("menu");
        game.Click("NoticeBoard");
        game.Look("board");
        game.Click("BoardNotice/Go");
        game.See(kLevelGuide);
    }

    [Journey("Events")]
    private static void Opens_a_star_box_and_a_level_box(Driver game)
    {
        game.Begin(12);
        game.Run(1.5f);
        game.DoEverything();
        // The rise to level 14 and the win are entered on the server, and the relaunch brings them
        // to the client before the boxes are opened.
        game.OnServer(static account => account.AtLevel(14).Report(EQuestType.kWinningMatch));
        game.Relaunch();
        game.Click("Lobby/MyBoxes");
        foreach (var (place, name, coins) in new[] { (1, "star", 200), (2, "level", 300) })
        {
            var before = Coins;
            game.Row(place, "BoxScrollViewItemData").Click("Box");
            game.See(kBoxManagement_BoxOpenPopUp);
            var shut = game.Find("BoxOpenPopUp/Shut").Object.Transform;
            // Collects the shut box's position and rotation at four moments, a quarter of a second
            // apart. A set drops duplicates, so four entries mean that no two pictures were alike;
            // a box that stood still even once would give three or fewer.
            HashSet<Matrix4x4> poses = [];
            for (var picture = 1; picture <= 4; picture++)
            {
                game.Run(0.25f);
                game.Shot($"{name} {picture}");
                poses.Add(shut.World);
            }
            game.Check(poses.Count == 4 && !game.IsShown("BoxOpenPopUp/COMMON:WORD_OK"), "the box moves, and keeps its secret meanwhile");
            game.Look($"{name} opened");
            game.Click("BoxOpenPopUp/COMMON:WORD_OK");
            game.Equal(before + coins, Coins);
        }
    }

    /// <summary>
    /// At level 50 the list must hold two boxes, whereas the journey above finds a third one in row
    /// 2, which is the box for a level.
    /// </summary>
    [Journey("Events")]
    private static void No_box_waits_for_a_level_above_the_highest(Driver game)
    {
        game.Begin(50);
        game.Click("Lobby/MyBoxes");
        game.Row(0, "BoxScrollViewItemData");
        game.Equal(2, game.Find("BoxScrollViewItemData").Object.Find<JOVScrollView>()!.NumberOfItems);
        game.Look("boxes at the highest level");
    }

    [Journey("Events")]
    private static void News_and_banners_lead_on(Driver game)
    {
        var web = new WebFolder(game);
        game.ShowsEvents = true;
        game.Begin(14);
        // Puts a known picture in the web folder. The table below refers to it by address, so the
        // banner has to be downloaded and not read from the game's resources.
        File.Copy(game.Host.Resources.FindFile("ui/events/art/banner_month", ".png")!, web.PathOf("banner.png"));
        // At level 14, the window from level 6 must come and the tab up to level 5 must not. The
        // links cover the ways on: another tab, a web page and a lobby command. The text is a raw
        // string with two dollar signs, so single braces belong to the JSON and double ones insert
        // a value.
        EventPatternTable.Get()!.LoadDataFromText($$"""
            [
              {"ID": 1, "Every": 1, "Days": 1, "Window": "Login", "Text": "EVENT:MSG_WINDOW_PASS_ENDS"},
              {"ID": 2, "Every": 1, "Days": 1, "Window": "Lobby", "MinLevel": 6, "Title": "EVENT:TITLE_WINDOW_FREE", "Text": "EVENT:MSG_WINDOW_FREE"},
              {"ID": 3, "Every": 1, "Days": 1, "IsNotice": true, "Text": "EVENT:MSG_NOTICE_FREE", "Links": ["kOpenBingoBook"]},
              {"ID": 4, "Every": 1, "Days": 1, "Title": "EVENT:TITLE_TOUR", "Banners": ["{{WebFolder.UrlOf("banner.png")}}"], "IsSmallBanner": true,
                "Links": ["tab:5"]},
              {"ID": 5, "Every": 1, "Days": 1, "Title": "EVENT:TITLE_SEASON", "Text": "EVENT:MSG_SEASON", "Links": ["https://example.com/season"]},
              {"ID": 6, "Every": 1, "Days": 1, "Title": "EVENT:TITLE_GIFT", "Text": "EVENT:MSG_GIFT", "Links": ["kOpenBingoBook"]},
              {"ID": 7, "Every": 1, "Days": 1, "MaxLevel": 5, "Title": "EVENT:TITLE_WEEK", "Text": "EVENT:MSG_WEEK"},
              {"ID": 8, "Every": 1, "Days": 1, "Window": "Lobby", "Title": "EVENT:TITLE_WINDOW_ISLAND", "Banners": ["UI/Events/art/banner_island"],
                "Links": ["kOpenTreasureIsland"]},
              {"ID": 9, "Type": 4, "Every": 1, "Days": 1, "QuestIDs": [4042], "Title": "EVENT:TITLE_BOOST", "Text": "EVENT:MSG_SEASON"}
            ]
            """);
        // Starts all over instead of just relaunching, because the first window has to appear
        // before the login.
        game.Restart();
        game.See("EVENT:MSG_WINDOW_PASS_ENDS");
        game.Look("before the login");
        game.Click("NoticeTextPopup/Okay");
        game.UntilStage(StageEnum.kLobby);
        game.Look("window");
        game.Key(Key.Escape);
        game.See(kNotice_NoticePopup);
        game.Look("picture window");
        game.Click("NoticePopup/COMMON:WORD_OK");
        game.See(kEventCenter);
        game.Check(!game.IsShown("EVENT:TITLE_WEEK"), "a tab for beginners");
        game.Click("EventList/EVENT:TITLE_TOUR");
        game.Look("banner from the web");
        // The banner's link is tab:5, so it switches to the season's tab. The shortcut clicked
        // next is therefore the one of ID 5, and Single() fails unless exactly one page was
        // opened.
        game.Row(0, "BannerList").Click("Banner");
        game.Click("EventCenter/Shortcut");
        game.Equal("https://example.com/season", ((HeadlessPlatform)game.Host.Platform).OpenedUrls.Single());
        game.Click("EventList/EVENT:TITLE_BOOST");
        game.Look("long description");
        game.Wheel("Description", 20);
        game.Look("its end");
        // The quest leads to the shop, and Escape must lead back to the event center, not to the
        // bare lobby.
        game.Click("QuestList/Go");
        game.See(kShop_Main);
        game.Run(1);
        game.Key(Key.Escape);
        game.See(kEventCenter);
        game.Click("EventList/EVENT:TITLE_GIFT");
        game.Click("EventCenter/Shortcut");
        game.See(kBingo_Popup_NewSeason);
        // The window for the pass's season is still due, but must not open on top of the bingo
        // book. It gets a second in which it could wrongly appear, and is expected once the bingo
        // book is closed.
        game.Run(1);
        game.Check(!game.IsShown(kBubblePass_SeasonStartPopup), "the next popup waits until the player is back");
        game.Look("bingo");
        game.Click("NewSeason/ButtonConfirm");
        game.Key(Key.Escape);
        game.See(kBubblePass_SeasonStartPopup);
        game.Key(Key.Escape);
        game.See(kBubblePass_MainUI);
        game.Key(Key.Escape);
        game.Until(static () => TheLobby.IsIdle);
        game.Click("Menu");
        game.Click("NoticeBoard");
        game.Look("board");
        game.Row(1, "Notices").Click("Go");
        game.See(kTreasureIsland_UI);
    }

    [Journey("Events")]
    private static void Board_without_notices_leads_to_the_page_of_the_host(Driver game)
    {
        const string page = "https://example.com/news";
        game.Begin(2);
        // Copies the host's entry with another address for the board. It is written before the
        // restart, so that the client starts with it.
        ConnectionJourneys.WriteHosts(game, ConnectionJourneys.Entry(game) with { NoticeBoardUrl = page });
        game.Restart();
        game.UntilStage(StageEnum.kLobby);
        game.PassEntryPopups();
        game.Click("Menu");
        game.Click("NoticeBoard");
        game.See("NOTICE:MSG_NEWS_ON_PAGE");
        game.Look("board");
        game.Click("NOTICE:WORD_MORE");
        game.Equal(page, ((HeadlessPlatform)game.Host.Platform).OpenedUrls.Single());
    }

    [Journey("Events")]
    private static void Collects_what_the_hours_have_brought(Driver game)
    {
        game.Begin(12);
        game.Click("Lobby/TimeReward");
        game.Look("nothing yet");
        game.Key(Key.Escape);
        game.Server.MoveClock(TimeSpan.FromHours(3));
        game.Relaunch();
        game.Check(TheLobby.LobbyUI!.ActiveTimeRewardRedDot);
        game.Click("Lobby/TimeReward");
        game.Look("three hours");
        var coins = game.Find("RewardList").Text;
        // Sets the client's last collection back by 3600 seconds to match the hour that the
        // server's clock moves. The open window can then count a fourth hour without a relaunch.
        DataManager.User.ServerData.LastTimeBoxRewardTime.Value -= 3600;
        game.Server.MoveClock(TimeSpan.FromHours(1));
        game.Until(() => game.Find("RewardList").Text != coins, atMost: 3, "the rewards of a fourth hour");
        game.Click("OpenToolTip");
        game.Look("explained");
        // The click lands on the lobby's button beside the window. It may close the explanation
        // but not the window, whose button for the reward is pressed right afterwards.
        game.MovePointer(Looks.AreaOf(game.Find("Lobby/TimeReward").Object).Center);
        game.ClickPointer();
        game.Run(0.5f);
        game.Check(!game.IsShown("ToolTipContents"), "a click beside the window first closes the explanation");
        var before = Coins;
        game.Click("MAILBOX:WORD_RECEIVE_REWARD");
        game.TakeReward();
        // The 120 coins are for four hours: three that passed before the relaunch and one while
        // the window was open.
        game.Equal(before + 120, Coins);
        game.Check(!TheLobby.LobbyUI!.ActiveTimeRewardRedDot);
    }

    /// <summary>Claims the gifts of all calendars. Each closes after its last one, and the next comes.</summary>
    internal static void ClaimDays(Driver game)
    {
        game.See(kAttendance);
        // Half a second passes before each check, so that the next calendar can open after the
        // last one has closed. The loop ends when no claim button is left, which also covers a
        // calendar that was opened with its gift already taken.
        for (game.Run(0.5f); game.IsShown("Attendance/Claim"); game.Run(0.5f))
        {
            game.Click("Attendance/Claim");
            game.TakeReward();
        }
    }

    /// <summary>
    /// For callers that go on in the event list: besides claiming, it requires that the event
    /// center follows the last calendar, so they can click a tab at once.
    /// </summary>
    private static void ClaimAttendance(Driver game)
    {
        ClaimDays(game);
        game.See(kEventCenter);
    }
}
