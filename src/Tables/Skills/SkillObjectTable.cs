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
        /// <summary>The effect that is shown when a projectile ends; 0 for none.</summary>
        [RowOf<ResourcePathParticlesTable>] public int EndParticle { get; init; } = 1005;
        /// <summary>
        /// A picture of a chain that the projectile draws behind it. It shows half a cell of the chain and points up. The sound of such a
        /// projectile lasts until the chain is back.
        /// </summary>
        [ResourcePath] public string ChainPath { get; init; } = "";
        /// <summary>How many hits the object survives.</summary>
        public int HP { get; init; }
        /// <summary>What the object is.</summary>
        [ValueOf<EPenetrateType>] public uint SelfBitFlag { get; init; }
        /// <summary>What the object can pass through.</summary>
        [ValueOf<EPenetrateType>] public uint PenetrateBitFlag { get; init; }
        [ValueOf<ESkillObjectType>] public int ObjectType { get; init; }
        public bool NoDestroyFromCharacter { get; init; }
        /// <summary>A skill that the owner has while the object is on the board.</summary>
        [RowOf<SkillTable>] public int TriggerSkillId { get; init; }
    }
}
