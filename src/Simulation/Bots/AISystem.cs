namespace Kiv.Simulation.Bots;

/// <summary>
/// What all computer players of a match know about the board: where players can walk, when water comes, and which part the closing field
/// leaves. Afterwards each computer player acts.
/// </summary>
public sealed partial class AISystem : GameSystem, IAICommonDataProvider
{
    /// <summary>The arrival time of water, for cells that no water will reach.</summary>
    public const uint Never = uint.MaxValue;

    /// <summary>So many seconds before the field closes further, players who look ahead begin to leave.</summary>
    private const float SecondsToLeave = 8;

    /// <summary>After so many milliseconds, nobody waits for the water of a remote bubble any more.</summary>
    private const uint RemoteMs = 3000;

    private readonly List<Bubble> _bubbles = [];
    private readonly List<SkillTrapObject> _decoys = [];
    private readonly HashSet<IExplosive> _burst = [];
    private readonly Stack<IExplosive> _chain = new();
    private readonly List<IExplosive> _reached = [];
    private readonly List<StBurst> _water = [];
    private readonly List<(IReadOnlyList<StCellCoord> Cells, uint Time, uint Owner)> _skillWater = [];
    private CellState[] _cells = [];
    private bool[] _spikes = [];
    private bool _isStale = true;
    private CellGroups? _covers;
    private Bubble? _preview;
    private int _previewID;
    private int _forgotten;
    private (StCellCoord BottomLeft, StCellCoord TopRight)? _field;
    private (StCellCoord BottomLeft, StCellCoord TopRight)? _nextField;
    private float _nextFieldComes;

    public AISystem(GameCore core)
        : base(core)
    {
        core.AICommonDataProvider = this;
        Search = new(this);
        RivalSearch = new(this);
    }

    public override ESystemOrder Order => ESystemOrder.kAISystem;

    public int Width { get; private set; }

    public int Height { get; private set; }

    /// <summary>Searches the whole board from one cell. The computer players take turns with it.</summary>
    public CellSearch Search { get; }

    /// <summary>A second search, for the ways that other players could take.</summary>
    public CellSearch RivalSearch { get; }

    public GameCore World => Core;

    /// <summary>The copies of players that burst on those who touch them.</summary>
    public IReadOnlyList<SkillTrapObject> Decoys => _decoys;

    /// <summary>Changes with each change of the board.</summary>
    public int Version { get; private set; }

    public ReadOnlySpan<CellState> Cells => _cells;

    private uint StandsFor => (uint)Core.InGame.BubbleBurstDurationInMs;

    public override void Initailize()
    {
        Listen<TileObjectChangeEventData>(OnChange);
        Listen<InBubbledEventData>(trap => Tell(view => view.OnInBubbledEventData(trap)));
        Listen<OutBubbledEventData>(free => Tell(view => view.OnOutBubbledEventData(free)));
        Listen<InvokeBurstEventData>(OnBurst);
        Listen<EffectOfSkillEventData>(OnSkill);
        Listen<ZombieWarpStateChangedEventData>(exit => _ = exit.IsVisible ? OpenExits.Add(exit.Coord) : OpenExits.Remove(exit.Coord));
        Listen<ZoneStateEventData>(OnZoneState);
        Listen<RecvMagneticFieldShrinkEventData>(OnField);
    }

    public override void PreUpdate(float timeDelta)
    {
        if (Core.AIViews.Count == 0)
            return;
        if ((_skillWater.Count > 0 && ForgetSkillWater()) || CountForgottenBubbles() != _forgotten)
            _isStale = true;
        Refresh();
        Core.UpdateAIView();
    }

    /// <summary>The player's bit in <see cref="CellState.WaterOwners"/>.</summary>
    public static ulong BitOf(uint uid) => 1UL << (int)(uid % 64);

    public int IndexOf(StCellCoord cell) => cell.X + cell.Y * Width;

    public StCellCoord CellAt(int index) => new(index % Width, index / Width);

    /// <summary>Whether water will reach the cell, or already stands there.</summary>
    public bool IsWarningCoord(StCellCoord cell)
    {
        Refresh();
        return Core.InBounds(cell) && IsThreatened(IndexOf(cell));
    }

    /// <summary>Returns the seconds until water reaches the cell, or -1 when none comes.</summary>
    public float GetWarningRemainTime(StCellCoord cell)
    {
        Refresh();
        if (!Core.InBounds(cell) || !IsThreatened(IndexOf(cell)))
            return -1;
        ref var state = ref _cells[IndexOf(cell)];
        var now = Core.CurrentTimestamp;
        return state.WetUntil >= now || state.WaterComes <= now ? 0 : (state.WaterComes - now).MsToSec();
    }

    /// <summary>Whether the closing field covers the cell, or will do so with the step that has begun.</summary>
    public bool IsInsideMagneticField(StCellCoord cell) => IsOutside(_field, cell);

    /// <summary>Whether the closing field will soon move over the cell. Everybody can see the next area on the map.</summary>
    public bool WillFieldCover(StCellCoord cell) => Core.CurrentTime > _nextFieldComes - SecondsToLeave && IsOutside(_nextField, cell);

    /// <summary>
    /// Whether a bush, a shrub or a roof hides the cell from the team. If a player of the team is inside, the whole
    /// team can see everything there.
    /// </summary>
    public bool IsHiddenFrom(int team, StCellCoord cell)
    {
        if (_covers == null)
        {
            _covers = new CellGroups(Core, HidesPlayers, static thing => HidesPlayers(thing) && thing is not TileObject { Visual: "shrub" });
            _covers.Find();
        }
        var cover = _covers[cell];
        return cover != CellGroups.None
            && !Core.Players.Exists(player => player.Team == team && player.State is not Player.PlayerDeadState && _covers[player.TargetCoord] == cover);
    }

    public bool IsThreatened(int index) =>
        _cells[index].WaterComes != Never || _cells[index].WetUntil >= Core.CurrentTimestamp;

    /// <summary>Whether there is water on the cell at any time between the two times.</summary>
    /// <param name="careless">A player who overlooks the bubbles of others, and notices their water only when it is there.</param>
    public bool IsWet(int index, uint from, uint to, Player? careless = null)
    {
        ref var state = ref _cells[index];
        return state.WetUntil >= from
            || (state.WaterComes != Never && state.WaterComes <= to && state.WaterComes + StandsFor >= from
                && (careless == null || (state.WaterOwners & BitOf(careless.UID)) != 0));
    }

    /// <summary>Whether water would catch a player who is on the cell after so many steps.</summary>
    /// <param name="margin">How many milliseconds the player keeps between themselves and water.</param>
    public bool IsWetAfter(int steps, uint stepMs, int cell, uint margin, Player? careless)
    {
        // The player counts as on the cell from half a step before they reach its middle until half a step after.
        var (now, middle, half) = (Core.CurrentTimestamp, Core.CurrentTimestamp + (uint)steps * stepMs, HalfStep(cell, stepMs) + margin);
        return IsWet(cell, Math.Max(now, middle - Math.Min(half, middle)), middle + half, careless);
    }

    /// <summary>How many milliseconds a player needs from the edge of the cell to its middle. On ice, they are slow to start and to stop.</summary>
    public uint HalfStep(int cell, uint stepMs) => (_cells[cell].IsIce ? (uint)CellSearch.SlowSteps : 1) * stepMs / 2;

    /// <summary>
    /// Works out which cells a new bubble of this player would reach. <see cref="IsInPreview"/> then answers for each cell.
    /// </summary>
    public void PreviewBubble(Player player, StCellCoord cell)
    {
        _preview ??= Bubble.Create(Core, new() { Coordinate = cell, RemoteUID = uint.MaxValue });
        _preview.Coordinate = cell;
        _preview.Power = player.Power;
        _preview.OwnerUID = player.UID;
        _preview.Team = player.Team;
        Preview(_preview);
    }

    /// <summary>Works out which cells a bubble on the board will reach. <see cref="IsInPreview"/> then answers for each cell.</summary>
    public void Preview(Bubble bubble)
    {
        _water.Clear();
        bubble.AppendBurst(Core, Core.CurrentTimestamp, null, _water);
        _previewID++;
        foreach (var burst in _water)
        {
            if (burst.BurstType != EBurst.kBlocked && Core.InBounds(burst.Coordinate))
                _cells[IndexOf(burst.Coordinate)].PreviewID = _previewID;
        }
    }

    public bool IsInPreview(int index) => _cells[index].PreviewID == _previewID;

    private static bool IsOutside((StCellCoord BottomLeft, StCellCoord TopRight)? area, StCellCoord cell) => area is { } open
        && (cell.X < open.BottomLeft.X || cell.X > open.TopRight.X || cell.Y < open.BottomLeft.Y || cell.Y > open.TopRight.Y);

    private void OnField(RecvMagneticFieldShrinkEventData field)
    {
        _nextFieldComes = Core.CurrentTime + field.Duration;
        _nextField = (field.SafeBottomLeft, field.SafeTopRight);
        _field = field.ShrinkType == MagneticShrinkType.MST_INFORM ? (field.CurrentBottomLeft, field.CurrentTopRight) : _nextField;
    }

    public static bool HidesPlayers(TileObjectBase thing) => thing is TileObject { Visual: "bush" or "shrub" } || thing.Specialty.IsCeiling();

    private void OnChange(TileObjectChangeEventData change)
    {
        _isStale = true;
        if (HidesPlayers(change.TileObj))
            _covers = null;
        Tell(view => view.OnTileObjectChangeEventData(change.TileObj));
    }

    private void Tell(Action<AIView> tell)
    {
        foreach (var view in Core.AIViews.OfType<AIView>())
            tell(view);
    }

    /// <summary>Marks the cells that a skill is about to flood, like those that a bubble will reach.</summary>
    private void OnSkill(EffectOfSkillEventData effect)
    {
        if (Core.AIViews.Count == 0 || SkillTable.GetTableRow(effect.SkillId) is not { DelayTimeAfterCharging: > 0 } row || !row.MakesWater())
            return;
        _skillWater.Add((effect.AreaData.Cells ?? [], Core.CurrentTimestamp + (uint)row.DelayTimeAfterCharging, effect.CasterUID));
        _isStale = true;
    }

    private void OnBurst(InvokeBurstEventData water)
    {
        _isStale = true;
        if (_cells.Length == 0)
            return;
        foreach (var burst in water.BurstList)
        {
            if (burst.BurstType is EBurst.kHasBroken or EBurst.kBlocked || !Core.InBounds(burst.Coordinate))
                continue;
            ref var state = ref _cells[IndexOf(burst.Coordinate)];
            state.WetUntil = Math.Max(state.WetUntil, burst.InvokeTimestamp + StandsFor);
        }
    }

    private bool ForgetSkillWater() => _skillWater.RemoveAll(water => water.Time + StandsFor < Core.CurrentTimestamp) > 0;

    private int CountForgottenBubbles()
    {
        var count = 0;
        foreach (var bubble in Core.GetAllBubbles())
            count += IsForgotten(bubble) ? 1 : 0;
        return count;
    }

    /// <summary>Whether a remote bubble has lain there for so long that players don't expect its water until its owner sets it off.</summary>
    private bool IsForgotten(Bubble bubble) => bubble is { IsRemote: true, HasRemoteExplodeTriggered: false, IsLit: false }
        && Core.CurrentTimestamp >= bubble.CreatedTimestamp + RemoteMs;

    private void Refresh()
    {
        if (!_isStale)
            return;
        _isStale = false;
        _forgotten = CountForgottenBubbles();
        _decoys.Clear();
        Version++;
        if (Width != Core.Width || Height != Core.Height)
        {
            (Width, Height) = (Core.Width, Core.Height);
            _cells = new CellState[Width * Height];
            // Blocks with spikes neither move nor break, so it is enough to find them once.
            _spikes = [.. Core.AllTiles.ToArray().Select(tile => Core.IsOnSpikes(tile.Coordinate))];
        }
        var tiles = Core.AllTiles;
        for (var i = 0; i < tiles.Length; i++)
        {
            Read(tiles[i], ref _cells[i]);
            _cells[i].CanPlaceBubble &= !_spikes[i];
        }
        FindWater();
        foreach (var (cells, time, owner) in _skillWater)
        {
            foreach (var cell in cells)
                Threaten(cell, time, owner);
        }
    }

    private void Read(Tile tile, ref CellState state)
    {
        state.Ground = tile.CanMoveThrough(inTheAir: false) ? tile.OpenGround : ECellGridSet.kNone;
        state.Air = tile.CanMoveThrough(inTheAir: true) ? tile.OpenAir : ECellGridSet.kNone;
        state.CanPlaceBubble = tile.CanPlaceBubble;
        state.IsIce = tile.Surface is EMapSurfaceType.kIce or EMapSurfaceType.kRoad;
        state.HasBubble = false;
        state.HasBox = false;
        state.Item = null;
        state.WaterComes = Never;
        state.WaterOwners = 0;
        state.TrapTeam = null;
        foreach (var tileObject in tile.ObjectCaches)
        {
            if (tileObject is Bubble)
                state.HasBubble = true;
            else if (tileObject is ItemObject item)
                state.Item = item;
            else if (tileObject is SkillTrapObject trap)
                Read(trap, ref state);
            else if (tileObject is { CanBreak: true, CanPass: false })
                state.HasBox = true;
        }
    }

    private void Read(SkillTrapObject trap, ref CellState state)
    {
        if (SkillObjectTable.GetTableRow(trap.ObjectId).GetObjectType() == ESkillObjectType.kCharacterBomb)
            _decoys.Add(trap);
        state.CanPlaceBubble = false;
        state.TrapTeam = (trap.PenetrateBitFlag & (uint)EPenetrateType.kCharacter) == 0 ? trap.Owner.Team : null;
    }

    /// <summary>Works out when water comes to each cell. Water that reaches another bubble sets that one off, too.</summary>
    private void FindWater()
    {
        _bubbles.Clear();
        foreach (var bubble in Core.GetAllBubbles())
        {
            if (!bubble.BeingThrownState && !IsForgotten(bubble))
                _bubbles.Add(bubble);
        }
        _bubbles.Sort(static (a, b) => a.ExplodeTimestamp != b.ExplodeTimestamp
            ? a.ExplodeTimestamp.CompareTo(b.ExplodeTimestamp)
            : a.UID.CompareTo(b.UID));
        _burst.Clear();
        foreach (var first in _bubbles)
        {
            if (!_burst.Add(first))
                continue;
            _chain.Push(first);
            while (_chain.TryPop(out var explosive))
                Flow(explosive, first.ExplodeTimestamp);
        }
    }

    private void Flow(IExplosive explosive, uint time)
    {
        _water.Clear();
        _reached.Clear();
        explosive.AppendBurst(Core, time, _reached, _water);
        foreach (var burst in _water)
        {
            if (burst.BurstType != EBurst.kBlocked && Core.InBounds(burst.Coordinate))
                Threaten(burst.Coordinate, time, explosive.OwnerUID);
        }
        foreach (var next in _reached)
        {
            if (_burst.Add(next))
                _chain.Push(next);
        }
    }

    private void Threaten(StCellCoord cell, uint time, uint owner)
    {
        ref var state = ref _cells[IndexOf(cell)];
        state.WaterComes = Math.Min(state.WaterComes, time);
        state.WaterOwners |= BitOf(owner);
    }

    /// <summary>One cell as computer players see it.</summary>
    public struct CellState
    {
        /// <summary>The sides through which players on the ground may enter.</summary>
        public ECellGridSet Ground;

        /// <summary>The sides through which flying players may enter.</summary>
        public ECellGridSet Air;

        public bool CanPlaceBubble;

        /// <summary>Whether the floor is ice, on which players are slow to start and to stop.</summary>
        public bool IsIce;

        public bool HasBubble;

        /// <summary>Whether the cell has a box that water can break.</summary>
        public bool HasBox;

        public ItemObject? Item;

        /// <summary>When the next water comes, as match time in milliseconds; <see cref="Never"/> for none.</summary>
        public uint WaterComes;

        /// <summary>The players whose water will reach the cell, as a bit mask.</summary>
        public ulong WaterOwners;

        /// <summary>The team that has laid a trap here. Its own players avoid the cell.</summary>
        public int? TrapTeam;

        /// <summary>Until when water stands here, as match time in milliseconds.</summary>
        public uint WetUntil;

        /// <summary>The number of the last preview whose water reached the cell.</summary>
        public int PreviewID;
    }
}
