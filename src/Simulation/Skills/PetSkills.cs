namespace Kiv.Simulation.Skills;

/// <summary>
/// The skills of a fed pet in one match. The pet casts each of them by chance, and only so many times. After a skill it rests for a while.
/// </summary>
public sealed class PetSkills(PetTable.PetData pet, IEnumerable<PetSkill> skills)
{
    private readonly Dictionary<int, int> _uses = [];
    private float _readyAt = pet.InitialCooltime.MsToSec();

    public IReadOnlyList<PetSkill> All { get; } = [.. skills];

    public int GetUseCount(int skillId) => _uses.GetValueOrDefault(skillId);

    /// <summary>Called when the condition of a skill is met. Returns true if the pet casts the skill.</summary>
    internal bool TryAct(GameCore core, PetSkill skill)
    {
        if (core.PlayTime < _readyAt || GetUseCount(skill.SkillId) >= skill.Count || core.Environment.Random.Next(1000) >= skill.Chance)
            return false;
        _uses[skill.SkillId] = GetUseCount(skill.SkillId) + 1;
        _readyAt = core.PlayTime + pet.GlobalCooltime.MsToSec();
        return true;
    }
}
