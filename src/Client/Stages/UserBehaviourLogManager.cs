using Kiv.Client.Util;
using Kiv.Common;
using Kiv.Protocol;

namespace Kiv.Client.Stages;

/// <summary>Tells the server how long the player stays in each stage, screen and tab. Visits that end together go in one message.</summary>
public sealed class UserBehaviourLogManager : JOVSingleton<UserBehaviourLogManager>
{
    private readonly CSLogUserBehavior _logRequest = new();

    /// <param name="featureName">The class name of a stage or screen loses its prefix: "StageImplMail" is logged as "mail".</param>
    public LogResolver StartLogging(string? featureName, string? tabName = null)
    {
        var name = featureName ?? "";
        foreach (var prefix in (ReadOnlySpan<string>)["GameStage", "StageImpl"])
            if (name.StartsWith(prefix, StringComparison.Ordinal))
                name = name[prefix.Length..].ToSnakeCase();
        return new LogResolver(this, name, tabName ?? "");
    }

    /// <summary>Ends a visit that is still running, and drops it.</summary>
    public static bool TryFinishLogging(ref LogResolver? resolver)
    {
        if (resolver is not { IsResolved: false })
            return false;
        resolver.Resolve();
        resolver = null;
        return true;
    }

    private void Record(LogResolver visit, TimeSpan stay)
    {
        _logRequest.feature_name.Add(visit.FeatureName);
        _logRequest.tab_name.Add(visit.TabName);
        _logRequest.stay_time_in_seconds.Add((int)stay.TotalSeconds);
    }

    /// <summary>One running visit.</summary>
    public sealed class LogResolver(UserBehaviourLogManager log, string featureName, string tabName)
    {
        private readonly TimeSpan _start = log.Host.Clock.Uptime;

        public string FeatureName => featureName;
        public string TabName => tabName;
        public bool IsResolved { get; private set; }

        public void Resolve()
        {
            if (IsResolved)
                return;
            IsResolved = true;
            log.Record(this, log.Host.Clock.Uptime - _start);
        }
    }
}
