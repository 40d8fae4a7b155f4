using System.Globalization;
using Kiv.Protocol;

namespace Kiv.Tables.Economy.Events;

/// <summary>
/// The server's calendar. Its events come back after a number of days, so they need no dates. Each event is a tab of the event center.
/// </summary>
public sealed class EventPatternTable()
    : KeyedTable<EventPatternTable, int, EventPatternTable.EventPatternData>("EventPattern", "vk_event_pattern.json", row => row.ID)
{
    public const string LoginWindow = "Login", LobbyWindow = "Lobby";

    /// <summary>Returns the row to which a link such as "tab:3" leads. Returns null for any other link.</summary>
    public static int? TabOf(string link) => link.Split(':') is ["tab", var row] && int.TryParse(row, CultureInfo.InvariantCulture, out var id) ? id : null;

    public sealed class EventPatternData
    {
        /// <summary>Always below 100. The tabs are in the order of their ids.</summary>
        public int ID { get; init; }

        /// <summary>0 for a page that only has information.</summary>
        [ValueOf<TimedEventType>] public int Type { get; init; }

        /// <summary>
        /// The number of days from one start of the event to the next. For a comeback event: how many days a player must have been away.
        /// Not used for days in a row.
        /// </summary>
        [Between(1, 3660)] public int Every { get; init; }

        /// <summary>The day of this cycle on which the event starts.</summary>
        public int From { get; init; }

        public int Days { get; init; }

        /// <summary>
        /// The hours of the day between which the event is active, in the server's time zone. If both are 0, it is active all day.
        /// </summary>
        public int BeginHour { get; init; }

        public int EndHour { get; init; }

        public bool IsComeback { get; init; }

        /// <summary>Whether the event is a scrolling notice in the lobby, and not a tab.</summary>
        public bool IsNotice { get; init; }

        /// <summary>
        /// "Login" or "Lobby", if the event appears there in a window and not as a tab. Before the login the window has no title and no
        /// link. In the lobby one of the game's own banners can replace the text.
        /// </summary>
        public string Window { get; init; } = "";

        /// <summary>
        /// The lowest and the highest level of players who see the event; 0 for no limit. A bonus on pay has no limits, because
        /// it is for all players of a room.
        /// </summary>
        public int MinLevel { get; init; }

        public int MaxLevel { get; init; }

        /// <summary>For an attendance event: the pattern of its rewards, and the number of days with a reward.</summary>
        public int PatternID { get; init; }

        public int RewardDays { get; init; }

        /// <summary>At most nine quests.</summary>
        [RowOf<QuestsTable>] public int[] QuestIDs { get; init; } = [];

        /// <summary>The bonus in percent.</summary>
        public int Percent { get; init; }

        /// <summary>Each time, the event offers the next three of these skills. If the list is empty, it offers all skills.</summary>
        [RowOf<SkillTable>] public int[] Skills { get; init; } = [];

        /// <summary>The tag on the tab: 1 new, 2 popular, 3 hot time.</summary>
        [OneOf(0, 1, 2, 3)] public int Tag { get; init; }

        [TextKey] public string Title { get; init; } = "";

        [TextKey] public string Text { get; init; } = "";

        [ResourcePath] public string[] Banners { get; init; } = [];

        /// <summary>Whether the banner is only at the top of the page. Otherwise it fills the page.</summary>
        public bool IsSmallBanner { get; init; }

        /// <summary>
        /// Where the banners lead, or the button of a text or notice. A link can be a lobby command, also with a number ("kOpenShop:1001"
        /// shows that set, if the shop recommends it), "tab:3" for the tab of another row, or a web address.
        /// </summary>
        public string[] Links { get; init; } = [];

        public bool IsForLevel(int level) => level >= MinLevel && (MaxLevel == 0 || level <= MaxLevel);
    }
}
