namespace Kiv.Tables.Monster;

/// <summary>What monsters drop for use in the run.</summary>
public sealed class MMGameItemTable()
    : KeyedTable<MMGameItemTable, int, MMGameItemTable.MMGameItemData>("MMGameItem", "vk_mmgame_item.json", row => row.ItemType)
{
    public int GetDropWeights() => Rows.Sum(row => row.DropRateWeight);

    /// <summary>The item for a number drawn from 0 up to the sum of the weights.</summary>
    public EGameItemType GetDrop(int drawn) =>
        (EGameItemType)(Rows.FirstOrDefault(row => (drawn -= row.DropRateWeight) < 0)?.ItemType ?? 0);

    public sealed class MMGameItemData
    {
        /// <summary>An EGameItemType value.</summary>
        public int ItemType { get; init; }
        public int Name { get; init; }
        public int DropRateWeight { get; init; }
        [ResourcePath] public string DropObjectIcon { get; init; } = "";
        public string ButtonIcon { get; init; } = "";
        /// <summary>Turret: its part of the damage, in thousandths.</summary>
        public int[] Parameters { get; init; } = [];
    }
}

public enum EGameItemType { kNone, kHaeil, kTurret }
