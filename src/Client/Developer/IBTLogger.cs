using System.Text.Json;
using Kiv.Client.Platform;
using R3;

namespace Kiv.Client.Developer;

/// <summary>Gathers how long replies took, and posts them a minute after the first. What fails to arrive is dropped.</summary>
public sealed class IBTLogger : Singleton<IBTLogger>
{
    private readonly List<string> _collected = [];

    /// <summary>Without one nothing is gathered.</summary>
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
