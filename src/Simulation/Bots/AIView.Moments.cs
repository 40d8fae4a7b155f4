namespace Kiv.Simulation.Bots;

/// <summary>
/// Decides whether this is a good moment to use a skill. That depends on the effects of the skill, so a new skill needs no code here.
/// </summary>
public sealed partial class AIView
{
    /// <summary>The player raises a shield this many seconds before the water comes.</summary>
    private const float ShieldSeconds = 0.5f;

    private const float RivalRange = 8;
    private const float ChaseRange = 5;
    private const float CloseRange = 3;
    private const float SplashRange = 2.5f;
    private const int DashCells = 3;

    /// <summary>What a skill can be for. A skill with several of these effects counts as the one that stands first here.</summary>
    private static readonly EBuffType[] Purposes =
    [
        EBuffType.kPolymorph, EBuffType.kRainCloud, EBuffType.kGiantization, EBuffType.kMinorGiantization, EBuffType.kTakeVehicle, EBuffType.kGhostCape,
        EBuffType.kBurst, EBuffType.kPiercingBurst, EBuffType.kNormalBurst, EBuffType.kConfinedInBubble, EBuffType.kSpitoutRandom, EBuffType.kStun,
        EBuffType.kReverseController, EBuffType.kExhaust, EBuffType.kFog, EBuffType.kSilence, EBuffType.kRemoveAllBuff, EBuffType.kForceMovement,
        EBuffType.kThroughBubble, EBuffType.kPurify, EBuffType.kTouch, EBuffType.kEscapeBubble, EBuffType.kShield, EBuffType.kInvincible,
        EBuffType.kKickBubble, EBuffType.kHide, EBuffType.kCamouflageToBlock, EBuffType.kRandomizeCamouflageToBlock, EBuffType.kChangeSpeed,
    ];

    private enum EMoment
    {
        NotNow,
        Now,
        IfItHits,
    }

    private EMoment GetMoment(SkillTable.SkillData skill, ref EDirectionType direction)
    {
        switch (SkillObjectTable.GetTableRow(skill.ObjectID).GetObjectType())
        {
            case ESkillObjectType.kBubble:
                return Now(Sight.IsRivalWithin(RivalRange) && IsOkayToPutBubble(Here, out _));
            case ESkillObjectType.kBlockObject:
                return Now(FindBubbleToWallIn(skill.GetScopeRange(0), ref direction));
            case ESkillObjectType.kNonBlockObject when skill.IsChargingSkill():
                return Now(FindFarTouch());
            case not (ESkillObjectType.kNone or ESkillObjectType.kProjectile):
                return Now(Sight.IsRivalWithin(ChaseRange));
        }
        var isForFriends = skill.GetSkillEnemyType02().IsSameTeamTarget();
        return GetPurpose(skill) switch
        {
            EBuffType.kGhostCape => Now(Sight.IsRivalWithin(ChaseRange)),
            EBuffType.kRainCloud => Now(Sight.IsRivalWithin(CloseRange)),
            EBuffType.kGiantization => Now(FindRivalInLine(5, 9, ref direction) || IsCornered()),
            EBuffType.kPolymorph or EBuffType.kMinorGiantization => Now(Sight.IsRivalWithin(RivalRange)),
            EBuffType.kTakeVehicle => Now(Player.Riding is EmptyVehicle && !Board.IsThreatened(Here)),
            EBuffType.kBurst => IfItHits(!Board.IsThreatened(Here) && (Sight.Rivals.Exists(IsInTrouble)
                || skill.GetSkillEnemyType02() == ESkillEnemyType.kAll && Sight.Friends.Exists(friend => friend.IsInBalloonState))),
            // This also ends what friends have done to the rivals.
            EBuffType.kRemoveAllBuff when Sight.Rivals.Exists(static rival => rival.HasPurifiableAbnormality()) => EMoment.NotNow,
            // These effects only hinder a rival, so they are worth using only if water or a bubble can then trap that rival.
            EBuffType.kStun or EBuffType.kReverseController or EBuffType.kExhaust or EBuffType.kFog or EBuffType.kSilence or EBuffType.kRemoveAllBuff =>
                IfItHits(Sight.IsRivalWithin(CloseRange) || Sight.Rivals.Exists(IsInTrouble)),
            // A trapped player has to use this skill before the rival reaches them.
            EBuffType.kConfinedInBubble when Player.IsInBalloonState => Now(Sight.IsRivalWithin(SplashRange)),
            EBuffType.kForceMovement => Now(FindDryDash(ref direction)),
            EBuffType.kKickBubble => Now(FindRoll(skill.GetScopeRange(0), ref direction)),
            EBuffType.kThroughBubble => Now(IsWaterNear(Player) || Sight.IsRivalWithin(RivalRange)),
            EBuffType.kPurify => Now(Player.HasPurifiableAbnormality() || isForFriends && Sight.Friends.Exists(friend => friend.HasPurifiableAbnormality())),
            EBuffType.kShield or EBuffType.kInvincible => Now(IsWaterNear(Player) || isForFriends && Sight.Friends.Exists(IsWaterNear)),
            EBuffType.kHide or EBuffType.kCamouflageToBlock or EBuffType.kRandomizeCamouflageToBlock => Now(TryLieInWait()),
            EBuffType.kChangeSpeed => IfItHits(Sight.IsRivalWithin(RivalRange)),
            _ => EMoment.IfItHits,
        };

        static EMoment Now(bool isMoment) => isMoment ? EMoment.Now : EMoment.NotNow;

        static EMoment IfItHits(bool isMoment) => isMoment ? EMoment.IfItHits : EMoment.NotNow;
    }

    private static EBuffType GetPurpose(SkillTable.SkillData skill)
    {
        var effects = SkillUtility.GetEffects(skill.ID);
        return Array.Find(Purposes, effects.Contains);
    }

    private bool TryLieInWait()
    {
        if (Board.IsThreatened(Here) || !Sight.IsRivalWithin(ChaseRange))
            return false;
        Walker.Rest((LevelInfo.BeforeCastDelay + LevelInfo.CamouflageDuration).MsToSec());
        return true;
    }

    private bool IsWaterNear(Player player)
    {
        var time = Board.GetWarningRemainTime(player.TargetCoord);
        return !player.IsInBalloonState && time >= 0 && time < LevelInfo.BeforeCastDelay.MsToSec() + ShieldSeconds;
    }

    /// <summary>Whether water is coming and will cover every cell that the player could reach.</summary>
    private bool IsCornered()
    {
        foreach (var cell in Reach.Found)
        {
            if (!Board.IsThreatened(cell))
                return false;
        }
        return Board.IsThreatened(Here);
    }

    private bool IsInTrouble(Player rival) => rival.IsInBalloonState || Board.IsWarningCoord(rival.TargetCoord);

    private bool FindRivalInLine(int nearest, int farthest, ref EDirectionType direction)
    {
        foreach (var way in DirectionExtension.FourDirections)
        {
            if (!IsFree(Player.TargetCoord.Offset(way))
                || !Sight.Rivals.Exists(rival => IsInLine(Player.TargetCoord, rival.TargetCoord, way)
                    && StCellCoord.CalcBetweenCellCount(rival.TargetCoord, Player.TargetCoord) is var steps && steps >= nearest && steps <= farthest))
                continue;
            direction = way;
            return true;
        }
        return false;
    }

    /// <summary>Finds a direction in which the player can dash the whole distance and end on a cell that stays dry.</summary>
    private bool FindDryDash(ref EDirectionType direction)
    {
        foreach (var way in DirectionExtension.FourDirections)
        {
            var end = Player.TargetCoord.Offset(way, DashCells);
            if (!Enumerable.Range(1, DashCells).All(step => IsFree(Player.TargetCoord.Offset(way, step))) || Board.IsWarningCoord(end))
                continue;
            direction = way;
            return true;
        }
        return false;
    }
}
