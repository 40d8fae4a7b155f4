namespace Kiv.Tables.Skills;

public sealed class SkillCameraShakeTable()
    : KeyedTable<SkillCameraShakeTable, int, SkillCameraShakeTable.SkillCameraShakeData>("SkillCameraShake", "vk_skill_camera_shake.json", row => row.ID)
{
    public sealed class SkillCameraShakeData
    {
        public int ID { get; init; }
        /// <summary>GameCamera.ECameraShakeType: kNone 0, kAllDirection 1, kVertical 2, kHorizontal 3, kPlayerDirection 4, kMax 5.</summary>
        public int ShakeType { get; init; }
        /// <summary>Duration of the shake; used as seconds × 0.001 (ms).</summary>
        public int DurationMs { get; init; }
        /// <summary>Strength in thousandths; used as Power × 0.001.</summary>
        public int Power { get; init; }
    }
}
