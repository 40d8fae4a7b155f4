namespace Kiv.Tables.Skills;

/// <summary>Walks along the follow-ups of skills: a skill may lead on to two others, and each level of an owned skill begins its own chain.</summary>
public static class SkillUtility
{
    /// <summary>The first skill that leads on to this one; the skill itself when none does.</summary>
    public static int GetFormerSkillID(int skillId) =>
        SkillTable.Get()?.Rows.FirstOrDefault(row => row.NextSkillId01 == skillId || row.NextSkillId02 == skillId)?.ID ?? skillId;

    /// <summary>The skill a player owns whose chain this one belongs to.</summary>
    public static int GetEquipableSkillID(int skillId)
    {
        var visited = new HashSet<int>();
        var first = skillId;
        for (var former = GetFormerSkillID(first); former != first; former = GetFormerSkillID(first))
        {
            if (!visited.Add(former))
                throw new InvalidOperationException($"Skill ID({skillId}) has recursive referenced next skill");
            first = former;
        }
        return SkillLevelTable.Get()?.Rows.FirstOrDefault(row => row.ApplySkillID == first)?.InitialSkillID ?? first;
    }

    /// <summary>The skill and all that follow it.</summary>
    public static HashSet<int> GetChainedSkills(int skillId) => GetChainedSkills([skillId]);

    public static HashSet<int> GetChainedSkillsOfAllLevels(int skillId) =>
        GetChainedSkills((SkillLevelTable.Get()?.Rows ?? []).Where(row => row.InitialSkillID == skillId).Select(row => row.ApplySkillID));

    /// <summary>Whether the player may start a follow-up before its time anywhere in the chain.</summary>
    public static bool HasStepThatForceStartNextSkillManually(int skillId) =>
        GetChainedSkills(skillId).Any(id => SkillTable.GetTableRow(id) is { CanForceStartNextSkillManually: true });

    private static HashSet<int> GetChainedSkills(IEnumerable<int> starts)
    {
        var visited = new HashSet<int>();
        var waiting = new Queue<int>(starts);
        while (waiting.TryDequeue(out var id))
        {
            if (id == 0 || !visited.Add(id) || SkillTable.GetTableRow(id) is not { } row)
                continue;
            waiting.Enqueue(row.NextSkillId01);
            waiting.Enqueue(row.NextSkillId02);
        }
        return visited;
    }
}
