using Kiv.Client.Platform;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Items;

namespace Kiv.Client.Shops;

/// <summary>A product of the store on this device, with its contents.</summary>
public sealed record StoreProduct(BillingPIDTable.BillingPIDData Row, BillingShopItemTable.BillingShopItemData Item)
{
    public string Name => I18N.Get(Item.NameKey);
    public Sprite? Picture => JOVResources.Load<Sprite>(Item.ImagePath);
    public int Bought => DataManager.Billing.GetPurchaseCount(Item.ID);
    public bool IsSoldOut => Item.PurchaseCount > 0 && Bought >= Item.PurchaseCount;

    public string PriceText => Item.IsFree ? I18N.Get("CASHSHOP:WORD_FREE_DIAMOND")
        : DataManager.Billing.GetProductData(Row.PID)?.LocalizedPrice is { Length: > 0 } price ? price : I18N.Get("COMMON:WORD_TIME_COMING_SOON");

    /// <summary>Names the gems that come with the first purchase, until the player has bought the product.</summary>
    public string BonusText => this is { Item.FirstBonus: > 0, Bought: 0 } ? I18N.Format("CASHSHOP:PRODUCT_FIRST_BONUS", Item.FirstBonus) : "";

    public bool IsFree => Item.IsFree || DataManager.Billing.GetProductData(Row.PID) is { PriceAmountMicros: 0 };

    /// <summary>Whether the player can take the product without paying. It then has a red dot.</summary>
    public bool IsGift => IsFree && !IsSoldOut;

    private static EPlatformStore Store => DataManager.Billing.GetCurrentPlatformStore();

    public static StoreProduct? Of(BillingPIDTable.BillingPIDData? row) =>
        row != null && BillingShopItemTable.GetTableRow(row.BillingShopItemID) is { } item ? new(row, item) : null;

    public static StoreProduct? Find(Func<BillingPIDTable.BillingPIDData, bool> fits) => Of(BillingPIDTable.Get()!.InStore(Store).FirstOrDefault(fits));

    public static IEnumerable<StoreProduct> OnPage(EBillingDisplayType page) =>
        BillingPIDTable.Get()!.GetProducts(Store, page).Select(Of).OfType<StoreProduct>();

    /// <summary>
    /// Buys the product. Free products need no question. For others, guests first get a warning, and all players must confirm the purchase.
    /// </summary>
    public void Buy(bool showsContents, string? name = null)
    {
        if (IsFree)
            StageImplBilling.Instance.Claim(this, onDone => Pay(_ => onDone()));
        else if (PlatformManager.Instance.IsGuestLoginIn)
            SharedTitledOkMessageBox.Instance.Add(I18N.Get("SETTINGS:WORD_SETTING_ALARM"), I18N.Get("COMMON:MSG_CONNECT_ACCOUNT_NOTIFICATION"), Confirm);
        else
            Confirm();

        void Confirm() => PopupImplPaymentConfirmPopup.ShowInstantly(name ?? Name, PriceText, showsContents ? Item.GetGoods() : [], () => Pay());
    }

    public void Pay(Action<PlatformManager.StPlatformResult>? onDone = null)
    {
        var me = DataManager.User.ServerData;
        StageImplBilling.Instance.Payment(PaymentData.Create(me.LoginID, me.Nickname, Row.ID, Row.PID), onDone);
    }
}

/// <summary>The last question before the payment in the store.</summary>
public sealed class PopupImplPaymentConfirmPopup() : PopupImpl<AllowBackBtn>(UISlotType.kGlobal_PaymentConfirmPopup)
{
    public static void ShowInstantly(string name, string price, List<ItemCount> contents, Action pay)
    {
        var popup = new PopupImplPaymentConfirmPopup();
        var view = popup.Open<ProxyData_PaymentConfirmPopup>();
        view.ExplanationText.Value = I18N.Format("SHOP:MSG_CONFIRM_PURCHASE", name);
        view.PriceText.Value = price;
        view.ButtonCancel.Value = popup.Unload;
        view.ButtonOK.Value = popup.Unload + pay;
        view.ProductLayoutActive.Value = contents.Count > 0;
        view.Products.Show(contents);
    }
}

public sealed class ProxyData_PaymentConfirmPopup : ProxyData
{
    public readonly BoolField ProductLayoutActive = new();
    public readonly StringField ExplanationText = new(), PriceText = new();
    public readonly ButtonField ButtonOK = new(), ButtonCancel = new();

    public ItemStrip Products { get; set; } = null!;
}
