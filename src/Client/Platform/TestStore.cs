using Kiv.Tables.Economy.Shops;

namespace Kiv.Client.Platform;

/// <summary>Hands out what the table of products lists, and takes no money. Only the game's own server takes its receipts.</summary>
public sealed class TestStore : Singleton<TestStore>
{
    /// <summary>What a developer can make a payment end in.</summary>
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
            // The code that is set aside for tests.
            priceCurrencyCode = "XTS",
        };
    }

    /// <param name="onPaid">Keeps the receipt.</param>
    /// <param name="onEnd">Called with the platform's code.</param>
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
