/*
 * Checks what the client tells players about their progress: quests, packages, boxes, rankings,
 * match counts, payments and the login queue. Most tests assign a server reply to a ServerData
 * field and then read what the models derived from it, in CustomData or through a manager's query.
 * What has to outlast a session goes to the host's preferences or to a file, under the player's
 * login ID, so some tests change the login or reset the data in between. Where time decides, Pass
 * moves the clock.
 */
using System.Text.Json;
using Kiv.Client.Events;
using Kiv.Client.Models;
using Kiv.Common;
using Kiv.Protocol;
using Kiv.Tables.Economy.Events;
using Kiv.Tables.Economy.Passes;
using Kiv.Tables.Economy.Quests;
using Xunit;

namespace Kiv.Client.Tests.Models;

public sealed class ProgressTests : ModelTest
{
    private static QuestData.Manager Quests => DataManager.Quest;
    private static PackageShopData.Manager Packages => DataManager.PackageShop;

    [Fact]
    public void Daily_quests_sort_by_reward_then_by_progress_and_follow_the_pushes()
    {
        // Quest 1 is done and waits for its reward, so it leads. Quest 3 follows with 1 of 2, then
        // 2 and 4 with 3 of 10 each. Once rewarded, quest 1 drops to the end, and quest 4 takes
        // the lead with 10 of 10.
        Use<QuestsTable>("{'ID':1,'Count':10}, {'ID':2,'Count':10}, {'ID':3,'Count':2}, {'ID':4,'Count':10}");
        Quests.ServerData.DailyQuestInfo.Value = new()
        {
            daily_quests = { Quest(1, 10, isDone: true), Quest(2, 3), Quest(3, 1), Quest(4, 3) },
            season_point_rewards = { new() { required_point = 1 } },
        };
        var heard = Listen(Quests.CustomData.DailyQuestContext);
        Assert.Equal([1, 3, 2, 4], Order());
        Quests.SetRewarded(1, true);
        // The unknown quest 99 makes the result false, yet the progress of quest 4 in the same
        // push is still applied, as the next order shows.
        Assert.False(Quests.ApplyProgress([new() { quest_id = 4, count = 10, goal_count = 10 }, new() { quest_id = 99 }]));
        Assert.Equal([4, 3, 2, 1], Order());
        // Listening began after the first quest info, so the two publications come from
        // SetRewarded and ApplyProgress. The one available reward is that of quest 4.
        Assert.Equal((2, 1, 1), (heard.Count, Quests.CustomData.AvailableRewardCount, Quests.CustomData.AvailableSeasonQuestRewardCount));

        static IEnumerable<int> Order() => Quests.CustomData.DailyQuestContext.Value.DailyQuests.Select(quest => quest.quest_id);
    }

    [Fact]
    public void The_tag_of_a_quest_waits_for_the_pass_is_seen_once_and_is_forgotten_the_next_day()
    {
        // The pass runs from 2000 to 2100 and so includes the test's noon. That leaves the premium
        // status as the only thing the tag of this premium quest waits for.
        Use<ConfigBubblePassTable>("{'ID':'StartDate','StringValue':'2000-01-01 00:00'}, {'ID':'EndDate','StringValue':'2100-01-01 00:00'}");
        var quest = new PbQuestEntry { quest_id = 1, completed = true, is_premium_quest = true };
        Quests.ServerData.DailyQuestInfo.Value = new() { next_refresh_ts = 100, daily_quests = { quest } };
        Assert.False(Quests.IsShowDailyQuestNewTag());
        DataManager.BubblePass.ServerData.BubblePassInfo.Value.status = BubblePassStatus.BUBBLE_PASS_PREMIUM;
        Assert.True(Quests.IsShowDailyQuestNewTag());
        // The refresh time tells one day's quest from the next day's, so the mark needs it besides
        // the quest's id.
        Quests.RemoveNewTag(1, 100);
        Assert.False(Quests.IsShowDailyQuestNewTag());
        Quests.ServerData.DailyQuestInfo.Value = new() { next_refresh_ts = 200, daily_quests = { quest } };
        // The key holds the login, the quest and the refresh time. Only the one for 200 is left,
        // so the new day has removed the entry for 100.
        Assert.Equal(["me-BUBBLEPASS_QUEST_1_200"], Game.Host.Preferences.Keys);
    }

    [Fact]
    public void Progress_that_a_new_day_has_reset_is_no_longer_announced()
    {
        Quests.ServerData.DailyQuestInfo.Value = new() { daily_quests = { Quest(1, 0), Quest(2, 0), Quest(3, 0) } };
        Quests.ServerData.QuestNotifications.Value = new() { updates = { News(1), News(2), News(3), News(99) } };
        // Quest 1 is gone and quest 2 is back at 0, below the announced 5, so both announcements
        // are dropped. Quest 3 still has its 5 and stays. Quest 99 was never a daily quest, so the
        // new day doesn't touch it.
        Quests.ServerData.DailyQuestInfo.Value = new() { daily_quests = { Quest(2, 0), Quest(3, 5) } };
        Assert.Equal([3, 99], Quests.CustomData.UnifiedQuestNotificationContext.Value.Notifications.Keys.Order());

        static SCQuestNotification.Update News(int id) => new() { quest_id = id, count = 5, goal_count = 5 };
    }

    [Fact]
    public void First_steps_are_announced_only_once_their_day_has_come()
    {
        DataManager.User.ServerData.Level.Value = 13;
        // Quest 1 has no opening time and counts as open. Quest 2 opens at the largest possible
        // timestamp, which no test reaches.
        Quests.CustomData.NewbieQuestInfo.Value = NewbieQuestModel.Create(
            [new() { slot_number = 1, quest_id = 1 }, new() { slot_number = 2, quest_id = 2, open_ts = long.MaxValue }]);
        Quests.ServerData.QuestNotifications.Value = new() { updates = { new() { quest_id = 1 }, new() { quest_id = 2 } } };
        Assert.Equal([1], Quests.CustomData.UnifiedQuestNotificationContext.Value.Notifications.Keys);
    }

    [Fact]
    public void Players_of_one_computer_have_tags_of_their_own()
    {
        // Marina comes twice, so the last check shows that her mark has outlived Finn's login as
        // well as being hidden from him.
        Assert.True(SeesTagAs("Marina"));
        Quests.RemoveNewTag(1, 100);
        Assert.True(SeesTagAs("Finn"));
        Assert.False(SeesTagAs("Marina"));

        static bool SeesTagAs(string player)
        {
            // The login has to change before the quest info arrives, because the tags are kept
            // under its name.
            DataManager.User.ServerData.LoginID.Value = player;
            Quests.ServerData.DailyQuestInfo.Value = new() { next_refresh_ts = 100, daily_quests = { new() { quest_id = 1, completed = true } } };
            return Quests.IsShowDailyQuestNewTag();
        }
    }

    [Fact]
    public void A_tab_finds_its_event_even_if_events_of_other_types_have_the_same_id()
    {
        const long Id = 5;
        TimedEventType[] types = [TimedEventType.TET_HOTTIME_BOOST, TimedEventType.TET_HOTTIME_FREE_PASS, TimedEventType.TET_ROTATION_SKILL];
        var events = types.Select(static type => new PbTimedEventData { timed_event_type = type, event_id = (int)Id }).ToList();
        // The first two events go into one list and the third into another. As all share the id 5,
        // the lookup has to search both lists and compare the type as well.
        DataManager.User.CustomData.HotTimeData.Value.List = events[..2];
        DataManager.User.CustomData.RotationSkillData.Value.List = events[2..];
        foreach (var one in events)
            Assert.Equal([one], new SCEventCenterData.EventCenter { content_event = new() { event_type = one.timed_event_type, event_id = Id } }.GetHotTimes());
    }

    [Fact]
    public void A_newcomer_s_slot_counts_only_once_it_is_open()
    {
        Use<QuestsTable>("{'ID':1,'Count':3}, {'ID':2,'Count':1}");
        // The bonus quest has already reached its count of 1 and has no opening time of its own.
        // It shares slot 1 with a quest that opens in 5 seconds, so its reward is held back until
        // then.
        var model = NewbieQuestModel.Create(
            [new() { slot_number = 1, quest_id = 1, open_ts = Now + 5 }, new() { slot_number = 1, quest_id = 2, is_bonus = true, clear_count = 1 }]);
        Assert.Equal((false, false), (model.HasAnyReward(), model.HasAnyUnreadSlot()));
        Pass(5.1);
        Assert.Equal((true, true), (model.HasAnyReward(), model.HasAnyUnreadSlot()));
        // SetSlotRead is static and takes only the slot's number, yet the model made earlier must
        // notice it. The read mark therefore can't be a copy taken when the model was created.
        NewbieQuestModel.SetSlotRead(1);
        Assert.False(model.HasAnyUnreadSlot());
    }

    [Fact]
    public void A_package_is_tagged_while_unseen_or_while_a_reward_waits()
    {
        var package = new PbPackageInfo { package_id = 1, start_ts = 7, end_ts = Now + 60 };
        var later = new PbPackageInfo { package_id = 2, min_level = 9, end_ts = Now + 30 };
        // The next update is the earliest of the times at hand: 30 seconds from now, ahead of the
        // first package's end at 60 and the refresh at 99.
        Packages.ServerData.PackageBoxData.Value = new() { running_package_info = { package, later }, package_remain_sec = { 30 }, next_refresh_ts = Now + 99 };
        Assert.Equal((true, Now + 30), (Packages.IsShowNewTag(), Packages.CustomData.NextUpdateRemainTimestamp.Value));
        Packages.RemoveNewTag(package);
        // A count of 1 doesn't reach the goal of 2, so the package, already seen, has no tag. The
        // update to 2 reaches the goal and brings the tag back.
        Packages.AddPurchasedPackageInfo(new() { package_id = 1, max_count = 1, reward_info = { new() { goal_count = 2 } } });
        Assert.False(Packages.IsShowNewTag());
        Packages.UpdatePackageInfo(new() { package_id = 1, max_count = 2, reward_info = { new() { goal_count = 2 } } });
        Assert.True(Packages.IsShowNewTag());
        // Only the package for level 9 is left, which isn't enough to keep the shop open. The seen
        // mark of the vanished package must go too, so no preference remains.
        Packages.ServerData.PackageBoxData.Value = new() { running_package_info = { later } };
        Assert.True(Packages.IsClosePackageShop());
        Assert.Empty(Game.Host.Preferences.Keys);
    }

    /// <summary>
    /// Time has to be clearly over: 30 seconds aren't enough at 30.5 but are at 31.5. The level, 10
    /// here, must exceed the target, so 10 fails and 9 passes. Star balloons count in whole
    /// multiples: 7 with a target of 3 satisfy the condition twice.
    /// </summary>
    [Theory]
    [InlineData(EBoxConditionType.kTime, 30, 0, 30.5, 0)]
    [InlineData(EBoxConditionType.kTime, 30, 0, 31.5, 1)]
    [InlineData(EBoxConditionType.kVictory, 3, 3, 1, 1)]
    [InlineData(EBoxConditionType.kLevel, 0, 10, 1, 0)]
    [InlineData(EBoxConditionType.kLevel, 0, 9, 1, 1)]
    [InlineData(EBoxConditionType.kStarBalloon, 7, 3, 1, 2)]
    public void A_box_opens_by_its_condition_unless_a_later_notice_says_otherwise(EBoxConditionType type, uint value, int target, double wait, int count)
    {
        Use<BoxCenterTable>($"{{'Id':1,'Open':{(int)type},'OpenValue':{target}}}");
        User.ServerData.Level.Value = 10;
        var boxes = DataManager.BoxCenter;
        boxes.ServerData.Slots.Value = new() { box_slot = { new() { box_slot_id = 1, current_open_value = value, reward_box_count = 1 } } };
        Pass(wait);
        Assert.Equal((count, count > 0), (boxes.GetBoxSlot(1)!.OpenCondition.SatisfiedCount, boxes.IsBoxAvailable));
        (boxes.ServerData.NotifyTime.Value, boxes.ServerData.NotifyHasRewardBox.Value) = (Now + 1, count == 0);
        // The notice says the opposite of the box's own count and is dated one second ahead, so it
        // must win in both directions.
        Assert.Equal(count == 0, boxes.IsBoxAvailable);
    }

    [Fact]
    public void The_hall_of_fame_comes_back_for_its_own_account_and_a_damaged_file_is_an_empty_one()
    {
        SodiumStreamEncryption.DeviceId = "0123456789abcdef";
        var rankings = DataManager.Ranking.CustomData;
        rankings.GetHofDatas(RankingMode.RM_LADDER)[11] = new() { ranks = { new() { nickname = "Ann" } } };
        rankings.SaveHofDatasToPrefs();
        Assert.Empty(HallOf("you"));
        Assert.Equal("Ann", HallOf("me")[11].ranks.Single().nickname);
        // The path depends on the login, and the call before has set it to "me" again, so this
        // damages the file that the next call reads.
        File.WriteAllText(rankings.LocalHOFCachePath, "torn");
        Assert.Empty(HallOf("me"));

        // The reset drops what is in memory, so the result can only come from the file. The login
        // follows the reset and precedes the read, because it selects the file. The manager's data
        // object from before the reset is still the one in use.
        Dictionary<int, SCPrevTopLadder> HallOf(string loginID)
        {
            DataManager.Reset();
            User.ServerData.LoginID.Value = loginID;
            return rankings.GetHofDatas(RankingMode.RM_LADDER);
        }
    }

    [Fact]
    public void Counts_of_matches_go_on_across_sessions_and_an_unreadable_entry_starts_anew()
    {
        var preferences = DataManager.Preferences;
        // The torn text is stored under the very key that the last check spells out. The first
        // increase has to replace it and count 1; the second, after the reset, has to read that 1
        // back and make it 2. Without the immediate save, the reset could come before the write.
        Game.Host.Preferences.Set(preferences.GetGameModePrefKey("me"), "{torn");
        preferences.IncreaseMathcingCount(2200, immediateSave: true);
        preferences.Reset();
        preferences.IncreaseMathcingCount(2200, immediateSave: true);
        Assert.Equal("""{"MatchingCountPrefs":[{"Mode":2200,"PlayCount":2}]}""", Game.Host.Preferences.GetString("GAMEMODE_MATCHINGCOUNT_PREFS_me"));
    }

    [Fact]
    public void Only_completed_payments_count_and_they_tell_what_was_bought()
    {
        // The purchase travels as JSON inside the transaction, behind a prefix that ends in a
        // colon, and has to be found there again.
        var payload = JsonSerializer.Serialize(new PayloadContainer(PaymentData.Create("me", "Me", 7, "gems")!.PayloadValue));
        var paid = new QDPGuxBillingTransaction { state = QDPGuxBillingTransaction.State.PaymentCompleted, servicePayload = "id:" + payload };
        // The failed transaction is left out. The one with the broken payload was paid, so it
        // still yields a result, but with an empty payload.
        DataManager.Billing.ServerData.Restore.Value = [paid with { state = QDPGuxBillingTransaction.State.Failed }, paid, paid with { servicePayload = "{" }];
        Assert.Equal([new(7, "gems"), new()], DataManager.Billing.CustomData.PaymentResults.Value.Select(result => result.Payload));
    }

    [Fact]
    public void The_place_in_the_login_queue_never_rises()
    {
        var shown = Listen(DataManager.Version.ServerData.RemainWaitingCount);
        // The rise to 150 is shown as 120, the lowest count so far, and is still published. A
        // reply without a count ends the queue at 0.
        SCTryLoginWithTicket[] replies = [new() { waiting_count = 120 }, new() { waiting_count = 150 }, new() { waiting_count = 90 }, new()];
        foreach (var reply in replies)
            DataManager.Version.ServerData.TryLoginWithTicket.Value = reply;
        Assert.Equal([120, 120, 90, 0], shown.Select(queue => queue.WaitingCount));
    }

    private static PbQuestEntry Quest(int id, int counter, bool isDone = false) => new() { quest_id = id, counter = counter, completed = isDone };
}
