using static Kiv.Simulation.Bots.AIView.EAILevelInfoActionType;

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
            kCheckDangerArea => row.CheckDangerArea,
            kUseSuperSkill => row.UseSuperSkill,
            kUseNormalSkill1 => row.UseNormalSkill1,
            kUseNormalSkill2 => row.UseNormalSkill2,
            kBeforeCastDelay => row.BeforeCastDelay,
            kAfterCastDelay => row.AfterCastDelay,
            kKickBubble => row.KickBalloon,
            kThrowBubble => row.ThrowBalloon,
            kTouchAlly => row.TouchAlly,
            kTouchEnemy => row.TouchEnemy,
            kPushBlock => row.PushBlock,
            kPutBubble => row.InstallBalloon,
            kMisjudgment => row.Misjudgment,
            kUseSkillIgnoreHotzone => row.UseSkillIgnoreHotzone,
            kPutBubbleContinuously => row.ContinuousInstall,
            kDontCheckDangerArea => row.DontCheckDangerArea,
            kObtainItem => row.GetItem,
            kAvoidSkill => row.DodgeSkill,
            kGetFlag => row.GetFlag,
            kProtectAlly => row.ProtectAlly,
            kReturnToBase => row.ReturnToBase,
            kStealFlag => row.StealFlag,
            kGetClover => row.GetClover,
            kAttackHighScore => row.AttackHighScore,
            _ => 0,
        };
    }

    /// <summary>What a player likes to do.</summary>
    /// <param name="W">The weights of the patterns in each tenth of the match, while the player's team is winning.</param>
    /// <param name="L">The same while it is losing.</param>
    /// <param name="Priority">The order in which the player tries the actions: each <see cref="EActState"/> plus one.</param>
    internal readonly record struct StAITypeInfo(int[][] W, int[][] L, int[] Priority);

    /// <param name="AILevels">The player's level in each tenth of the match.</param>
    internal readonly record struct StAITimeInfo(int[] AILevels);
}
