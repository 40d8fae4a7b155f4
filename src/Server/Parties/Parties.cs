using Kiv.Tables.Economy;
using Kiv.Tables.Match;

namespace Kiv.Server;

/// <summary>
/// Parties of two players who search for matches together. A party lasts through its matches. It ends with a restart of the server, and
/// with a logout, unless the player can come back to a seat in a match or room.
/// </summary>
public static class Parties
{
    /// <summary>The other member of the account's party, or null if there is no party.</summary>
    public static Account? MateOf(Account account) => account.Call.Find(account.Call.Data.Find<Member>(account.OpenId)?.MateId);

    internal static bool MayHaveParty(this Account account) =>
        account.HasUnlocked(ContentsUnlockTable.EContentType.kContents, (int)EUnlockIdForContents.kFriendInvitation);

    internal static ErrorCode CheckInviter(Account inviter) =>
        !inviter.MayHaveParty() ? EC_INVITER_NOT_AVAILABLE_PARTY
        : MateOf(inviter) != null ? EC_ALREADY_INVITER_INPARTY
        // The friend may accept while the inviter's connection is lost for a moment.
        : inviter.Status(ignoresLine: true) switch
        {
            var status when IsFree(status) => EC_OK,
            var status when !status.IsOnline() => EC_INVITER_NOT_CONNECTED,
            _ => EC_ALREADY_INVITER_INGAME,
        };

    internal static ErrorCode CheckInvitee(Account inviter, Account invitee) =>
        invitee == inviter ? EC_INVALID_INVITE
        : !invitee.MayHaveParty() ? EC_INVITEE_NOT_AVAILABLE_PARTY
        : !invitee.TakesInvitationsOf(inviter) ? EC_DENY_INVITE
        : MateOf(invitee) != null ? EC_ALREADY_INVITEE_INPARTY
        : invitee.Status() switch
        {
            PlayerStatus.PS_MINI_GAME_PLAY => EC_INVITEE_IN_MINIGAME,
            var status when IsFree(status) => EC_OK,
            var status when !status.IsOnline() => EC_INVITEE_NOT_CONNECTED,
            _ => EC_ALREADY_INVITEE_INGAME,
        };

    /// <summary>Includes players in a tutorial: their client refuses invitations by itself.</summary>
    private static bool IsFree(PlayerStatus status) =>
        status is PlayerStatus.PS_CONNECTED or PlayerStatus.PS_IN_PLAZA or PlayerStatus.PS_ON_TUTORIAL or PlayerStatus.PS_ON_TRIAL;

    /// <summary>
    /// Creates a party. The inviter becomes the leader, unless that is a neighbour, since neighbours never search for a match.
    /// </summary>
    internal static void Form(Account inviter, Account invitee)
    {
        inviter.Call.Data.Put(inviter.OpenId, new Member(invitee.OpenId, !inviter.IsComputer));
        inviter.Call.Data.Put(invitee.OpenId, new Member(inviter.OpenId, inviter.IsComputer));
        PartyInvitations.End(inviter, EC_ALREADY_INVITEE_INPARTY, partner: invitee);
        PartyInvitations.End(invitee, EC_ALREADY_INVITEE_INPARTY, partner: inviter);
        Show(inviter, invitee);
    }

    [Handler]
    private static void Show(Call call, CSShowPairingUpdate request) => Refresh(call.Me);

    [Handler]
    private static void Wait(Call call, CSCheckWaitingPairing request) => Refresh(call.Me);

    [Handler]
    private static void Quit(Call call, CSPairingQuit request) => call.Push(new SCPairingQuit { result = Leave(call.Me) ? EC_OK : EC_PAIRING_NOT_FOUND });

    [Listener]
    private static void NameMembers(Call call, PartyAsked asked)
    {
        if (MateOf(asked.Account) is { } mate)
            asked.Members.AddRange(Leads(mate) ? [mate.OpenId, asked.Account.OpenId] : [asked.Account.OpenId, mate.OpenId]);
    }

    // Runs after the room has kept the player's seat or freed it.
    [Listener(Order = 100)]
    private static void OnLogout(Call call, LoggedOut logout)
    {
        if (!HasSeat(logout.Account))
            Leave(logout.Account);
    }

    /// <summary>
    /// Sends the party to a player who comes back to it. Ends any other party, in case the last session broke off without a logout.
    /// </summary>
    [Listener]
    private static void OnLogin(Call call, LoggedIn login)
    {
        if (!HasSeat(login.Account))
            Leave(login.Account);
        else if (MateOf(login.Account) is { } mate)
            Show(login.Account, mate, [login.Account]);
    }

    /// <summary>The match is over for a player who hasn't come back to it.</summary>
    [Listener]
    private static void OnMatchEnded(Call call, MatchEnded ended)
    {
        foreach (var player in ended.People.Select(seat => new Account(call, seat.OpenId)))
            if (player.Client == null && !HasSeat(player))
                Leave(player);
    }

    /// <summary>A player who quits the match is still there. Any other player has stayed away for too long.</summary>
    [Listener]
    private static void OnMatchQuit(Call call, MatchQuit quit)
    {
        if (new Account(call, quit.Seat.OpenId) is { Client: not { IsLost: false, Session.Flavor: "pvp" } } player && !HasSeat(player))
            Leave(player);
    }

    [Listener]
    private static void OnSeatLost(Call call, SeatLost lost)
    {
        if (!HasSeat(lost.Account))
            Leave(lost.Account);
    }

    /// <summary>Updates the party's display, so that the other member waits while this player's connection is lost.</summary>
    [Listener]
    private static void OnLineChanged(Call call, LineChanged change)
    {
        if (MateOf(change.Account) is { } mate && Room.Of(mate) == null && !Matches.IsIn(mate))
            Show(change.Account, mate);
    }

    [Listener]
    private static void OnInvitedIntoRoom(Call call, InvitedIntoRoom invited) => Leave(invited.Account);

    /// <summary>
    /// A player who enters a match without the other member leaves the party. If the match
    /// splits up parties, both members just lose theirs.
    /// </summary>
    [Listener]
    private static void OnMatchFound(Call call, MatchFound found)
    {
        foreach (var player in call.FindAll(found.Players.Select(player => player.OpenId)))
        {
            if (MateOf(player) is not { } mate)
                continue;
            if (found.Players.All(other => other.OpenId != mate.OpenId))
                Leave(player);
            else if (((GameMode)found.GameMode).BreaksUpParty())
                Forget(player, mate);
        }
    }

    private static bool Leads(Account account) => account.Call.Data.Find<Member>(account.OpenId)?.IsLeader == true;

    /// <summary>Whether the player can come back to a match or its room.</summary>
    private static bool HasSeat(Account account) => Matches.HasSeat(account) || Room.Of(account) != null;

    private static bool IsAway(Account account) =>
        Room.Of(account) != null || Matches.IsIn(account) || account.Client is { Session.Flavor: "pvp" } or { IsLost: true };

    /// <summary>Ends the party and notifies the other member. Returns false if there is no party.</summary>
    private static bool Leave(Account account)
    {
        if (MateOf(account) is not { } mate)
            return false;
        Matchmaker.Withdraw(account);
        Forget(account, mate);
        mate.Push(new SCPairingQuit());
        return true;
    }

    private static void Forget(Account one, Account other)
    {
        one.Call.Data.Remove<Member>(one.OpenId);
        other.Call.Data.Remove<Member>(other.OpenId);
    }

    /// <summary>Sends the party to both members, but only when both are back from a match. Until then the first one waits.</summary>
    private static void Refresh(Account account)
    {
        if (MateOf(account) is not { } mate)
            account.Push(new SCPairingQuit { result = EC_PAIRING_NOT_FOUND });
        else if (!IsAway(account) && !IsAway(mate))
            Show(account, mate);
    }

    private static void Show(Account one, Account other) => Show(one, other, [one, other]);

    private static void Show(Account one, Account other, Account[] viewers)
    {
        foreach (var viewer in viewers)
        {
            var update = new SCPairingUpdate { is_pair_valid = true };
            update.slots.AddRange(new[] { one, other }.OrderByDescending(Leads).Select(member => Describe(member, viewer)));
            viewer.Push(update);
        }
    }

    private static PairingSlotInfo Describe(Account member, Account viewer)
    {
        var look = RoomRecords.Describe(member, GameMode.GM_INVALID);
        var slot = new PairingSlotInfo
        {
            slot_index = Leads(member) ? 0 : 1, leader = Leads(member), open_id = member.OpenId, nickname = look.nickname, level = member.Profile.Level,
            profile_image_idx = look.profile_image_idx, profile_border = look.profile_border, uploaded_picture_url = look.uploaded_picture_url,
            club_name = Club.Of(member)?.Name, char_id = (int)look.character_id, char_color = look.char_color, pet_id = look.pet_id, skills = look.skills,
        };
        if (member == viewer)
            slot.me = true;
        else if (member.Client is { IsLost: true })
            slot.detached = true;
        slot.ladder_profiles.AddRange(member.Get<Standing>().Ladders);
        slot.parts.AddRange(look.parts);
        slot.bubbles.AddRange(look.bubbles);
        slot.emoticon_info.AddRange(look.emoticon_info);
        return slot;
    }

    [Stored("party-member", IsTransient = true)]
    private sealed record Member(string MateId, bool IsLeader);
}
