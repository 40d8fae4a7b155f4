using System.Collections.Concurrent;
using System.Reflection;

namespace Kiv.Client.Ui;

/// <summary>
/// The view model of a template: a subclass declares public fields, screens write them and the controls of the template follow.
/// Controls name their field by a path: parts joined by '.', each a field name, or the name of an array, '@' and an index.
/// </summary>
public abstract partial class ProxyData : Component
{
    /// <summary>The rule by which path parts find fields.</summary>
    public const BindingFlags BINDING_OPTIONS = BindingFlags.Public | BindingFlags.Instance;

    private static readonly ConcurrentDictionary<(Type Type, string Name), PathField?> PathFields = new();

    /// <summary>What the path names: a field, a nested record or an array. Null when it can't be followed.</summary>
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
            // A part with two '@' is passed over.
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

    /// <summary>An array with a new element for each name of the enumeration.</summary>
    public static ElemT[] Populate<ElemT, IndexerT>() where ElemT : new() where IndexerT : struct, Enum =>
        Populate<ElemT>(Enum.GetNames<IndexerT>().Length);

    public static ElemT[] Populate<ElemT>(int capacity) where ElemT : new()
    {
        var elements = new ElemT[capacity];
        for (var i = 0; i < capacity; i++)
            elements[i] = new ElemT();
        return elements;
    }

    /// <summary>A public field of a view model or of a record in it, with the way its elements are counted.</summary>
    internal sealed class PathField(FieldInfo info)
    {
        public FieldInfo Info => info;
        public ProxyArrayIndexerAttribute? Indexer { get; } = info.GetCustomAttribute<ProxyArrayIndexerAttribute>();

        /// <summary>The element that an index text selects, or null when the field isn't counted that way.</summary>
        public int? GetIndex(string text)
        {
            if (int.TryParse(text, out var number))
                return Indexer is FieldCapacity ? number : null;
            if (Indexer is not FieldIndexer { Type: var names })
                return null;
            return Enum.TryParse(names, text, out var member) && Enum.IsDefined(names, member) ? Convert.ToInt32(member) : 0;
        }
    }

    /// <summary>Tells how the elements of an array are named in paths.</summary>
    [AttributeUsage(AttributeTargets.Field)]
    public abstract class ProxyArrayIndexerAttribute : Attribute
    {
        public abstract string StringifyIndex(int index);
    }

    /// <summary>An array addressed by number.</summary>
    public sealed class FieldCapacity(int capacity) : ProxyArrayIndexerAttribute
    {
        public int Capacity => capacity;
        public override string StringifyIndex(int index) => index.ToString();
    }

    /// <summary>An array addressed by the members of an enumeration, which count from 0 without gaps.</summary>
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
