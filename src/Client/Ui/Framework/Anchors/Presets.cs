/*
 * Keeps a list of named content and answers lookups for a view-model field. Entries come from
 * template lines or from Add, and subclasses decide how a path becomes content. Binding places two
 * delegates in the field, which read the same list at each call, so entries added after binding
 * are found too.
 */
using Kiv.Engine.Drawing;
using Kiv.Engine.Templates;

namespace Kiv.Client.Ui;

/// <summary>Provides content to the screen by name. In templates, each line below this element is written <c>key=path</c>.</summary>
public abstract class JOVPreset<T> : Component, IJOVControl, ITemplateReader where T : class
{
    private readonly List<KeyValuePair<string, T?>> _presets = [];
    private ProxyData.PresetField<T>? _field;

    public IReadOnlyList<KeyValuePair<string, T?>> Presets => _presets;

    protected abstract string BindFieldName { get; }

    protected abstract T? Load(string path);

    public void Add(string key, T? content) => _presets.Add(KeyValuePair.Create(key, content));

    public void Read(TemplateElement element)
    {
        // Splits at the first equals sign only, so "a=b=c" gives the key "a" and the path "b=c". A
        // line without one is skipped.
        foreach (var line in element.Children)
            if (line.Kind.Split('=', 2) is [var key, var path])
                Add(key, Load(path));
    }

    /// <summary>
    /// Binds during setup, because the root initialises its controls before it binds them, so
    /// lookups already work when other controls bind.
    /// </summary>
    public void Init() => UpdateBindingProxy();

    public bool UpdateBindingProxy()
    {
        if (JOVDefaultControls.GetProxyDataInParent(this) is not { } model || string.IsNullOrEmpty(BindFieldName)
            || model.Resolve<ProxyData.PresetField<T>>(BindFieldName, this) is not { } field)
            return false;
        // Detaches the earlier field before attaching the new one. In the reverse order, binding
        // to the same field again would clear the new delegates.
        if (_field != null)
            (_field.FindSingleDelegate, _field.GetEntriesDelegate) = (null, null);
        _field = field;
        field.FindSingleDelegate = FindByKey;
        field.GetEntriesDelegate = () => _presets;
        return true;
    }

    /// <summary>Returns the first entry with this name. Ignores upper and lower case, and spaces around the name.</summary>
    public T? FindByKey(string? key)
    {
        key = (key ?? "").Trim();
        // Without a match, Find returns a default pair, whose value is null. An entry whose
        // content failed to load as null looks the same to the caller.
        return _presets.Find(entry => entry.Key.Trim().Equals(key, StringComparison.InvariantCultureIgnoreCase)).Value;
    }
}

[TemplateKind("templates")]
public sealed class JOVTemplatePreset : JOVPreset<string>
{
    [FieldPath(typeof(ProxyData.TemplatePresetField)), Authored("field")]
    public string FieldName = "";

    protected override string BindFieldName => FieldName;

    protected override string Load(string path) => path;
}

[TemplateKind("sprites")]
public sealed class JOVSpritePreset : JOVPreset<Sprite>
{
    [FieldPath(typeof(ProxyData.SpritePresetField)), Authored("field")]
    public string FieldName = "";

    protected override string BindFieldName => FieldName;

    protected override Sprite? Load(string path) => Host.Resources.Load<Sprite>(path);
}
