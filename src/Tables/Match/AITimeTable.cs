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

        /// <param name="tenth">The tenth of the match, counted from 0.</param>
        public int GetLevel(int tenth) => tenth switch
        {
            0 => T1, 1 => T2, 2 => T3, 3 => T4, 4 => T5, 5 => T6, 6 => T7, 7 => T8, 8 => T9, _ => T10,
        };
    }
}
