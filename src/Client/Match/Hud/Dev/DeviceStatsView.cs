/*
 * Builds its text at most once per second and returns the stored text in the frames between.
 */
namespace Kiv.Client.Match;

/// <summary>Shows the frames per second, their average, the memory and the processor load. A click restarts the average.</summary>
public sealed class DeviceStatsView : StatsOverlay
{
    private string _text = nameof(DeviceStatsView);
    private float _seconds, _average, _weight;
    private TimeSpan _busy = Environment.CpuUsage.TotalTime;

    public static DeviceStatsView Create() => Create<DeviceStatsView>("at=top-right+0,0 300x140 text-align=TopRight color=#FF0000");

    protected override void Restart() => (_average, _weight) = (0, 0);

    protected override string Describe()
    {
        var frame = Host.Clock.UnscaledDelta;
        _seconds += frame;
        if (_seconds < 1)
            return _text;
        // This is the rate of the latest frame alone: 0.02 seconds give 50.
        var current = MathF.Round(1 / frame);
        _weight += _seconds;
        // A mean weighted by time. Readings of 60 and then 30, a second apart, give 60 and then
        // 45.
        _average += (current - _average) / _weight;
        // The old value is read before the new one is stored, so the difference covers just this
        // interval.
        var (before, now) = (_busy, _busy = Environment.CpuUsage.TotalTime);
        _text = $"{current} fps \n{MathF.Round(_average)} avg \n{Environment.WorkingSet >> 20}MB RAM \n{(now - before).TotalSeconds / _seconds:P0} CPU ";
        _seconds = 0;
        return _text;
    }
}
