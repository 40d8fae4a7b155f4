namespace Kiv.Simulation.Players;

/// <summary>
/// Bonuses that end after some time. Each field has the match time of the end, or 0 if the player doesn't have the bonus. A bonus can
/// be made longer, but not shorter.
/// </summary>
public sealed partial class Player
{
    private uint _spawnBarrierExpires;
    private uint _saveBonusExpires;
    private uint _bubbleFixedToMaxExpires;
    private uint _powerFixedToMaxExpires;
    private uint _speedFixedToMaxExpires;
    private uint _bumpExpires;
    private uint _bumpCheckExpires;

    /// <summary>Whether the player has just come back and can't be hurt by water.</summary>
    public bool IsSpawnBarrierActive => _spawnBarrierExpires != 0;

    public uint SpawnBarrierExpireTimestamp => _spawnBarrierExpires;

    public bool IsSaveBonusActive => _saveBonusExpires != 0;

    public uint SaveBonusExpireTimestamp => _saveBonusExpires;

    /// <summary>Whether the player has just slid into a wall, on ice or road.</summary>
    public bool IsBumpActive => _bumpExpires != 0;

    public uint PowerFixedToMaxExpireTimestamp => _powerFixedToMaxExpires;

    public uint SpeedFixedToMaxExpireTimestamp => _speedFixedToMaxExpires;

    public void ApplySpawnBarrier(uint timestamp) => Extend(ref _spawnBarrierExpires, timestamp);

    /// <summary>Protects the player from water, and raises all their levels to the maximum.</summary>
    public void ApplySpawnBuffs(uint timestamp)
    {
        ApplySpawnBarrier(timestamp);
        Extend(ref _bubbleFixedToMaxExpires, timestamp);
        Extend(ref _powerFixedToMaxExpires, timestamp);
        Extend(ref _speedFixedToMaxExpires, timestamp);
        CalcAllStats();
    }

    /// <summary>Makes the player faster for a while, because they have freed a team-mate.</summary>
    public void ApplySaveBonusFrom(uint timestamp)
    {
        var seconds = CalcCoreAbilityValue(ECoreAbilityType.kSaveBonusTimeDurationRatio, SAVE_BONUS_DURATION);
        ApplySaveBonus(timestamp + InGameConfigExtension.SecToMs(seconds));
    }

    public void ApplySaveBonus(uint timestamp)
    {
        Extend(ref _saveBonusExpires, timestamp);
        CalcAllStats();
    }

    private void UpdateTimedBonuses()
    {
        if (CoreLogic == null)
            return;
        var now = CoreLogic.CurrentTimestamp;
        var changed = End(ref _spawnBarrierExpires, now) | End(ref _saveBonusExpires, now) | End(ref _bumpExpires, now);
        if (End(ref _bubbleFixedToMaxExpires, now) | End(ref _speedFixedToMaxExpires, now) | End(ref _powerFixedToMaxExpires, now))
        {
            IsAbnormalityRefreshed = true;
            changed = true;
        }
        End(ref _bumpCheckExpires, now);
        if (changed)
            CalcAllStats();
    }

    private void ClearTimedBonuses()
    {
        _saveBonusExpires = 0;
        _bubbleFixedToMaxExpires = 0;
        _powerFixedToMaxExpires = 0;
        _speedFixedToMaxExpires = 0;
        _bumpExpires = 0;
        _bumpCheckExpires = 0;
    }

    private static void Extend(ref uint expires, uint timestamp) => expires = Math.Max(expires, timestamp);

    private static bool End(ref uint expires, uint now)
    {
        if (expires == 0 || expires >= now)
            return false;
        expires = 0;
        return true;
    }
}
