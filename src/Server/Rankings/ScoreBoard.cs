namespace Kiv.Server;

/// <summary>The scores of all accounts. They are kept in memory, because a ranking needs all of them at once.</summary>
internal sealed class ScoreBoard
{
    private readonly Dictionary<string, Scores> _scores = [];

    /// <summary>All scores as this call sees them. Don't change them.</summary>
    public static IEnumerable<(string OpenId, Scores Scores)> Read(Call call)
    {
        var used = call.Data.Used<Scores>().ToDictionary();
        return call.Server.Service<ScoreBoard>()._scores.Where(one => !used.ContainsKey(one.Key)).Concat(used.Where(static one => one.Value != null)!)
            .Select(static one => (one.Key, one.Value));
    }

    [Listener]
    private static void Begin(Call call, ServerStarted started)
    {
        var board = call.Server.Service<ScoreBoard>();
        foreach (var (openId, scores) in call.Data.Copies<Scores>())
            board.Keep(openId, scores);
        call.Server.Committed += data =>
        {
            foreach (var (openId, scores) in data.Used<Scores>())
                board.Keep(openId, scores);
        };
    }

    private void Keep(string openId, Scores? scores)
    {
        if (scores == null)
            _scores.Remove(openId);
        else
            _scores[openId] = new() { Current = scores.Current, AllTimeCharm = scores.AllTimeCharm, PlayedAt = scores.PlayedAt };
    }
}
