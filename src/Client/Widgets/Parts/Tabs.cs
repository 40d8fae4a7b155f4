namespace Kiv.Client.Widgets;

/// <summary>Helpers for groups of toggles that work as tabs. One tab is always selected.</summary>
public static class Tabs
{
    /// <summary>Selects a tab without raising the group's event. Only clicks of the player raise it.</summary>
    public static void Select(this ProxyData.ToggleGroupField group, int index)
    {
        group.Value.ElementAtOrDefault(index)?.Value = true;
        foreach (var (place, toggle) in group.Value.Index())
            toggle.Value = place == index;
    }

    /// <summary>Sets a switch, and calls the handler for all later changes.</summary>
    public static void Bind(this ProxyData.ToggleField toggle, bool isOn, Action<bool> onSwitched)
    {
        toggle.WillAcceptChange = null;
        toggle.Value = isOn;
        toggle.WillAcceptChange = wanted =>
        {
            onSwitched(wanted);
            return true;
        };
    }

    /// <param name="onChosen">Receives the index of the tab that the player has clicked.</param>
    public static void Bind(this ProxyData.ToggleGroupField group, int first, Action<int> onChosen)
    {
        group.OnChangedToggleEvent = null;
        group.Select(first);
        group.OnChangedToggleEvent = () =>
        {
            if (group.GetSelectedIndex() is >= 0 and var chosen)
                onChosen(chosen);
        };
    }
}
