using Kiv.Protocol;

namespace Kiv.Tables.Economy.Shops;

/// <summary>Boxes that players buy once, and that then give their content in several steps. Only the server reads this table.</summary>
[Served(CanReload = true)]
public sealed class PackageBoxTable() : KeyedTable<PackageBoxTable, int, PackageBoxTable.PackageBoxData>("PackageBox", "vk_package_box.json", row => row.ID)
{
    public sealed class PackageBoxData
    {
        public int ID { get; init; }
        [TextKey] public string Name { get; init; } = "";
        [ResourcePath] public string Image { get; init; } = "";

        /// <summary>The kind of money: coins or shells.</summary>
        [ValueOf<EMoneyType>] public int PriceType { get; init; }

        public int Price { get; init; }
        public int MinLevel { get; init; }

        /// <summary>What a player has to do for the next step.</summary>
        [ValueOf<PackageQuestType>] public int QuestType { get; init; }
    }
}

/// <summary>The steps of the boxes, in their order. The first step of each box has the goal 0, so players get it at once.</summary>
[Served(CanReload = true)]
public sealed class PackageBoxStepTable()
    : KeyedTable<PackageBoxStepTable, int, PackageBoxStepTable.PackageBoxStepData>("PackageBoxStep", "vk_package_box_step.json", row => row.ID)
{
    public sealed class PackageBoxStepData
    {
        public int ID { get; init; }
        [RowOf<PackageBoxTable>] public int Box { get; init; }
        public int Goal { get; init; }
        [RowOf<ItemTable>] public int[] ItemIDs { get; init; } = [];
        [AsLongAs(nameof(ItemIDs))] public int[] Amounts { get; init; } = [];

        public IEnumerable<ItemCount> GetRewards() => ItemIDs.Zip(Amounts, (id, count) => new ItemCount(id, count));
    }
}
