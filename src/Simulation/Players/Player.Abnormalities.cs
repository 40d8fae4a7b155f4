namespace Kiv.Simulation.Players;

/// <summary>
/// The buffs and debuffs in force, one of each type. What puts them on a player and takes them off comes with the
/// skills; until then nobody has any.
/// </summary>
public sealed partial class Player
{
    private readonly OrderedDictionary<EBuffType, IAbnormality> _abnormalities = [];

    /// <summary>The view must look at the player's buffs anew.</summary>
    public bool IsAbnormalityRefreshed { get; set; }

    public bool HasDisableMove => HasAbnormalityType(EBuffType.kDisableMove);

    public bool HasThroughBubble => HasAbnormalityType(EBuffType.kThroughBubble);

    /// <summary>Bubbles don't stop the player.</summary>
    public bool IsIgnoreBubble => HasThroughBubble || HasGiantization || HasAbnormalityType(EBuffType.kMinorGiantization);

    public bool IsForceMovement => HasAbnormalityType(EBuffType.kForceMovement);

    public bool HasReverseController => HasAbnormalityType(EBuffType.kReverseController);

    public bool HasDisableBubble => HasAbnormalityType(EBuffType.kDisableBubble);

    public bool HasDisableCoreAbility => HasAbnormalityType(EBuffType.kDisableCoreAbillity);

    public bool HasDisableTouchBuff => HasAbnormalityType(EBuffType.kDisableTouch);

    public bool HasDisableGetItemBuff => HasAbnormalityType(EBuffType.kDisableGetItem);

    public bool HasShield => HasAbnormalityType(EBuffType.kShield);

    public bool HasInvincible => HasAbnormalityType(EBuffType.kInvincible);

    public bool HasGiantization => HasAbnormalityType(EBuffType.kGiantization);

    /// <summary>The player has become a bomb.</summary>
    public bool IsTransformBomb => false;

    public bool HasZombiePolymorphBuff => false;

    public bool HasZombieModeFeverBonus => false;

    /// <summary>Water frees the player from its other shape instead of trapping it.</summary>
    public bool CanReleasePolymorphFromBurst => false;

    /// <summary>The shape of the one who plays against all others; -1 for everybody else.</summary>
    public int RezozeroState => -1;

    public bool HasAbnormalityType(EBuffType type) => _abnormalities.ContainsKey(type);

    /// <summary>The numbers of the buff of this type in force, at least one.</summary>
    public bool TryGetAbnormalityParams(EBuffType type, out IReadOnlyList<int> parameters)
    {
        parameters = [];
        return false;
    }

    public void ClearAllAbnormalityContainer()
    {
        _abnormalities.Clear();
        CalcAllStats();
    }

    public void EndPolymorph(int additionalParticleId = 0, bool isForce = true)
    {
    }

    public void ReleaseSkillBomb()
    {
    }

    internal void HandleAbnormality(float timeDelta)
    {
    }

    /// <summary>Ends the timed bonuses, and of the buffs all or only the cancelable ones.</summary>
    internal void ResetBuff(bool isDead)
    {
        ClearTimedBonuses();
        if (isDead)
            ClearAllAbnormalityContainer();
        CalcAllStats();
    }
}
