using R3;

namespace Kiv.Client.Models;

/// <summary>
/// A model value that notifies on every assignment, even of an equal value. A volatile field carries events: it passes each value to its
/// subscribers once and doesn't keep it.
/// </summary>
public sealed class DataField<T> : Observable<T>, IResettable
{
    private readonly bool _isVolatile;
    private readonly Action<T>? _onSetValue;
    private readonly T _default = default!;
    private readonly bool _mayBeMissing;
    private T _value = default!;
    private bool _isDelivering;

    // Replaced by a new array on each change, never edited. So observers can come and go during a notification, and their order stays.
    private Observer<T>[] _observers = [];

    public DataField() => Reset();

    public DataField(bool volatilizeValue) : this(onSetValue: null, volatilizeValue)
    {
    }

    public DataField(T value, bool volatilizeValue) : this(value, null, volatilizeValue)
    {
    }

    /// <param name="onSetValue">The model's own reaction, which runs before all listeners.</param>
    public DataField(Action<T>? onSetValue, bool volatilizeValue)
    {
        (_onSetValue, _isVolatile) = (onSetValue, volatilizeValue);
        Reset();
    }

    public DataField(T value, Action<T>? onSetValue, bool volatilizeValue) : this(onSetValue, volatilizeValue)
    {
        if (!typeof(T).IsValueType)
            throw new ArgumentException("Cannot be used with a default value of non value type .");
        _value = _default = value;
    }

    private DataField(Missing _) => _mayBeMissing = true;

    private enum Missing { Allowed }

    /// <summary>
    /// Unlike subscribers, these handlers aren't called with the current value when they are added. <see cref="Announce"/> calls them too.
    /// </summary>
    public event Action<T>? OnChanged;

    /// <summary>Zero, an empty text or a new empty object.</summary>
    public static T EmptyValue => typeof(T) == typeof(string) ? (T)(object)"" : Activator.CreateInstance<T>();

    public bool IsVolatile => _isVolatile;

    public bool HasValue => !_isVolatile;

    public T Value
    {
        get => !_isVolatile || _isDelivering ? _value : throw new InvalidOperationException("Cannot get a value from the volatilized DataField!");
        set
        {
            _value = value;
            _isDelivering = true;
            if (_onSetValue != null)
            {
                _onSetValue.SafeInvoke(value);
                _isDelivering = false;
            }
            OnChanged.SafeInvoke(value);
            _isDelivering = false;
            foreach (var observer in _observers)
                observer.OnNext(value);
            if (_isVolatile)
                _value = _default;
        }
    }

    public static implicit operator T(DataField<T> field) => field.Value;

    /// <summary>
    /// Creates a field for something that may not exist, such as a partner. It starts with null instead of an empty object.
    /// </summary>
    public static DataField<T> Optional() => new(Missing.Allowed);

    /// <summary>Assigns the same object again to notify everyone after a change inside the object.</summary>
    public void Renotify() => Value = _value;

    /// <summary>Calls only the <see cref="OnChanged"/> handlers, and keeps the current value.</summary>
    public void Announce(T value) => OnChanged.SafeInvoke(value);

    /// <summary>Calls only the <see cref="OnChanged"/> handlers, with the current value.</summary>
    public void Announce() => Announce(_value);

    /// <summary>Adds an <see cref="OnChanged"/> handler, which is removed when the returned object is disposed.</summary>
    public IDisposable Listen(Action<T> handler)
    {
        OnChanged += handler;
        return Disposable.Create(() => OnChanged -= handler);
    }

    public IDisposable Listen(Action handler) => Listen(_ => handler());

    public void UnsubscribeOnChanged() => OnChanged = null;

    /// <summary>Sets the default value or a new empty object. Nobody is notified, and all listeners stay.</summary>
    public void Reset() => _value = typeof(T).IsValueType || _isVolatile || _mayBeMissing ? _default : EmptyValue;

    protected override IDisposable SubscribeCore(Observer<T> observer)
    {
        _observers = [.. _observers, observer];
        if (!_isVolatile)
            observer.OnNext(_value);
        return Disposable.Create(() => _observers = Array.FindAll(_observers, other => other != observer));
    }
}
