using System.Text.Json;

namespace Kiv.Simulation.Referee;

/// <summary>
/// A whole match on this machine, from the start to the ranks. The caller creates it, calls <see cref="Update"/> once a frame until
/// <see cref="IsOver"/>, and then reads <see cref="Ranks"/>. Input arrives as records on the bus of the <see cref="Core"/>, or from other
/// devices through the <see cref="Judge"/>.
/// </summary>
public sealed class LocalMatch : IDisposable
{
    private const float Tick = 1 / 60f;

    private readonly ModeRules _rules;
    private readonly RefereeTable.RefereeData _table = RefereeTable.Get()?.Referee ?? new();
    private readonly Scoreboard _scores;
    private readonly Revival _revival;
    private readonly Loot _loot;
    private readonly List<ModeRule> _modeRules;
    private readonly uint[] _mapObjects;
    private IReadOnlyList<MatchRank>? _finalRanks;
    private bool _isCalledOff;

    public LocalMatch(LocalMatchSettings settings)
    {
        _rules = ModeRules.Get(settings.Mode, settings.Players.Count);
        Core = new(new(settings.Seed) { Log = settings.Log });
        Core.LoadMap(settings.Map ?? ReadMap(settings.MapID), settings.Constants ?? InGameConfigTable.Get() ?? new(), settings.MapID);
        if (Core.GameModeConfig.ScoringEndScore is > 0 and var goal)
            _rules = _rules with { GoalScore = goal };
        var start = GameCore.StInitializerConfigure.Default with
        {
            GameDuration = settings.StartTime + (settings.Duration ?? _rules.Duration),
            GameType = _rules.Type,
            CurrentGameMode = settings.Mode,
            ScoringMatchType = _rules.MatchType,
        };
        Core.Initialize(settings.SkillSpeeds is { } speeds ? start.Apply(speeds.SuperSkill, speeds.BasicSkill) : start);
        Core.PlayStart = settings.StartTime;
        _mapObjects = [.. Core.GetTileObjects<TileObject>().Select(thing => thing.UID)];
        Judge = new(Core);
        _scores = new(Core, _rules);
        _revival = new(Core, _scores, _rules.IsTeamMatch);
        _loot = new(Core, _rules, _table, settings.HasCoins);
        for (var i = 0; i < settings.Players.Count; i++)
            _scores.Add(CreatePlayer(settings.Players[i].Slot ?? (uint)i, settings.Players[i], settings.Players));
        _modeRules = [.. CreateModeRules()];
        if (_rules.HasSpouts)
            Spouts.Plan(Core, fury: _rules.IsCooperative ? 1 : 0.2f);
        Core.OnRemovingPlayer += OnLeave;
        Core.JudgeDeath = OnDeath;
        Core.Events.RegisterEventCallback<ResPlayerTakeItemEventData>(OnItemTaken);
    }

    public SingleGameCore Core { get; }

    public RequestJudge Judge { get; }

    public bool IsOver => _finalRanks != null;

    public float TimeLeft => Math.Max(0, Core.GameDuration - Core.CurrentTime);

    /// <summary>When the next tick is due, as match time. <see cref="AdvanceTo"/> does nothing before that.</summary>
    public float NextTickTime => Math.Max(Core.UnbufferedCurrentTime, Core.PlayStart) + Tick;

    /// <summary>The ranks of all players, the best team first. They can change until the match is over.</summary>
    public IReadOnlyList<MatchRank> Ranks => _finalRanks ?? _scores.Rank();

    /// <summary>Whether the match has ended because the time was over, although a team could have won earlier.</summary>
    public bool HasTimedOut => IsOver && _scores is { CanEndEarly: true, IsGoalReached: false, IsOneSideLeft: false };

    /// <summary>Whether the player is popped, or has escaped in tag, and won't come back by themselves.</summary>
    public bool HasFinished(Player player) => player.State is Player.PlayerDeadState && !_revival.Awaits(player);

    /// <summary>Returns the ranks if this player left now. Their team gets the worst rank that it could still end up with.</summary>
    public IReadOnlyList<MatchRank> RankWithout(Player leaver) => _scores.Rank(leaver);

    /// <inheritdoc cref="Scoreboard.GetDecidingScore"/>
    public int GetDecidingScore(int team) => _scores.GetDecidingScore(team);

    /// <summary>Returns how many players can start on a map.</summary>
    public static int CountStarts(int mapId) => CountStarts(ReadMap(mapId));

    public static int CountStarts(JsonElement map) =>
        map.GetProperty("tiles").EnumerateArray().Count(tile => tile.Bool("starting"));

    public static byte[] ReadMapFile(int mapId)
    {
        var path = GameMapManager.GetMapFilePath(MapsTable.GetTableRow(mapId)?.JsonPath ?? throw new ArgumentException($"the maps table has no row {mapId}"));
        return DataTableLoader.Instance.Texts.Read(path) ?? throw new FileNotFoundException($"map {path} is missing");
    }

    /// <summary>Returns the settings of matches on a map. For a number without a map, returns the usual ones.</summary>
    public static GameModesConfigTable.DataData ReadModeConfig(int mapId)
    {
        var usual = GameModesConfigTable.Get()?.Data ?? new();
        return MapsTable.GetTableRow(mapId) == null ? usual : usual.OverrideFromMapData(ReadMap(mapId));
    }

    /// <summary>
    /// Runs the match for one frame, in seconds. The first call starts the match. If a frame is very long, the rest of its time is dropped.
    /// </summary>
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
        foreach (var rule in _modeRules)
            rule.Update(timeDelta);
        Judge.OnTicked();
        if (!Core.EnabledFeverMode && IsFeverDue)
            Core.SetFeverModeOn();
        _scores.Publish();
        if (_isCalledOff || TimeLeft <= 0 || _scores.IsGoalReached || _scores.IsOneSideLeft || _modeRules.Exists(static rule => rule.IsDecided))
            Finish(timeDelta);
    }

    /// <summary>Runs all ticks that are due at this match time, however many they are. Nothing happens during the intro.</summary>
    public void AdvanceTo(float matchTime, Action? afterTick = null)
    {
        while (!IsOver && NextTickTime <= matchTime)
        {
            Update(Tick);
            afterTick?.Invoke();
        }
    }

    /// <summary>
    /// Lets a computer play for a player who has lost the connection. If the pattern is null, the player takes over again.
    /// </summary>
    public void HandOver(Player player, AIPattern? pattern)
    {
        Core.SetBrain(player, pattern);
        // The player or the computer who takes over can't see that a skill is charging. It would only keep the player from moving.
        player.TryCancelSkillCharges();
        player.StopMoving();
        ((SinglePlayerRole)player.Role!).FollowsReports = pattern == null;
    }

    public bool CanRevive(Player player) => !IsOver && _rules.IsCooperative && player.State is Player.PlayerDeadState && _scores.IsOut(player);

    /// <summary>Brings back a popped player who has paid for it. This works only in the cooperative mode.</summary>
    public bool TryRevive(Player player)
    {
        if (!CanRevive(player))
            return false;
        _scores.LetBackIn(player);
        _revival.Reserve(player, isPaid: true);
        return true;
    }

    /// <summary>
    /// For developers: ends the match with the next tick, with the ranks of that moment. Returns false if it is already over.
    /// </summary>
    public bool End() => _isCalledOff = !IsOver;

    /// <summary>For developers: adds a monster, in modes that have monsters.</summary>
    public bool TrySpawnMonster()
    {
        // Each try picks a random tile, which can be too near to a player.
        const int mostTries = 50;
        return !IsOver && Core.HasStarted && _modeRules.OfType<Worms>().FirstOrDefault() is { } worms
            && Enumerable.Range(0, mostTries).Any(_ => worms.TrySpawn());
    }

    public MatchSnapshot TakeSnapshot() => new(
        [.. _mapObjects.Where(uid => !Core.TryGetTileObject(uid, out _))],
        [.. Core.Systems.OfType<WorldUpdateSystem>().Single().WaitingItems],
        [_scores.Describe(), .. _revival.Recap(), .. _modeRules.SelectMany(rule => rule.Recap())]);

    public void Dispose()
    {
        _loot.Dispose();
        Core.Dispose();
    }

    /// <summary>
    /// Whether the last phase should begin. That depends on the time, in whole seconds, or on a score.
    /// </summary>
    private bool IsFeverDue => (_rules.FeverStartFromEnd > 0 && (int)TimeLeft <= _rules.FeverStartFromEnd)
        || (Core.GameModeConfig.ScoringFeverScore is > 0 and var score && _scores.HighestScore >= score);

    private static JsonElement ReadMap(int mapId) => JsonDocument.Parse(ReadMapFile(mapId)).RootElement;

    private IEnumerable<ModeRule> CreateModeRules()
    {
        yield return new Plates(Core);
        if (!_rules.IsCooperative && !_rules.IsTag)
            yield return new ClosingField(Core, _table, _scores, _rules.HasClosingField, _rules.Duration);
        if (_rules.HasFlags)
            yield return new Flags(Core, _scores);
        if (_rules.HasZones)
            yield return new Sandbars(Core, _scores);
        if (_rules.IsTag)
            yield return new StickyTag(Core, _scores);
        if (_rules.HasWorms)
            yield return new Worms(Core, _rules.IsCooperative ? null : _scores, _loot);
        if (_rules.HasJuggernaut)
            yield return new Juggernaut(Core, _scores);
        if (_rules.IsCooperative)
            yield return new HoldOut(Core, _scores);
    }

    private void Start()
    {
        Core.Start(Core.PlayStart);
        foreach (var player in Core.Players)
            player.ApplySpawnBarrier(Core.PlayStart.SecToMs() + (uint)Core.InGame.StartingUserShieldInMs);
    }

    private void Finish(float timeDelta)
    {
        foreach (var rule in _modeRules)
            rule.Finish();
        _scores.Publish();
        _finalRanks = _scores.Rank();
        // The last tick only finishes what has already happened.
        Core.IsBubbleBurstEnabled = false;
        Core.Finish();
        Core.Update(timeDelta);
        Core.OnEndGame();
    }

    private Player CreatePlayer(uint uid, MatchPlayer settings, IReadOnlyList<MatchPlayer> all)
    {
        var team = _rules.IsCooperative ? 0 : _rules.IsTeamMatch ? settings.Team : (int)uid;
        var hp = Math.Max(1, Core.GameModeConfig.ScoringMaxHp);
        var player = Core.CreatePlayerAt<SinglePlayerRole>(new()
        {
            UID = uid,
            Team = team,
            StartingCoordinate = FindStart(team, all),
            CharacterType = settings.CharacterType,
            CharacterGrade = settings.CharacterGrade,
            AsMe = settings.IsMe,
            MaxHP = hp,
            InitialHP = hp,
            EscapedHP = Math.Max(1, Core.GameModeConfig.ScoringEscapeHp),
            Life = Core.GameModeConfig.ScoringLifeCount is > 0 and var lives ? lives : null,
            Bounty = _rules.HasBounties ? Core.GameModeConfig.ScoringBountyStart : null,
            PetID = settings.PetID,
            EquipedCoreDataList = settings.GetCores(),
            SkillLevelMap = settings.SkillLevels,
        });
        Core.SetBrain(player, settings.AI);
        ((SinglePlayerRole)player.Role!).FollowsReports = settings.IsRemote;
        Core.SetupPlayerSkills(player, _rules.CollectsSuperSkills ? settings.GetSkills() with { SuperSkillId = 0 } : settings.GetSkills());
        foreach (var skill in player.PlayerSkillStatusInfos.Values)
            skill.SetCooltimeExpiresIn(Core.PlayStart + skill.CanUseAfter);
        if (settings.GetPetSkills() is { } pet)
            player.SetPetSkills(pet);
        return player;
    }

    /// <summary>
    /// Returns a free start cell: one of the team if it has any, else one without a team, or else one near team-mates. Players without teams begin far from
    /// each other if the map has more cells than players.
    /// </summary>
    private StCellCoord FindStart(int team, IReadOnlyList<MatchPlayer> all)
    {
        var free = Core.StartingTiles.Where(tile => !Core.IsOtherPlayerAt(null, tile.Coordinate, checkPassAir: false)).ToList();
        var start = !_rules.IsTeamMatch && Core.Startings.Count > all.Count ? free.MaxBy(tile => DistanceTo(tile, Core.Players))
            : (_rules.IsTeamMatch ? free.Find(tile => tile.StartingGroup == team) : null) ?? free.Find(tile => tile.StartingGroup < 0)
                ?? free.MinBy(tile => (IsForOthers(tile), DistanceTo(tile, Core.Players.FindAll(player => player.Team == team))));
        return start?.Coordinate ?? throw new ArgumentException($"the map has only {Core.Startings.Count} start cells, too few for these players");

        bool IsForOthers(Tile tile) => _rules.IsTeamMatch && all.Any(player => player.Team == tile.StartingGroup);

        static int DistanceTo(Tile tile, List<Player> players) =>
            players.Count == 0 ? 0 : players.Min(player => StCellCoord.CalcBetweenCellCount(player.TargetCoord, tile.Coordinate));
    }

    private SingleGameCore.StDeathTerms OnDeath(Player dead, Player? killer)
    {
        if (killer != null && _rules.PopsScore)
            _scores.AddScore(killer, GetPopValue(dead));
        dead.Life--;
        var returns = _rules.Revives && dead.Life is not < 1;
        _scores.CountPop(dead, killer, isPermanent: !returns);
        UpdateBounty(dead);
        if (killer != null)
            UpdateBounty(killer);
        foreach (var rule in _modeRules)
            rule.OnPop(dead, killer);
        if (!returns)
            Core.LightRemoteBubbles(dead);
        var drops = _loot.Spill(dead, _scores);
        return new(returns ? _revival.Reserve(dead) : -1, IsPermanent: !returns, IsFinale: _scores.IsGoalReached || _scores.IsOneSideLeft, drops);
    }

    private void OnLeave(Player player)
    {
        _revival.Forget(player);
        _scores.CountLeaver(player);
        Core.LightRemoteBubbles(player);
        foreach (var rule in _modeRules)
            rule.OnLeave(player);
    }

    private void UpdateBounty(Player player)
    {
        if (!_rules.HasBounties || player.Bounty == GetBounty(player))
            return;
        player.Bounty = GetBounty(player);
        Core.Events.SendEvent(new BountyChangedEventData(player, GetBounty(player)));
    }

    /// <summary>
    /// Returns the points for popping a player. In the last phase, the pop itself counts more, but not what its bounty adds: one pop could
    /// otherwise decide the match. Where lives decide, nothing changes in the last phase.
    /// </summary>
    private int GetPopValue(Player dead)
    {
        var pop = Core.GameModeConfig.ScoringKillScore;
        var value = _rules.HasBounties ? GetBounty(dead) : pop;
        var countsMore = Core.EnabledFeverMode && _rules.Revives && Core.GameModeConfig.ScoringLifeCount <= 0;
        return countsMore ? value + pop * Math.Max(0, _table.FeverScoreFactor - 1) : value;
    }

    /// <summary>Returns the bounty on a player. It grows with each rival whom the player pops without being popped.</summary>
    private int GetBounty(Player player)
    {
        var highest = Core.GameModeConfig.ScoringBountyMax;
        var bounty = Core.GameModeConfig.ScoringBountyStart + _scores.GetStreak(player);
        return highest > 0 ? Math.Min(bounty, highest) : bounty;
    }

    private void OnItemTaken(ResPlayerTakeItemEventData taken)
    {
        if (_rules.HasPearls && taken.IsSuccess && _loot.GetPearlValue(taken.ItemID) is > 0 and var value)
            _scores.AddScore(taken.TargetPlayer, value);
    }
}
