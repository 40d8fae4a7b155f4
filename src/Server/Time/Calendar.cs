namespace Kiv.Server;

/// <summary>A period of the calendar. Times are seconds since 1970, and <paramref name="End"/> is the start of the next period.</summary>
public readonly record struct Period(int Number, long Start, long End)
{
    /// <summary>
    /// Whether something that was stored with this number belongs to the current period. One ahead does, since a new time zone or a small
    /// correction can set the clock back. More than one ahead comes from a wrong date.
    /// </summary>
    public bool IsCurrent(int? number) => number - Number is 0 or 1;

    /// <summary>Returns the stored number if it's current, or else the number of this period.</summary>
    public int Continue(int? number) => IsCurrent(number) ? number!.Value : Number;
}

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

    /// <summary>By how much the time zone has changed since the database's first day.</summary>
    public TimeSpan ZoneChange => zone - FirstDay.Offset;

    /// <summary>The database's first day is number 0.</summary>
    public Period Day => PeriodOf(DayOrigin, DayLength);

    /// <summary>The week of the database's first day is number 0.</summary>
    public Period Week => PeriodOf(WeekOrigin, 7 * DayLength);

    /// <summary>The season of the rankings, which lasts a month.</summary>
    public Period Season
    {
        get
        {
            var (first, today) = (DateOf(FirstDay), DateOf(LocalNow));
            Reached.Months.Latest ??= Reached.Season - FirstSeason;
            Reached.Season += Reached.Months.Advance(new((today.Year - first.Year) * 12 + today.Month - first.Month, 0, 0));
            return SeasonOf(Reached.Season);
        }
    }

    /// <summary>The season of the pass. The first one has the number 1.</summary>
    public Period PassSeason
    {
        get
        {
            Reached.Quarters.Latest ??= Reached.PassSeason - 1;
            Reached.PassSeason += Reached.Quarters.Advance(Days(PassDays));
            var start = DayOrigin + Reached.Quarters.Current * PassDays * DayLength;
            return new Period(Reached.PassSeason, start, start + PassDays * DayLength);
        }
    }

    private static int ResetHour => ConfigGlobalTable.GetInt("Time:ResetHourDaily");

    private Progress Reached => data.Get<Progress>();

    /// <summary>The database's first day in the time zone of that time, so that its date never changes.</summary>
    private DateTimeOffset FirstDay => firstDay.ToOffset(Reached.FirstZone ??= zone);

    private long DayOrigin => TimeOf(DateOf(FirstDay), ResetHour);

    private long WeekOrigin
    {
        get
        {
            var hour = ConfigGlobalTable.GetInt("Time:ResetHourWeekly");
            var date = FirstDay.AddHours(-hour).Date;
            return TimeOf(date.AddDays(-(((int)date.DayOfWeek - (int)ConfigGlobalTable.WeeklyResetDay + 7) % 7)), hour);
        }
    }

    /// <summary>
    /// The current period for things that repeat after this many days. The one that begins on the database's first day has the number 0.
    /// </summary>
    public Period Days(int length) => PeriodOf(DayOrigin, length * DayLength);

    public Period SeasonOf(int number)
    {
        var first = DateOf(FirstDay);
        var month = new DateTime(first.Year, first.Month, 1).AddMonths(Reached.Months.Current + number - Reached.Season);
        return new Period(number, TimeOf(month, ResetHour), TimeOf(month.AddMonths(1), ResetHour));
    }

    /// <summary>The date by the server's days. Before the hour of the daily reset it is still the previous day.</summary>
    private static DateTime DateOf(DateTimeOffset time) => time.AddHours(-ResetHour).Date;

    private long TimeOf(DateTime date, int hour) => new DateTimeOffset(date.AddHours(hour), zone).ToUnixTimeSeconds();

    private Period PeriodOf(long origin, long length)
    {
        var number = (int)Math.Floor((now.ToUnixTimeSeconds() - origin) / (double)length);
        return new Period(number, origin + number * length, origin + (number + 1) * length);
    }

    [Stored("calendar")]
    private sealed class Progress
    {
        public TimeSpan? FirstZone { get; set; }
        public int Season { get; set; } = FirstSeason;
        public int PassSeason { get; set; } = 1;
        public PeriodCount Months { get; set; } = new();
        public PeriodCount Quarters { get; set; } = new();
    }
}
