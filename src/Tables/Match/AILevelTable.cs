namespace Kiv.Tables.Match;

public sealed class AILevelTable()
    : KeyedTable<AILevelTable, int, AILevelTable.AILevelData>("AILevel", "vk_ai_level.json", row => row.AILevel)
{
    public sealed class AILevelData
    {
        public int AILevel { get; init; }
        /// <summary>How far, in cells of grid distance, the bot searches for escape ways and watches the map for changes.</summary>
        public int SearchDepth { get; init; }
        /// <summary>Time margin in milliseconds that the bots' path search applies to cells under a burst warning.</summary>
        public int WarningTimestampMargin { get; init; }
        /// <summary>Chance in per cent that the bot drops its destination when it re-checks it: below 1 never, 100 and above always.</summary>
        public int ResetDestinationPCT { get; init; }
        /// <summary>Milliseconds, stored as seconds (× 0.001): how long the bot keeps diving into danger once it has found a target for it.</summary>
        public int DiveIntoDangerMs { get; init; }
        /// <summary>Copied into the level information.</summary>
        public int CheckInterval { get; init; }
        /// <summary>Chance (0) of checking danger areas.</summary>
        public int CheckDangerArea { get; init; }
        /// <summary>Chance (1) of using the super skill.</summary>
        public int UseSuperSkill { get; init; }
        /// <summary>Chance (2) of using the first basic skill.</summary>
        public int UseNormalSkill1 { get; init; }
        /// <summary>Chance (3) of using the second basic skill.</summary>
        public int UseNormalSkill2 { get; init; }
        /// <summary>Milliseconds the bot waits (in real time) before casting a skill, when above 0 (action type 4).</summary>
        public int BeforeCastDelay { get; init; }
        /// <summary>Milliseconds the bot waits after a successful cast, when above 0 (action type 5).</summary>
        public int AfterCastDelay { get; init; }
        /// <summary>Milliseconds between starting a charging skill and releasing it, when above 0.</summary>
        public int ChargeDelay { get; init; }
        /// <summary>Chance (17) of dodging a skill.</summary>
        public int DodgeSkill { get; init; }
        /// <summary>Chance (6) of kicking a bubble.</summary>
        public int KickBalloon { get; init; }
        /// <summary>Chance (7) of throwing a bubble.</summary>
        public int ThrowBalloon { get; init; }
        /// <summary>Chance (8) of touching an ally.</summary>
        public int TouchAlly { get; init; }
        /// <summary>Chance (9) of touching an enemy.</summary>
        public int TouchEnemy { get; init; }
        /// <summary>Chance (16) of going for an item.</summary>
        public int GetItem { get; init; }
        /// <summary>Chance (10) of pushing a block.</summary>
        public int PushBlock { get; init; }
        /// <summary>Chance (14) of placing bubbles in a row.</summary>
        public int ContinuousInstall { get; init; }
        /// <summary>Chance (12) of a misjudgement.</summary>
        public int Misjudgment { get; init; }
        /// <summary>Chance (13) of using a skill inside a danger zone.</summary>
        public int UseSkillIgnoreHotzone { get; init; }
        /// <summary>Chance (15) of ignoring danger areas.</summary>
        public int DontCheckDangerArea { get; init; }
        /// <summary>Chance (11) of placing a bubble.</summary>
        public int InstallBalloon { get; init; }
        /// <summary>Thousandths: × 0.001 gives the range in which the bot looks for allies before placing a bubble.</summary>
        public int CheckAllyBeforeInstall { get; init; }
        /// <summary>Chance (18) of taking the flag.</summary>
        public int GetFlag { get; init; }
        /// <summary>Chance (19) of protecting an ally.</summary>
        public int ProtectAlly { get; init; }
        /// <summary>Chance (20) of returning to base.</summary>
        public int ReturnToBase { get; init; }
        /// <summary>Chance (21) of stealing the flag.</summary>
        public int StealFlag { get; init; }
        /// <summary>Chance (22) of collecting a clover.</summary>
        public int GetClover { get; init; }
        /// <summary>Chance (23) of attacking the highest scorer.</summary>
        public int AttackHighScore { get; init; }
        /// <summary>Milliseconds between the bot's checks for touching a nearby player.</summary>
        public int NearTouchCheckInterval { get; init; }
        /// <summary>Milliseconds; × 0.001 gives the seconds the bot behaves as camouflaged after using a camouflage skill.</summary>
        public int CamouflageDuration { get; init; }
    }
}
