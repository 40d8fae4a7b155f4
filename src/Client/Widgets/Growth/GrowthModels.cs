/*
 * Holds the view models that the growth popups write their texts, icons, flags and button
 * callbacks to. Each popup class has sets of views in arrays, and popup code picks an element by
 * casting an enum value to int, so the order of the enum members is part of the contract. Before a
 * popup is filled, its code turns EnableRoot off in all sets of views and then on for the one kind
 * that is shown. The field objects are readonly and only their values change, so values from an
 * earlier opening remain until they are overwritten.
 */
namespace Kiv.Client.Widgets;

/// <summary>The common parts of the popups for acquiring and upgrading: pieces, a price and a maximum level.</summary>
public abstract class ProxyData_PricedPopup : ProxyData
{
    /// <summary>
    /// SetPrice writes the same number to all three price texts, so the layout flags alone decide
    /// which of them matters.
    /// </summary>
    public readonly StringField MaxLevelMessage = new(), PriceText = new(), PriceTextDisabled = new(), PriceTextWithInsuffcientFunds = new();
    public readonly SpriteField MoneyIcon = new(), MoneyIconDisabled = new(), MoneyIconWithInsuffcientFunds = new();
    /// <summary>
    /// ShowCost sets these two to opposite values, and only the money counts: too few pieces or a
    /// reached maximum level still give "enough funds".
    /// </summary>
    public readonly BoolField PriceLayoutForDisabledWithEnoughFunds = new(), PriceLayoutForDisabledWithInsuffcientFunds = new();
    public readonly GameControlHolderField PieceHolder = new();
}

public sealed class ProxyData_AcquirementPopup : ProxyData_PricedPopup
{
    /// <summary>
    /// Indexed by the enum of the upgrade popup, so a change to EIcon also moves the elements here
    /// and in the result and grinding popups.
    /// </summary>
    [FieldIndexer(typeof(ProxyData_UpgradePopup.EIcon))]
    public readonly AcquirementViewSet[] AcquirementViewSets = Populate<AcquirementViewSet, ProxyData_UpgradePopup.EIcon>();
    public readonly StringField TitleText = new(), DescText = new();
    /// <summary>
    /// DisabledAcquireButton has a callback only while money is short, to tell the player why. In
    /// other cases ShowCost sets it to null.
    /// </summary>
    public readonly ButtonField AcquireButton = new(), DisabledAcquireButton = new(), CancelButton = new();

    public sealed class AcquirementViewSet
    {
        public readonly BoolField EnableRoot = new();
        public readonly GameControlHolderField Desc = new();
    }
}

public sealed class ProxyData_UpgradePopup : ProxyData_PricedPopup
{
    [FieldIndexer(typeof(EIcon))] public readonly UpgradeViewSet[] UpgradeViewSets = Populate<UpgradeViewSet, EIcon>();
    [FieldIndexer(typeof(EBalloonSlot))]
    public readonly BalloonSet[] PreviousBalloonSlots = Populate<BalloonSet, EBalloonSlot>(), NextBalloonSlots = Populate<BalloonSet, EBalloonSlot>();
    /// <summary>
    /// InitializeUI of the upgrade popup sets this to false, so a popup that shows balloons must
    /// set it after Prepare, or the value is lost.
    /// </summary>
    public readonly BoolField BalloonSlotsActivation = new();
    public readonly ButtonField UpgradeButton = new(), DisabledUpgradeButton = new(), CloseButton = new();

    /// <summary>
    /// The numeric values are array indexes: kSkill is 1 and kCore is 2. EView and EMode have these
    /// two the other way round, so never cast between them.
    /// </summary>
    public enum EIcon { kCharcter, kSkill, kCore, kPet }

    public enum EBalloonSlot { kFirst, kSecond, kThird, kFourth, kFifth }

    public sealed class UpgradeViewSet
    {
        public readonly BoolField EnableRoot = new();
        public readonly GameControlHolderField Current = new(), Next = new();
    }

    public sealed class BalloonSet
    {
        public readonly BoolField AvailableActivation = new(), LockedActivation = new(), EffectActivation = new();
    }
}

public sealed class ProxyData_UpgradeResultPopup : ProxyData
{
    [FieldIndexer(typeof(ProxyData_UpgradePopup.EIcon))]
    public readonly UpgradeResultViewSet[] ResultViewSets = Populate<UpgradeResultViewSet, ProxyData_UpgradePopup.EIcon>();
    [FieldIndexer(typeof(ProxyData_UpgradePopup.EIcon))]
    public readonly UpgradeEffectSet[] EffectSets = Populate<UpgradeEffectSet, ProxyData_UpgradePopup.EIcon>();
    public readonly StringField TitleText = new();
    /// <summary>
    /// Also decides whether the popup may close at all, because CanClosePopup returns this value.
    /// It turns true only at the end of the animation.
    /// </summary>
    public readonly BoolField EnableCloseButton = new();
    public readonly ButtonField SkipButton = new(), CloseButton = new();

    public sealed class UpgradeResultViewSet
    {
        public readonly BoolField EnableRoot = new();
        public readonly GameControlHolderField Desc = new();
    }

    public sealed class UpgradeEffectSet
    {
        /// <summary>
        /// One opening uses a single pair: the Get fields for an acquirement, the Upgrade fields
        /// for an upgrade. Within the pair, the Skip field replaces the other when the player
        /// skips.
        /// </summary>
        public readonly BoolField EnableGet = new(), EnableGetSkip = new(), EnableUpgrade = new(), EnableUpgradeSkip = new();
    }
}

public sealed class ProxyData_GrindingPopup : ProxyData
{
    [FieldIndexer(typeof(ProxyData_UpgradePopup.EIcon))]
    public readonly SourceIconSet[] SourceIconSets = Populate<SourceIconSet, ProxyData_UpgradePopup.EIcon>();
    [FieldIndexer(typeof(ECounter))] public readonly CounterSet[] CounterSets = Populate<CounterSet, ECounter>();
    public readonly SpriteField DustImage = new(), MoneyIcon = new();
    public readonly StringField SourceText = new(), ResultText = new(), PriceText = new(), ShortageText = new();
    public readonly ButtonField ExtractButton = new(), CancelButton = new();
    public readonly InputField CountInput = new();

    /// <summary>
    /// The values index CounterSets. The four steps between the two ends get a text such as "+10",
    /// while kMinmum and kMaximum only get a callback.
    /// </summary>
    public enum ECounter { kMinmum, kDecrease10, kDecrease1, kIncrease1, kIncrease10, kMaximum }

    public sealed class SourceIconSet
    {
        public readonly BoolField EnableRoot = new();
        public readonly GameControlHolderField Icon = new();
    }

    public sealed class CounterSet
    {
        public readonly ButtonField Button = new();
        public readonly StringField CountText = new();
    }
}

public sealed class ProxyData_GrindingResultPopup : ProxyData
{
    public readonly SpriteField DustImage = new();
    public readonly StringField Count = new(), Message = new();
    public readonly ButtonField OkButton = new();
    /// <summary>
    /// False until the animation sends "ShowOkButton". CanClosePopup reads it too.
    /// </summary>
    public readonly BoolField ActiveOkButton = new();
    public readonly AnimatorField RootAnimator = new();
}

public sealed class ProxyData_GrowthInfoPopup : ProxyData
{
    [FieldIndexer(typeof(EView))] public readonly GrowthInfoViewSet[] GrowthInfoViewSets = Populate<GrowthInfoViewSet, EView>();
    public readonly BoolField InfoActive = new(), TopPaddingActive = new();
    public readonly SpriteField InfoIcon = new();
    public readonly StringField InfoString = new();
    public readonly ButtonField OkButton = new();

    /// <summary>
    /// Must keep the same order as GrowthInfoScrollItemData.EMode, because the popup indexes
    /// GrowthInfoViewSets with a value of that enum.
    /// </summary>
    public enum EView { kCharacter, kCore, kSkill, kPetSkill }

    public sealed class GrowthInfoViewSet
    {
        public readonly BoolField EnableRoot = new();
        public readonly ItemDataListField ItemDatas = new();
    }
}
