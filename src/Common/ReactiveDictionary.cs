using System.Collections;
using System.Diagnostics.CodeAnalysis;
using R3;

namespace Kiv.Common;

/// <summary>A dictionary that reports its changes.</summary>
public sealed class ReactiveDictionary<TKey, TValue> : IReadOnlyDictionary<TKey, TValue>, IDisposable where TKey : notnull
{
    private readonly Dictionary<TKey, TValue> _values = [];
    private readonly Subject<Change> _changes = new();

    public int Count => _values.Count;
    public IEnumerable<TKey> Keys => _values.Keys;
    public IEnumerable<TValue> Values => _values.Values;

    public TValue this[TKey key]
    {
        get => _values[key];
        set
        {
            _values[key] = value;
            _changes.OnNext(new Change(key));
        }
    }

    public void Add(TKey key, TValue value)
    {
        _values.Add(key, value);
        _changes.OnNext(new Change(key));
    }

    public bool Remove(TKey key)
    {
        if (!_values.Remove(key))
            return false;
        _changes.OnNext(new Change(key));
        return true;
    }

    public void Clear()
    {
        _values.Clear();
        _changes.OnNext(new Change(default, IsWhole: true));
    }

    /// <summary>Replaces all entries, and reports this as one change.</summary>
    public void ReplaceAll(IEnumerable<KeyValuePair<TKey, TValue>> entries)
    {
        _values.Clear();
        foreach (var (key, value) in entries)
            _values[key] = value;
        _changes.OnNext(new Change(default, IsWhole: true));
    }

    /// <summary>Reports every change, after it has happened.</summary>
    public Observable<Change> ObserveChanges() => _changes;

    /// <summary>Emits once at the start, and again after every change.</summary>
    public Observable<Unit> ObserveTouch() => _changes.AsUnitObservable().Prepend(Unit.Default);

    /// <summary>Emits the value of the key at the start, and again whenever it changes. If the key is missing, emits the default.</summary>
    public Observable<TValue?> ObserveValueOrDefault(TKey key, TValue? defaultValue = default) =>
        Observable.Defer(() => _changes
            .Where(change => change.IsWhole || EqualityComparer<TKey>.Default.Equals(change.Key, key))
            .Select(_ => this.GetOrDefault(key, defaultValue))
            .Prepend(this.GetOrDefault(key, defaultValue))
            .DistinctUntilChanged());

    public bool ContainsKey(TKey key) => _values.ContainsKey(key);

    public bool TryGetValue(TKey key, [MaybeNullWhen(false)] out TValue value) => _values.TryGetValue(key, out value);

    public IEnumerator<KeyValuePair<TKey, TValue>> GetEnumerator() => _values.GetEnumerator();

    public void Dispose() => _changes.Dispose();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    /// <param name="IsWhole">The dictionary was cleared or filled again, so there is no single key.</param>
    public readonly record struct Change(TKey? Key, bool IsWhole = false);
}
