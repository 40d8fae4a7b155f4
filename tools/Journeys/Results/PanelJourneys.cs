/*
 * Checks what the result panels show for many game modes, either after a short match on the test
 * server or from invented data. Most journeys log in, run a match of a few seconds, wait for the
 * result stage and read its last page through the Driver. Where a short match can't produce the
 * wanted outcome, the journey edits the client's copy of the result once it has arrived and before
 * the panel reads it. Panels without a match are hosted by the guide result stage and fed by
 * Invent. Journeys that need a second person use PlayWithAnn, which returns Ann's connection for
 * chat, likes and leaving.
 */
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Results;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Client.Util;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Engine.Input;
using Kiv.Journeys.Online;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Simulation.Board;
using Kiv.Tables.Characters;
using Kiv.Tables.Texts;
using static Kiv.Protocol.MatchResult;

namespace Kiv.Journeys.Results;

/// <summary>Shows the result panels of the small modes, and those that no match on this server uses.</summary>
internal static class PanelJourneys
{
    /// <summary>
    /// Plays six modes in a row, each paired with the panel slot it must open, and then opens the
    /// record of one match from the history. The modes share one account, so the history grows over
    /// the loop.
    /// </summary>
    [Journey("Results")]
    private static void Sees_the_panels_of_small_modes(Driver game)
    {
        ServedMatch.LogIn(game);
        foreach (var (mode, slot) in ((int, UISlotType)[])
            [(104, UISlotType.kScoreResult_Main), (102, UISlotType.kScoreResult_Main), (403, UISlotType.kScoreResult_Main), (309, UISlotType.kScoreResult_Main),
                (502, UISlotType.kScoreResult_Main), (602, UISlotType.kScoreResult_Survival_Main)])
        {
            var match = new ServedMatch(game, (GameMode)mode, seconds: 3);
            match.WaitForStart();
            // Chooses who is popped by the user: both rivals in mode 104, player 1 in mode 102,
            // and nobody in the others, which simply run out of time.
            foreach (var uid in mode switch { 104 => (uint[])[2, 3], 102 => [1], _ => [] })
            {
                match.Judge.Core.KillPlayer(0);
                match.Pop(uid, killer: 0);
            }
            game.UntilStage(StageEnum.kGameScoreResult, atMost: 90);
            ServedMatch.ShowLastPage(game);
            game.See(slot);
            game.Run(2);
            game.Shot($"{mode}");
            if (mode == 104)
            {
                // The second pop counted double, so the pops alone wouldn't explain the score.
                game.See("RESULT:WORD_SCORE");
                // The honour explains itself in two ways: a description on hovering, which must
                // come within a second, and a popup on clicking, which Escape closes so that the
                // lobby can be reached.
                game.Hover("Honor");
                game.See("HONOR:DESC_DOUBLE", atMost: 1);
                game.Shot("honour");
                game.Click("Honor");
                game.Run(0.4f);
                game.Shot("honours");
                game.Key(Key.Escape);
            }
            // Compares both ways: the message must be there in mode 502 and must be missing in
            // each other mode.
            game.Equal(mode == 502, game.IsShown("RESULT:MSG_CUSTOM_NO_REWARDS"));
            ServedMatch.ReturnToLobby(game);
        }
        var history = game.WithAccount(static account => account.Get<MatchRecords>().History);
        // Six matches were played, but the history has to hold five entries.
        game.Equal(5, history.Count);
        // The title and the score line are handed to the popup as plain text, so they needn't
        // belong to the match in the history; only the rows come from the record.
        var (title, result) = (I18N.Get("GAMEMODE:NAME_DRY3_SHORT"), $"{I18N.Get("COMMON:WORD_TIMEOUT_WIN")} 13 : 11");
        new PopupImplBattleDetailInfo().Show(history[0], title, result, ESuperSkillStyle.kShow);
        game.Run(0.4f);
        game.Shot("record");
        var entries = game.ShownSlots.Single(static slot => slot.SlotType == UISlotType.kProfile_Popup_BattleDetailInfo).Object
            .FindAll<ProxyData_GameControl_BattleDetailEntry>();
        // Needs at least one dark and one light row, so a record with a single row would fail
        // here.
        game.Check(entries.Exists(static entry => entry.BoolDarkerBg) && entries.Exists(static entry => !entry.BoolDarkerBg), "the rows are striped");
    }

    /// <summary>
    /// Plays two matches on one account: first a break in which a coin is picked up, then a game of
    /// tag that the user ends uncaught.
    /// </summary>
    [Journey("Results")]
    private static void Finds_a_coin_in_a_break_and_stays_free_in_tag(Driver game)
    {
        ServedMatch.LogIn(game);
        var match = new ServedMatch(game, GameMode.GM_21_INDIV_EAT_DUMPLING, seconds: 8, isBreak: true);
        match.WaitForStart();
        // Drops the coin on the cell the user is heading for, so they collect it without being
        // steered. It has to happen while the match runs.
        match.Judge.Core.InjectItem(ItemObject.CoinItemID, match.Judge.Core.GetPlayerByUID(0)!.TargetCoord);
        game.UntilStage(StageEnum.kGameScoreResult, atMost: 90);
        ServedMatch.ShowLastPage(game);
        game.See(I18N.Format("RESULT:WORD_MAP_COINS", 5));
        game.Run(2);
        game.Shot("coin");
        ServedMatch.ReturnToLobby(game);

        new ServedMatch(game, GameMode.GM_21_ZOMBIE, seconds: 3).WaitForStart();
        game.Until(static () => ServedMatch.Shown?.End != null, atMost: 90);
        game.Run(2);
        game.Shot("points for winning");
        game.Until(() => game.IsShown(I18N.Format("ZOMBIE:WORD_TIME_BONUS", "40%")), atMost: 90);
        game.Run(2);
        game.Shot("free");
        // Builds the finished match from the same data the page used, then fills one report the
        // way the best player's is filled and one the way the user's own is. Both must show the
        // same score.
        var result = new FinishedMatch(DataManager.Match.CustomData.BackUpData.Value!, DataManager.Match.ServerData.MatchResult.Value!);
        var (best, own) = (new ScoreReport(), new ScoreReport());
        best.ShowForMvp(result, result.Primary);
        own.ShowForResult(result, isTeam: false);
        game.Equal(own.ScoreLabel.Value, best.ScoreLabel.Value);
    }

    /// <summary>
    /// Crosses the end of the server's day while logged in, to see that the countdown on the result
    /// page belongs to the new day and not to the day of the login.
    /// </summary>
    [Journey("Results")]
    private static void Reads_when_coins_can_be_earned_again_on_the_day_after_the_login(Driver game)
    {
        ServedMatch.LogIn(game);
        // Moves the clock to 20 seconds before the day ends. The game is relaunched there and runs
        // for 25 seconds, so it is about 5 seconds into the next day when the match is prepared.
        game.Server.MoveClock(TimeSpan.FromSeconds(game.Server.Server.Run(static call => call.Calendar.Day.End - call.Now) - 20));
        game.Relaunch();
        game.Run(25);
        // Asks for the largest possible number of coins to use up what the new day allows; the
        // page shows the reset time only when nothing more can be earned.
        game.WithAccount(static account => DailyCoins.Admit(account, int.MaxValue));
        new ServedMatch(game, GameMode.GM_21_INDIV_EAT_DUMPLING, seconds: 3).WaitForStart();
        game.UntilStage(StageEnum.kGameScoreResult, atMost: 90);
        ServedMatch.ShowLastPage(game);
        // The countdown changes with the clock, so both texts are read anew at each try instead of
        // being compared once.
        game.Until(() => game.Find("Rewards.ResetTime").Text == DateTimeUtility.DailyResetLeftTimeToString());
    }

    /// <summary>
    /// The sides are players 0 to 2 and 3 to 5. Two rivals and one team mate lose a life each, and
    /// the clock then ends the match with 8 lives to 7, a win on time.
    /// </summary>
    [Journey("Results")]
    private static void Wins_on_time_with_more_lives_left(Driver game)
    {
        ServedMatch.LogIn(game);
        var match = new ServedMatch(game, GameMode.GM_21_ELIMINATION_3V3, seconds: 3);
        match.WaitForStart();
        foreach (var (uid, killer) in ((uint, uint)[])[(3, 0), (4, 0), (1, 5)])
            match.Pop(uid, killer);
        game.Until(static () => ServedMatch.Shown?.End != null, atMost: 90);
        game.Run(4);
        game.Shot("lives table");
        var result = DataManager.Match.ServerData.MatchResult.Value!;
        game.Equal((8, 7, MatchResultCategory.MRC_TIMEOUT_WIN), (result.team_scores[0], result.team_scores[1], result.results[0].result_category));
        // The lives table comes first and the panel replaces it by itself, hence the wait instead
        // of a click.
        game.Until(() => game.IsShown(UISlotType.kScoreResult_Team), atMost: 30);
        game.Run(1);
        game.Shot("lives panel");
    }

    /// <summary>
    /// Turns the result of a game of tag into a defeat after the server has sent it. The headline
    /// must then name the side that won, while the note below tells the user that they lost.
    /// </summary>
    [Journey("Results")]
    private static void Headline_of_a_caught_player_names_the_winners(Driver game)
    {
        ServedMatch.LogIn(game);
        new ServedMatch(game, GameMode.GM_21_ZOMBIE, seconds: 3).WaitForStart();
        // The edit has to fall between the arrival of the result and the result stage: earlier
        // there is nothing to change, later the page has already read it.
        game.Until(static () => DataManager.Match.CustomData.State == MatchData.EStageID.kGameResult, atMost: 90);
        var (result, mine) = (DataManager.Match.ServerData.MatchResult.Value, DataManager.Match.ServerData.MatchResult.Value.results[0]);
        (mine.team, mine.result, mine.result_category, mine.survival_ranking) = (0, MatchResultType.MRT_LOSE, MatchResultCategory.MRC_LOSE, 6);
        result.winning_team = 1;
        game.UntilStage(StageEnum.kGameScoreResult, atMost: 60);
        ServedMatch.ShowLastPage(game);
        game.Run(1);
        game.Shot("caught");
        var side = KivUIs.Instance.FindProxyBySlotType<ProxyData_Result_ScoringMode>(UISlotType.kScoreResult_Indiv)!.Sides[0];
        game.Equal((I18N.Get("ZOMBIE:WORD_HUMAN_WIN"), I18N.Get("COMMON:WORD_LOSE")), (side.ResultLabel.Value, side.Note.Value));
    }

    /// <summary>
    /// Gives another player 7 points for 5 pops. The gap of 2 can only come from pops that counted
    /// double, so the report and the table must both explain it.
    /// </summary>
    [Journey("Results")]
    private static void Reads_why_the_score_is_higher_than_the_pops(Driver game)
    {
        ServedMatch.LogIn(game);
        new ServedMatch(game, GameMode.GM_21_STANDARD_3V3, seconds: 3).WaitForStart();
        game.Until(static () => DataManager.Match.CustomData.State == MatchData.EStageID.kGameResult, atMost: 90);
        var rival = DataManager.Match.ServerData.MatchResult.Value.results[1];
        (rival.mode_score, rival.kills) = (7, 5);
        game.UntilStage(StageEnum.kGameScoreResult, atMost: 60);
        ServedMatch.ShowLastPage(game);
        game.Click("Okay");
        game.See("RESULT:MSG_DOUBLE_POPS");
        game.Run(1);
        game.Shot("double pops");
        game.Click("Detail");
        game.Run(1);
        game.Check(game.IsShown("DetailPopup/DoublePops"), "the table explains the scores, too");
        game.Shot("double pops in the table");
    }

    /// <summary>
    /// In this mode the match goes on while one of the two is alive. The user is popped first and
    /// watches the friend, whose pop then ends the match long before its 60 seconds are over.
    /// </summary>
    [Journey("Results")]
    private static void Pair_reads_why_the_match_is_over(Driver game)
    {
        ServedMatch.LogIn(game);
        var match = new ServedMatch(game, GameMode.GM_ZOREVURO_COOP, seconds: 60);
        match.WaitForStart();
        // Taken while the match is shown, as the last check reads the user's pose from this view
        // after the match is over.
        var view = ServedMatch.Shown!.Presentation.View;
        match.Pop(0, killer: null);
        game.Click("Spectate");
        // The friend may only be popped once the user really watches them, or the journey wouldn't
        // cover the end as seen by a spectator.
        game.Until(() => view.Watcher is { IsMe: false }, atMost: 10, "the user watches the friend");
        match.Pop(1, killer: null);
        game.See("RESULT:MSG_BOTH_POPPED", atMost: 20);
        game.Run(1);
        game.Shot("both popped");
        game.Equal(EPlayerAnimState.kDraw, view.Players.Find(0u)!.Pose);
    }

    /// <summary>
    /// Writes a record into the result by hand, since a match of three seconds can't be relied on
    /// to set one.
    /// </summary>
    [Journey("Results")]
    private static void Holds_out_for_a_record(Driver game)
    {
        ServedMatch.LogIn(game);
        var match = new ServedMatch(game, GameMode.GM_ZOREVURO_COOP, seconds: 3);
        match.WaitForStart();
        game.Until(static () => DataManager.Match.CustomData.State == MatchData.EStageID.kGameResult, atMost: 90);
        // Making the score equal to the highest record marks this match as the one that set it;
        // the added reward of 50 is what the bonus line announces.
        var mine = DataManager.Match.ServerData.MatchResult.Value.results[0];
        (mine.mode_score, mine.highest_record) = (60, 60);
        mine.record_reward.Add(new() { money_type = (ShopPriceType)1, money_value = 50 });
        game.See("SPOUT:WORD_BEST_RECORD_BONUS", atMost: 30);
        game.Run(1);
        game.Shot("bonus");
        game.Key(Key.Return);
        game.Until(() => game.IsShown("Okay"), atMost: 30);
        game.Run(1);
        game.See("120");
        game.See("RESULT:WORD_COINS_TODAY");
        game.Shot("coop");
        game.Check(!game.IsShown("RESULT:WORD_WINS"), "no bar counts wins where nobody can win");
        ServedMatch.ReturnToLobby(game);
    }

    /// <summary>
    /// Works through every action on a team mate in the detail table, including a refused follow
    /// and a report without a reason, and then checks on the server that each has arrived once.
    /// </summary>
    [Journey("Results")]
    private static void Likes_follows_and_reports_a_team_mate(Driver game)
    {
        var ann = PlayWithAnn(game, 2001);
        game.See(UISlotType.kScoreResult_Team);
        const string Line = "Haha, good game! Once more? I have been practising all day, and it shows";
        ann.Send(new CSChatMessage { chat_type = ChatType.CT_GAMEROOM, chat_msg = new() { msg = Line } });
        game.See("Haha, good game!");
        game.See("WARDROBE:EMOJI_LAUGH");
        game.Run(0.4f);
        game.Shot("chat");
        game.Click("Okay");
        game.Click("Detail");
        // Found by name, as the order of the rows isn't known beforehand. The index is used again
        // after the popup has been reopened, so the rows must keep their order.
        var row = FindAnn();
        game.Row(row).Click("Like");
        // The first request is refused by Ann's settings. The button has to stay usable after
        // that, so the same click can succeed once she allows it.
        LetFollow(false);
        game.Row(row).Click("Follow");
        game.See("EC_FRIEND_REFUSE_REQUEST");
        LetFollow(true);
        game.Row(row).Click("Follow");
        game.Until(() => DataManager.Friend.IsGameFriend(ann.OpenId));
        // Stops following Ann, as her card would.
        KivGameServerManager.Instance.SendCSUnFollow(new CSUnFollowUser { open_id = ann.OpenId });
        game.Row(row).Click("Follow");
        game.Until(() => DataManager.Friend.IsGameFriend(ann.OpenId));
        game.Row(row).Click("Report");
        // The first submission has no text and must be turned down; Return closes that message so
        // that the reason can be typed.
        game.Click("Submit");
        game.See("REPORT:MSG_FAIL_WRITE_REASON");
        game.Key(Key.Return);
        game.Type("ReportAbuse/Editor", "Stood still");
        game.Shot("report");
        game.Click("Submit");
        game.See("REPORT:MSG_REPORT_SUCCESSFUL");
        game.Run(1.5f);
        // Closing and reopening builds the table again, so the check that follows sees what the
        // game remembers and not just the state of buttons already pressed.
        game.Click("DetailPopup/Close");
        game.Click("Detail");
        game.Run(0.4f);
        game.Shot("used");
        var used = Rows()[row];
        // Covers each kind of action by going through the enum, so a new kind would be checked
        // here, too.
        game.Check(Enum.GetValues<ESentHistoryType>().All(type => !used.Social.IsOpen(used.Slot, type)), "each works once");
        game.Key(Key.Escape);
        ann.Send(new CSQuitMatch());
        game.Until(static () => DataManager.Match.CustomData.RoomLeftPlayers.Value.Count == 1);
        // Reads Ann's account on the server: one praise and one complaint, so neither the repeated
        // clicks nor the reopened table has sent anything twice.
        game.Server.Server.Run(call => game.Equal((1, 1),
            (call.Find(ann.OpenId)!.Get<MatchRecords>().Honors[MatchRecords.PraiseHonor], call.Find(ann.OpenId)!.Get<Complaints>().Entries.Count)));

        // Changes the setting on Ann's account directly on the server, so the user's client isn't
        // told and finds out only by asking.
        void LetFollow(bool isAllowed) => game.Server.Server.Run(call => call.Find(ann.OpenId)!.Get<Settings>().CanFriend = isAllowed);

        static int FindAnn() => Rows().FindIndex(static row => row.Slot.Nickname == "Ann");

        // Reads the rows from the popup at each call. The detail popup has to be open, as its list
        // is taken to be there.
        static List<GameResultDetailScrollItemData> Rows() =>
            [.. KivUIs.Instance.GetProxyBySlotType<ProxyData_ScoringModeResultDetailPopup>(UISlotType.kScoreResult_DetailPopup)!.GameResults.Value!
                .Cast<GameResultDetailScrollItemData>()];
    }

    /// <summary>
    /// Acts an emotion, then likes Ann from the buttons at her stand after she has left the match.
    /// The like must still reach her account.
    /// </summary>
    [Journey("Results")]
    private static void Greets_a_team_mate_at_their_stand(Driver game)
    {
        var ann = PlayWithAnn(game, 2001);
        game.See(UISlotType.kScoreResult_Team);
        game.Click("Macros");
        game.Row(1, "Emotions").Click();
        game.See("WARDROBE:EMOJI_LAUGH");
        game.Click("Requests");
        ann.Send(new CSQuitMatch());
        // Ann's leaving has to reach the client before the like is clicked, or the case of an
        // absent team mate wouldn't be tested.
        game.Until(static () => DataManager.Match.CustomData.RoomLeftPlayers.Value.Count == 1);
        game.Run(0.3f);
        game.Shot("stand");
        game.Click("Like");
        game.Click("ChatLog");
        game.Check(!game.IsShown("Like"), "a click elsewhere puts the buttons away");
        game.See(I18N.Format("RESULT:MSG_USER_OUT", "Ann"));
        game.Equal(1, LikesOf(game, ann));
    }

    /// <summary>
    /// Uses the page for pairs, which offers phrases but no emotions, and likes the partner from
    /// there.
    /// </summary>
    [Journey("Results")]
    private static void Likes_their_partner_of_a_match_in_pairs(Driver game)
    {
        var ann = PlayWithAnn(game, 2102);
        game.See("Ann");
        game.See("1/5");
        game.Run(1.5f);
        ann.Send(new CSChatMessage { chat_type = ChatType.CT_GAMEROOM, chat_msg = new() { msg = "Good game!" } });
        // Looks inside the chat lines themselves, so the same words elsewhere on the page wouldn't
        // count.
        game.Until(() => game.Find("Lines").Shows("Good game!"));
        game.Shot("pairs");
        game.Click("Macros");
        game.Check(game.IsShown("Phrases") && !game.IsShown("Emotions"), "nobody acts emotions on this page");
        game.Run(0.3f);
        game.Shot("phrases");
        game.Key(Key.Escape);
        game.Click("Requests");
        game.Click("Like");
        game.Run(0.5f);
        game.Equal(1, LikesOf(game, ann));
    }

    /// <summary>
    /// Shows panels as a spectator sees them, from invented results. The guide result stage serves
    /// as the host, as it can be opened without a match.
    /// </summary>
    [Journey("Results")]
    private static void Watches_the_panels_of_small_modes(Driver game)
    {
        ServedMatch.LogIn(game);
        UISceneManager.MoveNext(StageEnum.kGuideResult);
        game.UntilStage(StageEnum.kGuideResult);
        foreach (var (mode, count) in ((int, int)[])[(301, 4), (404, 2), (603, 12), (701, 2)])
        {
            var played = Invent((GameMode)mode, count).ToMatch();
            // With an index of -1 no player in the result is the user, so the headline can't speak
            // of their win or loss.
            played.Room.PlayerIndex = -1;
            // Holds three honours of one kind and one of another. The panel must reduce them to
            // the best of each: of 201, 202 and 203 just 203 remains, next to 301.
            played.Result.results[0].achieve_honors.AddRange([201, 202, 203, 301]);
            var stage = GameStageContainer.Instance.CurrentStageComponent!;
            var panel = PanelImplResult.Create(new FinishedMatch(played.Room, played.Result), stage)!;
            // The presentation runs as a routine beside the journey and waits for the click on
            // Okay. It has to be done before the panel is unloaded, as it still uses the panel
            // until then.
            var shown = stage.StartRoutine(panel.Present());
            game.See(mode == 603 ? "RESULT:WORD_WINNER" : "RESULT:WORD_WATCHED");
            game.Run(0.6f);
            game.Shot($"watched-{mode}");
            if (mode == 301)
            {
                var icons = KivUIs.Instance.FindProxyBySlotType<ProxyData_Result>(UISlotType.kScoreResult_Main)!.TeamSets
                    .SelectMany(static team => team.ResultSets).SelectMany(static player => player.HonorIcons).Where(static icon => icon.Active);
                Sprite?[] best = [JOVResources.Load<Sprite>("UI/Ingame/honor/203"), JOVResources.Load<Sprite>("UI/Ingame/honor/301")];
                game.Check(icons.Select(static icon => icon.Sprite.Value).SequenceEqual(best), "the best honour of each kind is shown");
            }
            game.Click("Okay");
            game.Until(() => shown.IsDone);
            panel.Unload();
        }
    }

    /// <summary>
    /// Feeds invented results to the stage that closes a tutorial, once for teams of four and once
    /// for teams of two. Only the larger one has a report page to look at.
    /// </summary>
    [Journey("Results")]
    private static void Sees_the_result_of_a_tutorial(Driver game)
    {
        ServedMatch.LogIn(game);
        foreach (var (mode, count) in ((GameMode, int)[])[(GameMode.GM_SCORING_TEAM, 8), (GameMode.GM_STANDARD_LADDER, 4)])
        {
            UISceneManager.MoveNext(StageEnum.kGuideResult);
            game.UntilStage(StageEnum.kGuideResult);
            var stage = (GameStageGuideResult)GameStageContainer.Instance.CurrentStageComponent!;
            var pages = stage.ApplyMatchResult(Invent(mode, count));
            game.Click("OnConfirm");
            game.Run(1);
            game.Shot($"tutorial-{count}");
            if (count == 8)
            {
                game.Click("Okay");
                game.See("RESULT:WORD_TRAPS");
                game.Run(1);
                game.Shot("tutorial-report");
            }
            // The number of pages differs between the modes, so this clicks on until the routine
            // ends, with a short run between clicks to let the next page appear.
            while (!pages.IsDone)
            {
                game.Click("Okay");
                game.Run(0.1f);
            }
            // Goes back to the lobby so that the next round enters the stage afresh.
            UISceneManager.Rewind(StageEnum.kLobby);
            game.UntilStage(StageEnum.kLobby);
        }
    }

    /// <summary>Plays a ranked match in the same team as Ann, up to the panel with its result.</summary>
    internal static ProtocolClient PlayWithAnn(Driver game, int mode, Action<Account>? build = null)
    {
        ServedMatch.LogIn(game, build);
        var ann = game.Server.AddPlayer("Ann");
        // Ann's connection handles its messages only when updated, so it is tied to the steps of
        // the game; otherwise she would stay silent while the journey waits.
        game.Stepping += ann.Update;
        _ = new ServedMatch(game, (GameMode)mode, seconds: 3, friend: ann);
        // Ann has to be connected to the match server before she reports her loading, as the
        // message is meant for the match.
        game.Until(() => ann.Flavor == "pvp");
        ann.Send(new CSMatchLoadingComplete { progress = 100 });
        game.UntilStage(StageEnum.kGameScoreResult, atMost: 90);
        ServedMatch.ShowLastPage(game);
        return ann;
    }

    /// <summary>
    /// Asks the server, not the client. A player who has never been praised has no entry and counts
    /// as 0.
    /// </summary>
    private static int LikesOf(Driver game, ProtocolClient player) =>
        game.Server.Server.Run(call => call.Find(player.OpenId)!.Get<MatchRecords>().Honors.GetValueOrDefault(MatchRecords.PraiseHonor));

    /// <summary>
    /// Makes up a result in which the first half of the players beats the second. The count should
    /// be even, so that both teams are the same size.
    /// </summary>
    private static MatchResultData Invent(GameMode mode, int count)
    {
        var record = new MatchResultData { GameMode = mode, ResultCategory = MatchResultCategory.MRC_WIN_SWEEP };
        // Whole-number division splits the teams: with 4 players, 0 * 2 / 4 and 1 * 2 / 4 give
        // team 0, while 2 and 3 give team 1. The winners get two pops and two points each, the
        // others none.
        record.PlayerInfos.AddRange(Enumerable.Range(0, count).Select(uid => new MatchResultData.PlayerInfo
        {
            UID = uid, CharacterID = uid + 1, Nickname = $"Pal {uid}", PlatformID = $"pal{uid}", Team = uid * 2 / count, Level = 1,
            Kills = uid < count / 2 ? 2u : 0, ModeScore = uid < count / 2 ? 2 : 0, ResultType = uid < count / 2 ? MatchResultType.MRT_WIN
                : MatchResultType.MRT_LOSE,
        }));
        // The user is player 0 and thus on the winning side. They rise from level 1 to 2, so the
        // result also has progress to show.
        var me = record.MyPlayerInfo = record.PlayerInfos[0];
        (me.PrevLevel, me.CurrentLevel, me.CurExp) = (1, 2, 50);
        return record;
    }
}
