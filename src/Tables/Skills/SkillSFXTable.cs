using Kiv.Tables.Paths;

namespace Kiv.Tables.Skills;

public sealed class SkillSFXTable()
    : ListTable<SkillSFXTable, SkillSFXTable.SkillSFXData>("SkillSFX", "vk_skill_sfx.json")
{
    /// <summary>Returns the sounds of a skill for the character who casts it.</summary>
    public static IEnumerable<SkillSFXData> FindFor(SkillTable.SkillData skill, int character) =>
        Get()?.Rows.Where(row => row.SkillID == skill.GetSkillSFXValue() && (row.CharacterID == 0 || row.CharacterID == character)) ?? [];

    public sealed class SkillSFXData
    {
        /// <summary>The number of a group of sounds, to which skills refer. In spite of its name, this isn't the id of a skill.</summary>
        public int SkillID { get; init; }
        /// <summary>0 for all characters.</summary>
        [RowOf<CharacterTable>] public int CharacterID { get; init; }
        [RowOf<ResourcePathSoundClipsTable>] public string ChargingSound { get; init; } = "";
        [RowOf<ResourcePathSoundClipsTable>] public string FullChargedSound { get; init; } = "";
        [RowOf<ResourcePathSoundClipsTable>] public string CastingSound { get; init; } = "";
    }
}
