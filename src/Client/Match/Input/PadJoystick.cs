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

    /// <summary>While the ring swings round its home position: from where, to where, and for how many seconds so far.</summary>
    private (Vector2 From, Vector2 To, float Seconds)? _swing;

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

    /// <summary>Whether a click on the board begins in this frame. A tap near the stick begins to count when it ends.</summary>
    public static bool IsNewClick(Touch touch) => touch.IsNew || !touch.IsDown;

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
        (_finger, _tapped, Angle, _swing) = (null, null, null, null);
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
            // Keeps the whole ring inside the view. From the left and the lower edge it slides towards its home position.
            var (view, edge) = (host.Screen.View, new Vector2(FrameRadius));
            var low = new Vector2(view.X, view.Y) + edge;
            if (finger.X < low.X && low.X < Anchor.X)
                finger = Vector2.Lerp(Anchor, finger, (Anchor.X - low.X) / (Anchor.X - finger.X));
            if (finger.Y < low.Y && low.Y < Anchor.Y)
                finger = Vector2.Lerp(Anchor, finger, (Anchor.Y - low.Y) / (Anchor.Y - finger.Y));
            return Vector2.Clamp(finger, low, new Vector2(view.X + view.Width, view.Y + view.Height) - edge);
        }
        return Anchor + way / length * Math.Clamp(length - FrameRadius, Free, Roam);
    }

    private void Move(Vector2 finger)
    {
        Thumb = Frame + Within(finger - Frame, FrameRadius);
        if (Type == DevicePreferences.EJoyStickType.kPad0)
            MoveFrame(finger);
        var way = Thumb - Frame;
        Angle = way.Length() > FrameRadius * Desc.Hr ? AngleOf(way) : null;
    }

    /// <summary>
    /// Lets the ring follow the finger step by step. At the end of its way it swings round its home position, to the side of the finger.
    /// </summary>
    private void MoveFrame(Vector2 finger)
    {
        var way = Thumb - Frame;
        if (_swing is var (from, to, seconds))
        {
            var angle = float.Lerp(AngleOf(from - Anchor), AngleOf(to - Anchor), MathF.Min(seconds, 1));
            var turn = float.DegreesToRadians(AngleOf(Frame - Anchor) - angle);
            _swing = Vector2.Distance(Frame, to) < FrameRadius || way.Length() < FrameRadius ? null : (from, to, seconds + host.Clock.Delta);
            Frame = Anchor + Vector2.Transform(Frame - Anchor, Matrix3x2.CreateRotation(turn));
        }
        else if (way.Length() > FrameRadius - Desc.Hr)
        {
            Frame += Vector2.Normalize(way) * (way.Length() - FrameRadius + Desc.Hr) * 0.5f * Vector2.Distance(finger, Frame);
            if (Vector2.Distance(Frame, Anchor) > Roam)
                _swing = (Frame, Anchor + Vector2.Normalize(Thumb - Anchor) * Roam, 0);
        }
        Frame = Anchor + Within(Frame - Anchor, Roam);
    }

    private static Vector2 Within(Vector2 way, float length) => way.Length() > length ? Vector2.Normalize(way) * length : way;

    private static float AngleOf(Vector2 way) => StFacingAngle.FromVector2(way).ToAngle();
}
