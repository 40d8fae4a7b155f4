namespace Kiv.Simulation.Players;

/// <summary>One player of a match: who it is, what it carries and what it may do now. Its role drives it.</summary>
public sealed partial class Player : UIDHolder, IDisposable
{
    /// <summary>Fallbacks for a configured collider size or touch radius that is out of range.</summary>
    private const float DefaultColliderSize = 0.6f;
    private const float DefaultTouchRadius = 0.3f;

    /// <summary>Seconds of extra speed for freeing a team-mate.</summary>
    public const float SAVE_BONUS_DURATION = 2;

    private readonly Dictionary<ECoreAbilityType, float> _coreAbilities = [];
    private bool _isInitialized;
    private bool _isStarted;
    private uint? _lastSavePlayerUID;

    public Player(GameCore core, uint uid)
        : base(core, UIDBase.Player)
    {
        // Assign the UID directly: slots count from 0, which elsewhere means "allocate a new UID".
        UID = uid;
        CoreLogic = core;
        var size = GetGameData().PlayerMoveColliderSize;
        AdvanceColliderSize = size is > 0 and < 1 ? size : DefaultColliderSize;
        var radius = GetGameData().PlayerTouchColliderRadius * 0.001f;
        TouchColliderRadius = radius > 0 ? radius : DefaultTouchRadius;
        Reset();
    }

    /// <summary>Raised on every state change.</summary>
    public event Action<PlayerState>? OnPlayerStateChanged;

    /// <summary>The match the player lives in; null once it has left.</summary>
    public GameCore? CoreLogic { get; private set; }

    public PlayerRole? Role { get; private set; }

    public PlayerState? State => Role?.State;

    public bool IsDisposed { get; private set; }

    public int CharacterType { get; set; }

    /// <summary>The team given at creation.</summary>
    public int OriginTeamId { get; private set; }

    /// <summary>The team that counts: in a match of one against all it differs from the original one.</summary>
    public int Team
    {
        get => CoreLogic?.GetTeamIdByGameMode(this) is { } team and not GameCore.INVALID_TEAM_ID ? team : OriginTeamId;
        set => OriginTeamId = value;
    }

    public bool IsMe => CoreLogic?.IsMyPlayer(UID) == true;

    /// <summary>The player is controlled by the computer.</summary>
    public bool IsAI { get; private set; }

    public uint AIType { get; private set; }

    public uint AITime { get; private set; }

    public uint AILevel { get; private set; }

    public int? PetID { get; set; }

    public int PetSkillCountLeft { get; set; }

    public int PetSkillCountMax { get; set; }

    public int HP { get; set; }

    public int MaxHP { get; set; }

    /// <summary>Hit points after getting out of a bubble.</summary>
    public int EscapedHP { get; set; }

    /// <summary>Lives left; null is without limit.</summary>
    public int? Life { get; set; }

    public int? Bounty { get; set; }

    /// <summary>Opponents popped.</summary>
    public int KillCount { get; set; }

    /// <summary>How often the player was trapped since the last reset.</summary>
    public int InBallonCount { get; set; }

    public void IncreaseKillCount() => KillCount++;

    public uint LastRespawnTimestaemp { get; set; }

    public uint LastReservedRevivalTs { get; set; }

    /// <summary>Number of the last server move that was applied.</summary>
    public uint? MoveSequence { get; set; }

    /// <summary>How far the closed zone has worn the player down, 0 to 3.</summary>
    public float MagneticFieldStepProgress { get; set; }

    public int MagneticFieldStep => (int)MathF.Ceiling(MagneticFieldStepProgress);

    public bool CanThrow { get; set; }

    public bool CanKick { get; set; }

    public bool CanThrowWithoutCheckToward { get; set; }

    /// <summary>Switches of the host, used by tutorials and trainings.</summary>
    public bool DisablePutBubbleProgrammatically { get; set; }

    public bool DisableMoveProgrammatically { get; set; }

    public bool DisableSuperSkillProgrammatically { get; set; }

    public bool DisableNormalSkill01Programmatically { get; set; }

    public bool DisableNormalSkill02Programmatically { get; set; }

    public List<GameCore.StEquipedCoreData> EquipedCoreDatas { get; } = [];

    public InGameConfigTable.InGameData GetGameData() => CoreLogic!.InGame;

    public void SetAIPattern(bool isAI, uint aiType, uint aiTime, uint aiLevel)
    {
        IsAI = isAI;
        AIType = aiType;
        AITime = aiTime;
        AILevel = aiLevel;
    }

    public void SetLastSavePlayerUID(uint uid) => _lastSavePlayerUID = uid;

    public bool TryGetLastSavePlayerUID(out uint uid)
    {
        uid = _lastSavePlayerUID ?? 0;
        return _lastSavePlayerUID != null;
    }

    public Player? GetLastSavePlayer() => _lastSavePlayerUID is { } uid ? CoreLogic?.GetPlayerByUID(uid) : null;

    public void AddCoreData(GameCore.StEquipedCoreData core)
    {
        EquipedCoreDatas.Add(core);
        _coreAbilities[core.CoreAbilityType] = core.AbilityValue;
    }

    /// <summary>The factor that the equipped cores put on a value.</summary>
    public float GetCoreAbilityValue(ECoreAbilityType type) =>
        !HasDisableCoreAbility && _coreAbilities.TryGetValue(type, out var value) ? value : 1;

    public float GetCoreAbilityValueDelta(ECoreAbilityType type) => GetCoreAbilityValue(type) - 1;

    public float CalcCoreAbilityValue(ECoreAbilityType type, float value) => GetCoreAbilityValue(type) * value;

    public uint CalcCoreAbilityValue(ECoreAbilityType type, uint value) => (uint)(GetCoreAbilityValue(type) * value);

    public int CalcCoreAbilityValue(ECoreAbilityType type, int value) => (int)(GetCoreAbilityValue(type) * value);

    /// <summary>The first state: neutral, or the one that leads to it through the spawn.</summary>
    public void Initialize(PlayerRole role, bool asStartWithNeutralState)
    {
        if (_isInitialized)
            throw new InvalidOperationException("already initialized");
        Role = role;
        role.OnInitialize(asStartWithNeutralState);
        _isInitialized = true;
    }

    /// <summary>Settles the player on its cell when the match starts.</summary>
    public void Start()
    {
        if (!_isInitialized)
            throw new InvalidOperationException("fsm is not initialized");
        if (_isStarted)
            return;
        PostAdvance(TargetCoord, force: true);
        Role!.OnStart();
        _isStarted = true;
    }

    public void Update(float timeDelta)
    {
        UpdateTimedBonuses();
        Role!.UpdateState(timeDelta);
        Role.OnUpdate(timeDelta);
    }

    /// <summary>Hands the player to another role, in the state it is in.</summary>
    public void ReplaceRole(PlayerRole role)
    {
        role.OnInitialize(asStartWithNeutralState: false);
        var before = Role;
        Role = role;
        if (before == null)
            return;
        role.TakeOverFrom(before);
        before.Dispose();
    }

    /// <summary>Back to the look and the levels of the start. Position, team and hit points stay.</summary>
    public void Reset()
    {
        InBallonCount = 0;
        _spawnBarrierExpires = 0;
        ResetBuff(isDead: true);
        Riding = Vehicle.Empty;
        PendingVehicle = null;
        SetFacingAngle(StFacingAngle.Down, stopped: true);
        MoveHint = default;
        ClearAllStats();
        ClearPushing();
        Role?.OnReset();
    }

    public void OnGameEnd()
    {
        ResetBuff(isDead: true);
        ClearPushing();
    }

    public void Dispose()
    {
        if (IsDisposed)
            return;
        Reset();
        IsDisposed = true;
        CoreLogic = null;
        Role?.Dispose();
        Role = null;
    }

    internal void InvokePlayerStateChanged(PlayerState state)
    {
        try
        {
            OnPlayerStateChanged?.Invoke(state);
        }
        catch (Exception error)
        {
            CoreLogic?.Environment.LogError("A handler of a player's state failed", error);
        }
    }

    public override string ToString() =>
        $"[Player({UID}): Team={Team}, Position={Position}, Coord={TargetCoord}, Speed={SpeedLevel} State={State?.GetType().Name}]";
}
