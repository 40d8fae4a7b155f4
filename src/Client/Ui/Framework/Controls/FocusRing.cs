using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>
/// The ring around the control that has the keyboard focus. It glides from one control to the next, but jumps when the screen changes.
/// What sticks out over the edge of the control or of a neighbour, such as a red dot or "New", stays in front of the ring.
/// </summary>
public sealed class FocusRing : Component, ILateUpdate
{
    private const float GlideTime = 0.09f;

    /// <summary>The ring waits this long on a new screen, because the focus may change until the lists are filled.</summary>
    private const float OpeningTime = 0.25f;

    /// <summary>How far the ring reaches beyond the control, in canvas units.</summary>
    private const float RingWidth = 7;

    private const int RingOrder = 10_000_000;
    private const string Preference = "ShowsFocus";

    private readonly List<Canvas> _marks = [];
    private Image _image = null!;
    private SceneObject? _target;
    private Vector2 _position;
    private Vector2 _size;
    private float _glide;
    private bool _hasRaisedMarks;
    private Canvas? _screen;
    private double _shownFrom;
    private bool _isForKeys;

    /// <summary>Creates the ring on its own canvas, in front of all others.</summary>
    public static FocusRing Create(SceneObject canvas)
    {
        var rect = UiRect.Create("FocusRing", canvas);
        rect.Object.Add<Canvas>().SortingOrder = RingOrder;
        return rect.Object.Add<FocusRing>();
    }

    public void LateUpdate()
    {
        var events = EventSystem.Current;
        if (events != null && events.ShowsFocus != _isForKeys)
        {
            Host.Preferences.Set(Preference, (_isForKeys = events.ShowsFocus) ? 1 : 0);
            Host.Preferences.Save();
        }
        var target = events is { ShowsFocus: true } ? events.Selected : null;
        if (target == null || (target.Get<Selectable>()?.FocusRect ?? target.Get<UiRect>()) is not { } rect || FillsView(rect))
        {
            _target = null;
            _image.Enabled = false;
            LowerMarks();
            return;
        }
        if (target != _target)
        {
            // If the last control can still be reached, no new screen has opened, and the player has only moved the focus to another part.
            var hasOpened = _target != null && (!_target.IsAlive() || FocusStop.Of(_target) == null);
            if (FocusStop.GetScreen(target) is var screen && screen != _screen)
                (_screen, _shownFrom) = (screen, Host.Clock.UnscaledTime + (hasOpened ? OpeningTime : 0));
            _glide = _image.Enabled && Host.Clock.UnscaledTime >= _shownFrom ? 0 : 1;
            _target = target;
            _image.Sprite = LoadSprite(target);
            LowerMarks();
        }
        var area = rect.GetWorldArea();
        _image.Enabled = Host.Clock.UnscaledTime >= _shownFrom && !IsBehindWindow(area) && Fade.GetAlphaOf(target) > 0;
        if (!_image.Enabled)
            LowerMarks();
        _glide = Math.Min(1, _glide + Host.Clock.UnscaledDelta / GlideTime);
        if (_image.Enabled && !_hasRaisedMarks)
        {
            _hasRaisedMarks = true;
            var ring = area.Grow(RingWidth);
            RaiseMarks(target, area, ring);
            // The ring also reaches a little over the neighbours.
            foreach (var stop in FocusStop.Collect())
                if (stop.Control?.Rect.GetWorldArea() is { } place && place.Overlaps(ring) && !stop.Object.IsBelow(target) && !target.IsBelow(stop.Object))
                    RaiseMarks(stop.Object, place, ring);
            // A sign can also lie over the control's edge without belonging to it: beside the control, or beside a holder that it fills.
            for (var at = target; at.Parent is { } parent; at = parent)
            {
                foreach (var sign in parent.Children.SkipWhile(child => child != at).Skip(1).ToArray())
                    if (sign.Get<UiRect>()?.GetWorldArea() is { } lying && lying.Overlaps(area) && !IsInside(lying, area)
                        && lying.Width < area.Width && lying.Height < area.Height)
                        Raise(sign);
                // The root of a template keeps the template's size, also in a holder of another size.
                var frame = parent.Get<JOVProxyRoot>() != null ? parent.Parent : parent;
                if (frame?.Get<UiRect>()?.GetWorldArea() is not { } outer || outer.Width > area.Width + 1 || outer.Height > area.Height + 1)
                    break;
            }
        }
        // Moves by a part of the remaining distance in each frame, so that the ring also follows a moving control.
        _position = Vector2.Lerp(_position, area.Center, _glide);
        _size = Vector2.Lerp(_size, area.Size, _glide);
        _image.Rect.SizeDelta = _size;
        _image.Rect.WorldPosition = new Vector3(_position, 0);
    }

    /// <summary>Returns the ring whose corners match the control.</summary>
    public static Sprite? LoadSprite(SceneObject control) =>
        control.Host.Resources.Load<Sprite>($"ui/kit/focus_{control.Get<ControlLook>()?.Cut ?? (control.Get<Slider>() != null ? "round" : "m")}");

    /// <summary>True while a window opens over the control and hasn't taken the focus yet.</summary>
    private bool IsBehindWindow(Rect area) => FocusStop.GetHit(area.Center) is { } hit && FocusStop.GetScreen(hit) != _screen;

    private void RaiseMarks(SceneObject at, Rect control, Rect ring)
    {
        // The rows of a list stick out of it too, but they are no signs.
        if (at.Get<ScrollRect>() != null)
            return;
        foreach (var child in at.Children)
        {
            if (child.Get<UiRect>()?.GetWorldArea() is not { } area || child.Get<Canvas>() is { Enabled: true })
                continue;
            if (IsInside(area, control) || area.Width >= control.Width || area.Height >= control.Height)
                RaiseMarks(child, control, ring);
            else if (area.Overlaps(ring))
                Raise(child);
        }
    }

    private static bool IsInside(Rect area, Rect control) => control.Contains(area.Min) && control.Contains(area.Max);

    private void Raise(SceneObject mark)
    {
        // A control must not come in front of a window that opens over it.
        if (mark.Get<Canvas>() is { Enabled: true } || mark.FindAll<Graphic>(includeInactive: true).Exists(static graphic => graphic.IsHit))
            return;
        var canvas = mark.GetOrAdd<Canvas>();
        (canvas.SortingOrder, canvas.Enabled) = (RingOrder + 1, true);
        _marks.Add(canvas);
    }

    private void LowerMarks()
    {
        _hasRaisedMarks = false;
        foreach (var canvas in _marks)
            if (canvas.IsAlive())
                canvas.Enabled = false;
        _marks.Clear();
    }

    /// <summary>True for controls that cover the whole view, such as "click anywhere". A ring around them would be no help.</summary>
    private bool FillsView(UiRect rect) => rect.Width > 0.95f * Host.Screen.CanvasSize.X && rect.Height > 0.8f * Host.Screen.CanvasSize.Y;

    protected override void OnCreate() => _image = Object.Add<Image>();

    /// <summary>If the player didn't use the mouse last, the ring is there again after a restart.</summary>
    protected override void OnStart() => EventSystem.Current!.ShowsFocus = _isForKeys = Host.Preferences.GetInt(Preference) != 0;
}
