namespace Kiv.Tables.Skills;

public sealed class SkillCameraZoomDirectTable()
    : KeyedTable<SkillCameraZoomDirectTable, int,
        SkillCameraZoomDirectTable.SkillCameraZoomDirectData>("SkillCameraZoomDirect", "vk_skill_camera_zoom_direct.json", row => row.ID)
{
    public sealed class SkillCameraZoomDirectData
    {
        public int ID { get; init; }
        /// <summary>Whether the camera also zooms when the skill is cast. Otherwise it does so only while the player aims.</summary>
        public bool ActiveWhenCast { get; init; }
        /// <summary>In percent.</summary>
        public int ZoomOutRatio { get; init; }
    }
}
