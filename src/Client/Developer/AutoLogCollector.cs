using System.Collections.Concurrent;
using System.Text.Json;
using Kiv.Client.Platform;

namespace Kiv.Client.Developer;

/// <summary>Writes the log of this run into a file, and uploads the file every half minute until the receiver confirms it.</summary>
public sealed class AutoLogCollector : Component, IUpdate
{
    private const float SEND_INTERVAL = 30, TIMEOUT_IN_SEC = 30, FLUSH_INTERVAL = 10;

    private readonly Guid _launchGUID = Guid.NewGuid();
    private readonly ConcurrentQueue<string> _logs = [];
    private string _collectURL = "";
    private float _timeLeftToSend = SEND_INTERVAL, _timeLeftToFlush = FLUSH_INTERVAL;
    private Task<string>? _sending;

    private string LogFile => Path.Combine(Host.CacheFolder, "autolog", _launchGUID.ToString());

    public static AutoLogCollector Create(string url)
    {
        var collector = new SceneObject("LogCollector").Add<AutoLogCollector>();
        collector._collectURL = url;
        DeveloperView.Instance.CriticalLines.Add($"Collecting Device Logs\nDevice({DeviceID.Get()})\nLog({collector._launchGUID})\nLogServer:{url}");
        return collector;
    }

    public void Update()
    {
        if (_sending != null)
        {
            if (_sending.IsCompleted)
                EndSending(_sending);
            return;
        }
        if ((_timeLeftToFlush -= Host.Clock.UnscaledDelta) <= 0)
            Flush();
        if ((_timeLeftToSend -= Host.Clock.UnscaledDelta) <= 0)
            Send();
    }

    protected override void OnCreate() => Debug.Written += Note;

    protected override void OnDestroy() => Debug.Written -= Note;

    /// <summary>
    /// An unreadable answer counts as a confirmation, because a web server that doesn't know this upload would otherwise get the same log
    /// for ever.
    /// </summary>
    private static bool Confirms(string answer)
    {
        try
        {
            return answer != "" && JsonSerializer.Deserialize<ResponseForm>(answer) is null or { Result: "OK" };
        }
        catch (JsonException)
        {
            return true;
        }
    }

    private void Note(LogKind kind, string message) => _logs.Enqueue($"[{(kind == LogKind.Info ? "Log" : kind)}/{DateTime.Now}] {message}\n\n");

    private void Flush()
    {
        _timeLeftToFlush = FLUSH_INTERVAL;
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(LogFile)!);
            while (_logs.TryPeek(out var entry))
            {
                File.AppendAllText(LogFile, entry);
                _logs.TryDequeue(out _);
            }
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            // Stop for good: a full disk or a locked folder would cause another error at every further try.
            Object.Destroy();
            Debug.LogWarning($"The log isn't collected any more: {error.Message}");
        }
    }

    private void Send()
    {
        _timeLeftToSend = SEND_INTERVAL;
        if (File.Exists(LogFile))
            _sending = Web.Instance.PostJsonAsync(_collectURL,
                JsonSerializer.Serialize(new { DeviceID = DeviceID.Get(), AppendLogs = File.ReadAllText(LogFile), LaunchGUID = _launchGUID }))
                .WaitAsync(TimeSpan.FromSeconds(TIMEOUT_IN_SEC));
    }

    private void EndSending(Task<string> sent)
    {
        _sending = null;
        if (sent.IsCompletedSuccessfully && Confirms(sent.Result))
            File.Delete(LogFile);
    }

    private sealed record ResponseForm(string? Result);
}
