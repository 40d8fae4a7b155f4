namespace Kiv.Server;

/// <summary>
/// Counts the days, weeks or seasons that end. If the clock was set back by more than one of them, the running one ends when the clock next shows a
/// new one. If the clock is right again before that, nothing has changed.
/// </summary>
public sealed class PeriodCount
{
    /// <summary>If the server hasn't run for long, or began with an old date, no more than these end at once.</summary>
    private const int MostAtOnce = 12;

    /// <summary>The latest period that the clock has shown. Null before the first use.</summary>
    public int? Latest { get; set; }

    /// <summary>The period that the clock has shown since it was set back.</summary>
    public int? SetBackTo { get; set; }

    public int Current => SetBackTo ?? Latest ?? 0;

    /// <summary>Returns how many have ended since the last call.</summary>
    public int Advance(Period now)
    {
        var last = Latest ?? now.Number;
        if (last > now.Number && !now.IsCurrent(last))
        {
            if (!(SetBackTo < now.Number))
            {
                // If the clock is set back twice, the date in between was probably right, and the first one wrong.
                (Latest, SetBackTo) = (SetBackTo > now.Number ? SetBackTo : Latest, now.Number);
                return 0;
            }
            last = SetBackTo.Value;
        }
        (Latest, SetBackTo) = (Math.Max(last, now.Number), null);
        return Math.Clamp(now.Number - last, 0, MostAtOnce);
    }
}
