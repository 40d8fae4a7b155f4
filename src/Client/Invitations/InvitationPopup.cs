/*
 * Shows one invitation and passes the player's answer on to it. Open fills the view and binds its
 * buttons, starting with the plain answers. The cancel button doesn't refuse yet: it leads to a
 * second part where the player writes a few words, and the OK button there sends them. Accepting
 * and refusing both end in Answer, which closes the popup.
 */
using Kiv.Client.Models;
using Kiv.Client.Stages;
using Kiv.Client.Ui.Framework.Binding;
using Kiv.Client.Ui.Framework.Root;
using Kiv.Client.Widgets.Parts;
using Kiv.Client.Widgets.Rows;
using Kiv.Tables.Texts;

namespace Kiv.Client.Invitations;

/// <summary>Asks about one invitation. A refusal takes a few words, typed or picked from the stored ones.</summary>
public sealed class InvitationPopup() : PopupImpl<AllowBackBtn>(UISlotType.kGlobal_InvitePartyPopup)
{
    public const int MAX_MESSAGE_LENGTH = 14;

    /// <summary>
    /// IsShowing is tested first, because View needs a loaded proxy.
    /// </summary>
    public bool IsRefusePopupActive => IsShowing && View.ActiveRefuseMessagePopup;

    private ProxyData_InvitePartyPopup View => (ProxyData_InvitePartyPopup)ProxyRef!;

    /// <summary>In place of the one it may be showing.</summary>
    public void Open(Invitation invitation)
    {
        Unload();
        var (view, from) = (Open<ProxyData_InvitePartyPopup>(), invitation.Info);
        view.Inviter.Show(new PlayerPicture(from.ProfileImageIndex, from.ProfileBoardIndex, from.ProfileImageUrl, from.UploadedImageUrl));
        (view.Text.Value, view.RefuseMessageLengthInfoText.Value) =
            (invitation.InvitationMessage, I18N.Format("COMMON:MSG_MESSAGE_MAX_LIMIT", MAX_MESSAGE_LENGTH));
        view.ButtonOK.Value = () => Answer(invitation.Accept);
        // The text is read at the click, not now, so the refusal carries what the player has
        // written by then.
        view.ButtonRefuseMessageOK.Value = () => Answer(() => invitation.Refuse(view.RefuseMessage.Value));
        (view.ButtonCancel.Value, view.ButtonRefusePopupShadow.Value) = (() => ShowRefusal(true), () => ShowRefusal(false));
        view.ButtonRefuseDropdown.Value = () => view.ActiveRefusalMacroDropdown.Value = !view.ActiveRefusalMacroDropdown;
        view.RefuseMessage.OnChangeNotify = (text, _) => SetRefuseMessage(text);
        // Picking a stored text only fills the field, cut like a typed one. The player can still
        // edit it and must click OK.
        view.RefusalMacroItems.Value = [.. DataManager.Preferences.CustomData.RefusalMessages.Value.Values.Select(text => new MacroListScrollItemData
        {
            ChatText = text,
            OnClick = () =>
            {
                SetRefuseMessage(text);
                view.ActiveRefusalMacroDropdown.Value = false;
            },
        })];
        SetRefuseMessage("");
        ShowRefusal(false);
    }

    public override bool ClosePopup()
    {
        // Going back from the refusal leads to the answers; only from there does it close the
        // popup.
        if (IsRefusePopupActive)
            ShowRefusal(false);
        else
            Unload();
        return true;
    }

    private void Answer(Action answer)
    {
        // This must run before Unload, since a refusal still reads its text from the view.
        answer();
        Unload();
    }

    private void ShowRefusal(bool isShown) =>
        (View.ActiveRefuseMessagePopup.Value, View.ActiveAnswers.Value, View.ActiveRefusalMacroDropdown.Value) = (isShown, !isShown, false);

    /// <summary>
    /// Counts runes, not chars, so the cut can't split a surrogate pair: 14 emoji of two chars each
    /// stay whole, and of 16 letters the first 14 remain.
    /// </summary>
    private void SetRefuseMessage(string text) =>
        (View.RefuseMessage.Value, View.ButtonRefuseMessageOK.Enable) = (string.Concat(text.EnumerateRunes().Take(MAX_MESSAGE_LENGTH)), text != "");
}

public sealed class ProxyData_InvitePartyPopup : ProxyData
{
    public readonly StringField Text = new(), RefuseMessageLengthInfoText = new();
    public readonly BoolField ActiveAnswers = new(), ActiveRefuseMessagePopup = new(), ActiveRefusalMacroDropdown = new();
    public readonly ButtonField ButtonOK = new(), ButtonCancel = new(), ButtonRefusePopupShadow = new(), ButtonRefuseMessageOK = new(),
        ButtonRefuseDropdown = new();
    public readonly InputField RefuseMessage = new();
    public readonly ItemDataListField RefusalMacroItems = new();

    public Portrait Inviter = null!;
}
