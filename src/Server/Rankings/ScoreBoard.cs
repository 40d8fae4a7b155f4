namespace Kiv.Server;

/// <summary>The scores of all accounts. They are kept in memory, because a ranking needs all of them at once.</summary>
internal sealed class ScoreBoard
{
    private Dictionary<string, Row>? _rows;

    /// <summary>All scores as this call sees them. Don't change them.</summary>
    public static IEnumerable<(string OpenId, Row Row)> Read(Call call)
    {
        var (rows, used) = (call.Server.Service<ScoreBoard>().Load(call), call.Data.Used<Scores>().ToDictionary());
        return rows.Where(one => !used.ContainsKey(one.Key)).Select(static one => (one.Key, one.Value))
            .Concat(used.Where(static one => one.Value != null).Select(static one => (one.Key, Row.Of(one.Value!))));
    }

    /// <summary>How many accounts had scores before this call.</summary>
    public static int Count(Call call) => call.Server.Service<ScoreBoard>().Load(call).Count;

    /// <summary>With thousands of accounts, loading takes a moment. So it happens before the first match can begin.</summary>
    [Listener]
    private static void LoadSoon(Call call, ServerStarted started) => call.Later(TimeSpan.FromSeconds(2), static later => Read(later));

    private Dictionary<string, Row> Load(Call call)
    {
        if (_rows != null)
            return _rows;
        var rows = _rows = call.Data.ReadParts<Scores, Row>().ToDictionary();
        call.Server.Committed += data =>
        {
            foreach (var (openId, scores) in data.Used<Scores>())
            {
                if (scores == null)
                    rows.Remove(openId);
                else
                    rows[openId] = Row.Of(scores);
            }
        };
        return rows;
    }

    /// <summary>The part of an account's <see cref="Scores"/> that rankings need.</summary>
    public sealed class Row
    {
        public Dictionary<RankingMode, Score> Current { get; init; } = [];
        public Score? AllTimeCharm { get; init; }
        public Dictionary<RankingMode, long> PlayedAt { get; init; } = [];

        public static Row Of(Scores scores) => new() { Current = scores.Current, AllTimeCharm = scores.AllTimeCharm, PlayedAt = scores.PlayedAt };
    }
}
