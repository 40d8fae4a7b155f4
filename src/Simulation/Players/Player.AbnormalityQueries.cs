namespace Kiv.Simulation.Players;

/// <summary>Questions about the player's buffs, for rules, views and computer players.</summary>
public sealed partial class Player
{
    public bool HasDisableMove => HasAbnormalityType(EBuffType.kDisableMove);

    public bool HasThroughBubble => HasAbnormalityType(EBuffType.kThroughBubble);

    /// <summary>Whether the player can walk through bubbles.</summary>
    public bool IsIgnoreBubble => HasThroughBubble || HasGiantization || HasMinorGiantization;

    public bool IsForceMovement => HasAbnormalityType(EBuffType.kForceMovement);

    public bool HasReverseController => HasAbnormalityType(EBuffType.kReverseController);

    public bool HasScubaBuff => HasAbnormalityType(EBuffType.kChangeSpeedInBalloon);

    public bool HasDisableUseSkill => HasAbnormalityType(EBuffType.kDisableUseSkill) || HasDisableUseSkillNoPurify;

    public bool HasDisableUseSkillNoPurify => HasAbnormalityType(EBuffType.kDisableUseSkillNoPurify);

    public bool HasDisableBubble => HasAbnormalityType(EBuffType.kDisableBubble);

    public bool HasDisableCoreAbility => HasAbnormalityType(EBuffType.kDisableCoreAbillity);

    public bool HasDisableGameItemBuff => HasAbnormalityType(EBuffType.kDisableUseGameItem);

    public bool HasDisableTouchBuff => HasAbnormalityType(EBuffType.kDisableTouch);

    public bool HasDisableGetItemBuff => HasAbnormalityType(EBuffType.kDisableGetItem);

    public bool HasShield => HasAbnormalityType(EBuffType.kShield);

    public bool HasInvincible => HasAbnormalityType(EBuffType.kInvincible);

    public bool HasPurify => HasAbnormalityType(EBuffType.kPurify);

    public bool HasStun => HasAbnormalityType(EBuffType.kStun);

    public bool HasSilenceBuff => HasAbnormalityType(EBuffType.kSilence);

    public bool HasSupermanBuff => HasAbnormalityType(EBuffType.kSuperman);

    public bool HasGinsengBuff => HasAbnormalityType(EBuffType.kGinseng);

    public bool HasUltraBubbleBuff => HasAbnormalityType(EBuffType.kUltraBubble);

    public bool HasRedDevilBuff => HasAbnormalityType(EBuffType.kRedDevil);

    public bool IsFartSlow => HasAbnormalityType(EBuffType.kFartSlow);

    public bool HasInfectionBuff => HasAbnormalityType(EBuffType.kInfection);

    public bool HasPolymorphBuff => HasAbnormalityType(EBuffType.kPolymorph);

    public bool HasGiantization => HasAbnormalityType(EBuffType.kGiantization);

    public bool HasMinorGiantization => HasAbnormalityType(EBuffType.kMinorGiantization);

    public bool HasGhostCapeBuff => HasAbnormalityType(EBuffType.kGhostCape);

    public bool HasHideBuff => HasAbnormalityType(EBuffType.kHide);

    public bool HasCamouflageBuff => HasAbnormalityType(EBuffType.kCamouflageToBlock);

    /// <summary>Whether rivals can't see the player, or take them for a block.</summary>
    public bool IsUnseen => HasHideBuff || HasGhostCapeBuff || HasCamouflageBuff;

    public bool HasRainCloudBuff => HasAbnormalityType(EBuffType.kRainCloud);

    public bool HasEndRainCloudBuff => HasAbnormalityType(EBuffType.kEndRainCloud);

    /// <summary>Whether the player is a flying bomb.</summary>
    public bool IsTransformBomb =>
        FindAbnormality(EBuffType.kPolymorph) is { InvokedSkillId: SkillBombSkill, Row.Params: [< 1, ..] };

    /// <summary>
    /// Whether the player is a hunter in the mode "tag". They stay one while a skill gives them another form, while they are popped, and after the
    /// match.
    /// </summary>
    public bool HasZombiePolymorphBuff { get; private set; }

    public bool HasZombieModeFeverBonus => CoreLogic is { Type: EGameModeType.kZombie, EnabledFeverMode: true } core
        && FindAbnormality(EBuffType.kFixedSpeed) is { } speed && core.GameModeConfig.ZombieFeverSpeedIds.Contains(speed.BuffID);

    /// <summary>Whether water turns the player back instead of trapping them.</summary>
    public bool CanReleasePolymorphFromBurst => TryGetAbnormalityParams(EBuffType.kPolymorph, out var parameters)
        && parameters.ElementAtOrDefault(PolymorphBuffTask.ReleaseFromBurst) == 0;

    /// <summary>The form of the juggernaut, from 2 down to 0; -1 for all other players.</summary>
    public int RezozeroState => FindAbnormality(EBuffType.kPolymorph)?.BuffID switch
    {
        80102 => 2,
        80103 => 1,
        80104 => 0,
        _ => -1,
    };

    public bool HasAbnormalityType(EBuffType type) => IndexOf(type) >= 0;

    /// <summary>Returns the buff of this type that counts, or null.</summary>
    public BuffTask? FindAbnormality(EBuffType type) => IndexOf(type) is >= 0 and var index ? _inForce[index].Buff : null;

    /// <summary>
    /// Returns the parameters of the buff of this type that counts. Returns false if there is no such buff, or if it has no parameters.
    /// </summary>
    public bool TryGetAbnormalityParams(EBuffType type, out IReadOnlyList<int> parameters)
    {
        parameters = FindAbnormality(type)?.Row?.Params ?? [];
        return parameters.Count > 0;
    }

    /// <summary>Returns how transparent a ghost cape makes the player, in percent.</summary>
    public bool TryGetTransparencyData(out int toTeam, out int toRivals)
    {
        var isActive = TryGetAbnormalityParams(EBuffType.kGhostCape, out var parameters);
        toTeam = parameters.ElementAtOrDefault(0);
        toRivals = parameters.ElementAtOrDefault(1);
        return isActive;
    }

    /// <summary>Whether the player has a bad buff, which purifying would remove.</summary>
    public bool HasPurifiableAbnormality() => _containers.Exists(container => container.FromSkillBuffGoodness == EBuffGoodness.kBad);

    /// <summary>Whether another player stands on the same cell. Popped and transformed players don't count.</summary>
    internal bool IsAnybodyElseHere()
    {
        foreach (var other in CoreLogic!.Players)
        {
            if (other != this && other.TargetCoord == TargetCoord && other.State is not PlayerDeadState && !other.HasPolymorphBuff)
                return true;
        }
        return false;
    }
}
