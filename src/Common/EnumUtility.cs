using System.Reflection;

namespace Kiv.Common;

/// <summary>A number shown or translated for a member of an enumeration.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class EnumDisplayIndexAttribute(int displayIndex) : Attribute
{
    public int DisplayIndex { get; } = displayIndex;
}

/// <summary>A number that members which belong together share.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class EnumDisplayGroupAttribute(int displayGroup) : Attribute
{
    public int DisplayGroup { get; } = displayGroup;
}

public static class EnumUtility
{
    /// <summary>The member of this value, or the default when there is none.</summary>
    public static T CastEnumOrDefault<T>(int value, T defaultValue) where T : struct, Enum
    {
        // Boxing, but without the conversions it would take to stay generic over the underlying type.
        var member = Enum.ToObject(typeof(T), value);
        return Enum.IsDefined(typeof(T), member) ? (T)member : defaultValue;
    }

    /// <summary>All members in the order of their values; shared, so never written to.</summary>
    public static T[] GetEnumEntries<T>() where T : struct, Enum => Entries<T>.All;

    /// <summary>The number that <see cref="EnumDisplayIndexAttribute"/> gives the member, or -1.</summary>
    public static int GetDisplayIndex<T>(this T member) where T : struct, Enum => Display<T>.Indexes.GetValueOrDefault(member, -1);

    /// <summary>The number that <see cref="EnumDisplayGroupAttribute"/> gives the member, or -1.</summary>
    public static int GetDisplayGroup<T>(this T member) where T : struct, Enum => Display<T>.Groups.GetValueOrDefault(member, -1);

    private static class Entries<T> where T : struct, Enum
    {
        public static readonly T[] All = Enum.GetValues<T>();

        // PERF: a generic sort would be compiled anew for each enumeration.
        static Entries() => Array.Sort((Array)All);
    }

    private static class Display<T> where T : struct, Enum
    {
        public static readonly Dictionary<T, int> Indexes = Read<EnumDisplayIndexAttribute>(static mark => mark.DisplayIndex);
        public static readonly Dictionary<T, int> Groups = Read<EnumDisplayGroupAttribute>(static mark => mark.DisplayGroup);

        private static Dictionary<T, int> Read<TMark>(Func<TMark, int> number) where TMark : Attribute =>
            (from field in typeof(T).GetFields(BindingFlags.Public | BindingFlags.Static)
             let mark = field.GetCustomAttribute<TMark>()
             where mark != null
             select ((T)field.GetValue(null)!, number(mark))).ToDictionary();
    }
}
