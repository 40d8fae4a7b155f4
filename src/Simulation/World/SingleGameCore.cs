namespace Kiv.Simulation.World;

/// <summary>A match that is judged on this machine, without a server. The code that runs it decides when it ends.</summary>
public sealed partial class SingleGameCore(SimEnvironment? environment = null) : GameCore(environment)
{
    private readonly Dictionary<uint, PlayerMatchResult> _results = [];
    private TouchLogicSystem? _touchSystem;
    private IDisposable? _expirations;
    private IDisposable? _airplanes;

    public override bool CanProcessSkill => true;

    /// <summary>While this is false, no bubble bursts. Tutorials use it.</summary>
    public bool IsBubbleBurstEnabled { get; set; } = true;

    /// <summary>Returns what a player has done in the match so far.</summary>
    public PlayerMatchResult GetPlayerMatchResult(uint uid)
    {
        if (!_results.TryGetValue(uid, out var result))
            _results.Add(uid, result = new());
        return result;
    }

    public void KillPlayer(uint killerUID) => GetPlayerMatchResult(killerUID).Kills++;

    public void SavePlayer(uint saviourUID) => GetPlayerMatchResult(saviourUID).Saves++;

    public void CapturePlayer(uint ownerUID) => GetPlayerMatchResult(ownerUID).Captures++;

    public void SetGameModeType(EGameModeType type) => Type = type;

    public override void TouchMonster(Player player, Monster monster) => Events.SendEvent(new ReqTouchMonsterEventData(player, monster));

    public void SetSaveBonusEnabled(bool isEnabled)
    {
        if (_touchSystem != null)
            _touchSystem.SaveBonusEnabled = isEnabled;
    }

    public void ChangePlayerStateForcibly<T>(Player player)
        where T : Player.PlayerState, new() => player.Role!.ChangeStateForcibly<T>();

    /// <summary>Brings a popped player back on their cell. For a while nothing can hurt them.</summary>
    public void RespawnPlayer(Player player)
    {
        // The new state reports the return with this time.
        player.LastRespawnTimestaemp = CurrentTimestamp;
        ChangePlayerStateForcibly<Player.PlayerRespawnState>(player);
        IncreaseRespawnCount(player.Team);
        SetPlayerRespawnPosition(player, player.TargetCoord, CurrentTimestamp);
        var safeUntil = GetRespawnSuperMainExpireTimestamp(player);
        switch ((player.Role as SinglePlayerRole)?.RespawnBuff)
        {
            case SinglePlayerRole.RespawnBuffType.kShieldAndSuperman:
                player.ApplySpawnBuffs(safeUntil);
                break;
            case SinglePlayerRole.RespawnBuffType.kShield:
                player.ApplySpawnBarrier(safeUntil);
                break;
        }
    }

    /// <summary>
    /// Decides what happens to a player who was popped. If this is null, the player waits until other code brings them back.
    /// </summary>
    public Func<Player, Player?, StDeathTerms>? JudgeDeath { get; set; }

    /// <summary>
    /// Pops a player without a touch. Returns false if the player is just changing their state, because a
    /// rival may have popped them already.
    /// </summary>
    /// <param name="killer">The rival for whom the pop counts, if any.</param>
    public bool TryPop(Player player, Player? killer = null)
    {
        if (player.Role!.HasNextState)
            return false;
        if (killer != null)
            KillPlayer(killer.UID);
        ChangePlayerStateForcibly<Player.PlayerDeadState>(player);
        ReportDeath(player, killer);
        return true;
    }

    /// <summary>Reports that a player was popped, and how many are left.</summary>
    public void ReportDeath(Player dead, Player? killer)
    {
        var terms = JudgeDeath?.Invoke(dead, killer) ?? new(InGame.ReviveDurationInMs.MsToSec(), false, false, []);
        uint alive = 0;
        foreach (var player in Players)
            alive += player == dead || player.State is Player.PlayerDeadState ? 0u : 1;
        Events.SendEvent(new PlayerDeathEventData(
            dead, killer, terms.Drops, terms.RespawnDelay, alive, CurrentTimestamp, terms.IsPermanent, terms.IsFinale));
        Events.SendEvent(new AliveUserCountEventData(alive));
    }

    /// <summary>Places an item on a cell, now or at a match time.</summary>
    public void InjectItem(int itemId, StCellCoord coord, float? dropTime = null)
    {
        if (TileAt(coord) is { CanPass: true, CanStack: true })
            PublishItem(itemId, coord, dropTime ?? CurrentTime);
    }

    /// <summary>Places an item on a random free cell.</summary>
    public void InjectItem(int itemId)
    {
        foreach (var tile in FindRandomEmptyTile(1))
            PublishItem(itemId, tile.Coordinate, CurrentTime);
    }

    /// <summary>Lets items spring from a place to free cells around it.</summary>
    /// <param name="range">How many cells away they can land.</param>
    /// <param name="flight">How long they fly, in seconds.</param>
    public IReadOnlyList<PlayerDeathEventData.StItemDrop> Scatter(List<int> items, Vector2 from, int range, float flight = 0)
    {
        var tiles = TilesAround(new StCellCoord(from), range)
            .Where(tile => tile is { CanPass: true, CanStack: true } && tile.Find<ItemObject>() == null).ToList();
        Environment.Random.Shuffle(tiles);
        var drops = items.Zip(tiles, (item, tile) => new PlayerDeathEventData.StItemDrop(item, NewItemUID(), tile.Coordinate)).ToArray();
        if (drops.Length > 0)
        {
            Events.SendEvent(new PublishItemEventData(drops.Select(drop => new PublishItemEventData.StReservation(
                drop.Coordinate, drop.ItemID, drop.ItemUID, CurrentTime + flight, EItemDropReason.kDead, from)).ToArray()));
        }
        return drops;
    }

    public uint NewItemUID() => UIDHolder.NewLocalUID(this, UIDBase.Item);

    public override void SetInitialItem(StCellCoord coord, int itemId)
    {
        if (!HasStarted && TileAt(coord) is { HasObject: false } tile)
            AddObjectIntoTile(tile, ItemObject.Create(this, itemId, NewItemUID()));
    }

    public override void RemoveAllTileObjects(StCellCoord coord)
    {
        var now = CurrentTimestamp;
        var crushed = GetTileObjects<TileObjectBase>(coord).Where(static thing => thing is not TileObject { CanPass: true, CanBreak: false })
            .Select(thing => new DestroyedObjectsEventData.DestroyedObject(thing.UID, 0, null, now)).ToArray();
        if (crushed.Length > 0)
            Events.SendEvent(new DestroyedObjectsEventData(crushed, now));
    }

    /// <summary>A bubble on spikes bursts at once. Any other bubble bursts when its time is over and it doesn't slide any more.</summary>
    public override ETileUpdateResultType DetermineBubbleExplode(Bubble bubble)
    {
        if (!IsBubbleBurstEnabled)
            return ETileUpdateResultType.kSuccess;
        var bursts = (!bubble.CheckKicked(this) && IsOnSpikes(bubble.Coordinate)) || (bubble.CheckCanExplode(this) && bubble.CheckExpired(this));
        return bursts ? ETileUpdateResultType.kBubbleBurst : ETileUpdateResultType.kSuccess;
    }

    protected override void OnInitialize()
    {
        _expirations = Events.RegisterEventCallback<TileObjectExpiredEventData>(OnTileObjectExpired);
        _airplanes = Events.RegisterEventCallback<AirPlaneStartEventData>(OnAirPlaneStart);
    }

    protected override void OnFinish()
    {
        base.OnFinish();
        _expirations?.Dispose();
        _airplanes?.Dispose();
    }

    protected override void HandleCoreUpdate(float timeDelta) => UpdateGameCore(timeDelta);

    protected override GameSystem[] CreateOwnSystems()
    {
        _touchSystem = new(this);
        return
        [
            new WarpLogicSystem(this),
            new CaptureTheFlagJudgementSystem(this),
            _touchSystem,
            new ObtainItemSystem(this),
            new ThrowBubbleSystem(this),
            new KickBubbleSystem(this),
            new SkillLogicSystem(this),
            new ActivateEffectOfSkillSystem(this),
            new PlaceBubbleLogicSystem(this),
            new SingleGamePlacedBubbleSystem(this),
            new SpitBubbleSystem(this),
            new ExplodeSystem(this),
            new BurstSystem(this),
            new SingleModeInBurstSystem(this),
        ];
    }

    protected override void OnTileObjectPushDetermined(Player player, TileObjectBase tileObject, Tile to, EDirectionType direction)
    {
        if (!IsFinished && TileAt(tileObject.Coordinate) is { } from)
            PerformTileObjectPush(tileObject, from, to, direction, CurrentTimestamp);
    }

    private void PublishItem(int itemId, StCellCoord coord, float time) => Events.SendEvent(new PublishItemEventData(
        new PublishItemEventData.StReservation(coord, itemId, NewItemUID(), time, EItemDropReason.kAirplane)));

    private void OnTileObjectExpired(TileObjectExpiredEventData expired)
    {
        if (expired.ResultType == ETileUpdateResultType.kKiVObjectExpired)
        {
            Events.SendEvent(new DestroyedObjectsEventData(expired.ObjectInstance.UID, CurrentTimestamp));
            return;
        }
        foreach (var tileObject in TileAt(expired.ObjectInstance.Coordinate)?.ObjectCaches ?? [])
        {
            if (tileObject is SkillTrapObject tack && tack.Specialty.IsSpikeIn())
                tack.Trigger();
        }
    }

    private void OnAirPlaneStart(AirPlaneStartEventData airplane)
    {
        var fall = InGame.AirplaneItemDropDurationInMs * 0.001f;
        var drops = airplane.DropItemList.Where(drop => IngameItemTable.GetTableRow(drop.ItemID) != null)
            .Select(drop => new PublishItemEventData.StReservation(
                drop.Coord, drop.ItemID, NewItemUID(), drop.TimeToShoot + fall, EItemDropReason.kAirplane))
            .ToArray();
        if (drops.Length > 0)
            Events.SendEvent(new PublishItemEventData(drops));
    }

    /// <param name="RespawnDelay">After how many seconds the player comes back; -1 for never.</param>
    /// <param name="IsFinale">Whether this decides the match.</param>
    public readonly record struct StDeathTerms(
        float RespawnDelay, bool IsPermanent, bool IsFinale, IReadOnlyList<PlayerDeathEventData.StItemDrop> Drops);

    /// <summary>What one player has done in a match.</summary>
    public sealed class PlayerMatchResult
    {
        /// <summary>How many trapped rivals the player has popped.</summary>
        public uint Kills { get; set; }

        /// <summary>How many team-mates the player has freed.</summary>
        public uint Saves { get; set; }

        /// <summary>How many rivals the player has trapped.</summary>
        public uint Captures { get; set; }
    }
}
