namespace Kiv.Common.Tests;

/// <summary>Captures the log entries written in this test's own async flow.</summary>
public sealed class LogCapture : IDisposable
{
    private static readonly AsyncLocal<LogCapture?> Current = new();

    static LogCapture() => Debug.Written += (_, message) => Current.Value?.Entries.Add(message);

    public LogCapture() => Current.Value = this;

    public List<string> Entries { get; } = [];

    public void Dispose() => Current.Value = null;
}
