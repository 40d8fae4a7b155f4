namespace Kiv.Protocol;

/// <summary>
/// Creates requests that change the balloon slots of a character. A list of slots has the inventory index for
/// each slot, or -1 for an empty one.
/// </summary>
public static class CSBubbleEquipFactory
{
    public static CSBubbleEquip CreateToken(int characterId, IEnumerable<int>? balloons)
    {
        var request = new CSBubbleEquip { char_id = characterId };
        foreach (var index in balloons ?? [])
            request.equip_infos.Add(new CSBubbleEquip.EquipInfo { equip_slot = request.equip_infos.Count, item_index = index });
        return request;
    }

    /// <summary>Puts a balloon into one slot; -1 empties the slot. If the balloon was in another slot, the two slots are swapped.</summary>
    public static CSBubbleEquip CreateCSBubbleEquip(int characterId, IEnumerable<int> balloons, int newBalloon, int slot)
    {
        var slots = balloons.ToArray();
        var from = newBalloon == -1 ? -1 : Array.IndexOf(slots, newBalloon);
        if (from >= 0)
            slots[from] = slots[slot];
        slots[slot] = newBalloon;
        return CreateToken(characterId, slots);
    }

    /// <summary>
    /// Puts new balloons into the first slots. The other slots stay as they are, but a balloon that has moved to
    /// the front leaves its old slot.
    /// </summary>
    public static CSBubbleEquip CreateCSBubbleEquipFillBubbleFromFront(int characterId, IEnumerable<int> balloons, IEnumerable<int> newBalloons)
    {
        var fill = newBalloons.Where(index => index != -1).Distinct().ToList();
        return CreateToken(characterId, balloons.Select((old, slot) =>
            slot < fill.Count ? fill[slot] : fill.Contains(old) ? -1 : old));
    }
}
