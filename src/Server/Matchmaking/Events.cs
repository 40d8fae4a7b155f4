namespace Kiv.Server;

/// <summary>Raised before a player begins to search. A feature in which the player is busy throws a <see cref="Refusal"/>.</summary>
public sealed record SearchAsked(Account Account);

/// <summary>The party feature adds the ids of this player's party, the leader first.</summary>
public sealed record PartyAsked(Account Account, List<string> Members);

/// <summary>These people are to play together. The listener gives them a room, and fills its other places with computer players.</summary>
/// <param name="BotLevel">1 to 3 as chosen for a match against the computer; 0 lets them follow the people's form.</param>
public sealed record MatchFound(int GameMode, IReadOnlyList<FoundPlayer> Players, int BotLevel)
{
    /// <summary>The map whose places the people have seen already; otherwise one is drawn.</summary>
    public int? MapId { get; init; }

    /// <summary>The characters of the computer players, where the people have seen their faces already.</summary>
    public IReadOnlyList<int> BotCharacters { get; init; } = [];
}

/// <param name="Party">Players with the same number belong into the same team.</param>
public sealed record FoundPlayer(string OpenId, int Party);
