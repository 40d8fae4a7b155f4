/*
 * Collects log messages from Debug.Written between construction and Dispose, and keeps the newest
 * 500 entries in memory. The list serves as the lock for itself and for the last measurement, and
 * readers get a copy, so they can go through it while new messages arrive.
 */
namespace Kiv.Client.Developer;

/// <summary>
/// The last lines of the log, each with the time and the change in memory since the line before. Can be called from any thread.
/// </summary>
internal sealed class LogCapture : IDisposable
{
    private const int MostLines = 500, MaxLogMessageLength = 4095;
    private const string TruncateMessage = "...<text is too long. truncated>";

    private readonly List<(LogKind Kind, string Text)> _lines = [];
    private (double Time, long Heap, long Whole) _last = Measure();

    public LogCapture() => Debug.Written += Add;

    public (LogKind Kind, string Text)[] NewestFirst()
    {
        lock (_lines)
            return [.. Enumerable.Reverse(_lines)];
    }

    public void Clear()
    {
        lock (_lines)
            _lines.Clear();
    }

    public void Dispose() => Debug.Written -= Add;

    private static (double, long, long) Measure() => (Uptime.ElapsedSeconds, GC.GetTotalMemory(false), Environment.WorkingSet);

    /// <summary>
    /// Keeps the result within 4095 characters: the mark has 32, so a text of 5000 is cut to 4063
    /// plus the mark. The head that Add puts before it is not counted.
    /// </summary>
    private static string Cut(string text) =>
        text.Length < MaxLogMessageLength - TruncateMessage.Length ? text : text[..(MaxLogMessageLength - TruncateMessage.Length)] + TruncateMessage;

    private void Add(LogKind kind, string message)
    {
        var parts = message.Split('\n');
        string[] lines = kind >= LogKind.Error ? ["[BEGIN_OF]" + parts[0], .. parts[1..], "[END_OF]" + parts[0]] : [message];
        lock (_lines)
        {
            // The tuple is evaluated from left to right, so the old reading is taken before the
            // new one replaces it.
            var (before, now) = (_last, _last = Measure());
            var head = $"[{kind}/TimeΔ:{now.Item1 - before.Time:F3}/HeapΔ:{now.Item2 - before.Heap}/RamΔ:{now.Item3 - before.Whole}] ";
            _lines.AddRange(lines.Select(line => (kind, head + Cut(line))));
            _lines.RemoveRange(0, Math.Max(0, _lines.Count - MostLines));
        }
    }
}
