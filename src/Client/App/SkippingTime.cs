namespace Kiv.Client.App;

/// <summary>The time of the system, which can be told to jump ahead.</summary>
public sealed class SkippingTime : TimeProvider
{
    private long _skipped;

    public override long GetTimestamp() => base.GetTimestamp() + _skipped;

    public void Skip(double seconds) => _skipped += (long)(seconds * TimestampFrequency);
}
