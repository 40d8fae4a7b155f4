/*
 * Takes players into clubs and out of them. Knock either admits a player at once or puts them on
 * the club's list of applicants, where they stay until they cancel, the master accepts or refuses
 * them, or a newcomer displaces them from a full list. Knock and CheckNewcomer return an error
 * code, whereas the handlers for the later steps throw a Refusal. Both ways out of a club turn the
 * master away, so MasterId keeps naming a member, which the lookups of the master rely on.
 */
using Kiv.Tables.Economy;
using static Kiv.Protocol.ClubOpenType;

namespace Kiv.Server;

/// <summary>A player has applied to a club, or the club has a new master.</summary>
internal sealed record ApplicantsWait(Club Club);

/// <summary>The requests for joining and leaving clubs.</summary>
internal static class ClubMembership
{
    /// <summary>
    /// The first limits the clubs at which one player waits, the second the players who wait at one
    /// club.
    /// </summary>
    private const int MostApplications = 3, MostApplicants = 30;

    /// <summary>
    /// The first rule that fails decides the code. Founding a club passes its own feature, which
    /// changes the required unlock and the code for lacking it, but not the other rules.
    /// </summary>
    public static ErrorCode CheckNewcomer(Account account, EUnlockIdForContents feature = EUnlockIdForContents.kJoinClub) =>
        Club.Of(account) != null ? EC_CLUB_ALREADY_JOINED
        : !account.HasUnlocked(ContentsUnlockTable.EContentType.kContents, (int)feature)
            ? feature == EUnlockIdForContents.kJoinClub ? EC_CLUB_JOIN_NOT_QUALIFIED : EC_CLUB_CREATE_NOT_QUALIFIED
        : IsWithin(account.Call, account.Profile.LeftClubAt, "Club:AfterWithdrawRejoinCooltime") ? EC_CLUB_REJOIN_NOT_YET_AVAILABLE
        : EC_OK;

    public static bool IsWithin(Call call, long since, string cooldownKey) => call.IsWithin(since, ConfigGlobalTable.GetInt(cooldownKey));

    /// <summary>Joins an open club, or applies to one that needs approval.</summary>
    public static ErrorCode Knock(Account account, Club club)
    {
        var call = account.Call;
        // The order matters. Someone already on the list gets EC_OK before the limits are tested,
        // so asking again is harmless. The count therefore covers only other clubs: with two
        // applications a third is allowed, with three a fourth is refused. On a full list, the
        // newcomer is refused only if the choice falls on them.
        var result = CheckNewcomer(account) is not EC_OK and var unfit ? unfit
            : club.OpenType == COT_HIDDEN ? EC_CLUB_JOIN_IS_HIDDEN
            : club.IsFull ? EC_CLUB_JOIN_MEMBER_FULL
            : club.OpenType == COT_FREE || club.Applicants.Contains(account.OpenId) ? EC_OK
            : Club.All(call).Count(other => other.Applicants.Contains(account.OpenId)) >= MostApplications ? EC_CLUB_PENDING_LIST_FULL
            : club.Applicants.Count >= MostApplicants && ChooseSurplus(account, club) == account.OpenId ? EC_CLUB_WAITING_LIST_FULL
            : EC_OK;
        // If the club has become free in the meantime, a waiting applicant who asks again is
        // admitted here.
        if (result == EC_OK && club.OpenType == COT_FREE)
            club.Admit(account);
        else if (result == EC_OK && !club.Applicants.Contains(account.OpenId))
            Apply(account, club);
        return result;
    }

    /// <summary>Chooses who gets no place on a full list: the latest of the address with the most applicants.</summary>
    private static string ChooseSurplus(Account newcomer, Club club) =>
        club.Applicants.Append(newcomer.OpenId).Reverse().ChooseSurplus(id => new Account(newcomer.Call, id).Share());

    private static void Apply(Account account, Club club)
    {
        // Knock has already made the same choice and found that it isn't the newcomer, so it names
        // somebody on the list. The list goes from 30 to 29, and back to 30 with the next line.
        if (club.Applicants.Count >= MostApplicants)
            club.Applicants.Remove(ChooseSurplus(account, club));
        club.Applicants.Add(account.OpenId);
        // The notice is kept with the master's membership, which is why a handover has to remove
        // it there.
        club.MemberOf(club.MasterId).Notices.Add(ClubNotificationType.CNT_ADDED_WAITING_LIST);
        Club.PushNotices(new Account(account.Call, club.MasterId));
        account.Call.Raise(new ApplicantsWait(club));
    }

    [Handler]
    private static SCClubJoin Join(Call call, CSClubJoin request)
    {
        var club = Club.Named(call, request.club_name);
        // A failed attempt is a normal reply with the error in its result, so the client learns
        // the club's open type in that case too.
        return new() { result = Knock(call.Me, club), open_type = club.OpenType };
    }

    [Handler]
    private static SCClubJoinCancel Cancel(Call call, CSClubJoinCancel request)
    {
        // Remove returns false if the player wasn't on the list, so it serves as the test as well.
        Refusal.Unless(Club.Named(call, request.club_name).Applicants.Remove(call.Me.OpenId), EC_CLUB_NOT_ON_PENDING_LIST);
        return new() { club_name = request.club_name };
    }

    [Handler]
    private static SCClubAcceptMember Accept(Call call, CSClubAcceptMember request)
    {
        var club = Club.Led(call);
        var applicant = call.Find(request.open_id) ?? throw new Refusal(EC_CLUB_USER_NOT_ON_WAITING_LIST);
        // An applicant can wait at several clubs and may have joined another since. This is tested
        // before the list, so the master gets this reason even if the entry is gone.
        Refusal.If(Club.Of(applicant) != null, EC_CLUB_JOIN_HAS_CLUB);
        Refusal.Unless(club.Applicants.Contains(applicant.OpenId), EC_CLUB_USER_NOT_ON_WAITING_LIST);
        // The club may have filled up since the player applied.
        Refusal.If(club.IsFull, EC_CLUB_JOIN_MEMBER_FULL);
        club.Admit(applicant);
        return new();
    }

    [Handler]
    private static SCClubRefuseMember Refuse(Call call, CSClubRefuseMember request) =>
        Club.Led(call).Applicants.Remove(request.open_id) ? new() : throw new Refusal(EC_CLUB_USER_NOT_ON_WAITING_LIST);

    [Handler]
    private static SCClubWithdraw Withdraw(Call call, CSClubWithdraw request)
    {
        var club = Club.Own(call);
        Refusal.If(club.MasterId == call.Me.OpenId, EC_CLUB_MASTER_CANNOT_WITHDRAW);
        // The pause runs from the day of joining, not from the founding as it does for disbanding.
        Refusal.If(IsWithin(call, club.MemberOf(call.Me.OpenId).JoinedAt, "Club:WithdrawCooltime"), EC_CLUB_WITHDRAW_TOO_SOON);
        club.Dismiss(call.Me);
        return new();
    }

    [Handler]
    private static SCClubKickMember Expel(Call call, CSClubKickMember request)
    {
        var club = Club.Led(call);
        Refusal.If(request.open_id == club.MasterId, EC_CLUB_CANNOT_KICK_MASTER);
        // Looking the id up among the members first keeps Dismiss to players of this club. No
        // pause applies here.
        club.Dismiss(new Account(call, club.MemberOf(request.open_id).OpenId));
        return new();
    }
}
