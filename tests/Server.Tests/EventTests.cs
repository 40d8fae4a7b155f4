/*
 * Checks what the server pays out over time: time rewards, daily quests, the pass and its boxes,
 * attendance calendars, comebacks, refills and mails. A test adds a player to World, sends
 * requests through that player's client, moves the clock and compares the replies with numbers or
 * with rows of the served tables. Where a test needs a state that would take long to play for, it
 * writes it into the account, through With or through a call run on the server. Much of this work
 * happens when a player logs in or asks for a list, so a test has to move the clock first and then
 * log in or ask. Several tests log in twice after the same move, which proves that a reward is not
 * sent again.
 */
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Economy.Passes;
using Kiv.Tables.Economy.Quests;
using Kiv.Tables.Economy.Rankings;
using Kiv.Tables.Economy.Rewards;
using Kiv.Tables.Items;
using Kiv.Tables.Texts;
using static Kiv.Protocol.TimedEventType;

namespace Kiv.Server.Tests;

public sealed class EventTests : ServerTest
{
    private const int Bounty = 2201;

    /// <summary>
    /// xUnit makes a new instance for each test case, so this runs before the test adds its first
    /// player.
    /// </summary>
    public EventTests() => World.Server.Options.HoldsEvents = true;

    /// <summary>
    /// The amounts fit 30 coins for each full hour, with the rest carried over: 1.5 hours pay 30
    /// and leave half an hour, the next 1.5 make two hours and pay 60, then 5.5 pay 150. After 100
    /// hours the pay stops at 240, which is eight hours' worth.
    /// </summary>
    [Fact]
    public void The_time_reward_piles_up_to_its_limit_and_pays_once()
    {
        var ann = World.AddPlayer("Ann", account => account.AtLevel(12));
        Assert.Equal(EC_EVENT_NOT_REWARD, ann.Ask<SCGetTimeReward>(new CSGetTimeReward()).result);
        foreach (var (hours, coins, items) in new[] { (1.5, 30, 0), (1.5, 60, 0), (5.5, 150, 1), (100, 240, 1) })
        {
            World.MoveClock(TimeSpan.FromHours(hours));
            var shown = ann.Succeed<SCShowTimeReward>(new CSShowTimeReward()).reward_info;
            // A second entry appears only after the longer waits. A missing one counts as 0 here,
            // so the same comparison serves all four steps.
            Assert.Equal((coins, items), (shown[0].amount, shown.ElementAtOrDefault(1)?.amount ?? 0));
            var taken = ann.Succeed<SCGetTimeReward>(new CSGetTimeReward());
            // The claim must pay just what was shown, entry by entry and in the same order.
            Assert.Equal(shown.Select(entry => entry.amount), taken.rewards.Select(added => added.item.count_delta));
            Assert.Equal(EC_EVENT_NOT_REWARD, ann.Ask<SCGetTimeReward>(new CSGetTimeReward()).result);
        }
        // With the clock set back, the time since the last claim is negative. The list must then
        // be empty and hold no negative amounts.
        World.MoveClock(TimeSpan.FromHours(-50));
        Assert.Empty(ann.Succeed<SCShowTimeReward>(new CSShowTimeReward()).reward_info);
    }

    [Fact]
    public void A_launcher_hears_of_the_events_of_the_week_to_come()
    {
        var now = SteppedServer.FirstDay.ToUnixTimeSeconds();
        var version = new CSVersion { protocol_version = (int)KivProtocolVersion.KIV_PROTOCOL_VERSION, os = OSType.OT_EDITOR };
        var pushes = World.Connect().Succeed<SCVersion>(version).pushs;
        // The messages are sorted before the comparison, so the server may send them in any order.
        Assert.Equal(["EVENT:MSG_NOTICE_FREE", "EVENT:MSG_NOTICE_POINTS", "EVENT:MSG_NOTICE_WEEK"], pushes.Select(push => push.msg).Order());
        // The values are Unix seconds. An event that starts right now is out of range, and one
        // that starts exactly seven days from now is still in.
        Assert.All(pushes, push => Assert.InRange(push.value, now + 1, now + 7 * 24 * 60 * 60));
    }

    [Fact]
    public void A_win_counts_for_no_event_when_the_table_has_none()
    {
        var ann = World.AddPlayer("Ann", account => account.AtLevel(50));
        // The table is emptied after Ann was added, so the win below is reported while the server
        // has no season event at all. The report must not throw, and the client then sees event 0.
        World.Server.Service<ServedTables>().Replace<SeasonEventTable>("[]");
        World.Server.Run(call => call.Find(ann.OpenId)!.Report(EQuestType.kWinningMatch));
        Assert.Equal(0, ann.Succeed<SCSeasonEventInfo>(new CSSeasonEventInfo()).current_event_id);
        Assert.Equal(EC_SEASON_EVENT_NOT_QUALIFIED, ann.Ask<SCSeasonEventReward>(new CSSeasonEventReward()).result);
    }

    /// <summary>
    /// The keeper's level tells the regions apart: BR gives 3 and KR gives 1. A text that is not
    /// JSON and a missing text both end at the same level as KR, and neither may make the login
    /// fail.
    /// </summary>
    [Theory]
    [InlineData("""{"Country": "KR"}""", 1)]
    [InlineData("""{"Country": "BR"}""", 3)]
    [InlineData("no description", 1)]
    [InlineData(null, 1)]
    public void A_keeper_of_the_island_comes_from_the_region_of_the_players_device(string? device, int level)
    {
        // The account is put on land 1002 with the entry into a stage as its next action, so that
        // entering the land leads straight into a room.
        var ann = World.AddPlayer("Ann", static account =>
            (account.AtLevel(14).Get<TreasureIsland>().LandId, account.Get<TreasureIsland>().NextAction) = (1002, TreasureActionType.TIAT_ENTER_STAGE));
        // Ann logs in a second time, because the device description travels in the login request
        // and has to be there before the land is entered.
        var login = ProtocolClient.LoginOf(ann.OpenId);
        login.properties = device;
        ann.Succeed<SCLogin>(login);
        ann.Succeed<SCTreasureIslandEnterLand>(new CSTreasureIslandEnterLand());
        // The room holds Ann and one other user, the keeper. Single fails if there are more or
        // none.
        Assert.Equal(level, ann.Take<SCMatchRoomJoined>().users.Single(static user => user.nickname != "Ann").user_level);
    }

    [Fact]
    public void A_minigame_keeps_the_best_score_of_games_that_were_started()
    {
        var ann = World.AddPlayer("Ann");
        foreach (var (score, best) in new[] { (30, 30), (10, 30), (45, 45) })
        {
            // In the first round no game was ever started, and in the later ones the last game is
            // already finished. Both times the score of 99 must be refused, and it would show up
            // in the best score below if it were kept.
            Assert.Equal(EC_WRONG_ARGUMENT, ann.Ask<SCFinishMiniGame>(new CSFinishMiniGame { score = 99 }).result);
            ann.Succeed<SCStartMiniGame>(new CSStartMiniGame());
            Assert.Equal(PlayerStatus.PS_MINI_GAME_PLAY, World.Server.Run(call => call.Find(ann.OpenId)!.Status()));
            // A lower score leaves the record alone: after 30, a game with 10 still answers 30,
            // and 45 then replaces it.
            Assert.Equal(best, ann.Succeed<SCFinishMiniGame>(new CSFinishMiniGame { score = score }).top_record);
        }
        Assert.Equal(PlayerStatus.PS_CONNECTED, World.Server.Run(call => call.Find(ann.OpenId)!.Status()));
        Assert.Equal(45, ann.Login(ann.OpenId).mini_game_top_record);
        // A week later the record starts from 0 again, and the reply to the start of a game
        // already shows that.
        World.MoveClock(TimeSpan.FromDays(7));
        Assert.Equal(0, ann.Succeed<SCStartMiniGame>(new CSStartMiniGame()).top_record);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(10)]
    public void Each_day_has_other_quests(int level)
    {
        var ann = World.AddPlayer("Ann", account => account.AtLevel(level));
        HashSet<int> before = [];
        // The clock moves in the loop header, after the checks of a day, so day 0 is the day on
        // which Ann was added.
        for (var day = 0; day < 20; day++, World.MoveClock(TimeSpan.FromDays(1)))
        {
            ann.Login(ann.OpenId);
            HashSet<int> today = [.. ann.Succeed<SCShowQuest>(new CSShowQuest()).daily_quest.daily_quests.Select(static quest => quest.quest_id)];
            // A set drops duplicates, so a count of 6 also proves that no quest comes twice on one
            // day.
            Assert.Equal(6, today.Count);
            // SetEquals ignores order, so the same six quests in another order fail, too. Only
            // neighbouring days are compared, and a set may return later. On day 0 the set before
            // is empty and can't match.
            Assert.False(today.SetEquals(before), $"day {day} has the same quests as the day before");
            before = today;
        }
    }

    [Fact]
    public void Quests_claimed_before_the_level_of_the_pass_count_for_it_once_it_opens()
    {
        var ann = World.AddPlayer("Ann");
        // This quest is completed without any action beyond arriving, so it can be claimed while
        // Ann is still below the level of the pass.
        var login = ann.Succeed<SCShowQuest>(new CSShowQuest()).daily_quest.daily_quests.First(static quest => quest.completed);
        ann.Succeed<SCGetQuestReward>(new CSGetQuestReward { quest_id = login.quest_id });
        foreach (var (level, points) in new[] { (2, 0), (3, 10), (4, 10), (11, 10) })
        {
            // Grants just the experience that is missing: the total that the table asks for at
            // this level, less what Ann has. Rows start at index 0, so level 2 reads Rows[1].
            With(ann, account => account.Inventory.Grant(EMoneyType.kExp.ToItemID(),
                UserExpTable.Get()!.Rows[level - 1].AccrueExp - account.Inventory.Count(EMoneyType.kExp)));
            // At level 2 the pass still shows 0 points. At level 3 the 10 points of the earlier
            // claim appear, and levels 4 and 11 must not add them again.
            Assert.Equal((level, points), (With(ann, static account => account.Profile.Level),
                ann.Succeed<SCShowBubblePass>(new CSShowBubblePass()).bubble_pass_info.exp));
        }
    }

    /// <summary>
    /// The cases cover the next day without premium, and with premium a gap of more than a week and
    /// one as long as a whole season of the pass.
    /// </summary>
    [Theory]
    [InlineData(1, false)]
    [InlineData(8, true)]
    [InlineData(Calendar.PassDays, true)]
    public void Rewards_of_daily_quests_that_nobody_claimed_come_once_by_mail(int days, bool isPremium)
    {
        var ann = World.AddPlayer("Ann", static account => account.AtLevel(10));
        if (isPremium)
            With(ann, static account => SeasonPass.Of(account).Status = BubblePassStatus.BUBBLE_PASS_PREMIUM);
        var quests = ann.Succeed<SCShowQuest>(new CSShowQuest()).daily_quest.daily_quests;
        // TrueForAll serves as a loop here. The assignment yields 1000, which is above 0, so it
        // goes on to the last quest and sets each counter high enough to finish it.
        With(ann, account => quests.TrueForAll(quest => (account.Get<DailyQuests>().Counters[quest.quest_id] = 1000) > 0));
        var claimed = new CSGetQuestReward { quest_id = quests[0].quest_id };
        ann.Succeed<SCGetQuestReward>(claimed);
        // The mail should cover what was finished but not claimed: the first quest was claimed,
        // and premium quests count only for a premium player. The order of the quests is kept,
        // because the lines of the mail follow it.
        var earned = quests.Skip(1).Where(quest => isPremium || !quest.is_premium_quest).Select(quest => QuestsTable.GetTableRow(quest.quest_id)!).ToList();

        World.MoveClock(TimeSpan.FromDays(days));
        // A claim from a client that still shows the old quests comes too late, or belongs to a new quest that isn't done yet.
        Assert.NotEqual(EC_OK, ann.Ask<SCGetQuestReward>(new CSGetQuestReward { quest_id = earned[^1].ID }).result);
        ann.Login(ann.OpenId);
        ann.Succeed<SCShowQuest>(new CSShowQuest());
        // Both the login and the quest list come before this, and there must still be only one
        // mail.
        var mail = Assert.Single(ann.Succeed<SCMailList>(new CSMailList()).mails, IsLateReward);
        // The body has one line per quest in quest order, each with the quest's count in place of
        // {0}.
        Assert.Equal(earned.Select(static row => I18N.Get(row.I18NKey, I18N.Localization.kEnglish).Replace("{0}", $"{row.Count}")), mail.body.Split('\n'));
        // The mail adds up equal items. Two quests that pay 10 and 20 of one item must appear as a
        // single entry of 30, so the expected rewards are grouped and summed first. Both sides are
        // sorted, as the order of the items doesn't matter.
        Assert.Equal(earned.SelectMany(row => row.GetRewards().Concat(isPremium ? row.GetPremiumRewards() : [])).GroupBy(static item => item.ItemID)
            .Select(static same => (same.Key, (long)same.Sum(static item => item.Count))).Order(),
            mail.item_list.Select(static item => (item.item_id, (long)item.count_delta)).Order());

        // On the day before, Ann did nothing but come, so the new mail names just that quest. The
        // first mail must still be there once, unchanged and in front.
        World.MoveClock(TimeSpan.FromDays(1));
        ann.Login(ann.OpenId);
        ann.Succeed<SCShowQuest>(new CSShowQuest());
        Assert.Equal([mail.body, "Come and play today"], ann.Succeed<SCMailList>(new CSMailList()).mails.Where(IsLateReward).Select(static mail => mail.body));

        // Receiving all mails at once must take the reward mails out of the box, so that they
        // can't be claimed again.
        var receive = new CSMailReceive { mailbox_type = MailboxType.MBT_SYSTEM };
        receive.mail_id_list.AddRange(ann.Succeed<SCMailList>(new CSMailList()).mails.Select(static mail => mail.mail_id));
        ann.Succeed<SCMailReceive>(receive);
        Assert.DoesNotContain(ann.Succeed<SCMailList>(new CSMailList()).mails, IsLateReward);

        static bool IsLateReward(PbMail mail) => mail.subject == "MAILBOX:MSG_UNCLAIMED_REWARDS";
    }

    [Fact]
    public void Boxes_that_nobody_opened_in_a_season_come_by_mail()
    {
        var ann = World.AddPlayer("Ann");
        // Both values are written directly: the points that fill the daily boxes, and the surplus
        // of the pass. Each leads to a mail of its own below.
        With(ann, static account => (SeasonPass.Of(account).QuestPoints, SeasonPass.Of(account).Surplus) = (100, 250));
        // The box at index 0 is opened in time, so the mail may only bring what the box in Rows[1]
        // holds.
        ann.Succeed<SCGetQuestPointReward>(new CSGetQuestPointReward { reward_index = 0 });
        World.MoveClock(TimeSpan.FromDays(Calendar.PassDays));
        // The second login happens at the same moment as the first and must not add another copy
        // of either mail.
        for (var login = 0; login < 2; login++)
        {
            ann.Login(ann.OpenId);
            var mail = Assert.Single(ann.Succeed<SCMailList>(new CSMailList()).mails, static mail => mail.body == "QUEST:WORD_DAILY");
            Assert.Equal(RewardQuestBoxTable.Get()!.Rows[1].GetRewards().Select(static item => (item.ItemID, (long)item.Count)),
                mail.item_list.Select(static item => (item.item_id, (long)item.count_delta)));
            Assert.Single(ann.Succeed<SCMailList>(new CSMailList()).mails, static mail => mail.body == "UNLOCK:NAME_PASS");
        }
    }

    [Fact]
    public void Finished_challenges_that_nobody_claimed_come_once_by_mail()
    {
        var ann = World.AddPlayer("Ann", static account => account.AtLevel(10));
        var earned = With(ann, static account =>
        {
            // Takes the quests of the one running event with this title as pairs of id and quest.
            // Their place in the list decides below what Ann has done with each.
            var week = EventRun.For(account).Single(static run => run.Row.Title == "EVENT:TITLE_WEEK").Quests.ToList();
            // One was claimed, and one isn't finished.
            foreach (var (place, (id, quest)) in week.Index())
                account.Get<EventProgress>().ByEventId[id] = new() { Count = place == 1 ? quest.Count - 1 : quest.Count, Claimed = place == 0 ? [0] : [] };
            // Only the quests from the third on are both finished and unclaimed, so only their
            // rewards may come.
            return week.Skip(2).SelectMany(static part => part.Quest.GetRewards()).ToList();
        });
        ann.Login(ann.OpenId);
        // While the event runs, Ann can still claim them herself, so no mail may come yet.
        Assert.DoesNotContain(ann.Succeed<SCMailList>(new CSMailList()).mails, static mail => mail.body == "EVENT:TITLE_WEEK");
        World.MoveClock(TimeSpan.FromDays(7));
        for (var login = 0; login < 2; login++)
        {
            ann.Login(ann.OpenId);
            // Compares the total of all counts, so it makes no difference whether the mail joins
            // equal items.
            Assert.Equal(earned.Sum(static item => (long)item.Count),
                Assert.Single(ann.Succeed<SCMailList>(new CSMailList()).mails, static mail => mail.body == "EVENT:TITLE_WEEK")
                    .item_list.Sum(static item => (long)item.count_delta));
        }
    }

    [Fact]
    public void After_a_lent_super_skill_the_one_used_before_comes_back()
    {
        const int piece = 130003, mine = 1103011;
        var ann = World.AddPlayer("Ann", static account =>
        {
            account.AtLevel(20).Inventory.Edit(piece).Grade = 1;
            account.Get<Loadout>().SuperSkill = mine;
        });
        // Looks for a skill that a rotation event lends and that Ann doesn't have herself. With
        // one of her own, the test would not show that a lent skill is accepted.
        var lent = World.Server.Run(call => EventRun.All(call).Where(static run => run.Type == TET_ROTATION_SKILL).SelectMany(static run => run.Skills)
            .First(skill => !call.Find(ann.OpenId)!.SuperSkillLevels().ContainsKey(skill)));
        var skills = new PbSkill { super_skill = lent, skills = { 0, 0 } };
        Assert.Equal(lent, ann.Succeed<SCSkillUpdate>(new CSSkillUpdate { skills = skills }).skills.super_skill);
        // The clock hasn't moved, so the reset itself must bring back the skill that the loadout
        // had before the lent one.
        ann.Send(new CSResetExpiredSkill());
        Assert.Equal(mine, ann.Take<SCResetExpiredSkill>().skills.super_skill);
    }

    [Fact]
    public void Days_of_a_calendar_that_ended_before_its_level_come_once_by_mail()
    {
        // Moves to one hour after the end of the current 28 days. The three visits that follow
        // then lie in one fresh calendar, wherever in the old one the world began.
        World.MoveClock(TimeSpan.FromSeconds(World.Server.Run(static call => call.Calendar.Days(28).End - call.Now) + 3600));
        var ann = World.AddPlayer("Ann");
        for (var day = 0; day < 3; day++, World.MoveClock(TimeSpan.FromDays(1)))
        {
            ann.Login(ann.OpenId);
            var month = Assert.Single(ann.Succeed<SCTimedEventShow>(new CSTimedEventShow { timed_event_type = TET_ATTEND_CUMULATIVE }).event_reward_infos);
            // Ann sees the calendar but can't claim from it at her level. Her visits must be
            // counted all the same.
            Assert.Equal(EC_EVENT_NOT_ACTIVE, ann.Ask<SCTimedEventReward>(
                new CSTimedEventReward { timed_event_type = TET_ATTEND_CUMULATIVE, event_id = month.event_id }).result);
        }
        Assert.DoesNotContain(ann.Succeed<SCMailList>(new CSMailList()).mails, static mail => mail.body == "EVENT:TITLE_MONTH");
        // Now the calendar in which she came three times is over, and what she could not claim is
        // due.
        World.MoveClock(TimeSpan.FromDays(28));
        for (var login = 0; login < 2; login++)
        {
            ann.Login(ann.OpenId);
            // Three visits earn the first three days of pattern 1. Days with the same item are
            // added up, in the order in which the items first appear.
            Assert.Equal(RewardPatternAttendanceTable.Get()!.GetDays(1, 3).GroupBy(static day => day.ItemID, static day => (long)day.Count)
                    .Select(static same => (same.Key, same.Sum())),
                Assert.Single(ann.Succeed<SCMailList>(new CSMailList()).mails, static mail => mail.body == "EVENT:TITLE_MONTH")
                    .item_list.Select(static item => (item.item_id, (long)item.count_delta)));
        }
    }

    /// <summary>The days on which the player comes, and what the calendar then shows as today. Each visit has a gift.</summary>
    [Theory]
    [InlineData("1 2 3 4 5 6 7 8 9", "1 2 3 4 5 6 7 1 2")]
    [InlineData("1 2 4 5 12 26 27 28 29 59 60", "1 2 1 2 1 1 2 3 4 1 2")]
    [InlineData("13 14 15 16 17 18 19 20", "1 2 3 4 5 6 7 1")]
    [InlineData("26 27 28 29 30 31 32 33", "1 2 3 4 5 6 7 1")]
    public void Days_in_a_row_begin_when_the_player_comes_and_again_after_a_missed_day(string visits, string shown)
    {
        // The visits are numbers of days, counted from the start of the world. The gifts of
        // pattern 3 repeat after seven days, so an eighth day in a row shows 1 again.
        var (date, pattern, today) = (0, RewardPatternAttendanceTable.Get()!.GetDays(3, 7), new List<int>());
        ProtocolClient? ann = null;
        foreach (var visit in visits.Split(' ').Select(int.Parse))
        {
            // Moves only by the difference: after visit 2, visit 4 moves two days. That leaves day
            // 3 out, and the count begins again at 1.
            World.MoveClock(TimeSpan.FromDays(visit - date));
            date = visit;
            // The player is added at the first visit and not before. A first visit on day 13 or 26
            // must therefore show day 1.
            ann ??= World.AddPlayer("Ann");
            ann.Login(ann.OpenId);
            var streak = Assert.Single(ann.Succeed<SCTimedEventShow>(new CSTimedEventShow { timed_event_type = TET_ATTEND_CONSECUTIVE }).event_reward_infos);
            today.Add(streak.today_index + 1);
            // The list ends with today, and only today can be claimed, since the test claims at
            // each visit. On the third day, with index 2, it reads false, false, true.
            Assert.Equal([.. Enumerable.Repeat(false, streak.today_index), true], streak.available_rewards);
            var gift = Assert.Single(ann.Succeed<SCTimedEventReward>(
                new CSTimedEventReward { timed_event_type = TET_ATTEND_CONSECUTIVE, event_id = streak.event_id }).rewards).item;
            Assert.Equal((pattern[streak.today_index].ItemID, pattern[streak.today_index].Count), (gift.item_id, gift.count_delta));
        }
        Assert.Equal(shown, string.Join(' ', today));
    }

    [Fact]
    public void Who_comes_back_again_gets_coins_in_place_of_the_hat_that_they_have()
    {
        var ann = World.AddPlayer("Ann");
        // In the first round Ann gets the hat, 120003, with a count change of 0. In the second she
        // already has it and gets 500 coins.
        foreach (var (item, count) in new[] { (120003, 0), (EMoneyType.kVirir.ToItemID(), 500) })
        {
            // Twenty days of absence start the comeback event. The visit on the next day makes its
            // second gift, at index 1, available.
            VisitAfter(days: 20);
            var comeback = VisitAfter(days: 1).Single(static info => info.target_user == EventTargetUser.ETU_COMEBACK);
            var shown = ann.Succeed<SCTimedEventData>(new CSTimedEventData()).attend_event_datas.Single(data => data.event_id == comeback.event_id);
            // Without an override the count is 0, which is also the change expected for the hat.
            // One number per round therefore covers both checks.
            Assert.Equal(count, shown.override_rewards.Find(static other => other.reward_index == 1)?.reward_count ?? 0);
            var gift = Assert.Single(ann.Succeed<SCTimedEventReward>(
                new CSTimedEventReward { timed_event_type = TET_ATTEND_CUMULATIVE, event_id = comeback.event_id, reward_index = 1 }).rewards).item;
            Assert.Equal((item, count), (gift.item_id, gift.count_delta));
        }

        // The third time, nobody claims anything, and the gifts come by mail.
        VisitAfter(days: 20);
        // This visit earns the second gift again and leaves it unclaimed. The next twenty days end
        // the event, and the mail must then not bring a second hat.
        VisitAfter(days: 1);
        VisitAfter(days: 20);
        Assert.DoesNotContain(ann.Succeed<SCMailList>(new CSMailList()).mails.SelectMany(static mail => mail.item_list), static item => item.item_id == 120003);

        List<PbTimedEventInfo> VisitAfter(int days)
        {
            World.MoveClock(TimeSpan.FromDays(days));
            ann.Login(ann.OpenId);
            return ann.Succeed<SCTimedEventShow>(new CSTimedEventShow { timed_event_type = TET_ATTEND_CUMULATIVE }).event_reward_infos;
        }
    }

    [Fact]
    public void A_player_who_restarts_the_game_after_weeks_online_was_not_away()
    {
        var ann = World.AddPlayer("Ann");
        World.MoveClock(TimeSpan.FromDays(20));
        // Ann's first connection stays open during the twenty days, and the login comes over a new
        // one. VisitAfter logs in over the player's own connection, and there the same gap counts
        // as a comeback.
        World.Connect().Login(ann.OpenId);
        Assert.Equal(0, With(ann, static account => account.Get<EventProgress>().CameBackAt));
    }

    [Fact]
    public void One_mail_names_the_clothes_and_frames_whose_days_are_over()
    {
        // Both items are given with an amount of 60, which has run out when the clock has moved by
        // a day.
        var ann = World.AddPlayer("Ann", static account => account.With(120003, 60).With(7000006, 60));
        World.MoveClock(TimeSpan.FromDays(1));
        for (var login = 0; login < 2; login++)
        {
            ann.Login(ann.OpenId);
            // Both names stand in one body, a line each, and the second login must not send the
            // mail again.
            Assert.Equal("Beanie\nFizzy frame",
                Assert.Single(ann.Succeed<SCMailList>(new CSMailList()).mails, static mail => mail.subject == "MAILBOX:MSG_TIME_OVER").body);
        }
    }

    /// <summary>The first coins of a new day end the old quests. That brings a mail, and mails that have run out are paid at that moment.</summary>
    [Fact]
    public void A_player_hears_the_true_total_when_coins_pay_out_an_old_mail()
    {
        var ann = World.AddPlayer("Ann", static account => account.AtLevel(10));
        With(ann, static account => account.PostMail(MailboxType.MBT_SYSTEM, new(), [new(EMoneyType.kVirir.ToItemID(), 500)]));
        var quests = ann.Succeed<SCShowQuest>(new CSShowQuest()).daily_quest.daily_quests;
        With(ann, account => quests.TrueForAll(quest => (account.Get<DailyQuests>().Counters[quest.quest_id] = 1000) > 0));
        World.MoveClock(TimeSpan.FromDays(40));
        With(ann, static account =>
        {
            // All this runs inside one call on the account, so nothing else can change the coins
            // between the two readings.
            var before = account.Inventory.Virir;
            var told = account.Inventory.Grant(EMoneyType.kVirir.ToItemID(), 10).item.item_count;
            // The old mail pays 500 during the grant of 10. The total that the grant reports must
            // include both, since a total read before that payment would be 500 short.
            Assert.Equal((before + 510, before + 510), (account.Inventory.Virir, told));
            return true;
        });
    }

    [Fact]
    public void A_refill_replaces_the_free_dice_and_keys_and_keeps_those_that_were_bought()
    {
        var ann = World.AddPlayer("Ann", static account => account.AtLevel(14).Rich());
        Assert.Equal((5, 10), Count());
        Use(dice: 5, keys: 10);
        // With the free ones used up, the counts now show only what was bought: 3 and 3.
        ann.Succeed<SCTreasureIslandChargeDice>(new CSTreasureIslandChargeDice { charge_count = 3 });
        ann.Succeed<SCBingoBuyTicket>(new CSBingoBuyTicket { buy_count = 3 });
        Assert.Equal((3, 3), Count());
        World.MoveClock(TimeSpan.FromDays(7));
        // The refill brings 5 dice and 10 keys on top of the 3 bought ones.
        Assert.Equal((8, 13), Count());

        // Of 8 dice 6 are used, and of 13 keys 11. The free ones go first, so 2 bought ones of
        // each remain, and the refill makes 7 and 12.
        Use(dice: 6, keys: 11);
        World.MoveClock(TimeSpan.FromDays(7));
        Assert.Equal((7, 12), Count());
        // A week in which nothing is used must not let the free ones pile up.
        World.MoveClock(TimeSpan.FromDays(7));
        Assert.Equal((7, 12), Count());

        // Those that were given before the first visit stay, too.
        ann = World.AddPlayer("Bob", static account => account.AtLevel(14).With(11010000, 2).With((int)EBingoItemIds.kKey, 2));
        Assert.Equal((7, 12), Count());

        // The last game doesn't end before its season does, so its key comes back.
        Use(dice: 0, keys: 12);
        World.MoveClock(TimeSpan.FromDays(35));
        // All 12 keys were used, so the refill gives 10 and the unfinished game gives 1 back. The
        // dice were not touched and stay at 7.
        Assert.Equal((7, 11), Count());

        (int, int) Count() => (ann.Succeed<SCTreasureIslandEnter>(new CSTreasureIslandEnter()).current_dice_count,
            ann.Succeed<SCBingoInfo>(new CSBingoInfo()).ticket_count);

        // Use and Count both read the variable ann, so after Bob is assigned to it they work for
        // him.
        void Use(int dice, int keys)
        {
            for (; dice > 0; dice--)
            {
                // A roll may lead to some other action, so the next action is set back before each
                // roll.
                With(ann, static account => account.Get<TreasureIsland>().NextAction = TreasureActionType.TIAT_ROLL_DICE);
                ann.Succeed<SCTreasureIslandRollDice>(new CSTreasureIslandRollDice());
            }
            // The count goes down and serves as the index on the board, so each play of a run
            // opens another field.
            for (; keys > 0; keys--)
                ann.Succeed<SCBingoPlay>(new CSBingoPlay { board_index = keys });
        }
    }

    [Fact]
    public void Every_box_of_the_pass_pays_something()
    {
        var ann = World.AddPlayer("Ann", static account => account.AtLevel(14).With(120021).With(121008));
        With(ann, static account => SeasonPass.Of(account).Surplus = 10_000);
        // Points stand at the top of the int range, so opening boxes must also work for an account
        // that can't hold any more of them.
        With(ann, static account => SeasonPass.Of(account).Points = int.MaxValue);
        for (var box = 0; box < 50; box++)
            Assert.All(ann.Succeed<SCOpenBubblePointBox>(new CSOpenBubblePointBox()).rewards, static prize => Assert.True(prize.item.count_delta > 0));
    }

    [Fact]
    public void Mails_that_came_during_a_long_absence_stay_for_a_week()
    {
        var ann = World.AddPlayer("Ann");
        var id = ann.OpenId;
        ann.Send(new CSLogout());
        // Lets the server handle the logout before the clock moves, so that Ann counts as away
        // when the letters come.
        World.Run(1);
        World.MoveClock(TimeSpan.FromDays(1));
        Write("A letter");
        World.MoveClock(TimeSpan.FromDays(34));
        // A new mail doesn't make the old one run out either.
        Write("Another letter");
        // At this login the first letter is 34 days old and the second is new. Both must be shown.
        ann = World.Connect();
        ann.Login(id);
        Assert.Equal(["A letter", "Another letter"], Letters());
        // Eight days after the return the first letter is gone, as its extra week is over. The
        // second is only eight days old and keeps its normal time.
        World.MoveClock(TimeSpan.FromDays(8));
        ann.Login(ann.OpenId);
        Assert.Equal(["Another letter"], Letters());

        void Write(string text) => World.Server.Run(call => call.Find(id)!.PostMail(MailboxType.MBT_SYSTEM, new() { body = text }, []));
        IEnumerable<string> Letters() =>
            ann.Succeed<SCMailList>(new CSMailList()).mails.Select(static mail => mail.body).Where(static body => body.EndsWith("letter"));
    }

    /// <summary>An old mail pays when its owner opens the box. Its points then bring ranks of the pass, which pay gems, too.</summary>
    [Fact]
    public void An_old_mail_tells_the_total_that_is_there_after_all_its_payments()
    {
        var ann = World.AddPlayer("Ann", static account => account.AtLevel(20));
        With(ann, static account => account.PostMail(
            MailboxType.MBT_SYSTEM, new(), [new(EMoneyType.kDiamond.ToItemID(), 50), new((int)EBubblePassIds.kBubblePoint, 1000)]));
        var quests = ann.Succeed<SCShowQuest>(new CSShowQuest()).daily_quest.daily_quests;
        With(ann, account => quests.TrueForAll(quest => (account.Get<DailyQuests>().Counters[quest.quest_id] = 1000) > 0));
        // Long enough to end the season and to let the posted mail run out, so that both are
        // settled in the login and the mail list below.
        World.MoveClock(TimeSpan.FromDays(Calendar.PassDays + 31));
        // Drops earlier pushes, so that the first payment found below belongs to this return.
        ann.Inbox.Clear();
        ann.Login(ann.OpenId);
        ann.Succeed<SCMailList>(new CSMailList());
        World.Run(0.1);
        // The first item is the gems. The points in the same mail raise the rank and bring more
        // gems, so the total told with the first item must already contain those.
        var told = ann.Inbox.OfType<SCExpiredMailReward>().SelectMany(static mail => mail.items).First();
        Assert.Equal(With(ann, static account => account.Inventory.Diamond), told.item.item_count);
    }

    [Fact]
    public void Mails_that_run_out_before_a_new_season_pay_once()
    {
        var ann = World.AddPlayer("Ann", static account => account.AtLevel(20));
        // On each of the four days Ann leaves her quests unclaimed, which fills the box with
        // several mails that run out later.
        for (var day = 0; day < 4; day++)
        {
            ann.Succeed<SCShowQuest>(new CSShowQuest());
            World.MoveClock(TimeSpan.FromDays(1));
            ann.Login(ann.OpenId);
        }
        With(ann, static account => SeasonPass.Of(account).QuestPoints = 100);
        World.MoveClock(TimeSpan.FromDays(Calendar.PassDays));
        ann.Login(ann.OpenId);
        ann.Succeed<SCMailList>(new CSMailList());
        var paid = ann.Inbox.OfType<SCExpiredMailReward>().Select(static mail => mail.mail_id).ToList();
        // Without this check the next one would also pass when nothing was paid at all.
        Assert.NotEmpty(paid);
        // Distinct keeps the order, so the lists are equal only if no mail id was paid twice.
        Assert.Equal(paid.Distinct(), paid);
    }

    [Fact]
    public void Premium_pays_the_ranks_that_lie_behind_and_is_sold_once()
    {
        var ann = World.AddPlayer("Ann", account => account.AtLevel(10).With(EMoneyType.kDiamond.ToItemID(), 500).With(EMoneyType.kVirir.ToItemID(), 2500));
        // A negative count must be refused before any price is worked out, and a huge one must end
        // in its own error without an overflow.
        Assert.Equal(EC_WRONG_ARGUMENT, ann.Ask<SCBuyBubblePoint>(new CSBuyBubblePoint { count = -5 }).result);
        Assert.Equal(EC_BUBBLE_POINT_OVER, ann.Ask<SCBuyBubblePoint>(new CSBuyBubblePoint { count = int.MaxValue }).result);
        var rank = ann.Succeed<SCBuyBubblePoint>(new CSBuyBubblePoint { count = 250 }).bubble_pass_info.grade;
        var request = new CSBuyPremiumBubblePass { type = BubblePassStatus.BUBBLE_PASS_PREMIUM };
        // Buying premium completes the premium side of all ranks from 1 up to the one already
        // reached.
        Assert.Equal(Enumerable.Range(1, rank), ann.Succeed<SCBuyPremiumBubblePass>(request).bubble_pass_reward.complete_premium);
        Assert.Equal(EC_INVALID_UPGRADE_BUBBLE_PASS, ann.Ask<SCBuyPremiumBubblePass>(request).result);
    }

    /// <summary>
    /// Ann has 250 points. At 10 per rank that is far beyond the table, so she stops at its last
    /// rank, 3. At 100 per rank two full steps above rank 1 make 3, and the ranks are found by
    /// Grade, as the IDs start at 101. Without the setting she stays at rank 1.
    /// </summary>
    [Theory]
    [InlineData("""[{"ID":"NeedBubblePoint","IntValue":10}]""", """[{"ID":1,"Grade":1},{"ID":2,"Grade":2},{"ID":3,"Grade":3}]""", 3)]
    [InlineData("""[{"ID":"NeedBubblePoint","IntValue":100}]""", """[{"ID":101,"Grade":1},{"ID":102,"Grade":2},{"ID":103,"Grade":3}]""", 3)]
    [InlineData("[]", """[{"ID":1,"Grade":1},{"ID":2,"Grade":2}]""", 1)]
    public void Players_can_log_in_after_the_host_has_changed_the_pass(string settings, string ranks, int rank)
    {
        var ann = World.AddPlayer("Ann", static account => account.AtLevel(10));
        With(ann, static account => SeasonPass.Of(account).Points = 250);
        var tables = World.Server.Service<ServedTables>();
        tables.Replace<ConfigBubblePassTable>(settings);
        tables.Replace<RewardBubblePassTable>(ranks);
        ann.Login(ann.OpenId);
        Assert.Equal(rank, ann.Succeed<SCShowBubblePass>(new CSShowBubblePass()).bubble_pass_info.grade);
        // The one-byte hash can't match the file, so the server has to report that the replaced
        // table is new to the client.
        var asked = new CSCheckFile { filename = tables.Get<ConfigBubblePassTable>().GetServerFileName(), file_hash = [1] };
        Assert.Equal(EC_FILE_UPDATED, ann.Ask<SCCheckFile>(asked).result);
    }

    [Fact]
    public void A_room_has_the_boost_in_its_hours_and_the_free_pass_on_its_days()
    {
        var (boosted, free) = (0, 0);
        for (var hour = 0; hour < 7 * 24; hour++, World.MoveClock(TimeSpan.FromHours(1)))
        {
            // The clock moves in the loop header, so skipped hours still pass. Three hours a day
            // remain, which makes 21 rooms in the week.
            if (World.Server.Run(call => call.Calendar.LocalNow.Hour) is not (18 or 19 or 22))
                continue;
            var ann = World.AddPlayer($"Ann{hour}");
            // Raises the found match directly, so no search is needed. A new player for each hour
            // keeps earlier rooms out of the way.
            World.Server.Run(call => call.Raise(new MatchFound(Bounty, [new(ann.OpenId, 0)], 0)));
            var buffs = ann.Take<SCMatchRoomJoined>().hottime_buff_info;
            (boosted, free) = (boosted + (buffs?.booster.Count > 0 ? 1 : 0), free + (buffs?.free_pass.Count > 0 ? 1 : 0));
        }
        // The boost shows in 7 of the 21 rooms, which fits one checked hour a day. The free pass
        // shows in 6, which fits two days with all three hours. A room without buff info counts as
        // 0 for both.
        Assert.Equal((7, 2 * 3), (boosted, free));
    }
}
