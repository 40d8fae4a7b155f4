namespace Kiv.Simulation.Referee;

/// <summary>
/// All players form one team against the spouts. Only a team-mate can free a trapped player. The team scores a point for every
/// second in which anybody survives.
/// </summary>
internal sealed class HoldOut : ModeRule
{
    private readonly SingleGameCore _core;
    private readonly Scoreboard _scores;
    private int _seconds;

    public HoldOut(SingleGameCore core, Scoreboard scores)
    {
        (_core, _scores) = (core, scores);
        foreach (var role in core.Players.Select(player => player.Role).OfType<SinglePlayerRole>())
            role.IsAutoEscapeEnabled = false;
    }

    public override bool IsDecided => _core.Players.TrueForAll(static player => player.State is Player.PlayerDeadState);

    public override void Update(float timeDelta)
    {
        foreach (var player in _core.Players)
        {
            if (player.IsInBalloonState && player.CapturedTimeInfo.GetTimeLeftInMs(_core.CurrentTimestamp) <= 0)
                _core.TryPop(player);
        }
        for (; _seconds < (int)_core.PlayTime; _seconds++)
            _scores.AddSharedScore(team: 0, 1);
    }
}
