using System.Collections;
using Kiv.Client.Lobby;
using Kiv.Client.Platform;
using Kiv.Client.Widgets;
using Kiv.Tables.Economy.Shops;
using static Kiv.Client.Platform.PlatformManager;
using static Kiv.Client.Platform.PlatformManager.EPlatformResultType;

namespace Kiv.Client.Shops;

/// <summary>
/// Sends payments from the store to the game server, and shows both results to the player. The calling code gets only the store's result.
/// </summary>
[ScreenOf(StageEnum.kLobby)]
public sealed class StageImplBilling : StageImpl, IPurchaseRestorer
{
    private readonly HashSet<string> _handedIn = [];
    private readonly HashSet<int> _claimed = [];

    public static StageImplBilling Instance => GameStageLobby.Instance.GetStageImpl<StageImplBilling>()!;

    private static List<PaymentResult> Paid => DataManager.Billing.CustomData.PaymentResults.Value;

    /// <summary>Starts a payment. If an earlier payment is unfinished, completes that one instead.</summary>
    public void Payment(PaymentData? payment, Action<StPlatformResult>? onDone = null) => PlatformManager.Instance.BillingPayment(payment, result =>
    {
        if (result.ResultType == kSucceed)
        {
            Track(Paid[0]);
            SendPaymentResult(Paid[0], () => onDone?.Invoke(result));
            return;
        }

        SharedOkMessageBox.Instance.Add(I18N.Get(result.ResultType switch
        {
            kUserCancelled => "CASHSHOP:MSG_CANCELED_PAYMENT",
            kExistWorkInProgress => "CASHSHOP:MSG_RETRY_FAILED_PAYMENT",
            kPendingTransaction => "CASHSHOP:MSG_CODE_PAYMENT",
            _ => "CASHSHOP:MSG_PAYMENT_FAILED",
        }), () =>
        {
            onDone?.Invoke(result);
            if (result.ResultType == kExistWorkInProgress)
                Restore(OnFailedRestore);
        });
    });

    /// <summary>
    /// Takes a free product. Ignores further presses until the server's new count has arrived, because the server would refuse them.
    /// </summary>
    /// <param name="take">Takes the product, and calls the function that it gets when that has succeeded or failed.</param>
    public void Claim(StoreProduct product, Action<Action> take)
    {
        var id = product.Item.ID;
        if (_claimed.Add(id))
            take(() => KivGameServerManager.Instance.SendCSSCGetMoneyShopHistory(_ => _claimed.Remove(id)));
    }

    /// <summary>Sends all receipts that the store still has to the game server, one after another.</summary>
    /// <param name="texts">The texts for each receipt, which replace those for a purchase.</param>
    public void Restore(Action<StPlatformResult> onDone, (string Done, string Failed)? texts = null) => PlatformManager.Instance.BillingRestore(result =>
    {
        var open = new Queue<PaymentResult>(result.ResultType == kSucceed ? Paid : []);
        SendNext();

        void SendNext()
        {
            if (open.TryDequeue(out var receipt))
                SendPaymentResult(receipt, SendNext, texts);
            else
                onDone(result);
        }
    });

    void IPurchaseRestorer.Restore(Action onDone) => Restore(_ => onDone());

    /// <summary>Restores purchases when the player asks for it. Also shows a message if there was nothing to restore.</summary>
    public void RestoreOnRequest() => Restore(OnFailedRestore, ("SETTINGS:MSG_POPUP_RESTORE_PURCHASE", "SETTINGS:MSG_POPUP_RESTORE_PURCHASE_FAILED"));

    /// <summary>Updates the products, the unfinished payments and the list of purchases. Called when a shop opens.</summary>
    public IEnumerator CatchUp()
    {
        yield return StageImplShop.UpdateTable(BillingPIDTable.Get());
        yield return StageImplShop.UpdateTable(BillingShopItemTable.Get());
        Restore(static _ => KivGameServerManager.Instance.SendCSSCGetMoneyShopHistory());
    }

    private static void OnFailedRestore(StPlatformResult result)
    {
        if (result.ResultType != kSucceed)
            Tell.Box(result.ResultType == kEmptyData ? "SETTINGS:MSG_PURCHASE_RESTORE_ERROR_1" : "SETTINGS:MSG_POPUP_RESTORE_PURCHASE_FAILED");
    }

    private static void Track(PaymentResult payment)
    {
        if (DataManager.Billing.GetProductData(payment.ProductId) is { } product)
            QdAdsWrapper.TrackingPurchase(product.ProductId, product.PriceAmountMicros / 1e6f, product.PriceCurrencyCode);
        QdAdsWrapper.TrackingEvent("PURCHASE");
    }

    private void SendPaymentResult(PaymentResult payment, Action onDone, (string Done, string Failed)? texts = null)
    {
        // If a shop opens while a receipt is being sent, the store returns the same receipt again. Don't send it twice.
        if (!_handedIn.Add(payment.StampToken))
        {
            onDone();
            return;
        }

        var product = DataManager.Billing.GetProductData(payment.ProductId);
        var request = new CSMoneyShopBuy
        {
            receipt = payment.StampToken, localized_item_title = product?.LocalizedTitle ?? "", currency_code = product?.PriceCurrencyCode ?? "",
            micro_price = product?.PriceAmountMicros ?? 0, payment_type = BillingDataEnumExtension.PaymentType,
        };
        if (DataManager.Billing.IsPromotionCode(payment.ProductId))
            request.pid = payment.ProductId;
        else
            request.id = payment.Payload.ContentsId;
        KivGameServerManager.Instance.SendCSSCMoneyShopBuy(request, reply =>
        {
            // Keep the receipt only if the server couldn't check it. Otherwise it is finished, even if the server refused it.
            if (reply.result is ErrorCode.EC_SERVER_ERROR or ErrorCode.EC_DBERROR or ErrorCode.EC_CONTENT_MAINTENANCE
                or ErrorCode.EC_SERVER_MAINTENANCE)
                _handedIn.Remove(payment.StampToken);
            else
                PlatformManager.Instance.BillingFinish(payment.StampToken);
            var (done, failed) = texts ?? ("CASHSHOP:MSG_SUCCEED_PAYMENT", "CASHSHOP:MSG_FAILED_PAYMENT");
            if (reply.purchase_type == MoneyShopPurchaseType.MSPT_PROMO)
                done = "BODY_REDEEM_GOOGLE_PROMO_REWARD";
            SharedOkMessageBox.Instance.Add(I18N.Get(reply.result == ErrorCode.EC_OK ? done : failed));
            onDone();
        });
    }
}

/// <summary>Sells the products that the player chooses in an advertiser's list of offers.</summary>
[ScreenOf(StageEnum.kLobby)]
public sealed class StageImplOfferwallIAP : StageImpl
{
    /// <summary>
    /// Raised when a purchase has ended, with or without success. Contains the name of the place in the game where the player started it.
    /// </summary>
    public event Action<string>? OnNotifyBillingProcessDone;

    public override void EnterStage() => OfferwallWrapper.Instance.OnPurchaseRequest = OnPurchaseRequest;

    public override void ExitStage(StageEnum targetStage) => (OfferwallWrapper.Instance.OnPurchaseRequest, OnNotifyBillingProcessDone) = (null, null);

    private void OnPurchaseRequest(string placement, string productId) => KivGameServerManager.Instance.SendCSSCGetMoneyShopHistory(_ =>
    {
        var product = int.TryParse(productId, out var id) ? StoreProduct.Of(BillingPIDTable.GetTableRow(id)) : null;
        if (product is { IsSoldOut: false })
        {
            product.Pay(_ => OnNotifyBillingProcessDone?.Invoke(placement));
            return;
        }

        if (product != null)
            Tell.Line("EC_OVER_BUY_COUNT_EVENT_SHOP", 1.5f);
        OnNotifyBillingProcessDone?.Invoke(placement);
    });
}
