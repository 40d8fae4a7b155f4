using Kiv.Protocol;
using Kiv.Tables.Guides;

namespace Kiv.Tables.Match;

[Served(AtLogin = true)]
public sealed class GameModesTable()
    : KeyedTable<GameModesTable, int, GameModesTable.GameModesData>("GameModes", "vk_game_modes.json", row => row.ID)
{
    public sealed class GameModesData
    {
        public int ID { get; init; }
        /// <summary>The mode is available when the server's content has at least this version.</summary>
        public int ContentsVersion { get; init; }
        /// <summary>The family of the rules. It has other numbers than <see cref="ModeType"/>.</summary>
        [ValueOf<GameRule>] public int GameRule { get; init; }
        [ValueOf<GameType>] public int GameType { get; init; }
        [Between(2, 16)] public int PlayerCount { get; init; }
        /// <summary>0 or -1 if there are no teams.</summary>
        [Between(-1, 8)] public int TeamCount { get; init; }
        /// <summary>The ranking in which the mode counts; 0 for none.</summary>
        [ValueOf<RankingMode>] public int RankingModeType { get; init; }
        [ValueOf<ESortType>] public int PlaceIndexType { get; init; }
        /// <summary>How rooms show the names of the players. Modes with many teams have 1.</summary>
        [ValueOf<ENameSetType>] public int MeSlotIndex { get; init; }
        [ValueOf<EGameScoringStyle>] public int ScoringStyle { get; init; }
        public bool SlowMotion { get; init; }
        [RowOf<GamePlayUITable>] public int[] GamePlayUIs { get; init; } = [];
        [RowOf<GamePlayUITable>] public int[] GameReplayUIs { get; init; } = [];
        [ValueOf<EReplayType>] public int ReplayType { get; init; }
        /// <summary>
        /// Whether the match type in <see cref="RefereeTable"/> decides if the list of replays shows a place, a score or neither. In the other
        /// modes, <see cref="ModeType"/> decides it.
        /// </summary>
        public bool ReplayScoreGoesByMatchType { get; init; }
        [TextKey] public string ModeName { get; init; } = "";
        [TextKey] public string WinningRuleMsg { get; init; } = "";
        [TextKey] public string UnlockDescriptionMsg { get; init; } = "";
        [ResourcePath] public string VersusMarkSpritePath { get; init; } = "";
        [ResourcePath] public string WinningRuleIconPath { get; init; } = "";
        public bool Active { get; init; }
        /// <summary>
        /// Whether the mode is open only in the hours of <see cref="GameModeHoursTable"/>. It then doesn't take turns
        /// with the other modes of its group.
        /// </summary>
        public bool PeriodLimit { get; init; }
        /// <summary>Whether the mode is closed during breaks, and otherwise always open, also outside its turns.</summary>
        public bool RestsInBreaks { get; init; }
        [ValueOf<EGameModeType>] public int ModeType { get; init; }
        /// <summary>The group in which the mode takes its turns: 2000 revival, 2100 survival, 2200 casual, 2300 lab; 0 for none.</summary>
        [OneOf(0, 2000, 2100, 2200, 2300)] public int ModeGroup { get; init; }
        public bool IsDummy { get; init; }
        public bool EnableTag { get; init; }
        public string TagValue { get; init; } = "";
        public string TagColor { get; init; } = "";
        [ResourcePath] public string ImagePath { get; init; } = "";
        [ResourcePath] public string ModeSelectIconPath { get; init; } = "";
        /// <summary>In milliseconds.</summary>
        [Between(10_000, 3_600_000)] public int Duration { get; init; }
        public bool ReviveAfterDeath { get; init; }
        public int RequiredLevel { get; init; }
        /// <summary>The last phase begins when this many milliseconds are left.</summary>
        [Between(0, 3_600_000)] public int FeverStartFromEnd { get; init; }
        /// <summary>After how many milliseconds bubbles burst in the last phase.</summary>
        [Between(500, 10_000)] public int FeverBubbleExpire { get; init; }
        /// <summary>How long cooldowns take in the last phase, in thousandths of their usual length.</summary>
        [Between(100, 10_000)] public int FeverCooltimeRatio { get; init; }
        /// <summary>How long the cooldowns of super skills take, in thousandths of their usual length.</summary>
        [Between(100, 10_000)] public int SuperSkillCooltimeRatio { get; init; } = 1000;
        public bool EnableSuperSkill { get; init; }
        public bool EnablePet { get; init; }
        [ValueOf<EFlagVisualType>] public int FlagVisualType { get; init; }
        [ResourcePath] public string MatchingImagePath { get; init; } = "";
        [TextKey] public string DisplayMatchName { get; init; } = "";
        [ResourcePath] public string MatchIconSpritePath { get; init; } = "";
        [ValueOf<ETopScorePlayerStylizingType>] public int TopScorePlayerStylizingType { get; init; }
        public bool ShowEnemyNickname { get; init; }
        public bool IsSuperSkillFarmingGame { get; init; }
        [ValueOf<EGameScoringMVPStyle>] public int ScoringMVPStyle { get; init; }
        [ValueOf<ETeamColorType>] public int TeamColorType { get; init; }
        [ValueOf<EIngameResultViewType>] public int IngameResultViewType { get; init; }
        [ValueOf<EResultType>] public int ResultUIType { get; init; }
        public bool EnableChatAtResult { get; init; }
        public bool AllowReplay { get; init; }
        public bool ShowFreePass { get; init; }
        public bool ShowRotation { get; init; }
        public int TrainingID { get; init; }
        [RowOf<Guides.EncyclopediaPagesTable>] public int EncyclopediaID { get; init; }
        public int Order { get; init; }
        /// <summary>In milliseconds.</summary>
        [Between(0, 30_000)] public int IntroDurationInMs { get; init; }
        /// <summary>In milliseconds.</summary>
        [Between(10_000, 3_600_000)] public int[] CustomMatchDurations { get; init; } = [];
        public bool Use1vs1UI { get; init; }
        public bool HideLevel { get; init; }
        public bool HideLadderTier { get; init; }
        public bool HideLadderRating { get; init; }
        /// <summary>Whether players can use their own super skills in the match. The next columns say this for cores and pets.</summary>
        public bool AcceptedBroughtSuperSkill { get; init; }
        public bool AcceptedBroughtCore { get; init; }
        public bool AcceptedBroughtPet { get; init; }
        public bool NeedFillBubbleUp { get; init; }
        public bool UseNameTagBackground { get; init; }
        /// <summary>Which numbers the profile shows about the mode.</summary>
        [ValueOf("StatisticsCard.EKind")] public int StatisticsType { get; init; }
        /// <summary>Whether computer players act differently when their team leads.</summary>
        public bool AIMindsScore { get; init; }
        public bool MVP { get; init; }
        public bool IsIncludeAiInMVP { get; init; }

        /// <summary>Whether the two modes have the same goal. They may differ in the number of players.</summary>
        public bool IsSameGame(GameModesData? other) => other?.WinningRuleIconPath == WinningRuleIconPath;
    }
}
