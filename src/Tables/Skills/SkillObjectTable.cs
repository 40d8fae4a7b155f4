namespace Kiv.Tables.Skills;

public sealed class SkillObjectTable()
    : KeyedTable<SkillObjectTable, int, SkillObjectTable.SkillObjectData>("SkillObject", "vk_skill_object.json", row => row.ID)
{
    public sealed class SkillObjectData
    {
        public int ID { get; init; }
        /// <summary>Resource path of the object's view template (installed object, projectile, or the look of a skill bubble).</summary>
        public string ResourcePath { get; init; } = "";
        /// <summary>Sound clip when the object is created.</summary>
        public string SpawnSound { get; init; } = "";
        /// <summary>Sound clip when it disappears.</summary>
        public string DisposeSound { get; init; } = "";
        /// <summary>Hit points of an installed object (an object without a row has 1).</summary>
        public int HP { get; init; }
        /// <summary>EPenetrateType bits saying what the object is.</summary>
        public uint SelfBitFlag { get; init; }
        /// <summary>EPenetrateType bits saying what the object passes through.</summary>
        public uint PenetrateBitFlag { get; init; }
        /// <summary>ESkillObjectType; read through KiVObjectExtension.GetObjectType (values 0..7 kept, others kNone; a null row gives kNone).</summary>
        public int ObjectType { get; init; }
        /// <summary>A fired object is not destroyed by hitting a character.</summary>
        public bool NoDestroyFromCharacter { get; init; }
        /// <summary>Skill the owner is given while the installed object stands (its trigger); taken back when the object expires; 0 none.</summary>
        [RowOf<SkillTable>] public int TriggerSkillId { get; init; }
    }
}
