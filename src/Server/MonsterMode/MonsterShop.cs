using Kiv.Tables.Economy.Shops;
using System.Globalization;
using System.Text.Json.Nodes;
using Kiv.Tables.Monster;

namespace Kiv.Server;

/// <summary>Sells tickets, coins, packages and chests. Packages without dates in the table are sold again each week.</summary>
[Stored("monster shop")]
public sealed class MonsterShop
{
    private const int PackageCategory = 2;
    private const int PlainPackageLimit = 3;

    /// <summary>The tiers of each chest. Each tier is listed as often as it comes in a hundred draws.</summary>
    private static readonly int[][] Chests = [Odds((1, 70), (2, 25), (3, 5)), Odds((2, 60), (3, 32), (4, 8))];

    /// <summary>The number of purchases by package. For packages that are sold for a limited time, each time counts separately.</summary>
    public Dictionary<string, int> Purchases { get; set; } = [];

    public static PbAddedItem Pay(Account account, int moneyItem, int price) =>
        account.Inventory.Take(moneyItem, price, moneyItem == EMoneyType.kRedVirir.ToItemID() ? EC_SHOP_NOT_ENOUGH_RED_VIRIR : EC_SHOP_NOT_ENOUGH_DIAMOND);

    /// <summary>Grants the goods. Refuses them if the account couldn't hold them all.</summary>
    public static List<PbAddedItem> Hand(Account account, List<ItemCount> goods)
    {
        var pieces = goods.Count(item => Gear.IsPiece(item.ItemID));
        Refusal.If(pieces > Math.Max(0, account.Get<Gear>().Room), EC_INVEN_ITEM_COUNT_LIMIT);
        Refusal.Unless(goods.TrueForAll(item => account.Inventory.CanHold(item.ItemID, item.Count)), EC_SHOP_OVER_MAXIMUM_COUNT);
        return account.Inventory.Grant(goods);
    }

    [Handler]
    private static SCMMShopEnablePackage ListPackages(Call call, CSMMShopEnablePackage request)
    {
        var reply = new SCMMShopEnablePackage();
        reply.packages.AddRange(
            from row in TableOfThisWeek(call).Rows
            where row.Category == PackageCategory && IsOffered(call.Me, row)
            select new SCMMShopEnablePackage.Entry
            {
                shop_id = row.ID, purchase_count = call.Me.Get<MonsterShop>().Purchases.GetValueOrDefault(KeyOf(row)), max_purchase_count = LimitOf(row),
            });
        return reply;
    }

    [Handler]
    private static SCMMShopBuy Buy(Call call, CSMMShopBuy request)
    {
        var (table, reply) = (TableOfThisWeek(call), new SCMMShopBuy());
        var row = table.GetRow(request.id);
        Refusal.Unless(row is { BillingShopID: < 1, SalePrice: > 0 } && IsOffered(call.Me, row), EC_ITEM_INVALID);
        if (row.Category == PackageCategory)
        {
            var purchases = call.Me.Get<MonsterShop>().Purchases;
            Refusal.If((purchases[KeyOf(row)] = purchases.GetValueOrDefault(KeyOf(row)) + 1) > LimitOf(row), EC_SHOP_OVER_MAXIMUM_COUNT);
        }
        reply.remove_items.Add(Pay(call.Me, ((EMoneyType)row.SalePriceType).ToItemID(), row.SalePrice));
        reply.get_items.AddRange(Hand(call.Me, table.GetGoods(row, call.Server.Service<ServedTables>().Get<BillingShopItemTable>())));
        return reply;
    }

    [Handler]
    private static SCMMDrawShopGacha OpenChest(Call call, CSMMDrawShopGacha request)
    {
        var (kind, reply) = ((int)request.gacha_type, new SCMMDrawShopGacha());
        var row = call.Server.Service<ServedTables>().Get<MMCoreGachaTable>().GetRow(kind) ?? throw new Refusal(EC_WRONG_ARGUMENT);
        reply.remove_items.Add(request.use_ticket
            ? call.Me.Inventory.Take(Hunter.NormalBoxTicket + kind, 1, EC_MM_SHOP_NOT_ENOUGH_NORMAL_TICKET + kind)
            : Pay(call.Me, row.GetMoney().ToItemID(), row.Price));
        var tiers = call.Random.GetItems(Chests[kind], row.RewardCount + row.BonusCount);
        reply.get_items.AddRange(Hand(call.Me, [.. tiers.Select(tier => new ItemCount(Gear.Draw(call.Random, tier).ID, 1))]));
        return reply;
    }

    private static int[] Odds(params (int Tier, int Weight)[] odds) => [.. odds.SelectMany(tier => Enumerable.Repeat(tier.Tier, tier.Weight))];

    private static string KeyOf(MMShopTable.MMShopData row) => $"{row.ID} {row.ConditionValue2}";

    private static int LimitOf(MMShopTable.MMShopData row) => row.GetPackageType() == EMMPackageType.kNoraml ? PlainPackageLimit : 1;

    /// <summary>Some packages are sold only after a certain stage, which their row names.</summary>
    private static bool IsOffered(Account account, MMShopTable.MMShopData row) => (row.IsOnSale || row.HasTickets)
        && row.IsActivatedPackage(DateTimeOffset.FromUnixTimeSeconds(account.Call.Now).UtcDateTime) && (row.GetPackageType() != EMMPackageType.kChain
        || int.TryParse(row.ConditionValue1, out var id) && MMStagesTable.GetTableRow(id) is { } stage
        && Hunter.Of(account).HasCleared(stage.ChapterID, stage.StageNo));

    private static MMShopTable TableOfThisWeek(Call call)
    {
        var (tables, weekly) = (call.Server.Service<ServedTables>(), call.Server.Service<WeeklyPackages>());
        if (weekly.Text != tables.TextOf<MMShopTable>())
            weekly.IDs = [.. tables.Get<MMShopTable>().Rows
                .Where(static row => row.GetPackageType() == EMMPackageType.kPeriod && row.ConditionValue1 == "").Select(static row => row.ID)];
        var (start, end) = (DateOf(call.Calendar.Week.Start), DateOf(call.Calendar.Week.End));
        var stale = tables.Get<MMShopTable>().Rows.Index().Where(row => weekly.IDs.Contains(row.Item.ID) && row.Item.ConditionValue1 != start).ToList();
        if (stale.Count > 0)
        {
            var rows = JsonNode.Parse(tables.TextOf<MMShopTable>())!;
            foreach (var (index, _) in stale)
            {
                rows[index]![nameof(MMShopTable.MMShopData.ConditionValue1)] = start;
                rows[index]![nameof(MMShopTable.MMShopData.ConditionValue2)] = end;
            }
            tables.Replace<MMShopTable>(rows.ToJsonString());
        }
        weekly.Text = tables.TextOf<MMShopTable>();
        return tables.Get<MMShopTable>();
    }

    private static string DateOf(long time) => DateTimeOffset.FromUnixTimeSeconds(time).ToString("yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture);

    /// <summary>
    /// The packages whose rows had no dates. The served table has the dates of the current week in those rows, so it no longer shows which
    /// they were. A new text of the table replaces this list.
    /// </summary>
    private sealed class WeeklyPackages
    {
        public HashSet<int> IDs { get; set; } = [];
        public byte[]? Text { get; set; }
    }
}
