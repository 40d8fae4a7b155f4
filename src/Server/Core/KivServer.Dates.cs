using Microsoft.Data.Sqlite;

namespace Kiv.Server;

// Copies the database before a wrong date does harm that can't be undone.
public sealed partial class KivServer
{
    private const int DaysUntilCopy = 30;

    /// <summary>When <see cref="NoteDate"/> last stored the date.</summary>
    private long _dateNoted;

    /// <summary>
    /// Stores the date once a day. After a gap of more than a month, seasons end and many things run out. Perhaps this is only because the
    /// computer's date is wrong, so the server copies its database first. If a computer starts with an old date and then gets the right one,
    /// nothing ends, and an earlier copy stays.
    /// </summary>
    private void NoteDate(Call call)
    {
        if (call.IsWithin(_dateNoted, 24 * 60 * 60))
            return;
        var (days, today) = (call.Data.Get<LastDate>().Days, call.Calendar.Day);
        // Earlier versions stored only the last day of the rankings.
        var gap = today.Number - (days.Latest ?? call.Data.Get<Seasons>().Open?.Day ?? 0);
        if (gap > DaysUntilCopy)
            CopyDatabase(gap);
        days.Advance(today);
        call.AfterCommit(() => _dateNoted = call.Now);
    }

    private void CopyDatabase(int days)
    {
        try
        {
            Debug.LogWarning($"By this computer's date, the server last ran {days} days ago. The accounts as they were then are in {_database.Copy()}. "
                + "If the date is wrong, docs/server.md says how to go back to them.");
        }
        catch (Exception error) when (error is SqliteException or IOException or UnauthorizedAccessException)
        {
            Debug.LogWarning($"By this computer's date, the server last ran {days} days ago. The accounts couldn't be copied: {error.Message}");
        }
    }

    [Stored("last-date")]
    private sealed class LastDate
    {
        public PeriodCount Days { get; set; } = new();
    }
}
