/*
 * Fills the flyouts from which the player picks a character, a pet or a skill. OpenQuickSlot
 * closes whatever is open and calls the method for the requested type, which builds one row per
 * choice and marks the current one. Each row carries a callback such as OnSelectedSkill, which
 * checks the choice and sends the request. The skill list is shared by three slots, so PointAt
 * must record which one it belongs to before a row is clicked.
 */
using Kiv.Client.Growth;
using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Tables.Characters;
using Kiv.Tables.Economy;
using Kiv.Tables.Skills;
using R3;
using EContentType = Kiv.Tables.Economy.ContentsUnlockTable.EContentType;
using ERowMode = Kiv.Client.Widgets.QuickSlotItemData.EQuickSlotMode;

namespace Kiv.Client.Rooms;

// The lists of choices.
public partial class QuickSlotsComponent
{
    private void OpenQuickSlot(EQuickSlotType type)
    {
        // Closing comes before the lock check, so a locked player's click still closes an open
        // list, and two lists are never open together.
        CloseQuickSlots();
        if (IsLocked)
            return;
        if (type == EQuickSlotType.kCharacter)
            ShowCharacters();
        else if (type == EQuickSlotType.kPet)
            ShowPets();
        else
            ShowSkills(type);
    }

    /// <summary>
    /// Also runs while the list is open, when a character is added, so it must rebuild the rows
    /// from scratch.
    /// </summary>
    private void ShowCharacters()
    {
        var characters = DataManager.Characters;
        var ids = CharacterTable.Get()!.Rows.Select(row => row.ID).Where(characters.IsInVersionCharacter).Where(characters.IsAvailableCharacter).ToList();
        characters.SortCharacterIdList(ids);
        _characters.Show();
        _menu.CharacterList.ShowAt(ids.Select(id => new FigureChoiceData
        {
            ContentsItemId = id,
            Grade = characters.GetCharacterGrade(id),
            IsSelected = id == Loadout.CharacterID,
            OnSelect = OnSelectedCharacter,
            OpenTooltip = SharedTooltip.OpenCharacterTooltip,
        }), Loadout.CharacterID);
    }

    private void ShowPets()
    {
        var pets = DataManager.Pet;
        // Unlike the characters, pets aren't filtered by ownership. OnSelectedPet ignores a click
        // on one that the player doesn't have.
        var ids = PetTable.Get()!.Rows.Select(row => row.ID).Where(pets.IsInVersionPet).ToList();
        pets.SortPetIdList(ref ids);
        _pets.Show();
        // Without a pet, PetID is null and equals no id, so no row is selected.
        _menu.PetList.ShowAt(ids.Select(id => new PetScrollItemData
        {
            ContentsItemId = id,
            IsSelected = id == Loadout.PetID,
            ButtonClicked = OnSelectedPet,
            CanShowTooltip = true,
        }), Loadout.PetID ?? 0);
    }

    private void ShowSkills(EQuickSlotType slot)
    {
        // Super skills are listed only if they are owned or lent and not locked. Basic skills are
        // listed even if locked, because a click on one leads to the popup about the lock.
        var rows = slot == EQuickSlotType.kSuperSkill
            ? Offered(ESkillClassType.kSuperSkill).Where(id => (DataManager.Inventory.HasSuperSkill(id) || IsLent(id)) && !SkillLockWrapper.GetSkillLock(id))
                .Select(DescribeSuperSkill)
            : Offered(ESkillClassType.kNormalSkill).Select(id => DescribeBasicSkill(id, slot));
        _skills.Show();
        PointAt(slot);
        _menu.SkillList.ShowAt(rows, GetSkillIn(slot), isCentered: false);

        static IEnumerable<int> Offered(ESkillClassType type) => DataTableWrapper.GetSkillDescriptionTableData(type).Select(row => row.ID);
    }

    /// <summary>
    /// Remembers the slot for OnSelectedSkill and moves the tail of the bubble to it. With kNone
    /// all three tails are off.
    /// </summary>
    private void PointAt(EQuickSlotType slot)
    {
        _openSkillSlot = slot;
        _menu.EnableSuperSkillBubbleTail.Value = slot == EQuickSlotType.kSuperSkill;
        _menu.EnableBubbleTailSkill1.Value = slot == EQuickSlotType.kSlot1;
        _menu.EnableBubbleTailSkill2.Value = slot == EQuickSlotType.kSlot2;
    }

    private QuickSlotItemData DescribeSuperSkill(int id)
    {
        var (level, isLent) = InventoryData.StSkillLevel.Of(DataManager.Inventory.GetSkillLevel(id), IsLent(id));
        UIResourceWrapper.GetSkillLevelDispAndLoadBgSprite(id, level, isLent, out var text, out var plate);
        var row = DescribeSkill(id, InventoryData.ESimpleSkillType.kSuperSkill, id == Loadout.SuperSkill);
        row.SkillLevelActive = level > 0;
        row.SkillLevelDispStr = text;
        row.SkillLevelBgSprite = plate;
        row.OpenTooltip = SharedTooltip.OpenSuperSkillTooltip;
        return row;
    }

    private QuickSlotItemData DescribeBasicSkill(int id, EQuickSlotType slot)
    {
        var (unlocks, rules) = (ContentsUnlockTable.GetDefault(), Rules);
        // When slot 1 is being filled, this is true for the skill in slot 2. That row looks
        // selected but is disabled, so the same skill isn't offered for both slots.
        var isInOtherSlot = id == GetSkillIn(slot == EQuickSlotType.kSlot1 ? EQuickSlotType.kSlot2 : EQuickSlotType.kSlot1);
        var row = DescribeSkill(id, InventoryData.ESimpleSkillType.kNormalSkill, isInOtherSlot || id == GetSkillIn(slot));
        row.Count = DataManager.Inventory.GetSkillCount(id);
        row.FreePassStatus = GetFreePass(id);
        row.UnlockLv = unlocks.GetContentUnlockConditionValue(EContentType.kSkill, id);
        row.IsLocked = !unlocks.IsUnlock(EContentType.kSkill, id);
        // Uses |= because DescribeSkill has already disabled banned skills, and a plain assignment
        // would enable them again.
        row.IsDisabled.Value |= isInOtherSlot;
        row.OpenTooltip = skill => SharedTooltip.OpenGameItemTooltip(skill, canShowLockedReason: false);
        // The first match wins: a ban hides everything else, then modes without tickets hide the
        // count, and only then does a free pass matter.
        row.SlotModeType = row.IsBanned ? ERowMode.kProhibit
            : !rules.CountsItems ? ERowMode.kNoDisplayItemCount
            : row.FreePassStatus == InventoryData.EGameItemFreePassStatus.kNotInFreePass ? ERowMode.kNormal : ERowMode.kHotTime;
        return row;
    }

    /// <summary>
    /// The part that super skills and basic skills have in common. DescribeBasicSkill later
    /// replaces SlotModeType, while super skills keep the value set here.
    /// </summary>
    private QuickSlotItemData DescribeSkill(int id, InventoryData.ESimpleSkillType type, bool isSelected)
    {
        var isBanned = Rules.IsBanned(id);
        return new()
        {
            ContentsItemId = id,
            SkillType = type,
            SlotSprite = { Value = UIResourceWrapper.LoadSkillSlotSprite(id) },
            IsSelected = { Value = isSelected },
            IsBanned = isBanned,
            IsDisabled = { Value = isBanned },
            SlotModeType = isBanned ? ERowMode.kProhibit : ERowMode.kNormal,
            OnSelectMsg = OnSelectedSkill,
            CloseTooltip = SharedTooltip.CloseTooltip,
        };
    }
}
