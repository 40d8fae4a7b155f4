using System.Collections.Concurrent;
using System.Reflection;

namespace Kiv.Client.Ui;

/// <summary>
/// The view model of a template. A subclass declares public fields. Screens set them, and the template's controls show the values. A
/// control names its field by a path whose parts are joined by '.'. Each part is a field name, or the name of an array followed by '@' and
/// an index.
/// </summary>
public abstract partial class ProxyData : Component
{
    /// <summary>Decides which fields a path can name.</summary>
    public const BindingFlags BINDING_OPTIONS = BindingFlags.Public | BindingFlags.Instance;

    private static readonly ConcurrentDictionary<(Type Type, string Name), PathField?> PathFields = new();

    /// <summary>Returns the field, nested record or array that the path names, or null if there is none.</summary>
    public object? GetFieldInst(string fieldName) => Resolve(this, fieldName);

    internal static object? Resolve(object model, string path)
    {
        object? current = model;
        foreach (var range in path.AsSpan().Split('.'))
        {
            if (current == null)
                return null;
            var part = path.AsSpan()[range];
            var at = part.IndexOf('@');
            if (at < 0)
                current = Find(current.GetType(), part.ToString())?.Info.GetValue(current);
            else if (!part[(at + 1)..].Contains('@'))
                current = GetElement(current, part[..at].ToString(), part[(at + 1)..].ToString());
            // A part with two '@' is ignored.
        }
        return current;
    }

    internal static PathField? Find(Type type, string name) =>
        PathFields.GetOrAdd((type, name), static key => key.Type.GetField(key.Name, BINDING_OPTIONS) is { } info ? new PathField(info) : null);

    private static object? GetElement(object owner, string name, string index)
    {
        if (Find(owner.GetType(), name) is not { } field || field.GetIndex(index) is not { } wanted)
            return null;
        return field.Info.GetValue(owner) is Array elements && (uint)wanted < (uint)elements.Length ? elements.GetValue(wanted) : null;
    }

    /// <summary>Creates an array with a new element for each member of the enumeration.</summary>
    public static ElemT[] Populate<ElemT, IndexerT>() where ElemT : new() where IndexerT : struct, Enum =>
        // PERF: the generic GetNames would be compiled for each enumeration while a screen opens.
        Populate<ElemT>(Enum.GetNames(typeof(IndexerT)).Length);

    public static ElemT[] Populate<ElemT>(int capacity) where ElemT : new()
    {
        var elements = new ElemT[capacity];
        for (var i = 0; i < capacity; i++)
            elements[i] = new ElemT();
        return elements;
    }

    /// <summary>
    /// A public field of a view model or of one of its records. For an array it also knows how the elements are addressed.
    /// </summary>
    internal sealed class PathField(FieldInfo info)
    {
        public FieldInfo Info => info;
        public ProxyArrayIndexerAttribute? Indexer { get; } = info.GetCustomAttribute<ProxyArrayIndexerAttribute>();

        /// <summary>Returns the number of the element that the text names, or null if the array isn't addressed in this way.</summary>
        public int? GetIndex(string text)
        {
            if (int.TryParse(text, out var number))
                return Indexer is FieldCapacity ? number : null;
            if (Indexer is not FieldIndexer { Type: var names })
                return null;
            return Enum.TryParse(names, text, out var member) && Enum.IsDefined(names, member) ? Convert.ToInt32(member) : 0;
        }
    }

    /// <summary>Defines how paths address the elements of an array.</summary>
    [AttributeUsage(AttributeTargets.Field)]
    public abstract class ProxyArrayIndexerAttribute : Attribute
    {
        public abstract string StringifyIndex(int index);
    }

    /// <summary>An array whose elements are addressed by number.</summary>
    public sealed class FieldCapacity(int capacity) : ProxyArrayIndexerAttribute
    {
        public int Capacity => capacity;
        public override string StringifyIndex(int index) => index.ToString();
    }

    /// <summary>An array whose elements are addressed by the members of an enumeration. The members count from 0 without gaps.</summary>
    public sealed class FieldIndexer(Type type) : ProxyArrayIndexerAttribute
    {
        public Type Type => type;

        public override string StringifyIndex(int index) =>
            Enum.GetName(type, Enum.ToObject(type, index)) ?? Enum.GetName(type, Enum.ToObject(type, 0)) ?? "";
    }
}

public static class ProxyDataExtension
{
    public static void SafeSetValue<T>(this ProxyData.ProxyField<T>? proxyField, T value)
    {
        if (proxyField != null)
            proxyField.Value = value;
    }
}
