using Kiv.Engine.Templates;

namespace Kiv.Client.Ui;

/// <summary>Checks field paths against the type of a view model, without needing an object of that type.</summary>
public static class ModelPaths
{
    private static readonly HashSet<Type> Vital =
    [
        typeof(ProxyData.GameControlHolderField), typeof(ProxyData.AnimatorField), typeof(ProxyData.RectTransformAnimatorField),
        typeof(ProxyData.RectTransformTweenerField), typeof(ProxyData.TextTweenerField),
    ];

    /// <summary>Returns the type of the field that the path names.</summary>
    /// <param name="problem">Describes what is wrong with the path and what would be right.</param>
    public static Type? Find(Type model, string path, out string? problem)
    {
        problem = null;
        var current = model;
        foreach (var part in path.Split('.'))
        {
            var (name, index) = part.Split('@') switch
            {
                [var alone] => (alone, null),
                [var array, var at] => (array, at),
                _ => (part, (string?)null),
            };
            if (ProxyData.Find(current, name) is not { } field)
            {
                problem = $"{current.Name} has no public field '{name}'; near to it are {string.Join(", ", Near(current, name))}";
                return null;
            }
            current = field.Info.FieldType;
            if (index == null)
                continue;
            if (!current.IsArray || GetIndices(field) is not { } indices || !indices.Contains(index))
            {
                problem = current.IsArray
                    ? $"{name} has no element '{index}'; it has {string.Join(", ", GetIndices(field)?.Take(24) ?? ["none that a path can name"])}"
                    : $"{name} is no array, so '@{index}' means nothing";
                return null;
            }
            current = current.GetElementType()!;
        }
        return current;
    }

    /// <summary>
    /// Finds paths that lead nowhere or to a field of the wrong kind. Also finds fields that have no control but need one, because their
    /// methods would otherwise fail or wait for ever.
    /// </summary>
    internal static IEnumerable<TemplateException> Check(TemplatePlanner planner, string file)
    {
        if (planner.Model is not { } model)
            yield break;
        foreach (var (path, kind, element) in planner.Paths)
            if (Find(model, path, out var problem) is not { } type)
                yield return new TemplateException(file, element.Line, problem!);
            else if (!kind.IsAssignableFrom(type))
                yield return new TemplateException(file, element.Line, $"{path} is a {type.Name}; a {element.Kind} follows a {kind.Name}");
        foreach (var field in model.GetFields(ProxyData.BINDING_OPTIONS))
            if (Vital.Contains(field.FieldType) && !planner.Paths.Exists(other => other.Path == field.Name))
                yield return new TemplateException(file, 1, $"no control follows {field.Name}, a {field.FieldType.Name} that does nothing without one");
    }

    /// <summary>Returns the texts that address the elements of an array.</summary>
    public static IReadOnlyList<string>? GetIndices(Type model, string path)
    {
        var dot = path.LastIndexOf('.');
        var owner = dot < 0 ? model : Find(model, path[..dot], out _);
        return owner == null || ProxyData.Find(owner, path[(dot + 1)..]) is not { } field ? null : GetIndices(field);
    }

    private static IReadOnlyList<string>? GetIndices(ProxyData.PathField field) => field.Indexer switch
    {
        ProxyData.FieldCapacity capacity => [.. Enumerable.Range(0, capacity.Capacity).Select(static index => index.ToString())],
        // Some members have no element: those below 0, and a last one that only holds the number of members.
        ProxyData.FieldIndexer names => [.. Enum.GetNames(names.Type).Where(name => IsElement(names.Type, name))],
        _ => null,
    };

    private static bool IsElement(Type type, string name)
    {
        var value = Convert.ToInt32(Enum.Parse(type, name));
        var isLast = value == Enum.GetValues(type).Cast<object>().Max(Convert.ToInt32);
        var isCount = name.EndsWith("Max", StringComparison.OrdinalIgnoreCase) || name.EndsWith("Count", StringComparison.OrdinalIgnoreCase);
        return value >= 0 && value < Enum.GetNames(type).Length && !(isLast && isCount);
    }

    private static IEnumerable<string> Near(Type type, string name) =>
        type.GetFields(ProxyData.BINDING_OPTIONS).Select(static field => field.Name)
            .OrderByDescending(other => other.Intersect(name).Count() - Math.Abs(other.Length - name.Length)).Take(5);
}
