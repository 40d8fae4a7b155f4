/*
 * Stores a fitting part of a new template element in a field or property of a component further
 * up. The public Assign climbs the parents until a component has the first part of the path, and
 * the private one follows the remaining parts recursively, creating missing objects, arrays and
 * lists on the way. The first component that has the member decides: if the rest of the path fails
 * there, the search doesn't go on higher up.
 */
using System.Reflection;
using Kiv.Engine.Templates;

namespace Kiv.Client.Ui;

/// <summary>
/// Assigns an element to a member of the nearest component above that has such a member, for example <c>Tags[0]</c> or <c>Sets[1].Root</c>.
/// </summary>
internal static class MemberAssigner
{
    private const BindingFlags Everything = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;

    public static void Assign(UiTemplates templates, string path, SceneObject sceneObject, TemplateElement element, string file)
    {
        // Only the first part is searched for above, so 'Sets[1].Root' looks for 'Sets'. The
        // element's own components don't count, as the search starts at its parent.
        var parts = path.Split('.');
        for (var above = sceneObject.Parent; above != null; above = above.Parent)
            foreach (var component in above.Components)
                if (FindMember(templates, component.GetType(), parts[0]) != null)
                {
                    if (!Assign(templates, component, parts, sceneObject))
                        throw new TemplateException(file, element.Line, $"'{path}' of {component.GetType().Name} takes nothing that this {element.Kind} has");
                    return;
                }
        throw new TemplateException(file, element.Line, $"no component above has a member '{parts[0]}'");
    }

    private static bool Assign(UiTemplates templates, object owner, ReadOnlySpan<string> parts, SceneObject sceneObject)
    {
        // The first part is known to exist, so this fails only for later parts. The false travels
        // back up to the exception in the public Assign.
        if (FindMember(templates, owner.GetType(), parts[0]) is not { } member)
            return false;
        var type = UiTemplates.MemberType(member);
        var bracket = parts[0].IndexOf('[');
        if (bracket < 0)
        {
            if (parts.Length > 1)
                return Assign(templates, GetOrCreate(owner, member, type), parts[1..], sceneObject);
            return TemplateFactory.Fitting(sceneObject, type) is { } value && Set(owner, member, value);
        }
        // In 'Tags[12]' the bracket is at 4 and the length is 8, so two characters from position 5
        // are read: 12.
        var index = int.Parse(parts[0].AsSpan(bracket + 1, parts[0].Length - bracket - 2));
        var itemType = type.GetElementType() ?? type.GetGenericArguments()[0];
        var items = GetItems(owner, member, type, itemType, index);
        if (parts.Length > 1)
            return Assign(templates, items[index] ??= Activator.CreateInstance(itemType)!, parts[1..], sceneObject);
        items[index] = TemplateFactory.Fitting(sceneObject, itemType);
        return items[index] != null;
    }

    private static MemberInfo? FindMember(UiTemplates templates, Type type, string part)
    {
        var bracket = part.IndexOf('[');
        var name = bracket < 0 ? part : part[..bracket];
        // Names from MembersOf win over plain member names. The fallback also finds non-public
        // members, but not private ones of a base class.
        if (TemplateFactory.MembersOf(type).TryGetValue(name, out var authored))
            return authored;
        return (MemberInfo?)type.GetField(name, Everything) ?? type.GetProperty(name, Everything);
    }

    /// <summary>Returns the member's array or list. It is made long enough for the index.</summary>
    private static System.Collections.IList GetItems(object owner, MemberInfo member, Type type, Type itemType, int index)
    {
        var items = (System.Collections.IList?)TemplateFactory.Get(owner, member);
        if (type.IsArray)
        {
            if (items?.Count > index)
                return items;
            // An array can't grow, so a longer copy replaces it in the member: index 3 on an array
            // of 2 gives a length of 4, with the first two items kept.
            var longer = Array.CreateInstance(itemType, index + 1);
            items?.CopyTo(longer, 0);
            Set(owner, member, longer);
            return longer;
        }
        if (items == null)
            Set(owner, member, items = (System.Collections.IList)Activator.CreateInstance(type)!);
        while (items.Count <= index)
            items.Add(null);
        return items;
    }

    private static object GetOrCreate(object owner, MemberInfo member, Type type)
    {
        // Reusing the object lets several elements fill different members of it, one path each.
        if (TemplateFactory.Get(owner, member) is { } existing)
            return existing;
        var created = Activator.CreateInstance(type)!;
        Set(owner, member, created);
        return created;
    }

    /// <summary>
    /// Returns true in all cases that don't throw, so that Assign can join it to its check for a
    /// value.
    /// </summary>
    private static bool Set(object owner, MemberInfo member, object? value)
    {
        if (member is PropertyInfo { CanWrite: false })
            throw new FormatException($"{owner.GetType().Name}.{member.Name} can't be set");
        UiTemplates.SetMember(owner, member, value);
        return true;
    }
}
