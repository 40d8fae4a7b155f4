namespace Kiv.Tables.Economy.Growth;

/// <summary>A level that is reached by experience.</summary>
public interface IExpLevel
{
    int Level { get; }
    /// <summary>How much experience players need to get from the level before to this one.</summary>
    int NeedExp { get; }
    /// <summary>The whole experience that is needed for this level.</summary>
    int AccrueExp { get; }
}

public static class ExpLevelExtension
{
    /// <summary>Returns the level that this experience is enough for. It is at least the first one.</summary>
    public static int GetLevel(this IReadOnlyList<IExpLevel> levels, int exp) => levels.LastOrDefault(row => row.AccrueExp <= exp)?.Level ?? 1;

    /// <summary>Returns the progress to the next level, from 0 to 1. It is 1 at the highest level.</summary>
    public static float GetProgress(this IReadOnlyList<IExpLevel> levels, int level, int exp)
    {
        var start = levels.FirstOrDefault(row => row.Level == level)?.AccrueExp ?? 0;
        var need = levels.FirstOrDefault(row => row.Level == level + 1)?.NeedExp ?? 0;
        return ConfigSkillLevelExtension.GetSafeSliderValue(exp - start, need);
    }
}
