namespace Kiv.Simulation.World;

/// <summary>Adding, finding and removing players.</summary>
public abstract partial class GameCore
{
    public const int INVALID_TEAM_ID = -1;

    // The players, in the order in which they joined. The order matters, because results depend on who comes first in a tick.
    private readonly OrderedDictionary<uint, Player> _players = [];

    // PERF: loops go through this list many times a tick. The views of the dictionary would allocate an enumerator each time.
    private readonly List<Player> _playerList = [];

    /// <summary>All players in the order in which they joined.</summary>
    public List<Player> Players => _playerList;

    public int PlayerCount => _playerList.Count;

    /// <summary>The player whom the user of this device controls.</summary>
    public Player? MyPlayer { get; private set; }

    /// <summary>The player whom the camera follows if nobody on this device plays.</summary>
    public uint FirstPlayerUID { get; private set; }

    /// <summary>Whether the user only watches, because they have no player here or their player is out.</summary>
    public bool IsObserverMode => MyPlayer == null || (Type == EGameModeType.kSurvival && MyPlayer.State is Player.PlayerDeadState);

    public void SetMyPlayer(Player? player) => MyPlayer = player;

    public void SetFirstPlayerUID(uint uid) => FirstPlayerUID = uid;

    public Player? GetPlayerByUID(uint uid) => _players.GetValueOrDefault(uid);

    public bool TryGetPlayer(uint uid, [NotNullWhen(true)] out Player? player) => _players.TryGetValue(uid, out player);

    public bool IsPlayerExists(uint uid) => _players.ContainsKey(uid);

    public bool IsMyPlayer(uint uid) => MyPlayer?.UID == uid;

    /// <summary>Raised while the player is still in the match.</summary>
    public event Action<Player>? OnRemovingPlayer;

    public Player? GetMyPlayerOrFirstPlayer() => MyPlayer ?? GetPlayerByUID(FirstPlayerUID);

    public uint GetMyPlayerUID() => MyPlayer?.UID ?? uint.MaxValue;

    public StCellCoord GetMyPlayerCoord() => MyPlayer?.TargetCoord ?? StCellCoord.InvalidCoord;

    /// <summary>Creates a player with these settings. No other player may have the same UID.</summary>
    public Player CreatePlayerAt<TRole>(StPlayerCreationConfig config)
        where TRole : PlayerRole, IPlayerRole<TRole>
    {
        // A host can take out a character that a minigame needs. The player then looks and plays like the first character.
        const int firstCharacter = 1;
        var stats = CharacterTable.Get()?.GetRow(config.CharacterType) != null
            ? GameConfig.GetPlayerCharacterInfo(config.CharacterType, config.CharacterGrade)
            : NPCsTable.GetTableRow(config.CharacterType) != null ? GameConfig.GetNPCCharacterInfo(config.CharacterType)
            : GameConfig.GetPlayerCharacterInfo(firstCharacter, config.CharacterGrade);
        var player = new Player(this, config.UID)
        {
            HP = config.InitialHP,
            MaxHP = config.MaxHP,
            EscapedHP = config.EscapedHP,
            Life = config.Life,
            Bounty = config.Bounty,
            CharacterType = config.CharacterType,
            Team = config.Team,
            Position = config.StartingCoordinate.Center,
            PetID = config.PetID,
            PetSkillCountLeft = config.PetSkillCountLeft,
            PetSkillCountMax = config.PetSkillCountMax,
        };
        player.SetAIPattern(config.AsAI, 0, 0, 0);
        if (config.HasFlag is { } hasFlag)
            player.SetFlag(hasFlag);
        player.InitializeStats(stats);
        foreach (var core in config.EquipedCoreDataList ?? [])
            player.AddCoreData(core);
        foreach (var (skillId, level) in config.SkillLevelMap ?? new Dictionary<int, int>())
            player.AddSkillLevel(skillId, level);

        player.Initialize(TRole.Create(this, player), config.AsStartWithNeutralState);
        _players.Add(player.UID, player);
        _playerList.Add(player);
        Events.SendEvent(new PlayerCoordChangeEventData(player.UID, config.StartingCoordinate, config.StartingCoordinate));
        if (config.AsMe)
            SetMyPlayer(player);
        return player;
    }

    /// <summary>
    /// Creates a player on the first free start cell. A popped player keeps theirs occupied. Returns null if there is none.
    /// </summary>
    public Player? CreatePlayer<TRole>(int team, int characterType, int characterGrade, GameModesConfigTable.DataData mode, int? petId)
        where TRole : PlayerRole, IPlayerRole<TRole>
    {
        if (PlayerCount >= Startings.Count)
            return null;
        foreach (var coord in Startings)
        {
            if (_playerList.Exists(player => new StCellCoord(player.Position) == coord))
                continue;
            var hp = Math.Max(1, mode.ScoringMaxHp);
            return CreatePlayerAt<TRole>(new()
            {
                Team = team,
                StartingCoordinate = coord,
                CharacterType = characterType,
                CharacterGrade = characterGrade,
                UID = UIDHolder.NewLocalUID(this, UIDBase.Player),
                MaxHP = hp,
                InitialHP = hp,
                EscapedHP = Math.Max(1, mode.ScoringEscapeHp),
                Life = mode.ScoringLifeCount > 0 ? mode.ScoringLifeCount : null,
                Bounty = 1,
                PetID = petId,
            });
        }
        return null;
    }

    /// <summary>Gives a player another kind of role. Returns false if they already have it.</summary>
    public bool ConvertPlayerTo<TRole>(uint uid)
        where TRole : PlayerRole, IPlayerRole<TRole>
    {
        var player = _players[uid];
        if (player.Role is TRole)
            return false;
        player.ReplaceRole(TRole.Create(this, player));
        if (HasStarted)
            player.Start();
        return true;
    }

    /// <summary>Takes the player out of the match for good.</summary>
    public void RemovePlayer(Player player)
    {
        if (GetPlayerByUID(player.UID) != player)
            return;
        OnRemovingPlayer?.Invoke(player);
        SetBrain(player, null);
        foreach (var projectile in ProjectileList.Where(projectile => projectile.Owner == player))
            RemoveProjectile(projectile.UID);
        _players.Remove(player.UID);
        _playerList.Remove(player);
        player.Dispose();
        Events.SendEvent(new PlayerLeftEventData(player.UID));
    }

    /// <summary>A core that a player has equipped, with its level.</summary>
    public readonly record struct StEquipedCoreData(int CoreId, int CoreLevel, ECoreAbilityType CoreAbilityType, float AbilityValue);

    /// <summary>Everything that is needed to create a player.</summary>
    public sealed record StPlayerCreationConfig
    {
        public int Team { get; init; }

        public StCellCoord StartingCoordinate { get; init; }

        /// <summary>The row of the character or NPC.</summary>
        public int CharacterType { get; init; }

        /// <summary>The user's grade of the character; 0 if grades don't count in this match.</summary>
        public int CharacterGrade { get; init; }

        public uint UID { get; init; }

        public bool AsMe { get; init; }

        public bool AsAI { get; init; }

        public int MaxHP { get; init; } = 1;

        public int InitialHP { get; init; } = 1;

        public int EscapedHP { get; init; } = 1;

        /// <summary>The number of lives; null in modes that don't count them.</summary>
        public int? Life { get; init; }

        public int? Bounty { get; init; }

        public bool? HasFlag { get; init; }

        public int? PetID { get; init; }

        public int PetSkillCountLeft { get; init; }

        public int PetSkillCountMax { get; init; }

        /// <summary>Whether the player can act at once, without the half second in which players normally appear.</summary>
        public bool AsStartWithNeutralState { get; init; }

        public IReadOnlyList<StEquipedCoreData>? EquipedCoreDataList { get; init; }

        public IReadOnlyDictionary<int, int>? SkillLevelMap { get; init; }
    }
}
