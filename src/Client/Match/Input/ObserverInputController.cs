using System.Numerics;
using Kiv.Engine.Input;

namespace Kiv.Client.Match;

/// <summary>
/// Lets a user who only watches move and zoom the view. One finger or the mouse drags the board, and it keeps gliding after a quick swipe.
/// Two fingers or the mouse wheel zoom.
/// </summary>
public sealed class ObserverInputController(Host host, MatchView view)
{
    private const double FlickTime = 0.3, HoldTime = 1;

    /// <summary>How much farther than the finger the board moves after a quick swipe.</summary>
    private const float GlideShare = 0.2f;

    /// <summary>How many cells one step of the mouse wheel adds to half the height of the view.</summary>
    private const float WheelStep = 0.5f;

    private int? _finger;
    private bool _isDragging;
    private Vector2 _start, _last;
    private double _pressedAt;

    /// <summary>The distance between two fingers in pixels.</summary>
    private float? _apart;

    public bool PanningEnabled { get; set; } = true;

    /// <summary>Call this once a frame while the user watches.</summary>
    public void Update()
    {
        if (!PanningEnabled)
            return;
        Zoom();
        foreach (var touch in host.Input.Touches)
        {
            if (_finger != null && touch.Finger != _finger)
                continue;
            Follow(touch);
            return;
        }
        Clear();
    }

    /// <summary>Ends the current drag, for example when the user switches to another player.</summary>
    public void Clear() => (_finger, _isDragging) = (null, false);

    private void Zoom()
    {
        var steps = host.Input.Events.OfType<WheelEvent>().Sum(static wheel => wheel.Steps.Y);
        if (steps != 0 && !InputHelper.IsPointerOverUIObject(host.Input.PointerPosition))
            view.Camera.Steer(default, -steps * WheelStep);
        float? apart = host.Input.Touches is [var one, var other, ..] ? Vector2.Distance(one.Position, other.Position) : null;
        if (_apart - apart is { } closer and not 0)
            view.Camera.Steer(default, closer / 2 * view.Camera.Camera.Height / host.Screen.Height);
        _apart = apart;
    }

    private void Follow(Touch touch)
    {
        var now = host.Clock.UnscaledTime;
        if (touch.Phase == TouchPhase.Began)
        {
            _finger = touch.Finger;
            _isDragging = !InputHelper.IsForControl(touch);
            _start = _last = touch.Position;
            _pressedAt = now;
        }
        var isOver = touch.Phase is TouchPhase.Ended or TouchPhase.Canceled;
        if (_isDragging)
            Drag(touch.Position, now - _pressedAt, isOver);
        if (isOver)
            Clear();
    }

    private void Drag(Vector2 position, double elapsed, bool isOver)
    {
        // A long press without movement also counts as steering, so that the view stops following the player.
        view.Camera.IsSteered |= elapsed > HoldTime || position != _last;
        var end = view.Camera.Camera.ToWorld(position);
        var (way, swipe) = (view.Camera.Camera.ToWorld(_last) - end, view.Camera.Camera.ToWorld(_start) - end);
        _last = position;
        // The mouse often rests already in the frame in which its button is released, so the whole swipe counts.
        if (isOver && elapsed < FlickTime && swipe != default)
            view.Camera.Steer(way + GlideShare * swipe, seconds: 1, easing: EJOVEasingType.kExponentalOut);
        else if (way != default)
            view.Camera.Steer(way);
    }
}
