/*
 * Turns a loadout, the rules of the mode and the player's inventory into the values of the quick
 * menu's fields. ShowLoadout draws the character, the pet and the skills, ShowStock the ticket
 * counts, and ShowCores the core pages with the cores of the selected one. ShowLoadout must run
 * before ShowStock, which reads the slot buttons that it has enabled. The methods keep no state,
 * so they can be called again after each change.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Items;
using R3;

namespace Kiv.Client.Rooms;

/// <summary>Draws the buttons of the quick menu.</summary>
internal static class QuickMenuView
{
    public static void ShowLoadout(this ProxyData_QuickMenu menu, StInitData loadout, LoadoutRules rules, bool isSuperSkillLent)
    {
        menu.SelectedCharacter.Value = UIResourceWrapper.LoadCharacterSprite(loadout.CharacterID);
        menu.SelectedCharacterGrade.Value = $"{DataManager.Characters.GetCharacterGrade(loadout.CharacterID)}";

        // A pet that is still in the slot is dropped if the mode has no pets, so its picture and
        // grade disappear too.
        var pet = rules.HasPet ? loadout.PetID : null;
        menu.SelectedPet.Value = pet == null ? null : UIResourceWrapper.LoadPetSprite(pet.Value);
        menu.EnablePetGrade.Value = pet != null;
        menu.SelectedPetGrade.Value = $"{DataManager.Pet.GetPetLevel(pet ?? 0)}";
        // The lock also appears if the player owns no pet, but the button below depends on the
        // rules alone. Such a player can still open the list and look at the pets.
        menu.EnablePetLocked.Value = !rules.HasPet || !DataManager.Pet.CustomData.PetById.Value.Keys.Any(DataManager.Pet.HasPet);
        menu.OpenPetSlot.Enable = rules.HasPet;
        menu.ActiveBanMarkPet.Value = !rules.HasPet;

        // Both the mode and the level must allow the super skill. If either fails, the lock is
        // shown, but the ban mark appears only if the mode is the reason.
        var hasSuperSkill = rules.HasSuperSkill && EUnlockIdForContents.kSuperSkillSlot.IsOpenAt(loadout.Level);
        menu.ShowsSuperSkill.Value = true;
        menu.EnableSuperSkillButton.Value = menu.OpenSuperSkillSlot.Enable = hasSuperSkill;
        menu.EnableSuperskillLocked.Value = !hasSuperSkill;
        menu.ActiveBanMarkSuperSkill.Value = !rules.HasSuperSkill;
        ShowSkill(menu.SelectedSuperSkill, menu.SelectedSuperSkillBanned, loadout.SuperSkill);
        menu.SelectedSuperSkillRotationActive.Value = hasSuperSkill && isSuperSkillLent;
        // Without a usable super skill, ShowSkillLevel isn't called. The level text then keeps its
        // old value and is only hidden.
        menu.SelectedSuperSkillLevelActive.Value = hasSuperSkill && PlayerLabels.ShowSkillLevel(
            loadout.SuperSkill, loadout.SuperSkillLv, isSuperSkillLent, menu.SelectedSuperSkillLevel, menu.SelectedSuperSkillBgSprite);

        // Basic slots depend on the level alone. Bans apply to the single skill and are drawn by
        // ShowSkill, which keeps a banned skill visible but tinted and marked.
        menu.EnableSkill1Button.Value = menu.OpenSkill1Slot.Enable = EUnlockIdForContents.kGameItemSlot1.IsOpenAt(loadout.Level);
        menu.EnableSkill2Button.Value = menu.OpenSkill2Slot.Enable = EUnlockIdForContents.kGameItemSlot2.IsOpenAt(loadout.Level);
        menu.UnlockLevelSkill1.Value = ModeAccess.LimitText(EUnlockIdForContents.kGameItemSlot1.RequiredLevel());
        menu.UnlockLevelSkill2.Value = ModeAccess.LimitText(EUnlockIdForContents.kGameItemSlot2.RequiredLevel());
        ShowSkill(menu.SelectedSkill1, menu.ActiveBanMarkSkill1, loadout.GameItemSlot1);
        ShowSkill(menu.SelectedSkill2, menu.ActiveBanMarkSkill2, loadout.GameItemSlot2);

        void ShowSkill(ProxyData.SpriteField picture, ProxyData.BoolField banMark, int id)
        {
            picture.Value = UIResourceWrapper.LoadSkillSlotSprite(id);
            picture.ColorValue = PlayerLabels.TintOf(rules.IsBanned(id));
            banMark.Value = rules.IsBanned(id);
        }
    }

    /// <summary>
    /// Shows how many tickets the player has for each basic skill, or that the skill is free. If they have neither tickets nor coins, shows
    /// a warning. Locked places show nothing.
    /// </summary>
    public static void ShowStock(
        this ProxyData_QuickMenu menu, StInitData loadout, LoadoutRules rules, Func<int, InventoryData.EGameItemFreePassStatus> getFreePass)
    {
        // A locked slot passes 0, which makes isCounted false below and so clears the count, the
        // free mark and the warning.
        Show(menu.EnableSkill1Button ? loadout.GameItemSlot1 : 0, menu.CountSkill1, menu.EnableHottimeMarkSkill1, menu.HottimeMarkSkill1,
            menu.EnableWarningMaskSkill1);
        Show(menu.EnableSkill2Button ? loadout.GameItemSlot2 : 0, menu.CountSkill2, menu.EnableHottimeMarkSkill2, menu.HottimeMarkSkill2,
            menu.EnableWarningMaskSkill2);

        void Show(int id, ProxyData.StringField count, ProxyData.BoolField isFree, ProxyData.SpriteField freeMark, ProxyData.BoolField warning)
        {
            var isCounted = rules.CountsItems && id > 0 && !rules.IsBanned(id);
            var pass = getFreePass(id);
            var left = DataManager.Inventory.GetSkillCount(id);
            isFree.Value = isCounted && pass != InventoryData.EGameItemFreePassStatus.kNotInFreePass;
            freeMark.Value = UIResourceWrapper.LoadFreePassIcon(pass);
            // With 3 tickets and no free pass this shows "3". A free, banned or uncounted skill
            // gets an empty text.
            count.Value = isCounted && !isFree ? $"{left}" : "";
            count.ColorValue = GraphicConstant.Instance.SkillColor.Of(left);
            warning.Value = isCounted && !isFree && !DataTableWrapper.IsSelectableSkill(id);
        }
    }

    public static void ShowCores(this ProxyData_QuickMenu menu, bool areAllowed)
    {
        const EUnlockIdForContents laboratory = EUnlockIdForContents.kCoreLaboratory;
        var isOpen = areAllowed && laboratory.IsUnlock();
        menu.EnableCoreLocked.Value = !isOpen;
        menu.ActiveBanMarkCores.Value = !areAllowed;
        menu.OpenCorePagePopup.Enable = isOpen;
        // The required level is shown only if the level is the obstacle, not if the mode forbids
        // cores.
        menu.ActiveCoreLockedText.Value = areAllowed && !isOpen;
        menu.CoreLockedText.Value = ModeAccess.LimitText(laboratory.RequiredLevel());

        var pages = DataManager.Inventory.ServerData.CorePages.Value;
        var selected = DataManager.Inventory.ServerData.SelectedCorePage.Value;
        foreach (var (index, page) in menu.CorePageSets.Index())
        {
            // With 3 pages, the sets at 0 to 2 are shown and the rest hidden. The label counts
            // from 1, the index from 0.
            page.ButtonRoot.Value = index < pages.Count;
            page.TextPageNumber.Value = $"{index + 1}";
            page.ActiveChecked.Value = index == selected;
        }
        // Empty places hold 0 and are skipped, so the cores move together: 7, 0, 9 fills the first
        // two sets with 7 and 9. A closed laboratory or a selected page out of range gives an
        // empty list.
        var cores = (isOpen ? pages.ElementAtOrDefault(selected)?.core_slot : null)?.Select(id => (int)id).Where(id => id != 0).ToList() ?? [];
        menu.EnableNoCores.Value = cores.Count == 0;
        // Goes through all sets, not just the cores, so that sets left over from a fuller page
        // receive 0 and are hidden.
        foreach (var (index, slot) in menu.CoreSlotSets.Index())
            ShowCore(slot, cores.ElementAtOrDefault(index));
    }

    private static void ShowCore(ProxyData_QuickMenu.CoreSlotSet slot, int id)
    {
        var (core, item) = (CoreTable.GetTableRow(id), ItemTable.GetTableRow(id));
        slot.EnableCoreImage.Value = slot.EnableCoreImageOnPopup.Value = core != null && item != null;
        if (core == null || item == null)
            return;
        var level = (int)(DataManager.Inventory.ServerData.CoreInventory.Value.Find(owned => owned.core_id == id)?.core_level ?? 0);
        slot.CoreImage.Value = slot.CoreImageOnPopup.Value = UIResourceWrapper.LoadCoreSprite(id);
        slot.AbilityDescription.Value = I18N.Get(item.Desc);
        // Levels count from 1 but the values from 0, so level 3 reads index 2. A core that isn't
        // in the inventory has level 0 and is shown with the value of level 1.
        slot.AbilityValue.Value = $"{core.AbilityValue.ElementAtOrDefault(Math.Max(0, level - 1))}%";
    }
}
