namespace Kiv.Protocol;

/// <summary>Between the server's slots and the part types of items, which share their numbers. Bubbles have slots of their own.</summary>
public static class SlotTypeUtility
{
    /// <summary>The part type, or -1 for none.</summary>
    public static int ToClient(SlotType slot) => IsPart((int)slot) ? (int)slot : -1;

    public static SlotType ToServer(int partType) => IsPart(partType) ? (SlotType)partType : SlotType.ST_UNEQUIPPED;

    private static bool IsPart(int number) => number is >= (int)SlotType.ST_HAT and <= (int)SlotType.ST_MVP_EMOJI and not (int)SlotType.ST_BUBBLE;
}
