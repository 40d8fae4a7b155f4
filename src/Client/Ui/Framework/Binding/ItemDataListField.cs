namespace Kiv.Client.Ui;

public partial class ProxyData
{
    /// <summary>The records of a list. Changing the list through these members shows the change.</summary>
    public class ItemDataListField() : ProxyField<List<JOVScrollItemData>?>([])
    {
        /// <summary>Set by the screen: the position and the length that can be scrolled.</summary>
        public Action<float, float>? OnScrollPosChanged;

        // Served by the list view that bound last.
        internal Action<List<JOVScrollItemData>, bool>? OnDataAppended;
        internal Action<List<JOVScrollItemData>, StRefreshConfig>? OnChangedExtensionEvent;
        internal Action? OnResetVisibleItemViews;
        internal Action? OnRefreshVisibleItemViews;
        internal Action<int, StJumpDataConfig>? OnJumpDataIndex;
        internal Action<float, float, ETweenType, Action?>? OnScrollContainer;
        internal Action<float>? OnScrollPosition;

        /// <summary>The first and the last record in view.</summary>
        public Func<int>? GetStartDataIndexInCurrentView;
        public Func<int>? GetEndDataIndexInCurrentView;

        /// <summary>Writing shows the list from its start, also when it is the same list.</summary>
        public override List<JOVScrollItemData>? Value
        {
            get => ValueField;
            set => SetValue(value, isNotify: value != null);
        }

        public void SetValueExtension(List<JOVScrollItemData>? value, StRefreshConfig config)
        {
            ValueField = value;
            if (value != null)
                OnChangedExtensionEvent?.Invoke(value, config);
        }

        /// <param name="keepPosition">Else the list scrolls to its end.</param>
        public void Add(JOVScrollItemData newEntry, bool keepPosition)
        {
            ValueField!.Add(newEntry);
            OnDataAppended?.Invoke(ValueField, keepPosition);
        }

        /// <inheritdoc cref="Add(JOVScrollItemData, bool)"/>
        public void Add(IEnumerable<JOVScrollItemData> newEntries, bool keepPosition)
        {
            ValueField!.AddRange(newEntries);
            OnDataAppended?.Invoke(ValueField, keepPosition);
        }

        /// <inheritdoc cref="Add(JOVScrollItemData, bool)"/>
        public void Remove(JOVScrollItemData entryToRemove, bool keepPosition)
        {
            ValueField!.Remove(entryToRemove);
            OnDataAppended?.Invoke(ValueField, keepPosition);
        }

        public override void Clear()
        {
            ClearChangedEvent();
            ValueField = [];
        }

        public override void ClearChangedEvent()
        {
            base.ClearChangedEvent();
            OnResetVisibleItemViews = OnRefreshVisibleItemViews = null;
        }

        /// <summary>Shows the records in view again, after they were changed in place.</summary>
        public void RefreshVisibleItemViews() => OnRefreshVisibleItemViews?.Invoke();

        public void ResetVisibleItemViews() => OnResetVisibleItemViews?.Invoke();

        /// <summary>Brings the record of that id to the middle, if there is one.</summary>
        public void JumpTo(int contentsId)
        {
            if (Value?.FindIndex(row => row.ContentsItemId == contentsId) is >= 0 and var index)
                JumpDataIndex(index, centerFocusing: true);
        }

        /// <param name="scrollerOffsetRatio">Stops earlier by this part of the view's length.</param>
        public void JumpDataIndex(int dataIndex, bool centerFocusing = false, float scrollerOffsetRatio = 0,
            ETweenType tweenType = ETweenType.kImmediate, float tweenTime = 0, Action? complete = null) =>
            OnJumpDataIndex.SafeInvoke(dataIndex, new StJumpDataConfig(centerFocusing, scrollerOffsetRatio, tweenType, tweenTime, complete));

        /// <summary>Rolls the records in one after another.</summary>
        public void ScrollContainer(float scrollSpeed, float term, ETweenType tweenType, Action? complete) =>
            OnScrollContainer?.Invoke(scrollSpeed, term, tweenType, complete);

        public void ScrollPosition(float position) => OnScrollPosition?.Invoke(position);
    }
}
