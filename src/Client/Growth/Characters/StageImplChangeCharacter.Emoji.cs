/*
 * Fills the emoji slots from the parts the character wears and lets the player pick another emoji
 * for each. HandleAutoEmoji shows the slots, OpenAutoEmojiList replaces them with the list for one
 * region, and ChooseAutoEmoji handles a click in that list. A choice is sent to the server only
 * for an owned character; otherwise it is just previewed. Null stands for "nothing equipped"
 * throughout, both for the worn item and for a row.
 */
using Kiv.Client.Widgets;
using Kiv.Tables.Items;
using static Kiv.Tables.Items.ItemTableEnums.ItemType3;

namespace Kiv.Client.Growth;

// The tab for the emoji that a character shows automatically at four moments of a match.
public sealed partial class StageImplChangeCharacter
{
    /// <summary>
    /// Also serves as the close action of the lists, because it hides them and turns the slots back
    /// on.
    /// </summary>
    private void HandleAutoEmoji()
    {
        if (_tab != EChangeCharacterTabType.kAutoEmoji)
            return;
        _view.ActiveAutoEmojiSlots.Value = true;
        var parts = Outfit.CreatePartsDictionary();
        // The pairing is by position, so the order of the regions must match the order of the
        // slots in the view.
        foreach (var (slot, region) in _view.AutoEmojiSlots.Zip(RegionsOf(_tab)))
        {
            var worn = ItemTable.GetTableRow(parts[region]);
            slot.LabelSelectedAutoEmoji.Value = I18N.Get(worn?.Name ?? "COMMON:WORD_NOT_EQUIP");
            slot.Icon.Value = UIResourceWrapper.LoadItemSprite(parts[region]);
            slot.ActiveCostumePointRoot.Value = worn != null;
            slot.LabelCostumePoint.Value = $"{worn?.CostumePoint}";
            // The grade is an index into the letters: 0 gives a space, for nothing worn, 1 gives D
            // and 5 gives S. A higher grade would throw, so a new one needs a letter here.
            slot.GradeLetter.Value = $"{" DCBAS"[worn?.Grade ?? 0]}";
            slot.GradeBg.Value = UIResourceWrapper.LoadItemGradeBg((EItemGrade)(worn?.Grade ?? 0));
            slot.ActiveAutoEmojiListPopup.Value = false;
            slot.CloseSlotMiniPopup.Value = slot.CloseListButton.Value = HandleAutoEmoji;
            slot.SelectAutoEmojiButton.Value = () => OpenAutoEmojiList(slot, region, worn);
        }
    }

    private void OpenAutoEmojiList(ProxyData_ChangeCharacter.AutoEmojiSlotSet slot, EPartsEquipRegion region, ItemTable.ItemData? worn)
    {
        // Cleared before the region's items are marked as seen, so that new tags from a list
        // opened earlier don't carry over into this one.
        _justSeenItems.Clear();
        SeeNewItemsOf(region);
        // Must run before the list is shown, because a refresh brings the slots back and hides the
        // lists.
        Refresh();
        (slot.ActiveAutoEmojiListPopup.Value, _view.ActiveAutoEmojiSlots.Value) = (true, false);
        slot.AutoEmojiItemDataList.Value = ListAutoEmoji(slot, region, worn);
    }

    /// <summary>
    /// The null put in front becomes the row for taking the emoji off. It is the selected row when
    /// nothing is worn, since null then equals null.
    /// </summary>
    private List<JOVScrollItemData> ListAutoEmoji(ProxyData_ChangeCharacter.AutoEmojiSlotSet slot, EPartsEquipRegion region, ItemTable.ItemData? worn) =>
    [
        .. OwnedItemsOf(region).Prepend(null).Select(item => new CharacterAutoEmojiScrollItemData
        {
            ItemID = item?.ID ?? CharacterAutoEmojiScrollItemData.NOT_EQUIP_ID, PartType = region, Selected = item == worn,
            IsNew = item != null && _justSeenItems.Contains(item.ID),
            NameText = I18N.Get(item?.Name ?? "COMMON:WORD_NOT_EQUIP"), OnSelectAction = _ => ChooseAutoEmoji(slot, region, item, worn),
        }),
    ];

    /// <summary>
    /// A null item means taking the emoji off. While a player tries emoji for a character they
    /// don't own, worn stays the same, so the selected mark doesn't move with the preview.
    /// </summary>
    private void ChooseAutoEmoji(ProxyData_ChangeCharacter.AutoEmojiSlotSet slot, EPartsEquipRegion region, ItemTable.ItemData? item, ItemTable.ItemData? worn)
    {
        if (item != null)
            _view.PreviewAutoEmojiHolder.GetProxyData<ProxyData_GameControl_PlayerSlot_ChatBubbleSet>()?.ShowAutoEmoji(item.ID);
        // Taking off sends the worn item's ID with ST_UNEQUIPPED, and putting on sends the new
        // item's. If both are null there is nothing to change, so no request goes out.
        if (IsOwned && (item ?? worn) is { } changed)
            RequestEquip(changed.ID, item == null ? SlotType.ST_UNEQUIPPED : SlotTypeUtility.ToServer(item.Type3));
        // A refresh closes the list. It stays open for a character that the player doesn't own, so that they can try several emoji. A clicked
        // row ignores further clicks, so replace the rows.
        if (IsOwned || item == null)
            Refresh();
        else
            slot.AutoEmojiItemDataList.Refill(ListAutoEmoji(slot, region, worn));
    }
}
