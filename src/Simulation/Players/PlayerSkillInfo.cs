namespace Kiv.Simulation.Players;

/// <summary>One skill of a player, with its button and the time when it is ready. Times are match time in seconds.</summary>
public sealed class PlayerSkillInfo(
    Player owner, int skillId, EInputType inputType, ESkillClassType skillClassType, bool isCanUse, float canUseAfter, Func<int, float> cooltime, int useCount)
{
    private readonly HashSet<int> _vehicleItems = [];
    private Func<int, float> _cooltime = cooltime;

    public int SkillId { get; } = skillId;

    public ESkillClassType SkillClassType { get; } = skillClassType;

    /// <summary>The button for which the skill is made. While a newer skill has that button, <see cref="InputType"/> is none.</summary>
    public EInputType Button { get; } = inputType;

    public EInputType InputType { get; set; } = inputType;

    /// <summary>The newest skill of a player has the highest number.</summary>
    public int Number { get; set; }

    /// <summary>
    /// Whether the skill belongs to a vehicle, or to something that the player has placed. The player loses the
    /// skill together with that thing.
    /// </summary>
    public bool IsOfThing => SkillClassType is ESkillClassType.kVehicleSkill or ESkillClassType.kInstalledObjectSkill;

    /// <summary>False if players can't use skills of this class in this match.</summary>
    public bool IsCanUse { get; } = isCanUse;

    public float CanUseAfter { get; private set; } = canUseAfter;

    public int UseCount { get; private set; } = useCount;

    /// <summary>The length of the present or last cooldown, in seconds.</summary>
    public float Cooltime => owner.CalcAppliedCoreAbilitySkillCooltime(SkillId, _cooltime(UseCount - 1));

    /// <summary>The length of the cooldown after the next use, in seconds.</summary>
    public float NextCooltime => owner.CalcAppliedCoreAbilitySkillCooltime(SkillId, _cooltime(UseCount));

    /// <summary>False while the player rides a vehicle that this skill has given them.</summary>
    public bool CanUseSkillCheckVehicle => owner.Riding is EmptyVehicle || _vehicleItems.Count == 0;

    public void SkillUsed(uint readyAtMs) => SkillUsedWithNextAvailbleTime(readyAtMs.MsToSec());

    public void SkillUsedWithNextAvailbleTime(float readyAt)
    {
        UseCount++;
        CanUseAfter = readyAt;
    }

    public void CooltimeDown(float seconds) => CanUseAfter = Math.Max(0, CanUseAfter - seconds);

    /// <summary>Makes the cooldown longer. If the skill is ready, a new cooldown starts now.</summary>
    public void CooltimeUp(float seconds) => CanUseAfter = Math.Max(owner.CoreLogic!.CurrentTime, CanUseAfter) + seconds;

    public void SetCooltimeExpiresIn(float readyAt) => CanUseAfter = readyAt;

    /// <summary>Starts the cooldown before the first use again, as at the start of the match.</summary>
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
