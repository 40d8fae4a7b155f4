using System.Numerics;
using Kiv.Client.Util;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Simulation.Movement;

namespace Kiv.Client.Input;

/// <summary>
/// A stick on the screen for one finger. It appears where the finger comes down, within reach of its home corner, and may
/// follow it. All lengths are parts of the view's width, so it keeps its size in hand when the window changes.
/// </summary>
public sealed class PadJoystick(Host host)
{
    private const float Reach = 0.32f, Roam = 0.24f, Free = 0.16f, Radius = 0.08f, DeadPart = 0.1f;

    private static readonly Vector2 Home = new(0.12f, 0.17f);

    private int? _finger;

    /// <summary>Middles of the ring and of the thumb in pixels of the window.</summary>
    public Vector2 Frame { get; private set; }
    public Vector2 Thumb { get; private set; }

    public float? Angle { get; private set; }
    public bool IsHeld => _finger != null;
    public float FrameRadius => Radius * Width;

    private static DevicePreferences.EJoyStickType Type => DevicePreferences.Instance.InterfaceJoyStickType;
    private float Width => host.Screen.View.Width;

    private Vector2 Anchor
    {
        get
        {
            var view = host.Screen.View;
            var x = DevicePreferences.Instance.InterfaceHandedType == DevicePreferences.EHandedType.kLeftHanded ? 1 - Home.X : Home.X;
            return new Vector2(view.X + x * view.Width, view.Y + Home.Y * view.Height);
        }
    }

    /// <summary>Once a frame. Fingers that lie on a button belong to the button.</summary>
    public void Update(Func<Touch, bool> isTaken)
    {
        foreach (var touch in host.Input.Touches)
        {
            var isOver = touch.Phase is TouchPhase.Ended or TouchPhase.Canceled;
            if (touch.Finger == _finger)
            {
                if (isOver)
                    Release();
                else
                    Move(touch.Position);
                return;
            }
            if (_finger != null || isOver || touch.Finger == 0 || isTaken(touch) || Vector2.Distance(touch.Position, Anchor) >= Reach * Width)
                continue;
            _finger = touch.Finger;
            Frame = GetFirstFrame(touch.Position);
            Move(touch.Position);
            return;
        }
        if (_finger != null)
            Release();
    }

    public void Release()
    {
        (_finger, Angle) = (null, null);
        if (Type != DevicePreferences.EJoyStickType.kPad2)
            Frame = Anchor;
        Thumb = Frame;
    }

    private Vector2 GetFirstFrame(Vector2 finger)
    {
        if (Type == DevicePreferences.EJoyStickType.kPad1)
            return Anchor;
        var way = finger - Anchor;
        var length = way.Length();
        if (length < Free * Width)
        {
            // It stays whole within the view.
            var corner = new Vector2(host.Screen.View.X, host.Screen.View.Y) + new Vector2(FrameRadius);
            return Vector2.Max(finger, corner);
        }
        return Anchor + way / length * Math.Clamp(length - FrameRadius, Free * Width, Roam * Width);
    }

    private void Move(Vector2 finger)
    {
        var way = finger - Frame;
        var beyond = way.Length() - FrameRadius;
        if (beyond > 0 && Type == DevicePreferences.EJoyStickType.kPad0)
        {
            var moved = Frame + Vector2.Normalize(way) * beyond - Anchor;
            Frame = Anchor + (moved.Length() > Roam * Width ? Vector2.Normalize(moved) * Roam * Width : moved);
            way = finger - Frame;
        }
        if (way.Length() > FrameRadius)
            way = Vector2.Normalize(way) * FrameRadius;
        Thumb = Frame + way;
        Angle = way.Length() > FrameRadius * DeadPart ? StFacingAngle.FromVector2(way).ToAngle() : null;
    }
}
