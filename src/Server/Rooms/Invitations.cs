/*
 * Carries invitations to custom rooms from the inviter to the invited player's answer. Invite
 * checks both sides, and Deliver stores a Pending with the invited player and notifies them.
 * Answer takes that entry out, has Join seat a player who accepts, and reports to the inviter
 * through Respond. Computer players get no entry, since SeatLater answers for them after a delay.
 * No timer removes expired entries: their Expiry is compared with the clock when they are read.
 * The listeners end what is pending when the player is found for a match or joins a room.
 */
using Kiv.Tables.Economy;

namespace Kiv.Server;

/// <summary>The invitations to custom rooms that a player has received and not answered, by the inviter's open id.</summary>
[Stored("room-invitations", IsTransient = true)]
internal sealed class Invitations
{
    /// <summary>
    /// The message length counts runes, not chars.
    /// </summary>
    private const int LifeInSeconds = 30, LongestMessage = 100;

    /// <summary>
    /// Holds one entry per inviter, so a new invitation replaces an expired one from the same
    /// player.
    /// </summary>
    public Dictionary<string, Pending> Received { get; set; } = [];

    /// <summary>A refusal must name the invited player, so it is returned in the reply instead of being thrown.</summary>
    [Handler]
    private static SCMatchInvite Invite(Call call, CSMatchInvite request)
    {
        var (room, invitee) = (Room.Of(call.Me), call.Find(request.invitee_id));
        // The first condition that applies decides, so the null check must stand before the lines
        // that use the invitee. An invitation sent at 100 has Expiry 130: another one is refused
        // at 129 and possible at 130, when Answer treats the first as expired. Without an entry
        // the comparison is false. AdmitInvitation is asked only if nothing else stands in the
        // way.
        var result = room is not { IsCustom: true } ? EC_GAME_MATCH_NOT_CUSTOM_MATCH
            : room.IsFull ? EC_GAME_MATCH_FULL
            : invitee == null ? EC_INVITEE_NOT_FOUND
            : !invitee.Status().IsOnline() ? EC_INVITEE_NOT_CONNECTED
            : invitee.Status() == PlayerStatus.PS_MINI_GAME_PLAY ? EC_INVITEE_IN_MINIGAME
            : !invitee.HasUnlocked(ContentsUnlockTable.EContentType.kGameMode, (int)GameMode.GM_STANDARD_CUSTOM) ? EC_CANNOT_INVITE_STATE
            : !invitee.TakesInvitationsOf(call.Me) ? EC_DENY_INVITE
            : IsBusy(invitee) || invitee.Status() == PlayerStatus.PS_MATCH_RESULT
                || room.Seats.Exists(seat => seat.OpenId == invitee.OpenId) ? EC_ALREADY_INVITEE_INGAME
            : invitee.Get<Invitations>().Received.GetValueOrDefault(call.Me.OpenId)?.Expiry > call.Now ? EC_ALREADY_SENT_INVITATION
            : ChatRules.AdmitInvitation(call.Me, invitee);
        // Keeps a request without a team apart from one for team 0.
        int? team = request.ShouldSerializeteam() ? request.team : null;
        if (result == EC_OK && invitee!.IsComputer)
            SeatLater(call, call.Me.OpenId, invitee.OpenId, team);
        else if (result == EC_OK)
            Deliver(call.Me, invitee!, team);
        // EC_OK only means that the invitation is on its way. The answer follows as
        // SCMatchInviteRespond.
        return new() { result = result, invitee_id = request.invitee_id ?? "", timeout = LifeInSeconds };
    }

    [Handler]
    private static SCMatchInviteAnswer Answer(Call call, CSMatchInviteAnswer request)
    {
        var reply = new SCMatchInviteAnswer { answer = request.answer, inviter_id = request.inviter_id ?? "" };
        // Removes the entry before looking at its expiry, so an invitation can be answered only
        // once, even if it is too late.
        if (!call.Me.Get<Invitations>().Received.Remove(reply.inviter_id, out var invitation) || invitation.Expiry <= call.Now)
        {
            reply.result = invitation == null ? EC_INVALID_INVITE : EC_EXPIRED_INVITATION;
            return reply;
        }
        // Join gets the room where the inviter is now, which may differ from the one at the time
        // of the invitation.
        var inviter = new Account(call, reply.inviter_id);
        if (request.answer == InviteAnswer.INVITE_ACCEPT)
            reply.result = Join(call.Me, Room.Of(inviter), invitation.Team);
        // The inviter learns the outcome of joining or the reason for the refusal, while the reply
        // to the invited player gets a result only from Join.
        Respond(inviter, call.Me, request.answer switch
        {
            InviteAnswer.INVITE_ACCEPT => reply.result,
            InviteAnswer.INVITE_REFUSE_IN_TUTORIAL => EC_INVITEE_IN_TUTORIAL,
            InviteAnswer.INVITE_REFUSE_IN_TRIAL => EC_INVITEE_IN_TRIAL,
            InviteAnswer.INVITE_REFUSE_IN_MINIGAME => EC_INVITEE_IN_MINIGAME,
            _ => EC_REFUSED_INVITE,
        }, request.refuse_message);
        return reply;
    }

    [Listener]
    private static void OnMatchFound(Call call, MatchFound found)
    {
        foreach (var player in call.FindAll(found.Players.Select(static player => player.OpenId)))
            End(player);
    }

    /// <summary>
    /// Join raises this after Answer has removed the accepted invitation, so only the other
    /// inviters are told that the player is gone.
    /// </summary>
    [Listener]
    private static void OnInvitedIntoRoom(Call call, InvitedIntoRoom invited) => End(invited.Account);

    /// <summary>Ends the invitations to a player who has gone elsewhere, because the inviters would wait in vain.</summary>
    private static void End(Account invitee)
    {
        // Inviters whose invitation has expired aren't told. The ids are copied into a list before
        // the entries are cleared below.
        var (call, received) = (invitee.Call, invitee.Get<Invitations>().Received);
        // The player's status changes in this call, too.
        foreach (var inviter in call.FindAll(received.Keys.Where(id => received[id].Expiry > call.Now).ToList()).ToList())
            call.AtLast(() => Respond(inviter, invitee, EC_ALREADY_INVITEE_INGAME));
        received.Clear();
    }

    /// <summary>
    /// The refusal is cut to 100 runes before banned words are masked. Cutting by runes can't split
    /// a surrogate pair. A muted player's text is replaced by an empty one.
    /// </summary>
    private static void Respond(Account inviter, Account invitee, ErrorCode result, string? refusal = null) => inviter.Push(new SCMatchInviteRespond
    {
        result = result,
        invitee_id = invitee.OpenId,
        invitee_nickname = invitee.Profile.Nickname,
        invitee_status = invitee.Status(),
        refuse_message = invitee.IsMuted ? ""
            : invitee.Call.Words().ReplaceBannedWordToAsterisk(string.Concat((refusal ?? "").EnumerateRunes().Take(LongestMessage))),
    });

    private static bool IsBusy(Account account) => Room.Of(account) != null || Matches.IsIn(account);

    /// <summary>An invited neighbour comes after a moment and plays as a computer player.</summary>
    private static void SeatLater(Call call, string inviterId, string neighbourId, int? team) => call.Later(Neighbours.AnswerDelay, later =>
    {
        // An account belongs to a call, so both are created anew from their ids for the later one.
        var (inviter, neighbour) = (new Account(later, inviterId), new Account(later, neighbourId));
        // Ends without a response if the inviter has left the room, or if the neighbour already
        // sits there, for example after a second invitation during the delay.
        if (Room.Of(inviter) is not { IsCustom: true } room || room.Seats.Exists(seat => seat.OpenId == neighbourId))
            return;
        // Checked again, because a countdown may have begun or the last place may have been taken
        // in the meantime.
        var result = room.SecondsLeft != null || Matches.IsIn(inviter) ? EC_GAME_MATCH_ALREADY_STARTED : room.IsFull ? EC_GAME_MATCH_FULL : EC_OK;
        inviter.Push(new SCMatchInviteRespond { result = result, invitee_id = neighbourId, invitee_nickname = neighbour.Profile.Nickname });
        if (result != EC_OK)
            return;
        var seat = Bots.Add(room, neighbour, Wished(room, team));
        room.Tell(later, new SCMatchRoomSlotJoined { slot = room.DescribeState(seat.Slot), user = room.Describe(later, seat) });
    });

    private static void Deliver(Account inviter, Account invitee, int? team)
    {
        invitee.Get<Invitations>().Received[inviter.OpenId] = new(inviter.Call.Now + LifeInSeconds, team);
        invitee.Push(new SCMatchReceiveInvitation
        {
            inviter_id = inviter.OpenId,
            inviter_nickname = inviter.Profile.Nickname,
            profile_image_index = inviter.Profile.Image,
            profile_border = inviter.Profile.Border,
            uploaded_picture_url = Album.PhotoOf(inviter),
            now_ts = inviter.Call.Now,
        });
    }

    /// <summary>
    /// Repeats checks that Invite made, since up to 30 seconds may have passed.
    /// </summary>
    private static ErrorCode Join(Account invitee, Room? room, int? team)
    {
        if (room is not { IsCustom: true })
            return EC_GAME_MATCH_NOT_FOUND;
        if (IsBusy(invitee))
            return EC_ALREADY_INVITEE_INGAME;
        // A custom room outlives its matches, so a single person who is still playing keeps it
        // closed to newcomers.
        if (room.SecondsLeft != null || room.People.Any(seat => Matches.IsIn(new Account(invitee.Call, seat.OpenId))))
            return EC_GAME_MATCH_ALREADY_STARTED;
        if (room.IsFull)
            return EC_GAME_MATCH_FULL;
        // Raised only after all checks, so a failed attempt leaves the player's search and other
        // invitations alone, and before the seat is given.
        invitee.Call.Raise(new InvitedIntoRoom(invitee));
        // If the wished team has filled up, Wished returns null and Admit lets the room choose a
        // team.
        var seat = RoomLife.Admit(room, invitee, Wished(room, team));
        // The newcomer's seat isn't marked present yet, so this reaches only those already there.
        room.Tell(invitee.Call, new SCMatchRoomSlotJoined { slot = room.DescribeState(seat.Slot), user = room.Describe(invitee.Call, seat) });
        return EC_OK;
    }

    /// <summary>The team that the player was invited to, or null if it has no free place.</summary>
    private static int? Wished(Room room, int? team) => team is { } wished && room.HasPlaceIn(wished) ? wished : null;

    /// <param name="Team">The team whose empty place the player was invited to.</param>
    internal sealed record Pending(long Expiry, int? Team);
}

/// <summary>
/// A player has accepted an invitation and is on the way to the room. If the player is searching for a match, the search must end.
/// </summary>
public sealed record InvitedIntoRoom(Account Account);
