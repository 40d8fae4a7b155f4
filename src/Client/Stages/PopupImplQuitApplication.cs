using Kiv.Client.Widgets;
using R3;

namespace Kiv.Client.Stages;

/// <summary>Asks whether the player wants to quit the game.</summary>
public sealed class PopupImplQuitApplication() : PopupOverMatch(UISlotType.kGlobal_QuitGamePopup)
{
    public static bool IsOpen => KivUIs.Instance.GetSlotStatus(UISlotType.kGlobal_QuitGamePopup) == UISlotStatus.kLoadedAndActive;

    /// <summary>Called when the player closes the window. Asks for a confirmation first; closing the window again confirms.</summary>
    public static void OnWindowClosed()
    {
        if (IsOpen)
            Quit();
        else
            new PopupImplQuitApplication().Open<ProxyData_OKCancelMessageBox>();
    }

    public override void Load()
    {
        base.Load();
        ((ProxyData_OKCancelMessageBox)ProxyRef!).Set(I18N.Get("LAUNCHER_TITLE_LABEL"), I18N.Get("COMMON:MSG_QUIT_GAME"), OnConfirm, Unload,
            new() { ConfirmButtonString = I18N.Get("LAUNCHER_QUIT"), PrefersCancel = true });
    }

    private static void Quit()
    {
        if (KivGameServerManager.Instance.IsLoggedIn)
            KivGameServerManager.Instance.SendCSLogout(new CSLogout());
        // Wait two frames, so that the message is sent before the program quits.
        Observable.TimerFrame(2).Subscribe(static _ => Host.Current.Quit());
    }

    private void OnConfirm()
    {
        if (AlreadyUnloaded)
            return;
        Unload();
        Quit();
    }
}
