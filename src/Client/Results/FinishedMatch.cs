using Kiv.Client.Match;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Referee;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Match;
using static Kiv.Protocol.MatchResult;

namespace Kiv.Client.Results;

/// <summary>A finished match: the players as they were at the beginning, and the server's result.</summary>
public sealed class FinishedMatch(MatchDataContainer room, SCMatchResult result)
{
    private readonly GameModesConfigTable.DataData _config = LocalMatch.ReadModeConfig(room.MapId);
    private byte[]? _recording;

    public MatchDataContainer Room => room;
    public SCMatchResult Result => result;
    public MatchCast Cast { get; } = new(room);
    public GameModesTable.GameModesData Mode { get; } = GameModesTable.GetTableRow((int)room.Mode) ?? new();

    /// <summary>The user's own data; null if the user only watched.</summary>
    public PlayerSlotData? Me => Cast.Slots.Find(slot => slot.UID == room.PlayerIndex);

    /// <summary>The player whose result is shown: the user, or the player whom the user was watching.</summary>
    public PlayerSlotData Primary => Me ?? Cast.Slots.Find(static slot => slot.OpenId == DataManager.User.CustomData.WatchingTarget.Value)
        ?? Cast.Slots.First(slot => slot.UID == Cast.FirstUID);

    public IEnumerable<PlayerSlotData> ByPlace => Cast.SlotsByPlaceIndex.OrderBy(static place => place.Key).Select(static place => place.Value);

    public bool IsTag => room.MatchType.Value == ScoringMatchType.SMT_ZOMBIE;

    /// <summary>True if the team's score is the number of lives that it had left.</summary>
    public bool CountsLives => ModeRules.Get((GameMode)Mode.ID, Cast.Slots.Count).CountsLives(_config.ScoringLifeCount);

    /// <summary>True if both teams played to the end with the same score, so that something else decided the match.</summary>
    public bool IsTieBroken => Mode.TeamCount == 2 && ScoreOfTeam(0) == ScoreOfTeam(1)
        && !Cast.Slots.Exists(slot => OutcomeOf(slot) == EGameResultType.kUndecided)
        && Cast.Slots.Where(slot => OutcomeOf(slot) != EGameResultType.kRetire).DistinctBy(static slot => slot.Team).Count() == 2;

    /// <summary>Whether a player's score differs from their pops because some pops counted double.</summary>
    public bool HasDoublePops => room.MatchType.Value == ScoringMatchType.SMT_TEAM_STANDARD
        && Cast.Slots.Exists(slot => ResultOf(slot) is var scores && scores.mode_score > scores.kills);

    /// <summary>False if the user joined late or only watched.</summary>
    public bool IsRecorded => _recording != null || GameStageGamePlay.CanSerializeReplay;

    /// <summary>The replay file. It is stored here, because the match's stage returns it only once.</summary>
    public byte[]? Recording => _recording ??= GameStageGamePlay.SerializeReplayBinary();

    public bool IsReplaySaved { get; set; }

    /// <summary>The likes, follows and reports that the user has already sent from this result.</summary>
    public HashSet<(PlayerSlotData Player, ESentHistoryType Type)> SentRequests { get; } = [];

    /// <summary>The players who have already left the panel. They aren't there again after the best moments.</summary>
    public HashSet<PlayerSlotData> Released { get; } = [];

    /// <summary>True if the user has already seen the result and returns to it from the best moments.</summary>
    public bool IsRevisited { get; set; }

    /// <summary>True for a match in a tutorial, which gives no rewards and has no other real players.</summary>
    public bool IsRehearsal { get; init; }

    public bool IsCustom => room.Mode.IsCustomType();

    /// <summary>True if the user has finished the match but isn't paid, because the server has played for them for too long.</summary>
    public bool WasAway => Me is { } me && OutcomeOf(me) != EGameResultType.kRetire
        && ResultOf(me) is var mine && mine.ShouldSerializeexp() && !mine.ShouldSerializeexp_delta();

    public EResultType Type => TypeOf(room.Mode);

    public Sprite? Backdrop => LoadBackdrop(MapsTable.GetTableRow(room.MapId)?.UIThemeKey) ?? LoadBackdrop("forest");

    /// <summary>The word for players without an outcome. Once the user has left, a match goes on only if other people play in it.</summary>
    public string UndecidedKey =>
        Cast.Slots.TrueForAll(slot => slot == Me || slot.State.IsAI) ? "RESULT:WORD_NOT_FINISHED" : "RESULT:WORD_PLAYING_ON";

    public static EResultType TypeOf(GameMode mode) =>
        EnumUtility.CastEnumOrDefault(GameModesTable.GetTableRow((int)mode)?.ResultUIType ?? 0, EResultType.kNone);

    /// <summary>The player, followed by their team-mates.</summary>
    public List<PlayerSlotData> TeamOf(PlayerSlotData player) => [player, .. Cast.Slots.Where(slot => slot != player && slot.Team == player.Team)];

    /// <summary>The user's first team-mate who isn't marked as a computer player.</summary>
    public PlayerSlotData? FindMate() => IsRehearsal ? null : ByPlace.FirstOrDefault(slot => slot != Me && slot.Team == Me?.Team && !slot.IsExplicitAI);

    /// <summary>The player's result; an empty one if the server sent none.</summary>
    public MatchResult ResultOf(PlayerSlotData slot) =>
        result.results.ElementAtOrDefault(slot.UID)
        ?? new() { result = MatchResultType.MRT_NONE, result_category = MatchResultCategory.MRC_LOSE, user_level = slot.UserLevel, team = slot.Team };

    public EGameResultType OutcomeOf(PlayerSlotData slot) => ResultOf(slot).result.ToClient();

    /// <summary>The outcome of several players together, which is the best of their outcomes.</summary>
    public EGameResultType OutcomeOf(IEnumerable<PlayerSlotData> side) =>
        ((EGameResultType[])[EGameResultType.kWin, EGameResultType.kLose, EGameResultType.kDraw, EGameResultType.kUndecided])
            .FirstOrDefault(side.Select(OutcomeOf).Contains, EGameResultType.kRetire);

    /// <summary>The team's outcome. If all its players have left, the opposite of the other team's outcome.</summary>
    public EGameResultType FateOf(int team) => (OutcomeOf(Cast.Slots.Where(slot => slot.Team == team)), OutcomeOf(Cast.Slots)) switch
    {
        (EGameResultType.kRetire, EGameResultType.kWin) => EGameResultType.kLose,
        (EGameResultType.kRetire, EGameResultType.kLose) => EGameResultType.kWin,
        (EGameResultType.kRetire, var others) => others,
        (var own, _) => own,
    };

    /// <summary>The medal of several players together, which is the medal of the first who hasn't left.</summary>
    public ResultMedal MedalOf(IReadOnlyCollection<PlayerSlotData> side) => OutcomeOf(side) == EGameResultType.kUndecided
        ? ResultMedal.Undecided with { Key = UndecidedKey }
        : ResultMedal.Of(side.Select(slot => ResultOf(slot).result_category)
            .FirstOrDefault(category => category != MatchResultCategory.MRC_QUIT, MatchResultCategory.MRC_QUIT));

    public bool HasLeft(PlayerSlotData slot) => Released.Contains(slot)
        || (!IsRehearsal && slot != Me && DataManager.Match.CustomData.RoomLeftPlayers.Value.Contains((uint)slot.SlotIndex));

    public bool IsZombie(PlayerSlotData slot) => IsTag && ResultOf(slot).team == 0;

    /// <summary>The index of the colour that the player had in the match.</summary>
    public int ColorOf(PlayerSlotData slot) => IsTag ? StTeamColorData.ColorInTag(IsZombie(slot))
        : (Mode.ModeType == (int)EGameModeType.kJuggernaut ? StTeamColorData.BlueFirst : Cast.Colors).ColorOf((uint)slot.UID, slot.Team);

    public int ScoreOfTeam(int team) => result.team_scores.ElementAtOrDefault(team);

    /// <summary>The player's honours in the order in which they were earned.</summary>
    public IEnumerable<HonorTable.HonorData> HonorsOf(PlayerSlotData slot) =>
        ResultOf(slot).achieve_honors.Select(HonorTable.GetTableRow).OfType<HonorTable.HonorData>();

    /// <summary>The most valuable player. If there are several, the user comes first, then a team-mate.</summary>
    public PlayerSlotData? FindMvp() => !Mode.MVP ? null : Cast.Slots.Where(slot => ResultOf(slot).is_mvp && (Mode.IsIncludeAiInMVP || !slot.IsExplicitAI))
        .OrderBy(slot => (slot != Me, slot.Team != Me?.Team)).FirstOrDefault();

    public static Sprite? LoadBackdrop(string? theme) =>
        string.IsNullOrEmpty(theme) ? null : JOVResources.Load<Sprite>($"UI/JOVScenes/MapTheme/image/background/map_theme_{theme}");
}
