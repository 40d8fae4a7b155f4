using Kiv.Client.Lobby;
using Kiv.Client.Platform;
using Kiv.Client.Tutorials;
using Kiv.Client.Widgets;
using Kiv.Tables;
using Kiv.Tables.Economy;
using Kiv.Tables.Menus;
using Kiv.Tables.Skills;
using static Kiv.Client.Models.InventoryData;
using static Kiv.Tables.Economy.ContentsUnlockTable;

namespace Kiv.Client.Growth;

/// <summary>
/// The screen in which the player chooses the three skills for matches. The player clicks a skill in the list, and then its slot.
/// </summary>
[LobbyScreen(ELobbyScreen.kSkill)]
public sealed partial class StageImplDetailedSkill() : GrowthScreen(UISlotType.kDetailedSkill_Main)
{
    private static readonly EUnlockIdForContents[] SlotFeatures =
        [EUnlockIdForContents.kSuperSkillSlot, EUnlockIdForContents.kGameItemSlot1, EUnlockIdForContents.kGameItemSlot2];

    private ProxyData_DetailedSkill _view = null!;
    private ESimpleSkillType _tab;
    private int _selectedId;
    private float _scrollPosition;

    /// <summary>True if the player has selected the skill. While the screen's own choice is selected, the slots ignore clicks.</summary>
    private bool _isChosenByPlayer;

    /// <summary>True while arrows point at the slots for the skill that the player has selected.</summary>
    private bool _isChoosingSlot;

    private static int[] Armed =>
        Inventory.CustomData.AccountEquippedSkill.Value is var skills ? [skills.SuperSkill, skills.BasicSkill1, skills.BasicSkill2] : [];
    private bool IsSuperTab => _tab == ESimpleSkillType.kSuperSkill;
    private DetailSkillItemData Selected => new(_selectedId, IsSuperTab);

    /// <summary>Explains why no slot takes the selected skill. Null if there is a slot for it.</summary>
    private Action? Refusal =>
        // Without a slot for basic skills, a player may try to put one into the slot of the super skill.
        !IsSuperTab && !SlotFeatures[1].IsUnlock() ? static () => ExplainLock(1)
        : Selected is { IsLocked: true, IsSuper: true } ? static () => Tell.Line("ITEM:DESC_SKILL_PIECE", isModal: false)
        : Selected.IsLocked ? () => PopupImplLockedContent.Instance.ShowContentsLockPopup(EContentType.kSkill, _selectedId)
        : DataTableWrapper.IsSelectableSkill(_selectedId) ? null
        // In the match, each use of a skill that has run out costs coins.
        : static () => Tell.Line("PET:MSG_NOT_ENOUGH_MONEY", isModal: false);

    private IEnumerable<int> ListedIds =>
        DataTableWrapper.GetSkillDescriptionTableData(IsSuperTab ? ESkillClassType.kSuperSkill : ESkillClassType.kNormalSkill).Select(row => row.ID);

    public override void EnterStage() => Inventory.LoadNewTagList(ENewTagType.kGameItem);

    public override void Open(StageContext? context)
    {
        base.Open(context);
        _view = ShowView<ProxyData_DetailedSkill>("COMMON:WORD_SKILL", StageImplEncyclopedia.EPage.kSuperSkill, EMoneyType.kSuperSkillPowder);
        _view.SkillTypeTabList.OnChangedToggleEvent = () => SwitchTab((ESimpleSkillType)Math.Max(_view.SkillTypeTabList.GetSelectedIndex(), 0));
        _view.SkillList.OnScrollPosChanged = (position, _) => _scrollPosition = position;
        BindDetails();
        Watch(Inventory.CustomData.AccountEquippedSkill, Refresh);
        Watch(Inventory.CustomData.Skills, Refresh);
        // Refresh when the player receives coins or pieces in the mailbox, which can open above this screen.
        Watch(Inventory.CustomData.UpgradableSkills, Refresh);
        OnClose(LeaveTab);
        var (kept, request) = (context as DetailedSkillStageContext, context as LobbyRequest);
        var wantsBasic = request?.Command == ELobbyCommandType.kOpenSkillBasicSkill;
        var wanted = request?.Args as SkillCommandArgs;
        SwitchTab(
            kept?.InitSkillTabData ?? (wantsBasic ? ESimpleSkillType.kNormalSkill : ESimpleSkillType.kSuperSkill), kept?.InitSelectIdData ?? wanted?.SkillId);
        if (kept != null)
            _view.SkillList.ScrollPosition(kept.ScrollPosition);
        else if (wanted != null)
            FocusSkillListTo(wanted.SkillId);
        if (!UISceneManager.IsTutorialRunning())
            OfferwallWrapper.RequestContent("enter_skill");
    }

    /// <param name="skillId">The skill to select; null for the one in the slot. If the list doesn't contain it, the first one that the player
    /// has is selected.</param>
    public void SwitchTab(ESimpleSkillType tab, int? skillId = null)
    {
        if (tab != _tab)
            LeaveTab();
        _view.SkillTypeTabList.Choose((int)(_tab = tab));
        VisitTab((int)tab);
        skillId ??= Armed[(int)tab];
        _view.SkillList.Value = [];
        Select(ListedIds.OrderBy(id => (id != skillId, IsMissing(id), id)).FirstOrDefault(), isByPlayer: false);
        _view.SkillList.JumpTo(_selectedId);

        bool IsMissing(int id) => IsSuperTab ? Inventory.GetSkillLevel(id) < 1 : new DetailSkillItemData(id, isSuper: false).IsLocked;
    }

    public void FocusSkillListTo(int skillId)
    {
        if (!ListedIds.Contains(skillId))
            return;
        Select(skillId, isByPlayer: true);
        _view.SkillList.JumpTo(skillId);
    }

    /// <summary>Only the visits to its tabs count.</summary>
    protected override void StartUserBehaviourLoggingAtOpen() { }

    protected override StageContext Remember() => new DetailedSkillStageContext(_tab, _selectedId, _scrollPosition);

    /// <summary>
    /// Removes the marks of the new basic skills, which the player has now seen. Super skills keep theirs while they can be upgraded.
    /// </summary>
    private void LeaveTab()
    {
        if (_tab == ESimpleSkillType.kNormalSkill)
        {
            Inventory.RemoveNewMarkSkill(ENewTagType.kGameItem, [.. ListedIds]);
            Inventory.DeleteNewTagList(ENewTagType.kGameItem);
        }
        (_tab, _selectedId) = (ESimpleSkillType.kSuperSkill, 0);
    }

    private void Select(int skillId, bool isByPlayer)
    {
        if (skillId != _selectedId)
            PlayImages(skillId);
        (_selectedId, _isChosenByPlayer, _isChoosingSlot) = (skillId, isByPlayer, isByPlayer);
        Refresh();
    }

    private void Choose(int skillId)
    {
        Select(skillId, isByPlayer: true);
        LeadOn();
    }

    /// <summary>
    /// Moves the focus to the next step for the selected skill: to the button that unlocks it, to the slot for it, or else to the button that
    /// upgrades it. A lent skill can go into the slot too, but then the player would have to come back to unlock it.
    /// </summary>
    private void LeadOn()
    {
        if (!IsVisible)
            return;
        // A locked slot contains a skill too, but the player can't use it from there.
        var isInUse = SlotFeatures.Zip(Armed).Any(slot => slot.Second == _selectedId && slot.First.IsUnlock());
        var slot = isInUse || Selected is { IsUpgradable: true, SkillLevel: 0 } ? null
            : _view.ArmedSlots.FirstOrDefault(static slot => slot.GroupActive && slot.ArrowActive);
        (slot?.Button ?? (Selected.IsUpgradable ? _view.OnClickUpgradeButton : null))?.LeadOn?.Invoke();
    }

    private void Refresh()
    {
        if (!IsVisible)
            return;
        _view.SkillList.Refill(ListedIds.Select(id => new DetailSkillItemData(id, IsSuperTab)
        {
            IsSelected = id == _selectedId, IsArmed = IsArmed(id), OnSelectMsg = _ => Choose(id),
            IsNextStep = !Selected.IsUpgradable && (id == _selectedId || new DetailSkillItemData(id, IsSuperTab).IsUpgradable),
        }));
        _view.SuperSkillNewMarkActive.Value = Inventory.IsNewTag(ENewTagType.kSuperSkill);
        _view.GameItemSlotNewMarkActive.Value = Inventory.IsNewTag(ENewTagType.kGameItem);
        ShowDetails(Selected);
        foreach (var (index, slot) in _view.ArmedSlots.Index())
        {
            var fits = Fits(index);
            _view.ArmedFaces[index].Show(new DetailSkillItemData(Armed[index], isSuper: index == 0), isSlot: true);
            slot.GroupActive.Value = SlotFeatures[index].IsUnlock();
            slot.IsLocked.Value = !slot.GroupActive;
            slot.UnlockLevel.Value = ModeAccess.LimitText(SlotFeatures[index].RequiredLevel());
            slot.LockButton.Value = () => ExplainLock(index);
            slot.ArrowActive.Value = _isChoosingSlot && fits;
            slot.Button.Value = () => OnClickSlot(index);
            slot.Button.Enable = !_isChoosingSlot || fits;
            slot.Button.Refused = Refusal;
        }
    }

    private static bool IsArmed(int skillId) => Armed.Contains(skillId);

    /// <summary>Whether the selected skill can go into the slot.</summary>
    private bool Fits(int slot) => (slot == 0) == IsSuperTab && !Selected.IsLocked && DataTableWrapper.IsSelectableSkill(_selectedId);

    private static void ExplainLock(int slot) => PopupImplLockedContent.Instance.ContentsLockProcess(SlotFeatures[slot]);

    private void OnClickSlot(int slot)
    {
        if (slot == 0 && SkillLockWrapper.GetSkillLock(_selectedId))
            Tell.Line("SKILL:MSG_UNLOCK_SUPERSKILL_TO_EQUIP");
        else if (!_isChosenByPlayer || !Fits(slot))
            ShowArmed(slot);
        else if (Armed[slot] == _selectedId)
            HideArrows();
        else
            Arm(_selectedId, slot);
    }

    /// <summary>Selects the skill in the slot, as an answer to a press that puts no skill into it.</summary>
    private void ShowArmed(int slot) => SwitchTab(slot == 0 ? ESimpleSkillType.kSuperSkill : ESimpleSkillType.kNormalSkill, Armed[slot]);

    private void HideArrows()
    {
        _isChoosingSlot = false;
        Refresh();
    }

    /// <summary>Puts the skill into the slot. If it is already in another slot, the two slots swap their skills.</summary>
    private void Arm(int skillId, int slot)
    {
        var (skills, selectedId) = (Armed, _selectedId);
        if (Array.IndexOf(skills, skillId) is >= 0 and var other)
            skills[other] = skills[slot];
        skills[slot] = skillId;
        Server.SendCSSCSkillUpdate(new CSSkillUpdate { skills = new() { super_skill = skills[0], skills = { skills[1], skills[2] } } }, reply =>
        {
            if (reply.result == ErrorCode.EC_OK)
            {
                // The player may have selected the next skill before the reply arrived.
                if (_selectedId == selectedId)
                    HideArrows();
                Server.UpdateParty();
                if (skillId == LobbyTutorials.LongArm && IsVisible)
                    LobbyTutorials.TryStart(Lobby, ETutorialType.kGuideArrow);
            }
            else if (reply.result == ErrorCode.EC_SKILL_LOCKED && slot > 0)
            {
                PopupImplLockedContent.Instance.ShowContentsLockPopup(EContentType.kSkill, skillId);
            }
            else
            {
                Succeeded(reply.result, isModal: true);
            }
        });
    }

    private void ChangeSkillLock(bool isLock)
    {
        SkillLockWrapper.SetSkillLock(_selectedId, isLock);
        if (SkillLockWrapper.GetSkillLock(Armed[0]))
            Arm(SkillLockWrapper.OwnedAndUnlocked().First(), 0);
        Refresh();
    }

    public sealed class DetailedSkillStageContext(ESimpleSkillType tab, int skillId, float scrollPosition) : StageContext
    {
        public ESimpleSkillType InitSkillTabData => tab;
        public int InitSelectIdData => skillId;
        public float ScrollPosition => scrollPosition;
    }
}
