/*
 * Turns the outcome that a tutorial has set up into a FinishedMatch, so that the result pages can
 * read it like a server's result. ToMatch writes each PlayerInfo twice, into a slot of the room
 * and into an entry of the result, and the two are matched by their position in the list.
 * GameStageGuideResult calls it, and reads the levels before and after the match directly from
 * MyPlayerInfo.
 */
using static Kiv.Protocol.MatchResult;

namespace Kiv.Client.Results;

/// <summary>The result of a match in a tutorial, which runs without a server.</summary>
public sealed class MatchResultData
{
    public GameMode GameMode { get; set; } = GameMode.GM_SCORING_TEAM;
    public ScoringMatchType ScoringMatchType { get; set; } = ScoringMatchType.SMT_TEAM_BOUNTY;
    public MatchResultCategory ResultCategory { get; set; } = MatchResultCategory.MRC_WIN;
    /// <summary>
    /// Given to everyone who isn't in the team of MyPlayerInfo, however many teams there are.
    /// </summary>
    public MatchResultCategory OtherResult { get; set; } = MatchResultCategory.MRC_LOSE;
    public List<PlayerInfo> PlayerInfos { get; } = [];

    /// <summary>The player's own entry in <see cref="PlayerInfos"/>.</summary>
    public PlayerInfo MyPlayerInfo { get; set; } = null!;

    public bool ShowReward { get; set; }

    /// <summary>Converts the data into a match as if a server had sent it. The players keep the order of the list.</summary>
    public FinishedMatch ToMatch()
    {
        // MyPlayerInfo must be the same object as the one in the list. Otherwise IndexOf gives -1
        // and no slot is recognised as the user's.
        var room = new MatchDataContainer { Mode = GameMode, PlayerIndex = PlayerInfos.IndexOf(MyPlayerInfo) };
        room.MatchType.Value = ScoringMatchType;
        var result = new SCMatchResult { game_mode = GameMode };
        // The sort is stable, so equal scores keep the order of the list and still get different
        // ranks: scores of 3, 7 and 3 are ranked 2, 1 and 3.
        var ranking = PlayerInfos.OrderByDescending(static player => player.ModeScore).ToList();
        // Zip stops at the shorter side, so players beyond the room's slots get no entry.
        foreach (var (player, slot) in PlayerInfos.Zip(room.Slots))
        {
            player.Describe(slot);
            var entry = player.Describe(player.Team == MyPlayerInfo.Team ? ResultCategory : OtherResult);
            entry.survival_ranking = 1 + ranking.IndexOf(player);
            result.results.Add(entry);
        }
        // There is one sum for each team number from 0 to the highest, because scores are looked
        // up by team number. Teams 0 and 2 with 7 and 5 points give 7, 0, 5. Max throws if the
        // list is empty.
        result.team_scores.AddRange(Enumerable.Range(0, PlayerInfos.Max(player => player.Team) + 1)
            .Select(team => PlayerInfos.Where(player => player.Team == team).Sum(player => player.ModeScore)));
        return new(room, result) { IsRehearsal = true };
    }

    public sealed class PlayerInfo
    {
        public MatchSlotUserType PlayerType { get; set; }
        public int UID { get; set; }
        public int PlaceIndex { get; set; }
        public int CharacterID { get; set; }
        public IReadOnlyList<int> Parts { get; set; } = [];
        public string PlatformID { get; set; } = "";
        public string Nickname { get; set; } = "";
        public int Team { get; set; }
        public uint Kills { get; set; }
        public uint Saves { get; set; }
        public uint Captures { get; set; }
        public int Level { get; set; }
        public int ModeScore { get; set; }
        /// <summary>
        /// Set for each player separately, whereas the result category follows from the team, so a
        /// tutorial has to keep the two consistent.
        /// </summary>
        public MatchResultType ResultType { get; set; }
        public string ProfilePicURL { get; set; } = "";
        public string UploadedPicURL { get; set; } = "";
        public int ProfileImgIndex { get; set; }
        public int ProfileBorderIndex { get; set; }
        public int PrevLevel { get; set; }
        public int CurrentLevel { get; set; }
        public int PrevExp { get; set; }
        public int CurExp { get; set; }

        internal void Describe(PlayerSlotData slot)
        {
            // FinishedMatch finds a player's result by UID, so the slot's index is used here and
            // not this object's UID.
            slot.UID = slot.SlotIndex;
            slot.Team = Team;
            slot.UserLevel = Level;
            slot.Nickname = Nickname;
            slot.PlatformId = PlatformID;
            slot.ProfileImageIndex = ProfileImgIndex;
            slot.ProfileBorderIndex = ProfileBorderIndex;
            slot.PlatformPicture = ProfilePicURL;
            slot.UploadedPicture = UploadedPicURL;
            (slot.Character.Id, slot.Character.Parts) = (CharacterID, [.. Parts]);
            slot.State.Available = false;
        }

        /// <summary>
        /// The higher level counts: Level 4 with CurrentLevel 5 gives 5, while a player whose
        /// CurrentLevel is left at 0 keeps Level. The slot keeps Level alone.
        /// </summary>
        internal MatchResult Describe(MatchResultCategory category) => new()
        {
            nickname = Nickname, team = Team, result = ResultType, result_category = category, kills = Kills, saves = Saves, captures = Captures,
            mode_score = (uint)ModeScore, user_level = Math.Max(Level, CurrentLevel), exp = CurExp, exp_delta = CurExp - PrevExp,
        };
    }
}
