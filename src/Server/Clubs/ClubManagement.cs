/*
 * Founds, edits, hands over and dissolves clubs. Founding begins with the newcomer test from
 * ClubMembership, while the other handlers get their club from Club.Led. The Check methods return
 * the value they were given or throw a Refusal. Because each handler is one transaction, a refusal
 * halfway also takes back names already set and money already charged.
 */
using Kiv.Tables.Economy;

namespace Kiv.Server;

/// <summary>A player has founded a club.</summary>
internal sealed record ClubFounded(Club Club);

/// <summary>The requests that only a club's master may send.</summary>
internal static class ClubManagement
{
    [Handler]
    private static SCClubCreate Create(Call call, CSClubCreate request)
    {
        var fitness = ClubMembership.CheckNewcomer(call.Me, EUnlockIdForContents.kCreateClub);
        Refusal.Unless(fitness == EC_OK, fitness);
        var name = CheckName(call, request.name ?? "");
        var detail = CheckDetail(call, request.detail ?? "");
        var openType = CheckOpenType(request.open_type);
        // The charge comes after all checks and before the club exists, and ClubFounded is raised
        // last, so its listeners get a finished club.
        var reply = new SCClubCreate { money_result = Charge(call.Me, "Create") };
        call.Raise(new ClubFounded(Club.Found(call.Me, name, detail, openType)));
        return reply;
    }

    [Handler]
    private static SCClubChangeInfo Change(Call call, CSClubChangeInfo request)
    {
        var (club, reply) = (Club.Led(call), new SCClubChangeInfo());
        // Only the fields that the client has set are changed. A new name costs money, while a new
        // detail or open type is free.
        if (request.ShouldSerializename())
        {
            club.Name = CheckName(call, request.name, club);
            reply.money_result = Charge(call.Me, "ChangeName");
            // The members' clients show the club's name beside their own.
            club.Members.ForEach(member => Club.PushNotices(new Account(call, member.OpenId)));
        }
        if (request.ShouldSerializedetail())
            club.Detail = CheckDetail(call, request.detail);
        if (request.ShouldSerializeopen_type())
            club.OpenType = CheckOpenType(request.open_type);
        // The reply carries all three current values, including those that the request left alone.
        reply.name = club.Name;
        reply.detail = club.Detail;
        reply.open_type = club.OpenType;
        return reply;
    }

    [Handler]
    private static SCClubDelegateTo HandOver(Call call, CSClubDelegateTo request)
    {
        var club = Club.Led(call);
        Refusal.If(request.open_id == club.MasterId, EC_CLUB_CANNOT_DELEGATE_TO_MASTER);
        // This must come before MasterId changes, since the old master is found through it.
        // Afterwards the notice would be taken from the new master instead.
        club.MemberOf(club.MasterId).Notices.Remove(ClubNotificationType.CNT_ADDED_WAITING_LIST);
        club.MasterId = club.MemberOf(request.open_id).OpenId;
        club.Notify(call, ClubNotificationType.CNT_MASTER_CHANGED);
        // Listeners read the master from the club, so this is raised only after the handover.
        call.Raise(new ApplicantsWait(club));
        return new();
    }

    [Handler]
    private static SCClubDisassemble Disband(Call call, CSClubDisassemble request)
    {
        var club = Club.Led(call);
        // The master may be the last member, but nobody else may be left.
        Refusal.If(club.Members.Count > 1, EC_CLUB_DISASSEMBLE_HAS_MEMBER);
        Refusal.If(ClubMembership.IsWithin(call, club.FoundedAt, "Club:WithdrawCooltime"), EC_CLUB_DISASSEMBLE_TOO_SOON);
        call.Me.Profile.ClubId = null;
        call.Data.Remove<Club>(club.Id);
        // The board is stored under the club's id as a document of its own, so it has to be
        // removed separately.
        call.Data.Remove<ClubBoard>(club.Id);
        Club.PushNotices(call.Me);
        return new();
    }

    /// <param name="renamed">The club that gets the name. It may take its old name with other capitals.</param>
    private static string CheckName(Call call, string name, Club? renamed = null)
    {
        Refusal.If(name.Length < ConfigGlobalTable.GetInt("Club:NameMinLength"), EC_CLUB_NAME_SHORT);
        Refusal.If(name.Length > ConfigGlobalTable.GetInt("Club:NameMaxLength"), EC_CLUB_NAME_LONG);
        Refusal.If(name.Any(char.IsWhiteSpace), EC_CLUB_NAME_WHITESPACE);
        Refusal.If(name.Any(char.IsControl) || call.Words().FindBannedWordIncluded(name).Any(), EC_CLUB_NAME_INVALID);
        // A club called "Foxes" may become "FOXES", because the holder is the club itself and the
        // spelling differs. Sending "Foxes" again is refused as a duplicate, before anything is
        // charged. When founding, renamed is null, so any holder refuses the name.
        Refusal.If(Club.Find(call, name) is { } holder && (holder != renamed || holder.Name == name), EC_CLUB_NAME_DUPLICATED);
        return name;
    }

    /// <summary>
    /// Unlike a name, a detail has no minimum length and may contain spaces.
    /// </summary>
    private static string CheckDetail(Call call, string detail)
    {
        call.RefuseIfMuted(detail);
        Refusal.If(detail.Length > ConfigGlobalTable.GetInt("Club:DetailMaxLength"), EC_CLUB_DETAIL_LONG);
        Refusal.If(call.Words().FindBannedWordIncluded(detail).Any(), EC_CLUB_DETAIL_INVALID);
        return detail;
    }

    /// <summary>
    /// An enum from a request can hold any number, so the range is tested. This relies on COT_FREE
    /// and COT_HIDDEN being the lowest and highest values.
    /// </summary>
    private static ClubOpenType CheckOpenType(ClubOpenType type) =>
        type is >= ClubOpenType.COT_FREE and <= ClubOpenType.COT_HIDDEN ? type : throw new Refusal(EC_WRONG_ARGUMENT);

    /// <summary>
    /// The deed is part of both configuration keys: "Create" reads Club:CreateMoneyType and
    /// Club:CreateMoneyAmount. A new deed needs both entries.
    /// </summary>
    private static PbMoneyInfo Charge(Account account, string deed) =>
        account.Inventory.Charge((EMoneyType)ConfigGlobalTable.GetInt($"Club:{deed}MoneyType"), ConfigGlobalTable.GetInt($"Club:{deed}MoneyAmount"));
}
