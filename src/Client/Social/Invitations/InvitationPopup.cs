using Kiv.Client.Widgets;
using Kiv.Engine.Ui;

namespace Kiv.Client.Social;

/// <summary>Asks the player about an invitation. For a refusal, they can type a short message or choose a stored one.</summary>
public sealed class InvitationPopup() : PopupImpl<AllowBackBtn>(UISlotType.kGlobal_InvitePartyPopup)
{
    public const int MAX_MESSAGE_LENGTH = 14;

    private InterruptedTyping? _typing;

    /// <summary>The accepted invitation, until the server has brought the players together.</summary>
    private InvitationInfo? _accepted;

    public bool IsRefusePopupActive => IsShowing && View.ActiveRefuseMessagePopup;

    private ProxyData_InvitePartyPopup View => (ProxyData_InvitePartyPopup)ProxyRef!;

    /// <summary>Shows the invitation, replacing any that is already shown.</summary>
    public void Open(Invitation invitation, Action? onAccepted = null)
    {
        // If the popup replaces an older one, the field has lost its caret already.
        if (!IsShowing)
            _typing = new InterruptedTyping();
        Unload();
        var (view, from) = (Open<ProxyData_InvitePartyPopup>(), invitation.Info);
        view.Text.Value = invitation.InvitationMessage;
        view.FromComputer.Value = ComputerAccount.Is(from.LoginID);
        view.ButtonOK.Value = () =>
        {
            _accepted = from;
            Answer(invitation.Accept + onAccepted);
        };
        view.Refusal.Show(MAX_MESSAGE_LENGTH, message => Answer(() =>
        {
            invitation.Refuse(message);
            _typing!.Resume();
        }));
        view.ButtonCancel.Value = () => ShowRefusal(true);
        view.ButtonRefusePopupShadow.Value = () => ShowRefusal(false);
        ShowRefusal(false);
        // Move the focus to the default button. The popup opens by itself, so Enter mustn't repeat the answer to the previous invitation.
        if (EventSystem.Current is { ShowsFocus: true } events)
            events.FocusDefault();
    }

    public override void Update()
    {
        // The line that says why may cover the field for a moment.
        if (_accepted is not { AnswerStatus: InvitationInfo.EAnswerStatus.kFailed } || _typing!.IsCovered)
            return;
        _accepted = null;
        if (!IsShowing && InputField.Focused == null)
            _typing.Resume();
    }

    /// <summary>Puts the invitation aside. The player can go on with the text that the popup has interrupted.</summary>
    public override bool ClosePopup()
    {
        if (IsRefusePopupActive)
        {
            ShowRefusal(false);
            // The back key has taken the popup off the list, but the invitation is still open.
            UISceneManager.OnPopupOpened(this);
            return true;
        }
        Unload();
        _typing!.Resume();
        return true;
    }

    private void Answer(Action answer)
    {
        Unload();
        answer();
    }

    private void ShowRefusal(bool isShown)
    {
        View.ActiveRefuseMessagePopup.Value = isShown;
        View.ActiveAnswers.Value = !isShown;
        View.Refusal.RefusalMacroDropdownActive.Value = false;
    }
}

public sealed class ProxyData_InvitePartyPopup : ProxyData
{
    public readonly StringField Text = new();
    public readonly BoolField ActiveAnswers = new(), ActiveRefuseMessagePopup = new(), FromComputer = new();
    public readonly ButtonField ButtonOK = new(), ButtonCancel = new(), ButtonRefusePopupShadow = new();
    public readonly RefusalEditor Refusal = new();
}
