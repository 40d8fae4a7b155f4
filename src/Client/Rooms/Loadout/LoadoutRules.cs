using Kiv.Tables.Match;

namespace Kiv.Client.Rooms;

/// <summary>The things that players may take from this room into the match.</summary>
/// <param name="CountsItems">True if basic skills cost tickets. The menu then shows how many are left.</param>
public sealed record LoadoutRules(bool HasSuperSkill, bool HasPet, bool HasCores, bool CountsItems, Func<int, bool> IsBanned)
{
    /// <summary>The rules outside rooms, which allow everything.</summary>
    public static readonly LoadoutRules Everything = new(true, true, true, true, _ => false);

    public static bool AllowsSuperSkill(GameMode mode, bool isScoring) =>
        isScoring ? GameModesTable.GetTableRow((int)mode)?.AcceptedBroughtSuperSkill == true : mode.IsSuperSkillBrought();

    public static LoadoutRules Of(GameMode mode, bool isScoring)
    {
        var row = GameModesTable.GetTableRow((int)mode) ?? new();
        return isScoring
            ? new(row.AcceptedBroughtSuperSkill, row.AcceptedBroughtPet, row.AcceptedBroughtCore, true, id => PlayerLabels.IsBanned(mode, id))
            : new(mode.IsSuperSkillBrought(), mode.IsPetEnabled(), mode.IsCustomType() || row.AcceptedBroughtCore, !mode.IsCustomType(),
                id => PlayerLabels.IsBanned(mode, id));
    }
}

/// <summary>The choices that the quick menu shows.</summary>
public readonly record struct StInitData(int Level, int CharacterID, int? PetID, int SuperSkill, int SuperSkillLv, int GameItemSlot1, int GameItemSlot2)
{
    public static StInitData Of(PlayerSlotData? slot) => slot == null ? default
        : new(slot.UserLevel, slot.Character.Id, slot.Character.PetID, slot.Skill.SuperSkill, slot.Skill.SuperSkillLevel, slot.Skill.Slot1, slot.Skill.Slot2);
}
