using Kiv.Tables.Economy.Shops;

namespace Kiv.Client.Platform;

/// <summary>Sells the products in the table without taking money. Only the game's own server accepts the receipts.</summary>
public sealed class TestStore : Singleton<TestStore>
{
    /// <summary>The result that a developer can choose for a payment.</summary>
    public enum EOutcome { kPaid, kCancelled, kFails, kPending, kUnfinished }

    public EOutcome Outcome { get; set; }

    internal static bool IsSoldOut(string productId) =>
        BillingPIDTable.Get()?.Rows.FirstOrDefault(row => row.PID == productId) is { } row
        && BillingShopItemTable.GetTableRow(row.BillingShopItemID) is { PurchaseCount: > 0 } item
        && DataManager.Billing.GetPurchaseCount(item.ID) >= item.PurchaseCount;

    internal static QDPGuxBillingProduct? Find(string productId)
    {
        if (BillingPIDTable.Get()?.Rows.FirstOrDefault(row => row.PID == productId) is not { } row)
            return null;
        var price = I18N.Get(row.PriceText, I18N.Localization.kEnglish);
        return new QDPGuxBillingProduct
        {
            valid = 1,
            type = "inapp",
            productId = productId,
            localizedTitle = BillingShopItemTable.GetTableRow(row.BillingShopItemID) is { } item ? I18N.Get(item.NameKey) : productId,
            localizedPrice = I18N.Get(row.PriceText),
            priceAmountMicros = decimal.TryParse(string.Concat(price.Where(static letter => char.IsAsciiDigit(letter) || letter == '.')), out var amount)
                ? (long)(amount * 1_000_000)
                : 0,
            // The currency code that is reserved for tests.
            priceCurrencyCode = "XTS",
        };
    }

    /// <param name="onPaid">Stores the receipt.</param>
    /// <param name="onEnd">Gets the platform's code.</param>
    internal void Sell(QDPGuxBillingProduct product, Action<string> onPaid, Action<int> onEnd)
    {
        if (Outcome is EOutcome.kPaid or EOutcome.kUnfinished)
            onPaid(TestReceipt.Create(product.productId));
        onEnd(Outcome switch
        {
            EOutcome.kPaid => 0,
            EOutcome.kCancelled => ZEAErrorCode.PurchaseCancelled,
            EOutcome.kPending => ZEAErrorCode.PendingTransaction,
            EOutcome.kUnfinished => ZEAErrorCode.NeedRestore,
            _ => ZEAErrorCode.PurchaseFailed,
        });
    }
}
