/*
 * Fills the views of a pet and its skills from the pet tables and the player's own data, and opens
 * a table of one skill's effect per level. SetPetStat fills a whole pet with all its skill groups,
 * while SetPetSkill fills a single skill; both get their texts from SkillOf and Describe. Methods
 * take skill numbers that start at 1, but the tables are read with indexes that start at 0, hence
 * the many conversions by one. The info button of a skill leads to GrowthInfoPetPopup, which calls
 * back into the helper for the text of each level.
 */
using Kiv.Tables.Characters;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Skills;

namespace Kiv.Client.Widgets;

/// <summary>Fills the widgets of a pet. The pet's skills have the numbers 1 to 3.</summary>
public static class PetPopupHelper
{
    /// <summary>
    /// Blessings are indexes that start at 0, so "none" needs a value outside that range.
    /// </summary>
    public const int NoBlessing = -1;
    /// <summary>
    /// Values of DescriptionType that tell which number fills a placeholder of a skill's
    /// description.
    /// </summary>
    public const int ChanceArgument = 1, CountArgument = 2, OtherChanceArgument = 3;

    /// <param name="pieceCount">Null hides the number of pieces.</param>
    public static void SetPetStat(ProxyData_PetDescription view, int petId, int level, int? pieceCount, bool applyMyBlessing)
    {
        // An unknown pet leaves the view as it was, including the values of a pet shown before.
        if (PetTable.GetTableRow(petId) is not { } pet)
            return;
        view.PetIconHolder.ClearedIcon().SetPet(petId, level);
        view.NameString.Value = I18N.Get(pet.Name);
        view.PieceSliderBool.Value = pieceCount != null;
        // Indexed by the current level, so this is the cost of the step to the next one. Past the
        // end of the list it is 0, which blanks the count text below.
        var needed = pet.PieceCount.ElementAtOrDefault(level);
        view.PieceSprite.Value = UIResourceWrapper.LoadPetPieceSprite(pet.PieceId);
        view.PieceSlider.Value = ConfigSkillLevelExtension.GetSafeSliderValue(pieceCount ?? 0, needed);
        view.PieceCountString.Value = needed == 0 ? "" : $"{pieceCount}/{needed}";
        // The slot starts at 0 and the skill number is slot + 1. Groups without a skill are still
        // filled, so that nothing remains from another pet.
        foreach (var (slot, group) in view.SkillGroups.Index())
        {
            var (skill, unlockLevel) = (SkillOf(petId, slot + 1), PetTableExtension.GetUnlockLevel(slot));
            group.SkillInfoBool.Value = skill != null;
            group.NoSkillBool.Value = skill == null;
            group.SkillLockedBool.Value = skill != null && level < unlockLevel;
            group.IconSprite.Value = UIResourceWrapper.LoadPetSkillSlotSprite(skill?.ID ?? 0);
            group.NameString.Value = skill == null ? "" : I18N.Get(skill.Name);
            group.ProbabilityString.Value = Describe(petId, slot + 1, level, applyMyBlessing ? MyBlessing(petId, slot + 1) : NoBlessing);
            group.LimitLevelString.Value = I18N.Format("SHOP:WORD_LIMIT_LEVEL_{0}", unlockLevel);
        }
    }

    public static void SetPetSkill(PetSkillSet set, int petId, int skillNumber, int level, bool applyMyBlessing = false)
    {
        if (PetTable.GetTableRow(petId) == null)
            return;
        var skill = SkillOf(petId, skillNumber);
        // Unlock levels are looked up by slot, so skill 1 reads slot 0.
        var unlockLevel = PetTableExtension.GetUnlockLevel(skillNumber - 1);
        set.ActiveBool.Value = set.InfoButtonBool.Value = skill != null;
        set.NoSkillBool.Value = skill == null;
        set.NameString.Value = I18N.Get(skill?.Name ?? "PET:WORD_NO_ABILITY");
        set.IconSprite.Value = UIResourceWrapper.LoadPetSkillSlotSprite(skill?.ID ?? 0);
        set.Desc1String.Value = Describe(petId, skillNumber, level, applyMyBlessing ? MyBlessing(petId, skillNumber) : NoBlessing);
        set.Desc2String.Value = skill == null ? "" : I18N.Get(skill.ConditionDescription);
        // The first skill is never locked, even if the player doesn't own the pet yet.
        set.LockedBool.Value = skill != null && Math.Max(level, 1) < unlockLevel;
        set.LockLevelString.Value = I18N.Format("SHOP:WORD_LIMIT_LEVEL_{0}", unlockLevel);
        // && binds before ||: the effect shows exactly at the unlock level, or for the first skill
        // at level 0. With an unlock level of 5, level 5 gives true and level 6 gives false.
        set.NowUnlockedFxBool.Value = level == unlockLevel || skillNumber == 1 && level == 0;
        // Creates a new popup at each click, since a popup object serves a single opening.
        set.InfoButton.Value = () => new GrowthInfoPetPopup().Open(petId, skillNumber);
    }

    /// <summary>
    /// An unknown pet or a number outside its list leads to a lookup of ID 0. Number 0 does too, as
    /// index -1 yields the default. Callers must handle a null result.
    /// </summary>
    public static PetSkillDescriptionTable.PetSkillDescriptionData? SkillOf(int petId, int skillNumber) =>
        PetSkillDescriptionTable.GetTableRow(PetTable.GetTableRow(petId)?.SkillList.ElementAtOrDefault(skillNumber - 1) ?? 0);

    /// <summary>Returns the index of the skill's blessing among its possible outcomes.</summary>
    public static int MyBlessing(int petId, int skillNumber) =>
        DataManager.Pet.CustomData.PetById.Value.GetValueOrDefault(petId)?.blessing.Skip(skillNumber - 1).FirstOrDefault(NoBlessing) ?? NoBlessing;

    /// <summary>Describes a skill. By default it has the level and the blessing of the player's own pet.</summary>
    public static string GetSkillDescWithMyBlessing(int petId, int skillNumber, int? level = null, int? blessing = null) =>
        Describe(petId, skillNumber, level ?? DataManager.Pet.GetPetLevel(petId), blessing ?? MyBlessing(petId, skillNumber));

    /// <summary>
    /// A count of 1 has its own text; other counts are put into a common format.
    /// </summary>
    private static string DescribeCount(int count) => count == 1 ? I18N.Get("PET:WORD_ONCE") : I18N.Format("PET:WORD_TIMES", count);

    /// <summary>A locked skill is described as it will be when it is unlocked.</summary>
    private static string Describe(int petId, int skillNumber, int level, int blessing)
    {
        if (SkillOf(petId, skillNumber) is not { } row)
            return "";
        var skill = PetTable.GetTableRow(petId)!.GetSkill(skillNumber - 1, level, blessing);
        // The arguments follow the order of DescriptionType, and other types are dropped without
        // leaving a gap. Types 2 and 1 with a count of 1 and a chance of 125 give the text for
        // "once" as {0} and 12.5 as {1}. Chances are stored in tenths.
        return I18N.Format(row.Description, [.. row.DescriptionType.Where(type => type is ChanceArgument or CountArgument or OtherChanceArgument)
            .Select(type => type == CountArgument ? (object)DescribeCount(skill.Count) : skill.Chance / 10f)]);
    }
}

/// <summary>Shows the effect of a pet's skill at each level.</summary>
public sealed class GrowthInfoPetPopup : SharedGrowthInfoPopup
{
    /// <summary>
    /// Highlights levels 5, 10, 15 and so on in the table.
    /// </summary>
    private const int LevelsPerSkill = 5;

    public void Open(int petId, int skillNumber)
    {
        // Without a growth plan there are no levels to list, so nothing opens.
        if (GrowthPlan.OfPet(petId) is not { } plan)
            return;
        var unlockLevel = PetTableExtension.GetUnlockLevel(skillNumber - 1);
        var icon = UIResourceWrapper.LoadPetSkillSlotSprite(PetPopupHelper.SkillOf(petId, skillNumber)?.ID ?? 0);
        // The callback runs once for each level of the plan. Below the unlock level it gives the
        // "opens at" text, from there on the description with the player's blessing. The pet's own
        // level only chooses the row to scroll to.
        Open(GrowthInfoScrollItemData.EMode.kPetSkill, plan, DataManager.Pet.GetPetLevel(petId), "PET:MSG_PET_LEVEL_DESC", icon, level =>
            (level < unlockLevel ? I18N.Get($"PET:MSG_OPEN_LV_{unlockLevel}") : PetPopupHelper.GetSkillDescWithMyBlessing(petId, skillNumber, level),
                level % LevelsPerSkill == 0));
    }
}

/// <summary>One of a pet's three skills, in tooltips and on the pet screens.</summary>
public sealed class PetSkillSet
{
    /// <summary>
    /// SetPetSkill gives ActiveBool and InfoButtonBool the same value, and NoSkillBool the
    /// opposite.
    /// </summary>
    public readonly ProxyData.BoolField ActiveBool = new(), NoSkillBool = new(), LockedBool = new(), NowUnlockedFxBool = new(), InfoButtonBool = new();
    public readonly ProxyData.StringField NameString = new(), Desc1String = new(), Desc2String = new(), LockLevelString = new();
    public readonly ProxyData.SpriteField IconSprite = new();
    public readonly ProxyData.ButtonField InfoButton = new();
}
