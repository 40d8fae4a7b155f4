using Kiv.Client.Ui.Framework.Binding;
using Kiv.Client.Ui.Framework.Templates;
using Kiv.Engine.Scene;
using Kiv.Engine.Templates;

namespace Kiv.Client.Ui.Framework.Anchors;

/// <summary>Makes another template its child: its own one, or one of its variants by key.</summary>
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

    /// <summary>Whether the screen loads the template itself.</summary>
    [Authored("manual")]
    public bool IsManual;

    [Authored("shown")]
    public bool InitialActivation = true;

    public ProxyData? HolderProxyData;
    public ProxyData.GameControlHolderField? HolderField;

    public int SortingOrder { get; set; }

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
            HolderField.ValueField |= IsManual;
            Serve(HolderField);
            if (HolderField.Value)
                return true;
        }
        if (!IsManual)
            DefaultLoad();
        return true;
    }

    public void DefaultLoad() => Load(TemplatePath);

    /// <summary>Loads a variant; an unknown key, or none, means the default. Nothing is swapped while something is loaded.</summary>
    public void DynamicLoad(string? subspeciesKey)
    {
        if (IsLoaded())
            return;
        var index = _subspecies.FindIndex(variant => variant.Key == subspeciesKey);
        if (index < 0)
            DefaultLoad();
        else
            Load(_subspecies[index].Path);
    }

    public void Load(string path)
    {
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

    public bool IsLoaded() => _controlRoot.IsAlive();

    public void Activate() => SetActive(true);

    public void Inactivate() => SetActive(false);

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
        field.IsActivated = () => IsActivated;
        field.GetData = () => ControlProxyData;
    }
}
