/*
 * Sells the requested shop rows to the caller through one shared Checkout, which collects the
 * balances and received items for the reply.
 */
namespace Kiv.Server;

internal static class ItemShop
{
    [Handler(MaintenanceContent.MC_SHOP)]
    private static SCShopBuy Buy(Call call, CSShopBuy request)
    {
        var checkout = new Checkout(call.Me);
        var amount = request.ShouldSerializeamount() ? request.amount : 1;
        foreach (var (row, choice) in Checkout.Read(call, request.id, request.subtype))
        {
            Refusal.Unless(row.IsOnSale, EC_SHOP_NOT_FOR_SALE_NOW);
            // Only rows with a SaleType other than 0 can be bought several at a time. An amount
            // below 1 is refused.
            Refusal.Unless(amount == 1 || (amount > 1 && row.SaleType != 0), EC_WRONG_ARGUMENT);
            checkout.Buy(row, choice, amount);
        }

        var reply = new SCShopBuy();
        reply.money_result.AddRange(checkout.Balances);
        reply.get_items.AddRange(checkout.Received);
        return reply;
    }
}
