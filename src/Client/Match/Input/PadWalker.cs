using System.Numerics;
using Kiv.Engine.Drawing.Lines;
using Kiv.Engine.Input;
using Kiv.Simulation.Board;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Events;
using Kiv.Simulation.Monsters;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;

namespace Kiv.Client.Match;

/// <summary>
/// Walks the player to the cell that the user clicks or touches. While the pointer is held, it searches the path again whenever something
/// on the board has changed. After the release the player walks to the end of the path. If boxes are in the way, the player walks up to the
/// first one, and it hops. A click on an arrow leads to what it points to, wherever the arrow is. A click on the cell where the player
/// stands turns them to the side that was clicked. After a click on a trapped player or on a worm, the player follows it until they touch
/// it, because it drifts on. While left and right are exchanged, the player walks to the cell on the other side of them.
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
    private readonly PointerAim _aim;
    private readonly MatchView _view;
    private readonly LineRenderer _guide;
    private readonly IDisposable _changes;
    private readonly List<StCellCoord> _way = [];
    private readonly Dictionary<StCellCoord, StCellCoord> _from = [];
    private readonly PriorityQueue<(StCellCoord Cell, StCellCoord From), (int Barriers, int Steps, int Order)> _open = new();
    private readonly CellSteering _steering = new();
    private (StCellCoord Start, StCellCoord Target, bool InTheAir, bool IgnoresBubbles)? _searched;
    private (StCellCoord Cell, bool IsReversed, StCellCoord Goal)? _pressed;
    private UIDHolder? _followed;

    /// <summary>The place to which the clicked arrow points.</summary>
    private Vector2? _pointedOut;

    /// <summary>What stops the player first on the way to the last click, or has stopped them until it burst.</summary>
    private TileObjectBase? _barrier;

    /// <summary>Whether the pointer has shown whom to follow. After the touch, it leads nowhere until it moves, although it is still held.</summary>
    private bool _hasShownWhom;
    private bool _isReversed;
    private StCellCoord _left;
    private Vector2 _last;
    private float _stuck;

    public PadWalker(Host host, PlayerInput input, PointerAim aim, MatchView view)
    {
        (_host, _input, _aim, _view) = (host, input, aim, view);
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
        if (Player.HasReverseController && !_isReversed && _way.Count > 0)
            FindWay(GetOpposite(_way[^1]));
        _isReversed = Player.HasReverseController;
        var isNew = false;
        foreach (var touch in _host.Input.Touches)
        {
            if (!takes(touch))
                continue;
            if (touch.IsNew)
                (isNew, _barrier, _searched) = (true, null, null);
            // The picture moves with the player, and a lesson's arrow disappears, so the arrow soon leaves a pointer that rests. With reversed
            // controls, users click on the side opposite their goal, and an arrow there may be in the way.
            if (touch.IsNew || touch.Delta != Vector2.Zero)
                _pointedOut = _isReversed ? null : _view.Guides.FindTarget(_aim.GetPlaceAt(touch.Position));
            var place = _pointedOut ?? _aim.GetPlaceAt(touch.Position);
            // What the player follows can drift away from a pointer that rests.
            if (touch.IsNew || !touch.IsDown || touch.Delta != Vector2.Zero)
                _hasShownWhom = (_followed = _isReversed ? null : FindAt(place)) != null;
            var cell = new StCellCoord(place);
            if (_hasShownWhom || !_input.Core.InBounds(cell))
                continue;
            if ((touch.IsNew || !touch.IsDown) && _way.Count == 0 && cell == Player.TargetCoord)
                TurnTo(_aim.GetPlaceAt(touch.Position));
            else
                FindWay(GetGoal(cell, touch.IsNew));
        }
        if (_followed != null)
            Follow();
        if (isNew && _barrier != null)
            _view.Objects.Hop(_barrier.UID);
        if (Angle == null)
            Steer();
        _guide.Points.Clear();
        if (_way.Count == 0)
            return;
        _guide.Points.Add(Player.Position);
        foreach (var cell in _way)
            _guide.Points.Add(cell.Center);
    }

    public void Stop()
    {
        _way.Clear();
        _searched = null;
        _followed = null;
        _guide.Points.Clear();
        (Angle, _last) = (null, _input.Target?.Position ?? default);
    }

    public void Dispose()
    {
        _changes.Dispose();
        _guide.Object.Destroy();
    }

    /// <summary>Finds the trapped player or worm at a place. Where bubbles overlap, it is the one in front.</summary>
    private UIDHolder? FindAt(Vector2 place) =>
        _view.Players.All.Where(other => other.Player != Player && other.HasBubbleAt(place)).MinBy(static other => other.Player.Position.Y)?.Player
        ?? (UIDHolder?)_input.Core.Monsters.FirstOrDefault(worm => worm.CanBeTouched && new StCellCoord(worm.Position) == new StCellCoord(place));

    private void Follow()
    {
        StCellCoord? cell = _followed switch
        {
            Player { IsInBalloonState: true, Role.HasNextState: false } trapped => trapped.TargetCoord,
            Monster { CanBeTouched: true } worm => new(worm.Position),
            _ => null,
        };
        if (cell is { } goal && !_isReversed)
            FindWay(goal);
        // Without a whole path the user has to click again. Otherwise the player would set off by themselves into the water that opens one.
        if (cell == null || _isReversed || (_way.Count == 0 ? Player.TargetCoord : _way[^1]) != cell)
            _followed = null;
    }

    /// <summary>Turns the player by walking for one frame, as a short press of a key does.</summary>
    private void TurnTo(Vector2 place)
    {
        var angle = StFacingAngle.FromVector2(place - Player.TargetCoord.Center);
        if (angle.ToDirection() != Player.Facing)
            Angle = angle.ToAngle();
        // While the button is held, the player stays where they are.
        _searched = GetSearch(Player.TargetCoord);
    }

    private void Steer()
    {
        var (position, cell) = (Player.Position, Player.TargetCoord);
        // The user hasn't chosen the cell before a box, so the player doesn't stop there while water comes. Nor do they walk into the water that
        // has opened the way. If the pointer is held, they go on after it.
        while (_barrier != null && _way.Count > 0 && (IsThreatened(_way[^1]) || _way.Exists(_view.Water.IsWet)))
        {
            _way.RemoveAt(_way.Count - 1);
            _searched = null;
        }
        // Players who have just been freed can't walk for a moment. They set off after it. After a longer stun, the click is forgotten.
        var waits = _way.Count == 0 || Player.State is Player.PlayerOutBalloonState;
        _stuck = !waits && Vector2.Distance(position, _last) < 0.001f ? _stuck + _host.Clock.Delta : 0;
        // True if a warp has moved the player, or if the player has slid past the last cell.
        var isGone = Vector2.Distance(position, _last) > 1 || _way.Count > 0 && _left == _way[^1] && cell != _left && !IsSliding;
        if (_stuck > StuckSeconds || isGone)
        {
            _way.Clear();
            _searched = null;
            _followed = _stuck > StuckSeconds ? null : _followed;
        }
        else if (_way.Count > 0 && cell != _left && cell != _way[0])
        {
            _searched = null;
            FindWay(_way[^1]);
        }
        while (_way.Count > 0 && HasPassed(_way[0], position))
        {
            _left = _way[0];
            _way.RemoveAt(0);
        }
        _last = position;
        if (_way.Count == 0)
            return;
        if (_way.Count == 1 && cell == _way[0])
            _left = cell;
        Angle = _steering.Steer(Player, _left, _way[0], isEnd: _way.Count == 1)?.ToAngle();
        // The match turns each direction round, so the opposite one keeps the player on the path.
        if (_isReversed)
            Angle = (Angle + 180) % 360;
    }

    /// <summary>The goal stays the same while the pointer rests, although the player comes nearer or moves away.</summary>
    private StCellCoord GetGoal(StCellCoord cell, bool isNew)
    {
        if (isNew || _pressed is not { } pressed || (pressed.Cell, pressed.IsReversed) != (cell, _isReversed))
            (_pressed, _barrier) = (pressed = (cell, _isReversed, _isReversed ? GetOpposite(cell) : cell), null);
        return pressed.Goal;
    }

    /// <summary>The cell that is as far from the player on the other side, or the last one before the edge of the board.</summary>
    private StCellCoord GetOpposite(StCellCoord cell)
    {
        var (core, here) = (_input.Core, Player.TargetCoord);
        return new(Math.Clamp(2 * here.X - cell.X, 0, core.Width - 1), Math.Clamp(2 * here.Y - cell.Y, 0, core.Height - 1));
    }

    /// <summary>
    /// Whether the player has reached the middle of the cell or passed it since the last frame. A fast player moves far in one frame, so
    /// the allowed distance grows with the length of the step.
    /// </summary>
    private bool HasPassed(StCellCoord cell, Vector2 position)
    {
        // A sliding player must turn early to reach the next cell, so it is enough to enter the cell. On the last cell the player must come
        // to rest.
        if (IsSliding && _way.Count > 1)
            return Player.TargetCoord == cell;
        if (IsSliding && Player.Acceleration.Length() > Rest)
            return false;
        var step = position - _last;
        var part = step == Vector2.Zero ? 0 : Math.Clamp(Vector2.Dot(cell.Center - _last, step) / step.LengthSquared(), 0, 1);
        return Vector2.Distance(_last + step * part, cell.Center) < Math.Max(Arrival, step.Length() * 0.6f);
    }

    /// <summary>
    /// Finds the shortest path. If the target cell is blocked, the player walks up to it and pushes the object there if possible. If the way to
    /// it is blocked, the path is the one with the fewest boxes, and ends before the first of them.
    /// </summary>
    private void FindWay(StCellCoord target)
    {
        var start = Player.TargetCoord;
        var search = GetSearch(target);
        if (search == _searched)
            return;
        _searched = search;
        _left = start;
        _way.Clear();
        if (start == target)
        {
            _way.Add(target);
            return;
        }
        _from.Clear();
        _open.Clear();
        _open.Enqueue((start, start), default);
        var order = 0;
        while (!_from.ContainsKey(target) && _open.TryDequeue(out var step, out var cost))
        {
            if (!_from.TryAdd(step.Cell, step.From))
                continue;
            foreach (var direction in (ReadOnlySpan<EDirectionType>)[EDirectionType.kDown, EDirectionType.kUp, EDirectionType.kLeft, EDirectionType.kRight])
            {
                var next = step.Cell.Offset(direction);
                if (_input.Core.InBounds(next) && !_from.ContainsKey(next))
                    _open.Enqueue((next, step.Cell), (cost.Barriers + (next == target ? 0 : GetBarrier(next, out _)), cost.Steps + 1, order++));
            }
        }
        if (!_from.ContainsKey(target))
            return;
        for (var at = target; at != start; at = _from[at])
            _way.Add(at);
        _way.Reverse();
        var end = _way.FindIndex(cell => cell != target && GetBarrier(cell, out _) > 0);
        if (end < 0)
            return;
        GetBarrier(_way[end], out _barrier);
        _way.RemoveRange(end, _way.Count - end);
    }

    private (StCellCoord Start, StCellCoord Target, bool InTheAir, bool IgnoresBubbles) GetSearch(StCellCoord target) =>
        (Player.TargetCoord, target, Player.InTheAir, Player.IsIgnoreBubble);

    /// <summary>Returns 0 for a cell that the player can enter, 1 for one that can be opened, and more for one that stays closed.</summary>
    private int GetBarrier(StCellCoord cell, out TileObjectBase? obstacle) =>
        _input.Core.TileAt(cell)!.CanMoveThrough(Player.InTheAir, out obstacle) || obstacle is Bubble && Player.IsIgnoreBubble ? 0
            : obstacle!.CanBreak ? 1 : Wall;

    private bool IsThreatened(StCellCoord cell) =>
        _view.Water.IsWet(cell) || _view.Fuses.All.Any(fuse => fuse.Water.Exists(burst => burst.Coordinate == cell));
}
