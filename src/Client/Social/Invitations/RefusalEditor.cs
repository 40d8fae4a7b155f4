/*
 * Lets the player write a refusal or pick a stored one, and hands the final text to a callback.
 * Show wires the fields anew for each invitation, with the limit and callback of the popup that
 * hosts the editor. Typing and choosing both go through the local Write, which therefore is the
 * one place that enforces the limit and switches the OK button. RefuseMessagePopup is the host for
 * the list of invitations.
 */
using Kiv.Client.Widgets;

namespace Kiv.Client.Social;

/// <summary>The message for a refusal, which the player types or chooses from the stored ones: <c>use UI/Invitations/refusal</c>.</summary>
public sealed class RefusalEditor
{
    public readonly ProxyData.InputField RefuseMessage = new();
    public readonly ProxyData.StringField RefuseMessageLengthInfoText = new();
    public readonly ProxyData.ButtonField RefuseMessageOKButton = new(), RefuseDropdownButton = new();
    public readonly ProxyData.BoolField RefusalMacroDropdownActive = new();
    public readonly ProxyData.ItemDataListField RefusalMacroItems = new();
    public readonly ProxyData.MiniPopupField RefusalMacroArea = new();

    public void Show(int maxLength, Action<string> onRefuse)
    {
        RefuseMessageLengthInfoText.Value = I18N.Format("COMMON:MSG_MESSAGE_MAX_LIMIT", maxLength);
        RefuseMessageOKButton.Value = () => onRefuse(RefuseMessage.Value);
        RefuseDropdownButton.Value = () => RefusalMacroDropdownActive.Value = !RefusalMacroDropdownActive;
        RefusalMacroArea.Value = () => RefusalMacroDropdownActive.Value = false;
        RefuseMessage.OnChangeNotify = (text, _) => Write(text);
        // The rows are built from the stored messages at the time of Show. Choosing one replaces
        // the typed text and closes the dropdown, but doesn't send anything.
        RefusalMacroItems.Value = [.. DataManager.Preferences.CustomData.RefusalMessages.Value.Values.Select(text => new MacroListScrollItemData
        {
            ChatText = text,
            OnClick = () =>
            {
                Write(text);
                RefusalMacroDropdownActive.Value = false;
            },
        })];
        // Clears what an earlier invitation left in the field and disables OK until there is text.
        Write("");

        // Counts runes rather than chars, so the cut can't split a surrogate pair. With a limit of
        // 14, a text of 20 letters keeps its first 14.
        void Write(string text) => (RefuseMessage.Value, RefuseMessageOKButton.Enable) = (string.Concat(text.EnumerateRunes().Take(maxLength)), text != "");
    }
}

/// <summary>Asks for a message and refuses an invitation in the list.</summary>
public sealed class RefuseMessagePopup() : PopupImpl<AllowBackBtn>(UISlotType.kInvitationCenter_RefusePopup)
{
    public const int MAX_MESSAGE_LENGTH = 30;

    public void Open(Invitation invitation, Action<string> onRefused)
    {
        var view = Open<ProxyData_RefuseMessagePopup>();
        (view.Text.Value, view.CloseButton.Value) = (invitation.InvitationMessage, Unload);
        // A click beside the message closes just the dropdown; CloseButton is what leaves without
        // refusing.
        view.RefusePopupShadowButton.Value = () => view.Refusal.RefusalMacroDropdownActive.Value = false;
        view.Refusal.Show(MAX_MESSAGE_LENGTH, message =>
        {
            onRefused(message);
            Unload();
        });
    }
}

public sealed class ProxyData_RefuseMessagePopup : ProxyData
{
    public readonly StringField Text = new();
    public readonly ButtonField CloseButton = new(), RefusePopupShadowButton = new();
    public readonly RefusalEditor Refusal = new();
}
