namespace Kiv.Tables.Menus;

public sealed class TrainingMenuTable()
    : KeyedTable<TrainingMenuTable, int, TrainingMenuTable.TrainingMenuData>("TrainingMenu", "vk_training_menu.json", row => row.ID)
{
    public sealed class TrainingMenuData
    {
        public int ID { get; init; }
        /// <summary>Key of the entry's tab in TrainingMenuCategoriesTable.</summary>
        [RowOf<TrainingMenuCategoriesTable>] public int CategoryID { get; init; }
        [TextKey] public string NameKey { get; init; } = "";
        [TextKey] public string DescKey { get; init; } = "";
        /// <summary>Sort key of the entry within its tab, ascending.</summary>
        public int OrderInCategory { get; init; }
        /// <summary>ETutorialType of the scripted training the entry runs.</summary>
        [RowOf<TutorialTable>] public int TutorialID { get; init; }
        /// <summary>Icon frame of the entry: 1 or 2 selects one of two frames; any other value shows no icon.</summary>
        public int IconVisualType { get; init; }
        /// <summary>Resource path of the icon sprite shown in the selected frame.</summary>
        public string IconPath { get; init; } = "";
        /// <summary>Category 1: a game mode id (GameModesTable key).</summary>
        public int ReferenceKey { get; init; }
    }
}
