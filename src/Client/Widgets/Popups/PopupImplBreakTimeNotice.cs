/*
 * Show either runs the caller's callback at once or leaves it to the OK button, which can store
 * the time of the click as text that IsSkipToday later reads back, so both must use the same clock
 * and culture.
 */
using System.Globalization;

namespace Kiv.Client.Widgets;

/// <summary>
/// Announces that ranked matches are taking a break, and then continues to the match. Continues at once if the player has hidden the notice
/// for today.
/// </summary>
public sealed class PopupImplBreakTimeNotice() : PopupImpl(UISlotType.kBreakTimeNoticePopup)
{
    private static readonly TimeSpan SkippedFor = TimeSpan.FromHours(23);

    /// <summary>
    /// Text that can't be parsed counts as not skipped. A choice stored at 20:00 holds until 19:00
    /// the next day.
    /// </summary>
    public static bool IsSkipToday() =>
        DateTime.TryParse(DevicePreferences.Instance.SkipMatchingBreakTimePopupToday, CultureInfo.InvariantCulture, out var asked)
        && ServerTime.LocalNow - asked <= SkippedFor;

    public void Show(Action proceedToMatch)
    {
        if (IsSkipToday())
        {
            proceedToMatch();
            return;
        }
        Load();
        Show();
        var view = (ProxyData_BreakTimeNoticePopup)ProxyRef!;
        // Only the out value goes into the message, on its second line; the returned state is
        // ignored.
        DataManager.User.GetGameModeOpenState(GameMode.GM_SCORING_INDIV, out var left);
        view.MessageLabel.Value = $"{I18N.Get("WIDGET:MSG_BREAK_TIME")}\n{left}";
        view.OkButton.Value = () =>
        {
            if (view.SkipPopupToggle)
                DevicePreferences.Instance.SkipMatchingBreakTimePopupToday = ServerTime.LocalNow.ToString(CultureInfo.InvariantCulture);
            Unload();
            proceedToMatch();
        };
    }
}

public sealed class ProxyData_BreakTimeNoticePopup : ProxyData
{
    public readonly ToggleField SkipPopupToggle = new();
    public readonly ButtonField OkButton = new();
    public readonly StringField MessageLabel = new();
}
