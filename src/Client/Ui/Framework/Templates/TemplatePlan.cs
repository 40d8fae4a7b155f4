using System.Numerics;
using System.Reflection;
using Kiv.Engine.Drawing;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>A component that creates its own parts after the template has set its members.</summary>
public interface IHasParts
{
    void MakeParts();

    /// <summary>The object that receives the elements that the template places inside this one.</summary>
    SceneObject Content { get; }
}

/// <summary>A template that has been read and checked, so that only its objects have to be created.</summary>
internal sealed class TemplatePlan(string file, ElementPlan top)
{
    private int _orders = -1;

    public ElementPlan Top => top;

    /// <summary>The number of drawing orders that the template needs. It is 0 if its canvas draws everything.</summary>
    public int Orders => _orders >= 0 ? _orders : CountOrders();

    /// <param name="order">The drawing order of the canvas around the template. The template's own orders follow it.</param>
    public SceneObject Create(UiTemplates templates, SceneObject? parent, int order) =>
        new TemplateMaker(templates, file, order).Create(top, parent, isInGroup: false, order);

    private int CountOrders()
    {
        // Set before counting, so that templates that contain each other don't count for ever.
        _orders = 0;
        return _orders = Count(top);
    }

    private static int Count(ElementPlan element)
    {
        var span = element.GetSceneSpan();
        var count = span > 0 ? span + 1 : 0;
        foreach (var child in element.Children)
            count += Count(child);
        return count;
    }
}

internal sealed class ElementPlan(TemplateElement element)
{
    public TemplateElement Element => element;
    public string Name { get; set; } = element.Kind;
    public LayoutSpec Layout { get; } = new();
    public List<ComponentPlan> Components { get; } = [];
    public List<ElementPlan> Children { get; } = [];

    /// <summary>Whether the element arranges its children one after another.</summary>
    public bool IsGroup { get; set; }

    public bool IsActive { get; set; } = true;

    /// <summary>The member of a component above that this element is assigned to.</summary>
    public string? Member { get; set; }

    public float Scale { get; set; } = 1;
    public float Angle { get; set; }

    /// <summary>
    /// Returns the number of drawing orders that the scene objects in this element need, or 0 if a canvas draws everything.
    /// </summary>
    public Func<int> GetSceneSpan { get; set; } = static () => 0;
}

internal sealed class ComponentPlan(Type type, TemplateElement element)
{
    public Type Type => type;
    public TemplateElement Element => element;
    public List<(MemberInfo Member, object? Value)> Members { get; } = [];

    /// <summary>The method of a component above that runs on a click.</summary>
    public string? ClickMethod { get; set; }

    public Action<Component>? Prepare { get; set; }

    public Component Create()
    {
        var component = (Component)Activator.CreateInstance(type)!;
        foreach (var (member, value) in Members)
            UiTemplates.SetMember(component, member, value);
        Prepare?.Invoke(component);
        return component;
    }
}

/// <summary>Creates the objects of one template.</summary>
internal sealed class TemplateMaker(UiTemplates templates, string file, int order)
{
    private int _order = order;

    public SceneObject Create(ElementPlan plan, SceneObject? parent, bool isInGroup, int canvasOrder)
    {
        // The object is inactive until it is complete, so that its components start with all values from the template.
        var sceneObject = new SceneObject(plan.Name, parent, active: false);
        try
        {
            Fill(plan, sceneObject, isInGroup, canvasOrder);
            sceneObject.ActiveSelf = plan.IsActive;
            return sceneObject;
        }
        catch (Exception error)
        {
            sceneObject.Destroy();
            if (TemplateFactory.IsFaultOfText(error))
                throw TemplateFactory.Located(error, file, plan.Element);
            throw;
        }
    }

    private void Fill(ElementPlan plan, SceneObject sceneObject, bool isInGroup, int canvasOrder)
    {
        var rect = sceneObject.Add<UiRect>();
        plan.Layout.Apply(sceneObject, rect, isInGroup);
        if (plan.Scale != 1)
            sceneObject.Transform.Scale = new Vector3(plan.Scale);
        if (plan.Angle != 0)
            sceneObject.Transform.Angle = plan.Angle;

        var span = plan.GetSceneSpan();
        if (span > 0)
        {
            _order++;
        }
        else if (_order > canvasOrder)
        {
            // A scene object comes before this element. To be drawn in front of it, the element needs a canvas with a higher order.
            sceneObject.Add<Canvas>().SortingOrder = canvasOrder = _order;
        }
        AddComponents(plan, sceneObject, span);
        _order += span;

        var content = sceneObject;
        for (var i = 0; i < sceneObject.Components.Count; i++)
        {
            if (sceneObject.Components[i] is not IHasParts parts)
                continue;
            parts.MakeParts();
            content = parts.Content;
        }
        foreach (var child in plan.Children)
            Create(child, content, plan.IsGroup, canvasOrder);
        if (plan.Member != null)
            MemberAssigner.Assign(templates, plan.Member, sceneObject, plan.Element, file);
    }

    private void AddComponents(ElementPlan plan, SceneObject sceneObject, int span)
    {
        foreach (var part in plan.Components)
        {
            var component = part.Create();
            sceneObject.Add(component);
            if (component is IOrderSpan content)
                content.SortingOrder = _order;
            else if (component is Renderer renderer)
                renderer.SortOrder += _order;
            if (component is ITemplateReader reader)
                reader.Read(part.Element);
            if (part.ClickMethod != null)
                Connect((Button)component, part.ClickMethod, part.Element);
            if (component is ProxyData model)
                sceneObject.Get<JOVProxyRoot>()!.ProxyData = model;
        }
    }

    private void Connect(Button button, string methodName, TemplateElement element)
    {
        for (var above = button.Object.Parent; above != null; above = above.Parent)
            foreach (var component in above.Components)
                if (component.GetType().GetMethod(methodName, BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic, []) is { } method)
                {
                    button.Clicked += method.CreateDelegate<Action>(component);
                    return;
                }
        throw new TemplateException(file, element.Line, $"no component above has a method '{methodName}()'");
    }
}
