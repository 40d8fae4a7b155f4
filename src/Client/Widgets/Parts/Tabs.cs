namespace Kiv.Client.Widgets;

/// <summary>A group of toggles as tabs, of which one is on.</summary>
public static class Tabs
{
    /// <summary>Tells nobody: only the player's clicks raise the group's event.</summary>
    public static void Select(this ProxyData.ToggleGroupField group, int index)
    {
        foreach (var (place, toggle) in group.Value.Index().OrderBy(entry => entry.Index != index))
            toggle.Value = place == index;
    }

    /// <summary>Sets a switch and listens to its changes from then on.</summary>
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

    /// <param name="onChosen">Gets the tab that the player has clicked.</param>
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
