/*
 * Draws the state of the simulation as coloured shapes over the match. Create subscribes to
 * bursts, bubble changes and the server's move predictions, and those handlers only record what
 * happened. Draw then combines these records with the tiles, players and bots that it reads from
 * the core in each frame. The shapes all end up in the Stroke and Fill helpers, which use the
 * renderer that Draw has stored.
 */
using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Board;
using Kiv.Simulation.Bots;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Events;
using Kiv.Simulation.World;
using R3;

namespace Kiv.Client.Match;

/// <summary>
/// A drawing for developers: the cells as the rules see them, and the destinations of computer players. A console command switches it on.
/// </summary>
public sealed class GameGizmosView : Renderer
{
    private const float BURST_LAST_DURATION = 0.3f, MOVE_PREDICT_THROTTLED_LIFETIME = 1, Line = 0.03f;

    private static readonly Color Red = new(1, 0, 0), Cyan = new(0, 1, 1), Blue = new(0, 0, 1);

    /// <summary>
    /// Maps each cell to the core time of its latest burst. Old entries stay and are skipped by
    /// Draw until a new burst on the same cell overwrites them.
    /// </summary>
    private readonly Dictionary<StCellCoord, float> _bursts = [];
    private readonly HashSet<TileObjectBase> _bouncing = [];
    private readonly List<Vector2> _predictions = [];
    private double _predictionsEnd;
    private GameCore _core = null!;
    private IDisposable[] _callbacks = [];
    /// <summary>
    /// Set at the start of Draw, so the helper methods below may only be called from there.
    /// </summary>
    private Renderer2D _renderer = null!;

    /// <summary>Whether this drawing is shown over the match.</summary>
    public static bool IsOver(MatchView match) => match.Root.Children.Any(static child => child.Get<GameGizmosView>() != null);

    /// <summary>Shows this drawing over the match, or removes it.</summary>
    public static void Toggle(MatchView match)
    {
        // Only direct children of the match's root are searched. A drawing created without that
        // parent is not found here or by IsOver.
        if (match.Root.Children.FirstOrDefault(static child => child.Get<GameGizmosView>() != null) is { } drawn)
            drawn.Destroy();
        else
            Create(match.Core, match.Root);
    }

    public static GameGizmosView Create(GameCore core, SceneObject? parent = null)
    {
        ArgumentNullException.ThrowIfNull(core);
        var view = new SceneObject("Gizmos", parent).Add<GameGizmosView>();
        // Set before the callbacks are registered, because OnBurst reads the time from the core.
        view._core = core;
        view._callbacks =
        [
            core.Events.RegisterEventCallback<InvokeBurstEventData>(view.OnBurst),
            core.Events.RegisterEventCallback<TileObjectChangeEventData>(view.OnObjectChanged),
            KivGameServerManager.Instance.ObserveMessage<SCMovePrediction>(MessageType.sc_move_prediction).Subscribe(view.OnMovePredictReceived),
        ];
        return view;
    }

    /// <summary>Marks where the server expects a player. All marks disappear together, a second after the last one has come.</summary>
    public void OnMovePredictReceived(SCMovePrediction prediction)
    {
        // Adding 0.5 moves the mark from the corner of a cell to its middle: 3, 4 becomes 3.5,
        // 4.5.
        _predictions.Add(new Vector2(prediction.x + 0.5f, prediction.y + 0.5f));
        // Each new prediction pushes back the end for all marks. Unscaled time is used, so the
        // marks also run out while the game clock is slowed or stopped.
        _predictionsEnd = Host.Clock.UnscaledTime + MOVE_PREDICT_THROTTLED_LIFETIME;
    }

    public override void Draw(Renderer2D renderer)
    {
        _renderer = renderer;
        foreach (var tile in _core.AllTiles)
            DrawTile(tile);
        foreach (var (cell, time) in _bursts)
            if (_core.CurrentTime < time + BURST_LAST_DURATION)
                Fill(cell.Center, 1, new Color(1, 0, 1, 0.4f));
        foreach (var bubble in _bouncing)
            Fill(bubble.Coordinate.Center + new Vector2(0, 0.1f), 0.5f, Red);
        if (Host.Clock.UnscaledTime >= _predictionsEnd)
            _predictions.Clear();
        foreach (var place in _predictions)
            FillDisc(place, 0.2f, Cyan);
        foreach (var player in _core.Players)
        {
            // Being unable to move takes precedence over pushing, so a player to whom both apply
            // is drawn in magenta and not in grey.
            var color = !player.CanBeMoved ? new Color(1, 0, 1) : player.IsPushing ? new Color(0.5f, 0.5f, 0.5f) : Color.White;
            Frame(player.Position, player.AdvanceColliderSize, color);
            Fill(player.Position, 0.05f, new Color(1, 0, 1));
        }
        // Other kinds of computer view have no pattern or target to draw and are passed over.
        foreach (var bot in _core.AIViews.OfType<AIView>())
            DrawAim(bot);
    }

    /// <summary>
    /// Patterns without a colour of their own are red.
    /// </summary>
    private static Color ColorOf(AIView.EPattern pattern) => pattern switch
    {
        AIView.EPattern.kFarming => Blue,
        AIView.EPattern.kAvoid => Color.White,
        AIView.EPattern.kAttack => new Color(0, 1, 0),
        AIView.EPattern.kStop or AIView.EPattern.kSaveAlly => new Color(1, 0, 1),
        AIView.EPattern.kDive => new Color(1, 1, 0),
        AIView.EPattern.kAiming => Color.Black,
        _ => Red,
    };

    /// <summary>Marks the cell to which a computer player is going. The colour shows what they have in mind; a forced move is blue.</summary>
    private void DrawAim(AIView bot)
    {
        // Without a target there is no valid destination to draw.
        if (!bot.IsSetTargetCoord)
            return;
        var color = bot.IsForcedToMove ? Blue : ColorOf(bot.Pattern);
        Stroke(bot.Player.Position, bot.TargetCoord.Center, color);
        Fill(bot.TargetCoord.Center, 0.3f, color);
        Frame(bot.TargetCoord.Center, 0.4f, color);
    }

    /// <summary>
    /// The core and the server connection can outlive this drawing and would otherwise go on
    /// calling it.
    /// </summary>
    protected override void OnDestroy()
    {
        foreach (var callback in _callbacks)
            callback.Dispose();
    }

    /// <summary>
    /// Keeps the set of bouncing bubbles current. A bubble leaves it when it is thrown on or
    /// destroyed, and repeated events do no harm because it is a set.
    /// </summary>
    private void OnObjectChanged(TileObjectChangeEventData change)
    {
        if (change.TileObj is not Bubble bubble)
            return;
        if (change.ChangeType == ETileObjectChange.kBubbleBouncing)
            _bouncing.Add(bubble);
        else if (change.ChangeType is ETileObjectChange.kBubbleThrowingInProgress or ETileObjectChange.kDestroyed)
            _bouncing.Remove(bubble);
    }

    private void OnBurst(InvokeBurstEventData data)
    {
        foreach (var burst in data.BurstList)
            if (burst.BurstType != EBurst.kBlocked)
                _bursts[burst.Coordinate] = _core.CurrentTime;
    }

    /// <summary>
    /// The fills have different sizes, so that a cell with several properties shows an edge of
    /// each.
    /// </summary>
    private void DrawTile(Tile tile)
    {
        var center = tile.Coordinate.Center;
        Frame(center, 1, new Color(1, 1, 1, 0.4f));
        if (tile.IsStarting)
            Fill(center, 0.96f, new Color(0, 1, 0, 0.3f));
        if (tile.Trigger != default)
            Fill(center, 0.86f, Cyan.WithAlpha(0.3f));
        foreach (var tileObject in tile.ObjectCaches)
        {
            if (tileObject is Bubble)
            {
                Fill(center, 0.6f, new Color(1, 0, 0, 0.6f));
                // The frame and fill below describe other objects only; a bubble has just its red
                // square.
                continue;
            }
            // Green means that the object can be passed, blue that it can't. A blue filling is
            // added if it can be moved.
            Frame(center, 0.8f, tileObject.CanPass ? new Color(0, 1, 0) : new Color(0, 0, 1));
            if (tileObject.CanMove)
                Fill(center, 0.7f, new Color(0, 0, 1, 0.4f));
        }
        // The half sizes are swapped between the two calls, so ground and air walls lie side by
        // side instead of covering each other: on the left side at 0.45 and 0.4 from the centre,
        // at the top at 0.4 and 0.45.
        DrawWalls(center, new Vector2(0.45f, 0.4f), tile.OpenGround, tile.CanPass);
        DrawWalls(center, new Vector2(0.4f, 0.45f), tile.OpenAir, tile.CanPassAir);
    }

    /// <summary>Draws a line on each closed side of a cell, and a cross if no player can pass through the cell.</summary>
    private void DrawWalls(Vector2 center, Vector2 half, ECellGridSet open, bool canPass)
    {
        // The Y axis points up. For centre 2.5, 2.5 and half 0.45, 0.4 this corner is 2.05, 2.9
        // and the lower right one 2.95, 2.1.
        var upperLeft = center + half with { X = -half.X };
        var lowerRight = center + half with { Y = -half.Y };
        Stroke(!open.Contains(EDirectionType.kLeft), center - half, upperLeft);
        Stroke(!open.Contains(EDirectionType.kRight), lowerRight, center + half);
        Stroke(!open.Contains(EDirectionType.kUp), upperLeft, center + half);
        Stroke(!open.Contains(EDirectionType.kDown), center - half, lowerRight);
        Stroke(!canPass, center - half, center + half);
        Stroke(!canPass, upperLeft, lowerRight);
    }

    private void Stroke(bool isShown, Vector2 from, Vector2 to)
    {
        if (isShown)
            Stroke(from, to, Red);
    }

    /// <summary>
    /// Draws a flat bar as long as the line and turns it around its middle. From 0, 0 to 0, 2 it is
    /// 2 long, centred on 0, 1 and turned by 90 degrees.
    /// </summary>
    private void Stroke(Vector2 from, Vector2 to, Color color)
    {
        var (way, middle) = (to - from, (from + to) / 2);
        _renderer.Draw(null, Rect.Around(middle, new Vector2(way.Length(), Line)), new Rect(0, 0, 1, 1),
            Matrix3x2.CreateRotation(MathF.Atan2(way.Y, way.X), middle), new SortKey(Layers.Default, -50), new Look(color));
    }

    /// <summary>
    /// Each bar is centred on an edge of the square, so the frame reaches half a line width beyond
    /// the given size.
    /// </summary>
    private void Frame(Vector2 center, float size, Color color)
    {
        var half = size / 2;
        Fill(center + new Vector2(0, half), new Vector2(size, Line), color);
        Fill(center - new Vector2(0, half), new Vector2(size, Line), color);
        Fill(center + new Vector2(half, 0), new Vector2(Line, size), color);
        Fill(center - new Vector2(half, 0), new Vector2(Line, size), color);
    }

    /// <summary>Draws a disc from turned squares.</summary>
    private void FillDisc(Vector2 center, float radius, Color color)
    {
        // Steps of 15 degrees up to a quarter turn are enough, because a square then looks the
        // same again. The side is the radius times the root of 2, which puts the corners on the
        // circle: radius 0.2 gives a side of about 0.283.
        for (var turn = 0f; turn < MathF.PI / 2; turn += MathF.PI / 12)
            _renderer.Draw(null, Rect.Around(center, new Vector2(radius * MathF.Sqrt(2))), new Rect(0, 0, 1, 1), Matrix3x2.CreateRotation(turn, center),
                new SortKey(Layers.Default, -50), new Look(color));
    }

    private void Fill(Vector2 center, float size, Color color) => Fill(center, new Vector2(size), color);

    private void Fill(Vector2 center, Vector2 size, Color color) =>
        _renderer.Draw(null, Rect.Around(center, size), new Rect(0, 0, 1, 1), Matrix3x2.Identity, new SortKey(Layers.Default, -50), new Look(color));
}
