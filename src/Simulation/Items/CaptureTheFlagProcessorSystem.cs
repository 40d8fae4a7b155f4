/*
 * Collects flag reports in two queues as they arrive and applies them in Update, base counts first
 * and carriers after, announcing each applied report with a second event.
 */
namespace Kiv.Simulation.Items;

/// <summary>Does what the judge has decided about flags: which player has one, and how many each base holds.</summary>
public sealed class CaptureTheFlagProcessorSystem(GameCore core) : GameSystem(core)
{
    private readonly Queue<FlagBaseStateChangeReqEventData> _bases = new();
    private readonly Queue<PlayerFlagStateReqEventData> _carriers = new();

    public override ESystemOrder Order => ESystemOrder.kCaptureTheFlagSystem;

    public override void Initailize()
    {
        Listen<FlagBaseStateChangeReqEventData>(_bases.Enqueue);
        Listen<PlayerFlagStateReqEventData>(_carriers.Enqueue);
    }

    public override void Update(float timeDelta)
    {
        while (_bases.TryDequeue(out var change))
        {
            // A report for a cell without a flag base is dropped, and nothing is announced.
            if (Core.TileAt(change.Coord)?.FlagBase is not { } flagBase)
                continue;
            // The report holds the new total, not a difference: 3 means three flags.
            flagBase.FlagCount = change.FlagCount;
            Core.Events.SendEvent(new FlagBaseStateChangedEventData(change.Coord, change.FlagCount, flagBase.TeamID, change.Player));
        }
        while (_carriers.TryDequeue(out var change))
        {
            Core.Events.SendEvent(new PlayerFlagStateChangedEventData(change.Player, change.HasFlag));
            // The judging side has already set this value; a match that only receives the report
            // gets it here.
            change.Player.SetFlag(change.HasFlag);
        }
    }
}
