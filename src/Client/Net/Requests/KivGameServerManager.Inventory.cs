/*
 * Requests the inventory, equipment, skills and upgrade pieces, and carries the replies over into
 * the models of Inventory, Characters and User. Money, pieces and characters are updated by the
 * request that caused the change. The equipped skills take another way: replies and pushes reach
 * an OnPacketReceived overload, and these share UpdateSkills, which also passes on OnSkillUpdated.
 * Fields that the server may leave out are checked before use, so that a missing value never
 * overwrites a known one. Events come after the models, so listeners can read the new state.
 */
using Kiv.Tables;

namespace Kiv.Client.Net;

// The player's items, equipment and skills, and the pieces that upgrade skills and characters.
public sealed partial class KivGameServerManager
{
    public event Action<List<PbItem>>? OnInventory;
    public event Action<List<PbAddedItem>>? OnInventoryUpdate;

    /// <summary>Passes on the server's time in Unix seconds, which arrives with the boosters.</summary>
    public event Action<uint>? OnUpdateTime;

    /// <summary>Also raised after a refusal, like the event for characters.</summary>
    public event Action<SCItemEquip>? OnEquipItem;
    public event Action<SCCharChange>? OnChangeCharacter;
    public event Action<PbSkill>? OnSkillUpdated;

    /// <summary>
    /// Sets a balance to amount; it doesn't add to it. Experience and kRedVirir are turned away
    /// even if the user model knows them, and so is a type for which GetMoneyByType finds nothing.
    /// These cases only log a warning, so the caller isn't told. The cast needs both enums to use
    /// the same numbers.
    /// </summary>
    public static void UpdateUserMoney(ShopPriceType priceType, long amount)
    {
        if ((EMoneyType)priceType is not (EMoneyType.kExp or EMoneyType.kRedVirir) && DataManager.User.GetMoneyByType((EMoneyType)priceType) != null)
            DataManager.User.UpdateMoney((EMoneyType)priceType, amount);
        else
            Debug.LogWarning($"Unknown money type! {priceType}");
    }

    public IDisposable SendCSSCInventoryList(CSInventoryList request, Action<SCInventoryList>? onReply = null) => Ask(request, onReply, reply =>
    {
        DataManager.Inventory.SetParts(reply.inventory);
        // The expired items are applied on top of the list just set, and the event follows last,
        // so listeners find both changes in the model.
        DataManager.Inventory.UpdateItems(reply.expired_list);
        OnInventory.SafeInvoke(reply.inventory);
    });

    public IDisposable SendCSSCBoosterList(CSBoosterList request, Action<SCBoosterList>? onReply = null) =>
        Ask(request, onReply, reply => HandleCSSCBoosterList(request, reply));

    public IDisposable SendCSSCItemEquip(CSItemEquip request, Action<SCItemEquip>? onReply = null) =>
        Ask(request, onReply, reply => ReplaceCharacter(reply.character), reply => OnEquipItem.SafeInvoke(reply));

    /// <summary>
    /// The reply may come without a character. The slots then go to the character of the request:
    /// if that names 7 and the reply has none, the balloons of character 7 are updated.
    /// </summary>
    public IDisposable SendCSSCBubbleEquip(CSBubbleEquip request, Action<SCBubbleEquip>? onReply = null) => Ask(request, onReply,
        reply => DataManager.Characters.UpdateBalloonSlots(reply.character?.char_id ?? request.char_id, reply.current_bubbles.Select(slot => slot.item_id)));

    public IDisposable SendCSSCBuyBubbleSlot(CSBuyBubbleSlot request, Action<SCBuyBubbleSlot>? onReply = null) => Ask(request, onReply, reply =>
    {
        DataManager.User.UpdateMoney(reply.money_info);
        ReplaceCharacter(reply.character);
    });

    /// <summary>
    /// A reply without char_id confirms the requested character. Reading the missing field directly
    /// would select character 0.
    /// </summary>
    public IDisposable SendCSSCCharChange(CSCharChange request, Action<SCCharChange>? onReply = null) => Ask(request, onReply,
        reply => DataManager.Characters.ServerData.CurrentCharacterID.Value = reply.ShouldSerializechar_id() ? reply.char_id : request.char_id,
        reply => OnChangeCharacter.SafeInvoke(reply));

    public IDisposable SendCSSkillPieceList(CSSkillPieceList request, Action<SCSkillPieceList>? onReply = null) =>
        Ask(request, onReply, reply => HandleCSSCSkillPieceList(request, reply));

    public IDisposable SendCSSkillPiecsGrind(CSSkillPieceGrind request, Action<SCSkillPieceGrind>? onReply = null) => Ask(request, onReply, reply =>
    {
        reply.money_result.ForEach(DataManager.User.UpdateMoney);
        // A missing count keeps the old number of pieces, while a count of 0 that was really sent
        // is stored, because the last piece may have been ground. The reply doesn't repeat the
        // piece, so its id comes from the request.
        if (reply.ShouldSerializepiece_count())
            DataManager.Inventory.SetSkillPieceInfo(request.piece_id, reply.piece_count);
    });

    // Updates the money first, because the "can upgrade" marks depend on the new balance. The upgrade of characters does the same.
    public IDisposable SendCSSkillUpgrade(CSSkillUpgrade request, Action<SCSkillUpgrade>? onReply = null) => Ask(request, onReply, reply =>
    {
        DataManager.User.UpdateMoney(reply.money_result);
        DataManager.Inventory.SetSkillPieceInfo(reply.piece_info);
    });

    public IDisposable SendCSCharacterPieceList(CSCharacterPieceList request, Action<SCCharacterPieceList>? onReply = null) =>
        Ask(request, onReply, reply => HandleCSSCCharacterPieceList(request, reply));

    public IDisposable SendCSCharacterPiecsGrind(CSCharacterPieceGrind request, Action<SCCharacterPieceGrind>? onReply = null) => Ask(request, onReply, reply =>
    {
        reply.money_result.ForEach(DataManager.User.UpdateMoney);
        if (reply.ShouldSerializepiece_count())
            DataManager.Inventory.SetCharacterPieceInfo(request.piece_id, reply.piece_count);
    });

    public IDisposable SendCSCharacterUpgrade(CSCharacterUpgrade request, Action<SCCharacterUpgrade>? onReply = null) => Ask(request, onReply, reply =>
    {
        DataManager.User.UpdateMoney(reply.money_result);
        DataManager.Inventory.SetCharacterPieceInfo(reply.piece_info);
        // An upgrade can also unlock a character. One the player doesn't have yet is announced
        // through AddCharacter, and one already owned is replaced in place. A reply without a
        // character also lands in the else branch, where ReplaceCharacter ignores the null.
        if (reply.character is { } gained && !DataManager.Characters.IsAvailableCharacter(gained.char_id))
            DataManager.Characters.ServerData.AddCharacter.Value = gained;
        else
            ReplaceCharacter(reply.character);
    });

    // OnPacketReceived updates the models.
    public IDisposable SendCSSCSkillShow(CSSkillShow request, Action<SCSkillShow>? onReply = null) => Ask(request, onReply);

    public IDisposable SendCSSCSkillUpdate(CSSkillUpdate request, Action<SCSkillUpdate>? onReply = null) =>
        Ask(request, onReply); // OnPacketReceived updates the models.

    /// <summary>
    /// Has no callback. The answer arrives as sc_reset_expired_skill, and the overload bound to it
    /// stores the skills.
    /// </summary>
    public IDisposable SendCSResetExpiredSkill() => Send(new CSResetExpiredSkill());

    public void HandleCSSCBoosterList(CSBoosterList request, SCBoosterList reply)
    {
        if (reply.result != ErrorCode.EC_OK)
            return;
        // The time is passed on before the boosters are stored, so that observers of the boosters
        // can already count with the new server time.
        if (reply.ShouldSerializenow_ts())
            OnUpdateTime.SafeInvoke(reply.now_ts);
        DataManager.Inventory.ServerData.BoosterInfos.Value = reply.booster_list;
    }

    /// <summary>
    /// Replaces the whole list of pieces, unlike SetSkillPieceInfo, which changes a single one. A
    /// refusal keeps the old list.
    /// </summary>
    public void HandleCSSCSkillPieceList(CSSkillPieceList request, SCSkillPieceList reply)
    {
        if (reply.result == ErrorCode.EC_OK)
            DataManager.Inventory.ServerData.SkillPieceInfos.Value = reply.piece_infos;
    }

    public void HandleCSSCCharacterPieceList(CSCharacterPieceList request, SCCharacterPieceList reply)
    {
        if (reply.result == ErrorCode.EC_OK)
            DataManager.Inventory.ServerData.CharacterPieceInfos.Value = reply.piece_infos;
    }

    [PacketBind(MessageType.sc_inventory_update)]
    private void OnPacketReceived(SCInventoryUpdate message)
    {
        DataManager.Inventory.UpdateItems(message.updates);
        OnInventoryUpdate.SafeInvoke(message.updates);
    }

    /// <summary>
    /// A refusal is turned into null, which UpdateSkills ignores, so the equipped skills stay as
    /// they were.
    /// </summary>
    [PacketBind(MessageType.sc_skill_show)]
    private void OnPacketReceived(SCSkillShow message) => UpdateSkills(message.result == ErrorCode.EC_OK ? message.skills : null);

    [PacketBind(MessageType.sc_skill_update)]
    private void OnPacketReceived(SCSkillUpdate message) => UpdateSkills(message.result == ErrorCode.EC_OK ? message.skills : null);

    [PacketBind(MessageType.sc_reset_expired_skill)]
    private void OnPacketReceived(SCResetExpiredSkill message)
    {
        // Set even if the message has no skills. It comes before UpdateSkills, so that listeners
        // of OnSkillUpdated already see the mark.
        DataManager.Inventory.CustomData.HasNoticeSkillExpired.Value = true;
        UpdateSkills(message.skills);
    }

    /// <summary>
    /// The shared end of the three skill messages. Null means that there is nothing to change:
    /// neither the model nor the event is touched.
    /// </summary>
    private void UpdateSkills(PbSkill? skills)
    {
        if (skills != null)
            Store(DataManager.Inventory.ServerData.EquippedSkill, skills, OnSkillUpdated);
    }

    /// <summary>
    /// Changes the model without raising OnSkillUpdated, which is the difference from UpdateSkills.
    /// </summary>
    private static void SetEquippedSkills(PbSkill? skills)
    {
        if (skills != null)
            DataManager.Inventory.ServerData.EquippedSkill.Value = skills;
    }

    /// <summary>
    /// Accepts null so that callers can hand over an optional field of a reply unchecked. Otherwise
    /// the data is wrapped in a new container, which takes the place of the old one.
    /// </summary>
    private static void ReplaceCharacter(PbCharacter? character)
    {
        if (character != null)
            DataManager.Characters.ReplaceCharacterData(new CharacterDataContainer(character));
    }
}
