namespace Kiv.Tables.Skills;

public sealed class SkillHitCameraShakeTable()
    : KeyedTable<SkillHitCameraShakeTable, int,
        SkillHitCameraShakeTable.SkillHitCameraShakeData>("SkillHitCameraShake", "vk_skill_hit_camera_shake.json", row => row.ID)
{
    public sealed class SkillHitCameraShakeData
    {
        public int ID { get; init; }
        /// <summary>1 all ways, 2 vertical, 3 horizontal, 4 the player's way.</summary>
        public int ShakeType { get; init; }
        public int DurationMs { get; init; }
        /// <summary>Thousandths.</summary>
        public int Power { get; init; }
    }
}
