namespace Kiv.Tables.Economy.Shops;

/// <summary>Boxes that are bought once and then pay step by step. Only the server reads it.</summary>
public sealed class PackageBoxTable() : KeyedTable<PackageBoxTable, int, PackageBoxTable.PackageBoxData>("PackageBox", "vk_package_box.json", row => row.ID)
{
    public sealed class PackageBoxData
    {
        public int ID { get; init; }
        [TextKey] public string Name { get; init; } = "";
        [ResourcePath] public string Image { get; init; } = "";

        /// <summary>Coins or shells.</summary>
        public int PriceType { get; init; }

        public int Price { get; init; }
        public int MinLevel { get; init; }

        /// <summary>A PackageQuestType value: what the goals of its steps count.</summary>
        public int QuestType { get; init; }
    }
}

/// <summary>The steps of the boxes, in their order. The first of each has the goal 0.</summary>
public sealed class PackageBoxStepTable()
    : KeyedTable<PackageBoxStepTable, int, PackageBoxStepTable.PackageBoxStepData>("PackageBoxStep", "vk_package_box_step.json", row => row.ID)
{
    public sealed class PackageBoxStepData
    {
        public int ID { get; init; }
        [RowOf<PackageBoxTable>] public int Box { get; init; }
        public int Goal { get; init; }
        [RowOf<ItemTable>] public int[] ItemIDs { get; init; } = [];
        public int[] Amounts { get; init; } = [];

        public IEnumerable<ItemCount> GetRewards() => ItemIDs.Zip(Amounts, (id, count) => new ItemCount(id, count));
    }
}
