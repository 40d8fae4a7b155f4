namespace Kiv.Server;

/// <summary>
/// Super skills that players may use without owning them. A room keeps the rotation that was current when it was created.
/// </summary>
[Stored("skill-rotation")]
public sealed class SkillRotation
{
    private const string Key = "current";

    public bool LendsAll { get; set; }
    public int[] SuperSkills { get; set; } = [];
    public int LowestLevel { get; set; }
    public int HighestLevel { get; set; } = int.MaxValue;

    public static SkillRotation Current(Call call) => call.Data.Find<SkillRotation>(Key) ?? HotTimes.Rotation(call);

    /// <summary>Replaces the calendar's rotation with this one. An empty one ends the lending.</summary>
    public void Begin(Call call) => call.Data.Put(Key, this);

    internal bool Lends(int skillId, int playerLevel) =>
        playerLevel >= LowestLevel && playerLevel <= HighestLevel && (LendsAll || SuperSkills.Contains(skillId));

    internal RotationSkillInfo Describe()
    {
        var info = new RotationSkillInfo { all_pass = LendsAll, level_min = (uint)LowestLevel, level_max = (uint)HighestLevel };
        info.super_skill_ids.AddRange(SuperSkills.Select(id => (uint)id));
        return info;
    }
}
