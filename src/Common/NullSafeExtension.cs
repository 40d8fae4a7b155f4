namespace Kiv.Common;

public static class NullSafeExtension
{
    /// <summary>The object, or one shared empty object of its type, which nobody may change.</summary>
    public static T MakeNullSafe<T>(this T? self) where T : class, new() => self ?? Empty<T>.Instance;

    /// <summary>Wraps each element, so that FirstOrDefault returns null for a missing one, and an element of all zeros as it is.</summary>
    public static IEnumerable<T?> AsNullable<T>(this IEnumerable<T> self) where T : struct => self.Select(element => (T?)element);

    private static class Empty<T> where T : class, new()
    {
        public static readonly T Instance = new();
    }
}
