namespace Kiv.Simulation.Players;

/// <summary>
/// Controls one player: it runs their states, and decides what the rules leave open. In a local match the role decides by itself. In an
/// online match it follows the messages of the server.
/// </summary>
public abstract class PlayerRole(GameCore core, Player player) : IDisposable
{
    private readonly Queue<Player.PlayerState> _next = new();
    private uint? _stateExpires;

    public Player Self { get; } = player;

    public GameCore CoreLogic { get; } = core;

    public Player.PlayerState State { get; private set; } = Player.PlayerState.Get<Player.PlayerInitialState>();

    public bool IsDisposed { get; private set; }

    /// <summary>Whether the player is controlled elsewhere, so that the server sends their position.</summary>
    public virtual bool IsServerDriven => false;

    /// <summary>Whether the player's input comes from this device, from a user or a computer player.</summary>
    public bool IsDrivenHere => !IsServerDriven;

    /// <summary>Whether the match is judged here, so that items and flags have their effect at once.</summary>
    public virtual bool IsJudgedHere => false;

    public virtual bool CanInvokePassiveSkill => true;

    public virtual bool IsMoveStalled => false;

    /// <summary>How many milliseconds a message needs to reach the other players; 0 without a network.</summary>
    public virtual int P2PLatency => 0;

    /// <summary>Whether the server has answered the player's request to use a warp.</summary>
    public bool IsReceiveResponseWarp { get; set; }

    public bool CanProcessMoveTriggable => State.CanProcessMove;

    public bool CanProcessMove
    {
        get
        {
            foreach (var state in _next)
            {
                if (!state.CanProcessMove)
                    return false;
            }
            return State.CanProcessMove;
        }
    }

    /// <summary>Whether the player is about to change to another state.</summary>
    public bool HasNextState => _next.Count > 0;

    /// <summary>Adds a state to the queue. The player changes to it in the next update.</summary>
    public void ProceedNext<T>()
        where T : Player.PlayerState, new() => _next.Enqueue(Player.PlayerState.Get<T>());

    /// <summary>Changes the state at once, for scripts and for players who come back.</summary>
    public void ChangeStateForcibly<T>()
        where T : Player.PlayerState, new()
    {
        SwitchState(Player.PlayerState.Get<T>());
        Self.CalcAllStats();
    }

    public void TriggerMoveForward(StFacingAngle angle) => Self.SetFacingAngleFromInput(angle);

    /// <summary>
    /// Decides whether the press of a skill's button counts. If this returns false, releasing the button doesn't use the skill. Otherwise it
    /// also shows where the skill would hit while its button is held.
    /// </summary>
    public virtual bool TryDrawSkillDirections(int skillId, float drawAfterTime) => false;

    /// <summary>The path that a player from another device took in this tick, while catching up with the latest report.</summary>
    public virtual IReadOnlyList<GameCore.StAdvanceFragment> AdvanceFragments => [];

    public virtual void Advance(float timeDelta) => CoreLogic.AdvancePlayer(Self, Self.Speed, timeDelta);

    public void Dispose()
    {
        if (IsDisposed)
            return;
        IsDisposed = true;
        _next.Clear();
        OnDispose();
    }

    /// <summary>Changes to the next state if one is waiting; otherwise lets the present state act.</summary>
    internal void UpdateState(float timeDelta)
    {
        if (_next.Count == 0)
        {
            State.Update(timeDelta, this);
            return;
        }
        while (_next.TryDequeue(out var next))
            SwitchState(next);
    }

    /// <summary>Called in every tick, in every state.</summary>
    protected internal virtual void OnUpdate(float timeDelta)
    {
        Self.UpdateActiveSkill();
        Self.HandleAbnormality(timeDelta);
        Self.HandleDrawSkillDirections();
        // This is ">" and not ">=", so a state that ends exactly at this tick lasts until the next one.
        if (_next.Count == 0 && CoreLogic.CurrentTimestamp > _stateExpires)
            ProceedNext<Player.PlayerNeutralState>();
    }

    internal void TakeOverFrom(PlayerRole before)
    {
        SetState(before.State);
        while (before._next.TryDequeue(out var next))
            _next.Enqueue(next);
    }

    protected internal virtual void OnInitialize(bool asStartWithNeutralState) => SetState(asStartWithNeutralState
        ? Player.PlayerState.Get<Player.PlayerNeutralState>()
        : Player.PlayerState.Get<Player.PlayerInitialState>());

    protected internal virtual void OnStart()
    {
    }

    protected internal virtual void OnReset()
    {
    }

    protected internal abstract void UpdateNeutralState(float timeDelta);

    protected internal virtual void UpdateSingleInBalloonState(float timeDelta)
    {
    }

    /// <summary>Called when the player has come out of a warp.</summary>
    protected internal virtual void OnWarpShown()
    {
    }

    protected internal virtual bool CanHitBurst() => !Self.IsSpawnBarrierActive && !Self.HasInvincible && !Self.HasShield;

    protected virtual void OnChangeState() => Self.InvokePlayerStateChanged(State);

    protected virtual void OnDispose()
    {
    }

    /// <summary>
    /// Whether the player has just reached the middle of a warp. A player who has come out of a warp has to leave its cell first. If the
    /// warp was closed, the player tries again as long as they stand there.
    /// </summary>
    protected bool CheckEnterWarpTile()
    {
        var coord = Self.TargetCoord;
        if (!Self.IsCanUseWarp)
        {
            if (coord.GetHashCode() != Self.PrevWarpCoordHash)
                Self.PrevWarpCoordHash = Player.NoWarpCoord;
            return false;
        }
        if (CoreLogic.TileAt(coord) is not { WarpGroup: >= 0 })
        {
            Self.PrevWarpCoordHash = Player.NoWarpCoord;
            return false;
        }
        var asksAgain = Self.IsWarpRefused && Self.Toward == EDirectionType.kNone;
        if ((Self.Position - coord.Center).Length() > 0.25f || coord.GetHashCode() == Self.PrevWarpCoordHash && !asksAgain)
            return false;
        Self.IsWarpRefused = false;
        Self.PrevWarpCoordHash = coord.GetHashCode();
        return true;
    }

    private void SwitchState(Player.PlayerState next)
    {
        State.Finish(this);
        SetState(next);
        State.Start(this);
        OnChangeState();
    }

    private void SetState(Player.PlayerState state)
    {
        State = state;
        _stateExpires = CoreLogic.CurrentTimestamp + (uint?)state.GetDuration(this);
    }
}
