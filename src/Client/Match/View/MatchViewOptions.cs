using Kiv.Client.Figures;

namespace Kiv.Client.Match;

public sealed record MatchViewOptions
{
    /// <summary>The names above the players' heads, by UID.</summary>
    public IReadOnlyDictionary<uint, string> Names { get; init; } = new Dictionary<uint, string>();

    public StTeamColorData TeamColorData { get; init; }

    /// <summary>The clothes and bubble skins of the players. A player who isn't in this list has neither.</summary>
    public IReadOnlyList<StSlotInfo> Slots { get; init; } = [];

    /// <summary>The camera shows the whole board until an event of the match sends it to the player.</summary>
    public bool StartsWithWholeBoard { get; init; }

    /// <summary>The UIDs of all people who play on this screen, if there are several.</summary>
    public IReadOnlyList<uint> People { get; init; } = [];

    /// <summary>
    /// True if several people play on this screen. The camera then always shows the whole board, and nothing covers or darkens it for one of
    /// them alone.
    /// </summary>
    public bool KeepsWholeBoard => People.Count > 1;

    /// <summary>The players are invisible until <see cref="MatchView.ShowPlayers"/> is called.</summary>
    public bool StartsHidden { get; init; }
}

/// <summary>The clothes and bubble skins of one player.</summary>
public sealed record StSlotInfo(uint UID)
{
    /// <summary>The ids of the clothes that the character wears.</summary>
    public IReadOnlyList<int> PartIDs { get; init; } = [];

    /// <summary>The ids of the player's bubble skins, which are used in turn. -1 marks an empty place in the list.</summary>
    public IReadOnlyList<int> BalloonIDs { get; init; } = [];

    /// <summary>A character that was created and dressed earlier. The view uses it and destroys it at the end.</summary>
    public JOVMeshCharacter? CharacterMesh { get; init; }
}
