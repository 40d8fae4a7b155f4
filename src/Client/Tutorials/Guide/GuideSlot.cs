using Kiv.Client.Ui.Framework.Root;
using Kiv.Client.Ui.Framework.Templates;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;

namespace Kiv.Client.Tutorials;

/// <summary>The slot over all screens, which several layers and scenes may share. It is shown while anything lies in it.</summary>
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
