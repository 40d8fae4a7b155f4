/*
 * Holds the fields through which the character change screen drives its view: the stage writes
 * values and button actions into them, and the view's widgets follow. Repeated parts of the screen
 * are arrays of small field sets, sized by a fixed number or by an enum. The classes contain no
 * logic, so the rules for which fields go together lie in the stage's methods.
 */
using static Kiv.Tables.Items.ItemTableEnums.ItemType3;

namespace Kiv.Client.Growth;

/// <summary>
/// The BubbleStat, PowerStat and SpeedStat gauges that the status tab fills are inherited.
/// </summary>
public sealed class ProxyData_ChangeCharacter : ProxyData_CharacterStats
{
    public readonly BoolField ActiveCharacterInfo = new(), ActiveWearInfo = new(), ActiveCostume = new(), ActiveDecoration = new(), ActiveAutoEmoji = new(),
        ActiveBalloon = new(), ActiveCharacterNotAvailableAnnouncement = new(), ActiveCharacterGradeIcons = new(), ActiveCharacterLockIcon = new(),
        ActiveUpgradeFx = new(), ActiveRegionMenu = new(), ActiveInfoGroup = new(), ActivePaintingGroup = new(), ActiveAutoEmojiSlots = new();
    /// <summary>
    /// Has one flag per tab. The attribute and Populate name the same enum and must stay in step.
    /// </summary>
    [FieldIndexer(typeof(StageImplChangeCharacter.EChangeCharacterTabType))]
    public readonly BoolField[] NewTags = Populate<BoolField, StageImplChangeCharacter.EChangeCharacterTabType>();
    public readonly GameControlHolderField PreviewAutoEmojiHolder = new();
    public readonly StringField TotalCostumePoints = new(), CharacterName = new(), CharacterDesc = new(), CharacterPieceAmount = new(),
        UpgradeButtonText = new(), PaintingPriceText = new();
    /// <summary>
    /// QuickCharList is also read back: after grinding, the stage searches its rows to see whether
    /// the selected character is still listed.
    /// </summary>
    public readonly ItemDataListField QuickCharList = new(), DecorateCharacterMenuList = new(), ItemslotList = new(), ColorList = new();
    public readonly ToggleGroupField SubMenuToggleGroup = new();
    public readonly SpriteField CharacterPieceSprite = new(), PaintingPriceTypeImage = new();
    public readonly SliderField CharacterPieceSlider = new();
    public readonly ButtonField GrindButton = new(), UpgradeButton = new(), InformationButton = new(), GoGachaRoomButton = new(), OpenPaintingButton = new(),
        ConfirmPaintingButton = new(), CancelPaintingButton = new();
    public readonly MiniPopupField PaintingPopup = new();
    /// <summary>
    /// The size stands in both the attribute and the Populate call, so change them together. Index
    /// 0 belongs to slot number 1 in the balloon slot table.
    /// </summary>
    [FieldCapacity(5)] public readonly BalloonSlotSet[] BalloonSlots = Populate<BalloonSlotSet>(5);
    /// <summary>
    /// Paired in order with the regions of the emoji tab. The pairing stops at the shorter side, so
    /// a fifth region would get no slot.
    /// </summary>
    [FieldCapacity(4)] public readonly AutoEmojiSlotSet[] AutoEmojiSlots = Populate<AutoEmojiSlotSet>(4);
    /// <summary>
    /// Lights the first stars up to the grade: grade 3 turns on indexes 0, 1 and 2.
    /// </summary>
    [FieldCapacity(5)] public readonly BoolField[] CharacterGradeIcon = Populate<BoolField>(5);
    [FieldCapacity(5)] public readonly StringField[] AccumCostumePointPerGrade = Populate<StringField>(5);
    [FieldIndexer(typeof(EPartsEquipRegion))] public readonly EquipSlot[] ItemSlots = Populate<EquipSlot, EPartsEquipRegion>();

    public sealed class BalloonSlotSet
    {
        /// <summary>
        /// Exactly one of ActivatedGroup, UnavailableGroup and UnlockAvailableGroup is on after
        /// HandleBalloons has run, so a new state must keep them exclusive.
        /// </summary>
        public readonly BoolField BalloonInventoryImageActivation = new(), ActivatedGroup = new(), UnavailableGroup = new(), UnlockAvailableGroup = new(),
            EquipNavigationActivation = new(), ReleaseEffect = new();
        public readonly GameControlHolderField BalloonInventoryImageHolder = new();
        /// <summary>
        /// Empty for an unlocked slot and for one without a table row.
        /// </summary>
        public readonly StringField UnlockConditionLabel = new();
        public readonly ButtonField UnlockButton = new(), SelectButton = new();
    }

    /// <summary>
    /// One emoji slot with its own selection list. ActiveAutoEmojiListPopup and the screen's
    /// ActiveAutoEmojiSlots are switched in opposite directions, so that the list takes the place
    /// of the slots.
    /// </summary>
    public sealed class AutoEmojiSlotSet
    {
        public readonly ButtonField SelectAutoEmojiButton = new(), CloseListButton = new();
        public readonly StringField LabelSelectedAutoEmoji = new(), LabelCostumePoint = new(), GradeLetter = new();
        public readonly BoolField ActiveAutoEmojiListPopup = new(), ActiveCostumePointRoot = new();
        public readonly SpriteField Icon = new(), GradeBg = new();
        public readonly ItemDataListField AutoEmojiItemDataList = new();
        /// <summary>
        /// Gets the same action as CloseListButton, so both ways of closing return to the slots.
        /// </summary>
        public readonly MiniPopupField CloseSlotMiniPopup = new();
    }

    public sealed class EquipSlot
    {
        public readonly BoolField SelectSlotActive = new(), ShowIconHolder = new();
        public readonly ButtonField EmptySlotButton = new();
        public readonly GameControlHolderField IconHolder = new();
    }
}

public sealed class ProxyData_CharacterChangeBackground : ProxyData
{
    public readonly CommonProxySets.CharacterSlotSet CharacterSlot = new();
}
