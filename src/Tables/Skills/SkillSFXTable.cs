namespace Kiv.Tables.Skills;

public sealed class SkillSFXTable()
    : ListTable<SkillSFXTable, SkillSFXTable.SkillSFXData>("SkillSFX", "vk_skill_sfx.json")
{
    public sealed class SkillSFXData
    {
        /// <summary>Sound group id (the sound group of a skill's SkillGroupValue, not a skill id).</summary>
        public int SkillID { get; init; }
        /// <summary>Character type the row is for; 0 means every character.</summary>
        [RowOf<CharacterTable>] public int CharacterID { get; init; }
        /// <summary>Sound clip played when charging starts.</summary>
        public string ChargingSound { get; init; } = "";
        /// <summary>Sound clip played at full charge.</summary>
        public string FullChargedSound { get; init; } = "";
        /// <summary>Sound clip played on cast.</summary>
        public string CastingSound { get; init; } = "";
    }
}
