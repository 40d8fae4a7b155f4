/*
 * Turns the center's notice entries into lobby windows and looks up links for scrolling notices.
 * Follow has to run once, since every call adds a handler; after that, each change of
 * EventCenterData rebuilds the windows through Renew. The private LinkOf overloads share one rule
 * by reducing a text or an image to a command, a number and a page.
 */
using Kiv.Client.Launch;
using Kiv.Tables.Menus;
using Entry = Kiv.Protocol.SCEventCenterData.EventCenter;

namespace Kiv.Client.Events;

/// <summary>
/// The parts of the event center's data that aren't tabs: windows that open in the lobby, and the links of scrolling notices.
/// </summary>
internal static class EventNotices
{
    public static void Follow() => DataManager.User.CustomData.EventCenterData.OnChanged += static _ => Renew();

    /// <summary>The link of a scrolling notice; empty if it has none.</summary>
    public static string LinkOf(int scheduleId) =>
        DataManager.User.CustomData.EventCenterData.Value.center_list.Find(entry => entry.id == scheduleId)?.content_text is { } text ? LinkOf(text) : "";

    /// <summary>
    /// A command of 0 is a value of its own, so ShouldSerialize tells it apart from an unset one.
    /// </summary>
    private static string LinkOf(Entry.ContentText text) =>
        LinkOf(text.ShouldSerializeclient_link() ? text.client_link : null, text.client_sub_id, text.web_link);

    private static string LinkOf(Entry.ContentImage image) =>
        LinkOf(image.ShouldSerializeclient_link() ? image.client_link : null, image.client_sub_id, image.web_link);

    /// <summary>
    /// A client command wins over the web page. The cast puts the enum member's name into the link,
    /// or the bare number if no member has that value.
    /// </summary>
    private static string LinkOf(int? command, long number, List<PbLanguageText> page) =>
        command != null ? $"{LobbyCommandUtility.INJECTION_FRONT_PATTERN}{(ELobbyCommandType)command}:{number}" : page.Localize();

    private static void Renew()
    {
        // Removing the old windows first drops entries that the new data no longer contains.
        NoticeManager.Instance.RemoveNoticeData(ENoticeSceneType.kLoggedInSceneWindow);
        foreach (var entry in DataManager.User.CustomData.EventCenterData.Value.center_list
            .Where(entry => entry.category == EventCenterCategory.ECC_NOTICE && entry.CanShowNow()))
        {
            var image = entry.content_images.FirstOrDefault();
            NoticeManager.Instance.AddOrUpdateNoticeData(ENoticeSceneType.kLoggedInSceneWindow, new($"{entry.id}")
            {
                MessageTitle = entry.title.Localize(), MessageContent = entry.content_text?.text.Localize() ?? "",
                MessageUrl = image != null ? LinkOf(image) : entry.content_text is { } text ? LinkOf(text) : "",
                Pictures = image != null ? [new(image.image_url.Localize(), ENoticeScreenOrientationType.kSensor, "")] : [],
                MessageOrder = entry.priority, StartTime = DateTimeExtension.FromUtcTimestamp(entry.show_start_ts),
                EndTime = DateTimeExtension.FromUtcTimestamp(entry.show_end_ts),
            });
        }
    }
}
