using static Kiv.Tables.Characters.CharacterTable;

namespace Kiv.Tables.Characters;

/// <summary>What the growth screens show of a character's statistics: bubbles, power and speed, in that order.</summary>
public static class CharacterTableUtility
{
    /// <summary>Segments of one gauge.</summary>
    public const int STAT_COUNT = 8;

    public const int BUBBLE_INDEX = 0;
    public const int POWER_INDEX = 1;
    public const int SPEED_INDEX = 2;
    public const int DEFAULT_ALLY_COLOR_INDEX = 0;
    public const int DEFAULT_OPPONENT_COLOR_INDEX = 1;

    private const int GradeCount = 5;

    /// <summary>
    /// The segments of the three gauges at a grade counted from 0. With <paramref name="isNextGrade"/> those that the
    /// next grade adds are marked.
    /// </summary>
    public static StGaugeSegment[][] GetCharacterStatActiveList(this CharacterData row, int gradeForStat, bool isNextGrade) =>
        [.. GetStats(row).Select(stat => GetSegments(stat, gradeForStat, isNextGrade))];

    /// <summary>
    /// What changes at each grade: below 0 the start value rises by so much, above 0 the maximum does. A grade at which
    /// both rise reports the start value; the maximum follows at the next grade without such a rise.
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
        return [.. Enumerable.Range(0, STAT_COUNT).Select(i =>
            new StGaugeSegment(i < start, i < max, i >= start && i < nextStart || i >= max && i < nextMax))];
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

/// <summary>One segment of a gauge: within the start value, within the maximum, added by the next grade.</summary>
public readonly record struct StGaugeSegment(bool IsBase, bool IsMax, bool IsAdded);
