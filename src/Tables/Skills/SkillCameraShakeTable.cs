/*
 * Declares a keyed table of camera shakes whose rows are found by ID, each pairing a direction
 * from ECameraShakeType with a length in milliseconds and a strength.
 */
namespace Kiv.Tables.Skills;

public sealed class SkillCameraShakeTable()
    : KeyedTable<SkillCameraShakeTable, int, SkillCameraShakeTable.SkillCameraShakeData>("SkillCameraShake", "vk_skill_camera_shake.json", row => row.ID)
{
    public sealed class SkillCameraShakeData
    {
        public int ID { get; init; }
        [ValueOf<ECameraShakeType>] public int ShakeType { get; init; }
        public int DurationMs { get; init; }
        /// <summary>In thousandths.</summary>
        public int Power { get; init; }
    }
}
