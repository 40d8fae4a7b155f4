/*
 * Turns the parsed lines of one template into a TemplatePlan, a tree of element and component
 * plans from which objects can be created repeatedly. Plan reads the class in the head.
 * ReadElement then flattens styles into tokens, adds components, reads the tokens into them, and
 * goes down through AddChild and PlanElement to the children. Open styles, bound paths and
 * problems gather in fields on the way, so UiTemplates makes a new planner for each template it
 * plans or checks. Errors that end the planning are thrown as TemplateException, and lesser ones
 * go to Problems.
 */
using System.Collections.Concurrent;
using System.Globalization;
using System.Reflection;
using Kiv.Engine.Drawing;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>Prepares one template: applies styles and repetitions, converts texts to values, and checks names.</summary>
internal sealed class TemplatePlanner(UiTemplates templates, string file)
{
    /// <summary>
    /// Shared by all planners, since the answer depends only on the type. A type without such a
    /// member is stored too, as null, so that it isn't searched again.
    /// </summary>
    private static readonly ConcurrentDictionary<Type, (MemberInfo Member, Type Kind)?> PathMembers = new();

    /// <summary>
    /// Paths of the templates now being inlined by 'use', the innermost last. Inline finds circles
    /// with it, and Error takes the file name from its end.
    /// </summary>
    private readonly List<string> _used = [];
    private readonly List<string> _stylesOpen = [];
    /// <summary>
    /// Elements whose subtree is being planned. They are compared by identity because
    /// TemplateElement is a record, and two lines with equal content are still different elements.
    /// </summary>
    private readonly HashSet<TemplateElement> _elementsOpen = new(ReferenceEqualityComparer.Instance);
    /// <summary>
    /// Set by ReadHead when the head names a class derived from ProxyData, and null otherwise.
    /// Repeat needs it to resolve array paths.
    /// </summary>
    private Type? _model;

    /// <summary>The paths to which controls are bound, with the kind of field that each needs and the line that names it.</summary>
    public List<(string Path, Type Kind, TemplateElement Element)> Paths { get; } = [];

    public Type? Model => _model;

    /// <summary>Errors in the template that don't prevent its creation.</summary>
    public List<TemplateException> Problems { get; } = [];

    /// <param name="lines">The lines of the file, as children of an element without a kind.</param>
    public TemplatePlan Plan(TemplateElement lines)
    {
        var head = TemplateFactory.TopOf(lines, file);
        var top = new ElementPlan(head) { Name = Path.GetFileName(file) };
        // ReadHead returns false for a row class, so only the template of a view model can get a
        // separate body below.
        var isScreen = head.Kind == "template" && ReadHead(head, top);
        var body = top;
        if (isScreen && head.First(TokenType.Size) is { } size)
        {
            // The top element always fills its slot. The size in the template belongs to a body element in the middle.
            top.Layout.Read(size, templates.Values.Convert);
            // The size is read twice: into top, where UiTemplates.GetSize finds it, and into body
            // when ReadElement goes through the tokens of the head. Without a size, body and top
            // are the same plan.
            top.Children.Add(body = new ElementPlan(head) { Name = "Body" });
        }
        ReadElement(head, body);
        // ReadElement has planned the lines below the head. Skip(1) passes over the head itself,
        // and the other lines at the top level join body as components or children.
        foreach (var line in lines.Children.Skip(1))
            if (line.Kind[0] == '+')
                body.Components.Add(PlanComponent(line));
            else
                AddChild(line, body);
        return new TemplatePlan(file, top);
    }

    /// <summary>Returns whether the template belongs to a view model.</summary>
    private bool ReadHead(TemplateElement head, ElementPlan top)
    {
        if (head.First(TokenType.Word) is not { } name)
            throw Error(head, "after 'template' the class of its view model or row must follow");
        var type = templates.FindComponent(name.Name)
            ?? throw Error(head, $"there is no component class '{name.Name}'");
        // IsSubclassOf is false for ProxyData itself. A class that isn't derived from it still
        // becomes a component, but _model stays null, so 'each' can then only count to a number.
        if (type.IsSubclassOf(typeof(ProxyData)))
        {
            _model = type;
            top.Components.Add(new ComponentPlan(typeof(JOVProxyRoot), head));
        }
        top.Components.Add(new ComponentPlan(type, head));
        return _model != null;
    }

    private ElementPlan PlanElement(TemplateElement element)
    {
        // Add returns false if this element is already open. That happens when a line below a
        // style has the same style: planning it would add the style's lines again, and the
        // recursion would never end.
        if (!_elementsOpen.Add(element))
            throw Error(element, $"this {element.Kind} has the style that it is a part of, so it would hold itself for ever");
        var plan = new ElementPlan(element) { Name = GetDefaultName(element) };
        ReadElement(element, plan);
        // Closed again, so that the same line of a style can be planned for the next element that
        // has the style.
        _elementsOpen.Remove(element);
        return plan;
    }

    /// <summary>
    /// An object without a #Name is named after its field, member or click method, so that tutorials and journeys can find it.
    /// </summary>
    private static string GetDefaultName(TemplateElement element) =>
        (element.First(TokenType.Binding) ?? element.First(TokenType.Member))?.Name ?? element.Attribute("click") ?? element.Kind;

    /// <summary>
    /// The order of steps matters. Components come first because ReadMember searches those already
    /// in the plan. Texts follow all other tokens because the style of a caption depends on Cut,
    /// Tone and IsGroup, which those tokens can set. Child elements come last, those of the styles
    /// before the element's own.
    /// </summary>
    private void ReadElement(TemplateElement element, ElementPlan plan)
    {
        var parts = new List<TemplateElement>();
        // Flatten also fills parts with the lines that stand below the styles, still unplanned.
        var tokens = Flatten(element, parts);
        var main = AddMainComponent(element, plan);
        foreach (var part in parts)
            if (part.Kind[0] == '+')
                plan.Components.Add(PlanComponent(part));
        foreach (var line in element.Children)
            if (line.Kind[0] == '+')
                plan.Components.Add(PlanComponent(line));
        foreach (var token in tokens)
            if (token.Type is not (TokenType.Key or TokenType.Literal))
                ReadToken(token, element, plan, main);
        foreach (var token in tokens)
            if (token.Type is TokenType.Key or TokenType.Literal)
                AddText(token, element, plan, main);
        // Tested only after all tokens are read, because the row template can be named by a style
        // as well as by the element.
        if (main?.Type == typeof(JOVScrollView) && !main.Members.Exists(static entry => entry.Member.Name == nameof(JOVScrollView.ScrollItemViewResource)))
            Problems.Add(Error(element, $"the list {plan.Name} names no template for its rows, such as row=UI/Plaza/person"));
        // For these types the child elements stay out of the plan. Their '+' lines have been added
        // as components above all the same.
        if (main != null && typeof(ITemplateReader).IsAssignableFrom(main.Type))
            return;
        foreach (var part in parts)
            AddChild(part, plan);
        foreach (var line in element.Children)
            AddChild(line, plan);
    }

    /// <summary>Returns the tokens of the element's styles, followed by the element's own. Later tokens override earlier ones.</summary>
    private List<TemplateToken> Flatten(TemplateElement element, List<TemplateElement> parts)
    {
        var tokens = new List<TemplateToken>();
        // The default style has the name of the kind, so a 'vbox' starts with the tokens of a
        // style 'vbox', if there is one. It goes first so that everything on the element overrides
        // it. IsBare looks into the styles that the element names itself, but not into styles
        // named by those.
        if (element.Kind != "template" && !element.Tokens.Any(IsBare))
            AddStyle(element.Kind, tokens, parts);
        // The first word of a template's head is the class that ReadHead has read, so it must not
        // be taken for a style or member.
        var isFirstWord = element.Kind == "template";
        foreach (var token in element.Tokens)
        {
            // A word that names a style is replaced by the tokens of that style at its place in
            // the line, so it overrides values to its left. Any other word stays as a token, for
            // ReadMember to find a member of that name.
            if (token.Type != TokenType.Word)
                tokens.Add(token);
            else if (isFirstWord)
                isFirstWord = false;
            else if (token.Name != "bare" && !AddStyle(token.Name, tokens, parts))
                tokens.Add(token);
        }
        return tokens;
    }

    /// <summary>
    /// The word "bare" omits the default style for this kind of element. It can stand on the element or in one of its styles.
    /// </summary>
    private bool IsBare(TemplateToken token) => token.Type == TokenType.Word
        && (token.Name == "bare" || templates.FindStyle(token.Name)?.Tokens.Any(static other => other is { Type: TokenType.Word, Name: "bare" }) == true);

    /// <summary>
    /// Appends the tokens of a style and the lines below it, or returns false if there is no such
    /// style. Styles named inside it are expanded in place: if style 'a' holds the word 'b' and
    /// then x=1, the tokens of 'b' come first and x=1 overrides them.
    /// </summary>
    private bool AddStyle(string name, List<TemplateToken> tokens, List<TemplateElement> parts)
    {
        if (templates.FindStyle(name) is not { } style)
            return false;
        if (_stylesOpen.Contains(style.Kind))
            throw Error(style, $"these styles name each other in a circle: {string.Join(", ", _stylesOpen)}");
        _stylesOpen.Add(style.Kind);
        // A word equal to the style's own name is kept as a token instead of being expanded. A
        // style 'column' can therefore contain the word 'column' to set that member, without
        // counting as a circle.
        foreach (var token in style.Tokens)
            if (token.Name != "bare" && (token.Type != TokenType.Word || token.Name == name || !AddStyle(token.Name, tokens, parts)))
                tokens.Add(token);
        _stylesOpen.Remove(style.Kind);
        parts.AddRange(style.Children);
        return true;
    }

    /// <summary>
    /// Adds the component that belongs to the kind and returns it. For 'template', 'box' and 'node'
    /// it returns null: such an element can't be bound to a field, and its text goes into a child.
    /// </summary>
    private ComponentPlan? AddMainComponent(TemplateElement element, ElementPlan plan)
    {
        ComponentPlan? main = null;
        switch (element.Kind)
        {
            case "template" or "box" or "node":
                return null;
            case "hbox" or "vbox":
                main = new ComponentPlan(typeof(StackLayout), element);
                main.Members.Add((typeof(StackLayout).GetProperty(nameof(StackLayout.IsColumn))!, element.Kind == "vbox"));
                plan.IsGroup = true;
                break;
            case "grid":
                main = new ComponentPlan(typeof(GridLayout), element);
                plan.IsGroup = true;
                break;
            case "toggles":
                // Tabs stand side by side. The word "column" arranges them vertically.
                main = new ComponentPlan(typeof(JOVToggleGroup), element);
                // Added before main, so ReadMember asks the StackLayout first, and a member that
                // both types have is set there.
                plan.Components.Add(new ComponentPlan(typeof(StackLayout), element));
                plan.IsGroup = true;
                break;
            default:
                main = new ComponentPlan(FindKind(element), element);
                break;
        }
        plan.Components.Add(main);
        // The span is counted in drawing orders: a renderer takes one, and an anchor reserves
        // AnchorSpan of them. Other types keep the function that the plan started with.
        if (main.Type.IsSubclassOf(typeof(Renderer)))
            plan.GetSceneSpan = static () => 1;
        else if (main.Type == typeof(JOVObjectAnchor))
            plan.GetSceneSpan = static () => SortingOrders.AnchorSpan;
        return main;
    }

    private Type FindKind(TemplateElement element) => templates.KindOf(element.Kind)
        ?? throw Error(element, $"there is no '{element.Kind}'; there are {string.Join(", ", templates.Kinds)}");

    /// <summary>
    /// Plans a '+' line. Its tokens are read without expanding styles. The holder only gives
    /// ReadToken a plan to work on, so members are looked up in this component and not in others of
    /// the element.
    /// </summary>
    private ComponentPlan PlanComponent(TemplateElement element)
    {
        var component = new ComponentPlan(FindKind(element), element);
        var holder = new ElementPlan(element);
        holder.Components.Add(component);
        foreach (var token in element.Tokens)
            ReadToken(token, element, holder, component);
        return component;
    }

    /// <summary>
    /// ReadElement passes in all its lines, including the '+' lines that it has already made into
    /// components, so those are skipped here.
    /// </summary>
    private void AddChild(TemplateElement line, ElementPlan parent)
    {
        switch (line.Kind)
        {
            case "each":
                Repeat(line, parent);
                break;
            case "use":
                Inline(line, parent);
                break;
            default:
                if (line.Kind[0] != '+')
                    parent.Children.Add(PlanElement(line));
                break;
        }
    }

    /// <summary>
    /// Handles <c>each i in Path</c>. Repeats the lines below it for each element of an array, and replaces $i by the element's index.
    /// </summary>
    private void Repeat(TemplateElement line, ElementPlan parent)
    {
        if (line.Tokens is not [{ Name: var variable }, { Name: "in" }, { Name: var path }, ..])
            throw Error(line, "this reads: each NAME in PATH");
        // 'each i in 3' gives the indices 0, 1 and 2, and 'each i in 0' adds nothing. Anything but
        // a number is a path in the view model, so without a model it leads to the error below.
        var indices = int.TryParse(path, out var count) ? [.. Enumerable.Range(0, count).Select(static index => index.ToString())]
            : _model == null ? null : ModelPaths.GetIndices(_model, path);
        // Replace also fills nested lines, so an inner 'each' can use the outer $i in its path.
        foreach (var index in indices ?? throw Error(line, $"'{path}' is no array whose elements have names or numbers"))
            foreach (var child in line.Children)
                AddChild(Replace(child, new Dictionary<string, string> { [variable] = index }), parent);
    }

    /// <summary>
    /// Handles <c>use Part name=value</c>. Inserts the elements of another file, and replaces the $names in it by the values.
    /// </summary>
    private void Inline(TemplateElement line, ElementPlan parent)
    {
        var path = line.First(TokenType.Word)?.Name ?? throw Error(line, "after 'use' the path of a template must follow");
        if (!templates.Exists(path))
            throw Error(line, $"there is no template '{path}'");
        // Only templates that are still open count, so the same part can be used twice side by
        // side.
        if (_used.Append(file).Contains(path, StringComparer.OrdinalIgnoreCase))
            throw Error(line, $"these templates use each other in a circle: {string.Join(", ", [file, .. _used, path])}");
        var values = new Dictionary<string, string>();
        foreach (var token in line.Tokens)
            if (token.Type == TokenType.Attribute && !values.TryAdd(token.Name, token.Value))
                throw Error(line, $"'{token.Name}' is given twice");
        // The rest of the line, such as a position, and the lines below it belong to the first inserted element.
        var extra = line.Tokens.Where(token => token.Type != TokenType.Word || token.Name != path).ToList();
        _used.Add(path);
        foreach (var (index, child) in templates.Parse(path).Children.Index())
        {
            var replaced = Replace(child, values);
            // IsUsed looks at the unfilled child, because in the filled copy the $names are gone.
            // With 'use Part title=Hi x=2' and a first element that contains $title, only x=2 is
            // appended. It stands last and so overrides the element's own value.
            if (index == 0)
                replaced = WithChildren(replaced with { Tokens = [.. replaced.Tokens, .. extra.Where(token => !IsUsed(child, token.Name))] },
                    replaced.Children.Concat(line.Children));
            AddChild(replaced, parent);
        }
        _used.Remove(path);
    }

    private static bool IsUsed(TemplateElement element, string variable) =>
        element.Tokens.Any(token => token.Name.Contains('$' + variable) || token.Value.Contains('$' + variable))
        || element.Children.Any(child => IsUsed(child, variable));

    /// <summary>
    /// Returns a filled copy of the whole subtree. The source must stay unchanged because Repeat
    /// fills the same lines once for each index: 'slot$i' becomes 'slot0', then 'slot1'. A $name
    /// without a value is left as it is, for an inner 'each' to fill.
    /// </summary>
    private static TemplateElement Replace(TemplateElement element, Dictionary<string, string> values)
    {
        string Fill(string text)
        {
            foreach (var (name, value) in values)
                text = text.Replace('$' + name, value);
            return text;
        }
        var tokens = element.Tokens.Select(token => token with { Name = Fill(token.Name), Value = Fill(token.Value) }).ToArray();
        return WithChildren(new TemplateElement(Fill(element.Kind), tokens, element.Line), element.Children.Select(child => Replace(child, values)));
    }

    /// <summary>
    /// The children go into a new element, so the list of the given element doesn't grow.
    /// </summary>
    private static TemplateElement WithChildren(TemplateElement element, IEnumerable<TemplateElement> children)
    {
        var copy = new TemplateElement(element.Kind, element.Tokens, element.Line);
        copy.Children.AddRange(children);
        return copy;
    }

    private void ReadToken(TemplateToken token, TemplateElement element, ElementPlan plan, ComponentPlan? main)
    {
        // Values are converted deep inside these calls, where the line isn't known. The catch
        // turns format and overflow errors into a TemplateException that names the token and the
        // line.
        try
        {
            // The layout is asked first, so a token that it accepts never reaches a component's
            // member of the same name.
            if (plan.Layout.Read(token, templates.Values.Convert))
                return;
            switch (token.Type)
            {
                case TokenType.Name:
                    plan.Name = token.Name;
                    break;
                case TokenType.Member:
                    plan.Member = token.Name;
                    break;
                case TokenType.Binding:
                    Bind(token.Name, element, main);
                    break;
                case TokenType.ShownBy or TokenType.HiddenBy:
                    // The state before the field is applied: an element shown by a field starts
                    // inactive, and one hidden by a field starts active.
                    plan.IsActive = token.Type == TokenType.HiddenBy;
                    var active = new ComponentPlan(typeof(JOVActive), element);
                    Bind(token.Name, element, active, typeof(ProxyData.BoolField), nameof(JOVActive.TextFieldName));
                    plan.Components.Add(active);
                    break;
                default:
                    ReadMember(token, element, plan, main);
                    break;
            }
        }
        catch (Exception error) when (error is FormatException or OverflowException)
        {
            throw Error(element, $"{token.Name}: {error.Message}");
        }
    }

    private void ReadMember(TemplateToken token, TemplateElement element, ElementPlan plan, ComponentPlan? main)
    {
        // These names are handled before the search for a member. 'scale' and 'angle' give way if
        // a component has a member of that name, and 'click' is taken only on a Button. 'lay'
        // marks the plan as a group and then still goes through the search.
        switch (token)
        {
            case { Type: TokenType.Attribute, Name: "active" }:
                plan.IsActive = token.Value != "false";
                return;
            case { Type: TokenType.Attribute, Name: "lay" }:
                plan.IsGroup = true;
                break;
            case { Type: TokenType.Attribute, Name: "scale" } when !HasMember(plan, "scale"):
                plan.Scale = float.Parse(token.Value, CultureInfo.InvariantCulture);
                return;
            case { Type: TokenType.Attribute, Name: "angle" } when !HasMember(plan, "angle"):
                plan.Angle = float.Parse(token.Value, CultureInfo.InvariantCulture);
                return;
            case { Type: TokenType.Attribute, Name: "click" } when main != null && typeof(Button).IsAssignableFrom(main.Type):
                main.ClickMethod = token.Value;
                return;
        }
        if (main?.Type == typeof(JOVGameControlHolder) && ReadHolder(token, element, plan, main))
            return;
        foreach (var component in plan.Components)
        {
            if (!TemplateFactory.MembersOf(component.Type).TryGetValue(token.Name, out var member))
                continue;
            // The first component with this member gets the value. Entries are appended, so a
            // member set by a style and again by the element stands in the list twice, the
            // element's value last.
            component.Members.Add((member, Convert(token, member, element)));
            if (component.Type == typeof(JOVScrollView) && member.Name == nameof(JOVScrollView.ScrollItemViewResource))
            {
                // A missing row template is only reported. The span is a function, so the row
                // template isn't planned until somebody asks for the number of orders.
                ExpectTemplate(token.Value, element);
                plan.GetSceneSpan = () => templates.CountOrders(token.Value);
            }
            return;
        }
        var known = plan.Components.SelectMany(component => TemplateFactory.MembersOf(component.Type).Keys).Distinct().Order(StringComparer.OrdinalIgnoreCase);
        throw Error(element, $"'{token.Name}' is neither a style nor a member of this {element.Kind}, which has {string.Join(", ", known)}");
    }

    /// <summary>A missing picture is only reported. The screen still opens, with a gap where the picture should be.</summary>
    private object? Convert(TemplateToken token, MemberInfo member, TemplateElement element)
    {
        var type = UiTemplates.MemberType(member);
        if (token.Type == TokenType.Word || type != typeof(Sprite) && type != typeof(Texture))
            return templates.Values.Convert(token, type);
        var content = type == typeof(Sprite) ? (object?)templates.Resources.Load<Sprite>(token.Value) : templates.Resources.Load<Texture>(token.Value);
        if (content == null)
            Problems.Add(Error(element, $"there is no picture '{token.Value}'"));
        return content;
    }

    private void ExpectTemplate(string path, TemplateElement element)
    {
        if (!templates.Exists(path))
            Problems.Add(Error(element, $"there is no template '{path}'"));
    }

    private bool HasMember(ElementPlan plan, string name) => plan.Components.Exists(component => TemplateFactory.MembersOf(component.Type).ContainsKey(name));

    /// <summary>Reads a template path of a holder. A path alone is the default template, and one after a key is a variant.</summary>
    private bool ReadHolder(TemplateToken token, TemplateElement element, ElementPlan plan, ComponentPlan holder)
    {
        // 'UI/Plaza/person' alone sets TemplatePath, while 'vip=UI/Plaza/person' adds that path
        // under the key 'vip'. A token without a slash, or one named like a member of the holder,
        // returns false and is read as an ordinary member.
        var path = token.Type == TokenType.Word ? token.Name : token.Value;
        if (!path.Contains('/') || TemplateFactory.MembersOf(holder.Type).ContainsKey(token.Name))
            return false;
        ExpectTemplate(path, element);
        holder.Prepare += component => ((JOVGameControlHolder)component).Line = element.Line;
        if (token.Type == TokenType.Word)
            holder.Members.Add((typeof(JOVGameControlHolder).GetField(nameof(JOVGameControlHolder.TemplatePath))!, path));
        else
            holder.Prepare += component => ((JOVGameControlHolder)component).AddSubspecies(token.Name, path);
        // Kept in a local because a function that read plan.GetSceneSpan when called would call
        // itself. Each path wraps the one before, so templates that need 3 and 5 orders give a
        // span of at least 5.
        var others = plan.GetSceneSpan;
        plan.GetSceneSpan = () => Math.Max(others(), templates.CountOrders(path));
        return true;
    }

    /// <summary>
    /// Binds to the member that the component's type marks with FieldPathAttribute. It fails for an
    /// element without a main component and for a type without such a member.
    /// </summary>
    private void Bind(string path, TemplateElement element, ComponentPlan? component)
    {
        if (component == null || FindPathMember(component.Type) is not { } found)
            throw Error(element, $"a {element.Kind} follows no field");
        Bind(path, element, component, found.Kind, found.Member.Name);
    }

    /// <summary>
    /// Stores the path unconverted and doesn't test whether the model has such a field.
    /// UiTemplates.Check hands the planner to ModelPaths.Check for that after planning.
    /// </summary>
    private void Bind(string path, TemplateElement element, ComponentPlan component, Type kind, string memberName)
    {
        component.Members.Add((component.Type.GetMember(memberName)[0], path));
        Paths.Add((path, kind, element));
    }

    internal static (MemberInfo Member, Type Kind)? FindPathMember(Type type) => PathMembers.GetOrAdd(type, SearchPathMember);

    /// <summary>
    /// Reflection promises no order of members, so a type should mark just one public member with
    /// the attribute.
    /// </summary>
    private static (MemberInfo Member, Type Kind)? SearchPathMember(Type type)
    {
        foreach (var member in type.GetMembers())
            if (member.GetCustomAttribute<FieldPathAttribute>() is { } path)
                return (member, path.Kind);
        return null;
    }

    /// <summary>On a text element, sets the text. Any other control gets a text element of its own.</summary>
    private void AddText(TemplateToken token, TemplateElement element, ElementPlan plan, ComponentPlan? main)
    {
        // The caption is planned like a written 'text' line, so it gets the default style of
        // 'text' too. The recursion ends there as long as the kind 'text' stands for a Label.
        if (main == null || !typeof(Label).IsAssignableFrom(main.Type))
        {
            plan.Children.Add(PlanElement(new TemplateElement("text", [new(TokenType.Name, "Caption"), .. GetCaptionStyles(plan), token], element.Line)));
            return;
        }
        if (token.Type == TokenType.Literal)
        {
            main.Members.Add((typeof(Label).GetProperty(nameof(Label.Text))!, token.Name));
            return;
        }
        var localize = new ComponentPlan(typeof(JOVLocalize), element);
        localize.Members.Add((typeof(JOVLocalize).GetProperty(nameof(JOVLocalize.Key))!, token.Name));
        // The value of a key token lists binding keys: 'a,b' gives two of them, and an empty value
        // leaves BindingKeys unset.
        if (token.Value.Length > 0)
            localize.Members.Add((typeof(JOVLocalize).GetProperty(nameof(JOVLocalize.BindingKeys))!, token.Value.Split(',')));
        // The text is there before the parts that change it, such as +padname, first see it.
        plan.Components.Insert(plan.Components.IndexOf(main) + 1, localize);
    }

    /// <summary>Chooses the style of a caption by the size and colour of its control.</summary>
    private IEnumerable<TemplateToken> GetCaptionStyles(ElementPlan plan)
    {
        var look = plan.Components.Find(static component => component.Type == typeof(ControlLook));
        // FindLast takes the value that overrides the earlier ones. If the look is missing or the
        // value is no string, the defaults below apply.
        string? Member(string name) => look?.Members.FindLast(entry => entry.Member.Name == name).Value as string;
        var cut = Member(nameof(ControlLook.Cut)) ?? "m";
        var tone = Member(nameof(ControlLook.Tone)) ?? "foam";
        // Ordered from general to specific, so that later styles override earlier ones. A lone
        // control with the cut 'l' and no tone asks for caption, caption-alone, caption-l and
        // caption-l-foam, and names without a style are dropped.
        string[] styles = ["caption", plan.IsGroup ? "" : "caption-alone", $"caption-{cut}", $"caption-{cut}-{tone}"];
        return styles.Where(style => templates.FindStyle(style) != null).Select(static style => new TemplateToken(TokenType.Word, style));
    }

    /// <summary>
    /// Names the styles file if the element comes from one, otherwise the innermost template being
    /// inlined, and otherwise the planner's own file.
    /// </summary>
    private TemplateException Error(TemplateElement element, string message) =>
        new(templates.StyleFileOf(element) ?? _used.LastOrDefault(file), element.Line, message);
}
