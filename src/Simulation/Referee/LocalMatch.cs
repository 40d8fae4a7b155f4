using System.Text.Json;

namespace Kiv.Simulation.Referee;

/// <summary>
/// A whole match on this machine, from the start to the ranks. A host makes it, calls <see cref="Update"/> once a
/// frame until <see cref="IsOver"/>, and reads <see cref="Ranks"/>. Input goes in as records on the bus of the
/// <see cref="Core"/>.
/// </summary>
public sealed class LocalMatch : IDisposable
{
    private readonly ModeRules _rules;
    private readonly RefereeTable.RefereeData _table = RefereeTable.Get()?.Referee ?? new();
    private readonly Scoreboard _scores;
    private readonly Revival _revival;
    private readonly Loot _loot;
    private readonly ClosingField? _field;
    private readonly Sandbars? _sandbars;
    private readonly StickyTag? _tag;
    private readonly List<Player> _popped = [];
    private IReadOnlyList<MatchRank>? _finalRanks;

    public LocalMatch(LocalMatchSettings settings)
    {
        _rules = ModeRules.Get(settings.Mode, settings.Players.Count);
        Core = new(new(settings.Seed) { Log = settings.Log, Audio = settings.Audio });
        Core.LoadMap(settings.Map ?? ReadMap(settings.MapID), settings.Constants ?? InGameConfigTable.Get() ?? new(), settings.MapID);
        var start = GameCore.StInitializerConfigure.Default with
        {
            GameDuration = settings.Duration ?? _rules.Duration,
            GameType = _rules.Type,
            CurrentGameMode = settings.Mode,
            ScoringMatchType = _rules.MatchType,
        };
        Core.Initialize(settings.SkillSpeeds is { } speeds ? start.Apply(speeds.SuperSkill, speeds.BasicSkill) : start);
        _scores = new(Core, _rules);
        _revival = new(Core, _scores);
        _loot = new(Core, _rules, _table);
        _field = _rules.HasClosingField ? new(Core, _table) : null;
        if (_rules.HasFlags)
            Flags.Judge(Core, _scores);
        _sandbars = _rules.HasZones ? new(Core, _scores) : null;
        _tag = _rules.IsTag ? new(Core, _scores) : null;
        for (var i = 0; i < settings.Players.Count; i++)
            _scores.Add(CreatePlayer((uint)i, settings.Players[i]));
        Core.JudgeDeath = OnDeath;
        Core.Events.RegisterEventCallback<ResPlayerTakeItemEventData>(OnItemTaken);
    }

    public SingleGameCore Core { get; }

    public bool IsOver => _finalRanks != null;

    public float TimeLeft => Math.Max(0, Core.GameDuration - Core.CurrentTime);

    /// <summary>The players, the best side first: as they stand now, and for good once the match is over.</summary>
    public IReadOnlyList<MatchRank> Ranks => _finalRanks ?? _scores.Rank();

    /// <summary>How many players a map has room for.</summary>
    public static int CountStarts(int mapId) =>
        ReadMap(mapId).GetProperty("tiles").EnumerateArray().Count(tile => tile.Bool("starting"));

    /// <summary>One frame, in seconds. The first one starts the match.</summary>
    public void Update(float timeDelta)
    {
        if (IsOver)
            return;
        if (!Core.HasStarted)
            Start();
        timeDelta = Math.Min(timeDelta, GameConfig.StopMovingAfterInSec);
        Core.Update(timeDelta);
        _revival.Update();
        _loot.Update();
        _sandbars?.Update(timeDelta);
        _tag?.Update();
        PopOutsideField(timeDelta);
        if (!Core.EnabledFeverMode && TimeLeft <= _rules.FeverStartFromEnd)
            Core.SetFeverModeOn();
        _scores.Publish();
        if (TimeLeft <= 0 || _scores.IsGoalReached || _tag?.IsNobodyLeft == true || (!_rules.Revives && _scores.IsOneSideLeft))
            Finish(timeDelta);
    }

    public void Dispose()
    {
        _loot.Dispose();
        Core.Dispose();
    }

    private static JsonElement ReadMap(int mapId)
    {
        var name = MapsTable.GetTableRow(mapId)?.JsonPath ?? throw new ArgumentException($"the maps table has no row {mapId}");
        var path = $"ingame/map/{name.Split('_')[0].ToLowerInvariant()}/map/{name}";
        return JsonDocument.Parse(DataTableLoader.Instance.Texts.Read(path) ?? throw new FileNotFoundException($"map {path} is missing")).RootElement;
    }

    private void Start()
    {
        Core.Start(0);
        foreach (var player in Core.Players)
            player.ApplySpawnBarrier((uint)Core.InGame.StartingUserShieldInMs);
    }

    private void Finish(float timeDelta)
    {
        _tag?.Finish();
        _finalRanks = _scores.Rank();
        Core.Finish();
        Core.Update(timeDelta);
        Core.OnEndGame();
    }

    private Player CreatePlayer(uint uid, MatchPlayer settings)
    {
        var team = _rules.IsTeamMatch ? settings.Team : (int)uid;
        var hp = Math.Max(1, Core.GameModeConfig.ScoringMaxHp);
        var player = Core.CreatePlayerAt<SinglePlayerRole>(new()
        {
            UID = uid,
            Team = team,
            StartingCoordinate = FindStart(team),
            CharacterType = settings.CharacterType,
            CharacterGrade = settings.CharacterGrade,
            AsMe = settings.IsMe,
            MaxHP = hp,
            InitialHP = hp,
            EscapedHP = Math.Max(1, Core.GameModeConfig.ScoringEscapeHp),
            Bounty = _rules.HasBounties ? 1 : null,
            PetID = settings.PetID,
            EquipedCoreDataList = settings.GetCores(),
            SkillLevelMap = settings.SkillLevels,
        });
        if (settings.AI is { } ai)
            _ = new AIView(Core, player, (int)ai.Type, (int)ai.Time, (int)ai.Level);
        Core.SetupPlayerSkills(player, settings.GetSkills());
        if (settings.GetPetSkills() is { } pet)
            player.SetPetSkills(pet);
        return player;
    }

    /// <summary>The next free start cell: the team's own if it has any, or else one that no team owns, or any.</summary>
    private StCellCoord FindStart(int team)
    {
        var free = Core.StartingTiles.Where(tile => !Core.IsOtherPlayerAt(null, tile.Coordinate, checkPassAir: false)).ToList();
        var start = (_rules.IsTeamMatch ? free.Find(tile => tile.StartingGroup == team) : null)
            ?? free.Find(tile => tile.StartingGroup < 0) ?? free.FirstOrDefault();
        return start?.Coordinate ?? throw new ArgumentException($"the map has only {Core.Startings.Count} start cells, too few for these players");
    }

    private SingleGameCore.StDeathTerms OnDeath(Player dead, Player? killer)
    {
        if (killer != null && _rules.PopsScore)
            _scores.AddScore(killer, GetPopValue(dead));
        _scores.CountPop(dead, killer, isPermanent: !_rules.Revives);
        if (_rules.HasBounties)
        {
            dead.Bounty = GetBounty(dead);
            if (killer != null)
                killer.Bounty = GetBounty(killer);
        }
        var drops = _loot.Spill(dead, _scores);
        var isLast = _scores.IsGoalReached || (!_rules.Revives && _scores.IsOneSideLeft);
        return new(_rules.Revives ? _revival.Reserve(dead) : -1, IsPermanent: !_rules.Revives, isLast, drops);
    }

    private int GetPopValue(Player dead) =>
        (_rules.HasBounties ? GetBounty(dead) : 1) * (Core.EnabledFeverMode ? Math.Max(1, _table.FeverScoreFactor) : 1);

    /// <summary>One more for each pop that the player has in a row.</summary>
    private int GetBounty(Player player)
    {
        var highest = Core.GameModeConfig.ScoringBountyMax;
        var bounty = 1 + _scores.GetStreak(player);
        return highest > 0 ? Math.Min(bounty, highest) : bounty;
    }

    private void OnItemTaken(ResPlayerTakeItemEventData taken)
    {
        if (_rules.HasPearls && taken.IsSuccess && Loot.GetPearlValue(taken) is > 0 and var value)
            _scores.AddScore(taken.TargetPlayer, value);
    }

    private void PopOutsideField(float timeDelta)
    {
        if (_field == null)
            return;
        _field.Update(timeDelta, _popped);
        foreach (var player in _popped)
        {
            // A rival was quicker in this very tick; for any other change of state the field waits one tick.
            if (player.Role!.HasNextState)
                continue;
            Core.ChangePlayerStateForcibly<Player.PlayerDeadState>(player);
            Core.ReportDeath(player, killer: null);
        }
        _popped.Clear();
    }
}
