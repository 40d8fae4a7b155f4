/*
 * Founds clubs for the neighbours at the start, keeps their names in the player's language, and
 * handles applications in both directions. The start-up listener Found first admits waiting
 * applicants, then deals free neighbours out to the planned clubs. OnApplication and OnFounded
 * answer players after a delay; they keep only the club's id and look the club up again, because
 * it may be gone by then.
 */
using Kiv.Tables.Texts;
using static Kiv.Protocol.ClubOpenType;

namespace Kiv.Server;

/// <summary>The clubs of the neighbours, and what neighbours do in the players' clubs.</summary>
internal static class NeighbourClubs
{
    private const int Newcomers = 3, PostsPerClub = 3;

    private static readonly TimeSpan ApprovalDelay = TimeSpan.FromSeconds(5);

    /// <summary>The neighbours' clubs. The key is part of the names of their texts.</summary>
    private static readonly (string Key, ClubOpenType Type, int Exp)[] Clubs =
        [("LAGOON", COT_APPROVE, 7400), ("SPLASH", COT_FREE, 3600), ("PEARL", COT_HIDDEN, 1800), ("CRABS", COT_FREE, 420)];

    /// <summary>Names the neighbours' clubs in this language. A name that is taken stays with its owner.</summary>
    internal static void Rename(Call call, I18N.Localization language)
    {
        foreach (var (key, _, _) in Clubs)
        {
            var (detail, name) = (Text(key, "DETAIL"), Text(key, "NAME", language));
            // The name changes with the language, so a club is recognised by its English detail
            // text. The master must be a computer account, or a player's club with the same text
            // would be renamed.
            var club = Club.All(call).FirstOrDefault(club => club.Detail == detail && ComputerAccount.Is(club.MasterId));
            // This also skips a club that already has the right name.
            if (club == null || Club.Find(call, name) != null)
                continue;
            club.Name = name;
            foreach (var person in club.Members.Where(static member => !ComputerAccount.Is(member.OpenId)))
                Club.PushNotices(new Account(call, person.OpenId));
        }
    }

    /// <summary>Runs at every start, since the database may come from a version without these clubs.</summary>
    [Listener]
    private static void Found(Call call, ServerStarted started)
    {
        foreach (var club in Club.All(call))
            Approve(call, club.Id);
        // One neighbour in a club is enough to show that the clubs were founded before.
        if (Neighbours.All(call).Any(neighbour => neighbour.Profile.ClubId != null))
            return;
        // The first three free neighbours stay without a club, so that OnFounded finds some for
        // players' clubs. The others are dealt out by falling level: with 21 of them, ranks 0, 4,
        // 8, 12, 16 and 20 go to LAGOON, and the other clubs get five each.
        var members = Neighbours.All(call).Where(neighbour => ClubMembership.CheckNewcomer(neighbour) == EC_OK).Skip(Newcomers)
            .OrderByDescending(neighbour => neighbour.Profile.Level).Index().ToLookup(entry => entry.Index % Clubs.Length, entry => entry.Item);
        foreach (var group in members.Where(group => Club.Find(call, Text(Clubs[group.Key].Key, "NAME")) == null))
            Found([.. group], Clubs[group.Key]);
    }

    [Listener]
    private static void OnApplication(Call call, ApplicantsWait waiting)
    {
        var id = waiting.Club.Id;
        call.Later(ApprovalDelay, later => Approve(later, id));
    }

    [Listener]
    private static void OnFounded(Call call, ClubFounded founded)
    {
        var id = founded.Club.Id;
        call.Later(Neighbours.AnswerDelay, later =>
        {
            if (later.Data.Find<Club>(id) is not { } club)
                return;
            foreach (var neighbour in Neighbours.All(later).Where(neighbour => ClubMembership.CheckNewcomer(neighbour) == EC_OK).Take(Newcomers))
                ClubMembership.Knock(neighbour, club);
        });
    }

    private static void Found(List<Account> members, (string Key, ClubOpenType Type, int Exp) plan)
    {
        // The first member founds the club; the dealing above makes that the one with the highest
        // level.
        var club = Club.Found(members[0], Text(plan.Key, "NAME"), Text(plan.Key, "DETAIL"), plan.Type);
        members.Skip(1).ToList().ForEach(club.Admit);
        var levels = members.Sum(member => member.Profile.Level);
        // Each member earns a share of the experience by level, rounded down. For 420 and levels
        // 11, 6 and 5 the shares are 210, 114 and 95. The club gains their sum, 419, so that it
        // matches the points of its members.
        foreach (var member in members)
            club.Exp += club.MemberOf(member.OpenId).Points = plan.Exp * member.Profile.Level / levels;
        for (var post = 0; post < PostsPerClub; post++)
            ClubBoard.Write(club, members[post % members.Count], Text(plan.Key, $"POST_{post + 1}"));
    }

    private static void Approve(Call call, string clubId)
    {
        if (call.Data.Find<Club>(clubId) is not { } club || !ComputerAccount.Is(club.MasterId))
            return;
        // Admitting changes the club, so the applicants are copied first, and the check for room
        // runs again before each one.
        foreach (var applicant in call.FindAll([.. club.Applicants]).TakeWhile(_ => !club.IsFull))
            club.Admit(applicant);
    }

    private static string Text(string club, string part, I18N.Localization language = I18N.Localization.kEnglish) =>
        I18N.Get($"NEIGHBOUR:CLUB_{club}_{part}", language);
}
