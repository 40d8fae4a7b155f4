using Kiv.Tables.Characters;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Economy.Shops;

namespace Kiv.Server;

/// <summary>
/// The draws from the capsule machines. If a free draw is due, a draw without a ticket costs
/// nothing. Clients don't request this separately.
/// </summary>
[Stored("gacha")]
internal sealed class CapsuleMachines
{
    public Dictionary<ShopGachaType, long> LastFreeDraws { get; set; } = [];

    [Handler]
    private static SCGachaInfo Info(Call call, CSGachaInfo request)
    {
        var reply = new SCGachaInfo();
        reply.gacha_infos.AddRange(Describe(call.Me));
        return reply;
    }

    // The shop shows that a free draw is due, so the client needs this at the login.
    [Listener]
    private static void Describe(Call call, LoggedIn login) => login.User.gacha_infos.AddRange(Describe(login.Account));

    private static GachaTable TableOf(Call call) => call.Server.Service<ServedTables>().Get<GachaTable>();

    private static IEnumerable<PbGachaInfo> Describe(Account account) => TableOf(account.Call).Rows.Select(draw => new PbGachaInfo
    {
        gacha_type = (ShopGachaType)draw.ID,
        last_free_updated_ts = LastFreeDraw(account, (ShopGachaType)draw.ID),
    });

    private static long LastFreeDraw(Account account, ShopGachaType type)
    {
        var draws = account.Get<CapsuleMachines>().LastFreeDraws;
        return draws.TryGetValue(type, out var time) ? draws[type] = account.Call.Past(time) : 0;
    }

    [Handler(MaintenanceContent.MC_SHOP)]
    private static SCDrawShopGacha Draw(Call call, CSDrawShopGacha request)
    {
        var draw = TableOf(call).GetRow((int)request.gacha_type);
        var machine = GachaListTable.Get()!.Rows.FirstOrDefault(row => row.GetDraws().Contains((EGachaIds)request.gacha_type));
        Refusal.If(draw == null || machine == null, EC_INVALID_CORE_GACHA_DATA);
        Refusal.Unless(call.Me.HasUnlocked(ContentsUnlockTable.EContentType.kContents, machine.UnlockContentID), EC_GACHA_CORE_CONTENTS_LOCKED);

        var reply = new SCDrawShopGacha();
        var times = request.use_ticket ? TakeTickets(call.Me, draw, request.use_all_tickets, reply) : Pay(call, draw, reply);
        reply.cores.AddRange(Capsules(call, draw.RewardType, draw.RewardCategory, draw.RewardCount * times));
        var bonuses = draw.BonusCount * times;
        if (draw.CompletesSomething() && Complete(call.Me.Inventory, reply.cores) is { } completed)
        {
            reply.bonus_cores.Add(completed);
            bonuses--;
        }
        reply.bonus_cores.AddRange(Capsules(call, draw.BonusRewardType, draw.BonusRewardCategory, bonuses));
        return reply;
    }

    private static int TakeTickets(Account account, GachaRow draw, bool takesAll, SCDrawShopGacha reply)
    {
        var ticket = ItemTable.Get()!.Rows.FirstOrDefault(item => item.Type1 == (int)EItemType1.kGachaTicket && item.Type2 == draw.ID);
        Refusal.If(ticket == null, EC_INVEN_NOT_ENOUGH_ITEM);
        var count = takesAll ? Math.Clamp(account.Inventory.Count(ticket.ID), 1, draw.GetAllTicketLimit()) : 1;
        reply.gacha_ticket = account.Inventory.Take(ticket.ID, count);
        return count;
    }

    private static int Pay(Call call, GachaRow draw, SCDrawShopGacha reply)
    {
        var type = (ShopGachaType)draw.ID;
        if (draw.FreeInterval > 0 && call.Now >= LastFreeDraw(call.Me, type) + draw.FreeInterval)
        {
            reply.last_free_core_updated_ts = call.Me.Get<CapsuleMachines>().LastFreeDraws[type] = call.Now;
            return 1;
        }

        Refusal.If(draw.GetMoney() == EMoneyType.kNone, EC_INVEN_NOT_ENOUGH_ITEM);
        var paid = call.Me.Inventory.Charge(draw.GetMoney(), draw.Price);
        reply.price_type = paid.type;
        reply.cur_money = paid.count;
        reply.money_delta = paid.delta;
        return 1;
    }

    private static IEnumerable<PbAddedItem> Capsules(Call call, int kind, int category, int count)
    {
        var pool = kind > 0 ? GachaOdds.Pool(kind, category)
            : GachaOdds.MixedPool(TableOf(call), feature => call.Me.HasUnlocked(ContentsUnlockTable.EContentType.kContents, feature));
        for (var i = 0; i < count; i++)
        {
            var item = call.Random.Pick(pool);
            yield return Grant(call.Me.Inventory, item, item.Type1 == (int)EItemType1.kCore ? 1 : call.Random.Pick(GachaOdds.Sizes));
        }
    }

    /// <summary>
    /// If the player can't make or raise anything with the pieces that were drawn, adds pieces for one thing that the player doesn't own yet,
    /// so that it can be used at once. Returns null if no capsule is large enough.
    /// </summary>
    private static PbAddedItem? Complete(Inventory inventory, IEnumerable<PbAddedItem> drawn)
    {
        (int Piece, int Level, int Missing, bool IsCore)[] things =
        [
            .. from item in drawn.Select(static added => ItemTable.GetTableRow(added.item.item_id)!)
            let plan = GrowthPlan.Of(item)
            let level = inventory.GradeOf(item.ID)
            where plan != null && level < plan.MaxLevel
            select (item.ID, level, plan.PiecesFrom(level) - inventory.Count(item.ID), item.Type1 == (int)EItemType1.kCore),
        ];
        if (Array.Exists(things, static thing => thing.Missing <= 0))
            return null;
        // Cores come one at a time, so a capsule can't complete them.
        var (piece, _, missing, _) = things.Where(static thing => thing is { Level: 0, IsCore: false }).OrderBy(static thing => thing.Missing).FirstOrDefault();
        var size = GachaOdds.Sizes.FirstOrDefault(size => size.Value >= missing).Value;
        return piece > 0 && size > 0 ? inventory.Grant(piece, size) : null;
    }

    /// <summary>If a pet can't grow any more, its pieces are turned into pet food, or into coins if the player has no room for more.</summary>
    private static PbAddedItem Grant(Inventory inventory, ItemTable.ItemData item, int count)
    {
        if (item.Type1 != (int)EItemType1.kPetPiece || inventory.GradeOf(item.ID) < PetTable.GetTableRow(item.Type2)!.PieceCount.Length)
            return inventory.Grant(item.ID, count);

        var food = inventory.Grant(ItemTable.Get()!.Rows.First(row => row.Type1 == (int)EItemType1.kPetFood).ID, count);
        food.original_item = inventory.Describe(item.ID);
        food.original_item.count_delta = count;
        return food;
    }
}
