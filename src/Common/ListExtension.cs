using System.Diagnostics.CodeAnalysis;

namespace Kiv.Common;

public static class ListExtension
{
    /// <summary>Cuts the list, or fills it up with generated values.</summary>
    public static void Resize<T>(this List<T> self, int size, Func<T>? generator = null)
    {
        if (size < self.Count)
        {
            self.RemoveRange(size, self.Count - size);
            return;
        }
        self.EnsureCapacity(size);
        while (self.Count < size)
            self.Add(generator == null ? default! : generator());
    }

    /// <summary>The element, or the default when the index is out of range or the whole list is missing.</summary>
    public static T? GetOrDefault<T>(this IReadOnlyList<T>? self, int index, T? defaultValue = default) =>
        self.CanBeIndexed(index) ? self[index] : defaultValue;

    /// <summary>Puts the item in place of the first that matches; false when none does.</summary>
    public static bool ReplaceFirst<T>(this List<T> self, Predicate<T> match, T item)
    {
        var index = self.FindIndex(match);
        if (index >= 0)
            self[index] = item;
        return index >= 0;
    }

    public static bool CanBeIndexed<T>([NotNullWhen(true)] this IReadOnlyList<T>? self, int index) =>
        self != null && (uint)index < (uint)self.Count;

    /// <summary>The equal element of a sorted list, or else the first larger one.</summary>
    public static bool BinarySearchOrLarger<T>(this List<T>? self, T value, [MaybeNullWhen(false)] out T found, IComparer<T>? comparer = null)
    {
        var index = self?.BinarySearch(value, comparer) ?? 0;
        return TryGet(self, index < 0 ? ~index : index, out found);
    }

    /// <summary>The equal element of a sorted list, or else the last smaller one.</summary>
    public static bool BinarySearchOrSmaller<T>(this List<T>? self, T value, [MaybeNullWhen(false)] out T found, IComparer<T>? comparer = null)
    {
        var index = self?.BinarySearch(value, comparer) ?? 0;
        return TryGet(self, index < 0 ? ~index - 1 : index, out found);
    }

    /// <summary>A random element, or the default of an empty or missing list.</summary>
    public static T? RandomPickOrDefault<T>(this IReadOnlyList<T>? self) =>
        self is { Count: > 0 } ? self[GlobalRandom.Range(0, self.Count)] : default;

    /// <summary>A random element; the weights set how likely each one is.</summary>
    public static T? RandomPickOrDefault<T>(this IReadOnlyList<T>? self, Func<T, float> weightSelector)
    {
        if (self is not { Count: > 0 })
            return default;
        var sum = 0f;
        foreach (var element in self)
            sum += weightSelector(element);
        var drawn = GlobalRandom.Range(0, sum);
        sum = 0;
        foreach (var element in self)
        {
            sum += weightSelector(element);
            if (drawn <= sum)
                return element;
        }
        return self[^1];
    }

    private static bool TryGet<T>(List<T>? list, int index, [MaybeNullWhen(false)] out T found)
    {
        var exists = list.CanBeIndexed(index);
        found = exists ? list![index] : default;
        return exists;
    }
}

public static class QueryExtension
{
    /// <summary>Skips elements until the first match, which is the first one given.</summary>
    public static IEnumerable<T> TakeFrom<T>(this IEnumerable<T> source, Func<T, bool> predicate) =>
        source.SkipWhile(element => !predicate(element));

    /// <summary>The elements in a random order, a new one for each enumeration.</summary>
    public static IEnumerable<T> Randomize<T>(this IEnumerable<T> self) => self.OrderBy(_ => GlobalRandom.Value);

    /// <summary>Each key that occurs more than once, in the order of the second occurrences.</summary>
    public static IEnumerable<TKey> Duplicate<T, TKey>(this IEnumerable<T> source, Func<T, TKey> selector)
    {
        var seen = new HashSet<TKey>();
        var reported = new HashSet<TKey>();
        foreach (var element in source)
        {
            var key = selector(element);
            if (!seen.Add(key) && reported.Add(key))
                yield return key;
        }
    }
}
