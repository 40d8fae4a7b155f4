/*
 * Turns a skill piece and a level into the texts, sprites and slider values of a skill view.
 * Callers identify the skill by its piece, and both methods look up the owning skill from that ID.
 * SetSkillDescription fills the texts and then hands the nested icon to SetSkillIcon, which can
 * also be called alone, as the grinding popup does. If no table row is found, a method returns and
 * leaves its view as it was.
 */
using Kiv.Client.Match;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Characters;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Items;
using Kiv.Tables.Skills;

namespace Kiv.Client.Growth;

/// <summary>
/// Fills the controls that describe a super skill. Without a number of pieces they show none.
/// </summary>
public static class SkillPopupHelper
{
    /// <summary>
    /// Gives 0 if the skill has no piece.
    /// </summary>
    public static int PieceOf(int skillId) => ItemTable.Get()!.GetSkillPiece(skillId)?.ID ?? 0;

    /// <param name="hasTag">Puts a coloured tag behind the level.</param>
    /// <param name="isCompared">Highlights the numbers that differ from the previous level.</param>
    public static void SetSkillDescription(ProxyData_SkillDescription view, int pieceId, int? pieceCount, int level, bool hasTag = true,
        bool isCompared = false, bool isDescribed = false)
    {
        if (SkillDescriptionTable.GetTableRow(GrowthPlan.OwnerOf(pieceId, EItemType1.kSkillPiece)) is not { } skill)
            return;
        // A skill that the player doesn't have yet is at level 0, which is raised to 1 here so
        // that the texts show what the first level would bring. The icon below still gets the
        // unchanged level.
        var row = SkillLevelExtension.GetSkillLevelData(skill.ID, Math.Max(level, 1));
        view.SkillNameString.Value = I18N.Get(skill.Name);
        view.SkillDescString.Value = SteeringDevice.Describe(skill);
        view.SkillDescStringActive.Value = isDescribed;
        view.CooltimeString.Value = row.GetSkillLevelExplanation01(isCompared);
        view.SkillMsg01String.Value = row.GetSkillLevelExplanation02(isCompared);
        view.SkillMsg02String.Value = row.GetSkillLevelExplanation03(isCompared);
        view.SkillNameActive.Value = view.CooltimeStringActive.Value = view.SkillMsg01StringActive.Value = view.SkillMsg02StringActive.Value = true;
        SetSkillIcon(view.Icon.GetProxyData<ProxyData_SkillIcon>()!, pieceId, pieceCount, level, hasTag);
    }

    public static void SetSkillIcon(ProxyData_SkillIcon icon, int pieceId, int? pieceCount, int level, bool hasTag = true)
    {
        if (ConfigSkillLevelTable.GetTableRow(GrowthPlan.OwnerOf(pieceId, EItemType1.kSkillPiece)) is not { } row)
            return;
        // A level at or above the maximum counts as the maximum: with a MaxLevel of 10, level 10
        // shows "Max" and level 9 shows "9".
        var (isMax, needed) = (level >= row.MaxLevel, row.GetNextLevelNeedPieceCount(level));
        icon.SuperSkillBackFrameSpriteActive.Value = icon.ItemSpriteActive.Value = icon.LevelStringActive.Value = true;
        icon.ItemSprite.Value = UIResourceWrapper.LoadSkillSlotSprite(row.SkillId);
        icon.LevelBgSpriteActive.Value = hasTag;
        icon.LevelBgSprite.Value = UIResourceWrapper.Load<Sprite>(ConfigSkillLevelExtension.GetSkillLevelBgSprite(isRotation: false, isMax));
        icon.LevelString.Value = isMax ? "Max" : $"{level}";
        // Null and 0 differ here: null hides the count and the slider, while 0 shows them as
        // empty. The two values below are filled in either case, with null counted as 0.
        icon.PieceCountStringActive.Value = icon.PieceSliderActive.Value = pieceCount != null;
        icon.PieceCountString.Value = row.GetPieceCountAndNextString(level, pieceCount ?? 0, needed);
        icon.PieceSlider.Value = ConfigSkillLevelExtension.GetSafeSliderValue(pieceCount ?? 0, needed);
    }
}
