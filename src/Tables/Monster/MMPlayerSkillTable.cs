namespace Kiv.Tables.Monster;

public sealed class MMPlayerSkillTable()
    : KeyedTable<MMPlayerSkillTable, int, MMPlayerSkillTable.MMPlayerSkillData>("MMPlayerSkill", "vk_mmplayer_skill.json", row => row.ID)
{
    public sealed class MMPlayerSkillData
    {
        public int ID { get; init; }
        /// <summary>1 rolls, 2 makes invincible, 3 sends out a wave.</summary>
        public int SkillType { get; init; }
        [ResourcePath] public string IconPath { get; init; } = "";
        [TextKey] public string Name { get; init; } = "";
        [TextKey] public string Description { get; init; } = "";
        public int Cooltime { get; init; }
        public int ChargeTime { get; init; }
        /// <summary>Roll: time, distance. Invincible: time. Wave: speed, damage, distance of the knockback.</summary>
        public int[] Parameters { get; init; } = [];
        public string CastingSound { get; init; } = "";
    }
}
