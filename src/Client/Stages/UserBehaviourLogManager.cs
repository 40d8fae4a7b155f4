namespace Kiv.Client.Stages;

/// <summary>
/// Reports to the server how long the player stays in each stage, screen and tab. Visits that end at the same time are sent together.
/// </summary>
public sealed class UserBehaviourLogManager : ComponentSingleton<UserBehaviourLogManager>, IUpdate
{
    private const int THROTTLING_MESSAGE_INTERVAL = 1;

    private CSLogUserBehavior _logRequest = new();
    private long? _dueAfterFrame;

    /// <param name="featureName">The name of a stage's or screen's class without its prefix is logged: "mail" for "StageImplMail".</param>
    public LogResolver StartLogging(string? featureName, string? tabName = null)
    {
        var name = featureName ?? "";
        foreach (var prefix in (ReadOnlySpan<string>)["GameStage", "StageImpl"])
            if (name.StartsWith(prefix, StringComparison.Ordinal))
                name = name[prefix.Length..].ToSnakeCase();
        return new LogResolver(this, name, tabName ?? "");
    }

    /// <summary>Ends the visit if it is still running, and sets the variable to null.</summary>
    public static bool TryFinishLogging(ref LogResolver? resolver)
    {
        if (resolver is not { IsResolved: false })
            return false;
        resolver.Resolve();
        resolver = null;
        return true;
    }

    /// <summary>Sends the finished visits. Without a login, they wait for the next one.</summary>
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

    /// <summary>A visit that is still running.</summary>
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
