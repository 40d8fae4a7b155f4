using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;
using R3;

namespace Kiv.Client.Ui;

/// <summary>
/// Shows the records of a list field. Only visible records have a row. Rows that leave the view are reused for records that enter it.
/// </summary>
[TemplateKind("list")]
public sealed partial class JOVScrollView : Component, IJOVControl, IOrderSpan, IScroll, IUpdate, ILateUpdate
{
    /// <summary>The space that rows leave for the scroll bar, unless the padding is already wider.</summary>
    private const float BarRoom = 24;

    private readonly List<(int Cell, JOVScrollItem Item)> _active = [];
    private readonly SmallList<JOVScrollItem> _recycled = new();
    private ListGeometry _geometry;
    private SceneObject? _recycler;
    private Vector2 _itemSize;
    private Vector2 _originalSize;
    private Vector2 _lastSize;
    private Padding _padding;
    private float _position;
    private int _createdItems;
    private bool _hasData;

    public ProxyData? ProxyData;

    [FieldPath(typeof(ProxyData.ItemDataListField)), Authored]
    public string DataListFieldName = "";

    public ProxyData.ItemDataListField? DataListField;

    /// <summary>The template of a row. Its top element must have a <see cref="JOVScrollItem"/>.</summary>
    [Authored("row")]
    public string ScrollItemViewResource = "";

    [Authored("group")]
    public EItemGroup ItemGroup;

    [Authored("direction")]
    public EScrollDirection ScrollDirection;

    [Authored("gap")]
    public float Spacing;

    [Authored("padding")]
    public Padding Padding;

    [Authored("loop")]
    public bool UseLoop;

    /// <summary>Whether scrolling is turned off for the player.</summary>
    [Authored("fixed")]
    public bool IsFixed;

    /// <summary>Whether a list that is shorter than the view is centred.</summary>
    [Authored("centered")]
    public bool IsCenterAligning;

    /// <summary>
    /// Whether the view becomes wider with more items instead of scrolling, up to <see cref="MaximumColumnCount"/> columns.
    /// </summary>
    [Authored("expandable")]
    public bool IsExpandable;

    [Authored("columns")]
    public int MaximumColumnCount;

    /// <summary>Whether the rows of a list with one item per line fill the full width.</summary>
    [Authored("stretch")]
    public bool StretchesItems = true;

    /// <summary>How wide the items of a horizontal list become while there are few of them.</summary>
    [Authored("widest")]
    public float Widest;

    [Authored("bar")]
    public EScrollbarVisibility ScrollbarVisibilityOption;

    [Authored("background")]
    public Sprite? Background;

    [Authored("sensitivity")]
    public float ScrollSensitivity = 50;

    /// <summary>The scroll bar that shows and changes the list's position.</summary>
    [Authored]
    public ScrollBar? ScrollBar;

    /// <summary>How far rows may extend beyond the view before they are cut off. This leaves room for shadows and outlines.</summary>
    [Authored("margin")]
    public float Margin = 8;

    /// <summary>Shown while the list is empty.</summary>
    [Authored("empty")]
    public SceneObject? NoItemObject;

    /// <summary>Shown while the content is wider than the view.</summary>
    [Authored("overflow")]
    public SceneObject? OverFlowIndicator;

    public int SortingOrder { get; set; }
    public ScrollRect Scroller { get; private set; } = null!;
    public UiRect Container { get; private set; } = null!;
    public int NumberOfItems => DataListField?.Value?.Count ?? 0;
    public int ItemLineCount => _geometry.PerLine;
    public float ScrollSize => _geometry.ScrollLength;
    public float ScrollRectSize => Scroller.Rect.Size[Axis];
    public bool IsScrolling => Scroller.Velocity[Axis] != 0;

    /// <summary>The first record in the view. A part of the row before it may still be visible in the margin.</summary>
    public int StartDataIndex => IndexOf(_geometry.GetVisible(_position).First);

    public int EndDataIndex => IndexOf(_geometry.GetVisible(_position).Last);

    /// <summary>The rows in use, in the order of their records. The first and the last may lie in the margin.</summary>
    public IEnumerable<JOVScrollItem> ActiveItemViews => _active.Select(static cell => cell.Item);

    /// <summary>The distance from the start of the content to the start of the view.</summary>
    public float ScrollPosition
    {
        get => _position;
        set
        {
            value = Math.Min(Math.Max(value, 0), Math.Max(0, _geometry.LastPosition));
            if (_position == value)
                return;
            _position = value;
            MoveContainer();
            RefreshActive();
        }
    }

    private bool NeedsBar => ScrollbarVisibilityOption == EScrollbarVisibility.kAlways
        || ScrollbarVisibilityOption == EScrollbarVisibility.kOnlyIfNeeded && _geometry.CanScroll && !UseLoop;

    private (int First, int Last) VisibleCells => _geometry.GetVisible(_position, Margin);

    private int Axis => ScrollDirection == EScrollDirection.kHorizontal ? 0 : 1;

    public void Init()
    {
        if (Container != null!)
            return;
        Scroller = Object.GetOrAdd<ScrollRect>();
        var viewport = UiRect.Create("Viewport", Object).Fill().Object;
        viewport.SetSiblingIndex(0);
        viewport.Add(new Mask { Margin = Margin });
        if (Object.Get<Graphic>() == null)
        {
            // An invisible image, so that the player can also drag the list between its rows.
            var ground = new Image { Color = Color.Clear, IsHit = true };
            Object.Add(ground);
        }
        Container = UiRect.Create("Container", viewport);
        Container.Pivot = new Vector2(0, 1);
        Container.AnchorMin = Axis == 0 ? Vector2.Zero : Vector2.UnitY;
        Container.AnchorMax = Axis == 0 ? Vector2.UnitY : Vector2.One;
        if (Background != null)
        {
            var image = Container.Object.Add<Image>();
            (image.Sprite, image.Type) = (Background, ImageType.Tiled);
        }
        Scroller.Content = Container;
        Scroller.Horizontal = Axis == 0 && !IsFixed;
        Scroller.Vertical = Axis == 1 && !IsFixed;
        Scroller.Sensitivity = Snapping ? 0 : ScrollSensitivity;
        Scroller.IsUnlimited = UseLoop;
        Scroller.ValueChanged += OnScrolled;
        if (Axis == 0)
            Scroller.HorizontalBar = LayDown(ScrollBar);
        else
            Scroller.VerticalBar = ScrollBar;
        _recycler = new SceneObject("Recycled Items", Object, active: false);
    }

    public bool UpdateBindingProxy()
    {
        ProxyData = JOVDefaultControls.GetProxyDataInParent(this);
        if (ProxyData == null || string.IsNullOrEmpty(DataListFieldName))
            return false;
        var field = ProxyData.Resolve<ProxyData.ItemDataListField>(DataListFieldName, this);
        if (DataListField != null && DataListField != field)
            Leave(DataListField);
        DataListField = field;
        if (field == null)
            return false;
        field.OnChangedEvent = _ => Reload(keepPosition: false);
        field.OnChangedExtensionEvent = (_, config) => Reload(config.KeepPosition);
        field.OnDataAppended = (_, keepPosition) =>
        {
            if (!keepPosition)
                Scroller.Stop();
            ShowData(keepPosition: true);
            if (!keepPosition)
                ScrollPosition = float.MaxValue;
        };
        field.OnRefreshVisibleItemViews = RefreshVisibleItemViews;
        field.OnResetVisibleItemViews = ResetVisibleItemViews;
        field.OnJumpDataIndex = JumpToDataIndex;
        field.OnScrollPosition = position => ScrollPosition = position;
        field.OnScrollContainer = ScrollItems;
        field.OnLeadOn = LeadOn;
        field.GetStartDataIndexInCurrentView = () => StartDataIndex;
        field.GetEndDataIndexInCurrentView = () => EndDataIndex;
        return true;
    }

    /// <summary>Shows the list from its start.</summary>
    public void ReloadData() => ShowData(keepPosition: false);

    public void RefreshVisibleItemViews()
    {
        var list = DataListField?.Value;
        foreach (var (_, item) in _active)
            if (item.DataIndex < list?.Count)
                item.RefreshItemView(list[item.DataIndex]);
        ShowEmptyObject();
    }

    /// <summary>Gives a row to each record that is visible now, and frees the rows of all others.</summary>
    public void ResetVisibleItemViews()
    {
        if (_hasData && _geometry.Records != NumberOfItems)
        {
            // The number of records has changed without a notification.
            RecycleAllItems();
            Resize(keepPosition: true);
            return;
        }
        var (first, last) = VisibleCells;
        for (var i = _active.Count - 1; i >= 0; i--)
        {
            if (_active[i].Cell >= first && _active[i].Cell <= last)
                continue;
            Recycle(_active[i].Item);
            _active.RemoveAt(i);
        }
        var next = 0;
        for (var cell = first; cell <= last; cell++, next++)
            if (next >= _active.Count || _active[next].Cell != cell)
            {
                var item = ShowCell(cell);
                // Each row lies above those before it, also after the player has scrolled back.
                item.Object.SetSiblingIndex(next);
                _active.Insert(next, (cell, item));
            }
        ShowEmptyObject();
    }

    public void RecycleAllItems()
    {
        // Frees the rows in reverse order. When the list is shown again, each record then gets the same row as before, and the focus stays
        // on it.
        for (var i = _active.Count - 1; i >= 0; i--)
            Recycle(_active[i].Item);
        _active.Clear();
    }

    /// <summary>Destroys all rows, including the free ones.</summary>
    public void ClearAll()
    {
        RecycleAllItems();
        while (_recycled.RemoveEnd() is { } item)
            item.Object.Destroy();
    }

    public void Resize(bool keepPosition)
    {
        var position = _position;
        MeasureItem();
        if (IsExpandable)
            ExpandView();
        _lastSize = Scroller.Rect.Size;
        _padding = Padding;
        _geometry = Measure();
        if (NeedsBar && ScrollBar != null)
        {
            _padding = Axis == 1 ? Padding with { Right = Math.Max(Padding.Right, BarRoom) } : Padding with { Bottom = Math.Max(Padding.Bottom, BarRoom) };
            _geometry = Measure();
        }
        // A short list can't scroll. It is centred if the list is set up for that.
        ShiftContainer(IsCenterAligning && ItemGroup == EItemGroup.kSingle ? Math.Max(0, -_geometry.ScrollLength) / 2 : 0);
        Container.SetSize(Axis, _geometry.ContentLength);
        _position = keepPosition ? Math.Clamp(position, 0, Math.Max(0, _geometry.LastPosition)) : UseLoop ? _geometry.HomeStart : 0;
        MoveContainer();
        PlaceActive();
        ResetVisibleItemViews();
        ScrollBar?.Object.ActiveSelf = NeedsBar;
    }

    public void Update()
    {
        if (OverFlowIndicator.IsAlive())
            OverFlowIndicator.ActiveSelf = Container.Width > Scroller.Rect.Width + 0.5f;
    }

    public void LateUpdate()
    {
        if (_hasData && !IsExpandable && Vector2.DistanceSquared(_lastSize, Scroller.Rect.Size) > 0.01f)
            Resize(keepPosition: true);
        SnapWhenSlow();
    }

    protected override void OnDisable() => FinishMotions();

    protected override void OnDestroy()
    {
        if (DataListField == null)
            return;
        DataListField.Clear();
        Leave(DataListField);
        DataListField = null;
    }

    private void LeadOn() =>
        // The new rows have their places only after this frame.
        Observable.NextFrame().Subscribe(_ =>
        {
            if (Object.IsAlive() && ActiveItemViews.FirstOrDefault(row => row.DataIndex == StartDataIndex)?.Object.Find<Selectable>() is { } first)
                EventSystem.Current?.LeadOn(first.Object);
        });

    private static void Leave(ProxyData.ItemDataListField field)
    {
        field.OnChangedEvent = null;
        field.OnChangedExtensionEvent = null;
        field.OnDataAppended = null;
        field.OnRefreshVisibleItemViews = field.OnResetVisibleItemViews = null;
        field.OnJumpDataIndex = null;
        field.OnScrollPosition = null;
        field.OnScrollContainer = null;
        field.OnLeadOn = null;
        field.GetStartDataIndexInCurrentView = field.GetEndDataIndexInCurrentView = null;
    }

    private void Reload(bool keepPosition)
    {
        // A list that is still moving would otherwise carry the new records away.
        if (!keepPosition)
            Scroller.Stop();
        ShowData(keepPosition);
    }

    private int IndexOf(int cell) => _active.Count == 0 || NumberOfItems == 0 ? 0 : cell % NumberOfItems;

    private void ShowData(bool keepPosition)
    {
        _hasData = true;
        RecycleItemsOfOthers();
        (int, JOVScrollItem Item)[] kept = [.. _active];
        UiLayout.Settle(Scroller.Rect);
        Resize(keepPosition);
        foreach (var (_, item) in kept)
            if (item.Active && item.DataIndex < NumberOfItems)
                Refresh(item, item.DataIndex);
    }

    /// <summary>
    /// Frees the rows whose place now has another record. All others stay active. Otherwise, a click that is in progress would be lost, and
    /// the row under the mouse wouldn't look like it any more.
    /// </summary>
    private void RecycleItemsOfOthers()
    {
        for (var i = _active.Count - 1; i >= 0; i--)
        {
            var (cell, item) = _active[i];
            if (!UseLoop && cell < NumberOfItems && IsSame(item.Record, DataListField!.Value![cell]))
                continue;
            Recycle(item);
            _active.RemoveAt(i);
        }

        static bool IsSame(JOVScrollItemData? old, JOVScrollItemData record) => old == record
            || old?.GetType() == record.GetType() && record.Subject?.Equals(old.Subject) == true;
    }

    private void OnScrolled(Vector2 normalized)
    {
        if (!_hasData)
            return;
        var old = _position;
        _position = GetContainerPosition();
        if (_snapJumping && Math.Abs(_position - old) > 1)
        {
            // The player has moved the list before it came to rest.
            _tween?.Stop();
            FinishMotions();
        }
        if (UseLoop)
            StayHome();
        DataListField?.OnScrollPosChanged.SafeInvoke(_position, ScrollSize);
        _wantsSnap |= Snapping && _position != old;
        RefreshActive();
    }

    private void RefreshActive()
    {
        var (first, last) = VisibleCells;
        if (_geometry.Records != NumberOfItems || _active.Count != last - first + 1 || _active.Count > 0 && _active[0].Cell != first)
            ResetVisibleItemViews();
    }

    /// <summary>Keeps an endless list near its middle. It moves by whole blocks, which look the same, so the player sees no jump.</summary>
    private void StayHome()
    {
        var (start, length) = (_geometry.HomeStart, _geometry.HomeLength);
        if (length <= 0 || _position >= start - _geometry.View && _position <= start + length)
            return;
        _position += _position < start ? length : -length;
        MoveContainer();
    }

    private float GetContainerPosition() => Axis == 0 ? -Container.AnchoredPosition.X : Container.AnchoredPosition.Y;

    private void MoveContainer()
    {
        var position = Container.AnchoredPosition;
        position[Axis] = Axis == 0 ? -_position : _position;
        Container.AnchoredPosition = position;
    }

    /// <summary>Moves the rows without telling the scroller, which would otherwise pull them back.</summary>
    private void ShiftContainer(float by) => Container.Shift = Axis == 0 ? new Vector2(by, 0) : new Vector2(0, -by);

    /// <summary>Moves the scroll bar to the lower edge. The template places it upright at the right edge.</summary>
    private static ScrollBar? LayDown(ScrollBar? bar)
    {
        if (bar?.Rect is { AnchorMin.X: 1 } rect)
        {
            var thickness = rect.Width;
            (rect.AnchorMin, rect.AnchorMax) = (Vector2.Zero, Vector2.UnitX);
            rect.SetOffsets(Vector2.Zero, new Vector2(0, thickness));
        }
        return bar;
    }

    private void MeasureItem()
    {
        if (_itemSize == Vector2.Zero || Widest > 0)
            _itemSize = UiTemplates.Current.GetSize(ScrollItemViewResource);
        if (Widest > 0)
            _itemSize.X = Math.Clamp((ScrollRectSize - Padding.Total(Axis) + Spacing) / Math.Max(1, NumberOfItems) - Spacing, _itemSize.X, Widest);
        if (_itemSize[Axis] <= 0)
            throw new TemplateException(ScrollItemViewResource, 1, "a row needs a size in its first line, such as 400x60");
    }

    private ListGeometry Measure() => new()
    {
        Records = NumberOfItems,
        PerLine = CountPerLine(),
        Length = _itemSize[Axis],
        Spacing = Spacing,
        PaddingBefore = Padding.Before(Axis),
        PaddingAfter = Padding.Total(Axis) - Padding.Before(Axis),
        View = ScrollRectSize,
        IsEndless = UseLoop,
    };

    private int CountPerLine()
    {
        if (ItemGroup == EItemGroup.kSingle)
            return 1;
        var across = 1 - Axis;
        var room = Scroller.Rect.Size[across] - _padding.Total(across) + Spacing;
        return Math.Clamp((int)((room + 0.01f) / Math.Max(1, _itemSize[across] + Spacing)), 1, 1000);
    }

    private JOVScrollItem ShowCell(int cell)
    {
        var dataIndex = cell % NumberOfItems;
        var item = _recycled.RemoveEnd() ?? CreateItem();
        item.Active = true;
        Place(item, cell);
        item.Object.SetParent(Container.Object, keepWorld: false);
        item.Object.ActiveSelf = true;
        Refresh(item, dataIndex);
        return item;
    }

    private void Refresh(JOVScrollItem item, int dataIndex)
    {
        // The row already has the record's new index, but the record itself keeps its old indexes until the row has been refreshed.
        var record = item.Record = DataListField!.Value![dataIndex];
        item.DataIndex = dataIndex;
        item.RefreshItemView(record);
        (record.DataIndex, record.ViewIndex) = (dataIndex, item.ViewIndex);
    }

    private JOVScrollItem CreateItem()
    {
        var row = UiTemplates.Current.Create(ScrollItemViewResource, Container.Object, SortingOrder)
            ?? throw new InvalidOperationException($"The list on '{Object}' has no row template '{ScrollItemViewResource}'.");
        var item = row.Get<JOVScrollItem>()
            ?? throw new InvalidOperationException($"The row template '{ScrollItemViewResource}' has no component that is a {nameof(JOVScrollItem)}.");
        JOVProxyRoot.SetUp(row);
        item.Init();
        item.ViewIndex = _createdItems++;
        return item;
    }

    private void PlaceActive()
    {
        foreach (var (cell, item) in _active)
            Place(item, cell);
    }

    private void Place(JOVScrollItem item, int cell)
    {
        var rect = item.Object.GetOrAdd<UiRect>();
        var across = 1 - Axis;
        var stretches = ItemGroup == EItemGroup.kSingle && StretchesItems;
        var offset = Vector2.Zero;
        var size = _itemSize;
        var anchorMin = Vector2.UnitY;
        var anchorMax = Vector2.UnitY;
        offset[Axis] = _geometry.GetPlace(cell);
        offset[across] = Padding.Before(across) + cell % _geometry.PerLine * (_itemSize[across] + Spacing);
        if (stretches)
        {
            // Don't set these values by index: the optimising JIT of .NET 10 has a fault that always writes a constant to index 0.
            (anchorMin, anchorMax) = across == 0 ? (Vector2.UnitY, Vector2.One) : (Vector2.Zero, Vector2.UnitY);
            size[across] = -_padding.Total(across);
        }
        rect.Pivot = Vector2.UnitY;
        rect.AnchorMin = anchorMin;
        rect.AnchorMax = anchorMax;
        (rect.SizeDelta, rect.AnchoredPosition) = (size, new Vector2(offset.X, -offset.Y));
    }

    private void Recycle(JOVScrollItem item)
    {
        item.Object.SetParent(_recycler, keepWorld: false);
        (item.DataIndex, item.Record, item.Active) = (0, null, false);
        _recycled.Add(item);
    }

    private void ShowEmptyObject()
    {
        if (NoItemObject.IsAlive())
            NoItemObject.ActiveSelf = _active.Count == 0;
    }

    /// <summary>Widens the view to fit all columns. If there are more than the maximum, the list scrolls instead.</summary>
    private void ExpandView()
    {
        if (_originalSize == Vector2.Zero)
            _originalSize = Scroller.Rect.Size;
        var cell = _itemSize + new Vector2(Spacing);
        var columns = (int)MathF.Round(_originalSize.X / cell.X);
        var rows = Math.Max(1, (int)MathF.Round(_originalSize.Y / cell.Y));
        if (columns * rows < NumberOfItems)
            columns = (NumberOfItems + rows - 1) / rows;
        var scrolls = MaximumColumnCount != 0 && columns > MaximumColumnCount;
        if (scrolls)
            columns = MaximumColumnCount;
        Scroller.Enabled = scrolls;
        Scroller.Rect.SetSize(0, columns * cell.X + 20);
        if (Object.Parent?.FindPath("bg")?.Get<UiRect>() is { } background)
            background.SetSize(0, Scroller.Rect.Width + 10);
    }
}
