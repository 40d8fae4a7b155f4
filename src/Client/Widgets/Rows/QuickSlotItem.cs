/*
 * Draws a selectable skill and keeps its picture and selection up to date while it is on screen.
 * Show copies the whole record once, then attaches the row to the record's SlotSprite and
 * IsSelected, so that a screen can change these two without another refresh. The other values
 * reach the widgets only through Show. Since rows are reused, a row remembers the record it
 * follows and detaches from it before it follows the next, or when it is destroyed.
 */
using Kiv.Engine.Drawing;
using Kiv.Engine.Templates;

namespace Kiv.Client.Widgets;

/// <summary>One skill in a list from which the player selects. Screens call <see cref="Clear"/> before they fill a record again.</summary>
public sealed class QuickSlotItemData : JOVScrollItemData
{
    public readonly ProxyData.SpriteField SlotSprite = new();
    public readonly ProxyData.BoolField IsSelected = new(), IsDisabled = new();

    /// <summary>
    /// The mode decides which extras ShowMode draws, such as the count, the rotation frame and the
    /// marks. Clicking and selecting don't depend on it.
    /// </summary>
    public enum EQuickSlotMode { kNormal, kNoDisplayDescription, kNoDisplayItemCount, kHotTime, kProhibit }

    public InventoryData.ESimpleSkillType SkillType { get; set; }
    public EQuickSlotMode SlotModeType { get; set; }
    public InventoryData.EGameItemFreePassStatus FreePassStatus { get; set; }
    public Action<QuickSlotItemData>? OnSelectMsg { get; set; }

    /// <summary>Receives the id of the skill.</summary>
    public Action<int>? OpenTooltip { get; set; }
    public Action? CloseTooltip { get; set; }
    public int UnlockLv { get; set; }
    public int Count { get; set; }
    public bool IsLocked { get; set; }
    public bool IsBanned { get; set; }

    /// <summary>Whether a selected skill gets a tick in addition to its frame.</summary>
    public bool NeedCheckImage { get; set; }
    public bool SkillLevelActive { get; set; }
    public string SkillLevelDispStr { get; set; } = "";
    public Sprite? SkillLevelBgSprite { get; set; }

    /// <summary>Resets most values. Those of the three fields, the free pass, the skill level and the ban stay.</summary>
    public void Clear()
    {
        SkillType = InventoryData.ESimpleSkillType.kSuperSkill;
        SlotModeType = EQuickSlotMode.kNormal;
        // Cuts off a row that still follows this record, so that refilling the fields doesn't
        // redraw it. The next Show attaches a row again.
        SlotSprite.OnChangedEvent = null;
        IsSelected.OnChangedEvent = IsDisabled.OnChangedEvent = null;
        (OnSelectMsg, OpenTooltip, CloseTooltip) = (null, null, null);
        IsLocked = false;
        NeedCheckImage = false;
        UnlockLv = 0;
        Count = 0;
    }
}

public sealed class QuickSlotItem : JOVScrollItem<QuickSlotItemData>
{
    /// <summary>
    /// The record whose fields call this row. It is kept apart from Data so that the earlier record
    /// can still be found when Show receives a new one.
    /// </summary>
    private QuickSlotItemData? _followed;

    public JOVButtonEx ItemButton = null!;
    public JOVText CountText = null!, SkillLevelText = null!;
    public JOVImage ItemSpriteImage = null!, HotTime = null!, SkillLevelBgImage = null!;
    public SceneObject SuperSkillBackFrame = null!, RotationSkillFrame = null!, SelectedSpriteImage = null!, SelectedCheckImage = null!, Dim = null!,
        WarningMaskSpriteImage = null!, ProhibitMark = null!;

    [Authored]
    public Color DisableColor = Color.White;

    public override void Init()
    {
        ItemButton.Clicked += () => Data.OnSelectMsg.SafeInvoke(Data);
        // Holding opens the tooltip and releasing closes it. Both read Data at that moment, so
        // they act on the record shown then.
        ItemButton.OnPointerHoldHandler = () => Data.OpenTooltip?.Invoke(Data.ContentsItemId);
        ItemButton.OnPointerReleaseHandler = () => Data.CloseTooltip?.Invoke();
    }

    protected override void Show(QuickSlotItemData data)
    {
        ShowMode(data);
        ShowSprite(data.SlotSprite.Value);
        ShowSelection(data.IsSelected);
        SkillLevelBgImage.Object.ActiveSelf = data.SkillLevelActive;
        SkillLevelBgImage.Sprite = data.SkillLevelBgSprite;
        SkillLevelText.Text = data.SkillLevelDispStr;
        ItemButton.Interactable = !data.IsDisabled;
        ItemSpriteImage.Color = data.IsDisabled ? DisableColor : Color.White;
        // Must come before _followed is overwritten. Otherwise the earlier record would go on
        // changing this row.
        Unfollow();
        _followed = data;
        // Assigned and not added, so a record updates one row at a time: the last one that showed
        // it.
        data.SlotSprite.OnChangedEvent = ShowSprite;
        // A disabled skill is drawn with its present selection but doesn't follow later changes.
        // IsDisabled itself is read only in Show.
        data.IsSelected.OnChangedEvent = data.IsDisabled ? null : ShowSelection;
    }

    protected override void OnDestroy() => Unfollow();

    /// <summary>
    /// Removes only this row's own handlers. If another row has taken over the record since then,
    /// that row stays attached.
    /// </summary>
    private void Unfollow()
    {
        _followed?.SlotSprite.OnChangedEvent -= ShowSprite;
        _followed?.IsSelected.OnChangedEvent -= ShowSelection;
    }

    private void ShowMode(QuickSlotItemData data)
    {
        var mode = data.SlotModeType;
        var isSuper = data.SkillType == InventoryData.ESimpleSkillType.kSuperSkill;
        // The modes that draw everything. The rotation frame and the warning mask need one of
        // them.
        var isPlain = mode is QuickSlotItemData.EQuickSlotMode.kNormal or QuickSlotItemData.EQuickSlotMode.kProhibit;
        var isFree = mode == QuickSlotItemData.EQuickSlotMode.kHotTime;
        SuperSkillBackFrame.ActiveSelf = isSuper;
        RotationSkillFrame.ActiveSelf = isPlain && isSuper && DataManager.Match.CheckInRotation(data.ContentsItemId);
        HotTime.Object.ActiveSelf = isFree;
        HotTime.Sprite = UIResourceWrapper.LoadFreePassIcon(data.FreePassStatus);
        // The lock is left undimmed in kNoDisplayDescription only.
        Dim.ActiveSelf = data.IsLocked && mode != QuickSlotItemData.EQuickSlotMode.kNoDisplayDescription;
        ProhibitMark.ActiveSelf = mode == QuickSlotItemData.EQuickSlotMode.kProhibit;
        // Warns of a skill that is unlocked but can't be selected. Super skills are left out, and
        // so are locked ones, which have the dim cover instead.
        WarningMaskSpriteImage.ActiveSelf = isPlain && !isSuper && !data.IsLocked && !DataTableWrapper.IsSelectableSkill(data.ContentsItemId);
        // && binds more tightly than ||: kHotTime shows the count even for a super skill, while
        // kNormal shows it only for other skills. In the two kNoDisplay modes it is hidden.
        CountText.Object.ActiveSelf = isFree || isPlain && !isSuper;
        CountText.Text = $"{data.Count}";
    }

    private void ShowSprite(Sprite? sprite) => ItemSpriteImage.Sprite = sprite;

    private void ShowSelection(bool isSelected)
    {
        SelectedSpriteImage.ActiveSelf = isSelected;
        SelectedCheckImage.ActiveSelf = isSelected && Data.NeedCheckImage;
    }
}
