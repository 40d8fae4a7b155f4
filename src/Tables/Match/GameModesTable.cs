namespace Kiv.Tables.Match;

public sealed class GameModesTable()
    : KeyedTable<GameModesTable, int, GameModesTable.GameModesData>("GameModes", "vk_game_modes.json", row => row.ID)
{
    public sealed class GameModesData
    {
        public int ID { get; init; }
        /// <summary>The mode is offered only when the server's content version is at least this value (arcade buttons, match statistics, custom-match modes).</summary>
        public int ContentsVersion { get; init; }
        /// <summary>The rule set, a GameRule value: 1 standard, 2 clover, 3 worm, 4 flag, 5 zorevuro, 6 survival, 7 zorevuro coop, 8 juggernaut, 10 scoring.</summary>
        public int GameRule { get; init; }
        /// <summary>A GameType value: 0 invalid, 1 normal, 2 custom, 4, 5, 6 computer players easy, normal, hard, 7 arcade, 9 classic; 2 marks a custom match.</summary>
        public int GameType { get; init; }
        /// <summary>Players in a match.</summary>
        public int PlayerCount { get; init; }
        /// <summary>Teams in a match; team size is PlayerCount divided by TeamCount, and 0 or -1 mean individual play.</summary>
        public int TeamCount { get; init; }
        /// <summary>The RankingMode whose ladder profile the arcade button shows.</summary>
        public int RankingModeType { get; init; }
        /// <summary>The order of player slots on screen, a PlaceIndexHelper.ESortType value (1 to 10); any other value counts as 0.</summary>
        public int PlaceIndexType { get; init; }
        /// <summary>The slot in which the local player is shown in the room's head-up views.</summary>
        public int MeSlotIndex { get; init; }
        /// <summary>An EGameScoringStyle value (0 undefined, 1 rank based, 2 dumplings eaten, 3 dumplings delivered, 4 brawl, 5 zombie): which score the scoring result panels show.</summary>
        public int ScoringStyle { get; init; }
        /// <summary>The end of the match plays in slow motion before the result.</summary>
        public bool SlowMotion { get; init; }
        /// <summary>Ids of the game-play UI table rows whose in-game UI systems are created, in list order, for a match of this mode.</summary>
        public int[] GamePlayUIs { get; init; } = [];
        public int[] GameReplayUIs { get; init; } = [];
        /// <summary>The layout in which the replay list shows the players of a saved replay of this mode (0 to 4).</summary>
        public int ReplayType { get; init; }
        [TextKey] public string ModeName { get; init; } = "";
        [TextKey] public string WinningRuleMsg { get; init; } = "";
        public string UnlockDescriptionMsg { get; init; } = "";
        /// <summary>Picture of the versus mark in guide and scoring rooms.</summary>
        public string VersusMarkSpritePath { get; init; } = "";
        /// <summary>Icon of the winning-rule panel.</summary>
        public string WinningRuleIconPath { get; init; } = "";
        public bool Active { get; init; }
        public bool PeriodLimit { get; init; }
        /// <summary>An EGameModeType value (0 normal, 1 revival, 2 clover, 3 worm, 4 zorevuro, 5 survival, 6 capture the flag, 7 zorevuro coop, 8 juggernaut, 9 classic, 10 scoring, 11 zombie): the matching info text and picture.</summary>
        public int ModeType { get; init; }
        /// <summary>The group of modes the mode belongs to (lobby mode groups and their open state).</summary>
        public int ModeGroup { get; init; }
        public bool IsDummy { get; init; }
        public bool EnableTag { get; init; }
        public string TagValue { get; init; } = "";
        public string TagColor { get; init; } = "";
        /// <summary>Picture of the mode on the lobby's last-match and random-match buttons.</summary>
        public string ImagePath { get; init; } = "";
        /// <summary>Icon of the mode's arcade button.</summary>
        public string ModeSelectIconPath { get; init; } = "";
        /// <summary>Match length in milliseconds for matches run locally (180 s when the row is missing).</summary>
        public int Duration { get; init; }
        /// <summary>Players come back after being popped.</summary>
        public bool ReviveAfterDeath { get; init; }
        public int RequiredLevel { get; init; }
        /// <summary>Fever mode starts when the whole seconds left in the match are at most this value divided by 1000.</summary>
        public int FeverStartFromEnd { get; init; }
        /// <summary>Time until a placed bubble bursts during fever mode (instead of the in-game config's BubbleExpireInMs).</summary>
        public int FeverBubbleExpire { get; init; }
        /// <summary>Per-mille factor on skill cool-down during fever: the cool-down is multiplied by the factor and the time left divided by it.</summary>
        public int FeverCooltimeRatio { get; init; }
        /// <summary>Super skills are usable; a missing row counts as true.</summary>
        public bool EnableSuperSkill { get; init; }
        /// <summary>Pets take part; a missing row counts as true.</summary>
        public bool EnablePet { get; init; }
        /// <summary>An EFlagVisualType value: 0 none, 1 dumpling, 2 ball (what the carried flag looks like).</summary>
        public int FlagVisualType { get; init; }
        /// <summary>Picture of the mode in the match statistics.</summary>
        public string MatchingImagePath { get; init; } = "";
        /// <summary>Localisation key of the mode name shown in rooms, matching and results.</summary>
        [TextKey] public string DisplayMatchName { get; init; } = "";
        /// <summary>Icon of the mode while matching.</summary>
        public string MatchIconSpritePath { get; init; } = "";
        /// <summary>An ETopScorePlayerStylizingType value: 0 none, 1 the top player overall, 2 the top player of each team is marked.</summary>
        public int TopScorePlayerStylizingType { get; init; }
        /// <summary>Nicknames are shown over opponents.</summary>
        public bool ShowEnemyNickname { get; init; }
        /// <summary>Selects the super-skill display style of the mode in the match statistics (2 when true, 1 when false, 0 without a row).</summary>
        public bool IsSuperSkillFarmingGame { get; init; }
        /// <summary>An EGameScoringMVPStyle value: 0 basic, 1 dumplings eaten, 2 dumplings delivered, 3 death match.</summary>
        public int ScoringMVPStyle { get; init; }
        /// <summary>An ETeamColorType value: 0 default, 1 colours fixed per team, 2 colour of the character.</summary>
        public int TeamColorType { get; init; }
        /// <summary>An EIngameResultViewType value (0 undefined, 1 standard, 2 survival individual, 3 survival team, 4 clover, 5 dumpling delivery, 6 rugby, 7 zorevuro): the in-game result view.</summary>
        public int IngameResultViewType { get; init; }
        /// <summary>The result panel, a PanelImplResult.EResultType value (0 none).</summary>
        public int ResultUIType { get; init; }
        /// <summary>Chat is open on the result screen.</summary>
        public bool EnableChatAtResult { get; init; }
        /// <summary>The result screen offers saving a replay.</summary>
        public bool AllowReplay { get; init; }
        /// <summary>The match's players are created with their ticket flag set (the flag is also set for treasure-island matches and when the row is missing).</summary>
        public bool ShowFreePass { get; init; }
        public bool ShowRotation { get; init; }
        public int TrainingID { get; init; }
        /// <summary>The encyclopedia page (a StageImplEncyclopedia.EPage value) the scoring room's encyclopedia button opens; an undefined value means no button.</summary>
        public int EncyclopediaID { get; init; }
        public int Order { get; init; }
        /// <summary>Length of the match intro.</summary>
        public int IntroDurationInMs { get; init; }
        /// <summary>The play times offered in a custom match of this mode, in milliseconds.</summary>
        public int[] CustomMatchDurations { get; init; } = [];
        /// <summary>The room uses its one-against-one layout.</summary>
        public bool Use1vs1UI { get; init; }
        /// <summary>Player levels are hidden in rooms, matching and results.</summary>
        public bool HideLevel { get; init; }
        /// <summary>Ladder tiers are hidden.</summary>
        public bool HideLadderTier { get; init; }
        /// <summary>Ladder ratings are hidden.</summary>
        public bool HideLadderRating { get; init; }
        /// <summary>The player's own super skill is taken into the match.</summary>
        public bool AcceptedBroughtSuperSkill { get; init; }
        /// <summary>The player's own core pages are taken into the match.</summary>
        public bool AcceptedBroughtCore { get; init; }
        /// <summary>The player's own pet is taken into the match.</summary>
        public bool AcceptedBroughtPet { get; init; }
        /// <summary>The views show the trapped-in-bubble effect filling up.</summary>
        public bool NeedFillBubbleUp { get; init; }
        /// <summary>Name tags over players get a background.</summary>
        public bool UseNameTagBackground { get; init; }
        /// <summary>The result shows a most valuable player.</summary>
        public bool MVP { get; init; }
        /// <summary>Computer players can be most valuable player.</summary>
        public bool IsIncludeAiInMVP { get; init; }
    }
}
