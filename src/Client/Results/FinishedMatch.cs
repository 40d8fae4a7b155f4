using Kiv.Client.GamePlay;
using Kiv.Client.Models;
using Kiv.Client.Util;
using Kiv.Engine.Drawing;
using Kiv.Protocol;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Match;
using R3;

namespace Kiv.Client.Results;

/// <summary>A match as it began, with the result that it ended in.</summary>
public sealed class FinishedMatch(MatchDataContainer room, SCMatchResult result)
{
    public MatchDataContainer Room => room;
    public SCMatchResult Result => result;
    public MatchCast Cast { get; } = new(room);
    public GameModesTable.GameModesData Mode { get; } = GameModesTable.GetTableRow((int)room.Mode) ?? new();

    /// <summary>Null for somebody who only watched.</summary>
    public PlayerSlotData? Me => Cast.Slots.Find(slot => slot.UID == room.PlayerIndex);

    /// <summary>Whose result is told: the user's, or that of the player he watched.</summary>
    public PlayerSlotData Primary => Me ?? Cast.Slots.Find(static slot => slot.OpenId == DataManager.User.CustomData.WatchingTarget.Value)
        ?? Cast.Slots.First(slot => slot.UID == Cast.FirstUID);

    public IEnumerable<PlayerSlotData> ByPlace => Cast.SlotsByPlaceIndex.OrderBy(static place => place.Key).Select(static place => place.Value);

    public bool IsTag => room.Mode == GameMode.GM_21_ZOMBIE;

    /// <summary>An empty entry when the server sent none.</summary>
    public MatchResult ResultOf(PlayerSlotData slot) =>
        result.results.ElementAtOrDefault(slot.UID) ?? new() { result = MatchResult.MatchResultType.MRT_NONE, user_level = slot.UserLevel, team = slot.Team };

    public EGameResultType OutcomeOf(PlayerSlotData slot) => ResultOf(slot).result.ToClient();

    public bool IsZombie(PlayerSlotData slot) => IsTag && ResultOf(slot).team == 0;

    public int ColorOf(PlayerSlotData slot) => Cast.Colors.TeamColorByTeamID?.GetValueOrDefault(slot.Team) ?? 0;

    public int ScoreOfTeam(int team) => result.team_scores.ElementAtOrDefault(team);

    /// <summary>The pictures of the honours that a player has earned, the greatest first.</summary>
    public IEnumerable<Sprite> HonorsOf(PlayerSlotData slot) => ResultOf(slot).achieve_honors.Select(HonorTable.GetTableRow).OfType<HonorTable.HonorData>()
        .OrderBy(static honor => honor.Order).Select(static honor => JOVResources.Load<Sprite>(honor.IconPath)).OfType<Sprite>();

    /// <summary>Of several best players the user himself, or else one of his team.</summary>
    public PlayerSlotData? FindMvp() => !Mode.MVP ? null : Cast.Slots.Where(slot => ResultOf(slot).is_mvp && (Mode.IsIncludeAiInMVP || !slot.IsExplicitAI))
        .OrderBy(slot => (slot != Me, slot.Team != Me?.Team)).FirstOrDefault();
}
