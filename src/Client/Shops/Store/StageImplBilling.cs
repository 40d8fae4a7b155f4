using System.Collections;
using Kiv.Client.Lobby;
using Kiv.Client.Platform;
using Kiv.Client.Widgets;
using Kiv.Tables.Economy.Shops;
using static Kiv.Client.Platform.PlatformManager;
using static Kiv.Client.Platform.PlatformManager.EPlatformResultType;

namespace Kiv.Client.Shops;

/// <summary>Takes payments from the store to the game server, and shows the player how both went. Callers get only the store's result.</summary>
[ScreenOf(StageEnum.kLobby)]
public sealed class StageImplBilling : StageImpl, IPurchaseRestorer
{
    private readonly HashSet<string> _handedIn = [];

    public static StageImplBilling Instance => GameStageLobby.Instance.GetStageImpl<StageImplBilling>()!;

    private static List<PaymentResult> Paid => DataManager.Billing.CustomData.PaymentResults.Value;

    /// <summary>Starts a payment. If an earlier payment is still unfinished, restores that one.</summary>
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

    /// <summary>Submits every receipt that the store still holds, one after another.</summary>
    /// <param name="texts">What is said of each, in place of a purchase's texts.</param>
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

    /// <summary>Restores purchases at the player's request, and also says when there was nothing to restore.</summary>
    public void RestoreOnRequest() => Restore(OnFailedRestore, ("SETTINGS:MSG_POPUP_RESTORE_PURCHASE", "SETTINGS:MSG_POPUP_RESTORE_PURCHASE_FAILED"));

    /// <summary>Called when a shop opens: refreshes the products, the unfinished payments and the purchase history.</summary>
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

    /// <summary>The window of a free product closes by itself, so that taking one is a single press.</summary>
    private void ShowRewards(PopupImplCommonReward window, bool staysOpen)
    {
        window.Show();
        if (!staysOpen)
            Host.Current.StartRoutine(CloseSoon());

        IEnumerator CloseSoon()
        {
            // A run stands still while the player shops in it.
            yield return Wait.RealSeconds(2);
            window.CloseIfOpen();
        }
    }

    private void SendPaymentResult(PaymentResult payment, Action onDone, (string Done, string Failed)? texts = null)
    {
        // A shop that opens while a receipt is being submitted finds the same receipt in the store; don't submit it twice.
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
            // A receipt stays open only when the server gave no verdict on it.
            if (reply.result is ErrorCode.EC_SERVER_ERROR or ErrorCode.EC_CONTENT_MAINTENANCE or ErrorCode.EC_SERVER_MAINTENANCE)
                _handedIn.Remove(payment.StampToken);
            else
                PlatformManager.Instance.BillingFinish(payment.StampToken);
            var (done, failed) = texts ?? ("CASHSHOP:MSG_SUCCEED_PAYMENT", "CASHSHOP:MSG_FAILED_PAYMENT");
            if (reply.purchase_type == MoneyShopPurchaseType.MSPT_PROMO)
                done = "BODY_REDEEM_GOOGLE_PROMO_REWARD";
            if (reply.result == ErrorCode.EC_OK)
                ShowRewards(new PopupImplCommonReward(reply.rewards, title: I18N.Get(done)), staysOpen: product is not { PriceAmountMicros: 0 });
            else
                SharedOkMessageBox.Instance.Add($"{I18N.Get(failed)}\n{reply.result.ConvertToI18N()}");
            onDone();
        });
    }
}

/// <summary>Buys what the player asks for on the wall of offers.</summary>
[ScreenOf(StageEnum.kLobby)]
public sealed class StageImplOfferwallIAP : StageImpl
{
    /// <summary>With the placement's name, however the request ended.</summary>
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
