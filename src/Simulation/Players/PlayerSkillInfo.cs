namespace Kiv.Simulation.Players;

/// <summary>One skill of a player: the button it sits on, and when it is ready. Times are match seconds.</summary>
public sealed class PlayerSkillInfo(
    Player owner, int skillId, EInputType inputType, ESkillClassType skillClassType, bool isCanUse, float canUseAfter, Func<int, float> cooltime, int useCount)
{
    /// <summary>Cooldown before the first use.</summary>
    public const int InitialCooltime = -1;

    private readonly HashSet<int> _vehicleItems = [];
    private Func<int, float> _cooltime = cooltime;

    public int SkillId { get; } = skillId;

    public ESkillClassType SkillClassType { get; } = skillClassType;

    /// <summary>The button it is for. <see cref="InputType"/> is none while a newer skill has that button.</summary>
    public EInputType Button { get; } = inputType;

    public EInputType InputType { get; set; } = inputType;

    /// <summary>Rises with each skill that the player gets.</summary>
    public int Number { get; set; }

    /// <summary>Belongs to a ride or to something the player has laid out, and is there as long as that is.</summary>
    public bool IsOfThing => SkillClassType is ESkillClassType.kVehicleSkill or ESkillClassType.kInstalledObjectSkill;

    /// <summary>False in a match without skills of this class.</summary>
    public bool IsCanUse { get; } = isCanUse;

    public float CanUseAfter { get; private set; } = canUseAfter;

    public int UseCount { get; private set; } = useCount;

    /// <summary>Seconds of the cooldown that runs, or ran last.</summary>
    public float Cooltime => owner.CalcAppliedCoreAbilitySkillCooltime(SkillId, _cooltime(UseCount - 1));

    /// <summary>Seconds of the cooldown that the next use starts.</summary>
    public float NextCooltime => owner.CalcAppliedCoreAbilitySkillCooltime(SkillId, _cooltime(UseCount));

    /// <summary>A skill that gave its owner a vehicle can't be used until the ride is over.</summary>
    public bool CanUseSkillCheckVehicle => owner.Riding is EmptyVehicle || _vehicleItems.Count == 0;

    public void SkillUsed(uint readyAtMs) => SkillUsedWithNextAvailbleTime(readyAtMs.MsToSec());

    public void SkillUsedWithNextAvailbleTime(float readyAt)
    {
        UseCount++;
        CanUseAfter = readyAt;
    }

    public void CooltimeDown(float seconds) => CanUseAfter = Math.Max(0, CanUseAfter - seconds);

    /// <summary>Extends the cooldown; for a skill that is ready, it starts now.</summary>
    public void CooltimeUp(float seconds) => CanUseAfter = Math.Max(owner.CoreLogic!.CurrentTime, CanUseAfter) + seconds;

    public void SetCooltimeExpiresIn(float readyAt) => CanUseAfter = readyAt;

    /// <summary>As if the match had just begun: the cooldown before the first use starts now.</summary>
    public void StartOver()
    {
        UseCount = 0;
        CanUseAfter = owner.CoreLogic!.CurrentTime + Cooltime * owner.CoreLogic.FeverCooltimeShare;
    }

    public void SetCooltimeDuration(float seconds) => _cooltime = _ => seconds;

    public void AppendRideVehicleItemId(int itemId) => _vehicleItems.Add(itemId);

    public void RemoveRideVehicleItemId(int itemId) => _vehicleItems.Remove(itemId);

    public void RemoveAllReideVehcleItemIds() => _vehicleItems.Clear();

    public override string ToString() => $"Skill({SkillId}) used {UseCount} use_after {CanUseAfter:0.0000}";
}
