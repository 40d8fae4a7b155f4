/*
 * Copies character data into the view models of the growth popups: portrait, grade, pieces, stat
 * gauges and balloon slots. SetCharacterStat does most of it and passes the table's stat steps to
 * SetGauges. The methods keep no state, so each call depends only on its arguments and the loaded
 * resources.
 */
using System.Numerics;
using Kiv.Tables.Characters;
using Kiv.Tables.Skills;

namespace Kiv.Client.Widgets;

public static class CharacterPopupHelper
{
    /// <param name="isNextGrade">Whether to show the next grade. The steps that it adds to the gauges then blink.</param>
    public static void SetCharacterStat(ProxyData_CharacterDescription description, CharacterData.CharacterInfo info, CharacterTable.CharacterData row,
        bool isNextGrade)
    {
        description.CharacterSprite.Value = UIResourceWrapper.LoadCharacterSprite(info.Id);
        description.CharacterNameString.Value = I18N.Get(row.DispName);
        // Never shows less than 1. Grade 3 gives 3, or 4 for the next grade, while grade 0 gives 1
        // in both cases.
        description.CharacterGradeString.Value = $"{Math.Max(info.Grade + (isNextGrade ? 1 : 0), 1)}";
        description.CharacterGradeRect.SetValue(ProxyData.JOVRectTransformField.ERectTransformCommand.kScale, new Vector3(isNextGrade ? 1.2f : 1));
        description.CharacterPieceSprite.Value = UIResourceWrapper.LoadItemSprite(info.PieceId);
        description.CharacterPieceSliderActive.Value = !isNextGrade;
        description.CharacterPieceSlider.Value = ConfigSkillLevelExtension.GetSafeSliderValue(info.PieceCount, info.UpgradePieceCount);
        description.CharacterPieceAmount.Value = $"{info.PieceCount}/{info.UpgradePieceCount}";
        // The table counts grades from 0, so grade 3 becomes 2, and grades 0 and 1 both become 0.
        // The gauges must follow the order of the returned rows.
        SetGauges(row.GetCharacterStatActiveList(Math.Max(info.Grade - 1, 0), isNextGrade), description.BubbleStat, description.PowerStat,
            description.SpeedStat);
    }

    public static void SetGauges(StGaugeSegment[][] stats, params ProxyData_CharacterDescription.Stat[][] gauges)
    {
        // Zip stops at the shorter list. Within a pair, each cell needs a step at its index, so a
        // row with fewer steps than cells throws.
        foreach (var (gauge, steps) in gauges.Zip(stats))
            foreach (var (index, cell) in gauge.Index())
                (cell.BaseActive.Value, cell.MaxActive.Value, cell.AddActive.Value) = steps[index];
    }

    /// <summary>Slots that the upgrade opens blink.</summary>
    public static void SetBalloonStatus(ProxyData_UpgradePopup.BalloonSet[] slots, int openBefore, int openAfter)
    {
        // With 2 slots open before and 3 after, slots 0 and 1 are open, slot 2 is open and blinks,
        // and the rest are locked. Equal counts make none blink.
        foreach (var (index, slot) in slots.Index())
        {
            var isOpen = index < Math.Max(openBefore, openAfter);
            slot.AvailableActivation.Value = isOpen;
            slot.LockedActivation.Value = !isOpen;
            slot.EffectActivation.Value = isOpen && index >= openBefore;
        }
    }

    public static void SetCharacterPieceInfo(ProxyData_PieceInfo pieces, CharacterData.CharacterInfo info) =>
        pieces.Set(ProxyData_UpgradePopup.EIcon.kCharcter, UIResourceWrapper.LoadCharacterPieceSprite(info.PieceId), info.UpgradePieceCount, info.PieceCount);
}
