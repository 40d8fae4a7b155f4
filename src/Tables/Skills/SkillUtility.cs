using Kiv.Tables.Texts;

namespace Kiv.Tables.Skills;

/// <summary>Follows the chains of skills. A skill can be followed by two others. Each level of a skill has its own chain.</summary>
public static class SkillUtility
{
    /// <summary>Returns the skill that comes before this one in a chain. If there is none, returns the skill itself.</summary>
    public static int GetFormerSkillID(int skillId) =>
        SkillTable.Get()?.Rows.FirstOrDefault(row => row.NextSkillId01 == skillId || row.NextSkillId02 == skillId)?.ID ?? skillId;

    /// <summary>Returns the skill that players can own and to whose chain this one belongs.</summary>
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

    /// <summary>Returns the skill and all skills that follow it.</summary>
    public static HashSet<int> GetChainedSkills(int skillId) => GetChainedSkills([skillId]);

    /// <summary>Returns what the skill and all skills that follow it do.</summary>
    public static HashSet<EBuffType> GetEffects(int skillId) => [.. GetChainedSkills(skillId).Select(SkillTable.GetTableRow).OfType<SkillTable.SkillData>()
        .SelectMany(static step => step.BuffID01.Concat(step.BuffID02)).Select(static id => SkillBuffTable.GetTableRow(id).GetBuffType())];

    public static HashSet<int> GetChainedSkillsOfAllLevels(int skillId) =>
        GetChainedSkills((SkillLevelTable.Get()?.Rows ?? []).Where(row => row.InitialSkillID == skillId).Select(row => row.ApplySkillID));

    /// <summary>Whether there is a step in the chain that the player can start early.</summary>
    public static bool HasStepThatForceStartNextSkillManually(int skillId) =>
        GetChainedSkills(skillId).Any(id => SkillTable.GetTableRow(id) is { CanForceStartNextSkillManually: true });

    /// <summary>
    /// Describes a skill in one line for developers, with colours. If it is a step without a name, the line also has the skill to which it
    /// belongs. If the chain is a circle, the line says so.
    /// </summary>
    public static string Summarize(int skillId)
    {
        if (skillId == 0)
            return "[Invalid Skill] (0)";
        if (SkillDescriptionTable.GetTableRow(skillId) is { } own)
            return $"<color=white>{I18N.Get(own.Name)}</color> ({skillId})";
        if (CharacterTable.Get()?.Rows.FirstOrDefault(row => row.CharacterSkillId == skillId) is { } character)
            return $"<color=white>{I18N.Get(character.DispName)}</color>'s Character skill ({skillId})";

        List<string> steps = [];
        HashSet<int> traced = [];
        for (var id = skillId; ;)
        {
            if (SkillDescriptionTable.GetTableRow(id) is { } description)
            {
                steps.Add($"<color=white>{I18N.Get(description.Name)}</color>({id})");
                break;
            }
            if (SkillTable.Get()?.Rows.FirstOrDefault(row => row.NextSkillId01 == id) is not { } former)
                break;
            steps.Add($"{id}");
            if (!traced.Add(former.ID))
            {
                steps.Add($"[RecursedSkillID({former.ID})::TracingStop]");
                break;
            }
            id = former.ID;
        }
        return steps.Count > 0 ? string.Join("->", steps) : $"[Undescribed Skill] ({skillId})";
    }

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
