using System.Text.Json;
using Kiv.Tables.Economy.Growth;

namespace Kiv.Simulation.Referee;

/// <summary>Describes a match: the board, the mode and the players.</summary>
public sealed record LocalMatchSettings
{
    public required GameMode Mode { get; init; }

    /// <summary>The row of the map; 0 for a board without a row.</summary>
    public int MapID { get; init; }

    /// <summary>The content of the map file, for a board without a row.</summary>
    public JsonElement? Map { get; init; }

    /// <summary>At most sixteen players.</summary>
    public required IReadOnlyList<MatchPlayer> Players { get; init; }

    /// <summary>With the same seed and the same input, the match always goes the same way.</summary>
    public ulong Seed { get; init; } = 1;

    /// <summary>The length in seconds, if it isn't the usual one of the mode.</summary>
    public float? Duration { get; init; }

    /// <summary>How many seconds the intro takes. The match gets longer by this time.</summary>
    public float StartTime { get; init; }

    /// <summary>The ids of the cooldown speeds that the players of a custom room have chosen.</summary>
    public (int SuperSkill, int BasicSkill)? SkillSpeeds { get; init; }

    /// <summary>Whether some boxes contain coins, which the players keep after the match.</summary>
    public bool HasCoins { get; init; }

    /// <summary>The constants of the match, if they aren't the ones in the tables.</summary>
    public InGameConfigTable? Constants { get; init; }

    /// <summary>Gets the errors that don't end the match.</summary>
    public Action<string, Exception?>? Log { get; init; }
}

/// <summary>A player to create for a match.</summary>
/// <param name="CharacterType">The row of the character.</param>
/// <param name="Team">Has no effect in modes without teams.</param>
public sealed record MatchPlayer(int CharacterType, int Team = 0)
{
    /// <summary>Whether this is the user of this device.</summary>
    public bool IsMe { get; init; }

    /// <summary>The player's UID. If it is null, the index in the list is the UID.</summary>
    public uint? Slot { get; init; }

    /// <summary>Whether the player is on another device. They act through <see cref="LocalMatch.Judge"/>.</summary>
    public bool IsRemote { get; init; }

    /// <summary>How well a computer plays this player; null if a person plays.</summary>
    public AIPattern? AI { get; init; }

    /// <summary>The user's grade of the character; 0 if grades don't count.</summary>
    public int CharacterGrade { get; init; }

    /// <summary>If this is null, the player has only the super skill and the passive skill of the character.</summary>
    public GameCore.StSkillConfig? Skills { get; init; }

    /// <summary>The skill levels by skill id. A skill that isn't listed has the values of its own row.</summary>
    public IReadOnlyDictionary<int, int>? SkillLevels { get; init; }

    /// <summary>The player's cores, as rows with their levels.</summary>
    public IReadOnlyList<(int ID, int Level)> Cores { get; init; } = [];

    public int? PetID { get; init; }

    /// <summary>The level of the player's pet; 0 if the pet isn't fed and has no skills.</summary>
    public int PetLevel { get; init; }

    /// <summary>The chosen blessing for each skill of the pet, as an index; -1 for none.</summary>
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

/// <summary>How a computer plays, as rows of three tables.</summary>
public readonly record struct AIPattern(uint Type, uint Time, uint Level);
