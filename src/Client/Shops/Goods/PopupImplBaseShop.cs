using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Tables;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Shops;
using R3;

namespace Kiv.Client.Shops;

/// <summary>
/// The base class of popups that confirm a purchase. The shop calls <see cref="ApplyData"/> and <see cref="Show"/> for each purchase.
/// </summary>
public abstract class PopupImplBaseShop : PopupImpl<AllowBackBtn>
{
    public const string CONST_FAILED_SOUNDFX = "shop_purchase_failed";

    public enum EPurchaseType
    {
        kShop,

        /// <summary>For buying the clothes that another player wears.</summary>
        kCopy,
        kDailyShop,
    }

    public EPurchaseType PurchaseType { get; set; }
    public bool IsOpen { get; private set; }

    /// <summary>Runs when the request has been sent.</summary>
    public Action? OnClickBuy { get; set; }
    public Action? OnClickCancel { get; set; }

    protected GoodsItems? GoodsItemsInfo { get; private set; }
    protected PurchaseActionParameter ActionParameter { get; private set; } = new();
    protected List<ShopPurchaseGoodsScrollItemData> ShoppingBagScrollList { get; } = [];
    protected ShopUtil.BillPaper BillPaper { get; } = new();

    protected abstract UISlotType UISlot { get; }

    /// <summary>The goods as the popup shows them.</summary>
    protected virtual IEnumerable<ShopTable.ShopData> ShownRows => ShoppingBagScrollList.Select(static line => line.ShopDescData);

    public virtual void AssignedActionParameter(PurchaseActionParameter arg) => ActionParameter = arg;

    public virtual void ApplyData(GoodsItems goodsInfo) => GoodsItemsInfo = goodsInfo;

    public override void Load() => Initialize();

    public override void Show()
    {
        Load();
        IsOpen = true;
        KivUIs.Instance.ActivateSlot(UISlot);
        Refresh();
        UISceneManager.OnPopupOpened(this);
        if (KivGameServerManager.Instance.IsLoggedIn)
            DataTableLoader.Instance.TryUpdateFile(ShopTable.Get()).Subscribe(_ => CloseIfOutdated());
    }

    public override void Hide()
    {
        Release();
        IsOpen = false;
        KivUIs.Instance.InactivateSlot(UISlot);
        UISceneManager.OnPopupClosed(this);
    }

    /// <summary>Sends the purchase. The shop gets the result from the server's <c>OnShopBuy</c>.</summary>
    public virtual void Buy()
    {
        if (GoodsItemsInfo == null || RefuseWithoutMoney())
            return;
        SendRequest();
        Hide();
    }

    public virtual void Cancel()
    {
        OnClickCancel.SafeInvoke();
        Hide();
    }

    /// <summary>Loads the view and sets up its controls. Runs each time the popup is shown.</summary>
    protected abstract void Initialize();

    /// <summary>Undoes <see cref="Initialize"/>. May be called twice.</summary>
    protected abstract void Release();

    /// <summary>Creates the lines and the total price from the goods, and shows them.</summary>
    protected abstract void Refresh();

    /// <summary>
    /// If the player can't pay the bill, says how much is missing, offers the shop if it has this kind of money, and returns true. The popup
    /// stays open, because the player may want to buy less. It closes if it shows an old price.
    /// </summary>
    protected bool RefuseWithoutMoney()
    {
        if (CloseIfOutdated())
            return true;
        if (ShopUtil.IsPurchasable(BillPaper))
            return false;
        SoundClipController.Instance.PlayFXClip(CONST_FAILED_SOUNDFX);
        var (money, missing) = BillPaper.Totals.Select(static total => (total.Money, total.Total - DataManager.User.GetMoneyQuantity(total.Money)))
            .First(static lack => lack.Item2 > 0);
        Tell.Lack(money, missing, GameStageContainer.Instance.CurrentStage == StageEnum.kLobby ? GetMore : null);
        return true;

        void GetMore()
        {
            if (IsOpen)
                Hide();
            GameStageLobby.Instance.Shops.OpenMoneyShop(money);
        }
    }

    /// <summary>Closes the popup if the server has sent new prices for its goods, so that players never pay a price that they haven't seen.</summary>
    private bool CloseIfOutdated()
    {
        if (!IsOpen || ShownRows.All(IsCurrent))
            return false;
        Cancel();
        Tell.Line("SHOP:MSG_NEW_PRICES", 1.5f, isModal: false);
        return true;

        static bool IsCurrent(ShopTable.ShopData shown) => ShopTable.GetTableRow(shown.ID) is not { } row
            || (row.SalePriceType == shown.SalePriceType && Enumerable.Range(1, 3).All(choice => row.GetOption(choice) == shown.GetOption(choice)));
    }

    private void SendRequest()
    {
        var request = new CSShopBuy();
        if (PurchaseType == EPurchaseType.kCopy)
            request.is_copy_shop_buy = true;
        foreach (var line in ShoppingBagScrollList.Where(line => line.IsCharged))
        {
            request.id.Add(line.ShopDescData.ID);
            request.subtype.Add(line.PurchaseIndex);
        }
        ShopUtil.Send(request);
        OnClickBuy.SafeInvoke();
    }

    /// <summary>The functions that a shop provides for its purchase popup.</summary>
    public sealed class PurchaseActionParameter
    {
        /// <summary>Called when the player ticks or unticks a line.</summary>
        public Action<ShopPurchaseGoodsScrollItemData> PurchasePopupCheckAction { get; set; } = _ => { };

        /// <summary>Can change each line while the list is created.</summary>
        public Action<JOVScrollItemData> OverrideScrollItem { get; set; } = _ => { };

        /// <summary>Returns the goods that the shop's character is wearing.</summary>
        public Func<List<ShopTable.ShopData>>? GetPreviewEquips { get; set; }

        /// <summary>Which clothes of the player's own outfit the character also wears.</summary>
        public Predicate<int>? Keeps { get; set; }

        /// <summary>Buys instead of the popup. Gets the id in the shop and the number of units.</summary>
        public Action<int, int>? OverridePurchase { get; set; }
    }
}
