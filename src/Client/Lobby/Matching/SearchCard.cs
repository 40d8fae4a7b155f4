/*
 * Copies the state of a MatchSearch to the lobby view and passes the cancel button on to that
 * search. Refresh redraws what depends on the search's state, down to the group's title, colours
 * and ladder rank. Update moves only what depends on time: the clock and, until a random mode is
 * drawn, the changing pictures. The two share the last shown second and turn, which Update
 * compares to skip repeated writes and Refresh clears so that the next Update draws again.
 */
using Kiv.Client.Widgets;
using Kiv.Tables.Config;
using Kiv.Tables.Economy.Rankings;
using Kiv.Tables.Match;
using static Kiv.Protocol.GameMode;

namespace Kiv.Client.Lobby;

/// <summary>The back of the Play card. During a search it shows the mode, the time that has passed, and the player's rank.</summary>
internal sealed class SearchCard : ILobbyPart
{
    private static readonly Color PlainOutline = Color.Parse("#10314D"), PlainGround = Color.Parse("#167ACF");

    private readonly ProxyData_Lobby _view;
    private readonly MatchSearch _search;
    /// <summary>
    /// -1 means that nothing has been shown yet, so the first second or turn, 0, counts as a
    /// change.
    /// </summary>
    private int _shownSeconds = -1, _shownTurn = -1;
    private bool _hasRevealed;

    public SearchCard(ProxyData_Lobby view, MatchSearch search)
    {
        (_view, _search) = (view, search);
        view.MatchCancel.Value = search.OnCancelMatch;
    }

    public void Refresh()
    {
        _view.ActiveMatchingUIGroup.Value = _search.IsUnderWay;
        _view.MatchCancel.Enable = _search.CanCancel;
        (_shownSeconds, _shownTurn) = (-1, -1);
        // Forgets the reveal once there is no drawn mode, so the next draw plays its animation
        // again. This must come before the early return, to take effect also when the search has
        // ended.
        _hasRevealed &= _search.RandomSelectedMode != null;
        if (!_search.IsUnderWay)
            return;
        // A drawn mode takes the place of the requested one, so everything below treats a random
        // search as random only until the draw.
        var mode = _search.RandomSelectedMode ?? _search.GameMode;
        var isRandom = mode == GM_21_RANDOM_MODE;
        ShowPicture(mode.CurrentMode());
        _view.MatchingStateText.Value = I18N.Get(mode.IsCustomType() ? "CUSTOMMATCH:PREPARE_ROOM_LOADING"
            : isRandom ? "GAMEMODE:MSG_RANDOM" : "ARENA:MSG_SEARCHING_SOMEONE");
        // A found match no longer needs the clock of the search.
        _view.MatchingTimeRemainderUIActivation.Value = _search.State == EMatchingStateType.kSearchRoom;
        _view.ActiveExpectedMatchTime.Value = !mode.IsCustomType();
        _view.ExpectedMatchTime.Value = I18N.Format("LOBBY:WORD_EXPECTED_TIME", ConfirmationView.Clock((int)_search.EstimatedTime));
        // Matches against the computer have no group to look up. GM_INVALID leads ShowGroup to its
        // later cases, which check the search's own mode.
        ShowGroup(mode.IsAgainstComputer() ? GM_INVALID : DataManager.User.GetGameModeGroupByGameMode(mode));
        // Must follow ShowGroup, which writes the group's title to the same label.
        if (_search.RandomSelectedMode is { } drawn)
        {
            // The player has chosen no group, so the card names the drawn mode.
            _view.MatchingGroupLabel.Value = I18N.Get(drawn.Row()!.DisplayMatchName);
            // Refresh can run again after the draw, but the animation must start only once for it.
            if (!_hasRevealed)
                _view.RandomSelectedAnimation.SendTriggerCondition("Reveal");
            _hasRevealed = true;
        }
    }

    public void Update()
    {
        if (!_search.IsUnderWay)
            return;
        var elapsed = Uptime.ElapsedSeconds - _search.JoinStartedTime;
        if ((int)elapsed != _shownSeconds)
            _view.ElapseMatcingTime.Value = ConfirmationView.Clock(_shownSeconds = (int)elapsed);
        // With an interval of 300 ms, 1.3 seconds give 1300 / 300, so turn 4, and 4 % 3 picks the
        // second ranked group. Math.Max keeps an interval of zero from being a divisor.
        if (_search is { GameMode: GM_21_RANDOM_MODE, RandomSelectedMode: null, IsCancelInProgress: false })
            Shuffle((int)(elapsed * 1000 / Math.Max(1, ConfigGlobalTable.GetInt("Lobby:RandomShuffleInterval", 300))));
    }

    private void Shuffle(int turn)
    {
        if (turn != _shownTurn)
            ShowPicture(ModeAccess.RankedGroups[turn % ModeAccess.RankedGroups.Count].CurrentMode());
        _shownTurn = turn;
    }

    private void ShowPicture(GameMode mode)
    {
        // Without a sprite, the previous picture stays.
        if (mode.Picture() is { } picture)
            _view.RandomMatchSprite.Value = picture;
    }

    private void ShowGroup(GameMode group)
    {
        (string Title, RankingMode? Ladder, int Colors) look = group switch
        {
            GM_21_RANDOM_MODE => ("GAMEMODE:WORD_RANDOM", null, -1),
            GM_21_REVIVAL_MODE => ("GAMEMODE:WORD_GROUP_REVIVAL", RankingMode.RM_LADDER_REVIVAL, 0),
            GM_21_SURVIVAL_MODE => ("GAMEMODE:WORD_GROUP_SURVIVAL", RankingMode.RM_LADDER_SURVIVAL, 1),
            GM_21_CASUAL_MODE => ("GAMEMODE:WORD_GROUP_CASUAL", RankingMode.RM_LADDER_CASUAL, 2),
            GM_21_EXPERIMENTAL_MODE => ("GAMEMODE:WORD_GROUP_LAB", null, 3),
            _ when _search.GameMode.IsAgainstComputer() => ("LOBBY:WORD_COMPUTER", null, -1),
            _ => ("COMMON:WORD_PRACTICE", null, -1),
        };
        // An index of -1 or one past the end gives null, and the plain colours apply.
        var colors = GraphicConstant.Instance.MatchingRoomColorSets.ElementAtOrDefault(look.Colors);
        _view.MatchingGroupLabel.Value = I18N.Get(look.Title);
        _view.MatchingGroupLabel.OutlineColorValue = colors?.LeagueTextOutlineColor ?? PlainOutline;
        _view.MatchingGroupTitleBackGround.ColorValue = colors?.TitleBgColor ?? PlainGround;
        _view.ActiveRandomMark.Value = group == GM_21_RANDOM_MODE;
        _view.ActiveExperimentalMark.Value = group == GM_21_EXPERIMENTAL_MODE;
        _view.ActiveLadderMark.Value = look.Ladder != null;
        // A player without a profile in this ladder gets an empty one, so that no rank from an
        // earlier search remains.
        if (look.Ladder is { } ladder)
            ShowLadder(DataManager.User.GetLadderProfile(ladder) ?? new());
    }

    private void ShowLadder(PbLadderProfile standing)
    {
        var (tier, season) = ((int)standing.ladder_tier, DataManager.Season.ServerData);
        _view.LadderMarkCurrent.Value = UIResourceWrapper.LoadLadderSprite(tier);
        _view.LadderTypeCurrent.ColorValue = GraphicConstant.Instance.GetLadderBGColor(tier);
        _view.LadderTextCurrent.Value = LadderTable.GetTableRow(tier) is { } row ? I18N.Get(row.Name) : "";
        _view.LadderRatingLabel.Value = $"{standing.ladder_rating}";
        var left = ServerTime.Until(season.SeasonEndTs);
        // At zero time left the season counts as over, and both season texts become empty.
        var isRunning = left > TimeSpan.Zero;
        _view.LadderMatchingSeasonInfoLabel.Value = isRunning ? I18N.Format("RANKED:WORD_SEASON_NUMBER", season.CurrentSeason.Value) : "";
        _view.SeasonPeriodOnLadderMatching.Value = isRunning ? I18N.Format("COMMON:WORD_TIME_ENDS_IN", DateTimeUtility.LeftTimeToString(left)) : "";
    }
}
