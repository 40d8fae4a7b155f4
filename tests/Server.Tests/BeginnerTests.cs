using Kiv.Simulation.Referee;

namespace Kiv.Server.Tests;

/// <summary>
/// New accounts play their first matches alone, in the mode that the first lesson has taught. A weak computer player moves for them, but stands still
/// for two out of five seconds.
/// </summary>
public sealed class BeginnerTests : ServerTest
{
    private static readonly AIPattern Weak = new(Type: 1, Time: 0, Level: 2);

    [Theory]
    [InlineData(10)]
    [InlineData(100, Explicit = true)]
    public void Beginners_pop_somebody_within_two_matches(int beginners)
    {
        World.Server.Options.ServesOnePlayer = true;
        var successful = Enumerable.Range(0, beginners).Count(i =>
        {
            var beginner = World.AddPlayer($"Ann{i}");
            return PopsSomebody(beginner) || PopsSomebody(beginner);
        });
        // Nine out of ten beginners succeed. With only ten beginners, bad luck may lower this to eight.
        Assert.InRange(successful, (beginners > 10 ? 0.9 : 0.8) * beginners, beginners);
    }

    /// <summary>Each beginner starts on another day, and so with other quests, and claims what is done after each match.</summary>
    [Fact]
    public void The_quests_of_a_day_last_for_several_matches()
    {
        const int Beginners = 4, Matches = 8;
        World.Server.Options.ServesOnePlayer = true;
        var done = new double[Matches + 1];
        for (var i = 0; i < Beginners; i++, World.MoveClock(TimeSpan.FromDays(1)))
        {
            var beginner = World.AddPlayer($"Ann{i}");
            for (var match = 1; match <= Matches; match++)
            {
                PopsSomebody(beginner);
                var quests = beginner.Succeed<SCShowQuest>(new CSShowQuest()).daily_quest.daily_quests.FindAll(static quest => quest.completed);
                done[match] += quests.Count / (double)Beginners;
                foreach (var quest in quests.Where(static quest => !quest.rewarded))
                    beginner.Succeed<SCGetQuestReward>(new CSGetQuestReward { quest_id = quest.quest_id });
            }
        }
        // Coming to play is one quest, and one is for something other than a match. So matches alone can't finish all six.
        // On average, 1.7 are done after the first match. Few beginners play here, so bad luck may lower this.
        Assert.InRange(done[1], 1.25, 2.5);
        Assert.InRange(done[4], 2.5, 4.5);
        Assert.InRange(done[Matches], 3.5, 5);
    }

    private static void FindMatch(ProtocolClient player)
    {
        player.Ask<SCJoinMatch>(new CSJoinMatch { game_mode = GameMode.GM_21_STANDARD_3V3 });
        player.Take<SCMatchConfirm>();
        player.Send(new CSMatchConfirm());
    }

    private bool PopsSomebody(ProtocolClient player)
    {
        FindMatch(player);
        Play(player, Weak, static second => second % 5 >= 2);
        return With(player, account => account.Get<MatchRecords>().History[0].kill > 0);
    }
}
