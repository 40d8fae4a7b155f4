/*
 * Checks which day, week, season and pass season the server derives from its clock, and what
 * happens to claims and seasons when that clock jumps. The first test moves the clock of a running
 * server, the others restart it with a shifted one. The calendar is read inside a call on the
 * server.
 */
namespace Kiv.Server.Tests;

// The database begins on Wednesday, 7 January 2026. A day begins at six o'clock, and a week on Tuesday.
public sealed class CalendarTests : ServerTest
{
    /// <summary>
    /// Pairs of rows lie a minute apart, on both sides of six o'clock, to catch a period that
    /// changes too early or too late.
    /// </summary>
    [Theory]
    [InlineData("2026-01-08 05:59", 0, 0, 17, 1)]
    [InlineData("2026-01-08 06:00", 1, 0, 17, 1)]
    [InlineData("2026-01-13 05:59", 5, 0, 17, 1)]
    [InlineData("2026-01-13 06:00", 6, 1, 17, 1)]
    [InlineData("2026-02-01 05:59", 24, 3, 17, 1)]
    [InlineData("2026-02-01 06:00", 25, 3, 18, 1)]
    [InlineData("2027-01-06 06:00", 364, 52, 29, 5)]
    [InlineData("2025-12-31 12:00", -7, -1, 17, 1)]
    public void Periods_follow_from_the_clock(string wallTime, int day, int week, int season, int pass)
    {
        World.MoveClock(DateTimeOffset.Parse($"{wallTime} +09:00") - World.Time.GetUtcNow());
        World.Server.Run(call =>
        {
            Period[] periods = [call.Calendar.Day, call.Calendar.Week, call.Calendar.Season, call.Calendar.PassSeason];
            Assert.Equal([day, week, season, pass], periods.Select(period => period.Number));
            // Before the first day the season stays at 17, so its start may lie after the present
            // time. Only the end is checked then.
            Assert.All(periods, period => Assert.True(period.End > call.Now && (period.Start <= call.Now || day < 0)));
        });
    }

    [Fact]
    public void A_clock_set_back_pays_nothing_twice_blocks_nothing_and_reopens_no_season()
    {
        var ann = World.AddPlayer("Ann");
        (int Days, bool IsPaid, int Season)[] steps = [(0, true, 17), (0, false, 17), (40, true, 18), (-39, true, 18), (-1, false, 18), (40, false, 18)];
        // The days add up to 0, 0, 40, 1, 0 and 40. Day 1 is new and pays, days 0 and 40 have paid
        // before, and season 18 stays once it's reached.
        foreach (var (days, isPaid, season) in steps)
        {
            World.Restart(TimeSpan.FromDays(days));
            Assert.Equal((isPaid, season), With(ann, one => (one.TryClaim("gift", one.Call.Calendar.Day), one.Call.Calendar.Season.Number)));
        }
    }

    [Fact]
    public void A_date_long_ago_ends_no_season_and_one_in_the_future_keeps_none_open()
    {
        (int Days, int Season, int Pass)[] steps = [(0, 17, 1), (-20_000, 17, 1), (20_000, 17, 1), (3650, 29, 13), (-3650, 29, 13), (31, 30, 13), (60, 32, 14)];
        // The jumps of 20,000 days cancel out and change nothing. After the jump to season 29 and
        // back, seasons go on from there: 31 days later comes 30.
        foreach (var (days, season, pass) in steps)
        {
            World.Restart(TimeSpan.FromDays(days));
            Assert.Equal((season, pass), World.Server.Run(call => (call.Calendar.Season.Number, call.Calendar.PassSeason.Number)));
        }
    }
}
