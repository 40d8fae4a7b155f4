/*
 * Checks the order and paging of the rankings, and how seasons end, by giving accounts a rating
 * directly and then moving the server's clock. Rated sets up the scores, MoveClock passes the end
 * of a season, and requests or stored accounts show the result. Most seasons here start as number
 * 17 of the test calendar. One test uses a server of its own, to restart it in the middle of a
 * season's end and to measure the length of its steps.
 */
using static Kiv.Protocol.RankingMode;

namespace Kiv.Server.Tests;

public sealed class RankingTests : ServerTest
{
    [Fact]
    public void A_list_comes_in_pages_and_ties_go_to_who_came_first()
    {
        // Both have 2400 points, and Zoe is added first. Sorting by name would put Ann ahead, so
        // the expected order can come only from time.
        var (zoe, ann) = (World.AddPlayer("Zoe", Champion), World.AddPlayer("Ann", Champion));
        var (first, second) = (Page(ann, 0), Page(ann, 20));
        Assert.Equal([zoe.OpenId, ann.OpenId], first.ranks.Take(2).Select(entry => entry.openid));
        // Two pages of up to 20 hold 20 + 6 entries. The unbroken ranks from 1 to 26 show that
        // nothing is missing or repeated where they meet.
        Assert.Equal(Enumerable.Range(1, 26), first.ranks.Concat(second.ranks).Select(entry => (int)entry.rank));
        Assert.Equal((26, 2, 3), (second.total_player_count, second.my_rank.rank, second.my_rank.percentage));
        // Bob has no rating yet. He gets rank 0 but still his name. The pattern always matches and
        // just gives the answer a name within the expression.
        Assert.Equal((0, "Bob"), Page(World.AddPlayer("Bob"), 0).my_rank is var bob ? (bob.rank, bob.nickname) : default);
        // Ann has no friends, so she has the first place among them. This is true even if the requested page doesn't reach her.
        Assert.Equal(1, Page(ann, 20, RankingType.RT_FRIENDS).my_rank.rank);

        static void Champion(Account account) => account.Rated(RM_LADDER_CASUAL, 2400);
    }

    [Fact]
    public void Seasons_that_passed_unseen_close_once_and_a_clock_set_back_reopens_none()
    {
        var ann = World.AddPlayer("Ann", account => account.Rated(RM_LADDER_CASUAL, 2700));
        World.MoveClock(TimeSpan.FromDays(90));
        var news = ann.Succeed<SCCheckRankingSeason>(new CSCheckRankingSeason());
        // Three seasons have passed, but the news is about 17, the one Ann played in. Her 2700
        // points have lost 100 for the time without a match, and only once.
        Assert.Equal((20, 17, 1, 2600), (news.season, news.prev_season, news.season_results.Single().rank, news.season_results[0].rating));
        World.MoveClock(TimeSpan.FromDays(-90));
        // The season stays at 20 although the clock shows the old date again, and the reward isn't
        // offered twice.
        Assert.Equal((20, false), ann.Succeed<SCCheckRankingSeason>(new CSCheckRankingSeason()) is var again ? (again.season, again.has_reward) : default);
        // Ann leads season 17 only. First would throw on an empty list, so each of these seasons
        // must have entries, whoever played.
        Assert.Equal([false, true, false, false], ((int[])[11, 17, 18, 19]).Select(season => Hall(season).ranks.First().openid == ann.OpenId));
        Assert.Equal(EC_WRONG_ARGUMENT, Hall(20).result);
        Assert.Equal(17, ann.Succeed<SCLadderHistory>(new CSLadderHistory { openid = ann.OpenId }).histories.Single().season);
        Assert.Single(World.Server.Run(call => call.Find(ann.OpenId)!.Get<Mailbox>().In(MailboxType.MBT_SYSTEM)),
            mail => mail.regular_body?.type == RegularMailing.RANKING_SEASON_REWARDS);

        SCPrevTopLadder Hall(int season) => ann.Ask<SCPrevTopLadder>(new CSPrevTopLadder { season = season, rank_mode = RM_LADDER_CASUAL });
    }

    [Fact]
    public void A_new_season_has_no_place_for_who_only_played_in_the_last_one()
    {
        var ann = World.AddPlayer("Ann");
        // Moves to one day before the season ends. The rating set below thus belongs to the old
        // season, and 20 more days lead into the next one.
        World.MoveClock(TimeSpan.FromSeconds(World.Server.Run(call => call.Calendar.Season.End - call.Now)) - TimeSpan.FromDays(1));
        World.Server.Run(Seasons.CatchUp);
        World.Server.Run(call => call.Find(ann.OpenId)!.Rated(RM_LADDER_CASUAL, 2700));
        World.MoveClock(TimeSpan.FromDays(20));
        World.Connect().Succeed<SCLogin>(ProtocolClient.LoginOf(ann.OpenId));
        Assert.Equal(LadderTierType.LADDER_UNRANK, World.Server.Run(call => call.Find(ann.OpenId)!.LadderOf(RM_LADDER_CASUAL).ladder_tier));
    }

    [Fact]
    public void In_a_room_everybody_has_the_rating_and_tier_of_the_rankings()
    {
        var ann = World.AddPlayer("Ann", static account => account.Rated(RM_LADDER_CASUAL, 1430));
        FoundPlayer[] party = [new(ann.OpenId, 0), new($"{ComputerAccount.Prefix}20", 0)];
        // Raises the event that a search for players would end with, so no client has to queue.
        // The party has two members, and the server fills the other four places.
        World.Server.Run(call => call.Raise(new MatchFound((int)GameMode.GM_21_BOUNTY_3V3, party, (int)CustomAiMode.CAM_NONE)));
        World.Run(21);
        var users = World.Server.Run(call => Matches.OrderOf(call.Find(ann.OpenId)!))!.Room.users;
        var ranked = Page(ann, 0).ranks.Concat(Page(ann, 20).ranks).Select(static entry => (entry.score, (int)entry.ladder_tier)).ToList();
        Assert.Equal(6, users.Count);
        // Compares pairs of rating and tier, not players. A user whose rating differs from the
        // rankings, or whose tier doesn't fit it, would not be found.
        Assert.All(users, user => Assert.Contains((user.ladder_rating, user.ladder_tier), ranked));
    }

    [Fact]
    public void With_many_accounts_a_season_ends_in_small_steps_even_if_the_server_restarts_meanwhile()
    {
        const int players = 200;
        using var world = new SteppedServer(Folder, new TickingTime());
        // Ann's last match is 9 days before the end of the season, and 16 days before her next login.
        var ann = world.AddPlayer("Ann", static account =>
            account.Rated(RM_LADDER_CASUAL, 2700).Get<Scores>().PlayedAt[RM_LADDER_CASUAL] += (long)TimeSpan.FromDays(15).TotalSeconds);
        world.Server.Run(static call =>
        {
            for (var number = 0; number < players; number++)
                NewAccount.Create(call, $"id-{number}", $"Player{number}", default).Rated(RM_LADDER_CASUAL, 2000 + number);
        });
        world.AddPlayer("Ben", static account => Leaderboards.AddCharm(account.Rated(RM_LADDER_CASUAL, 2000), 100));
        world.Server.Run(Seasons.CatchUp);
        var longest = TimeSpan.Zero;
        // Measures each server step with the ticking clock. It counts how often the clock is read,
        // not real time, so the limit of 100 ms below doesn't depend on the speed of the machine.
        world.AroundServerStep = step =>
        {
            var start = world.Time.GetTimestamp();
            step();
            longest = TimeSpan.FromTicks(Math.Max(longest.Ticks, world.Time.GetElapsedTime(start).Ticks));
        };
        world.MoveClock(TimeSpan.FromDays(31));
        // Until the season has ended for all, players still see the old one, and get no news that would lack something.
        Assert.Equal((17, false), Ask() is var first ? (first.season, first.has_reward) : default);
        // Restarts while the season is still being closed. The old connection can't be used any
        // more, and Ask follows the variable, so assigning a new client is enough.
        world.Restart();
        ann = world.Connect();
        ann.Login("id-Ann");
        SCCheckRankingSeason news;
        // Lets Ben play between the steps, so that he scores both before and after his own account
        // is closed. The limit of 100 rounds turns an endless wait into a failure.
        for (var tries = 0; (news = Ask()).season == 17; tries++)
        {
            Assert.True(tries < 100);
            world.Server.Run(Play);
            world.Run(0.1);
        }
        Assert.Equal((18, 17, 1), (news.season, news.prev_season, news.season_results.Single().rank));
        Assert.InRange(longest.TotalMilliseconds, 0, 100);
        world.Server.Run(static call =>
        {
            foreach (var account in Enumerable.Range(0, players).Select(number => call.Find($"id-{number}")!))
            {
                // The players haven't played for a month, which costs 100 points before the rating is halved.
                var rating = (1900 + int.Parse(account.OpenId[3..]) + 1000) / 2;
                // Player 0 falls from 2000 to 1900 and ends at (1900 + 1000) / 2 = 1450, player
                // 199 at 1549. One history entry and one mail show that the restart closed nobody
                // twice.
                Assert.Equal((rating, 1), (account.LadderOf(RM_LADDER_CASUAL).ladder_rating, account.Get<Scores>().History.Count));
                Assert.Single(account.Get<Mailbox>().In(MailboxType.MBT_SYSTEM),
                    static mail => mail.regular_body?.type == RegularMailing.RANKING_SEASON_REWARDS);
            }
            // Ann's result is 3700 / 2 = 1850. Had she lost 100 points for not playing, it would
            // be 1800.
            Assert.Equal((2700 + 1000) / 2, call.Find("id-Ann")!.LadderOf(RM_LADDER_CASUAL).ladder_rating);
            // Ben has played all the time. Nothing of it is lost or counts twice.
            var ben = call.Find("id-Ben")!;
            var (scores, bens) = (ben.Get<Scores>(), ben.LadderOf(RM_LADDER_CASUAL).ladder_rating);
            // Ben has 0 points in the new season if he hasn't played since his account was closed,
            // otherwise his current rating.
            Assert.Contains(scores.PointsIn(RM_LADDER_CASUAL), new[] { 0, bens });
            // The lower end is (2000 + 1000) / 2 = 1500. Each of the at most 100 rounds adds no
            // more than one point.
            Assert.InRange(bens, 1500, 1600);
            // Charm of the new season plus that of the closed one must equal the total of all
            // time. A flower lost at the change would make the sum too small, one counted twice
            // too large.
            Assert.Equal(scores.AllTimeCharm!.Points, scores.PointsIn(RM_CHARISMA)
                + scores.UntoldSeason!.season_results.Single(static result => result.ranking_mode == RM_CHARISMA).score);
        });

        static void Play(Call call)
        {
            var ben = call.Find("id-Ben")!;
            Leaderboards.AddCharm(ben.Rated(RM_LADDER_CASUAL, ben.LadderOf(RM_LADDER_CASUAL).ladder_rating + 1), 1);
        }

        SCCheckRankingSeason Ask() => ann.Succeed<SCCheckRankingSeason>(new CSCheckRankingSeason());
    }

    [Fact]
    public void There_are_no_other_rankings_and_flowers_of_new_accounts_win_none()
    {
        var (ann, fan) = (World.AddPlayer("Ann"), World.AddPlayer("Fan"));
        Assert.Equal(EC_WRONG_ARGUMENT, ann.Ask<SCMatchRanking>(new CSMatchRanking { rank_mode = (RankingMode)1234 }).result);
        Give();
        Assert.Equal(0, MyCharm());
        // Makes the fan an old account that has played a match. The flower given before stays
        // uncounted, so the score becomes 1 and not 2. The assigned tuple also serves as the
        // result that With returns.
        With(fan, static account => (account.Profile.RegisteredAt, account.Get<MatchRecords>().LastMap) = (0, 1));
        Give();
        Assert.Equal(1, MyCharm());

        void Give() => fan.Succeed<SCSendFlower>(new CSSendFlower { target_open_id = ann.OpenId, flower_count = 1, is_free = true });

        long MyCharm() => ann.Succeed<SCMatchRanking>(new CSMatchRanking { rank_mode = RM_CHARISMA, time_span = RankingTimespan.RTS_ALLTIME }).my_rank.score;
    }

    /// <summary>
    /// The end is included, so start + 19 asks for 20 entries and the next page begins at start +
    /// 20.
    /// </summary>
    private static SCMatchRanking Page(ProtocolClient player, int start, RankingType type = RankingType.RT_GLOBAL) => player.Succeed<SCMatchRanking>(
        new CSMatchRanking { rank_mode = RM_LADDER_CASUAL, rank_type = type, time_span = RankingTimespan.RTS_SEASON, start = start, end = start + 19 });

    /// <summary>A clock that moves on by a millisecond whenever somebody looks at it.</summary>
    private sealed class TickingTime : TimeProvider
    {
        private long _now;

        /// <summary>
        /// A thousand units per second make each count one millisecond for GetElapsedTime.
        /// </summary>
        public override long TimestampFrequency => 1000;

        /// <summary>
        /// GetElapsedTime reads the clock as well, so even a step that never looks at it measures
        /// one millisecond.
        /// </summary>
        public override long GetTimestamp() => ++_now;
    }
}
