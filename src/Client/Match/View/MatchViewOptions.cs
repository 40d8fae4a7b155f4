namespace Kiv.Client.Match;

public sealed record MatchViewOptions
{
    /// <summary>Names over the heads, by the player's UID.</summary>
    public IReadOnlyDictionary<uint, string> Names { get; init; } = new Dictionary<uint, string>();

    public StTeamColorData TeamColorData { get; init; }

    /// <summary>A player without a slot is its bare character with plain bubbles.</summary>
    public IReadOnlyList<StSlotInfo> Slots { get; init; } = [];

    /// <summary>The camera shows the whole board until a record of the match lets it go to its player.</summary>
    public bool StartsWithWholeBoard { get; init; }

    /// <summary>The camera never goes to a single player, because several people look at the board.</summary>
    public bool KeepsWholeBoard { get; init; }

    /// <summary>Players appear with <see cref="MatchView.ShowPlayers"/>.</summary>
    public bool StartsHidden { get; init; }
}

/// <summary>What a player brings into the picture of a match.</summary>
public sealed record StSlotInfo(uint UID)
{
    /// <summary>Items that its character wears.</summary>
    public IReadOnlyList<int> PartIDs { get; init; } = [];

    /// <summary>Looks of its bubbles, used in turn; -1 is an empty place.</summary>
    public IReadOnlyList<int> BalloonIDs { get; init; } = [];

    /// <summary>A figure made before, already dressed. The view takes it over and destroys it with itself.</summary>
    public JOVMeshCharacter? CharacterMesh { get; init; }
}
