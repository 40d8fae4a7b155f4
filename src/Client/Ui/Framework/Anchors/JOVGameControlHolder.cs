/*
 * Creates a template below its own object and connects it to the proxy data. UpdateBindingProxy
 * finds the holder's field, hands it the methods through which a screen controls the holder, and
 * then loads the default template unless loading is manual. All loading ends in Load, which does
 * nothing while a template is present; to change the variant, call Unload first.
 */
using Kiv.Engine.Templates;

namespace Kiv.Client.Ui;

/// <summary>Loads another template as a child: its default template, or one of several variants by key.</summary>
[TemplateKind("holder")]
public sealed class JOVGameControlHolder : Component, IJOVControl, IOrderSpan
{
    private readonly List<(string Key, string Path)> _subspecies = [];
    private SceneObject? _controlTemplateInst;
    private JOVProxyRoot? _controlRoot;

    [FieldPath(typeof(ProxyData.GameControlHolderField)), Authored]
    public string ControlHolderFieldName = "";

    [Authored("template")]
    public string TemplatePath = "";

    /// <summary>Whether the screen loads and unloads the template itself.</summary>
    [Authored("manual")]
    public bool IsManual;

    /// <summary>
    /// Applied at each load, so a template that is loaded again starts in this state and not in the
    /// one it had before Unload.
    /// </summary>
    [Authored("shown")]
    public bool InitialActivation = true;

    public ProxyData? HolderProxyData;
    public ProxyData.GameControlHolderField? HolderField;

    public int SortingOrder { get; set; }

    /// <summary>The line of this holder in its template, for error messages.</summary>
    internal int Line { get; set; } = 1;

    public ProxyData? ControlProxyData => IsLoaded() ? _controlRoot!.ProxyData : null;
    public bool IsActivated => IsLoaded() && _controlRoot!.Object.ActiveSelf;

    public void AddSubspecies(string key, string path) => _subspecies.Add((key, path));

    public bool UpdateBindingProxy()
    {
        HolderProxyData = JOVDefaultControls.GetProxyDataInParent(this);
        HolderField = string.IsNullOrEmpty(ControlHolderFieldName)
            ? null : HolderProxyData?.Resolve<ProxyData.GameControlHolderField>(ControlHolderFieldName, this);
        if (HolderField != null)
        {
            // Either side can ask for manual loading: a true value already in the field stays true
            // even if IsManual is false.
            HolderField.ValueField |= IsManual;
            Serve(HolderField);
            if (HolderField.Value)
                return true;
        }
        if (IsManual)
            return true;
        RefuseCircle();
        DefaultLoad();
        return true;
    }

    public void DefaultLoad() => Load(TemplatePath);

    /// <summary>Loads a variant. An unknown key or null loads the default template. Does nothing if a template is already loaded.</summary>
    public void DynamicLoad(string? subspeciesKey)
    {
        if (IsLoaded())
            return;
        // FindIndex gives -1 for null or an unknown key, and the first match if a key was added
        // twice.
        var index = _subspecies.FindIndex(variant => variant.Key == subspeciesKey);
        if (index < 0)
            DefaultLoad();
        else
            Load(_subspecies[index].Path);
    }

    public void Load(string path)
    {
        // TemplatePath is checked even when a variant is loaded, so a holder without a default
        // template loads no variants either.
        if (string.IsNullOrEmpty(TemplatePath) || string.IsNullOrEmpty(path) || IsLoaded())
            return;
        _controlTemplateInst = UiTemplates.Current.Create(path, Object, SortingOrder);
        if (_controlTemplateInst == null)
            return;
        _controlRoot = _controlTemplateInst.Get<JOVProxyRoot>();
        if (_controlRoot == null)
            return;
        _controlRoot.Object.ActiveSelf = InitialActivation;
        _controlRoot.Init();
        _controlRoot.UpdateBindingProxy();
    }

    public void Unload()
    {
        _controlTemplateInst?.Destroy();
        (_controlTemplateInst, _controlRoot) = (null, null);
    }

    /// <summary>
    /// Goes by the template's root and not by its object, so a template without a JOVProxyRoot
    /// never counts as loaded.
    /// </summary>
    public bool IsLoaded() => _controlRoot.IsAlive();

    public void Activate() => SetActive(true);

    public void Inactivate() => SetActive(false);

    // Throws if the templates load each other in a circle, which would never end. A holder that the screen loads itself can't continue such
    // a circle.
    private void RefuseCircle()
    {
        // Collects the paths from the outermost holder inwards. If a holds b and b holds a again,
        // the list grows from [a] to [b, a] to [a, b, a] and the match throws. The second last
        // path, b, is then the template that contains this holder, so Line refers to it.
        List<string> paths = [TemplatePath];
        for (var above = Above(this); above is { IsManual: false }; above = Above(above))
        {
            paths.Insert(0, above.TemplatePath);
            if (above.TemplatePath.Equals(TemplatePath, StringComparison.OrdinalIgnoreCase))
                throw new TemplateException(paths[^2], Line, $"these templates hold each other in a circle: {string.Join(", ", paths)}");
        }

        static JOVGameControlHolder? Above(JOVGameControlHolder holder) => holder.Object.Parent?.FindAbove<JOVGameControlHolder>();
    }

    /// <summary>
    /// Has no effect while nothing is loaded, and isn't remembered: the next Load uses
    /// InitialActivation.
    /// </summary>
    private void SetActive(bool active)
    {
        if (IsLoaded())
            _controlRoot!.Object.ActiveSelf = active;
    }

    private void Serve(ProxyData.GameControlHolderField field)
    {
        field.Load = DefaultLoad;
        field.DynamicLoad = DynamicLoad;
        field.Unload = Unload;
        field.Activate = Activate;
        field.Inactivate = Inactivate;
        field.IsLoaded = IsLoaded;
        // Wrapped in a lambda, as is the proxy data below, so that the field reads the current
        // state at each call and not the state at binding.
        field.IsActivated = () => IsActivated;
        field.GetData = () => ControlProxyData;
    }
}
