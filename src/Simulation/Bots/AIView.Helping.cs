namespace Kiv.Simulation.Bots;

/// <summary>How a computer player helps a beginner in the team: by trapping rivals near the beginner, who can then pop them.</summary>
public sealed partial class AIView
{
    /// <summary>How far from the beginner the player looks for rivals.</summary>
    private const float HelpRange = 6;

    /// <summary>The player leaves a trapped rival to the beginner only if the beginner is so near.</summary>
    private const float PopRange = 3;

    /// <summary>How far the player goes from the beginner at most.</summary>
    private const float FarAway = 10;

    /// <summary>How far the player keeps from trapped rivals whom they leave to others.</summary>
    private const float AsideRange = 3;

    private const int StepsAside = 6;

    private const float ItemRange = 6;

    /// <summary>A beginner who has stood still for so long isn't playing.</summary>
    private const float BeginnerRests = 20;

    /// <summary>For how many milliseconds the player leaves a trapped rival to the beginner.</summary>
    private const uint PatienceMs = 2000;

    /// <summary>By how many points the rivals of a beginner's team may lead in the first half of the match.</summary>
    private const int EarlyLead = 1;

    /// <summary>In the second half, they stay at least so many points behind.</summary>
    private const int LateGap = 2;

    /// <summary>From this lead on, a beginner's mates play at the gentlest level.</summary>
    private const int EasyLead = 3;

    private const int GentlestLevel = 901;

    /// <summary>Where everybody plays alone, a beginner's rival can have this many points before they wait for the beginner.</summary>
    private const int FreePoints = 2;

    private const int HighestLevel = 6;

    /// <summary>The ids of the gentle levels begin here. Better rivals don't change their level.</summary>
    private const int GentleLevels = 900;

    /// <summary>For how long the rivals are gentle after the beginner was trapped.</summary>
    private const float GentleSeconds = 12;

    /// <summary>For how long the rivals in the team lesson keep away from the beginner after the beginner was trapped or popped.</summary>
    private const float RoomSeconds = 15;

    /// <summary>By how many points a team of two leads clearly.</summary>
    private const int ClearLead = 4;

    /// <summary>Only players whom somebody has set to "Hard" have this level or a higher one.</summary>
    private const int HardLevel = 9;

    /// <summary>When a person of each team last walked or had a bubble.</summary>
    private readonly Dictionary<int, float> _playedAt = [];

    private float _gentleUntil;
    private float _roomUntil;
    private bool _leavesPoints;
    private bool _leavesFlags;

    /// <summary>
    /// The team needs the beginner, so the player leaves pops near the beginner to them. But while the beginner is trapped or popped, the rivals
    /// would get free before the beginner came. If the beginner doesn't play, the team pops only one rival and brings home only one flag, to show
    /// what the match is about. The team lesson has rules of its own.
    /// </summary>
    private void LeavePopsToBeginner()
    {
        // Those who hunt the king together aren't a team, and the crown must change hands.
        if (BeginnerUID is not { } uid || Core.GetPlayerByUID(uid) is not { } beginner || _sight.IsRival(beginner)
            || Core.Type == EGameModeType.kJuggernaut || LeavesAlone != null)
            return;
        var plays = Plays(beginner);
        var rests = !plays && Core.Players.Exists(player => player.Team == Player.Team && player.KillCount > 0);
        _leavesFlags = Core.TryGetScoreInfo(out var score) && !plays && score!.GetTeamScore((uint)Player.OriginTeamId) > 0;
        var range = rests ? float.MaxValue : beginner.State is Player.PlayerNeutralState ? PopRange : 0;
        _sight.Spare(rival => rival.IsInBalloonState
            && (rests || Core.CurrentTimestamp < rival.CapturedTimeInfo.StartTimeInGameTS + PatienceMs)
            && Vector2.Distance(rival.Position, beginner.Position) <= range);
        // A match that the mates win by far would bore the beginner.
        if (score?.TeamScoreMap.Count == 2 && Core.CurrentGameMode.CanReviveAfterDeath())
        {
            var lead = 2 * (int)score.GetTeamScore((uint)Player.OriginTeamId) - score.TeamScoreMap.Values.Sum(static points => (int)points);
            SetAiLevel(lead >= EasyLead ? GentlestLevel : (int)Player.AILevel);
        }
    }

    /// <summary>Whether the person, or another one in their team, has lately walked or placed a bubble.</summary>
    private bool Plays(Player person)
    {
        var acts = person.UsedBubbleCount > 0 || person.Toward != EDirectionType.kNone;
        var plays = acts || Core.CurrentTime <= _playedAt.GetValueOrDefault(person.Team, float.MinValue) + BeginnerRests;
        if (acts || (plays && IsOut(person)))
            _playedAt[person.Team] = Core.CurrentTime;
        return plays;
    }

    /// <summary>Whether there are people among the rivals, but none of them plays. Call it at each look, because it remembers who has moved.</summary>
    private bool AreRivalsIdle() =>
        Core.Players.FindAll(player => !player.IsAI && _sight.IsRival(player)) is { Count: > 0 } people && !people.Exists(Plays);

    /// <summary>
    /// The rivals of a beginner play better while they are behind, so that they stay a danger. But whenever the beginner has been trapped, they are
    /// gentle for a while. Those who have as many points as the beginner leave the next ones to others. The rivals of a beginner's team may lead by a
    /// little at first, and stay just behind later. But a beginner who stands still gets no such help from the rivals of the team.
    /// </summary>
    private void PressBeginner()
    {
        if (BeginnerUID is not { } uid || Core.GetPlayerByUID(uid) is not { } beginner || !_sight.IsRival(beginner)
            || !Core.CurrentGameMode.CanReviveAfterDeath())
            return;
        if (beginner.State is not Player.PlayerNeutralState)
            _gentleUntil = Core.CurrentTime + GentleSeconds;
        if (!Core.TryGetScoreInfo(out var score))
        {
            GiveRoom(beginner);
            return;
        }
        var (theirs, own) = ((int)score!.GetTeamScore((uint)beginner.OriginTeamId), (int)score.GetTeamScore((uint)Player.OriginTeamId));
        var plays = Plays(beginner) || PlaysAlone;
        var enough = PlaysAlone ? Math.Max(theirs, FreePoints)
            : Core.PlayTime < Core.PlayDuration / 2 ? theirs + EarlyLead : Math.Max(theirs - LateGap, 1);
        // The crown must change hands, so nobody spares the king.
        var spares = plays && Core.Type != EGameModeType.kJuggernaut;
        _leavesPoints = spares && own >= enough;
        if (spares)
            _sight.Spare(rival => rival.IsInBalloonState && own + (rival.Bounty ?? 1) > enough);
        if (Player.AILevel >= GentleLevels)
            SetAiLevel(theirs <= own || Core.CurrentTime < _gentleUntil ? (int)Player.AILevel : Math.Min(theirs - own, HighestLevel));
    }

    /// <summary>
    /// The team lesson has no referee, and so no scores. There, only one rival at a time goes near a beginner who plays, and none for a while after
    /// the beginner was trapped or popped.
    /// </summary>
    private void GiveRoom(Player beginner)
    {
        var plays = Plays(beginner);
        if (beginner.State is not Player.PlayerNeutralState)
            _roomUntil = Core.CurrentTime + RoomSeconds;
        else if (Core.CurrentTime < _roomUntil || (plays && IsAnotherNearer(beginner)))
            _sight.Spare(rival => rival == beginner);
    }

    /// <summary>Whether another rival is nearer to the beginner, who can't fight against two.</summary>
    private bool IsAnotherNearer(Player beginner)
    {
        foreach (var mate in _sight.Friends)
        {
            if (mate.State is Player.PlayerNeutralState
                && Vector2.Distance(mate.Position, beginner.Position) < Math.Min(HelpRange, _sight.DistanceTo(beginner)))
                return true;
        }
        return false;
    }

    /// <summary>
    /// In a match of two against two, one good player can crush the other team. So computer players who lead clearly leave trapped rivals to a person in
    /// their team, or let them get free, unless the match is quiet. Those whom somebody has set to "Hard" don't.
    /// </summary>
    private void KeepLeadSmall()
    {
        if (Core.Players.Count != 4 || _board.IsQuiet || Player.AILevel is >= HardLevel and < GentleLevels
            || !Core.TryGetScoreInfo(out var score) || score!.TeamScoreMap.Count != 2)
            return;
        var own = (int)score.GetTeamScore((uint)Player.OriginTeamId);
        if (2 * own - score.TeamScoreMap.Values.Sum(static points => (int)points) >= ClearLead)
            _sight.Spare(static rival => rival.IsInBalloonState);
    }

    private bool HelpBeginner()
    {
        if (BeginnerUID is not { } uid || Core.GetPlayerByUID(uid) is not { State: Player.PlayerNeutralState } beginner || _sight.IsRival(beginner))
            return false;
        Player? nearest = null;
        foreach (var rival in _sight.Rivals)
        {
            if (!rival.IsInBalloonState && Way(rival) < (nearest == null ? HelpRange : Way(nearest)))
                nearest = rival;
        }
        return nearest != null ? GoForRival(nearest) : _sight.DistanceTo(beginner) > FarAway && GoTowards(beginner.TargetCoord);

        float Way(Player rival) => Vector2.Distance(rival.Position, beginner.Position);
    }

    /// <summary>The player leaves the items near a beginner to them, because most come from boxes that the beginner has broken.</summary>
    private bool IsForBeginner(int cell) => BeginnerUID is { } uid && Core.GetPlayerByUID(uid) is { State: Player.PlayerNeutralState } beginner
        && !_sight.IsRival(beginner) && Vector2.Distance(_board.CellAt(cell).Center, beginner.Position) <= ItemRange;

    /// <summary>Whether the player won't come back any more.</summary>
    private bool IsOut(Player player) => player.State is Player.PlayerDeadState && (player.Life < 1 || !Core.CurrentGameMode.CanReviveAfterDeath());

    /// <summary>
    /// Goes away from a trapped rival whom the player leaves to others. A player who stood beside the bubble without popping it would look
    /// broken.
    /// </summary>
    private bool StepAside(Player? spared)
    {
        if (spared == null || _sight.DistanceTo(spared) > AsideRange)
            return false;
        _goalPlayer = spared;
        _goal = EGoal.Walk;
        return GoToBest(static (view, cell, steps) => steps > StepsAside || view._board.IsThreatened(cell) ? 0
            : Vector2.Distance(view._board.CellAt(cell).Center, view._goalPlayer!.Position) + view._random.NextFloat());
    }

    private bool IsNearSpared(int cell)
    {
        foreach (var spared in _sight.Spared)
        {
            if (Vector2.Distance(_board.CellAt(cell).Center, spared.Position) <= AsideRange)
                return true;
        }
        return false;
    }
}
