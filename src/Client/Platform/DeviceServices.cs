namespace Kiv.Client.Platform;

public static class SimpleClipboard
{
    public static void SetText(string text) => Host.Current.Platform.Clipboard = text;

    public static string GetText() => Host.Current.Platform.Clipboard;
}

public static class JOVHandHeld
{
    /// <summary>Makes the window ask for attention, and the game pads vibrate, unless the player has switched that off.</summary>
    public static void Vibrate() =>
        Host.Current.Platform.Vibrate(DevicePreferences.Instance.BasicVibrationOn ? TimeSpan.FromSeconds(0.4) : TimeSpan.Zero);
}

public static class WindowSettings
{
    /// <summary>Applies the player's settings for the window, and stores the next switch to full screen or back by key.</summary>
    public static void Apply(Host host)
    {
        FPSLimiter.SetLimit();
        if (DevicePreferences.Instance.IsFullScreen)
            host.Platform.FullScreen = true;
        host.FullScreenSwitched += static isOn => DevicePreferences.Instance.IsFullScreen = isOn;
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
