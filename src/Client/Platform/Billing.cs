/*
 * Handles purchases from the product list to the finished receipt. The methods of PlatformManager
 * are defaults for a platform without a store; GuxPlatformManager overrides them, passes the
 * requests to Gux.Account and turns its codes into results. Successful answers are written to
 * DataManager.Billing.ServerData before the callback runs, so the caller reads the data there and
 * gets just the result. LocalPlatform answers from TestStore and keeps a receipt in the account
 * from the sale until BillingFinish removes it; until then the same product can't be bought again.
 */
using System.Text.Json;
using static Kiv.Client.Platform.PlatformManager.EPlatformResultType;
using Transactions = System.Collections.Generic.List<Kiv.Client.Models.QDPGuxBillingTransaction>;

namespace Kiv.Client.Platform;

// The store. Its answers are written to the billing data, and the shops send the receipts to the game server.
public abstract partial class PlatformManager
{
    /// <summary>
    /// BasicPlatformManager keeps these defaults, so a guest without a platform gets kFailure for
    /// store requests.
    /// </summary>
    public virtual void BillingRequestProducts(List<string>? productIds, Action<StPlatformResult> callback) => callback.SafeInvoke(new(kFailure));

    public virtual void BillingPayment(PaymentData? payment, Action<StPlatformResult> callback) => callback.SafeInvoke(new(kFailure));

    /// <summary>Finds payments that no server has accepted yet.</summary>
    public virtual void BillingRestore(Action<StPlatformResult> callback) => callback.SafeInvoke(new(kFailure));

    /// <summary>Removes a receipt that the server has accepted, or refused for good. The payment isn't restored again.</summary>
    public virtual void BillingFinish(string stampToken) { }
}

public sealed partial class GuxPlatformManager
{
    public override void BillingRequestProducts(List<string>? productIds, Action<StPlatformResult> callback)
    {
        // The missing login is reported first: without it, even an empty list gives
        // kLoginRequired. After it, a null or empty list gives kInvalidData.
        if (!IsEnterGux || productIds is null or [])
        {
            callback.SafeInvoke(new(IsEnterGux ? kInvalidData : kLoginRequired));
            return;
        }
        Gux.Account.BillingRequestProducts(productIds, answer =>
        {
            // A failed request leaves the earlier products in place. A success without a list
            // empties them.
            if (answer.ErrorCode == 0)
                DataManager.Billing.ServerData.Products.Value = answer.Result ?? [];
            callback(answer.ErrorCode == ZEAErrorCode.Closed ? new(kUserCancelled) : ToResult(answer));
        });
    }

    public override void BillingPayment(PaymentData? payment, Action<StPlatformResult> callback)
    {
        // An invalid payment never reaches the store. The payload of a valid one is wrapped in
        // JSON, and comes back in the transaction's servicePayload.
        if (PaymentData.IsValid(payment))
            Gux.Account.BillingPayment(payment!.ProductId, JsonSerializer.Serialize(new PayloadContainer(payment.PayloadValue)), answer =>
                callback(Judge(answer)));
        else
            callback.SafeInvoke(new(kInvalidData));
    }

    public override void BillingRestore(Action<StPlatformResult> callback) => Gux.Account.BillingRestore(answer =>
    {
        // Matches only a success with at least one transaction. A success with none becomes
        // kEmptyData, which tells the caller that nothing is open.
        if (answer is not { ErrorCode: 0, Result: [_, ..] open })
        {
            callback(answer.ErrorCode == 0 ? new(kEmptyData) : ToResult(answer));
            return;
        }
        // Stores the whole list, including payments that aren't completed. One completed payment
        // is enough for kSucceed; with none, the result is kFailure although the error code is 0.
        DataManager.Billing.ServerData.Restore.Value = open;
        var isPaid = open.Exists(static payment => payment.state == QDPGuxBillingTransaction.State.PaymentCompleted);
        callback(isPaid ? new(kSucceed) : new(kFailure, answer.ErrorCode, answer.ErrorText));
    });

    public override void BillingFinish(string stampToken) => Gux.Account.BillingFinish(stampToken);

    /// <summary>Reads the result of a purchase. Only its first transaction counts.</summary>
    private static StPlatformResult Judge(QDPResult<Transactions> answer)
    {
        if (answer is { ErrorCode: 0, Result: [{ state: QDPGuxBillingTransaction.State.PaymentCompleted } paid, ..] })
        {
            // Must be stored before the return, because BillingPayment hands the result to its
            // callback right afterwards.
            DataManager.Billing.ServerData.Payment.Value = paid;
            return new(kSucceed);
        }
        // Code 0 gets here when there is no transaction, which gives kEmptyData, or when the first
        // isn't completed, which falls through to kFailure. NeedRestore means that an earlier
        // purchase of the product is still open.
        return new(answer.ErrorCode switch
        {
            0 when answer.Result is null or [] => kEmptyData,
            ZEAErrorCode.NeedRestore => kExistWorkInProgress,
            ZEAErrorCode.PurchaseCancelled => kUserCancelled,
            ZEAErrorCode.PendingTransaction => kPendingTransaction,
            _ => kFailure,
        }, answer.ErrorCode, answer.ErrorText);
    }
}

public abstract partial class ZEAccountNative
{
    public abstract void BillingRequestProducts(List<string> productIds, Action<QDPResult<List<QDPGuxBillingProduct>>> answer);
    public abstract void BillingPayment(string productId, string servicePayload, Action<QDPResult<Transactions>> answer);
    public abstract void BillingRestore(Action<QDPResult<Transactions>> answer);
    public abstract void BillingFinish(string stampToken);
}

public partial class LocalPlatform
{
    /// <summary>
    /// Products that TestStore doesn't know are dropped: three ids with one unknown give two
    /// products and no error.
    /// </summary>
    public override void BillingRequestProducts(List<string> productIds, Action<QDPResult<List<QDPGuxBillingProduct>>> answer) =>
        Answer(answer, new QDPResult<List<QDPGuxBillingProduct>>([.. productIds.Select(TestStore.Find).OfType<QDPGuxBillingProduct>()]));

    public override void BillingPayment(string productId, string servicePayload, Action<QDPResult<Transactions>> answer)
    {
        var (account, product) = (Current, TestStore.Find(productId));
        // The order decides the code: no account, then an unknown or sold-out product, then an
        // open receipt for the same product. Only after these checks does the sale begin.
        if (account == null || product == null || TestStore.IsSoldOut(productId))
            End(account == null ? ZEAErrorCode.NotLoggedIn : ZEAErrorCode.PurchaseFailed);
        else if (account.Receipts.Exists(open => open.ProductId == productId))
            End(ZEAErrorCode.NeedRestore);
        else
            TestStore.Instance.Sell(product, Keep, End);

        // Saves the receipt at once, so that a payment can still be restored if the game ends
        // before the server has accepted it.
        void Keep(string receipt)
        {
            account.Receipts.Add(new OpenReceipt(productId, receipt, servicePayload));
            _file.Save();
        }

        // With code 0, this reads the last receipt of the account, so Keep must have run before
        // it. Other codes carry no transaction.
        void End(int code) => Answer(answer, new QDPResult<Transactions>(code == 0 ? [Describe(account!.Receipts[^1])] : null, code));
    }

    /// <summary>
    /// Receipts stay in this answer until BillingFinish removes them. Without an account the result
    /// is null, not an empty list.
    /// </summary>
    public override void BillingRestore(Action<QDPResult<Transactions>> answer) =>
        Answer(answer, new QDPResult<Transactions>(Current?.Receipts.ConvertAll(Describe)));

    public override void BillingFinish(string stampToken)
    {
        // Without an account the comparison with null is false. The file is written only if a
        // receipt was removed.
        if (Current?.Receipts.RemoveAll(open => open.Receipt == stampToken) > 0)
            _file.Save();
    }

    /// <summary>
    /// The receipt serves as both stamp id and token, and BillingFinish finds the entry by that
    /// token.
    /// </summary>
    private static QDPGuxBillingTransaction Describe(OpenReceipt open) => new()
    {
        state = QDPGuxBillingTransaction.State.PaymentCompleted,
        productId = open.ProductId,
        stampId = open.Receipt,
        stampToken = open.Receipt,
        servicePayload = open.Payload,
    };
}
