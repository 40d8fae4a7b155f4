/*
 * Fills and shows one shared tooltip, which describes either a character or a skill. ShowTooltip
 * loads the requested variant or reuses the loaded one, resets the optional parts, fills in the
 * character or the skill, and activates the slot only if the data was found. CloseTooltip hides
 * the tooltip between uses, and UnloadTooltip removes it. No static state is kept here: the loaded
 * proxy is looked up in KivUIs each time, and it carries the key of its variant.
 */
using Kiv.Client.Match;
using Kiv.Tables.Characters;
using Kiv.Tables.Skills;

namespace Kiv.Client.Widgets;

/// <summary>The tooltip of characters and skills that the player can choose for a match. Its position is fixed in its template.</summary>
public static class QuickToolTipExtension
{
    public enum EToolTipType { kCharacter, kSkill }

    private static ProxyData_Tooltip? Loaded => KivUIs.Instance.FindProxyBySlotType<ProxyData_Tooltip>(UISlotType.kTooltip);

    /// <summary>Shows the tooltip while the player holds the button, or while the mouse or the focus rests on it.</summary>
    /// <param name="id">Called each time the tooltip appears.</param>
    public static void ShowTooltipOn(this ProxyData.ButtonField button, string subkey, EToolTipType type, Func<int> id)
    {
        // The id is asked for at each hold, so a button whose content changes needs no new
        // registration. Both handlers are assigned, which replaces earlier ones.
        button.OnPointerHold = () => ShowTooltip(subkey, type, id());
        button.OnPointerRelease = CloseTooltip;
    }

    /// <param name="subkey">The key of a variant of the template.</param>
    public static void ShowTooltip(string subkey, EToolTipType type, int id)
    {
        if (Load(subkey) is not { } tooltip)
            return;
        var isCharacter = type == EToolTipType.kCharacter;
        tooltip.EnableCharacterRoot.Value = isCharacter;
        tooltip.EnableSkillRoot.Value = !isCharacter;
        // The proxy is reused, so parts from the last use are turned off first. SetCharacter and
        // SetSkill only turn on their own.
        tooltip.CharacterIconActive.Value = tooltip.CharacterStatGroupActive.Value = tooltip.SkillIconActive.Value = false;
        // Activated last, when the fields are filled, so the player doesn't see the earlier
        // content. For an unknown id this call activates nothing.
        if (isCharacter ? SetCharacter(tooltip, id) : SetSkill(tooltip, id))
            KivUIs.Instance.ActivateSlot(UISlotType.kTooltip);
    }

    /// <summary>
    /// The variant stays loaded, and the next ShowTooltip with the same subkey can reuse it.
    /// </summary>
    public static void CloseTooltip() => Loaded.Inactivate();

    public static void UnloadTooltip() => Loaded.Unload();

    /// <summary>
    /// Returns the tooltip in the wanted variant, not yet activated if it had to be loaded, or null
    /// if loading fails.
    /// </summary>
    private static ProxyData_Tooltip? Load(string subkey)
    {
        if (Loaded is { } loaded && loaded.SubKey == subkey)
            return loaded;
        // All variants share one slot, so the one with another key has to go before the new one is
        // loaded.
        UnloadTooltip();
        if (KivUIs.Instance.LoadUI<ProxyData_Tooltip>(UISlotType.kTooltip, activateNow: false, subkey) is not { } tooltip)
            return null;
        KivUIs.Instance.UpdateProxyAndControls(tooltip);
        // Recorded for the comparison at the next call. Without it, a variant with a key would be
        // loaded anew each time.
        tooltip.SubKey = subkey;
        return tooltip;
    }

    /// <summary>
    /// Fills the character half. Returns false, before any field is changed, if the table has no
    /// such character or the inventory has no information on its piece.
    /// </summary>
    private static bool SetCharacter(ProxyData_Tooltip tooltip, int id)
    {
        if (CharacterTable.GetTableRow(id) is not { } row || DataManager.Inventory.GetCharacterPieceInfo(row.CharacterPieceId) is not { } piece)
            return false;
        // Grades count from 1 and the arrays from 0, so grade 3 reads index 2. The clamp sends
        // grade 0 to the first entry and a grade beyond the table to the last. MinBalloon sets the
        // limit for all six arrays, so it must have an entry and the others must be at least as
        // long.
        var grade = Math.Clamp(piece.CharacterGrade - 1, 0, row.MinBalloon.Length - 1);
        tooltip.CharacterIconActive.Value = tooltip.CharacterStatGroupActive.Value = true;
        tooltip.NameString.Value = I18N.Get(row.DispName);
        tooltip.DescriptionString.Value = I18N.Get(row.Desc);
        // Each stat is written as minimum/maximum for the grade, for example 1/6.
        tooltip.BalloonString.Value = $"{row.MinBalloon[grade]}/{row.MaxBalloon[grade]}";
        tooltip.PowerString.Value = $"{row.MinWater[grade]}/{row.MaxWater[grade]}";
        tooltip.SpeedString.Value = $"{row.MinSpeed[grade]}/{row.MaxSpeed[grade]}";
        tooltip.CharacterIcon.Value = UIResourceWrapper.LoadCharacterSlotSprite(row.SlotImage);
        return true;
    }

    /// <summary>
    /// Fills the skill half. Returns false if the skill has no description row, and leaves its icon
    /// turned off.
    /// </summary>
    private static bool SetSkill(ProxyData_Tooltip tooltip, int id)
    {
        if (SkillDescriptionTable.GetTableRow(id) is not { } row)
            return false;
        tooltip.SkillIconActive.Value = true;
        tooltip.SkillIcon.Value = UIResourceWrapper.LoadSkillSlotSprite(id);
        // Set in both directions for each skill, because ShowTooltip doesn't reset this frame.
        tooltip.SuperSkillFrameActive.Value = row.GetSkillClassType() == ESkillClassType.kSuperSkill;
        tooltip.SkillName.Value = I18N.Get(row.Name);
        tooltip.SkillDescription.Value = SteeringDevice.Describe(row);
        return true;
    }
}

public sealed class ProxyData_Tooltip : ProxyData
{
    public readonly BoolField EnableCharacterRoot = new(), EnableSkillRoot = new(), CharacterStatGroupActive = new(), CharacterIconActive = new(),
        SkillIconActive = new(), SuperSkillFrameActive = new();
    public readonly SpriteField CharacterIcon = new(), SkillIcon = new();
    public readonly StringField NameString = new(), DescriptionString = new(), BalloonString = new(), PowerString = new(), SpeedString = new(),
        SkillName = new(), SkillDescription = new();

    /// <summary>The key of the loaded variant.</summary>
    internal string SubKey { get; set; } = "";
}
