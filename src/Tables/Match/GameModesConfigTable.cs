namespace Kiv.Tables.Match;

public sealed class GameModesConfigTable()
    : RecordTable<GameModesConfigTable, GameModesConfigTable.DataData>("GameModesConfig", "vk_game_modes_config.json", "data")
{
    public DataData Data => Row;

    [SnakeCase]
    public sealed class DataData
    {
        /// <summary>
        /// In this table, durations are in milliseconds unless the name says otherwise. A map can change any of the settings.
        /// </summary>
        public int CloverSpoutBubbleDelay { get; init; }
        public int CloverSpoutChargeTime { get; init; }
        /// <summary>With a higher number, worms are slower.</summary>
        public int WormMoveSpeed { get; init; }
        public int WormInBubbleTime { get; init; }
        public int WormGenTime { get; init; }
        public int WormPurpleGauge { get; init; }
        /// <summary>By how many speed levels a player with a flag gets faster in the last phase.</summary>
        public int FlagFeverMoveSpeedBonus { get; init; }
        /// <summary>The speed level of a player with a flag; 0 if they keep their own speed.</summary>
        public int FlagCaptureMoveSpeed { get; init; }
        /// <summary>The pause before a lost flag comes back. After it, the flag's place glows for the time in the next column.</summary>
        public int FlagGenerateDelayBeforeEffect { get; init; }
        public int FlagGenerateEffectDuration { get; init; }
        public int SurvivalKillingFieldStepPeriod { get; init; }
        public int SurvivalKillingFieldOutStepPeriod { get; init; }
        /// <summary>
        /// How long players stay trapped in the mode with the spouts. The two columns have the same form as the next two.
        /// </summary>
        public int[] SpoutBubbleDurationInMs { get; init; } = [];
        public int[] SpoutBubbleDurationPenaltyInMs { get; init; } = [];
        /// <summary>
        /// How long players stay trapped in modes with only one life, for each tenth of the match. The next column says how much longer it
        /// takes for each time that the player was trapped before.
        /// </summary>
        public int[] ClassicBubbleDurationInMs { get; init; } = [];
        public int[] ClassicBubbleDurationPenaltyInMs { get; init; } = [];
        /// <summary>The points for a pop, in modes that count pops but have no bounties.</summary>
        public int ScoringKillScore { get; init; }
        /// <summary>The points for a normal pearl. The next two columns are for a big and a huge one.</summary>
        public int ScoringCloverScore { get; init; }
        public int ScoringBigCloverScore { get; init; }
        public int ScoringHugeCloverScore { get; init; }
        /// <summary>
        /// How many pearls there should always be on the board. The next column says how many more there are in the last phase.
        /// </summary>
        public int ScoringCloverTotal { get; init; }
        public int ScoringFeverCloverAdd { get; init; }
        public int ScoringFlagScore { get; init; }
        /// <summary>After how many seconds the flags appear; 0 if they are there from the start.</summary>
        public int ScoringFlagFirstGenerateInSec { get; init; }
        public int ScoringKillingFieldStepPeriod { get; init; }
        public int ScoringKillingFieldOutStepPeriod { get; init; }
        /// <summary>The score that ends the match. With 0, it is the one of the mode.</summary>
        public int ScoringEndScore { get; init; }
        /// <summary>The last phase begins early when a team has this many points; 0 for never.</summary>
        public int ScoringFeverScore { get; init; }
        public int ScoringMaxHp { get; init; }
        public int ScoringEscapeHp { get; init; }
        /// <summary>0 if the water of team-mates has no effect.</summary>
        public int ScoringTeamDamage { get; init; }
        public int ScoringShowTopRatedOpponentNavigation { get; init; }
        /// <summary>What happens to the cooldowns of a player who comes back after a pop.</summary>
        [ValueOf<ESkillCooltimeResetStrategy>] public int ScoringCooltimeResetAfterRevive { get; init; }
        /// <summary>How many lives players have; 0 if they always come back.</summary>
        public int ScoringLifeCount { get; init; }
        public int ScoringShowMinimap { get; init; }
        /// <summary>How many flags there are; 0 for all that the map has.</summary>
        public int ScoringFlagMaxCount { get; init; }
        public int ScoringShowPersonalScore { get; init; }
        /// <summary>How long the words "Time's up" are shown before the result.</summary>
        public int ScoringFinishDelay { get; init; }
        /// <summary>
        /// The points for popping a player who hasn't popped anybody. Each of that player's own pops adds a point, up
        /// to the limit in the next column.
        /// </summary>
        public int ScoringBountyStart { get; init; }
        public int ScoringBountyMax { get; init; }
        public int RugbyEmphasizeDurationMs { get; init; }
        public int VaccineNavigationUserCount { get; init; }
        /// <summary>The skills that turn a player into a hunter.</summary>
        [RowOf<SkillTable>] public int[] ZombieSkillIds { get; init; } = [];
        public int ZombieFeverSpeed { get; init; }
        [RowOf<SkillBuffTable>] public int[] ZombieFeverSpeedIds { get; init; } = [];
        /// <summary>
        /// The skills whose buffs stay when all buffs are removed. The next column lists those whose follow-up skills still come.
        /// </summary>
        [RowOf<SkillTable>] public int[] RemoveBuffExcludedSkills { get; init; } = [];
        [RowOf<SkillTable>] public int[] RemoveBuffExcludedNextSkills { get; init; } = [];
        /// <summary>
        /// The points of runners in the mode "tag", for each period that they have survived. The next column has the points if the runners
        /// win, which depend on how many are left.
        /// </summary>
        public int[] ZombieHumanSurvivalBonus { get; init; } = [];
        public int[] ZombieHumanWinBonus { get; init; } = [];
        /// <summary>The points of hunters if they win. They get more for each period that was left.</summary>
        public int ZombieZombieWinBonus { get; init; }
        /// <summary>The length of a period, in seconds.</summary>
        public int ZombieMvpSurvivalTerm { get; init; }
        public int[] ZombieTimeBonus { get; init; } = [];
        public int ScoringZombieWarpCount { get; init; }
        public int ScoringZombieWarpStartBefore { get; init; }
        /// <summary>The numbers of the exits that can open. If the list is empty, all can.</summary>
        public int[] ScoringZombieWarpPositions { get; init; } = [];
    }
}
