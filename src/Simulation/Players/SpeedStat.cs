/*
 * Works out a player's walking speed in two forms: a level in CurrentValue and cells a second in
 * _speed. GetSpeed calls CheckCalcStat before it reads _speed, and CalcStat supplies the values.
 * CalcStat tries its cases in order of precedence, so moving one changes which effect wins:
 * trapped, fixed by a buff, carrying a flag, then vehicle, fixed minimum or maximum, and default
 * level.
 */
namespace Kiv.Simulation.Players;

/// <summary>How fast the player walks.</summary>
public sealed class SpeedStat : BaseStat
{
    /// <summary>The speed of a trapped player, in cells a second.</summary>
    public const float IN_BALLOON_FIXED_SPEED = 0.5f;

    public const int SAVE_BONUS_SPEED_LEVEL_INC = 2;

    private float _speed;

    /// <summary>Returns the speed in cells a second.</summary>
    public float GetSpeed(Player owner)
    {
        CheckCalcStat(owner);
        return _speed;
    }

    protected override void CalcStat(Player owner)
    {
        if (owner.IsInBalloonState)
        {
            CalcInBalloon(owner);
            return;
        }

        // -1 means that no buff fixes the level, so level 0 still counts as fixed.
        var fixedLevel = -1;
        if (owner.TryGetAbnormalityParams(EBuffType.kFixedSpeed, out var fixedSpeed))
        {
            fixedLevel = fixedSpeed[0] + (owner.HasZombieModeFeverBonus ? owner.CoreLogic!.GameModeConfig.ZombieFeverSpeed : 0);
            SetLevelInForce(owner, fixedLevel);
            // A positive second parameter lets the fixed level win over the flag. Otherwise the
            // lower one sets the speed: with fixed level 7 and flag level 4, the player walks at
            // level 4, while CurrentValue stays 7.
            if (fixedSpeed.Count > 1 && fixedSpeed[1] > 0)
                return;
        }
        if (TryGetFlagLevel(owner, out var flagLevel))
        {
            _speed = SpeedOf(owner, fixedLevel >= 0 ? Math.Min(fixedLevel, flagLevel) : flagLevel);
            return;
        }
        if (fixedLevel >= 0)
            return;

        var bonus = owner.IsSaveBonusActive ? SAVE_BONUS_SPEED_LEVEL_INC : 0;
        var aboveMaximum = 0;
        if (owner.TryGetAbnormalityParams(EBuffType.kChangeSpeed, out var change))
        {
            aboveMaximum = change[0];
            bonus += aboveMaximum;
        }
        if (owner.Riding is FixedSpeedVehicle vehicle)
            SetLevelInForce(owner, vehicle.FixedSpeedLevel + bonus);
        else if (owner.IsSpeedFixedToMin)
            SetLevelInForce(owner, MinValue);
        else if (owner.IsSpeedFixedToMax)
            SetLevelInForce(owner, MaxValue);
        else
            SetLevelInForce(owner, ClampToRange(CurrentDefaultValue + bonus, aboveMaximum));
    }

    private void CalcInBalloon(Player owner)
    {
        if (owner.TryGetAbnormalityParams(EBuffType.kChangeSpeedInBalloon, out var change))
        {
            SetLevelInForce(owner, owner.CoreLogic?.ScubaSpeedLevel ?? change[0]);
            return;
        }
        // This speed comes straight from the ability value, not from a level.
        CurrentValue = 0;
        _speed = owner.CalcCoreAbilityValue(ECoreAbilityType.kInBalloonMoveSpeedRatio, IN_BALLOON_FIXED_SPEED);
    }

    private static bool TryGetFlagLevel(Player owner, out int level)
    {
        level = 0;
        if (!owner.HasFlag || owner.CoreLogic is not { FixFlagSpeed: true } core || core.GameModeConfig.FlagCaptureMoveSpeed <= 0)
            return false;
        level = core.GameModeConfig.FlagCaptureMoveSpeed + (core.EnabledFeverMode ? core.GameModeConfig.FlagFeverMoveSpeedBonus : 0);
        return true;
    }

    private void SetLevelInForce(Player owner, int level)
    {
        CurrentValue = level;
        _speed = SpeedOf(owner, level);
    }

    private static float SpeedOf(Player owner, int level) => InGameConfigExtension.GetUserSpeed(owner.GetGameData(), level);
}
