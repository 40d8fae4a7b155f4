namespace Kiv.Protocol;

/// <summary>
/// Requests that change a character's balloon slots. A slot list holds an inventory index for each slot, -1 for an empty one.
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

    /// <summary>Puts a balloon, or nothing (-1), into one slot. A balloon that sits in another slot swaps places.</summary>
    public static CSBubbleEquip CreateCSBubbleEquip(int characterId, IEnumerable<int> balloons, int newBalloon, int slot)
    {
        var slots = balloons.ToArray();
        var from = newBalloon == -1 ? -1 : Array.IndexOf(slots, newBalloon);
        if (from >= 0)
            slots[from] = slots[slot];
        slots[slot] = newBalloon;
        return CreateToken(characterId, slots);
    }

    /// <summary>Puts new balloons into the first slots; the later ones keep theirs, unless it is one of the new.</summary>
    public static CSBubbleEquip CreateCSBubbleEquipFillBubbleFromFront(int characterId, IEnumerable<int> balloons, IEnumerable<int> newBalloons)
    {
        var fill = newBalloons.Where(index => index != -1).Distinct().ToList();
        return CreateToken(characterId, balloons.Select((old, slot) =>
            slot < fill.Count ? fill[slot] : fill.Contains(old) ? -1 : old));
    }
}
