/*
 * Keeps the pieces that an account owns and what its characters wear, and handles equipping,
 * selling, levelling up and evolving them. Granted pieces move from the inventory into Pieces,
 * where each gets its own index. Requests name a piece by index and item id, and Find checks both
 * before anything else uses the index. Every index in Worn must also be in Pieces, so Remove takes
 * a piece off all its wearers before it deletes it. Both upgrades end in Grow, which takes the
 * price and swaps the item id under the same index.
 */
using Kiv.Tables.Monster;

namespace Kiv.Server;

/// <summary>The equipment of the Monster Mode. Each piece has its own index, and several characters may wear the same piece.</summary>
[Stored("monster gear")]
public sealed class Gear
{
    /// <summary>
    /// The index given last. It only counts up, so the index of a sold piece isn't given to
    /// another. The first piece gets 1, and Find refuses 0.
    /// </summary>
    public int LastIndex { get; set; }

    /// <summary>The pieces' item ids by index.</summary>
    public Dictionary<int, int> Pieces { get; set; } = [];

    /// <summary>The indexes of the worn pieces by character.</summary>
    public Dictionary<int, List<int>> Worn { get; set; } = [];

    /// <summary>
    /// Worn pieces take up room too, since they stay in Pieces. The result is negative if there are
    /// more pieces than the bag size.
    /// </summary>
    public int Room => MMConfigGeneralTable.GetBagSize() - Pieces.Count;

    public static bool IsPiece(int itemId) => MMPartsTable.GetTableRow(itemId) != null;

    /// <summary>Draws a random piece of this tier, at the first level.</summary>
    /// <param name="except">A piece that isn't drawn.</param>
    public static MMPartsTable.MMPartsData Draw(Random random, int tier, int except = 0) =>
        random.GetItems([.. MMPartsTable.Get()!.Rows.Where(row => row.Tier == tier && row.Level == 1 && row.ID != except)], 1)[0];

    public static PbMMCharacter DescribeCharacter(Account account, int character)
    {
        var gear = account.Get<Gear>();
        // Wear leaves at most one piece per slot, so the first match is the only one. An empty
        // slot gives null.
        PbItem? In(EMMItemType slot) => gear.WornBy(character).Where(index => gear.RowOf(index).Type == (int)slot).Select(gear.Describe).FirstOrDefault();
        return new()
        {
            char_id = character, pvp_character = account.DescribeCharacter(character), mm_weapon = In(EMMItemType.kWeapon),
            mm_vest = In(EMMItemType.kVest), mm_necklace = In(EMMItemType.kNecklace), mm_ring = In(EMMItemType.kRing),
        };
    }

    /// <summary>The indexes of what the character wears. Pieces whose row has gone are taken off.</summary>
    public List<int> WornBy(int character)
    {
        // This is the stored list and not a copy: Wear and Equip change what is worn through it.
        var worn = Worn.GetOrAdd(character);
        // Pieces without a row must go before callers use RowOf, which would refuse the whole
        // request because of them. An index missing from Pieces would throw here.
        worn.RemoveAll(index => !IsPiece(Pieces[index]));
        return worn;
    }

    public PbItem Describe(int index) => new() { item_id = Pieces[index], item_idx = index, item_count = 1 };

    public void Wear(int character, int index)
    {
        // This also removes the piece itself if the character wears it already, so the list never
        // holds it twice.
        WornBy(character).RemoveAll(other => RowOf(other).Type == RowOf(index).Type);
        WornBy(character).Add(index);
    }

    /// <summary>Stores each granted piece here and gives it an index.</summary>
    [Listener]
    private static void TakeIn(Call call, ItemGranted grant)
    {
        if (!IsPiece(grant.Row.ID))
            return;
        var (gear, holding) = (grant.Account.Get<Gear>(), grant.Account.Inventory.Edit(grant.Row.ID));
        // Empties the inventory's holding, one index per piece. If 3 are granted after index 5,
        // they get 6, 7 and 8, and the reply names only 8 with a count of 1.
        for (; holding.Count > 0; holding.Count--)
            gear.Pieces[++gear.LastIndex] = grant.Row.ID;
        (grant.Added.item.item_idx, grant.Added.item.item_count) = (gear.LastIndex, 1);
    }

    [Handler]
    private static SCMMEquipItem Equip(Call call, CSMMEquipItem request)
    {
        var (gear, character) = (call.Me.Get<Gear>(), request.character_id);
        var index = gear.Find(request.item_index, request.item_id);
        // This comes before WornBy, which would otherwise store an empty list for a character that
        // the player doesn't have.
        Refusal.Unless(Hunter.CharactersOf(call.Me).Contains(character), EC_MM_CHARACTER_NO_EXIST);
        Refusal.Unless(gear.RowOf(index).Type == (int)request.slot, EC_ITEM_INVALID_SLOT);
        Refusal.Unless(gear.RowOf(index).CanWear(character), EC_CHARACTER_CANNNOT_BE_EQUIPPED);
        if (request.is_equip)
            gear.Wear(character, index);
        else
            gear.WornBy(character).Remove(index);
        return new() { character = DescribeCharacter(call.Me, character) };
    }

    [Handler]
    private static SCMMSellingItem Sell(Call call, CSMMSellingItem request)
    {
        var (gear, reply) = (call.Me.Get<Gear>(), new SCMMSellingItem());
        foreach (var entry in request.sell_items)
        {
            var index = gear.Find(entry.item_index, entry.item_id);
            // The reward is read before Remove, because RowOf needs the piece to be in Pieces. An
            // entry that is listed twice is refused by Find the second time.
            reply.rewards.Add(call.Me.Inventory.Grant(gear.RowOf(index).SellingRewardItem, gear.RowOf(index).SellingRewardCount));
            reply.remove_items.Add(gear.Remove(call.Me, index, request.force_unequip, reply.update_characters));
        }
        return reply;
    }

    [Handler]
    private static SCMMUpgradeItem LevelUp(Call call, CSMMUpgradeItem request)
    {
        var (gear, reply) = (call.Me.Get<Gear>(), new SCMMUpgradeItem());
        var index = gear.Find(request.item_index, request.item_id);
        var row = gear.StepOf(index, isEvolution: false);
        // The error codes for missing material must follow one another in the order of the types:
        // type 1 gives the weapon code, type 2 the one after it. Grow takes the price in addition
        // to this material.
        reply.remove_items.Add(call.Me.Inventory.Take(row.NeedMaterialItem, row.NeedMaterialCount, EC_NOT_ENOUGH_WEAPON_SCROLL_COUNT + row.Type - 1));
        reply.result_item = gear.Grow(call.Me, index, reply.remove_items);
        return reply;
    }

    [Handler]
    private static SCMMEvolutionItem Evolve(Call call, CSMMEvolutionItem request)
    {
        Refusal.Unless(request is { base_item: not null, material_item: not null }, EC_WRONG_ARGUMENT);
        var (gear, reply) = (call.Me.Get<Gear>(), new SCMMEvolutionItem());
        var index = gear.Find(request.base_item.item_index, request.base_item.item_id);
        var material = gear.Find(request.material_item.item_index, request.material_item.item_id);
        // The material is another piece, not an inventory item. A piece may need its own kind as
        // material, so the indexes are compared as well, or it could be used up for itself.
        Refusal.Unless(gear.StepOf(index, isEvolution: true).NeedMaterialItem == gear.Pieces[material] && material != index, EC_MM_INVALID_EVOLUTION_MATERIAL);
        reply.remove_items.Add(gear.Remove(call.Me, material, request.force_unequip, reply.update_characters));
        reply.result_item = gear.Grow(call.Me, index, reply.remove_items);
        return reply;
    }

    /// <summary>
    /// Throws a Refusal if the row has gone, but a plain exception for an unknown index. Indexes
    /// must therefore come from Find or Worn.
    /// </summary>
    private MMPartsTable.MMPartsData RowOf(int index) => MMPartsTable.GetTableRow(Pieces[index]) ?? throw new Refusal(EC_ITEM_INVALID);

    /// <summary>
    /// The range is checked before the cast, which could otherwise wrap: 4294967297 would become 1
    /// and name another piece.
    /// </summary>
    private int Find(long index, int itemId) =>
        index is > 0 and <= int.MaxValue && Pieces.TryGetValue((int)index, out var held) && held == itemId
            ? (int)index : throw new Refusal(EC_ITEM_DO_NOT_HAVE);

    /// <summary>
    /// Returns the piece's present row, which holds the costs of the next step. A NextID below 1
    /// marks the last step, and IsEvolutionState decides which of the two requests may take it.
    /// </summary>
    private MMPartsTable.MMPartsData StepOf(int index, bool isEvolution)
    {
        Refusal.If(RowOf(index).NextID < 1, EC_MM_ITEM_ALREADY_MAX_LEVEL);
        Refusal.Unless(RowOf(index).IsEvolutionState == isEvolution, EC_MM_ITEM_INVALID_EVOLUTION_STATE);
        return RowOf(index);
    }

    /// <summary>Upgrades the piece. It keeps its index, so the characters that wear it go on wearing it.</summary>
    private PbAddedItem Grow(Account account, int index, List<PbAddedItem> paid)
    {
        var row = RowOf(index);
        // The price is that of the present row and is taken before the id changes, so the piece
        // stays as it was if Take throws.
        paid.Add(account.Inventory.Take(row.NeedPriceType, row.NeedPrice, EC_SHOP_NOT_ENOUGH_RED_VIRIR));
        Pieces[index] = row.NextID;
        return new() { item = Describe(index) };
    }

    private PbAddedItem Remove(Account account, int index, bool takesOff, List<PbMMCharacter> changed)
    {
        // The wearers are collected before their lists change. A worn piece is refused without
        // takesOff before this method has changed anything.
        foreach (var (character, worn) in Worn.Where(wearer => wearer.Value.Contains(index)).ToList())
        {
            Refusal.Unless(takesOff, EC_ITEM_EQUIPPED);
            worn.Remove(index);
            // The character is described after the piece has left its list, but while Pieces still
            // holds it for any further wearers.
            changed.Add(DescribeCharacter(account, character));
        }
        Pieces.Remove(index, out var itemId);
        // Describe can't be used here, since it reads the piece that was just deleted.
        return new() { item = new() { item_id = itemId, item_idx = index, item_count = 0, count_delta = -1 } };
    }
}
