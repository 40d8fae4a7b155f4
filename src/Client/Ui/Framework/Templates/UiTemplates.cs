using System.Numerics;
using System.Reflection;
using Kiv.Engine.Content;
using Kiv.Engine.Drawing;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>
/// Makes screens, popups and rows from their text files. A file is read and worked out once; after that only objects are
/// made. docs/templates.md describes the format.
/// </summary>
public sealed class UiTemplates : TemplateFactory
{
    public const string StylesPath = "ui/styles";

    private static UiTemplates? _current;
    private static Host? _host;

    private readonly Dictionary<string, TemplatePlan> _plans = new(StringComparer.OrdinalIgnoreCase);
    private readonly Dictionary<string, TemplateElement> _styles = new(StringComparer.OrdinalIgnoreCase);
    private readonly Dictionary<TemplateElement, string> _styleFiles = new(ReferenceEqualityComparer.Instance);
    private readonly Dictionary<string, Type> _components = [];

    public UiTemplates(Resources resources, params IEnumerable<Assembly> assemblies) : base(resources, assemblies)
    {
        Resources = resources;
        resources.Changed += ReadStyles;
        foreach (var (_, type) in assemblies.SelectMany(ComponentsOf))
            _components[type.Name] = type;
        Values.AddConverter(static text => Color.Parse(text));
        Values.AddConverter(Keyframes.Parse);
        Values.AddConverter(ReadPadding);
        Values.AddConverter(static text => text.Split(',', 'x').Select(float.Parse).ToArray() is [var x, .. var rest]
            ? new Vector2(x, rest is [var y] ? y : x) : default);
        Values.AddResource<Sprite>();
        Values.AddResource<Texture>();
        Values.AddResource<VideoClip>();
        ReadStyles();
    }

    /// <summary>Those of the running host. View models and rows are found in all assemblies of the game.</summary>
    public static UiTemplates Current
    {
        get
        {
            if (_current != null && _host == Host.Current)
                return _current;
            _host = Host.Current;
            return _current = new UiTemplates(_host.Resources, GameAssemblies());
        }
    }

    internal Resources Resources { get; }

    public static IEnumerable<Assembly> GameAssemblies() =>
        AppDomain.CurrentDomain.GetAssemblies()
            .Where(static assembly => assembly.GetName().Name?.StartsWith("Kiv.", StringComparison.Ordinal) == true)
            // PERF: loading an assembly's types is slow, and those that don't know the engine have no components.
            .Where(static assembly => assembly.GetReferencedAssemblies().Append(assembly.GetName()).Any(static name => name.Name == "Kiv.Engine"))
            // The interface's own controls go by the same words as the plain ones of the engine, and win.
            .OrderBy(static assembly => assembly == typeof(Host).Assembly ? 0 : 1);

    /// <summary>Makes a template whose parts are drawn from a sorting order on. Null when there is no such template.</summary>
    public SceneObject? Create(string path, SceneObject parent, int order) =>
        !Exists(path) ? null : IsOfInterface(path) ? GetPlan(path).Create(this, parent, order) : Create(path, parent);

    /// <summary>The size that a template gives its top element.</summary>
    public Vector2 GetSize(string path) => GetPlan(path).Top.Layout.Size ?? Vector2.Zero;

    /// <summary>How many sorting orders the template takes; 0 when it holds no scene objects.</summary>
    public int CountOrders(string path) => Exists(path) ? GetPlan(path).Orders : 0;

    /// <summary>Reads style lines: a word, then what it stands for; elements below it are made inside each element of that style.</summary>
    public void AddStyles(string text, string file)
    {
        foreach (var line in TemplateParser.Parse(text, file).Children)
        {
            if (_styles.TryGetValue(line.Kind, out var other) && _styleFiles[other] != file)
                throw new TemplateException(file, line.Line, $"the style '{line.Kind}' stands in {_styleFiles[other]} already");
            _styles[line.Kind] = line;
            Remember(line, file);
        }
    }

    /// <summary>Gives a component what a style says about it.</summary>
    public void Apply(string style, Component component)
    {
        if (_styles.GetValueOrDefault(style) is not { } line)
            return;
        foreach (var token in line.Tokens)
        {
            if (token.Type == TokenType.Word && token.Name != style)
                Apply(token.Name, component);
            else if (token.Type == TokenType.Attribute && MembersOf(component.GetType()).TryGetValue(token.Name, out var member))
                Set(component, member, Values.Convert(token.Value, TypeOf(member)));
        }
    }

    /// <summary>Works the file out now, if it is a screen or a row, in place of when it is first made.</summary>
    public void Preload(string path)
    {
        if (Exists(path) && Parse(path).Children is [{ Kind: "template" }, ..])
            GetPlan(path);
    }

    /// <summary>Works a text out once; the result makes its objects below a parent.</summary>
    public Func<SceneObject, SceneObject> Prepare(string text, string name)
    {
        var plan = Plan(TemplateParser.Parse(text, name), name);
        return parent => plan.Create(this, parent, GetOrder(parent));
    }

    public override SceneObject CreateFromText(string text, SceneObject? parent = null) =>
        Plan(TemplateParser.Parse(text, "text"), "text").Create(this, parent, GetOrder(parent));

    /// <summary>The file of styles that an element stands in, if any, for errors to name it.</summary>
    internal string? StyleFileOf(TemplateElement element) => _styleFiles.GetValueOrDefault(element);

    internal TemplateElement? FindStyle(string name) => _styles.GetValueOrDefault(name);

    internal Type? FindComponent(string className) => _components.GetValueOrDefault(className);

    internal TemplatePlan GetPlan(string path)
    {
        if (!_plans.TryGetValue(path, out var plan))
            _plans[path] = plan = Plan(Parse(path), path);
        return plan;
    }

    /// <summary>What is wrong with a template, and what would be right, without showing it.</summary>
    public List<TemplateException> Check(string path)
    {
        var planner = new TemplatePlanner(this, path);
        try
        {
            planner.Plan(Parse(path));
        }
        catch (TemplateException error)
        {
            return [.. planner.Problems, error];
        }
        return [.. planner.Problems, .. ModelPaths.Check(planner, path)];
    }

    private TemplatePlan Plan(TemplateElement template, string file)
    {
        var planner = new TemplatePlanner(this, file);
        var plan = planner.Plan(template);
        foreach (var problem in planner.Problems)
            Kiv.Common.Debug.LogWarning(problem.Message);
        return plan;
    }

    internal static Type MemberType(MemberInfo member) => TypeOf(member);

    internal static void SetMember(object owner, MemberInfo member, object? value) => Set(owner, member, value);

    protected override SceneObject CreateTop(string path, SceneObject? parent) =>
        IsOfInterface(path) ? GetPlan(path).Create(this, parent, GetOrder(parent)) : base.CreateTop(path, parent);

    private static int GetOrder(SceneObject? parent) => parent?.FindAbove<Canvas>()?.SortingOrder ?? 0;

    private bool IsOfInterface(string path) => TopOf(Parse(path), path).Kind == "template";

    /// <summary>Runs again when a patch has changed files: its screens may need its styles.</summary>
    private void ReadStyles()
    {
        _plans.Clear();
        _styles.Clear();
        _styleFiles.Clear();
        foreach (var path in Resources.PathsBelow(StylesPath + "/").Prepend(StylesPath))
            if (Resources.Load<TextResource>(path) is { } styles)
                AddStyles(styles.Text, path);
    }

    private void Remember(TemplateElement element, string file)
    {
        _styleFiles[element] = file;
        foreach (var child in element.Children)
            Remember(child, file);
    }

    private static Padding ReadPadding(string text) => text.Split(',').Select(float.Parse).ToArray() switch
    {
        [var all] => new Padding(all),
        [var x, var y] => new Padding(x, y, x, y),
        [var left, var top, var right, var bottom] => new Padding(left, top, right, bottom),
        _ => throw new FormatException($"'{text}' should be one length, two (across, up) or four (left, top, right, bottom)"),
    };
}
