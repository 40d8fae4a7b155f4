namespace Kiv.Tables.Match;

public sealed class AILevelTable()
    : KeyedTable<AILevelTable, int, AILevelTable.AILevelData>("AILevel", "vk_ai_level.json", row => row.AILevel)
{
    public sealed class AILevelData
    {
        public int AILevel { get; init; }
        /// <summary>How many steps the computer player looks for a way out.</summary>
        public int SearchDepth { get; init; }
        /// <summary>How many milliseconds the computer player keeps between themselves and coming water.</summary>
        public int WarningTimestampMargin { get; init; }
        /// <summary>How likely the computer player is to choose another goal when something changes near by, in percent.</summary>
        public int ResetDestinationPCT { get; init; }
        /// <summary>For how many milliseconds the computer player takes the risk of walking where water will come.</summary>
        public int DiveIntoDangerMs { get; init; }
        public int CheckInterval { get; init; }
        /// <summary>
        /// This column and the following ones are chances in thousandths, unless the name says that they are a time or a range.
        /// <see cref="TouchAlly"/>, <see cref="GetItem"/>, <see cref="Misjudgment"/> and <see cref="ReturnToBase"/> have no effect now.
        /// </summary>
        public int CheckDangerArea { get; init; }
        public int UseSuperSkill { get; init; }
        public int UseNormalSkill1 { get; init; }
        public int UseNormalSkill2 { get; init; }
        /// <summary>In milliseconds.</summary>
        public int BeforeCastDelay { get; init; }
        /// <summary>In milliseconds.</summary>
        public int AfterCastDelay { get; init; }
        /// <summary>In milliseconds.</summary>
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
        /// <summary>
        /// Before the computer player places a bubble, they check for team-mates within this distance. In thousandths of a cell.
        /// </summary>
        public int CheckAllyBeforeInstall { get; init; }
        public int GetFlag { get; init; }
        public int ProtectAlly { get; init; }
        public int ReturnToBase { get; init; }
        public int StealFlag { get; init; }
        public int GetClover { get; init; }
        public int AttackHighScore { get; init; }
        /// <summary>In milliseconds.</summary>
        public int NearTouchCheckInterval { get; init; }
        /// <summary>In milliseconds.</summary>
        public int CamouflageDuration { get; init; }
    }
}
