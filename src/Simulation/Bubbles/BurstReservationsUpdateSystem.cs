namespace Kiv.Simulation.Bubbles;

/// <summary>
/// Keeps a list of the cells that the bubbles on the board will reach. Computer players and the warnings on screen use it.
/// </summary>
public sealed class BurstReservationsUpdateSystem(GameCore core) : GameSystem(core)
{
    private readonly HashSet<StCellCoord> _hotTiles = [];
    private readonly List<StBurst> _bursts = [];
    private bool _isStale;

    public override ESystemOrder Order => ESystemOrder.kMonitoringSystem;

    public override void Initailize()
    {
        Listen<ThrowBubbleEventData>(SetAsDirty);
        Listen<ChangeThrownBubbleStateEventData>(SetAsDirty);
        Listen<ReqKickBubbleEventData>(SetAsDirty);
        Listen<ResKickBubbleEventData>(SetAsDirty);
        Listen<PlaceBubbleEventData>(SetAsDirty);
        Listen<PlacedBubbleEventData>(SetAsDirty);
        Listen<InvokeBurstEventData>(SetAsDirty);
        Listen<TileObjectChangeEventData>(change => _isStale |= change.TileObj is Bubble);
    }

    public override void PostUpdate(float timeDelta)
    {
        // PERF: the list isn't made if nobody listens for it.
        if (!_isStale || !Core.Events.HasCallback<BurstReservationsUpdatedEventData>())
            return;
        _isStale = false;
        _hotTiles.Clear();
        Core.AppendCalcAllBurstReservedInWorld(_bursts);
        foreach (var burst in _bursts)
        {
            if (burst.BurstType is EBurst.kNormal or EBurst.kEnd)
                _hotTiles.Add(burst.Coordinate);
        }
        _bursts.Clear();
        Core.Events.SendEvent(new BurstReservationsUpdatedEventData(_hotTiles));
    }

    private void SetAsDirty(IKivEventData eventData) => _isStale = true;
}
