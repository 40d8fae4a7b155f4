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
        /// <summary>Whether the device remembers that it was done, instead of the server.</summary>
        public bool SaveOnClient { get; init; }
        /// <summary>The stage that begins it, such as "kLobby"; empty for none.</summary>
        public string Autorun { get; init; } = "";
    }
}
