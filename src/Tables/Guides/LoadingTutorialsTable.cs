namespace Kiv.Tables.Guides;

/// <summary>Small illustrated guides while a match loads.</summary>
public sealed class LoadingTutorialsTable()
    : KeyedTable<LoadingTutorialsTable, int, LoadingTutorialsTable.LoadingTutorialsData>("LoadingTutorials", "vk_loading_tutorials.json", row => row.ID)
{
    public sealed class LoadingTutorialsData
    {
        public int ID { get; init; }
        public int MinLevel { get; init; }
        [TextKey] public string Title { get; init; } = "";
        [TextKey] public string Description { get; init; } = "";
        /// <summary>Which of the screen's pictures goes with it.</summary>
        public int ProxyIndex { get; init; }
        [RowOf<GameModesTable>] public int[] GameMode { get; init; } = [];
        /// <summary>Once on each device.</summary>
        public bool ShowOnce { get; init; }
    }
}
