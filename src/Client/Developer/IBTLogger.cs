using System.Text.Json;
using Kiv.Client.Platform;
using R3;

namespace Kiv.Client.Developer;

/// <summary>
/// Collects how long the server's replies took, and uploads the times a minute after the first one. Times whose upload fails are dropped.
/// </summary>
public sealed class IBTLogger : Singleton<IBTLogger>
{
    private readonly List<string> _collected = [];

    /// <summary>The address to which the times are sent. If it is empty, nothing is collected.</summary>
    public string TargetURI { get; set; } = "";

    public void Log(string name, double latency, DateTime sent, string server)
    {
        if (TargetURI == "")
            return;
        if (_collected.Count == 0)
            Observable.Timer(TimeSpan.FromMinutes(1)).Subscribe(_ => Send());
        var quotedName = JsonSerializer.Serialize(name);
        var quotedServer = JsonSerializer.Serialize(server);
        _collected.Add(FormattableString.Invariant(
            $$"""{"sc_name":{{quotedName}},"latency":{{latency:F8}},"reg_date":"{{sent:yyyyMMddHHmmss}}","server":{{quotedServer}}}"""));
    }

    private void Send()
    {
        _ = Web.Instance.PostJsonAsync(TargetURI, $"[{string.Join(',', _collected)}]");
        _collected.Clear();
    }
}
