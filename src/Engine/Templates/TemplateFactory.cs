using System.Collections.Concurrent;
using System.Numerics;
using System.Reflection;
using Kiv.Engine.Content;
using Kiv.Engine.Scene;

namespace Kiv.Engine.Templates;

/// <summary>
/// Creates scene objects from templates. The component classes of the given assemblies define the kinds of elements and their members. The
/// kind <c>node</c> is an object without a component.
/// </summary>
public class TemplateFactory
{
    // PERF: reflection is slow and every match has its own factories, so all factories share the results.
    private static readonly ConcurrentDictionary<Assembly, KeyValuePair<string, Type>[]> ComponentsByAssembly = new();
    private static readonly ConcurrentDictionary<Type, Dictionary<string, MemberInfo>> MembersByType = new();

    private readonly Dictionary<string, Type> _kinds = new(StringComparer.OrdinalIgnoreCase);
    private readonly Resources _resources;

    public TemplateFactory(Resources resources, params IEnumerable<Assembly> assemblies)
    {
        _resources = resources;
        // The resources store the parsed templates, so that all factories can use them.
        resources.AddLoader(".ui", static (path, bytes) => TemplateParser.Parse(new TextResource(bytes).Text, path));
        Values = new TemplateValues(resources);
        foreach (var (kind, type) in assemblies.SelectMany(ComponentsOf))
            _kinds[kind] = type;
    }

    /// <summary>Prepares the classes of an assembly on another thread, before the first factory is created.</summary>
    public static void LookUp(Assembly assembly)
    {
        foreach (var (_, type) in ComponentsOf(assembly))
            MembersOf(type);
    }

    public TemplateValues Values { get; }

    /// <summary>Lists of tokens by name. The tokens of an element itself override those of its styles.</summary>
    public Dictionary<string, IReadOnlyList<TemplateToken>> Styles { get; } = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>Returns the component class for this kind of element, or null.</summary>
    public Type? KindOf(string name) => _kinds.GetValueOrDefault(name.TrimStart('+'));

    public IEnumerable<string> Kinds => _kinds.Keys.Order(StringComparer.OrdinalIgnoreCase);

    public bool Exists(string path) => _resources.Exists(path, ".ui");

    /// <summary>Creates the first object of the template below the parent. Returns null if the template doesn't exist.</summary>
    public SceneObject? Create(string path, SceneObject? parent = null)
    {
        if (!Exists(path))
            return null;
        return CreateTop(path, parent);
    }

    /// <summary>Creates the first object of a template that isn't in a file.</summary>
    public virtual SceneObject CreateFromText(string text, SceneObject? parent = null) =>
        CreateObject(TopOf(TemplateParser.Parse(text, "text"), "text"), parent, "text");

    protected virtual SceneObject CreateTop(string path, SceneObject? parent) => CreateObject(TopOf(Parse(path), path), parent, path);

    public static TemplateElement TopOf(TemplateElement lines, string file) =>
        lines.Children is [var top, ..] ? top : throw new TemplateException(file, 1, "the file is empty");

    public TemplateElement Parse(string path) => _resources.Load<TemplateElement>(path) ?? throw new FileNotFoundException($"No template '{path}'.");

    protected virtual SceneObject CreateObject(TemplateElement element, SceneObject? parent, string file)
    {
        var name = element.First(TokenType.Name)?.Name ?? element.Kind;
        // The object stays inactive until it is complete, so that its components start with all values from the template.
        var sceneObject = new SceneObject(name, parent, active: false);
        try
        {
            Place(element, sceneObject);
            if (element.Kind is not ("node" or "template"))
                AddComponent(element, sceneObject, file);
            foreach (var child in element.Children)
                CreateChild(child, sceneObject, file);
            if (element.First(TokenType.Member) is { } member)
                Assign(member.Name, sceneObject, element, file);
            sceneObject.ActiveSelf = element.Attribute("active") != "false";
            return sceneObject;
        }
        catch (Exception error)
        {
            sceneObject.Destroy();
            if (IsFaultOfText(error))
                throw Located(error, file, element);
            throw;
        }
    }

    /// <summary>Returns whether the error comes from a wrong value in the template, and not from a fault in the code.</summary>
    public static bool IsFaultOfText(Exception error) =>
        error is FormatException or OverflowException or ArgumentException or IndexOutOfRangeException or TemplateLineException
        || error is TargetInvocationException { InnerException: { } inner } && IsFaultOfText(inner);

    public static TemplateException Located(Exception error, string file, TemplateElement element) =>
        new(file, (error as TemplateLineException)?.Line ?? element.Line, error.GetBaseException().Message);

    protected virtual void CreateChild(TemplateElement child, SceneObject parent, string file)
    {
        if (child.Kind[0] == '+')
            AddComponent(child, parent, file);
        else
            CreateObject(child, parent, file);
    }

    /// <summary>
    /// Adds the component that the element names, and sets its members. The component itself reads the lines below the element.
    /// </summary>
    protected virtual Component AddComponent(TemplateElement element, SceneObject sceneObject, string file)
    {
        var kind = element.Kind.TrimStart('+');
        if (!_kinds.TryGetValue(kind, out var type))
            throw new TemplateException(file, element.Line,
                $"there is no '{kind}'; there are {string.Join(", ", _kinds.Keys.Order(StringComparer.OrdinalIgnoreCase))}");
        var component = (Component)Activator.CreateInstance(type)!;
        foreach (var token in WithStyles(element))
            if (token.Type is TokenType.Attribute or TokenType.Word)
                SetMember(component, token, element, file);
        sceneObject.Add(component);
        if (component is ITemplateReader reader)
            reader.Read(element);
        return component;
    }

    protected IEnumerable<TemplateToken> WithStyles(TemplateElement element)
    {
        foreach (var token in element.Tokens)
            if (token.Type == TokenType.Word && Styles.TryGetValue(token.Name, out var style))
                foreach (var styled in style)
                    yield return styled;
        foreach (var token in element.Tokens)
            if (token.Type != TokenType.Word || !Styles.ContainsKey(token.Name))
                yield return token;
    }

    /// <summary>Returns the members that templates can set, by the names that templates use.</summary>
    public static IReadOnlyDictionary<string, MemberInfo> MembersOf(Type type)
    {
        if (MembersByType.TryGetValue(type, out var members))
            return members;
        members = new(StringComparer.OrdinalIgnoreCase);
        foreach (var member in type.GetMembers(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic))
            if (member.GetCustomAttribute<AuthoredAttribute>() is { } authored)
                members[authored.Name ?? member.Name] = member;
        return MembersByType[type] = members;
    }

    /// <summary>Returns the assembly's component classes, by the names that templates use.</summary>
    protected static KeyValuePair<string, Type>[] ComponentsOf(Assembly assembly) => ComponentsByAssembly.GetOrAdd(assembly, static assembly =>
    [
        .. from type in assembly.GetTypes()
           where type.IsSubclassOf(typeof(Component)) && !type.IsAbstract
           select KeyValuePair.Create(type.GetCustomAttribute<TemplateKindAttribute>()?.Name ?? type.Name, type),
    ]);

    private static void Place(TemplateElement element, SceneObject sceneObject)
    {
        var transform = sceneObject.Transform;
        if (element.Attribute("at") is { } at && at.Split(',') is var place && place.All(IsNumber))
            transform.Position = new Vector3(Number(place[0]), Number(place[1]), place.Length > 2 ? Number(place[2]) : 0);
        if (element.Attribute("scale") is { } scale && scale.Split(',') is var size)
            transform.Scale = size.Length == 1 ? new Vector3(Number(size[0]))
                : new Vector3(Number(size[0]), Number(size[1]), size.Length > 2 ? Number(size[2]) : 1);
        if (element.Attribute("angle") is { } angle)
            transform.Angle = Number(angle);
    }

    private static bool IsNumber(string text) => float.TryParse(text, System.Globalization.CultureInfo.InvariantCulture, out _);

    private static float Number(string text) => float.Parse(text, System.Globalization.CultureInfo.InvariantCulture);

    private void SetMember(Component component, TemplateToken token, TemplateElement element, string file)
    {
        if (token.Name is "at" or "scale" or "angle" or "active")
            return;
        var members = MembersOf(component.GetType());
        if (!members.TryGetValue(token.Name, out var member))
            throw new TemplateException(file, element.Line,
                $"{element.Kind} has no '{token.Name}'; it has {string.Join(", ", members.Keys.Order(StringComparer.OrdinalIgnoreCase))}");
        try
        {
            Set(component, member, Values.Convert(token, TypeOf(member)));
        }
        catch (Exception error) when (IsFaultOfText(error))
        {
            throw new TemplateException(file, element.Line, $"{token.Name}: {error.GetBaseException().Message}");
        }
    }

    /// <summary>Assigns an object, or the matching one of its components, to a member of the nearest component above.</summary>
    protected void Assign(string memberName, SceneObject sceneObject, TemplateElement element, string file)
    {
        for (var above = sceneObject.Parent; above != null; above = above.Parent)
            foreach (var component in above.Components)
                if (MembersOf(component.GetType()).TryGetValue(memberName.Split('[')[0], out var member))
                {
                    var type = TypeOf(member);
                    if (type.IsArray)
                        Set(component, member, Append((Array?)Get(component, member), type.GetElementType()!, sceneObject));
                    else
                        Set(component, member, Fitting(sceneObject, type));
                    return;
                }
        throw new TemplateException(file, element.Line, $"no component above has a member '{memberName}'");
    }

    private static Array Append(Array? old, Type type, SceneObject sceneObject)
    {
        var longer = Array.CreateInstance(type, (old?.Length ?? 0) + 1);
        old?.CopyTo(longer, 0);
        longer.SetValue(Fitting(sceneObject, type), longer.Length - 1);
        return longer;
    }

    /// <summary>Returns the object or one of its components, whichever fits a member of this type, or null.</summary>
    public static object? Fitting(SceneObject sceneObject, Type type) =>
        type == typeof(SceneObject) ? sceneObject
        : type == typeof(Transform) ? sceneObject.Transform
        : sceneObject.Components.FirstOrDefault(type.IsInstanceOfType);

    protected static Type TypeOf(MemberInfo member) => member is PropertyInfo property ? property.PropertyType : ((FieldInfo)member).FieldType;

    public static object? Get(object owner, MemberInfo member) =>
        member is PropertyInfo property ? property.GetValue(owner) : ((FieldInfo)member).GetValue(owner);

    protected static void Set(object owner, MemberInfo member, object? value)
    {
        if (member is PropertyInfo property)
            property.SetValue(owner, value);
        else
            ((FieldInfo)member).SetValue(owner, value);
    }
}

/// <summary>A component that reads the lines below its own, such as the clips of an animator or the curves of particles.</summary>
public interface ITemplateReader
{
    void Read(TemplateElement element);
}

/// <summary>Thrown by an <see cref="ITemplateReader"/> to report the line with the error. The factory adds the name of the file.</summary>
public sealed class TemplateLineException(int line, string problem) : Exception(problem)
{
    public int Line { get; } = line;
}
