using Kiv.Protocol;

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
}
