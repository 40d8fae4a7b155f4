namespace Kiv.Tables.Menus;

public sealed class TutorialTable()
    : KeyedTable<TutorialTable, int, TutorialTable.TutorialData>("Tutorial", "vk_tutorial.json", row => row.TutorialIndex)
{
    public sealed class TutorialData
    {
        public int TutorialIndex { get; init; }
        [TextKey] public string Name { get; init; } = "";
        public int RewardItemID { get; init; }
        public int RewardAmount { get; init; }
        /// <summary>Whether the device stores that the player has done the tutorial. Otherwise the server does.</summary>
        public bool SaveOnClient { get; init; }
        /// <summary>The stage that starts the tutorial by itself; empty for none.</summary>
        [ValueOf("StageEnum")] public string Autorun { get; init; } = "";
    }
}
