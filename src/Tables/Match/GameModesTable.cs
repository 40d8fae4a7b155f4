using Kiv.Tables.Guides;

namespace Kiv.Tables.Match;

public sealed class GameModesTable()
    : KeyedTable<GameModesTable, int, GameModesTable.GameModesData>("GameModes", "vk_game_modes.json", row => row.ID)
{
    /// <summary>Players reach this level after about four matches.</summary>
    private const int FirstExperiencedLevel = 3;

    public static bool IsExperienced(int level) => level >= FirstExperiencedLevel;

    public sealed class GameModesData
    {
        public int ID { get; init; }
        /// <summary>The mode is available when the server's content has at least this version.</summary>
        public int ContentsVersion { get; init; }
        /// <summary>
        /// The rules: 1 standard, 2 clover, 3 worm, 4 flag, 5 and 7 against the boss, 6 survival, 8 juggernaut, 10 scoring.
        /// </summary>
        public int GameRule { get; init; }
        /// <summary>
        /// The kind of match: 1 normal, 2 custom, 4 to 6 against easy, normal and hard computer players, 7 arcade, 9 classic.
        /// </summary>
        public int GameType { get; init; }
        public int PlayerCount { get; init; }
        /// <summary>0 or -1 if there are no teams.</summary>
        public int TeamCount { get; init; }
        public int RankingModeType { get; init; }
        /// <summary>How the players are arranged on screen, from 1 to 10.</summary>
        public int PlaceIndexType { get; init; }
        /// <summary>How rooms show the names of the players: 0 without their team, 1 with it. Modes of many teams have 1.</summary>
        public int MeSlotIndex { get; init; }
        /// <summary>What the results show: 1 rank, 2 pearls, 3 deliveries, 4 pops, 5 tag.</summary>
        public int ScoringStyle { get; init; }
        public bool SlowMotion { get; init; }
        [RowOf<GamePlayUITable>] public int[] GamePlayUIs { get; init; } = [];
        public int[] GameReplayUIs { get; init; } = [];
        /// <summary>How the list of replays arranges the players, from 0 to 4.</summary>
        public int ReplayType { get; init; }
        [TextKey] public string ModeName { get; init; } = "";
        [TextKey] public string WinningRuleMsg { get; init; } = "";
        public string UnlockDescriptionMsg { get; init; } = "";
        [ResourcePath] public string VersusMarkSpritePath { get; init; } = "";
        [ResourcePath] public string WinningRuleIconPath { get; init; } = "";
        public bool Active { get; init; }
        /// <summary>
        /// Whether the mode is open only in the hours of <see cref="GameModeHoursTable"/>. It then doesn't take turns
        /// with the other modes of its group.
        /// </summary>
        public bool PeriodLimit { get; init; }
        /// <summary>
        /// The type of the mode: 0 normal, 1 revival, 2 clover, 3 worm, 4 and 7 against the boss, 5 survival, 6 flag, 8 juggernaut,
        /// 9 classic, 10 scoring, 11 tag.
        /// </summary>
        public int ModeType { get; init; }
        public int ModeGroup { get; init; }
        public bool IsDummy { get; init; }
        public bool EnableTag { get; init; }
        public string TagValue { get; init; } = "";
        public string TagColor { get; init; } = "";
        [ResourcePath] public string ImagePath { get; init; } = "";
        [ResourcePath] public string ModeSelectIconPath { get; init; } = "";
        /// <summary>In milliseconds.</summary>
        public int Duration { get; init; }
        public bool ReviveAfterDeath { get; init; }
        public int RequiredLevel { get; init; }
        /// <summary>The last phase begins when this many milliseconds are left.</summary>
        public int FeverStartFromEnd { get; init; }
        /// <summary>After how many milliseconds bubbles burst in the last phase.</summary>
        public int FeverBubbleExpire { get; init; }
        /// <summary>How long cooldowns take in the last phase, in thousandths of their usual length.</summary>
        public int FeverCooltimeRatio { get; init; }
        public bool EnableSuperSkill { get; init; }
        public bool EnablePet { get; init; }
        /// <summary>What players can carry: 0 nothing, 1 something to deliver, 2 a ball.</summary>
        public int FlagVisualType { get; init; }
        [ResourcePath] public string MatchingImagePath { get; init; } = "";
        [TextKey] public string DisplayMatchName { get; init; } = "";
        [ResourcePath] public string MatchIconSpritePath { get; init; } = "";
        /// <summary>Which players have a mark: 0 none, 1 the best one, 2 the best one of each team.</summary>
        public int TopScorePlayerStylizingType { get; init; }
        public bool ShowEnemyNickname { get; init; }
        public bool IsSuperSkillFarmingGame { get; init; }
        /// <summary>What decides who is the best player: 0 the usual points, 1 pearls, 2 deliveries, 3 pops.</summary>
        public int ScoringMVPStyle { get; init; }
        /// <summary>The colours of the players: 0 the usual ones, 1 a fixed colour for each team, 2 each character's own.</summary>
        public int TeamColorType { get; init; }
        /// <summary>
        /// How the result is shown: 1 standard, 2 survival without teams, 3 survival with teams, 4 pearls, 5 delivery, 6 ball, 7 boss.
        /// </summary>
        public int IngameResultViewType { get; init; }
        public int ResultUIType { get; init; }
        public bool EnableChatAtResult { get; init; }
        public bool AllowReplay { get; init; }
        public bool ShowFreePass { get; init; }
        public bool ShowRotation { get; init; }
        public int TrainingID { get; init; }
        [RowOf<Guides.EncyclopediaPagesTable>] public int EncyclopediaID { get; init; }
        public int Order { get; init; }
        /// <summary>In milliseconds.</summary>
        public int IntroDurationInMs { get; init; }
        /// <summary>In milliseconds.</summary>
        public int[] CustomMatchDurations { get; init; } = [];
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
        public bool MVP { get; init; }
        public bool IsIncludeAiInMVP { get; init; }

        /// <summary>
        /// Whether the game proposes the mode to a player of this level. In a mode with only one life, beginners would be out before they
        /// learn anything. They can still choose it.
        /// </summary>
        public bool SuitsLevel(int level) => ReviveAfterDeath || IsExperienced(level);

        /// <summary>Whether the mode is easy for beginners: they have team-mates, and popped players come back.</summary>
        public bool IsGentle => TeamCount == 2 && PlayerCount > 2 && ReviveAfterDeath;
    }
}
