/*
 * Plays matches through PlayTest and checks what the player gets to see, from the countdown to the
 * result. The tests send keys and run frames, then compare the simulation, read through Core, with
 * the screen, read through proxies that are found by their slot. Pop brings about a death without
 * any play for it. The screen can lag behind the simulation, so some checks run further frames
 * first.
 */
using Kiv.Client.Match;
using Kiv.Client.Ui;
using Kiv.Common;
using Kiv.Engine.Input;
using Kiv.Protocol;
using Kiv.Simulation.Players;
using Xunit;

namespace Kiv.Client.Tests.Play;

public class MatchFlowTests
{
    /// <summary>
    /// Looked up at each use, so a test never holds on to the proxy of an earlier stage.
    /// </summary>
    private static ProxyData_InGameInfo Info => KivUIs.Instance.FindProxyBySlotType<ProxyData_InGameInfo>(UISlotType.kInGame_InGameInfo)!;

    [Fact]
    public void A_match_runs_from_its_countdown_to_the_next_match()
    {
        // A plan that is passed in makes PlayTest start at the countdown: after 2 seconds the
        // match hasn't started, after 4 it has.
        using var play = new PlayTest(PlayTest.Quiet with { Duration = 12 });
        play.Press(Key.Left);
        play.Run(2);
        Assert.False(play.Core.HasStarted);
        play.Run(2);
        // A key that is held during the countdown takes effect at the start.
        Assert.Equal(EDirectionType.kLeft, play.Me.Toward);

        var first = play.Stage;
        play.Until(() => first.IsResultShown);
        var result = KivUIs.Instance.FindProxyBySlotType<ProxyData_MatchResult>(UISlotType.kInGame_LocalResult)!;
        Assert.Equal("Draw", result.Title.Value);
        Assert.Equal(4, result.Ranks.Value!.Count);

        play.Click("Again");
        play.Run(4);
        Assert.NotSame(first, play.Stage);
        Assert.True(play.Core.HasStarted);
    }

    [Fact]
    public void A_pop_shows_in_the_scores_the_log_and_the_wait_for_the_return()
    {
        using var play = new PlayTest();
        play.Run(1);
        var rival = play.Core.Players.Find(player => player.Team != play.Me.Team)!;
        Pop(play, play.Me, rival);
        var board = Info.ScoreboardHolder.GetProxyData<ProxyData_ScoreBoard>()!;
        Assert.Equal("0", board.Sides[0].Score.Value);
        play.Run(1);
        // A drop flies to the scoreboard, and the score changes when the drop arrives.
        Assert.Equal("1", board.Sides[0].Score.Value);
        Assert.Equal("0", board.Sides[1].Score.Value);
        Assert.NotEmpty(Info.RevivalWaitingUsersUI.GetProxyData<ProxyData_RevivalWaitingUsersUI>()!.Right[0].Seconds.Value!);
        var log = Info.KillLogUIHolder.GetProxyData<ProxyData_KillLogUI>()!;
        Assert.Equal(("You", "Pickle"), (log.Lines[0].Killer.Name.Value, log.Lines[0].Victim.Name.Value));

        Pop(play, rival, play.Me);
        var wait = Info.RebirthUIHolder.GetProxyData<ProxyData_RebirthUI>()!;
        Assert.True(wait.RebirthUIActive.Value);
        // The player can't be steered until the wait is over, so the key is pressed only once the
        // panel has gone, within 10 seconds.
        play.Until(() => !wait.RebirthUIActive, atMost: 10);
        play.Press(Key.Left);
        Assert.Equal(EDirectionType.kLeft, play.Me.Toward);
    }

    [Fact]
    public void Escape_stops_the_match_and_escape_goes_on()
    {
        using var play = new PlayTest();
        play.Tell(new KeyEvent(Key.Escape, true), new KeyEvent(Key.Escape, false));
        var time = play.Core.CurrentTime;
        play.Run(1);
        Assert.Equal(time, play.Core.CurrentTime);
        play.Tell(new KeyEvent(Key.Escape, true), new KeyEvent(Key.Escape, false));
        // Going on has a countdown of 3 seconds. After 2.9 the match time still stands, and 1.1
        // later, 4 seconds in all, it has gained about 1.
        play.Run(2.9f);
        Assert.Equal(time, play.Core.CurrentTime);
        play.Run(1.1f);
        Assert.InRange(play.Core.CurrentTime, time + 0.9f, time + 1.1f);
    }

    [Fact]
    public void The_deciding_pop_is_shown_slowly_and_the_clock_runs_on_after_it()
    {
        using var play = new PlayTest(
            PlayTest.Quiet with { Mode = GameMode.GM_STANDARD_1V1, Players = [.. PlayTest.Quiet.Players.Where((_, i) => i is 0 or 2)] });
        play.Run(4);
        var rival = play.Core.Players[1];
        for (var i = 0; i < 3; i++)
        {
            // The rival must be back in play before the next pop counts on him. The third pop
            // decides the match.
            play.Until(() => rival.State is Player.PlayerNeutralState);
            Pop(play, play.Me, rival);
        }
        Assert.True(play.Stage.Match.IsOver);
        Assert.True(play.Host.Clock.Scale < 1);
        // The slow motion is a scale on the clock of the host, which outlasts the stage, so ending
        // the stage has to set it back to 1.
        play.Stage.EndWith(again: true);
        Assert.Equal(1, play.Host.Clock.Scale);
    }

    private static void Pop(PlayTest play, Player killer, Player dead)
    {
        // Both calls are needed: the first puts the player in the dead state, and the second tells
        // who gets the pop. The 0.05 seconds after them are three frames, too few for the score on
        // the board to change.
        play.Core.ChangePlayerStateForcibly<Player.PlayerDeadState>(dead);
        play.Core.ReportDeath(dead, killer);
        play.Run(0.05f);
    }
}
