namespace Kiv.Simulation.Skills;

/// <summary>
/// One use of a skill. It sends the player's request to the judge, which is in this match or on a server, and
/// starts when the answer arrives.
/// </summary>
public sealed partial class KivSkill(Player owner, StSkillCastParam param, SkillTable.SkillData row)
{
    private const float LongestWaitForAnswer = 5;
    private const float LongestWaitForNextSkill = 7;

    private readonly List<int> _awaitedSkills = [];
    private float _waitingSince;

    public enum ESkillState
    {
        kNone = 0,
        /// <summary>The player is charging the skill.</summary>
        kPrepare = 1,
        kWaitMessage = 2,
        kActivate = 3,
        /// <summary>The skill has been cast, and waits for the skills that follow its buffs.</summary>
        kWaitNextSkillEvent = 4,
        kEnd = 6,
        kCancel = 7,
    }

    public enum ESkillCancelReason
    {
        kNone = 0,
        kInvalidCoord = 1,
        kFromUser = 2,
        kNoReceiveSkillCastPacket = 3,
        kForce = 4,
    }

    public Player Owner { get; } = owner;

    public StSkillCastParam Param { get; } = param;

    /// <summary>The row for the player's level of the skill.</summary>
    public SkillTable.SkillData Row { get; } = row;

    public StCellCoord TargetCoord { get; private set; }

    public int Level { get; private set; }

    public ESkillState CurrentSkillState { get; private set; }

    /// <summary>When the player started to charge, as match time in seconds; null for a skill that isn't charged.</summary>
    public float? ChargingStartTime { get; private set; }

    private GameCore Core => Owner.CoreLogic!;

    public bool IsEqualSkillId(int skillId) => Owner.GetApplySkillId(skillId) == Row.ID;

    /// <summary>Returns for how many seconds the player has been charging.</summary>
    public float GetPrepareDuration() => Core.CurrentTime - ChargingStartTime ?? 0;

    public int GetMaxChargingLevel()
    {
        var level = Row.GetMaxChargingLevel();
        return Core.CanProcessSkill && Core.ForceChargingMaxLevel > 0 ? Math.Min(level, Core.ForceChargingMaxLevel) : level;
    }

    public float CalculateChargingLevelProgress(int currentLevel, float interval) =>
        currentLevel >= GetMaxChargingLevel() ? 1 : Row.CalculateChargingLevelProgress(currentLevel, interval);

    public int CalculateSkillLevelFromCharging(int level)
    {
        if (ChargingStartTime != null && Row.TryGetChargingLevel(GetPrepareDuration(), out var charged))
            level = charged;
        return Math.Clamp(level, 1, Math.Max(1, GetMaxChargingLevel()));
    }

    public ScopeAreaData CalculateScope(StCellCoord target, EDirectionType direction, int level) =>
        SkillScopes.Calculate(Core, Row, target, direction, level);

    /// <summary>Asks the judge whether the player can start to charge.</summary>
    public void SendSkillPrepareEvent()
    {
        if (CurrentSkillState == ESkillState.kPrepare)
            return;
        CurrentSkillState = ESkillState.kPrepare;
        Core.Events.SendEventAndBroadCast(new PrepareSkillEventData(this, Core.CurrentTimestamp));
    }

    /// <summary>
    /// Asks the judge to cast the skill. The target is the cell that the player has chosen, or else one that the skill finds.
    /// </summary>
    public void SendSkillCastEvent(StCellCoord? selected)
    {
        if (!IsInOwnArea(selected) || !TryGetTarget(selected ?? Param.TargetCoord, out var target) || !SkillConditions.TryCorrectTarget(Owner, Row, ref target))
        {
            Cancel(ESkillCancelReason.kInvalidCoord);
            return;
        }
        var level = CalculateSkillLevelFromCharging(Param.Level);
        var direction = Owner.Facing;
        CurrentSkillState = Row.RemoteActive ? ESkillState.kActivate : ESkillState.kWaitMessage;
        _waitingSince = Core.Environment.Uptime;
        TurnForAnimation();
        Core.Events.SendEventAndBroadCast(new CastSkillEventData(this, target, direction, level, Param.UseReserve, Core.CurrentTimestamp));
    }

    /// <summary>Called when the judge has allowed the player to charge.</summary>
    public void BeginSkillPrepare(uint timestamp)
    {
        if (CurrentSkillState == ESkillState.kCancel)
        {
            Cancel(ESkillCancelReason.kFromUser);
            return;
        }
        CurrentSkillState = ESkillState.kPrepare;
        ChargingStartTime = timestamp * 0.001f;
        Core.PushViewTask(new PlayerViewSkillChargingTask(Owner.UID, Row.ID, timestamp, Owner.Position));
        Core.Events.SendEvent(new SkillStateChangeEventData(Owner, Row.ID, ESkillStateType.kCharging, timestamp));
        if (Owner.IsMe && Row.TryGetCameraZoomDirectData(forCast: false, out var zoom))
            Core.Events.SendEvent(new ChangeCameraTypeEventData(Row.ID, zoom));
    }

    /// <summary>
    /// Called when the judge has allowed the cast, before <see cref="BeginSkillCast"/>. Changes to the state that follows.
    /// </summary>
    public void UpdateSkillCastState()
    {
        if (Row.IsNeedWaitNextSkill(EBuffGroupType.kGroup1))
            _awaitedSkills.Add(Row.NextSkillId01);
        if (Row.IsNeedWaitNextSkill(EBuffGroupType.kGroup2))
            _awaitedSkills.Add(Row.NextSkillId02);
        CurrentSkillState = _awaitedSkills.Count > 0 ? ESkillState.kWaitNextSkillEvent : ESkillState.kActivate;
        _waitingSince = Core.Environment.Uptime;
    }

    /// <summary>Called when the player has cast another skill. This one may have waited for it.</summary>
    public void UpdateWaitNextSkillState(int initialSkillId)
    {
        if (initialSkillId == Param.InitialSkillId || CurrentSkillState != ESkillState.kWaitNextSkillEvent)
            return;
        _awaitedSkills.RemoveAll(id => id == initialSkillId);
        if (_awaitedSkills.Count == 0)
            CurrentSkillState = ESkillState.kEnd;
    }

    /// <summary>Called when something has removed the buffs that the next skill would have followed, so that it won't come.</summary>
    public void StopWaitingForNextSkill()
    {
        if (CurrentSkillState == ESkillState.kWaitNextSkillEvent)
            End();
    }

    public void Cancel(ESkillCancelReason reason)
    {
        var isAnnounced = reason is ESkillCancelReason.kInvalidCoord or ESkillCancelReason.kFromUser;
        if (!isAnnounced && CurrentSkillState is ESkillState.kEnd or ESkillState.kCancel)
            return;
        var wasPreparing = CurrentSkillState == ESkillState.kPrepare;
        CurrentSkillState = ESkillState.kCancel;
        if (isAnnounced)
            Core.Events.SendEvent(new CancelSkillEventData(Owner.UID, Param.InitialSkillId));
        Core.PushViewTask(new PlayerViewSkillCancelTask(Owner.UID, Param.InitialSkillId, wasPreparing));
        ClearCamera();
    }

    public void CancelCharge()
    {
        if (CurrentSkillState == ESkillState.kPrepare)
            Cancel(ESkillCancelReason.kFromUser);
    }

    /// <summary>Runs one tick. Returns true when the use of the skill is over.</summary>
    public bool Update()
    {
        var waited = Core.Environment.Uptime - _waitingSince;
        switch (CurrentSkillState)
        {
            case ESkillState.kWaitMessage when waited > LongestWaitForAnswer:
                Cancel(ESkillCancelReason.kNoReceiveSkillCastPacket);
                break;
            case ESkillState.kNone or ESkillState.kActivate:
            case ESkillState.kWaitNextSkillEvent when waited > LongestWaitForNextSkill:
                End();
                break;
            case ESkillState.kEnd or ESkillState.kCancel:
                return true;
        }
        return false;
    }

    public override string ToString() => $"[SkillId :{Param.InitialSkillId}, Player : {Owner.UID}]";

    /// <summary>
    /// Whether the cell is in the player's own part of the board. On maps with a border, players can't aim at the other part.
    /// </summary>
    private bool IsInOwnArea(StCellCoord? selected)
    {
        if (selected is not { } cell || Core.TeamAreaList.Count == 0)
            return true;
        for (var team = 0; team < Core.TeamAreaList.Count; team++)
        {
            if (team != Owner.Team && Core.TeamAreaList[team].Contains(cell))
                return false;
        }
        return !Core.BordersInfoList.Contains(cell);
    }

    private bool TryGetTarget(StCellCoord requested, out StCellCoord target)
    {
        target = Owner.TargetCoord;
        switch (Row.GetTargetType())
        {
            case ETargetType.kNone or ETargetType.kSelfPos:
                return true;
            case ETargetType.kSelectedPos:
                target = requested;
                return true;
            case ETargetType.kRandomMyTeamPos:
                return TryPick(Core.FindTeamPlayers(Owner), ref target);
            case ETargetType.kRandomOtherTeamPos:
                return TryPick(Core.FindEnemyPlayers(Owner), ref target);
            default:
                return false;
        }

        bool TryPick(List<Player> players, ref StCellCoord cell)
        {
            if (players.Count > 0)
                cell = players[Core.Environment.Random.Next(players.Count)].TargetCoord;
            return players.Count > 0;
        }
    }

    /// <summary>Turns the player if the animation is made for one side only.</summary>
    private void TurnForAnimation()
    {
        if (Row.CastAnimState != 0)
            Owner.TurnForAnimation(Row.CastAnimState);
    }

    private void End()
    {
        CurrentSkillState = ESkillState.kEnd;
        ClearCamera();
    }

    private void ClearCamera()
    {
        if (Owner.IsMe)
            Core.Events.SendEvent(new ClearAllCameraTypeEventData(ClearAllCameraTypeEventData.EClearReason.kSkillEnd));
    }
}
