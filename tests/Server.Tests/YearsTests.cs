/*
 * Plays one account, Ann, through 60 or 400 simulated days on a server whose clock the test moves,
 * and checks that rewards come back and that no season is paid twice. Each round of the loop may
 * first disturb the clock, then checks a visit on the right date, then moves on by a day or two.
 * Visit collects what is there and empties the mailbox, the golden keys and the inbox, so that the
 * next visit measures only what has come since. The fields carry what was seen from visit to
 * visit, and the last asserts compare the totals.
 */
using static Kiv.Protocol.RegularMailing;
using static Kiv.Protocol.TimedEventType;

namespace Kiv.Server.Tests;

/// <summary>
/// A player comes on most days. In between, the computer sleeps for weeks, starts with a wrong date, or moves to another time zone.
/// </summary>
public sealed class YearsTests : ServerTest
{
    private readonly HashSet<(int Event, int Day)> _gifts = [];
    private readonly Dictionary<(int Row, int Run), int> _eventIds = [];
    private readonly List<(RegularMailing Type, string? Season)> _mails = [];
    /// <summary>
    /// The fixed seed gives the same sleeps, wrong dates and zones in each run, so a failure can be
    /// repeated.
    /// </summary>
    private readonly Random _dice = new(1);
    private ProtocolClient _ann = null!;
    private int _attended;
    /// <summary>
    /// Highest day and week seen on a right date, the last season, and how often the week had risen
    /// by then. Visits on a wrong date leave it alone.
    /// </summary>
    private (int Day, int Week, int Season, int Weeks) _last = (0, 0, Calendar.FirstSeason, 0);

    [Theory]
    [InlineData(60)]
    [InlineData(400, Explicit = true)]
    public void Wrong_dates_sleeps_and_time_zones_lose_nothing_and_pay_nothing_twice(int days)
    {
        World.Server.Options.HoldsEvents = true;
        _ann = World.AddPlayer("Ann", account => account.AtLevel(50).Rich().InClub());
        _ann.Succeed<SCBuyPackageBox>(new CSBuyPackageBox { package_id = 1 });
        Visit();
        World.MoveClock(TimeSpan.FromDays(1));
        var wrongDates = 0;
        for (var day = 1; day < days;)
        {
            var wasWrong = false;
            // Rolls 4 to 9 match no case, so six rounds in ten are ordinary days.
            switch (_dice.Next(10))
            {
                case 0:
                    var sleep = _dice.Next(1, 40);
                    World.MoveClock(TimeSpan.FromDays(sleep));
                    day += sleep;
                    break;
                case 1 or 2:
                    // An empty battery gives a date before the first day. A date in the future is one that these years never reach.
                    var wrong = TimeSpan.FromDays(_dice.Next(2) == 0 ? -_dice.Next(500, 20_000) : _dice.Next(500, 4000));
                    // The second restart takes back exactly the shift of the first, so day doesn't
                    // count the detour. The visit in between claims and scores on the wrong date,
                    // which is what could spoil later rewards.
                    Restart(wrong);
                    Visit();
                    Restart(-wrong);
                    (wasWrong, wrongDates) = (true, wrongDates + 1);
                    break;
                case 3:
                    Restart(zone: _dice.Next(-11, 15));
                    break;
            }
            VisitOnTheRightDate(wasWrong);
            // Next(8) / 7 is 1 only for a roll of 7, so Ann skips a day about once in eight
            // rounds.
            var next = 1 + _dice.Next(8) / 7;
            World.MoveClock(TimeSpan.FromDays(next));
            day += next;
        }

        var seasons = _mails.Where(mail => mail.Type == RANKING_SEASON_REWARDS).ToList();
        // The season is part of each entry, so a second mail for the same season would make the
        // two lists differ.
        Assert.Equal(seasons.Distinct(), seasons);
        Assert.Equal(With(_ann, account => Club.Of(account)!.Scores.Keys.Count(season => season < account.Call.Calendar.Season.Number)),
            _mails.Count(mail => mail.Type == CLUB_RANKING_REWARDS));
        // A wrong date may end a week early, and then both parts are paid.
        Assert.InRange(_mails.Count(mail => mail.Type == WEEKLY_RANKING_REWARDS), _last.Weeks, _last.Weeks + wrongDates);
    }

    private void Restart(TimeSpan later = default, double? zone = null)
    {
        // The old connection belongs to the server before the restart, so Ann needs a new client
        // and a new login to the same account.
        World.Restart(later, zone);
        _ann.Dispose();
        _ann = World.Connect();
        _ann.Login("id-Ann");
    }

    private void VisitOnTheRightDate(bool wasWrong)
    {
        var (day, week, season) = With(_ann, account => (account.Call.Calendar.Day, account.Call.Calendar.Week, account.Call.Calendar.Season));
        Assert.InRange(season.End - World.Time.GetUtcNow().ToUnixTimeSeconds(), 0, 62 * 24 * 60 * 60);
        Assert.InRange(season.Number, _last.Season, int.MaxValue);
        // Must be read before _last changes below. A move to another zone can repeat a day or go
        // back one, and then nothing new is demanded.
        var isNew = day.Number > _last.Day;
        var (attended, quests, coins, keys, offers) = Visit();
        if (isNew)
            Assert.Equal((1, 1, true), (attended, quests, offers));
        // What grows with time begins to grow again at the first visit after a wrong date.
        if (!wasWrong)
            Assert.True(coins > 0 && keys > 0, $"{coins} coins and {keys} keys");
        foreach (var run in World.Server.Run(call => EventRun.All(call).ToList()))
        {
            // TryAdd keeps the id from the first sighting, so a run whose id changes after a
            // restart or a wrong date fails here.
            _eventIds.TryAdd((run.Row.ID, run.Number), run.Id);
            Assert.Equal(_eventIds[(run.Row.ID, run.Number)], run.Id);
        }
        if (season.Number > _last.Season)
            Assert.Contains((RANKING_SEASON_REWARDS, $"{_last.Season}"), _mails);
        // Math.Max keeps a step back in time from making an old day or week look new. Weeks grows
        // by 1 even when a sleep jumps from week 5 to week 8, because Ann has no score in the
        // weeks that she missed.
        _last = (Math.Max(day.Number, _last.Day), Math.Max(week.Number, _last.Week), season.Number, _last.Weeks + (week.Number > _last.Week ? 1 : 0));
    }

    /// <summary>Uses everything that comes back, and returns how much there was.</summary>
    private (int Attended, int Quests, int Coins, int Keys, bool Offers) Visit()
    {
        var attendedBefore = _attended;
        // current_count is a running total, so the attendance of this visit is the difference from
        // the one before.
        _attended = _ann.Succeed<SCShowPackageBox>(new CSShowPackageBox()).buying_package_info.Single().current_count;
        _ann.Succeed<SCCheckRankingSeason>(new CSCheckRankingSeason());
        _ann.Succeed<SCCheckClubRankingReward>(new CSCheckClubRankingReward());
        _ann.Ask<SCClubAttendance>(new CSClubAttendance());
        foreach (var type in (TimedEventType[])[TET_ATTEND_CUMULATIVE, TET_ATTEND_CONSECUTIVE])
            DailyPlayerTests.ClaimEvents(_ann, type, _gifts);
        var offers = _ann.Succeed<SCDailyShopInfo>(new CSDailyShopInfo()).infos;
        // Worked out before the purchase below, which marks a slot as purchased. That mark is how
        // the next visit tells old offers from new ones.
        var areNew = offers.TrueForAll(offer => !offer.is_slot_purchased);
        _ann.Ask<SCDailyShopBuy>(new CSDailyShopBuy { slot = offers[0].slot });
        _ann.Succeed<SCShowTimeReward>(new CSShowTimeReward());
        var coins = _ann.Ask<SCGetTimeReward>(new CSGetTimeReward()).rewards.Sum(reward => reward.item.count_delta);
        var login = _ann.Succeed<SCShowQuest>(new CSShowQuest()).daily_quest.daily_quests[0];
        var quests = _ann.Ask<SCGetQuestReward>(new CSGetQuestReward { quest_id = login.quest_id }).result == EC_OK ? 1 : 0;
        var keys = With(_ann, account =>
        {
            // Gives Ann money and scores for the next visit and the next rankings. Without a score
            // there would be no ranking reward to wait for.
            account.Rich().Rated(RankingMode.RM_LADDER_CASUAL, 2700);
            account.Get<Scores>().Current[RankingMode.RM_WEEKLY_RANKING] = Score.Reached(account.Call, 9000);
            var mails = account.Get<Mailbox>().In(MailboxType.MBT_SYSTEM);
            _mails.AddRange(mails.Select(mail => mail.regular_body).OfType<PbMail.RegularBody>().Select(body => (body.type, body.argument.FirstOrDefault())));
            // Cleared once copied, so that each mail enters _mails a single time and a repeated
            // entry means a repeated payment.
            mails.Clear();
            GoldenKeys.Refill(account);
            var holding = account.Inventory.Edit(GoldenKeys.Item);
            var count = holding.Count;
            holding.Count = 0;
            return count;
        });
        _ann.Inbox.Clear();
        return (_attended - attendedBefore, quests, coins, keys, areNew);
    }
}
