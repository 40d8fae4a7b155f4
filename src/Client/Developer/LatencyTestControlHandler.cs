namespace Kiv.Client.Developer;

/// <summary>Remembers when the program started. The developers' view shows it.</summary>
public sealed class LatencyTestControlHandler : JOVSingleton<LatencyTestControlHandler>
{
    public DateTime WakeupTimeUtc { get; private set; }

    public void Initialize() => WakeupTimeUtc = DateTime.UtcNow;
}
