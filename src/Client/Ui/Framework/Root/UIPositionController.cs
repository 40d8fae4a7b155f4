using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>
/// Moves its element to a place that depends on the visible slots. The first visible slot in the list decides. In templates, each line is
/// <c>SlotType=ObjectName</c>.
/// </summary>
[TemplateKind("follow")]
public sealed class UIPositionController : Component, ITemplateReader
{
    private readonly List<(UISlotType Slot, string Place)> _places = [];
    private Action? _stop;

    /// <summary>The name of an object. While none of the slots is visible, the element moves to the place of this object.</summary>
    [Authored("default")]
    public string DefaultPosition = "";

    public void Add(UISlotType slot, string place) => _places.Add((slot, place));

    public void Read(TemplateElement element)
    {
        foreach (var line in element.Children)
            if (line.Kind.Split('=', 2) is [var slot, var place])
                Add(Enum.Parse<UISlotType>(slot), place);
    }

    public void RefreshPosition()
    {
        var place = DefaultPosition;
        foreach (var (slot, name) in _places)
        {
            if (KivUIs.Instance.GetSlotStatus(slot) != UISlotStatus.kLoadedAndActive)
                continue;
            place = name;
            break;
        }
        var top = Object.FindAbove<JOVProxyRoot>()?.Object;
        if (place.Length > 0 && top?.FindName(place, includeInactive: true) is { } target)
            Object.Get<UiRect>()!.WorldPosition = target.Transform.WorldPosition;
    }

    protected override void OnStart()
    {
        var root = KivUIs.Instance;
        root.OnUISlotsUpdated += RefreshPosition;
        _stop = () => root.OnUISlotsUpdated -= RefreshPosition;
        RefreshPosition();
    }

    protected override void OnDestroy() => _stop?.Invoke();
}
