using System.Text.RegularExpressions;
using Kiv.Engine.Templates;
using Kiv.Engine.Text;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>
/// Shows a localised text on the label of its object. Placeholders in the text show the values that screens publish under the binding keys,
/// in the same order.
/// </summary>
[TemplateKind("localize")]
public sealed partial class JOVLocalize : Component
{
    private static readonly HashSet<JOVLocalize> All = [];
    private readonly List<string> _registered = [];
    private string _key = "";

    static JOVLocalize() => I18N.LocaleChanged += RefreshAll;

    /// <summary>The category and name of the text, such as "COMMON:WORD_OK".</summary>
    [Authored]
    public string Key
    {
        get => _key;
        set
        {
            _key = value;
            if (IsActive)
                ApplyView();
        }
    }

    [Authored("args")]
    public string[] BindingKeys { get; set; } = [];

    /// <summary>Updates all localised texts after the language has changed.</summary>
    public static void RefreshAll()
    {
        Fonts.Speak(I18N.Tag, I18N.Locale.ToString());
        foreach (var text in All.ToArray())
            text.ApplyView();
    }

    /// <summary>Formats and shows the text again, unless a screen has written another one into the label's field.</summary>
    public void ApplyView()
    {
        if (Key.Length > 0 && Object.Get<Label>() is { } label and not JOVText { ProxyField.Value.Length: > 0 })
            label.Text = Format(I18N.Get(Key));
    }

    protected override void OnCreate()
    {
        All.Add(this);
        foreach (var key in BindingKeys)
        {
            LocalizeDataCenter.AddView(key, this);
            _registered.Add(key);
        }
        ApplyView();
    }

    protected override void OnDestroy()
    {
        All.Remove(this);
        foreach (var key in _registered)
            LocalizeDataCenter.DeleteView(key, this);
    }

    private string Format(string text)
    {
        if (BindingKeys.Length == 0)
            return text;
        var (values, written) = (new object[BindingKeys.Length], Placeholders().Matches(text));
        for (var i = 0; i < values.Length; i++)
            values[i] = LocalizeDataCenter.GetValue(BindingKeys[i]) ?? (i < written.Count ? written[i].Value : "");
        try
        {
            return string.Format(I18N.Culture, text, values);
        }
        catch (FormatException error)
        {
            Debug.LogError($"{Key} in {I18N.Locale} is filled with {values.Length} values: {error.Message}");
            return text;
        }
    }

    [GeneratedRegex(@"\{[^}]*\}")]
    private static partial Regex Placeholders();
}
