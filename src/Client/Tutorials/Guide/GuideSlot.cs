using Kiv.Engine.Ui;

namespace Kiv.Client.Tutorials;

/// <summary>The slot above all screens, shared by several layers and scenes. It is shown while it has any content.</summary>
internal static class GuideSlot
{
    private const UISlotType Slot = UISlotType.kGuide_WrapperUI;

    public static T Add<T>(string template) where T : Component
    {
        var slot = KivUIs.Instance.GetSlotFromAllBones(Slot)!;
        var added = UiTemplates.Current.Create($"UI/Tutorial/{template}", slot.Object, slot.Row.StartSortingOrder)!;
        added.GetOrAdd<UiRect>().Fill();
        KivUIs.Instance.ActivateSlot(Slot);
        return added.Get<T>()!;
    }

    public static void Remove(Component added)
    {
        var slot = added.Object.Parent;
        added.Object.Destroy();
        if (slot?.Children.Any(Existence.IsAlive) == false)
            KivUIs.Instance.InactivateSlot(Slot);
    }
}
