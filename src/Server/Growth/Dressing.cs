/*
 * Changes what a player's characters wear: clothes, bubbles and colour, and the number of bubble
 * slots. The handlers begin with OutfitOf, which refuses a character the player doesn't own and
 * returns the stored outfit, so that edits to it are edits to the Loadout. Items to be put on pass
 * through Wearable first. After clothes or bubbles change, ShowLook passes the new look on to the
 * player's room or plaza, and the replies describe the character anew.
 */
using Kiv.Tables.Characters;

namespace Kiv.Server;

/// <summary>The requests for dressing characters and choosing bubbles and paint. Several characters may wear the same item.</summary>
internal static class Dressing
{
    /// <summary>
    /// The character must already be owned when this is called, or OutfitOf refuses.
    /// </summary>
    public static void OpenSlotsOfGrade(Account account, int characterId, int grade)
    {
        var bubbles = OutfitOf(account, characterId).Bubbles;
        // The table numbers slots from 1, so Count + 1 is the next one. If slot 3 needs level 2
        // and slot 4 level 5, a character with two slots and grade 3 gets one more. Past the last
        // row the comparison with null is false, which ends the loop. Calling this again for the
        // same grade adds nothing.
        while (BalloonSlotTable.Find(characterId, bubbles.Count + 1)?.CharacterLevel <= grade)
            bubbles.Add(Outfit.NoBubble);
    }

    [Handler]
    private static SCItemEquip Wear(Call call, CSItemEquip request)
    {
        var (outfit, reply) = (OutfitOf(call.Me, request.char_id), new SCItemEquip());
        // Changes apply in the order sent, so of two items for one slot the later stays.
        foreach (var change in request.equip_infos)
        {
            if (change.equip_slot == SlotType.ST_UNEQUIPPED)
                TakeOff(outfit, change.item_idx);
            else
                PutOn(call.Me, request.char_id, outfit, change);
        }
        ShowLook(call.Me, request.char_id);
        reply.target_items.AddRange(request.equip_infos.Select(change => call.Me.Inventory.Describe(change.item_idx)));
        reply.character = call.Me.DescribeCharacter(request.char_id);
        return reply;
    }

    [Handler]
    private static SCBubbleEquip Fill(Call call, CSBubbleEquip request)
    {
        var bubbles = OutfitOf(call.Me, request.char_id).Bubbles;
        foreach (var slot in request.equip_infos)
        {
            // Slots count from 0 here, unlike in the table. A slot that hasn't been opened is
            // refused.
            Refusal.Unless(slot.equip_slot >= 0 && slot.equip_slot < bubbles.Count, EC_ITEM_INVALID_SLOT);
            // NoBubble empties a slot and needs no ownership test.
            Refusal.Unless(slot.item_index == Outfit.NoBubble || Wearable(call.Me, request.char_id, slot.item_index).CheckBalloonItem(), EC_ITEM_INVALID_SLOT);
            bubbles[slot.equip_slot] = slot.item_index;
        }
        // Checked after the whole request, so that two bubbles can trade places: A, B becomes B, B
        // for a moment and then B, A. Empty slots may repeat and are left out of the count.
        Refusal.If(bubbles.Where(id => id != Outfit.NoBubble).CountBy(id => id).Any(uses => uses.Value > 1), EC_ITEM_EQUIPPED);
        ShowLook(call.Me, request.char_id);
        var reply = new SCBubbleEquip { character = call.Me.DescribeCharacter(request.char_id) };
        // The position in the described list is sent as the slot number, so that list has to be in
        // slot order with its empty slots included.
        reply.current_bubbles.AddRange(reply.character.item_bubbles.Select((item, slot) =>
            new SCBubbleEquip.BubbleSlotInfo { item_id = item.item_id, item_index = item.item_idx, equipped_slot = slot, expires = item.expires }));
        return reply;
    }

    [Handler]
    private static SCBuyBubbleSlot BuySlot(Call call, CSBuyBubbleSlot request)
    {
        var bubbles = OutfitOf(call.Me, request.char_id).Bubbles;
        // No row for the next slot means that the character has as many as it can get.
        var row = BalloonSlotTable.Find(request.char_id, bubbles.Count + 1) ?? throw new Refusal(EC_CANNOT_EXPAND_BUBBLE_SLOT);
        bubbles.Add(Outfit.NoBubble);
        // The slot is added before the character is described, so the reply already shows it.
        return new() { money_info = call.Me.Inventory.Charge((EMoneyType)row.MoneyType, row.Value), character = call.Me.DescribeCharacter(request.char_id) };
    }

    [Handler]
    private static SCPaintCharacter Paint(Call call, CSPaintCharacter request)
    {
        var outfit = OutfitOf(call.Me, request.char_id);
        var present = call.Me.DescribeCharacter(request.char_id).char_color;
        // Refusing the present colour keeps a player from paying for no change. It is compared
        // with the colour that clients are shown, not with the stored one.
        Refusal.If(ConfigColorsTable.GetTableRow(request.char_color) == null || request.char_color == present, EC_CHAR_INVALID_COLOR);
        outfit.Color = request.char_color;
        var money =
            call.Me.Inventory.Charge((EMoneyType)ConfigGlobalTable.GetInt("Character:PaintPriceType"), ConfigGlobalTable.GetInt("Character:PaintPrice"));
        return new() { money_info = money, character = call.Me.DescribeCharacter(request.char_id) };
    }

    /// <summary>Shows the changed look in the player's room or plaza. Players can buy clothes there in somebody's profile, and put them on.</summary>
    private static void ShowLook(Account account, int characterId)
    {
        // Others see just the character in use, so a change to another one needs no message.
        if (account.Get<Loadout>().Character != characterId)
            return;
        // Observers have no look to show in the room. The plaza below is handled independently of
        // this.
        if (Room.Of(account) is { } room && room.SeatOf(account) is { Slot: not Room.Observing } seat)
            room.Tell(account.Call, Equipment.DescribeLook(account, room, seat));
        Plazas.Of(account)?.Redraw(account);
    }

    private static void PutOn(Account account, int characterId, Outfit outfit, CSItemEquip.EquipInfo change)
    {
        var item = Wearable(account, characterId, change.item_idx);
        // The slot follows from the item's own type, and the client's choice must agree with it.
        // The item then replaces whatever was in that slot.
        Refusal.Unless(SlotTypeUtility.ToServer(item.Type3) == change.equip_slot, EC_ITEM_INVALID_SLOT);
        outfit.Worn[change.equip_slot] = item.ID;
    }

    /// <summary>Takes the item off. Clients also send this for clothes and bubbles that have run out.</summary>
    private static void TakeOff(Outfit outfit, int itemId)
    {
        // Asks only that the item exists, not that the player has it; otherwise clothes that have
        // run out could not be taken off.
        Refusal.If(ItemTable.GetTableRow(itemId) == null, EC_ITEM_INVALID);
        outfit.Worn = outfit.Worn.Where(worn => worn.Value != itemId).ToDictionary();
        // The slot itself stays, because positions are slot numbers: taking 7 from 5, 7, 9 gives
        // 5, NoBubble, 9.
        outfit.Bubbles = outfit.Bubbles.ConvertAll(id => id == itemId ? Outfit.NoBubble : id);
    }

    private static ItemTable.ItemData Wearable(Account account, int characterId, int itemId)
    {
        var item = ItemTable.GetTableRow(itemId);
        // Also refuses an id without a row, so the item is not null from here on.
        Refusal.Unless(item is { Type1: (int)EItemType1.kEquip }, EC_ITEM_INVALID);
        Refusal.Unless(account.Inventory.Count(itemId) > 0, EC_ITEM_DO_NOT_HAVE);
        // Type2 is the id of the one character who can wear the item, or 0 if it fits everyone.
        Refusal.Unless(item.Type2 == 0 || item.Type2 == characterId, EC_CHARACTER_CANNNOT_BE_EQUIPPED);
        return item;
    }

    private static Outfit OutfitOf(Account account, int characterId)
    {
        Refusal.Unless(CharacterTable.GetTableRow(characterId) is { } row && account.Inventory.GradeOf(row.CharacterPieceId) > 0, EC_CHAR_NO_EXIST);
        var outfits = account.Get<Loadout>().Outfits;
        // The first use stores a new outfit under the character's id. Without that, changes made
        // by the callers would be lost.
        return outfits[characterId] = outfits.GetValueOrDefault(characterId) ?? new Outfit();
    }
}
