using Kiv.Client.Widgets;
using Kiv.Tables.Skills;

namespace Kiv.Client.Growth;

/// <summary>The super skills that the player has locked, so that they aren't offered in matches. Only this device stores them.</summary>
public static class SkillLockWrapper
{
    private const string Key = "LockedSkills";

    private static string[] Locked => PlayerPreferences.GetString(Key).Split(',', StringSplitOptions.RemoveEmptyEntries);

    public static bool GetSkillLock(int skillId) => Locked.Contains($"{skillId}");

    /// <summary>Locks or unlocks the skill, and shows the result. The player's last unlocked skill can't be locked.</summary>
    public static void SetSkillLock(int skillId, bool isLock)
    {
        if (!DataManager.Inventory.HasSuperSkill(skillId) || GetSkillLock(skillId) == isLock)
            return;
        if (isLock && OwnedAndUnlocked().All(id => id == skillId))
        {
            Tell.Line("SKILL:MSG_UNABLE_TO_LOCK_SUPERSKILL");
            return;
        }
        var locked = isLock ? Locked.Append($"{skillId}") : Locked.Where(id => id != $"{skillId}");
        PlayerPreferences.Set(Key, string.Concat(locked.Select(id => $"{id},")));
        Tell.Line(isLock ? "SKILL:MSG_SUPERSKILL_LOCKED" : "SKILL:MSG_SUPERSKILL_UNLOCKED");
    }

    public static IEnumerable<int> OwnedAndUnlocked() => DataTableWrapper.GetSkillDescriptionTableData(ESkillClassType.kSuperSkill)
        .Select(row => row.ID).Where(id => DataManager.Inventory.HasSuperSkill(id) && !GetSkillLock(id));
}
