using Kiv.Tables.Texts;

namespace Kiv.Tables.Economy.Rankings;

public enum ERankType
{
    kUndefined,
    /// <summary>A tier of ranked play, by stars.</summary>
    kLadderRankByStarPoint,
    /// <summary>A range of places, the upper bound excluded.</summary>
    kPointRanking,
    /// <summary>A range of percentiles, the upper bound excluded.</summary>
    kPercentileRanking,
    /// <summary>A tier of ranked play, by rating.</summary>
    kLadderRankByLadderRating,
}

/// <summary>A range of places in a ranking that get the same reward.</summary>
public abstract class RankBand
{
    public int Index { get; init; }
    /// <summary>An ERankType value.</summary>
    public int RankType { get; init; }
    public int RankValueMin { get; init; }
    /// <summary>-1 for the bottom of the ranking.</summary>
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

    /// <summary>The band of a place, else the bottom one; null for no place.</summary>
    public static T? Find<T>(IReadOnlyList<T> bands, int place, float percentile) where T : RankBand =>
        place <= 0 ? null : bands.FirstOrDefault(band => band.Contains(place, percentile)) ?? bands.FirstOrDefault(band => band.RankValueMax == -1);

    /// <summary>0 unless the band is one place.</summary>
    public int SinglePlace => RankType == (int)ERankType.kPointRanking && RankValueMax == RankValueMin + 1 ? RankValueMin : 0;

    public virtual List<ItemCount> GetRewards() =>
        ItemCount.ListOf((Reward1, Reward1Value), (Reward2, Reward2Value), (Reward3, Reward3Value), (Reward4, Reward4Value), (Reward5, Reward5Value));

    public bool Contains(int place, float percentile) => (ERankType)RankType switch
    {
        ERankType.kPointRanking => place >= RankValueMin && place < RankValueMax,
        ERankType.kPercentileRanking => percentile >= RankValueMin && percentile < RankValueMax,
        _ => false,
    };

    public bool ContainsRating(int rating) =>
        RankType == (int)ERankType.kLadderRankByLadderRating && rating >= RankValueMin && (RankValueMax == -1 || rating < RankValueMax);

    /// <summary>Such as "4", "4-10" or "Top 5 %"; empty for tiers, which have names.</summary>
    public string GetText() => (ERankType)RankType switch
    {
        ERankType.kPointRanking when RankValueMax == RankValueMin + 1 => I18N.Format("COMMON:WORD_RESULT_ORDER", RankValueMin),
        ERankType.kPointRanking => $"{RankValueMin}-{RankValueMax - 1}",
        ERankType.kPercentileRanking when RankValueMax == -1 => I18N.Format("RANKED:WORD_SEASON_BOTTOM_PERCENT", RankValueMin),
        ERankType.kPercentileRanking => I18N.Format("RANKED:WORD_SEASON_TOP_PERCENT", RankValueMax),
        _ => "",
    };
}

/// <summary>Places in a ranking that is drawn as a pyramid.</summary>
public abstract class PyramidRankBand : RankBand
{
    [RowOf<ItemTable>] public int Reward6 { get; init; }
    public int Reward6Value { get; init; }
    [RowOf<ItemTable>] public int Reward7 { get; init; }
    public int Reward7Value { get; init; }
    /// <summary>How high the player stands on the pyramid, in thousandths.</summary>
    public int DisplayPyramidRankRate { get; init; }

    public override List<ItemCount> GetRewards() =>
        [.. base.GetRewards(), .. ItemCount.ListOf((Reward6, Reward6Value), (Reward7, Reward7Value))];
}
