using Kiv.Client.Ui.Framework.Binding;
using Kiv.Tables.Characters;
using Kiv.Tables.Texts;

namespace Kiv.Client.Widgets.Growth;

public static class PetPopupHelper
{
    private const int LevelsPerSkill = 5;
    private const int ChanceArgument = 1, CountArgument = 2, OtherChanceArgument = 3;

    /// <param name="skillIndex">1 to 3.</param>
    public static void SetPetSkill(PetSkillSet set, int petId, int skillIndex, int level)
    {
        if (PetTable.GetTableRow(petId) is not { } pet)
            return;
        var id = pet.SkillList.ElementAtOrDefault(skillIndex - 1);
        var (skill, unlockLevel) = (PetSkillDescriptionTable.GetTableRow(id), GetUnlockLevel(skillIndex));
        set.ActiveBool.Value = skill != null;
        set.NameString.Value = I18N.Get(skill?.Name ?? "PET:WORD_NO_ABILITY");
        set.IconSprite.Value = UIResourceWrapper.LoadPetSkillSlotSprite(id);
        set.Desc1String.Value = GetSkillDescWithoutBlessing(petId, skillIndex, level);
        set.Desc2String.Value = skill == null ? "" : I18N.Get(skill.ConditionDescription);
        set.LockedBool.Value = skill != null && level < unlockLevel;
        set.LockLevelString.Value = I18N.Format("SHOP:WORD_LIMIT_LEVEL_{0}", unlockLevel);
        set.NowUnlockedFxBool.Value = level == Math.Max(1, unlockLevel);
    }

    /// <summary>A skill that is still locked is told as it will be when it opens.</summary>
    public static string GetSkillDescWithoutBlessing(int petId, int skillNumber, int level)
    {
        var pet = PetTable.GetTableRow(petId);
        if (pet == null || PetSkillDescriptionTable.GetTableRow(pet.SkillList.ElementAtOrDefault(skillNumber - 1)) is not { } row)
            return "";
        var skill = pet.GetSkill(skillNumber - 1, level);
        return I18N.Format(row.Description, [.. row.DescriptionType.Where(type => type is ChanceArgument or CountArgument or OtherChanceArgument)
            .Select(type => type == CountArgument ? (object)skill.Count : skill.Chance / 10f)]);
    }

    private static int GetUnlockLevel(int skillNumber) => (skillNumber - 1) * LevelsPerSkill;
}

/// <summary>One of a pet's three skills, in the tooltip and on the pet screens.</summary>
public sealed class PetSkillSet
{
    public readonly ProxyData.BoolField ActiveBool = new(), LockedBool = new(), NowUnlockedFxBool = new(), InfoButtonBool = new();
    public readonly ProxyData.StringField NameString = new(), Desc1String = new(), Desc2String = new(), LockLevelString = new();
    public readonly ProxyData.SpriteField IconSprite = new();
    public readonly ProxyData.ButtonField InfoButton = new();
}
