using Kiv.Common;
using Kiv.Protocol;
using Kiv.Tables.Texts;

namespace Kiv.Tables.Guides;

/// <summary>Picks random tips. The weights say how likely each one is.</summary>
public static class TipExtension
{
    private const int AnyMatch = 0;
    private const int Training = 99;
    private static int? _lastGrowthGuideTip;

    /// <summary>Returns a tip for the loading screen of a match.</summary>
    public static string GetTip(this LoadingTipsTable? table, int gameMode)
    {
        var group = gameMode switch
        {
            101 or 102 => 1,
            104 => 2,
            >= 201 and <= 206 => 3,
            103 => 4,
            301 or 308 or 701 => 5,
            _ => AnyMatch,
        };
        var (hasMates, hasRivals) = (!((GameMode)gameMode).IsIndividualMatch(), ((GameMode)gameMode).TeamCount() != 1);
        var tip = Draw(table?.Rows.Where(row => (row.GameMode == AnyMatch || row.GameMode == group)
            && (row.HasMates ?? hasMates) == hasMates && (hasRivals || !row.HasRivals)), row => row.Weight);
        return Text(tip?.TipText);
    }

    public static string GetTrainingTip(this LoadingTipsTable? table) =>
        Text(Draw(table?.Rows.Where(row => row.GameMode == Training), row => row.Weight)?.TipText) is { Length: > 0 } text
            ? text
            : I18N.Get("LOADINGTUTO:MSG_WELCOME_TO_VUVIZOZA");

    /// <summary>Returns a tip for the lobby. The same tip doesn't come twice in a row, unless it is the only one.</summary>
    /// <param name="isUseful">Returns whether the tip still helps the player.</param>
    /// <returns>The text, and the feature that it is about, or 0.</returns>
    public static (string Text, int Feature) GetTip(this GrowthGuideTipsTable? table, Func<GrowthGuideTipsTable.GrowthGuideTipsData, bool> isUseful)
    {
        var useful = table?.Rows.Where(isUseful).ToList();
        var tip = Draw(useful?.Where(row => row.ID != _lastGrowthGuideTip), row => row.Weight) ?? useful?.Find(row => row.Weight > 0);
        _lastGrowthGuideTip = tip?.ID ?? _lastGrowthGuideTip;
        return (Text(tip?.TipText), tip?.UnlockContentID ?? 0);
    }

    private static string Text(string? key) => string.IsNullOrEmpty(key) ? "" : I18N.Get(key);

    private static T? Draw<T>(IEnumerable<T>? rows, Func<T, int> weight) where T : class
    {
        var candidates = rows?.Where(row => weight(row) > 0).ToList() ?? [];
        if (candidates.Count == 0)
            return null;
        var drawn = GlobalRandom.Range(0, candidates.Sum(weight));
        return candidates[WeightedDraw.IndexOf([.. candidates.Select(weight)], drawn)];
    }
}
