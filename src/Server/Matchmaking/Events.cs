namespace Kiv.Server;

/// <summary>Raised before a player begins to search. Features throw a <see cref="Refusal"/> if they keep the player busy.</summary>
public sealed record SearchAsked(Account Account);

/// <summary>Asks for the members of this player's party. The party feature adds their ids, the leader first.</summary>
public sealed record PartyAsked(Account Account, List<string> Members);

/// <summary>These people will play together. The listener gives them a room and fills the other places with computer players.</summary>
/// <param name="BotLevel">1 to 3 as chosen for a match against the computer. With 0, the
/// computer players adapt to the people's form.</param>
public sealed record MatchFound(int GameMode, IReadOnlyList<FoundPlayer> Players, int BotLevel)
{
    /// <summary>The map, if the players have seen its number of places already. Otherwise a map is drawn.</summary>
    public int? MapId { get; init; }

    /// <summary>The characters of the computer players, if the players have seen their pictures already.</summary>
    public IReadOnlyList<int> BotCharacters { get; init; } = [];
}

/// <param name="Party">Players with the same number play in the same team.</param>
public sealed record FoundPlayer(string OpenId, int Party);
