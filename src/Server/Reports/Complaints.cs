namespace Kiv.Server;

/// <summary>A player has sent a report for the first time about this subject.</summary>
public sealed record Reported(Account Reporter, Account Target, CSReportAbuse Report)
{
    public bool HasHidden { get; private set; }

    /// <summary>Adds the reporter to the post or picture. Returns true if this report is the one that hides it.</summary>
    public bool Count(Reportable thing) => !thing.IsCleared && Count(thing.Reporters);

    /// <summary>Adds the reporter to a profile picture. Returns true if this report is the one that hides it.</summary>
    public bool Count(HashSet<string> witnesses) =>
        HasHidden = !Complaints.Hide(witnesses) && witnesses.Add(Complaints.WitnessOf(Reporter)) && Complaints.Hide(witnesses);
}

/// <summary>The latest reports against an account, kept for the operator.</summary>
[Stored("complaints")]
public sealed class Complaints
{
    private const int DailyLimit = 5, Capacity = 50, ShortestDetail = 5, LongestDetail = 80, LongestNickname = 20;
    private const long DaysOfNewcomer = 3;

    /// <summary>The reports that the operator hasn't settled yet.</summary>
    public List<Entry> Entries { get; set; } = [];

    /// <summary>When the player was last muted automatically because of reports.</summary>
    public long MutedAt { get; set; }

    /// <summary>Whether there are enough witnesses to hide a post or a picture: three.</summary>
    public static bool Hide(HashSet<string> witnesses) => witnesses.Count >= 3;

    /// <summary>
    /// The name under which the reporter counts as a witness. All accounts of an address are one witness, and so are all accounts that are new
    /// or have never played.
    /// </summary>
    internal static string WitnessOf(Account reporter) => IsNewcomer(reporter) ? "newcomers" : reporter.Share();

    /// <summary>Whether the account is new or has never played. Anybody can make many of these.</summary>
    internal static bool IsNewcomer(Account account) => account.Call.IsWithin(account.Profile.RegisteredAt, DaysOfNewcomer * 24 * 60 * 60)
        || account.Get<MatchRecords>() is { LastMap: 0, History.Count: 0 };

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
        var target = call.Find(request.target_id) ?? throw new Refusal(EC_USER_UNREGISTERED);
        Refusal.If(ReportRight.IsPaused(call.Me), EC_REPORT_ABUSE_USER_BANNED);
        Refusal.If(request.target is ReportAbuseTarget.RAT_SOCIAL or ReportAbuseTarget.RAT_MAIN_PICTURE && Moderation.IsGone(target, request),
            request.article_info != null ? EC_INVALID_ARTICLE_INDEX : EC_FILE_UPLOAD_INVALID_INDEX);
        Refusal.Unless(call.Me.TryClaim(ClaimOf(request.target), call.Calendar.Day, DailyLimit), EC_REPORT_ABUSE_DAILY_LIMIT_EXCEEDS);
        // The game writes what computer players say, so the operator has nothing to decide about them.
        var isKept = !target.IsComputer || request.target == ReportAbuseTarget.RAT_SOCIAL;
        return new()
        {
            is_target_banned = isKept && Keep(call, target, request),
            target = request.target, daily_report_limit = DailyLimit, report_usage_count = call.Me.CountClaims(ClaimOf(request.target), call.Calendar.Day),
        };
    }

    /// <summary>Adds the report to the operator's list. Returns whether it has hidden a post or a picture.</summary>
    private static bool Keep(Call call, Account target, CSReportAbuse request)
    {
        if (request.ingame_info is { nickname.Length: > LongestNickname } match)
            match.nickname = match.nickname[..LongestNickname];
        request.chat_info = request.target == ReportAbuseTarget.RAT_CHATTING ? Confirm(call.Me, target, request.chat_info) : null;
        var entries = target.Get<Complaints>().Entries;
        // A player who reports again from another address is no second witness.
        var witness = entries.Find(entry => entry.From == call.Me.OpenId)?.Witness ?? WitnessOf(call.Me);
        var isRepeat = entries.Exists(entry => entry.From == call.Me.OpenId && SubjectOf(entry.Report) == SubjectOf(request));
        entries.Add(new(call.Me.OpenId, call.Now, request, witness));
        if (entries.Count > Capacity)
            entries.Remove(entries.ChooseSurplus(static entry => entry.Witness));
        var reported = new Reported(call.Me, target, request);
        if (!isRepeat)
            call.Raise(reported);
        if (request.target == ReportAbuseTarget.RAT_CHATTING)
            Moderation.MuteAfterReports(target);
        return reported.HasHidden;
    }

    /// <summary>
    /// Replaces the lines that the reporter's client has sent by those that the server has passed on. If the reported line isn't among them,
    /// the last one counts.
    /// </summary>
    private static CSReportAbuse.ChatInfo Confirm(Account reporter, Account accused, CSReportAbuse.ChatInfo? claimed)
    {
        var heard = reporter.Call.Server.Service<SaidLines>().Heard(reporter.OpenId, accused.OpenId);
        Refusal.If(heard.Count == 0, EC_REPORT_ABUSE_INVALID_INDEX);
        var index = heard.LastIndexOf(claimed?.chats.ElementAtOrDefault(claimed.reported_index)?.message ?? "");
        var confirmed = new CSReportAbuse.ChatInfo { reported_index = index >= 0 ? index : heard.Count - 1 };
        confirmed.chats.AddRange(heard.Select(text => new CSReportAbuse.ChatMessage { open_id = accused.OpenId, message = text }));
        return confirmed;
    }

    [Listener]
    private static void Describe(Call call, LoggedIn login)
    {
        login.User.daily_report_limit = DailyLimit;
        var isPaused = ReportRight.IsPaused(login.Account);
        login.User.report_counts.AddRange(Enum.GetValues<ReportAbuseTarget>().Select(kind =>
            new PbReportCount { target = kind, use_count = login.Account.CountClaims(ClaimOf(kind), call.Calendar.Day), is_banned = isPaused }));
    }

    public sealed record Entry(string From, long At, CSReportAbuse Report, string Witness = "");
}
