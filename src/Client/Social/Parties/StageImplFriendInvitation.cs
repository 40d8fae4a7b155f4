/*
 * Lets the player invite others to a party from a popup and tracks each invitation in _sent, by
 * the invitee's ID. Invite only sends the request; the handlers from InitializeOnce record it, and
 * ParingInviteError turns it into an error if the server or the invitee refuses. The popup looks
 * up its rows' states in _sent. ExitStage empties _sent, and EnterStage fills it again from the
 * shared invitation data.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Tables.Economy;

namespace Kiv.Client.Social;

/// <summary>Invites players to a party, and shows the state of each invitation in the player's row.</summary>
[LobbyScreen(ELobbyScreen.kPartyInvitation)]
public sealed class StageImplFriendInvitation : StageImplFriendBase
{
    private const float ShowRefusalMessageDurationSec = 2.25f;

    private readonly Dictionary<string, StInvitationState> _sent = [];
    private FriendInvitePopup _popup = null!;

    public override void InitializeOnce()
    {
        // Players can also be invited from their small cards, so record these invitations too.
        Server.OnPairingInviteSent += request => _sent[request.invitee_id] = StInvitationState.CreateInviting((float)Uptime.ElapsedSeconds);
        Server.OnPairingInvite += reply => ParingInviteError(reply.result, reply.invitee_id);
        // The status is passed on only if the message carries one. Otherwise null keeps
        // ParingInviteError from overwriting the friend's known status.
        Server.OnPairingInviteRespond += push =>
            ParingInviteError(push.result, push.invitee_id, push.refuse_message, push.ShouldSerializeinvitee_status() ? push.invitee_status : null);
        // Each party update ends the open invitations, so most refusals that arrive later find no
        // entry and are ignored.
        Server.OnPairingUpdate += _ => _sent.Clear();
    }

    /// <summary>Restores the invitations that were sent before a short absence, because these players may still answer.</summary>
    public override void EnterStage()
    {
        _popup = new FriendInvitePopup(Invite, friend => _sent.GetValueOrDefault(friend.OpenID)) { OnProfile = OnProfileClicked, CountsFromOne = true };
        // Converts the age back to a start time on the uptime clock: at 500 seconds of uptime, an
        // invitation sent 20 seconds ago starts at 480. Entries without an age are skipped.
        foreach (var (invitee, sent) in DataManager.Invitations.CustomData.LastSentPairingInvitations.Value)
            if (sent.Waited is { } age)
                _sent[invitee] = StInvitationState.CreateInviting((float)(Uptime.ElapsedSeconds - age.TotalSeconds));
    }

    public override void Open(StageContext? context)
    {
        if (_popup.IsShowing || PopupImplLockedContent.Instance.ContentsLockProcess(EUnlockIdForContents.kFriendInvitation))
            return;
        base.Open(context);
        _popup.Open();
    }

    public override bool Close()
    {
        if (_popup.IsShowing)
            _popup.Unload();
        return base.Close();
    }

    public override void ExitStage(StageEnum targetStage)
    {
        Close();
        _sent.Clear();
    }

    public override void UpdateImpl() => _popup.Update();

    private static void Invite(FollowFriendInfo friend) => Server.SendCSPairingInvite(new CSPairingInvite { invitee_id = friend.OpenID });

    private void OnProfileClicked(FollowFriendInfo friend)
    {
        Close();
        GameStageLobby.Instance.OpenProfile(friend.OpenID, friend.NickName);
    }

    private void ParingInviteError(ErrorCode result, string inviteeId, string? refusal = null, PlayerStatus? newStatus = null)
    {
        // If two players accept, the second one comes too late, and the first one's party has already ended all invitations here.
        if (result == ErrorCode.EC_OK || (!_sent.ContainsKey(inviteeId) && result != ErrorCode.EC_ALREADY_INVITER_INPARTY))
            return;
        // Null if the invitee isn't in the friend data. The refusal is still recorded and shown,
        // but without a name.
        var friend = DataManager.Friend.GetFriendInfo(inviteeId);
        _sent[inviteeId] = StInvitationState.CreateErrored((float)Uptime.ElapsedSeconds, result, friend?.NickName, refusal);
        if (newStatus != null)
            friend?.SetPlayerStatus(newStatus.Value);
        // Here the feature itself is unavailable, so the popup closes and the lock message
        // replaces the usual line.
        if (result == ErrorCode.EC_INVITER_NOT_AVAILABLE_PARTY)
        {
            Close();
            Tell.Lock(EUnlockIdForContents.kFriendInvitation);
            return;
        }
        Shared1LineMessagePopup.Instance.AddTask(
            StInvitationState.Explain(result, TypedText.Plain(friend?.NickName ?? "")), TypedText.Plain(refusal ?? ""), ShowRefusalMessageDurationSec,
            isModal: false);
    }
}
