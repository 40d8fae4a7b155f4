using System.Runtime.InteropServices;

namespace Kiv.Common;

public static class DictionaryExtension
{
    public static TValue GetOrAdd<TKey, TValue>(this Dictionary<TKey, TValue> self, TKey key)
        where TKey : notnull where TValue : new()
    {
        if (!self.TryGetValue(key, out var value))
            self.Add(key, value = new TValue());
        return value;
    }

    public static TValue GetOrAdd<TKey, TValue>(this Dictionary<TKey, TValue> self, TKey key, Func<TValue> creator)
        where TKey : notnull
    {
        if (!self.TryGetValue(key, out var value))
            self.Add(key, value = creator());
        return value;
    }

    /// <summary>Returns the text of the key. If the key is missing, adds it with a new text, which is empty by default.</summary>
    public static string GetOrAddString<TKey>(this Dictionary<TKey, string> self, TKey key, Func<string>? creator = null) where TKey : notnull =>
        self.GetOrAdd(key, creator ?? (static () => ""));

    /// <summary>Returns the value of the key. If the key or the whole dictionary is missing, returns the default.</summary>
    public static TValue? GetOrDefault<TKey, TValue>(this IReadOnlyDictionary<TKey, TValue>? self, TKey key, TValue? defaultValue = default) =>
        self != null && self.TryGetValue(key, out var value) ? value : defaultValue;

    /// <summary>Swaps the values of two keys. Returns false if one of them is missing.</summary>
    public static bool TrySwap<TKey, TValue>(this Dictionary<TKey, TValue> self, TKey left, TKey right) where TKey : notnull
    {
        ref var leftValue = ref CollectionsMarshal.GetValueRefOrNullRef(self, left);
        ref var rightValue = ref CollectionsMarshal.GetValueRefOrNullRef(self, right);
        if (System.Runtime.CompilerServices.Unsafe.IsNullRef(ref leftValue) || System.Runtime.CompilerServices.Unsafe.IsNullRef(ref rightValue))
            return false;
        (leftValue, rightValue) = (rightValue, leftValue);
        return true;
    }
}
