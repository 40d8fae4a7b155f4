/*
 * Makes one full-size child object per slot row and finds the slots again by type. Create builds
 * the container and hands the rows to AddMissing, which can run again with more rows because it
 * skips types that already have a slot. Add fills the dictionary and the list together, so both
 * hold the same slots.
 */
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>Contains slots side by side. Each one covers the whole canvas.</summary>
public sealed class UIBoneController : Component
{
    private readonly Dictionary<UISlotType, UISlot> _slots = [];
    private readonly List<UISlot> _ordered = [];

    public IReadOnlyList<UISlot> Slots => _ordered;

    public UISlot? GetSlot(UISlotType slotType) => _slots.GetValueOrDefault(slotType);

    public UISlot? GetBackgroundSlot(UISlot foregroundSlot) =>
        foregroundSlot.Row.Background == UISlotType.kUndefined ? null : GetSlot(foregroundSlot.Row.Background);

    internal static UIBoneController Create(string name, SceneObject canvas, IEnumerable<SlotRow> rows)
    {
        var bone = UiRect.Create(name, canvas).Fill().Object.Add<UIBoneController>();
        bone.AddMissing(rows);
        return bone;
    }

    internal void AddMissing(IEnumerable<SlotRow> rows)
    {
        foreach (var row in rows)
            if (row.Type != UISlotType.kUndefined && !_slots.ContainsKey(row.Type))
                Add(row);
    }

    private void Add(SlotRow row)
    {
        var place = UiRect.Create(row.Type.ToString(), Object, active: row.IsAlwaysOn).Fill();
        // UISlot.Use sets the drawing order on this canvas, so it has to exist before Use runs.
        place.Object.Add<Canvas>();
        var slot = place.Object.Add<UISlot>();
        slot.Use(row);
        _slots[row.Type] = slot;
        _ordered.Add(slot);
    }
}
