using System.Reflection;

namespace Kiv.Common;

public static class NullSafeExtension
{
    /// <summary>Returns the object. If it is null, returns the <see cref="NullSafeInstance{T}"/> of its type.</summary>
    public static T MakeNullSafe<T>(this T? self) where T : class, new() => self ?? NullSafeInstance<T>.Instance;

    /// <summary>
    /// Makes the elements nullable. If there is no element, FirstOrDefault then returns null, and not an element that is all zeros.
    /// </summary>
    public static IEnumerable<T?> AsNullable<T>(this IEnumerable<T> self) where T : struct => self.Select(element => (T?)element);
}

/// <summary>
/// An empty object of each type, for code that would otherwise have to check for null. Its texts are empty, and its other members are empty
/// objects too. Everybody shares it and nobody may change it.
/// </summary>
public static class NullSafeInstance<T> where T : class
{
    public static T Instance { get; } = (T)NullSafeInstances.Of(typeof(T))!;
}

file static class NullSafeInstances
{
    private static readonly Dictionary<Type, object?> Made = new() { [typeof(string)] = "" };

    public static object? Of(Type type)
    {
        lock (Made)
        {
            if (Made.TryGetValue(type, out var known))
                return known;
            // Stored before its members are filled, because a member can have the same type again.
            var made = Made[type] = Activator.CreateInstance(type);
            foreach (var field in type.GetFields(BindingFlags.Public | BindingFlags.Instance))
                if (made != null && field.GetValue(made) == null)
                    field.SetValue(made, Of(field.FieldType));
            foreach (var property in type.GetProperties(BindingFlags.Public | BindingFlags.Instance))
                if (made != null && property.CanWrite && property.GetValue(made) == null)
                    property.SetValue(made, Of(property.PropertyType));
            return made;
        }
    }
}
