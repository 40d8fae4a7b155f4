namespace Kiv.Tables.Monster;

/// <summary>Equipment. There is a row for each level of a piece.</summary>
[Served(AtLogin = true)]
public sealed class MMPartsTable()
    : KeyedTable<MMPartsTable, int, MMPartsTable.MMPartsData>("MMParts", "vk_mmparts.json", row => row.ID)
{
    public sealed class MMPartsData
    {
        [RowOf<ItemTable>] public int ID { get; init; }
        public int Order { get; init; }
        [ValueOf<EMMItemType>] public int Type { get; init; }
        /// <summary>From 1 to 5. At higher tiers more add-ons are open.</summary>
        [OneOf(1, 2, 3, 4, 5)] public int Tier { get; init; }
        public int Level { get; init; }
        public int MaxLevel { get; init; }
        /// <summary>The row that this piece becomes at the next level. If it is below 1, there is none.</summary>
        [RowOf<MMPartsTable>] public int NextID { get; init; }
        /// <summary>Whether the next level also needs other pieces of the same kind.</summary>
        public bool IsEvolutionState { get; init; }
        [RowOf<ItemTable>] public int NeedMaterialItem { get; init; }
        public int NeedMaterialCount { get; init; }
        [RowOf<ItemTable>] public int NeedPriceType { get; init; }
        public int NeedPrice { get; init; }
        public int SellingRewardItem { get; init; }
        public int SellingRewardCount { get; init; }
        /// <summary>The characters who can use the piece; 0 for all.</summary>
        [RowOf<MMPlayerCharacterTable>] public int[] EnableCharacter { get; init; } = [];
        public int AttackSpeed { get; init; }
        public int BaseAD { get; init; }
        public int BaseHP { get; init; }
        [RowOf<MMAddOnTable>] public int BaseAddOn { get; init; }
        /// <summary>This add-on opens at tier 3. The next two open at tiers 4 and 5.</summary>
        [RowOf<MMAddOnTable>] public int AddOnTierB { get; init; }
        [RowOf<MMAddOnTable>] public int AddOnTierA { get; init; }
        [RowOf<MMAddOnTable>] public int AddOnTierS { get; init; }
        [TextKey] public string Name { get; init; } = "";
        public string Description { get; init; } = "";
        [ResourcePath] public string IconResourcePath { get; init; } = "";
        public string TemplateResourcePath { get; init; } = "";

        /// <summary>The grade by which players know the tier.</summary>
        public EItemGrade Grade => (EItemGrade)Tier;

        /// <summary>
        /// Whether the player has everything for the next level. If other pieces of the same kind are needed, this one doesn't count.
        /// </summary>
        public bool CanGrow(Func<int, int> heldCount, bool checkPrice = true)
        {
            var held = heldCount(NeedMaterialItem);
            var material = IsEvolutionState ? held - 1 : held;
            return NextID > 0 && held >= 1 && material >= NeedMaterialCount && (!checkPrice || heldCount(NeedPriceType) >= NeedPrice);
        }

        public bool CanWear(int characterId) => EnableCharacter is [0, ..] || EnableCharacter.Contains(characterId);

        /// <summary>Returns the add-ons of the piece, and whether the tier is high enough for each of them.</summary>
        public IEnumerable<(int AddOnID, bool IsOpen)> GetAddOns() =>
            new[] { (BaseAddOn, true), (AddOnTierB, Tier > 2), (AddOnTierA, Tier > 3), (AddOnTierS, Tier > 4) }.Where(addOn => addOn.Item1 > 0);
    }
}

public enum EMMItemType { kNone, kWeapon, kVest, kNecklace, kRing, kEtc }
