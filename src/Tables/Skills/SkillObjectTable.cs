using Kiv.Tables.Paths;

namespace Kiv.Tables.Skills;

public sealed class SkillObjectTable()
    : KeyedTable<SkillObjectTable, int, SkillObjectTable.SkillObjectData>("SkillObject", "vk_skill_object.json", row => row.ID)
{
    public sealed class SkillObjectData
    {
        public int ID { get; init; }
        [ResourcePath] public string ResourcePath { get; init; } = "";
        [RowOf<ResourcePathSoundClipsTable>] public string SpawnSound { get; init; } = "";
        [RowOf<ResourcePathSoundClipsTable>] public string DisposeSound { get; init; } = "";
        /// <summary>Hits it takes.</summary>
        public int HP { get; init; }
        /// <summary>Bits of EPenetrateType.</summary>
        public uint SelfBitFlag { get; init; }
        /// <summary>Bits of EPenetrateType.</summary>
        public uint PenetrateBitFlag { get; init; }
        /// <summary>An ESkillObjectType.</summary>
        public int ObjectType { get; init; }
        public bool NoDestroyFromCharacter { get; init; }
        /// <summary>The skill its owner has as long as it stands.</summary>
        [RowOf<SkillTable>] public int TriggerSkillId { get; init; }
    }
}
