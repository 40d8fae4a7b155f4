using Kiv.Tables.Paths;

namespace Kiv.Tables.Skills;

public sealed class SkillSFXTable()
    : ListTable<SkillSFXTable, SkillSFXTable.SkillSFXData>("SkillSFX", "vk_skill_sfx.json")
{
    /// <summary>The sounds of a skill when this character casts it.</summary>
    public static IEnumerable<SkillSFXData> FindFor(SkillTable.SkillData skill, int character) =>
        Get()?.Rows.Where(row => row.SkillID == skill.GetSkillSFXValue() && (row.CharacterID == 0 || row.CharacterID == character)) ?? [];

    public sealed class SkillSFXData
    {
        /// <summary>The id of a sound group that skills refer to; despite the name, not a skill id.</summary>
        public int SkillID { get; init; }
        /// <summary>0 for every character.</summary>
        [RowOf<CharacterTable>] public int CharacterID { get; init; }
        [RowOf<ResourcePathSoundClipsTable>] public string ChargingSound { get; init; } = "";
        [RowOf<ResourcePathSoundClipsTable>] public string FullChargedSound { get; init; } = "";
        [RowOf<ResourcePathSoundClipsTable>] public string CastingSound { get; init; } = "";
    }
}
