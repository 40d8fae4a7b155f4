using Kiv.Tables.Paths;

namespace Kiv.Tables.Match;

[Flags]
public enum EItemTakenEffect { kNone = 0, kLucky = 1, kPlus = 2, kBig = 4, kHuge = 8 }

public sealed class IngameItemTable()
    : KeyedTable<IngameItemTable, int, IngameItemTable.IngameItemData>("IngameItem", "vk_ingame_item.json", row => row.ID)
{
    public sealed class IngameItemData
    {
        public int ID { get; init; }
        /// <summary>The path below the folder of the map's theme.</summary>
        [ResourcePath("Ingame/Map/{theme}/{0}")] public string ResourcePath { get; init; } = "";
        /// <summary>The kind of effect times 10,000,000, plus a number that belongs to it.</summary>
        public int ItemEffect { get; init; }
        public int AcquiredItemID { get; init; }
        /// <summary>The effects that are shown when a player takes the item.</summary>
        [ValueOf<EItemTakenEffect>] public uint ItemTakenEffect { get; init; }
        [RowOf<ResourcePathSoundClipsTable>] public string ItemSpawnSound { get; init; } = "";
        [RowOf<ResourcePathSoundClipsTable>] public string ItemTakenSound { get; init; } = "";
        [RowOf<SkillTable>] public int PassiveSkillID { get; init; }
        /// <summary>What makes the item's skill start by itself. If it is below 0, the player starts the skill.</summary>
        public int ConditionType { get; init; }
        public int ConditionParam { get; init; }
        public bool ShowTakenEffect { get; init; }
        public bool ShowOverheadEffect { get; init; }
    }
}
