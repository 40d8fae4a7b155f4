using Kiv.Tables.Paths;

namespace Kiv.Tables.Match;

public sealed class IngameItemTable()
    : KeyedTable<IngameItemTable, int, IngameItemTable.IngameItemData>("IngameItem", "vk_ingame_item.json", row => row.ID)
{
    public sealed class IngameItemData
    {
        public int ID { get; init; }
        /// <summary>Below the folder of the map's theme.</summary>
        [ResourcePath("Ingame/Map/{theme}/{0}")] public string ResourcePath { get; init; } = "";
        /// <summary>The kind of effect times 10,000,000, plus its parameter.</summary>
        public int ItemEffect { get; init; }
        public int AcquiredItemID { get; init; }
        /// <summary>Bits: 1 lucky, 2 plus, 4 big, 8 huge.</summary>
        public uint ItemTakenEffect { get; init; }
        [RowOf<ResourcePathSoundClipsTable>] public string ItemSpawnSound { get; init; } = "";
        [RowOf<ResourcePathSoundClipsTable>] public string ItemTakenSound { get; init; } = "";
        [RowOf<SkillTable>] public int PassiveSkillID { get; init; }
        /// <summary>Below 0 the item's skill is an active one; else what sets the skill off.</summary>
        public int ConditionType { get; init; }
        public int ConditionParam { get; init; }
        public bool ShowTakenEffect { get; init; }
        public bool ShowOverheadEffect { get; init; }
    }
}
