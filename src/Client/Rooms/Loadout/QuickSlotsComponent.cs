/*
 * Connects the loadout buttons of the quick menu to their flyouts and sends the player's choices
 * to the server. Init installs the handlers and subscribes to changes of the characters and of the
 * core page, and OnDestory must undo those subscriptions. A click opens a list, the row's callback
 * checks the choice, and a SelectedMatching method sends it. Refresh redraws the menu from Loadout
 * and Rules when the room's data arrive. Subclasses can override these two properties and the
 * sending methods to use another source and target.
 */
using Kiv.Client.Widgets;
using Kiv.Tables.Characters;
using R3;
using EContentType = Kiv.Tables.Economy.ContentsUnlockTable.EContentType;

namespace Kiv.Client.Rooms;

public enum EQuickSlotType { kNone, kCharacter, kPet, kSuperSkill, kSlot1, kSlot2 }

/// <summary>
/// Lets the player choose the character, the pet, the skills and the core page. A choice is only a request: the menu changes when the
/// server has confirmed it.
/// </summary>
public partial class QuickSlotsComponent : BaseMatchingComponent
{
    private readonly ProxyData_QuickMenu _menu;
    private readonly bool _isScoring;
    private readonly Flyout _characters, _pets, _skills, _cores;
    /// <summary>
    /// The slot that the open skill list fills, or kNone. The rows don't know their slot, so
    /// OnSelectedSkill depends on this field.
    /// </summary>
    private EQuickSlotType _openSkillSlot;

    public QuickSlotsComponent(ProxyData_QuickMenu menu, bool isScoring = false)
    {
        (_menu, _isScoring) = (menu, isScoring);
        _characters = new Flyout(menu.EnableCharacterPopup);
        _pets = new Flyout(menu.EnablePetPopup);
        _skills = new Flyout(menu.EnalbeSkillPopup, () => PointAt(EQuickSlotType.kNone));
        _cores = new Flyout(menu.EnableCorePagePopup);
    }

    /// <summary>
    /// Read anew at each access, so it follows the room. Without an own slot, it is the default
    /// value with zeros and no pet.
    /// </summary>
    protected virtual StInitData Loadout => StInitData.Of(Room.MySlot);
    protected virtual LoadoutRules Rules => LoadoutRules.Of(Room.Mode, _isScoring);

    public override void Init()
    {
        _menu.OpenCharacterSlot.Value = () => OpenQuickSlot(EQuickSlotType.kCharacter);
        _menu.OpenPetSlot.Value = () => OpenQuickSlot(EQuickSlotType.kPet);
        _menu.OpenPetSlot.Refused = static () => Tell.Line("ROOM:MSG_WITHOUT_PETS", 1.5f, isModal: false);
        _menu.OpenSuperSkillSlot.Value = () => OpenQuickSlot(EQuickSlotType.kSuperSkill);
        _menu.OpenSkill1Slot.Value = () => OpenQuickSlot(EQuickSlotType.kSlot1);
        _menu.OpenSkill2Slot.Value = () => OpenQuickSlot(EQuickSlotType.kSlot2);
        _menu.OpenCorePagePopup.Value = OpenCorePagePopup;
        _menu.CharacterMiniPopup.Value = _characters.Hide;
        _menu.PetMiniPopup.Value = _pets.Hide;
        (_menu.SkillMiniPopup.Value, _menu.CoreMiniPopup.Value) = (_skills.Hide, _cores.Hide);
        // Each handler captures the index of its own page, which the server receives as the page
        // number, counted from 0.
        foreach (var (index, page) in _menu.CorePageSets.Index())
            page.ButtonSelectPage.Value = () => Server.SendRequestSelectMainPage((uint)index);
        DataManager.Characters.ServerData.AddCharacter.OnChanged += OnChangedCharacterList;
        DataManager.Inventory.ServerData.SelectedCorePage.OnChanged += UpdateCorePages;
    }

    public override void OnRefresh(MatchDataContainer data) => Refresh();
    public override void UILockEvent() => CloseQuickSlots();

    public override void OnCountDown(MatchData.StMatchCountDown countdown)
    {
        if (IsCommitted(countdown))
            CloseQuickSlots();
    }

    public override void OnDestory()
    {
        CloseQuickSlots();
        // The data manager's events would otherwise keep this component referenced and go on
        // calling it after the room is closed.
        DataManager.Characters.ServerData.AddCharacter.OnChanged -= OnChangedCharacterList;
        DataManager.Inventory.ServerData.SelectedCorePage.OnChanged -= UpdateCorePages;
    }

    private void CloseQuickSlots()
    {
        foreach (var window in new[] { _characters, _pets, _skills, _cores })
            window.Hide();
    }

    protected void Refresh()
    {
        // Must come before ShowStock, which reads from the menu whether the basic slots are open.
        _menu.ShowLoadout(Loadout, Rules, IsLent(Loadout.SuperSkill));
        // Only a mode without super skills has a message here. If the level is too low, the
        // handler is null.
        _menu.OpenSuperSkillSlot.Refused = Rules.HasSuperSkill ? null : static () => Tell.Line("ROOM:MSG_NO_SUPER_SKILLS", 1.5f, isModal: false);
        _menu.ShowStock(Loadout, Rules, GetFreePass);
        _menu.ShowCores(Rules.HasCores);
    }

    protected virtual bool IsLent(int superSkillId) => DataManager.Match.CheckInRotation(superSkillId);

    protected virtual InventoryData.EGameItemFreePassStatus GetFreePass(int skillId) =>
        DataManager.Match.CheckInFreePass(skillId, DataManager.User.ServerData.Level);

    protected virtual void SelectedMatchingCharacter(int id) => Server.SendCSSCMatchChange(new() { character_id = (uint)id }, reply =>
    {
        if (Tell.Succeeded(reply.result, isModal: false))
            SoundClipController.Instance.PlayFXClip($"emo_praise_{CharacterTable.GetTableRow(id)?.Name}");
    });

    /// <summary>
    /// The warning about food comes only after the server has accepted the pet, and only where
    /// tickets count. With 3 food and a consumption of 5 it appears, with 5 it doesn't.
    /// </summary>
    protected virtual void SelectedMatchingPet(int id) => Server.SendCSSCMatchChange(new() { pet_id = id }, reply =>
    {
        if (Tell.Succeeded(reply.result, isModal: false) && Rules.CountsItems && DataManager.Pet.PetFoodCount < DataManager.Pet.GetPetFoodConsumption(id))
            Tell.Line("PET:MSG_NOT_ENOUGH_FOOD_WARNING_ABILITY");
    });

    protected virtual void SelectedMatchingSkills(PbSkill skills, Action<ErrorCode> onResult) =>
        Server.SendCSSCMatchChange(new() { skills = skills }, reply => onResult(reply.result));

    /// <summary>
    /// The page isn't needed, because ShowCores reads the selected page from the inventory itself.
    /// </summary>
    private void UpdateCorePages(int page) => _menu.ShowCores(Rules.HasCores);

    private void OnChangedCharacterList(PbCharacter character)
    {
        if (_characters.IsOpen)
            ShowCharacters();
    }

    private void OpenCorePagePopup()
    {
        CloseQuickSlots();
        if (!IsLocked)
            _cores.Show();
    }

    private void OnSelectedCharacter(int id)
    {
        CloseQuickSlots();
        if (!IsLocked)
            SelectedMatchingCharacter(id);
    }

    private void OnSelectedPet(int id)
    {
        // Returns before the list is closed, so a click on a pet that the player doesn't own
        // leaves the list open.
        if (!DataManager.Pet.HasPet(id))
            return;
        CloseQuickSlots();
        if (!IsLocked && id != Loadout.PetID)
            SelectedMatchingPet(id);
    }

    private void OnSelectedSkill(QuickSlotItemData row)
    {
        // Takes the slot before CloseQuickSlots, because the callback given to the skill flyout
        // resets _openSkillSlot to kNone. The reply handler below also needs the values from the
        // time of the click.
        var (id, slot, old) = (row.ContentsItemId, _openSkillSlot, Loadout);
        var isBasic = slot != EQuickSlotType.kSuperSkill;
        if (isBasic && PopupImplLockedContent.Instance.ContentsLockProcess(EContentType.kSkill, id))
            return;
        // A ban stops both kinds of skill. The check for a selectable skill applies only to basic
        // skills in modes that count tickets. The list stays open in either case.
        if (row.IsBanned || isBasic && Rules.CountsItems && !DataTableWrapper.IsSelectableSkill(id))
            return;
        CloseQuickSlots();
        if (IsLocked || id == GetSkillIn(slot))
            return;
        // The request holds the whole set, so the places that weren't changed are copied from the
        // loadout. With super skill 5 and basic skills 7 and 8, choosing 12 for slot 2 sends 5 and
        // 7, 12.
        var skills = new PbSkill { super_skill = isBasic ? old.SuperSkill : id };
        skills.skills.AddRange([slot == EQuickSlotType.kSlot1 ? id : old.GameItemSlot1, slot == EQuickSlotType.kSlot2 ? id : old.GameItemSlot2]);
        SelectedMatchingSkills(skills, result =>
        {
            // The server can still find a basic skill locked after the local check has passed. The
            // player then gets the popup about the lock instead of a plain refusal.
            if (result == ErrorCode.EC_SKILL_LOCKED && isBasic)
                PopupImplLockedContent.Instance.ShowContentsLockPopup(EContentType.kSkill, id);
            else
                TellRefusal(result, 1);
        });
    }

    /// <summary>
    /// Any type other than kSuperSkill and kSlot1 falls through to slot 2, so pass only the three
    /// skill slots.
    /// </summary>
    private int GetSkillIn(EQuickSlotType slot) =>
        slot == EQuickSlotType.kSuperSkill ? Loadout.SuperSkill : slot == EQuickSlotType.kSlot1 ? Loadout.GameItemSlot1 : Loadout.GameItemSlot2;
}
