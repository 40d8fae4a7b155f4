/*
 * Shows one product with its price and asks for a decision. Cancel unloads the popup, while the
 * purchase button only calls OnClickPurchase and leaves the popup open. ShowProduct is static and
 * takes the fields to fill, so another view can show a product in the same way.
 */
using Kiv.Client.Widgets;
using Kiv.Tables.Items;
using static Kiv.Client.Ui.ProxyData;

namespace Kiv.Client.MonsterMode;

/// <summary>Asks whether the player wants to buy this from the trader. The code that sends the purchase closes the popup.</summary>
public sealed class PopupImplMMIngamePurchase : PopupImpl<AllowBackBtn>
{
    public PopupImplMMIngamePurchase(PbBlackMarketProduct product) : base(UISlotType.kMMIngame_PurchasePopup)
    {
        var view = Open<ProxyData_MMIngameEvent_PurchasePopup>();
        ShowProduct(product, view.ItemSlot, view.ItemName, view.PriceText, view.PriceTypeSprite);
        view.MessageText.Value = I18N.Get("MM_POPUP:MSG_PURCHASE");
        // Reads the property at the click, so the creator can set it after the constructor. While
        // it is null, a press does nothing.
        view.PurchaseButton.Value = () => OnClickPurchase?.Invoke();
        view.CancelButton.Value = Unload;
    }

    public Action? OnClickPurchase { get; set; }

    public static void ShowProduct(PbBlackMarketProduct product, GameControlHolderField icon, StringField name, StringField price, SpriteField money)
    {
        // A single item shows only its icon; from 2 upwards showIconOnly is false.
        icon.ClearedIcon().SetItem(product.reward_item_id, product.reward_item_amount, showIconOnly: product.reward_item_amount < 2);
        name.Value = ItemTable.GetTableRow(product.reward_item_id) is { } row ? I18N.Get(row.Name) : "";
        price.Value = $"{product.price}";
        money.Value = UIResourceWrapper.LoadItemSprite(product.price_item_id);
    }
}

public sealed class ProxyData_MMIngameEvent_PurchasePopup : ProxyData
{
    public readonly GameControlHolderField ItemSlot = new();
    public readonly StringField ItemName = new(), PriceText = new(), MessageText = new();
    public readonly SpriteField PriceTypeSprite = new();
    public readonly ButtonField PurchaseButton = new(), CancelButton = new();
}
