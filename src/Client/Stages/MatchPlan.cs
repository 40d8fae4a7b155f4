using Kiv.Protocol;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
using Kiv.Tables.Characters;

namespace Kiv.Client.Stages;

/// <summary>What a match on this machine is made of. The settings file and the command line fill it in.</summary>
public sealed record MatchPlan
{
    public GameMode Mode { get; init; } = GameMode.GM_21_STANDARD_2V2;

    /// <summary>Row of the maps.</summary>
    public int Map { get; init; } = 1;

    public ulong? Seed { get; init; }

    /// <summary>Length in seconds, in place of the mode's own.</summary>
    public float? Duration { get; init; }

    /// <summary>Up to sixteen.</summary>
    public IReadOnlyList<PlayerPlan> Players { get; init; } = [];

    /// <summary>Place in the list of the player at this machine; -1 when all are computer players.</summary>
    public int Me { get; init; }

    /// <summary>Two against two in the forest.</summary>
    public static MatchPlan Default { get; } = new()
    {
        Players =
        [
            new() { Team = 1, AILevel = 3 },
            new() { Character = 2, Team = 1, AILevel = 3 },
            new() { Character = 3, AILevel = 3, AIType = 2 },
            new() { Character = 4, AILevel = 3, AIType = 3 },
        ],
    };
}

public sealed record PlayerPlan
{
    public int Character { get; init; } = 1;
    public int Team { get; init; }

    /// <summary>0 for a player that nobody moves.</summary>
    public int AILevel { get; init; }
    public int AIType { get; init; } = 1;

    /// <summary>0 for the character's own.</summary>
    public int SuperSkill { get; init; }
    public int Skill1 { get; init; } = 2001011;
    public int Skill2 { get; init; } = 2003011;
    public int Pet { get; init; }

    public MatchPlayer ToMatchPlayer(bool isMe)
    {
        var super = SuperSkill > 0 ? SuperSkill : CharacterTable.GetTableRow(Character)?.CharacterSkillId ?? 0;
        return new MatchPlayer(Character, Team)
        {
            IsMe = isMe,
            AI = !isMe && AILevel > 0 && AIType > 0 ? new AIPattern((uint)AIType, 0, (uint)AILevel) : null,
            Skills = GameCore.StSkillConfig.CreateTableBased(super, Skill1, Skill2, 0),
            PetID = Pet > 0 ? Pet : null,
        };
    }
}
