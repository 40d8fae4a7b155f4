/*
 * Turns stored reports into decisions: it lists the open ones, removes or clears what they are
 * about, mutes players, and mails the people concerned. Reports lie in the Complaints of the
 * reported account, so a method finds them there, changes the content or the mute, and calls
 * Close, which updates each reporter's ReportRight and drops the entries. Settle looks for a
 * picture that waits for review before it searches the reports. MuteAfterReports is the exception:
 * Complaints calls it after storing a chat report, and it leaves the entries open for the
 * operator.
 */
using System.Globalization;
using static Kiv.Protocol.RegularMailing;

namespace Kiv.Server;

/// <summary>The operator's decisions about reports. The reporters and the reported player are notified of the outcome.</summary>
internal static class Moderation
{
    private const int MuteInHours = 1, WitnessesForMute = 3;
    /// <summary>
    /// In seconds, 86400. Older chat reports no longer count towards an automatic mute.
    /// </summary>
    private const long MemoryForMute = 24 * 60 * 60;

    /// <summary>Lists all open reports, or those about one player.</summary>
    public static string Describe(Call call, Account? about = null)
    {
        var accounts = about != null ? [about] : call.FindAll(call.Data.Keys<Complaints>());
        var lines = new List<string>();
        foreach (var account in accounts)
        {
            // Reports whose subject no longer exists are dropped here without Close, so they
            // neither mail the reporters nor count in their ReportRight.
            account.Get<Complaints>().Entries.RemoveAll(entry => IsGone(account, entry.Report));
            foreach (var subject in account.Get<Complaints>().Entries.GroupBy(entry => Complaints.SubjectOf(entry.Report)))
            {
                // Entries are appended as they arrive, so the last one is the newest, and for chat
                // its quoted line is the one shown.
                lines.Add(Describe(account, subject.Last().Report));
                lines.AddRange(subject.Select(entry => $"    {call.Find(entry.From)?.Profile.Nickname ?? AccountDeleted.FormerName}, "
                    + $"{TimeOf(call, entry.At)}, {ReasonOf(entry.Report)}: {Quote(entry.Report.report_detail)}"));
            }
        }
        lines.AddRange(PictureReview.Waiting(call).Where(waiting => about == null || waiting.Owner == about)
            .Select(waiting => $"picture {waiting.Picture.Id} of {waiting.Owner.Profile.Nickname} waits for your review: {UrlOf(call, waiting.Picture)}"));
        return lines.Count == 0 ? "Nothing is reported." : string.Join('\n', lines);
    }

    /// <summary>Settles the reports about the post or picture with this number.</summary>
    public static string Settle(Call call, string kind, int number, bool isFounded)
    {
        // Without a match Picture is null, and the search goes on among the reports.
        var waiting = kind == "picture" ? PictureReview.Waiting(call).Find(one => one.Picture.Id == number) : default;
        if (waiting.Picture != null)
        {
            PictureReview.Decide(waiting.Owner, waiting.Picture, isFounded);
            return isFounded ? "Rejected." : "Everybody can see it now.";
        }
        foreach (var account in call.FindAll(call.Data.Keys<Complaints>()))
        {
            if (!account.Get<Complaints>().Entries.Exists(entry => IsMeant(entry.Report)))
                continue;
            // Each lookup returns null for the other kind, so at most one of them searches.
            var thing = (Reportable?)PostIn(account, number, kind) ?? PictureIn(account, number, kind);
            // Reports about a post are stored with the owner of the board, but the writer may be
            // somebody else. The writer is the one to be named and notified.
            var owner = thing is BoardPost post ? new Account(call, post.WriterId) : account;
            // This comes before the null check so that reports about something already deleted
            // also leave the list and count for their reporters.
            Close(account, owner, IsMeant, isFounded);
            if (thing == null)
                return "It's gone already.";
            // Must be read before IsCleared is set, because IsHidden is false from then on. With
            // three reporters the owner hears that the post is back; with two it was never hidden,
            // and no mail is sent.
            var wasHidden = thing.IsHidden;
            if (isFounded)
                Remove(account, thing);
            else
                thing.IsCleared = true;
            News.CheckPosts(account);
            if (isFounded)
                Notify(owner, thing is BoardPost ? REPORT_POST_REMOVED : REPORT_PHOTO_REMOVED);
            else if (wasHidden)
                Notify(owner, thing is BoardPost ? REPORT_POST_UNHIDDEN : REPORT_PHOTO_UNHIDDEN);
            return isFounded ? "Removed." : "Everybody can see it.";
        }
        return $"Nobody has reported {kind} {number}.";

        // A report without the matching info has a null index, which equals no number.
        bool IsMeant(CSReportAbuse report) => (kind == "post" ? report.article_info?.index : report.picture_info?.index) == number;
    }

    /// <summary>Settles the reports about the player's chat, play or profile picture as unfounded.</summary>
    public static string Acquit(Account account, string kind)
    {
        var target = kind switch { "chat" => ReportAbuseTarget.RAT_CHATTING, "match" => ReportAbuseTarget.RAT_INGAME, _ => ReportAbuseTarget.RAT_MAIN_PICTURE };
        var count = Close(account, account, report => report.target == target, isFounded: false);
        // Ends the mute even if no report was left to settle, whether it was automatic or set by
        // the operator.
        if (kind == "chat" && account.IsMuted)
            SetMute(account, 0);
        if (kind == "photo" && count > 0)
            Album.ClearPhoto(account);
        return $"Reports settled: {count}.";
    }

    /// <summary>Mutes the player for this time, and settles the reports about the player's chat. 0 hours ends the mute.</summary>
    public static void Mute(Account account, int hours)
    {
        // Replaces any earlier end of a mute. With 0 hours the method stops after this, and open
        // chat reports stay in the list.
        SetMute(account, hours);
        if (hours == 0)
            return;
        Close(account, account, report => report.target == ReportAbuseTarget.RAT_CHATTING, isFounded: true);
        Notify(account, REPORT_CHAT_BLOCKED, $"{hours} h");
    }

    /// <summary>
    /// Mutes a player for a short time after several players have reported their chat within a day. This needs no decision by the operator.
    /// </summary>
    public static void MuteAfterReports(Account account)
    {
        var (now, complaints) = (account.Call.Now, account.Get<Complaints>());
        // A witness counts only if all their chat reports of the last day are newer than the last
        // automatic mute. Say A, B and C cause a mute at 10:00. If A reports again at 12:00, A's
        // entry from 10:00 still excludes A, while a new witness D counts.
        complaints.MutedAt = account.Call.Past(complaints.MutedAt);
        // Nobody counts twice within a day, or the same three players could silence another one all day.
        var witnesses = complaints.Entries
            .Where(entry => entry.Report.target == ReportAbuseTarget.RAT_CHATTING && account.Call.IsWithin(entry.At, MemoryForMute))
            .GroupBy(entry => entry.Witness).Count(own => own.All(entry => entry.At > complaints.MutedAt));
        // A mute that lasts longer than the automatic one would isn't shortened. MutedAt then
        // stays as it is, so the same witnesses can still count later.
        if (witnesses < WitnessesForMute || account.Profile.ChatBannedUntil > now + MuteInHours * 60 * 60)
            return;
        complaints.MutedAt = now;
        SetMute(account, MuteInHours);
        Notify(account, REPORT_CHAT_BLOCKED, $"{MuteInHours} h");
    }

    public static string RemovePhoto(Account account)
    {
        if (Album.FindPhoto(account) == null)
            return $"{account.Profile.Nickname} has uploaded no profile picture.";
        Close(account, account, report => report.target == ReportAbuseTarget.RAT_MAIN_PICTURE, isFounded: true);
        Album.ReplacePhoto(account, null);
        Notify(account, REPORT_MAIN_PICTURE_DELETED);
        return "Removed.";
    }

    public static string RemoveGreetings(Account account)
    {
        var forPartner = Partnership.Of(account)?.Greetings;
        var hasGreeting = account.Profile.Greeting != "" || account.Get<SpokenGreeting>().File != null;
        // Without a partnership forPartner is null, and the comparison with true treats that as no
        // greeting.
        if (!hasGreeting && forPartner?.ContainsKey(account.OpenId) != true)
            return $"{account.Profile.Nickname} has no greeting.";
        if (hasGreeting)
            Notify(account, REPORT_GREETING_REMOVED);
        account.Profile.Greeting = "";
        SpokenGreeting.Replace(account, null);
        // Remove returns true only if there was an entry, so the second mail is sent only for a
        // greeting that existed.
        if (forPartner?.Remove(account.OpenId) == true)
            Notify(account, REPORT_PARTNER_GREETING_REMOVED);
        return "Removed.";
    }

    /// <summary>Removes these reports from the list and notifies the reporters. Returns the number of reports.</summary>
    /// <param name="about">The account with which the reports are stored.</param>
    public static int Close(Account about, Account accused, Func<CSReportAbuse, bool> isMeant, bool isFounded)
    {
        var entries = about.Get<Complaints>().Entries;
        // Distinct makes several reports by one player count as a single decision. If one player
        // sent three of these and another sent one, Learn runs twice, but the result is 4. The
        // entries must stay until the loop has its reporters.
        foreach (var reporter in about.Call.FindAll([.. entries.Where(entry => isMeant(entry.Report)).Select(entry => entry.From).Distinct()]))
        {
            ReportRight.Learn(reporter, isFounded);
            if (isFounded)
                Notify(reporter, REPORT_INGAME_SUCCESS, accused.Profile.Nickname);
        }
        return entries.RemoveAll(entry => isMeant(entry.Report));
    }

    public static void Notify(Account account, RegularMailing kind, params string[] arguments) =>
        account.PostMail(kind, MailContentType.MCT_NONE, [], arguments);

    private static void SetMute(Account account, int hours)
    {
        // The long factor keeps a large number of hours from overflowing. 2 hours give Now + 7200,
        // and 0 stands for no mute.
        account.Profile.ChatBannedUntil = hours > 0 ? account.Call.Now + hours * 60L * 60 : 0;
        account.Push(new SCNotifyChatBanned { chat_banned_until_ts = account.Profile.ChatBannedUntil });
    }

    /// <summary>
    /// A null number finds nothing, so callers can pass the index of a report that has no article
    /// info.
    /// </summary>
    private static BoardPost? PostIn(Account owner, int? number, string kind = "post") =>
        kind == "post" ? owner.Get<MessageBoard>().Posts.Find(post => post.Index == number) : null;

    private static AlbumPicture? PictureIn(Account owner, int? number, string kind = "picture") =>
        kind == "picture" ? owner.Get<Album>().Pictures.Find(picture => picture.Id == number) : null;

    private static void Remove(Account owner, Reportable thing)
    {
        if (thing is BoardPost post)
            owner.Get<MessageBoard>().Posts.Remove(post);
        else if (thing is AlbumPicture picture)
            Album.Remove(owner, picture);
    }

    /// <summary>Whether the owner has deleted the reported post or picture.</summary>
    internal static bool IsGone(Account account, CSReportAbuse report) => report.target switch
    {
        ReportAbuseTarget.RAT_SOCIAL => PostIn(account, report.article_info?.index) == null && PictureIn(account, report.picture_info?.index) == null,
        ReportAbuseTarget.RAT_MAIN_PICTURE => Album.FindPhoto(account) == null,
        _ => account.IsComputer,
    };

    private static string Describe(Account account, CSReportAbuse report)
    {
        var (call, name) = (account.Call, account.Profile.Nickname);
        if (PostIn(account, report.article_info?.index) is { } post)
            return $"post {post.Index} of {call.Find(post.WriterId)?.Profile.Nickname}{Mark(post)}, on {name}'s board: {Quote(post.Text)}";
        if (PictureIn(account, report.picture_info?.index) is { } picture)
            return $"picture {picture.Id} of {name}{Mark(picture)}: {UrlOf(call, picture)}";
        // The listing has already dropped reports about deleted posts and pictures, so those that
        // get here are about chat, play or the profile picture. An index outside the chat lines
        // gives an empty quote.
        return report.target switch
        {
            ReportAbuseTarget.RAT_CHATTING =>
                $"chat {name}: {Quote(report.chat_info?.chats.ElementAtOrDefault(report.chat_info.reported_index)?.message ?? "")}",
            ReportAbuseTarget.RAT_INGAME => $"match {name}",
            _ => $"photo {name}{(account.Profile.PhotoId == null ? " (hidden)" : "")}: {UrlOf(call, Album.FindPhoto(account))}",
        };

        static string Mark(Reportable thing) => thing.IsHidden ? " (hidden)" : "";
    }

    private static string UrlOf(Call call, AlbumPicture picture) => UrlOf(call, picture.File);

    private static string UrlOf(Call call, string? file) => $"http://{call.Server.Address.Host}{Album.AddressOf(call, file)}";

    /// <summary>
    /// RAR_BAD_WORD would become "bad word". Cutting the prefix relies on a defined reason, which
    /// Complaints checks before it stores a report.
    /// </summary>
    private static string ReasonOf(CSReportAbuse report) => $"{report.reason}"["RAR_".Length..].ToLowerInvariant().Replace('_', ' ');

    /// <summary>
    /// Line breaks become spaces, so a player's text can't look like further lines of the list.
    /// </summary>
    private static string Quote(string text) => $"\"{text.ReplaceLineEndings(" ")}\"";

    /// <summary>
    /// Shows the time with the server's current offset from UTC, also for older reports.
    /// </summary>
    private static string TimeOf(Call call, long time) => DateTimeOffset.FromUnixTimeSeconds(time).ToOffset(call.Server.Options.Time.GetLocalNow().Offset)
        .ToString("yyyy-MM-dd HH:mm", CultureInfo.InvariantCulture);
}
