/*
 * Binds a text input to a ProxyData.InputField in both directions. UpdateBindingProxy finds the
 * field by name, copies its text and installs the handlers. From then on, OnChanged brings the
 * field's changes into Text, and edits go through Report to SetUIValueChanged. Leave detaches both
 * directions, before each new binding and on destruction.
 */
using System.Text;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>A text input that is bound to a field and carries out the screen's commands.</summary>
[TemplateKind("input")]
public sealed class JOVInputField : InputField, IJOVControl
{
    public ProxyData? ProxyData;

    [FieldPath(typeof(ProxyData.InputField)), Authored]
    public string TextFieldName = "";

    public ProxyData.InputField? ProxyField;

    /// <summary>Whether the player can click and select the field.</summary>
    public bool IsEnabled { get; private set; } = true;

    /// <summary>A field that the screen has disabled looks like any other. Its hint can say why nobody can write.</summary>
    public override ControlState State => IsEnabled ? base.State : ControlState.Normal;

    public void Init() => UpdateBindingProxy();

    public bool UpdateBindingProxy()
    {
        ProxyData = JOVDefaultControls.GetProxyDataInParent(this);
        if (ProxyData == null || string.IsNullOrEmpty(TextFieldName))
            return false;
        // Must run before ProxyField is replaced, because it unsubscribes from the old field. It
        // also keeps a repeated binding from reporting each edit twice.
        Leave();
        ProxyField = ProxyData.Resolve<ProxyData.InputField>(TextFieldName, this);
        if (ProxyField == null)
            return false;
        // OnEdited isn't attached at this point, so the starting text isn't reported back as an
        // edit.
        Text = ProxyField.Value;
        ProxyField.OnChangedEvent += OnChanged;
        // These commands are assigned, not added, so the control that was bound last carries them
        // out.
        ProxyField.InsertText = Insert;
        ProxyField.SetFocus = SetFocus;
        ProxyField.ForceCloseKeyboard = Deactivate;
        ProxyField.Enable = IsEnabled;
        ProxyField.Enabled.OnChangedEnable = SetEnable;
        TextChanged += OnEdited;
        EditEnded += OnEnded;
        return true;
    }

    public void SetEnable(bool value)
    {
        IsEnabled = value;
        Interactable = value;
    }

    public override void OnPointerClick(PointerEvent pointer)
    {
        if (IsEnabled)
            ProxyField?.OnClick?.Invoke();
    }

    /// <summary>Removes characters that take two UTF-16 units, such as most emoji. Tables and messages can't contain them.</summary>
    public static string? RemoveSurrogatePairs(string? text)
    {
        // Null and text without surrogates come back as they are, with no new string. "a😀b" has
        // four units, of which two are surrogates, and becomes "ab".
        if (text == null || !text.AsSpan().ContainsAnyInRange('\uD800', '\uDFFF'))
            return text;
        var kept = new StringBuilder(text.Length);
        foreach (var unit in text)
            if (!char.IsSurrogate(unit))
                kept.Append(unit);
        return kept.ToString();
    }

    protected override string Clean(string text) => base.Clean(RemoveSurrogatePairs(text)!);

    protected override void OnDestroy() => Leave();

    /// <summary>
    /// Also invokes OnClick, so for the screen a focus by command counts like a click.
    /// </summary>
    private void SetFocus()
    {
        if (!IsEnabled)
            return;
        EventSystem.Current?.Select(Object);
        Activate();
        ProxyField?.OnClick?.Invoke();
    }

    private void Leave()
    {
        TextChanged -= OnEdited;
        EditEnded -= OnEnded;
        if (ProxyField != null)
            ProxyField.OnChangedEvent -= OnChanged;
    }

    private void OnChanged(string value) => Text = value;

    private void OnEdited(string text) => Report(text, isEnd: false);

    private void OnEnded(string text) => Report(text, isEnd: true);

    private void Report(string text, bool isEnd)
    {
        // Stays null without a field, and then no comparison below holds. kOnEndEdit reports only
        // the end, while kOnChanged reports the end as well as each edit, just like kAll.
        var update = ProxyField?.UpdateTime;
        if (update == EInputUpdateTime.kAll || update == (isEnd ? EInputUpdateTime.kOnEndEdit : EInputUpdateTime.kOnChanged)
            || isEnd && update == EInputUpdateTime.kOnChanged)
            ProxyField!.SetUIValueChanged(text, isEnd);
    }
}
