using Kiv.Tables.Economy.Shops;

namespace Kiv.Client.Models;

/// <summary>The products of the platform's store, and what the player has bought there.</summary>
public static class BillingData
{
    public sealed class ServerDataDef : ServerDataBase
    {
        public readonly DataField<List<SCGetMoneyShopHistory.PurchaseHistory>> PaidPurchaseHistory = new();
        public readonly DataField<bool> CanBuyFirstPurchase = new();
        public readonly DataField<List<SCShowSpecialEventShop.SpecialEventItem>> SpecialEventItemList = new();
        public readonly DataField<List<QDPGuxBillingProduct>> Products = new(Manager.Callbacks.OnUpdateProducts, true);
        public readonly DataField<QDPGuxBillingTransaction> Payment = new(Manager.Callbacks.OnPayment, false);
        public readonly DataField<List<QDPGuxBillingTransaction>> Restore = new(Manager.Callbacks.OnRestore, false);
    }

    public sealed class CustomDataDef : CustomDataBase
    {
        /// <summary>True once the lobby has fetched the products and restored unfinished purchases in this session.</summary>
        public readonly DataField<bool> PreBillingProcess = new();

        /// <summary>The uptime in seconds at which the products were last updated.</summary>
        public readonly DataField<double> LastUpdateProductsTime = new();
        public readonly DataField<List<ProductData>> Products = new();

        /// <summary>Purchases that the player has paid in the store and that the game server still has to deliver.</summary>
        public readonly DataField<List<PaymentResult>> PaymentResults = new();
        public readonly DataField<bool> IsOnMaintananceSpecialEvent = new();
    }

    public sealed class Manager : DataManagerImplBase<ServerDataDef, CustomDataDef>
    {
        public const string CONST_PROMOTION_CODE_STRING = "promo";

        public EPlatformStore GetCurrentPlatformStore() => EPlatformStore.kPlayStore;

        public string GetMarketName() => $"{GetCurrentPlatformStore()}";

        /// <summary>Returns the ids of the products. The client needs them to request the details from the store.</summary>
        public List<string> GetPids() =>
        [
            .. (BillingPIDTable.Get()?.Rows ?? [])
                .Where(row => row.Platform == GetCurrentPlatformStore().ToStoreString() && row.PID != "").Select(row => row.PID).Distinct(),
        ];

        public ProductData? GetProductData(string? productId) =>
            string.IsNullOrEmpty(productId) ? null : CustomData.Products.Value.Find(product => product.ProductId == productId);

        /// <summary>Returns how often the player has bought a billing item since the server last reset the count.</summary>
        public int GetPurchaseCount(int itemId) => ServerData.PaidPurchaseHistory.Value.Find(bought => bought.item_id == itemId)?.purchase_count ?? 0;

        public bool IsPromotionCode(string? pid) => pid?.Contains(CONST_PROMOTION_CODE_STRING, StringComparison.OrdinalIgnoreCase) == true;

        internal static class Callbacks
        {
            private static CustomDataDef Held => DataManager.Billing.CustomData;

            public static void OnUpdateProducts(List<QDPGuxBillingProduct>? products)
            {
                if (products == null)
                    return;
                Held.LastUpdateProductsTime.Value = Uptime.ElapsedSeconds;
                Held.Products.Value = products.ConvertAll(product => new ProductData(
                    product.valid == 1, product.type, product.productId, product.skuDetailJsonStr, product.localizedTitle,
                    product.localizedDescription, product.localizedPrice, product.priceAmountMicros, product.priceCurrencyCode));
            }

            public static void OnPayment(QDPGuxBillingTransaction? payment)
            {
                if (payment?.state == QDPGuxBillingTransaction.State.PaymentCompleted)
                    OnRestore([payment]);
            }

            public static void OnRestore(List<QDPGuxBillingTransaction>? payments)
            {
                if (payments == null)
                    return;
                Held.PaymentResults.Value =
                [
                    .. from payment in payments
                       where payment.state == QDPGuxBillingTransaction.State.PaymentCompleted
                       select new PaymentResult(payment.productId, payment.stampId, payment.stampToken, payment.servicePayload),
                ];
            }
        }
    }
}

public static class BillingDataEnumExtension
{
    /// <summary>The client sends this number to the game server with every purchase from the store.</summary>
    public const int PaymentType = 10;

    /// <summary>Returns the store's name as the table of products writes it.</summary>
    public static string ToStoreString(this EPlatformStore type) => $"{type}"[1..];
}
