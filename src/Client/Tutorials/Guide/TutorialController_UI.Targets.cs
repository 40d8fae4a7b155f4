using System.Collections;
using System.Numerics;
using Kiv.Client.Match;
using Kiv.Engine.Ui;
using R3;

namespace Kiv.Client.Tutorials;

/// <summary>How a control is offered to the player.</summary>
public sealed record TargetOptions
{
    /// <summary>Whether the control does its own work when it is clicked; else the script acts in its place.</summary>
    public bool AllowOriginalLogic { get; init; } = true;

    /// <summary>Darkens and locks all else.</summary>
    public bool WithBlocker { get; init; } = true;

    public float BlockerAlpha { get; init; } = TutorialController_UI.DefaultBlockerAlpha;

    /// <summary>Keeps it bright while all else is dark. Without, it can still be used.</summary>
    public bool IsLit { get; init; } = true;

    public bool IsFramed { get; init; } = true;

    /// <summary>Seconds until the mark comes; null for none.</summary>
    public float? ShowArrowAfter { get; init; } = 0;

    /// <summary>An arrow above it in place of the hand.</summary>
    public bool IsArrow { get; init; }

    /// <summary>The point of the control that the hand points to, from (0, 0) at its lower left to (1, 1).</summary>
    public Vector2 ArrowOffset { get; init; } = new(0.5f);

    /// <summary>The only game key that counts as the click; if null, any does.</summary>
    public EGameKeyType? KeyToResolve { get; init; }

    public Action? OnClick { get; init; }
}

// The one control that the player may use, and the waits for it.
public sealed partial class TutorialController_UI
{
    internal const float DefaultBlockerAlpha = 90 / 255f;

    /// <summary>The timeout in seconds for a control to appear.</summary>
    private const float Patience = 10;

    private readonly CompositeDisposable _targets = [];
    private bool _isTargetButtonClicked;
    private EGameKeyType? _keyToResolve;

    private static SceneObject Screens => KivUIs.Instance.UICamera.Object;

    /// <summary>The shown element with that name or tag. In "Shop/Buy" each step lies anywhere below the one before.</summary>
    public static SceneObject? Find(string path) => path.Split('/').Aggregate<string, SceneObject?>(Screens, static (at, name) =>
        at?.FindName(name) ?? at?.FindAll<UITag>().Find(tag => tag.Tag == name)?.Object);

    /// <summary>The row of a list that shows that record, if it is in view.</summary>
    public static SceneObject? GetTargetScrollItem(string scrollViewName, int index) =>
        Find(scrollViewName)?.FindAll<JOVScrollItem>().Find(row => row.Active && row.DataIndex == index)?.Object;

    /// <summary>Blocks all clicks on the screens. Calls don't nest: a single unblock undoes them all.</summary>
    public void BlockTouch() => _layer.Blocker.ActiveSelf = true;

    public void UnblockTouch() => _layer.Blocker.ActiveSelf = false;

    public void UnlockAllUIs() => _layer.Locker.Object.ActiveSelf = false;

    /// <summary>Offers a control and waits for its click.</summary>
    public IEnumerator Click(string buttonName, TargetOptions? options = null)
    {
        yield return SetTargetButton(buttonName, options);
        yield return WaitForTargetButtonClicked();
    }

    /// <summary>Ends as soon as the control is offered. It needn't be a button. One that never appears counts as clicked.</summary>
    public IEnumerator SetTargetButton(string buttonName, TargetOptions? options = null) => SetTarget(buttonName, () => Find(buttonName), options);

    /// <param name="buttonName">Within the row; without, the row itself.</param>
    public IEnumerator SetTargetScrollButton(string scrollViewName, int index, string? buttonName = null, TargetOptions? options = null) => SetTarget(
        $"{scrollViewName}[{index}]", () => GetTargetScrollItem(scrollViewName, index) is { } row ? buttonName == null ? row : row.FindName(buttonName) : null,
        options);

    /// <param name="name">For the log.</param>
    public IEnumerator SetTarget(string name, Func<SceneObject?> find, TargetOptions? options = null)
    {
        var wasBlocked = _layer.Blocker.ActiveSelf;
        BlockTouch();
        yield return null;
        yield return KivGameServerManager.Instance.WaitFor(() => find() != null, Patience);
        _layer.Blocker.ActiveSelf = wasBlocked;
        // Of several that are offered together, a fast key may already have chosen an earlier one.
        if (_isTargetButtonClicked)
            yield break;
        if (find() is { } target)
        {
            Offer(target, options ?? new());
            yield break;
        }
        Debug.LogWarning($"The guide didn't find {name}.");
        RemoveTargetButtons();
    }

    /// <summary>Counts as a click for scripts that wait for one.</summary>
    public void RemoveTargetButtons()
    {
        _isTargetButtonClicked = true;
        _targets.Clear();
        UnlockAllUIs();
    }

    /// <summary>A click that came before the wait counts too.</summary>
    /// <param name="isTimeOut">Called with whether the time ran out, in which case the targets are removed.</param>
    public IEnumerator WaitForTargetButtonClicked(float waitMaxSec = float.PositiveInfinity, Action<bool>? isTimeOut = null)
    {
        var clock = _layer.Host.Clock;
        var end = clock.Time + waitMaxSec;
        using (new TargetRequest("GuideTarget", _keyToResolve).Open())
            yield return While(() => clock.Time <= end && !_isTargetButtonClicked);
        if (clock.Time > end)
            RemoveTargetButtons();
        _isTargetButtonClicked = false;
        isTimeOut?.Invoke(clock.Time > end);
    }

    /// <summary>Any click, or a fresh press of a game key.</summary>
    public IEnumerator WaitForTouchUp()
    {
        using var request = new ConfirmRequest("touch").Open();
        do
            yield return null;
        while (!TutorialKeys.WasClicked && !TutorialKeys.WasConfirmed);
    }

    /// <summary>A ring and a hand on an element, until the result is disposed.</summary>
    /// <param name="key">Written beside it.</param>
    public IDisposable ShowGuidePoint(string name, string? key = null) => ShowGuidePoint(Follow(name), key);

    public IDisposable ShowGuidePoint(Func<Rect?> area, string? key = null)
    {
        var mark = GuideMark.Create(key == null ? "point" : "key", _layer.Marks, area);
        mark.Key?.Text = key!;
        return mark;
    }

    /// <summary>An arrow above an element, until the result is disposed.</summary>
    public IDisposable ShowGuideArrow(string name) => ShowGuideArrow(Follow(name));

    public IDisposable ShowGuideArrow(Func<Rect?> area) => GuideMark.Create("arrow", _layer.Marks, area);

    /// <summary>The keys to walk with, until the result is disposed.</summary>
    public IDisposable ShowHandMoveGuide(Func<Rect?> area) => GuideMark.Create("move", _layer.Marks, area);

    /// <summary>The element is looked up again only while it is missing.</summary>
    private static Func<Rect?> Follow(string name)
    {
        SceneObject? found = null;
        return () => GuideMark.AreaOf(found) ?? GuideMark.AreaOf(found = Find(name));
    }

    /// <summary>A popup has darkened the screen behind it already, and what it says is part of what the guide shows.</summary>
    private static bool IsInPopup(SceneObject target) => target.FindAbove<UISlot>() is { IsPopup: true };

    private void Lock(float alpha) => (_layer.Locker.Object.ActiveSelf, _layer.Locker.Color) = (true, _layer.Locker.Color.WithAlpha(alpha));

    /// <summary>The control stays where it is. A transparent pane above it takes the click, so that this works for any kind of control.</summary>
    private void Offer(SceneObject target, TargetOptions options)
    {
        _keyToResolve = options.KeyToResolve;
        var button = target.Find<Button>();
        var pane = GuideMark.Create("target", _layer.Marks, () => GuideMark.AreaOf(button?.Object ?? target));
        pane.Frame?.ActiveSelf = options.IsFramed;
        pane.Object.Find<Button>(includeInactive: true)!.Clicked += Resolve;
        if (options.IsLit)
            _layer.Locker.Lit.Add(pane.Rect);
        _targets.Add(pane);
        _targets.Add(Disposable.Create(() => _layer.Locker.Lit.Remove(pane.Rect)));
        _targets.Add(Observable.EveryUpdate().Subscribe(_ =>
        {
            // A control that has gone must not leave the screen locked.
            if (!target.IsAlive())
                RemoveTargetButtons();
            else if (options.KeyToResolve is { } key ? GameKey.WasPressed(key) : TutorialKeys.WasGameKeyPressed)
                Resolve();
        }));
        if (options.ShowArrowAfter is { } delay)
            _targets.Add(PointAt(pane, options, _layer.Host.Clock.Time + delay));
        if (options.WithBlocker)
            Lock(IsInPopup(target) ? 0 : options.BlockerAlpha);
        else
            UnlockAllUIs();

        void Resolve()
        {
            RemoveTargetButtons();
            if (options.AllowOriginalLogic && button.IsAlive())
                button.OnSubmit();
            options.OnClick.SafeInvoke();
        }
    }

    private GuideMark PointAt(GuideMark pane, TargetOptions options, double from) => GuideMark.Create(options.IsArrow ? "arrow" : "point", _layer.Marks, () =>
        _layer.Host.Clock.Time < from || GuideMark.AreaOf(pane.Body) is not { } area ? null
        : options.IsArrow ? area : Rect.Around(area.Min + area.Size * options.ArrowOffset, Vector2.Zero));
}
