namespace Kiv.Tables.Skills;

public sealed class SkillCameraZoomDirectTable()
    : KeyedTable<SkillCameraZoomDirectTable, int,
        SkillCameraZoomDirectTable.SkillCameraZoomDirectData>("SkillCameraZoomDirect", "vk_skill_camera_zoom_direct.json", row => row.ID)
{
    public sealed class SkillCameraZoomDirectData
    {
        public int ID { get; init; }
        /// <summary>Whether it zooms at the cast too, not only while aiming.</summary>
        public bool ActiveWhenCast { get; init; }
        /// <summary>Per cent.</summary>
        public int ZoomOutRatio { get; init; }
    }
}
