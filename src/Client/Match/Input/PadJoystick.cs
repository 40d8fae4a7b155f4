using System.Numerics;
using Kiv.Engine.Input;
using Kiv.Simulation.Movement;

namespace Kiv.Client.Match;

/// <summary>The shape of the stick on the screen. It is told in parts of the view, so it keeps its size in hand when the window changes.</summary>
/// <param name="AnchorPoint">Its home for a right-handed user.</param>
/// <param name="Scale">How far from home a finger is taken, of the view's width.</param>
/// <param name="Br">How far the ring may move from home, of that reach.</param>
/// <param name="Gr">Within this the ring comes to the finger, of the reach.</param>
/// <param name="Cr">Radius of the ring, of the reach.</param>
/// <param name="Hr">The middle that gives no direction, of the ring.</param>
public sealed record StickDescription(Vector2 AnchorPoint, float Scale, float Br, float Gr, float Cr, float Hr)
{
    public static StickDescription Default { get; } = new(new Vector2(0.12f, 0.17f), Scale: 0.32f, Br: 0.75f, Gr: 0.5f, Cr: 0.25f, Hr: 0.1f);
}

/// <summary>
/// A stick on the screen for one finger. It appears where the finger comes down, within reach of its home corner, and may
/// follow it. Lengths are pixels of the window.
/// </summary>
public sealed class PadJoystick(Host host)
{
    private int? _finger;

    public StickDescription Desc { get; set; } = StickDescription.Default;

    /// <summary>The mouse drags it like a finger.</summary>
    public bool TakesMouse { get; set; } = true;

    /// <summary>Middles of the ring and of the thumb in pixels of the window.</summary>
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

    private static DevicePreferences.EJoyStickType Type => DevicePreferences.Instance.InterfaceJoyStickType;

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
            if (_finger != null || isOver || touch.Finger == 0 && !TakesMouse || isTaken(touch) || Vector2.Distance(touch.Position, Anchor) >= Reach)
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
        if (length < Free)
        {
            // It stays whole within the view.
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
