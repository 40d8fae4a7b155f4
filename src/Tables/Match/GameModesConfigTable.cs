namespace Kiv.Tables.Match;

public sealed class GameModesConfigTable()
    : RecordTable<GameModesConfigTable, GameModesConfigTable.DataData>("GameModesConfig", "vk_game_modes_config.json", "data")
{
    public DataData Data => Row;

    [SnakeCase]
    public sealed class DataData
    {
        /// <summary>Durations are milliseconds unless a name says otherwise. A map may override any of these settings.</summary>
        public int CloverSpoutBubbleDelay { get; init; }
        public int CloverSpoutChargeTime { get; init; }
        /// <summary>The higher, the slower.</summary>
        public int WormMoveSpeed { get; init; }
        public int WormInBubbleTime { get; init; }
        public int WormGenTime { get; init; }
        public int WormPurpleGauge { get; init; }
        /// <summary>Speed levels a carrier gains during fever.</summary>
        public int FlagFeverMoveSpeedBonus { get; init; }
        /// <summary>Speed level of a carrier; 0 leaves it free.</summary>
        public int FlagCaptureMoveSpeed { get; init; }
        /// <summary>A lost flag comes back after a pause and the time in which its place glows.</summary>
        public int FlagGenerateDelayBeforeEffect { get; init; }
        public int FlagGenerateEffectDuration { get; init; }
        public int SurvivalKillingFieldStepPeriod { get; init; }
        public int SurvivalKillingFieldOutStepPeriod { get; init; }
        /// <summary>The same against the spouts.</summary>
        public int[] SpoutBubbleDurationInMs { get; init; } = [];
        public int[] SpoutBubbleDurationPenaltyInMs { get; init; } = [];
        /// <summary>Time in a bubble by the tenth of the match, and what each time before adds, in modes with one life.</summary>
        public int[] ClassicBubbleDurationInMs { get; init; } = [];
        public int[] ClassicBubbleDurationPenaltyInMs { get; init; } = [];
        /// <summary>Points for a pop, in modes that count pops and pay no bounty.</summary>
        public int ScoringKillScore { get; init; }
        /// <summary>Points for a pearl; likewise for the large ones.</summary>
        public int ScoringCloverScore { get; init; }
        public int ScoringBigCloverScore { get; init; }
        public int ScoringHugeCloverScore { get; init; }
        /// <summary>So many pearls always lie on the board, and so many more in the last phase.</summary>
        public int ScoringCloverTotal { get; init; }
        public int ScoringFeverCloverAdd { get; init; }
        public int ScoringFlagScore { get; init; }
        /// <summary>Flags come so late; 0 for those that lie there from the start.</summary>
        public int ScoringFlagFirstGenerateInSec { get; init; }
        public int ScoringKillingFieldStepPeriod { get; init; }
        public int ScoringKillingFieldOutStepPeriod { get; init; }
        /// <summary>The score that ends the match, in place of the mode's own; 0 leaves it.</summary>
        public int ScoringEndScore { get; init; }
        /// <summary>The last phase begins early once a side has so many points; 0 for never.</summary>
        public int ScoringFeverScore { get; init; }
        public int ScoringMaxHp { get; init; }
        public int ScoringEscapeHp { get; init; }
        /// <summary>0 where the water of team-mates does no harm.</summary>
        public int ScoringTeamDamage { get; init; }
        public int ScoringShowTopRatedOpponentNavigation { get; init; }
        /// <summary>Cooldowns after a respawn: 0 restart, 1 are ready, 2 are ready for exchanged skills, 3 keep running.</summary>
        public int ScoringCooltimeResetAfterRevive { get; init; }
        /// <summary>0 when players always return.</summary>
        public int ScoringLifeCount { get; init; }
        public int ScoringShowMinimap { get; init; }
        /// <summary>Flags in play; 0 for all of the board.</summary>
        public int ScoringFlagMaxCount { get; init; }
        public int ScoringShowPersonalScore { get; init; }
        /// <summary>How long "Time's up" stands before the result.</summary>
        public int ScoringFinishDelay { get; init; }
        /// <summary>What the first pop of a player brings. Each pop of its own adds one, up to the most.</summary>
        public int ScoringBountyStart { get; init; }
        public int ScoringBountyMax { get; init; }
        public int RugbyEmphasizeDurationMs { get; init; }
        public int VaccineNavigationUserCount { get; init; }
        /// <summary>Skills that make a hunter of a player.</summary>
        [RowOf<SkillTable>] public int[] ZombieSkillIds { get; init; } = [];
        public int ZombieFeverSpeed { get; init; }
        [RowOf<SkillBuffTable>] public int[] ZombieFeverSpeedIds { get; init; } = [];
        /// <summary>Skills whose effects survive when all effects are removed; likewise for follow-ups below.</summary>
        [RowOf<SkillTable>] public int[] RemoveBuffExcludedSkills { get; init; } = [];
        [RowOf<SkillTable>] public int[] RemoveBuffExcludedNextSkills { get; init; } = [];
        /// <summary>Points of tag. For runners: by the term that has passed, and when they win, by how many do.</summary>
        public int[] ZombieHumanSurvivalBonus { get; init; } = [];
        public int[] ZombieHumanWinBonus { get; init; } = [];
        /// <summary>For hunters: when they win, and for each term that was left.</summary>
        public int ZombieZombieWinBonus { get; init; }
        /// <summary>Seconds.</summary>
        public int ZombieMvpSurvivalTerm { get; init; }
        public int[] ZombieTimeBonus { get; init; } = [];
        public int ScoringZombieWarpCount { get; init; }
        public int ScoringZombieWarpStartBefore { get; init; }
        /// <summary>Numbers of the exits that may open; empty for all.</summary>
        public int[] ScoringZombieWarpPositions { get; init; } = [];
    }
}
