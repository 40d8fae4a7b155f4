namespace Kiv.Tables.Economy.Rankings;

/// <summary>The points that each result of a match brings in the weekly ranking.</summary>
public sealed class RewardWeeklyRankingPointTable()
    : KeyedTable<RewardWeeklyRankingPointTable, int, RewardWeeklyRankingPointTable.RewardWeeklyRankingPointData>(
        "RewardWeeklyRankingPoint", "vk_reward_weekly_ranking_point.json", row => row.ID)
{
    private const int ByOutcome = 0, ByPlace = 1;

    /// <param name="result">A value of MatchResultType.</param>
    public int PointsFor(int result) => Rows.FirstOrDefault(row => row.Type == ByOutcome && row.Result == result)?.RewardPoint ?? 0;

    /// <summary>
    /// Returns the points for a place, in modes without teams. Places that are worse than the last row get the points of that row.
    /// </summary>
    public int PointsForPlace(int place) => Rows.Where(row => row.Type == ByPlace && row.Result <= place).MaxBy(row => row.Result)?.RewardPoint ?? 0;

    public sealed class RewardWeeklyRankingPointData
    {
        public int ID { get; init; }
        [RowOf<GameModesTable>] public int GameMode { get; init; }

        /// <summary>The meaning of the column Result: 0 for a win, loss or draw, 1 for a place.</summary>
        [OneOf(0, 1)] public int Type { get; init; }

        public int Result { get; init; }
        public int RewardPoint { get; init; }
    }
}
