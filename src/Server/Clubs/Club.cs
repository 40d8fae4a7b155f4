using Kiv.Tables.Economy.Clubs;
using static Kiv.Protocol.ClubNotificationType;

namespace Kiv.Server;

/// <summary>A club. Its id stays the same when its name changes.</summary>
[Stored("club")]
public sealed class Club
{
    public string Id { get; set; } = "";
    public string Name { get; set; } = "";
    public string Detail { get; set; } = "";
    public ClubOpenType OpenType { get; set; }
    public string MasterId { get; set; } = "";
    public long FoundedAt { get; set; }
    public long Exp { get; set; }

    /// <summary>Club points by season.</summary>
    public Dictionary<int, long> Scores { get; set; } = [];

    /// <summary>The members in the order in which they joined.</summary>
    public List<ClubMember> Members { get; set; } = [];

    public List<string> Applicants { get; set; } = [];

    public int Level => ClubExpTable.Get()!.Rows.Last(row => row.AccrueExp <= Exp).Level;
    public bool IsFull => Members.Count >= Capacity;

    private static int Capacity => ConfigGlobalTable.GetInt("Club:MaxMemberCount");

    public static Club? Of(Account account) => account.Profile.ClubId is { } id ? account.Call.Data.Find<Club>(id) : null;

    internal static IEnumerable<Club> All(Call call) => call.Data.All<Club>().Select(entry => entry.Document);

    internal static Club? Find(Call call, string? name) => All(call).FirstOrDefault(club => club.Name.Equals(name, StringComparison.OrdinalIgnoreCase));

    internal static Club Named(Call call, string? name) => Find(call, name) ?? throw new Refusal(EC_CLUB_INFO_NOT_EXIST);

    /// <summary>The club of the player who sent the request.</summary>
    internal static Club Own(Call call) => Of(call.Me) ?? throw new Refusal(EC_CLUB_NOT_A_MEMBER);

    /// <summary>The club of the player who sent the request. Refuses anybody but its master.</summary>
    internal static Club Led(Call call) => Own(call) is var club && club.MasterId == call.Me.OpenId ? club : throw new Refusal(EC_CLUB_NOT_CLUB_MASTER);

    /// <summary>Creates the club. The caller must check the name and charge the price.</summary>
    public static Club Found(Account master, string name, string detail, ClubOpenType openType)
    {
        var call = master.Call;
        var club = new Club
        {
            Id = $"club-{call.Data.NextId("club")}", Name = name, Detail = detail, OpenType = openType, MasterId = master.OpenId, FoundedAt = call.Now,
        };
        call.Data.Put(club.Id, club);
        club.Admit(master);
        return club;
    }

    /// <summary>Adds the member, and withdraws the player's applications to other clubs.</summary>
    public void Admit(Account account)
    {
        foreach (var club in All(account.Call))
            club.Applicants.Remove(account.OpenId);
        Members.Add(new ClubMember { OpenId = account.OpenId, JoinedAt = account.Call.Now, Notices = account.OpenId == MasterId ? [] : [CNT_GREETING] });
        account.Profile.ClubId = Id;
        ClubBoard.Write(this, account, account.Profile.Nickname, ClubArticleType.CAT_JOINED);
        PushNotices(account);
    }

    /// <summary>Removes the member, who then has to wait before joining a club again.</summary>
    public void Dismiss(Account account)
    {
        Members.RemoveAll(member => member.OpenId == account.OpenId);
        (account.Profile.ClubId, account.Profile.LeftClubAt) = (null, account.Call.Now);
        ClubBoard.Write(this, account, account.Profile.Nickname, ClubArticleType.CAT_LEFT);
        PushNotices(account);
    }

    internal ClubMember MemberOf(string openId) => Members.Find(member => member.OpenId == openId) ?? throw new Refusal(EC_CLUB_MEMBER_NOT_EXIST);

    internal void Earn(Call call, ClubMember member, int points)
    {
        var (level, season) = (Level, call.Calendar.Season.Number);
        Exp += points;
        member.Points += points;
        Scores[season] = Scores.GetValueOrDefault(season) + points;
        if (Level > level)
            Notify(call, CNT_CLUB_LEVEL_UP);
    }

    /// <summary>Sends the notice to every member who doesn't have it unread already.</summary>
    internal void Notify(Call call, ClubNotificationType notice, string? except = null)
    {
        foreach (var member in Members)
        {
            if (member.OpenId != except && member.Notices.Add(notice))
                PushNotices(new Account(call, member.OpenId));
        }
    }

    internal PbClubInfo Describe(Call call) => new()
    {
        name = Name, detail = Neighbours.Translate(MasterId, Detail, call.Me), open_type = OpenType, master = call.Find(MasterId)?.DescribeSimply(),
        member_count = Members.Count, max_member_count = Capacity, club_level = Level, club_exp = Exp,
    };

    /// <summary>The club's name, which is shown with the player's, and the notices that the client marks with red dots.</summary>
    internal static SCClubNotifications DescribeNotices(Account account)
    {
        var reply = new SCClubNotifications { club_name = "" };
        if (Of(account) is not { } club)
            return reply;
        reply.club_name = club.Name;
        reply.notifications.AddRange(club.MemberOf(account.OpenId).Notices);
        if (!ClubPoints.HasAttended(account))
            reply.notifications.Add(CNT_NOT_YET_ATTENDANCE);
        return reply;
    }

    internal static void PushNotices(Account account) => account.Push(DescribeNotices(account));
}

public sealed class ClubMember
{
    public string OpenId { get; set; } = "";
    public long JoinedAt { get; set; }

    /// <summary>The season in which the player became a member. Null until the first prize is due.</summary>
    public int? FirstSeason { get; set; }

    public int Points { get; set; }

    /// <summary>The number of the last day on which the member attended.</summary>
    public int? AttendedOn { get; set; }

    /// <summary>Notifications not yet delivered.</summary>
    public HashSet<ClubNotificationType> Notices { get; set; } = [];
}
