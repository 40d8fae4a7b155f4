namespace Kiv.Tables.Monster;

/// <param name="DescType">The kind of add-on. It is also the key of the description.</param>
public sealed record MMAddonStat(int DescType, int[] Params)
{
    public MMAddOnDescriptionTable.MMAddOnDescriptionData? Description => MMAddOnDescriptionTable.GetTableRow(DescType);

    /// <summary>The value that is added up if the player has several such add-ons; null if none is.</summary>
    public int? AddedValue => Description?.AddedParamType is >= 1 and <= 3 and var position ? Params[position - 1] : null;

    public static MMAddonStat? Of(int addOnID) =>
        MMAddOnTable.GetTableRow(addOnID) is { } row ? new(row.Type, [row.Param1, row.Param2, row.Param3]) : null;
}

/// <summary>
/// What several pieces of equipment do together. The equipment screen and the server both use this, so they get the same numbers.
/// </summary>
public sealed record MMStat(int BaseAttack, int BaseHealth, List<int> AddOnIDs)
{
    private IEnumerable<MMAddonStat> AddonStats => AddOnIDs.Select(MMAddonStat.Of).OfType<MMAddonStat>();

    public static MMStat GetStatFromPartsItem(IEnumerable<int> itemIDs)
    {
        var parts = itemIDs.Select(MMPartsTable.GetTableRow).OfType<MMPartsTable.MMPartsData>().ToList();
        return new(parts.Sum(part => part.BaseAD), parts.Sum(part => part.BaseHP),
            [.. parts.SelectMany(part => part.GetAddOns()).Where(addOn => addOn.IsOpen).Select(addOn => addOn.AddOnID)]);
    }

    /// <summary>
    /// Returns attack and health. Add-ons with a percentage raise only what comes from the equipment, not what the character has.
    /// </summary>
    public (int Attack, int Health) CalulateBaseStat(int characterID)
    {
        var hero = MMPlayerCharacterTable.GetTableRow(characterID);
        return (Total(hero?.BaseAD ?? 0, BaseAttack, row => row.IsAddedToBaseAD),
            Total(hero?.BaseHP ?? 0, BaseHealth, row => row is { IsAddedToBaseAD: false, IsAddedToBaseHP: true }));
    }

    /// <summary>Returns one entry for each kind of add-on with a description. The most important ones come first.</summary>
    public List<MMAddonStat> GetTotalStat() =>
        [.. AddonStats.Where(stat => stat.Description != null).GroupBy(stat => stat.DescType).Select(Merge).OrderByDescending(stat => stat.Description!.Order)];

    private static MMAddonStat Merge(IEnumerable<MMAddonStat> sameKind)
    {
        var merged = sameKind.First();
        if (merged.AddedValue != null)
            merged.Params[merged.Description!.AddedParamType - 1] = sameKind.Sum(stat => stat.AddedValue ?? 0);
        return merged;
    }

    private int Total(int ofHero, int ofPieces, Predicate<MMAddOnDescriptionTable.MMAddOnDescriptionData> counts)
    {
        var stats = AddonStats.Where(stat => stat.Description is { StatParamType.Length: > 0 } row && counts(row)).ToList();
        int Sum(params int[] units) => stats.Where(stat => units.Contains(stat.Description!.StatParamType[0])).Sum(stat => stat.AddedValue ?? 0);
        return Sum(0, 2) + ofHero + ofPieces * (1000 + Sum(1, 3)) / 1000;
    }
}
