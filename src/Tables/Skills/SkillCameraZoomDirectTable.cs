namespace Kiv.Tables.Skills;

public sealed class SkillCameraZoomDirectTable()
    : KeyedTable<SkillCameraZoomDirectTable, int, SkillCameraZoomDirectTable.SkillCameraZoomDirectData>("SkillCameraZoomDirect", "vk_skill_camera_zoom_direct.json", row => row.ID)
{
    public sealed class SkillCameraZoomDirectData
    {
        public int ID { get; init; }
        /// <summary>The zoom also applies when the skill is cast (not only while it is aimed or charged).</summary>
        public bool ActiveWhenCast { get; init; }
        /// <summary>Extra zoom-out; the camera's scroll zoom ratio becomes (ZoomOutRatio + 100) / 100 (percent).</summary>
        public int ZoomOutRatio { get; init; }
    }
}
