using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using static Kiv.Client.Ui.UISlotType;

namespace Kiv.Client.Rankings;

/// <summary>
/// Shows the popups for the end of a week or season, for a new season, and for lost points. This class has no window of its own.
/// </summary>
[ScreenOf(StageEnum.kLobby)]
public sealed class StageImplSeason : StageImpl, IEntryPopup
{
    private const string PLAYERPREF_SEASON_KEY = "SEASON";

    private readonly PopupImplSeasonReward _rewards = new();
    private QueuedPopup? _shown;

    public IEnumerable<UISlotType> EntrySlots =>
    [
        .. ((UISlotType[])[kSeason_SeasonClosedPopup, kWeeklyRankingRewardPopup, kSeason_SeasonBeganPopup]).Where(slot => IsOverdue(slot) || HasNews(slot)),
        .. Penalties.Select(SlotOf).Distinct(),
    ];

    private static SeasonData.ServerDataDef Season => DataManager.Season.ServerData;

    private static string LoginID => DataManager.User.ServerData.LoginID;

    private List<SCLadderDiapausePenalty> Penalties => ((GameStageLobby)Stage).LadderPaneltyNotShown;

    public static int GetLastCheckedSeason(string openID) =>
        PlayerPreferences.GetString(PLAYERPREF_SEASON_KEY).Split('/') is [var id, var text] && id == openID
            && int.TryParse(text, out var season) ? season : 0;

    public static void SetLastShownSeason(string openID, int season) => PlayerPreferences.Set(PLAYERPREF_SEASON_KEY, $"{openID}/{season}");

    /// <summary>
    /// Requests the current week and season if the known ones have ended. Their rewards are shown when the player returns to the lobby.
    /// </summary>
    public static void CatchUp(Action then) => CatchUpWeek(() => CatchUpSeason(then));

    public override bool Close()
    {
        _rewards.CloseIfOpen();
        return base.Close();
    }

    public void OpenSeasonRewardPopup(ERankingRewardType type) => _rewards.Show(type);

    public void ShowAtEntry(UISlotType slot, Action next)
    {
        // Reset this, because another season may end in the same session.
        DataManager.User.CustomData.IsSeasonClosedPopupOpend.Value = false;
        // Each popup asks only for its own news. The news of a popup whose turn is over would wait for the next return to the lobby, and the player
        // would never see them after closing the game before that.
        if (slot == kSeason_SeasonClosedPopup)
            CatchUpSeason(() => Show(slot, next));
        else if (slot == kWeeklyRankingRewardPopup)
            CatchUpWeek(() => Show(slot, next));
        else
            Show(slot, next);
    }

    public override void ExitStage(StageEnum targetStage)
    {
        _rewards.CloseIfOpen();
        _shown?.OpenNext = null;
        _shown?.CloseIfOpen();
        base.ExitStage(targetStage);
    }

    private static void CatchUpWeek(Action then)
    {
        // Ask only after the week has ended. The server sends each reward once, and another reply would replace a reward that the player
        // hasn't seen yet.
        if (IsOverdue(kWeeklyRankingRewardPopup))
            KivGameServerManager.Instance.SendCSSCCheckWeeklyRankingReward(_ => then());
        else
            then();
    }

    private static void CatchUpSeason(Action then)
    {
        if (IsOverdue(kSeason_SeasonClosedPopup))
            KivGameServerManager.Instance.SendCSSCCheckRankingSeason(_ => then());
        else
            then();
    }

    /// <summary>Whether the week or season that the server reported at the login has ended since.</summary>
    private static bool IsOverdue(UISlotType slot) => slot == kWeeklyRankingRewardPopup ? HasPassed(DataManager.WeeklyRanking.ServerData.EndTs)
        : slot is kSeason_SeasonClosedPopup or kSeason_SeasonBeganPopup && HasPassed(Season.SeasonEndTs);

    private static bool HasPassed(long time) => time > 0 && DateTimeExtension.FromUtcTimestamp(time) <= ServerTime.UtcNow;

    private static bool HasNews(UISlotType slot) => slot switch
    {
        kSeason_SeasonClosedPopup => Season.LastCheckRankingSeason.Value is { has_reward: true },
        kWeeklyRankingRewardPopup => DataManager.WeeklyRanking.ServerData.HasReward,
        kSeason_SeasonBeganPopup => GetLastCheckedSeason(LoginID) != Season.CurrentSeason && !HasPassed(Season.SeasonEndTs),
        _ => false,
    };

    private static UISlotType SlotOf(SCLadderDiapausePenalty penalty) => penalty.rank_mode switch
    {
        RankingMode.RM_LADDER_REVIVAL => kRevivalLadderDegradeNoticePopup,
        RankingMode.RM_LADDER_SURVIVAL => kSurvivalLadderDegradeNoticePopup,
        _ => kCasualLadderDegradeNoticePopup,
    };

    private void Show(UISlotType slot, Action next)
    {
        var penalty = Penalties.Find(one => SlotOf(one) == slot);
        if (!Stage.IsMyStageEnabled() || (penalty == null && !HasNews(slot)))
        {
            next();
        }
        else if (penalty != null)
        {
            Stage.StartRoutine(Queue<PopupImplLadderDegradeNotice>(() => Penalties.Remove(penalty)).Present(penalty));
        }
        else if (slot == kSeason_SeasonClosedPopup)
        {
            var news = Season.LastCheckRankingSeason.Value;
            Queue<PopupImplSeasonClosed>(() => news.has_reward = false).Present(news);
        }
        else if (slot == kWeeklyRankingRewardPopup)
        {
            Queue<PopupImplWeeklyRankingReward>(static () => DataManager.WeeklyRanking.ServerData.HasReward.Value = false).Present();
        }
        else
        {
            var season = Season.CurrentSeason.Value;
            Queue<PopupImplSeasonBegan>(() => SetLastShownSeason(LoginID, season)).Present(season, Season.SeasonStardTs, Season.SeasonEndTs);
        }

        // If the lobby closes the popup, the player hasn't read it yet.
        T Queue<T>(Action onRead) where T : QueuedPopup, new() => (T)(_shown = new T { OpenNext = onRead + next });
    }
}
