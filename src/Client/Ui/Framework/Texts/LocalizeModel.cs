namespace Kiv.Client.Ui;

/// <summary>A value that localised texts show for a binding key.</summary>
public abstract class LocalizeModel(string key)
{
    public string Key => key;

    /// <summary>The number of handlers that share this value.</summary>
    internal int Users { get; set; }

    internal abstract object? Data { get; }
}

public sealed class LocalizeModel<T>(string key) : LocalizeModel(key)
{
    private T _value = default!;

    /// <summary>Setting the value formats all texts that show it again.</summary>
    public T Value
    {
        get => _value;
        set
        {
            _value = value;
            LocalizeDataCenter.Refresh(Key);
        }
    }

    internal override object? Data => _value;

    /// <summary>Sets the value without updating the texts.</summary>
    public void SetData(T value) => _value = value;
}

/// <summary>Connects the values that screens publish with the texts that show them.</summary>
internal static class LocalizeDataCenter
{
    private static readonly Dictionary<string, LocalizeModel> Models = [];
    private static readonly Dictionary<string, List<JOVLocalize>> Views = [];

    public static void AddView(string key, JOVLocalize view)
    {
        if (!Views.TryGetValue(key, out var views))
            Views[key] = views = [];
        views.Add(view);
    }

    public static void DeleteView(string key, JOVLocalize view)
    {
        if (Views.TryGetValue(key, out var views) && views.Remove(view) && views.Count == 0)
            Views.Remove(key);
    }

    /// <summary>Returns null if no screen publishes a value for the key.</summary>
    public static object? GetValue(string key) => Models.GetValueOrDefault(key)?.Data;

    public static LocalizeModel? GetModel(string key) => Models.GetValueOrDefault(key);

    public static void Bind(LocalizeModel model) => Models[model.Key] = model;

    public static void Unbind(string key) => Models.Remove(key);

    public static void Refresh(string key)
    {
        if (Views.TryGetValue(key, out var views))
            foreach (var view in views.ToArray())
                view.ApplyView();
    }
}

/// <summary>
/// The values that one screen publishes for localised texts. The screen creates the handler when it opens, and deletes it when it closes.
/// </summary>
public sealed class LocalizeModelHandler
{
    private static readonly Dictionary<string, LocalizeModelHandler> Handlers = [];
    private readonly Dictionary<string, LocalizeModel> _models = [];

    private LocalizeModelHandler(string name) => Name = name;

    public string Name { get; }

    /// <summary>Returns null if a handler with this name already exists.</summary>
    public static LocalizeModelHandler? CreateHandler(string handlerName)
    {
        var handler = new LocalizeModelHandler(handlerName);
        return Handlers.TryAdd(handlerName, handler) ? handler : null;
    }

    public static LocalizeModelHandler? GetHandler(string handlerName) => Handlers.GetValueOrDefault(handlerName);

    public static void DeleteHandler(ref LocalizeModelHandler? handler)
    {
        handler?.Clear();
        if (handler != null)
            Handlers.Remove(handler.Name);
        handler = null;
    }

    public LocalizeModel? GetModel(string key) => _models.GetValueOrDefault(key);

    /// <summary>
    /// Creates the value for a key, or shares the one that another handler has created. Returns null if this handler already has a value of
    /// another type.
    /// </summary>
    public LocalizeModel<T>? CreateModel<T>(string localizeKey)
    {
        if (_models.TryGetValue(localizeKey, out var own))
            return own as LocalizeModel<T>;
        var model = LocalizeDataCenter.GetModel(localizeKey) as LocalizeModel<T> ?? new LocalizeModel<T>(localizeKey);
        model.Users++;
        _models[localizeKey] = model;
        LocalizeDataCenter.Bind(model);
        return model;
    }

    public void DeleteModel<T>(ref LocalizeModel<T>? model)
    {
        if (model == null || !_models.ContainsKey(model.Key))
            return;
        DeleteModel(model.Key);
        model = null;
    }

    /// <summary>After the last user of a value has deleted it, texts can't show it any more.</summary>
    public void DeleteModel(string localizeKey)
    {
        if (_models.Remove(localizeKey, out var model) && --model.Users == 0)
            LocalizeDataCenter.Unbind(localizeKey);
    }

    public void Clear()
    {
        foreach (var key in _models.Keys.ToArray())
            DeleteModel(key);
    }
}
