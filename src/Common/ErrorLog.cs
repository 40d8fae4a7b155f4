namespace Kiv.Common;

/// <summary>
/// Collects all errors that are logged while this object exists. The program goes on after such an error, but a test should fail.
/// </summary>
public sealed class ErrorLog : IDisposable
{
    private readonly List<string> _entries = [];
    private readonly Lock _lock = new();

    public ErrorLog() => Debug.Written += Note;

    /// <summary>Returns the errors since the last call.</summary>
    public string[] Take()
    {
        lock (_lock)
        {
            var taken = _entries.ToArray();
            _entries.Clear();
            return taken;
        }
    }

    public void Dispose() => Debug.Written -= Note;

    private void Note(LogKind kind, string message)
    {
        if (kind < LogKind.Error)
            return;
        lock (_lock)
            _entries.Add(message);
    }
}
