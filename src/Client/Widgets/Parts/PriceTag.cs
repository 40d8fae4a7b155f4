using Kiv.Tables;

namespace Kiv.Client.Widgets;

/// <summary>
/// A price with the symbol of its money. It is red if the player can't afford it, and pale on a disabled button.
/// Templates insert it with <c>use UI/Widgets/Parts/price</c>.
/// </summary>
public sealed class PriceTag : Component, IUpdate
{
    private EMoneyType _money;
    private long _price;
    private bool _isOwed;
    private GraphicConstant.TextColorSet? _shown;
    private JOVButton? _button;

    public JOVImage MoneyIcon = null!;
    public JOVText Amount = null!, OldAmount = null!;

    /// <summary>The text colours of a price that the player can pay, and of one that they can't. Null for those of all other prices.</summary>
    public (GraphicConstant.TextColorSet Payable, GraphicConstant.TextColorSet Lacking)? OwnLooks { get; set; }

    public bool IsAffordable => !_isOwed || DataTableWrapper.GetMoneyQuantity(_money) >= _price;

    /// <param name="oldPrice">Shown crossed out if it is higher than the price.</param>
    /// <param name="isForSale">False if there is nothing left to buy. A price of 0 is then not shown as "free".</param>
    /// <param name="isOwed">False if the price is already paid, paid by someone else, or only asked for in the next window. It is then never red.</param>
    public void Show(EMoneyType money, long price, long oldPrice = 0, bool isForSale = true, bool isOwed = true)
    {
        (_money, _price, _isOwed) = (money, price, isOwed);
        _button = Object.FindAbove<JOVButton>();
        var isFree = price == 0 && isForSale;
        MoneyIcon.Object.ActiveSelf = !isFree;
        MoneyIcon.Sprite = UIResourceWrapper.LoadItemSprite(money.ToItemID());
        Amount.Text = isFree ? I18N.Get("WIDGET:WORD_FREE") : $"{price}";
        (OldAmount.Object.ActiveSelf, OldAmount.Text) = (oldPrice > price, $"{oldPrice}");
        Update();
    }

    public void Update()
    {
        var look = OwnLooks is var (payable, lacking) ? IsAffordable ? payable : lacking
            : GraphicConstant.Instance.GetPaymentLook(IsAffordable, _button?.Interactable ?? true);
        if (look == _shown)
            return;
        _shown = look;
        Paint(Amount, look);
    }

    /// <summary>A disabled button paints its texts pale when it appears, so the price must be painted again.</summary>
    protected override void OnEnable() => _shown = null;

    internal static void Paint(JOVText price, GraphicConstant.TextColorSet look)
    {
        price.Color = look.GradientStartColor;
        price.Style = price.Style with { LowerColor = look.GradientEndColor, OutlineColor = look.OutlineColor, ShadowColor = look.ShadowColor };
    }
}
