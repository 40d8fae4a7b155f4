using Kiv.Client.Match;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Match;
using static Kiv.Protocol.MatchResult;

namespace Kiv.Client.Results;

/// <summary>A match as it began, with the result that it ended in.</summary>
public sealed class FinishedMatch(MatchDataContainer room, SCMatchResult result)
{
    private byte[]? _recording;

    public MatchDataContainer Room => room;
    public SCMatchResult Result => result;
    public MatchCast Cast { get; } = new(room);
    public GameModesTable.GameModesData Mode { get; } = GameModesTable.GetTableRow((int)room.Mode) ?? new();

    /// <summary>Null for somebody who only watched.</summary>
    public PlayerSlotData? Me => Cast.Slots.Find(slot => slot.UID == room.PlayerIndex);

    /// <summary>The player whose result is shown: the user, or the player whom the user was watching.</summary>
    public PlayerSlotData Primary => Me ?? Cast.Slots.Find(static slot => slot.OpenId == DataManager.User.CustomData.WatchingTarget.Value)
        ?? Cast.Slots.First(slot => slot.UID == Cast.FirstUID);

    public IEnumerable<PlayerSlotData> ByPlace => Cast.SlotsByPlaceIndex.OrderBy(static place => place.Key).Select(static place => place.Value);

    public bool IsTag => room.Mode == GameMode.GM_21_ZOMBIE;

    /// <summary>The teams' scores are the lives that they had left.</summary>
    public bool CountsLives => Mode.TeamCount == 2 && (!Mode.ReviveAfterDeath || room.Mode == GameMode.GM_21_ELIMINATION_3V3);

    /// <summary>Both teams played to the end and had the same score.</summary>
    public bool IsTieBroken => Mode.TeamCount == 2 && ScoreOfTeam(0) == ScoreOfTeam(1)
        && Cast.Slots.Where(slot => OutcomeOf(slot) != EGameResultType.kRetire).DistinctBy(static slot => slot.Team).Count() == 2;

    /// <summary>False if the user joined late or only watched.</summary>
    public bool IsRecorded => _recording != null || GameStageGamePlay.CanSerializeReplay;

    /// <summary>The replay file. The stage of play returns it once, so it is kept here.</summary>
    public byte[]? Recording => _recording ??= GameStageGamePlay.SerializeReplayBinary();

    public bool IsReplaySaved { get; set; }

    /// <summary>The requests that the user has made from the result, each once.</summary>
    public HashSet<(PlayerSlotData Player, ESentHistoryType Type)> SentRequests { get; } = [];

    /// <summary>The user has read the result, and comes back to it from the best moments.</summary>
    public bool IsRevisited { get; set; }

    /// <summary>True for a tutorial's match, which earns nothing and has no other real players.</summary>
    public bool IsRehearsal { get; init; }

    public bool IsCustom => room.Mode.IsCustomType();

    public EResultType Type => TypeOf(room.Mode);

    public Sprite? Backdrop => LoadBackdrop(MapsTable.GetTableRow(room.MapId)?.UIThemeKey) ?? LoadBackdrop("forest");

    public static EResultType TypeOf(GameMode mode) =>
        EnumUtility.CastEnumOrDefault(GameModesTable.GetTableRow((int)mode)?.ResultUIType ?? 0, EResultType.kNone);

    /// <summary>The player first, then the team-mates.</summary>
    public List<PlayerSlotData> TeamOf(PlayerSlotData player) => [player, .. Cast.Slots.Where(slot => slot != player && slot.Team == player.Team)];

    /// <summary>The user's first team-mate who isn't shown as the computer.</summary>
    public PlayerSlotData? FindMate() => IsRehearsal ? null : ByPlace.FirstOrDefault(slot => slot != Me && slot.Team == Me?.Team && !slot.IsExplicitAI);

    /// <summary>An empty entry when the server sent none.</summary>
    public MatchResult ResultOf(PlayerSlotData slot) =>
        result.results.ElementAtOrDefault(slot.UID)
        ?? new() { result = MatchResultType.MRT_NONE, result_category = MatchResultCategory.MRC_LOSE, user_level = slot.UserLevel, team = slot.Team };

    public EGameResultType OutcomeOf(PlayerSlotData slot) => ResultOf(slot).result.ToClient();

    /// <summary>The outcome of a side: the best outcome among its players.</summary>
    public EGameResultType OutcomeOf(IEnumerable<PlayerSlotData> side) =>
        ((EGameResultType[])[EGameResultType.kWin, EGameResultType.kLose, EGameResultType.kDraw, EGameResultType.kUndecided])
            .FirstOrDefault(side.Select(OutcomeOf).Contains, EGameResultType.kRetire);

    /// <summary>The team's outcome. If all its players have left, it is the opposite of the other team's.</summary>
    public EGameResultType FateOf(int team) => (OutcomeOf(Cast.Slots.Where(slot => slot.Team == team)), OutcomeOf(Cast.Slots)) switch
    {
        (EGameResultType.kRetire, EGameResultType.kWin) => EGameResultType.kLose,
        (EGameResultType.kRetire, EGameResultType.kLose) => EGameResultType.kWin,
        (EGameResultType.kRetire, var others) => others,
        (var own, _) => own,
    };

    /// <summary>The medal of the side's first player who did not leave.</summary>
    public ResultMedal MedalOf(IReadOnlyCollection<PlayerSlotData> side) => OutcomeOf(side) == EGameResultType.kUndecided ? ResultMedal.Undecided
        : ResultMedal.Of(side.Select(slot => ResultOf(slot).result_category)
            .FirstOrDefault(category => category != MatchResultCategory.MRC_QUIT, MatchResultCategory.MRC_QUIT));

    public bool HasLeft(PlayerSlotData slot) =>
        !IsRehearsal && slot != Me && DataManager.Match.CustomData.RoomLeftPlayers.Value.Contains((uint)slot.SlotIndex);

    public bool IsZombie(PlayerSlotData slot) => IsTag && ResultOf(slot).team == 0;

    /// <summary>As in the match.</summary>
    public int ColorOf(PlayerSlotData slot) => IsTag ? StTeamColorData.ColorInTag(IsZombie(slot)) : Cast.Colors.ColorOf((uint)slot.UID, slot.Team);

    public int ScoreOfTeam(int team) => result.team_scores.ElementAtOrDefault(team);

    /// <summary>The pictures of the honours that a player has earned, the greatest first.</summary>
    public IEnumerable<Sprite> HonorsOf(PlayerSlotData slot) => ResultOf(slot).achieve_honors.Select(HonorTable.GetTableRow).OfType<HonorTable.HonorData>()
        .OrderBy(static honor => honor.Order).Select(static honor => JOVResources.Load<Sprite>(honor.IconPath)).OfType<Sprite>();

    /// <summary>The MVP. If there are several, prefers the user, then a team-mate.</summary>
    public PlayerSlotData? FindMvp() => !Mode.MVP ? null : Cast.Slots.Where(slot => ResultOf(slot).is_mvp && (Mode.IsIncludeAiInMVP || !slot.IsExplicitAI))
        .OrderBy(slot => (slot != Me, slot.Team != Me?.Team)).FirstOrDefault();

    public static Sprite? LoadBackdrop(string? theme) =>
        string.IsNullOrEmpty(theme) ? null : JOVResources.Load<Sprite>($"UI/JOVScenes/MapTheme/image/background/map_theme_{theme}");
}
