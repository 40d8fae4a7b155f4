namespace Kiv.Common;

public static class DateTimeExtension
{
    public static DateTime FromUtcTimestamp(long seconds) => DateTime.UnixEpoch.AddSeconds(seconds);

    public static DateTime FromUtcTimestampInMs(long milliseconds) => DateTime.UnixEpoch.AddMilliseconds(milliseconds);

    /// <summary>Returns the seconds since 1970. The time counts as UTC.</summary>
    public static long ToTimestamp(this DateTime self) => (self.Ticks - DateTime.UnixEpoch.Ticks) / TimeSpan.TicksPerSecond;
}
