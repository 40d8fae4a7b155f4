/*
 * Guards the deletion of an account with a word that the player must type, then runs a chain of
 * callbacks. Open fills the popup and checks the input, Step sends one request to the server, and
 * LeavePlatform sits between the two requests. A link starts only when the one before it has
 * succeeded, while a failure shows a box and ends the chain.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Platform;
using Kiv.Client.Widgets;
using static Kiv.Client.Platform.PlatformManager;

namespace Kiv.Client.Settings;

/// <summary>
/// Deletes the account after the player has typed the required word. The order is: first request to the server, the platform, last request
/// to the server, logout.
/// </summary>
public sealed class PopupImplAccountDelete() : OwningPopup(UISlotType.kPreference_AccountDeletePopup)
{
    public void Open()
    {
        var view = Open<ProxyData_AccountDeletePopup>();
        var keyWord = I18N.Get("SETTINGS:WORD_PREVENT_MISTAKE_DELETE");
        var instruction = view.AddtitionalDescriptionLabel.Value = I18N.Format("SETTINGS:MSG_PREVENT_MISTAKE_DELETE", keyWord);
        view.CancelButton.Value = Unload;
        view.OKButton.Value = () =>
        {
            // Empty input repeats the instruction and keeps the popup open, whereas a wrong word
            // closes it just as the right one does.
            if (view.UserInput.Text == "")
            {
                Tell.Words(instruction, 2);
                return;
            }
            if (view.UserInput.Text == keyWord)
                Step(UnregisterAccountType.UAT_INITIALIZE, LeavePlatform);
            else
                Tell.Words(I18N.Format("SETTINGS:MSG_POPUP_WRONG_TEXT", keyWord));
            // The popup goes as soon as the first request is sent. The rest of the chain is static
            // and needs nothing from it.
            Unload();
        };
    }

    private static void LeavePlatform() => PlatformManager.Instance.UnregisterService(result =>
    {
        if (result == EPlatformResultType.kSucceed)
            Step(UnregisterAccountType.UAT_FINALIZE, GameStageLobby.Instance.OnLogout);
        else
            Tell.Box("SETTINGS:MSG_DELETE_FAILED");
    });

    private static void Step(UnregisterAccountType step, Action next) => Server.SendCSSCUnregisterAccount(new() { type = step }, reply =>
    {
        if (reply.result == ErrorCode.EC_OK)
            next();
        else
            Tell.Box(reply.result);
    });
}

public sealed class ProxyData_AccountDeletePopup : ProxyData
{
    public readonly StringField AddtitionalDescriptionLabel = new();
    public readonly ButtonField OKButton = new(), CancelButton = new();
    public JOVInputField UserInput = null!;
}
