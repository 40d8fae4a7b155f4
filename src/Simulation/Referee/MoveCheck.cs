namespace Kiv.Simulation.Referee;

/// <summary>
/// Checks whether a player can have walked to the position that their device reports, without passing through
/// anything and without being too fast.
/// </summary>
internal sealed class MoveCheck(GameCore core)
{
    /// <summary>
    /// Reports that were delayed arrive all at once. So a player can save up the distance that they could have walked in this many seconds.
    /// </summary>
    private const float SavedSeconds = 0.6f;

    /// <summary>
    /// It takes some time until a player's device shows that they are slower or can't move, or that a bubble blocks the way. For this many
    /// milliseconds, the check is less strict.
    /// </summary>
    private const uint LateMs = 400;

    /// <summary>
    /// The saved distance grows back by the player's speed times this factor. The factor is hardly above 1, so
    /// that cheaters gain almost nothing.
    /// </summary>
    private const float SpeedLeeway = 1.02f;
    private const float Standing = 0.01f;

    private readonly Dictionary<uint, Allowance> _allowances = [];

    /// <summary>Checks a move. If it is allowed, its distance is taken off what the player has saved up.</summary>
    public bool TryAllow(Player player, Vector2 position)
    {
        var distance = Vector2.Distance(player.Position, position);
        if (!float.IsFinite(distance) || position.X < 0 || position.Y < 0 || !core.InBounds(new StCellCoord(position)))
            return false;
        var allowance = Refill(player);
        if (player.State is not { CanProcessMove: true } || core.CurrentTimestamp - allowance.FreeAt > LateMs)
            return distance < Standing;
        var isAllowed = distance <= allowance.Cells && CanWalk(player, player.TargetCoord, new(position));
        _allowances[player.UID] = isAllowed ? allowance with { Cells = allowance.Cells - distance } : allowance;
        return isAllowed;
    }

    private Allowance Refill(Player player)
    {
        var (now, speed) = (core.CurrentTimestamp, player.Speed + player.ExternalFlow.Length());
        if (!_allowances.TryGetValue(player.UID, out var last))
            return new(speed * SavedSeconds, now, speed, now, now);
        var (fastest, fastestAt) = speed >= last.Fastest || now - last.FastestAt > LateMs ? (speed, now) : (last.Fastest, last.FastestAt);
        return new(Math.Min(last.Cells + fastest * SpeedLeeway * (now - last.At).MsToSec(), fastest * SavedSeconds), now, fastest, fastestAt,
            player.HasDisableMove ? last.FreeAt : now);
    }

    /// <summary>
    /// Whether the player can walk to the cell by steps that all lead nearer to it. The order doesn't matter,
    /// because players slide round corners.
    /// </summary>
    private bool CanWalk(Player player, StCellCoord from, StCellCoord to) =>
        from == to
        || from.X != to.X && CanStep(player, from, to.X > from.X ? EDirectionType.kRight : EDirectionType.kLeft, to)
        || from.Y != to.Y && CanStep(player, from, to.Y > from.Y ? EDirectionType.kUp : EDirectionType.kDown, to);

    private bool CanStep(Player player, StCellCoord from, EDirectionType direction, StCellCoord to)
    {
        var next = from.Offset(direction);
        var isOpen = core.AdvanceChecker(next.X, next.Y, direction, 0, player.InTheAir, player.IsIgnoreBubble, out var blocker)
            || blocker is Bubble bubble && core.CurrentTimestamp - bubble.CreatedTimestamp < LateMs;
        return isOpen && CanWalk(player, next, to);
    }

    /// <param name="Cells">How many cells the player can still walk.</param>
    /// <param name="Fastest">Their highest speed in the last moments.</param>
    /// <param name="FreeAt">When the player could last move.</param>
    private readonly record struct Allowance(float Cells, uint At, float Fastest, uint FastestAt, uint FreeAt);
}
