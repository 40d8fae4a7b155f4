namespace Kiv.Client.Platform;

public static class SimpleClipboard
{
    public static void SetText(string text) => Host.Current.Platform.Clipboard = text;

    public static string GetText() => Host.Current.Platform.Clipboard;
}

public static class JOVHandHeld
{
    /// <summary>Shakes the game pads and calls the player back to the window, unless that is switched off.</summary>
    public static void Vibrate()
    {
        if (DevicePreferences.Instance.BasicVibrationOn)
            Host.Current.Platform.Vibrate(TimeSpan.FromSeconds(0.4));
    }
}

public static class FPSLimiter
{
    private const int LowRate = 30;

    /// <summary>Applies the player's setting. Else frames follow the display in menus and matches alike: any other rate would judder.</summary>
    public static void SetLimit() => Host.Current.Platform.FrameRateLimit = DevicePreferences.Instance.FPSType == DevicePreferences.EFPSType.kLow ? LowRate : 0;
}
