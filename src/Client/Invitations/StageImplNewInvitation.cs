/*
 * Listens to the list of invitations while a lobby stage is open and shows its last entry in a
 * popup. Each such showing sets a new deadline, which UpdateImpl checks and counts down to. The
 * popup also closes when a match is found or the stage ends.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Stages;
using Kiv.Client.Util.Sound;
using Kiv.Common;
using Kiv.Protocol;

namespace Kiv.Client.Invitations;

/// <summary>Pops up each incoming invitation while the inviter waits. It stays open while the player is writing a refusal.</summary>
[ScreenOf(StageEnum.kLobby), ScreenOf(StageEnum.kMMLobby)]
public sealed class StageImplNewInvitation : StageImpl
{
    /// <summary>In seconds. The server takes answers a little longer.</summary>
    private const double MAX_INVITETIME = 25;

    private readonly InvitationPopup _popup = new();
    /// <summary>
    /// Compared with Uptime.ElapsedSeconds. It starts at zero, which is harmless, because closing
    /// does nothing while no popup is showing.
    /// </summary>
    private double _closesAt;

    public override void EnterStage()
    {
        DataManager.Invitations.CustomData.CachedInvitationList.OnChanged += OnReceivedInvitation;
        KivGameServerManager.Instance.OnMatchInviteAnswerRespond += OnMatchInviteAnswerRespond;
        (Stage as GameStageLobby)?.Matching.Found += CloseInvitationPopup;
    }

    /// <summary>
    /// Must undo each subscription of EnterStage, or the handlers would run on after the stage has
    /// ended.
    /// </summary>
    public override void ExitStage(StageEnum targetStage)
    {
        DataManager.Invitations.CustomData.CachedInvitationList.OnChanged -= OnReceivedInvitation;
        KivGameServerManager.Instance.OnMatchInviteAnswerRespond -= OnMatchInviteAnswerRespond;
        (Stage as GameStageLobby)?.Matching.Found -= CloseInvitationPopup;
        CloseInvitationPopup();
    }

    public override void UpdateImpl()
    {
        // The deadline isn't moved meanwhile. With a popup opened at 100 and a refusal written
        // from 120 to 130, going back to the answers closes it at the next update, as 130 is past
        // 125.
        if (_popup.IsRefusePopupActive)
            return;
        if (Uptime.ElapsedSeconds >= _closesAt)
            CloseInvitationPopup();
        else if (_popup.IsShowing)
            _popup.ShowTimeLeft((int)Math.Ceiling(_closesAt - Uptime.ElapsedSeconds));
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
        // An empty list leaves an open popup as it is.
        if (invitations is not [.., var newest])
            return;
        _popup.Open(Invitation.CreateFrom(newest), Stage.GetStageImpl<StageImplInvitationCenter>()?.MoveToLobby);
        _closesAt = Uptime.ElapsedSeconds + MAX_INVITETIME;
        // Play the sound only for the first unseen invitation, when the top bar's mark appears.
        if (DataManager.Invitations.CustomData.CachedNewList.Value.Count == 1)
            SoundClipController.Instance.PlayFXClip("messenger_notify");
    }
}
