namespace Kiv.Simulation.Referee;

/// <summary>Brings popped players back, on the free start cell of their side that is farthest from any rival.</summary>
internal sealed class Revival(SingleGameCore core, Scoreboard scores)
{
    private readonly List<(Player Player, uint DueAt)> _waiting = [];

    /// <summary>Moves the player to where it will come back, and returns the seconds until then.</summary>
    /// <param name="isPaid">Whoever pays for it comes back at once.</param>
    public float Reserve(Player player, bool isPaid = false)
    {
        var delay = isPaid ? 0 : player.CalcCoreAbilityValue(ECoreAbilityType.kReviveWaitDurationRatio, core.InGame.ReviveDurationInMs);
        var now = core.CurrentTimestamp;
        var coord = FindStart(player);
        core.SetRespawnInfo(player, coord, delay.MsToSec(), now);
        core.PerformSetPlayerPosition(player, coord.Center, StFacingAngle.Down, stopped: true, ignorePass: true);
        player.LastReservedRevivalTs = now + (uint)delay;
        _waiting.Add((player, player.LastReservedRevivalTs));
        return delay.MsToSec();
    }

    public bool Awaits(Player player) => _waiting.Exists(waiting => waiting.Player == player);

    public void Forget(Player player) => _waiting.RemoveAll(waiting => waiting.Player == player);

    public IEnumerable<IKivEventData> Recap() => _waiting.Select(waiting => new RespawnReadyEventData(
        waiting.Player, waiting.Player.TargetCoord, ((long)waiting.DueAt - core.CurrentTimestamp).MsToSec(), core.CurrentTimestamp));

    public void Update()
    {
        for (var i = 0; i < _waiting.Count;)
        {
            var (player, dueAt) = _waiting[i];
            if (core.CurrentTimestamp < dueAt)
            {
                i++;
                continue;
            }
            _waiting.RemoveAt(i);
            player.HP = player.MaxHP;
            player.MoveHint = new(Player.MoveHintType.kRespawn, false, default);
            core.RespawnPlayer(player);
            scores.CountRevival(player);
            core.Events.SendEvent(new PlayerReviveEventData(player, core.CurrentTimestamp));
        }
    }

    private StCellCoord FindStart(Player player)
    {
        var best = player.TargetCoord;
        var farthest = -1;
        var hasOwn = core.StartingTiles.Any(tile => tile.StartingGroup == player.Team);
        foreach (var tile in core.StartingTiles)
        {
            if (hasOwn && tile.StartingGroup != player.Team)
                continue;
            // Two who come back in one cell can't be told apart, so a taken cell is the last choice.
            var distance = IsTaken(player, tile.Coordinate) ? 0 : DistanceToRivals(player, tile.Coordinate);
            if (distance <= farthest)
                continue;
            farthest = distance;
            best = tile.Coordinate;
        }
        return best;
    }

    private bool IsTaken(Player player, StCellCoord coord)
    {
        foreach (var other in core.Players)
            if (other != player && other.TargetCoord == coord)
                return true;
        return false;
    }

    private int DistanceToRivals(Player player, StCellCoord coord)
    {
        var nearest = int.MaxValue;
        foreach (var other in core.Players)
        {
            if (other.Team != player.Team && other.State is not Player.PlayerDeadState)
                nearest = Math.Min(nearest, StCellCoord.CalcBetweenCellCount(coord, other.TargetCoord));
        }
        return nearest;
    }
}
