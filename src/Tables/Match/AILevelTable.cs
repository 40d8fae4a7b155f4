namespace Kiv.Tables.Match;

public sealed class AILevelTable()
    : KeyedTable<AILevelTable, int, AILevelTable.AILevelData>("AILevel", "vk_ai_level.json", row => row.AILevel)
{
    public sealed class AILevelData
    {
        public int AILevel { get; init; }
        /// <summary>Steps from its cell that the bot looks for a way out.</summary>
        public int SearchDepth { get; init; }
        /// <summary>Milliseconds of safety the bot keeps to coming water.</summary>
        public int WarningTimestampMargin { get; init; }
        /// <summary>Chance in per cent that the bot drops where it was going.</summary>
        public int ResetDestinationPCT { get; init; }
        /// <summary>How long the bot keeps diving for a target among water.</summary>
        public int DiveIntoDangerMs { get; init; }
        public int CheckInterval { get; init; }
        /// <summary>This and the following columns are chances in thousandths, unless they name a time or a range.</summary>
        public int CheckDangerArea { get; init; }
        public int UseSuperSkill { get; init; }
        public int UseNormalSkill1 { get; init; }
        public int UseNormalSkill2 { get; init; }
        /// <summary>Milliseconds.</summary>
        public int BeforeCastDelay { get; init; }
        /// <summary>Milliseconds.</summary>
        public int AfterCastDelay { get; init; }
        /// <summary>Milliseconds.</summary>
        public int ChargeDelay { get; init; }
        public int DodgeSkill { get; init; }
        public int KickBalloon { get; init; }
        public int ThrowBalloon { get; init; }
        public int TouchAlly { get; init; }
        public int TouchEnemy { get; init; }
        public int GetItem { get; init; }
        public int PushBlock { get; init; }
        public int ContinuousInstall { get; init; }
        public int Misjudgment { get; init; }
        public int UseSkillIgnoreHotzone { get; init; }
        public int DontCheckDangerArea { get; init; }
        public int InstallBalloon { get; init; }
        /// <summary>Thousandths of a cell within which the bot looks for friends before it places a bubble.</summary>
        public int CheckAllyBeforeInstall { get; init; }
        public int GetFlag { get; init; }
        public int ProtectAlly { get; init; }
        public int ReturnToBase { get; init; }
        public int StealFlag { get; init; }
        public int GetClover { get; init; }
        public int AttackHighScore { get; init; }
        /// <summary>Milliseconds.</summary>
        public int NearTouchCheckInterval { get; init; }
        /// <summary>Milliseconds.</summary>
        public int CamouflageDuration { get; init; }
    }
}
