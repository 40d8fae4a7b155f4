namespace Kiv.Client.Platform;

public static class SimpleClipboard
{
    public static void SetText(string text) => Host.Current.Platform.Clipboard = text;

    public static string GetText() => Host.Current.Platform.Clipboard;
}

public static class JOVHandHeld
{
    /// <summary>Makes the game pads vibrate and the window ask for attention, unless the player has switched that off.</summary>
    public static void Vibrate()
    {
        if (DevicePreferences.Instance.BasicVibrationOn)
            Host.Current.Platform.Vibrate(TimeSpan.FromSeconds(0.4));
    }
}

public static class FPSLimiter
{
    private const int LowRate = 30;

    /// <summary>
    /// Applies the player's setting. Without a limit, the frame rate follows the display, because any other rate would judder.
    /// </summary>
    public static void SetLimit() => Host.Current.Platform.FrameRateLimit = DevicePreferences.Instance.FPSType == DevicePreferences.EFPSType.kLow ? LowRate : 0;
}
