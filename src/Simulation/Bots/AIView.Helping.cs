namespace Kiv.Simulation.Bots;

/// <summary>
/// How a computer player helps a beginner: in the same team by trapping rivals near the beginner, but leaving it to the beginner to pop them;
/// in the other team by giving way.
/// </summary>
public sealed partial class AIView
{
    /// <summary>How far from the beginner the player looks for rivals.</summary>
    private const float HelpRange = 6;

    /// <summary>How far the player goes from the beginner at most.</summary>
    private const float FarAway = 10;

    /// <summary>How far the player keeps from trapped rivals whom they leave to others.</summary>
    private const float AsideRange = 3;

    private const int StepsAside = 6;

    /// <summary>The seconds at the beginning of a match in which the first pop is left to the beginner.</summary>
    private const float BeginnersTime = 60;

    /// <summary>After this share of the match, the player leaves the next pop to a weak opponent even at a tie.</summary>
    private const float LateShare = 0.75f;

    /// <summary>A team that is ahead by so many points, and by this share of its points, is far ahead.</summary>
    private const int FarPoints = 2;
    private const float FarShare = 0.2f;

    /// <summary>A rival who gets free in this many seconds is no longer left to the beginner.</summary>
    private const float LastChance = 2;

    /// <summary>The share of players whom the hunters in tag want to catch until the end if there is a weak opponent.</summary>
    private const float CaughtShare = 0.4f;

    /// <summary>How near a hunter comes to a runner whom they spare.</summary>
    private const float ProwlRange = 4.5f;

    /// <summary>The number of points by which the team is ahead of the other one, or of the weak opponent.</summary>
    private int Lead => Core.TryGetScoreInfo(out var info) && info is { } score
        ? (int)score.GetTeamScore((uint)Player.OriginTeamId) - (int)(WeakRivalUID is { } uid && Core.GetPlayerByUID(uid) is { } weak
            ? score.GetTeamScore((uint)weak.OriginTeamId) : score.GetFirstOtherTeamScore((uint)Player.OriginTeamId))
        : 0;

    /// <summary>The beginner whom the player helps; null while the beginner can't pop anybody.</summary>
    private Player? Beginner => BeginnerUID is { } uid && Core.GetPlayerByUID(uid) is { State: Player.PlayerNeutralState } beginner ? beginner : null;

    /// <summary>The weak opponent; null while they are out. Then the match should soon end, so nobody gives way.</summary>
    private Player? WeakRival => WeakRivalUID is { } uid && Core.GetPlayerByUID(uid) is { State: not Player.PlayerDeadState } weak ? weak : null;

    /// <summary>
    /// Once the team is ahead, the player leaves further points to the beginner, or to the weak opponent. This keeps the match close, and the
    /// beginner decides it. For other people, the player does so only while the team is far ahead. When all people are out, the match should soon
    /// end. In the last phase, team-mates of people defend the lead.
    /// </summary>
    private bool LeavesPoints() => BeginnerUID != null || WeakRival != null ? Lead > 0
        : KeepsClose && IsFar(Lead) && !(Core.EnabledFeverMode && PeopleInTeam > 0)
            && Core.Players.Exists(static player => !player.IsAI && player.State is not Player.PlayerDeadState);

    private int PeopleInTeam => Core.Players.Count(other => !other.IsAI && other.OriginTeamId == Player.OriginTeamId);

    /// <summary>Whether so many points between the teams are a big part of the leader's points.</summary>
    private bool IsFar(int points) => points >= FarPoints && Core.TryGetScoreInfo(out var score) && points >= FarShare * score!.TeamScoreMap.Values.Max();

    /// <summary>
    /// Whether the player leaves trapped rivals to the beginner, or to nobody in favour of a weak opponent. While the beginner can't pop
    /// anybody, the player does. Unless the team is ahead or the match has just begun, the player also pops rivals who are about to get free.
    /// Otherwise matches with a hesitant beginner would end without a pop.
    /// </summary>
    private bool LeavesPops() => Core.Type == EGameModeType.kJuggernaut ? LeavesCrown()
        : BeginnerUID != null
        ? Beginner != null && (LeavesPoints() || Lead == 0 && Core.PlayTime < BeginnersTime || !IsTrappedRivalAboutToEscape())
        : LeavesPoints() || WeakRival != null && Lead == 0 && Core.PlayTime > LateShare * Core.PlayDuration;

    /// <summary>
    /// Whether the player leaves the pop of this rival to others. In survival, people come further with each computer player who is popped, so there
    /// only people are spared.
    /// </summary>
    private bool IsLeftToOthers(Player rival) =>
        rival.IsInBalloonState && (Core.Type != EGameModeType.kSurvival || BeginnerUID != null || !rival.IsAI);

    /// <summary>
    /// In tag, hunters take their time while a weak opponent is still free. If they have already caught enough players for this point of the match,
    /// they catch nobody on purpose. Otherwise almost nobody would be left when the exits open.
    /// </summary>
    private void SpareRunners()
    {
        if (!Player.HasZombiePolymorphBuff || WeakRival is not { HasZombiePolymorphBuff: false })
            return;
        var caught = Core.Players.Count(static player => player.HasZombiePolymorphBuff);
        if (caught >= Core.Players.Count * CaughtShare * Core.PlayTime / Core.PlayDuration)
            _sight.Spare(static _ => true);
    }

    /// <summary>A hunter runs behind a runner whom they spare, so that the hunt goes on, but keeps at a distance.</summary>
    private bool Prowl()
    {
        _goalPlayer = Core.Type == EGameModeType.kZombie ? _sight.FindSpared() : null;
        _goal = EGoal.Walk;
        return _goalPlayer != null && GoToBest(static (view, cell, steps) =>
            Vector2.Distance(view._board.CellAt(cell).Center, view._goalPlayer!.Position) is >= ProwlRange and var distance && steps > 0 && !view.Avoids(cell)
                ? 1 / (distance + view._random.NextFloat()) : 0);
    }

    private bool IsTrappedRivalAboutToEscape() => _sight.FindRival(static rival => rival.IsInBalloonState) is { } trapped
        && trapped.CapturedTimeInfo.GetTimeLeftInMs(Core.CurrentTimestamp).MsToSec() < LastChance;

    private bool HelpBeginner()
    {
        if (Beginner is not { } beginner)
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
