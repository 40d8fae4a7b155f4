namespace Kiv.Tables.Economy.Rankings;

/// <summary>Points of the weekly ranking for each result.</summary>
public sealed class RewardWeeklyRankingPointTable()
    : KeyedTable<RewardWeeklyRankingPointTable, int, RewardWeeklyRankingPointTable.RewardWeeklyRankingPointData>(
        "RewardWeeklyRankingPoint", "vk_reward_weekly_ranking_point.json", row => row.ID)
{
    private const int ByOutcome = 0, ByPlace = 1;

    /// <param name="result">A MatchResultType value.</param>
    public int PointsFor(int result) => Rows.FirstOrDefault(row => row.Type == ByOutcome && row.Result == result)?.RewardPoint ?? 0;

    /// <summary>Where all play for themselves. Places below the last row are worth as much as that row.</summary>
    public int PointsForPlace(int place) => Rows.Where(row => row.Type == ByPlace && row.Result <= place).MaxBy(row => row.Result)?.RewardPoint ?? 0;

    public sealed class RewardWeeklyRankingPointData
    {
        public int ID { get; init; }
        [RowOf<GameModesTable>] public int GameMode { get; init; }

        /// <summary>What Result is: 0 an outcome, 1 a place.</summary>
        public int Type { get; init; }

        public int Result { get; init; }
        public int RewardPoint { get; init; }
    }
}
