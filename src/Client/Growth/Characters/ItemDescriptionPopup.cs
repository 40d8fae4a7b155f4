/*
 * Opens a popup with the details of one item and keeps its remaining time up to date. Show looks
 * up the table row and the player's part, and opens nothing if either is missing. The actions
 * passed by the caller decide which of the two buttons appear. Show ends with
 * UpdatePopupItemExpireTime, which can be called again while the popup is open and works from the
 * part kept in _part.
 */
using Kiv.Client.Widgets;
using Kiv.Tables.Items;

namespace Kiv.Client.Growth;

/// <summary>Shows an item of the player, with a button that puts it on or takes it off.</summary>
public sealed class ItemDescriptionPopup() : PopupImpl<AllowBackBtn>(UISlotType.kChangeCharacter_ItemInformationPopup)
{
    /// <summary>
    /// The part from the last Show. Its expiry is compared with the server time at each update,
    /// without another inventory lookup.
    /// </summary>
    private InventoryData.EquipmentItem? _part;

    /// <summary>Opens the popup. A button whose action is null isn't shown.</summary>
    public void Show(int itemID, Action? onEquip, Action? onRemove)
    {
        // The table row is checked first, so an unknown ID leaves _part as it was, while an item
        // that the player doesn't have sets it to null.
        if (ItemTable.GetTableRow(itemID) is not { } item || (_part = DataManager.Inventory.GetPartItemById(itemID)) == null)
            return;
        var view = Open<ProxyData_CharacterItemInfomationPopup>();
        view.HolderPopupItemIcon.GetProxyData<ProxyData_GameControl_InventoryItemIcon>()!.ShowOwned(itemID, null);
        view.PopupInformationItemName.Value = I18N.Get(item.Name);
        view.PopupInformationItemDescription.Value = I18N.Get(item.Desc);
        view.PopupInformationItemCostumePoint.Value = $"{item.CostumePoint}";
        view.ActiveEquipButtonInPopupInformation.Value = onEquip != null;
        view.ActiveRemoveButtonInPopupInformation.Value = onRemove != null;
        view.OnEquipItemInPopupInformation.Value = onEquip;
        view.OnRemoveItemInPopupInformation.Value = onRemove;
        view.OnClosePopupInformation.Value = Unload;
        // Must come after Open, which provides the view, and after ShowOwned, whose time display
        // it overrides.
        UpdatePopupItemExpireTime();
    }

    public void UpdatePopupItemExpireTime()
    {
        if (ProxyRef is not ProxyData_CharacterItemInfomationPopup view)
            return;
        // Null means a permanent part: it isn't expired and gets the permanent text. At zero or
        // below, the time text is empty and the equip button is disabled, while the remove button
        // is left alone.
        var left = _part.TimeLeft();
        var icon = view.HolderPopupItemIcon.GetProxyData<ProxyData_GameControl_InventoryItemIcon>()!;
        var hasExpired = view.ActivePopupInformationExpired.Value = icon.ShowExpired.Value = left <= TimeSpan.Zero;
        view.OnEquipItemInPopupInformation.Enable = !hasExpired;
        // The popup has its own line for the time, so the one that ShowOwned may have turned on in
        // the icon is hidden.
        icon.ShowRemainingTime.Value = false;
        var time = left == null ? I18N.Get("SHOP:WORD_SHELF_LIFE_PERMANENT") : DateTimeUtility.LeftTimeToString(left.Value);
        view.PopupInformationDayInfo.Value = hasExpired ? "" : $"{I18N.Get("QUEST:WORD_REMAINING_TIME")} {time}";
    }
}

public sealed class ProxyData_CharacterItemInfomationPopup : ProxyData
{
    public readonly BoolField ActiveEquipButtonInPopupInformation = new(), ActivePopupInformationExpired = new(), ActiveRemoveButtonInPopupInformation = new();
    public readonly ButtonField OnEquipItemInPopupInformation = new(), OnRemoveItemInPopupInformation = new(), OnClosePopupInformation = new();
    public readonly StringField PopupInformationItemName = new(), PopupInformationDayInfo = new(), PopupInformationItemDescription = new(),
        PopupInformationItemCostumePoint = new();
    public readonly GameControlHolderField HolderPopupItemIcon = new();
}
