using System.Collections;
using Kiv.Client.Widgets;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Items;

namespace Kiv.Client.Shops;

public static class ShopPurchaseRoutines
{
    /// <summary>
    /// Offers to put on new goods that fit the character in the shop, unless it already wears them. If the player doesn't own that character,
    /// their current character wears them.
    /// </summary>
    /// <param name="ask">Asks the player, and runs the given action if they agree.</param>
    /// <param name="onWorn">Runs when the goods have been put on, or the server has refused, or there is nothing to put on.</param>
    public static void OfferToWear(int shownCharacter, List<PbAddedItem> goods, Action<Action> ask, Action? onWorn = null, bool tellsSuccess = false)
    {
        var wearer = DataManager.Characters.IsAvailableCharacter(shownCharacter) ? shownCharacter : DataManager.Characters.ServerData.CurrentCharacterID.Value;
        var fitting = goods.FindAll(added => ItemTable.GetTableRow(added.item?.item_id ?? 0) is { } item && item.IsWearable()
            && ShopTable.Get()!.Rows.All(row => row.ItemID != item.ID || row.CharacterID == 0 || row.CharacterID == wearer));
        if (fitting.Exists(added => !IsWorn(added.item.item_id)))
            ask(() => Host.Current.StartRoutine(Wear()));
        else
            onWorn.SafeInvoke();

        bool IsWorn(int item) =>
            DataManager.Characters.GetLocalCharacterData(wearer)?.IsEquiped(item) == true || DataManager.User.ServerData.ProfileBorderImageIndex == item;

        IEnumerator Wear()
        {
            ErrorCode? refusal = null;
            yield return ComposedPurchasedItemEquipRoutine(wearer, fitting, code => refusal = code);
            if (refusal is { } code)
                Tell.Line(code);
            else if (tellsSuccess)
                Tell.Line("SHOP:MSG_DRESS_AUTO_SUCCESS", isModal: false);
            onWorn.SafeInvoke();
        }
    }

    /// <summary>Asks whether the character shall put on the new goods. They belong to the player already, so nothing is cancelled.</summary>
    /// <returns>The question's id.</returns>
    public static uint AskToWear(Action wear, Action? onRefused = null) => SharedOkCancelMessagebox.Instance.Add("", I18N.Get("SHOP:DRESS_AUTO_EQUIP"), wear,
        onRefused, new() { ConfirmButtonString = I18N.Get("GROWTH:WORD_PUT_ON"), CancelButtonString = I18N.Get("LAUNCHER:WORD_BUTTON_NOT_NOW") });

    /// <summary>
    /// Puts on new goods: first the clothes, then the bubbles, then the last picture frame. If one step fails, the next ones still run.
    /// </summary>
    public static IEnumerator ComposedPurchasedItemEquipRoutine(int characterId, IEnumerable<PbAddedItem> goods, Action<ErrorCode>? onRefused = null)
    {
        var server = KivGameServerManager.Instance;
        var inventory = DataManager.Inventory;
        var isWaiting = false;
        var items = goods.Select(added => ItemTable.GetTableRow(added.item?.item_id ?? 0)).OfType<ItemTable.ItemData>().ToList();

        var parts = new CSItemEquip { char_id = characterId };
        parts.equip_infos.AddRange(items.Where(item => item.IsPartsItem() && !item.CheckBalloonItem())
            .Select(item => new CSItemEquip.EquipInfo { equip_slot = SlotTypeUtility.ToServer(item.Type3), item_idx = inventory.GetItemIndex(item.ID) }));
        if (parts.equip_infos.Count > 0)
            yield return Await(() => server.SendCSSCItemEquip(parts, reply => OnAnswered(reply.result)));

        var bubbles = items.Where(item => item.CheckBalloonItem()).Select(item => inventory.GetItemIndex(item.ID)).ToList();
        if (bubbles.Count > 0 && DataManager.Characters.GetLocalCharacterData(characterId) is { } wearer)
        {
            var request = CSBubbleEquipFactory.CreateCSBubbleEquipFillBubbleFromFront(characterId, wearer.BalloonIDs.Select(inventory.GetItemIndex), bubbles);
            yield return Await(() => server.SendCSSCBubbleEquip(request, reply => OnAnswered(reply.result)));
        }

        // Don't mark goods as new in the wardrobe if the character already wears them.
        var dressed = DataManager.Characters.GetLocalCharacterData(characterId);
        inventory.CustomData.NewMarkParts.Value = ([.. goods.Where(added => dressed?.IsEquiped(added.item?.item_id ?? 0) == true)], false);

        if (items.FindLast(item => item.Type1 == (int)EItemType1.kProfileBorder) is { } border)
        {
            yield return Await(() =>
                server.SendRequestChangeProfileBorder(DataManager.User.ServerData.LoginID, border.ID, () => isWaiting = false, OnAnswered));
        }

        server.UpdateParty();

        void OnAnswered(ErrorCode result)
        {
            isWaiting = false;
            if (result != ErrorCode.EC_OK && onRefused != null)
                onRefused(result);
            else
                Tell.Succeeded(result);
        }

        IEnumerator Await(Action send)
        {
            isWaiting = true;
            send();
            while (isWaiting)
                yield return null;
        }
    }
}
