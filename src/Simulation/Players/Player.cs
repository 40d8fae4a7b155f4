namespace Kiv.Simulation.Players;

/// <summary>One player of a match: who they are, what they have, and what they can do now. The role decides how they act.</summary>
public sealed partial class Player : UIDHolder, IDisposable
{
    /// <summary>These values are used if the table has a size or a radius that is impossible.</summary>
    private const float DefaultColliderSize = 0.6f;
    private const float DefaultTouchRadius = 0.3f;

    /// <summary>How many seconds a player is faster after they have freed a team-mate.</summary>
    public const float SAVE_BONUS_DURATION = 2;

    private readonly Dictionary<ECoreAbilityType, float> _coreAbilities = [];
    private bool _isInitialized;
    private bool _isStarted;
    private uint? _lastSavePlayerUID;

    public Player(GameCore core, uint uid)
        : base(core, UIDBase.Player)
    {
        // The first player has the UID 0, which would make the base class choose a new one. So it is set here.
        UID = uid;
        CoreLogic = core;
        var size = GetGameData().PlayerMoveColliderSize;
        AdvanceColliderSize = size is > 0 and < 1 ? size : DefaultColliderSize;
        var radius = GetGameData().PlayerTouchColliderRadius * 0.001f;
        TouchColliderRadius = radius > 0 ? radius : DefaultTouchRadius;
        Reset();
    }

    /// <summary>Raised whenever the state changes.</summary>
    public event Action<PlayerState>? OnPlayerStateChanged;

    /// <summary>The player's match; null when they have left it.</summary>
    public GameCore? CoreLogic { get; private set; }

    public PlayerRole? Role { get; private set; }

    public PlayerState? State => Role?.State;

    public bool IsDisposed { get; private set; }

    public int CharacterType { get; set; }

    /// <summary>The team in which the player was created.</summary>
    public int OriginTeamId { get; private set; }

    /// <summary>The player's team for the rules. In a match with a juggernaut it differs from the original team.</summary>
    public int Team
    {
        get => CoreLogic?.GetTeamIdByGameMode(this) is { } team and not GameCore.INVALID_TEAM_ID ? team : OriginTeamId;
        set => OriginTeamId = value;
    }

    public bool IsMe => CoreLogic?.IsMyPlayer(UID) == true;

    /// <summary>Whether a computer controls the player.</summary>
    public bool IsAI { get; private set; }

    public uint AIType { get; private set; }

    public uint AITime { get; private set; }

    public uint AILevel { get; private set; }

    public int? PetID { get; set; }

    public int PetSkillCountLeft { get; set; }

    public int PetSkillCountMax { get; set; }

    public int HP { get; set; }

    public int MaxHP { get; set; }

    /// <summary>How many hit points the player has when they get out of a bubble.</summary>
    public int EscapedHP { get; set; }

    /// <summary>How many lives are left; null if there is no limit.</summary>
    public int? Life { get; set; }

    public int? Bounty { get; set; }

    /// <summary>How many rivals the player has popped.</summary>
    public int KillCount { get; set; }

    /// <summary>How many times the player was trapped since the last reset.</summary>
    public int InBallonCount { get; set; }

    public void IncreaseKillCount() => KillCount++;

    public uint LastRespawnTimestaemp { get; set; }

    public uint LastReservedRevivalTs { get; set; }

    /// <summary>The number of the last move from the server that was applied.</summary>
    public uint? MoveSequence { get; set; }

    /// <summary>How much the player has suffered outside the closing field. At 3 they are popped.</summary>
    public float MagneticFieldStepProgress { get; set; }

    public int MagneticFieldStep => (int)MathF.Ceiling(MagneticFieldStepProgress);

    public bool CanThrow { get; set; }

    public bool CanKick { get; set; }

    public bool CanThrowWithoutCheckToward { get; set; }

    /// <summary>Tutorials and trainings use these to switch off what a player can do.</summary>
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

    /// <summary>Returns the factor by which the player's cores change a value.</summary>
    public float GetCoreAbilityValue(ECoreAbilityType type) =>
        !HasDisableCoreAbility && _coreAbilities.TryGetValue(type, out var value) ? value : 1;

    public float GetCoreAbilityValueDelta(ECoreAbilityType type) => GetCoreAbilityValue(type) - 1;

    public float CalcCoreAbilityValue(ECoreAbilityType type, float value) => GetCoreAbilityValue(type) * value;

    public uint CalcCoreAbilityValue(ECoreAbilityType type, uint value) => (uint)(GetCoreAbilityValue(type) * value);

    public int CalcCoreAbilityValue(ECoreAbilityType type, int value) => (int)(GetCoreAbilityValue(type) * value);

    /// <summary>
    /// Gives the player their role and their first state. In this state they can either act at once, or they appear first.
    /// </summary>
    public void Initialize(PlayerRole role, bool asStartWithNeutralState)
    {
        if (_isInitialized)
            throw new InvalidOperationException("already initialized");
        Role = role;
        role.OnInitialize(asStartWithNeutralState);
        _isInitialized = true;
    }

    /// <summary>Applies the ground of the player's cell when the match starts.</summary>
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

    /// <summary>Gives the player another role. Their state stays the same.</summary>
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

    /// <summary>Gives the player the look and the levels with which they started. Position, team and hit points stay the same.</summary>
    public void Reset()
    {
        InBallonCount = 0;
        _spawnBarrierExpires = 0;
        ResetBuff(isDead: true);
        HasZombiePolymorphBuff = false;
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
