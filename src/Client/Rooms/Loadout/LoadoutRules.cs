using Kiv.Tables.Match;

namespace Kiv.Client.Rooms;

/// <summary>What a room lets its players take into the match.</summary>
/// <param name="CountsItems">Whether basic skills cost a ticket, so that their stock is shown and must do.</param>
public sealed record LoadoutRules(bool HasSuperSkill, bool HasPet, bool HasCores, bool CountsItems, Func<int, bool> IsBanned)
{
    /// <summary>Outside any room.</summary>
    public static readonly LoadoutRules Everything = new(true, true, true, true, _ => false);

    public static bool AllowsSuperSkill(GameMode mode, bool isScoring) =>
        isScoring ? GameModesTable.GetTableRow((int)mode)?.AcceptedBroughtSuperSkill == true : mode.IsSuperSkillBrought();

    public static LoadoutRules Of(GameMode mode, bool isScoring)
    {
        var row = GameModesTable.GetTableRow((int)mode) ?? new();
        var isClassic = mode == GameMode.GM_21_CLASSIC_3V3;
        return isScoring
            ? new(row.AcceptedBroughtSuperSkill, row.AcceptedBroughtPet, row.AcceptedBroughtCore && !isClassic, true, _ => false)
            : new(mode.IsSuperSkillBrought(), mode.IsPetEnabled(), !isClassic, !mode.IsCustomType(), id => PlayerLabels.IsBanned(mode, id));
    }
}

/// <summary>What the quick menu shows as chosen.</summary>
public readonly record struct StInitData(int Level, int CharacterID, int? PetID, int SuperSkill, int SuperSkillLv, int GameItemSlot1, int GameItemSlot2)
{
    public static StInitData Of(PlayerSlotData? slot) => slot == null ? default
        : new(slot.UserLevel, slot.Character.Id, slot.Character.PetID, slot.Skill.SuperSkill, slot.Skill.SuperSkillLevel, slot.Skill.Slot1, slot.Skill.Slot2);
}
