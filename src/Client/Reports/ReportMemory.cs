using System.Globalization;
using static Kiv.Client.Reports.EReportAbuseType;

namespace Kiv.Client.Reports;

/// <summary>
/// Stores what the player has reported, so that a second report can be recognised. Behaviour in matches can be reported every time.
/// </summary>
internal static class ReportMemory
{
    private const string LastTime = "LAST_REPORT_TIME";

    /// <summary>Returns whether the player has reported this before, and stores the new report.</summary>
    public static bool CheckDuplicateReport(StReportAbuseInfo info)
    {
        if (info.ReportType == kIngame)
            return false;
        ForgetPastDays();
        var (key, subject) = (KeyOf(info.ReportType), info.TargetOpenID);
        if (info.ReportType is kArticleSocial or kPictureSocial)
            subject += $"_{info.ReportIndex}";
        var known = PlayerPreferences.GetString(key);
        if (known.Split(',').Contains(subject))
            return true;
        PlayerPreferences.Set(key, known == "" ? subject : $"{known},{subject}");
        PlayerPreferences.Set(LastTime, ServerTime.UtcNow.ToTimestamp().ToString(CultureInfo.InvariantCulture));
        return false;
    }

    private static string KeyOf(EReportAbuseType kind) => $"REPORT_ABUSE_{kind}";

    /// <summary>Forgets the reports of past days, except those of profile pictures.</summary>
    private static void ForgetPastDays()
    {
        var today = DataManager.User.ServerData.ReportNextRefreshTimeStamp - TimeSpan.SecondsPerDay;
        if (long.TryParse(PlayerPreferences.GetString(LastTime), CultureInfo.InvariantCulture, out var last)
            && last >= today)
            return;
        foreach (var kind in new[] { kChatting, kArticleSocial, kPictureSocial })
            PlayerPreferences.Remove(KeyOf(kind));
    }
}
