using Microsoft.Data.Sqlite;

namespace Kiv.Server;

// Copies the database before a wrong date does harm that can't be undone.
public sealed partial class KivServer
{
    private const long Day = 24 * 60 * 60, LongGap = 30 * Day;

    /// <summary>When <see cref="NoteDate"/> last stored the date.</summary>
    private long _dateNoted;

    /// <summary>
    /// Stores the date once a day. After a gap of more than a month, seasons end and many things run out. Perhaps this is only because the
    /// computer's date is wrong, so the server copies its database first.
    /// </summary>
    private void NoteDate(Call call)
    {
        if (call.IsWithin(_dateNoted, Day))
            return;
        var last = call.Data.Get<LastDate>();
        var gap = call.Now - (last.Time ?? _database.FirstDay.ToUnixTimeSeconds());
        if (gap > LongGap)
            CopyDatabase(gap / Day);
        last.Time = call.Now;
        call.AfterCommit(() => _dateNoted = call.Now);
    }

    private void CopyDatabase(long days)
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
        public long? Time { get; set; }
    }
}
