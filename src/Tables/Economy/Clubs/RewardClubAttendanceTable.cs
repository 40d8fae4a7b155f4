/*
 * Holds the rewards for club attendance and works out which of them to show a player today, using
 * limits from ConfigGlobalTable.
 */
using Kiv.Tables.Config;

namespace Kiv.Tables.Economy.Clubs;

/// <summary>Rewards for players who visit their club each day.</summary>
public sealed class RewardClubAttendanceTable()
    : KeyedTable<RewardClubAttendanceTable, int, RewardClubAttendanceTable.RewardClubAttendanceData>(
        "RewardClubAttendance", "vk_reward_club_attendance.json", row => row.Index)
{
    /// <summary>Returns today's rewards. If all members have already been there but this player hasn't, one reward is left out.</summary>
    public IEnumerable<ItemCount> GetPreview(bool hasAttended, int attendingMembers)
    {
        // If the maximum is 30, a player who hasn't attended sees the shortened list from 30
        // attending members on, and the full one at 29. Without the config row the limit is 0, so
        // the condition holds for each such player.
        var isComplete = !hasAttended && attendingMembers >= ConfigGlobalTable.GetInt("Club:MaxMemberCount");
        // This is an item id, not a reward's position. It is 0 if nothing is to be left out or the
        // config row is missing.
        var excluded = isComplete ? ConfigGlobalTable.GetInt("Club:AttendanceExcludedReward") : 0;
        // Only the first row with condition 0 counts here; without one the result is empty, not
        // null.
        return Rows.FirstOrDefault(row => row.AttendanceCond == 0)?.GetRewards().Where(reward => reward.ItemID != excluded) ?? [];
    }

    public sealed class RewardClubAttendanceData
    {
        public int Index { get; init; }
        public int AttendanceCond { get; init; }
        [RowOf<ItemTable>] public int Reward1 { get; init; }
        public int Reward1Value { get; init; }
        [RowOf<ItemTable>] public int Reward2 { get; init; }
        public int Reward2Value { get; init; }
        [RowOf<ItemTable>] public int Reward3 { get; init; }
        public int Reward3Value { get; init; }
        [RowOf<ItemTable>] public int Reward4 { get; init; }
        public int Reward4Value { get; init; }
        [RowOf<ItemTable>] public int Reward5 { get; init; }
        public int Reward5Value { get; init; }

        public List<ItemCount> GetRewards() =>
            ItemCount.ListOf((Reward1, Reward1Value), (Reward2, Reward2Value), (Reward3, Reward3Value), (Reward4, Reward4Value), (Reward5, Reward5Value));
    }
}
