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
        /// <summary>The effect with which a projectile ends; 0 for none.</summary>
        [RowOf<ResourcePathParticlesTable>] public int EndParticle { get; init; } = 1005;
        /// <summary>Half a cell of the chain that a projectile draws behind it, pointing up. With one, its sound lasts until it is hauled in.</summary>
        [ResourcePath] public string ChainPath { get; init; } = "";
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
