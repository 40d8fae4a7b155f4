/*
 * Declares the view models that describe a character, skill, core or pet in the growth popups,
 * along with the piece count of an upgrade. The description models only hold fields that other
 * code fills, such as CharacterPopupHelper for characters. ProxyData_PieceInfo also computes: Set
 * chooses the picture and the needed count, then lets SetInsufficient work out the difference, its
 * wording and its color.
 */
using Kiv.Engine.Drawing;

namespace Kiv.Client.Widgets;

public sealed class ProxyData_CharacterDescription : ProxyData
{
    public readonly SpriteField CharacterSprite = new(), CharacterPieceSprite = new();
    public readonly BoolField CharacterGradeActive = new(), CharacterPieceSliderActive = new();
    public readonly JOVRectTransformField CharacterGradeRect = new();
    public readonly StringField CharacterGradeString = new(), CharacterPieceAmount = new(), CharacterNameString = new();
    public readonly SliderField CharacterPieceSlider = new();
    [FieldIndexer(typeof(EStateIndex))]
    public readonly Stat[] BubbleStat = Populate<Stat, EStateIndex>(), PowerStat = Populate<Stat, EStateIndex>(), SpeedStat = Populate<Stat, EStateIndex>();

    /// <summary>
    /// Sets the length of the three stat gauges to 8 cells. Each row of steps given to
    /// CharacterPopupHelper.SetGauges must cover them all.
    /// </summary>
    public enum EStateIndex { kIndex1, kIndex2, kIndex3, kIndex4, kIndex5, kIndex6, kIndex7, kIndex8 }

    /// <summary>One step of a gauge. The three pictures mean: already reached, reachable later, and added by the next grade.</summary>
    public class Stat
    {
        public readonly BoolField BaseActive = new(), MaxActive = new(), AddActive = new();
    }
}

/// <summary>
/// Each text has its own switch, so a line that a skill doesn't use can be hidden instead of left
/// blank.
/// </summary>
public sealed class ProxyData_SkillDescription : ProxyData
{
    public readonly GameControlHolderField Icon = new();
    public readonly StringField SkillNameString = new(), SkillMsg01String = new(), SkillMsg02String = new(), SkillDescString = new(), CooltimeString = new();
    public readonly BoolField SkillNameActive = new(), SkillMsg01StringActive = new(), SkillMsg02StringActive = new(), SkillDescStringActive = new(),
        CooltimeStringActive = new();
}

public sealed class ProxyData_CoreDescription : ProxyData
{
    public readonly GameControlHolderField Icon = new();
    public readonly StringField CoreLevel = new(), CoreName = new(), CoreDesc = new();
}

public sealed class ProxyData_PetDescription : ProxyData
{
    /// <summary>
    /// Length and declared capacity of SkillGroups, so the valid indexes are 0 to 2.
    /// </summary>
    public const int MAX_SKILL_COUNT = 3;

    public readonly GameControlHolderField PetIconHolder = new();
    public readonly BoolField PieceSliderBool = new();
    public readonly SpriteField PieceSprite = new();
    public readonly SliderField PieceSlider = new();
    public readonly StringField PieceCountString = new(), NameString = new();
    [FieldCapacity(MAX_SKILL_COUNT)] public readonly SkillGroup[] SkillGroups = Populate<SkillGroup>(MAX_SKILL_COUNT);

    /// <summary>
    /// One skill of the pet. Available, absent and locked are separate flags, and the code that
    /// fills the group has to keep them consistent.
    /// </summary>
    public sealed class SkillGroup
    {
        public readonly SpriteField IconSprite = new();
        public readonly StringField NameString = new(), ProbabilityString = new(), LimitLevelString = new();
        public readonly BoolField SkillInfoBool = new(), NoSkillBool = new(), SkillLockedBool = new();
    }
}

/// <summary>The number of pieces that an upgrade needs, and how many are missing or left over.</summary>
public sealed class ProxyData_PieceInfo : ProxyData
{
    private static readonly Color Enough = new(0.45f, 0.73f, 0.02f), NotEnough = new(1, 0.32f, 0.32f);

    [FieldIndexer(typeof(ProxyData_UpgradePopup.EIcon))] public readonly PieceSet[] PieceSets = Populate<PieceSet, ProxyData_UpgradePopup.EIcon>();
    public readonly StringField NeededCount = new(), InsufficientCount = new();
    public readonly BoolField InsufficientIconActive = new();

    /// <summary>
    /// Takes the needed count before the current one, while SetInsufficient takes them the other
    /// way round. Both are ints, so the compiler doesn't notice a swap.
    /// </summary>
    public void Set(ProxyData_UpgradePopup.EIcon kind, Sprite? pieceImage, int neededCount, int currentCount)
    {
        // Leaves only the root of this kind on, so a model that is reused for another kind doesn't
        // keep showing the earlier picture.
        foreach (var (index, set) in PieceSets.Index())
            set.EnableRoot.Value = index == (int)kind;
        PieceSets[(int)kind].PieceImage.Value = pieceImage;
        NeededCount.Value = I18N.Format("COMMON:WORD_PIECE_USE", neededCount);
        SetInsufficient(currentCount, neededCount);
    }

    /// <summary>
    /// Can be called alone when only the player's count changes. It leaves the picture and
    /// NeededCount untouched.
    /// </summary>
    public void SetInsufficient(int currentCount, int neededCount)
    {
        // Having exactly enough isn't short. With 30 needed, 12 pieces give "not enough" with 18,
        // 35 give "excess" with 5, and 30 give "excess" with 0.
        var isShort = InsufficientIconActive.Value = currentCount < neededCount;
        // The text key carries the direction of the difference, so the number is passed without a
        // sign.
        InsufficientCount.Value =
            I18N.Format(isShort ? "COMMON:WORD_PIECE_NOT_ENOUGH" : "COMMON:WORD_PIECE_EXCESS", Math.Abs(currentCount - neededCount));
        InsufficientCount.ColorValue = isShort ? NotEnough : Enough;
    }

    public sealed class PieceSet
    {
        public readonly BoolField EnableRoot = new();
        public readonly SpriteField PieceImage = new();
    }
}
