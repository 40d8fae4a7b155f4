using Kiv.Tables.Menus;
using Kiv.Tables.Texts;
using Tab = Kiv.Protocol.SCEventCenterData.EventCenter;

namespace Kiv.Server;

/// <summary>Texts and pictures of the running events: the tabs of the event center, and the rolling notices of the lobby.</summary>
internal static class EventCenter
{
    private const int MinutesBetweenNotices = 30;

    [Handler]
    private static SCEventCenterData List(Call call, CSEventCenterData request)
    {
        var reply = new SCEventCenterData { next_refresh_ts = call.Calendar.Day.End };
        reply.center_list.AddRange(EventRun.For(call.Me).Where(run => !run.Row.IsNotice).Select(Describe));
        return reply;
    }

    [Handler]
    private static SCRollingNotice Notices(Call call, CSRollingNotice request)
    {
        var reply = new SCRollingNotice();
        foreach (var run in EventRun.All(call).Where(run => run.Row.IsNotice))
        {
            var notice = new PbRollingSchedule
            {
                schedule_id = run.Id, start_ts = run.Start, end_ts = run.End, register_ts = run.Start, priority = run.Row.ID, speed = 1,
                repeat_term = MinutesBetweenNotices,
            };
            notice.text_list.AddRange(Texts(run.Row.Text)
                .Select(words => new PbRollingSchedule.PbRollingText { language_type = words.language_type, text = words.text }));
            reply.schedule_list.Add(notice);
        }
        return reply;
    }

    private static Tab Describe(EventRun run)
    {
        var row = run.Row;
        var tab = new Tab
        {
            id = run.Id, category = EventCenterCategory.ECC_EVENT, priority = row.ID, tag = row.Tag, show_start_ts = run.Start, show_end_ts = run.End - 1,
        };
        tab.title.AddRange(Texts(row.Title));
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
            tab.content_images.AddRange(row.Banners.Zip(row.Links, BannerOf));
        else
            tab.content_text = row.Links.Length > 0 ? new() { client_link = CommandOf(row.Links[0]) } : new();
        (tab.content_quest?.text ?? tab.content_event?.text ?? tab.content_text?.text)?.AddRange(Texts(row.Text));
        return tab;
    }

    private static Tab.ContentAttendance AttendanceOf(EventRun run)
    {
        var content = new Tab.ContentAttendance
        {
            event_type = run.Type, event_id = run.Id, target_user = run.Row.IsComeback ? EventTargetUser.ETU_COMEBACK : EventTargetUser.ETU_ALL,
        };
        content.image_url.AddRange(InAllLanguages(_ => run.Row.Banners[0]));
        content.text.AddRange(Texts(run.Row.Text));
        return content;
    }

    private static Tab.ContentImage BannerOf(string picture, string link)
    {
        var banner = new Tab.ContentImage { client_link = CommandOf(link) };
        banner.image_url.AddRange(InAllLanguages(_ => picture));
        return banner;
    }

    private static int CommandOf(string link) => (int)Enum.Parse<ELobbyCommandType>(link);

    private static IEnumerable<PbLanguageText> Texts(string key) => InAllLanguages(language => I18N.Get(key, I18N.ToClientType(language)));

    private static IEnumerable<PbLanguageText> InAllLanguages(Func<LanguageType, string> text) =>
        Enum.GetValues<LanguageType>().Select(language => new PbLanguageText { language_type = language, text = text(language) });
}
