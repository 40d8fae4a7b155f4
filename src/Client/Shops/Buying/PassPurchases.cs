/*
 * Sells points and premium versions of the season pass in two separate popups. The one for points
 * adds a preview of the rank whenever the price is refreshed. The one for the premium versions
 * fills its view in Show, where Purchase prepares an action for each version. Pressing such a
 * button asks a question in the shared message box, and _questions keeps the ids so that Unload
 * can withdraw them.
 */
using Kiv.Client.Widgets;
using Kiv.Tables;
using Kiv.Tables.Economy.Passes;

namespace Kiv.Client.Shops;

/// <summary>
/// Sells points of the season pass, and shows the rank that the player would reach with them. The pass provides the product and an
/// <c>OverridePurchase</c>.
/// </summary>
public sealed class PopupImplPurchaseBubblePoint : PopupImplMassPurchase
{
    protected override UISlotType UISlot => UISlotType.kBubblePass_PurchaseBubblePointPopup;

    protected override void RefreshPrice()
    {
        base.RefreshPrice();
        var pass = DataManager.BubblePass.ServerData.BubblePassInfo.Value;
        var perRank = ConfigBubblePassTable.Get()!.GetPointsPerRank();
        // Prevents a division by zero, and skips the preview if the view is of another type.
        if (perRank < 1 || Proxy is not ProxyData_BubblePass_PurchaseBubblePointPopup view)
            return;
        // With 100 points per rank, 250 held and 60 chosen, 310 / 100 + 1 gives rank 4, and the
        // remainder is shown as "10 / 100" with the slider at 0.1. From the highest grade on, the
        // bar is full instead of showing the remainder.
        var rank = (pass.exp + Count) / perRank + 1;
        var progress = rank < RewardBubblePassTable.Get()!.GetMaxGrade() ? (pass.exp + Count) % perRank : perRank;
        (view.LabelRankFrom.Value, view.LabelRankTo.Value) = ($"{pass.grade}", $"{rank}");
        view.LabelPer.Value = $"{progress} / {perRank}";
        view.Slider.Value = (float)progress / perRank;
    }
}

public sealed class ProxyData_BubblePass_PurchaseBubblePointPopup : ProxyData_ShopMassPurchasePopup
{
    public readonly StringField LabelRankFrom = new(), LabelRankTo = new(), LabelPer = new();
    public readonly SliderField Slider = new();
}

/// <summary>Sells the two premium versions of the season pass. The request to the server itself shows the result.</summary>
public sealed class PopupImplPurchasePremiumPass() : PopupImpl<AllowBackBtn>(UISlotType.kBubblePass_PurchasePremiumPassPopup)
{
    /// <summary>
    /// The first look is for a price that the player can pay, the second for one that is too high.
    /// OwnLooks takes them in this order.
    /// </summary>
    private static readonly GraphicConstant.TextColorSet Payable = LookOf("#FFFFFF", "#9F5C1A"), Lacking = LookOf("#F58500", "#814000");

    private readonly List<uint> _questions = [];

    /// <summary>Opens the shop that sells money if the player doesn't have enough.</summary>
    public Action? OpenMoneyShop { get; set; }

    private static PbPremiumPriceInfo Prices => DataManager.BubblePass.ServerData.PriceInfo.Value;

    public override void Show()
    {
        var status = DataManager.BubblePass.ServerData.BubblePassInfo.Value.status;
        // Owners of the higher version have nothing left to buy here, and a price of 0 isn't
        // offered. The check comes before Load, so no view is filled.
        if (status == BubblePassStatus.BUBBLE_PASS_PREMIUM_PLUS || Prices.premium_plus_real_price == 0)
        {
            Unload();
            return;
        }

        // Load comes first, as ProxyRef is used below without a check for null.
        Load();
        base.Show();
        var view = (ProxyData_BubblePass_PurchasePremiumPassPopup)ProxyRef!;
        var money = (EMoneyType)Prices.price_type;
        view.ActiveDimPremiumPass.Value = status == BubblePassStatus.BUBBLE_PASS_PREMIUM;
        view.ButtonClose.Value = Unload;
        view.ButtonPurchasePremiumPass.Value = Purchase(BubblePassStatus.BUBBLE_PASS_PREMIUM, Prices.premium_real_price, "BPASS:WORD_PREMIUM_PASS");
        view.ButtonPurchasePremiumPlusPass.Value =
            Purchase(BubblePassStatus.BUBBLE_PASS_PREMIUM_PLUS, Prices.premium_plus_real_price, "BPASS:WORD_PREMIUM_PLUS");
        view.PremiumPrice.OwnLooks = view.PremiumPlusPrice.OwnLooks = (Payable, Lacking);
        view.PremiumPrice.Show(money, Prices.premium_real_price, Prices.premium_display_price);
        view.PremiumPlusPrice.Show(money, Prices.premium_plus_real_price, Prices.premium_plus_display_price);
        // A reason appears only if the real price differs from the displayed one. The choice of
        // text reads ActiveDimPremiumPass, which must therefore be set before this.
        view.PremiumPlusDiscountReason.Value = Prices.premium_plus_real_price == Prices.premium_plus_display_price ? ""
            : I18N.Get(view.ActiveDimPremiumPass ? "BPASS:MSG_ABLE_TO_UPGRADE" : "BPASS:MSG_CONTINUOUS_PURCHASE_OFFER");
        // Close the popup when the season ends, because the next season has other prices.
        view.LeftTime.Until(DataManager.BubblePass.SeasonEnd, Unload);
    }

    public override void Unload()
    {
        // Withdraws the questions still open, so that none outlasts the popup, for example when
        // the season ends.
        _questions.ForEach(id => SharedOkCancelMessagebox.Instance.CloseTask(id));
        _questions.Clear();
        base.Unload();
    }

    private static GraphicConstant.TextColorSet LookOf(string text, string outline) =>
        new(GradientStartColor: Color.Parse(text), GradientEndColor: Color.Parse(text), OutlineColor: Color.Parse(outline));

    private Action Purchase(BubblePassStatus type, int price, string name)
    {
        var (server, request) = (KivGameServerManager.Instance, new CSBuyPremiumBubblePass { type = type });
        // Prepared when the popup is shown and not at the press, so that the purchase goes with
        // the price that the button displays.
        var buy = server.AtShownPrice(request, () => server.SendCSSCBuyPremiumBubblePass(request));
        return () =>
        {
            // Worked out at the press, so the question names the time that is left then and not
            // when the popup opened.
            var left = DateTimeUtility.LeftTimeToString(DataManager.BubblePass.SeasonEnd - ServerTime.UtcNow);
            if (DataTableWrapper.GetMoneyQuantity((EMoneyType)Prices.price_type) < price)
                Ask(I18N.Get("COMMON:MSG_NOT_ENOUGH_DIAMOND"), OpenMoneyShop);
            else
                Ask($"{I18N.Format("BPASS:MSG_PURCHASE_PREMIUM_PASS_WARNING", I18N.Get(name))}\n{I18N.Get("QUEST:WORD_REMAINING_TIME")} {left}", buy);
        };

        // Combining delegates with + accepts null, so without OpenMoneyShop the action consists of
        // Unload alone. Otherwise onOk runs first and Unload after it.
        void Ask(string question, Action? onOk) => _questions.Add(SharedOkCancelMessagebox.Instance.Add("", question, onOk + Unload));
    }
}

public sealed class ProxyData_BubblePass_PurchasePremiumPassPopup : ProxyData
{
    public readonly BoolField ActiveDimPremiumPass = new();
    public readonly ButtonField ButtonPurchasePremiumPass = new(), ButtonPurchasePremiumPlusPass = new(), ButtonClose = new();
    public readonly StringField PremiumPlusDiscountReason = new();

    public PriceTag PremiumPrice { get; set; } = null!;
    public PriceTag PremiumPlusPrice { get; set; } = null!;
    public CountdownLabel LeftTime { get; set; } = null!;
}
