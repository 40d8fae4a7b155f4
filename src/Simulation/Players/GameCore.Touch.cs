/*
 * Finds which players overlap and turns each such pair into a touch request, and picks and
 * announces warps. Both touch checks fill the shared list of touchable players by their own rule,
 * then CheckTouches pairs it with those who can touch, calls TouchPlayer for each overlap and
 * empties the list. The warp methods don't use that list.
 */
namespace Kiv.Simulation.World;

/// <summary>How players touch trapped players, and how warps lead from cell to cell.</summary>
public abstract partial class GameCore
{
    private readonly List<Player> _touchables = [];

    /// <summary>
    /// The result includes the player too, if they are in the list of players.
    /// </summary>
    public List<Player> FindTeamPlayers(Player player) => _playerList.FindAll(other => other.Team == player.Team);

    public List<Player> FindEnemyPlayers(Player player) => _playerList.FindAll(other => other.Team != player.Team);

    /// <summary>Asks for a touch. What happens then depends on the rules for touching.</summary>
    public virtual void TouchPlayer(Player toucher, Player touched, bool isByBody) =>
        Events.SendEvent(new ReqTouchPlayerEventData(toucher, touched, isByBody, CurrentTimestamp));

    /// <summary>Returns another cell of the same warp group, at random. If there is none, returns this cell.</summary>
    public StCellCoord GetWarpTarget(StCellCoord from)
    {
        if (TileAt(from) is not { } tile || !WarpGroups.TryGetValue(tile.WarpGroup, out var cells))
            return from;
        var others = 0;
        foreach (var cell in cells)
            others += cell == from ? 0 : 1;
        // With cells A, B and C and a start at B, this draws 0 or 1. For 1, A lowers it to 0, B is
        // skipped without counting, and C is returned.
        var chosen = Environment.Random.Next(others);
        foreach (var cell in cells)
        {
            if (cell != from && chosen-- == 0)
                return cell;
        }
        return from;
    }

    public void StartWarp(Player player, Vector2 target, uint timestamp, bool setPosition)
    {
        // Sent before the move, while the player's position is still the start of the warp.
        Events.SendEvent(new WarpStartEventData(player, player.Position, target, timestamp));
        if (setPosition)
            PerformSetPlayerPosition(player, target, player.FacingAngle, stopped: true, ignorePass: true);
    }

    private void CheckPlayersTouchLogic()
    {
        foreach (var player in _playerList)
        {
            if (player.CanBeTouched)
                _touchables.Add(player);
        }
        CheckTouches(zombies: false);
    }

    private void CheckPlayersTouchLogicZombieMode()
    {
        foreach (var player in _playerList)
        {
            if (player.CanBeTouchedZombieMode)
                _touchables.Add(player);
        }
        CheckTouches(zombies: true);
    }

    private void CheckTouches(bool zombies)
    {
        if (_touchables.Count > 0)
        {
            foreach (var toucher in _playerList)
            {
                if (!(zombies ? toucher.CanTouchZombieMode : toucher.CanTouch))
                    continue;
                foreach (var touched in _touchables)
                {
                    if (toucher != touched && Touches(toucher, touched))
                        TouchPlayer(toucher, touched, isByBody: true);
                }
            }
        }
        // The next check only adds to this list, so leftovers would count as touchable again.
        _touchables.Clear();
    }

    private static bool Touches(Player a, Player b)
    {
        var reach = a.TouchColliderRadius + b.TouchColliderRadius;
        // Compares squares, which needs no root. Radii of 0.25 each reach 0.5, and a distance of
        // exactly 0.5 is no touch.
        return (a.Position - b.Position).LengthSquared() < reach * reach;
    }
}
