/*
 * Collects the toggles directly below it and gives each a new ToggleField in the list of its own
 * field. The two lists run in parallel: NotifyToggleOn looks up the field of a toggle by its
 * index. A toggle that goes on calls NotifyToggleOn from its Set, and its OnValueChanged reaches
 * the screen through OnChangedToggle.
 */
using Kiv.Engine.Templates;

namespace Kiv.Client.Ui;

/// <summary>Makes the toggles directly below it work as tabs or radio buttons.</summary>
[TemplateKind("toggles")]
public sealed class JOVToggleGroup : Component, IJOVControl
{
    private readonly List<JOVToggle> _toggles = [];

    public ProxyData? ProxyData;

    [FieldPath(typeof(ProxyData.ToggleGroupField)), Authored]
    public string IsOnFieldListName = "";

    public ProxyData.ToggleGroupField? ProxyField;

    [Authored("off")]
    public bool AllowSwitchOff { get; set; }

    public IReadOnlyList<JOVToggle> Toggles => _toggles;

    public bool UpdateBindingProxy()
    {
        ProxyData = JOVDefaultControls.GetProxyDataInParent(this);
        if (ProxyData == null)
            return false;
        if (string.IsNullOrEmpty(IsOnFieldListName))
            return true;
        ProxyField = ProxyData.Resolve<ProxyData.ToggleGroupField>(IsOnFieldListName, this);
        if (ProxyField?.Value == null)
            return false;
        ProxyField.Value.Clear();
        // Living toggles keep their places from an earlier binding, and new children are added at
        // the end.
        _toggles.RemoveAll(static toggle => !toggle.IsAlive());
        foreach (var child in Object.Children)
            if (child.Get<JOVToggle>() is { } toggle)
            {
                toggle.GroupField = this;
                RegisterToggle(toggle);
            }
        // Set skips toggles without an enabled field, so the loop below also clears IsOnField
        // directly. After binding, no toggle is on, even if AllowSwitchOff is false.
        SetAllTogglesOff();
        foreach (var toggle in _toggles)
        {
            toggle.IsOnField = false;
            toggle.Follow(new ProxyData.ToggleField());
            toggle.PlayEffect();
            toggle.OnValueChanged -= OnChangedToggle;
            toggle.OnValueChanged += OnChangedToggle;
            ProxyField.Value.Add(toggle.ProxyField!);
        }
        ProxyField.OnChangedEvent = null;
        return true;
    }

    public void RegisterToggle(JOVToggle toggle)
    {
        if (!_toggles.Contains(toggle))
            _toggles.Add(toggle);
    }

    public void UnregisterToggle(JOVToggle toggle) => _toggles.Remove(toggle);

    /// <summary>Switches all other toggles off, except disabled ones.</summary>
    public void NotifyToggleOn(JOVToggle toggle)
    {
        // Throws for a toggle that isn't registered, so RegisterToggle must come first.
        ValidateToggleIsInGroup(toggle);
        if (ProxyField == null)
            return;
        for (var i = 0; i < _toggles.Count; i++)
        {
            if (i >= ProxyField.Value.Count)
                Debug.LogError($"ProxyField.Value.Count is too small! i : {i}, count : {ProxyField.Value.Count}, resource : {Object}");
            else if (_toggles[i] != toggle && ProxyField.Value[i].Enabled.Value)
                _toggles[i].Set(false, false);
        }
    }

    public void SetAllTogglesOff()
    {
        var allowed = AllowSwitchOff;
        // Lifted for the loop, since the last toggle would otherwise refuse to go off.
        AllowSwitchOff = true;
        // Works on a copy, because handlers of OnValueChanged may register or remove toggles.
        foreach (var toggle in _toggles.ToArray())
            toggle.Set(false);
        AllowSwitchOff = allowed;
    }

    public List<JOVToggle> GetTogglesSwitchedOn() => _toggles.FindAll(static toggle => toggle.IsOnField);

    /// <summary>
    /// Evaluated anew on each enumeration, while GetTogglesSwitchedOn returns a fixed list. Both go
    /// by the switch state, not by whether the object is active.
    /// </summary>
    public IEnumerable<JOVToggle> ActiveToggles() => _toggles.Where(static toggle => toggle.IsOnField);

    public void ValidateToggleIsInGroup(JOVToggle? toggle)
    {
        if (toggle == null || !_toggles.Contains(toggle))
            throw new ArgumentException($"Toggle {toggle?.Object} is not part of ToggleGroup {Object}");
    }

    public void OnChangedToggle(bool value) => ProxyField?.OnChangedToggleEvent?.Invoke();

    protected override void OnDestroy() => ProxyField?.Value?.Clear();
}
