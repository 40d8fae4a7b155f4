namespace Kiv.Server;

/// <summary>A player whose reports are unfounded several times in a row can't send any for a while.</summary>
[Stored("report-right")]
internal sealed class ReportRight
{
    private const int MostUnfounded = 3, PauseInDays = 7;
    private const long Pause = PauseInDays * 24 * 60 * 60;

    /// <summary>How many reports in a row were unfounded.</summary>
    public int Unfounded { get; set; }

    public long PausedUntil { get; set; }

    public static bool IsPaused(Account account)
    {
        var right = account.Get<ReportRight>();
        return (right.PausedUntil = account.Call.EndOf(right.PausedUntil, Pause)) > account.Call.Now;
    }

    /// <summary>Counts a report by this player after the operator has decided about it.</summary>
    public static void Learn(Account reporter, bool isFounded)
    {
        var right = reporter.Get<ReportRight>();
        right.Unfounded = isFounded ? 0 : right.Unfounded + 1;
        if (right.Unfounded < MostUnfounded)
            return;
        right.Unfounded = 0;
        right.PausedUntil = reporter.Call.Now + Pause;
        Moderation.Notify(reporter, RegularMailing.REPORT_ABILITY_BANNED, $"{PauseInDays}");
    }
}
