/*
 * Turns the runs that EventRun finds into the client's event tabs and rolling notices. List passes
 * its runs to Describe, which picks one kind of content from the table row, and SetLink sorts a
 * link into web page, other tab or lobby command. Texts, pictures and web links are sent once per
 * LanguageType. Nothing is stored here: the replies are built from the tables, the calendar and
 * the account.
 */
using Kiv.Tables.Economy.Events;
using Kiv.Tables.Menus;
using Kiv.Tables.Texts;
using Tab = Kiv.Protocol.SCEventCenterData.EventCenter;

namespace Kiv.Server;

/// <summary>Texts and pictures of the running events, for the tabs of the event center and the rolling notices of the lobby.</summary>
internal static class EventCenter
{
    private const int MinutesBetweenNotices = 30;

    [Handler]
    private static SCEventCenterData List(Call call, CSEventCenterData request)
    {
        var reply = new SCEventCenterData { next_refresh_ts = call.Calendar.Day.End };
        reply.center_list.AddRange(EventRun.For(call.Me).Where(run => run.Row.Window != EventPatternTable.LoginWindow).Select(run => Describe(call, run)));
        return reply;
    }

    /// <summary>Needs no login, because clients already show notices before it.</summary>
    [Handler(IsOpen = true)]
    private static SCRollingNotice Notices(Call call, CSRollingNotice request)
    {
        var reply = new SCRollingNotice();
        // The login check comes first because the level of call.Me is needed for the lobby's
        // notices, while the notices of the login window must do without an account.
        foreach (var run in EventRun.All(call).Where(run => call.Client.IsLoggedIn
            ? run.Row.IsNotice && run.Row.IsForLevel(call.Me.Profile.Level) : run.Row.Window == EventPatternTable.LoginWindow))
        {
            var notice = new PbRollingSchedule
            {
                schedule_id = run.Id, start_ts = run.Start, end_ts = run.End, register_ts = run.Start, speed = 1,
                priority = run.Row.ID, repeat_term = MinutesBetweenNotices,
            };
            notice.text_list.AddRange(Texts(run.Row.Text)
                .Select(words => new PbRollingSchedule.PbRollingText { language_type = words.language_type, text = words.text }));
            reply.schedule_list.Add(notice);
        }
        return reply;
    }

    /// <summary>Describes a tab or a window. For a scrolling notice, clients only use the link.</summary>
    private static Tab Describe(Call call, EventRun run)
    {
        var row = run.Row;
        // A run is over at the very second of End, so the last second to show it is End - 1.
        var tab = new Tab
        {
            id = run.Id, category = row.IsNotice || row.Window != "" ? EventCenterCategory.ECC_NOTICE : EventCenterCategory.ECC_EVENT, priority = row.ID,
            tag = row.Tag, show_start_ts = run.Start, show_end_ts = run.End - 1, player_level_min = row.MinLevel, player_level_max = run.HighestLevel,
            is_shown = !row.IsNotice,
        };
        tab.title.AddRange(Texts(row.Title));
        // The order of these branches matters. Attendance and quest rows also have a Type other
        // than 0, so they must be caught before the general event. Banners and plain text are left
        // for rows without a type.
        if (run.IsAttendance)
            tab.content_attendance.Add(AttendanceOf(run));
        else if (run.Type == TimedEventType.TET_HOTTIME_QUEST)
        {
            tab.content_quest = new() { event_type = run.Type };
            tab.content_quest.event_ids.AddRange(run.Quests.Select(part => (long)part.EventId));
        }
        else if (row.Type != 0)
            tab.content_event = new() { event_type = run.Type, event_id = run.Id };
        else if (row.Banners.Length > 0)
            tab.content_images.AddRange(row.Banners.Select((picture, index) => BannerOf(call, run, picture, row.Links.ElementAtOrDefault(index) ?? "")));
        else
        {
            // Plain text has room for one link, so further links in the row are ignored.
            tab.content_text = new();
            if (row.Links is [var link, ..])
                SetLink(call, link, command => tab.content_text.client_link = command, number => tab.content_text.client_sub_id = number,
                    other => tab.content_text.center_link = other, tab.content_text.web_link);
        }
        (tab.content_quest?.text ?? tab.content_event?.text ?? tab.content_text?.text)?.AddRange(Texts(row.Text));
        return tab;
    }

    private static Tab.ContentAttendance AttendanceOf(EventRun run)
    {
        var content = new Tab.ContentAttendance
        {
            event_type = run.Type, event_id = run.Id, target_user = run.Row.IsComeback ? EventTargetUser.ETU_COMEBACK : EventTargetUser.ETU_ALL,
        };
        // The row needs at least one banner, as the first is read without a check. The texts are
        // added here because the last step of Describe covers just quest, event and plain text
        // contents.
        content.image_url.AddRange(InAllLanguages(_ => run.Row.Banners[0]));
        content.text.AddRange(Texts(run.Row.Text));
        return content;
    }

    /// <summary>
    /// Describe pairs pictures and links by their position, so both must be in the same order in
    /// the table. There may be fewer links than pictures.
    /// </summary>
    private static Tab.ContentImage BannerOf(Call call, EventRun run, string picture, string link)
    {
        var banner = new Tab.ContentImage { is_small_banner = run.Row.IsSmallBanner };
        banner.image_url.AddRange(InAllLanguages(_ => picture));
        SetLink(call, link, command => banner.client_link = command, number => banner.client_sub_id = number, tab => banner.center_link = tab, banner.web_link);
        return banner;
    }

    /// <param name="link">The link as it is written in the table.</param>
    private static void SetLink(Call call, string link, Action<int> setCommand, Action<long> setNumber, Action<long> setTab, List<PbLanguageText> page)
    {
        // A link is tried as a web address first, then as a tab, then as a lobby command. The
        // setters are passed in because banners and plain texts are different message types with
        // the same kinds of fields.
        if (Uri.TryCreate(link, UriKind.Absolute, out var address) && address.Scheme is "http" or "https")
        {
            page.AddRange(InAllLanguages(_ => link));
            return;
        }
        // The table names a row, but clients know tabs by the id of the run, which changes with
        // each run. If that event isn't running for the player, no target is set.
        if (EventPatternTable.TabOf(link) is { } row)
        {
            if (EventRun.For(call.Me).FirstOrDefault(run => run.Row.ID == row) is { } tab)
                setTab(tab.Id);
        }
        else if (LobbyCommandUtility.TryReadLink(link, out var command, out var number))
        {
            // The number is optional. It is sent only if it is above 0.
            setCommand((int)command);
            if (number > 0)
                setNumber(number);
        }
    }

    private static IEnumerable<PbLanguageText> Texts(string key) => InAllLanguages(language => I18N.Get(key, I18N.ToClientType(language)));

    /// <summary>
    /// Calls the function once per language. Callers with the same picture or link for everyone
    /// ignore the argument.
    /// </summary>
    private static IEnumerable<PbLanguageText> InAllLanguages(Func<LanguageType, string> text) =>
        Enum.GetValues<LanguageType>().Select(language => new PbLanguageText { language_type = language, text = text(language) });
}
