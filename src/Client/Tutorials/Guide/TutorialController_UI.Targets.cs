using System.Collections;
using System.Numerics;
using Kiv.Client.Match;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using R3;

namespace Kiv.Client.Tutorials;

/// <summary>Options for a control that the player should click.</summary>
public sealed record TargetOptions
{
    /// <summary>True if the click has its usual effect. Otherwise only the script reacts to it.</summary>
    public bool AllowOriginalLogic { get; init; } = true;

    /// <summary>Darkens and locks the rest of the screen.</summary>
    public bool WithBlocker { get; init; } = true;

    public float BlockerAlpha { get; init; } = TutorialController_UI.DefaultBlockerAlpha;

    public bool IsFramed { get; init; } = true;

    /// <summary>The seconds until the hand or arrow appears. Null to show neither.</summary>
    public float? ShowArrowAfter { get; init; } = 0;

    /// <summary>True for an arrow above the control instead of a hand.</summary>
    public bool IsArrow { get; init; }

    /// <summary>
    /// The point of the control to which the hand points, from (0, 0) at the lower left to (1, 1) at the upper right. In the middle, the
    /// hand would cover the words on a button.
    /// </summary>
    public Vector2 ArrowOffset { get; init; } = new(0.9f, 0.15f);

    /// <summary>The only game key that can replace the click. Null if all game keys can.</summary>
    public EGameKeyType? KeyToResolve { get; init; }

    public Action? OnClick { get; init; }
}

// Lets the player use only certain controls, and waits until one of them is clicked.
public sealed partial class TutorialController_UI
{
    internal const float DefaultBlockerAlpha = 90 / 255f;

    /// <summary>In seconds. How long to wait for a control to appear.</summary>
    private const float Patience = 10;

    private readonly CompositeDisposable _targets = [];
    private bool _isTargetButtonClicked;
    private EGameKeyType? _keyToResolve;

    private static SceneObject Screens => KivUIs.Instance.UICamera.Object;

    /// <summary>Finds a visible element by its name or tag. The path "Shop/Buy" finds the element "Buy" anywhere inside "Shop".</summary>
    public static SceneObject? Find(string path) => path.Split('/').Aggregate<string, SceneObject?>(Screens, static (at, name) =>
        at?.FindName(name) ?? at?.FindAll<UITag>().Find(tag => tag.Tag == name)?.Object);

    /// <summary>Returns the visible row for the entry with this index in a list. Null if the list doesn't show it now.</summary>
    public static SceneObject? GetTargetScrollItem(string scrollViewName, int index) =>
        Find(scrollViewName)?.FindAll<JOVScrollItem>().Find(row => row.Active && row.DataIndex == index)?.Object;

    /// <summary>
    /// Blocks all clicks on the screens. One call of <see cref="UnblockTouch"/> is enough, even after several calls of this method.
    /// </summary>
    public void BlockTouch() => _layer.Blocker.ActiveSelf = true;

    public void UnblockTouch() => _layer.Blocker.ActiveSelf = false;

    public void UnlockAllUIs() => _layer.Locker.Object.ActiveSelf = false;

    /// <summary>Highlights a control and waits until the player clicks it.</summary>
    public IEnumerator Click(string buttonName, TargetOptions? options = null)
    {
        yield return SetTargetButton(buttonName, options);
        yield return WaitForTargetButtonClicked();
    }

    /// <summary>
    /// Highlights a control, which doesn't have to be a button. The routine doesn't wait for the click. If the control never appears, it
    /// counts as clicked.
    /// </summary>
    public IEnumerator SetTargetButton(string buttonName, TargetOptions? options = null) => SetTarget(buttonName, () => Find(buttonName), options);

    /// <param name="buttonName">The name of a button inside the row. Null for the row itself.</param>
    public IEnumerator SetTargetScrollButton(string scrollViewName, int index, string? buttonName = null, TargetOptions? options = null) => SetTarget(
        $"{scrollViewName}[{index}]", () => GetTargetScrollItem(scrollViewName, index) is { } row ? buttonName == null ? row : row.FindName(buttonName) : null,
        options);

    /// <param name="name">A name for the control in the log.</param>
    public IEnumerator SetTarget(string name, Func<SceneObject?> find, TargetOptions? options = null)
    {
        var wasBlocked = _layer.Blocker.ActiveSelf;
        BlockTouch();
        yield return null;
        yield return KivGameServerManager.Instance.WaitFor(() => find() != null, Patience);
        _layer.Blocker.ActiveSelf = wasBlocked;
        // If several controls are offered one after the other, the player may have chosen an earlier one by now.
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

    /// <summary>Removes all highlighted controls. Scripts that wait for a click continue.</summary>
    public void RemoveTargetButtons()
    {
        _isTargetButtonClicked = true;
        _targets.Clear();
        UnlockAllUIs();
    }

    /// <summary>Waits for the click on a highlighted control. A click that came before the call counts too.</summary>
    /// <param name="isTimeOut">Called at the end with true if the time ran out. The highlighted controls are removed in this case.</param>
    public IEnumerator WaitForTargetButtonClicked(float waitMaxSec = float.PositiveInfinity, Action<bool>? isTimeOut = null)
    {
        var clock = _layer.Host.Clock;
        var end = clock.Time + waitMaxSec;
        using (new TargetRequest("GuideTarget", _keyToResolve).Open())
            yield return While(() => clock.Time <= end && !_isTargetButtonClicked);
        // A click in the frame in which the time runs out still counts.
        var isOver = !_isTargetButtonClicked;
        if (isOver)
            RemoveTargetButtons();
        _isTargetButtonClicked = false;
        isTimeOut?.Invoke(isOver);
    }

    /// <summary>
    /// Waits for a click anywhere, or for any key with which the player plays, apart from those for walking. A key or mouse button that is
    /// still held from before doesn't count.
    /// </summary>
    public IEnumerator WaitForTouchUp()
    {
        using var request = new ConfirmRequest("touch").Open();
        var isNew = false;
        do
        {
            yield return null;
            isNew |= _layer.Host.Input.Touches.Any(static touch => touch.IsNew);
        }
        while (!(isNew && TutorialKeys.WasClicked) && !TutorialKeys.WasConfirmed);
    }

    /// <summary>
    /// Shows a ring on an element, and an arrow with the name of a key beside it, until the returned object is disposed. While the mouse is on
    /// the element, they are hidden, because the element's own description appears there.
    /// </summary>
    public IDisposable ShowGuidePoint(string name, string key)
    {
        var (follow, input) = (Follow(name), _layer.Host.Input);
        return ShowGuidePoint(() => follow() is { } area && !(input.Device == Device.Mouse && area.Contains(InputHelper.ToCanvas(input.PointerPosition)))
            ? area : null, key);
    }

    public IDisposable ShowGuidePoint(Func<Rect?> area, string key)
    {
        var mark = GuideMark.Create("key", _layer.Marks, area);
        mark.Key!.Text = key;
        return mark;
    }

    /// <summary>Shows a ring and a hand on a place until the returned object is disposed.</summary>
    public IDisposable ShowGuidePoint(Func<Rect?> area) => GuideMark.Create("point", _layer.Marks, area);

    /// <summary>Shows an arrow above a button until the returned object is disposed. If the player uses keys, the focus moves there too.</summary>
    public IDisposable ShowGuideArrow(string name)
    {
        if (Find(name) is { } button)
            EventSystem.Current?.PointTo(button);
        return ShowGuideArrow(Follow(name));
    }

    public IDisposable ShowGuideArrow(Func<Rect?> area) => GuideMark.Create("arrow", _layer.Marks, area);

    /// <summary>Shows the movement keys until the returned object is disposed.</summary>
    public IDisposable ShowHandMoveGuide(Func<Rect?> area) => GuideMark.Create("move", _layer.Marks, area);

    /// <summary>
    /// Returns a function for the area of an element. It only searches for the element again if the element has disappeared.
    /// </summary>
    private static Func<Rect?> Follow(string name)
    {
        SceneObject? found = null;
        return () => GuideMark.AreaOf(found) ?? GuideMark.AreaOf(found = Find(name));
    }

    private void Lock(float alpha) => (_layer.Locker.Object.ActiveSelf, _layer.Locker.Color) = (true, _layer.Locker.Color.WithAlpha(alpha));

    /// <summary>
    /// Lets the player click a control. A transparent area above the control receives the click, so this works for any kind of control.
    /// </summary>
    private void Offer(SceneObject target, TargetOptions options)
    {
        var button = target.Find<Button>();
        _keyToResolve = options.KeyToResolve;
        var pane = GuideMark.Create("target", _layer.Marks, () => GuideMark.AreaOf(button?.Object ?? target));
        pane.Frame?.ActiveSelf = options.IsFramed;
        pane.Object.Find<Button>(includeInactive: true)!.Clicked += Resolve;
        _layer.Locker.Lit.Add(pane.Rect);
        _targets.Add(pane);
        _targets.Add(Disposable.Create(() => _layer.Locker.Lit.Remove(pane.Rect)));
        _targets.Add(Observable.EveryUpdate().Subscribe(_ =>
        {
            // If the control has been destroyed, the screen must be unlocked.
            if (!target.IsAlive())
                RemoveTargetButtons();
            else if (options.KeyToResolve is { } key ? GameKey.WasPressed(key) : TutorialKeys.WasGameKeyPressed)
                Resolve();
        }));
        if (options.ShowArrowAfter is { } delay)
            _targets.Add(PointAt(pane, options, _layer.Host.Clock.Time + delay));
        if (options.WithBlocker)
            Lock(options.BlockerAlpha);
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

    private GuideMark PointAt(GuideMark pane, TargetOptions options, double from) =>
        GuideMark.Create(options.IsArrow ? "arrow" : "point", _layer.Marks, () =>
            _layer.Host.Clock.Time < from || GuideMark.AreaOf(pane.Body) is not { } area ? null
            : options.IsArrow ? area : Rect.Around(PointOf(area, options.ArrowOffset), Vector2.Zero));

    /// <summary>Returns the point at which the hand points. If there is no room for the hand below, it comes from above.</summary>
    private static Vector2 PointOf(Rect area, Vector2 offset)
    {
        var point = area.Min + area.Size * offset;
        return GuideMark.HasRoomBelow(point.Y) ? point : point with { Y = area.Max.Y - area.Size.Y * offset.Y };
    }
}
