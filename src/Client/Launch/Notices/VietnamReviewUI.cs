/*
 * Writes to the two views once a frame from a single routine. Show opens both slots and gives them
 * to a new instance, whose WakeUp starts Drive on the host. Drive picks the rating mark by the
 * status of the loading screens, and the warning by the unscaled time since it began.
 */
using System.Collections;

namespace Kiv.Client.Launch;

/// <summary>
/// The notices that one country requires: a rating mark, and two health warnings that take turns every hour. A host entry switches them on.
/// </summary>
public sealed class VietnamReviewUI
{
    /// <summary>
    /// A cycle lasts 3603 seconds and begins with the warning, so the first one appears at once.
    /// </summary>
    private const float WarningSeconds = 3, PauseSeconds = 3600;

    private static readonly UISlotType[] LoadingUITypes =
        [UISlotType.kTutorial_GameStartLoading, UISlotType.kInGame_MatchingInfo_Front, UISlotType.kLogin_Main, UISlotType.kLauncher_Main];

    private static readonly string[] Warnings = ["COMMON:MSG_HEALTH_WARNING", "COMMON:MSG_AGE_WARNING"];

    private Routine? _running;

    /// <summary>Opens the notices unless they are already open.</summary>
    public static void Show()
    {
        if (KivUIs.Instance.GetSlotStatus(UISlotType.kVietnam_OverlayUI) == UISlotStatus.kUnloaded)
            new VietnamReviewUI().WakeUp(KivUIs.Instance.Open<ProxyData_VietnamOverlay>(UISlotType.kVietnam_OverlayUI),
                KivUIs.Instance.Open<ProxyData_VietnamSplash>(UISlotType.kVietnam_SplashUI));
    }

    /// <summary>Runs both views until one of them is closed.</summary>
    public void WakeUp(ProxyData_VietnamOverlay overlay, ProxyData_VietnamSplash splash)
    {
        // A second call on the same instance replaces its routine, so that two of them don't write
        // to the views together.
        _running?.Stop();
        _running = Host.Current.StartRoutine(Drive(overlay, splash));
    }

    private static IEnumerator Drive(ProxyData_VietnamOverlay overlay, ProxyData_VietnamSplash splash)
    {
        var (clock, screens) = (Host.Current.Clock, KivUIs.Instance);
        var start = clock.UnscaledTime;
        while (screens.GetSlotStatus(UISlotType.kVietnam_OverlayUI) != 0 && screens.GetSlotStatus(UISlotType.kVietnam_SplashUI) != 0)
        {
            overlay.GradeMarkLoadingActive.Value = LoadingUITypes.Any(slot => (int)screens.GetSlotStatus(slot) == 2);
            // This reads the value that was set just above, so exactly one of the two marks is on.
            overlay.GradeMarkDefaultActive.Value = !overlay.GradeMarkLoadingActive;
            // The first value counts the finished cycles, the second the seconds since the current
            // one began. At 3604 seconds they are 1 and 1, which shows the second warning; at 7207
            // they are 2 and 1, which shows the first again.
            var (turn, into) = ((int)((clock.UnscaledTime - start) / (WarningSeconds + PauseSeconds)),
                (clock.UnscaledTime - start) % (WarningSeconds + PauseSeconds));
            splash.SplashActive.Value = into < WarningSeconds;
            splash.SplashMessage.Value = I18N.Get(Warnings[turn % Warnings.Length]);
            yield return null;
        }
    }
}

public sealed class ProxyData_VietnamOverlay : ProxyData
{
    public readonly BoolField GradeMarkLoadingActive = new(), GradeMarkDefaultActive = new();
}

public sealed class ProxyData_VietnamSplash : ProxyData
{
    public readonly BoolField SplashActive = new();
    public readonly StringField SplashMessage = new();
}
