namespace Kiv.Tables.Monster;

/// <summary>What the shop of Monster Mode sells. The game server sends the latest list.</summary>
[Served(CanReload = true)]
public sealed class MMShopTable()
    : KeyedTable<MMShopTable, int, MMShopTable.MMShopData>("MMShop", "vk_mmshop.json", row => row.ID)
{
    private const int TicketList = 11;

    private static readonly int Diamonds = EMoneyType.kDiamond.ToItemID();

    /// <summary>Returns the goods on one page of the shop: diamonds or money.</summary>
    public IEnumerable<MMShopData> GetGoodsOf(int list) => Rows.Where(row => row.MMShopCategory == list && row.IsOnSale).OrderBy(row => row.Order);

    public IEnumerable<MMShopData> GetTickets() => Rows.Where(row => row.HasTickets).OrderBy(row => row.ItemCount);

    public IEnumerable<MMShopData> GetPackages(IReadOnlySet<int> enabled) =>
        Rows.Where(row => row is { Category: 2, IsOnSale: true } && enabled.Contains(row.ID));

    /// <summary>
    /// Returns everything that a product contains. If another product is in it, its content is listed as well. Diamonds of the store come first.
    /// </summary>
    /// <param name="store">The products of the store; the loaded table without it. A server has a table of its own.</param>
    public List<ItemCount> GetGoods(MMShopData product, BillingShopItemTable? store = null)
    {
        var goods = new List<ItemCount>();
        Add(product, [product.ID]);
        return goods;

        void Add(MMShopData part, HashSet<int> outer)
        {
            if (part.BillingShopID >= 1)
                goods.AddRange(((store ?? BillingShopItemTable.Get())?.GetRow(part.BillingShopID)?.GetGoods() ?? [])
                    .OrderBy(static good => good.ItemID != Diamonds));
            else if (part.ItemID > 0)
                goods.Add(new ItemCount(part.ItemID, part.ItemCount));
            else
                foreach (var id in part.PackID.Where(id => !outer.Contains(id)))
                    if (GetRow(id) is { } inner)
                        Add(inner, [.. outer, id]);
        }
    }

    public sealed class MMShopData
    {
        public int ID { get; init; }
        /// <summary>1 for single goods, 2 for packages.</summary>
        [OneOf(0, 1, 2)] public int Category { get; init; }
        /// <summary>The list in which the product appears: 2 diamonds, 3 money, 11 tickets.</summary>
        [OneOf(0, 2, 3, 11)] public int MMShopCategory { get; init; }
        public int Order { get; init; }
        /// <summary>When a package is available: 1 after a player has reached a stage, 2 during a period.</summary>
        [OneOf(0, 1, 2)] public int Condition { get; init; }
        /// <summary>The start of the period. The next column is its end.</summary>
        public string ConditionValue1 { get; init; } = "";
        public string ConditionValue2 { get; init; } = "";
        public int ChainGroupID { get; init; }
        public int ChainList { get; init; }
        /// <summary>Whether the shop offers the product. Tickets are always offered.</summary>
        public bool IsOnSale { get; init; }
        /// <summary>A text with a placeholder for the number of items.</summary>
        [TextKey] public string Name { get; init; } = "";
        [TextKey] public string Description { get; init; } = "";
        [ResourcePath("MonsterMode/{0}")] public string DPImage { get; init; } = "";
        [RowOf<ItemTable>] public int ItemID { get; init; }
        public int ItemCount { get; init; }
        [RowOf<MMShopTable>] public int[] PackID { get; init; } = [];
        /// <summary>The product of the store, if players pay with real money.</summary>
        [RowOf<BillingShopItemTable>] public int BillingShopID { get; init; }
        [ValueOf<EMoneyType>] public int SalePriceType { get; init; }
        public int OriginPrice { get; init; }
        public int SalePrice { get; init; }
        /// <summary>The label of a package: 1 for so many percent extra, 2 popular, 3 best value. The next column has the percentage.</summary>
        [OneOf(0, 1, 2, 3)] public int PackTagType { get; init; }
        public int PackTagValue { get; init; }

        public bool HasTickets => this is { Category: 1, MMShopCategory: TicketList };

        public EMMPackageType GetPackageType() => (Condition, ChainList) switch
        {
            (2, 0) => EMMPackageType.kPeriod,
            (1, > 0) => EMMPackageType.kChain,
            _ => EMMPackageType.kNoraml,
        };

        /// <summary>Whether a package is available now. It always is if it has no period, or if the dates can't be read.</summary>
        public bool IsActivatedPackage(DateTime now) => Condition != 2
            || TableDate.Parse(ConditionValue1) is not { } start || TableDate.Parse(ConditionValue2) is not { } end
            || now >= start && now <= end;
    }
}

public enum EMMPackageType { kNoraml, kChain, kPeriod }
