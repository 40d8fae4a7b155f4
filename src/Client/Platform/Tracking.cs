namespace Kiv.Client.Platform;

/// <summary>Steps of a player's way that a publisher would count. They go to the log and nowhere else.</summary>
public static class QdAdsWrapper
{
    public static void TrackingEvent(string eventName) => Debug.Log($"Event {eventName}");

    public static void TrackingPurchase(string productId, float price, string currency) => Debug.Log($"Purchase {productId} {price} {currency}");
}

/// <summary>Stands where an advertiser's wall of offers would. It has none to show.</summary>
public sealed class OfferwallWrapper : Singleton<OfferwallWrapper>
{
    /// <summary>The placement's name and the id of the billing row that the player wants.</summary>
    public Action<string, string>? OnPurchaseRequest { get; set; }

    public static void RequestContent(string placement) => Debug.Log($"Offers {placement}");

    /// <summary>Once for each account.</summary>
    public static void TrackEvent(string eventName, string loginId)
    {
        var (preferences, key) = (Host.Current.Preferences, $"OFFERWALL_{eventName}_{loginId}");
        if (preferences.GetInt(key) != 0)
            return;
        TrackEvent(eventName);
        preferences.Set(key, 1);
        preferences.Save();
    }

    /// <summary>Every time.</summary>
    public static void TrackEvent(string eventName) => Debug.Log($"Offer event {eventName}");
}
