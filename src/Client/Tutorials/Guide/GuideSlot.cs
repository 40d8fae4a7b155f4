using Kiv.Engine.Ui;

namespace Kiv.Client.Tutorials;

/// <summary>The slot above all screens. Several layers share it. It is visible while it contains something.</summary>
internal static class GuideSlot
{
    private const UISlotType Slot = UISlotType.kGuide_WrapperUI;

    public static T Add<T>(string template) where T : Component => AddFrom($"UI/Tutorial/{template}")!.Object.Get<T>()!;

    /// <summary>Adds an object from a template. Returns null if the template doesn't exist.</summary>
    public static UiRect? AddFrom(string path)
    {
        var slot = KivUIs.Instance.GetSlotFromAllBones(Slot)!;
        if (UiTemplates.Current.Create(path, slot.Object, slot.Row.StartSortingOrder)?.GetOrAdd<UiRect>() is not { } added)
            return null;
        added.Fill();
        KivUIs.Instance.ActivateSlot(Slot);
        return added;
    }

    public static void Remove(Component added)
    {
        var slot = added.Object.Parent;
        added.Object.Destroy();
        if (slot?.Children.Any(Existence.IsAlive) == false)
            KivUIs.Instance.InactivateSlot(Slot);
    }
}
