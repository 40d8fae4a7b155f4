using Kiv.Client.Widgets;
using Kiv.Tables;
using Kiv.Tables.Economy.Shops;
using R3;

namespace Kiv.Client.Shops;

/// <summary>A popup that confirms a purchase. Its host calls <see cref="ApplyData"/> and <see cref="Show"/> for each one.</summary>
public abstract class PopupImplBaseShop : PopupImpl<AllowBackBtn>
{
    public const string CONST_FAILED_SOUNDFX = "shop_purchase_failed";

    public enum EPurchaseType
    {
        kShop,

        /// <summary>What another player wears.</summary>
        kCopy,
        kDailyShop,
    }

    public EPurchaseType PurchaseType { get; set; }
    public bool IsOpen { get; private set; }

    /// <summary>After a request has been sent.</summary>
    public Action? OnClickBuy { get; set; }
    public Action? OnClickCancel { get; set; }

    protected GoodsItems? GoodsItemsInfo { get; private set; }
    protected PurchaseActionParameter ActionParameter { get; private set; } = new();
    protected List<ShopPurchaseGoodsScrollItemData> ShoppingBagScrollList { get; } = [];
    protected ShopUtil.BillPaper BillPaper { get; } = new();

    protected abstract UISlotType UISlot { get; }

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
            DataTableLoader.Instance.TryUpdateFile(ShopTable.Get()).Subscribe(OnCompared);
    }

    public override void Hide()
    {
        Release();
        IsOpen = false;
        KivUIs.Instance.InactivateSlot(UISlot);
        UISceneManager.OnPopupClosed(this);
    }

    /// <summary>The host gets the outcome from the server's <c>OnShopBuy</c>.</summary>
    public virtual void Buy()
    {
        if (GoodsItemsInfo == null)
            return;
        if (ShopUtil.IsPurchasable(BillPaper))
        {
            SendRequest();
        }
        else
        {
            SoundClipController.Instance.PlayFXClip(CONST_FAILED_SOUNDFX);
            SharedOkMessageBox.Instance.Add(I18N.Get("SHOP:MSG_PURCHASE_FAIL_MONEY"));
        }
        Hide();
    }

    public virtual void Cancel()
    {
        OnClickCancel.SafeInvoke();
        Hide();
    }

    /// <summary>Loads the slot and binds its controls; it runs at every showing.</summary>
    protected abstract void Initialize();

    /// <summary>Undoes <see cref="Initialize"/>. It may run twice.</summary>
    protected abstract void Release();

    /// <summary>Builds the bag and the bill from the goods and shows them.</summary>
    protected abstract void Refresh();

    /// <summary>A player who stands in the shop while its prices change pays none that wasn't shown.</summary>
    private void OnCompared(bool isNew)
    {
        if (!isNew || !IsOpen)
            return;
        Cancel();
        Tell.Line("SHOP:MSG_NEW_PRICES", 1.5f);
    }

    private void SendRequest()
    {
        var request = new CSShopBuy();
        if (PurchaseType == EPurchaseType.kCopy)
            request.is_copy_shop_buy = true;
        ShopUtil.RequireLimitValue = 0;
        foreach (var line in ShoppingBagScrollList.Where(line => line.IsCharged))
        {
            request.id.Add(line.ShopDescData.ID);
            request.subtype.Add(line.PurchaseIndex);
            ShopUtil.RequireLimitValue = Math.Max(ShopUtil.RequireLimitValue, line.ShopDescData.MinLevel);
        }
        KivGameServerManager.Instance.SendCSSCShopBuy(request);
        OnClickBuy.SafeInvoke();
    }

    /// <summary>What the host does for the popup.</summary>
    public sealed class PurchaseActionParameter
    {
        /// <summary>A line was ticked or unticked.</summary>
        public Action<ShopPurchaseGoodsScrollItemData> PurchasePopupCheckAction { get; set; } = _ => { };

        /// <summary>The player wants to see these goods on the host's character.</summary>
        public Action<List<ShopTable.ShopData>> TryOn { get; set; } = _ => { };

        /// <summary>Adjusts each line while the bag is built.</summary>
        public Action<JOVScrollItemData> OverrideScrollItem { get; set; } = _ => { };

        /// <summary>The rows that the host's character is trying on.</summary>
        public Func<List<ShopTable.ShopData>>? GetPreviewEquips { get; set; }

        /// <summary>Takes shop id and count, and buys in the popup's place.</summary>
        public Action<int, int>? OverridePurchase { get; set; }
    }
}
