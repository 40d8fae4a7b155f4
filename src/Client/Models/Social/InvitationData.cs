/*
 * Keeps the invitations that arrive and tracks those sent out. A pushed invitation goes through
 * Callbacks to Receive, which puts the same InvitationInfo object into the full list and the
 * unseen list; Answer, Fail and RefreshNewList later change that object in place. For room
 * invitations sent out, server replies and UpdateSentMatchInvitation replace the state stored
 * under the invitee's login id. UpdateSentMatchInvitation has to be called repeatedly, because it
 * is what ends unanswered invitations. The static nested classes reach the shared state through
 * DataManager.Invitations.
 */
namespace Kiv.Client.Models;

/// <summary>Invitations into parties and custom rooms: those that the player received, and the state of those that they sent.</summary>
public static class InvitationData
{
    public enum EPartySlotStatus { kReadyToInvite, kMatchingInProgress, kInParty, kWaitingFriend }

    public enum ESentPairingInvStatus { kWaitingServerCheck, kWaitingInviteeAnswer, kRefused, kAccepted, kTimeOut, kError }

    public sealed class SentPairingInvInfo
    {
        public string InviteeLoginID { get; init; } = "";
        /// <summary>
        /// Must be UTC by the server's clock, because Waited subtracts it from ServerTime.UtcNow:
        /// sent at 12:00:00 and read at 12:00:07 gives 7 seconds.
        /// </summary>
        public DateTime SentTimeUtc { get; init; }
        public ESentPairingInvStatus Status { get; set; }
        public string? RefuseMessage { get; set; }

        /// <summary>
        /// How long the invited player has had to answer. Null before the invitation arrives, and after the server has ended it.
        /// </summary>
        public TimeSpan? Waited => Status == ESentPairingInvStatus.kWaitingInviteeAnswer ? ServerTime.UtcNow - SentTimeUtc : null;
    }

    public sealed class ServerDataDef : ServerDataBase
    {
        public readonly DataField<SCMatchReceiveInvitation> MatchInvitation = new(Manager.Callbacks.OnMatchInvitation, false);
        public readonly DataField<SCPairingReceiveInvitation> ParingInvitation = new(Manager.Callbacks.OnPairingInvitation, false);
        public readonly DataField<SCMatchInvite> MatchInvite = new(Manager.Callbacks.OnMatchInvite, true);
        public readonly DataField<SCMatchInviteRespond> MacthInviteRespond = new(Manager.Callbacks.OnMatchInviteRespond, true);
    }

    public sealed class CustomDataDef : CustomDataBase
    {
        public readonly DataField<bool> HasParty = new();
        public readonly DataField<EPartySlotStatus> InvitationStatus = new();
        public readonly DataField<uint> IssuedID = new();

        /// <summary>The invitations that the player received, the oldest first.</summary>
        public readonly DataField<List<InvitationInfo>> CachedInvitationList = new();

        /// <summary>The received invitations that the player hasn't seen.</summary>
        public readonly DataField<List<InvitationInfo>> CachedNewList = new();

        /// <summary>
        /// The last invitation to each player, into parties here and into rooms in the next field. The keys are login ids.
        /// </summary>
        public readonly DataField<Dictionary<string, SentPairingInvInfo>> LastSentPairingInvitations = new();
        public readonly DataField<float> LastUpdateTimeForSentMatchInvitation = new();
        public readonly DataField<Dictionary<string, StInvitationState>> SentMatchInviations = new();

        /// <summary>
        /// Returns the number from before the increase, so the field holds the next free one: the
        /// first call gives 0 and leaves 1.
        /// </summary>
        public uint IncreaseIssueID() => IssuedID.Value++;
    }

    public sealed class Manager : DataManagerImplBase<ServerDataDef, CustomDataDef>
    {
        public const int MAX_INVITATION = 100;

        /// <summary>
        /// Depends on the list and not on the flags of the invitations. After clearing a flag, call
        /// RefreshNewList, or this stays true.
        /// </summary>
        public bool IsNew => CustomData.CachedNewList.Value.Count > 0;

        private static CustomDataDef Held => DataManager.Invitations.CustomData;

        public InvitationInfo? GetInvitation(uint issueID) => GetInvitation(CustomData.CachedInvitationList, issueID);

        public InvitationInfo? GetInvitation(List<InvitationInfo> list, uint issueID) => list.Find(invitation => invitation.IssuedID == issueID);

        public void Answer(uint issueID, InvitationInfo.EAnswerStatus answer)
        {
            if (GetInvitation(issueID) is not { } invitation)
                return;
            invitation.AnswerStatus = answer;
            // Answering counts as seeing. Both lists hold the same object, so clearing its flag is
            // enough to take it out of the unseen ones.
            RefreshNewList([invitation]);
        }

        /// <summary>The player has accepted, but the server couldn't bring them together.</summary>
        public void Fail(string? inviterId)
        {
            // New invitations go to the end, so searching from the back finds the latest one from
            // this player. If numbers 4 and 9 have the same inviter, 9 is marked.
            if (CustomData.CachedInvitationList.Value.FindLast(invitation => invitation.LoginID == inviterId) is { } failed)
                failed.AnswerStatus = InvitationInfo.EAnswerStatus.kFailed;
        }

        /// <summary>Removes invitations that the player has now seen from the list of new ones.</summary>
        public void RefreshNewList(IEnumerable<InvitationInfo>? removeList)
        {
            foreach (var invitation in removeList ?? [])
                invitation.IsNew = false;
            // Goes by the flag and not by removeList, so it also drops invitations whose flag was
            // cleared elsewhere, even when removeList is null.
            CustomData.CachedNewList.Value.RemoveAll(invitation => !invitation.IsNew);
        }

        public void MatchInviteState(string? loginID, StInvitationState newState)
        {
            if (!string.IsNullOrEmpty(loginID))
                CustomData.SentMatchInviations.Value[loginID] = newState;
        }

        /// <summary>Deletes the received invitations. The party and the sent invitations stay.</summary>
        public void DeleteAll()
        {
            // IssuedID isn't reset here, so an invitation that arrives later doesn't get the
            // number of a deleted one.
            ServerData.Reset();
            CustomData.CachedInvitationList.Reset();
            CustomData.CachedNewList.Reset();
        }

        public static class Update
        {
            /// <summary>
            /// Ends invitations that have run out of time, and deletes finished ones. It runs at most once a second, and ignores further
            /// calls.
            /// </summary>
            public static void UpdateSentMatchInvitation()
            {
                var now = (float)Uptime.ElapsedSeconds;
                if (now - Held.LastUpdateTimeForSentMatchInvitation < StInvitationState.RereshStateSec)
                    return;
                var sent = Held.SentMatchInviations.Value;
                // Loops over a copy, because the body removes and replaces entries of the
                // dictionary itself.
                foreach (var (invitee, state) in sent.ToList())
                {
                    // The second branch skips errored entries, since a refusal that is old enough
                    // would otherwise get the no-answer text. They stay until their State reads
                    // kNone.
                    if (state.State == EInvitationStateType.kNone)
                        sent.Remove(invitee);
                    else if (state.State != EInvitationStateType.kErrored && state.ElapsedSec >= StInvitationState.MaxInvitationResponTime)
                        sent[invitee] = StInvitationState.CreateErrored(now, I18N.Get("ARENA:MSG_NO_ANSWER"));
                }
                // Stored only after a full pass, so calls that return early don't push the next
                // pass back.
                Held.LastUpdateTimeForSentMatchInvitation.Value = now;
            }

            public static void MatchInviteErrorProcess(ErrorCode resultCode, string? inviteeOpenID, string? refuseMessage = "", PlayerStatus? newStatus = null)
            {
                if (resultCode == ErrorCode.EC_OK || StInvitationState.IsOverlapErrorMessage(resultCode))
                    return;
                var friend = DataManager.Friend.GetFriendInfo(inviteeOpenID);
                var state = StInvitationState.CreateErrored((float)Uptime.ElapsedSeconds, resultCode, friend?.NickName, refuseMessage);
                DataManager.Invitations.MatchInviteState(inviteeOpenID, state);
                // The not-connected code wins over newStatus. With other codes, a null newStatus
                // sets the status that the friend already has. If no friend was found, the whole
                // call is skipped.
                friend?.SetPlayerStatus(resultCode == ErrorCode.EC_INVITEE_NOT_CONNECTED ? PlayerStatus.PS_DISCONNECTED : newStatus ?? friend.PlayerStatus);
            }
        }

        internal static class Callbacks
        {
            public static void OnMatchInvitation(SCMatchReceiveInvitation push) => Receive(InvitationInfo.Create(Held.IncreaseIssueID(), push));

            public static void OnPairingInvitation(SCPairingReceiveInvitation push) => Receive(InvitationInfo.Create(Held.IncreaseIssueID(), push));

            public static void OnMatchInvite(SCMatchInvite reply) => Update.MatchInviteErrorProcess(reply.result, reply.invitee_id);

            public static void OnMatchInviteRespond(SCMatchInviteRespond push)
            {
                // A field that the server left out would still read as some enum value. Null keeps
                // that value from overwriting the friend's known status.
                PlayerStatus? status = push.ShouldSerializeinvitee_status() ? push.invitee_status : null;
                if (push.result == ErrorCode.EC_OK)
                    DataManager.Invitations.MatchInviteState(push.invitee_id, StInvitationState.CreateComplete(0));
                else
                    Update.MatchInviteErrorProcess(push.result, push.invitee_id, push.refuse_message, status);
            }

            private static void Receive(InvitationInfo invitation)
            {
                var (all, unseen) = (Held.CachedInvitationList.Value, Held.CachedNewList.Value);
                // Makes room before adding, so the list holds at most 100. The oldest invitation
                // leaves the unseen list first, while all[0] still refers to it; if it stayed
                // there, IsNew could be true for an invitation that is gone.
                while (all.Count >= MAX_INVITATION)
                {
                    unseen.Remove(all[0]);
                    all.RemoveAt(0);
                }
                all.Add(invitation);
                unseen.Add(invitation);
                // The lists are changed in place and not assigned, so the field has to announce
                // the change. By now both lists hold the invitation.
                Held.CachedInvitationList.Announce();
            }
        }
    }
}
