namespace Kiv.Tables.Economy.Rewards;

/// <summary>The rewards of attendance events for each day.</summary>
public sealed class RewardPatternAttendanceTable()
    : KeyedTable<RewardPatternAttendanceTable, int, RewardPatternAttendanceTable.RewardPatternAttendanceData>(
        "RewardPatternAttendance", "vk_reward_pattern_attendance.json", row => row.ID)
{
    /// <summary>
    /// Returns the rewards of an event that lasts this many days. If the pattern is shorter, it starts again. Some days may have no reward.
    /// </summary>
    public AttendanceReward[] GetDays(int patternId, int dayCount)
    {
        var rows = Rows.Where(row => row.PatternID == patternId && row.RewardIndex >= 0).ToList();
        var pattern = new AttendanceReward[rows.Select(row => row.RewardIndex).DefaultIfEmpty().Max() + 1];
        foreach (var row in rows)
            pattern[row.RewardIndex] = new AttendanceReward(row.RewardItemID, row.RewardCount, row.IsSpecial);
        return [.. Enumerable.Range(0, dayCount).Select(day => pattern[day % pattern.Length])];
    }

    public sealed class RewardPatternAttendanceData
    {
        public int ID { get; init; }
        public int PatternID { get; init; }
        /// <summary>The day in the pattern, counted from 0.</summary>
        public int RewardIndex { get; init; }
        [RowOf<ItemTable>] public int RewardItemID { get; init; }
        public int RewardCount { get; init; }
        public bool IsSpecial { get; init; }
    }
}

public readonly record struct AttendanceReward(int ItemID, int Count, bool IsSpecial);
