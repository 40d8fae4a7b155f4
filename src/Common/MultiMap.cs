using System.Collections;

namespace Kiv.Common;

/// <summary>Has a list of values for each key. A loop over the map goes through these lists.</summary>
public sealed class MultiMap<TKey, TValue> : IEnumerable<List<TValue>> where TKey : notnull
{
    private readonly Dictionary<TKey, List<TValue>> _lists = [];

    public ICollection<TKey> Keys => _lists.Keys;

    /// <summary>Returns the list of the key. If there is none, creates one.</summary>
    public List<TValue> this[TKey key] => _lists.GetOrAdd(key);

    public bool ContainsKey(TKey key) => _lists.ContainsKey(key);

    public void Add(TKey key, TValue value) => this[key].Add(value);

    /// <summary>Removes the key and its whole list.</summary>
    public void Remove(TKey key) => _lists.Remove(key);

    public IEnumerator<List<TValue>> GetEnumerator() => _lists.Values.GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}
