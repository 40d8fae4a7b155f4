namespace Kiv.Simulation.Players;

/// <summary>The player's vehicle, flag, and the time for which they are trapped.</summary>
public sealed partial class Player
{
    public Vehicle Riding { get; private set; } = Vehicle.Empty;

    /// <summary>The vehicle that the player will ride as soon as they are free.</summary>
    public Vehicle? PendingVehicle { get; private set; }

    public bool HasPendingRide => PendingVehicle != null;

    public StCaptureTime CapturedTimeInfo { get; private set; }

    public bool HasFlag { get; private set; }

    public void SetVehicle(Vehicle vehicle) => PendingVehicle = vehicle;

    public void SetFlag(bool hasFlag)
    {
        HasFlag = hasFlag;
        CalcAllStats();
    }

    /// <summary>Puts the player on the vehicle that is waiting for them.</summary>
    public void ApplyVehicle()
    {
        if (PendingVehicle is { } vehicle)
        {
            RemoveVehicleSkill(Riding);
            Riding = vehicle;
            PendingVehicle = null;
            AddVehicleSkill(vehicle);
            CoreLogic!.Events.SendEvent(new RideOnVehicleEventData(this));
        }
        CalcAllStats();
    }

    /// <summary>Takes the vehicle away. A flying vehicle crushes whatever is on the cell where it lands.</summary>
    public void RideOff()
    {
        var vehicle = Riding;
        if (vehicle is not EmptyVehicle)
        {
            if (vehicle.IsFlyingVehicle)
                CoreLogic!.RemoveAllTileObjects(TargetCoord);
            RemoveVehicleSkill(vehicle);
            foreach (var skill in _skills.Values)
                skill.RemoveAllReideVehcleItemIds();
            Riding = Vehicle.Empty;
            CoreLogic!.Events.SendEvent(new RideOffVehicleEventData(this, vehicle));
        }
        CalcAllStats();
    }

    /// <summary>Sets the time after which the player frees themselves, in milliseconds.</summary>
    public void SetCapturedTime(ulong timeLeft)
    {
        ulong now = CoreLogic!.CurrentTimestamp;
        CapturedTimeInfo = new(now, now + timeLeft, 0, 0);
    }

    public void SetCapturedTime(ulong start, ulong expire) => CapturedTimeInfo = new(start, expire, 0, 0);

    public void SetCapturedExpires(ulong expire) => CapturedTimeInfo = new(CoreLogic!.CurrentTimestamp, expire, 0, 0);

    public void ReduceCapturedTime(uint milliseconds) =>
        CapturedTimeInfo = CapturedTimeInfo with { ReducedTimeInMs = CapturedTimeInfo.ReducedTimeInMs + milliseconds };

    public void HoldCaptureTimeLeft() =>
        CapturedTimeInfo = CapturedTimeInfo with { HoldTimeInGameTS = CoreLogic!.CurrentTimestamp };

    public void UnholdCaptureTimeLeft()
    {
        var info = CapturedTimeInfo;
        if (info.HoldTimeInGameTS == 0)
            return;
        var held = CoreLogic!.CurrentTimestamp - info.HoldTimeInGameTS;
        CapturedTimeInfo = info with
        {
            StartTimeInGameTS = info.StartTimeInGameTS + held,
            ExpireTimeInGameTS = info.ExpireTimeInGameTS + held,
            HoldTimeInGameTS = 0,
        };
    }

    /// <summary>
    /// Gives the rider the skill of a vehicle's item, if it has one. The skill goes on the super skill button, or works by itself.
    /// </summary>
    private void AddVehicleSkill(Vehicle vehicle)
    {
        if (CoreLogic is not { CanProcessSkill: true } core || IngameItemTable.GetTableRow(vehicle.ItemObjectID) is not { PassiveSkillID: > 0 } item)
            return;
        if (item.ConditionType >= 0)
        {
            core.Events.SendEvent(new AdditionalPassiveSkillCheckerEventData(this, item.PassiveSkillID, (EPassiveSkillConditionType)item.ConditionType,
                item.ConditionParam));
            AddPlayerSkillStatusInfo(item.PassiveSkillID, isChangeSuperSkill: false);
        }
        else if (SkillTable.GetTableRow(item.PassiveSkillID).GetSkillActiveType() == ESkillActiveType.kActive)
        {
            AddPlayerSkillStatusInfo(item.PassiveSkillID, isChangeSuperSkill: true);
        }
    }

    private void RemoveVehicleSkill(Vehicle vehicle)
    {
        if (IngameItemTable.GetTableRow(vehicle.ItemObjectID) is not { PassiveSkillID: > 0 } item || !_skills.ContainsKey(item.PassiveSkillID))
            return;
        CoreLogic!.Events.SendEvent(new RemovePassiveSkillCheckerEventData(this, item.PassiveSkillID));
        RemovePlayerSkillStatusInfo(item.PassiveSkillID);
        if (CoreLogic.CanProcessSkill && item.ConditionType < 0)
            ResetSuperSkillButton();
    }

    /// <summary>
    /// How long a player is trapped, in milliseconds of match time. If the hold time isn't 0, the clock has stopped at that time.
    /// </summary>
    public readonly record struct StCaptureTime(ulong StartTimeInGameTS, ulong ExpireTimeInGameTS, ulong ReducedTimeInMs, ulong HoldTimeInGameTS)
    {
        public long TotalDurationInMs => (long)(ExpireTimeInGameTS - StartTimeInGameTS);

        /// <summary>Returns a value below 0 when the time is over.</summary>
        public long GetTimeLeftInMs(ulong now) =>
            (long)(ExpireTimeInGameTS - (HoldTimeInGameTS != 0 ? HoldTimeInGameTS : now) - ReducedTimeInMs);
    }
}
