namespace Kiv.Simulation.Referee;

/// <summary>
/// Acorns and balls to bring home. Each goal pays a point and lays the flag back where it was found; a trapped
/// carrier drops it on the spot.
/// </summary>
internal sealed class Flags
{
    private const float SecondsUntilBack = 1;

    private readonly SingleGameCore _core;
    private readonly Scoreboard _scores;
    private readonly StCellCoord[] _homes;
    private int _goals;

    private Flags(SingleGameCore core, Scoreboard scores)
    {
        _core = core;
        _scores = scores;
        _homes = [.. core.GetTileObjects<FlagItemObject>().Select(flag => flag.Coordinate)];
    }

    /// <summary>Follows the flags until the match ends.</summary>
    public static void Judge(SingleGameCore core, Scoreboard scores)
    {
        var flags = new Flags(core, scores);
        core.Events.RegisterEventCallback<FlagBaseStateChangedEventData>(flags.OnGoal);
        core.Events.RegisterEventCallback<InBubbledEventData>(flags.OnTrapped);
    }

    private void OnGoal(FlagBaseStateChangedEventData goal)
    {
        if (goal.Player == null)
            return;
        _scores.AddScore(goal.Player, 1);
        if (_homes.Length > 0)
            LayFlag(_homes[_goals++ % _homes.Length], SecondsUntilBack);
    }

    private void OnTrapped(InBubbledEventData trapped)
    {
        if (!trapped.TargetPlayer.HasFlag)
            return;
        _core.Events.SendEvent(new PlayerFlagStateReqEventData(trapped.TargetPlayer, HasFlag: false));
        LayFlag(trapped.TargetPlayer.TargetCoord, 0);
    }

    private void LayFlag(StCellCoord coord, float delay) => _core.Events.SendEvent(new PublishItemEventData(
        new PublishItemEventData.StReservation(
            coord, ItemObject.FlagItemID, _core.NewItemUID(), _core.CurrentTime + delay, EItemDropReason.kFlagRegen)));
}
