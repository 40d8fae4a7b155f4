/*
 * Fills the lists of regions and items for the current tab and handles putting items on and taking
 * them off. Region follows from _tab and _regions, and ShowWardrobe, which Refresh calls, draws
 * everything from it. A click on an item opens the description popup, whose buttons lead to
 * OnEquipItem or OnRemoveItem. For a character that the player doesn't own these change only the
 * preview outfit; otherwise they send a request, except that a bubble to put on first waits in
 * _waitingBalloon.
 */
using System.Collections;
using Kiv.Client.Widgets;
using Kiv.Tables.Items;
using static Kiv.Tables.Items.ItemTableEnums.ItemType3;

namespace Kiv.Client.Growth;

// The tabs for clothes and other parts: the regions of a tab, the items of a region, and putting items on and taking them off.
public sealed partial class StageImplChangeCharacter
{
    /// <summary>The region chosen on each tab.</summary>
    private readonly Dictionary<EChangeCharacterTabType, EPartsEquipRegion> _regions = [];

    /// <summary>The chosen region. <c>kNone</c> on tabs without a list of items.</summary>
    private EPartsEquipRegion Region => _tab is EChangeCharacterTabType.kStatus or EChangeCharacterTabType.kAutoEmoji ? EPartsEquipRegion.kNone
        : _regions.GetValueOrDefault(_tab, RegionsOf(_tab).First());

    /// <summary>
    /// The inverse of GetParentCategory. Enum.GetValues sorts by value, so a tab opens with its
    /// region of the lowest value until the player chooses another.
    /// </summary>
    private static IEnumerable<EPartsEquipRegion> RegionsOf(EChangeCharacterTabType tab) =>
        Enum.GetValues<EPartsEquipRegion>().Where(region => ChangeCharacterExtension.GetParentCategory(region) == tab);

    /// <summary>
    /// The keys count from 1, so the region with the value 3 gives SHOP:CATEGORY2_DRESS_4.
    /// </summary>
    private static string NameKeyOf(EPartsEquipRegion region) => $"SHOP:CATEGORY2_DRESS_{(int)region + 1}";

    /// <summary>
    /// An id without a table row counts as the region with the value 0.
    /// </summary>
    private static EPartsEquipRegion RegionOf(int itemId) => (EPartsEquipRegion)(ItemTable.GetTableRow(itemId)?.Type3 ?? 0);

    /// <summary>The player's items for the region that fit the selected character.</summary>
    private IEnumerable<ItemTable.ItemData> OwnedItemsOf(EPartsEquipRegion region) =>
        from part in Inventory.CustomData.PartItemList.Value
        let item = ItemTable.GetTableRow(part.ItemID)
        where item is { Type1: (int)EItemType1.kEquip } && item.Type3 == (int)region && (item.Type2 == 0 || item.Type2 == SelectedCharacterID)
        select item;

    private void ShowWardrobe()
    {
        _view.TotalCostumePoints.Value = $"{DataManager.User.ServerData.CostumePointTotal.Value}";
        // Index 0 shows the grade with the value 1. A grade that is missing from the map shows 0.
        foreach (var (index, count) in _view.AccumCostumePointPerGrade.Index())
            count.Value = I18N.Format("COMMON:WORD_COUNT", Inventory.CustomData.CostumeCountByGrade.Value.GetValueOrDefault((EItemGrade)(index + 1)));
        if (Region == EPartsEquipRegion.kNone)
            return;
        // Has to come before SeeNewItemsOf, which takes the items out of the set that NewItemsOf
        // reads. The |= keeps the region's mark through later refreshes, when that set no longer
        // holds them.
        _hasNewsInRegion |= NewItemsOf(Region).Any();
        SeeNewItemsOf(Region);
        _view.DecorateCharacterMenuList.Refill(RegionsOf(_tab).Select(region => new DecorateCharacterMenuScrollItemData
        {
            ContentsItemId = (int)region, MenuName = I18N.Get(NameKeyOf(region)), Enable = region == Region,
            IsNewitemAdded = region == Region ? _hasNewsInRegion : NewItemsOf(region).Any(), OnSelectMenu = _ => SelectRegion(region),
        }));
        // False sorts before true, so items made for this character come first and those that fit
        // everyone (Type2 is 0) come last. The sort is stable and keeps the inventory's order
        // within both groups.
        _view.ItemslotList.Refill(OwnedItemsOf(Region).OrderBy(item => item.Type2 == 0).Select(item => new InventorySlotScrollItemData
        {
            ContentsItemId = item.ID, ItemID = item.ID, CharacterId = item.Type2, IsUsing = Outfit.IsEquiped(item.ID),
            IsNew = _newItems.Contains(item.ID) || _justSeenItems.Contains(item.ID), OnSelectAction = row => OpenPopupItemDescription(row.ItemID),
        }));
        ShowWornItems();
    }

    private void ShowWornItems()
    {
        // UpdateExpireItem calls this on every tab, but only the tabs with a region menu show
        // these slots. Refresh sets ActiveRegionMenu before it gets here.
        if (!_view.ActiveRegionMenu)
            return;
        var parts = Outfit.CreatePartsDictionary();
        foreach (var region in RegionsOf(_tab))
        {
            var (slot, itemId) = (_view.ItemSlots[(int)region], parts[region]);
            slot.SelectSlotActive.Value = region == Region;
            slot.ShowIconHolder.Value = itemId > 0;
            slot.EmptySlotButton.Value = () =>
            {
                SelectRegion(region);
                _view.ItemslotList.LeadOn();
            };
            slot.IconHolder.GetProxyData<ProxyData_GameControl_InventoryItemIcon>()?.ShowOwned(itemId, () =>
            {
                SelectRegion(region);
                OpenPopupItemDescription(itemId);
            });
        }
    }

    private void SelectRegion(EPartsEquipRegion region)
    {
        _regions[_tab] = region;
        // The items of the region that is being left lose their marks here. The Refresh below then
        // collects those of the new region.
        _justSeenItems.Clear();
        _hasNewsInRegion = false;
        _view.ItemslotList.Value = [];
        Refresh();
    }

    /// <summary>
    /// Shows the item with its buttons. While several slots are open, a bubble that is already in one can be put on again from the list; this
    /// is how two bubbles swap their slots.
    /// </summary>
    private void OpenPopupItemDescription(int itemId, bool isFromSlot = false)
    {
        var isWorn = Outfit.IsEquiped(itemId);
        var canEquip = !isWorn || (RegionOf(itemId) == EPartsEquipRegion.kBubble && !isFromSlot && Outfit.BalloonSlotReleasedCount > 1);
        // Opening an item counts as looking at it, so its mark goes from both sets before the list
        // is drawn again.
        _justSeenItems.Remove(itemId);
        _newItems.Remove(itemId);
        Refresh();
        // Each action is passed only if it applies. An unworn item can only be put on and a worn
        // one only taken off, but a worn bubble chosen from the list can get both.
        _descriptionPopup.Show(itemId, canEquip ? () => OnEquipItem(itemId) : null, isWorn ? () => OnRemoveItem(itemId) : null);
    }

    private void OnEquipItem(int itemId)
    {
        _descriptionPopup.Unload();
        // Without ownership the item goes onto the preview outfit and no request is sent. A bubble
        // is only remembered here, because its slot is still to be chosen; any other item has one
        // fixed slot that follows from its region.
        if (!IsOwned)
            Outfit.EquipEphemeralPartItem(itemId);
        else if (RegionOf(itemId) == EPartsEquipRegion.kBubble)
            _waitingBalloon = itemId;
        else
            RequestEquip(itemId, SlotTypeUtility.ToServer((int)RegionOf(itemId)));
        Refresh();
    }

    private void OnRemoveItem(int itemId)
    {
        // If the item expired while its popup was open, it has already been taken off.
        if (!IsOwned || !Outfit.IsEquiped(itemId))
        {
            Outfit.RemoveEphemeralPartItem(itemId);
            _descriptionPopup.Unload();
            Refresh();
        }
        else if (RegionOf(itemId) == EPartsEquipRegion.kBubble)
        {
            // Taking a bubble off means putting INVALID_VALUE into the slot that holds it. The
            // check above guarantees that the item is still worn.
            RequestBalloon(CharacterDataContainer.INVALID_VALUE, Outfit.BalloonIDs.IndexOf(itemId));
        }
        else
        {
            RequestEquip(itemId, SlotType.ST_UNEQUIPPED);
        }
    }

    /// <summary>
    /// The request names the item by its index in the inventory, not by its table id.
    /// </summary>
    private void RequestEquip(int itemId, SlotType slot) => Server.SendCSSCItemEquip(
        new CSItemEquip { char_id = SelectedCharacterID, equip_infos = { new() { equip_slot = slot, item_idx = Inventory.GetItemIndex(itemId) } } },
        WhileOpen<SCItemEquip>(reply =>
        {
            if (reply.result == ErrorCode.EC_OK)
            {
                _descriptionPopup.Unload();
                Server.UpdateParty();
            }
            else if (slot != SlotType.ST_UNEQUIPPED)
            {
                // Only a failed equip is reported. After a failed removal the Refresh below simply
                // shows the item as still worn.
                Tell.Box(reply.result);
            }
            Refresh();
        }));

    /// <summary>Updates the remaining times once a second. The lobby takes off the items that have expired.</summary>
    private IEnumerator UpdateExpireItem()
    {
        // The loop has no exit of its own and relies on RunWhileOpen, with which InitializeUI
        // starts it.
        while (true)
        {
            yield return Wait.Seconds(1);
            _view.ItemslotList.RefreshVisibleItemViews();
            // The outfit is read again, since an expired item may have left it during the last
            // second.
            ShowWornItems();
            HandleBalloons();
            _descriptionPopup.UpdatePopupItemExpireTime();
        }
    }
}

public static class ChangeCharacterExtension
{
    /// <summary>
    /// The ranges rest on the order of the enum: a region inserted between kHead and kBodyRear
    /// becomes a costume. Regions not named here, kNone among them, fall to kStatus, for which
    /// Region gives kNone.
    /// </summary>
    public static StageImplChangeCharacter.EChangeCharacterTabType GetParentCategory(EPartsEquipRegion type) => type switch
    {
        >= EPartsEquipRegion.kHead and <= EPartsEquipRegion.kBodyRear => StageImplChangeCharacter.EChangeCharacterTabType.kCostume,
        EPartsEquipRegion.kEffect or EPartsEquipRegion.kProps or EPartsEquipRegion.kFootHold => StageImplChangeCharacter.EChangeCharacterTabType.kDecoration,
        EPartsEquipRegion.kBubble => StageImplChangeCharacter.EChangeCharacterTabType.kBubble,
        >= EPartsEquipRegion.kEmojiKill and <= EPartsEquipRegion.kEmojiMVP => StageImplChangeCharacter.EChangeCharacterTabType.kAutoEmoji,
        _ => StageImplChangeCharacter.EChangeCharacterTabType.kStatus,
    };
}
