namespace Kiv.Common;

public static class NullSafeExtension
{
    /// <summary>Returns the object. If it is null, returns an empty object, which everybody shares and nobody may change.</summary>
    public static T MakeNullSafe<T>(this T? self) where T : class, new() => self ?? Empty<T>.Instance;

    /// <summary>
    /// Makes the elements nullable. FirstOrDefault then returns null if there is no element, and not one that is all zeros.
    /// </summary>
    public static IEnumerable<T?> AsNullable<T>(this IEnumerable<T> self) where T : struct => self.Select(element => (T?)element);

    private static class Empty<T> where T : class, new()
    {
        public static readonly T Instance = new();
    }
}
