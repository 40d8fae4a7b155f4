namespace Kiv.Tables.Monster;

/// <summary>Equipment; a row for each of its levels.</summary>
public sealed class MMPartsTable()
    : KeyedTable<MMPartsTable, int, MMPartsTable.MMPartsData>("MMParts", "vk_mmparts.json", row => row.ID)
{
    public sealed class MMPartsData
    {
        [RowOf<ItemTable>] public int ID { get; init; }
        public int Order { get; init; }
        /// <summary>An EMMItemType value.</summary>
        public int Type { get; init; }
        /// <summary>1 to 5; higher ones open more add-ons.</summary>
        public int Tier { get; init; }
        public int Level { get; init; }
        public int MaxLevel { get; init; }
        /// <summary>What it becomes; nothing below 1.</summary>
        [RowOf<MMPartsTable>] public int NextID { get; init; }
        /// <summary>Whether that step uses up further copies.</summary>
        public bool IsEvolutionState { get; init; }
        [RowOf<ItemTable>] public int NeedMaterialItem { get; init; }
        public int NeedMaterialCount { get; init; }
        [RowOf<ItemTable>] public int NeedPriceType { get; init; }
        public int NeedPrice { get; init; }
        public int SellingRewardItem { get; init; }
        public int SellingRewardCount { get; init; }
        /// <summary>0 for every character.</summary>
        public int[] EnableCharacter { get; init; } = [];
        public int AttackSpeed { get; init; }
        public int BaseAD { get; init; }
        public int BaseHP { get; init; }
        [RowOf<MMAddOnTable>] public int BaseAddOn { get; init; }
        /// <summary>Unlocked at tier 3; the next two add-ons at tiers 4 and 5.</summary>
        [RowOf<MMAddOnTable>] public int AddOnTierB { get; init; }
        [RowOf<MMAddOnTable>] public int AddOnTierA { get; init; }
        [RowOf<MMAddOnTable>] public int AddOnTierS { get; init; }
        [TextKey] public string Name { get; init; } = "";
        public string Description { get; init; } = "";
        [ResourcePath] public string IconResourcePath { get; init; } = "";
        public string TemplateResourcePath { get; init; } = "";

        /// <summary>What players know the tier by.</summary>
        public EItemGrade Grade => (EItemGrade)Tier;

        /// <summary>Whether the player has what the next step takes. The part itself doesn't count as material for its evolution.</summary>
        public bool CanGrow(Func<int, int> heldCount)
        {
            var held = heldCount(NeedMaterialItem);
            var material = IsEvolutionState ? held - 1 : held;
            return NextID > 0 && held >= 1 && material >= NeedMaterialCount && heldCount(NeedPriceType) >= NeedPrice;
        }

        public bool CanWear(int characterId) => EnableCharacter is [0, ..] || EnableCharacter.Contains(characterId);

        /// <summary>The add-ons of the part, each with whether its tier has opened it.</summary>
        public IEnumerable<(int AddOnID, bool IsOpen)> GetAddOns() =>
            new[] { (BaseAddOn, true), (AddOnTierB, Tier > 2), (AddOnTierA, Tier > 3), (AddOnTierS, Tier > 4) }.Where(addOn => addOn.Item1 > 0);
    }
}

public enum EMMItemType { kNone, kWeapon, kVest, kNecklace, kRing, kEtc }
