/*
 * Checks the presentation of a match from the countdown to the result: the start show, the HUD
 * parts for players and replays, smoke, scores and closing sounds. Most tests drive a ShownMatch,
 * run it for a set time and read its HUD model, its view or the shared SoundClipController.
 * Setting End on it stops the simulation, so what changes afterwards is the work of the
 * presentation alone. Options with a null Pad stand for a replay. One test runs a LocalMatch
 * through LocalMatchSource instead, to see the winner decided by the simulation.
 */
using Kiv.Client.Match;
using Kiv.Client.Util;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Tables.Guides;
using Kiv.Tables.Match;
using Xunit;

namespace Kiv.Client.Tests.Hud;

public class PresentationTests
{
    /// <summary>
    /// A win by 25 to 7, shared by several tests. The test of the rolling digits depends on the 25.
    /// </summary>
    private static readonly ResultUIRequestEventData Won = new(IsObserverMode: false, EGameResultType.kWin)
    {
        TeamScores = new Dictionary<uint, int> { [1] = 25, [0] = 7 },
    };

    /// <summary>
    /// A countdown too short for all the numbers drops the early ones: 1.5 seconds leave room for
    /// Count_1 alone.
    /// </summary>
    [Theory]
    [InlineData(5, "Count_3 Count_2 Count_1 ShowMeshes Game_Start End")]
    [InlineData(1.5f, "Count_1 ShowMeshes Game_Start End")]
    public void The_start_show_fits_the_time_that_is_left(float seconds, string steps)
    {
        using var match = new ShownMatch(countdown: seconds);
        var seen = new List<string>();
        match.Shown.StartShow.OnStep += seen.Add;
        // The constructor has already run 0.1 s, so this stops 0.1 s before the start, and the
        // next 0.2 s end 0.1 s after it.
        match.Run(seconds - 0.2f);
        Assert.False(match.Core.HasStarted || match.Shown.IsActivated || match.Shown.View.Players.ShowsSigns);
        match.Run(0.2f);
        Assert.True(match.Core.HasStarted && match.Shown.IsActivated && match.Shown.View.Players.ShowsSigns);
        match.Run(1);
        // The step that shows the characters is left out of the comparison, which is about the
        // counting and the start.
        Assert.Equal(steps, string.Join(' ', seen.Where(static step => step != GameViewServant.EM_SHOWCHARACTERS)));
    }

    [Fact]
    public void A_replay_has_no_pad_and_only_the_parts_meant_for_it()
    {
        using var match = new ShownMatch(options: new() { Pad = null });
        Assert.True(match.Shown.Hud.Has(EGameUISystemType.kRevivalScoreboard));
        Assert.False(match.Shown.Hud.Has(EGameUISystemType.kChangedSkillTooltip) || match.IsShown("Space"));
        var bar = match.Info.ReplayControlHolder.Open<ProxyData_ReplayControl>();
        // Both flags are needed on the model before the button is clicked, as the test plays the
        // part of the replay's owner here.
        bar.ReplayGroupActive.Value = bar.ReplayPauseButtonActive.Value = true;
        var isPaused = false;
        bar.ReplayPauseButton.Value = () => isPaused = true;
        match.Run();
        match.Click("ReplayPause");
        match.Until(() => isPaused, atMost: 1);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_game_of_tag_begins_with_the_hunters_scene_but_its_replay_with_the_light(bool plays)
    {
        // The countdown of 3 seconds keeps the start show running while its model is read.
        using var match = new ShownMatch("--mode 2302", new() { Pad = plays ? new() : null }, countdown: 3);
        Assert.Equal(!plays, match.Info.StartShowHolder.GetProxyData<ProxyData_StartShow>()!.LightShown);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Smoke_covers_the_view_only_while_the_user_plays(bool plays)
    {
        using var match = new ShownMatch(options: new() { Pad = plays ? new() : null });
        match.Core.PushViewTask(new PlayerViewSmokeShowTask(match.Core.MyPlayer!.UID, match.Core.CurrentTimestamp));
        match.Run(1);
        // The fog gives a far point as visible in a replay and as hidden for the playing user.
        Assert.Equal(!plays, match.Picture.Fog.Shows(new(-50, -50)));
        match.End = new MatchEnd(Won);
        match.See("RESULT:WORD_WIN");
        // The result lifts the smoke for the player too. The simulation stands still by now, so
        // the task cannot simply have run out.
        Assert.True(match.Picture.Fog.Shows(new(-50, -50)));
    }

    [Fact]
    public void Rows_that_name_nothing_are_skipped_and_a_faulty_one_is_logged()
    {
        // Row 99999 does not exist and is skipped, while row 110 is named twice and makes two
        // systems.
        using var match = new ShownMatch(options: new() { HudRows = [99999, 110, 110] });
        Assert.Equal(2, match.Shown.Hud.Systems.Count);
        // The error must be announced before Create logs it. A row without its integers then gives
        // null and no exception.
        match.ExpectError("[ScoringResultUISystem] Param error - Integers");
        Assert.Null(GameUISystem.Create(new() { UIType = (int)EGameUISystemType.kScoringResult }, match.Shown.Hud.Token));
    }

    [Fact]
    public void A_script_makes_its_own_board_and_throws_a_point_at_it()
    {
        using var match = new ShownMatch(options: new() { HudRows = [], Explains = false });
        // The copied token changes the colours for this board alone. The second colour, 12,
        // belongs to side 1, which is not the user's own.
        var board = match.Shown.Hud.Add<RevivalScoreBoardUISystem>(match.Shown.Hud.Token with { SideColors = (3, 12) });
        var model = match.Info.ScoreboardHolder.GetProxyData<ProxyData_ScoreBoard>()!;
        Assert.Same(Pictures.ScorePanel(12, isOwn: false), model.Sides[1].Panel.Value);
        // The score is set by the landing callback, so it is still 0 right after the throw and
        // becomes 1 once the flight is over.
        board.ThrowRebirthScore(match.Core.Players[0].Position, isLeft: true, landed: () => board.SetScoresForcibly([1, 0]));
        Assert.Equal(0, board.LeftScore);
        match.Run(1);
        Assert.Equal(("1", true), (model.Sides[0].Score.Value, model.Sides[0].Winning.Value));
    }

    [Fact]
    public void The_end_waits_for_the_part_that_shows_the_result_while_its_digits_roll()
    {
        using var match = new ShownMatch();
        var score = match.Info.ScoringResultUIHolder.GetProxyData<ProxyData_ScoringResultUI>()!.Sides[0].ScoreText;
        var shown = new List<string?>();
        match.End = new MatchEnd(Won);
        for (var frame = 0; frame < 230; frame++)
        {
            match.Run();
            shown.Add(score.Value);
        }
        // Both digits roll together through 11 to 22, where the tens stop, and the units go on to
        // 5. Distinct removes the frames in which the text stayed the same.
        Assert.Equal(["11", "22", "23", "24", "25"], shown.Distinct());
        // The final number is already reached, but the presentation must not finish until the
        // result part is done, which takes up to 0.4 s more.
        Assert.False(match.IsFinished);
        match.Run(0.4f);
        Assert.True(match.IsFinished);
    }

    /// <summary>
    /// The result is a loss in every row, so the differences come from the mode and the two flags.
    /// An observer reads that the game is over, and hears the losing sound if IsWatching is set,
    /// otherwise the winning one. The last two rows play the same match and look for two texts of
    /// one screen.
    /// </summary>
    [Theory]
    [InlineData("--mode 2001", false, false, "RESULT:WORD_LOSE", "result_lose")]
    [InlineData("--mode 2001", true, false, "RESULT:WORD_OVER", "result_win")]
    [InlineData("--mode 2001", true, true, "RESULT:WORD_OVER", "result_lose")]
    [InlineData("--mode 2205", true, true, "RESULT:WORD_OVER", "result_lose")]
    [InlineData("--mode 302", false, false, "RESULT:WORD_LOSE", "result_lose")]
    [InlineData("--mode 2302", false, false, "RESULT:WORD_HUNTERS_WIN", "result_lose")]
    [InlineData("--mode 2302", false, false, "RESULT:MSG_TAG_CAUGHT", "result_lose")]
    public void Each_kind_of_result_tells_who_is_watching(string launch, bool isObserver, bool isWatching, string headline, string sound)
    {
        using var match = new ShownMatch(launch);
        match.End = new MatchEnd(new(isObserver, EGameResultType.kLose) { IsWatching = isWatching, ZombieResult = EWinningTeam.kZombie });
        match.See(headline);
        Assert.True(SoundClipController.Instance.IsPlaying(sound));
        match.Until(() => match.IsFinished, atMost: 6);
    }

    [Theory]
    [InlineData(true, EWinningTeam.kZombie)]
    [InlineData(false, EWinningTeam.kHuman)]
    public void A_local_game_of_tag_tells_which_side_has_won(bool isCaught, EWinningTeam winners)
    {
        // Building this runs the driver's Prepare before the separate LocalMatch is made.
        using var shown = new ShownMatch();
        var plan = MatchPlan.Default.With(["--mode", "2302"]);
        var match = new LocalMatch(new LocalMatchSettings
        {
            Mode = plan.Mode, MapID = plan.Map, Duration = 15,
            Players = [.. plan.Players.Take(2).Select(static (player, i) => (player with { AILevel = 0 }).ToMatchPlayer(i == 0))],
        });
        var source = new LocalMatchSource(match);
        source.Start();
        // The limit of 1000 ticks of 0.05 s is 50 s, ample for a match of 15 s. If no end came,
        // the null result would fail the assertion.
        for (var tick = 0; tick < 1000 && source.End == null; tick++)
        {
            source.Update(0.05f);
            var players = match.Core.Players;
            // Tick 200 is about 10 s in, when a hunter has been chosen and time is not yet up.
            // Single demands exactly one hunter. Without this touch the time runs out and the
            // humans win.
            if (isCaught && tick == 200)
            {
                var hunter = players.Single(static player => player.HasZombiePolymorphBuff);
                match.Core.Events.SendEvent(new ReqTouchPlayerEventData(hunter, players.Single(player => player != hunter), IsByBody: true, 0));
            }
        }
        Assert.Equal(winners, source.End?.Result.ZombieResult);
    }

    [Fact]
    public void The_first_hunter_waits_during_a_pause()
    {
        using var match = new ShownMatch("--mode 2302", countdown: 3);
        match.Run(0.7f);
        // Three seconds would carry the show past the bite if the pause did not hold it. Leaving
        // the block lets the clock go on.
        using (match.Host.Clock.Pause())
            match.Run(3);
        Assert.False(SoundClipController.Instance.IsPlaying("zombie_bite"));
        // With 0.8 s gone before the pause, the bite must come by about 2 s of unpaused time.
        match.Until(() => SoundClipController.Instance.IsPlaying("zombie_bite"), atMost: 1.2f);
    }

    [Fact]
    public void The_ticking_and_the_trap_are_over_when_the_result_comes()
    {
        // Eight seconds are short enough for the ticking of the last seconds to sound from the
        // beginning.
        using var match = new ShownMatch("--seconds 8");
        var sounds = SoundClipController.Instance;
        match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(match.Core.MyPlayer!);
        match.Run(0.2f);
        Assert.True(match.Info.InBubbleUIActive && sounds.IsPlaying("game_almost_end"));
        match.End = new MatchEnd(Won);
        match.Run(1);
        Assert.False(match.Info.InBubbleUIActive || match.Info.HintActive || sounds.IsPlaying("game_almost_end"));
    }
}
