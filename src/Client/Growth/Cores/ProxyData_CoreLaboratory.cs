namespace Kiv.Client.Growth;

public sealed class ProxyData_CoreLaboratory : ProxyData
{
    public const int COUNT_NEW_TAGS = 3;

    public readonly StringField UpgradedCoreCountText = new();
    public readonly ToggleGroupField CoreGradeToggle = new();
    public readonly ItemDataListField CoreList = new();
    public readonly BoolField ActiveUnlockLine0To1 = new(), ActiveUnlockLine0To2 = new(), ActiveUnlockLine1To3 = new(), ActiveUnlockLine2To4 = new(),
        ActiveUnlockLine3To4 = new(), ActiveAbilityInfo = new(), ActiveNocore = new();
    public readonly ButtonField ButtonGotoGachaRoom = new(), ButtonShowAbility = new();
    public readonly MiniPopupField AbilityMiniPopup = new();
    [FieldCapacity(COUNT_NEW_TAGS)] public readonly BoolField[] EnableCoreGradeNewTags = Populate<BoolField>(COUNT_NEW_TAGS);
    [FieldCapacity(5)] public readonly StringField[] AbilityTexts = Populate<StringField>(5), AbilityValues = Populate<StringField>(5);
    [FieldCapacity(5)] public readonly CorePageSet[] CorePageSets = Populate<CorePageSet>(5);

    /// <summary>The slots of the head, the west wing, the east wing, the west leg and the east leg.</summary>
    [FieldCapacity(5)] public readonly CoreSlotSet[] CoreSlotSets = Populate<CoreSlotSet>(5);

    public sealed class CorePageSet
    {
        public readonly BoolField ActiveChecked = new(), ActiveAddable = new(), ActiveLocked = new();
        public readonly ButtonField ButtonSelectPage = new();
        public readonly StringField TextPageNumber = new();
    }

    public sealed class CoreSlotSet
    {
        public readonly BoolField ActiveSetRoot = new(), ActiveLockedRoot = new(), ActiveSettableMark = new(), ActiveSelectedRoot = new(),
            ActiveUpgadabbleMark = new();
        public readonly StringField TextUnlockableLevel = new(), TextCoreName = new(), TextCoreLevel = new(), TextCoreCountRatio = new(),
            TextCoreDescAtToolTip = new();

        /// <summary>
        /// <c>ButtonSet</c> belongs to a slot with a core, <c>ButtonUnset</c> to an empty slot that can take the selected core.
        /// </summary>
        public readonly ButtonField ButtonSet = new(), ButtonUnset = new();
        public readonly ButtonField ButtonUpgradeCore = new(), ButtonCoreInfo = new(), ButtonDisassembleCore = new(), ButtonUnsetCore = new(),
            ButtonOpenGrowthPopup = new();
        public readonly MiniPopupField ButtonCloseToolTip = new();
        public readonly SpriteField SpriteCoreImage = new();
        public readonly SliderField SliderCoreCountRatio = new();
    }
}
