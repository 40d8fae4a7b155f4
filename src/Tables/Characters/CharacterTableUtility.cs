using static Kiv.Tables.Characters.CharacterTable;

namespace Kiv.Tables.Characters;

/// <summary>Prepares what the growth screens show of a character's levels, in the order bubbles, power and speed.</summary>
public static class CharacterTableUtility
{
    /// <summary>The number of segments in a gauge.</summary>
    public const int STAT_COUNT = 8;

    public const int BUBBLE_INDEX = 0;
    public const int POWER_INDEX = 1;
    public const int SPEED_INDEX = 2;
    public const int DEFAULT_ALLY_COLOR_INDEX = 0;
    public const int DEFAULT_OPPONENT_COLOR_INDEX = 1;

    private const int GradeCount = 5;

    /// <summary>
    /// Returns the segments of the three gauges. The grade is counted from 0. With <paramref name="isNextGrade"/>, the segments that
    /// the next grade adds are marked.
    /// </summary>
    public static StGaugeSegment[][] GetCharacterStatActiveList(this CharacterData row, int gradeForStat, bool isNextGrade) =>
        [.. GetStats(row).Select(stat => GetSegments(stat, gradeForStat, isNextGrade))];

    /// <summary>
    /// Returns what rises at each grade. A negative number is the rise of the level at the start, and a positive number is the rise of the
    /// highest level. If both rise at the same grade, the highest level is reported at a later grade.
    /// </summary>
    public static (int Bubble, int Power, int Speed)[] GetCharacterStatDiffList(this CharacterData row)
    {
        var changes = GetStats(row).Select(GetChanges).ToArray();
        return [.. Enumerable.Range(0, GradeCount).Select(grade =>
            (changes[BUBBLE_INDEX][grade], changes[POWER_INDEX][grade], changes[SPEED_INDEX][grade]))];
    }

    private static (int[] Start, int[] Max)[] GetStats(CharacterData row) =>
        [(row.MinBalloon, row.MaxBalloon), (row.MinWater, row.MaxWater), (row.MinSpeed, row.MaxSpeed)];

    private static StGaugeSegment[] GetSegments((int[] Start, int[] Max) stat, int grade, bool isNextGrade)
    {
        var (start, max) = (stat.Start[grade], stat.Max[grade]);
        var (nextStart, nextMax) = isNextGrade ? (stat.Start[grade + 1], stat.Max[grade + 1]) : (start, max);
        var segments = new StGaugeSegment[STAT_COUNT];
        for (var i = 0; i < STAT_COUNT; i++)
            segments[i] = new(i < start, i < max, i >= start && i < nextStart || i >= max && i < nextMax);
        return segments;
    }

    private static int[] GetChanges((int[] Start, int[] Max) stat)
    {
        var (start, max) = (stat.Start[0], stat.Max[0]);
        var changes = new int[GradeCount];
        for (var grade = 0; grade < GradeCount; grade++)
        {
            if (start < stat.Start[grade])
            {
                changes[grade] = start - stat.Start[grade];
                start = stat.Start[grade];
            }
            else if (max < stat.Max[grade])
            {
                changes[grade] = stat.Max[grade] - max;
                max = stat.Max[grade];
            }
        }
        return changes;
    }
}

/// <summary>
/// One segment of a gauge: whether it belongs to the level at the start, to the highest level, and to what the next grade adds.
/// </summary>
public readonly record struct StGaugeSegment(bool IsBase, bool IsMax, bool IsAdded);
