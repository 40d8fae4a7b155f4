using System.Numerics;
using System.Reflection;
using Kiv.Engine.Content;
using Kiv.Engine.Drawing;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>
/// Creates screens, popups and rows from their text files. Each file is read and checked only once. docs/templates.md describes the format.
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

    /// <summary>The templates of the running host. View models and rows are found in all assemblies of the game.</summary>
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
            // PERF: loading an assembly's types is slow. Assemblies that don't refer to the engine contain no components, so they are
            // skipped.
            .Where(static assembly => assembly.GetReferencedAssemblies().Append(assembly.GetName()).Any(static name => name.Name == "Kiv.Engine"))
            // Some controls of the interface have the same name as a plain control of the engine. They come later and replace it.
            .OrderBy(static assembly => assembly == typeof(Host).Assembly ? 0 : 1);

    /// <summary>
    /// Creates a template whose drawing orders begin at <paramref name="order"/>. Returns null if the template doesn't exist.
    /// </summary>
    public SceneObject? Create(string path, SceneObject parent, int order) =>
        !Exists(path) ? null : IsOfInterface(path) ? GetPlan(path).Create(this, parent, order) : Create(path, parent);

    /// <summary>Returns the size that the template gives its top element.</summary>
    public Vector2 GetSize(string path) => GetPlan(path).Top.Layout.Size ?? Vector2.Zero;

    /// <summary>Returns the number of drawing orders that the template needs, or 0 if it contains no scene objects.</summary>
    public int CountOrders(string path) => Exists(path) ? GetPlan(path).Orders : 0;

    /// <summary>
    /// Reads styles. Each line is the name of a style, followed by its values. Elements below the line are created inside each element that
    /// has the style.
    /// </summary>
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

    /// <summary>Prepares the file of a screen or row now, so that its first use is fast.</summary>
    public void Preload(string path)
    {
        if (Exists(path) && Parse(path).Children is [{ Kind: "template" }, ..])
            GetPlan(path);
    }

    /// <summary>
    /// Prepares a template from a text. The returned function creates the objects below a parent, and can be called several times.
    /// </summary>
    public Func<SceneObject, SceneObject> Prepare(string text, string name)
    {
        var plan = Plan(TemplateParser.Parse(text, name), name);
        return parent => plan.Create(this, parent, GetOrder(parent));
    }

    public override SceneObject CreateFromText(string text, SceneObject? parent = null) =>
        Plan(TemplateParser.Parse(text, "text"), "text").Create(this, parent, GetOrder(parent));

    /// <summary>Returns the styles file that contains the element, or null. Error messages name this file.</summary>
    internal string? StyleFileOf(TemplateElement element) => _styleFiles.GetValueOrDefault(element);

    internal TemplateElement? FindStyle(string name) => _styles.GetValueOrDefault(name);

    internal Type? FindComponent(string className) => _components.GetValueOrDefault(className);

    internal TemplatePlan GetPlan(string path)
    {
        if (!_plans.TryGetValue(path, out var plan))
            _plans[path] = plan = Plan(Parse(path), path);
        return plan;
    }

    /// <summary>Returns all errors in a template, each with what would be right, without showing the template.</summary>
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

    /// <summary>Runs again after a patch has changed files, because new screens may need new styles.</summary>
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
