using Kiv.Tables.Characters;
using Kiv.Tables.Economy.Quests;
using Kiv.Tables.Economy.Shops;
using static Kiv.Tables.Economy.Shops.ShopTable;

namespace Kiv.Server;

/// <summary>A purchase from the shop table, in any shop. It checks the rows, charges their price and grants the items.</summary>
internal sealed class Checkout(Account buyer)
{
    private readonly Dictionary<ShopPriceType, PbMoneyInfo> _paid = [];

    /// <summary>The new balance of each kind of money that was charged.</summary>
    public IEnumerable<PbMoneyInfo> Balances => _paid.Values;

    public List<PbAddedItem> Received { get; } = [];

    public static ShopTable TableOf(Call call) => call.Server.Service<ServedTables>().Get<ShopTable>();

    /// <summary>The items that the player gets for this choice of the row. For a set these are all its pieces.</summary>
    public static List<ItemCount> GoodsOf(Call call, ShopData row, int choice, int amount = 1)
    {
        var count = (long)row.GetOption(choice).Count * amount;
        Refusal.If(count < 0, EC_WRONG_ARGUMENT);
        Refusal.If(count > int.MaxValue, EC_SHOP_OVER_MAXIMUM_COUNT);
        return TableOf(call).GetPieces(row).ConvertAll(piece => new ItemCount(piece.ItemID, (int)count));
    }

    /// <summary>Returns the row. For a set of which the player owns a part for good, returns the rows of the other pieces.</summary>
    public static List<ShopData> Missing(Account owner, ShopData row)
    {
        var pieces = TableOf(owner.Call).GetPieces(row);
        var missing = pieces.FindAll(piece => owner.Inventory.CanHold(piece.ItemID, 1));
        return missing.Count > 0 && missing.Count < pieces.Count ? missing : [row];
    }

    /// <summary>Whether a shop that draws its goods may offer this row to the player.</summary>
    public static bool CanBuy(Account owner, int id) => TableOf(owner.Call).GetRow(id) is { } row && Missing(owner, row).TrueForAll(
        goods => Objection(owner, goods, GoodsOf(owner.Call, goods, goods.GetDefaultChoice())) == EC_OK);

    /// <summary>Returns why the account can't get these items of the row, or EC_OK if it can.</summary>
    public static ErrorCode Objection(Account owner, ShopData row, List<ItemCount> goods)
    {
        var pieces = TableOf(owner.Call).GetPieces(row).Append(row).ToList();
        if (pieces.Exists(piece => owner.Profile.Level < piece.MinLevel))
            return EC_SHOP_NOT_ENOUGH_LEVEL;
        if (pieces.Exists(piece => CharacterTable.GetTableRow(piece.CharacterID) is { } wearer && owner.Inventory.GradeOf(wearer.CharacterPieceId) < 1))
            return EC_CHAR_NO_EXIST;
        foreach (var (item, count) in goods)
        {
            if (!owner.Inventory.CanHold(item, count))
                return ItemTable.GetTableRow(item)!.IsExpirable() ? EC_SHOP_ALREADY_HAS_PARTS : EC_SHOP_OVER_MAXIMUM_COUNT;
        }

        return EC_OK;
    }

    /// <param name="price">Replaces the price in the table.</param>
    public void Buy(ShopData row, int choice, int amount = 1, int? price = null)
    {
        var goods = GoodsOf(buyer.Call, row, choice, amount);
        if (Objection(buyer, row, goods) is not EC_OK and var objection)
            throw new Refusal(objection);

        Pay(row, (long)(price ?? row.GetOption(choice).Price) * amount);
        Received.AddRange(buyer.Inventory.Grant(goods));
        buyer.Report(EQuestType.kBuyItem, amount, row.ItemID);
    }

    public void Pay(ShopData row, long price)
    {
        var balance = buyer.Inventory.Charge((EMoneyType)row.SalePriceType, price);
        balance.delta += _paid.GetValueOrDefault(balance.type)?.delta ?? 0;
        _paid[balance.type] = balance;
    }

    /// <summary>Finds the rows that a request names, each with the player's choice. Refuses lists that no real client would send.</summary>
    public static List<(ShopData Row, int Choice)> Read(Call call, List<int> ids, List<int> choices)
    {
        Refusal.Unless(ids.Count > 0 && ids.Count == choices.Count && ids.Distinct().Count() == ids.Count, EC_WRONG_ARGUMENT);
        List<(ShopData Row, int Choice)> lines =
            [.. ids.Zip(choices, (id, choice) => (TableOf(call).GetRow(id) ?? throw new Refusal(EC_SHOP_NOT_FOR_SALE_NOW), choice))];
        Refusal.If(lines.Exists(line => line.Row.GetOption(line.Choice).Count < 0), EC_WRONG_ARGUMENT);
        return lines;
    }
}
