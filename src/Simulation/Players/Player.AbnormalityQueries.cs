namespace Kiv.Simulation.Players;

/// <summary>What rules, views and computer players ask about the buffs in force.</summary>
public sealed partial class Player
{
    public bool HasDisableMove => HasAbnormalityType(EBuffType.kDisableMove);

    public bool HasThroughBubble => HasAbnormalityType(EBuffType.kThroughBubble);

    /// <summary>Bubbles don't stop the player.</summary>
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

    /// <summary>Rivals don't see the player, or take it for a block.</summary>
    public bool IsUnseen => HasHideBuff || HasGhostCapeBuff || HasCamouflageBuff;

    public bool HasRainCloudBuff => HasAbnormalityType(EBuffType.kRainCloud);

    public bool HasEndRainCloudBuff => HasAbnormalityType(EBuffType.kEndRainCloud);

    /// <summary>The player has become a bomb, and flies.</summary>
    public bool IsTransformBomb =>
        FindAbnormality(EBuffType.kPolymorph) is { InvokedSkillId: SkillBombSkill, Row.Params: [< 1, ..] };

    /// <summary>A hunter of tag. It stays one, and on its side, while a skill of its own gives it another shape.</summary>
    public bool HasZombiePolymorphBuff
    {
        get
        {
            foreach (var container in _containers)
            {
                if (container.IsForeverAbnormality && CoreLogic!.GameModeConfig.ZombieSkillIds.Contains(container.FromSkillId))
                    return true;
            }
            return false;
        }
    }

    public bool HasZombieModeFeverBonus => CoreLogic is { Type: EGameModeType.kZombie, EnabledFeverMode: true } core
        && FindAbnormality(EBuffType.kFixedSpeed) is { } speed && core.GameModeConfig.ZombieFeverSpeedIds.Contains(speed.BuffID);

    /// <summary>Water frees the player from its other shape instead of trapping it.</summary>
    public bool CanReleasePolymorphFromBurst => TryGetAbnormalityParams(EBuffType.kPolymorph, out var parameters)
        && parameters.ElementAtOrDefault(PolymorphBuffTask.ReleaseFromBurst) == 0;

    /// <summary>The juggernaut's current form; -1 for all other players.</summary>
    public int RezozeroState => FindAbnormality(EBuffType.kPolymorph)?.BuffID switch
    {
        80102 => 2,
        80103 => 1,
        80104 => 0,
        _ => -1,
    };

    public bool HasAbnormalityType(EBuffType type) => IndexOf(type) >= 0;

    /// <summary>The buff of that type in force.</summary>
    public BuffTask? FindAbnormality(EBuffType type) => IndexOf(type) is >= 0 and var index ? _inForce[index].Buff : null;

    /// <summary>The numbers of the buff of this type in force, at least one.</summary>
    public bool TryGetAbnormalityParams(EBuffType type, out IReadOnlyList<int> parameters)
    {
        parameters = FindAbnormality(type)?.Row?.Params ?? [];
        return parameters.Count > 0;
    }

    /// <summary>How transparent a ghost cape makes the player, in hundredths.</summary>
    public bool TryGetTransparencyData(out int toTeam, out int toRivals)
    {
        var isActive = TryGetAbnormalityParams(EBuffType.kGhostCape, out var parameters);
        toTeam = parameters.ElementAtOrDefault(0);
        toRivals = parameters.ElementAtOrDefault(1);
        return isActive;
    }

    /// <summary>Purifying would help.</summary>
    public bool HasPurifiableAbnormality() => _containers.Exists(container => container.FromSkillBuffGoodness == EBuffGoodness.kBad);

    /// <summary>Somebody else who is alive and in its own shape stands on the player's cell.</summary>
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
