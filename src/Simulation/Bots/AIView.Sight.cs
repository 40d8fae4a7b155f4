/*
 * Sorts the other players who aren't dead into friends and rivals, and picks the nearest from a
 * list. FindPlayers rebuilds both lists, so they stay as they were at its last run. Friends are
 * listed wherever they stand, but a rival only if CanSee lets them through.
 */
namespace Kiv.Simulation.Bots;

/// <summary>Whom the player sees.</summary>
public sealed partial class AIView
{
    // About what the screen shows round a player.
    private const int SightX = 10;
    private const int SightY = 7;

    private readonly List<Player> _friends = [];
    private readonly List<Player> _rivals = [];

    private bool IsInFog => Player.HasAbnormalityType(EBuffType.kFog);

    private bool IsRival(Player other) => Core.Type == EGameModeType.kZombie
        ? other.HasZombiePolymorphBuff != Player.HasZombiePolymorphBuff
        : other.Team != Player.Team;

    private void FindPlayers()
    {
        _friends.Clear();
        _rivals.Clear();
        foreach (var other in Core.Players)
        {
            if (other == Player || other.State is Player.PlayerDeadState)
                continue;
            if (!IsRival(other))
                _friends.Add(other);
            else if (CanSee(other))
                _rivals.Add(other);
        }
    }

    private bool CanSee(Player rival)
    {
        var way = rival.TargetCoord - Player.TargetCoord;
        if (Math.Abs(way.X) > SightX || Math.Abs(way.Y) > SightY)
            return false;
        // A rival on the same cell or one of the eight around it is seen even in fog or when
        // hidden. The checks below only count from two cells away.
        if (Math.Max(Math.Abs(way.X), Math.Abs(way.Y)) <= 1)
            return true;
        return !rival.IsUnseen && !IsInFog && !_board.IsHiddenFrom(Player.Team, rival.TargetCoord);
    }

    private Player? FindNearest(List<Player> players, Func<Player, bool>? accepts = null)
    {
        Player? nearest = null;
        foreach (var player in players)
        {
            // Of two equally near players, the first in the list wins. The result is null if
            // nobody is accepted.
            if ((accepts == null || accepts(player)) && (nearest == null || DistanceTo(player) < DistanceTo(nearest)))
                nearest = player;
        }
        return nearest;
    }

    private float DistanceTo(Player other) => Vector2.Distance(Player.Position, other.Position);
}
