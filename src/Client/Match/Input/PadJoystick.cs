using System.Numerics;
using Kiv.Engine.Input;
using Kiv.Simulation.Movement;

namespace Kiv.Client.Match;

/// <summary>The shape of the stick on the screen. All sizes are fractions, so the stick scales with the window.</summary>
/// <param name="AnchorPoint">The centre of the stick's home position for a right-handed user, as a fraction of the view.</param>
/// <param name="Scale">The reach: the distance from the home position within which a touch controls the stick, as a fraction of the view's
/// width.</param>
/// <param name="Br">How far the ring may move away from its home position, as a fraction of the reach.</param>
/// <param name="Gr">If the finger touches nearer to the home position than this, the ring moves to the finger. A fraction of the
/// reach.</param>
/// <param name="Cr">The radius of the ring, as a fraction of the reach.</param>
/// <param name="Hr">The radius of the middle area that gives no direction, as a fraction of the ring's radius.</param>
public sealed record StickDescription(Vector2 AnchorPoint, float Scale, float Br, float Gr, float Cr, float Hr)
{
    public static StickDescription Default { get; } = new(new Vector2(0.12f, 0.17f), Scale: 0.32f, Br: 0.75f, Gr: 0.5f, Cr: 0.25f, Hr: 0.1f);
}

/// <summary>
/// A stick on the screen that is moved with one finger. It appears where the finger touches the screen near the stick's home corner, and
/// may follow the finger. It doesn't appear for users who have chosen to walk by touching the board. All lengths are in pixels of the
/// window.
/// </summary>
public sealed class PadJoystick(Host host)
{
    private const double TapSeconds = 0.3;

    private int? _finger;
    private int? _tapped;
    private double _heldSince;

    public StickDescription Desc { get; set; } = StickDescription.Default;

    /// <summary>Whether the mouse can drag the stick as a finger does.</summary>
    public bool TakesMouse { get; set; } = true;

    /// <summary>The centres of the ring and of the thumb, in pixels of the window.</summary>
    public Vector2 Frame { get; private set; }
    public Vector2 Thumb { get; private set; }

    public float? Angle { get; private set; }
    public bool IsHeld => _finger != null;
    public float Reach => Desc.Scale * host.Screen.View.Width;
    public float FrameRadius => Desc.Cr * Reach;
    public float Roam => Desc.Br * Reach;
    public float Free => Desc.Gr * Reach;

    public Vector2 Anchor
    {
        get
        {
            var view = host.Screen.View;
            var x = DevicePreferences.Instance.InterfaceHandedType == DevicePreferences.EHandedType.kLeftHanded ? 1 - Desc.AnchorPoint.X : Desc.AnchorPoint.X;
            return new Vector2(view.X + x * view.Width, view.Y + Desc.AnchorPoint.Y * view.Height);
        }
    }

    private static bool IsOff => DevicePreferences.Instance.InterfaceControllerType == DevicePreferences.EControllerType.kTouch;

    private static DevicePreferences.EJoyStickType Type => DevicePreferences.Instance.InterfaceJoyStickType;

    /// <summary>
    /// Whether a touch counts as a click on the board. No touch does while the stick is held. A short tap near the stick's home position
    /// counts when it ends.
    /// </summary>
    public bool IsClick(Touch touch) => touch.Finger == _tapped || touch.IsDown && !IsHeld;

    /// <summary>Call this once a frame. The parameter returns true for touches that belong to a button.</summary>
    public void Update(Func<Touch, bool> isTaken)
    {
        _tapped = null;
        foreach (var touch in host.Input.Touches)
        {
            var isOver = touch.Phase is TouchPhase.Ended or TouchPhase.Canceled;
            if (touch.Finger == _finger)
            {
                if (!isOver)
                {
                    Move(touch.Position);
                    return;
                }
                Release();
                if (IsTap(touch))
                    _tapped = touch.Finger;
                return;
            }
            if (IsOff || _finger != null || isOver || touch.Finger == 0 && !TakesMouse || isTaken(touch) || Vector2.Distance(touch.Position, Anchor) >= Reach)
                continue;
            (_finger, _heldSince) = (touch.Finger, host.Clock.UnscaledTime);
            Frame = GetFirstFrame(touch.Position);
            Move(touch.Position);
            return;
        }
        if (_finger != null)
            Release();
    }

    public void Release()
    {
        (_finger, _tapped, Angle) = (null, null, null);
        if (Type != DevicePreferences.EJoyStickType.kPad2)
            Frame = Anchor;
        Thumb = Frame;
    }

    /// <summary>A tap on a stick with a fixed place steers.</summary>
    private bool IsTap(Touch touch) => Type != DevicePreferences.EJoyStickType.kPad1
        && touch.Phase == TouchPhase.Ended && host.Clock.UnscaledTime - _heldSince < TapSeconds
        && Vector2.Distance(touch.Position, touch.StartPosition) < FrameRadius * Desc.Hr;

    private Vector2 GetFirstFrame(Vector2 finger)
    {
        if (Type == DevicePreferences.EJoyStickType.kPad1)
            return Anchor;
        var way = finger - Anchor;
        var length = way.Length();
        if (length < Free)
        {
            // Keeps the whole ring inside the view.
            var (view, edge) = (host.Screen.View, new Vector2(FrameRadius));
            return Vector2.Clamp(finger, new Vector2(view.X, view.Y) + edge, new Vector2(view.X + view.Width, view.Y + view.Height) - edge);
        }
        return Anchor + way / length * Math.Clamp(length - FrameRadius, Free, Roam);
    }

    private void Move(Vector2 finger)
    {
        var way = finger - Frame;
        var beyond = way.Length() - FrameRadius;
        if (beyond > 0 && Type == DevicePreferences.EJoyStickType.kPad0)
        {
            var moved = Frame + Vector2.Normalize(way) * beyond - Anchor;
            Frame = Anchor + (moved.Length() > Roam ? Vector2.Normalize(moved) * Roam : moved);
            way = finger - Frame;
        }
        if (way.Length() > FrameRadius)
            way = Vector2.Normalize(way) * FrameRadius;
        Thumb = Frame + way;
        Angle = way.Length() > FrameRadius * Desc.Hr ? StFacingAngle.FromVector2(way).ToAngle() : null;
    }
}
