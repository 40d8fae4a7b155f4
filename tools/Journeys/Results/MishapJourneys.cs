/*
 * Drives the game client through matches whose result screens have to cope with bad news: a lost
 * tier, a failed upload, an early exit, a cut line, a kick from a room, broken data. A journey
 * logs in, builds a ServedMatch and waits for its start, disturbs it, then waits for the result
 * stage and reads the page through the Driver. That order matters, because the later steps act on
 * the match on screen. Journeys that loop over modes go back to the lobby before the next match,
 * and the custom room journeys share one helper that returns the room owner's connection.
 */
using Kiv.Client.Models;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Engine.Input;
using Kiv.Journeys.Online;
using Kiv.Journeys.Rooms;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables;

namespace Kiv.Journeys.Results;

/// <summary>Shows results with bad news, and results in which something goes wrong.</summary>
internal static class MishapJourneys
{
    /// <summary>
    /// The user is player 0, so popping player 1 by player 2 costs their own side a life. With
    /// three seconds on the clock the match then ends as a loss, which shows the new tier first and
    /// the score page after it.
    /// </summary>
    [Journey("Results")]
    private static void Loses_a_tier_and_saves_the_replay_at_the_second_try(Driver game)
    {
        // Puts itself into the game's HTTP chain when constructed and starts out down, so the
        // first attempt to save meets a failed upload.
        var web = new FailingUploads(game);
        // One loss must be enough to drop the tier, so 1305 has to stay close above the bound to
        // the tier named below.
        ServedMatch.LogIn(game, static account => account.AtLevel(6).Rated(RankingMode.RM_LADDER_REVIVAL, 1305));
        var match = new ServedMatch(game, GameMode.GM_21_STANDARD_2V2, seconds: 3);
        match.WaitForStart();
        match.Pop(1, killer: 2);
        game.Until(() => game.IsShown("ButtonOK"), atMost: 90);
        game.See("LADDER:NAME_BRONZE_1");
        game.Shot("demoted");
        game.Click("ButtonOK");
        ServedMatch.ShowLastPage(game);
        game.See("COMMON:WORD_LOSE");
        game.Key(Key.Escape);
        game.Click("SaveReplay");
        game.See("COMMON:WORD_UPLOAD_FAIL");
        // Only the uploads recover here; the page stays open, so the second click shows that a
        // failure doesn't use up the button.
        web.IsDown = false;
        game.Click("SaveReplay");
        game.See("REPLAY:MSG_SAVE_REPLAY_CONFIRM");
        // Two clicks must leave one entry: the failed attempt may not have been recorded on the
        // account.
        game.Equal(1, game.WithAccount(static account => account.Get<SavedReplays>().Entries.Count));
    }

    [Journey("Results")]
    private static void Is_popped_in_a_survival_match(Driver game)
    {
        ServedMatch.LogIn(game);
        var match = new ServedMatch(game, GameMode.GM_SURVIVAL_INDIV, seconds: 4);
        match.WaitForStart();
        // Gives the player just over a second to survive. The check below wants at least 1 and
        // less than the match's 4 seconds, so a time counted up to the end of the match would fail
        // it.
        game.Run(1.2f);
        match.Pop(0, killer: 1);
        game.UntilStage(StageEnum.kGameScoreResult, atMost: 90);
        ServedMatch.ShowLastPage(game);
        game.Run(1);
        game.See("COMMON:WORD_LOSE");
        game.Shot("survival-lost");
        var seconds = game.WithAccount(static account => account.Get<MatchRecords>().Statistics[0].survival_time);
        game.Check(seconds is >= 1 and < 4, "the player's time ended when they were popped");
        game.Click("Okay");
        game.Check(game.IsShown(UISlotType.kScoreResult_Survival_Main), "the page stays until the lobby opens, so the screen isn't black");
        game.UntilStage(StageEnum.kLobby);
    }

    [Journey("Results")]
    private static void Leaves_early_and_sees_that_the_match_was_not_finished(Driver game)
    {
        ServedMatch.LogIn(game);
        // Each mode is paired with the panel it must open, as a team mode and a small mode use
        // different ones.
        foreach (var (mode, panel) in ((int, UISlotType)[])[(2001, UISlotType.kScoreResult_Team), (104, UISlotType.kScoreResult_Main)])
        {
            // Sixty seconds are far more than the journey needs to leave and see the result within
            // 20, so the match can't have ended by itself.
            new ServedMatch(game, (GameMode)mode, seconds: 60).WaitForStart();
            game.Run(1);
            ServedMatch.Shown!.Leave();
            game.UntilStage(StageEnum.kGameScoreResult, atMost: 20);
            ServedMatch.ShowLastPage(game);
            game.See(panel);
            game.Run(1);
            game.Shot($"left-{mode}");
            game.See("COMMON:WORD_QUIT");
            game.See("RESULT:WORD_NOT_FINISHED");
            game.Check(!game.IsShown("COMMON:WORD_LOSE") && !game.IsShown("COMMON:WORD_WIN"), "nobody has won or lost yet");
            // The team panel has a report page behind its button; the other mode shows all that is
            // checked on one page.
            if (mode == 2001)
            {
                game.Click("OkayButton");
                game.See("RESULT:WORD_POPS");
                game.Shot("left-report");
                game.Check(!game.IsShown("#1"), "the player has no place yet");
                game.Click("Profile");
                game.See(UISlotType.kGlobal_UserInfoMiniPopup);
                game.Run(0.5f);
                game.Shot("own card");
                game.Check(!game.IsShown("UserInfoMiniPopup/Block"), "nobody blocks themselves");
                game.Click("UserInfoMiniPopup/Close");
            }
            ServedMatch.ReturnToLobby(game);
        }
    }

    [Journey("Results")]
    private static void Reads_why_a_match_pays_nothing_after_a_long_cut(Driver game)
    {
        ServedMatch.LogIn(game);
        foreach (var mode in (int[])[2001, 104])
        {
            new ServedMatch(game, (GameMode)mode, seconds: 40).WaitForStart();
            // The line is cut for 25 of the 40 seconds and returns while the match still runs, so
            // the player gets the result online but has been away for most of it.
            game.Line.IsDown = true;
            game.Run(25);
            game.Line.IsDown = false;
            game.UntilStage(StageEnum.kGameScoreResult, atMost: 40);
            ServedMatch.ShowLastPage(game);
            if (mode == 2001)
                game.Click("OkayButton");
            game.Run(1);
            game.Shot($"away-{mode}");
            game.See("RESULT:MSG_AWAY_NO_REWARDS");
            // The account is kept between the two modes, so a zero after the second match covers
            // both.
            game.Equal(0, game.WithAccount(static account => account.Inventory.Count(EMoneyType.kExp)));
            ServedMatch.ReturnToLobby(game);
        }
    }

    [Journey("Results")]
    private static void Leaves_their_partner_and_sets_no_record(Driver game)
    {
        ServedMatch.LogIn(game);
        new ServedMatch(game, GameMode.GM_ZOREVURO_COOP, seconds: 60).WaitForStart();
        // The player leaves after 5 of 60 seconds; whatever time they have by then must not be
        // announced as a new best.
        game.Run(5);
        ServedMatch.Shown!.Leave();
        game.See("COMMON:WORD_QUIT", atMost: 20);
        game.Run(1);
        game.Shot("left-partner");
        game.Check(!game.IsShown("RESULT:WORD_NEW_BEST"), "the time of a player who has left doesn't count");
    }

    [Journey("Results")]
    private static void Leaves_a_match_for_single_players_and_gets_no_place(Driver game)
    {
        ServedMatch.LogIn(game);
        foreach (var mode in (int[])[2302, 2203, 2101, 601])
        {
            new ServedMatch(game, (GameMode)mode, seconds: 60).WaitForStart();
            game.Run(1);
            ServedMatch.Shown!.Leave();
            game.UntilStage(StageEnum.kGameScoreResult, atMost: 20);
            ServedMatch.ShowLastPage(game);
            game.See("COMMON:WORD_QUIT");
            game.See("COMMON:WORD_REWARD");
            game.Run(1);
            game.Shot($"left-alone-report-{mode}");
            game.Check(!game.IsShown("RANKING:WORD_PLACE"), "a player who left early has no place");
            ServedMatch.ReturnToLobby(game);
        }
    }

    [Journey("Results")]
    private static void Is_sent_out_of_a_custom_room_at_its_result(Driver game)
    {
        // Ann removes the user while they still look at the result. The news can only be checked
        // after the result has been passed, as the lobby is where it appears.
        PlayInARoomToWhichItsOwnerReturns(game).Succeed<SCMatchKickUser>(new CSMatchKickUser { slot = Visit.MyRoom.PlayerIndex });
        ServedMatch.PassResult(game);
        game.UntilStage(StageEnum.kLobby);
        game.See("CUSTOMMATCH:MSG_KICKOUT");
    }

    [Journey("Results")]
    private static void Returns_to_a_custom_room_that_plays_another_mode_by_now(Driver game)
    {
        // The owner changes the mode while the user is still at the result, so the room they come
        // back to must show the new configuration, not the one they played.
        PlayInARoomToWhichItsOwnerReturns(game).Succeed<SCMatchUpdateConfig>(new CSMatchUpdateConfig { game_mode = GameMode.GM_FLAG_CUSTOM });
        ServedMatch.PassResult(game);
        game.UntilStage(StageEnum.kCustomMatchingRoom);
        game.Run(1);
        game.Shot("another mode");
        game.Equal(GameMode.GM_FLAG_CUSTOM, Visit.MyRoom.Config!.Mode);
    }

    [Journey("Results")]
    private static void Gets_to_the_lobby_from_a_result_that_cannot_be_shown(Driver game)
    {
        ServedMatch.LogIn(game);
        var match = new ServedMatch(game, GameMode.GM_21_STANDARD_2V2, seconds: 3);
        match.WaitForStart();
        // Swaps the kept match data for a container with a mode but no players, so building the
        // result page fails on an empty sequence.
        DataManager.Match.CustomData.BackUpData.Value = new MatchDataContainer { Mode = GameMode.GM_21_STANDARD_2V2 };
        // Must come before the result stage opens, since the error is raised there. The text is
        // the common start of the messages LINQ gives for a missing element.
        game.ExpectError("Sequence contains no");
        game.UntilStage(StageEnum.kGameScoreResult, atMost: 90);
        game.UntilStage(StageEnum.kLobby, atMost: 90);
    }

    /// <summary>
    /// Brings the user into Ann's room, plays a match there and stops at the result stage, with Ann
    /// already back in the room. The caller gets her connection and can act as the owner while the
    /// user is still at the result.
    /// </summary>
    private static ProtocolClient PlayInARoomToWhichItsOwnerReturns(Driver game)
    {
        ServedMatch.LogIn(game, static account => account.AtLevel(20));
        var ann = CustomRoomJourneys.AddOwner(game);
        ann.Succeed<SCMatchInvite>(new CSMatchInvite { invitee_id = DataManager.User.ServerData.LoginID });
        game.Click("InvitePartyPopup/Accept");
        game.Click("Button_Ready");
        // Waits until the click on ready has taken effect, as Ann starts the match next.
        game.See("ROOM:WORD_NOT_READY");
        ann.Ask<SCMatchStart>(new CSMatchStart());
        game.UntilStage(StageEnum.kGamePlay);
        // Ann is a bare connection without a game behind it, so the journey sends what a loading
        // client would.
        ann.Succeed<SCMatchInitData>(new CSMatchInitData());
        ann.Send(new CSMatchLoadingComplete { progress = 100 });
        ann.Send(new CSMatchChangeUserController());
        game.UntilStage(StageEnum.kGameScoreResult, atMost: 300);
        ann.Succeed<SCStayInMatch>(new CSStayInMatch());
        return ann;
    }

    private sealed class FailingUploads : DelegatingHandler
    {
        /// <summary>
        /// The base constructor runs first and takes the current handler as the inner one; only
        /// then does this handler replace it. Other requests still reach the old handler.
        /// </summary>
        public FailingUploads(Driver game) : base(game.Http) => game.Http = this;

        public bool IsDown { get; set; } = true;

        /// <summary>
        /// Answers 503 to PUT requests while down and passes the rest on, so logging in and playing
        /// work throughout.
        /// </summary>
        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken) =>
            IsDown && request.Method == HttpMethod.Put
                ? Task.FromResult(new HttpResponseMessage(System.Net.HttpStatusCode.ServiceUnavailable)) : base.SendAsync(request, cancellationToken);
    }
}
