namespace Kiv.Tables.Guides;

/// <summary>Short guides with pictures, for the time while a match loads.</summary>
public sealed class LoadingTutorialsTable()
    : KeyedTable<LoadingTutorialsTable, int, LoadingTutorialsTable.LoadingTutorialsData>("LoadingTutorials", "vk_loading_tutorials.json", row => row.ID)
{
    public sealed class LoadingTutorialsData
    {
        public int ID { get; init; }
        public int MinLevel { get; init; }
        [TextKey] public string Title { get; init; } = "";
        [TextKey] public string Description { get; init; } = "";
        /// <summary>The picture that the loading screen shows with the guide.</summary>
        [ValueOf("ProxyDataLoadingUIWithTutorial.EGuideID")] public int ProxyIndex { get; init; }
        [RowOf<GameModesTable>] public int[] GameMode { get; init; } = [];
        /// <summary>Whether the guide is shown only once on each device.</summary>
        public bool ShowOnce { get; init; }
    }
}
