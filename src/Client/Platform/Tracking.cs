namespace Kiv.Client.Platform;

/// <summary>Steps of a player's way that a publisher would count. They go to the log and nowhere else.</summary>
public static class QdAdsWrapper
{
    public static void TrackingEvent(string eventName) => Debug.Log($"Event {eventName}");

    /// <summary>From now on the levels that count are told. Calling it again changes nothing.</summary>
    public static void BindUserLevel()
    {
        var level = DataManager.User.ServerData.Level;
        level.OnChanged -= TrackLevel;
        level.OnChanged += TrackLevel;
    }

    public static void TrackingPurchase(string productId, float price, string currency) => Debug.Log($"Purchase {productId} {price} {currency}");

    private static void TrackLevel(int level)
    {
        if (level is 5 or 10)
            TrackingEvent(level == 5 ? "04_Level5" : "05_Level10");
    }
}

/// <summary>Stands where an advertiser's wall of offers would. It has none to show.</summary>
public sealed class OfferwallWrapper : Singleton<OfferwallWrapper>
{
    /// <summary>Stands for this installation, where no account is known yet.</summary>
    private const string EMPTY_LOGIN_ID = "empty";

    /// <summary>From the first start into the lobby.</summary>
    private static readonly string[] FirstSteps =
    [
        "I01. AppLaunch", "I04. ST1stTuto_LV", "I05. FN1stTuto_LV", "I06-1. GuxLogin", "I06-2. GuxLoginSuccess", "I07. CharacterName", "I08. EnterGame",
    ];

    /// <summary>The placement's name and the id of the billing row that the player wants.</summary>
    public Action<string, string>? OnPurchaseRequest { get; set; }

    public static void RequestContent(string placement) => Debug.Log($"Offers {placement}");

    /// <summary>Once for each account.</summary>
    public static void TrackEvent(string eventName, string loginId)
    {
        if (IsUsedEvent(eventName, loginId))
            return;
        TrackEvent(eventName);
        Host.Current.Preferences.Set(MakePrefKey(eventName, loginId), 1);
        Host.Current.Preferences.Save();
    }

    /// <summary>Once for this installation, and only after the step before it: players who began elsewhere aren't counted.</summary>
    public static void TrackFirstStep(string eventName)
    {
        var index = Array.IndexOf(FirstSteps, eventName);
        if (index == 0 || IsUsedEvent(FirstSteps[index - 1], EMPTY_LOGIN_ID))
            TrackEvent(eventName, EMPTY_LOGIN_ID);
    }

    /// <summary>Every time.</summary>
    public static void TrackEvent(string eventName) => Debug.Log($"Offer event {eventName}");

    private static string MakePrefKey(string eventName, string loginId) => $"OFFERWALL_{loginId}_{eventName}";

    private static bool IsUsedEvent(string eventName, string loginId) => Host.Current.Preferences.GetInt(MakePrefKey(eventName, loginId)) != 0;
}
