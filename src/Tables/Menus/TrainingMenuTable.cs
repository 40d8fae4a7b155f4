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
        /// <summary>The tutorial that the entry starts; its reward is shown.</summary>
        [RowOf<TutorialTable>] public int TutorialID { get; init; }
        /// <summary>The frame of the icon, 1 or 2; none for others.</summary>
        public int IconVisualType { get; init; }
        [ResourcePath] public string IconPath { get; init; } = "";
        /// <summary>The mode in category 1, else the skill. The entry appears once that is released.</summary>
        public int ReferenceKey { get; init; }
    }
}
