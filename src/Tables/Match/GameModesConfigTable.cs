namespace Kiv.Tables.Match;

public sealed class GameModesConfigTable()
    : RecordTable<GameModesConfigTable, GameModesConfigTable.DataData>("GameModesConfig", "vk_game_modes_config.json", "data")
{
    public DataData Data => Row;

    [SnakeCase]
    public sealed class DataData
    {
        /// <summary>Delay of the bubbles spat in clover mode.</summary>
        public int CloverDuziBubbleDelay { get; init; }
        /// <summary>Charge time before a spit in clover mode.</summary>
        public int CloverDuziChargeTime { get; init; }
        /// <summary>Speed of the worm monsters: their movement rate per millisecond is 1000 / value.</summary>
        public int WormMoveSpeed { get; init; }
        /// <summary>How long a worm stays trapped in a bubble.</summary>
        public int WormInBubbleTime { get; init; }
        /// <summary>Duration of a worm's death and of its respawn.</summary>
        public int WormGenTime { get; init; }
        public int WormPurpleGauge { get; init; }
        /// <summary>Speed added to the flag carrier's fixed speed during fever.</summary>
        public int FlagFeverMoveSpeedBonus { get; init; }
        /// <summary>Fixed move speed of a flag carrier (used when greater than 0 and the map fixes the flag speed).</summary>
        public int FlagCaptureMoveSpeed { get; init; }
        public int FlagGenerateDelayBeforeEffect { get; init; }
        public int FlagGenerateEffectDuration { get; init; }
        /// <summary>Step period of the shrinking field in survival.</summary>
        public int SurvivalKillingFieldStepPeriod { get; init; }
        /// <summary>Step period outside the field in survival.</summary>
        public int SurvivalKillingFieldOutStepPeriod { get; init; }
        public int[] DuziBubbleDurationInMs { get; init; } = [];
        public int[] DuziBubbleDurationPenaltyInMs { get; init; } = [];
        public int[] ClassicBubbleDurationInMs { get; init; } = [];
        public int[] ClassicBubbleDurationPenaltyInMs { get; init; } = [];
        public int ScoringKillScore { get; init; }
        public int ScoringCloverScore { get; init; }
        public int ScoringBigCloverScore { get; init; }
        public int ScoringHugeCloverScore { get; init; }
        /// <summary>Clovers are in play when greater than 0 (beginner tips on a kill).</summary>
        public int ScoringCloverTotal { get; init; }
        public int ScoringFeverCloverAdd { get; init; }
        public int ScoringFlagScore { get; init; }
        public int ScoringFlagFirstGenerateInSec { get; init; }
        public int ScoringKillingFieldStepPeriod { get; init; }
        public int ScoringKillingFieldOutStepPeriod { get; init; }
        public int ScoringEndScore { get; init; }
        public int ScoringFeverScore { get; init; }
        /// <summary>Hit points of a player in a scoring match (at least 1).</summary>
        public int ScoringMaxHp { get; init; }
        /// <summary>Hit points after escaping a bubble (at least 1).</summary>
        public int ScoringEscapeHp { get; init; }
        public int ScoringTeamDamage { get; init; }
        /// <summary>The developer launcher shows the navigation mark to the top-rated opponent.</summary>
        public int ScoringShowTopRatedOpponentNavigation { get; init; }
        /// <summary>What happens to cool-downs at revival, an ESkillCooltimeResetStrategy value: 0 back to the initial cool-down, 1 set to zero, 2 set to zero for a changed skill and kept otherwise, 3 kept.</summary>
        public int ScoringCooltimeResetAfterRevive { get; init; }
        /// <summary>Lives of a player in a scoring match.</summary>
        public int ScoringLifeCount { get; init; }
        public int ScoringShowMinimap { get; init; }
        public int ScoringFlagMaxCount { get; init; }
        /// <summary>1 shows each player's score over the player.</summary>
        public int ScoringShowPersonalScore { get; init; }
        public int ScoringFinishDelay { get; init; }
        public int ScoringBountyStart { get; init; }
        public int ScoringBountyMax { get; init; }
        /// <summary>Length of the emphasis shown when a ball changes hands (1500 when below 1).</summary>
        public int RugbyEmphasizeDurationMs { get; init; }
        /// <summary>The navigation mark to the vaccine shows when this many or fewer humans are left.</summary>
        public int VaccineNavigationUserCount { get; init; }
        /// <summary>Buffs that turn a player into a zombie.</summary>
        [RowOf<SkillBuffTable>] public int[] ZombieSkillIds { get; init; } = [];
        /// <summary>Speed added in the zombie mode's fever.</summary>
        public int ZombieFeverSpeed { get; init; }
        /// <summary>Buffs that give the zombie fever speed.</summary>
        [RowOf<SkillBuffTable>] public int[] ZombieFeverSpeedIds { get; init; } = [];
        /// <summary>Skills whose buffs a remove-all-buffs effect keeps.</summary>
        [RowOf<SkillTable>] public int[] RemoveBuffExcludedSkills { get; init; } = [];
        /// <summary>Follow-up skills a remove-all-buffs effect keeps.</summary>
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
