namespace Kiv.Client.Ui;

public partial class ProxyData
{
    /// <summary>The records of a list. Changes through these members also update the view.</summary>
    public class ItemDataListField() : ProxyField<List<JOVScrollItemData>?>([])
    {
        /// <summary>The screen sets this to receive the scroll position and the length that can be scrolled.</summary>
        public Action<float, float>? OnScrollPosChanged;

        // The last list view that was bound to this field sets the following actions.
        internal Action<List<JOVScrollItemData>, bool>? OnDataAppended;
        internal Action<List<JOVScrollItemData>, StRefreshConfig>? OnChangedExtensionEvent;
        internal Action? OnResetVisibleItemViews;
        internal Action? OnRefreshVisibleItemViews;
        internal Action<int, StJumpDataConfig>? OnJumpDataIndex;
        internal Action<float, float, ETweenType, Action?>? OnScrollContainer;
        internal Action<float>? OnScrollPosition;
        internal Action? OnLeadOn;

        /// <summary>Returns the index of the first visible record. The next member returns that of the last one.</summary>
        public Func<int>? GetStartDataIndexInCurrentView;
        public Func<int>? GetEndDataIndexInCurrentView;

        /// <summary>Setting a list shows it from its start, even if it is the same list as before.</summary>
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

        /// <param name="keepPosition">If false, the list scrolls to its end.</param>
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

        /// <summary>Redraws the visible records after their data has changed.</summary>
        public void RefreshVisibleItemViews() => OnRefreshVisibleItemViews?.Invoke();

        public void ResetVisibleItemViews() => OnResetVisibleItemViews?.Invoke();

        /// <summary>Scrolls the record with this id to the middle, if the list contains it.</summary>
        public void JumpTo(int contentsId)
        {
            if (Value?.FindIndex(row => row.ContentsItemId == contentsId) is >= 0 and var index)
                JumpDataIndex(index, centerFocusing: true);
        }

        /// <param name="scrollerOffsetRatio">Stops earlier by this part of the view's length.</param>
        public void JumpDataIndex(int dataIndex, bool centerFocusing = false, float scrollerOffsetRatio = 0,
            ETweenType tweenType = ETweenType.kImmediate, float tweenTime = 0, Action? complete = null) =>
            OnJumpDataIndex.SafeInvoke(dataIndex, new StJumpDataConfig(centerFocusing, scrollerOffsetRatio, tweenType, tweenTime, complete));

        /// <summary>Moves the records into view one after another.</summary>
        public void ScrollContainer(float scrollSpeed, float term, ETweenType tweenType, Action? complete) =>
            OnScrollContainer?.Invoke(scrollSpeed, term, tweenType, complete);

        public void ScrollPosition(float position) => OnScrollPosition?.Invoke(position);

        /// <summary>After the player has chosen by keyboard what the list shows, moves the focus to the first record.</summary>
        public void LeadOn() => OnLeadOn?.Invoke();
    }
}
