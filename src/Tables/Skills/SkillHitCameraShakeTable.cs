/*
 * Declares a separate table of camera shakes with its own JSON file and IDs; its rows have the
 * same columns as those of SkillCameraShakeTable, but an ID from one table doesn't select a row in
 * the other.
 */
namespace Kiv.Tables.Skills;

public sealed class SkillHitCameraShakeTable()
    : KeyedTable<SkillHitCameraShakeTable, int,
        SkillHitCameraShakeTable.SkillHitCameraShakeData>("SkillHitCameraShake", "vk_skill_hit_camera_shake.json", row => row.ID)
{
    public sealed class SkillHitCameraShakeData
    {
        public int ID { get; init; }
        [ValueOf<ECameraShakeType>] public int ShakeType { get; init; }
        public int DurationMs { get; init; }
        /// <summary>In thousandths.</summary>
        public int Power { get; init; }
    }
}
