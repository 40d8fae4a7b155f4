using Kiv.Server.Matchmaking;
using Kiv.Tables.Economy.Passes;
using Kiv.Tables.Economy.Quests;
using static Kiv.Protocol.TimedEventType;

namespace Kiv.Server.Tests;

public sealed class EventTests : ServerTest
{
    private const int Bounty = 2201;

    /// <summary>What three ordinary matches and a visit to the shop come to.</summary>
    private static readonly (EQuestType Type, int Amount)[] DeedsOfADay =
    [
        (EQuestType.kJoinMatchWithChar, 3), (EQuestType.kWinningMatch, 1), (EQuestType.kKillEnemy, 3), (EQuestType.kCaptureEnemyInMatch, 5),
        (EQuestType.kDestroyBlock, 20), (EQuestType.kUseNormalSkill, 3), (EQuestType.kUseSuperSkill, 2), (EQuestType.kAcquisitionVirir, 200),
        (EQuestType.kUseVirir, 100),
    ];

    public EventTests() => World.Server.Options.HoldsEvents = true;

    [Fact]
    public void Three_matches_a_day_do_every_daily_quest_and_finish_the_pass_and_nothing_pays_twice()
    {
        var ann = World.AddPlayer("Ann", account => account.AtLevel(10));
        World.MoveClock(TimeSpan.FromSeconds(With(ann, account => account.Call.Calendar.PassSeason.End - account.Call.Now) + 3600));
        var (ranks, claims) = (new Dictionary<int, int>(), new HashSet<(int Event, int Day)>());
        for (var day = 0; day < 120; day++, World.MoveClock(TimeSpan.FromDays(1)))
        {
            World.Server.Run(call => Array.ForEach(DeedsOfADay, deed => call.Find(ann.OpenId)!.Report(deed.Type, deed.Amount)));
            var quests = ann.Succeed<SCShowQuest>(new CSShowQuest()).daily_quest.daily_quests;
            Assert.Equal(6, quests.Count(quest => quest is { completed: true, rewarded: false }));
            foreach (var quest in quests)
            {
                var request = new CSGetQuestReward { quest_id = quest.quest_id };
                Assert.Equal(quest.is_premium_quest ? EC_QUEST_ONLY_PREMIUM_STATUS : EC_OK, ann.Ask<SCGetQuestReward>(request).result);
                Assert.NotEqual(EC_OK, ann.Ask<SCGetQuestReward>(request).result);
            }
            foreach (var type in (TimedEventType[])[TET_ATTEND_CUMULATIVE, TET_ATTEND_CONSECUTIVE, TET_HOTTIME_QUEST])
                ClaimEvents(ann, type, claims);
            var pass = ann.Succeed<SCShowBubblePass>(new CSShowBubblePass()).bubble_pass_info;
            Assert.Equal(ranks[pass.season] = pass.grade, pass.last_normal_complete);
            ann.Inbox.Clear();
        }
        Assert.Equal(2, ranks.Count);
        Assert.Equal(RewardBubblePassTable.Get()!.GetMaxGrade(), ranks[ranks.Keys.Min()]);
        Assert.True(claims.Count > 120);
    }

    [Fact]
    public void Premium_pays_the_ranks_that_lie_behind_and_is_sold_once()
    {
        var ann = World.AddPlayer("Ann", account => account.AtLevel(10).With(EMoneyType.kDiamond.ToItemID(), 5000));
        Assert.Equal(EC_WRONG_ARGUMENT, ann.Ask<SCBuyBubblePoint>(new CSBuyBubblePoint { count = -5 }).result);
        Assert.Equal(EC_BUBBLE_POINT_OVER, ann.Ask<SCBuyBubblePoint>(new CSBuyBubblePoint { count = int.MaxValue }).result);
        var rank = ann.Succeed<SCBuyBubblePoint>(new CSBuyBubblePoint { count = 250 }).bubble_pass_info.grade;
        var request = new CSBuyPremiumBubblePass { type = BubblePassStatus.BUBBLE_PASS_PREMIUM };
        Assert.Equal(Enumerable.Range(1, rank), ann.Succeed<SCBuyPremiumBubblePass>(request).bubble_pass_reward.complete_premium);
        Assert.Equal(EC_INVALID_UPGRADE_BUBBLE_PASS, ann.Ask<SCBuyPremiumBubblePass>(request).result);
    }

    [Fact]
    public void A_room_has_the_boost_in_its_hours_and_the_free_pass_on_its_days()
    {
        var (boosted, free) = (0, 0);
        for (var hour = 0; hour < 7 * 24; hour++, World.MoveClock(TimeSpan.FromHours(1)))
        {
            if (World.Server.Run(call => call.Calendar.LocalNow.Hour) is not (18 or 19 or 22))
                continue;
            var ann = World.AddPlayer($"Ann{hour}");
            World.Server.Run(call => call.Raise(new MatchFound(Bounty, [new(ann.OpenId, 0)], 0)));
            var buffs = ann.Take<SCMatchRoomJoined>().hottime_buff_info;
            (boosted, free) = (boosted + (buffs?.booster.Count > 0 ? 1 : 0), free + (buffs?.free_pass.Count > 0 ? 1 : 0));
        }
        Assert.Equal((7, 2 * 3), (boosted, free));
    }

    private static void ClaimEvents(ProtocolClient player, TimedEventType type, HashSet<(int Event, int Day)> claims)
    {
        foreach (var info in player.Succeed<SCTimedEventShow>(new CSTimedEventShow { timed_event_type = type }).event_reward_infos)
        {
            var request = new CSTimedEventReward { timed_event_type = type, event_id = info.event_id };
            if (player.Ask<SCTimedEventReward>(request).result != EC_OK)
                continue;
            Assert.True(claims.Add((info.event_id, info.available_rewards.IndexOf(true))));
            Assert.NotEqual(EC_OK, player.Ask<SCTimedEventReward>(request).result);
        }
    }
}
