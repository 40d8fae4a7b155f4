namespace Kiv.Tables.Economy.Rankings;

/// <summary>What places in the rankings of a season are worth.</summary>
public sealed class SeasonTable()
    : ListTable<SeasonTable, SeasonTable.SeasonData>("Season", "vk_season.json")
{
    public sealed class SeasonData : IRankBand
    {
        public int Index { get; init; }
        public int Season { get; init; }
        /// <summary>A RankingMode value.</summary>
        public int RankingMode { get; init; }
        /// <summary>An ERankType value.</summary>
        public int RankType { get; init; }
        public int RankValueMin { get; init; }
        public int RankValueMax { get; init; }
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
        public bool IsEmphasized { get; init; }

        public List<ItemCount> GetRewards() =>
            ItemCount.ListOf((Reward1, Reward1Value), (Reward2, Reward2Value), (Reward3, Reward3Value), (Reward4, Reward4Value), (Reward5, Reward5Value));
    }
}
