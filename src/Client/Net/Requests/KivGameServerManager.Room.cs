/*
 * Keeps the client's picture of the waiting room in step with the server. Requests mostly just go
 * out, and the changes come back as messages to the OnPacketReceived methods. These store the
 * message in RoomPushes or another model, adjust the characters, skills, pet or state that depend
 * on it, and then raise the matching event. Joining and rejoining share HandleRoomJoined, which
 * sets up the player's own slot and the looks of the others. Invitations are stored for the player
 * to answer, unless AutoRefuse supplies an answer.
 */
namespace Kiv.Client.Net;

// The room in which players wait for a match, and invitations into custom rooms.
public sealed partial class KivGameServerManager
{
    public event Action<SCMatchConfirm>? OnMatchConfirm;
    public event Action<SCMatchRoomJoined>? OnMatchRoomJoined;

    /// <summary>Raised when the room has been restored but its state isn't yet that of a running match.</summary>
    public event Action<SCMatchRoomRejoined>? OnMatchRoomRejoined;
    public event Action<SCMatchRoomLeft>? OnMatchRoomLeft;
    public event Action<SCMatchRoomSlotJoined>? OnMatchRoomSlotJoined;
    public event Action<SCMatchRoomSlotLeft>? OnMatchRoomSlotLeft;
    public event Action<SCMatchRoomUpdateCharacter>? OnMatchRoomUpdateCharacter;
    public event Action<SCMatchRoomUpdateReady>? OnMatchRoomUpdateReady;
    public event Action<SCMatchRoomUpdateSkill>? OnMatchRoomUpdateSkill;
    public event Action<SCMatchRoomUpdateSlot>? OnMatchRoomUpdateSlot;
    public event Action<SCMatchRoomUpdateTeam>? OnMatchRoomUpdateTeam;
    public event Action<SCMatchRoomAiData>? OnMatchRoomAIData;
    public event Action<SCMatchUpdateConfig>? OnMatchUpdateConfig;
    /// <summary>
    /// Raised for refusals and for kicks of other players too, so listeners have to check the
    /// result and the slot.
    /// </summary>
    public event Action<SCMatchKickUser>? OnMatchKickUser;
    public event Action<SCMatchChange>? OnMatchChange;
    /// <summary>
    /// Carries the request along with the reply, so a listener knows which invitation was answered
    /// even after a refusal.
    /// </summary>
    public event Action<CSMatchInvite, SCMatchInvite>? OnMatchInvite;
    /// <summary>
    /// Not raised for an invitation that AutoRefuse has answered.
    /// </summary>
    public event Action<SCMatchReceiveInvitation>? OnMatchRecevieInvitation;
    public event Action<SCMatchInviteRespond>? OnMatchInviteRespond;
    public event Action<SCMatchInviteAnswer>? OnMatchInviteAnswer;
    public event Action<SCMatchInviteAnswerRespond>? OnMatchInviteAnswerRespond;

    /// <summary>
    /// Answers invitations into rooms and parties without asking the player, for example during a tutorial. If it returns null, the player
    /// decides.
    /// </summary>
    public Func<InviteAnswer?>? AutoRefuse { get; set; }

    private static MatchDataContainer Room => DataManager.Match.CustomData.Data;

    /// <summary>
    /// Holds the latest message of each kind, for code that observes a field instead of subscribing
    /// to an event.
    /// </summary>
    private static MatchData.ServerDataDef RoomPushes => DataManager.Match.ServerData;

    public IDisposable SendCSMatchConfirm(CSMatchConfirm request) => Send(request);

    public IDisposable SendCSSCCheckMatchExists(CSCheckMatchExist request, Action<SCCheckMatchExist>? onReply = null) => Ask(request, onReply);

    public IDisposable SendCSSCMatchRejoin(CSMatchRejoin request, Action<SCMatchRejoin>? onReply = null) => Ask(request, onReply);

    /// <summary>
    /// The reply is stored whatever its result, so readers of StayInMatch have to check it.
    /// </summary>
    public IDisposable SendCSSCStayInMatch(CSStayInMatch request, Action<SCStayInMatch>? onReply = null) =>
        Ask(request, onReply, onAny: reply => RoomPushes.StayInMatch.Value = reply);

    public IDisposable SendCSSCToggleMatchReady(CSToggleMatchReady request, Action<SCToggleMatchReady>? onReply = null) => Ask(request, onReply);

    public IDisposable SendCSSCMatchUpdateConfig(CSMatchUpdateConfig request, Action<SCMatchUpdateConfig>? onReply = null) =>
        Ask(request, onReply); // OnPacketReceived updates the models.

    // OnPacketReceived updates the models.
    public IDisposable SendCSSCMatchStart(CSMatchStart request, Action<SCMatchStart>? onReply = null) => Ask(request, onReply);

    /// <summary>
    /// The callback has to accept null, unlike those of the neighbouring requests.
    /// </summary>
    public IDisposable SendCSSCMatchChangeTeam(CSMatchChangeTeam request, Action<SCMatchRoomUpdateTeam?>? onReply = null) =>
        AskOrNull(request, onReply); // OnPacketReceived updates the models.

    public IDisposable SendCSSCMatchAddAI(CSMatchAddAi request, Action<SCMatchAddAi>? onReply = null) => Ask(request, onReply);

    public IDisposable SendCSSCMatchChangeAI(CSMatchChangeAi request, Action<SCMatchChangeAi>? onReply = null) => Ask(request, onReply);

    public IDisposable SendCSSCMatchKickUser(CSMatchKickUser request, Action<SCMatchKickUser>? onReply = null) =>
        Ask(request, onReply); // OnPacketReceived updates the models.

    /// <summary>
    /// A null request throws here, before anything is sent.
    /// </summary>
    public IDisposable SendCSSCMatchChange(CSMatchChange request, Action<SCMatchChange>? onReply = null) =>
        Ask(request ?? throw new ArgumentNullException(nameof(request)), onReply);

    public IDisposable SendCSSCMatchInvite(CSMatchInvite request, Action<SCMatchInvite>? onReply = null) => Ask(request, onReply, onAny: reply =>
    {
        // A refusal may not name the invited player. Without the id, their invitation would still be shown as open.
        reply.invitee_id = request.invitee_id;
        // The id has been filled in by now, so observers of the field can match the reply to the
        // invited player.
        DataManager.Invitations.ServerData.MatchInvite.Value = reply;
        OnMatchInvite.SafeInvoke(request, reply);
    });

    /// <summary>Answers an invitation that the player has received.</summary>
    public IDisposable SendCSSCMatchInvitation(CSMatchInviteAnswer request, Action<SCMatchInviteAnswer>? onReply = null) => Ask(request, onReply);

    [PacketBind(MessageType.sc_match_confirm)]
    private void OnPacketReceived(SCMatchConfirm message) => OnMatchConfirm.SafeInvoke(message);

    [PacketBind(MessageType.sc_match_room_joined)]
    private void OnPacketReceived(SCMatchRoomJoined message)
    {
        // The models are filled before the event is raised, so listeners can read the new room
        // from them.
        HandleRoomJoined(message);
        OnMatchRoomJoined.SafeInvoke(message);
    }

    [PacketBind(MessageType.sc_match_room_rejoined)]
    private void OnPacketReceived(SCMatchRoomRejoined message)
    {
        // Without room data there is nothing to restore, so the state stays as it is and no event
        // is raised.
        if (message.room_info == null)
            return;
        // Sets the state to kMatchingRoom, which the last line of this method replaces with
        // kGamePlaying. Listeners of the event in between therefore still see the waiting room.
        HandleRoomJoined(message.room_info);
        OnMatchRoomRejoined.SafeInvoke(message);
        DataManager.Match.CustomData.State.Value = MatchData.EStageID.kGamePlaying;
    }

    [PacketBind(MessageType.sc_match_room_join_complete)]
    private void OnPacketReceived(SCMatchRoomJoinComplete message) => RoomPushes.MatchRoomJoinComplete.Value = message;

    [PacketBind(MessageType.sc_match_room_left)]
    private void OnPacketReceived(SCMatchRoomLeft message)
    {
        // The room is left in the match model first, so listeners of the event find the player
        // already outside.
        DataManager.Match.RoomLeft(MatchData.EMatchRoomLeftReasonType.kLeft, Room.PlayerIndex);
        Store(RoomPushes.MatchRoomLeft, message, OnMatchRoomLeft);
    }

    [PacketBind(MessageType.sc_match_room_slot_joined)]
    private void OnPacketReceived(SCMatchRoomSlotJoined message)
    {
        RoomPushes.MatchRoomSlotJoined.Value = message;
        if (message.user is { } user)
        {
            // The player has arrived, so their invitation must no longer be shown as open.
            DataManager.Invitations.MatchInviteState(user.platform_id, StInvitationState.CreateComplete(0));
            // A user with a negative team gets no stored look, because NoteCharacter ignores null.
            // An uid outside the slots gives null as well, instead of an exception.
            NoteCharacter(user.team < 0 ? null : Room.Slots.ElementAtOrDefault(user.uid));
        }
        OnMatchRoomSlotJoined.SafeInvoke(message);
    }

    [PacketBind(MessageType.sc_match_room_slot_left)]
    private void OnPacketReceived(SCMatchRoomSlotLeft message)
    {
        // Read before the message is stored, because observers of the field may empty the slot,
        // and the id would then be lost. A message without a slot index refers to the observer's
        // slot.
        var leaver = (message.ShouldSerializeslot_index() ? Room.Slots.ElementAtOrDefault((int)message.slot_index) : Room.ObserverSlot)?.OpenId;
        RoomPushes.MatchRoomSlotLeft.Value = message;
        DataManager.Characters.RemoveOtherCharacter(leaver ?? "");
        OnMatchRoomSlotLeft.SafeInvoke(message);
    }

    [PacketBind(MessageType.sc_match_room_update_character)]
    private void OnPacketReceived(SCMatchRoomUpdateCharacter message)
    {
        RoomPushes.MatchRoomUpdateCharacter.Value = message;
        // For another player, the look is stored again. For the player's own slot, the character
        // becomes the current one only if the local data has it; otherwise CurrentCharacterID
        // stays.
        if (!Room.IsMyIndex(message.slot_index))
            NoteCharacter(Room.Slots.ElementAtOrDefault(message.slot_index));
        else if (DataManager.Characters.GetLocalCharacterData(message.character_id) != null)
            DataManager.Characters.ServerData.CurrentCharacterID.Value = message.character_id;
        OnMatchRoomUpdateCharacter.SafeInvoke(message);
    }

    [PacketBind(MessageType.sc_match_room_update_pet)]
    private void OnPacketReceived(SCMatchRoomUpdatePet message)
    {
        RoomPushes.MatchRoomUpdatePet.Value = message;
        // Other members' pets are left to observers of the stored message. Only the player's own
        // pet changes the equipment.
        if (Room.IsMyIndex(message.slot_index))
            SetEquippedPet(message.pet_id);
    }

    [PacketBind(MessageType.sc_match_room_update_skill)]
    private void OnPacketReceived(SCMatchRoomUpdateSkill message)
    {
        RoomPushes.MatchRoomUpdateSkill.Value = message;
        // The skills of another slot must not replace the player's own equipped ones.
        if (Room.IsMyIndex(message.slot_index))
            SetEquippedSkills(message.skills);
        OnMatchRoomUpdateSkill.SafeInvoke(message);
    }

    [PacketBind(MessageType.sc_match_room_update_ready)]
    private void OnPacketReceived(SCMatchRoomUpdateReady message) => Store(RoomPushes.MatchRoomUpdateReady, message, OnMatchRoomUpdateReady);

    [PacketBind(MessageType.sc_match_room_update_slot)]
    private void OnPacketReceived(SCMatchRoomUpdateSlot message) => Store(RoomPushes.MatchRoomUpdateSlot, message, OnMatchRoomUpdateSlot);

    [PacketBind(MessageType.sc_match_room_update_team)]
    private void OnPacketReceived(SCMatchRoomUpdateTeam message) => Store(RoomPushes.MatchRoomUpdateTeam, message, OnMatchRoomUpdateTeam);

    [PacketBind(MessageType.sc_match_room_ai_data)]
    private void OnPacketReceived(SCMatchRoomAiData message) => Store(RoomPushes.MatchRoomAIData, message, OnMatchRoomAIData);

    [PacketBind(MessageType.sc_match_update_config)]
    private void OnPacketReceived(SCMatchUpdateConfig message)
    {
        RoomPushes.MatchUpdateConfig.Value = message;
        // A refusal, or a change of other settings without a game mode, leaves the stored mode as
        // it is. The event below is raised in any case.
        if (message.result == ErrorCode.EC_OK && message.ShouldSerializegame_mode())
            DataManager.Match.CustomData.Mode.Value = message.game_mode;
        OnMatchUpdateConfig.SafeInvoke(message);
    }

    [PacketBind(MessageType.sc_match_kick_user)]
    private void OnPacketReceived(SCMatchKickUser message)
    {
        // A missing slot would be read as its default value, which could be the player's own
        // index, and the player would wrongly leave the room. Kicks of others just raise the
        // event.
        if (message.result == ErrorCode.EC_OK && message.ShouldSerializeslot() && Room.IsMyIndex(message.slot))
            DataManager.Match.RoomLeft(MatchData.EMatchRoomLeftReasonType.kKicked, message.slot);
        OnMatchKickUser.SafeInvoke(message);
    }

    [PacketBind(MessageType.sc_match_change)]
    private void OnPacketReceived(SCMatchChange message) => OnMatchChange.SafeInvoke(message);

    [PacketBind(MessageType.sc_match_receive_invitation)]
    private void OnPacketReceived(SCMatchReceiveInvitation message)
    {
        // With an answer, the reply goes out at once, and the invitation is neither stored nor
        // announced, so no window opens for it.
        if (AutoRefuse.SafeInvoke() is { } answer)
            SendCSSCMatchInvitation(new CSMatchInviteAnswer { answer = answer, inviter_id = message.inviter_id });
        else
            Store(DataManager.Invitations.ServerData.MatchInvitation, message, OnMatchRecevieInvitation);
    }

    [PacketBind(MessageType.sc_match_invite_respond)]
    private void OnPacketReceived(SCMatchInviteRespond message) => Store(DataManager.Invitations.ServerData.MacthInviteRespond, message, OnMatchInviteRespond);

    [PacketBind(MessageType.sc_match_invite_answer)]
    private void OnPacketReceived(SCMatchInviteAnswer message) => OnMatchInviteAnswer.SafeInvoke(message);

    [PacketBind(MessageType.sc_match_invite_answer_respond)]
    private void OnPacketReceived(SCMatchInviteAnswerRespond message) => OnMatchInviteAnswerRespond.SafeInvoke(message);

    /// <summary>
    /// Stores first and raises second, so a listener that reads the field finds the same message
    /// there. The listeners are null for an event without subscribers.
    /// </summary>
    private static void Store<T>(DataField<T> field, T message, Action<T>? listeners)
    {
        field.Value = message;
        listeners.SafeInvoke(message);
    }

    /// <summary>
    /// Shared by joining and rejoining. It doesn't raise an event, since the callers raise
    /// different ones.
    /// </summary>
    private static void HandleRoomJoined(SCMatchRoomJoined message)
    {
        // Has to come before the loop over Room.Slots at the end, so that whatever observes this
        // field can fill the slots first.
        RoomPushes.MatchRoomJoined.Value = message;
        DataManager.Match.CustomData.State.Value = MatchData.EStageID.kMatchingRoom;
        var me = message.users.Find(user => DataManager.User.IsMe(user.platform_id));
        // With a slot index of -1, the player's equipped skills and emoticons stay as they are.
        // The same happens if no slot is found.
        if (message.slot_index != -1 && FindMySlot(message, me) is { } slot)
        {
            SetEquippedSkills(slot.skills);
            KeepEmoticonsUsable(slot.emoticon_info);
        }
        if (me != null)
            DataManager.Characters.ServerData.MyUID.Value = me.uid;
        // Goes through all slots; NoteCharacter itself skips the empty ones and the player's own.
        Room.Slots.ForEach(NoteCharacter);
    }

    /// <summary>
    /// Looks for the slot by index first and falls back to the one found by login id. With
    /// slot_index 3 and users 0, 1 and 2, of which 2 is the player, it logs one warning and returns
    /// user 2. If the login id found nobody either, it logs a second warning and returns null.
    /// </summary>
    private static MatchSlot? FindMySlot(SCMatchRoomJoined message, MatchSlot? byLoginID)
    {
        if (message.users.Find(user => user.uid == message.slot_index) is { } slot)
            return slot;
        var users = string.Join(',', message.users.Select(user => $"{user.uid}:{user.platform_id}"));
        Debug.LogWarning($"[Emoticon] Failed to find mySlot with slot_index!\n slot_index : {message.slot_index}, users : {users}");
        if (byLoginID == null)
            Debug.LogWarning($"[Emoticon] Failed to find mySlot with LoginID!\n LoginID : {DataManager.User.ServerData.LoginID.Value}, users : {users}");
        return byLoginID;
    }

    /// <summary>
    /// Marks the emoticons that the player brought into the room. The flag is set on all owned
    /// ones, to false where there is no match, so marks from an earlier room don't remain.
    /// </summary>
    private static void KeepEmoticonsUsable(List<EmoticonInfo> brought)
    {
        // The room lists emoticon ids, while owned items are compared by their item ID, so
        // FindEmoji translates between them.
        var emojis = brought.Select(emoticon => InventoryData.EmoticonItemInfo.FindEmoji(emoticon.emoticon_id)?.ID).ToHashSet();
        foreach (var owned in DataManager.Inventory.CustomData.Emoticons.Value.Values)
            owned.CanUseAfterExpire = emojis.Contains(owned.ID);
    }

    /// <summary>Stores the look of another member of the room.</summary>
    private static void NoteCharacter(PlayerSlotData? slot)
    {
        // Skips a missing slot, a slot without a player, and the player's own, whose look isn't
        // kept among the other characters.
        if (slot is not { OpenId.Length: > 0 } || DataManager.User.IsMe(slot.OpenId))
            return;
        // The parts and balloons are copied into new collections, so a later change to the slot's
        // own lists doesn't alter the stored look.
        DataManager.Characters.AddOtherCharacter(slot.OpenId, new CharacterDataContainer
        {
            Characterid = slot.Character.Id,
            ColorID = slot.Character.ColorID,
            PartIDs = [.. slot.Character.Parts],
            BalloonIDs = [.. slot.Character.Balloons],
            IsSpecifiedByUID = true,
            UID = slot.SlotIndex,
        });
    }
}
