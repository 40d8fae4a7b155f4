namespace Kiv.Tables.Skills;

public sealed class SkillCameraShakeTable()
    : KeyedTable<SkillCameraShakeTable, int, SkillCameraShakeTable.SkillCameraShakeData>("SkillCameraShake", "vk_skill_camera_shake.json", row => row.ID)
{
    public sealed class SkillCameraShakeData
    {
        public int ID { get; init; }
        /// <summary>The direction in which the camera shakes: 1 all, 2 up and down, 3 left and right, 4 where the player looks.</summary>
        public int ShakeType { get; init; }
        public int DurationMs { get; init; }
        /// <summary>In thousandths.</summary>
        public int Power { get; init; }
    }
}
