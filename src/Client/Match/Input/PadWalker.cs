using System.Numerics;
using Kiv.Engine.Drawing.Lines;
using Kiv.Engine.Input;
using Kiv.Simulation.Board;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Events;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;

namespace Kiv.Client.Match;

/// <summary>
/// Walks the player to the cell to which a click or touch leads. While the pointer is held, it searches the path again whenever something on
/// the board has changed. After the release the player walks to the end of the path. If boxes are in the way, the player walks up to the
/// first one, and it hops. A click on the cell where the player stands turns them to the side that was clicked.
/// </summary>
public sealed class PadWalker : IDisposable
{
    private const float Arrival = 0.1f, StuckSeconds = 0.6f;

    /// <summary>A player who slides on ice is treated as standing below this speed. A fraction of the walking speed.</summary>
    private const float Rest = 0.2f;

    /// <summary>Something that can't be opened counts as this many boxes.</summary>
    private const int Wall = 1000;

    private readonly Host _host;
    private readonly PlayerInput _input;
    private readonly MatchView _view;
    private readonly LineRenderer _guide;
    private readonly IDisposable _changes;
    private readonly ClickDestination _destination;
    private readonly PathSearch _search = new();
    private readonly CellSteering _steering = new();

    /// <summary>The cells that are still ahead of the player.</summary>
    private readonly List<StCellCoord> _way = [];

    /// <summary>The cell from which the player walks to the next one.</summary>
    private StCellCoord _left;

    /// <summary>The question that the path answers. Null to search again, although the question is the same.</summary>
    private (StCellCoord Start, StCellCoord Target, bool InTheAir, bool IgnoresBubbles)? _searched;

    /// <summary>What stops the player first on the way to the last click, or has stopped them until it burst.</summary>
    private TileObjectBase? _barrier;

    /// <summary>The player's place in the last frame, and whether the controls were reversed then.</summary>
    private Vector2 _last;
    private bool _wasReversed;

    /// <summary>For how many seconds the player hasn't moved, although there is a path.</summary>
    private float _stuck;

    public PadWalker(Host host, PlayerInput input, PointerAim aim, MatchView view)
    {
        (_host, _input, _view) = (host, input, view);
        _destination = new ClickDestination(input, aim, view);
        _guide = new SceneObject("TouchGuide").Add<LineRenderer>();
        _guide.Width = 0.08f;
        _guide.Color = Kiv.Common.Color.White.WithAlpha(0.7f);
        _guide.Transform.Position = new Vector3(0, 0, -1);
        _changes = input.Core.Events.RegisterEventCallback<TileObjectChangeEventData>(_ => _searched = null);
    }

    public float? Angle { get; private set; }

    private Player Player => _input.Player;
    private bool IsSliding => !Player.IsUniformMove(Player);

    /// <summary>Call this once a frame.</summary>
    /// <param name="takes">Returns true for a touch that sets the player's destination.</param>
    public void Update(Func<Touch, bool> takes)
    {
        Angle = null;
        if (Player.HasReverseController && !_wasReversed && _way.Count > 0)
            FindWay(_destination.GetOpposite(_way[^1]));
        _wasReversed = Player.HasReverseController;
        var hasClicked = false;
        foreach (var touch in _host.Input.Touches)
        {
            if (!takes(touch))
                continue;
            var isNew = PadJoystick.IsNewClick(touch);
            if (isNew)
                (hasClicked, _barrier, _searched) = (true, null, null);
            var before = _destination.Cell;
            if (_destination.Find(touch) is not { } cell)
                continue;
            if (cell != before)
                _barrier = null;
            if (isNew && _way.Count == 0 && _destination.FindSide(touch) is { } side)
                TurnTo(side);
            else
                FindWay(cell);
        }
        if (_destination.Follow() is { } followed)
            GoAfter(followed);
        if (hasClicked && _barrier != null)
            _view.Objects.Hop(_barrier.UID);
        if (Angle == null)
            Steer();
        ShowWay();
    }

    public void Stop()
    {
        Forget();
        _destination.StopFollowing();
        _guide.Points.Clear();
        (Angle, _last) = (null, _input.Target?.Position ?? default);
    }

    public void Dispose()
    {
        _changes.Dispose();
        _guide.Object.Destroy();
    }

    private void GoAfter(StCellCoord followed)
    {
        FindWay(followed);
        // Without a whole path the user has to click again. Otherwise the player would set off by themselves into the water that opens one.
        if ((_way.Count == 0 ? Player.TargetCoord : _way[^1]) != followed)
            _destination.StopFollowing();
    }

    /// <summary>Turns the player by walking for one frame, as a short press of a key does.</summary>
    private void TurnTo(StFacingAngle side)
    {
        if (side.ToDirection() != Player.Facing)
            Angle = side.ToAngle();
        // While the button is held, the player stays where they are.
        _searched = GetSearch(Player.TargetCoord);
    }

    private void Steer()
    {
        AvoidWater();
        CheckWay();
        while (_way.Count > 0 && HasPassed(_way[0]))
        {
            _left = _way[0];
            _way.RemoveAt(0);
        }
        _last = Player.Position;
        if (_way.Count == 0)
            return;
        if (_way.Count == 1 && Player.TargetCoord == _way[0])
            _left = _way[0];
        Angle = _steering.Steer(Player, _left, _way[0], isEnd: _way.Count == 1)?.ToAngle();
        // The match turns each direction round, so the opposite one keeps the player on the path.
        if (Player.HasReverseController)
            Angle = (Angle + 180) % 360;
    }

    /// <summary>
    /// Shortens a path that ends before a box. The user hasn't chosen its last cell, so the player doesn't stop there while water comes. Nor do
    /// they walk into the water that has opened the way. If the pointer is held, they go on after it.
    /// </summary>
    private void AvoidWater()
    {
        while (_barrier != null && _way.Count > 0 && (IsThreatened(_way[^1]) || _way.Exists(_view.Water.IsWet)))
        {
            _way.RemoveAt(_way.Count - 1);
            _searched = null;
        }
    }

    /// <summary>Forgets the path of a player who is stuck or gone, and finds another one for a player who has left it.</summary>
    private void CheckWay()
    {
        var (cell, step) = (Player.TargetCoord, Vector2.Distance(Player.Position, _last));
        // Players who have just been freed can't walk for a moment. They set off after it. After a longer stun, the click is forgotten.
        var waits = _way.Count == 0 || Player.State is Player.PlayerOutBalloonState;
        _stuck = !waits && step < 0.001f ? _stuck + _host.Clock.Delta : 0;
        if (_way.Count == 0)
            return;
        // True if a warp has moved the player, or if the player has slid past the last cell.
        var isGone = step > 1 || _left == _way[^1] && cell != _left && !IsSliding;
        if (_stuck > StuckSeconds)
            _destination.StopFollowing();
        if (_stuck > StuckSeconds || isGone)
            Forget();
        else if (cell != _left && cell != _way[0])
        {
            _searched = null;
            FindWay(_way[^1]);
        }
    }

    private void Forget()
    {
        _way.Clear();
        _searched = null;
    }

    /// <summary>
    /// Whether the player has reached the middle of the cell or passed it since the last frame. A fast player moves far in one frame, so
    /// the allowed distance grows with the length of the step.
    /// </summary>
    private bool HasPassed(StCellCoord cell)
    {
        // A sliding player must turn early to reach the next cell, so it is enough to enter the cell. On the last cell the player must come
        // to rest.
        if (IsSliding && _way.Count > 1)
            return Player.TargetCoord == cell;
        if (IsSliding && Player.Acceleration.Length() > Rest)
            return false;
        var step = Player.Position - _last;
        var part = step == Vector2.Zero ? 0 : Math.Clamp(Vector2.Dot(cell.Center - _last, step) / step.LengthSquared(), 0, 1);
        return Vector2.Distance(_last + step * part, cell.Center) < Math.Max(Arrival, step.Length() * 0.6f);
    }

    /// <summary>
    /// Finds the shortest path. If the target cell is blocked, the player walks up to it and pushes the object there if possible. If the way to
    /// it is blocked, the path is the one with the fewest boxes, and ends before the first of them.
    /// </summary>
    private void FindWay(StCellCoord target)
    {
        var search = GetSearch(target);
        if (search == _searched)
            return;
        (_searched, _left) = (search, Player.TargetCoord);
        _search.Find(Player, cell => cell == target, CountBoxes, _way);
        var end = _way.FindIndex(cell => cell != target && FindBarrier(cell) != null);
        if (end < 0)
            return;
        _barrier = FindBarrier(_way[end]);
        _way.RemoveRange(end, _way.Count - end);
    }

    private (StCellCoord Start, StCellCoord Target, bool InTheAir, bool IgnoresBubbles) GetSearch(StCellCoord target) =>
        (Player.TargetCoord, target, Player.InTheAir, Player.IsIgnoreBubble);

    private int? CountBoxes(StCellCoord cell) => FindBarrier(cell) switch { null => 0, { CanBreak: true } => 1, _ => Wall };

    /// <summary>Returns what stops the player before a cell, or null if they can enter it.</summary>
    private TileObjectBase? FindBarrier(StCellCoord cell) =>
        _input.Core.TileAt(cell)!.CanMoveThrough(Player.InTheAir, out var obstacle) || obstacle is Bubble && Player.IsIgnoreBubble ? null : obstacle;

    private bool IsThreatened(StCellCoord cell) =>
        _view.Water.IsWet(cell) || _view.Fuses.All.Any(fuse => fuse.Water.Exists(burst => burst.Coordinate == cell));

    private void ShowWay()
    {
        _guide.Points.Clear();
        if (_way.Count == 0)
            return;
        _guide.Points.Add(Player.Position);
        foreach (var cell in _way)
            _guide.Points.Add(cell.Center);
    }
}
