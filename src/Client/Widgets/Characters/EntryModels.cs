/*
 * Declares view models whose fields hold what widgets show: a partnership proposal, a player's
 * match equipment, a debuff, a parts specification, a showroom label and a balloon slot effect.
 * They contain no logic, so other code writes the values and assigns the buttons. Repeated
 * elements are arrays that Populate fills when the model is created, sized by an enum or a
 * constant.
 */
namespace Kiv.Client.Widgets;

/// <summary>A proposal of partnership that the player has received.</summary>
public sealed class ProxyData_GameControl_ProposeInfo : ProxyData
{
    public readonly BoolField MessengerImageActive = new(), ShowPlatforType = new();
    /// <summary>
    /// Indexed by the numeric value of Gender, so the caller can switch on one icon and switch off
    /// the others.
    /// </summary>
    [FieldIndexer(typeof(Gender))] public readonly BoolField[] ShowGenderIcon = Populate<BoolField, Gender>();
    public readonly StringField Lv = new(), Nickname = new(), ProposeMessage = new(), ElapsedTime = new();
    public readonly SpriteField ProposeRingImage = new(), PlatformType = new();
    public readonly TextureField ProfileTexture = new();
    public readonly AnimatedImageField ProfileBorder = new();
    public readonly ButtonField OpenProfileButton = new();
}

/// <summary>What one player brought into a match.</summary>
public sealed class ProxyData_GameControl_BattleDetailEntry : ProxyData
{
    /// <summary>
    /// Gives both the array length and the declared capacity of Cores, so the two can't drift
    /// apart.
    /// </summary>
    public const int CORE_COUNT = 5;

    public readonly StringField PlayerNameLabel = new(), AchievementLabel = new(), CharacterStarLabel = new(), PetStarLabel = new(),
        SuperSkillStarLabel = new();
    public readonly SpriteField CharacterIcon = new(), PetIcon = new(), Skill1Icon = new(), Skill2Icon = new(), SuperSkillIcon = new();
    public readonly ButtonField CharacterButton = new(), PetButton = new(), Skill1Button = new(), Skill2Button = new(), SuperSkillButton = new();
    public readonly BoolField HasPet = new(), SuperSkillQuestionMark = new(), SuperSkillLockedMark = new(), BoolDarkerBg = new();
    [FieldCapacity(CORE_COUNT)] public readonly IconButtonPair[] Cores = Populate<IconButtonPair>(CORE_COUNT);

    /// <summary>
    /// The fields of one core. Code that fills fewer than CORE_COUNT cores has to set Active on the
    /// remaining entries too, because the array length is fixed.
    /// </summary>
    public sealed class IconButtonPair
    {
        public readonly BoolField Active = new();
        public readonly SpriteField Icon = new();
        public readonly ButtonField Button = new();
        public readonly StringField GradeLabel = new();
    }
}

public sealed class ProxyData_GameControl_Debuff : ProxyData
{
    public readonly SpriteField Icon = new();
    public readonly StringField TimeLeftLabel = new();
}

/// <summary>
/// A line with a description and a value. ShowValueText is separate from the text, so setting
/// ValueText alone doesn't change it.
/// </summary>
public sealed class ProxyData_GameControl_MMPartsSpecification : ProxyData
{
    public readonly StringField SpecificationText = new(), ValueText = new();
    public readonly BoolField ShowValueText = new();
}

/// <summary>The label of a character in the showroom.</summary>
public sealed class ProxyData_GameControl_ShowRoom_UI : ProxyData
{
    /// <summary>
    /// Length and declared capacity of EnableGrade, whose valid indexes are therefore 0 to 4.
    /// </summary>
    public const int GRADE_COUNT = 5;

    public readonly JOVRectTransformField RootTransform = new();
    public readonly BoolField EnableRoot = new(), EnableBuyCostumeButton = new(), EnableGradeRoot = new();
    public readonly StringField CharacterText = new();
    public readonly ButtonField BuyCotumeButton = new();
    [FieldCapacity(GRADE_COUNT)] public readonly BoolField[] EnableGrade = Populate<BoolField>(GRADE_COUNT);
}

/// <summary>
/// Has no fields of its own; the type itself is all that distinguishes it from other models.
/// </summary>
public sealed class ProxyData_GameControl_BalloonSlotUnlockEffect : ProxyData;
