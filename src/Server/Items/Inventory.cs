using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Economy.Quests;

namespace Kiv.Server;

/// <summary>How many of one item an account has, at which grade and for how long.</summary>
public sealed class Holding
{
    public int Count { get; set; }

    /// <summary>For pieces and cores: the grade of the character, skill, pet or core. The player owns it from grade 1 on.</summary>
    public int Grade { get; set; }

    /// <summary>Null if the item is owned for good.</summary>
    public long? Expires { get; set; }
}

/// <summary>
/// All that an account owns, by item id: money, experience, items, items with a time limit, and pieces. Every charge and grant goes through
/// here.
/// </summary>
public sealed class Inventory(Account account) : IWallet
{
    public long Virir => Count(EMoneyType.kVirir);
    public long Cash => Count(EMoneyType.kCash);
    public long SkillPowder => Count(EMoneyType.kSuperSkillPowder);
    public long CharacterPowder => Count(EMoneyType.kCharacterPowder);
    public long CorePowder => Count(EMoneyType.kCorePowder);
    public long Diamond => Count(EMoneyType.kDiamond);
    public long PetPowder => Count(EMoneyType.kPetPowder);

    private Dictionary<int, Holding> Items => account.Get<Possessions>().Items;

    public int Count(EMoneyType money) => Count(money.ToItemID());

    /// <summary>Returns 0 for an item that has run out.</summary>
    public int Count(int itemId) => Items.GetValueOrDefault(Pooled(itemId)) is { } holding && !HasRunOut(holding) ? holding.Count : 0;

    public int GradeOf(int itemId) => Items.GetValueOrDefault(itemId)?.Grade ?? 0;

    /// <summary>For changes that are neither a grant nor a charge, such as a new grade.</summary>
    public Holding Edit(int itemId) => Items[itemId] = Items.GetValueOrDefault(itemId) ?? new Holding();

    /// <summary>All items of these types that the player owns or has a grade in.</summary>
    public IEnumerable<(ItemTable.ItemData Row, Holding Holding)> OfType(params EItemType1[] types) =>
        from item in Items
        let row = ItemTable.GetTableRow(item.Key)
        where row != null && types.Contains((EItemType1)row.Type1) && (item.Value.Count > 0 || item.Value.Grade > 0) && !HasRunOut(item.Value)
        select (row, item.Value);

    /// <summary>
    /// Whether <see cref="Grant(int, long)"/> could add the whole count. A shop asks this first, while a reward just adds as much as fits.
    /// </summary>
    public bool CanHold(int itemId, long count) =>
        RowOf(itemId) is var row && row.IsExpirable() ? !OwnsForGood(row.ID) : count <= LimitOf(row) - Count(row.ID);

    public List<PbAddedItem> Grant(IEnumerable<ItemCount> items) => [.. items.Select(item => Grant(item.ItemID, item.Count))];

    /// <summary>
    /// Adds as much as fits, and returns the record for the client. For items that can run out (clothes, frames, emoticons, boosters) the
    /// count means minutes, which are added to the time left. A count of 0 grants such an item for good. Pet food that doesn't fit is paid in
    /// coins.
    /// </summary>
    public PbAddedItem Grant(int itemId, long count)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(count);
        var row = RowOf(itemId);
        if (row.ID == Pets.Food && !CanHold(row.ID, count))
            return Grant(EMoneyType.kVirir.ToItemID(), count * Pets.CoinsForFood);
        var delta = row.IsExpirable() ? Extend(row, (int)Math.Min(count, int.MaxValue)) : Add(row, count);
        var added = new PbAddedItem { item = Describe(row.ID) };
        added.item.count_delta = delta;
        if (row.ID == EMoneyType.kExp.ToItemID())
            RaiseLevel(added);
        account.Call.Raise(new ItemGranted(account, row, added));
        ReportMoney(row, added, EQuestType.kAcquisitionVirir, EQuestType.kAcquisitionJewel);
        return added;
    }

    /// <summary>Takes the money. If there isn't enough, refuses with the error code for this kind of money.</summary>
    public PbMoneyInfo Charge(EMoneyType money, long price)
    {
        var left = Take(money.ToItemID(), price, money.ToShortage()).item;
        return new PbMoneyInfo { type = (ShopPriceType)RowOf(left.item_id).Type2, count = left.item_count, delta = left.count_delta };
    }

    /// <summary>Takes this many of the item, or refuses if there are too few.</summary>
    public PbAddedItem Take(int itemId, long count, ErrorCode shortage = EC_INVEN_NOT_ENOUGH_ITEM)
    {
        Refusal.If(count < 0, EC_WRONG_ARGUMENT);
        var row = RowOf(itemId);
        Refusal.If(Count(row.ID) < count, shortage);
        Edit(row.ID).Count -= (int)count;
        var taken = new PbAddedItem { item = Describe(row.ID) };
        taken.item.count_delta = -(int)count;
        ReportMoney(row, taken, EQuestType.kUseVirir, EQuestType.kUseJewel);
        return taken;
    }

    /// <summary>Removes the items that have run out, and returns their records with a count of 0.</summary>
    public List<PbAddedItem> RemoveExpired()
    {
        var expired = Items.Where(item => HasRunOut(item.Value)).Select(item => new PbAddedItem { item = Describe(item.Key) }).ToList();
        expired.ForEach(gone => Items.Remove(gone.item.item_id));
        return expired;
    }

    /// <summary>The item's record for clients. An account has only one record of each item, so the item's id is also its index.</summary>
    public PbItem Describe(int itemId)
    {
        var item = new PbItem { item_id = itemId, item_idx = itemId, item_count = Count(itemId) };
        if (Items.GetValueOrDefault(itemId)?.Expires is { } expires)
            item.expires = expires;
        if (ItemTable.GetTableRow(itemId) is not { Type1: (int)EItemType1.kEquip } row)
            return item;
        item.item_slot = (SlotType)row.Type3;
        item.equipped_char_id.AddRange(account.Get<Loadout>().Outfits.Where(outfit => outfit.Value.Has(itemId)).Select(outfit => outfit.Key));
        return item;
    }

    /// <summary>Free and paid gems share one balance, and so do the two kinds of tickets for Monster Mode.</summary>
    internal static int Pooled(int itemId) =>
        itemId == EMoneyType.kMMTicket.ToItemID() ? GoldenKeys.Item
        : itemId >= EMoneyType.kFreeDiamond.ToItemID() && itemId <= EMoneyType.kDiamondVtWeb.ToItemID() ? EMoneyType.kDiamond.ToItemID() : itemId;

    private static ItemTable.ItemData RowOf(int itemId) => ItemTable.GetTableRow(Pooled(itemId)) ?? throw new Refusal(EC_ITEM_INVALID);

    private static int LimitOf(ItemTable.ItemData row) =>
        row.ID == EMoneyType.kExp.ToItemID() ? UserExpTable.Get()!.Rows[^1].AccrueExp : row.MaxCount > 0 ? row.MaxCount : int.MaxValue;

    private bool HasRunOut(Holding holding) => holding.Expires <= account.Call.Now;

    private bool OwnsForGood(int itemId) => Items.GetValueOrDefault(itemId) is { Count: > 0, Expires: null };

    private int Add(ItemTable.ItemData row, long count)
    {
        var holding = Edit(row.ID);
        var delta = (int)Math.Min(count, Math.Max(0, LimitOf(row) - holding.Count));
        holding.Count += delta;
        return delta;
    }

    private int Extend(ItemTable.ItemData row, int minutes)
    {
        if (OwnsForGood(row.ID))
            return 0;
        var holding = Edit(row.ID);
        holding.Count = 1;
        holding.Expires = minutes == 0 && row.Type1 != (int)EItemType1.kBoost ? null : Math.Max(holding.Expires ?? 0, account.Call.Now) + minutes * 60L;
        return minutes;
    }

    private void RaiseLevel(PbAddedItem experience)
    {
        var before = account.Profile.Level;
        account.Profile.Level = Math.Max(before, UserExpTable.Get()!.Rows.GetLevel(experience.item.item_count));
        experience.user_level = account.Profile.Level;
        experience.level_delta = account.Profile.Level - before;
    }

    private void ReportMoney(ItemTable.ItemData row, PbAddedItem changed, EQuestType ofCoins, EQuestType ofGems)
    {
        if (changed.item.count_delta == 0 || row is not { Type1: (int)EItemType1.kMoney, Type2: (int)EMoneyType.kVirir or (int)EMoneyType.kDiamond })
            return;
        account.Report(row.Type2 == (int)EMoneyType.kVirir ? ofCoins : ofGems, Math.Abs((long)changed.item.count_delta));
        // The report may change the total again: on a new day, for example, it can pay old mails.
        changed.item.item_count = Count(row.ID);
    }

    [Stored("inventory")]
    private sealed class Possessions
    {
        public Dictionary<int, Holding> Items { get; set; } = [];
    }
}
