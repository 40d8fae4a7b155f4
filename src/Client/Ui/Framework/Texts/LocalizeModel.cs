namespace Kiv.Client.Ui;

/// <summary>A value that localised texts show under a binding key.</summary>
public abstract class LocalizeModel(string key)
{
    public string Key => key;

    /// <summary>How many handlers share it.</summary>
    internal int Users { get; set; }

    internal abstract object? Data { get; }
}

public sealed class LocalizeModel<T>(string key) : LocalizeModel(key)
{
    private T _value = default!;

    /// <summary>Every write formats the texts again.</summary>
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

    /// <summary>Stores without telling the texts.</summary>
    public void SetData(T value) => _value = value;
}

/// <summary>Joins the values that screens publish with the texts that show them.</summary>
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

    /// <summary>Null when nobody publishes under the key.</summary>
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

/// <summary>The values that one screen publishes; it makes a handler when it opens and deletes it when it closes.</summary>
public sealed class LocalizeModelHandler
{
    private static readonly Dictionary<string, LocalizeModelHandler> Handlers = [];
    private readonly Dictionary<string, LocalizeModel> _models = [];

    private LocalizeModelHandler(string name) => Name = name;

    public string Name { get; }

    /// <summary>Null while a handler of that name exists.</summary>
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

    /// <summary>The handler's value of that key. One that another handler made is shared; null when it has another type.</summary>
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

    /// <summary>The value is gone for the texts when its last user lets go of it.</summary>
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
