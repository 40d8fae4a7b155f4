namespace Kiv.Simulation.Bubbles;

/// <summary>Makes everything burst that is due, and then whatever the water reaches, step by step.</summary>
public class ExplodeSystem(GameCore core) : GameSystem(core)
{
    private readonly Queue<(uint UID, uint Timestamp)> _named = [];
    private readonly List<IExplosive> _due = [];
    private readonly List<StBurst> _bursts = [];
    private readonly HashSet<uint> _exploded = [];
    private readonly List<IExplosive> _reached = [];
    private readonly Stack<IExplosive> _wave = [];

    public override ESystemOrder Order => ESystemOrder.kExplodeSystem;

    public override void Initailize()
    {
        Listen<TileObjectExpiredEventData>(OnTileObjectExpired);
        Listen<AdditionalExplosivesEventData>(OnAdditionalExplosives);
    }

    public override void PostUpdate(float timeDelta)
    {
        while (_named.TryDequeue(out var named))
        {
            if (Core.GetTileObject<IExplosive>(named.UID) is not { } explosive)
                continue;
            explosive.ExplodeTimestamp = named.Timestamp;
            _due.Add(explosive);
        }
        if (_due.Count == 0)
            return;

        AppendBursts(_due, _bursts);
        var destroyed = ListExploded();
        _due.Clear();
        // Another system handles the water in this same tick, so the records have to arrive at once.
        if (_bursts.Count > 0)
            Core.Events.SendEventAndBroadCast(new InvokeBurstEventData(_bursts.ToArray()));
        _bursts.Clear();
        if (destroyed.Count > 0)
            Core.Events.SendEventAndBroadCast(new DestroyedObjectsEventData(destroyed, Core.CurrentTimestamp));
    }

    /// <summary>
    /// Adds the water of these explosives, and of all that they set off in turn. Each one bursts only once. An
    /// online match replaces this method.
    /// </summary>
    protected virtual void AppendBursts(List<IExplosive> triggers, List<StBurst> bursts)
    {
        uint timestamp = Core.CurrentTimestamp;
        _reached.AddRange(triggers);
        while (_reached.Count > 0)
        {
            foreach (var explosive in _reached)
            {
                if (_exploded.Add(explosive.UID))
                    _wave.Push(explosive);
            }
            _reached.Clear();
            while (_wave.TryPop(out var explosive))
                explosive.AppendBurst(Core, timestamp, _reached, bursts);
        }
        _exploded.Clear();
    }

    /// <summary>Returns the bubbles that have burst, which now leave the board. Explosions of skills were never on it.</summary>
    private List<DestroyedObjectsEventData.DestroyedObject> ListExploded()
    {
        List<DestroyedObjectsEventData.DestroyedObject> destroyed = [];
        foreach (var burst in _bursts)
        {
            if (burst.BurstType != EBurst.kBlocked)
                Add(burst.Explosive, burst.InvokeTimestamp);
        }
        foreach (var explosive in _due)
            Add(explosive, explosive.ExplodeTimestamp);
        _exploded.Clear();
        return destroyed;

        void Add(IExplosive explosive, uint timestamp)
        {
            if (explosive is TileObjectBase && _exploded.Add(explosive.UID))
                destroyed.Add(new DestroyedObjectsEventData.DestroyedObject(explosive.UID, 0, null, timestamp));
        }
    }

    private void OnTileObjectExpired(TileObjectExpiredEventData expired)
    {
        if (expired is { ResultType: ETileUpdateResultType.kBubbleBurst, ObjectInstance: IExplosive explosive })
            _due.Add(explosive);
    }

    private void OnAdditionalExplosives(AdditionalExplosivesEventData added)
    {
        _due.AddRange(added.ExplosiveList ?? []);
        foreach (uint uid in added.ExplosiveUIDList ?? [])
            _named.Enqueue((uid, added.EventTimestamp));
    }
}
