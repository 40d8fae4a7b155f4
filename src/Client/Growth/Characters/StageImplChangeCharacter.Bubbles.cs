/*
 * Runs the bubble tab, where the player puts bubbles into slots and buys further slots.
 * Outfit.BalloonIDs has one entry per unlocked slot, so its length separates open slots from
 * locked ones, and only the slot right after them can be for sale. Equipping from a waiting bubble
 * takes two steps: _waitingBalloon holds it until a slot is clicked, then a request goes to the
 * server. New slots are noted in _firstNewBalloonSlot, by character, until PlayBalloonSlotEffects
 * shows them.
 */
using Kiv.Client.Widgets;
using Kiv.Tables;
using Kiv.Tables.Characters;

namespace Kiv.Client.Growth;

public sealed partial class StageImplChangeCharacter
{
    /// <summary>The bubble that the player wants to use, while they choose a slot for it.</summary>
    private int? _waitingBalloon;

    /// <summary>
    /// With two slots unlocked, indexes 0 and 1 are active, index 2 can be bought if its table row
    /// is for sale, and indexes 3 and 4 are unavailable.
    /// </summary>
    private void HandleBalloons()
    {
        if (_tab != EChangeCharacterTabType.kBubble)
            return;
        var balloons = Outfit.BalloonIDs;
        foreach (var (index, slot) in _view.BalloonSlots.Index())
        {
            // The table numbers slots from 1, the array from 0. Past the unlocked slots the item
            // ID falls back to 0, which hides the image.
            var row = BalloonSlotTable.Find(SelectedCharacterID, index + 1);
            var itemId = balloons.ElementAtOrDefault(index);
            slot.ActivatedGroup.Value = index < balloons.Count;
            slot.UnlockAvailableGroup.Value = index == balloons.Count && row?.IsForSale() == true;
            slot.UnavailableGroup.Value = index >= balloons.Count && !slot.UnlockAvailableGroup;
            slot.UnlockConditionLabel.Value = row == null || index < balloons.Count ? "" : I18N.Format(row.LockMessage, row.CharacterLevel);
            slot.EquipNavigationActivation.Value = _waitingBalloon != null;
            slot.BalloonInventoryImageActivation.Value = itemId > 0;
            slot.SelectButton.Value = () => OnClickedBalloonSlotSelect(index);
            slot.UnlockButton.Value = index > balloons.Count ? LeadToNextSlot : () => OnClickedBalloonSlotUnlock(row);
            // Reuses the action assigned to SelectButton above, so a click on the icon does the
            // same as a click on the slot. The assignment must stay first.
            slot.BalloonInventoryImageHolder.GetProxyData<ProxyData_GameControl_InventoryItemIcon>()?.ShowOwned(itemId, slot.SelectButton.Value);
        }
    }

    /// <summary>
    /// The waiting bubble is cleared before the request goes out, so the refresh removes the slot
    /// hints at once and a second click doesn't send it again.
    /// </summary>
    private void OnClickedBalloonSlotSelect(int slot)
    {
        if (_waitingBalloon is { } waiting)
        {
            _waitingBalloon = null;
            RequestBalloon(waiting, slot);
            Refresh();
        }
        else if (Outfit.BalloonIDs[slot] > 0)
        {
            OpenPopupItemDescription(Outfit.BalloonIDs[slot], isFromSlot: true);
        }
    }

    private void RequestBalloon(int itemId, int slot)
    {
        if (slot < 0)
            return;
        // The request carries inventory indexes instead of item IDs, both for the bubbles now in
        // the slots and for the new one.
        var held = Outfit.BalloonIDs.Select(Inventory.GetItemIndex);
        Server.SendCSSCBubbleEquip(CSBubbleEquipFactory.CreateCSBubbleEquip(SelectedCharacterID, held, Inventory.GetItemIndex(itemId), slot),
            WhileOpen<SCBubbleEquip>(reply =>
            {
                // The popup closes and the screen refreshes even when the server refuses; only the
                // replay on the figure needs success.
                _descriptionPopup.Unload();
                Refresh();
                if (Succeeded(reply.result))
                    _figure.GotoAndReplayBalloonRotation(itemId);
            }));
    }

    /// <summary>Tells a player who has chosen a later slot that the next one opens first.</summary>
    private void LeadToNextSlot()
    {
        Tell.Line("MBUBBLE:MSG_SLOTS_IN_TURN", isModal: false);
        // The number of released slots is also the index of the next one: with two released, index
        // 2 is the third slot.
        _view.BalloonSlots[Outfit.BalloonSlotReleasedCount].UnlockButton.LeadOn?.Invoke();
    }

    private void OnClickedBalloonSlotUnlock(BalloonSlotTable.BalloonSlotData? offer)
    {
        // A null offer makes this comparison false and fails the next test too, so a slot without
        // a table row does nothing.
        if (offer?.IsForSale() == false)
            Tell.Words(I18N.Format(offer.LockMessage, offer.CharacterLevel), isModal: false);
        else if (offer != null)
            AskToPay("MBUBBLE:WORD_POPUP_PURCHASE_SLOT", "MBUBBLE:MSG_POPUP_PURCHASE_SLOT", (EMoneyType)offer.MoneyType, offer.Value,
                () => BuyBalloonSlot(offer));
    }

    private void BuyBalloonSlot(BalloonSlotTable.BalloonSlotData offer)
    {
        // Having exactly the price is enough. If the money falls short, nothing is sent, and only
        // a lack of diamonds leads to the money shop.
        if (DataTableWrapper.GetMoneyQuantity((EMoneyType)offer.MoneyType) >= offer.Value)
            Server.SendCSSCBuyBubbleSlot(new CSBuyBubbleSlot { char_id = offer.CharacterId }, WhileOpen<SCBuyBubbleSlot>(OnBought));
        else if (offer.MoneyType == (int)EMoneyType.kDiamond)
            OfferMoneyShop();
        else
            Tell.Box("COMMON:MSG_PURCHASE_FAIL_MONEY");

        void OnBought(SCBuyBubbleSlot reply)
        {
            if (reply.result != ErrorCode.EC_OK)
            {
                Tell.Box(reply.result);
                return;
            }
            Tell.Line("MBUBBLE:MSG_PURCHASE_SLOT_CONFIRM");
            // Notes the slot by its index: buying slot 3 stores 2. TryAdd keeps an earlier index
            // whose effect hasn't played yet, so one effect covers both slots.
            if (Outfit.BalloonSlotReleasedCount >= offer.SlotNumber)
                _firstNewBalloonSlot.TryAdd(offer.CharacterId, offer.SlotNumber - 1);
            Refresh();
            PlayBalloonSlotEffects();
        }
    }

    /// <summary>Plays an effect on the slots that have been unlocked since the player last opened the tab.</summary>
    private void PlayBalloonSlotEffects()
    {
        // Turns off the old effects before any early return, so none remains after a change of tab
        // or character.
        foreach (var slot in _view.BalloonSlots)
            slot.ReleaseEffect.Value = false;
        // The tab is tested first, so on another tab the entry stays for later. Remove takes it
        // out as it reads it, so the effect plays once.
        if (_tab != EChangeCharacterTabType.kBubble || !_firstNewBalloonSlot.Remove(SelectedCharacterID, out var first))
            return;
        // The end of the range is exclusive: from 2 with four slots released, indexes 2 and 3
        // light up.
        foreach (var slot in _view.BalloonSlots.Take(first..Outfit.BalloonSlotReleasedCount))
            slot.ReleaseEffect.Value = true;
        SoundClipController.Instance.PlayFXClip("bubbleslot_open");
        RefreshNewTag();
    }
}
