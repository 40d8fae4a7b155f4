using Kiv.Tables.Texts;

namespace Kiv.Tables.Economy.Rankings;

public enum ERankType
{
    kUndefined,
    /// <summary>A tier of ranked matches, reached by stars.</summary>
    kLadderRankByStarPoint,
    /// <summary>A range of places. The upper limit isn't part of it.</summary>
    kPointRanking,
    /// <summary>A range of percentiles. The upper limit isn't part of it.</summary>
    kPercentileRanking,
    /// <summary>A tier of ranked matches, reached by rating.</summary>
    kLadderRankByLadderRating,
}

/// <summary>A range of places in a ranking. All players in it get the same reward.</summary>
public abstract class RankBand
{
    public int Index { get; init; }
    [ValueOf<ERankType>] public int RankType { get; init; }
    public int RankValueMin { get; init; }
    /// <summary>-1 if the range goes to the end of the ranking.</summary>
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

    /// <summary>Returns the range to which a place belongs, or else the last one. Returns null for a player without a place.</summary>
    public static T? Find<T>(IReadOnlyList<T> bands, int place, float percentile) where T : RankBand =>
        place <= 0 ? null : bands.FirstOrDefault(band => band.Contains(place, percentile)) ?? bands.FirstOrDefault(band => band.RankValueMax == -1);

    /// <summary>The place, if the range has only one; otherwise 0.</summary>
    public int SinglePlace => RankType == (int)ERankType.kPointRanking && RankValueMax == RankValueMin + 1 ? RankValueMin : 0;

    public virtual List<ItemCount> GetRewards() => GetFirstRewards();

    /// <summary>The first five rewards. Lists have no room for more.</summary>
    public List<ItemCount> GetFirstRewards() =>
        ItemCount.ListOf((Reward1, Reward1Value), (Reward2, Reward2Value), (Reward3, Reward3Value), (Reward4, Reward4Value), (Reward5, Reward5Value));

    public bool Contains(int place, float percentile) => (ERankType)RankType switch
    {
        ERankType.kPointRanking => place >= RankValueMin && place < RankValueMax,
        ERankType.kPercentileRanking => percentile >= RankValueMin && percentile < RankValueMax,
        _ => false,
    };

    public bool ContainsRating(int rating) =>
        RankType == (int)ERankType.kLadderRankByLadderRating && rating >= RankValueMin && (RankValueMax == -1 || rating < RankValueMax);

    /// <summary>Returns a text such as "4", "4-10" or "Top 5 %". It is empty for tiers, because they have names.</summary>
    public string GetText() => (ERankType)RankType switch
    {
        ERankType.kPointRanking when RankValueMax == RankValueMin + 1 => I18N.Format("COMMON:WORD_RESULT_ORDER", RankValueMin),
        ERankType.kPointRanking => $"{RankValueMin}-{RankValueMax - 1}",
        ERankType.kPercentileRanking when RankValueMax == -1 => I18N.Format("RANKED:WORD_SEASON_BOTTOM_PERCENT", RankValueMin),
        ERankType.kPercentileRanking => I18N.Format("RANKED:WORD_SEASON_TOP_PERCENT", RankValueMax),
        _ => "",
    };
}

/// <summary>A range of places in a ranking that is shown as a pyramid.</summary>
public abstract class PyramidRankBand : RankBand
{
    [RowOf<ItemTable>] public int Reward6 { get; init; }
    public int Reward6Value { get; init; }
    [RowOf<ItemTable>] public int Reward7 { get; init; }
    public int Reward7Value { get; init; }
    /// <summary>How high on the pyramid the player is shown, in thousandths.</summary>
    public int DisplayPyramidRankRate { get; init; }

    public override List<ItemCount> GetRewards() =>
        [.. base.GetRewards(), .. ItemCount.ListOf((Reward6, Reward6Value), (Reward7, Reward7Value))];
}
