namespace Kiv.Protocol;

/// <summary>Converts between the server's slots and the part types of items, which have the same numbers. Bubbles aren't parts.</summary>
public static class SlotTypeUtility
{
    /// <summary>Returns the part type, or -1 if the slot isn't for a part.</summary>
    public static int ToClient(SlotType slot) => IsPart((int)slot) ? (int)slot : -1;

    public static SlotType ToServer(int partType) => IsPart(partType) ? (SlotType)partType : SlotType.ST_UNEQUIPPED;

    private static bool IsPart(int number) => number is >= (int)SlotType.ST_HAT and <= (int)SlotType.ST_MVP_EMOJI and not (int)SlotType.ST_BUBBLE;
}
