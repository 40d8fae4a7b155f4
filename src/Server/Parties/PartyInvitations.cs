namespace Kiv.Server;

/// <summary>
/// The party invitations that a player has received and not answered. The inviter's client waits without a time limit, so the server must
/// send it a message at the end of each invitation.
/// </summary>
[Stored("party-invitations", IsTransient = true)]
internal sealed class PartyInvitations
{
    private const int LifeInSeconds = 30, LongestMessage = 30;

    /// <summary>The number of each invitation, by the inviter's open id.</summary>
    public Dictionary<string, long> Open { get; set; } = [];

    public static ErrorCode Invite(Account inviter, Account invitee)
    {
        var (call, open) = (inviter.Call, invitee.Get<PartyInvitations>().Open);
        var result = open.ContainsKey(inviter.OpenId) ? EC_ALREADY_SENT_INVITATION : Check(inviter, invitee);
        if (result == EC_OK)
            result = ChatRules.AdmitInvitation(inviter, invitee);
        if (result != EC_OK)
            return result;
        var number = open[inviter.OpenId] = call.Random.NextInt64();
        var from = inviter.OpenId;
        var to = invitee.OpenId;
        invitee.Push(new SCPairingReceiveInvitation
        {
            inviter_id = from, inviter_nickname = inviter.Profile.Nickname, profile_image_index = inviter.Profile.Image,
            profile_border = inviter.Profile.Border, uploaded_picture_url = Album.PhotoOf(inviter), now_ts = call.Now,
        });
        var (delay, answer) = invitee.IsComputer
            ? (Neighbours.AnswerDelay, InviteAnswer.INVITE_ACCEPT)
            : (TimeSpan.FromSeconds(LifeInSeconds), InviteAnswer.INVITE_EXPIRE);
        call.Later(delay, later =>
        {
            if (later.Find(to) is { } silent && silent.Get<PartyInvitations>().Open.GetValueOrDefault(from) == number)
                Answer(silent, from, answer);
        });
        return EC_OK;
    }

    /// <summary>
    /// Ends the invitations that the player has received, because the player has gone elsewhere, and the inviters would wait in vain.
    /// </summary>
    /// <param name="partner">The player's new partner in a party. An invitation from them stays open, since both may have invited each other.</param>
    public static void End(Account invitee, ErrorCode reason, Account? partner = null)
    {
        var open = invitee.Get<PartyInvitations>().Open;
        foreach (var inviter in invitee.Call.FindAll(open.Keys.ToList()).Where(inviter => inviter != partner).ToList())
        {
            open.Remove(inviter.OpenId);
            // The player's status changes in this call, too.
            invitee.Call.AtLast(() => Reply(inviter, invitee, reason));
        }
    }

    [Handler]
    private static void Invite(Call call, CSPairingInvite request) => call.Push(new SCPairingInvite
    {
        result = call.Find(request.invitee_id) is { } invitee ? Invite(call.Me, invitee) : EC_INVITEE_NOT_FOUND,
        invitee_id = request.invitee_id ?? "",
        timeout = LifeInSeconds,
    });

    [Handler]
    private static void Answer(Call call, CSPairingAnswer request) => Answer(call.Me, request.inviter_id ?? "", request.answer, request.refuse_message);

    /// <summary>Invitations to players who are offline would need a messenger service, which this server doesn't have.</summary>
    [Handler]
    private static SCOfflineInvitation Deliver(Call call, CSOfflineInvitation request) => new() { result = EC_EXPIRED_INVITATION };

    [Listener]
    private static void OnLogout(Call call, LoggedOut logout)
    {
        foreach (var inviterId in logout.Account.Get<PartyInvitations>().Open.Keys.ToList())
            Answer(logout.Account, inviterId, InviteAnswer.INVITE_EXPIRE);
    }

    [Listener]
    private static void OnMatchFound(Call call, MatchFound found)
    {
        foreach (var player in call.FindAll(found.Players.Select(static player => player.OpenId)))
            End(player, EC_ALREADY_INVITEE_INGAME);
    }

    [Listener]
    private static void OnInvitedIntoRoom(Call call, InvitedIntoRoom invited) => End(invited.Account, EC_ALREADY_INVITEE_INGAME);

    private static ErrorCode Check(Account inviter, Account invitee) =>
        Parties.CheckInviter(inviter) is not EC_OK and var refused ? refused : Parties.CheckInvitee(inviter, invitee);

    private static void Answer(Account invitee, string inviterId, InviteAnswer answer, string? refusal = null)
    {
        if (!invitee.Get<PartyInvitations>().Open.Remove(inviterId) || invitee.Call.Find(inviterId) is not { } inviter)
        {
            invitee.Push(new SCPairingAnswer { result = EC_EXPIRED_INVITATION, answer = answer, inviter_id = inviterId });
            return;
        }
        if (answer == InviteAnswer.INVITE_ACCEPT && Parties.MateOf(invitee) == null && Parties.CheckInviter(inviter) == EC_OK
            && Matchmaker.Withdraw(invitee))
            invitee.Push(new SCMatchJoinFailure { error_code = EC_GAME_MATCH_CANCELLED });
        // Two players who have invited each other may both accept. The second answer changes nothing.
        var areTogether = Parties.MateOf(invitee) == inviter;
        var result = answer switch
        {
            InviteAnswer.INVITE_ACCEPT => areTogether ? EC_OK : Check(inviter, invitee),
            InviteAnswer.INVITE_EXPIRE => EC_EXPIRED_INVITATION,
            InviteAnswer.INVITE_REFUSE_IN_TUTORIAL => EC_INVITEE_IN_TUTORIAL,
            InviteAnswer.INVITE_REFUSE_IN_TRIAL => EC_INVITEE_IN_TRIAL,
            InviteAnswer.INVITE_REFUSE_IN_MINIGAME => EC_INVITEE_IN_MINIGAME,
            _ => EC_REFUSED_INVITE,
        };
        invitee.Push(new SCPairingAnswer { answer = answer, inviter_id = inviterId });
        invitee.Push(new SCPairingAnswerRespond
        {
            result = answer == InviteAnswer.INVITE_ACCEPT ? result : EC_OK, answer = answer, inviter_id = inviterId,
            inviter_nickname = inviter.Profile.Nickname,
        });
        Reply(inviter, invitee, result, refusal);
        if (result == EC_OK && !areTogether)
            Parties.Form(inviter, invitee);
    }

    private static void Reply(Account inviter, Account invitee, ErrorCode result, string? refusal = null)
    {
        var words = invitee.IsMuted ? "" : string.Concat((refusal ?? "").EnumerateRunes().Take(LongestMessage));
        inviter.Push(new SCPairingInviteRespond
        {
            result = result, invitee_id = invitee.OpenId, invitee_nickname = invitee.Profile.Nickname, invitee_status = invitee.Status(),
            refuse_message = inviter.Call.Words().ReplaceBannedWordToAsterisk(words),
        });
    }
}
