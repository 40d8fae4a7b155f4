/*
 * Shows an item, skill, character, pet or core in one of several holders, each with its own view
 * model. UnloadAll empties the holders and clears the marks; a Set method then picks a holder,
 * Show or BringUp loads and activates it, and the returned model is filled. Set methods do not
 * clear the other holders, so without UnloadAll an earlier icon of another kind would stay beside
 * the new one. SetItem is the general entry: it turns a number into texts and picks the Set method
 * by the item's type. Getters attached with AttachGetters replace the default picture loaders and
 * outlast UnloadAll.
 */
using Kiv.Engine.Drawing;
using Kiv.Tables.Characters;
using Kiv.Tables.Economy;
using Kiv.Tables.Items;
using Kiv.Tables.Monster;

namespace Kiv.Client.Widgets;

/// <summary>
/// The icon for all items, skills, characters, pets and cores. Its template is <c>UI/Widgets/Icons/item</c>, and can have any size. Call
/// <see cref="UnloadAll"/> first, and then one of the Set methods. Those return false if there is nothing to show.
/// </summary>
public sealed class ProxyData_GameControl_CommonItem : ProxyData
{
    /// <summary>
    /// A character's grade above 5 is shown as no grade, and an add-on slot above 5 takes the bonus
    /// picture.
    /// </summary>
    private const int HighestGrade = 5, LastAddOnSlot = 5;

    public readonly GameControlHolderField HolderGeneral = new(), HolderCostume = new(), HolderCharacterPiece = new(), HolderCorePiece = new(),
        HolderSkillPiece = new(), HolderSkill = new(), HolderContentsItem = new(), HolderUnlockContentsItem = new(), HolderCharacter = new(),
        HolderEmoticon = new(), HolderPet = new(), HolderCore = new(), HolderMMAccountAddOn = new();
    public readonly BoolField LockActive = new(), LargeLockIconActive = new(), RecievedImageActive = new();
    public readonly StringField LockedReason = new();

    /// <summary>
    /// Null means the default loader of UIResourceWrapper. The choice is made at each use, so
    /// attaching a getter does not change an icon that is already shown.
    /// </summary>
    private Func<int, Sprite?>? _itemSpriteGetter, _skillSlotSpriteGetter, _characterSpriteGetter;
    private Func<EItemGrade, Sprite?>? _gradeBgGetter;

    /// <summary>
    /// Built on first use and then kept. A new holder must be added here too, or UnloadAll and
    /// InactivateAll would pass it by.
    /// </summary>
    private GameControlHolderField[] Holders => field ??=
    [
        HolderGeneral, HolderCostume, HolderCharacterPiece, HolderCorePiece, HolderSkillPiece, HolderSkill, HolderContentsItem,
        HolderUnlockContentsItem, HolderCharacter, HolderEmoticon, HolderPet, HolderCore, HolderMMAccountAddOn,
    ];

    /// <summary>Removes the picture and all marks.</summary>
    /// <returns>This object, so that a Set method can be called on it.</returns>
    public ProxyData_GameControl_CommonItem UnloadAll()
    {
        foreach (var holder in Holders)
            holder.Unload();
        // The marks belong to this object and not to a holder, so unloading the holders would
        // leave them on.
        LockActive.Value = LargeLockIconActive.Value = RecievedImageActive.Value = false;
        return this;
    }

    /// <summary>
    /// Leaves the marks and the lock's text as they are, unlike UnloadAll, which also switches the
    /// marks off.
    /// </summary>
    public void InactivateAll()
    {
        foreach (var holder in Holders)
            holder.Inactivate();
    }

    /// <summary>Replaces the functions that load the pictures. Null keeps the default function.</summary>
    public void AttachGetters(Func<int, Sprite?>? item, Func<EItemGrade, Sprite?>? gradeBg, Func<int, Sprite?>? skillSlot, Func<int, Sprite?>? character)
    {
        // All four are overwritten, so a null also drops a getter attached earlier and brings the
        // default back.
        _itemSpriteGetter = item;
        _gradeBgGetter = gradeBg;
        _skillSlotSpriteGetter = skillSlot;
        _characterSpriteGetter = character;
    }

    public void ClearSpriteGetters() => AttachGetters(null, null, null, null);

    /// <param name="count">For an item that expires, the number of minutes. 0 means that it never expires, and a negative number shows no
    /// time.</param>
    public bool SetItem(int itemId, int count, bool showIconOnly = false)
    {
        // Null texts still go through the choice by type below, so the right holder is used, just
        // without count or time. Bubble pass items take this way too, except the bubble point,
        // whose count matters.
        if (showIconOnly || ItemTable.GetItemType(itemId) == EItemType1.kBubblePass && itemId != (int)EBubblePassIds.kBubblePoint)
            return SetItem(itemId, null, null);
        // Here the count is a quantity: 5 shows as 5, and 0 as an empty text.
        if (!DataTableWrapper.IsExpirableItem(itemId))
            return SetItem(itemId, count == 0 ? "" : $"{count}", null);
        // Here the count is a time, so the count text stays empty. A count of 0 gives the
        // permanent text, -1 gives none, and 90 gives the text for an hour and a half.
        return SetItem(itemId, "", count switch
        {
            0 => I18N.Get("SHOP:WORD_SHELF_LIFE_PERMANENT"),
            < 0 => "",
            _ => DateTimeUtility.LeftTimeToString(TimeSpan.FromMinutes(count)),
        });
    }

    /// <summary>The marks stay until <see cref="UnloadAll"/> is called.</summary>
    public bool SetItem(int itemId, int count, bool showLocked, bool showReceived)
    {
        // Both marks are set before the icon is looked up, so they can be on even when the method
        // returns false.
        LargeLockIconActive.Value |= showLocked;
        RecievedImageActive.Value |= showReceived;
        return SetItem(itemId, count);
    }

    /// <summary>
    /// The costume branch uses expiresOn and drops the count; the other branches do the opposite.
    /// Types not named here get the general icon. Skill tickets pass false, which leaves the lock
    /// as it is.
    /// </summary>
    public bool SetItem(int itemId, string? count, string? expiresOn) => ItemTable.GetItemType(itemId) switch
    {
        EItemType1.kEquip or EItemType1.kProfileBorder or EItemType1.kEmoticon => SetCostumelItem(itemId, expiresOn),
        EItemType1.kSkillTicket => SetGameItem(itemId, false, count),
        EItemType1.kCore => SetCorePiece(itemId, count),
        EItemType1.kSkillPiece => SetSkillPiece(itemId, count),
        EItemType1.kCharacterPiece or EItemType1.kPetPiece => SetCharacterPiece(itemId, count),
        EItemType1.kMMItem => SetMMGeneralItem(itemId, count),
        _ => SetGeneralItem(itemId, count),
    };

    public bool SetGeneralItem(int itemId, string? count) => SetGraded(itemId, GetItemSprite(itemId), count);

    /// <summary>
    /// Equipment of the Monster Mode also shows the letter of its grade, because the chests name their contents by these letters.
    /// </summary>
    public bool SetMMGeneralItem(int itemId, string? count)
    {
        // Loads the sprite with the default loader, so an attached item getter has no effect here.
        if (!SetGraded(itemId, UIResourceWrapper.LoadItemSprite(itemId), count))
            return false;
        // Has to follow SetGraded, which empties the letter while filling the icon. An item
        // without a row in the parts table gets no letter.
        HolderGeneral.GetProxyData<ProxyData_GameControl_CommonItem_General>()!.Grade.Value = MMPartsTable.GetTableRow(itemId)?.Grade.Letter();
        return true;
    }

    /// <summary>
    /// Touches neither the lock nor the grade background. SetGraded calls this and adds both, which
    /// needs an item id.
    /// </summary>
    public bool SetGeneralItem(Sprite? sprite, string? count, int dedicatedCharacterID) => SetCounted(HolderGeneral, sprite, count, dedicatedCharacterID);

    public bool SetSkillPiece(int itemId, string? count) => SetCounted(HolderSkillPiece, GetItemSprite(itemId), count, GetOwner(itemId));

    public bool SetCharacterPiece(int itemId, string? count) => SetCounted(HolderCharacterPiece, GetItemSprite(itemId), count, GetOwner(itemId));

    public bool SetCorePiece(int itemId, string? count) => SetCounted(HolderCorePiece, GetItemSprite(itemId), count, 0);

    public bool SetCostumelItem(int itemId, string? expiresOn)
    {
        // The holder is brought up without looking at the sprite first, so a costume without a
        // picture still shows its background and returns true, unlike the icons that go through
        // Show.
        if (BringUp<ProxyData_GameControl_CommonItem_Costume>(HolderCostume) is not { } icon)
            return false;
        var isBorder = ItemTable.GetItemType(itemId) == EItemType1.kProfileBorder;
        (icon.ActiveAnimated.Value, icon.ActiveItemSprite.Value) = (isBorder, !isBorder);
        // A border is identified by its item id and not by a sprite, so the item getter is not
        // asked for it.
        if (isBorder)
            icon.Animated.Identifier = itemId;
        else
            icon.ItemSprite.Value = GetItemSprite(itemId);
        icon.ActiveExpiresOn.Value = !string.IsNullOrEmpty(expiresOn);
        icon.ExpiresOn.Value = expiresOn;
        icon.GradeBg.Value = GetGradeBg(itemId);
        icon.DedicatedCharacterID.Value = GetOwner(itemId);
        // Without a row in the item table there is no season to show, but the icon is already up
        // and counts as shown.
        if (ItemTable.GetTableRow(itemId) is not { } item)
            return true;
        icon.UseSeasonTextProps(item);
        // Season numbers count from 1; 0 or less leaves the text empty.
        icon.SeasonText.Value = item.SeasonNo >= 1 ? $"{item.SeasonNo}" : "";
        return true;
    }

    /// <summary>
    /// With canShowLockedReason false the lock is not cleared but left in its present state.
    /// </summary>
    public bool SetGameItem(int itemId, bool canShowLockedReason, string? count = null)
    {
        if (canShowLockedReason)
            SetLockedReson(itemId);
        return SetSkill(GetItemSprite(itemId), isSuper: false, count);
    }

    /// <summary>
    /// The getter receives a skill id here and not an item id.
    /// </summary>
    public bool SetSuperSkill(int skillId) => SetSkill((_skillSlotSpriteGetter ?? UIResourceWrapper.LoadSkillSlotSprite)(skillId), isSuper: true, null);

    /// <param name="id">The id of the emoji's row in the table.</param>
    public bool SetEmoticon(int id) =>
        Show<ProxyData_GameControl_CommonItem_Emoticon>(HolderEmoticon, UIResourceWrapper.LoadEmoticonSprite(id), icon => icon.EmoticonSprite) != null;

    public bool SetCore(int coreId) =>
        Show<ProxyData_GameControl_CommonItem_Core>(HolderCore, UIResourceWrapper.LoadCoreSprite(coreId), icon => icon.CoreSprite) != null;

    public bool SetContentsItem(Sprite? sprite) => Show<ProxyData_GameControl_CommonItem_Contents>(HolderContentsItem, sprite, icon => icon.ItemSprite) != null;

    public bool SetUnlockContentsItem(Sprite? sprite) =>
        Show<ProxyData_GameControl_CommonItem_Contents>(HolderUnlockContentsItem, sprite, icon => icon.ItemSprite) != null;

    /// <summary>
    /// The grade serves as the level text. Grade 5 shows as 5, while 6 is passed on as 0, which
    /// hides it. Pets have no such upper limit.
    /// </summary>
    public bool SetCharacter(int characterId, int grade) =>
        SetFigure(HolderCharacter, (_characterSpriteGetter ?? UIResourceWrapper.LoadCharacterSprite)(characterId), grade > HighestGrade ? 0 : grade);

    /// <summary>
    /// The picture's name comes from the character's table row, so an attached character getter is
    /// not used.
    /// </summary>
    public bool SetCharacterSilhouette(int characterId, int grade) => SetFigure(HolderCharacter,
        UIResourceWrapper.LoadCharacterSlotSprite(CharacterTable.GetTableRow(characterId)?.SilhouetteImage), grade > HighestGrade ? 0 : grade);

    public bool SetPet(int petId, int level) => SetFigure(HolderPet, UIResourceWrapper.LoadPetSprite(petId), level);

    public bool SetMMAccountAddOn(int addOnId)
    {
        if (MMAccountAddOnTable.GetTableRow(addOnId) is not { AccountAddOnSlotIndex: var slot })
            return false;
        // The slot is padded to two digits: slot 3 gives a name ending in 03, and slot 6 one
        // ending in bonus.
        var path = "MonsterMode/UI/Commons/PassiveSkill/image/slice/passiveskill_" + (slot <= LastAddOnSlot ? $"{slot:D2}" : "bonus");
        return Show<ProxyData_GameControl_CommonItem_Skill>(HolderMMAccountAddOn, JOVResources.Load<Sprite>(path), icon => icon.ItemSprite) != null;
    }

    /// <summary>Shows the lock only if the player can open it by reaching a level.</summary>
    public void SetLockedReson(int itemId)
    {
        var (isAvailable, condition, level) = ContentsUnlockTable.GetDefault().GetItemAvailabilityInfo(itemId);
        LockActive.Value = !isAvailable && condition == ContentsUnlockTable.EConditionType.kLevel;
        // An item locked by some other condition gets an empty reason and no lock. For an
        // available item the old text stays, behind an inactive lock.
        if (!isAvailable)
            LockedReason.Value = LockActive ? I18N.Format("COMMON:WORD_LEVEL_LIMIT", level) : "";
    }

    /// <summary>
    /// An item without a row has owner 0, the same value that SetCorePiece passes directly.
    /// </summary>
    private static int GetOwner(int itemId) => ItemTable.GetTableRow(itemId)?.GetDedicatedCharacterID() ?? 0;

    private Sprite? GetItemSprite(int itemId) => (_itemSpriteGetter ?? UIResourceWrapper.LoadItemSprite)(itemId);

    /// <summary>
    /// An item without a row gets the background of grade 0.
    /// </summary>
    private Sprite? GetGradeBg(int itemId) => (_gradeBgGetter ?? UIResourceWrapper.LoadItemGradeBg)((EItemGrade)(ItemTable.GetTableRow(itemId)?.Grade ?? 0));

    /// <summary>
    /// The lock is updated before the sprite is checked, so it changes even if there is nothing to
    /// show. The background comes last, because the holder's model can be relied on once
    /// SetGeneralItem has succeeded.
    /// </summary>
    private bool SetGraded(int itemId, Sprite? sprite, string? count)
    {
        SetLockedReson(itemId);
        if (!SetGeneralItem(sprite, count, GetOwner(itemId)))
            return false;
        HolderGeneral.GetProxyData<ProxyData_GameControl_CommonItem_General>()!.GradeBg.Value = GetGradeBg(itemId);
        return true;
    }

    /// <summary>
    /// Serves the general icon and the three kinds of pieces, which share one view model. Count,
    /// grade letter and owner are written every time, so a holder used again does not keep those of
    /// the item before.
    /// </summary>
    private static bool SetCounted(GameControlHolderField holder, Sprite? sprite, string? count, int owner)
    {
        if (Show<ProxyData_GameControl_CommonItem_General>(holder, sprite, icon => icon.ItemSprite) is not { } icon)
            return false;
        (icon.Count.Value, icon.Grade.Value, icon.DedicatedCharacterID.Value) = (count ?? "", "", owner);
        return true;
    }

    /// <summary>
    /// Tickets and super skills share HolderSkill, so the frame flag must be written both ways, or
    /// a ticket could keep the frame of a super skill.
    /// </summary>
    private bool SetSkill(Sprite? sprite, bool isSuper, string? count)
    {
        if (Show<ProxyData_GameControl_CommonItem_Skill>(HolderSkill, sprite, icon => icon.ItemSprite) is not { } icon)
            return false;
        (icon.ActiveSuperSkillFrame.Value, icon.Count.Value) = (isSuper, count ?? "");
        return true;
    }

    /// <summary>
    /// The level is a grade for characters and a level for pets. Below 1 the number is still
    /// written, but its part of the icon is inactive, so a 0 is not seen.
    /// </summary>
    private static bool SetFigure(GameControlHolderField holder, Sprite? sprite, int level)
    {
        if (Show<ProxyData_GameControl_CommonItem_Character>(holder, sprite, icon => icon.ItemSprite) is not { } icon)
            return false;
        (icon.ActiveLevel.Value, icon.LevelText.Value) = (level >= 1, $"{level}");
        return true;
    }

    /// <summary>
    /// The sprite is checked before BringUp, so a missing picture neither loads nor activates the
    /// holder. Callers turn the null into false. The picture function names the sprite field to
    /// fill, since the models have no common one.
    /// </summary>
    private static T? Show<T>(GameControlHolderField holder, Sprite? sprite, Func<T, SpriteField> picture) where T : ProxyData
    {
        if (sprite == null || BringUp<T>(holder) is not { } icon)
            return null;
        picture(icon).Value = sprite;
        return icon;
    }

    /// <summary>
    /// Loading comes first, as the model is fetched from the loaded control. T has to match the
    /// model of the holder's template.
    /// </summary>
    private static T? BringUp<T>(GameControlHolderField holder) where T : ProxyData
    {
        holder.Load();
        holder.Activate();
        return holder.GetProxyData<T>();
    }
}

public static class CommonItemHolderExtension
{
    /// <summary>Returns the item icon in a holder without picture and marks, so that a Set method can be called on it.</summary>
    public static ProxyData_GameControl_CommonItem ClearedIcon(this ProxyData.GameControlHolderField holder) =>
        holder.GetProxyData<ProxyData_GameControl_CommonItem>()!.UnloadAll();

    /// <inheritdoc cref="ClearedIcon(ProxyData.GameControlHolderField)"/>
    public static ProxyData_GameControl_CommonItem ClearedIcon(this JOVGameControlHolder holder)
    {
        // Loads the control itself, because the cast below needs its model. The overload for
        // holder fields does not load, so there the icon must already be in place.
        holder.DefaultLoad();
        return ((ProxyData_GameControl_CommonItem)holder.ControlProxyData!).UnloadAll();
    }
}
