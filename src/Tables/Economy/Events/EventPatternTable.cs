using System.Globalization;

namespace Kiv.Tables.Economy.Events;

/// <summary>The server's calendar: events that come back every so many days, and so need no dates. Each is a tab of the event center.</summary>
public sealed class EventPatternTable()
    : KeyedTable<EventPatternTable, int, EventPatternTable.EventPatternData>("EventPattern", "vk_event_pattern.json", row => row.ID)
{
    public const string LoginWindow = "Login", LobbyWindow = "Lobby";

    /// <summary>The row that a link such as "tab:3" leads to; null for any other link.</summary>
    public static int? TabOf(string link) => link.Split(':') is ["tab", var row] && int.TryParse(row, CultureInfo.InvariantCulture, out var id) ? id : null;

    public sealed class EventPatternData
    {
        /// <summary>Below 100. Lower ones stand first.</summary>
        public int ID { get; init; }

        /// <summary>A TimedEventType value; 0 for a page that only informs.</summary>
        public int Type { get; init; }

        /// <summary>Days from one run to the next. For a comeback: the days that a player must have been away.</summary>
        public int Every { get; init; }

        /// <summary>The day of that cycle on which a run begins.</summary>
        public int From { get; init; }

        public int Days { get; init; }

        /// <summary>The hours of each day in which it is active, in the server's local time; both 0 for all day.</summary>
        public int BeginHour { get; init; }

        public int EndHour { get; init; }

        public bool IsComeback { get; init; }

        /// <summary>Shown as a scrolling notice in the lobby instead of a tab.</summary>
        public bool IsNotice { get; init; }

        /// <summary>The notice comes before all others, and reaches players in a match, too.</summary>
        public bool IsUrgent { get; init; }

        /// <summary>
        /// Login or Lobby: shown there in a window instead of a tab. Before the login it has neither a title nor a link; in the lobby a banner of the
        /// game's own can take the place of its text.
        /// </summary>
        public string Window { get; init; } = "";

        /// <summary>The lowest and the highest level for which it is; 0 for no limit. A boost of pay holds for a whole room, and so has none.</summary>
        public int MinLevel { get; init; }

        public int MaxLevel { get; init; }

        /// <summary>Of an attendance: the pattern of its rewards, and how many it has.</summary>
        public int PatternID { get; init; }

        public int RewardDays { get; init; }

        /// <summary>At most nine.</summary>
        [RowOf<QuestsTable>] public int[] QuestIDs { get; init; } = [];

        /// <summary>What a boost adds.</summary>
        public int Percent { get; init; }

        /// <summary>Each run offers the next three. Empty means all.</summary>
        [RowOf<SkillTable>] public int[] Skills { get; init; } = [];

        /// <summary>1 new, 2 popular, 3 hot time.</summary>
        public int Tag { get; init; }

        [TextKey] public string Title { get; init; } = "";

        [TextKey] public string Text { get; init; } = "";

        [ResourcePath] public string[] Banners { get; init; } = [];

        /// <summary>A single banner stands at the top of the page instead of filling it.</summary>
        public bool IsSmallBanner { get; init; }

        /// <summary>
        /// What lies behind the banners, or behind the button of a text or notice: a lobby command, also with a number ("kOpenShop:12" shows that offer),
        /// "tab:3" for the tab of another row, or an address on the web.
        /// </summary>
        public string[] Links { get; init; } = [];

        public bool IsForLevel(int level) => level >= MinLevel && (MaxLevel == 0 || level <= MaxLevel);
    }
}
