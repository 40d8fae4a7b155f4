namespace Kiv.Client.Stages;

/// <summary>Tells the server how long the player stays in each stage, screen and tab. Visits that end together go in one message.</summary>
public sealed class UserBehaviourLogManager : JOVSingleton<UserBehaviourLogManager>, IUpdate
{
    private const int THROTTLING_MESSAGE_INTERVAL = 1;

    private CSLogUserBehavior _logRequest = new();
    private long? _dueAfterFrame;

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

    /// <summary>What was gathered while nobody was logged in waits for the login.</summary>
    public void Update()
    {
        if (!(Host.Clock.Frame > _dueAfterFrame) || KivGameServerManager.Instance is not { CanSendMessage: true, IsLoggedIn: true } server)
            return;
        _dueAfterFrame = null;
        if (server.SendCSLogUserBehaviour(_logRequest))
            _logRequest = new CSLogUserBehavior();
    }

    private void Record(LogResolver visit, TimeSpan stay)
    {
        _dueAfterFrame = Host.Clock.Frame + THROTTLING_MESSAGE_INTERVAL;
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
