/*
 * Runs the encounter with the trader: shows the products, sells them for the account's money and
 * reports the end through a callback. A purchase goes from the product's button through Ask to the
 * tooltip, then to the purchase popup and Buy, and the server's reply leads to Report and
 * RefreshUI. A product is identified by its position in the shared product list, which links slot,
 * popups and request. Update keeps the amounts of money current and makes way for the shop, while
 * the pause from FrozenPopup lasts until Unload.
 */
using Kiv.Client.Results;
using Kiv.Client.Widgets;
using Kiv.Tables;
using Kiv.Tables.Items;

namespace Kiv.Client.MonsterMode;

/// <summary>The trader's window. The player pays with the account's money. The encounter ends only when the window is closed.</summary>
public sealed class MMBlackMarketPopup : FrozenPopup
{
    private readonly ProxyData_MMIngameEvent_BlackMarket _view;
    private readonly Action<EMoneyType> _openShop;
    private readonly Action _onClosed;
    /// <summary>
    /// Both child windows are kept so that Unload can close them along with this one.
    /// </summary>
    private PopupImplMMItemTooltip? _tooltip;
    private PopupImplMMIngamePurchase? _purchase;

    /// <param name="openShop">Opens the shop that sells this kind of money.</param>
    public MMBlackMarketPopup(Action<EMoneyType> openShop, Action onClosed) : base(UISlotType.kMMIngame_BlackMarket)
    {
        (_view, _openShop, _onClosed) = (Open<ProxyData_MMIngameEvent_BlackMarket>(), openShop, onClosed);
        EventCharacter.Of(MMObjectType.MMO_BLACK_MARKET).ShowOn(_view.Visitor);
        // Goes through ClosePopup because Unload alone wouldn't call _onClosed, and the encounter
        // wouldn't end.
        _view.CloseButton.Value = () => ClosePopup();
        _view.VirirButton.Value = () => openShop(EMoneyType.kRedVirir);
        _view.DiamondButton.Value = () => openShop(EMoneyType.kDiamond);
        RefreshUI();
    }

    /// <summary>
    /// Read from the shared data on each use, so a refresh after a purchase sees the current list.
    /// </summary>
    private static List<PbBlackMarketProduct> Products => DataManager.MMIngame.ServerData.MMBlackMarketProduct.Value;

    /// <summary>Shows the player's money, and hides the window while the shop is open.</summary>
    public override void Update()
    {
        _view.VirirAmount.Value = $"{DataManager.MMUser.ServerData.MMVirir.Value}";
        _view.DiamondAmount.Value = $"{DataManager.MMUser.CustomData.Diamond}";
        var isShopOpen = GameStageContainer.Instance.CurrentStageComponent?.StageImpls.Any(screen => screen is IInGameShop && screen.IsVisible) == true;
        // The two values are equal only when something has to change: the shop is open and this
        // window still shows, or the shop is closed and this window is hidden.
        if (isShopOpen != IsShowing)
            return;
        if (isShopOpen)
        {
            Hide();
            KivUIs.Instance.InactivateSlot(UISlotType.kMMIngameInfoUI);
        }
        else
        {
            Show();
            // Undoes the hiding above and also puts away the global top bar, which has no place in
            // a run.
            KivUIs.Instance.ActivateSlot(UISlotType.kMMIngameInfoUI);
            KivUIs.Instance.InactivateSlot(UISlotType.kGlobal_TopUserInfo);
        }
    }

    /// <summary>The player can leave this window without a choice, unlike the other offers of a run.</summary>
    public override bool CanClosePopup() => true;

    public override bool ClosePopup()
    {
        // The first check keeps _onClosed from running twice, and the base call has to succeed
        // before the encounter counts as ended.
        if (AlreadyUnloaded || !base.ClosePopup())
            return false;
        _onClosed();
        return true;
    }

    public override void Unload()
    {
        _tooltip?.Unload();
        _purchase?.Unload();
        base.Unload();
    }

    private void RefreshUI()
    {
        // With two products, the first two slots are shown and the third is hidden.
        _view.ItemSlotActive1.Value = Products.Count > 0;
        _view.ItemSlotActive2.Value = Products.Count > 1;
        _view.ItemSlotActive3.Value = Products.Count > 2;
        foreach (var (index, (slot, product)) in _view.ItemSlots.Zip(Products).Index())
        {
            var entry = slot.GetProxyData<ProxyData_MMIngameEvent_BlackMarketEntry>()!;
            // A new picture wouldn't be pale like the button.
            if (entry.IsSoldOut.Value)
                continue;
            PopupImplMMIngamePurchase.ShowProduct(product, entry.ItemIcon, entry.ItemName, entry.ItemPrice, entry.ItemPriceIcon);
            // Set only after the product is drawn. Once it is true, later refreshes skip this
            // entry.
            entry.IsSoldOut.Value = product.is_sold_out;
            // Keeps the position and not the product, so Ask reads the product anew at the click.
            entry.ItemButton.Value = () => Ask(index);
            entry.ItemButton.Enable = !product.is_sold_out;
        }
        // Shows the changed amount of money at once, without waiting for the next regular Update.
        Update();
    }

    /// <summary>
    /// Confirming in the tooltip opens the purchase popup, and confirming there calls Buy. Until
    /// then nothing is sent.
    /// </summary>
    private void Ask(int index) => _tooltip = new PopupImplMMItemToolTipForBlackMarket(Products[index],
        () => _purchase = new PopupImplMMIngamePurchase(Products[index]) { OnClickPurchase = () => Buy(index) });

    private void Buy(int index)
    {
        // Taken before the request, so Report judges the price that the player agreed to even if
        // the list has changed by the reply.
        var product = Products[index];
        // Without its handler, a second click during the request can't buy again.
        _purchase!.OnClickPurchase = null;
        KivGameServerManager.Instance.SendCSSCMMEncounterBlackMarket(index, reply =>
        {
            // The player may have closed the window before the reply. Unload has then already
            // closed the purchase popup as well.
            if (AlreadyUnloaded)
                return;
            _purchase.Unload();
            Report(reply.result, product);
            RefreshUI();
        });
    }

    /// <summary>
    /// On a failure, the player's money decides the message before the error code does. With 30
    /// held and a price of 50, the player is offered the shop for that money; with 50 or more, the
    /// text of the error code appears.
    /// </summary>
    private void Report(ErrorCode result, PbBlackMarketProduct product)
    {
        if (result == ErrorCode.EC_OK)
            SharedOkMessageBox.Instance.Add(I18N.Get("SHOP:MSG_PURCHASE_SUCCESS"));
        else if (DataManager.MMUser.GetMoneyByID(product.price_item_id) < product.price && ItemTable.GetTableRow(product.price_item_id) is { } money)
            SharedOkCancelMessagebox.Instance.Add(I18N.Get("SETTINGS:WORD_SETTING_ALARM"), DescribeLack((EMoneyType)money.Type2, money.Name),
                () => _openShop((EMoneyType)money.Type2));
        else
            SharedOkMessageBox.Instance.Add(result.ConvertToI18N());
    }

    /// <summary>
    /// Diamonds have a text of their own, while the general text takes the name of the money,
    /// translated from nameKey.
    /// </summary>
    private static string DescribeLack(EMoneyType money, string nameKey) =>
        money == EMoneyType.kDiamond ? I18N.Get("COMMON:MSG_NOT_ENOUGH_DIAMOND") : I18N.Format("MM_POPUP:MSG_NOT_ENOUGH_MONEY", I18N.Get(nameKey));
}

public sealed class ProxyData_MMIngameEvent_BlackMarket : ProxyData
{
    /// <summary>
    /// RefreshUI sets the three ItemSlotActive fields one by one, so a different count also needs
    /// changes there.
    /// </summary>
    public const int ITEM_COUNT = 3;

    [FieldCapacity(ITEM_COUNT)] public readonly GameControlHolderField[] ItemSlots = Populate<GameControlHolderField>(ITEM_COUNT);
    public readonly BoolField ItemSlotActive1 = new(), ItemSlotActive2 = new(), ItemSlotActive3 = new();
    public readonly ButtonField VirirButton = new(), DiamondButton = new(), CloseButton = new();
    public readonly StringField VirirAmount = new(), DiamondAmount = new();
    public readonly ResultPlace Visitor = new();
}

public sealed class ProxyData_MMIngameEvent_BlackMarketEntry : ProxyData
{
    public readonly GameControlHolderField ItemIcon = new();
    public readonly ButtonField ItemButton = new();
    public readonly StringField ItemName = new(), ItemPrice = new();
    public readonly SpriteField ItemPriceIcon = new();
    /// <summary>
    /// Besides the display, this is what RefreshUI checks to leave a sold entry alone.
    /// </summary>
    public readonly BoolField IsSoldOut = new();
}
