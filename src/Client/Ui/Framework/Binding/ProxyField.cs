namespace Kiv.Client.Ui;

public partial class ProxyData
{
    /// <summary>A value that calls its followers when it changes.</summary>
    public class ProxyField<T>
    {
        public T ValueField = default!;

        public Action<T>? OnChangedEvent;

        public ProxyField() { }

        public ProxyField(T val) => ValueField = val;

        /// <summary>Setting an equal value does nothing. If the current value is null, setting null again does notify.</summary>
        public virtual T Value
        {
            get => ValueField;
            set
            {
                if (ValueField is null || !EqualityComparer<T>.Default.Equals(ValueField, value))
                    SetValue(value, true);
            }
        }

        /// <summary>Sets the value without comparing it. Calls the followers only if <paramref name="isNotify"/> is true.</summary>
        public virtual void SetValue(T value, bool isNotify)
        {
            ValueField = value;
            if (isNotify)
                OnChangedEvent?.Invoke(value);
        }

        public virtual void Clear()
        {
            ClearChangedEvent();
            ValueField = default!;
        }

        public virtual void ClearChangedEvent() => OnChangedEvent = null;

        public static implicit operator T(ProxyField<T> field) => field.Value;
    }

    public class BoolField : ProxyField<bool>
    {
        public BoolField() { }
        public BoolField(bool value) : base(value) { }
    }

    public class IntField : ProxyField<int>;

    public class FloatField : ProxyField<float>;

    public class EventField : ProxyField<Func<object?, object?, object?, object?, object?>?>
    {
        public object? Invoke(object? param1 = null, object? param2 = null, object? param3 = null, object? param4 = null) =>
            Value?.Invoke(param1, param2, param3, param4);
    }

    /// <summary>
    /// Whether the player can use a control. Every assignment notifies, even one of the same value. The bound controls are notified first.
    /// </summary>
    public class EnabledField : BoolField
    {
        public Action<bool>? OnChangedEnable;

        public EnabledField() { }
        public EnabledField(bool value) : base(value) { }

        public override bool Value
        {
            get => ValueField;
            set => SetEnable(value);
        }

        public void SetEnable(bool value)
        {
            ValueField = value;
            OnChangedEnable?.Invoke(value);
            OnChangedEvent?.Invoke(value);
        }
    }

    public class BoolListField() : ProxyField<List<BoolField>>([])
    {
        public override List<BoolField> Value
        {
            get => ValueField;
            set
            {
                ArgumentNullException.ThrowIfNull(value);
                SetValue(value, true);
            }
        }
    }
}
