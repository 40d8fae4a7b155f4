using Kiv.Simulation.Referee;
using Kiv.Tables.Economy.Quests;

namespace Kiv.Server;

/// <summary>The players and settings of a match; see <see cref="Matches.Start"/>.</summary>
/// <param name="Room">The room with the mode and the map. Players who rejoin and observers are sent the same object, so don't change it
/// after the start.</param>
public sealed record MatchOrder(SCMatchRoomJoined Room, IReadOnlyList<MatchSeat> Seats)
{
    /// <summary>The open ids of the players who only watch.</summary>
    public IReadOnlyList<string> Observers { get; init; } = [];

    /// <summary>The length of the match in seconds. Without it the mode's own length applies.</summary>
    public float? Duration { get; init; }

    /// <summary>The ids of the skill speeds that the owner of a custom room has chosen.</summary>
    public (int SuperSkill, int BasicSkill)? SkillSpeeds { get; init; }

    /// <summary>If true, the match doesn't count for the ladder.</summary>
    public bool IsBreaktime { get; init; }

    public GameMode Mode => Room.game_mode;

    /// <summary>True if only one person plays, with and against computer players.</summary>
    public bool IsForOne => Seats.Count(static seat => !seat.IsBot) == 1;
}

/// <param name="OpenId">A computer player's id may belong to no account.</param>
/// <param name="Player">Character, team, skills, cores and pet. If <c>AI</c> is set, the computer plays. <c>SkillLevels</c> also lists the
/// super skills that the player may change to during the match.</param>
public sealed record MatchSeat(int Slot, string OpenId, MatchPlayer Player)
{
    public bool IsBot => Player.AI != null;

    /// <summary>The boosts of hot times that the player had when the match began.</summary>
    public IReadOnlyList<HottimeBoost> Boosts { get; init; } = [];
}

/// <summary>
/// A match is over, for everybody or for one player who is out for good and may leave. Listeners pay the rewards and add them to the
/// result, which is then sent to these players.
/// </summary>
/// <param name="Result">One entry for each of the sixteen slots. Players who left early have MRT_QUIT, and got their result then.</param>
/// <param name="Ranks">The best side comes first. A player's UID is the number of their slot.</param>
public sealed record MatchEnded(MatchOrder Order, SCMatchResult Result, IReadOnlyList<MatchRank> Ranks)
{
    /// <summary>The one player for whom the match is over, or null if it is over for everybody.</summary>
    public MatchSeat? Finisher { get; init; }

    /// <summary>The people for whom the match is over now, and those who left it early.</summary>
    public IEnumerable<MatchSeat> People => Finisher != null ? [Finisher] : Order.Seats.Where(seat => !seat.IsBot);

    /// <summary>By slot: the outcomes of the players who were out for good and left before the end. They haven't quit.</summary>
    public IReadOnlyDictionary<int, MatchResult.MatchResultType> Finishes { get; init; } = new Dictionary<int, MatchResult.MatchResultType>();

    /// <summary>By team: the greatest number of points by which the team was behind the leader in the second half of the match.</summary>
    public IReadOnlyDictionary<int, int> LateDeficits { get; init; } = new Dictionary<int, int>();

    /// <summary>Actions that quests count but the result doesn't contain, such as broken blocks and used skills.</summary>
    public IReadOnlyDictionary<(uint Player, EQuestType Type), int> Deeds { get; init; } = new Dictionary<(uint, EQuestType), int>();

    /// <summary>How often each player has used each skill.</summary>
    public IReadOnlyDictionary<(uint Player, int SkillId), int> SkillUses { get; init; } = new Dictionary<(uint, int), int>();

    /// <summary>The time ran out in a mode in which a side could have won earlier.</summary>
    public bool HasTimedOut { get; init; }

    /// <summary>The slots of people for whom the server has played too much of the match. They earn nothing, but can lose rating.</summary>
    public IReadOnlyList<int> Absent { get; init; } = [];

    /// <summary>Those of the <see cref="Absent"/> who never got into the match, and so don't lose rating either.</summary>
    public IReadOnlyList<int> Excused { get; init; } = [];

    /// <summary>By slot: the seconds until the player was out for good, or until the end of the match.</summary>
    public IReadOnlyDictionary<int, int> SecondsSurvived { get; init; } = new Dictionary<int, int>();
}

/// <summary>
/// A player has left a match before being out of it, or stayed away too long. The match goes on, and only this player gets the result.
/// </summary>
/// <param name="IsExcused">
/// The player never got into the match, and left it early. This costs no credit and no rating, because a client gives up by itself if its
/// connection is too slow.
/// </param>
public sealed record MatchQuit(MatchOrder Order, MatchSeat Seat, SCMatchResult Result, bool IsExcused)
{
    /// <inheritdoc cref="MatchEnded.SkillUses"/>
    public IReadOnlyDictionary<(uint Player, int SkillId), int> SkillUses { get; init; } = new Dictionary<(uint, int), int>();
}

/// <summary>The result is about to be sent to this account. Listeners fill in the fields that differ for each player.</summary>
public sealed record ResultSending(Account Account, SCMatchResult Result);

/// <summary>A player leaves their room, before or after its match. Then the player's session is redirected to "game".</summary>
public sealed record LeftRoom(Account Account);
