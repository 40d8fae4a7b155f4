using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;
using Kiv.Simulation.Players;

namespace Kiv.Client.Match;

/// <summary>Fades its element while a player, a name, a bubble or an item is behind it.</summary>
[TemplateKind("shy")]
public sealed class ShyPanel : Component, ILateUpdate
{
    // In opacity per second. Players must see at once who comes, so a panel fades faster than it returns.
    private const float FadeSpeed = 10, ReturnSpeed = 3;

    private BoardBehindPanels? _board;

    /// <summary>The opacity of the element while something is behind it. It must stay readable.</summary>
    [Authored("alpha")]
    public float Faded = 0.55f;

    public void LateUpdate()
    {
        if (!_board.IsAlive())
            _board = KivUIs.Instance.Object.Get<BoardBehindPanels>();
        var wanted = _board.IsAlive() && _board.IsCoveredBy(Object.Get<UiRect>()!) ? Faded : 1;
        var (fade, delta) = (Object.GetOrAdd<Fade>(), Host.Clock.UnscaledDelta);
        fade.Alpha += Math.Clamp(wanted - fade.Alpha, -FadeSpeed * delta, ReturnSpeed * delta);
    }
}

/// <summary>
/// Finds out which panels cover something on the board. It is attached to the root of the interface as long as there is a board.
/// </summary>
public abstract class BoardBehindPanels : Component, IUpdate
{
    private readonly List<(Vector2 Place, float Radius)> _things = [];
    private readonly Vector3[] _corners = new Vector3[4];

    /// <summary>The areas of the panels to which a lesson points now. These panels stay fully visible.</summary>
    public List<Func<Rect?>> Explained { get; } = [];

    public void Update()
    {
        _things.Clear();
        Collect();
    }

    /// <summary>Whether the panel covers something on the board.</summary>
    public bool IsCoveredBy(UiRect panel)
    {
        panel.GetWorldCorners(_corners);
        var low = Vector3.Min(_corners[0], _corners[2]).AsVector2();
        var high = Vector3.Max(_corners[0], _corners[2]).AsVector2();
        var middle = (low + high) / 2;
        foreach (var area in Explained)
            if (area()?.Contains(middle) == true)
                return false;
        if (IsOnFrame(middle))
            return false;
        foreach (var (place, radius) in _things)
            if (Vector2.Distance(Vector2.Clamp(place, low, high), place) < radius)
                return true;
        return false;
    }

    /// <summary>Whether a frame around the board is behind this point of the canvas.</summary>
    protected virtual bool IsOnFrame(Vector2 place) => false;

    /// <summary>Adds all things on the board that the panels must not hide.</summary>
    protected abstract void Collect();

    protected void Add(Camera camera, Vector2 place, float radius) =>
        _things.Add((InputHelper.ToCanvas(camera.ToPixels(place)), radius * Host.Screen.CanvasSize.Y / camera.Size.Y));
}

/// <summary>The players, bubbles and items of a match.</summary>
public sealed class MatchBehindPanels : BoardBehindPanels
{
    /// <summary>
    /// In cells, around the middle of a player or bubble. It is larger than half a cell, because hair, hats and bubbles around trapped
    /// players extend beyond the cell.
    /// </summary>
    private const float Radius = 0.6f;

    /// <summary>Around each end of a name.</summary>
    private const float NameRadius = 0.2f;
    private const float ItemRadius = 0.4f;

    private static readonly Vector2 Head = new(0, 0.55f);

    /// <summary>The arrow above the user's own player, with which they find themselves.</summary>
    private static readonly Vector2 Arrow = new(0, 1.2f);

    public MatchView View { get; set; } = null!;

    protected override bool IsOnFrame(Vector2 place) =>
        View.Camera is { IsFramed: true, Camera: var camera }
        && !View.Camera.Window.Contains(camera.Area.Center + place * camera.Height / Host.Screen.CanvasSize.Y);

    protected override void Collect()
    {
        // After the match, the panels matter more than the board.
        if (View.Sight.IsOver)
            return;
        var camera = View.Camera.Camera;
        // Hidden players, and rivals who look like a block, are left out. Otherwise a fading panel would reveal them.
        for (var i = 0; i < View.Players.All.Count; i++)
            if (View.Players.All[i] is { IsVisible: true, Player.State: not Player.PlayerDeadState } player
                && (player.Disguise == null || !View.IsRival(player.Player)))
            {
                Add(camera, player.Motion.Position, Radius);
                Add(camera, player.Motion.Position + Head, Radius);
                if (player.IsWatched)
                    Add(camera, player.Motion.Position + Arrow, Radius);
                else if (!player.Sign.IsShown)
                    continue;
                var halfName = new Vector2(player.Sign.Name.Width / 2, 0);
                Add(camera, player.Head + halfName, NameRadius);
                Add(camera, player.Head - halfName, NameRadius);
            }
        foreach (var item in View.Items.Lying)
            Add(camera, item.Coordinate.Center, ItemRadius);
        foreach (var bubble in View.Core.GetAllBubbles())
            if (View.Bubbles.Shows(bubble))
                Add(camera, bubble.Coordinate.Center, Radius);
        foreach (var (tip, _) in View.Guides.Arrows)
            Add(camera, tip, Radius);
    }
}
