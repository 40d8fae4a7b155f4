namespace Kiv.Tables.Economy.Rankings;

/// <summary>Events with rewards for a number of wins.</summary>
[Served(CanReload = true)]
public sealed class SeasonEventTable()
    : KeyedTable<SeasonEventTable, int, SeasonEventTable.SeasonEventData>("SeasonEvent", "vk_season_event.json", row => row.ID)
{
    /// <summary>Returns the event that the lobby's button shows if the server hasn't named one.</summary>
    public SeasonEventData? GetFirstShown() => Rows.Where(row => row.Display).MinBy(row => row.ID);

    /// <summary>Returns when the next event begins.</summary>
    public DateTime? GetNextStart(DateTime serverTime) =>
        Rows.Select(row => TableDate.Parse(row.StartDate)).Where(start => start > serverTime).Min();

    public sealed class SeasonEventData
    {
        public int ID { get; init; }
        public bool Display { get; init; }
        /// <summary>In UTC. The server sets the start and the end.</summary>
        public string StartDate { get; init; } = "";
        public string EndDate { get; init; } = "";
        public int WinCount { get; init; }
        [ResourcePath] public string BannerImage { get; init; } = "";
        /// <summary>Whether the next four columns describe the main reward. Otherwise it is described by its first item.</summary>
        public bool IsSet { get; init; }
        public int Grade { get; init; }
        [TextKey] public string Name { get; init; } = "";
        [TextKey] public string Desc { get; init; } = "";
        [ResourcePath] public string DPImage { get; init; } = "";
        [RowOf<ItemTable>] public int ItemID0 { get; init; }
        public int ItemCount0 { get; init; }
        [RowOf<ItemTable>] public int ItemID1 { get; init; }
        public int ItemCount1 { get; init; }
        [RowOf<ItemTable>] public int ItemID2 { get; init; }
        public int ItemCount2 { get; init; }
        [RowOf<ItemTable>] public int ItemID3 { get; init; }
        public int ItemCount3 { get; init; }
        [RowOf<ItemTable>] public int ItemID4 { get; init; }
        public int ItemCount4 { get; init; }
        /// <summary>The lobby command of the button.</summary>
        public string QuickLink { get; init; } = "";
        /// <summary>What the command shows: a rank of the pass, or a set that the shop recommends. 0 for nothing special.</summary>
        public int SubID { get; init; }

        public List<ItemCount> GetRewards() =>
            ItemCount.ListOf((ItemID0, ItemCount0), (ItemID1, ItemCount1), (ItemID2, ItemCount2), (ItemID3, ItemCount3), (ItemID4, ItemCount4));

        /// <summary>Whether the event is in the list. It isn't if its main reward is unknown.</summary>
        public bool IsListed() => Display && (IsSet || ItemTable.GetTableRow(ItemID0) != null);
    }
}
