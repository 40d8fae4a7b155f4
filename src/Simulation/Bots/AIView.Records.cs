namespace Kiv.Simulation.Bots;

/// <summary>What the AI tables say about a player.</summary>
public sealed partial class AIView
{
    /// <summary>The chances in an AI level.</summary>
    internal enum EAILevelInfoActionType
    {
        kCheckDangerArea = 0,
        kUseSuperSkill = 1,
        kUseNormalSkill1 = 2,
        kUseNormalSkill2 = 3,
        kBeforeCastDelay = 4,
        kAfterCastDelay = 5,
        kKickBubble = 6,
        kThrowBubble = 7,
        kTouchAlly = 8,
        kTouchEnemy = 9,
        kPushBlock = 10,
        kPutBubble = 11,
        kMisjudgment = 12,
        kUseSkillIgnoreHotzone = 13,
        kPutBubbleContinuously = 14,
        kDontCheckDangerArea = 15,
        kObtainItem = 16,
        kAvoidSkill = 17,
        kGetFlag = 18,
        kProtectAlly = 19,
        kReturnToBase = 20,
        kStealFlag = 21,
        kGetClover = 22,
        kAttackHighScore = 23,
    }

    /// <summary>How well a player plays.</summary>
    internal readonly struct StAILevelInfo(AILevelTable.AILevelData row)
    {
        public int SearchDepth => row.SearchDepth;

        public int WarningTimestampMargin => row.WarningTimestampMargin;

        public int ResetDestinationPCT => row.ResetDestinationPCT;

        public float DiveIntoDangerSec => row.DiveIntoDangerMs.MsToSec();

        public int CheckInterval => row.CheckInterval;

        public int BeforeCastDelay => row.BeforeCastDelay;

        public int AfterCastDelay => row.AfterCastDelay;

        public int ChargeDelay => row.ChargeDelay;

        public int CheckAllyBeforeBubble => row.CheckAllyBeforeInstall;

        public int NearTouchCheckInterval => row.NearTouchCheckInterval;

        public int CamouflageDuration => row.CamouflageDuration;

        /// <summary>Returns how likely an action is, in thousandths.</summary>
        public int this[EAILevelInfoActionType type] => type switch
        {
            EAILevelInfoActionType.kCheckDangerArea => row.CheckDangerArea,
            EAILevelInfoActionType.kUseSuperSkill => row.UseSuperSkill,
            EAILevelInfoActionType.kUseNormalSkill1 => row.UseNormalSkill1,
            EAILevelInfoActionType.kUseNormalSkill2 => row.UseNormalSkill2,
            EAILevelInfoActionType.kBeforeCastDelay => row.BeforeCastDelay,
            EAILevelInfoActionType.kAfterCastDelay => row.AfterCastDelay,
            EAILevelInfoActionType.kKickBubble => row.KickBalloon,
            EAILevelInfoActionType.kThrowBubble => row.ThrowBalloon,
            EAILevelInfoActionType.kTouchAlly => row.TouchAlly,
            EAILevelInfoActionType.kTouchEnemy => row.TouchEnemy,
            EAILevelInfoActionType.kPushBlock => row.PushBlock,
            EAILevelInfoActionType.kPutBubble => row.InstallBalloon,
            EAILevelInfoActionType.kMisjudgment => row.Misjudgment,
            EAILevelInfoActionType.kUseSkillIgnoreHotzone => row.UseSkillIgnoreHotzone,
            EAILevelInfoActionType.kPutBubbleContinuously => row.ContinuousInstall,
            EAILevelInfoActionType.kDontCheckDangerArea => row.DontCheckDangerArea,
            EAILevelInfoActionType.kObtainItem => row.GetItem,
            EAILevelInfoActionType.kAvoidSkill => row.DodgeSkill,
            EAILevelInfoActionType.kGetFlag => row.GetFlag,
            EAILevelInfoActionType.kProtectAlly => row.ProtectAlly,
            EAILevelInfoActionType.kReturnToBase => row.ReturnToBase,
            EAILevelInfoActionType.kStealFlag => row.StealFlag,
            EAILevelInfoActionType.kGetClover => row.GetClover,
            EAILevelInfoActionType.kAttackHighScore => row.AttackHighScore,
            _ => 0,
        };
    }

    /// <summary>What a player likes to do.</summary>
    /// <param name="W">The weights of the patterns in each tenth of the match, while the player's team is winning.</param>
    /// <param name="L">The same while it is losing.</param>
    /// <param name="Priority">The actions in the order in which the player tries them. The numbers are one higher than those of <see cref="EActState"/>.</param>
    internal readonly record struct StAITypeInfo(int[][] W, int[][] L, int[] Priority);

    /// <param name="AILevels">The player's level in each tenth of the match.</param>
    internal readonly record struct StAITimeInfo(int[] AILevels);
}
