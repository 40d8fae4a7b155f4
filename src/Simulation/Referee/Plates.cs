/*
 * Constructing the class subscribes its handler to the trigger events, and those events alone
 * drive it from then on. The handler matches a plate to its spouts by tag, then sends a bubble
 * event for random free cells near each spout.
 */
namespace Kiv.Simulation.Referee;

/// <summary>
/// Plates in the floor. When a player steps on a plate, the spout that belongs to it throws bubbles round itself. Then the plate
/// doesn't work for some seconds.
/// </summary>
internal sealed class Plates : ModeRule
{
    private const float SecondsToRest = 8;
    private const int Bubbles = 4;
    private const int Reach = 3;
    private const int Power = 2;

    private readonly SingleGameCore _core;
    /// <summary>
    /// Holds only plates that have already worked. For any other plate the lookup gives 0, so it is
    /// ready from the start.
    /// </summary>
    private readonly Dictionary<Tile, float> _readyAt = [];

    public Plates(SingleGameCore core)
    {
        _core = core;
        core.Events.RegisterEventCallback<TileTriggerEventData>(OnTrigger);
    }

    private void OnTrigger(TileTriggerEventData trigger)
    {
        var plate = trigger.TargetTile;
        if (trigger.TriggerType != ETriggerSet.kPlayerEnter || _core.CurrentTime < _readyAt.GetValueOrDefault(plate) || !_core.HasStarted
            || !plate.ObjectCaches.Any(static thing => thing.Specialty.HasSpecialty(EMapObjectSpecialty.kContentTrigger)))
            return;
        // Several spouts can share a tag, and each throws its own bubbles: two matches give up to
        // 8.
        foreach (var spout in _core.GetTileObjects<TileObject>())
        {
            if (spout.Specialty.IsBubbleSpitter() && spout.Tag == plate.TriggerData)
                Spit(spout);
        }
        // The rest starts even if no spout matched. A plate used at 20 works again from 28 on.
        _readyAt[plate] = _core.CurrentTime + SecondsToRest;
    }

    private void Spit(TileObject spout)
    {
        // The pattern also drops null tiles. The shuffle reorders this list in place, so it must
        // be built first.
        var cells = _core.TilesAround(spout.Coordinate, Reach).Where(static tile => tile is { CanPass: true, CanPlaceBubble: true }).ToList();
        _core.Environment.Random.Shuffle(cells);
        // With fewer than four free cells, each gets one bubble; with none, nothing is sent.
        foreach (var cell in cells.Take(Bubbles))
        {
            _core.Events.SendEvent(new PlacedBubbleEventData(
                spout.UID, UIDHolder.NewLocalUID(_core, UIDBase.Bubble), Bubble.PlainBubble, ShadowId: 0, cell.Coordinate, Power,
                (uint)_core.GameModeConfig.CloverSpoutBubbleDelay, _core.CurrentTimestamp, CellCoordUtil.CalcDirectinType(spout.Coordinate, cell.Coordinate)));
        }
    }
}
