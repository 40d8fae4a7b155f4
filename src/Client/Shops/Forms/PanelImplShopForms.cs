/*
 * Shows the shop as categories with tabs of goods cards, or as a list of capsule machines, next to
 * a character that tries goods on. The chosen category and tab are kept in _shown and the tried-on
 * goods in _fitting. Refresh runs only through the Changed event of _fitting, so Select, TryOn and
 * a purchase reply redraw the panel by acting on the fitting room. Open subscribes to the events
 * and Unload must undo that. Cards open separate popups for buying, requesting and giving.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Items;
using static Kiv.Client.Shops.PopupImplPresent;
using static Kiv.Client.Shops.ShopGoodsScrollItemData.EShopGoodsMode;
using ECategory = Kiv.Tables.Economy.Shops.ShopTableEnums.ECategory;

namespace Kiv.Client.Shops;

/// <summary>Another form of the shop, with cards that have buttons for gifts, and with the capsule machines.</summary>
/// <param name="sellsGifts">True if the cards send gifts; false if they sell.</param>
public sealed class PanelImplShopForms(bool sellsGifts = false) : PopupImpl<AllowBackBtn>(UISlotType.kShop_Forms)
{
    /// <summary>
    /// The position in this array is the category number in _shown. Whether a category holds the
    /// machines is read from its first page for the red dot, so a kGacha page has to stand first.
    /// </summary>
    private static readonly (string NameKey, ShopPage[] Pages)[] Categories =
    [
        ("SHOP:TAB_SET", ShopPage.Of(EShopCategory.kSet)), ("SHOP:TAB_COSTUME", ShopPage.Of(EShopCategory.kCostume)),
        ("SHOP:TAB_DECORATION", ShopPage.Of(EShopCategory.kDecoration)), ("SHOP:TAB_ETC", ShopPage.Of(EShopCategory.kEtc)),
        ("SHOP:TAB_PIECE", ShopPage.Of(EShopCategory.kPiece)), ("SHOP:CATEGORY_8", [new("", ECategory.kGacha)]),
    ];

    private readonly FittingRoom _fitting = new();
    /// <summary>
    /// Each gift popup gets this same dictionary, so what one of them stores per step is there for
    /// the next.
    /// </summary>
    private readonly Dictionary<EPresentPopupStep, string> _lastFriends = [];
    private (int Category, int Tab) _shown;

    private ProxyData_ShopForms View => (ProxyData_ShopForms)ProxyRef!;

    private static KivGameServerManager Server => KivGameServerManager.Instance;

    /// <summary>
    /// Whether the player can use a capsule machine for free now, or has a ticket. Tickets for guest characters don't count.
    /// </summary>
    public static bool HasAnyGachaForFreeToTry() => StageImplGacha.HasAnyFreeDraw()
        || Enum.GetValues<ShopGachaType>().Any(type => type != ShopGachaType.SGT_COLLABORATE_ALL && StageImplGacha.GetGachaTicketCount(type) > 0);

    public void Open()
    {
        Open<ProxyData_ShopForms>().CloseButton.Value = Unload;
        // Subscribed before Select, because the first drawing of the panel also comes through this
        // event.
        _fitting.Changed += Refresh;
        Server.OnShopBuy += OnBuy;
        Select(0, 0);
    }

    public override void Unload()
    {
        // Without these two lines, a closed panel would still react to the fitting room and the
        // server, and a panel opened again would report each purchase twice.
        _fitting.Changed -= Refresh;
        Server.OnShopBuy -= OnBuy;
        base.Unload();
    }

    private static void Buy(ShopGoodsScrollItemData card)
    {
        // Rows with a SaleType other than 0 are sold by count, the others through the plain
        // confirmation. The goods are applied before Show so that the popup has them when it
        // opens.
        PopupImplBaseShop popup = card.ShopDescData.SaleType != 0 ? new PopupImplMassPurchase() : new PopupImplPurchase();
        popup.ApplyData(GoodsItems.Of(card));
        popup.Show();
    }

    /// <summary>The card of a capsule machine. A click on it opens the screen with the machines.</summary>
    private ShopGachaScrollItemData CreateMachine(ShopGachaListTable.ShopGachaListData row) => new()
    {
        Machine = new()
        {
            Visual = row.Visual, UnlockContentID = row.UnlockContentID, GachaID1 = row.GachaIDSingle, GachaID2 = row.GachaIDMulti,
            TitleText = row.TitleText, DescText = row.DescText,
        },
        IsLocked = !((EUnlockIdForContents)row.UnlockContentID).IsUnlock(),
        OnDraw = _ =>
        {
            // The panel closes itself first, which also removes its event handlers, and then the
            // other screen opens.
            Unload();
            GameStageLobby.Instance.Screens.OpenAlone(ELobbyScreen.kGacha);
        },
    };

    /// <summary>
    /// Handles each shop reply that arrives while the panel is open. The fitting room is reset
    /// after a refusal as well as after a success.
    /// </summary>
    private void OnBuy(SCShopBuy reply)
    {
        ShopUtil.TellResult(reply.result);
        _fitting.ResetAction();
    }

    private void Select(int category, int tab)
    {
        // Has to be set before the reset, because the redraw that the reset sets off reads it.
        _shown = (category, tab);
        _fitting.ResetAction();
    }

    private void Refresh()
    {
        var (view, pages) = (View, Categories[_shown.Category].Pages);
        var page = pages[_shown.Tab];
        // Exactly one of the two forms is active, and only that one is filled below.
        view.GachaFormActive.Value = page.Category == ECategory.kGacha;
        view.TabFormActive.Value = page.Category != ECategory.kGacha;
        // The whole list is built again on each refresh, so that the selection and the red dot are
        // current. A click goes to tab 0, since categories have different numbers of tabs and the
        // old tab may not exist.
        view.CategoryList.Value =
        [
            .. Categories.Select((category, index) => new ShopCostumeTabScrollItemData
            {
                TabName = I18N.Get(category.NameKey), IsSelect = index == _shown.Category, TabAction = () => Select(index, 0),
                HasRedDot = category.Pages[0].Category == ECategory.kGacha && HasAnyGachaForFreeToTry(),
            }),
        ];
        if (view.GachaFormActive)
            view.GachaFormList.Value = [.. ShopGachaListTable.Get()!.Rows.Select(CreateMachine)];
        else
            ShowGoods(pages, page);
    }

    private void ShowGoods(ShopPage[] pages, ShopPage page)
    {
        var rows = page.Rows(DataManager.Characters.ServerData.CurrentCharacterID).Where(row => sellsGifts ? row.IsOnGift : row.IsOnSale);
        View.TabFormCategoryList.Value =
        [
            .. pages.Select((tab, index) => new ShopCostumeTabScrollItemData
            {
                TabName = I18N.Get(tab.NameKey), IsSelect = index == _shown.Tab, TabAction = () => Select(_shown.Category, index),
            }),
        ];
        // While something is tried on, the list keeps its position, so that it doesn't jump when a
        // click on a card rebuilds it. With nothing tried on, the position isn't kept.
        View.TabFormList.SetValueExtension([.. rows.Select(CreateCard)], new StRefreshConfig(KeepPosition: _fitting.CurrentPreviewEquips.Count > 0));
        var preview = View.Preview.GetProxyData<ProxyData_ShopPreview>()!;
        preview.Show(0, _fitting.Items);
        preview.ShowCostumePoint(_fitting.GetCostumePoint(isGift: false));
    }

    private ShopGoodsScrollItemData CreateCard(ShopTable.ShopData row)
    {
        // Gift cards are created without the Buy callback; selling cards get it through Of.
        var card = sellsGifts ? new() { ShopDescData = row } : ShopGoodsScrollItemData.Of(row, Buy);
        // In a selling panel, a row that can also be a gift offers buying and requesting, and
        // other rows only buying.
        card.DisplayMode = sellsGifts ? kReqeustAndPresent : row.IsOnGift ? kBuyAndReqeust : kBuy;
        // A set is marked only if all of its items are being tried on; two of three leave it
        // unmarked.
        card.ActiveCheck = ShopUtil.GetItemIds(row).TrueForAll(_fitting.CurrentPreviewEquips.Contains);
        // The mark is read at the time of the click, so a marked card takes its goods off and an
        // unmarked one puts them on.
        card.PreViewBtn = _ => TryOn(row, !card.ActiveCheck);
        card.RequestPresent = _ => new PopupImplPresent(_lastFriends).Show(EPresentPopupStep.kRequest, [row], 0);
        card.SendPresent = _ =>
        {
            // The lock is tested on each click, and only for giving; a request opens without this
            // test.
            if (DataManager.Preferences.IsSecondaryPassLock())
                Tell.Box("EC_2ND_PASSWORD_EXCESS_CHANCE");
            else
                new PopupImplPresent(_lastFriends).Show(EPresentPopupStep.kPresent, [row], 0);
        };
        return card;
    }

    /// <summary>Shows the item on the character. An emoji is only played once, so its card isn't marked as being tried on.</summary>
    private void TryOn(ShopTable.ShopData row, bool isOn)
    {
        if (ItemTable.GetItemType(row.ItemID) == EItemType1.kEmoticon)
            View.Preview.GetProxyData<ProxyData_ShopPreview>()!.Show(0, [row.ItemID]);
        else
            _fitting.Set(row, isOn);
    }
}

public sealed class ProxyData_ShopForms : ProxyData
{
    /// <summary>
    /// Refresh sets these as opposites, so the two forms never show together.
    /// </summary>
    public readonly BoolField TabFormActive = new(), GachaFormActive = new();
    public readonly ItemDataListField CategoryList = new(), TabFormCategoryList = new(), TabFormList = new(), GachaFormList = new();
    public readonly ButtonField CloseButton = new();
    public readonly GameControlHolderField Preview = new();
}
