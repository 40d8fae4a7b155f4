using System.Diagnostics.CodeAnalysis;

namespace Kiv.Common;

public static class ListExtension
{
    /// <summary>Shortens the list, or adds new elements until it has this size.</summary>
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

    /// <summary>Returns the element. If the index is out of range or the whole list is missing, returns the default.</summary>
    public static T? GetOrDefault<T>(this IReadOnlyList<T>? self, int index, T? defaultValue = default) =>
        self.CanBeIndexed(index) ? self[index] : defaultValue;

    /// <summary>Replaces the first element that matches. Returns false if none does.</summary>
    public static bool ReplaceFirst<T>(this List<T> self, Predicate<T> match, T item)
    {
        var index = self.FindIndex(match);
        if (index >= 0)
            self[index] = item;
        return index >= 0;
    }

    public static bool CanBeIndexed<T>([NotNullWhen(true)] this IReadOnlyList<T>? self, int index) =>
        self != null && (uint)index < (uint)self.Count;

    /// <summary>
    /// Returns the place of the first element in a sorted list that is not less than the value. If all are less, returns the count.
    /// If the list is empty, returns -1.
    /// </summary>
    public static int BinarySearch<T>(this IReadOnlyList<T> source, T value) where T : IComparable<T>
    {
        var (first, end) = (0, source.Count);
        while (first < end)
        {
            var middle = (first + end) / 2;
            if (source[middle].CompareTo(value) < 0)
                first = middle + 1;
            else
                end = middle;
        }
        return source.Count == 0 ? -1 : first;
    }

    /// <summary>Finds the element in a sorted list, or else the next larger one.</summary>
    public static bool BinarySearchOrLarger<T>(this List<T>? self, T value, [MaybeNullWhen(false)] out T found, IComparer<T>? comparer = null)
    {
        var index = self?.BinarySearch(value, comparer) ?? 0;
        return TryGet(self, index < 0 ? ~index : index, out found);
    }

    /// <summary>Finds the element in a sorted list, or else the next smaller one.</summary>
    public static bool BinarySearchOrSmaller<T>(this List<T>? self, T value, [MaybeNullWhen(false)] out T found, IComparer<T>? comparer = null)
    {
        var index = self?.BinarySearch(value, comparer) ?? 0;
        return TryGet(self, index < 0 ? ~index - 1 : index, out found);
    }

    /// <summary>Returns a random element. If the list is empty or missing, returns the default.</summary>
    public static T? RandomPickOrDefault<T>(this IReadOnlyList<T>? self) =>
        self is { Count: > 0 } ? self[GlobalRandom.Range(0, self.Count)] : default;

    /// <summary>Returns a random element. The weights say how likely each one is.</summary>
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
    /// <summary>Skips all elements before the first match, and returns the rest.</summary>
    public static IEnumerable<T> TakeFrom<T>(this IEnumerable<T> source, Func<T, bool> predicate) =>
        source.SkipWhile(element => !predicate(element));

    /// <summary>Returns the elements in a random order, which is different in each loop.</summary>
    public static IEnumerable<T> Randomize<T>(this IEnumerable<T> self) => self.OrderBy(_ => GlobalRandom.Value);

    /// <summary>Returns each key that occurs more than once.</summary>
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
