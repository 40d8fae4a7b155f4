namespace Kiv.Simulation.Referee;

/// <summary>
/// The rule for carrying acorns and balls to a base. Each goal scores a point and returns the flag to where it was found; a trapped carrier
/// drops it on the spot. One that is crushed comes back as well.
/// </summary>
internal sealed class Flags : ModeRule
{
    private const float SecondsUntilBack = 1;

    private readonly SingleGameCore _core;
    private readonly Scoreboard _scores;
    private readonly StCellCoord[] _homes;
    private int _returns;

    public Flags(SingleGameCore core, Scoreboard scores)
    {
        _core = core;
        _scores = scores;
        _homes = [.. core.GetTileObjects<FlagItemObject>().Select(flag => flag.Coordinate)];
        core.Events.RegisterEventCallback<FlagBaseStateChangedEventData>(OnGoal);
        core.Events.RegisterEventCallback<InBubbledEventData>(trapped => Drop(trapped.TargetPlayer));
        // By a giant, a pushed block, a landing owl, or somebody who comes back on its cell.
        core.Events.RegisterEventCallback<TileObjectChangeEventData>(change =>
        {
            if (change is { TileObj: FlagItemObject, ChangeType: ETileObjectChange.kDestroyed })
                BringBack();
        });
    }

    public override void OnLeave(Player player) => Drop(player);

    private void OnGoal(FlagBaseStateChangedEventData goal)
    {
        if (goal.Player == null)
            return;
        _scores.AddScore(goal.Player, 1);
        BringBack();
    }

    /// <summary>Each place gets one in turn, but none that has one already.</summary>
    private void BringBack()
    {
        if (_homes.Length == 0)
            return;
        var next = _returns++;
        var inTurn = Enumerable.Range(next, _homes.Length).Select(turn => _homes[turn % _homes.Length]);
        LayFlag(inTurn.FirstOrDefault(home => _core.GetTileObject<FlagItemObject>(home) == null, _homes[next % _homes.Length]), SecondsUntilBack);
    }

    private void Drop(Player player)
    {
        if (!player.HasFlag)
            return;
        _core.Events.SendEvent(new PlayerFlagStateReqEventData(player, HasFlag: false));
        // Who leaves while it flies may be over a wall.
        if (_core.TileAt(player.TargetCoord)?.CanMoveThrough(inTheAir: false) == true)
            LayFlag(player.TargetCoord, 0);
        else
            BringBack();
    }

    private void LayFlag(StCellCoord coord, float delay) => _core.Events.SendEvent(new PublishItemEventData(
        new PublishItemEventData.StReservation(
            coord, ItemObject.FlagItemID, _core.NewItemUID(), _core.CurrentTime + delay, EItemDropReason.kFlagRegen)));
}
