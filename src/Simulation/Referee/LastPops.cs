namespace Kiv.Simulation.Referee;

/// <summary>
/// If a match would end in a draw while only one side has trapped players, these are popped for the rivals who trapped them. Players who trapped
/// themselves aren't popped, because nobody would get the point.
/// </summary>
internal sealed class LastPops : ModeRule
{
    private readonly SingleGameCore _core;
    private readonly Scoreboard _scores;
    private readonly Dictionary<Player, Player?> _trappers = [];

    public LastPops(SingleGameCore core, Scoreboard scores)
    {
        (_core, _scores) = (core, scores);
        core.Events.RegisterEventCallback<InBubbledEventData>(trap => _trappers[trap.TargetPlayer] =
            core.Players.Find(other => other.Team != trap.TargetPlayer.Team && trap.BurstInvokePlayers.Contains(other.UID)));
    }

    public override void Finish()
    {
        var trapped = _core.Players.FindAll(static player => player.IsInBalloonState);
        if (trapped.DistinctBy(static player => player.OriginTeamId).Count() != 1 || _scores.Rank()[0].Outcome != MatchOutcome.Draw)
            return;
        foreach (var player in trapped)
            if (_trappers.GetValueOrDefault(player) is { } rival)
                _core.TryPop(player, rival);
    }
}
