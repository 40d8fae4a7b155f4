namespace Kiv.Tables.Menus;

public sealed class TrainingMenuTable()
    : KeyedTable<TrainingMenuTable, int, TrainingMenuTable.TrainingMenuData>("TrainingMenu", "vk_training_menu.json", row => row.ID)
{
    public sealed class TrainingMenuData
    {
        public int ID { get; init; }
        [RowOf<TrainingMenuCategoriesTable>] public int CategoryID { get; init; }
        [TextKey] public string NameKey { get; init; } = "";
        [TextKey] public string DescKey { get; init; } = "";
        public int OrderInCategory { get; init; }
        /// <summary>The tutorial that the entry starts. The menu also shows its reward.</summary>
        [RowOf<TutorialTable>] public int TutorialID { get; init; }
        /// <summary>The frame of the icon: 1 or 2. Other numbers mean that there is none.</summary>
        [OneOf(0, 1, 2)] public int IconVisualType { get; init; }
        [ResourcePath] public string IconPath { get; init; } = "";
        /// <summary>
        /// The mode if the category is 1, and otherwise the skill. The entry appears when that mode or skill is available.
        /// </summary>
        public int ReferenceKey { get; init; }
    }
}
