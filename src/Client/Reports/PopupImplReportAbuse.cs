/*
 * Lets the player report someone and keeps the daily counts of reports in step with the server. A
 * caller passes a StReportAbuseInfo to Open, and its ReportType decides the target, the texts, the
 * reasons on offer and which part of the request is filled. InitUI fills the view, then
 * SubmitReportAbuse checks the detail and sends one request. An accepted reply updates the counts
 * in DataManager.User.ServerData, calls OnSubmitted and closes the popup, while a refused one
 * leaves it open.
 */
using Kiv.Client.Widgets;
using static Kiv.Protocol.ReportAbuseReason;

namespace Kiv.Client.Reports;

public enum EReportAbuseType { kNone, kIngame, kChatting, kArticleSocial, kPictureSocial, kProfileImage }

public sealed record StChatMessage(string? OpenId, string Message);

public sealed record StReportAbuseInfo(EReportAbuseType ReportType, string TargetOpenID, string TargetNickname)
{
    public bool IsSameTeam { get; init; }

    /// <summary>The index of the chat line, the post or the picture that is reported.</summary>
    public int ReportIndex { get; init; }

    /// <summary>
    /// For a chat report, ReportIndex points into this list, and the lines are sent in the same
    /// order, so a caller must not filter or sort it without adjusting the index.
    /// </summary>
    public List<StChatMessage> ReportChatMessageList { get; init; } = [];

    /// <summary>Called only if the server has accepted the report.</summary>
    public Action<StReportAbuseResult>? OnSubmitted { get; init; }
}

/// <summary>
/// IsBan comes from the server's reply, but IsEnableChatIgnore is the state of the toggle when the
/// report was submitted.
/// </summary>
public sealed record StReportAbuseResult(StReportAbuseInfo ReportAbuseInfo, bool IsBan, bool IsEnableChatIgnore);

/// <summary>Reports a player for their behaviour in a match, a chat line, a post or a picture.</summary>
public sealed class PopupImplReportAbuse(StReportAbuseInfo info) : PopupImpl<AllowBackBtn>(UISlotType.kGlobal_ReportAbusePopup)
{
    /// <summary>
    /// Both limits are allowed lengths: 5 and 80 characters pass, 4 and 81 are refused.
    /// </summary>
    private const int ShortestDetail = 5, LongestDetail = 80;

    private static readonly (ReportAbuseReason Reason, string Key)[] OfPlay =
    [
        (RAR_AWAY_FROM_KEYBOARD, "REPORT:REASON_NOT_PLAYING"), (RAR_DISURB_ALLY, "REPORT:REASON_TROLLING"), (RAR_BUG_ABUSER, "REPORT:REASON_BUG_ABUSE"),
        (RAR_INTENTIONAL_DEFEAT, "REPORT:REASON_FEEDING"),
    ];

    private static readonly (ReportAbuseReason Reason, string Key)[] OfWords =
    [
        (RAR_CURSE_WORDS, "REPORT:REASON_PROFANITY"), (RAR_SEXUAL_ABUSE, "REPORT:REASON_SEXUAL"), (RAR_SPAM, "REPORT:REASON_SPAMMING"),
        (RAR_ADVERTISER, "REPORT:REASON_ADS"),
    ];

    private ProxyData_ReportAbusePopup _view = null!;
    /// <summary>
    /// InitUI selects the first reason through OnReasonTypeClicked, so this is set before the
    /// player can submit.
    /// </summary>
    private ReportAbuseReason _reason;

    private static UserData.ServerDataDef User => DataManager.User.ServerData;

    /// <summary>
    /// Posts and pictures both fall to the last case, so they share RAT_SOCIAL and therefore one
    /// daily count.
    /// </summary>
    private (ReportAbuseTarget Target, string Title, string Remaining) Kind => info.ReportType switch
    {
        EReportAbuseType.kIngame => (ReportAbuseTarget.RAT_INGAME, "REPORT:WORD_REPORT_PLAYER", "REPORT:MSG_REMAINING_REPORT_PLAYER"),
        EReportAbuseType.kChatting => (ReportAbuseTarget.RAT_CHATTING, "REPORT:WORD_REPORT_CHATS", "REPORT:MSG_REMAINING_REPORT_CHATS"),
        EReportAbuseType.kProfileImage => (ReportAbuseTarget.RAT_MAIN_PICTURE, "PROFILE:WORD_PROFILE_PIC_REPORT", "REPORT:MSG_REMAINING_REPORT_PROFILE"),
        _ => (ReportAbuseTarget.RAT_SOCIAL, "REPORT:WORD_REPORT_PROFILE", "REPORT:MSG_REMAINING_REPORT_PROFILE"),
    };

    /// <summary>
    /// The first entry is preselected, so the order matters. The last case builds a new array on
    /// each read, so entries must be compared by value and not by array.
    /// </summary>
    private (ReportAbuseReason Reason, string Key)[] Reasons => info.ReportType switch
    {
        EReportAbuseType.kIngame => OfPlay,
        EReportAbuseType.kChatting or EReportAbuseType.kArticleSocial => OfWords,
        _ => [.. OfWords, (RAR_LICENSE_VIOLATION, "REPORT:REASON_COPYRIGHT")],
    };

    public static PopupImplReportAbuse Open(StReportAbuseInfo info)
    {
        var popup = new PopupImplReportAbuse(info);
        // For kNone the caller gets a popup that was never opened, and its _view stays null.
        if (info.ReportType != EReportAbuseType.kNone)
            popup.InitUI();
        return popup;
    }

    /// <summary>
    /// A target without an entry counts as unused, and a ban leaves nothing whatever the count. Max
    /// keeps the result from going below zero if the limit is lower than the use: a limit of 5 with
    /// 7 used gives 0.
    /// </summary>
    public static int GetReportCountRemain(ReportAbuseTarget target) => User.ReportCounts.Value.Find(count => count.target == target) switch
    {
        { is_banned: true } => 0,
        var count => Math.Max(0, User.DailyReportLimit - (count?.use_count ?? 0)),
    };

    /// <summary>
    /// Resets the counts when a new day has begun. The server sends them only at the login, and a session may last longer than a day.
    /// </summary>
    private static void ForgetCountsOfPastDays()
    {
        var now = ServerTime.UtcNow.ToTimestamp();
        if (now < User.ReportNextRefreshTimeStamp)
            return;
        User.ReportCounts.Value.ForEach(static count => count.use_count = 0);
        // Moves on by whole days, so the refresh keeps its time of day and ends up later than now.
        // If the refresh was due at 1000 and now is 173810, the difference of 172810 holds 2 full
        // days, so 3 days are added and the next refresh is at 260200. ReportMemory derives the
        // start of the present day from this value.
        User.ReportNextRefreshTimeStamp.Value += ((now - User.ReportNextRefreshTimeStamp) / TimeSpan.SecondsPerDay + 1) * TimeSpan.SecondsPerDay;
    }

    private void InitUI()
    {
        // Must come before the remaining count is read, or yesterday's use would still be
        // subtracted.
        ForgetCountsOfPastDays();
        var view = _view = Open<ProxyData_ReportAbusePopup>();
        var remaining = GetReportCountRemain(Kind.Target);
        view.CloseButton.Value = Unload;
        view.SubmitButton.Value = SubmitReportAbuse;
        view.SubmitButton.Enable = remaining > 0;
        view.TitleLabel.Value = I18N.Get(Kind.Title);
        view.TargetNickname.Value = info.TargetNickname;
        view.ReportCountText.Value = I18N.Format(Kind.Remaining, remaining, User.DailyReportLimit.Value);
        // Ignoring the player's chat is preselected for chat reports only.
        view.ActivateChatLog.Value = view.BanAfterReportToggle.Value = info.ReportType == EReportAbuseType.kChatting;
        // An index outside the list, or an empty list, gives an empty text instead of an
        // exception.
        view.ChatLog.Value = info.ReportChatMessageList.ElementAtOrDefault(info.ReportIndex)?.Message ?? "";
        view.ReasonDropdownButton.Value = () => view.ReasonDropdownActive.Value = !view.ReasonDropdownActive;
        view.ReasonDropdownArea.Value = () => view.ReasonDropdownActive.Value = false;
        view.ReportDetail.Show("", LongestDetail, placeholder: I18N.Get("REPORT:MSG_WRITE_REASON"), checksWords: false, isCut: false);
        OnReasonTypeClicked(Reasons[0]);
    }

    /// <summary>
    /// Rebuilds the whole item list at each choice, so that the selection mark moves to the chosen
    /// reason. Tuples compare by their values, so the mark is found even if Reasons has returned a
    /// new array.
    /// </summary>
    private void OnReasonTypeClicked((ReportAbuseReason Reason, string Key) chosen)
    {
        _reason = chosen.Reason;
        _view.SelectedReasonLabel.Value = I18N.Get(chosen.Key);
        _view.ReasonDropdownActive.Value = false;
        _view.ReasonDropdownItemDatas.Value =
        [
            .. Reasons.Select(one =>
                new SimpleFilterScrollItemData { NameText = I18N.Get(one.Key), Selected = one == chosen, OnSelected = _ => OnReasonTypeClicked(one) }),
        ];
    }

    private void SubmitReportAbuse()
    {
        // Returning here comes before CheckDuplicateReport, so a refused text isn't remembered as
        // a report.
        if (_view.ReportDetail.Text.Length is < ShortestDetail or > LongestDetail)
        {
            Tell.Box("REPORT:MSG_FAIL_WRITE_REASON");
            return;
        }
        // The toggle is read now, because the player could change it before the reply arrives.
        var (kind, ignores) = (info.ReportType, _view.BanAfterReportToggle.Value);
        // At most one of the four info parts is set, and a profile picture needs none of them.
        // CheckDuplicateReport also stores the report, so call it only once for each request.
        var request = new CSReportAbuse
        {
            target_id = info.TargetOpenID, target = Kind.Target, reason = _reason, report_detail = _view.ReportDetail.Text,
            duplication_report = ReportMemory.CheckDuplicateReport(info),
            ingame_info = kind == EReportAbuseType.kIngame ? new() { is_same_team = info.IsSameTeam, nickname = info.TargetNickname } : null,
            chat_info = kind == EReportAbuseType.kChatting ? new() { reported_index = info.ReportIndex } : null,
            article_info = kind == EReportAbuseType.kArticleSocial ? new() { index = info.ReportIndex } : null,
            picture_info = kind == EReportAbuseType.kPictureSocial ? new() { index = info.ReportIndex } : null,
        };
        // If chat_info is null, the whole call is skipped, so chat lines are sent only with chat
        // reports.
        info.ReportChatMessageList.ForEach(line => request.chat_info?.chats.Add(new() { open_id = line.OpenId ?? "", message = line.Message }));
        KivGameServerManager.Instance.SendCSSCReportAbuse(request, _view.SubmitButton.BusyUntil<SCReportAbuse>(reply => OnSCReportAbuse(reply, ignores)));
    }

    private void OnSCReportAbuse(SCReportAbuse reply, bool ignores)
    {
        if (reply.result != ErrorCode.EC_OK)
        {
            Tell.Box(reply.result);
            return;
        }
        User.DailyReportLimit.Value = reply.daily_report_limit;
        // The server's count replaces the old entry instead of being added to it. The old entry
        // has to go first, because GetReportCountRemain takes the first match for a target.
        User.ReportCounts.Value.RemoveAll(count => count.target == reply.target);
        User.ReportCounts.Value.Add(new() { target = reply.target, use_count = reply.report_usage_count });
        info.OnSubmitted?.Invoke(new(info, reply.is_target_banned, ignores));
        CloseIfOpen();
    }
}

public sealed class ProxyData_ReportAbusePopup : ProxyData
{
    public readonly ButtonField CloseButton = new(), SubmitButton = new(), ReasonDropdownButton = new();
    public readonly StringField TitleLabel = new(), ReportCountText = new(), TargetNickname = new(), ChatLog = new(), SelectedReasonLabel = new();
    public readonly BoolField ActivateChatLog = new(), ReasonDropdownActive = new();
    public readonly MiniPopupField ReasonDropdownArea = new();
    public readonly ToggleField BanAfterReportToggle = new();
    public readonly ItemDataListField ReasonDropdownItemDatas = new();
    /// <summary>
    /// Isn't created here, unlike the other fields, so InitUI uses it only after Open has returned
    /// the view.
    /// </summary>
    public LimitedTextEditor ReportDetail = null!;
}
