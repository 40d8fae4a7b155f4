namespace Kiv.Common.Tests;

/// <summary>Captures the log entries written in this test's own async flow.</summary>
public sealed class LogCapture : IDisposable
{
    private static readonly AsyncLocal<LogCapture?> _current = new();

    static LogCapture() => Debug.Written += (_, message) => _current.Value?.Entries.Add(message);

    public LogCapture() => _current.Value = this;

    public List<string> Entries { get; } = [];

    public void Dispose() => _current.Value = null;
}
