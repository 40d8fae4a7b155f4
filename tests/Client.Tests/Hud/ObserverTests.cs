/*
 * Checks what a user sees once they are out of the match or merely watching it: the spectate
 * window, whom the camera follows, zooming, and the messages for escaping. Each test starts a
 * ShownMatch, changes the simulation through its core or sends an event, and then reads the focus,
 * the camera or the HUD model. The last test differs in that it follows the ticket count of a
 * skill through SkillPurse.
 */
using System.Numerics;
using Kiv.Client.Match;
using Kiv.Client.Models;
using Kiv.Engine.Input;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Texts;
using Xunit;

namespace Kiv.Client.Tests.Hud;

public class ObserverTests
{
    [Fact]
    public void Only_the_last_life_brings_the_window()
    {
        using var match = new ShownMatch("--mode 2301");
        var me = match.Core.MyPlayer!;
        match.Pop(0, killer: 5);
        Assert.False(match.IsShown("Spectate"));

        // The first death still leaves a life, so the test waits for the return. Setting Life to 1
        // then makes the next death the last.
        match.Until(() => me.State is not Player.PlayerDeadState);
        me.Life = 1;
        match.Pop(0, killer: 5);
        match.Click("Spectate");
        Assert.Equal(me.Team, match.Picture.Focus!.Team);
        Assert.NotSame(me, match.Picture.Focus);

        // The height is read before the wheel turns, as the value the camera must come back to
        // when the user respawns.
        var (camera, height) = (match.Picture.Camera.Camera, match.Picture.Camera.Camera.Height);
        match.Tell(new PointerMoveEvent(match.Middle), new WheelEvent(Vector2.UnitY));
        Assert.NotEqual(height, camera.Height, 0.01f);
        match.Core.RespawnPlayer(me);
        match.Run(1);
        Assert.Same(me, match.Picture.Focus);
        Assert.Equal(height, camera.Height, 0.01f);
    }

    /// <summary>
    /// With player 1 popped, Next lands on 2, Prev jumps over 1 to 0, and Prev again wraps round to
    /// 5.
    /// </summary>
    [Fact]
    public void The_arrows_pass_over_the_popped_and_go_round()
    {
        using var match = new ShownMatch("--mode 2104 --watch yes");
        match.Pop(1, killer: 5);
        // Select is lazy, so the clicks happen one after another while the assertion walks the
        // sequence, and each focus is read right after its own click.
        Assert.Equal([2u, 0u, 5u], new[] { "Next", "Prev", "Prev" }.Select(arrow =>
        {
            match.Click("ChangeSpectate" + arrow);
            return match.Picture.Focus!.UID;
        }));
    }

    [Fact]
    public void The_wheel_and_two_fingers_bring_the_board_nearer()
    {
        using var match = new ShownMatch("--mode 2104 --watch yes");
        var (camera, middle) = (match.Picture.Camera, match.Middle);
        var height = camera.Camera.Height;
        // The pointer is moved to the middle first so that the wheel acts over the board and not
        // over a part of the HUD.
        match.Tell(new PointerMoveEvent(middle), new WheelEvent(Vector2.UnitY));
        match.Run(0.1f);
        Assert.Equal(height - 1, camera.Camera.Height, 0.01f);
        match.Tell(new TouchEvent(1, TouchPhase.Began, middle), new TouchEvent(2, TouchPhase.Began, middle + new Vector2(50, 0)));
        // The fingers spread from 50 to 150 apart. The limit below is 1.5 under the first height,
        // and the wheel has taken 1, so the pinch itself must bring more than another 0.5.
        match.Tell(new TouchEvent(2, TouchPhase.Moved, middle + new Vector2(150, 0)));
        match.Run(0.1f);
        Assert.True(camera.Camera.Height < height - 1.5f);
    }

    [Fact]
    public void A_replay_goes_on_with_others_when_whom_it_follows_leaves()
    {
        using var match = new ShownMatch("--mode 2104 --watch yes", new() { Pad = null });
        var leaver = match.Picture.Focus!;
        match.Core.RemovePlayer(leaver);
        match.Run(0.1f);
        Assert.NotSame(leaver, match.Picture.Focus);
    }

    [Fact]
    public void Only_the_own_escape_is_cheered_until_the_player_chooses()
    {
        using var match = new ShownMatch("--mode 2302");
        // Another player's escape goes first, since the message for the user's own stays up and
        // would hide a wrong reaction to this one.
        match.Send(new ZombieWarpPlayerEscapedEventData(match.Core.Players[1]));
        Assert.False(match.IsShown("WATCH:MSG_ESCAPED"));
        match.Send(new ZombieWarpPlayerEscapedEventData(match.Core.MyPlayer!));
        match.See("WATCH:MSG_ESCAPED");
        // The message must outlast seven seconds, as nobody has clicked anything to dismiss it.
        match.Run(7);
        Assert.True(match.IsShown("WATCH:MSG_ESCAPED"));
    }

    [Fact]
    public void A_player_who_has_escaped_is_not_told_that_they_are_out_and_has_no_task()
    {
        using var match = new ShownMatch("--mode 2302");
        // Waits until the task is on show, so that its absence at the end means it was taken away.
        match.Until(() => match.Info.GoalActive);
        var me = match.Core.MyPlayer!;
        match.Core.ChangePlayerStateForcibly<Player.PlayerDeadState>(me);
        // The permanent death is announced before the escape, and the hint must nevertheless end
        // up with the escape text.
        match.Send(new PlayerInitiallyDeadEventData(me, IsPermanentDeathEvent: true));
        match.Send(new ZombieWarpPlayerEscapedEventData(me));
        match.Click("Spectate");
        match.Run(0.1f);
        Assert.Equal((true, I18N.Get("WATCH:MSG_ESCAPED"), false), (match.Info.OutActive.Value, match.Info.Hint.Value, match.Info.GoalActive.Value));
    }

    [Fact]
    public void A_skill_takes_a_ticket_unless_it_is_free_or_another_player_uses_it()
    {
        using var match = new ShownMatch();
        DataManager.Inventory.ServerData.Skills.Value = [new() { skill_id = 2002011, count = 2 }];
        var purse = new SkillPurse(match.Core, match.Core.MyPlayer!);
        var cost = purse.Charge(2002011, isFree: false)!;
        // A free use yields no cost object, so there is nothing to deduct when that skill is used.
        Assert.Null(purse.Charge(2003011, isFree: true));
        // Of the three uses, the first is the user's paid one and takes a ticket. The second has
        // another caster and the third was charged as free, so the count goes from 2 to 1.
        foreach (var (caster, skill) in new[] { (0u, 2002011), (1u, 2002011), (0u, 2003011) })
            match.Send(new UseSkillEventData(caster, skill));
        Assert.Equal(1, cost.GetTicketCount());
    }
}
