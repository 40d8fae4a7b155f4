namespace Kiv.Tables.Economy.Rankings;

/// <summary>What places in the rankings of a season are worth.</summary>
public sealed class SeasonTable()
    : ListTable<SeasonTable, SeasonTable.SeasonData>("Season", "vk_season.json")
{
    public sealed class SeasonData : RankBand
    {
        public int Season { get; init; }
        /// <summary>A RankingMode value.</summary>
        public int RankingMode { get; init; }
        public bool IsEmphasized { get; init; }
    }
}
