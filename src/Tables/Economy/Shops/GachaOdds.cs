namespace Kiv.Tables.Economy.Shops;

/// <summary>
/// What can come out of a capsule, and how likely it is. The server draws by these weights, and the game shows them to the players.
/// </summary>
public static class GachaOdds
{
    private static readonly int[] WeightByGrade = [20, 40, 25, 12, 5, 2];

    /// <summary>How many pieces can be in a capsule, with their weights. A capsule with a core has only one.</summary>
    public static IReadOnlyList<(int Value, int Weight)> Sizes { get; } = [(3, 70), (5, 25), (10, 5)];

    /// <summary>The reward category for the pieces of guest characters. No other capsule has them.</summary>
    public const int GuestStars = 1;

    /// <param name="kind">A value of EItemType1; 0 for pieces of every kind.</param>
    public static List<(ItemTable.ItemData Value, int Weight)> Pool(int kind, int category = 0) =>
    [
        .. from item in ItemTable.Get()!.Rows
        where (kind == 0 || item.Type1 == kind) && IsDrawn(item) && IsOfGuestStar(item) == (category == GuestStars)
        select (item, WeightByGrade[Math.Clamp(item.Grade, 0, WeightByGrade.Length - 1)]),
    ];

    /// <summary>Returns what can be in a capsule with pieces of every kind. Kinds that the player can't use yet are left out.</summary>
    /// <param name="draws">A server's own table can be newer than the loaded one.</param>
    /// <param name="hasUnlocked">Returns whether the player has the feature with this number.</param>
    public static List<(ItemTable.ItemData Value, int Weight)> MixedPool(GachaTable draws, Func<int, bool> hasUnlocked)
    {
        var locked = GachaListTable.Get()!.Rows.Where(machine => !hasUnlocked(machine.UnlockContentID))
            .SelectMany(static machine => machine.GetDraws()).Select(draw => draws.GetRow((int)draw)?.RewardType).ToHashSet();
        return Pool(0).FindAll(lot => !locked.Contains(lot.Value.Type1));
    }

    private static bool IsOfGuestStar(ItemTable.ItemData item) =>
        item.Type1 == (int)EItemType1.kCharacterPiece && CharacterTable.GetTableRow(item.Type2)?.IsGuestStar == true;

    private static bool IsDrawn(ItemTable.ItemData item) => (EItemType1)item.Type1 switch
    {
        EItemType1.kCore or EItemType1.kCharacterPiece or EItemType1.kPetPiece => true,
        EItemType1.kSkillPiece => SkillDescriptionTable.GetTableRow(item.Type2)?.SkillAvailable == true,
        _ => false,
    };
}
