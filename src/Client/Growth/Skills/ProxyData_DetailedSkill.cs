/*
 * Holds the observable fields through which StageImplDetailedSkill drives its view: it writes
 * texts, sprites and flags here and stores its click handlers in the button fields. Refresh and
 * the methods it calls rewrite most of them whenever the selection or the inventory changes, so a
 * value set from elsewhere lasts only until then. The class itself contains no logic.
 */
namespace Kiv.Client.Growth;

public sealed class ProxyData_DetailedSkill : ProxyData
{
    public readonly ToggleGroupField SkillTypeTabList = new();
    public readonly ItemDataListField SkillList = new();
    public readonly StringField SkillNameString = new(), SkillDescriptionString = new(), SkillTypeString = new(), SelectedSkillMsg01String = new(),
        SelectedSkillMsg02String = new(), SelectedReusedCooltimeString = new(), SelectedSkillPieceCountString = new(), SkillMovieFrameNumberString = new(),
        UpgradeButtonString = new(), UnlockLevelString = new(), GoTrainingRoomLevelString = new(),
        GoTrainingRoomMoneyRewardString = new();
    public readonly SpriteField SkillTypeBackground = new(), GoTrainingRoomRewardItemSprite = new();
    public readonly TextureField SelectedSkillMovieTexture = new();
    public readonly SliderField SelectedSkillPieceSlider = new();
    /// <summary>
    /// Some flags form pairs of which the screen sets at most one to true: the super and normal
    /// groups, the two training buttons, and the lock and unlock buttons.
    /// </summary>
    public readonly BoolField SuperSkillActive = new(), NormalSkillActive = new(), ArmedSpriteActive = new(), UnlockLevelActive = new(),
        UpgradableEffectActive = new(), SelectedSkillMovieTextureActive = new(), GoTrainingRoomButtonActive = new(), GoTrainingRoomButtonMoneyActive = new(),
        GoTrainingRoomLevelActive = new(), LockSkillButtonActive = new(), UnlockSkillButtonActive = new(), SuperSkillNewMarkActive = new(),
        GameItemSlotNewMarkActive = new();
    public readonly ButtonField OnClickGoTrainingRoom = new(), OnClickGoTrainingRoomMoney = new(), OnClickGachaButton = new(), OnClickGrindButton = new(),
        OnClickUpgradeButton = new(), OnClickLevelInfoButton = new(), LockSkillButton = new(), UnlockSkillButton = new();

    /// <summary>The slot of the super skill, then those of the two basic skills.</summary>
    [FieldCapacity(3)] public readonly ArmedSlot[] ArmedSlots = Populate<ArmedSlot>(3);

    /// <summary>
    /// ShowDetails calls this without a null check, so it must be assigned before the first refresh
    /// that finds the skill's row.
    /// </summary>
    public SkillFace SelectedFace = null!;
    /// <summary>
    /// Refresh indexes this with the index of ArmedSlots, so it needs a face for each of the three
    /// slots, in the same order.
    /// </summary>
    public SkillFace[] ArmedFaces = [];

    public sealed class ArmedSlot
    {
        /// <summary>
        /// Refresh keeps IsLocked the opposite of GroupActive.
        /// </summary>
        public readonly BoolField GroupActive = new(), ArrowActive = new(), IsLocked = new();
        public readonly ButtonField Button = new(), LockButton = new();
        public readonly StringField UnlockLevel = new();
    }
}
