namespace Kiv.Simulation.Referee;

/// <summary>
/// The rule for carrying acorns and balls to a base. Each goal scores a point and returns the flag to where it was found; a trapped carrier
/// drops it on the spot.
/// </summary>
internal sealed class Flags : ModeRule
{
    private const float SecondsUntilBack = 1;

    private readonly SingleGameCore _core;
    private readonly Scoreboard _scores;
    private readonly StCellCoord[] _homes;
    private int _goals;

    public Flags(SingleGameCore core, Scoreboard scores)
    {
        _core = core;
        _scores = scores;
        _homes = [.. core.GetTileObjects<FlagItemObject>().Select(flag => flag.Coordinate)];
        core.Events.RegisterEventCallback<FlagBaseStateChangedEventData>(OnGoal);
        core.Events.RegisterEventCallback<InBubbledEventData>(trapped => Drop(trapped.TargetPlayer));
    }

    public override void OnLeave(Player player) => Drop(player);

    private void OnGoal(FlagBaseStateChangedEventData goal)
    {
        if (goal.Player == null)
            return;
        _scores.AddScore(goal.Player, 1);
        if (_homes.Length > 0)
            LayFlag(_homes[_goals++ % _homes.Length], SecondsUntilBack);
    }

    private void Drop(Player player)
    {
        if (!player.HasFlag)
            return;
        _core.Events.SendEvent(new PlayerFlagStateReqEventData(player, HasFlag: false));
        LayFlag(player.TargetCoord, 0);
    }

    private void LayFlag(StCellCoord coord, float delay) => _core.Events.SendEvent(new PublishItemEventData(
        new PublishItemEventData.StReservation(
            coord, ItemObject.FlagItemID, _core.NewItemUID(), _core.CurrentTime + delay, EItemDropReason.kFlagRegen)));
}
