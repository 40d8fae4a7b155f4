/*
 * Plays through the ranking screens and the turn of weeks and seasons. The journeys give the
 * player points or ratings on the server, move time forward and check which result windows appear,
 * in which order and in which situation. Server and client keep separate clocks, so each direct
 * jump sets both by the same span; MoveToEndOfSeason does this for a jump that stops just short of
 * the end. Rows gives the entries held by the ranking window, and AddMany slows the end of a
 * season so that the time in between can be observed.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Models;
using Kiv.Client.Rankings;
using Kiv.Client.Ui;
using Kiv.Common;
using Kiv.Engine.Input;
using Kiv.Journeys.Events;
using Kiv.Journeys.Online;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables.Texts;
using static Kiv.Protocol.RankingMode;

namespace Kiv.Journeys.Rankings;

internal static class RankingJourneys
{
    [Journey("Rankings")]
    private static void Looks_through_the_rankings(Driver game)
    {
        game.ShootsNewScreens = false;
        game.LogIn(static account =>
        {
            Leaderboards.AddCharm(account.AtLevel(9).Rated(RM_LADDER_CASUAL, 1001), 500);
            // Three followed neighbours and the player make the four rows expected under Friends.
            account.Get<Circle>().Followed.AddRange(Neighbours.All(account.Call).Take(3).Select(static neighbour => neighbour.OpenId));
        });
        game.Shot("lobby");
        game.Click("Lobby/Ranking");
        game.See("COMMON:WORD_LADDER_RANK");
        game.Run(0.5f);
        game.Shot("casual");
        // The window starts with 20 rows. Scrolling down has to fetch more, after which there are
        // 25.
        game.Equal(20, Rows.Count);
        game.Wheel("RankingData", 40);
        game.Until(static () => Rows.Count == 25);
        game.Click("MainWnd/Friends");
        game.Until(static () => Rows.Count == 4);
        game.Click("MainWnd/Everybody");
        game.Click("RankTypeData/RANKING:WORD_CATEGORY_CHARM");
        game.Click("AllTime");
        game.Run(0.5f);
        // The charm of 500 given at the login puts the player first once AllTime is chosen.
        game.Equal((Driver.Nickname, 500L), (Rows[0].nickname, Rows[0].score));
        game.Shot("charm");
        // Goes to another category and back, then picks AllTime again, which must put the player
        // first once more.
        game.Row(0, "RankTypeData").Click();
        game.Click("RankTypeData/RANKING:WORD_CATEGORY_CHARM");
        game.Until(static () => Rows.Count == 20);
        game.Click("AllTime");
        game.Until(static () => Rows is [{ nickname: Driver.Nickname }, ..]);
        game.Click("SeasonDropdownButton");
        game.Shot("seasons");
        game.Key(Key.Escape);
        game.Click("SeasonDropdownButton");
        game.Click("SeasonDropdownList/Season 11");
        game.Until(static () => Rows.Count == 20);
        game.Check(!game.IsShown("MainWnd/Mine") && !game.IsShown("RANKING:WORD_CATEGORY_CHARM"), "a past season has its ladders only");
        game.Shot("hall");
        game.Click("OnClickOpenSeasonReward");
        game.Run(0.5f);
        game.Shot("rewards");
        game.Row(0, "RankingRewardList").Click("Reward2");
        game.See(UISlotType.kCostume_PreviewPopup);
        game.Run(0.5f);
        game.Shot("preview");
        game.Key(Key.Escape);
        game.Click("RankingTypeList/RANKING:WORD_CATEGORY_CHARM");
        game.Shot("charm-rewards");
        // The preview is closed already, so these two presses close the rewards and then the
        // ranking, which leaves the lobby idle.
        game.Key(Key.Escape);
        game.Key(Key.Escape);
        game.Until(static () => GameStageLobby.Instance.IsIdle);
        GameStageLobby.Instance.GetStageImpl<StageImplSeason>()!.OpenSeasonRewardPopup(ERankingRewardType.kClubRanking);
        game.Run(0.4f);
        game.Shot("club-rewards");
        game.Key(Key.Escape);
        // The callback is what the click on OpenMainWnd has to run: the main window of the ranking
        // appears only if it does.
        new RankingSummary().OpenSummaryWnd(static () => GameStageLobby.Instance.Screens.Open(ELobbyScreen.kRanking));
        game.Run(0.5f);
        game.Shot("summary");
        game.Click("OpenMainWnd");
        game.See(UISlotType.kRanking_MainWnd);
    }

    [Journey("Rankings")]
    private static void Finds_their_place_of_the_week(Driver game)
    {
        game.ShootsNewScreens = false;
        // Points in the current week are what the reward window at the end of the journey rests
        // on.
        game.LogIn(static account => account.AtLevel(9).Get<Scores>().Current[RM_WEEKLY_RANKING] = new(20, 0));
        game.Click("Lobby/Ranking");
        game.Click("MainWnd/RANKING:WORD_WEEKEND_RANKING");
        game.See("RANKING:WORD_WEEKEND_THIS_WEEK");
        game.Run(0.5f);
        game.Check(!game.IsShown("MainWnd/Friends"), "the week has no scopes");
        game.Shot("week");
        game.Click("OnClickWeeklyRankingInfo");
        game.See("+10");
        game.Run(0.4f);
        game.Shot("rules");
        game.Key(Key.Escape);
        game.Click("OnClickWeeklyReward");
        game.Run(2.5f);
        game.Shot("pyramid");
        game.Key(Key.Escape);
        // Moving only one clock would leave client and server in different weeks, so the client's
        // time is set by the same seven days.
        game.Server.MoveClock(TimeSpan.FromDays(7));
        ServerTime.SetCurrentUtcServerTime(ServerTime.UtcNow.AddDays(7));
        game.Run(1.1f);
        // Worked out just before the look at the screen, because the time left runs on and the
        // displayed text has to match it.
        var left = DateTimeUtility.LeftTimeToString(ServerTime.Until(DataManager.WeeklyRanking.ServerData.NextEndTs));
        game.See(I18N.Format("COMMON:WORD_TIME_ENDS_IN", left));
        game.Click("TopUserInfo/Back");
        game.Click("WeeklyRankingReward/Ok");
        game.Until(static () => GameStageLobby.Instance.IsIdle);
    }

    [Journey("Rankings")]
    private static void Waits_for_the_result_of_the_week_without_losing_the_next_guide(Driver game)
    {
        game.Hands = Hands.Mouse;
        game.LogIn(static account => account.AtLevel(9));
        game.Until(static () => GameStageLobby.Instance.IsIdle);
        game.Click("Lobby/Ranking");
        game.Until(static () => Rows.Count == 20);
        game.Server.MoveClock(TimeSpan.FromDays(7));
        ServerTime.SetCurrentUtcServerTime(ServerTime.UtcNow.AddDays(7));
        // A slow line keeps the server's answer on its way, so that half a second after leaving
        // the ranking the lobby is still seen waiting for it.
        game.Line.Latency = TimeSpan.FromMilliseconds(400);
        game.Click("TopUserInfo/Back");
        game.Run(0.5f);
        game.Check(!GameStageLobby.Instance.IsIdle, "the lobby waits for the result");
        // The wait must also end by itself. No points were set for this week, and no window is
        // clicked away here.
        game.Until(static () => GameStageLobby.Instance.IsIdle, atMost: 15);
    }

    [Journey("Rankings")]
    private static void Stays_while_the_season_turns(Driver game)
    {
        (game.ShootsNewScreens, game.ShowsSeasons) = (false, true);
        game.LogIn(static account => account.AtLevel(9));
        game.WithAccount(static account => account.Rated(RM_LADDER_CASUAL, 1400));
        game.Click("SeasonBegan/Ok");
        game.Click("Lobby/Ranking");
        game.See("COMMON:WORD_LADDER_RANK");
        game.Server.MoveClock(TimeSpan.FromDays(31));
        ServerTime.SetCurrentUtcServerTime(ServerTime.UtcNow.AddDays(31));
        game.Click("TopUserInfo/Back");
        game.Click("SeasonClosed/Ok");
        game.See("Season 18");
        game.Click("SeasonBegan/Ok");
        // The turn of the season takes the rating from 1400 to 1200, and the client has to hold
        // the new value.
        game.Equal(1200, DataManager.User.GetLadderProfile(RM_LADDER_CASUAL)!.ladder_rating);
    }

    /// <summary>
    /// Ends four seasons in a row, each during something else: standing in the lobby, playing a
    /// match, opening the ranking and searching for a match. EndSeason holds the common part, and
    /// its argument fills the last seconds of the season.
    /// </summary>
    [Journey("Rankings")]
    private static void Reads_the_result_of_a_season_that_ends_in_the_lobby_in_a_match_or_in_a_search(Driver game)
    {
        game.ShowsSeasons = true;
        ServedMatch.LogIn(game, static account => account.AtLevel(9).WithTutorialsDone());
        game.Click("SeasonBegan/Ok");
        game.Until(static () => GameStageLobby.Instance.IsIdle);
        game.Line.Latency = TimeSpan.FromMilliseconds(150);
        // MoveToEndOfSeason leaves five seconds, so this wait lasts just until the season is due
        // to end.
        EndSeason(() => game.Run(5));
        EndSeason(() =>
        {
            var match = new ServedMatch(game, GameMode.GM_STANDARD_1V1, seconds: 4);
            match.WaitForStart();
            match.Finish();
            game.Key(Key.Escape);
        });
        EndSeason(() =>
        {
            // Uses up 4.9 of the five seconds, so the season turns about when the ranking is
            // opened and closed.
            game.Run(4.9f);
            game.Click("Lobby/Ranking");
            game.Click("TopUserInfo/Back");
        });
        EndSeason(() =>
        {
            // Which searches the server accepts depends on the time of day.
            GameStageLobby.Instance.Matching.SetMatchState(EMatchingStateType.kSearchRoom, GameMode.GM_STANDARD);
            // Eight seconds reach about three beyond the end of the season, so it is the search
            // that holds the result back. ResetMatching ends the search, and the window may then
            // appear.
            game.Run(8);
            game.Check(!game.IsShown(UISlotType.kSeason_SeasonClosedPopup), "the result waits for the end of the search");
            GameStageLobby.Instance.Matching.ResetMatching();
        });
        // No window is clicked away after this relaunch, so the lobby comes to rest only if the
        // results already read do not appear again.
        game.Relaunch();
        game.Until(static () => GameStageLobby.Instance.IsIdle);

        void EndSeason(Action during)
        {
            // The turn of a season lowers the rating, so each round starts from 1400 again.
            game.WithAccount(static account => account.Rated(RM_LADDER_CASUAL, 1400));
            MoveToEndOfSeason(game);
            during();
            game.Click("SeasonClosed/Ok");
            game.Run(1);
            // The match has brought points for the week.
            if (game.IsShown(UISlotType.kWeeklyRankingRewardPopup))
                game.Click("WeeklyRankingReward/Ok");
            game.Click("SeasonBegan/Ok");
            game.Until(static () => GameStageLobby.Instance.IsIdle);
        }
    }

    /// <summary>
    /// Looks at the ranking twice after the jump: first while the server is still closing the old
    /// season, then when it is done. The result may be shown only after the second look.
    /// </summary>
    [Journey("Rankings")]
    private static void Hears_of_the_old_season_when_it_has_ended_for_all_accounts(Driver game)
    {
        (game.ShootsNewScreens, game.ShowsSeasons) = (false, true);
        game.LogIn(static account => account.AtLevel(9));
        game.WithAccount(static account => account.Rated(RM_LADDER_CASUAL, 1400));
        game.Click("SeasonBegan/Ok");
        game.Run(2);
        game.Server.MoveClock(TimeSpan.FromDays(31));
        ServerTime.SetCurrentUtcServerTime(ServerTime.UtcNow.AddDays(31));
        // The server now has hundreds of ratings to settle, so the ranking opened next still shows
        // Season 17 although the clocks are past its end.
        AddMany(game);
        game.Click("Lobby/Ranking");
        game.See("Season 17");
        game.Click("TopUserInfo/Back");
        game.Until(static () => GameStageLobby.Instance.IsIdle);
        // Time for the server to finish all accounts. Until then the player gets no result, which
        // is why the lobby could become idle above.
        game.Run(8);
        game.Click("Lobby/Ranking");
        game.Click("TopUserInfo/Back");
        game.Click("SeasonClosed/Ok");
        game.See("Season 18");
    }

    [Journey("Rankings")]
    private static void Reads_the_result_of_a_season_that_the_server_ends_while_the_player_reads_that_of_the_week(Driver game)
    {
        (game.ShootsNewScreens, game.ShowsSeasons) = (false, true);
        game.LogIn(static account => account.AtLevel(9));
        game.Click("SeasonBegan/Ok");
        game.Until(static () => GameStageLobby.Instance.IsIdle);
        AddMany(game);
        // The 20 points give the player a result of the week, whose window has to be open when the
        // season ends.
        game.WithAccount(static account => account.Rated(RM_LADDER_CASUAL, 1400).Get<Scores>().Current[RM_WEEKLY_RANKING] = new(20, 0));
        game.Line.Latency = TimeSpan.FromMilliseconds(100);
        // The server ends the week before the season.
        MoveToEndOfSeason(game);
        game.See(UISlotType.kWeeklyRankingRewardPopup);
        // Five seconds remain until the end of the season, and settling the many accounts takes
        // longer still. All this happens while the window of the week stays open.
        game.Run(8);
        game.Click("WeeklyRankingReward/Ok");
        game.Run(1);
        // The result of the season has to survive a new start of the game, so it is read only
        // after the relaunch.
        game.Relaunch();
        game.Click("SeasonClosed/Ok");
        game.Click("SeasonBegan/Ok");
    }

    [Journey("Rankings")]
    private static void Looks_at_the_ranking_after_a_night_in_the_lobby(Driver game)
    {
        (game.ShootsNewScreens, game.ShowsSeasons) = (false, true);
        game.LogIn(static account => account.AtLevel(9));
        game.Click("SeasonBegan/Ok");
        game.Until(static () => GameStageLobby.Instance.IsIdle);
        // The jump happens while the lobby is idle and before the ranking has been opened, so the
        // first look must already show the new season.
        game.Server.MoveClock(TimeSpan.FromDays(31));
        ServerTime.SetCurrentUtcServerTime(ServerTime.UtcNow.AddDays(31));
        game.Click("Lobby/Ranking");
        game.See("COMMON:WORD_LADDER_RANK");
        game.See("Season 18");
        game.Run(0.5f);
        game.Shot("new-season");
    }

    [Journey("Rankings")]
    private static void Comes_back_a_month_later(Driver game)
    {
        (game.ShootsNewScreens, game.ShowsSeasons) = (false, true);
        game.LogIn(static account => account.AtLevel(9));
        game.See("Season 17");
        game.Server.Server.Run(static call =>
        {
            var me = call.FindByNickname(Driver.Nickname)!.Rated(RM_LADDER_REVIVAL, 1850).Rated(RM_LADDER_CASUAL, 2550);
            // Removes the time of the last play on this ladder, so the account comes back without
            // one after the month away.
            me.Get<Scores>().PlayedAt.Remove(RM_LADDER_CASUAL);
            me.Get<Scores>().Current[RM_WEEKLY_RANKING] = new(900, 0);
            Leaderboards.AddCharm(me, 3);
        });
        // Switched on after the first login, so the events appear only on the return.
        game.ShowsEvents = true;
        game.Days(31);
        game.Click("ClaimAll");
        game.TakeReward();
        game.Click("ReturnedUser/Close");
        EventJourneys.ClaimDays(game);
        // Each window is closed before the next is expected, so these steps also fix the order:
        // notice, demotion, season closed, week, season begun.
        Read(UISlotType.kNotice_NoticeTextPopup);
        game.See("RANKED:MSG_IDLE_LOSS");
        game.Key(Key.Escape);
        game.Run(4);
        game.Shot("demoted");
        game.Click("Degrade/Ok");
        Read(UISlotType.kSeason_SeasonClosedPopup);
        Read(UISlotType.kWeeklyRankingRewardPopup);
        Read(UISlotType.kSeason_SeasonBeganPopup);
        // A rating of 1850 before the month away has to be 1375 after it.
        game.Equal(1375, DataManager.User.GetLadderProfile(RM_LADDER_REVIVAL)!.ladder_rating);
        game.Relaunch();
        // After another start the notice and the event centre come again, but the windows of
        // season and week no longer stand between them.
        game.See(UISlotType.kNotice_NoticeTextPopup);
        game.Key(Key.Escape);
        game.See(UISlotType.kEventCenter);
        // Counts the reward mails of seasons and weeks together. Mail without a regular body has
        // no type and is left out.
        game.Equal(4, game.Server.Server.Run(static call => call.FindByNickname(Driver.Nickname)!.Get<Mailbox>().In(MailboxType.MBT_SYSTEM)
            .Count(static mail => mail.regular_body?.type is RegularMailing.RANKING_SEASON_REWARDS or RegularMailing.WEEKLY_RANKING_REWARDS)));

        // Expects the window, takes a picture named after its slot and closes it with Escape, so
        // the next one can come up.
        void Read(UISlotType slot)
        {
            game.See(slot);
            game.Run(0.8f);
            game.Shot($"{slot}");
            game.Key(Key.Escape);
        }
    }

    /// <summary>With so many accounts, the end of a season takes some seconds.</summary>
    private static void AddMany(Driver game) => game.Server.Server.Run(static call =>
    {
        // The number makes id and name unique, from many-0 to many-399. The rating puts each
        // account on the casual ladder, so that the end of the season has to deal with it.
        for (var number = 0; number < 400; number++)
            NewAccount.Create(call, $"many-{number}", $"Many{number}", default).Rated(RM_LADDER_CASUAL, 1200);
    });

    /// <summary>Moves all clocks to five seconds before the end of the season.</summary>
    private static void MoveToEndOfSeason(Driver game)
    {
        // Season end and current time are both read on the server and differ in seconds. If the
        // season ends 600 seconds from now, both clocks move by 595 and five seconds remain.
        var left = TimeSpan.FromSeconds(game.Server.Server.Run(static call => call.Calendar.Season.End - call.Now) - 5);
        game.Server.MoveClock(left);
        ServerTime.SetCurrentUtcServerTime(ServerTime.UtcNow + left);
    }

    /// <summary>
    /// Reads the entries from the data behind the main window of the ranking and not from the rows
    /// drawn, so rows scrolled out of view count too. That window has to be open and its data
    /// loaded. The list is built anew on each access, so a wait that uses it sees later changes.
    /// </summary>
    private static List<SCMatchRanking.Entry> Rows =>
        KivUIs.Instance.GetProxyBySlotType<ProxyData_Ranking>(UISlotType.kRanking_MainWnd)!.RankingData.Value!
            .ConvertAll(static row => ((RankingScrollItemData)row).Entry);
}
