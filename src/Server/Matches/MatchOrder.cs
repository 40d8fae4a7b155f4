using Kiv.Simulation.Referee;
using Kiv.Tables.Economy.Quests;

namespace Kiv.Server;

/// <summary>Who plays what; see <see cref="Matches.Start"/>.</summary>
/// <param name="Room">Its mode and map count. Players who rejoin or come to watch get it again, so nobody may change it any more.</param>
public sealed record MatchOrder(SCMatchRoomJoined Room, IReadOnlyList<MatchSeat> Seats)
{
    /// <summary>Open ids of those who only look on.</summary>
    public IReadOnlyList<string> Observers { get; init; } = [];

    /// <summary>Length in seconds, in place of the mode's own.</summary>
    public float? Duration { get; init; }

    /// <summary>Ids of the skill speeds that a custom room has chosen.</summary>
    public (int SuperSkill, int BasicSkill)? SkillSpeeds { get; init; }

    /// <summary>It doesn't count for the ladder.</summary>
    public bool IsBreaktime { get; init; }

    public GameMode Mode => Room.game_mode;
}

/// <param name="OpenId">A computer player's may belong to no account.</param>
/// <param name="Player">Character, team, skills, cores and pet. With an <c>AI</c> a computer plays it.
/// Its <c>SkillLevels</c> also name the super skills that it may change to.</param>
public sealed record MatchSeat(int Slot, string OpenId, MatchPlayer Player)
{
    public bool IsBot => Player.AI != null;
}

/// <summary>
/// A match is decided, or at least for one player, who may leave after being out for good. Listeners pay, and amend the result, which then goes to
/// all whom it concerns.
/// </summary>
/// <param name="Result">One entry for each of the sixteen slots. Those who left have MRT_QUIT, and were told before.</param>
/// <param name="Ranks">The best side first; a player's UID is its slot.</param>
public sealed record MatchEnded(MatchOrder Order, SCMatchResult Result, IReadOnlyList<MatchRank> Ranks)
{
    /// <summary>The only one for whom it is over; null when it is for all.</summary>
    public MatchSeat? Finisher { get; init; }

    /// <summary>The people for whom it is over now, and those who left before.</summary>
    public IEnumerable<MatchSeat> People => Finisher != null ? [Finisher] : Order.Seats.Where(seat => !seat.IsBot);

    /// <summary>By team: the most points that it was ever behind the leader.</summary>
    public IReadOnlyDictionary<int, int> Deficits { get; init; } = new Dictionary<int, int>();

    /// <summary>What quests count and the result doesn't tell: blocks broken, skills used.</summary>
    public IReadOnlyDictionary<(uint Player, EQuestType Type), int> Deeds { get; init; } = new Dictionary<(uint, EQuestType), int>();

    /// <summary>The clock has decided a match that a side could have won outright.</summary>
    public bool HasTimedOut { get; init; }

    /// <summary>By slot: until the player was out for good, or else until the end.</summary>
    public IReadOnlyDictionary<int, int> SecondsSurvived { get; init; } = new Dictionary<int, int>();
}

/// <summary>A player has given up while still in, or stayed away too long. The match goes on; the result is for this player alone.</summary>
/// <param name="IsExcused">The player never got in: a client gives up by itself when its line is too slow for a match.</param>
public sealed record MatchQuit(MatchOrder Order, MatchSeat Seat, SCMatchResult Result, bool IsExcused);

/// <summary>The result is about to go to this account: for the fields that are each receiver's own.</summary>
public sealed record ResultSending(Account Account, SCMatchResult Result);

/// <summary>A match broke down. It counts for nothing, and everybody is on the way to the lobby.</summary>
public sealed record MatchAborted(MatchOrder Order);

/// <summary>Somebody leaves their room, if any, before its match or after it. The redirect to "game" follows.</summary>
public sealed record LeftRoom(Account Account);
