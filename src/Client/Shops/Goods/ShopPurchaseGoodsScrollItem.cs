/*
 * Draws one line of a purchase or gift list and lets the player tick it or choose its period. Show
 * derives the whole view from Data, so the handlers from Init only change Data and have it drawn
 * again. Both go through Change, which informs the list last. A PeriodButton draws one choice of
 * period but handles no click itself; the line connects the JOVButton on the same object.
 */
using Kiv.Client.Widgets;
using Kiv.Tables;
using Kiv.Tables.Economy.Shops;
using ECategory = Kiv.Tables.Economy.Shops.ShopTableEnums.ECategory;

namespace Kiv.Client.Shops;

/// <summary>
/// A line in a list of purchases or gifts. It shows the goods, the tick, and either one price or a choice of periods. If the goods can't be
/// bought, the reason stands on their picture.
/// </summary>
public sealed class ShopPurchaseGoodsScrollItem : JOVScrollItem<ShopPurchaseGoodsScrollItemData>
{
    private static readonly Color Owned = Color.Parse("#0F6E4A"), Refused = Color.Parse("#B3204D");

    public GoodsPicture Picture = null!;
    public GoodsTag Tag = null!;
    public PriceTag Price = null!;
    public JOVButton BuyCheck = null!;
    public JOVText ItemName = null!, ItemDesc = null!, CostumPointText = null!, IntimacyPointText = null!, PurchaseLimitedText = null!;
    public SceneObject ActiveBuyCheck = null!, Overlay = null!, PurchaseSingleGroup = null!;
    public PeriodButton[] PurchasePeriods = [];

    public override void Init()
    {
        BuyCheck.Clicked += () => Change(() => Data.ActiveGoods = !Data.ActiveGoods, () => Data.BuyCheckBtn?.Invoke(Data));
        // Choices count from 1 and the array from 0, so the first button sets PurchaseIndex to 1.
        foreach (var (index, period) in PurchasePeriods.Index())
            period.Object.Get<JOVButton>()!.Clicked += () => Change(() => Data.PurchaseIndex = index + 1, Data.OnChangedPeriodInfo);
    }

    protected override void Show(ShopPurchaseGoodsScrollItemData line)
    {
        var row = line.ShopDescData;
        var (_, _, listPrice) = row.GetOption(line.PurchaseIndex);
        Picture.Show(row);
        Tag.Show(ETagType.kNone, ShopUtil.GetPriceRateString(listPrice, line.Price));
        ItemName.Text = ShopUtil.GetShopItemString(row, row.Name);
        ItemDesc.Text = ShopUtil.GetShopItemString(row, row.Description);
        // The range depends on the order of the members in ECategory. A category inserted between
        // these two would show style points as well.
        CostumPointText.Object.Parent!.ActiveSelf = row.GetCategory() is >= ECategory.kSet and <= ECategory.kEtcDecoration;
        CostumPointText.Text = $"{ShopUtil.GetCostumePoint(row, line.IsGift)}";
        // Without the first test, an empty receiver would match a partner whose open_id is empty.
        var isForPartner = line.ReceiverOpenID != "" && line.ReceiverOpenID == DataManager.Friend.CustomData.PartnerInfo.Value?.open_id;
        IntimacyPointText.Object.Parent!.ActiveSelf = isForPartner;
        IntimacyPointText.Text = row.GetIncrementIntimacy(line.PurchaseIndex) is > 0 and var points ? $"{points}" : "";

        // PurchaseLimitedString takes precedence; the owned and limit labels appear only if it is
        // empty.
        PurchaseLimitedText.Text = line.PurchaseLimitedString != "" ? line.PurchaseLimitedString : line.OwnString + line.LimitString;
        // The colour follows the text that was chosen, so a line that is owned but also has
        // another restriction gets Refused.
        PurchaseLimitedText.Color = PurchaseLimitedText.Text == line.OwnString ? Owned : Refused;
        BuyCheck.Object.ActiveSelf = line.BuyCheckBtn != null && line.IsPurchasable && !line.ActiveContentsBlock;
        ActiveBuyCheck.ActiveSelf = line.ActiveGoods;
        Overlay.ActiveSelf = !line.ActiveGoods || line.PurchaseLimitedString != "";

        // Set this before the loop below, which hides the period buttons whenever the single price
        // is visible.
        PurchaseSingleGroup.ActiveSelf = line.IgnorePeriods || line.ActiveContentsBlock || ShopUtil.IsSinglePrice(row);
        Price.Show((EMoneyType)row.SalePriceType, line.Price, line.Price > 0 ? listPrice : 0, isOwed: line.IsOwed);
        foreach (var (index, period) in PurchasePeriods.Index())
        {
            // A negative count fits no filter and marks a choice that isn't offered. With counts
            // of 0, 1440 and -1 and the filter kAll, the first two buttons appear, as permanent
            // and one day.
            period.Object.ActiveSelf = !PurchaseSingleGroup.ActiveSelf && line.AvaliablePurchaseType.IsEnable(row.GetOption(index + 1).Count);
            period.Show(row, index + 1, index + 1 == line.PurchaseIndex);
        }
    }

    /// <summary>
    /// The order matters: the line is redrawn from the changed Data before the callback runs, so
    /// the callback finds both up to date.
    /// </summary>
    private void Change(Action change, Action? tell)
    {
        change();
        Show(Data);
        tell.SafeInvoke();
    }
}

public sealed class PeriodButton : Component
{
    public JOVText Period = null!;
    public PriceTag Price = null!;
    public SceneObject Picked = null!;

    public void Show(ShopTable.ShopData row, int choice, bool isPicked)
    {
        // The count is in minutes and is rounded down to one unit: 4320 gives 3 days, 90 gives 1
        // hour, and 0 means permanent.
        Period.Text = ShopUtil.GetPeriodString(row.GetOption(choice).Count);
        Picked.ActiveSelf = isPicked;
        Price.Show((EMoneyType)row.SalePriceType, row.GetOption(choice).Price);
    }
}
