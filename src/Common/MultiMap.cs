using System.Collections;

namespace Kiv.Common;

/// <summary>A list of values for each key; enumerating gives the lists.</summary>
public sealed class MultiMap<TKey, TValue> : IEnumerable<List<TValue>> where TKey : notnull
{
    private readonly Dictionary<TKey, List<TValue>> _lists = [];

    public ICollection<TKey> Keys => _lists.Keys;

    /// <summary>The list of the key, made when missing.</summary>
    public List<TValue> this[TKey key] => _lists.GetOrAdd(key);

    public bool ContainsKey(TKey key) => _lists.ContainsKey(key);

    public void Add(TKey key, TValue value) => this[key].Add(value);

    /// <summary>Removes the key with its whole list.</summary>
    public void Remove(TKey key) => _lists.Remove(key);

    public IEnumerator<List<TValue>> GetEnumerator() => _lists.Values.GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}
