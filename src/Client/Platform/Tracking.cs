namespace Kiv.Client.Platform;

/// <summary>Logs the events that a publisher would count. They are sent nowhere.</summary>
public static class QdAdsWrapper
{
    public static void TrackingEvent(string eventName) => Debug.Log($"Event {eventName}");

    /// <summary>Starts logging the levels that the player reaches. A second call changes nothing.</summary>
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

/// <summary>Takes the place of an advertiser's list of offers. It has no offers to show.</summary>
public sealed class OfferwallWrapper : Singleton<OfferwallWrapper>
{
    /// <summary>Used instead of a login id before the player has an account.</summary>
    private const string EMPTY_LOGIN_ID = "empty";

    /// <summary>The steps from the first start to the lobby, in their order.</summary>
    private static readonly string[] FirstSteps =
    [
        "I01. AppLaunch", "I04. ST1stTuto_LV", "I05. FN1stTuto_LV", "I06-1. GuxLogin", "I06-2. GuxLoginSuccess", "I07. CharacterName", "I08. EnterGame",
    ];

    /// <summary>Gets the name of the place in the game, and the id of the billing row that the player wants to buy.</summary>
    public Action<string, string>? OnPurchaseRequest { get; set; }

    public static void RequestContent(string placement) => Debug.Log($"Offers {placement}");

    /// <summary>Logs the event once for each account.</summary>
    public static void TrackEvent(string eventName, string loginId)
    {
        if (IsUsedEvent(eventName, loginId))
            return;
        TrackEvent(eventName);
        Host.Current.Preferences.Set(MakePrefKey(eventName, loginId), 1);
        Host.Current.Preferences.Save();
    }

    /// <summary>
    /// Logs the step once for this installation, and only if the previous step was logged. Players who began on another computer aren't
    /// counted.
    /// </summary>
    public static void TrackFirstStep(string eventName)
    {
        var index = Array.IndexOf(FirstSteps, eventName);
        if (index == 0 || IsUsedEvent(FirstSteps[index - 1], EMPTY_LOGIN_ID))
            TrackEvent(eventName, EMPTY_LOGIN_ID);
    }

    /// <summary>Logs the event every time.</summary>
    public static void TrackEvent(string eventName) => Debug.Log($"Offer event {eventName}");

    private static string MakePrefKey(string eventName, string loginId) => $"OFFERWALL_{loginId}_{eventName}";

    private static bool IsUsedEvent(string eventName, string loginId) => Host.Current.Preferences.GetInt(MakePrefKey(eventName, loginId)) != 0;
}
