using System.Collections;
using System.Numerics;
using Kiv.Client.Match;
using R3;

namespace Kiv.Client.Tutorials;

public enum EFocusingShape { kNone, kCircle, kRect, kCircleNoHighlighted, kRectNoHighlighted }

/// <summary>How something is lit and explained.</summary>
public sealed record FocusOptions
{
    /// <summary>Without one, controls get a rectangle and places of the board a circle.</summary>
    public EFocusingShape? Shape { get; init; }

    /// <summary>How much larger the hole is than the control, or than a good cell of the board.</summary>
    public float Scale { get; init; } = 1;

    public EHelpBoxPosition BoxPosition { get; init; }

    /// <summary>Moves the box from where it would stand.</summary>
    public Vector2 BoxOffset { get; init; }

    /// <summary>Moves the box to the right, in halves of its width.</summary>
    public float BoxShift { get; init; }

    /// <summary>Asks the player to go on, after a moment.</summary>
    public bool WithTouchMsg { get; init; } = true;

    /// <summary>Seconds before the prompt to continue appears; overrides the default delay.</summary>
    public float? TouchMsgDelay { get; init; }

    public bool WithSound { get; init; } = true;

    /// <summary>Whether a voice goes with the text.</summary>
    public bool IsSpoken { get; init; }
}

// The spotlight. Each focus lasts until its result is disposed; there is one help box for all.
public sealed partial class TutorialController_UI
{
    private const float BoardHole = 100, PromptOnBoard = 0.7f, PromptOnScreen = 1;

    /// <summary>Keeps a focus until the player clicks or presses a key, which works as soon as the text asks for it.</summary>
    public IEnumerator Explain(IDisposable focus)
    {
        using var shown = focus;
        yield return While(() => double.IsFinite(_layer.PromptAt) && _layer.Host.Clock.UnscaledTime < _layer.PromptAt);
        yield return WaitForTouchUp();
    }

    /// <param name="tag">Or a name. Without such an element the text stands alone.</param>
    public IDisposable FocusToUI(string tag, string? messageKey, FocusOptions? options = null)
    {
        var (area, scale) = (Follow(tag), options?.Scale ?? 1);
        return Focus(() => area() is { } own ? Rect.Around(own.Center, own.Size * scale) : null, messageKey, options, EFocusingShape.kRect, PromptOnScreen);
    }

    public IDisposable FocusToGameView(MatchView view, Vector2 position, string? messageKey, FocusOptions? options = null) => Focus(
        () => Rect.Around(view.ToCanvas(position), new Vector2(BoardHole * (options?.Scale ?? 1))), messageKey, options, EFocusingShape.kCircle, PromptOnBoard);

    /// <summary>Adds spotlight holes to another focus: one for each element with the tag.</summary>
    public IDisposable AddFocusOnlyToUI(string tag, EFocusingShape shape = EFocusingShape.kCircle) => new CompositeDisposable(
        [.. Screens.FindAll<UITag>().Where(one => one.Tag == tag).Select(one => CutHole(() => GuideMark.AreaOf(one.Object), shape))]);

    /// <summary>Dims all but the elements with these names. Nothing can be clicked meanwhile.</summary>
    public IDisposable HighlightUI(params IEnumerable<string> uiNames)
    {
        BlockTouch();
        _layer.Dark.Object.ActiveSelf = true;
        var lit = uiNames.Select(Find).OfType<SceneObject>().Select(found => CutHole(() => GuideMark.AreaOf(found), EFocusingShape.kRectNoHighlighted));
        return new CompositeDisposable([.. lit, Disposable.Create(() =>
        {
            UnblockTouch();
            _layer.Dark.Object.ActiveSelf = _layer.Dark.Lit.Count > 0;
        })]);
    }

    public IEnumerator HighlightUI(float seconds, params IEnumerable<string> uiNames)
    {
        using var lit = HighlightUI(uiNames);
        yield return Wait.Seconds(seconds);
    }

    /// <summary>A text above a control, with an arrow to it. Nothing is dimmed.</summary>
    /// <param name="offsetWidth">Moves the box to the right, by a share of its half width up to the whole.</param>
    public IDisposable ShowHelpTextWithTail(string messageKey, string tag, float offsetWidth = 0) => Find(tag) == null ? Disposable.Empty
        : FocusToUI(tag, messageKey, new()
        {
            Shape = EFocusingShape.kNone, BoxPosition = EHelpBoxPosition.kTop, BoxShift = Math.Clamp(offsetWidth, -1, 1),
            WithTouchMsg = false, WithSound = false,
        });

    /// <summary>A text alone; nothing can be clicked meanwhile.</summary>
    public IDisposable ShowHelpText(string messageKey, FocusOptions? options = null)
    {
        BlockTouch();
        return Disposable.Combine(Disposable.Create(UnblockTouch),
            Focus(static () => null, messageKey, options ?? new() { WithSound = false }, EFocusingShape.kNone, PromptOnBoard));
    }

    /// <summary>Tells how to go on, once so many seconds have passed.</summary>
    private void PromptAfter(double seconds)
    {
        _layer.PromptText.Text = TutorialKeys.Text("TUTORIAL:MSG_TOUCH_TO_CONTINUE");
        _layer.PromptAt = _layer.Host.Clock.UnscaledTime + seconds;
    }

    private IDisposable Focus(Func<Rect?> area, string? messageKey, FocusOptions? options, EFocusingShape usual, float promptDelay)
    {
        options ??= new();
        var (shape, screen) = (options.Shape ?? usual, _layer.Host.Screen);
        if (options.WithSound)
            SoundClipController.Instance.PlayFXClip("btn_positive");
        var hole = shape == EFocusingShape.kNone ? Disposable.Empty : CutHole(area, shape);
        var voice = options.IsSpoken && messageKey != null ? TutorialVoice.Speak(messageKey) : Disposable.Empty;
        _layer.HelpText.Text = messageKey == null ? "" : TutorialKeys.Text(messageKey);
        _layer.PlaceHelp = messageKey == null ? null : Place;
        PromptAfter(options.WithTouchMsg ? options.TouchMsgDelay ?? promptDelay : double.PositiveInfinity);
        return Disposable.Create(() =>
        {
            voice.Dispose();
            hole.Dispose();
            (_layer.PlaceHelp, _layer.PromptAt) = (null, double.PositiveInfinity);
        });

        HelpBoxPlace Place(Vector2 box)
        {
            var place = area() is { } lit
                ? HelpBoxPlace.Beside(HoleFor(lit, shape), box, screen.CanvasSize, options.BoxPosition, options.BoxShift)
                : HelpBoxPlace.Alone(screen.CanvasSize);
            return place with { Box = place.Box + options.BoxOffset };
        }
    }

    private static bool IsRound(EFocusingShape shape) => shape is EFocusingShape.kCircle or EFocusingShape.kCircleNoHighlighted;

    private static Rect HoleFor(Rect lit, EFocusingShape shape) =>
        (IsRound(shape) ? Rect.Around(lit.Center, new Vector2(MathF.Max(lit.Width, lit.Height))) : lit).Grow(10);

    private IDisposable CutHole(Func<Rect?> area, EFocusingShape shape)
    {
        var hole = GuideMark.Create(IsRound(shape) ? "circle" : "rect", _layer.Holes, () => area() is { } lit ? HoleFor(lit, shape) : null);
        hole.Object.FindName("Ring", includeInactive: true)!.ActiveSelf = shape is EFocusingShape.kCircle or EFocusingShape.kRect;
        // A hole inside another hole needs no rounded corners, since nothing around it is dimmed.
        if (area() is { } place && _layer.Dark.Lit.Exists(other => GuideMark.AreaOf(other.Object)?.Contains(place.Center) == true))
            hole.Object.FindName("Corners", includeInactive: true)!.ActiveSelf = false;
        _layer.Dark.Lit.Add(hole.Rect);
        _layer.Dark.Object.ActiveSelf = true;
        return Disposable.Create(() =>
        {
            hole.Dispose();
            _layer.Dark.Lit.Remove(hole.Rect);
            _layer.Dark.Object.ActiveSelf = _layer.Dark.Lit.Count > 0;
        });
    }
}
