using System.Collections;
using System.Runtime;
using Kiv.Client.Developer;
using Kiv.Client.Match;
using Kiv.Client.Platform;
using Kiv.Engine.Content;
using Kiv.Engine.Drawing;

namespace Kiv.Client.Launch;

/// <summary>
/// Shows the splash pictures while the program starts. The launch begins behind them as soon as everything is loaded.
/// </summary>
public sealed class LauncherStartup : JOVSingleton<LauncherStartup>
{
    private const float FadeStart = 1.7f, FadeTime = 0.75f, ShortestFade = 0.4f;

    private ProxyData_Splash _splash = null!;
    private bool _haveStagesStarted;

    /// <summary>While true, the splash stays on the screen and hides what happens behind it.</summary>
    public bool IsHeld { get; set; }

    private bool MustWait => IsHeld || DeveloperView.Instance.HoldsLaunch || !Bootstrap.IsBootDone && Bootstrap.ErrorOnBootup == null;

    /// <summary>Waits until the player can see what is behind the splash.</summary>
    public static Wait WaitForSplash() => Wait.Until(static () => KivUIs.Instance.GetSlotStatus(UISlotType.kLauncher_Splash) == UISlotStatus.kUnloaded);

    protected override void OnStart()
    {
        // Until the user's first press, hints name the device of their last match.
        Host.Input.Device = SteeringDevice.Current;
        _splash = KivUIs.Instance.Open<ProxyData_Splash>(UISlotType.kLauncher_Splash);
        QdAdsWrapper.TrackingEvent("01_Applaunch");
        OfferwallWrapper.TrackFirstStep("I01. AppLaunch");
        StartRoutine(ShowPictures());
        StartRoutine(StartStages());
    }

    private static string[] ReadSplashList() =>
        Bootstrap.Options.ShowsSplash && !SplashSkipperUtility.IsSplashScreenSkippable && JOVResources.Load<TextResource>("Splash/SplashList") is { } list
            ? list.Text.Split('\n', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries)
            : [];

    private IEnumerator ShowPictures()
    {
        foreach (var path in ReadSplashList())
            yield return ShowPicture(path);
        yield return Wait.Until(() => _haveStagesStarted);
        KivUIs.Instance.UnloadUI(UISlotType.kLauncher_Splash);
        // Until now the splash would have covered the question, so closing the window ended the program at once.
        Host.CloseRequested = PopupImplQuitApplication.OnWindowClosed;
    }

    private IEnumerator StartStages()
    {
        while (MustWait)
            yield return null;
        if ((Bootstrap.ErrorOnBootup ?? InitializeStages()) is not { } error)
            yield break;
        _splash.Failure.Value = $"{error.GetType().Name}\n{error.Message}\n{error.StackTrace}";
        _splash.FailureActive.Value = true;
    }

    private IEnumerator ShowPicture(string path)
    {
        _splash.Picture.Value = JOVResources.Load<Sprite>(path);
        _splash.PictureActive.Value = true;
        _splash.Dark.ColorValue = new Color(0, 0, 0, 0);
        // Measure real time, because the rehearsal makes frame time jump. If the start takes too long, the final fade is shorter.
        var start = Host.Clock.UtcNow;
        while (Passed() < FadeStart || MustWait)
            yield return null;
        var fadeStart = Passed();
        var fadeTime = Math.Clamp(FadeStart + FadeTime - fadeStart, ShortestFade, FadeTime);
        while (Passed() < fadeStart + fadeTime)
        {
            _splash.Dark.ColorValue = new Color(0, 0, 0, 1 - MathF.Cos(Math.Clamp((Passed() - fadeStart) / fadeTime, 0, 1) * MathF.PI / 2));
            yield return null;
        }

        float Passed() => (float)(Host.Clock.UtcNow - start).Duration().TotalSeconds;
    }

    /// <summary>Creates the stages and enters the first one.</summary>
    private Exception? InitializeStages()
    {
        try
        {
            // PERF: a profile holds 16,000 methods at most, so the methods on the way to the lobby have one of their own.
            ProfileOptimization.StartProfile("lobby.profile");
            GameStageContainer.Instance.Initialize();
            _haveStagesStarted = true;
            return null;
        }
        catch (Exception error)
        {
            GameStageContainer.Instance.Object.Destroy();
            Debug.LogException(error);
            return error;
        }
    }
}

public sealed class ProxyData_Splash : ProxyData
{
    public readonly SpriteField Picture = new(), Dark = new();
    public readonly BoolField PictureActive = new(), FailureActive = new();
    public readonly StringField Failure = new();
}

/// <summary>A mark that is set during a match. If the program crashes and restarts, it skips the splash and returns to the match.</summary>
public static class SplashSkipperUtility
{
    private const string Key = "SPLASH_SKIPPER_EXPIRE_IN_UNIXTS";

    public static bool IsSplashScreenSkippable => Host.Current.Preferences.GetInt(Key) is not 0 and var mark && DateTime.Now.ToTimestamp() >= mark;

    public static void SetSkipSplashUntil(DateTime time)
    {
        Host.Current.Preferences.Set(Key, (int)time.ToTimestamp());
        Host.Current.Preferences.Save();
    }

    public static void UnsetSkipSplashExpiration()
    {
        Host.Current.Preferences.Remove(Key);
        Host.Current.Preferences.Save();
    }
}
