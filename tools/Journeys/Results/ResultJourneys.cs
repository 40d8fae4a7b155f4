/*
 * Plays short matches on a served game and checks what the client shows afterwards: best player,
 * rating, new levels, sides, rewards, details and the film of the best moments. A journey logs in
 * with ServedMatch.LogIn, which can also prepare the account, starts a ServedMatch, waits for its
 * start and pops players by uid. The driver then waits for the stage kGameScoreResult and turns
 * the pages with clicks or keys. Play bundles these steps, from the new match to the first page. A
 * journey with several matches has to bring the client back to the lobby before the next one
 * starts.
 */
using System.Text;
using Kiv.Client.Figures;
using Kiv.Client.Lobby;
using Kiv.Client.Match;
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Results;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Client.Widgets;
using Kiv.Engine.Input;
using Kiv.Journeys.Online;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables;
using Kiv.Tables.Economy;
using Kiv.Tables.Match;
using Kiv.Tables.Texts;
using static Kiv.Protocol.GameMode;

namespace Kiv.Journeys.Results;

/// <summary>
/// The player has uid 0, unless ServedMatch is given somebody else. Uids are handed out side by
/// side: with four against four, 0 to 3 are the player's team and 4 to 7 the rivals, and with three
/// against three the rivals begin at 3. The lists of popped players below rely on this order.
/// </summary>
internal static class ResultJourneys
{
    private const int Experience = 1004, CoinBooster = 3011001, ExpBooster = 3021001;

    /// <summary>
    /// One win has to bring everything at once: a better tier, a new level, boosted rewards and a
    /// gift. The rating goes up by 23, from 1290 to 1313, and the 90 experience the account starts
    /// with let a single short match lift it from level 5 to 6. The relaunch at the end makes the
    /// client fetch its numbers from the server again, so they no longer come from what it had in
    /// memory.
    /// </summary>
    [Journey("Results")]
    private static void Wins_a_team_match_and_a_level(Driver game)
    {
        // The lambda is one chain that ends in an assignment: the calls before it set up the
        // account, and the gauge gets 4 wins, so this match is the fifth.
        ServedMatch.LogIn(game, static account => account.Rated(RankingMode.RM_LADDER_REVIVAL, 1290)
            .AtLevel(5).With(Experience, 90).With(CoinBooster, 60).With(ExpBooster, 60).Get<WinGauge>().Wins = 4);
        // The player has left the island before it could show level 3.
        DataManager.User.CustomData.LevelBeforeIslandBattle.Value = 2;
        Play(game, GM_STANDARD, popped: [4, 5, 6]);
        game.See(Driver.Nickname);
        game.Shot("mvp");
        game.See("RANKED:MSG_POINT_OBTAIN");
        game.Until(() => game.IsShown("ButtonOK"));
        game.See("LADDER:NAME_SILVER_3");
        game.Shot("promoted");
        game.Key(Key.Return);
        game.Until(() => game.IsShown(UISlotType.kScoreResult_LevelUp));
        // The page counts from the stored level 2, not from the account's level 5, and sets the
        // stored value back to 0 once it is used.
        game.Equal((I18N.Format("COMMON:WORD_LV", 2), 0), (game.Find("PrevLevel").Text, DataManager.User.CustomData.LevelBeforeIslandBattle.Value));
        game.Run(2.9f);
        game.Shot("level");
        game.Key(Key.Return);
        game.See("COMMON:WORD_WIN");
        game.Run(0.8f);
        game.Shot("sides");
        // All eight figures have to stand there, four for each team, although three rivals were
        // popped during the match.
        game.Equal("4, 4", string.Join(", ", game.Host.Root.FindAll<JOVMeshCharacter>().CountBy(static figure => figure.CurrentTeamIndex)
            .Select(static team => team.Value)));
        // The second press comes 0.2 seconds after the first, while the page is still turning. It
        // must not carry the player on to the lobby, because the checks that follow need the
        // rewards page.
        game.Key(Key.Return);
        game.Run(0.2f);
        game.Key(Key.Return);
        game.Run(2);
        game.Equal(I18N.Format("COMMON:WORD_LV", 6), game.Find("Level").Text);
        game.Shot("rewards");
        game.See(I18N.Format("RESULT:MSG_BOOSTER", 50));
        game.Hover("Rewards.Exp.BoostButton");
        game.See("ITEM:NAME_EXP_BOOST", atMost: 1);
        game.See("RESULT:MSG_CHECK_REWARD_MAILBOX");
        game.Run(0.3f);
        game.Shot("gift");
        game.Run(2);
        game.Click("Detail");
        game.Run(0.5f);
        game.Shot("detail");
        game.Check(game.IsShown("RESULT:WORD_SCORE"), "in the last phase, a pop gives two points");
        game.Key(Key.Escape);
        game.Click("Okay");
        game.Check(game.IsShown(UISlotType.kScoreResult_Team), "the page stays until the lobby opens, so the screen isn't black");
        game.UntilStage(StageEnum.kLobby);
        game.Run(1);
        // Remembered before the relaunch, to compare the coins the client showed with those the
        // server has kept.
        var coins = DataManager.User.ServerData.Virir.Value;
        game.Relaunch();
        var user = DataManager.User.ServerData;
        game.Equal((6, coins, 114L), (user.Level.Value, user.Virir.Value, user.DailyVirirEarned.Value));
        game.Equal(1313, DataManager.User.GetLadderProfile(RankingMode.RM_LADDER_REVIVAL)!.ladder_rating);
        game.Check(game.IsShown(UISlotType.kUnlockedContents_Popup), "the player hasn't closed the announcement of the new feature yet");
    }

    /// <summary>
    /// Walks through the last page and the details of six modes in one session. Nobody is popped,
    /// so each match runs until its time is up.
    /// </summary>
    [Journey("Results")]
    private static void Sees_the_results_of_other_modes(Driver game)
    {
        ServedMatch.LogIn(game);
        foreach (var mode in (GameMode[])
            [GM_21_STANDARD_2V2, GM_21_BOUNTY_3V3, GM_SCORING_TEAM, GM_21_INDIV_SURVIVAL_16, GM_21_INDIV_EAT_DUMPLING, GM_21_ZOMBIE])
        {
            var hasTeams = mode.TeamCount() == 2;
            Play(game, mode, popped: []);
            ServedMatch.ShowLastPage(game);
            game.Run(hasTeams ? 0.8f : 2);
            game.Shot($"{mode}");
            // With two teams, the page of the sides comes first, and Okay turns it to the rewards,
            // where the Detail button is. The other modes show that button at once, so a click on
            // Okay here would already leave for the lobby.
            if (hasTeams)
            {
                game.Click("Okay");
                game.See("RESULT:WORD_TRAPS");
            }
            game.Click("Detail");
            game.Run(0.5f);
            game.Shot($"{mode}-detail");
            game.Click("DetailPopup/Close");
            ServedMatch.ReturnToLobby(game);
        }
    }

    /// <summary>
    /// Uid 2 pops everybody else, and the order of the list decides the player's rank. Thirteen
    /// players, 3 to 15, go first, which leaves 0, 1 and 2. Then the player goes, with two still in
    /// the match, so the rank is 16 - 13 = 3. Being third of sixteen still counts as a defeat.
    /// </summary>
    [Journey("Results")]
    private static void Comes_third_of_sixteen_and_has_lost(Driver game)
    {
        ServedMatch.LogIn(game);
        var match = new ServedMatch(game, GM_21_INDIV_SURVIVAL_16, seconds: 60);
        match.WaitForStart();
        foreach (var popped in (uint[])[3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 0, 1])
            match.Pop(popped, killer: 2);
        game.UntilStage(StageEnum.kGameScoreResult, atMost: 90);
        ServedMatch.ShowLastPage(game);
        game.Run(2);
        game.See("COMMON:WORD_LOSE");
        game.See(I18N.Format("COMMON:WORD_RESULT_ORDER", 3));
        game.Shot("third of sixteen");
    }

    /// <summary>
    /// Rival 3 pops two players before going down, while 0, 1 and 2 pop one each. The player is
    /// never popped and all three rivals are, so the player's team wins. The best player is chosen
    /// by points and not by side: the title goes to 3, who also has survival rank 1, and the player
    /// gets rank 2.
    /// </summary>
    [Journey("Results")]
    private static void Wins_while_a_rival_with_more_points_is_the_best_player(Driver game)
    {
        ServedMatch.LogIn(game);
        var match = new ServedMatch(game, GM_21_STANDARD_3V3, seconds: 6);
        match.WaitForStart();
        foreach (var (popped, killer) in new (uint, uint)[] { (1, 3), (2, 3), (3, 0), (4, 1), (5, 2) })
        {
            match.Judge.Core.KillPlayer(killer);
            match.Pop(popped, killer);
        }
        game.UntilStage(StageEnum.kGameScoreResult, atMost: 90);
        ServedMatch.ShowLastPage(game);
        game.Click("Okay");
        game.Run(1);
        game.Shot("a rival is the best player");
        var results = DataManager.Match.ServerData.MatchResult.Value!.results;
        game.Equal((false, 2), (results[0].is_mvp, results[0].survival_ranking));
        game.Equal((true, 1), (results[3].is_mvp, results[3].survival_ranking));
    }

    /// <summary>The code asks for the kind of a match, not for the number of its mode. So new modes have the right results without any code.</summary>
    [Journey("Results")]
    private static void Modes_with_other_numbers_have_the_same_results(Driver game)
    {
        ServedMatch.LogIn(game);
        // Renumbers two modes in the tables as they are loaded. The replacement goes over the
        // plain text of all three tables, so a row that refers to a mode by its number still finds
        // it. It has to happen before the first match, which looks its mode up by the new number.
        foreach (var table in (TableDataBase[])[GameModesTable.Get()!, RefereeTable.Get()!, MapsTable.Get()!])
        {
            var text = Encoding.UTF8.GetString(DataTableLoader.Instance.Texts.Read(table.GetLocalDataPath())!);
            table.LoadDataFromText(text.Replace($"{(int)GM_21_ELIMINATION_3V3}", "2311").Replace($"{(int)GM_21_ZOMBIE}", "2312"));
        }
        // Each entry holds the new number, the word expected on the last page and whether the mode
        // counts lives. In 2311, popping rival 3 decides the match. In 2312 nobody is popped, and
        // the humans win when the time is up.
        foreach (var (mode, word, countsLives) in ((int, string, bool)[])[(2311, "COMMON:WORD_WIN", true), (2312, "ZOMBIE:WORD_HUMAN_WIN", false)])
        {
            var match = new ServedMatch(game, (GameMode)mode, seconds: 4);
            match.WaitForStart();
            if (countsLives)
                match.Pop(3, killer: 0);
            game.UntilStage(StageEnum.kGameScoreResult, atMost: 60);
            ServedMatch.ShowLastPage(game);
            game.See(word);
            // Built from the same two pieces of data the client holds after a match. The kind must
            // follow from the changed tables: 2311 counts lives and is no game of tag, 2312 is the
            // reverse.
            var result = new FinishedMatch(DataManager.Match.CustomData.BackUpData.Value!, DataManager.Match.ServerData.MatchResult.Value!);
            game.Equal((countsLives, !countsLives), (result.CountsLives, result.IsTag));
            ServedMatch.ReturnToLobby(game);
        }
    }

    /// <summary>
    /// Takes the modes from the table instead of a list, so a ranked mode added there is covered
    /// without a change here. One second of play is enough, as the check only asks whether the
    /// player's result carries a ladder profile.
    /// </summary>
    [Journey("Results")]
    private static void Each_ranked_mode_rates_the_player(Driver game)
    {
        ServedMatch.LogIn(game);
        foreach (var mode in GameModesTable.Get()!.Rows.Where(static row => Ladder.Modes.Contains((RankingMode)row.RankingModeType)))
        {
            new ServedMatch(game, (GameMode)mode.ID, seconds: 1).WaitForStart();
            game.UntilStage(StageEnum.kGameScoreResult, atMost: 60);
            game.Check(DataManager.Match.ServerData.MatchResult.Value!.results[0].ladder_profile != null, $"mode {mode.ID} rates the player");
            ServedMatch.ReturnToLobby(game);
        }
    }

    /// <summary>
    /// Covers the explanations shown when points alone don't settle a match: a tie, a pop that
    /// counts double, and several survivors. Each has to appear during the match's end, on the
    /// result page, or on both.
    /// </summary>
    [Journey("Results")]
    private static void Sees_what_decides_if_scores_are_equal_or_several_survive(Driver game)
    {
        ServedMatch.LogIn(game);
        foreach (var (mode, popped) in ((GameMode, uint)[])[(GM_21_STANDARD_2V2, 3), (GM_STANDARD_LADDER, 3), (GM_STANDARD_1V1, 0)])
        {
            var match = new ServedMatch(game, mode, seconds: 4);
            match.WaitForStart();
            // Without a killer nobody gets points for the pop, so the scores stay equal although
            // one side has lost a player.
            match.Pop(popped, killer: null);
            game.Until(() => game.IsShown("RESULT:MSG_TIE_OF_SCORES"), atMost: 20);
            game.Run(2);
            game.Shot($"tie in {mode}");
            game.UntilStage(StageEnum.kGameScoreResult, atMost: 20);
            ServedMatch.ShowLastPage(game);
            game.Run(1);
            game.See("RESULT:MSG_TIE_OF_SCORES");
            game.Shot($"result of {mode}");
            ServedMatch.ReturnToLobby(game);
        }
        // The match is so short that its last phase, in which pops count double, begins at once.
        var duel = new ServedMatch(game, GM_STANDARD_1V1, seconds: 4);
        duel.WaitForStart();
        game.Run(1);
        duel.Pop(0, killer: 1);
        game.UntilStage(StageEnum.kGameScoreResult, atMost: 20);
        ServedMatch.ShowLastPage(game);
        game.Run(1);
        game.See("RESULT:MSG_DOUBLE_POPS");
        game.Shot("result after a double pop");
        ServedMatch.ReturnToLobby(game);
        // Nobody is popped among the sixteen, so the time runs out with several left. In that case
        // no result may carry the title 7, which belongs to a last survivor.
        new ServedMatch(game, GM_21_INDIV_SURVIVAL_16, seconds: 4).WaitForStart();
        game.Until(() => game.IsShown("RESULT:MSG_SEVERAL_LEFT"), atMost: 20);
        game.Run(2);
        game.Shot("several left");
        game.UntilStage(StageEnum.kGameScoreResult, atMost: 20);
        game.Check(!DataManager.Match.ServerData.MatchResult.Value!.results.Exists(static result => result.mvp_title_id == 7), "nobody was the last one");
    }

    /// <summary>
    /// Starts with five saved replays, numbered -1 to -5, so saving another one needs the player's
    /// consent to delete one. The account has also been admitted 4990 coins today, and the match
    /// may add just 10 more, which makes 5000.
    /// </summary>
    [Journey("Results")]
    private static void Saves_a_sixth_replay(Driver game)
    {
        ServedMatch.LogIn(game, static account =>
        {
            account.AtLevel(6).Get<SavedReplays>().Entries.AddRange(Enumerable.Range(1, 5).Select(static id => new SavedReplays.Entry(-id, "gone", "gone")));
            DailyCoins.Admit(account, 4990);
        });
        Play(game, GM_21_INDIV_EAT_DUMPLING, popped: []);
        ServedMatch.ShowLastPage(game);
        game.Click("SaveReplay");
        game.See("REPLAY:MSG_AUTO_DELETE_CONFIRM");
        game.Click("Confirm");
        game.See("REPLAY:MSG_SAVE_REPLAY_CONFIRM");
        game.Equal("10", game.Find("CoinsGained").Text);
        game.Shot("saved");
        game.Server.Server.Run(call =>
        {
            var saved = call.FindByNickname(Driver.Nickname)!.Get<SavedReplays>().Entries;
            // There are five entries again, and the first is now -2: the oldest, -1, has made
            // room. The new one is at the end, and its stored file has to name the mode that was
            // just played.
            game.Equal((5, -2), (saved.Count, saved[0].Id));
            game.Equal(GM_21_INDIV_EAT_DUMPLING, StReplayInfo.FromJson(Encoding.UTF8.GetString(FileStore.Read(call, saved[^1].Info)!)).GameMode);
        });
        game.Check(game.View.Shows("REPLAY:MSG_SAVE_REPLAY_CONFIRM"));
        game.Click("Okay");
        game.UntilStage(StageEnum.kLobby);
    }

    /// <summary>
    /// The film can be left in three ways, and each must lead back to the same result page: it runs
    /// to its end, Escape breaks it off, or its skip button is used. Uid 1 makes both pops, so the
    /// film has to show that player's name and not the logged-in one's.
    /// </summary>
    [Journey("Results")]
    private static void Sees_the_best_moments_and_comes_back(Driver game)
    {
        ServedMatch.LogIn(game, static account => account.AtLevel(6));
        var match = new ServedMatch(game, GM_STANDARD, seconds: 15);
        match.WaitForStart();
        foreach (var uid in (uint[])[4, 5])
        {
            game.Run(5);
            match.Judge.Core.KillPlayer(1);
            match.Pop(uid, killer: 1);
        }
        game.UntilStage(StageEnum.kGameScoreResult, atMost: 60);
        // Looks before every press, because one press too many on the last page would leave for
        // the lobby and the button would never appear.
        while (!game.IsShown("BestMoments"))
        {
            game.Key(Key.Return);
            game.Run(0.5f);
        }
        game.Run(2);
        game.Shot("a recorded match");
        game.Run(8);
        // Counted after ten seconds on the page, when those who leave it have gone. The same
        // number has to be there after the film, so the film may not bring the others back.
        var stayed = CountFigures();
        game.Click("BestMoments");
        game.UntilStage(StageEnum.kGameFlashback);
        game.Run(2);
        game.See(DataManager.Match.CustomData.BackUpData.Value!.Slots.First(static slot => slot.UID == 1).Name);
        game.Shot("run-up");
        // The film slows the clock down for the moment itself. The clock belongs to the whole
        // game, so its scale has to be 1 again when the film is over.
        game.Until(() => game.Host.Clock.Scale < 1);
        game.Run(0.8f);
        game.Shot("best moment");
        game.UntilStage(StageEnum.kGameScoreResult, atMost: 20);
        game.Equal(1, game.Host.Clock.Scale);
        game.Run(1);
        game.Equal(stayed, CountFigures(), "figures, without those who have left");
        game.Shot("after the film");
        game.Click("SaveReplay");
        game.See("REPLAY:MSG_SAVE_REPLAY_CONFIRM");
        game.Shot("saved beside more buttons");
        // With the keys in use, a page without focus couldn't be operated. After the film the
        // focus has to be on Okay.
        game.Hands = Hands.Keys;
        game.Click("BestMoments");
        game.UntilStage(StageEnum.kGameFlashback);
        game.Run(1);
        game.Key(Key.Escape);
        game.UntilStage(StageEnum.kGameScoreResult, atMost: 1);
        game.Run(1.5f);
        game.Equal("OkayButton", game.Focused?.Object.Name);
        game.Hands = Hands.Mouse;
        game.Click("BestMoments");
        game.UntilStage(StageEnum.kGameFlashback);
        // The action is fetched once and called twice in a row, as a double click would do. The
        // second call must not disturb the return that the first one has begun.
        var skip = KivUIs.Instance.FindProxyBySlotType<ProxyData_Flashback>(UISlotType.kInGame_Flashback)!.SkipButton.Value!;
        skip();
        skip();
        game.UntilStage(StageEnum.kGameScoreResult);
        game.Check(!game.IsShown("SaveReplay"), "a replay is saved once");
        game.Click("Okay");
        game.UntilStage(StageEnum.kLobby);

        int CountFigures() => game.Host.Root.FindAll<JOVMeshCharacter>().Count(static figure => figure.Object.IsActive);
    }

    /// <summary>
    /// The match belongs to Ann, and the player only looks on. Both are put in a club, and the
    /// watching player ends with no experience, no purse and no details, while the page still tells
    /// the result from Ann's side.
    /// </summary>
    [Journey("Results")]
    private static void Watches_a_friend_lose_and_leaves(Driver game)
    {
        ServedMatch.LogIn(game, static account => account.InClub());
        var ann = game.Server.AddPlayer("Ann", static account => account.InClub());
        // Ann's client has no driver of its own. Hooked to the steps of the game, it handles its
        // messages whenever the game's time moves on.
        game.Stepping += ann.Update;
        var match = new ServedMatch(game, GM_STANDARD, seconds: 12, player: ann.OpenId);
        // Ann has to be connected to the match before she asks for its data and reports that she
        // has loaded the map. These two messages stand in for what a real client does while
        // loading.
        game.Until(() => ann.Flavor == "pvp");
        ann.Succeed<SCMatchInitData>(new CSMatchInitData());
        ann.Send(new CSMatchLoadingComplete { progress = 100 });
        game.Run(7);
        (DataManager.User.CustomData.IsWatching.Value, DataManager.User.CustomData.WatchingTarget.Value) = (true, ann.OpenId);
        // The client's own state is set before the request goes out, so the answer already finds a
        // client that is watching Ann.
        KivGameServerManager.Instance.SendCSSCWatchMatch(new CSWatchMatch { target_openid = ann.OpenId });
        game.Until(static () => DataManager.Match.CustomData.State == MatchData.EStageID.kGamePlaying);
        ServedMatch.Enter();
        match.WaitForStart();
        // Ann's three teammates are popped and no rival is, which makes the match a defeat for the
        // side being watched.
        foreach (var uid in (uint[])[1, 2, 3])
            match.Pop(uid, killer: 4);
        game.Until(() => game.IsShown(UISlotType.kScoreResult_Team), atMost: 60);
        game.Click("Okay");
        game.Run(2);
        game.See("COMMON:WORD_LOSE");
        game.Check(!game.IsShown("Detail") && !game.IsShown("RESULT:WORD_COINS_TODAY"), "a watcher has no details and no purse");
        game.Shot("watched");
        game.Click("Okay");
        game.UntilStage(StageEnum.kLobby);
        // Leaving has to end the watching as well, or the next match would be treated like this
        // one.
        game.Equal((false, 0L), (DataManager.User.CustomData.IsWatching.Value, DataManager.User.ServerData.Exp.Value));
    }

    /// <summary>
    /// The notice of a new feature is set by hand, so the journey needs no level-up. Its shortcut
    /// must open the arcade itself and not just close the notice.
    /// </summary>
    [Journey("Results")]
    private static void Follows_the_shortcut_to_a_new_feature(Driver game)
    {
        ServedMatch.LogIn(game, static account => account.AtLevel(3));
        DataManager.User.CustomData.UnlockContentsIDToNotify.Value = (int)EUnlockIdForContents.kArcadeTab;
        Play(game, GM_21_INDIV_EAT_DUMPLING, popped: []);
        ServedMatch.ReturnToLobby(game);
        game.Click("ShortCut");
        game.Until(static () => GameStageContainer.Instance.CurrentStageComponent!.GetStageImpl<StageImplArcadeCenter>()!.IsVisible);
    }

    /// <summary>
    /// Enter takes the player through rating, teams and rewards, back to the lobby and into the
    /// next search. Ten seconds pass on each page without a press, to show that no page turns by
    /// itself.
    /// </summary>
    [Journey("Results")]
    private static void Enter_leads_past_their_rewards_into_the_next_match(Driver game)
    {
        ServedMatch.LogIn(game, static account => account.Rated(RankingMode.RM_LADDER_REVIVAL, 1290));
        Play(game, GM_STANDARD, popped: [4]);
        game.Until(() => game.IsShown("ButtonOK"), atMost: 25);
        game.Run(10);
        game.Check(game.IsShown("ButtonOK"), "the rating waits for a press");
        game.Key(Key.Return);
        game.Until(() => game.IsShown("OkayButton"), atMost: 25);
        game.Run(10);
        game.Check(!game.IsShown("DetailButton"), "the teams wait for a press");
        game.Key(Key.Return);
        game.Until(() => game.IsShown("DetailButton"), atMost: 5);
        game.Run(10);
        game.Check(game.IsShown("DetailButton"), "the rewards wait for a press");
        game.Shot("rewards");
        game.Key(Key.Return);
        game.UntilStage(StageEnum.kLobby);
        // Four seconds outlast the three in which the lobby ignores repeated presses, so this one
        // press has to start the search.
        game.Run(4);
        game.Key(Key.Return);
        game.Check(GameStageLobby.Instance.Matching.IsUnderWay, "Enter is Play");

        // A player in a hurry presses the key all the time. The lobby ignores repeated presses for three seconds.
        GameStageLobby.Instance.Matching.RequestCancelMatch(onPairing: false);
        game.Run(1);
        Play(game, GM_STANDARD, popped: [4]);
        // One press every half second, counted from the result page until a search is under way.
        // Fewer than 16 presses means less than 8 seconds for the pages and the lobby's pause
        // together.
        var presses = 0;
        for (; !GameStageLobby.Instance.Matching.IsUnderWay; game.Run(0.5f), presses++)
            game.Key(Key.Return);
        game.Check(presses < 16, $"{presses} presses");
    }

    /// <summary>
    /// Return and Escape must each be enough to get through everything, including the page of a new
    /// level that the 90 experience bring.
    /// </summary>
    [Journey("Results")]
    private static void Passes_all_pages_with_one_key(Driver game)
    {
        ServedMatch.LogIn(game, static account => account.AtLevel(5).With(Experience, 90));
        foreach (var key in (Key[])[Key.Return, Key.Escape])
        {
            var match = new ServedMatch(game, GM_STANDARD, seconds: 8);
            match.WaitForStart();
            match.Pop(4, killer: 0);
            // Starts pressing as soon as the end of the match is known, before the result stage is
            // reached, so that early presses are covered too.
            game.Until(static () => ServedMatch.Shown?.End != null, atMost: 30);
            var seconds = 0f;
            for (; GameStageContainer.Instance.CurrentStage != StageEnum.kLobby; seconds += 0.3f)
            {
                game.Key(key);
                game.Run(0.3f);
                game.Check(seconds < 10, $"{key} leads to the lobby");
            }
            game.Run(2);
            // Matters for Escape: a press that reaches the lobby after the last page would be
            // taken there as the wish to quit.
            game.Check(!PopupImplQuitApplication.IsOpen, "the last press doesn't ask whether to quit the game");
        }
    }

    /// <summary>
    /// Five pops in a row, with rival 4 popped twice, earn the player more honours than three. The
    /// page has to show as many as FinishedMatch works out from the result, which guards against a
    /// fixed number of places.
    /// </summary>
    [Journey("Results")]
    private static void Page_of_the_best_player_shows_all_their_honours(Driver game)
    {
        ServedMatch.LogIn(game);
        var match = new ServedMatch(game, GM_STANDARD, seconds: 3);
        match.WaitForStart();
        foreach (var rival in new uint[] { 4, 5, 6, 7, 4 })
            match.Pop(rival, killer: 0);
        game.UntilStage(StageEnum.kGameScoreResult, atMost: 90);
        game.See(UISlotType.kScoreResult_MVP);
        game.Run(1);
        game.Shot("honours");
        var result = new FinishedMatch(DataManager.Match.CustomData.BackUpData.Value!, DataManager.Match.ServerData.MatchResult.Value!);
        var shown = KivUIs.Instance.FindProxyBySlotType<ProxyData_Result_MVP>(UISlotType.kScoreResult_MVP)!.HonorSets.Count(static honor => honor.Active);
        game.Equal(result.HonorsOf(result.FindMvp()!).Count(), shown);
        game.Check(shown > 3, $"not only the first three, but {shown}");
    }

    /// <summary>
    /// Checks the order of the pages by walking through them and comparing the list of their slots.
    /// The rating page is expected even in the break, when the rating stays as it is, and the page
    /// for levels comes between rating and result.
    /// </summary>
    [Journey("Results")]
    private static void Sees_best_player_rating_new_levels_and_result_in_this_order(Driver game)
    {
        const UISlotType Best = UISlotType.kScoreResult_MVP, Rating = UISlotType.kScoreResult_LadderResultPopup, Level = UISlotType.kScoreResult_LevelUp;
        ServedMatch.LogIn(game);
        // The first match of each ranked group brings the first tier. In the break, no rating changes.
        foreach (var (mode, isLost, isBreak, panel) in ((GameMode, bool, bool, UISlotType)[])
        [
            (GM_STANDARD, true, false, UISlotType.kScoreResult_Team), (GM_21_INDIV_SURVIVAL_16, false, false, UISlotType.kScoreResult_Indiv),
            (GM_SCORING_INDIV, false, false, UISlotType.kScoreResult_Indiv), (GM_STANDARD, false, true, UISlotType.kScoreResult_Team),
        ])
        {
            var match = new ServedMatch(game, mode, seconds: 3, isBreak: isBreak);
            match.WaitForStart();
            if (isLost)
                match.Pop(0, killer: 4);
            game.UntilStage(StageEnum.kGameScoreResult, atMost: 90);
            game.Equal(string.Join(", ", Best, Rating, panel), ListPages($"{mode}{(isBreak ? " in the break" : "")}"));
        }
        // Two new levels have one page.
        game.WithAccount(static account => account.AtLevel(5).With(Experience, 90));
        Play(game, GM_STANDARD, popped: [4, 5]);
        game.Equal(string.Join(", ", Best, Rating, Level, UISlotType.kScoreResult_Team), ListPages("two levels"));

        // Presses Return until the lobby is reached and notes each page the first time it is seen.
        // A page that is still there after a press is not noted twice, so the list shows the order
        // and not the number of presses.
        string ListPages(string match)
        {
            List<UISlotType> pages = [];
            while (GameStageContainer.Instance.CurrentStage != StageEnum.kLobby)
            {
                var page = game.ShownSlots.Select(static slot => slot.SlotType).FirstOrDefault(static slot => slot
                    is Best or Rating or Level or UISlotType.kScoreResult_Team or UISlotType.kScoreResult_Indiv);
                // Between two pages none of the five slots may be shown. FirstOrDefault then gives
                // the default value, which is not a page.
                if (page != default && !pages.Contains(page))
                {
                    pages.Add(page);
                    // Each page gets the time its animation needs before the picture is taken,
                    // with the rating taking longest at 7 seconds.
                    game.Run(page switch { Best => 1, Rating => 7, _ => 2 });
                    game.Shot($"{match} {pages.Count}");
                }
                game.Key(Key.Return);
                game.Run(0.3f);
            }
            return string.Join(", ", pages);
        }
    }

    /// <summary>Plays a short match, up to its result.</summary>
    internal static void Play(Driver game, GameMode mode, uint[] popped)
    {
        var match = new ServedMatch(game, mode, seconds: 3);
        match.WaitForStart();
        // The logged-in player, uid 0, gets every pop. An empty list leaves the match to run out
        // after its three seconds.
        foreach (var uid in popped)
        {
            match.Judge.Core.KillPlayer(0);
            match.Pop(uid, killer: 0);
        }
        game.UntilStage(StageEnum.kGameScoreResult, atMost: 90);
        game.Run(1);
    }
}
