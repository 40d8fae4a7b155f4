namespace Kiv.Tables.Monster;

/// <summary>Items that monsters drop, and that the player can use during the run.</summary>
public sealed class MMGameItemTable()
    : KeyedTable<MMGameItemTable, int, MMGameItemTable.MMGameItemData>("MMGameItem", "vk_mmgame_item.json", row => row.ItemType)
{
    public int GetDropWeights() => Rows.Sum(row => row.DropRateWeight);

    /// <summary>Returns the item that belongs to a random number. The number has to be below the sum of the weights.</summary>
    public EGameItemType GetDrop(int drawn) =>
        (EGameItemType)(Rows.FirstOrDefault(row => (drawn -= row.DropRateWeight) < 0)?.ItemType ?? 0);

    public sealed class MMGameItemData
    {
        [ValueOf<EGameItemType>] public int ItemType { get; init; }
        public int Name { get; init; }
        public int DropRateWeight { get; init; }
        [ResourcePath] public string DropObjectIcon { get; init; } = "";
        [ResourcePath] public string ButtonIcon { get; init; } = "";
        /// <summary>For a turret: which share of the hero's damage it does, in thousandths.</summary>
        public int[] Parameters { get; init; } = [];
    }
}

public enum EGameItemType { kNone, kHaeil, kTurret }
