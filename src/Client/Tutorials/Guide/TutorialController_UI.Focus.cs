using System.Collections;
using System.Numerics;
using Kiv.Client.Match;
using R3;

namespace Kiv.Client.Tutorials;

public enum EFocusingShape { kNone, kCircle, kRect, kCircleNoHighlighted, kRectNoHighlighted }

/// <summary>Options for highlighting and explaining a part of the screen.</summary>
public sealed record FocusOptions
{
    /// <summary>
    /// The shape of the hole in the dark area. If it is null, controls get a rectangle and places on the board get a circle.
    /// </summary>
    public EFocusingShape? Shape { get; init; }

    /// <summary>The size of the hole. 1 fits the control, or a bit more than one cell of the board.</summary>
    public float Scale { get; init; } = 1;

    public EHelpBoxPosition BoxPosition { get; init; }

    /// <summary>Moves the help box away from its usual position.</summary>
    public Vector2 BoxOffset { get; init; }

    /// <summary>Moves the help box to the right. 1 is half of its width.</summary>
    public float BoxShift { get; init; }

    /// <summary>If a help box to the left of its target would cover this area, it goes above or below it.</summary>
    public Rect? KeepsFree { get; init; }

    /// <summary>The number that the text names, if it has a place for one.</summary>
    public int Number { get; init; }

    /// <summary>Whether a text asks the player to continue after a moment.</summary>
    public bool WithTouchMsg { get; init; } = true;

    /// <summary>The seconds until the text that asks the player to continue. Null for the usual delay.</summary>
    public float? TouchMsgDelay { get; init; }

    public bool WithSound { get; init; } = true;

    /// <summary>Whether a voice reads the text.</summary>
    public bool IsSpoken { get; init; }
}

// Highlights parts of the screen. Each highlight lasts until the returned object is disposed. They all share one help box.
public sealed partial class TutorialController_UI
{
    private const float BoardHole = 100, PromptOnBoard = 0.7f, PromptOnScreen = 1, SecondsOfCalm = 0.8f, LongestCalm = 3, BesideSkip = 8;

    /// <summary>
    /// Shows an explanation until the player clicks or presses a key with which they don't walk. Presses count after a second. An earlier press
    /// was meant for something else, unless the text that asks the player to continue was already there.
    /// </summary>
    public IEnumerator Explain(IDisposable focus)
    {
        using var shown = focus;
        var clock = _layer.Host.Clock;
        var start = clock.UnscaledTime;
        var calm = start + PromptOnScreen;
        while (clock.UnscaledTime < calm)
        {
            yield return null;
            if (clock.UnscaledTime >= _layer.PromptAt || !TutorialKeys.WasClicked && !TutorialKeys.WasConfirmed)
                continue;
            // A player who is still pressing the keys of the match sees the explanation first, but never has to wait for long.
            calm = Math.Min(clock.UnscaledTime + SecondsOfCalm, start + LongestCalm);
            PromptAfter(Math.Max(calm, _layer.PromptAt) - clock.UnscaledTime);
        }
        yield return WaitForTouchUp();
    }

    /// <param name="tag">The tag or the name of the control. If there is no such control, the text is shown without a highlight.</param>
    public IDisposable FocusToUI(string tag, string? messageKey, FocusOptions? options = null)
    {
        var (area, scale) = (Follow(tag), options?.Scale ?? 1);
        var focus = Focus(() => area() is { } own ? Rect.Around(own.Center, own.Size * scale) : null, messageKey, options, EFocusingShape.kRect,
            PromptOnScreen);
        if (KivUIs.Instance.Object.Get<BoardBehindPanels>() is not { } panels)
            return focus;
        panels.Explained.Add(area);
        return Disposable.Combine(focus, Disposable.Create(() => panels.Explained.Remove(area)));
    }

    public IDisposable FocusToGameView(MatchView view, Vector2 position, string? messageKey, FocusOptions? options = null) => Focus(
        () => Rect.Around(view.ToCanvas(position), new Vector2(BoardHole * (options?.Scale ?? 1))), messageKey, options, EFocusingShape.kCircle, PromptOnBoard);

    /// <summary>Adds a hole to an existing highlight for each element with this tag.</summary>
    public IDisposable AddFocusOnlyToUI(string tag, EFocusingShape shape = EFocusingShape.kCircle) => new CompositeDisposable(
        [.. Screens.FindAll<UITag>().Where(one => one.Tag == tag).Select(one => CutHole(() => GuideMark.AreaOf(one.Object), shape))]);

    /// <summary>
    /// Darkens everything except the elements with these names. Nothing can be clicked until the returned object is disposed.
    /// </summary>
    public IDisposable HighlightUI(params IEnumerable<string> uiNames)
    {
        BlockTouch();
        Lock(DefaultBlockerAlpha);
        List<GuideMark> lit = [.. uiNames.Select(Find).OfType<SceneObject>()
            .Select(found => GuideMark.Create("target", _layer.Marks, () => GuideMark.AreaOf(found)))];
        _layer.Locker.Lit.AddRange(lit.Select(static mark => mark.Rect));
        return Disposable.Create(() =>
        {
            UnblockTouch();
            UnlockAllUIs();
            _layer.Locker.Lit.RemoveAll(rect => lit.Exists(mark => mark.Rect == rect));
            lit.ForEach(static mark => mark.Dispose());
        });
    }

    public IEnumerator HighlightUI(float seconds, params IEnumerable<string> uiNames)
    {
        using var lit = HighlightUI(uiNames);
        yield return Wait.Seconds(seconds);
    }

    /// <summary>Shows a text above a control with an arrow to the control. Nothing is darkened.</summary>
    /// <param name="offsetWidth">Moves the box to the right by a fraction of half its width, from -1 to 1.</param>
    public IDisposable ShowHelpTextWithTail(string messageKey, string tag, float offsetWidth = 0) => Find(tag) == null ? Disposable.Empty
        : FocusToUI(tag, messageKey, new()
        {
            Shape = EFocusingShape.kNone, BoxPosition = EHelpBoxPosition.kTop, BoxShift = Math.Clamp(offsetWidth, -1, 1),
            WithTouchMsg = false, WithSound = false,
        });

    /// <summary>Shows a text without a target. Nothing can be clicked until the returned object is disposed.</summary>
    public IDisposable ShowHelpText(string messageKey, FocusOptions? options = null)
    {
        BlockTouch();
        return Disposable.Combine(Disposable.Create(UnblockTouch),
            Focus(static () => null, messageKey, options ?? new() { WithSound = false }, EFocusingShape.kNone, PromptOnBoard));
    }

    /// <summary>After this time, shows a text that asks the player to continue.</summary>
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
        _layer.HelpText.Text = messageKey == null ? "" : TutorialKeys.Text(messageKey, options.Number);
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
            var place = At(options.BoxPosition);
            if (options.KeepsFree is { } kept && Rect.Around(place.Box, box).Overlaps(kept))
                place = At(kept.Center.Y > place.Box.Y ? EHelpBoxPosition.kLeftBottom : EHelpBoxPosition.kLeftTop);
            var middle = place.Box + options.BoxOffset;
            // The box goes to the left of the button that skips the lesson.
            if (GuideMark.AreaOf(Find($"{UISlotType.kGuide_GuideTextbox}/Skip")) is { } skip && Rect.Around(middle, box).Overlaps(skip))
                middle.X = skip.Left - BesideSkip - box.X / 2;
            return place with { Box = middle };

            HelpBoxPlace At(EHelpBoxPosition side) => area() is { } lit
                ? HelpBoxPlace.Beside(HoleFor(lit, shape), box, screen.CanvasSize, side, options.BoxShift) : HelpBoxPlace.Alone(screen.CanvasSize);
        }
    }

    private static bool IsRound(EFocusingShape shape) => shape is EFocusingShape.kCircle or EFocusingShape.kCircleNoHighlighted;

    private static Rect HoleFor(Rect lit, EFocusingShape shape) =>
        (IsRound(shape) ? Rect.Around(lit.Center, new Vector2(MathF.Max(lit.Width, lit.Height))) : lit).Grow(10);

    private IDisposable CutHole(Func<Rect?> area, EFocusingShape shape)
    {
        var hole = GuideMark.Create(IsRound(shape) ? "circle" : "rect", _layer.Holes, () => area() is { } lit ? HoleFor(lit, shape) : null);
        hole.Object.FindName("Ring", includeInactive: true)!.ActiveSelf = shape is EFocusingShape.kCircle or EFocusingShape.kRect;
        // If the hole is inside another hole, its corners aren't drawn, because the area around it is bright as well.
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
