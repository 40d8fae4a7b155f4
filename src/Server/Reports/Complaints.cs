namespace Kiv.Server;

/// <summary>A player has sent a report for the first time about this subject.</summary>
public sealed record Reported(Account Reporter, Account Target, CSReportAbuse Report)
{
    public bool HasHidden { get; private set; }

    /// <summary>Adds the reporter to the post or picture. Returns true if this report is the one that hides it.</summary>
    public bool Count(Reportable thing) => HasHidden = !thing.IsHidden && thing.Reporters.Add(Reporter.OpenId) && thing.IsHidden;

    /// <summary>Adds the reporter to a profile picture. Returns true if this report is the one that deletes it.</summary>
    public bool Count(HashSet<string> reporters) => HasHidden = !Complaints.Hide(reporters) && reporters.Add(Reporter.OpenId) && Complaints.Hide(reporters);
}

/// <summary>The latest reports against an account, kept for the operator.</summary>
[Stored("complaints")]
public sealed class Complaints
{
    private const int DailyLimit = 5, Capacity = 50, ShortestDetail = 5, LongestDetail = 80, MostLines = 100, LongestText = 200;

    /// <summary>The reports that the operator hasn't settled yet.</summary>
    public List<Entry> Entries { get; set; } = [];

    /// <summary>When the player was last muted automatically because of reports.</summary>
    public long MutedAt { get; set; }

    /// <summary>Whether there are enough reporters to hide a post or a picture: three.</summary>
    public static bool Hide(HashSet<string> reporters) => reporters.Count >= 3;

    /// <summary>The post or picture that a report is about, in addition to the reported account.</summary>
    internal static (ReportAbuseTarget Target, int? Post, int? Picture) SubjectOf(CSReportAbuse report) =>
        (report.target, report.article_info?.index, report.picture_info?.index);

    private static string ClaimOf(ReportAbuseTarget kind) => $"report-{(int)kind}";

    [Handler]
    private static SCReportAbuse Report(Call call, CSReportAbuse request)
    {
        Refusal.Unless(Enum.IsDefined(request.target) && Enum.IsDefined(request.reason), EC_REPORT_ABUSE_REASON_NOT_MATCH);
        Refusal.If((request.report_detail?.Length ?? 0) < ShortestDetail, EC_REPORT_ABUSE_DETAIL_TOO_SHORT);
        Refusal.If(request.report_detail!.Length > LongestDetail, EC_REPORT_ABUSE_DETAIL_TOO_LONG);
        var target = call.Find(request.target_id) ?? throw new Refusal(EC_USER_NO_EXIST);
        Refusal.If(ReportRight.IsPaused(call.Me), EC_REPORT_ABUSE_USER_BANNED);
        Refusal.Unless(call.Me.TryClaim(ClaimOf(request.target), call.Calendar.Day, DailyLimit), EC_REPORT_ABUSE_DAILY_LIMIT_EXCEEDS);
        Shorten(request);
        var entries = target.Get<Complaints>().Entries;
        var isRepeat = entries.Exists(entry => entry.From == call.Me.OpenId && SubjectOf(entry.Report) == SubjectOf(request));
        entries.Add(new(call.Me.OpenId, call.Now, request));
        entries.RemoveRange(0, Math.Max(0, entries.Count - Capacity));
        var reported = new Reported(call.Me, target, request);
        if (!isRepeat)
            call.Raise(reported);
        if (request.target == ReportAbuseTarget.RAT_CHATTING)
            Moderation.MuteAfterReports(target);
        return new()
        {
            is_target_banned = reported.HasHidden,
            target = request.target, daily_report_limit = DailyLimit, report_usage_count = call.Me.CountClaims(ClaimOf(request.target), call.Calendar.Day),
        };
    }

    /// <summary>
    /// Shortens the report's texts. The reporter's client may have sent anything, and the report is stored with the reported account.
    /// </summary>
    private static void Shorten(CSReportAbuse report)
    {
        if (report.ingame_info is { } match)
            match.nickname = Cut(match.nickname);
        if (report.chat_info is not { chats: var lines })
            return;
        lines.RemoveRange(0, Math.Max(0, lines.Count - MostLines));
        foreach (var line in lines)
            (line.open_id, line.message) = (Cut(line.open_id), Cut(line.message));

        static string Cut(string? text) => text is { Length: > LongestText } ? text[..LongestText] : text ?? "";
    }

    [Listener]
    private static void Describe(Call call, LoggedIn login)
    {
        login.User.daily_report_limit = DailyLimit;
        var isPaused = ReportRight.IsPaused(login.Account);
        login.User.report_counts.AddRange(Enum.GetValues<ReportAbuseTarget>().Select(kind =>
            new PbReportCount { target = kind, use_count = login.Account.CountClaims(ClaimOf(kind), call.Calendar.Day), is_banned = isPaused }));
    }

    public sealed record Entry(string From, long At, CSReportAbuse Report);
}
