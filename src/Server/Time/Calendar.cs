namespace Kiv.Server;

/// <summary>A period of the calendar. Times are seconds since 1970, and <paramref name="End"/> is the start of the next period.</summary>
public readonly record struct Period(int Number, long Start, long End);

/// <summary>
/// The day, week and seasons at a certain time, counted from the database's first day. If the clock is set back,
/// days and weeks go back too, but seasons don't.
/// </summary>
public sealed class Calendar(DateTimeOffset now, DateTimeOffset firstDay, TimeSpan zone, Documents data)
{
    /// <summary>Not 1, since clients show earlier seasons and hide some features in the first ones.</summary>
    public const int FirstSeason = 17;

    public const int PassDays = 91;

    private const long DayLength = 24 * 60 * 60;

    /// <summary>The date and time in the server's time zone.</summary>
    public DateTimeOffset LocalNow => now.ToOffset(zone);

    /// <summary>The database's first day is number 0.</summary>
    public Period Day => PeriodOf(DayOrigin, DayLength);

    /// <summary>The week of the database's first day is number 0.</summary>
    public Period Week => PeriodOf(WeekOrigin, 7 * DayLength);

    /// <summary>The season of the rankings, which lasts a month.</summary>
    public Period Season
    {
        get
        {
            var reached = data.Get<Reached>();
            var (first, today) = (DateOf(firstDay), DateOf(now));
            reached.Season = Math.Max(reached.Season, FirstSeason + (today.Year - first.Year) * 12 + today.Month - first.Month);
            return SeasonOf(reached.Season);
        }
    }

    /// <summary>The season of the pass. The first one has the number 1.</summary>
    public Period PassSeason
    {
        get
        {
            var reached = data.Get<Reached>();
            reached.PassSeason = Math.Max(reached.PassSeason, 1 + Days(PassDays).Number);
            var start = DayOrigin + (reached.PassSeason - 1) * PassDays * DayLength;
            return new Period(reached.PassSeason, start, start + PassDays * DayLength);
        }
    }

    private static int ResetHour => ConfigGlobalTable.GetInt("Time:ResetHourDaily");

    private long DayOrigin => TimeOf(DateOf(firstDay), ResetHour);

    private long WeekOrigin
    {
        get
        {
            var hour = ConfigGlobalTable.GetInt("Time:ResetHourWeekly");
            var date = firstDay.ToOffset(zone).AddHours(-hour).Date;
            return TimeOf(date.AddDays(-(((int)date.DayOfWeek - (int)ConfigGlobalTable.WeeklyResetDay + 7) % 7)), hour);
        }
    }

    /// <summary>
    /// The current period for things that repeat after this many days. The one that begins on the database's first day has the number 0.
    /// </summary>
    public Period Days(int length) => PeriodOf(DayOrigin, length * DayLength);

    public Period SeasonOf(int number)
    {
        var first = DateOf(firstDay);
        var month = new DateTime(first.Year, first.Month, 1).AddMonths(number - FirstSeason);
        return new Period(number, TimeOf(month, ResetHour), TimeOf(month.AddMonths(1), ResetHour));
    }

    /// <summary>The server's date. Before the hour of the daily reset it is still the previous day.</summary>
    private DateTime DateOf(DateTimeOffset time) => time.ToOffset(zone).AddHours(-ResetHour).Date;

    private long TimeOf(DateTime date, int hour) => new DateTimeOffset(date.AddHours(hour), zone).ToUnixTimeSeconds();

    private Period PeriodOf(long origin, long length)
    {
        var number = (int)Math.Floor((now.ToUnixTimeSeconds() - origin) / (double)length);
        return new Period(number, origin + number * length, origin + (number + 1) * length);
    }

    [Stored("calendar")]
    private sealed class Reached
    {
        public int Season { get; set; } = FirstSeason;
        public int PassSeason { get; set; } = 1;
    }
}
