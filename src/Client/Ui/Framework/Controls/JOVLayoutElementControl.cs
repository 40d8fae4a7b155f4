/*
 * Holds two independent components. JOVLayoutElementControl gives its field a set of handlers that
 * write sizes straight into a LayoutElement. JOVReleaseControl keeps a list of selected objects
 * with their earlier active state, and Building derives from that list what is visible below the
 * control. Remove and Clear use the recorded state to put selected objects back.
 */
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>Lets the screen set the size that its element prefers in a row, column or grid.</summary>
[TemplateKind("layout")]
public sealed class JOVLayoutElementControl : Component, IJOVControl
{
    [FieldPath(typeof(ProxyData.LayoutElementField)), Authored("field")]
    public string ProxyFieldName = "";

    public ProxyData.LayoutElementField? ProxyField;

    public bool UpdateBindingProxy()
    {
        if (JOVDefaultControls.GetProxyDataInParent(this) is not { } model)
            return false;
        // Without a name there is nothing to bind, which counts as success. A name that can't be
        // resolved gives false.
        if (string.IsNullOrEmpty(ProxyFieldName))
            return true;
        ProxyField = model.Resolve<ProxyData.LayoutElementField>(ProxyFieldName, this);
        if (ProxyField == null)
            return false;
        // Added only once the field is found. The handlers keep this element, so later size
        // changes don't look it up again.
        var element = Object.GetOrAdd<LayoutElement>();
        ProxyField.OnSetMinWidth = value => element.MinWidth = value;
        ProxyField.OnSetMinHeight = value => element.MinHeight = value;
        ProxyField.OnSetPreferredWidth = value => element.PreferredWidth = value;
        ProxyField.OnSetPreferredHeight = value => element.PreferredHeight = value;
        ProxyField.OnSetFlexibleWidth = value => element.FlexibleWidth = value;
        ProxyField.OnSetFlexibleHeight = value => element.FlexibleHeight = value;
        return true;
    }
}

/// <summary>Shows only selected objects from its content, together with the objects that contain them.</summary>
[TemplateKind("release")]
public sealed class JOVReleaseControl : Component
{
    private readonly List<StReleaseControlData> _controls = [];

    public IReadOnlyList<StReleaseControlData> ReleaseControls => _controls;

    /// <param name="IsOriginalActive">Whether the object was active when it was selected.</param>
    public readonly record struct StReleaseControlData(SceneObject Control, bool IsOriginalActive);

    /// <summary>Selects an object. Objects that aren't below this control are ignored.</summary>
    public void Insert(SceneObject go, bool isRefresh)
    {
        // Refusing duplicates also protects the recorded state: a second entry would record what
        // Building has set, not what the object had before.
        if (IsContain(go) || go == Object || !go.IsBelow(Object))
            return;
        // The state has to be read before Building changes it. With isRefresh false, a caller can
        // add several objects and call Building once at the end.
        _controls.Add(new StReleaseControlData(go, go.ActiveSelf));
        if (isRefresh)
            Building();
    }

    public bool IsContain(SceneObject go) => FindIndexForControlData(go) >= 0;

    public int FindIndexForControlData(SceneObject go) => _controls.FindIndex(entry => entry.Control == go);

    public void Remove(SceneObject go)
    {
        var index = FindIndexForControlData(go);
        if (index >= 0)
        {
            // Building runs afterwards and has the last word. A restored object is hidden again if
            // it is a direct child of this control or a sibling of a shown object, unless it
            // contains another selected one.
            Restore(_controls[index]);
            _controls.RemoveAt(index);
        }
        Building();
    }

    /// <summary>Removes an object from the selection, but doesn't restore its old state.</summary>
    public void RemoveAt(int index)
    {
        if (index >= _controls.Count)
            return;
        _controls.RemoveAt(index);
        Building();
    }

    /// <summary>
    /// Shows each selected object and its parents up to this control, and hides their siblings.
    /// Example: the control holds A and B, and A holds A1 and A2. Selecting A1 gives the set A1 and
    /// A, so B and A2 are hidden. Objects inside a selected one keep their state.
    /// </summary>
    public void Building()
    {
        var shown = new HashSet<SceneObject>();
        foreach (var (control, _) in _controls)
            for (var at = control; control.IsAlive() && at != null && at != Object; at = at.Parent)
                shown.Add(at);
        // Needed for an empty selection: the set is then empty, the loop after this one does
        // nothing, and all direct children are hidden.
        foreach (var child in Object.Children)
            child.ActiveSelf = shown.Contains(child);
        foreach (var at in shown)
            foreach (var sibling in at.Parent!.Children)
                sibling.ActiveSelf = shown.Contains(sibling);
    }

    public void Clear()
    {
        foreach (var entry in _controls)
            Restore(entry);
        _controls.Clear();
    }

    protected override void OnDestroy() => Clear();

    /// <summary>
    /// A selected object may have been destroyed in the meantime, so only living ones are touched.
    /// </summary>
    private static void Restore(StReleaseControlData entry)
    {
        if (entry.Control.IsAlive())
            entry.Control.ActiveSelf = entry.IsOriginalActive;
    }
}
