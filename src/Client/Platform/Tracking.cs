using Kiv.Common;

namespace Kiv.Client.Platform;

/// <summary>Steps of a player's way that a publisher would count. They go to the log and nowhere else.</summary>
public static class QdAdsWrapper
{
    public static void TrackingEvent(string eventName) => Debug.Log($"Event {eventName}");
}
