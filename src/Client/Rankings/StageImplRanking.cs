/*
 * Runs the ranking screen around one shared choice, _focus, which holds season, mode, scope and
 * time span. Open first catches up with an ended week or season, then Show binds the view and
 * calls SwitchCategory, which sets up tabs, categories and seasons and has RankingList load the
 * list. Later clicks on a category or season go through SwitchCategory again, while clicks on a
 * tab go through OnTabChanged, which only updates _focus and reloads. Close releases the list and
 * the view, and sets both to null.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Platform;
using Kiv.Client.Widgets;
using Kiv.Tables.Menus;

namespace Kiv.Client.Rankings;

/// <summary>
/// The ranking screen, in which the player chooses a category, a season, a time span, and friends or all players. <see cref="RankingList"/>
/// loads the chosen list.
/// </summary>
[LobbyScreen(ELobbyScreen.kRanking)]
public sealed class StageImplRanking : StageImpl, ILobbyPart
{
    private const int PastSeasons = 6;

    private readonly PopupImplWeeklyRankingInfo _weeklyInfo = new();
    private readonly PopupImplWeeklyRankingRewardInfo _weeklyRewards = new();
    private ProxyData_Ranking? _view;
    private RankingList? _list;
    /// <summary>
    /// The current choice. After Show has handed it to the scene history, it is changed in place
    /// and not replaced, until the screen is shown again.
    /// </summary>
    private UIPrefs _focus = new();

    private GameStageLobby Lobby => (GameStageLobby)Stage;

    public override void Open(StageContext? context)
    {
        if (!DataManager.Maintenance.IsAvailableContent(MaintenanceContent.MC_RANKING))
        {
            Tell.Line("COMMON:MSG_INSPECT_CONTENTS", 1.5f);
            return;
        }
        // The callback runs at once if nothing has ended, but otherwise only after the server's
        // replies. By then the player may have left the lobby, or another call may have opened the
        // screen, so both are checked again.
        StageImplSeason.CatchUp(() =>
        {
            if (Stage.IsMyStageEnabled() && !IsVisible)
                Show(context);
        });
    }

    public override bool Close()
    {
        // IsVisible also guards the lines below, which use _view without a null check.
        if (!IsVisible)
            return true;
        _list?.Dispose();
        _view.Unload();
        _weeklyInfo.CloseIfOpen();
        _weeklyRewards.CloseIfOpen();
        (_view, _list, IsVisible) = (null, null, false);
        return base.Close();
    }

    /// <summary>
    /// Drives the slider in the weekly reward popup, which moves a little with each update.
    /// </summary>
    public override void UpdateImpl() => _weeklyRewards.Update();

    public void EachSecond()
    {
        var week = DataManager.WeeklyRanking.ServerData;
        // The weekly ranking has three phases. With EndTs 100, NextStartTs 150 and NextEndTs 300,
        // time 90 shows "ends in" 10, time 120 shows "starts in" 30, and time 200 shows "ends in"
        // 100. All other modes count down to the end of the season.
        _view?.Period.Value = _focus.SelectedMode != RankingMode.RM_WEEKLY_RANKING ? Left("COMMON:WORD_TIME_ENDS_IN", DataManager.Season.ServerData.SeasonEndTs)
            : ServerTime.Until(week.EndTs) >= TimeSpan.Zero ? Left("COMMON:WORD_TIME_ENDS_IN", week.EndTs)
            : ServerTime.Until(week.NextStartTs) > TimeSpan.Zero ? Left("COMMON:WORD_TIME_STARTS_IN", week.NextStartTs)
            : Left("COMMON:WORD_TIME_ENDS_IN", week.NextEndTs);

        static string Left(string key, long time) => I18N.Format(key, DateTimeUtility.LeftTimeToString(ServerTime.Until(time)));
    }

    /// <summary>
    /// Opens the screen with the choice from the history if the context is a UIPrefs. Otherwise it
    /// starts in the current season, with the weekly ranking if the lobby request asks for it, or
    /// else with the season's first ladder.
    /// </summary>
    private void Show(StageContext? context)
    {
        var season = RankingModes.CurrentSeason;
        var isWeekly = context is LobbyRequest { Command: ELobbyCommandType.kOpenRankingWeekly };
        // The history keeps the choice, so a player who returns from a profile sees the same list again.
        _focus = context as UIPrefs
            ?? new() { SelectedSeason = season, SelectedMode = isWeekly ? RankingMode.RM_WEEKLY_RANKING : RankingModes.LaddersOf(season)[0] };
        UISceneManager.MoveNext(this, _focus);
        base.Open(context);
        var view = _view = KivUIs.Instance.Open<ProxyData_Ranking>(UISlotType.kRanking_MainWnd);
        _list = new RankingList(view, entry => Lobby.OpenProfile(entry.openid, entry.nickname));
        Lobby.TopUserInfo.SetAsShopMode(I18N.Get("RANKING:WORD_TITLE"));
        // Both tab groups share one handler, because OnTabChanged reads the two selected tabs
        // together.
        view.TabList.OnChangedToggleEvent = view.TypeTabList.OnChangedToggleEvent = OnTabChanged;
        view.SeasonDropdownButton.Value = () => ShowSeasons(view, !view.SeasonDropdownActive);
        view.SeasonDropdownArea.Value = () => ShowSeasons(view, false);
        view.OnClickOpenSeasonReward.Value = () => Lobby.GetStageImpl<StageImplSeason>()!.OpenSeasonRewardPopup(ERankingRewardType.kRanking);
        view.OnClickWeeklyRankingInfo.Value = _weeklyInfo.Present;
        view.OnClickWeeklyReward.Value = () => _weeklyRewards.Show(_list.MyEntry);
        view.CurrentSeason.Value = RankingModes.SeasonName(season);
        IsVisible = true;
        OfferwallWrapper.RequestContent("enter_rank");
        // These are the values that _focus already has, so SwitchCategory sees no change and keeps
        // the time span of a restored choice.
        SwitchCategory(_focus.SelectedSeason, _focus.SelectedMode);
    }

    /// <summary>Shows the list of seasons in place of the categories, or hides it again.</summary>
    private static void ShowSeasons(ProxyData_Ranking view, bool isOpen) => (view.SeasonDropdownActive.Value, view.CategoriesActive.Value) = (isOpen, !isOpen);

    /// <summary>
    /// Updates everything that depends on season and mode, then loads the list. _focus must be up
    /// to date first, because the tabs, the season list, the countdown and RankingList all read it.
    /// </summary>
    private void SwitchCategory(int season, RankingMode mode)
    {
        var view = _view!;
        var isLive = season == RankingModes.CurrentSeason;
        var isWeekly = mode == RankingMode.RM_WEEKLY_RANKING;
        // A real change of category goes back to the season's time span, since the all-time tab
        // isn't enabled for every mode. The scope, friends or all players, is kept.
        if ((season, mode) != (_focus.SelectedSeason, _focus.SelectedMode))
        {
            _focus.SelectedSeason = season;
            _focus.SelectedMode = mode;
            _focus.SelectedTimespan = RankingTimespan.RTS_SEASON;
        }
        // A click on a category keeps the season that is shown and changes only the mode.
        view.RankTypeData.Value = RankingTypeListScrollItemData.Of(RankingModes.CategoriesOf(season), mode, chosen => SwitchCategory(season, chosen));
        view.TabTexts[0].Value = isWeekly ? I18N.Get("RANKING:WORD_WEEKEND_THIS_WEEK") : isLive ? I18N.Get("RANKING:WORD_CURRENT_SEASON")
            : RankingModes.SeasonName(season);
        view.TabTexts[1].Value = I18N.Get(mode == RankingMode.RM_CHARISMA ? "RANKING:WORD_ALL_TIMES" : "RANKING:WORD_HALL_OF_FAME");
        (view.ActiveWeeklyReward.Value, view.ActiveSeasonReward.Value) = (isWeekly, !isWeekly);
        view.TypeTabListActive.Value = isLive && !isWeekly;
        view.ActiveHallOfFame.Value = !isLive;
        view.ShowSecondTab.Value = !isWeekly;
        // The second tab can be chosen only for RM_CHARISMA. The other modes show it disabled, and
        // the weekly ranking hides it.
        view.TabList.Value[1].Enabled.Value = mode == RankingMode.RM_CHARISMA;
        view.TabList.Select(_focus.SelectedTimespan == RankingTimespan.RTS_ALLTIME ? 1 : 0);
        // The enum value serves as the tab's index, and OnTabChanged turns index 1 back into
        // RT_FRIENDS. The tabs must therefore stay in the order of the enum's values.
        view.TypeTabList.Select((int)_focus.SelectedType);
        ListSeasons(view);
        // Called here so that the countdown fits the new category at once, not only after the next
        // second.
        EachSecond();
        DataManager.Profiles.ClearUserProfiles();
        _list!.Show(_focus);
    }

    private void OnTabChanged()
    {
        // Close sets _view to null, so a late event from the tabs is ignored.
        if (_view == null)
            return;
        var span = _view.TabList.GetSelectedIndex() == 1 ? RankingTimespan.RTS_ALLTIME : RankingTimespan.RTS_SEASON;
        var scope = _view.TypeTabList.GetSelectedIndex() == 1 ? RankingType.RT_FRIENDS : RankingType.RT_GLOBAL;
        // An event that leaves both values as they are must not load the list again.
        if ((span, scope) == (_focus.SelectedTimespan, _focus.SelectedType))
            return;
        // Only a change between friends and all players counts for the quest, not a change of the
        // time span.
        if (scope != _focus.SelectedType)
            UpdateQuestCondition((int)scope);
        (_focus.SelectedTimespan, _focus.SelectedType) = (span, scope);
        _list!.Show(_focus);
    }

    private void ListSeasons(ProxyData_Ranking view)
    {
        // The list holds the current season and up to six before it, but nothing below season 1.
        // Season 9 gives 3 to 9, and season 4 gives 1 to 4. If the current season is 0, the count
        // is 0 and the list stays empty.
        var first = Math.Max(1, RankingModes.CurrentSeason - PastSeasons);
        view.SelectedSeasonLabel.Value = RankingModes.SeasonName(_focus.SelectedSeason);
        ShowSeasons(view, false);
        // Choosing a season also selects its first ladder, because the mode shown now may not
        // exist in that season. SwitchCategory then calls this method again, which closes the
        // dropdown and moves the mark.
        view.SeasonDropdownList.Value =
        [
            .. Enumerable.Range(first, Math.Max(0, RankingModes.CurrentSeason - first + 1)).Select(season => new RankingTypeListScrollItemData
            {
                NameText = RankingModes.SeasonName(season), Selected = season == _focus.SelectedSeason,
                OnSelected = () => SwitchCategory(season, RankingModes.LaddersOf(season)[0]),
            }),
        ];
    }

    /// <summary>
    /// The player's choice, as a StageContext, so that the scene history can hand it back to Open.
    /// </summary>
    public sealed class UIPrefs : StageContext
    {
        public int SelectedSeason { get; set; }
        public RankingMode SelectedMode { get; set; }
        public RankingType SelectedType { get; set; }
        public RankingTimespan SelectedTimespan { get; set; } = RankingTimespan.RTS_SEASON;
    }
}

public sealed class ProxyData_Ranking : ProxyData
{
    public const int THE_NUMBER_OF_TAB = 2;

    public readonly ItemDataListField RankingData = new(), RankTypeData = new(), SeasonDropdownList = new();
    public readonly ToggleGroupField TabList = new(), TypeTabList = new();
    [FieldCapacity(THE_NUMBER_OF_TAB)] public readonly StringField[] TabTexts = Populate<StringField>(THE_NUMBER_OF_TAB);
    public readonly MiniPopupField SeasonDropdownArea = new();
    public readonly StringField CurrentSeason = new(), Period = new(), ScoreHeaderText = new(), SelectedSeasonLabel = new();
    public readonly BoolField ActiveSeasonReward = new(), ActiveWeeklyReward = new(), ActiveHallOfFame = new(), MyLadderActive = new(),
        TypeTabListActive = new(), ShowSecondTab = new(), SeasonDropdownActive = new(), ActiveNoRankingText = new(), CategoriesActive = new();
    public readonly ButtonField OnClickOpenSeasonReward = new(), OnClickWeeklyReward = new(), OnClickWeeklyRankingInfo = new(), SeasonDropdownButton = new();
    public RankingLine MyLine = null!;
}
