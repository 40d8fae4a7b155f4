/*
 * Lets the player choose how many units of one product to buy, and shows the total as the count
 * changes. The count lives in GoodsItemsInfo, not in the popup: the buttons go through Choose and
 * typed text through SetCount, which both write it there, and Refresh and RefreshPrice read it
 * back. RefreshPrice also fills BillPaper. Buy then passes the count to OverridePurchase or sends
 * it to the server. Goods must be applied before the count or price is read.
 */
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Passes;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Items;

namespace Kiv.Client.Shops;

/// <summary>Buys several units of one product. If there is an <c>OverridePurchase</c>, that function buys instead.</summary>
public class PopupImplMassPurchase : PopupImplBaseShop
{
    protected override UISlotType UISlot => UISlotType.kShop_MassPurchasePopup;

    protected ProxyData_ShopMassPurchasePopup? Proxy { get; private set; }

    protected int Count => GoodsItemsInfo!.ItemInfo.Count;

    protected override IEnumerable<ShopTable.ShopData> ShownRows => [Row];

    /// <summary>
    /// Throws if no goods have been applied, so Buy and Refresh test ItemData before they read Row.
    /// </summary>
    private ShopTable.ShopData Row => GoodsItemsInfo!.ItemInfo.ItemData!.ShopDescData;

    /// <summary>
    /// Uses the same default choice that Buy sends as the subtype, so the price shown and the
    /// option bought belong together.
    /// </summary>
    private (int Count, int Price, int OriginalPrice) Option => Row.GetOption(Row.GetDefaultChoice());

    public override void ApplyData(GoodsItems goodsInfo)
    {
        base.ApplyData(goodsInfo);
        if (IsOpen)
            Refresh();
    }

    /// <returns>The new count, limited by what the player can carry and pay. If that is 0, returns 1 and changes nothing.</returns>
    public int SetCount(int count)
    {
        // The limit is worked out anew on each call, because the money and the held items can
        // change while the popup is open.
        var most = GetMaxPurchaseCount();
        if (most == 0)
            return 1;
        // Clamping lets callers pass rough values: with a limit of 6, -9 becomes 1 and
        // int.MaxValue becomes 6.
        GoodsItemsInfo!.ItemInfo.Apply(GoodsItemsInfo.ItemInfo.ItemData!, Math.Clamp(count, 1, most));
        return Count;
    }

    public int GetMaxPurchaseCount()
    {
        // Without an item row there is no cap, and a price below 1 can't be divided by, so both
        // cases give 0.
        if (ItemTable.GetTableRow(Row.ItemID) is not { } item || Option.Price < 1)
            return 0;
        // Bubble points are capped by the points that lead to the highest grade of the pass, not
        // by the item's own MaxCount.
        var cap = item.ID != (int)EBubblePassIds.kBubblePoint ? item.MaxCount
            : ConfigBubblePassTable.Get()!.GetPointsToRank(RewardBubblePassTable.Get()!.GetMaxGrade());
        // Counts whole purchases, not items: with a cap of 100, 35 held and 10 items per purchase,
        // 65 / 10 gives 6. Holding more than the cap gives 0. If the money then pays for only 3,
        // the result is 3.
        var room = Math.Max(0, cap - HeldOf(item)) / Math.Max(1, Option.Count);
        return (int)Math.Min(room, DataManager.User.GetMoneyQuantity((EMoneyType)Row.SalePriceType) / Option.Price);
    }

    public override void Buy()
    {
        if (GoodsItemsInfo?.ItemInfo.ItemData == null || RefuseWithoutMoney())
            return;
        // OverridePurchase gets the row's ID and the count, and no request is sent from here. The
        // popup hides in both cases, without waiting for an answer.
        if (ActionParameter.OverridePurchase is { } purchase)
            purchase(Row.ID, Count);
        else
            ShopUtil.Send(new CSShopBuy { id = { Row.ID }, subtype = { Row.GetDefaultChoice() }, amount = Count });
        Hide();
    }

    protected override void Initialize()
    {
        var view = Proxy ??= KivUIs.Instance.Open<ProxyData_ShopMassPurchasePopup>(UISlot);
        (view.BuyButton.Value, view.CancelButton.Value) = (Buy, Cancel);
        // The steps need no checks of their own: at a count of 1, a decrease asks for 0 and
        // SetCount raises it to 1 again.
        view.Decrease1QuantityButton.Value = () => Choose(Count - 1);
        view.Decrease10QuantityButton.Value = () => Choose(Count - 10);
        view.Increase1QuantityButton.Value = () => Choose(Count + 1);
        view.Increase10QuantityButton.Value = () => Choose(Count + 10);
        view.MinQuantityButton.Value = () => Choose(1);
        view.MaxQuantityButton.Value = () => Choose(int.MaxValue);
        // Text that isn't an int counts as 0, which SetCount turns into 1. The corrected number is
        // written back only when typing has ended, so the player can pass through an empty or too
        // large entry; with a limit of 99, "250" is already priced as 99 while it is still shown.
        view.QuantityInput.OnChangeNotify = (text, hasEnded) =>
        {
            if (Proxy == null)
                return;
            // The price follows each digit, because a click on Buy ends the typing and buys at once.
            var count = SetCount(int.TryParse(text, out var typed) ? typed : 0);
            if (hasEnded)
                Proxy.QuantityInput.SetValue($"{count}", isNotify: true);
            RefreshPrice();
        };
    }

    protected override void Release()
    {
        var view = Proxy;
        // Cleared before the view unloads, so that an input notification during the unloading
        // meets the null test in Initialize.
        Proxy = null;
        view.Unload();
    }

    protected override void Refresh()
    {
        if (Proxy == null || GoodsItemsInfo?.ItemInfo.ItemData == null)
            return;
        Proxy.Picture.Show(Row);
        Proxy.Tag.Show(ETagType.kNone, ShopUtil.GetPriceRateString(Option.OriginalPrice, Option.Price, isWhole: true));
        Proxy.ItemNameString.Value = I18N.Get(Row.Name);
        Proxy.ItemDescriptionString.Value = I18N.Get(Row.Description);
        Proxy.LimitTagString.Value = ShopUtil.GetStateStrings(Row).Limit;
        Proxy.QuantityInput.SetValue($"{Count}", isNotify: true);
        RefreshPrice();
    }

    protected virtual void RefreshPrice()
    {
        var view = Proxy!;
        view.UnitPrice.Show((EMoneyType)Row.SalePriceType, Option.Price, Option.OriginalPrice);
        // The cast comes before the multiplication, because 50,000 units at 50,000 each would
        // overflow an int.
        view.TotalPrice.Show((EMoneyType)Row.SalePriceType, (long)Option.Price * Count);
        // Cleared first, so that no amount in another currency stays on the bill when the product
        // changes.
        BillPaper.Clear();
        BillPaper.Moneys[Row.SalePriceType] = (long)Option.Price * Count;
        // Pieces have a bar with their number in place of the price for one.
        view.PuzzlePieceInfoLayoutActivation.Value = Row.GetCategory() == ShopTableEnums.ECategory.kPiece;
        view.UnitPrice.Object.ActiveSelf = !view.PuzzlePieceInfoLayoutActivation;
        view.PuzzlePieceIcon.Value = JOVResources.Load<Sprite>(Row.DPImage);
        if (PieceProgress.Of(Row.ItemID) is not { } pieces)
            return;
        // 30 of 50 pieces fill the bar to 0.6, and 80 of 50 fill it completely. It is also full if
        // no next level exists. The label keeps the true numbers, such as 80/50.
        view.PuzzlePieceProgressBar.Value = pieces.Needed is > 0 and var needed ? Math.Min(1, (float)pieces.Held / needed) : 1;
        view.PuzzlePieceProgressLabel.Value = $"{pieces.Held}/{pieces.Needed?.ToString() ?? "?"}";
    }

    /// <summary>
    /// The count comes from a different place for each item type. Types not listed here that aren't
    /// pieces count as 0, so their whole cap is open.
    /// </summary>
    private static long HeldOf(ItemTable.ItemData item) => (EItemType1)item.Type1 switch
    {
        EItemType1.kSkillTicket => DataManager.Inventory.GetSkillCount(item.ID),
        EItemType1.kMegaphone => DataManager.Inventory.CustomData.MegaphoneItemCount.Value,
        EItemType1.kPetFood => DataManager.Pet.PetFoodCount,
        EItemType1.kTreasureIslandDice => DataManager.User.ServerData.DiceCount.Value,
        EItemType1.kBubblePass => DataManager.BubblePass.ServerData.BubblePassInfo.Value.exp,
        _ => PieceProgress.Of(item.ID)?.Held ?? 0,
    };

    private void Choose(int count)
    {
        SetCount(count);
        Refresh();
    }
}

public class ProxyData_ShopMassPurchasePopup : ProxyData
{
    public readonly BoolField PuzzlePieceInfoLayoutActivation = new();
    public readonly StringField LimitTagString = new(), ItemNameString = new(), ItemDescriptionString = new(), PuzzlePieceProgressLabel = new();
    public readonly InputField QuantityInput = new();
    public readonly ButtonField Decrease1QuantityButton = new(), Decrease10QuantityButton = new(), Increase1QuantityButton = new(),
        Increase10QuantityButton = new(), MinQuantityButton = new(), MaxQuantityButton = new(), BuyButton = new(), CancelButton = new();
    public readonly SliderField PuzzlePieceProgressBar = new();
    public readonly SpriteField PuzzlePieceIcon = new();

    /// <summary>
    /// These four must be assigned before the first Refresh, which calls Show on them without a
    /// null test.
    /// </summary>
    public GoodsPicture Picture { get; set; } = null!;
    public GoodsTag Tag { get; set; } = null!;
    public PriceTag UnitPrice { get; set; } = null!;
    public PriceTag TotalPrice { get; set; } = null!;
}
