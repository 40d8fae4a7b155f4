using System.Numerics;
using Kiv.Engine.Input;
using Kiv.Simulation.Monsters;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;

namespace Kiv.Client.Match;

/// <summary>
/// Says to which cell a click or touch leads. An arrow leads to what it points to, wherever the arrow is. A trapped player or a worm leads to
/// the cell to which it has drifted since. While the controls are reversed, the cell is on the opposite side of the player.
/// </summary>
public sealed class ClickDestination(PlayerInput input, PointerAim aim, MatchView view)
{
    /// <summary>The place to which the clicked arrow points.</summary>
    private Vector2? _pointedOut;

    /// <summary>The clicked player or worm, until the user's player has touched them.</summary>
    private UIDHolder? _followed;

    /// <summary>Whether the pointer has shown whom to follow. After the touch, it leads nowhere until it moves, although it is still held.</summary>
    private bool _hasShownWhom;
    private (StCellCoord Cell, bool IsReversed) _clicked;

    /// <summary>The last cell to which a touch has led.</summary>
    public StCellCoord Cell { get; private set; }

    private Player Player => input.Player;

    /// <summary>
    /// Returns the cell to which a touch leads. Null if it is outside the board, or if the touch has shown whom to <see cref="Follow"/>.
    /// </summary>
    public StCellCoord? Find(Touch touch)
    {
        var (place, isReversed) = (aim.GetPlaceAt(touch.Position), Player.HasReverseController);
        // A pointer that rests keeps what it was put on, although the picture moves, a trapped player drifts away, and a lesson's arrow disappears.
        if (PadJoystick.IsNewClick(touch) || touch.Delta != Vector2.Zero)
        {
            // With reversed controls, users click on the side opposite their goal, and something there may be in the way.
            _pointedOut = isReversed ? null : view.Guides.FindTarget(place);
            _followed = isReversed ? null : FindAt(_pointedOut ?? place);
            _hasShownWhom = _followed != null;
        }
        var cell = new StCellCoord(_pointedOut ?? place);
        if (_hasShownWhom || !input.Core.InBounds(cell))
            return null;
        // The cell stays the same while the pointer rests, although the player comes nearer or moves away.
        if (PadJoystick.IsNewClick(touch) || _clicked != (cell, isReversed))
            (_clicked, Cell) = ((cell, isReversed), isReversed ? GetOpposite(cell) : cell);
        return Cell;
    }

    /// <summary>Returns the side of the player's own cell that a touch is on, or null if the touch leads to another cell.</summary>
    public StFacingAngle? FindSide(Touch touch) =>
        _clicked.Cell == Player.TargetCoord ? StFacingAngle.FromVector2(aim.GetPlaceAt(touch.Position) - Player.TargetCoord.Center) : null;

    /// <summary>Returns the cell where the clicked player or worm is now. Null if there is nobody to follow, or not any more.</summary>
    public StCellCoord? Follow()
    {
        StCellCoord? cell = Player.HasReverseController ? null : _followed switch
        {
            Player { IsInBalloonState: true, Role.HasNextState: false } trapped => trapped.TargetCoord,
            Monster { CanBeTouched: true } worm => new(worm.Position),
            _ => null,
        };
        if (cell == null)
            _followed = null;
        return cell;
    }

    public void StopFollowing() => _followed = null;

    /// <summary>Returns the cell that is as far from the player on the other side, or the last one before the edge of the board.</summary>
    public StCellCoord GetOpposite(StCellCoord cell)
    {
        var (core, here) = (input.Core, Player.TargetCoord);
        return new(Math.Clamp(2 * here.X - cell.X, 0, core.Width - 1), Math.Clamp(2 * here.Y - cell.Y, 0, core.Height - 1));
    }

    /// <summary>Finds the trapped player or worm at a place. Where bubbles overlap, it is the one in front.</summary>
    private UIDHolder? FindAt(Vector2 place) =>
        view.Players.All.Where(other => other.Player != Player && other.HasBubbleAt(place)).MinBy(static other => other.Player.Position.Y)?.Player
        ?? (UIDHolder?)input.Core.Monsters.FirstOrDefault(worm => worm.CanBeTouched && new StCellCoord(worm.Position) == new StCellCoord(place));
}
