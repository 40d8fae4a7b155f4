using Kiv.Simulation.Referee;
using Kiv.Tables.Economy.Passes;
using Kiv.Tables.Economy.Quests;
using static Kiv.Protocol.TimedEventType;

namespace Kiv.Server.Tests;

/// <summary>An account plays three matches a day for 120 days. A computer player of medium strength moves for it.</summary>
public sealed class DailyPlayerTests : ServerTest
{
    private const int Days = 120, MatchesADay = 3, Bounty = 2201;

    private static readonly AIPattern Middling = new(Type: 1, Time: 0, Level: 3);

    private List<MatchEnded> Played => World.Server.Service<Outcomes>();

    /// <param name="matchesPlayed">How many matches are really played. The later ones reuse their results,
    /// since playing them all takes minutes.</param>
    [Theory]
    [InlineData(31)]
    [InlineData(Days * MatchesADay, Explicit = true)]
    public void Three_matches_a_day_do_the_daily_quests_and_finish_the_pass_and_nothing_pays_twice(int matchesPlayed)
    {
        World.Server.Options.HoldsEvents = true;
        var ann = World.AddPlayer("Ann", account => account.AtLevel(10));
        World.MoveClock(TimeSpan.FromSeconds(With(ann, account => account.Call.Calendar.PassSeason.End - account.Call.Now) + 3600));
        var (ranks, claims, quests) = (new Dictionary<int, int>(), new HashSet<(int Event, int Day)>(), new List<PbQuestEntry>());
        for (var day = 0; day < Days; day++, World.MoveClock(TimeSpan.FromDays(1)))
        {
            foreach (var match in Enumerable.Range(day * MatchesADay, MatchesADay))
            {
                if (match < matchesPlayed)
                    Play(ann);
                else
                    World.Server.Run(call => call.Raise(Played[match % matchesPlayed]));
            }
            // The player buys something for some of the day's coins, as in a shop.
            With(ann, account =>
            {
                account.Report(EQuestType.kBuyItem);
                return account.Inventory.Charge(EMoneyType.kVirir, 300);
            });
            quests.AddRange(ClaimQuests(ann));
            foreach (var type in (TimedEventType[])[TET_ATTEND_CUMULATIVE, TET_ATTEND_CONSECUTIVE, TET_HOTTIME_QUEST])
                ClaimEvents(ann, type, claims);
            var pass = ann.Succeed<SCShowBubblePass>(new CSShowBubblePass()).bubble_pass_info;
            Assert.Equal(ranks[pass.season] = pass.grade, pass.last_normal_complete);
            ann.Inbox.Clear();
        }
        Assert.All(Played.Take(matchesPlayed - 1).Zip(Played.Skip(1)), pair => Assert.NotEqual(pair.First.Order.Room.map_id, pair.Second.Order.Room.map_id));
        // A quest may fail on an unlucky day, but each one must succeed on at least a quarter of its days. Premium quests may need more matches.
        Assert.All(quests.Where(quest => !quest.is_premium_quest).GroupBy(quest => quest.quest_id),
            days => Assert.InRange(days.Average(quest => quest.completed ? 1 : 0), 1 / 4.0, 1));
        Assert.Equal(2, ranks.Count);
        Assert.Equal(RewardBubblePassTable.Get()!.GetMaxGrade(), ranks[ranks.Keys.Min()]);
        Assert.True(claims.Count > Days);
        // The records say how often everybody has used their skills.
        Assert.Contains(With(ann, account => account.Get<MatchRecords>().History), past => past.enemy_snapshots.Exists(rival => rival.skill1_use_count > 0));
    }

    [Listener]
    private static void Note(Call call, MatchEnded end) => call.Server.Service<Outcomes>().Add(end);

    private static List<PbQuestEntry> ClaimQuests(ProtocolClient player)
    {
        Assert.Equal(6, Show().Count(quest => !quest.rewarded));
        for (var place = 0; place < 6; place++)
        {
            // Reads the quests again each time, since the coins from one may complete another.
            var quest = Show()[place];
            var request = new CSGetQuestReward { quest_id = quest.quest_id };
            var expected = !quest.completed ? EC_QUEST_INCOMPLETE : quest.is_premium_quest ? EC_QUEST_ONLY_PREMIUM_STATUS : EC_OK;
            Assert.Equal(expected, player.Ask<SCGetQuestReward>(request).result);
            Assert.NotEqual(EC_OK, player.Ask<SCGetQuestReward>(request).result);
        }
        return Show();

        List<PbQuestEntry> Show() => player.Succeed<SCShowQuest>(new CSShowQuest()).daily_quest.daily_quests;
    }

    internal static void ClaimEvents(ProtocolClient player, TimedEventType type, HashSet<(int Event, int Day)> claims)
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

    private void Play(ProtocolClient player)
    {
        World.Server.Run(call => call.Raise(new MatchFound(Bounty, [new(player.OpenId, 0)], 0)));
        Play(player, Middling);
    }

    private sealed class Outcomes : List<MatchEnded>;
}
