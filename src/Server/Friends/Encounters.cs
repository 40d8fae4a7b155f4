namespace Kiv.Server;

/// <summary>The players whom an account has met in matches. Each is listed once, the latest first.</summary>
[Stored("encounters")]
internal sealed class Encounters
{
    private const int MostKept = 30;

    public int MatchCount { get; set; }
    public List<Encounter> Players { get; set; } = [];

    public void AddLastMatch(FriendInfo info)
    {
        var met = Players.First(met => met.OpenId == info.open_id);
        info.game_mode = met.Mode;
        info.match_result = met.Result;
        info.match_score = met.Score;
        info.is_enemy = met.IsEnemy;
        (info.match_index, info.order) = (met.Match, MatchCount - met.Match);
    }

    [Listener]
    private static void Remember(Call call, MatchEnded end)
    {
        // Waits until the match is over for everybody. Players who left earlier are still among its seats then.
        if (end.Finisher != null)
            return;
        var known = end.Order.Seats.Select(seat => (Seat: seat, Account: call.Find(seat.OpenId) ?? NeighbourOn(call, end.Order, seat)))
            .Where(player => player.Account != null).ToList();
        foreach (var (mine, me) in known.Where(player => !player.Seat.IsBot))
        {
            var log = me!.Get<Encounters>();
            log.MatchCount++;
            log.Players =
            [
                .. known.Where(other => other.Seat != mine).Select(other => new Encounter(other.Account!.OpenId, log.MatchCount, end.Order.Mode,
                        end.Finishes.GetValueOrDefault(other.Seat.Slot, end.Result.results[other.Seat.Slot].result),
                        (int)MatchRecords.ScoreOf(end.Result.results[other.Seat.Slot]),
                        other.Seat.Player.Team != mine.Player.Team))
                    .Concat(log.Players).DistinctBy(met => met.OpenId).Take(MostKept),
            ];
        }
    }

    /// <summary>Computer players have the names of neighbours. This finds the neighbour, so that the player can meet them again.</summary>
    private static Account? NeighbourOn(Call call, MatchOrder order, MatchSeat seat) =>
        seat.IsBot ? Neighbours.Named(call, order.Room.users.Find(user => user.uid == seat.Slot)?.nickname) : null;
}

internal sealed record Encounter(string OpenId, int Match, GameMode Mode, MatchResult.MatchResultType Result, int Score, bool IsEnemy);
