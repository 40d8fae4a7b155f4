namespace Kiv.Simulation.Referee;

/// <summary>Whether a player can have walked to where it says it is: not through anything, and not too fast.</summary>
internal sealed class MoveCheck(GameCore core)
{
    /// <summary>Delayed moves arrive in a batch, so a player may save up this many seconds of walking.</summary>
    private const float SavedSeconds = 0.6f;

    /// <summary>A client learns late that it has become slower or is held, or that a bubble bars its way.</summary>
    private const uint LateMs = 400;

    /// <summary>What was lost to a lag is saved up again this slowly, so that cheaters gain no more by it.</summary>
    private const float SpeedLeeway = 1.02f;
    private const float Standing = 0.01f;

    private readonly Dictionary<uint, Allowance> _allowances = [];

    /// <summary>Checks a move; an allowed one is deducted from the player's distance allowance.</summary>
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

    /// <summary>Whether there is a path whose steps all lead nearer to the target, in any order, since players slide round corners.</summary>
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

    /// <param name="Cells">How far the player may still go.</param>
    /// <param name="Fastest">Its highest speed of late.</param>
    /// <param name="FreeAt">When nothing held it last.</param>
    private readonly record struct Allowance(float Cells, uint At, float Fastest, uint FastestAt, uint FreeAt);
}
