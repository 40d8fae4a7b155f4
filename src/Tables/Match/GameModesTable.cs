using Kiv.Tables.Guides;

namespace Kiv.Tables.Match;

public sealed class GameModesTable()
    : KeyedTable<GameModesTable, int, GameModesTable.GameModesData>("GameModes", "vk_game_modes.json", row => row.ID)
{
    /// <summary>Reached after about four matches.</summary>
    private const int FirstExperiencedLevel = 3;

    public static bool IsExperienced(int level) => level >= FirstExperiencedLevel;

    public sealed class GameModesData
    {
        public int ID { get; init; }
        /// <summary>The mode is offered once the server's content has reached this version.</summary>
        public int ContentsVersion { get; init; }
        /// <summary>1 standard, 2 clover, 3 worm, 4 flag, 5 and 7 against the boss, 6 survival, 8 juggernaut, 10 scoring.</summary>
        public int GameRule { get; init; }
        /// <summary>1 normal, 2 custom, 4 to 6 against easy, normal and hard bots, 7 arcade, 9 classic.</summary>
        public int GameType { get; init; }
        public int PlayerCount { get; init; }
        /// <summary>0 or -1 when everybody plays alone.</summary>
        public int TeamCount { get; init; }
        public int RankingModeType { get; init; }
        /// <summary>The order of player slots on screen, 1 to 10.</summary>
        public int PlaceIndexType { get; init; }
        /// <summary>The slot of the own player in the room.</summary>
        public int MeSlotIndex { get; init; }
        /// <summary>What the results count: 1 rank, 2 pearls, 3 deliveries, 4 pops, 5 sticky tag.</summary>
        public int ScoringStyle { get; init; }
        public bool SlowMotion { get; init; }
        [RowOf<GamePlayUITable>] public int[] GamePlayUIs { get; init; } = [];
        public int[] GameReplayUIs { get; init; } = [];
        /// <summary>How the list of replays lays the players out, 0 to 4.</summary>
        public int ReplayType { get; init; }
        [TextKey] public string ModeName { get; init; } = "";
        [TextKey] public string WinningRuleMsg { get; init; } = "";
        public string UnlockDescriptionMsg { get; init; } = "";
        [ResourcePath] public string VersusMarkSpritePath { get; init; } = "";
        [ResourcePath] public string WinningRuleIconPath { get; init; } = "";
        public bool Active { get; init; }
        /// <summary>Open only in the hours of <see cref="GameModeHoursTable"/>, and not part of its group's rotation.</summary>
        public bool PeriodLimit { get; init; }
        /// <summary>
        /// 0 normal, 1 revival, 2 clover, 3 worm, 4 and 7 against the boss, 5 survival, 6 flag, 8 juggernaut, 9 classic, 10 scoring, 11 sticky tag.
        /// </summary>
        public int ModeType { get; init; }
        public int ModeGroup { get; init; }
        public bool IsDummy { get; init; }
        public bool EnableTag { get; init; }
        public string TagValue { get; init; } = "";
        public string TagColor { get; init; } = "";
        [ResourcePath] public string ImagePath { get; init; } = "";
        [ResourcePath] public string ModeSelectIconPath { get; init; } = "";
        /// <summary>Milliseconds.</summary>
        public int Duration { get; init; }
        public bool ReviveAfterDeath { get; init; }
        public int RequiredLevel { get; init; }
        /// <summary>Fever begins when so many milliseconds are left.</summary>
        public int FeverStartFromEnd { get; init; }
        /// <summary>The fuse during fever in milliseconds.</summary>
        public int FeverBubbleExpire { get; init; }
        /// <summary>Thousandths that cooldowns take during fever.</summary>
        public int FeverCooltimeRatio { get; init; }
        public bool EnableSuperSkill { get; init; }
        public bool EnablePet { get; init; }
        /// <summary>What a carrier carries: 0 nothing, 1 a thing to deliver, 2 a ball.</summary>
        public int FlagVisualType { get; init; }
        [ResourcePath] public string MatchingImagePath { get; init; } = "";
        [TextKey] public string DisplayMatchName { get; init; } = "";
        [ResourcePath] public string MatchIconSpritePath { get; init; } = "";
        /// <summary>Who is marked: 0 nobody, 1 the best player, 2 the best of each team.</summary>
        public int TopScorePlayerStylizingType { get; init; }
        public bool ShowEnemyNickname { get; init; }
        public bool IsSuperSkillFarmingGame { get; init; }
        /// <summary>0 basic, 1 pearls, 2 deliveries, 3 pops.</summary>
        public int ScoringMVPStyle { get; init; }
        /// <summary>0 usual, 1 fixed for each team, 2 each character's own.</summary>
        public int TeamColorType { get; init; }
        /// <summary>1 standard, 2 survival alone, 3 survival in teams, 4 pearls, 5 delivery, 6 ball, 7 boss.</summary>
        public int IngameResultViewType { get; init; }
        public int ResultUIType { get; init; }
        public bool EnableChatAtResult { get; init; }
        public bool AllowReplay { get; init; }
        public bool ShowFreePass { get; init; }
        public bool ShowRotation { get; init; }
        public int TrainingID { get; init; }
        [RowOf<Guides.EncyclopediaPagesTable>] public int EncyclopediaID { get; init; }
        public int Order { get; init; }
        /// <summary>Milliseconds.</summary>
        public int IntroDurationInMs { get; init; }
        /// <summary>Milliseconds.</summary>
        public int[] CustomMatchDurations { get; init; } = [];
        public bool Use1vs1UI { get; init; }
        public bool HideLevel { get; init; }
        public bool HideLadderTier { get; init; }
        public bool HideLadderRating { get; init; }
        /// <summary>Whether players bring what they own into the match; likewise for cores and pets.</summary>
        public bool AcceptedBroughtSuperSkill { get; init; }
        public bool AcceptedBroughtCore { get; init; }
        public bool AcceptedBroughtPet { get; init; }
        public bool NeedFillBubbleUp { get; init; }
        public bool UseNameTagBackground { get; init; }
        public bool MVP { get; init; }
        public bool IsIncludeAiInMVP { get; init; }

        /// <summary>
        /// Whether to propose the mode to a player. With one life a beginner is out before learning anything, but may still choose it.
        /// </summary>
        public bool SuitsLevel(int level) => ReviveAfterDeath || IsExperienced(level);

        /// <summary>Mates carry a beginner through it, and popped players come back.</summary>
        public bool IsGentle => TeamCount == 2 && PlayerCount > 2 && ReviveAfterDeath;
    }
}
