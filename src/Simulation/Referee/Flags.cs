namespace Kiv.Simulation.Referee;

/// <summary>
/// The rule for modes in which players carry a flag, an acorn or a ball to their base. Each goal scores a point and brings the flag back to
/// its start. A trapped carrier drops the flag where they are. If a flag is crushed, it also comes back.
/// </summary>
internal sealed class Flags : ModeRule
{
    private readonly SingleGameCore _core;
    private readonly Scoreboard _scores;
    private readonly StCellCoord[] _homes;
    private int _returns;
    private int _late;

    public Flags(SingleGameCore core, Scoreboard scores)
    {
        _core = core;
        _scores = scores;
        List<FlagItemObject> flags = [.. core.GetTileObjects<FlagItemObject>()];
        _homes = [.. flags.Select(static flag => flag.Coordinate)];
        // A mode can have fewer flags than the map has places, and can bring them later.
        var mode = core.GameModeConfig;
        var count = mode.ScoringFlagMaxCount > 0 ? Math.Min(mode.ScoringFlagMaxCount, flags.Count) : flags.Count;
        _late = mode.ScoringFlagFirstGenerateInSec > 0 ? count : 0;
        foreach (var flag in flags.Skip(count - _late))
            core.RemoveObjectFromTile(core.TileAt(flag.Coordinate), flag, isRemoveInMatch: true);
        core.Events.RegisterEventCallback<FlagBaseStateChangedEventData>(OnGoal);
        core.Events.RegisterEventCallback<InBubbledEventData>(trapped => Drop(trapped.TargetPlayer));
        // A flag can be crushed by a giant, a pushed block, a landing owl, or a player who comes back on its cell.
        core.Events.RegisterEventCallback<TileObjectChangeEventData>(change =>
        {
            if (change is { TileObj: FlagItemObject, ChangeType: ETileObjectChange.kDestroyed })
                BringBack();
        });
    }

    /// <summary>How many seconds it takes until a lost flag is back. First there is a pause, and then its place glows.</summary>
    private float SecondsUntilBack => (_core.GameModeConfig.FlagGenerateDelayBeforeEffect + _core.GameModeConfig.FlagGenerateEffectDuration).MsToSec();

    public override void Update(float timeDelta)
    {
        for (; _late > 0 && _core.PlayTime >= _core.GameModeConfig.ScoringFlagFirstGenerateInSec; _late--)
            BringBack();
    }

    public override void OnLeave(Player player) => Drop(player);

    private void OnGoal(FlagBaseStateChangedEventData goal)
    {
        if (goal.Player == null)
            return;
        _scores.AddScore(goal.Player, _core.GameModeConfig.ScoringFlagScore);
        BringBack();
    }

    /// <summary>Brings a flag back. The places take turns, and those that already have a flag are left out.</summary>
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
        player.SetFlag(false);
        _core.Events.SendEvent(new PlayerFlagStateReqEventData(player, HasFlag: false));
        // A player who leaves during a flight may be above a wall, where nobody could get the flag.
        if (_core.TileAt(player.TargetCoord)?.CanMoveThrough(inTheAir: false) == true)
            LayFlag(player.TargetCoord, 0);
        else
            BringBack();
    }

    private void LayFlag(StCellCoord coord, float delay) => _core.Events.SendEvent(new PublishItemEventData(
        new PublishItemEventData.StReservation(
            coord, ItemObject.FlagItemID, _core.NewItemUID(), _core.CurrentTime + delay, EItemDropReason.kFlagRegen)));
}
