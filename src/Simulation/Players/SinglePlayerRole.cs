namespace Kiv.Simulation.Players;

/// <summary>The role of every player in a match that is decided here, human or computer.</summary>
public sealed class SinglePlayerRole(GameCore core, Player player) : PlayerRole(core, player), IPlayerRole<SinglePlayerRole>
{
    private IDisposable? _escapes;
    private IDisposable? _warpAnswers;
    private StCellCoord _previousCoord;

    public enum RespawnBuffType
    {
        kNone = 0,
        kShield = 1,
        kShieldAndSuperman = 2,
    }

    /// <summary>A trapped player gets out by itself when its time is over.</summary>
    public bool IsAutoEscapeEnabled { get; set; } = true;

    public bool IsMoveLocked { get; set; }

    /// <summary>The player is on another machine: its position comes from the reported moves that the judge accepts.</summary>
    public bool FollowsReports { get; set; }

    /// <summary>Seconds in a bubble, in place of the configured ones.</summary>
    public float? BallonOutDuration { get; set; }

    public float BalloonOutDurationMultiplier { get; set; } = 1;

    public RespawnBuffType RespawnBuff { get; set; } = RespawnBuffType.kShieldAndSuperman;

    /// <summary>The player's look does not come from the user's own characters.</summary>
    public bool IsFakeCharacter { get; set; } = true;

    public string? FakeCharacterKey { get; set; }

    public override bool IsJudgedHere => true;

    public static SinglePlayerRole Create(GameCore core, Player player) => new(core, player);

    /// <summary>Frees the player from its bubble; nobody saved it when it got out by itself.</summary>
    public void ChangeToOutBalloonState(Player? saviour)
    {
        Self.HP = Self.EscapedHP;
        ProceedNext<Player.PlayerOutBalloonState>();
        CoreLogic.Events.SendEvent(new PlayerEscapedEventData(Self, saviour, CoreLogic.CurrentTimestamp));
    }

    public void ResetInBalloonExpireTime(float? duration = null) => Self.SetCapturedTime(
        InGameConfigExtension.SecToMs(duration ?? CoreLogic.GetBalloonOutDuration(Self, Self.InBallonCount)));

    public override bool TryDrawSkillDirections(int skillId, float drawAfterTime)
    {
        if (SkillTable.GetTableRow(skillId) is not { } skill)
            return false;
        Self.DrawSkillDirectionsImpl(skillId, skill.DrawDirection ? drawAfterTime : float.PositiveInfinity);
        return true;
    }

    public override void Advance(float timeDelta)
    {
        if (!FollowsReports)
        {
            base.Advance(timeDelta);
            return;
        }
        // Some rides leap when their rider runs into something.
        var ahead = CellCoordUtil.CalculateNextCellCoord(Self.Position, Self.Toward, Self.AdvanceColliderSize);
        if (Self.Toward != EDirectionType.kNone && ahead != Self.TargetCoord && !CoreLogic.CanMoveThroughTile(ahead, Self.InTheAir, Self.IsIgnoreBubble, out _))
            Self.UpdateAnyBlockedTimestamp(CoreLogic.CurrentTimestamp);
        else
            Self.ClearPushing();
    }

    protected internal override void OnInitialize(bool asStartWithNeutralState)
    {
        base.OnInitialize(asStartWithNeutralState);
        _escapes = CoreLogic.Events.RegisterEventCallback<PlayerEscapeEventData>(OnPlayerEscapeEventData);
        _warpAnswers = CoreLogic.Events.RegisterEventCallback<ResWarpEventData>(OnResWarpEventData);
    }

    protected override void OnDispose()
    {
        _escapes?.Dispose();
        _warpAnswers?.Dispose();
    }

    protected internal override void UpdateNeutralState(float timeDelta)
    {
        if (Self.HasPendingRide)
            ProceedNext<Player.PlayerInVehicleState>();
        if (!IsMoveLocked)
            Advance(timeDelta);
        CoreLogic.CheckMonsterTouch(Self);
        if (CheckEnterWarpTile())
            RequestToWarpAndReady();
        if (CoreLogic.Type is EGameModeType.kScoring or EGameModeType.kCaptureTheFlag)
            CheckTouchdown();
    }

    protected internal override void UpdateSingleInBalloonState(float timeDelta)
    {
        // Once the match has finished no tick is left to enter the state, so an escape would be announced but never happen.
        if (IsAutoEscapeEnabled && !CoreLogic.IsFinished && Self.CapturedTimeInfo.GetTimeLeftInMs(CoreLogic.CurrentTimestamp) <= 0)
            ChangeToOutBalloonState(saviour: null);
    }

    /// <summary>Only free players are hit, not those who come back, get out or mount, nor anybody twice at once.</summary>
    protected internal override bool CanHitBurst() => State is Player.PlayerNeutralState && !HasNextState && base.CanHitBurst();

    protected override void OnChangeState()
    {
        switch (State)
        {
            case Player.PlayerInBalloonState:
                Self.SetCapturedTime(GetTrappedMs());
                break;
            case Player.PlayerDeadState:
                Self.SetFacingAngleForce(StFacingAngle.Up);
                break;
        }
        base.OnChangeState();
    }

    private ulong GetTrappedMs() => BallonOutDuration is { } seconds
        ? InGameConfigExtension.SecToMs(seconds)
        : (ulong)(InGameConfigExtension.SecToMs(CoreLogic.GetBalloonOutDuration(Self, Self.InBallonCount)) * BalloonOutDurationMultiplier);

    private void RequestToWarpAndReady()
    {
        var coord = Self.TargetCoord;
        Self.StopMoving(StFacingAngle.Down);
        Self.WarpTs = CoreLogic.CurrentTimestamp;
        Self.WarpTarget = CoreLogic.GetWarpTarget(coord);
        // Arriving must not warp again.
        Self.PrevWarpCoordHash = Self.WarpTarget.GetHashCode();
        CoreLogic.Events.SendEvent(new ReqWarpEventData(Self, coord, CoreLogic.CurrentTimestamp, CoreLogic.TileAt(coord)!.WarpGroup));
        ProceedNext<Player.PlayerWarpReadyState>();
    }

    /// <summary>A flag carrier who enters a base of its side claims the goal, once per visit.</summary>
    private void CheckTouchdown()
    {
        var coord = Self.TargetCoord;
        if (coord == _previousCoord)
            return;
        _previousCoord = coord;
        if (Self.HasFlag && CoreLogic.TileAt(coord)?.FlagBase?.IsAlly(Self.Team) == true)
            CoreLogic.Events.SendEvent(new ReqTouchdownEventData(Self, coord, CoreLogic.CurrentTimestamp));
    }

    private void OnPlayerEscapeEventData(PlayerEscapeEventData escape)
    {
        // A player popped in this tick can no longer escape.
        if (escape.EscapeTargetPlayer == Self && State is Player.PlayerInBalloonState && !HasNextState)
            ChangeToOutBalloonState(saviour: null);
    }

    private void OnResWarpEventData(ResWarpEventData answer)
    {
        if (answer.UID != Self.UID)
            return;
        IsReceiveResponseWarp = true;
        Self.CanWarp = answer.IsSuccess;
    }
}
