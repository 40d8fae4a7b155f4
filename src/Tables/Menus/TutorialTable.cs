namespace Kiv.Tables.Menus;

public sealed class TutorialTable()
    : KeyedTable<TutorialTable, int, TutorialTable.TutorialData>("Tutorial", "vk_tutorial.json", row => row.TutorialIndex)
{
    public sealed class TutorialData
    {
        public int TutorialIndex { get; init; }
        /// <summary>Localisation key of the tutorial's title, shown by the tutorial stage.</summary>
        [TextKey] public string Name { get; init; } = "";
        /// <summary>Item id of the reward for clearing it, shown on its training menu entry and on the skill detail screen.</summary>
        public int RewardItemID { get; init; }
        /// <summary>Amount of that reward.</summary>
        public int RewardAmount { get; init; }
        /// <summary>True: the cleared state is stored on the device, as the preference key "TutorialCleared - " followed by the id.</summary>
        public bool SaveOnClient { get; init; }
        /// <summary>Name of a StageEnum member, compared exactly: the tutorial starts by itself when that stage is entered.</summary>
        public string Autorun { get; init; } = "";
    }
}
