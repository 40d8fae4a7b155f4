namespace Kiv.Tables.Skills;

public sealed class SkillCameraShakeTable()
    : KeyedTable<SkillCameraShakeTable, int, SkillCameraShakeTable.SkillCameraShakeData>("SkillCameraShake", "vk_skill_camera_shake.json", row => row.ID)
{
    public sealed class SkillCameraShakeData
    {
        public int ID { get; init; }
        /// <summary>1 all ways, 2 vertical, 3 horizontal, 4 the player's way.</summary>
        public int ShakeType { get; init; }
        public int DurationMs { get; init; }
        /// <summary>Thousandths.</summary>
        public int Power { get; init; }
    }
}
