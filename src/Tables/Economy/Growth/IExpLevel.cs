namespace Kiv.Tables.Economy.Growth;

/// <summary>A level that experience leads to.</summary>
public interface IExpLevel
{
    int Level { get; }
    /// <summary>Experience needed from the previous level.</summary>
    int NeedExp { get; }
    /// <summary>Total experience needed to reach this level.</summary>
    int AccrueExp { get; }
}

public static class ExpLevelExtension
{
    /// <summary>The level that the experience reaches; the first one for too little.</summary>
    public static int GetLevel(this IReadOnlyList<IExpLevel> levels, int exp) => levels.LastOrDefault(row => row.AccrueExp <= exp)?.Level ?? 1;

    /// <summary>The part of the level that is done, 0 to 1; 1 at the highest level.</summary>
    public static float GetProgress(this IReadOnlyList<IExpLevel> levels, int level, int exp)
    {
        var start = levels.FirstOrDefault(row => row.Level == level)?.AccrueExp ?? 0;
        var need = levels.FirstOrDefault(row => row.Level == level + 1)?.NeedExp ?? 0;
        return ConfigSkillLevelExtension.GetSafeSliderValue(exp - start, need);
    }
}
