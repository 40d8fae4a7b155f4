using Kiv.Engine.Ui;

namespace Kiv.Client.Widgets;

/// <summary>
/// Protects the main button of a lobby: a press of Enter may have been meant for a screen that has just closed. The player then reads that
/// a second press starts the game.
/// </summary>
/// <param name="lobby">The slot of the button. Guides press it in another way, and aren't refused.</param>
internal sealed class EnterGuard(UISlotType lobby)
{
    /// <summary>
    /// For this many seconds after a screen or popup has closed, a press of Enter may still have been meant for it. After a match it is
    /// longer, because the results have many pages.
    /// </summary>
    private const double SecondsOfDoubt = 0.6, SecondsOfDoubtAfterMatch = 1.5;

    /// <summary>
    /// If the player presses Enter again within this time, they can't have read the hint that a second press starts a match.
    /// </summary>
    private const double SecondsToRead = 0.8;

    /// <summary>A player who presses Enter again and again sees the lobby for this time first.</summary>
    private const double SecondsOfCalm = 2.5;

    /// <summary>A player who presses Enter again and again faster than this doesn't look at the screen.</summary>
    private const double SecondsToLook = 0.4;

    private int _hint;
    private double _lastBusyAt = Now, _askedAt = double.NegativeInfinity;

    /// <summary>A frame in which the lobby loads counts only for a moment here, because the player doesn't see the lobby yet.</summary>
    private static double Now => Host.Current.Clock.UnscaledTime;

    /// <summary>Call this in each frame in which something covers the lobby.</summary>
    public void NoteBusy() => _lastBusyAt = Now;

    /// <summary>Call this when the button is pressed. If it returns true, the press doesn't count.</summary>
    public bool Refuses(bool followsMatch)
    {
        if (IsInDoubt(followsMatch))
        {
            _hint = Shared1LineMessagePopup.Instance.AddTask(DeviceWords.Get("LOBBY:MSG_AGAIN_TO_PLAY"), 2, isModal: false);
            return true;
        }
        Shared1LineMessagePopup.Instance.Withdraw(_hint);
        return false;
    }

    private bool IsInDoubt(bool followsMatch)
    {
        if (EventSystem.Current is not { IsUsedByKey: true, Used: { } used } events || used.FindAbove<UISlot>()?.SlotType != lobby)
            return false;
        var (now, pause) = (Now, events.PauseBeforeSubmit);
        var isMeant = pause > SecondsToRead
            ? now > _lastBusyAt + (followsMatch ? SecondsOfDoubtAfterMatch : SecondsOfDoubt) || _askedAt > _lastBusyAt
            : pause > SecondsToLook && now > _lastBusyAt + SecondsOfCalm;
        if (!isMeant)
            _askedAt = now;
        return !isMeant;
    }
}
