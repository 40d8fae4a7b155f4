using Kiv.Tables.Paths;

namespace Kiv.Tables.Monster;

public sealed class MMPlayerSkillTable()
    : KeyedTable<MMPlayerSkillTable, int, MMPlayerSkillTable.MMPlayerSkillData>("MMPlayerSkill", "vk_mmplayer_skill.json", row => row.ID)
{
    public enum ESkillType { kRoll = 1, kInvincible, kHaeil }

    public sealed class MMPlayerSkillData
    {
        public int ID { get; init; }
        [ValueOf<ESkillType>] public int SkillType { get; init; }
        [ResourcePath] public string IconPath { get; init; } = "";
        [TextKey] public string Name { get; init; } = "";
        [TextKey] public string Description { get; init; } = "";
        public int Cooltime { get; init; }
        public int ChargeTime { get; init; }
        /// <summary>
        /// For a roll: time and distance. For invincibility: time. For a wave: speed, damage, and how far it knocks monsters back.
        /// </summary>
        public int[] Parameters { get; init; } = [];
        [RowOf<ResourcePathSoundClipsTable>] public string CastingSound { get; init; } = "";
    }
}
