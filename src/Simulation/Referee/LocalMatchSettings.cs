using System.Text.Json;
using Kiv.Tables.Economy.Growth;

namespace Kiv.Simulation.Referee;

/// <summary>What makes a match: a board, a mode and who plays.</summary>
public sealed record LocalMatchSettings
{
    public required GameMode Mode { get; init; }

    /// <summary>Row of the maps table; 0 for a board without one.</summary>
    public int MapID { get; init; }

    /// <summary>The map file, for a board that has no row in the maps table.</summary>
    public JsonElement? Map { get; init; }

    /// <summary>At most sixteen.</summary>
    public required IReadOnlyList<MatchPlayer> Players { get; init; }

    /// <summary>The same seed and input give the same match.</summary>
    public ulong Seed { get; init; } = 1;

    /// <summary>Length in seconds, in place of the mode's own.</summary>
    public float? Duration { get; init; }

    /// <summary>Seconds of intro on the match clock before play begins. They come on top of the length.</summary>
    public float StartTime { get; init; }

    /// <summary>Ids of the skill speeds that a custom room has chosen.</summary>
    public (int SuperSkill, int BasicSkill)? SkillSpeeds { get; init; }

    /// <summary>Some boxes hold coins, which the players keep after the match.</summary>
    public bool HasCoins { get; init; }

    /// <summary>The numbers of the match, in place of the registered ones.</summary>
    public InGameConfigTable? Constants { get; init; }

    /// <summary>Receives errors that don't end the match.</summary>
    public Action<string, Exception?>? Log { get; init; }
}

/// <summary>One player of a match that is to be made.</summary>
/// <param name="CharacterType">Row of the characters.</param>
/// <param name="Team">Ignored in modes without teams.</param>
public sealed record MatchPlayer(int CharacterType, int Team = 0)
{
    /// <summary>The user of this device.</summary>
    public bool IsMe { get; init; }

    /// <summary>The player's UID; without one, its place in the list.</summary>
    public uint? Slot { get; init; }

    /// <summary>It plays on another machine, and acts through <see cref="LocalMatch.Judge"/>.</summary>
    public bool IsRemote { get; init; }

    /// <summary>How a computer plays it; null for people.</summary>
    public AIPattern? AI { get; init; }

    /// <summary>The user's grade of the character, when it counts.</summary>
    public int CharacterGrade { get; init; }

    /// <summary>Without any, the character's own super skill and its passive one.</summary>
    public GameCore.StSkillConfig? Skills { get; init; }

    /// <summary>Levels by skill id; a skill without one has the values of its row.</summary>
    public IReadOnlyDictionary<int, int>? SkillLevels { get; init; }

    /// <summary>Rows of the cores with their levels.</summary>
    public IReadOnlyList<(int ID, int Level)> Cores { get; init; } = [];

    public int? PetID { get; init; }

    /// <summary>The level of a pet that was fed; at 0 it only follows.</summary>
    public int PetLevel { get; init; }

    /// <summary>For each skill of the pet an index into its blessings, -1 for none.</summary>
    public IReadOnlyList<int>? PetBlessing { get; init; }

    internal GameCore.StSkillConfig GetSkills() => Skills ?? (CharacterTable.GetTableRow(CharacterType) is { } row
        ? new(row.OwnSuperSkillId, 0, 0, row.CharacterSkillId)
        : new(0, 0, 0, 0));

    internal GameCore.StEquipedCoreData[] GetCores() =>
    [
        .. from core in Cores
           let row = CoreTable.GetTableRow(core.ID)
           where row != null
           select new GameCore.StEquipedCoreData(core.ID, core.Level, (ECoreAbilityType)row.AbilityType, row.GetRatio(core.Level)),
    ];

    internal PetSkills? GetPetSkills() => PetTable.GetTableRow(PetID ?? 0) is { } pet && PetLevel > 0 ? new(pet, pet.GetSkills(PetLevel, PetBlessing)) : null;
}

/// <summary>Rows of the computer players' tables.</summary>
public readonly record struct AIPattern(uint Type, uint Time, uint Level)
{
    /// <summary>The UID of a beginner in the team whom the computer player helps.</summary>
    public uint? Beginner { get; init; }
}
