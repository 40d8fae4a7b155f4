namespace Kiv.Tables.Economy.Rewards;

/// <summary>The rewards of attendance events, day by day.</summary>
public sealed class RewardPatternAttendanceTable()
    : KeyedTable<RewardPatternAttendanceTable, int, RewardPatternAttendanceTable.RewardPatternAttendanceData>(
        "RewardPatternAttendance", "vk_reward_pattern_attendance.json", row => row.ID)
{
    /// <summary>The rewards of an event of that many days. They begin anew after the pattern's end; a day may have none.</summary>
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
        /// <summary>The place within the pattern, from 0.</summary>
        public int RewardIndex { get; init; }
        [RowOf<ItemTable>] public int RewardItemID { get; init; }
        public int RewardCount { get; init; }
        public bool IsSpecial { get; init; }
    }
}

public readonly record struct AttendanceReward(int ItemID, int Count, bool IsSpecial);
