/*
 * Turns a buff id into a task object that can act on a player or a tile object. The id leads to a
 * row of SkillBuffTable, the row's type picks the class, and the new object keeps the row for its
 * parameters. Nothing is applied here: the caller decides whether and when the task acts.
 * TryChainOneOf, for example, makes a task only to ask IsCanActiveToTarget, then adds the id, not
 * the task, to the chain.
 */
namespace Kiv.Simulation.Buffs;

/// <summary>
/// Holds no state and makes a new task on each call. Tasks must not be shared between players or
/// runs, because some keep data of their own run in fields: ForceMovementBuffTask its angle,
/// CastSkillOnTouchBuffTask the last cell, PolymorphBuffTask the buttons it has changed.
/// </summary>
public static class BuffTaskFactory
{
    /// <summary>Makes a new buff from a row. Returns null if there is no such row, or no such type.</summary>
    public static BuffTask? Create(int buffId)
    {
        // An unknown id ends here, before the row's type is read. Callers have to expect null:
        // TryChainOneOf uses ?. on the result, so with ids 5 and 6 of which only 6 has a row, 5 is
        // skipped and 6 can still be drawn.
        if (SkillBuffTable.GetTableRow(buffId) is not { } row)
            return null;
        // A class that serves several types gets the type through its constructor, since its Type
        // and its behaviour depend on it. With kSpitoutPower, SpitoutBuffTask lowers the power
        // level and drops a power item; a type it doesn't know would fall to its default cases and
        // cost a bubble level. Row is set in every arm because tasks such as RandomBuffBuffTask
        // read Row!.Params without a check. A type with no arm gives null, so a new buff type
        // needs one here, or TryChainOneOf drops its ids silently.
        return row.GetBuffType() switch
        {
            EBuffType.kForceMovement => new ForceMovementBuffTask { Row = row },
            EBuffType.kCastSkillOnTouch => new CastSkillOnTouchBuffTask { Row = row },
            EBuffType.kTouch => new TouchBuffTask { Row = row },
            EBuffType.kEscapeBubble => new EscapeBubbleBuffTask { Row = row },
            EBuffType.kChangeSpeedInBalloon => new ChangeSpeedInBalloonBuffTask { Row = row },
            EBuffType.kReduceBubbledTime => new ReduceBubbledTimeBuffTask { Row = row },
            EBuffType.kAirborne => new AirborneBuffTask { Row = row },
            EBuffType.kKickBubble => new KickBubbleBuffTask { Row = row },
            EBuffType.kCancelAllChargeSkill => new CancelSkillBuffTask(EBuffType.kCancelAllChargeSkill) { Row = row },
            EBuffType.kCancelAllNextSkill => new CancelSkillBuffTask(EBuffType.kCancelAllNextSkill) { Row = row },

            EBuffType.kPiercingBurst => new PiercingBurstBuffTask { Row = row },
            EBuffType.kNormalBurst => new NormalBurstBuffTask { Row = row },
            EBuffType.kAttachParticleToCell => new AttachParticleToCellBuffTask { Row = row },
            EBuffType.kBurst => new BurstBuffTask { Row = row },
            EBuffType.kRemoveBubble => new RemoveBubbleBuffTask { Row = row },
            EBuffType.kConfinedInBubble => new ConfinedInBubbleBuffTask { Row = row },

            EBuffType.kHeal => new HealBuffTask { Row = row },
            EBuffType.kPurify => new PurifyBuffTask { Row = row },
            EBuffType.kRemoveAllBuff => new RemoveAllBuffBuffTask { Row = row },
            EBuffType.kRandomBuff => new RandomBuffBuffTask { Row = row },
            EBuffType.kTakeVehicle => new TakeVehicleBuffTask { Row = row },

            EBuffType.kDecreaseSuperSkillCooltime or EBuffType.kDecreaseNormalSkillCooltime
                or EBuffType.kIncreaseSuperSkillCooltime or EBuffType.kIncreaseNormalSkillCooltime => new CooltimeBuffTask(row.GetBuffType()) { Row = row },
            EBuffType.kSpitoutRandom => new SpitoutRandomBuffTask { Row = row },
            EBuffType.kSpitoutSpeed or EBuffType.kSpitoutPower or EBuffType.kSpitoutBubble => new SpitoutBuffTask(row.GetBuffType()) { Row = row },
            EBuffType.kIncreaseRandomStat => new IncreaseRandomStatBuffTask { Row = row },
            EBuffType.kIncreaseSpeedStat or EBuffType.kIncreasePowerStat or EBuffType.kIncreaseBubleStat =>
                new IncreaseStatBuffTask(row.GetBuffType()) { Row = row },

            EBuffType.kPolymorph => new PolymorphBuffTask { Row = row },
            EBuffType.kEndPolymorph => new EndPolymorphBuffTask { Row = row },
            EBuffType.kGiantization or EBuffType.kMinorGiantization => new GiantizationBuffTask(row.GetBuffType()) { Row = row },
            EBuffType.kRandomizeCamouflageToBlock => new RandomizeCamouflageToBlockBuffTask { Row = row },
            EBuffType.kCamouflageToBlock => new CamouflageToBlockBuffTask { Row = row },
            EBuffType.kEndCamouflageToBlock => new EndCamouflageToBlockBuffTask { Row = row },
            EBuffType.kRainCloud => new RainCloudBuffTask { Row = row },
            EBuffType.kEndRainCloud => new EndRainCloudBuffTask { Row = row },
            EBuffType.kInfection => new InfectionBuffTask { Row = row },

            EBuffType.kFog => new FogBuffTask { Row = row },
            EBuffType.kZombieFog => new ZombieFogBuffTask { Row = row },
            EBuffType.kZombieTargetNavigationVisible => new ZombieTargetNavigationVisiblityBuffTask { Row = row },
            EBuffType.kHide => new HideBuffTask { Row = row },
            EBuffType.kPlayerHeadUpDisplayVisibilityPolicy or EBuffType.kPlayerEffectVisibilityPolicy =>
                new PlayerEffectVisibilityPolicyBuffTask(row.GetBuffType()) { Row = row },

            EBuffType.kDisableMove or EBuffType.kThroughBubble or EBuffType.kFixedSpeed or EBuffType.kReverseController or EBuffType.kChangeSpeed
                or EBuffType.kDisableUseSkill or EBuffType.kDisableBubble or EBuffType.kDisableUseSkillNoPurify or EBuffType.kDisableCoreAbillity
                or EBuffType.kDisableUseGameItem or EBuffType.kDisableTouch or EBuffType.kDisableGetItem or EBuffType.kShield or EBuffType.kInvincible
                or EBuffType.kCancelBuffFromGiants or EBuffType.kFixSpeedMinOrMax or EBuffType.kFixBubbleMinOrMax or EBuffType.kFixPowerMinOrMax
                or EBuffType.kStun or EBuffType.kForEffect or EBuffType.kSilence or EBuffType.kSuperman or EBuffType.kGinseng
                or EBuffType.kUltraBubble or EBuffType.kRedDevil or EBuffType.kExhaust or EBuffType.kFartSlow or EBuffType.kTransformZombie
                or EBuffType.kGhostCape or EBuffType.kNothing => new MarkerBuffTask(row.GetBuffType()) { Row = row },
            _ => null,
        };
    }
}
