using System.Collections;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

public sealed partial class JOVScrollView
{
    private bool _snapJumping;
    private bool _hadInertia;
    private bool _wantsSnap;
    private int _snapCell;
    private Routine? _tween;

    /// <summary>Whether the list always stops at the start of a row.</summary>
    [Authored("snap")]
    public bool Snapping;

    /// <summary>After the player has let go of the list, it snaps to a row once it moves more slowly than this.</summary>
    [Authored("snapspeed")]
    public float SnapVelocityThreshold = 60;

    /// <summary>The place in the view at which <see cref="Snap()"/> looks for a row, from 0 to 1.</summary>
    [Authored("snapwatch")]
    public float SnapWatchOffset;

    /// <summary>The place in the view to which the row then moves, from 0 to 1.</summary>
    [Authored("snapto")]
    public float SnapJumpToOffset;

    [Authored("snapcell")]
    public float SnapCellCenterOffset;

    [Authored("snapgap")]
    public bool SnapUseCellSpacing;

    [Authored("snapcurve")]
    public ETweenType SnapTweenType = ETweenType.kEaseOutCubic;

    [Authored("snaptime")]
    public float SnapTweenTime = 0.2f;

    public bool IsTweening { get; private set; }

    public void JumpToDataIndex(int dataIndex, StJumpDataConfig config)
    {
        FinishMotions();
        JumpToDataIndex(dataIndex, config.ScrollOffsetRatio, 0, true, config.CenterFocusing, config.TweenType, config.TweenTime, config.Complete);
    }

    /// <summary>
    /// With <paramref name="useSpacing"/> the list stops one spacing before the row, so that the previous row doesn't touch the view's
    /// edge.
    /// </summary>
    public void JumpToDataIndex(int dataIndex, float scrollerOffset, float cellOffset, bool useSpacing, bool centerFocusing,
        ETweenType tweenType, float tweenTime, Action? jumpComplete)
    {
        _tween?.Stop();
        IsTweening = false;
        // A row in the middle of the list has a gap on both sides.
        var gaps = !useSpacing ? 0 : dataIndex > 0 && dataIndex < NumberOfItems - 1 ? 2 : 1;
        var offset = cellOffset * (_itemSize[Axis] + gaps * Spacing) - ScrollRectSize * scrollerOffset;
        var target = UseLoop ? GetNearestCopy(dataIndex, offset) : offset + (_geometry.CanScroll ? _geometry.GetStart(dataIndex) : 0);
        if (centerFocusing && !UseLoop)
            target -= (ScrollRectSize - _itemSize[Axis]) / 2;
        var end = Math.Max(0, _geometry.GetStart(Math.Max(0, _geometry.Cells - 1)));
        target = Math.Clamp(target, 0, end);
        if (useSpacing)
            target = Math.Clamp(target - Spacing, 0, end);

        if (tweenType != ETweenType.kImmediate && IsActive)
        {
            _tween = StartRoutine(TweenPosition(tweenType, tweenTime, _position, target, jumpComplete));
            return;
        }
        Scroller.Stop();
        ScrollPosition = target;
        jumpComplete.SafeInvoke();
    }

    /// <summary>Moves the row at <see cref="SnapWatchOffset"/> to its resting place.</summary>
    public void Snap() => Snap(_geometry.GetCellAt(_position + ScrollRectSize * Math.Clamp(SnapWatchOffset, 0, 1)));

    public void Snap(int cell)
    {
        if (NumberOfItems == 0)
            return;
        _snapCell = cell = Math.Clamp(cell, 0, _geometry.Cells - 1);
        _wantsSnap = false;
        _hadInertia = _snapJumping ? _hadInertia : Scroller.Inertia;
        _snapJumping = true;
        Scroller.Inertia = false;
        Scroller.Stop();
        JumpToDataIndex(cell % NumberOfItems, SnapJumpToOffset, SnapCellCenterOffset, SnapUseCellSpacing, false,
            SnapTweenType, SnapTweenTime, SnapJumpComplete);
    }

    /// <summary>If the list snaps, each step of the mouse wheel moves it by a whole row.</summary>
    public void OnScroll(PointerEvent pointer)
    {
        var steps = pointer.Scroll.Y != 0 ? -pointer.Scroll.Y : pointer.Scroll.X;
        if (Snapping && !IsFixed && steps != 0)
            Snap((_snapJumping ? _snapCell : NearestCell) + Math.Sign(steps) * _geometry.PerLine);
    }

    /// <summary>Moves the records into view one after another, with a pause after each.</summary>
    public void ScrollItems(float scrollSpeed, float term, ETweenType tweenType, Action? complete)
    {
        if (IsActive)
            StartRoutine(ScrollContainer(scrollSpeed, term, tweenType, complete));
        else
            complete?.Invoke();
    }

    private float GetNearestCopy(int dataIndex, float offset)
    {
        var best = float.MaxValue;
        for (var cell = dataIndex; cell < _geometry.Cells && NumberOfItems > 0; cell += NumberOfItems)
            if (_geometry.GetStart(cell) + offset is var start && Math.Abs(start - _position) <= Math.Abs(best - _position))
                best = start;
        return best == float.MaxValue ? 0 : best;
    }

    /// <summary>The row that is nearest to the resting place.</summary>
    private int NearestCell => _geometry.GetCellAt(_position + ScrollRectSize * SnapJumpToOffset + (0.5f - SnapCellCenterOffset) * _itemSize[Axis]);

    private void SnapWhenSlow()
    {
        if (_wantsSnap && !IsTweening && !Scroller.IsDragged && ScrollBar?.State != ControlState.Pressed
            && Math.Abs(Scroller.Velocity[Axis]) <= SnapVelocityThreshold)
            Snap(NearestCell);
    }

    private void SnapJumpComplete()
    {
        _snapJumping = false;
        Scroller.Inertia = _hadInertia;
    }

    private void FinishMotions()
    {
        IsTweening = false;
        if (_snapJumping)
            SnapJumpComplete();
    }

    private IEnumerator TweenPosition(ETweenType tweenType, float time, float start, float end, Action? tweenComplete)
    {
        Scroller.Stop();
        IsTweening = true;
        for (var elapsed = 0f; elapsed < time; elapsed += Host.Clock.UnscaledDelta)
        {
            ScrollPosition = ScrollCurves.Evaluate(tweenType, start, end, elapsed / time);
            yield return null;
        }
        ScrollPosition = end;
        IsTweening = false;
        tweenComplete?.Invoke();
    }

    private IEnumerator ScrollContainer(float scrollSpeed, float term, ETweenType tweenType, Action? complete)
    {
        // At first the view is empty, and the first row lies just behind its end.
        var at = ScrollRectSize;
        MoveTo(at);
        for (var i = 0; i < _geometry.Lines; i++)
        {
            var (from, to) = (at, at - _geometry.Step);
            for (var progress = 0f; progress < 1; progress += Host.Clock.Delta * scrollSpeed)
            {
                MoveTo(ScrollCurves.Evaluate(tweenType, from, to, progress));
                yield return null;
            }
            MoveTo(at = to);
            yield return Wait.Seconds(term);
        }
        complete?.Invoke();

        void MoveTo(float place)
        {
            ShiftContainer(Math.Max(place, 0));
            ScrollPosition = -place;
        }
    }
}
