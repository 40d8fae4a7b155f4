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
        public int FlagGenerateDelayBeforeEffect { get; init; }
        public int FlagGenerateEffectDuration { get; init; }
        public int SurvivalKillingFieldStepPeriod { get; init; }
        public int SurvivalKillingFieldOutStepPeriod { get; init; }
        public int[] SpoutBubbleDurationInMs { get; init; } = [];
        public int[] SpoutBubbleDurationPenaltyInMs { get; init; } = [];
        public int[] ClassicBubbleDurationInMs { get; init; } = [];
        public int[] ClassicBubbleDurationPenaltyInMs { get; init; } = [];
        public int ScoringKillScore { get; init; }
        public int ScoringCloverScore { get; init; }
        public int ScoringBigCloverScore { get; init; }
        public int ScoringHugeCloverScore { get; init; }
        public int ScoringCloverTotal { get; init; }
        public int ScoringFeverCloverAdd { get; init; }
        public int ScoringFlagScore { get; init; }
        public int ScoringFlagFirstGenerateInSec { get; init; }
        public int ScoringKillingFieldStepPeriod { get; init; }
        public int ScoringKillingFieldOutStepPeriod { get; init; }
        public int ScoringEndScore { get; init; }
        public int ScoringFeverScore { get; init; }
        public int ScoringMaxHp { get; init; }
        public int ScoringEscapeHp { get; init; }
        public int ScoringTeamDamage { get; init; }
        public int ScoringShowTopRatedOpponentNavigation { get; init; }
        /// <summary>Cooldowns after a respawn: 0 restart, 1 are ready, 2 are ready for exchanged skills, 3 keep running.</summary>
        public int ScoringCooltimeResetAfterRevive { get; init; }
        /// <summary>0 when players always return.</summary>
        public int ScoringLifeCount { get; init; }
        public int ScoringShowMinimap { get; init; }
        public int ScoringFlagMaxCount { get; init; }
        public int ScoringShowPersonalScore { get; init; }
        public int ScoringFinishDelay { get; init; }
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
        public int[] ZombieHumanSurvivalBonus { get; init; } = [];
        public int[] ZombieHumanWinBonus { get; init; } = [];
        public int ZombieZombieWinBonus { get; init; }
        public int ZombieMvpSurvivalTerm { get; init; }
        public int[] ZombieTimeBonus { get; init; } = [];
        public int ScoringZombieWarpCount { get; init; }
        public int ScoringZombieWarpStartBefore { get; init; }
        public int[] ScoringZombieWarpPositions { get; init; } = [];
    }
}
