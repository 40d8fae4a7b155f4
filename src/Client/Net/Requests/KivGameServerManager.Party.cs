/*
 * Sends the party requests and turns the server's pushes into model changes and events.
 * SendCSPairingInvite records each invitation in SentInvitations under the invitee's id, and the
 * pushes SCPairingInvite and SCPairingInviteRespond move its status on. A received invitation is
 * either answered at once through AutoRefuse or stored for the player. SCPairingUpdate adds the
 * partner to the other characters, and SCPairingQuit removes it again. Where a handler changes a
 * model itself, it does so before it raises the event, so subscribers read the new state.
 */
using static Kiv.Client.Models.InvitationData;

namespace Kiv.Client.Net;

// The party of two players who search for matches together. The server answers its requests with pushes.
public sealed partial class KivGameServerManager
{
    public KivGameServerManager()
    {
        Watcher = new Widgets.LateAnswers();
        // A new emoticon is a change that the partner should learn of. Outside a party,
        // UpdateParty ignores it.
        DataManager.Inventory.EmoticonGained += UpdateParty;
    }

    /// <summary>Raised before the invitation is queued. The event for answers works the same way.</summary>
    public event Action<CSPairingInvite>? OnPairingInviteSent;
    public event Action<CSPairingAnswer>? OnSendingCSPairingAnswer;
    public event Action<SCPairingInvite>? OnPairingInvite;
    public event Action<SCPairingReceiveInvitation>? OnPairingReceiveInvitation;
    public event Action<SCPairingInviteRespond>? OnPairingInviteRespond;
    public event Action<SCPairingAnswer>? OnPairingAnswer;
    public event Action<SCPairingAnswerRespond>? OnPairngAnswerRespond;
    public event Action<SCPairingQuit>? OnPairingQuit;
    public event Action<SCPairingUpdate>? OnPairingUpdate;

    private static DataField<Dictionary<string, SentPairingInvInfo>> SentInvitations => DataManager.Invitations.CustomData.LastSentPairingInvitations;

    public IDisposable SendCSShowPairingUpdate(CSShowPairingUpdate request) => Send(request);

    /// <summary>Sends the player's changes to the partner in the party. Does nothing without a party.</summary>
    public void UpdateParty()
    {
        if (DataManager.Invitations.CustomData.HasParty)
            SendCSShowPairingUpdate(new CSShowPairingUpdate());
    }

    public IDisposable SendCSPairingInvite(CSPairingInvite request)
    {
        // Recorded before sending, so the entry exists when the pushes about it arrive. A second
        // invitation to the same player replaces the first, along with its status and refusal
        // message.
        SentInvitations.Value[request.invitee_id] = new SentPairingInvInfo { InviteeLoginID = request.invitee_id, SentTimeUtc = ServerTime.UtcNow };
        OnPairingInviteSent.SafeInvoke(request);
        return Send(request);
    }

    public IDisposable SendCSPairingAnswer(CSPairingAnswer request)
    {
        OnSendingCSPairingAnswer.SafeInvoke(request);
        return Send(request);
    }

    public IDisposable SendCSPairingQuit(CSPairingQuit request) => Send(request);

    public IDisposable SendCSSCOfflineInvitation(CSOfflineInvitation request, Action<SCOfflineInvitation>? onReply = null) => Ask(request, onReply);

    public IDisposable SendCSCheckWaitingPairing(CSCheckWaitingPairing request) => Send(request);

    [PacketBind(MessageType.sc_pairing_invite)]
    private void OnPacketReceived(SCPairingInvite message)
    {
        // EC_OK means here that the invitation now waits for the invitee, whose decision comes
        // later as SCPairingInviteRespond. A missing id is replaced by an empty one because a
        // dictionary throws on a null key, and an invitation without a record is skipped.
        SentInvitations.Value.GetValueOrDefault(message.invitee_id ?? "")?.Status =
            message.result == ErrorCode.EC_OK ? ESentPairingInvStatus.kWaitingInviteeAnswer : ESentPairingInvStatus.kError;
        OnPairingInvite.SafeInvoke(message);
    }

    [PacketBind(MessageType.sc_pairing_receive_invitation)]
    private void OnPacketReceived(SCPairingReceiveInvitation message)
    {
        // An answer from AutoRefuse goes straight back to the inviter, and the player's stored
        // invitation isn't touched. Null means that the player decides.
        if (AutoRefuse.SafeInvoke() is { } answer)
            SendCSPairingAnswer(new CSPairingAnswer { answer = answer, inviter_id = message.inviter_id });
        else
            Store(DataManager.Invitations.ServerData.ParingInvitation, message, OnPairingReceiveInvitation);
    }

    [PacketBind(MessageType.sc_pairing_invite_respond)]
    private void OnPacketReceived(SCPairingInviteRespond message)
    {
        if (SentInvitations.Value.TryGetValue(message.invitee_id ?? "", out var sent))
        {
            // Refusals and expired invitations arrive as error codes but have a status of their
            // own. Any other code except EC_OK becomes kError.
            sent.Status = message.result switch
            {
                ErrorCode.EC_OK => ESentPairingInvStatus.kAccepted,
                ErrorCode.EC_EXPIRED_INVITATION => ESentPairingInvStatus.kTimeOut,
                ErrorCode.EC_REFUSED_INVITE => ESentPairingInvStatus.kRefused,
                _ => ESentPairingInvStatus.kError,
            };
            // The text is taken over only for a refusal that has one. Otherwise RefuseMessage
            // keeps its value.
            if (sent.Status == ESentPairingInvStatus.kRefused && message.ShouldSerializerefuse_message())
                sent.RefuseMessage = message.refuse_message;
            // The status changed inside an entry of the dictionary, which doesn't assign the
            // field, so listeners have to be told.
            SentInvitations.Announce();
        }
        OnPairingInviteRespond.SafeInvoke(message);
    }

    [PacketBind(MessageType.sc_pairing_answer)]
    private void OnPacketReceived(SCPairingAnswer message) => OnPairingAnswer.SafeInvoke(message);

    [PacketBind(MessageType.sc_pairing_answer_respond)]
    private void OnPacketReceived(SCPairingAnswerRespond message) => OnPairngAnswerRespond.SafeInvoke(message);

    [PacketBind(MessageType.sc_pairing_quit)]
    private void OnPacketReceived(SCPairingQuit message)
    {
        var others = DataManager.Characters.CustomData.OtherCharacters.Value;
        // If there is no teammate, FirstOrDefault returns a pair with a null key and nothing is
        // removed. The search has ended before Remove is called, so the collection doesn't change
        // while it is enumerated. A failed quit keeps the teammate.
        if (message.result == ErrorCode.EC_OK && others.FirstOrDefault(other => other.Value.IsTeammate).Key is { } partner)
            others.Remove(partner);
        OnPairingQuit.SafeInvoke(message);
    }

    [PacketBind(MessageType.sc_pairing_update)]
    private void OnPacketReceived(SCPairingUpdate message)
    {
        // Takes the last slot that isn't the player's own. If there is none, or its open_id is
        // null or empty, no character is added.
        if (message.is_pair_valid && message.slots.FindLast(slot => !slot.me) is { open_id.Length: > 0 } partner)
        {
            // IsTeammate is the mark by which the handler for SCPairingQuit finds this character
            // again.
            DataManager.Characters.AddOtherCharacter(partner.open_id, new CharacterDataContainer
            {
                Characterid = partner.char_id,
                ColorID = partner.char_color,
                PartIDs = [.. partner.parts],
                BalloonIDs = [.. partner.bubbles],
                IsTeammate = true,
            });
        }
        // Rebuilt on every update, even if the pair isn't valid or no partner was found above.
        DataManager.Friend.CustomData.PairingPlayerInfo.Value = FriendsData.PairingPlayerInfo.Create(message);
        OnPairingUpdate.SafeInvoke(message);
    }
}
