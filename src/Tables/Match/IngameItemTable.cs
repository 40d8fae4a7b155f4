namespace Kiv.Tables.Match;

public sealed class IngameItemTable()
    : KeyedTable<IngameItemTable, int, IngameItemTable.IngameItemData>("IngameItem", "vk_ingame_item.json", row => row.ID)
{
    public sealed class IngameItemData
    {
        public int ID { get; init; }
        /// <summary>Path of the item's picture under the map theme's folder: the views load "Ingame/Map/{0}/{1}" formatted with the theme and this path.</summary>
        public string ResourcePath { get; init; } = "";
        /// <summary>The effect, packed as kind × 10,000,000 + parameter.</summary>
        public int ItemEffect { get; init; }
        public int AcquiredItemID { get; init; }
        /// <summary>Bit set of the overhead animations played when the local player takes the item: bit value 2 plus, 4 big, 8 huge, 1 lucky, pushed in that order.</summary>
        public uint ItemTakenEffect { get; init; }
        /// <summary>Sound clip played when the item appears.</summary>
        public string ItemSpawnSound { get; init; } = "";
        /// <summary>Sound clip played when the item is taken.</summary>
        public string ItemTakenSound { get; init; } = "";
        /// <summary>Skill granted by the item (0 or below: none); the key of the skill index below.</summary>
        [RowOf<SkillTable>] public int PassiveSkillID { get; init; }
        /// <summary>How the skill is granted: below 0 the skill is an active skill added to the player's skills while the item lasts.</summary>
        public int ConditionType { get; init; }
        /// <summary>The parameter of that passive-skill condition.</summary>
        public int ConditionParam { get; init; }
        public bool ShowTakenEffect { get; init; }
        public bool ShowOverheadEffect { get; init; }
    }
}
