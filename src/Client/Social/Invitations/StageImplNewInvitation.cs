using Kiv.Client.Lobby;
using Kiv.Client.Widgets;

namespace Kiv.Client.Social;

/// <summary>
/// Shows each new invitation in a popup for some seconds. The list of invitations keeps it afterwards. While the player writes a refusal,
/// the popup stays open, and new invitations wait.
/// </summary>
[ScreenOf(StageEnum.kLobby), ScreenOf(StageEnum.kMMLobby), ScreenOf(StageEnum.kPlaza)]
public sealed class StageImplNewInvitation : StageImpl
{
    /// <summary>How long the popup stays open, in seconds.</summary>
    private const double MAX_INVITETIME = 5;

    /// <summary>The age in seconds from which an invitation isn't shown any more. The server accepts answers a little longer.</summary>
    private const double InviterPatience = 25;

    private readonly InvitationPopup _popup = new();
    private double _closesAt;
    private bool _isOneWaiting;

    /// <summary>
    /// Whether new invitations wait. The player may be writing a refusal, here or in the list of invitations, or is asked whether to quit. That
    /// question would cover the popup.
    /// </summary>
    private bool IsPaused => _popup.IsRefusePopupActive || Stage.GetStageImpl<StageImplInvitationCenter>() is { IsRefusing: true }
        || PopupImplQuitApplication.IsOpen;

    public override void EnterStage()
    {
        _isOneWaiting = false;
        DataManager.Invitations.CustomData.CachedInvitationList.OnChanged += OnReceivedInvitation;
        KivGameServerManager.Instance.OnMatchInviteAnswerRespond += OnMatchInviteAnswerRespond;
        (Stage as GameStageLobby)?.Matching.Found += CloseInvitationPopup;
    }

    public override void ExitStage(StageEnum targetStage)
    {
        DataManager.Invitations.CustomData.CachedInvitationList.OnChanged -= OnReceivedInvitation;
        KivGameServerManager.Instance.OnMatchInviteAnswerRespond -= OnMatchInviteAnswerRespond;
        (Stage as GameStageLobby)?.Matching.Found -= CloseInvitationPopup;
        CloseInvitationPopup();
    }

    public override void UpdateImpl()
    {
        _popup.Update();
        // PERF: runs in every frame, and IsPaused allocates.
        if ((!_isOneWaiting && !_popup.IsShowing) || IsPaused)
            return;
        if (_isOneWaiting)
            ShowWaitingInvitation();
        _isOneWaiting = false;
        if (_popup.IsShowing && Uptime.ElapsedSeconds >= _closesAt)
        {
            _popup.ClosePopup();
            if (Stage.GetStageImpl<StageImplInvitationCenter>() == null)
                Tell.Line("INVITATION:MSG_WAITS_IN_LOBBY", 2, isModal: false);
        }
    }

    public void CloseInvitationPopup()
    {
        if (_popup.IsShowing)
            _popup.Unload();
    }

    private static void OnMatchInviteAnswerRespond(SCMatchInviteAnswerRespond push) =>
        CustomMatchInvitation.ShowErrorMessageOnError(push.result, push.inviter_id, push.inviter_nickname);

    private void OnReceivedInvitation(List<InvitationInfo> invitations)
    {
        if (invitations is not [.., var newest])
            return;
        if (IsPaused)
            _isOneWaiting = true;
        else
            ShowWhileOpen(newest);
        // Play the sound only for the first unseen invitation, when the top bar's mark appears.
        if (DataManager.Invitations.CustomData.CachedNewList.Value.Count == 1)
            SoundClipController.Instance.PlayFXClip("messenger_notify");
    }

    /// <summary>Shows the invitation that had to wait.</summary>
    private void ShowWaitingInvitation()
    {
        if (DataManager.Invitations.CustomData.CachedNewList.Value is [.., { HasPoppedUp: false } newest])
            ShowWhileOpen(newest);
    }

    /// <summary>Shows the invitation, unless it is too old. It may have arrived late because of a slow or broken connection.</summary>
    private void ShowWhileOpen(InvitationInfo invitation)
    {
        if (ServerTime.UtcNow.ToTimestamp() - invitation.InvitationTime >= InviterPatience)
            return;
        _popup.Open(Invitation.CreateFrom(invitation), Stage.GetStageImpl<StageImplInvitationCenter>()?.MoveToLobby);
        _closesAt = Uptime.ElapsedSeconds + MAX_INVITETIME;
        invitation.HasPoppedUp = true;
    }
}
