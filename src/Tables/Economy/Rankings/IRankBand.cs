using Kiv.Tables.Texts;

namespace Kiv.Tables.Economy.Rankings;

public enum ERankType
{
    kUndefined,
    /// <summary>A tier of ranked play, by stars.</summary>
    kLadderRankByStarPoint,
    /// <summary>Places, without the last one.</summary>
    kPointRanking,
    /// <summary>Percentiles, without the last one.</summary>
    kPercentileRanking,
    /// <summary>A tier of ranked play, by rating.</summary>
    kLadderRankByLadderRating,
}

/// <summary>Places in a ranking that are worth the same.</summary>
public interface IRankBand
{
    int RankType { get; }
    int RankValueMin { get; }
    /// <summary>-1 for the bottom of the ranking.</summary>
    int RankValueMax { get; }
}

public static class RankBandExtension
{
    public static bool Contains(this IRankBand band, int place, float percentile) => (ERankType)band.RankType switch
    {
        ERankType.kPointRanking => place >= band.RankValueMin && place < band.RankValueMax,
        ERankType.kPercentileRanking => percentile >= band.RankValueMin && percentile < band.RankValueMax,
        _ => false,
    };

    /// <summary>Such as "4", "4-10" or "Top 5 %"; empty for tiers, which have names.</summary>
    public static string GetText(this IRankBand band) => (ERankType)band.RankType switch
    {
        ERankType.kPointRanking when band.RankValueMax == band.RankValueMin + 1 => I18N.Format("COMMON:WORD_RESULT_ORDER", band.RankValueMin),
        ERankType.kPointRanking => $"{band.RankValueMin}-{band.RankValueMax - 1}",
        ERankType.kPercentileRanking when band.RankValueMax == -1 => I18N.Format("RANKED:WORD_SEASON_BOTTOM_PERCENT", band.RankValueMin),
        ERankType.kPercentileRanking => I18N.Format("RANKED:WORD_SEASON_TOP_PERCENT", band.RankValueMax),
        _ => "",
    };
}
