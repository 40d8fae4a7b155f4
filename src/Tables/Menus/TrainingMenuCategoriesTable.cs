namespace Kiv.Tables.Menus;

public sealed class TrainingMenuCategoriesTable()
    : KeyedTable<TrainingMenuCategoriesTable, int,
        TrainingMenuCategoriesTable.TrainingMenuCategoriesData>("TrainingMenuCategories", "vk_training_menu_categories.json", row => row.ID)
{
    public sealed class TrainingMenuCategoriesData
    {
        public int ID { get; init; }
        /// <summary>Not used. The tabs are in the order of the file.</summary>
        public int Order { get; init; }
        [TextKey] public string NameKey { get; init; } = "";
    }
}
