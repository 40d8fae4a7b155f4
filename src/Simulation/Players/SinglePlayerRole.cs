namespace Kiv.Simulation.Players;

/// <summary>The role of all players in a match that is judged here, for people as well as for computer players.</summary>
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

    /// <summary>Whether a trapped player gets out by themselves when their time is over.</summary>
    public bool IsAutoEscapeEnabled { get; set; } = true;

    public bool IsMoveLocked { get; set; }

    /// <summary>
    /// Whether the player is on another device. Their position then comes from the moves that this device
    /// reports, if the judge accepts them.
    /// </summary>
    public bool FollowsReports { get; set; }

    /// <summary>How many seconds the player stays trapped, if it isn't the usual time.</summary>
    public float? BallonOutDuration { get; set; }

    public float BalloonOutDurationMultiplier { get; set; } = 1;

    public RespawnBuffType RespawnBuff { get; set; } = RespawnBuffType.kShieldAndSuperman;

    /// <summary>False if the player's look comes from the characters that the user owns.</summary>
    public bool IsFakeCharacter { get; set; } = true;

    public string? FakeCharacterKey { get; set; }

    public override bool IsJudgedHere => true;

    public static SinglePlayerRole Create(GameCore core, Player player) => new(core, player);

    /// <summary>Frees a trapped player. The saviour is null if they have got out by themselves.</summary>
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
        return Self.DrawSkillDirectionsImpl(skillId, skill.DrawDirection ? drawAfterTime : float.PositiveInfinity);
    }

    public override void Advance(float timeDelta)
    {
        if (!FollowsReports)
        {
            base.Advance(timeDelta);
            return;
        }
        // Note when the rider first walked against something, because some vehicles then jump.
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
        // When the match has finished there is no further tick, so the player couldn't really get out any more.
        if (IsAutoEscapeEnabled && !CoreLogic.IsFinished && Self.CapturedTimeInfo.GetTimeLeftInMs(CoreLogic.CurrentTimestamp) <= 0)
            ChangeToOutBalloonState(saviour: null);
    }

    /// <summary>
    /// Water hits only players who are free. It doesn't hit players who are just coming back, getting out of a bubble or on a
    /// vehicle, and nobody twice at once.
    /// </summary>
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
        // The player mustn't warp again when they arrive.
        Self.PrevWarpCoordHash = Self.WarpTarget.GetHashCode();
        CoreLogic.Events.SendEvent(new ReqWarpEventData(Self, coord, CoreLogic.CurrentTimestamp, CoreLogic.TileAt(coord)!.WarpGroup));
        ProceedNext<Player.PlayerWarpReadyState>();
    }

    /// <summary>When a player with a flag enters a base of their team, they report it. This happens once for each visit.</summary>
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
        // A player who was popped in this tick can't get out any more.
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
