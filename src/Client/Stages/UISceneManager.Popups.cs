namespace Kiv.Client.Stages;

public static partial class UISceneManager
{
    public static bool HasOpenPopup => State.OpenedPopups.Count > 0;

    public static bool IsTutorialRunning() => StageTutorials.Current?.IsRunning == true;

    /// <summary>Lists a popup for the back key, unless a tutorial runs.</summary>
    public static void OnPopupOpened(IClosePopup popup)
    {
        if (!IsTutorialRunning() && !State.OpenedPopups.Contains(popup))
            State.OpenedPopups.Add(popup);
    }

    public static bool OnPopupClosed(IClosePopup popup) => State.OpenedPopups.Remove(popup);

    public static bool CloseLastPopup()
    {
        if (State.OpenedPopups is not [.., var popup] || !popup.CanClosePopup())
            return false;
        // Removed first, since a box with more messages registers itself again as it closes.
        State.OpenedPopups.Remove(popup);
        popup.ClosePopup();
        return true;
    }

    /// <summary>Closes a popup that something more urgent overtakes, if it is open.</summary>
    public static void ClosePopup<T>() where T : IClosePopup => State.OpenedPopups.OfType<T>().FirstOrDefault()?.ClosePopup();

    /// <summary>Closes what would lie over the next stage, such as a question when a match is found.</summary>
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
    /// For a place or window that the server must allow first: it stays away if the player has gone on or opened something else by then.
    /// </summary>
    /// <param name="otherwise">Such as to tell the server that nobody comes.</param>
    public static Action<T> IfStillHere<T>(Action<T> open, Action? otherwise = null)
    {
        var (scene, popups) = (GetLastScene(), State.OpenedPopups.ToArray());
        return reply =>
        {
            if (GetLastScene() == scene && State.OpenedPopups.TrueForAll(popups.Contains))
                open(reply);
            else
                otherwise?.Invoke();
        };
    }

    /// <summary>Covers everything, so that nothing can be touched.</summary>
    public static void BlockScreenTouch()
    {
        KivUIs.Instance.LoadUI<ProxyData_FullBlockScreen>(UISlotType.kGlobal_FullBlockScreen);
        KivUIs.Instance.ActivateSlot(UISlotType.kGlobal_FullBlockScreen);
    }

    public static void UnBlockScreenTouch() => KivUIs.Instance.UnloadUI(UISlotType.kGlobal_FullBlockScreen);

    /// <summary>For when the popups' slots were unloaded without closing them.</summary>
    internal static void ForgetPopups() => State.OpenedPopups.Clear();
}
