/*
 * Describes a skill for lists, details and slots, and draws it. DetailSkillItemData stores only
 * the id, the kind and what the list knows, such as the selection; level, pieces and locks are
 * looked up in the inventory at each read. SkillFace draws the icon and its marks, and
 * DetailSkillItem adds the name, the piece gauge and the list's own marks around it. Super skills
 * and basic skills differ throughout: super ones have levels, pieces and rotation, while basic
 * ones show a count and unlock through the content table.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Tables.Characters;
using Kiv.Tables.Economy;
using Kiv.Tables.Skills;
using static Kiv.Tables.Economy.ContentsUnlockTable;

namespace Kiv.Client.Growth;

/// <summary>A row for a skill, with the player's level and pieces. The row's id is the skill's id.</summary>
public sealed class DetailSkillItemData : JOVScrollItemData
{
    public DetailSkillItemData(int skillId, bool isSuper) => (ContentsItemId, IsSuper) = (skillId, isSuper);

    public bool IsSuper { get; }
    public bool IsSelected { get; init; }
    public bool IsArmed { get; init; }

    /// <summary>Whether the keyboard focus can start here, because the player can unlock or upgrade the skill.</summary>
    public bool IsNextStep { get; init; }

    public Action<DetailSkillItemData>? OnSelectMsg { get; init; }

    /// <summary>
    /// This and the properties below are computed at each read, so they follow the inventory even
    /// after the row was made. The init properties above keep the values they were given.
    /// </summary>
    public int Count => Inventory.GetSkillCount(ContentsItemId);
    public int PieceId => SkillPopupHelper.PieceOf(ContentsItemId);
    public int SkillLevel => Inventory.GetSkillLevel(ContentsItemId);
    /// <summary>
    /// A skill without a piece entry counts as having 0 pieces.
    /// </summary>
    public int SkillPieceCount => Inventory.GetSkillPieceInfoFromSkillId(ContentsItemId)?.Count ?? 0;
    public bool IsInRotation => IsSuper && Inventory.CheckInRotation(ContentsItemId);
    /// <summary>
    /// A level of 0 is excluded, so a skill the player doesn't have is never at its maximum.
    /// Without a growth row the comparison with null is false.
    /// </summary>
    public bool IsMaxLevel => SkillLevel > 0 && SkillLevel >= Growth?.MaxLevel;
    public bool IsNewMark => !IsSuper && !IsLocked && Inventory.IsNewTag(TagType, ContentsItemId);
    /// <summary>
    /// If there is no set for this kind of skill, the result is null and not true, so the skill
    /// isn't upgradable.
    /// </summary>
    public bool IsUpgradable => Inventory.CustomData.UpgradableSkills.Value.GetValueOrDefault(TagType)?.Contains(ContentsItemId) == true;

    /// <summary>True if the player can't use the skill yet. This isn't the lock that players can set themselves.</summary>
    public bool IsLocked => IsSuper ? SkillLevel == 0 && !IsInRotation : !ContentsUnlockTable.GetDefault().IsUnlock(EContentType.kSkill, ContentsItemId);

    /// <summary>
    /// At the maximum the bar is full and there is no target: 12 pieces give "12/-". Below it,
    /// PieceGauge gives the share and a text such as "4/10". That case is handled here because
    /// PieceGauge alone would show just "12".
    /// </summary>
    public (float Share, string Text) Pieces => IsMaxLevel ? (1, $"{SkillPieceCount}/-")
        : PieceGauge.Of(SkillPieceCount, NeededPieces, isAtTheTop: false);

    /// <summary>The pieces needed for the next level.</summary>
    public int NeededPieces => Growth.GetNextLevelNeedPieceCount(SkillLevel);

    private static InventoryData.Manager Inventory => DataManager.Inventory;
    private ConfigSkillLevelTable.ConfigSkillLevelData? Growth => ConfigSkillLevelTable.GetTableRow(ContentsItemId);
    /// <summary>
    /// Chooses the list for both the new marks and the upgradable skills, which are kept apart by
    /// kind.
    /// </summary>
    private InventoryData.ENewTagType TagType => IsSuper ? InventoryData.ENewTagType.kSuperSkill : InventoryData.ENewTagType.kGameItem;
}

/// <summary>A skill's icon with all its marks. It is used in the list, in the details and in the slots.</summary>
public sealed class SkillFace : Component
{
    public JOVImage ItemSpriteImage = null!, FreePassIcon = null!, LevelBgImage = null!;
    public JOVText CountText = null!, LevelText = null!;
    public SceneObject SuperSkillBackFrame = null!, RotationSkillFrame = null!, Lent = null!, Dim = null!, WarningMask = null!, SkillLockObject = null!;

    /// <param name="isSlot">A slot doesn't show the level 0. A slot can contain a lent skill that isn't lent any more.</param>
    public void Show(DetailSkillItemData skill, bool isSlot = false)
    {
        var id = skill.ContentsItemId;
        // The shown level has its own IsInRotation, which drives the Lent mark. The frame uses the
        // row's IsInRotation instead, so the two can differ.
        var (level, isBasic) = (DataManager.Inventory.GetShownSkillLevel(id), !skill.IsSuper);
        // An id of 0 or less is an empty slot and gets no picture.
        ItemSpriteImage.Sprite = id > 0 ? UIResourceWrapper.LoadSkillSlotSprite(id) : null;
        SuperSkillBackFrame.ActiveSelf = skill.IsSuper;
        (RotationSkillFrame.ActiveSelf, Lent.ActiveSelf, Dim.ActiveSelf) = (skill.IsInRotation, level.IsInRotation, skill.IsLocked);
        // Marks a basic skill that the player has unlocked but that can't be selected at present.
        // A locked one is dimmed instead.
        WarningMask.ActiveSelf = isBasic && !skill.IsLocked && !DataTableWrapper.IsSelectableSkill(id);
        SkillLockObject.ActiveSelf = SkillLockWrapper.GetSkillLock(id);
        FreePassIcon.Sprite = isBasic ? UIResourceWrapper.LoadFreePassIcon(DataManager.Inventory.CheckInFreePass(id)) : null;
        CountText.Text = isBasic ? $"{skill.Count}" : "";
        CountText.Color = GraphicConstant.Instance.SkillColor.Of(skill.Count);
        UIResourceWrapper.GetSkillLevelDispAndLoadBgSprite(id, level.Level, level.IsInRotation, out var text, out var ground);
        // Level 0 has no background, even where its text is shown.
        LevelBgImage.Object.ActiveSelf = skill.IsSuper && level.Level > 0;
        LevelBgImage.Sprite = ground;
        // A super skill at level 0 shows its text in a list but nothing in a slot. Basic skills
        // show no level text.
        LevelText.Text = skill.IsSuper && (level.Level > 0 || !isSlot) ? text : "";
    }
}

public sealed class DetailSkillItem : JOVScrollItem<DetailSkillItemData>
{
    public JOVButton ItemButton = null!;
    public SkillFace Face = null!;
    public JOVSlider PieceSlider = null!;
    public JOVText PieceCountText = null!, Name = null!;
    public SceneObject Armed = null!, Selected = null!, NewMark = null!, AcquirableFx = null!, UpgradableFx = null!;

    public override void Init() => ItemButton.Clicked += () => Data.OnSelectMsg?.Invoke(Data);

    protected override void Show(DetailSkillItemData skill)
    {
        // Must run before the Lent line below, which only narrows what Face.Show has set.
        Face.Show(skill);
        ItemButton.IsDefault = skill.IsNextStep;
        Name.Text = I18N.Get(DataTableWrapper.GetSkill(skill.ContentsItemId)!.Name);
        Armed.ActiveSelf = skill.IsArmed;
        Selected.ActiveSelf = skill.IsSelected;
        NewMark.ActiveSelf = skill.IsNewMark;
        // An upgradable skill lights one of two effects: level 0 means that it can be acquired, a
        // higher level that it can be upgraded.
        AcquirableFx.ActiveSelf = skill.IsUpgradable && skill.SkillLevel == 0;
        UpgradableFx.ActiveSelf = skill.IsUpgradable && skill.SkillLevel > 0;
        // Hides the lent mark on a skill that can be acquired or upgraded. The &= can only switch
        // it off, never on.
        Face.Lent.ActiveSelf &= !skill.IsUpgradable;
        // Basic skills have no piece gauge, so the bar is hidden for them.
        PieceSlider.Object.ActiveSelf = skill.IsSuper;
        (PieceSlider.Value, PieceCountText.Text) = skill.Pieces;
    }
}
