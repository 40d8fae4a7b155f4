/*
 * Draws tiles, their objects, recent bursts and players as colored shapes straight from the state
 * of the match. Create ties the view to a core and listens for bursts, whose times OnBurst notes
 * by cell. Draw reads everything else from the core at each call and builds it from Frame and
 * Fill, and destroying the view ends the listening.
 */
using System.Numerics;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Simulation.Board;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Events;
using Kiv.Simulation.World;

namespace Kiv.Client.Hud;

/// <summary>For developers: the board as the rules see it, drawn over its picture. Nobody in the game makes one.</summary>
public sealed class GameGizmosView : Renderer
{
    private const float BURST_LAST_DURATION = 0.3f, Line = 0.03f;

    /// <summary>
    /// The time of the latest burst in each cell. A new burst overwrites it, and Draw passes over
    /// times that are too old.
    /// </summary>
    private readonly Dictionary<StCellCoord, float> _bursts = [];
    private GameCore _core = null!;
    private IDisposable? _callback;
    /// <summary>
    /// Set at the start of Draw for the helpers below, which may be called only from there.
    /// </summary>
    private Renderer2D _renderer = null!;

    public static GameGizmosView Create(GameCore core)
    {
        ArgumentNullException.ThrowIfNull(core);
        var view = new SceneObject("Gizmos").Add<GameGizmosView>();
        view._core = core;
        view._callback = core.Events.RegisterEventCallback<InvokeBurstEventData>(view.OnBurst);
        return view;
    }

    public override void Draw(Renderer2D renderer)
    {
        _renderer = renderer;
        foreach (var tile in _core.AllTiles)
            DrawTile(tile);
        // A burst at 10.0 stays visible until just before 10.3 in match time, so it stands still
        // while that time does.
        foreach (var (cell, time) in _bursts)
            if (_core.CurrentTime < time + BURST_LAST_DURATION)
                Fill(cell.Center, 1, new Color(1, 0, 1, 0.4f));
        foreach (var player in _core.Players)
        {
            // The frame is as large as the collider; white means that the player can be moved,
            // magenta that not. The dot marks the exact position.
            Frame(player.Position, player.AdvanceColliderSize, player.CanBeMoved ? Color.White : new Color(1, 0, 1));
            Fill(player.Position, 0.05f, new Color(1, 0, 1));
        }
    }

    protected override void OnDestroy() => _callback?.Dispose();

    private void OnBurst(InvokeBurstEventData data)
    {
        // Blocked cells are left out.
        foreach (var burst in data.BurstList)
            if (burst.BurstType != EBurst.kBlocked)
                _bursts[burst.Coordinate] = _core.CurrentTime;
    }

    private void DrawTile(Tile tile)
    {
        var center = tile.Coordinate.Center;
        Frame(center, 1, new Color(1, 1, 1, 0.4f));
        if (tile.IsStarting)
            Fill(center, 0.96f, new Color(0, 1, 0, 0.3f));
        foreach (var tileObject in tile.ObjectCaches)
        {
            // Bubbles are filled in red; other objects get a frame, green if they can be passed
            // and blue if not. The translucent blue on top marks what can move, bubbles included.
            if (tileObject is Bubble)
                Fill(center, 0.6f, new Color(1, 0, 0, 0.6f));
            else
                Frame(center, 0.8f, tileObject.CanPass ? new Color(0, 1, 0) : new Color(0, 0, 1));
            if (tileObject.CanMove)
                Fill(center, 0.7f, new Color(0, 0, 1, 0.4f));
        }
        // Judges the tile as a whole, while the frames above judge its objects one by one.
        if (!tile.CanPass)
            Fill(center, 0.2f, new Color(1, 0, 0, 0.5f));
    }

    private void Frame(Vector2 center, float size, Color color)
    {
        // Four thin bars centered on the edges: size 1 puts them 0.5 from the center, and half of
        // their 0.03 lies outside.
        var half = size / 2;
        Fill(center + new Vector2(0, half), new Vector2(size, Line), color);
        Fill(center - new Vector2(0, half), new Vector2(size, Line), color);
        Fill(center + new Vector2(half, 0), new Vector2(Line, size), color);
        Fill(center - new Vector2(half, 0), new Vector2(Line, size), color);
    }

    private void Fill(Vector2 center, float size, Color color) => Fill(center, new Vector2(size), color);

    /// <summary>
    /// Draws without a picture, so only the color shows.
    /// </summary>
    private void Fill(Vector2 center, Vector2 size, Color color) =>
        _renderer.Draw(null, Rect.Around(center, size), new Rect(0, 0, 1, 1), Matrix3x2.Identity, new SortKey(Layers.Default, -50), new Look(color));
}
