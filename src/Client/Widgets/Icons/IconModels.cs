/*
 * Declares the view models of the inventory, shop, profile, character, skill and core icons. Two
 * of them derive values themselves: the inventory icon turns Level and Grade into a text and a
 * background through change events, and the core icon's SetCoreCount sets the text, the slider and
 * the count's flag together. Elsewhere a picture or text and the flag that shows it are
 * independent fields, so code that fills an icon has to set both.
 */
using Kiv.Tables.Items;

namespace Kiv.Client.Widgets;

public sealed class ProxyData_GameControl_InventoryItemIcon : ProxyData_SeasonIcon
{
    public readonly ButtonField Button = new();
    public readonly SpriteField IconImage = new(), GradeColoredBg = new();
    public readonly BoolField ShowExpired = new(), ShowRemainingTime = new(), ShowEquipped = new(), ShowNewTag = new(), ShowEvolution = new();
    public readonly StringField RemainingTimeText = new(), LevelText = new(), GradeText = new();
    /// <summary>
    /// Set these instead of LevelText and GradeColoredBg, which the handlers in the constructor
    /// overwrite at the next change. GradeText is not derived from Grade and needs its own value.
    /// </summary>
    public readonly ProxyField<int> Grade = new(), Level = new();

    public ProxyData_GameControl_InventoryItemIcon()
    {
        // A level of 0 or less empties the text, so the label never reads as level 0.
        Level.OnChangedEvent = level => LevelText.Value = level < 1 ? "" : I18N.Format("COMMON:WORD_LV", level);
        Grade.OnChangedEvent = grade => GradeColoredBg.Value = UIResourceWrapper.LoadItemGradeBg((EItemGrade)grade);
    }
}

public sealed class ProxyData_GameControl_ShopItemIcon : ProxyData_DedicatedIcon
{
    /// <summary>
    /// Ordinary items and emoticons have separate images with separate flags, so changing from one
    /// kind to the other means setting both flags.
    /// </summary>
    public readonly AnimatedImageField ItemIconImage = new(), EmoticonIconImage = new();
    public readonly SpriteField SymbolImage = new(), FrameImage = new();
    public readonly StringField ItemName = new(), OwnedText = new(), LevelLimitedText = new(), InsufficientSlotText = new(), SaleText = new();
    public readonly ButtonField PreviewBtn = new();
    public readonly BoolField ItemIconActive = new(), EmoticonIconActive = new(), ShowSymbolImage = new(), ShowFrameImage = new(), ItemNameActive = new(),
        ShowOwned = new(), ShowLevelLimited = new(), ShowInsufficientSlot = new(), ShowSaleTag = new(), ButtonBuyActive = new(), ShowItemStatus = new(),
        ShowCheckMark = new(), ShowVipTag = new(), ShowNewTag = new(), DimActivation = new();
}

public sealed class ProxyData_ProfileIcon : ProxyData
{
    public readonly TextureField ProfileImage = new();
    /// <summary>
    /// The frame starts switched on, so code that wants an icon without it must set FrameActivation
    /// to false.
    /// </summary>
    public readonly BoolField FrameActivation = new(true), EnableLoginPlatformMark = new();
    public readonly AnimatedImageField ProfileFrame = new();
    public readonly ButtonField ProfileButton = new();
}

public sealed class ProxyData_CharacterIcon : ProxyData
{
    public readonly SpriteField PieceSprite = new();
}

public sealed class ProxyData_SkillIcon : ProxyData
{
    public readonly ButtonField ItemButton = new();
    public readonly SpriteField SuperSkillBackFrameSprite = new(), ItemSprite = new(), ArmedSprite = new(), SelectedSprite = new(), DimSprite = new(),
        WarningMaskSprite = new(), LevelBgSprite = new();
    public readonly StringField CountString = new(), LevelString = new(), PieceCountString = new();
    public readonly SliderField PieceSlider = new();
    /// <summary>
    /// The button and each sprite, text and slider above have a flag here, named like the field
    /// with Active at the end. NewMarkActive has no value field beside it.
    /// </summary>
    public readonly BoolField ItemButtonActive = new(), SuperSkillBackFrameSpriteActive = new(), ItemSpriteActive = new(), ArmedSpriteActive = new(),
        SelectedSpriteActive = new(), DimSpriteActive = new(), WarningMaskSpriteActive = new(), CountStringActive = new(), LevelBgSpriteActive = new(),
        LevelStringActive = new(), PieceCountStringActive = new(), PieceSliderActive = new(), NewMarkActive = new();
}

public sealed class ProxyData_CoreIcon : ProxyData
{
    public const string CORE_COUNT_KEY_MAX = "<color=#FFDE56FF>{0}</color>";
    /// <summary>
    /// Built from the shorter format, so the owned count has the same colour with and without a
    /// maximum after it.
    /// </summary>
    public const string CORE_COUNT_KEY = CORE_COUNT_KEY_MAX + " / {1}";

    public readonly SpriteField CoreImage = new();
    public readonly BoolField EnableCoreCount = new(), EnableCoreCountSlider = new();
    public readonly StringField CoreCount = new();
    public readonly SliderField CoreCountSlider = new();

    /// <summary>
    /// The slider takes a share from 0 to 1: 3 of 10 gives 0.3, and 12 of 10 is cut to 1 although
    /// the text still says 12 / 10. Without the cast to float, 3 / 10 would be an integer division
    /// and give 0. A maximum of 0 gives an empty slider instead of a division by zero.
    /// </summary>
    public void SetCoreCount(int owned, int maximum) =>
        Show(string.Format(CORE_COUNT_KEY, owned, maximum), maximum == 0 ? 0 : Math.Clamp((float)owned / maximum, 0, 1));

    /// <summary>Shows the count of a core that is at its highest level.</summary>
    public void SetCoreCount(int owned) => Show(string.Format(CORE_COUNT_KEY_MAX, owned), 1);

    /// <summary>
    /// Both overloads end here, so the text and the slider cannot disagree. EnableCoreCountSlider
    /// stays as the caller has set it.
    /// </summary>
    private void Show(string count, float share)
    {
        EnableCoreCount.Value = true;
        CoreCount.Value = count;
        CoreCountSlider.Value = share;
    }
}
