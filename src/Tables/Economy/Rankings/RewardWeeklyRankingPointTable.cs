namespace Kiv.Tables.Economy.Rankings;

/// <summary>Points of the weekly ranking for each result.</summary>
public sealed class RewardWeeklyRankingPointTable()
    : KeyedTable<RewardWeeklyRankingPointTable, int, RewardWeeklyRankingPointTable.RewardWeeklyRankingPointData>(
        "RewardWeeklyRankingPoint", "vk_reward_weekly_ranking_point.json", row => row.ID)
{
    /// <param name="result">A MatchResultType value.</param>
    public int PointsFor(int result) => Rows.FirstOrDefault(row => row.Result == result)?.RewardPoint ?? 0;

    public sealed class RewardWeeklyRankingPointData
    {
        public int ID { get; init; }
        [RowOf<GameModesTable>] public int GameMode { get; init; }
        public int Type { get; init; }
        public int Result { get; init; }
        public int RewardPoint { get; init; }
    }
}
