using Kiv.Protocol;

namespace Kiv.Tables.Economy.Rankings;

/// <summary>The rewards for the places in the season rankings.</summary>
public sealed class SeasonTable()
    : ListTable<SeasonTable, SeasonTable.SeasonData>("Season", "vk_season.json")
{
    /// <summary>Returns the ranges of a ranking, the best first. If the season has no rows, the last season that has some counts.</summary>
    public List<SeasonData> GetBands(int season, int rankingMode)
    {
        var rows = Rows.Where(row => row.RankingMode == rankingMode && row.Season <= season).ToList();
        return rows.FindAll(row => row.Season == rows.Max(other => other.Season));
    }

    public SeasonData? GetRow(int season, int rankingMode, int place, float percentile, int rating)
    {
        var bands = GetBands(season, rankingMode);
        return bands.Find(band => band.Contains(place, percentile) || band.ContainsRating(rating))
            ?? bands.Find(band => band is { RankType: (int)ERankType.kPercentileRanking, RankValueMax: -1 });
    }

    public sealed class SeasonData : RankBand
    {
        public int Season { get; init; }
        [ValueOf<RankingMode>] public int RankingMode { get; init; }
        public bool IsEmphasized { get; init; }
    }
}
