namespace Kiv.Client.Stages;

public static partial class UISceneManager
{
    public static bool HasOpenPopup => State.OpenedPopups.Count > 0;

    /// <summary>Whether another popup is open above the window. Outside the lobby, the window itself is one of the popups.</summary>
    public static bool HasPopupAbove(IClosePopup window) => State.OpenedPopups is [.., var last] && last != window;

    public static bool IsTutorialRunning() => StageTutorials.Current?.IsRunning == true;

    /// <summary>
    /// Adds a popup to those that the back key closes, below those that are in front of it. A popup that opens during a tutorial is only
    /// added at its end.
    /// </summary>
    public static void OnPopupOpened(IClosePopup popup)
    {
        var popups = IsTutorialRunning() ? State.PopupsOfTutorial : State.OpenedPopups;
        if (!State.OpenedPopups.Contains(popup) && !popups.Contains(popup))
            popups.Insert(popups.FindLastIndex(other => other.FrontOrder <= popup.FrontOrder) + 1, popup);
    }

    public static bool OnPopupClosed(IClosePopup popup)
    {
        State.PopupsOfTutorial.Remove(popup);
        return State.OpenedPopups.Remove(popup);
    }

    /// <summary>Lets the back key close the popups that a tutorial has left open.</summary>
    internal static void OnTutorialEnded()
    {
        var left = State.PopupsOfTutorial.ToArray();
        State.PopupsOfTutorial.Clear();
        foreach (var popup in left)
            OnPopupOpened(popup);
    }

    public static bool CloseLastPopup()
    {
        if (State.OpenedPopups is not [.., var popup] || !popup.CanClosePopup())
            return false;
        // Remove the popup first, because a message box with more messages adds itself again when it closes.
        State.OpenedPopups.Remove(popup);
        popup.ClosePopup();
        return true;
    }

    /// <summary>Closes the popup if it is open, because something more urgent comes.</summary>
    public static void ClosePopup<T>() where T : IClosePopup => State.OpenedPopups.OfType<T>().FirstOrDefault()?.ClosePopup();

    /// <summary>Closes popups that would cover the next stage, such as a question that is open when a match begins.</summary>
    internal static void ClosePopupsOfStage()
    {
        foreach (var popup in State.OpenedPopups.FindAll(static popup => !popup.OutlivesStage))
            if (State.OpenedPopups.Remove(popup))
                Host.Current.Guard(popup, static left => left.ClosePopup());
    }

    public static void ForceCloseAllPopups()
    {
        foreach (var popup in State.OpenedPopups.ToArray())
            popup.ClosePopup();
        ForgetPopups();
    }

    /// <summary>
    /// Wraps the handler of a reply that opens a stage or window. It runs only if the player is still on the same screen and hasn't opened
    /// another popup.
    /// </summary>
    /// <param name="otherwise">Runs if the player has gone elsewhere, for example to inform the server.</param>
    /// <param name="opensPopup">True for a popup. It may then open behind those that stay in front of it, such as an invitation.</param>
    public static Action<T> IfStillHere<T>(Action<T> open, Action? otherwise = null, bool opensPopup = false)
    {
        var (scene, popups) = (GetLastScene(), State.OpenedPopups.ToArray());
        return reply =>
        {
            var newer = State.OpenedPopups.FindAll(popup => !popups.Contains(popup) && !(opensPopup && popup.FrontOrder > 0));
            if (GetLastScene() == scene && newer.Count == 0)
                open(reply);
            else
                otherwise?.Invoke();
        };
    }

    /// <summary>Covers the whole screen, so that the player can't click anything.</summary>
    public static void BlockScreenTouch()
    {
        KivUIs.Instance.LoadUI<ProxyData_FullBlockScreen>(UISlotType.kGlobal_FullBlockScreen);
        KivUIs.Instance.ActivateSlot(UISlotType.kGlobal_FullBlockScreen);
    }

    public static void UnBlockScreenTouch() => KivUIs.Instance.UnloadUI(UISlotType.kGlobal_FullBlockScreen);

    /// <summary>Clears the list of open popups after their slots were unloaded without closing them.</summary>
    internal static void ForgetPopups()
    {
        State.OpenedPopups.Clear();
        State.PopupsOfTutorial.Clear();
    }
}
