using System.Reflection;

namespace Kiv.Common;

/// <summary>Gives a value of an enum a number, by which it is displayed or translated.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class EnumDisplayIndexAttribute(int displayIndex) : Attribute
{
    public int DisplayIndex { get; } = displayIndex;
}

/// <summary>Gives the values of an enum that belong together the same number.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class EnumDisplayGroupAttribute(int displayGroup) : Attribute
{
    public int DisplayGroup { get; } = displayGroup;
}

public static class EnumUtility
{
    /// <summary>Returns the enum value with this number, or the default if there is none.</summary>
    public static T CastEnumOrDefault<T>(int value, T defaultValue) where T : struct, Enum
    {
        // This boxes the value, but it works for enums of every number type.
        var member = Enum.ToObject(typeof(T), value);
        return Enum.IsDefined(typeof(T), member) ? (T)member : defaultValue;
    }

    /// <summary>Returns all values of the enum, in the order of their numbers. Everybody gets the same array, so don't change it.</summary>
    public static T[] GetEnumEntries<T>() where T : struct, Enum => Entries<T>.All;

    /// <summary>Returns the number from the value's <see cref="EnumDisplayIndexAttribute"/>, or -1.</summary>
    public static int GetDisplayIndex<T>(this T member) where T : struct, Enum => Display<T>.Indexes.GetValueOrDefault(member, -1);

    /// <summary>Returns the number from the value's <see cref="EnumDisplayGroupAttribute"/>, or -1.</summary>
    public static int GetDisplayGroup<T>(this T member) where T : struct, Enum => Display<T>.Groups.GetValueOrDefault(member, -1);

    private static class Entries<T> where T : struct, Enum
    {
        public static readonly T[] All = Enum.GetValues<T>();

        // PERF: the generic method would have to be compiled again for each enum.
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
