using System.Numerics;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

public enum AppearanceKind
{
    /// <summary>Grows slightly beyond its full size and then shrinks back to it.</summary>
    Window,

    /// <summary>Slides in from the right.</summary>
    Toast,

    /// <summary>Moves up into its place. Several cards follow one after another.</summary>
    Card,
}

/// <summary>Animates an element when it appears.</summary>
[TemplateKind("appear")]
public sealed class Appearance : Component, ILateUpdate
{
    private const float FadeOnly = 0.1f;
    private const float CardDelay = 0.02f;
    private const int MostDelayed = 8;

    private float _time;

    /// <summary>For players who have turned animations off. All elements then only fade in.</summary>
    public static bool IsReduced { get; set; }

    [Authored]
    public AppearanceKind Kind { get; set; }

    /// <summary>The time in seconds before the element appears, for example while something else is shown in its place.</summary>
    [Authored]
    public float Delay { get; set; }

    private float Length => IsReduced ? FadeOnly : Kind == AppearanceKind.Toast ? 0.22f : 0.18f;

    public void LateUpdate()
    {
        if (_time >= Length)
            return;
        _time += Host.Clock.UnscaledDelta;
        Show(Math.Clamp(_time / Length, 0, 1));
    }

    protected override void OnEnable()
    {
        _time = Kind == AppearanceKind.Card ? -CardDelay * Math.Min(Object.SiblingIndex, MostDelayed) : -Delay;
        Show(0);
    }

    protected override void OnDisable() => Show(1);

    private void Show(float progress)
    {
        Object.GetOrAdd<Fade>().Alpha = Math.Min(1, progress * 2);
        if (IsReduced && progress < 1)
            return;
        var rest = 1 - JOVEasing.CubicOut(progress, 0, 1, 1);
        if (Kind == AppearanceKind.Window)
        {
            // Grows from 92 to 102 percent, and then shrinks to 100.
            Transform.Scale = new Vector3(progress < 0.6f ? float.Lerp(0.92f, 1.02f, progress / 0.6f) : float.Lerp(1.02f, 1, (progress - 0.6f) / 0.4f));
            return;
        }
        Object.Get<UiRect>()?.Shift = Kind == AppearanceKind.Toast ? new Vector2(400 * rest, 0) : new Vector2(0, -24 * rest);
    }
}

/// <summary>The knob of a switch. It slides to the other side and stretches on its way.</summary>
[TemplateKind("knob")]
public sealed class ToggleKnob : Component, ILateUpdate
{
    private const float Time = 0.12f;

    private JOVToggle? _toggle;
    private float _place = -1;

    public void LateUpdate()
    {
        _toggle ??= Object.FindAbove<JOVToggle>();
        var target = _toggle is { IsOn: true } ? 1 : 0;
        if (_place == target)
            return;
        var step = Host.Clock.UnscaledDelta / Time;
        _place = _place < 0 || Appearance.IsReduced ? target
            : _place < target ? Math.Min(target, _place + step) : Math.Max(target, _place - step);
        var rect = Object.Get<UiRect>()!;
        rect.AnchorMin = rect.AnchorMin with { X = _place };
        rect.AnchorMax = rect.AnchorMax with { X = _place };
        rect.Pivot = rect.Pivot with { X = _place };
        Transform.Scale = new Vector3(1 + 0.15f * MathF.Sin(MathF.PI * _place), 1, 1);
    }

    protected override void OnEnable() => _place = -1;
}
