/*
 * Plays short matches in a ShownMatch and asserts what the interface shows, marks or sounds. A
 * test sends events to the match, changes its core directly or pushes server messages through the
 * three subjects; it then lets time pass with Run, Until or See and reads the proxy data, the
 * picture or the systems of the HUD. Server messages reach only a match that was created with
 * Server, and only after its creation. Times given to Run are in seconds, while the timestamps of
 * the core are in milliseconds.
 */
using Kiv.Client.Match;
using Kiv.Client.Util;
using Kiv.Common;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Kiv.Protocol;
using Kiv.Simulation.Board;
using Kiv.Simulation.Buffs;
using Kiv.Simulation.Events;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Simulation.Skills;
using Kiv.Simulation.World;
using Kiv.Tables;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;
using R3;
using Xunit;

namespace Kiv.Client.Tests.Hud;

public class HudSystemTests
{
    /// <summary>
    /// A Subject hands a message only to those who are subscribed at that moment and keeps none for
    /// later. So a test must create its match before it calls OnNext. xUnit creates a new instance
    /// for each test case, so no case hears the messages of another.
    /// </summary>
    private readonly Subject<SCMatchWinningEstimate> _estimates = new();
    private readonly Subject<SCMatchAchieveHonor> _honors = new();
    private readonly Subject<SCQuitMatch> _quits = new();

    /// <summary>
    /// Each read creates a new object, but around the same three subjects, so a match that was
    /// given an earlier one still hears what the test pushes.
    /// </summary>
    private MatchPushes Server => new(_estimates, _honors, _quits);

    [Fact]
    public void Fever_and_the_countdown_to_a_win_stand_side_by_side()
    {
        using var match = new ShownMatch(options: new() { Server = Server });
        // The win is estimated 2.6 seconds ahead. The label must then say 2, since a started
        // second isn't counted in full.
        _estimates.OnNext(new() { type = WinningNoticeType.WNT_WINNING, winning_team = 0, winning_estimate_ts = match.Core.CurrentTimestamp + 2600 });
        match.Send(new FeverModeOnEventData(EFeverModeReason.kPlayerKills));
        var called = match.Info.CalledGameUIHolder.GetProxyData<ProxyData_CalledGameUI>()!;
        Assert.Equal((true, "2", true), (match.Info.CalledGameActive.Value, called.CountdownLabel.Value, match.Info.FeverBannerActive.Value));
        Assert.False(match.Info.FeverTimeWarningEffectActive.Value, "the clock warns of time only");
        // After 3.5 seconds the estimated time has passed. The label must stop at 0 and not go
        // below it.
        match.Run(3.5f);
        Assert.Equal(("0", true), (called.CountdownLabel.Value, match.Info.FeverTimeEffectUIActive.Value));

        // Cancelling takes the countdown away. Fever for the reason kTime then turns on the
        // warning and the alarm, which fever for kPlayerKills left off.
        _estimates.OnNext(new() { type = WinningNoticeType.WNT_CANCEL });
        match.Send(new FeverModeOnEventData(EFeverModeReason.kTime));
        Assert.False(match.Info.CalledGameActive.Value);
        Assert.True(match.Info.FeverTimeWarningEffectActive && SoundClipController.Instance.IsPlaying("fire_alarm"));

        _estimates.OnNext(new() { type = WinningNoticeType.WNT_WINNING, winning_team = 0, winning_estimate_ts = match.Core.CurrentTimestamp + 2600 });
        match.Run(0.1f);
        Assert.True(match.Info.CalledGameActive.Value);
        // The match now ends two seconds from here. After 0.1 seconds 1.9 are left, which the
        // clock shows as 00 : 01.
        match.Core.GameDuration = match.Core.CurrentTime + 2;
        match.Run(0.1f);
        Assert.Equal("00 : 01", match.Info.RemainTime.Value);
        match.End = new MatchEnd(new(IsObserverMode: false, EGameResultType.kWin));
        match.Run(0.1f);
        Assert.False(match.Info.CalledGameActive.Value, "the result needs the place");
    }

    /// <summary>All modes that count down to a win. In tag the server never does, because players change sides.</summary>
    public static TheoryData<int> ModesWithCountdown()
    {
        // xUnit asks for this data before it creates the instance for a test case, so no match has
        // loaded the tables yet.
        GameTables.LoadOnce(FolderTextSource.OfProject());
        // The modes come from the table itself. A new one with 10 among its GamePlayUIs joins the
        // test without a change here.
        return [.. GameModesTable.Get()!.Rows.Where(static row => row.GamePlayUIs.Contains(10) && row.ModeType != (int)EGameModeType.kZombie)
            .Select(static row => row.ID)];
    }

    [Theory]
    [MemberData(nameof(ModesWithCountdown))]
    public void The_countdown_names_the_side_that_is_ahead_wherever_it_sits(int mode)
    {
        using var match = new ShownMatch($"--mode {mode}", new() { Server = Server });
        var (core, token) = (match.Core, match.Shown.Hud.Token);
        // Each player leads once, so the name is tested for me, for my side and for all others,
        // wherever they sit.
        foreach (var leader in core.Players)
        {
            // The leader of such a match is often the king, whose side differs from the team in which the server counts the points.
            core.CurrentRezozeroPlayerUID = core.Type == EGameModeType.kJuggernaut ? leader.UID : GameCore.NoPlayerUID;
            var end = core.CurrentTimestamp + 2600;
            _estimates.OnNext(new() { type = WinningNoticeType.WNT_WINNING, winning_team = (uint)leader.OriginTeamId, winning_estimate_ts = end });
            match.Run();
            // Where each plays alone, the label has the leader's name. In teams it says only
            // whether the side is mine, judged by OriginTeamId, the same number that is sent as
            // winning_team.
            var name = core.CurrentGameMode.IsIndividualMatch() ? token.GetName(leader)
                : leader.OriginTeamId == core.MyPlayer!.OriginTeamId ? "Your team" : "The other team";
            Assert.True(match.Info.CalledGameActive, $"player {leader.UID}");
            // The brackets belong to the markup around the name. With them, a longer name that
            // merely contains the expected one doesn't pass.
            Assert.Contains($">{name}<", match.Info.CalledGameUIHolder.GetProxyData<ProxyData_CalledGameUI>()!.TeamNameLabel.Value);
        }
    }

    [Fact]
    public void Every_king_is_named_with_the_time_as_king()
    {
        using var match = new ShownMatch("--mode 801");
        match.Core.CurrentRezozeroPlayerUID = 1;
        match.Run(0.1f);
        Assert.Contains(match.Shown.Hud.Token.GetName(match.Core.Players[1]), match.Info.JuggernautInfo.Value);
        // Together with the first run, player 1 has been king for about 1.6 seconds, hence 00:01.
        match.Run(1.5f);
        Assert.Contains("00:01.", match.Info.JuggernautInfo.Value);
        // A new king starts from zero. If the time of player 1 ran on, the label would still show
        // 00:01.
        match.Core.CurrentRezozeroPlayerUID = match.Core.MyPlayer!.UID;
        match.Run(0.1f);
        Assert.True(match.Info.JuggernautActive);
        Assert.Contains("00:00.", match.Info.JuggernautInfo.Value);
    }

    /// <summary>Lessons and the training ground have no menu that could stop them.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Only_a_match_without_a_server_waits_while_the_window_has_no_focus(bool hasServer)
    {
        // Without a server the match can be halted. With one, it has to keep up with the others,
        // so its time must go on.
        using var match = new ShownMatch(options: new() { Server = hasServer ? Server : null });
        match.Tell(new FocusEvent(false));
        match.Run(0.1f);
        // The time is taken only after a short run, so that the loss of focus has already taken
        // effect and what passed before it doesn't count.
        var time = match.Core.CurrentTime;
        match.Run(2);
        Assert.Equal(hasServer, match.Core.CurrentTime > time);
        match.Tell(new FocusEvent(true));
        match.Run(1);
        Assert.True(match.Core.CurrentTime > time);
    }

    [Fact]
    public void A_stun_is_heard()
    {
        const int Stun = 2015011;
        using var match = new ShownMatch();
        var (me, rival, skill) = (match.Core.MyPlayer!, match.Core.Players.First(static player => !player.IsMe), SkillTable.GetTableRow(Stun)!);
        // This event isn't sent to the match. It is only handed to the activator, which starts the
        // first buff of the skill directly, so the test needs no player who really uses the skill.
        var effect = new EffectOfSkillEventData(rival.UID, Stun, 1, me.TargetCoord, ScopeAreaData.EmptyAreaData);
        BuffActivator.Create(match.Core, rival, skill, effect, EBuffGroupType.kGroup1)
            .BeginNamedBuffs(match.Core, rival, me, skill.BuffID01, match.Core.CurrentTimestamp);
        match.Run(0.1f);
        Assert.True(SoundClipController.Instance.IsPlaying("stun"));
    }

    [Fact]
    public void What_the_user_must_notice_is_heard()
    {
        using var match = new ShownMatch("--mode 1002", options: new() { Server = Server });
        var (me, sounds) = (match.Core.MyPlayer!, SoundClipController.Instance);
        var rival = match.Core.Players.First(player => player.Team != me.Team);
        // The same event sounds different depending on the team in it: mine gives "score", a
        // rival's gives "room-unready".
        match.Send(new ZoneStateEventData(0, me.Team, -1, match.Core.CurrentTimestamp));
        Hears("score");
        match.Send(new ZoneStateEventData(0, rival.Team, -1, match.Core.CurrentTimestamp));
        Hears("room-unready");

        // The name of the sound is also the message of the assertion, so a failure tells which one
        // was missing.
        void Hears(string sound) => Assert.True(sounds.IsPlaying(sound), sound);
    }

    [Fact]
    public void A_pop_just_after_a_line_has_gone_is_logged_at_once()
    {
        using var match = new ShownMatch();
        var log = match.Info.KillLogUIHolder.GetProxyData<ProxyData_KillLogUI>()!;
        // Two pops come at the same moment, but the second line has to wait for up to 2.1 seconds
        // after the first.
        match.Pop(dead: 2, killer: 0);
        match.Pop(dead: 3, killer: 1);
        Assert.False(log.Lines[1].Shown.Value);
        match.Until(() => log.Lines[1].Shown, atMost: 2.1f);
        match.Until(() => !log.Lines[1].Shown);
        // The second line has just gone, so nothing is left to wait for. No time passes between
        // this pop and the assertion, and the line must already be filled.
        match.Pop(dead: 1, killer: 2);
        Assert.Equal("Noodle", log.Lines[0].Victim.Name.Value);
    }

    [Fact]
    public void The_log_stays_until_the_result_appears()
    {
        using var match = new ShownMatch();
        var log = match.Info.KillLogUIHolder.GetProxyData<ProxyData_KillLogUI>()!;
        match.Pop(dead: 2, killer: 0);
        // The match is over, but the result isn't on the screen yet. The log must outlast this gap
        // and go only when the title of the result appears.
        match.End = new MatchEnd(new(IsObserverMode: false, EGameResultType.kWin)) { SlowMotionOn = 0 };
        match.Run(0.5f);
        Assert.True(log.Shown && log.Lines[0].Shown);
        match.See("RESULT:WORD_WIN");
        Assert.False(log.Shown);
    }

    [Fact]
    public void Players_taken_by_the_tide_are_logged()
    {
        using var match = new ShownMatch("--mode 601");
        var log = match.Info.KillLogUIHolder.GetProxyData<ProxyData_KillLogUI>()!;
        // Nobody is popped by the test. It waits for up to 120 seconds until the tide takes a
        // player.
        match.Until(() => match.Core.Players.Exists(static player => player.State is Player.PlayerDeadState), atMost: 120);
        match.Run(0.1f);
        Assert.True(log.Lines[0].Shown);
        // No rival has done it, so the line names the victim on both sides.
        Assert.Equal(log.Lines[0].Victim.Name.Value, log.Lines[0].Killer.Name.Value);
    }

    [Theory]
    [InlineData("--mode 2001", true)]
    [InlineData("--mode 1001 --map 9", false)]
    public void A_popped_rival_shows_a_sad_face_only_where_teams_play(string launch, bool isShown)
    {
        using var match = new ShownMatch(launch);
        // The index serves twice, for the player to pop and for the picture of that player, as
        // both lists have the same order.
        var rival = match.Core.Players.FindIndex(player => player.Team != match.Core.MyPlayer!.Team);
        match.Pop(rival, killer: 0);
        Assert.Equal(isShown, match.Picture.Players.All[rival].Sign.Emoji.IsShown);
    }

    [Fact]
    public void Leaving_is_asked_about_while_a_team_mate_comes_back()
    {
        var hasLeft = false;
        using var match = new ShownMatch("--mode 2301", new() { LeaveGameAction = () => hasLeft = true });
        var me = match.Core.MyPlayer!;
        // With a single life left, my pop is final, while the others on my team still have lives
        // and come back. That is the situation in which leaving needs a question.
        me.Life = 1;
        for (var i = 0; i < match.Core.Players.Count; i++)
            if (match.Core.Players[i].Team == me.Team)
                match.Pop(dead: i, killer: match.Core.Players.FindIndex(player => player.Team != me.Team));
        var window = match.Info.SurvivalAfterDeathUIHolder.GetProxyData<ProxyData_AfterDeathUI>()!;
        Assert.True(window.Shown);
        // The button must not call LeaveGameAction by itself. The flag stays false, because the
        // user hasn't confirmed anything yet.
        window.LeaveButton.Value!.Invoke();
        Assert.False(hasLeft);
    }

    [Fact]
    public void Other_tips_wait_while_a_trapped_player_reads_what_to_do()
    {
        using var match = new ShownMatch();
        match.Send(new AirPlaneStartEventData([], match.Core.CurrentTimestamp));
        match.See("BEGINNER:MSG_AIRPLANE");
        match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(match.Core.MyPlayer!);
        match.Run(0.2f);
        // A hint is still shown, but it is no longer the one about the plane, so another has taken
        // its place. Once the player is free, the first one must return.
        Assert.True(match.Info.HintActive && !match.IsShown("BEGINNER:MSG_AIRPLANE"));
        match.Core.ChangePlayerStateForcibly<Player.PlayerNeutralState>(match.Core.MyPlayer!);
        match.See("BEGINNER:MSG_AIRPLANE");
    }

    [Fact]
    public void Honours_from_the_server_come_in_turn_and_unknown_ones_cost_no_time()
    {
        using var match = new ShownMatch(options: new() { Server = Server });
        // The message for user 77 comes first. It must not hold up the next one, whose first
        // honour has to appear within 0.2 seconds.
        _honors.OnNext(new() { user_id = 77, achieve_honors = { 101 } });
        _honors.OnNext(new() { user_id = 2, achieve_honors = { 201, 4711, 301 } });
        match.See("HONOR:NAME_THREE", atMost: 0.2f);
        // The second honour must come between 1.8 and about 2.3 seconds after the first was seen.
        // If the unknown 4711 took a turn of its own, it would come later.
        match.Run(1.8f);
        Assert.False(match.IsShown("HONOR:NAME_RESCUE"));
        match.See("HONOR:NAME_RESCUE", atMost: 0.3f);
    }

    [Theory]
    [InlineData("--mode 1001", new uint[] { 0, 0, 0, 0 }, null)]
    [InlineData("--mode 1001", new uint[] { 1, 0, 4, 4 }, 2u)]
    [InlineData("--mode 1001", new uint[] { 4, 0, 4, 1 }, null)]
    [InlineData("--mode 2201", new uint[] { 9, 9, 0, 0, 0, 1 }, 5u)]
    public void The_mark_points_to_the_best_rival(string launch, uint[] scores, uint? target)
    {
        using var match = new ShownMatch(launch);
        match.Send(Scores(scores));
        Assert.Equal(target, match.Shown.Hud.Find<TopScoredPlayerChaseUISystem>()!.Target?.UID);
        // The system's target and the mark in the picture are asserted separately, since the
        // target alone doesn't prove that something is drawn.
        Assert.Equal(target != null, match.Picture.Guides.Marks.Exists(static mark => mark.Kind == ENavigationType.kTopScoredPlayer));
    }

    [Fact]
    public void Marks_follow_the_switch_of_the_interface()
    {
        using var match = new ShownMatch("--mode 2206");
        Assert.Contains(match.Picture.Guides.Marks, static mark => mark.Kind == ENavigationType.kRugby);
        // The marks belong to the picture and not to the HUD, but must disappear along with it.
        match.Shown.IsActivated = false;
        match.Run();
        Assert.Empty(match.Picture.Guides.Marks);
    }

    [Fact]
    public void Who_watches_a_carrier_has_no_arrow_to_the_goal()
    {
        using var match = new ShownMatch("--mode 2206");
        var carrier = match.Core.Players.First(static player => !player.IsMe);
        carrier.SetFlag(true);
        match.Picture.Camera.Follow(carrier.UID);
        match.Run();
        Assert.DoesNotContain(match.Picture.Guides.Marks, static mark => mark.Kind == ENavigationType.kRugbyTouchDown);
    }

    [Fact]
    public void The_ranking_shows_the_leader_and_who_is_next_to_me()
    {
        using var match = new ShownMatch("--mode 1001", new() { Server = Server });
        var rows = match.Info.RankingScoreboardHolder.GetProxyData<ProxyData_RankingScoreboard>()!.RankingEntries;
        match.Send(Scores([0, 0, 0, 0, 0, 0, 0, 0]));
        // Equal players share the lowest place of their group: eight with no points are all at 8.
        Assert.Equal("You: #8", match.Info.MyRank.Value);
        match.Send(new PlayerDeathEventData(match.Core.Players[7], null, null, -1, 7, match.Core.CurrentTimestamp, isPermanentDeathEvent: true));
        _quits.OnNext(new() { id = 1 });
        match.Send(Scores([3, 9, 8, 7, 6, 4, 2, 2]));
        Assert.Equal("You: #6", match.Info.MyRank.Value);
        Assert.Equal(["1:9", "5:4", "6:3", "8:2"], rows.Where(static row => row.Shown).Select(static row => $"{row.Ranking.Value}:{row.Score.Value}"));
        Assert.True(rows[2].IsMe.Value);
        // Tab opens the whole list of eight. The leader, player 1, has quit, and after the final
        // death of player 7 the first row at place 8 is marked as watching.
        match.Key(Key.Tab);
        Assert.Equal(["1", "2", "3", "4", "5", "6", "8", "8"], rows.Select(static row => row.Ranking.Value));
        Assert.Equal((true, true), (rows[0].Exited.Value, rows[6].Watching.Value));
        // New scores arrive while the interface is off. They must not bring my rank back.
        match.Shown.IsActivated = false;
        match.Send(Scores([9, 1]));
        Assert.False(match.Info.MyRankActive.Value);
    }

    [Fact]
    public void A_key_swaps_the_small_map_for_the_large_and_back()
    {
        using var match = new ShownMatch("--mode 2101");
        List<bool> areSmall = [];
        using var _ = match.Core.Events.RegisterEventCallback<ActiveMinimapEventData>(chosen => areSmall.Add(chosen.Value));
        // The first press asks for the large map, so the event says false. The stick of the pad
        // then switches back, which shows that both devices work on the same state.
        match.Key(Key.M);
        match.Pad(PadButton.LeftStick);
        Assert.Equal([false, true], areSmall);
    }

    [Fact]
    public void The_tide_gauge_runs_to_a_step_that_is_announced_ahead_of_our_clock()
    {
        using var match = new ShownMatch("--mode 2101");
        match.Run(1);
        Assert.InRange(match.Info.MagneticZoneProgress.Value, 0.01f, 0.05f);
        // The step comes 0.5 + 1.5 = 2 seconds from now, so after one second the gauge is near
        // 0.5. If it started only at the time in the event, it would be at 0.5 / 1.5, about 0.33.
        match.Send(new RecvMagneticFieldShrinkEventData(
            MagneticShrinkType.MST_INFORM, new(0, 0), new(26, 26), new(2, 2), new(24, 24), match.Core.CurrentTimestamp + 500, 1.5f));
        match.Run(1);
        Assert.InRange(match.Info.MagneticZoneProgress.Value, 0.45f, 0.55f);
    }

    [Fact]
    public void In_a_replay_the_tide_warns_of_the_watched_player()
    {
        using var match = new ShownMatch("--mode 2101", new() { Pad = null });
        // Player 0 stands inside both areas of the event below, and player 1 at (1, 1) outside
        // them. The step is 60 seconds away, so the areas don't change during the test.
        match.Core.SetPlayerRespawnPosition(match.Core.MyPlayer!, new(12, 12), match.Core.CurrentTimestamp);
        match.Core.SetPlayerRespawnPosition(match.Core.Players[1], new(1, 1), match.Core.CurrentTimestamp);
        match.Send(new RecvMagneticFieldShrinkEventData(
            MagneticShrinkType.MST_INFORM, new(4, 4), new(22, 22), new(6, 6), new(20, 20), match.Core.CurrentTimestamp + 60000, 9));
        // The view goes to player 1 and back, so the warning has to disappear again as well.
        Assert.Equal([false, true, false], new[] { 0, 1, 0 }.Select(player => Watch(match, player).MagneticHurtActive.Value));
    }

    [Fact]
    public void In_a_replay_the_rank_is_that_of_the_watched_player()
    {
        using var match = new ShownMatch("--mode 1001", new() { Pad = null });
        match.Send(Scores([3, 9, 8]));
        // With 3, 9 and 8 points player 0 is third and player 1 first. "You" stands only before
        // the rank of player 0, whom this replay treats as me.
        Assert.Equal(["You: #3", "#1", "You: #3"], new[] { 0, 1, 0 }.Select(player => Watch(match, player).MyRank.Value));
    }

    [Fact]
    public void The_star_fills_all_levels_but_a_return_does_not()
    {
        using var match = new ShownMatch("--mode 2205");
        var (me, model) = (match.Core.MyPlayer!, new ProxyData_IngameStatsView());
        // The test creates this view itself, so it must also call Update whenever the model should
        // follow the player.
        using var stats = new PlayerStatsView(model, () => me, match.Picture);
        me.ApplySpawnBuffs(match.Core.CurrentTimestamp + 500);
        stats.Update();
        Assert.DoesNotContain(model.Stats, static stat => stat.IsMax);
        match.Core.InjectItem(3016, me.TargetCoord);
        match.Run(1);
        stats.Update();
        // The levels are still 1. The bars are full because of the star, and not because it has
        // raised the levels.
        Assert.Equal((1, 1), (me.BubbleStatLevel, me.PowerStatLevel));
        Assert.All(model.Stats, static stat => Assert.True(stat.IsMax));
    }

    [Fact]
    public void The_ability_that_came_first_stands_first()
    {
        using var match = new ShownMatch("--mode 2205");
        var (me, model) = (match.Core.MyPlayer!, new ProxyData_IngameStatsView());
        using var stats = new PlayerStatsView(model, () => me, match.Picture);
        me.CanThrow = true;
        stats.Update();
        Assert.Equal([true, false], model.Abilities.Select(static ability => ability.Shown.Value));
        // The icon is kept to see whether the place of the first ability changes. The kick must go
        // into the second place and leave the glove where it is.
        var glove = model.Abilities[0].Icon.Value;
        me.CanKick = true;
        stats.Update();
        Assert.Same(glove, model.Abilities[0].Icon.Value);
        Assert.True(model.Abilities[1].Shown);
    }

    [Fact]
    public void On_a_large_board_nothing_of_the_match_is_behind_a_panel_at_the_edge()
    {
        using var match = new ShownMatch("--mode 2205");
        var (panel, camera) = (match.Find("PlayerStatsViewHolder").Object.Find<ShyPanel>()!.Object, match.Picture.Camera);
        var behind = camera.Camera.ToWorld(new(70, 90));
        // The point is on the screen, but the camera doesn't count what the panel covers as
        // visible.
        Assert.False(camera.ContainsPoint(behind));
        match.Core.SetPlayerRespawnPosition(match.Core.Players[4], new StCellCoord(behind), match.Core.CurrentTimestamp);
        match.Run(1);
        // The panel stays fully opaque although another player stands there. It doesn't give way
        // to them.
        Assert.Equal(1, panel.Get<Fade>()!.Alpha);
        // Both corners of the board are tried with my own player. The camera must move far enough
        // that neither is left behind a panel.
        foreach (var corner in new StCellCoord[] { new(0, 0), new(match.Core.Width - 1, match.Core.Height - 1) })
        {
            match.Core.SetPlayerRespawnPosition(match.Core.Players[0], corner, match.Core.CurrentTimestamp);
            match.Run(1);
            Assert.True(camera.ContainsPoint(corner.Center));
        }
    }

    [Theory]
    [InlineData("--mode 2003", 3, 2)]
    [InlineData("--mode 2301", 9, 8)]
    public void Where_lives_decide_the_board_counts_them(string launch, int own, int other)
    {
        using var match = new ShownMatch(launch);
        match.Pop(dead: 4, killer: 0);
        var board = match.Shown.Hud.Find<DeathMatchScoreBoardUISystem>()!;
        // After one pop the other side has one life less than mine. If the board counted pops, it
        // would show 1 to 0.
        Assert.Equal((own, other), (board.LeftScore, board.RightScore));
    }

    [Fact]
    public void A_runner_is_told_of_the_exits()
    {
        using var match = new ShownMatch("--mode 2302");
        match.Send(new ZombieWarpStateChangedEventData(match.Core.MyPlayer!.TargetCoord.Offset(0, 1), IsVisible: true));
        match.See("GOAL:ROLE_ESCAPING", atMost: 0.2f);
        match.See("GOAL:TAG_ESCAPING", atMost: 0.2f);
    }

    [Fact]
    public void A_hunter_is_told_of_the_exits_and_how_many_got_out()
    {
        using var match = new ShownMatch("--mode 2302");
        var me = match.Core.MyPlayer!;
        var hunting = match.Core.GameModeConfig.ZombieSkillIds[0];
        // The skill of the hunters takes effect on me, which changes my role in the same way as in
        // a real match.
        match.Send(new EffectOfSkillEventData(me.UID, hunting, 1, me.TargetCoord, ScopeAreaData.EmptyAreaData));
        match.See("GOAL:ROLE_HUNTER", atMost: 1);
        match.Send(new ZombieWarpStateChangedEventData(me.TargetCoord, IsVisible: true));
        match.See("GOAL:ROLE_GUARDING", atMost: 0.2f);
        match.See("GOAL:TAG_GUARDING", atMost: 0.2f);
        // Three runners escape, one event for each. The result must contain this number, so the
        // events have to be counted during the match.
        foreach (var runner in match.Core.Players.Where(static player => !player.IsMe).Take(3))
            match.Send(new ZombieWarpPlayerEscapedEventData(runner));
        match.End = new MatchEnd(new(IsObserverMode: false, EGameResultType.kLose) { ZombieResult = EWinningTeam.kHuman });
        match.See("Runners who got out: 3. So the hunters lose.");
    }

    [Fact]
    public void The_message_about_a_found_skill_waits_for_its_place()
    {
        using var match = new ShownMatch("--mode 2101");
        // The message can appear only when the goal is shown and no tip is in the way. The test
        // waits for that, so that only the trap holds it back afterwards.
        match.Until(() => match.Info.GoalActive && !match.Info.HasTutorialTip);
        match.Shown.Hud.Find<SkillChangedTooltipUISystem>()!.ShowSkillAlert(1006011);
        match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(match.Core.MyPlayer!);
        match.Run(3);
        Assert.False(match.Info.SkillTooltipActive);
        match.Core.ChangePlayerStateForcibly<Player.PlayerNeutralState>(match.Core.MyPlayer!);
        match.Until(() => match.Info.SkillTooltipActive, atMost: 8);
        // Waiting must not use up the time for which the message is shown: 1.5 seconds after it
        // has appeared, it is still there.
        match.Run(1.5f);
        Assert.True(match.Info.SkillTooltipActive);
    }

    [Fact]
    public void While_a_rival_has_the_acorn_the_goal_is_to_trap_them()
    {
        using var match = new ShownMatch("--mode 2205");
        match.See("GOAL:ACORNS_TASK", atMost: 0.2f);
        // The goal isn't a passing message. It must still be there after 15 seconds, and change
        // only when a rival gets the acorn.
        match.Run(15);
        Assert.True(match.IsShown("GOAL:ACORNS_TASK"));
        match.Core.Players.First(player => player.Team != match.Core.MyPlayer!.Team).SetFlag(true);
        match.See("GOAL:ACORNS_CHASING", atMost: 0.2f);
    }

    [Fact]
    public void In_a_king_match_the_arrow_points_to_the_top_rival()
    {
        using var match = new ShownMatch("--mode 801");
        match.See("GOAL:KING_KINGLESS", atMost: 0.2f);
        match.Until(() => match.Info.JuggernautActive);
        // Who becomes king depends on how the match goes, so the expected goal is chosen by my own
        // state.
        match.See(match.Core.MyPlayer!.RezozeroState >= 0 ? "GOAL:KING_CROWNED" : "GOAL:KING_TASK", atMost: 0.2f);
        var (me, king) = (match.Core.MyPlayer!, match.Core.GetPlayerByUID(match.Core.CurrentRezozeroPlayerUID)!);
        var rival = king == me ? match.Core.Players[^1] : king;
        // My team gets 9 points and the rival only 3, so the test fails if the arrow goes to the
        // best player of all instead of the best rival.
        match.Send(Scores([.. match.Core.Players.Select(player => player == rival ? 3u : player.Team == me.Team ? 9u : 0u)]));
        Assert.Equal(match.Picture.Players.Find(rival.UID)!.Motion.Position, Assert.Single(match.Picture.Guides.Marks).Place);
    }

    [Fact]
    public void A_popped_king_is_no_longer_told_to_stay_free()
    {
        using var match = new ShownMatch("--mode 801");
        match.See("GOAL:KING_KINGLESS", atMost: 0.2f);
        match.Pop(dead: 1, killer: 0);
        match.See("GOAL:KING_CROWNED", atMost: 3);
        match.Pop(dead: 0, killer: 1);
        match.See("GOAL:KING_TASK", atMost: 0.2f);
    }

    [Fact]
    public void The_card_about_a_new_role_covers_neither_the_player_at_the_top_nor_the_ranking()
    {
        using var match = new ShownMatch("--mode 801");
        match.See("GOAL:KING_KINGLESS", atMost: 0.2f);
        var me = match.Core.MyPlayer!;
        // The player stands in the top row, where a card at the upper edge would cover them.
        match.Core.PerformSetPlayerPosition(me, new StCellCoord(6, match.Core.Height - 1).Center, StFacingAngle.Down, stopped: true, ignorePass: true);
        match.Pop(dead: 1, killer: 0);
        match.See("GOAL:ROLE_CROWNED", atMost: 3);
        match.Run(0.1f);
        var place = match.Info.NewsPlace.GetLocalPosition();
        // Y grows upwards, so a smaller value means that the card lies below the player. X stays
        // 0, so it hasn't moved aside towards the ranking either.
        Assert.True(place.X == 0 && place.Y < match.Picture.ToCanvas(me.Position).Y, $"the card is at {place}");
    }

    [Fact]
    public void The_way_to_win_keeps_its_words_during_the_match()
    {
        using var match = new ShownMatch("--mode 2202");
        // With 24 of 25 points a rival is about to win, and still the line must name the goal and
        // not what is left.
        foreach (var score in new[] { 0u, 24u })
        {
            match.Send(Scores([3, score], goal: 25));
            match.Run(0.1f);
            Assert.Equal("Most points, or first to 25", match.Info.GoalEnd.Value);
        }
    }

    [Fact]
    public void A_duel_names_its_score_from_the_start()
    {
        using var match = new ShownMatch("--mode 102");
        // No scores have been sent and no time has passed, so the number 3 can't come from a score
        // event.
        Assert.Equal("Most points, or first to 3", match.Info.GoalEnd.Value);
    }

    /// <summary>
    /// Returns the live data of the match and not a copy. A caller must read its value before the
    /// next call moves the camera on.
    /// </summary>
    private static ProxyData_InGameInfo Watch(ShownMatch match, int player)
    {
        match.Picture.Camera.Follow(match.Core.Players[player].UID);
        match.Run(0.1f);
        return match.Info;
    }

    /// <summary>The scores of players who are teams of their own.</summary>
    private static ScoreInfoEventData Scores(uint[] scores, int goal = ScoreInfoEventData.NoGoal)
    {
        // The index in the array becomes the key in both maps, as the player's number and as the
        // team's. Players beyond the end of the array have no entry.
        var entries = scores.Select(static (score, uid) => KeyValuePair.Create((uint)uid, score));
        return new() { GoalScore = goal, UserScoreMap = new(entries), TeamScoreMap = new(entries) };
    }
}
