using Kiv.Simulation.World;

namespace Kiv.Client.Match;

/// <summary>
/// Lets the user choose a super skill in a match on this computer. The player gets it at once, because no server has to agree.
/// </summary>
public sealed class LocalSuperSkillChoice(GameCore core, IReadOnlyList<int> candidates) : ISuperSkillChoice
{
    public IReadOnlyList<int> Candidates => candidates;

    public int GetLevel(int skillId) => core.MyPlayer?.GetSkillLevel(skillId) ?? 0;

    public void Request(int skillId)
    {
        if (core.MyPlayer is { } me && me.SuperSkillId != skillId)
            core.SwapSuperSkill(me, skillId);
    }
}
