namespace Kiv.Tables.Match;

public sealed class AITimeTable()
    : KeyedTable<AITimeTable, int, AITimeTable.AITimeData>("AITime", "vk_ai_time.json", row => row.ID)
{
    public sealed class AITimeData
    {
        public int ID { get; init; }
        /// <summary>
        /// The level of the computer player in the first tenth of the match. The other columns are for the following tenths.
        /// </summary>
        [RowOf<AILevelTable>] public int T1 { get; init; }
        [RowOf<AILevelTable>] public int T2 { get; init; }
        [RowOf<AILevelTable>] public int T3 { get; init; }
        [RowOf<AILevelTable>] public int T4 { get; init; }
        [RowOf<AILevelTable>] public int T5 { get; init; }
        [RowOf<AILevelTable>] public int T6 { get; init; }
        [RowOf<AILevelTable>] public int T7 { get; init; }
        [RowOf<AILevelTable>] public int T8 { get; init; }
        [RowOf<AILevelTable>] public int T9 { get; init; }
        [RowOf<AILevelTable>] public int T10 { get; init; }
    }
}
