namespace Kiv.Simulation.Players;

/// <summary>
/// Drives one player: runs its states and makes the decisions that the rules leave to its controller. Roles in a local match decide themselves;
/// roles in an online match follow the server's messages.
/// </summary>
public abstract class PlayerRole(GameCore core, Player player) : IDisposable
{
    private readonly Queue<Player.PlayerState> _next = new();
    private uint? _stateExpires;

    public Player Self { get; } = player;

    public GameCore CoreLogic { get; } = core;

    public Player.PlayerState State { get; private set; } = Player.PlayerState.Get<Player.PlayerInitialState>();

    public bool IsDisposed { get; private set; }

    /// <summary>Somebody else plays, and a server sends where the player is.</summary>
    public virtual bool IsServerDriven => false;

    /// <summary>The player's input comes from this machine, from a user or a computer player.</summary>
    public bool IsDrivenHere => !IsServerDriven;

    /// <summary>The match is decided here: items and flags act at once.</summary>
    public virtual bool IsJudgedHere => false;

    public virtual bool CanInvokePassiveSkill => true;

    public virtual bool IsMoveStalled => false;

    /// <summary>Milliseconds that a message takes to the other players; 0 without a network.</summary>
    public virtual int P2PLatency => 0;

    /// <summary>The answer to the player's warp request has come.</summary>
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

    /// <summary>Something has already ended the state the player is in.</summary>
    public bool HasNextState => _next.Count > 0;

    /// <summary>Queues a state. The player switches to it in its next update.</summary>
    public void ProceedNext<T>()
        where T : Player.PlayerState, new() => _next.Enqueue(Player.PlayerState.Get<T>());

    /// <summary>Switches at once, for scripts and revival.</summary>
    public void ChangeStateForcibly<T>()
        where T : Player.PlayerState, new()
    {
        SwitchState(Player.PlayerState.Get<T>());
        Self.CalcAllStats();
    }

    public void TriggerMoveForward(StFacingAngle angle) => Self.SetFacingAngleFromInput(angle);

    /// <summary>Shows where a skill would act; false when there is nothing to show.</summary>
    public virtual bool TryDrawSkillDirections(int skillId, float drawAfterTime) => false;

    /// <summary>The path that a remote player took while catching up with its latest move.</summary>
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

    /// <summary>Switches to the queued states, or else lets the current one act.</summary>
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

    /// <summary>Every tick, in every state.</summary>
    protected internal virtual void OnUpdate(float timeDelta)
    {
        Self.UpdateActiveSkill();
        Self.HandleAbnormality(timeDelta);
        Self.HandleDrawSkillDirections();
        // Strictly later: a state that expires exactly on a tick ends in the next one.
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

    /// <summary>The player has come out of a warp.</summary>
    protected internal virtual void OnWarpShown()
    {
    }

    protected internal virtual bool CanHitBurst() => !Self.IsSpawnBarrierActive && !Self.HasInvincible && !Self.HasShield;

    protected virtual void OnChangeState() => Self.InvokePlayerStateChanged(State);

    protected virtual void OnDispose()
    {
    }

    /// <summary>
    /// Whether the player has just stepped onto the middle of a warp. The cell it arrived on by a warp doesn't
    /// count until it has left it. One who was refused asks again as long as it stands still.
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
