/*
 * Checks the controls of a match from the input up to what the player sees: walking by keys and
 * clicks, the bubble button, and skills that are charged, aimed, locked or paid for. Most tests
 * build a PlayTest, take the GamePadView from its stage, tell it device events and advance time.
 * They then compare the player in play.Core with the models under PadController.Model, which
 * follow the match when the pad is updated, so a test runs a moment before it reads them.
 * Skills[0] is the super skill on D3, Skills[1] the skill on D1 and Skills[2] the one on D2.
 * Aiming, LeaveOneBox and ClearBoard prepare the situations that several tests share.
 */
using System.Numerics;
using Kiv.Client.Match;
using Kiv.Client.Tests.Play;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Engine.Input;
using Kiv.Engine.Text;
using Kiv.Simulation.Board;
using Kiv.Simulation.Buffs;
using Kiv.Simulation.Events;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Simulation.Skills;
using Kiv.Simulation.World;
using Kiv.Tables.Skills;
using Xunit;

namespace Kiv.Client.Tests.Input;

public class PadTests
{
    /// <summary>
    /// A skill that is aimed at a cell. Its use is reported with the selected cell, or with null
    /// when it is called off.
    /// </summary>
    private const int AimedSkill = 1001011;

    [Fact]
    public void Without_a_match_keys_and_the_dragged_stick_give_a_direction()
    {
        using var game = new ClientHost();
        game.Prepare();
        using var pad = new GamePlayerPadController(game.Host);
        // The controller isn't part of a match here, so it has to be hooked to the frame itself.
        // Without this its angle wouldn't follow the input.
        game.Host.On(Engine.Scene.FramePhase.Match, pad.UpdateInput);
        game.Press(Key.Left);
        Assert.Equal(270, pad.CurrentJoystickAngle);
        // A lock hides the direction although Left is still down. The key is released after
        // unlocking, so that the drag below starts without it.
        pad.JoystickLocked = true;
        Assert.Null(pad.CurrentJoystickAngle);
        pad.JoystickLocked = false;
        game.Release(Key.Left);
        // The button goes down at (200, 200) and the pointer moves 60 pixels to the right, which
        // the stick reads as 90 degrees.
        game.Tell(new PointerButtonEvent(PointerButton.Left, true, new Vector2(200, 200)));
        game.Tell(new PointerMoveEvent(new Vector2(260, 200)));
        Assert.Equal(90, pad.CurrentJoystickAngle);
        Assert.False(game.IsShown("Bubble"));
    }

    [Fact]
    public void A_player_who_walks_with_keys_sees_hints_for_keys_also_after_a_click()
    {
        using var play = new PlayTest();
        play.Press(Key.Up);
        play.Run(0.1f);
        // The right click makes the mouse the device used last, but Up is still held and goes on
        // steering. The two values therefore have to differ.
        play.Tell(new PointerButtonEvent(PointerButton.Right, true, play.PixelOf(play.Me.Position)));
        play.Run(0.1f);
        Assert.Equal((Device.Mouse, Device.Keys), (play.Host.Input.Device, SteeringDevice.Current));
        play.Release(Key.Up);
        // After the key is released, a left click on the cell below starts a walk, and this does
        // make the mouse the steering device.
        var goal = play.PixelOf(play.Me.TargetCoord.Center + new Vector2(0, -1));
        play.Tell(new PointerButtonEvent(PointerButton.Left, true, goal));
        play.Run(0.1f);
        Assert.Equal(Device.Mouse, SteeringDevice.Current);
    }

    [Fact]
    public void The_bubble_button_is_dark_while_no_bubble_is_left()
    {
        using var play = new PlayTest();
        var pad = play.Stage.Presentation.Pad!.PadController.Model;
        play.Run(0.1f);
        Assert.Equal((true, false), (pad.BubbleReady.Value, pad.BubbleDark.Value));
        // At level 1 the bubble that Space places uses up the stock, so the button has to change
        // from ready to dark.
        play.Me.BubbleLevel = 1;
        play.Key(Key.Space);
        play.Run(0.2f);
        Assert.Equal((false, true), (pad.BubbleReady.Value, pad.BubbleDark.Value));
        // The next press throws the bubble on which the player stands.
        play.Me.CanThrow = true;
        play.Run(0.1f);
        Assert.Equal((true, false), (pad.BubbleReady.Value, pad.BubbleDark.Value));
    }

    [Theory]
    [InlineData("lock", true)]
    [InlineData("hide", true)]
    [InlineData("forever", false)]
    [InlineData("forever, then lock", true)]
    public void A_locked_or_hidden_button_ignores_its_key_too(string how, bool comesBack)
    {
        // Each case brings the button into a state, checks that Space does nothing, then undoes
        // the state and tries again. The flag comesBack says whether undoing works: a lock that is
        // forever survives the unlocking.
        using var play = new PlayTest();
        var pad = play.Stage.Presentation.Pad!;
        if (how == "hide")
            pad.HideGamepadComponent(GamepadComponentType.kLaunchBubble);
        else
            pad.LockGamepadComponent(GamepadComponentType.kLaunchBubble, isForever: how.StartsWith("forever", StringComparison.Ordinal));
        // A plain lock on top of a lasting one replaces it, so that the button can be unlocked
        // again.
        if (how.EndsWith("then lock", StringComparison.Ordinal))
            pad.LockGamepadComponent(GamepadComponentType.kLaunchBubble);
        // A player who is popped gets the buttons locked and unlocked like this.
        pad.Lock();
        // Unlocking the whole pad must not free a button that was locked or hidden on its own.
        pad.Unlock();
        play.Key(Key.Space);
        play.Run(0.2f);
        Assert.Empty(play.Core.GetAllBubbles());
        Assert.Equal(how != "hide", play.IsShown("kInGame_GamePadView/Space"));

        // Both calls are made in every case. Show undoes "hide", and Unlock undoes the locks that
        // can be undone.
        pad.ShowGamepadComponent(GamepadComponentType.kLaunchBubble);
        pad.UnlockGamepadComponent(GamepadComponentType.kLaunchBubble);
        play.Key(Key.Space);
        play.Run(0.2f);
        // The first press placed nothing, so one bubble on the board can come from the second
        // press alone.
        Assert.Equal(comesBack, play.Core.GetAllBubbles().Count == 1);
    }

    [Fact]
    public void A_return_behind_a_menu_leaves_the_menu_the_keys()
    {
        using var play = new PlayTest();
        var pad = play.Stage.Presentation.Pad!;
        // The hold lasts until it is disposed. The Lock and Unlock that follow are a pair of their
        // own and must not end it.
        var menu = pad.Hold();
        // A player who is popped gets the buttons locked and unlocked like this.
        pad.Lock();
        pad.Unlock();
        play.Key(Key.Space);
        play.Run(0.2f);
        Assert.Empty(play.Core.GetAllBubbles());
        menu.Dispose();
        // The same key works as soon as the menu has let go, which shows that the hold was what
        // stopped it.
        play.Key(Key.Space);
        play.Run(0.2f);
        Assert.Single(play.Core.GetAllBubbles());
    }

    [Fact]
    public void The_pad_steers_the_player_that_it_is_given()
    {
        using var play = new PlayTest();
        var (pad, friend) = (play.Stage.Presentation.Pad!, play.Core.Players[1]);
        // Up is held before the target changes, so the key that is already down has to carry over
        // to the friend.
        play.Press(Key.Up);
        pad.TargetPlayer = friend;
        var (mine, its) = (play.Me.Position, friend.Position);
        play.Run(0.3f);
        // The user's player may still move a little while stopping, but less than 0.1 cells. The
        // friend has to cover more than 0.3 cells in the same time.
        Assert.True(Vector2.Distance(mine, play.Me.Position) < 0.1f);
        Assert.True(friend.Position.Y > its.Y + 0.3f);
        // Without a target the keys steer nobody, so Space places no bubble for the user's player
        // either.
        pad.TargetPlayer = null;
        play.Key(Key.Space);
        play.Run(0.2f);
        Assert.Empty(play.Core.GetAllBubbles());
    }

    [Fact]
    public void A_click_within_one_frame_walks_there()
    {
        using var play = new PlayTest();
        var goal = play.Me.TargetCoord + (0, 1);
        var pixel = play.PixelOf(goal.Center);
        // Both events come in one call, so the button is already up again when the frame is worked
        // out. The click has to count all the same.
        play.Tell(new PointerButtonEvent(PointerButton.Left, true, pixel), new PointerButtonEvent(PointerButton.Left, false, pixel));
        play.Until(() => play.Me.TargetCoord == goal);
    }

    [Fact]
    public void A_player_who_clicks_as_soon_as_they_are_freed_walks_there()
    {
        using var play = new PlayTest();
        var goal = play.Me.TargetCoord + (0, 1);
        play.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(play.Me);
        play.Run(0.2f);
        // No time runs between the change of state and the click. The player is still getting out
        // of the bubble, so the click has to be kept until they can walk.
        play.Core.ChangePlayerStateForcibly<Player.PlayerOutBalloonState>(play.Me);
        var pixel = play.PixelOf(goal.Center);
        play.Tell(new PointerButtonEvent(PointerButton.Left, true, pixel), new PointerButtonEvent(PointerButton.Left, false, pixel));
        play.Until(() => play.Me.TargetCoord == goal, atMost: 3);
    }

    [Fact]
    public void A_click_before_a_long_stun_is_forgotten()
    {
        const int Stun = 2015011;
        using var play = new PlayTest();
        var (cell, goal) = (play.Me.TargetCoord, play.Me.TargetCoord + (0, 2));
        var pixel = play.PixelOf(goal.Center);
        play.Tell(new PointerButtonEvent(PointerButton.Left, true, pixel), new PointerButtonEvent(PointerButton.Left, false, pixel));
        var (rival, skill) = (play.Core.Players.First(static player => !player.IsMe), SkillTable.GetTableRow(Stun)!);
        // The stun is put on the player directly with the first buff of the rival's skill, so no
        // throw has to hit. No time runs between the click and the stun, so the walk has no chance
        // to finish first.
        var effect = new EffectOfSkillEventData(rival.UID, Stun, 1, cell, ScopeAreaData.EmptyAreaData);
        BuffActivator.Create(play.Core, rival, skill, effect, EBuffGroupType.kGroup1)
            .BeginNamedBuffs(play.Core, rival, play.Me, skill.BuffID01, play.Core.CurrentTimestamp);
        play.Run(0.1f);
        // Without this check the test would also pass if the stun had no effect.
        Assert.False(play.Me.CanHandleControl);
        play.Until(() => play.Me.CanHandleControl, atMost: 10);
        // Two seconds after the stun the player still stands in the old cell. A click is kept over
        // a short wait, as for a player who has just been freed, but not over a long one.
        play.Run(2);
        Assert.Equal(cell, play.Me.TargetCoord);
    }

    [Fact]
    public void A_click_on_an_edge_of_the_own_cell_turns_the_player_there()
    {
        using var play = new PlayTest();
        var cell = play.Me.TargetCoord;
        foreach (var way in DirectionExtension.FourDirections.ToArray())
        {
            // A cell is one unit wide, so 0.35 from the centre is still inside the player's own
            // cell, close to the edge that lies in the given direction.
            play.Tell(new PointerButtonEvent(PointerButton.Left, true, play.PixelOf(cell.Center + way.ToVector2() * 0.35f)));
            play.Run(0.2f);
            play.Tell(new PointerButtonEvent(PointerButton.Left, false, play.PixelOf(cell.Center + way.ToVector2() * 0.35f)));
            play.Run(0.2f);
            // The player faces the edge but has no walking direction left, and the next check
            // allows no more than 0.2 of a drift from the centre.
            Assert.Equal((way, EDirectionType.kNone), (play.Me.Facing, play.Me.Toward));
            Assert.InRange(Vector2.Distance(cell.Center, play.Me.Position), 0, 0.2f);
        }
    }

    [Theory]
    [InlineData(0, 0.8f, false, 0)]
    [InlineData(0.6f, 0.3f, false, 0)]
    [InlineData(0, 0.8f, true, 0)]
    [InlineData(0.4f, 0.8f, false, 1)]
    public void A_click_on_the_rim_of_a_trapped_players_bubble_leads_into_it(float x, float y, bool isFriend, int cellsAbove)
    {
        using var play = new PlayTest();
        // The comparison is read from left to right: whether the teams are equal is itself
        // compared with isFriend. With false this finds a rival, with true a teammate.
        var other = play.Core.Players.First(player => player != play.Me && player.Team == play.Me.Team == isFriend);
        var cell = play.Me.TargetCoord + (0, 1);
        play.Core.PerformSetPlayerPosition(other, cell.Center, StFacingAngle.Up, stopped: true, ignorePass: true);
        play.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(other);
        play.Run(0.1f);
        // The offset is measured from the centre of the trapped player's cell. The points (0, 0.8)
        // and (0.6, 0.3) lie 0.8 and 0.67 away, in neighbouring cells but still on the bubble. The
        // point (0.4, 0.8) is 0.89 away, which is past the rim, so that click means the cell
        // above.
        var pixel = play.PixelOf(cell.Center + new Vector2(x, y));
        play.Tell(new PointerButtonEvent(PointerButton.Left, true, pixel), new PointerButtonEvent(PointerButton.Left, false, pixel));
        play.Run(2);
        Assert.Equal(cell + (0, cellsAbove), play.Me.TargetCoord);
        // The trapped player must be out of the bubble in each case, also when the walk goes on to
        // the cell above.
        Assert.False(other.IsInBalloonState);
    }

    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(false, true)]
    public void After_a_click_on_a_trapped_player_the_player_follows_the_drifting_bubble(bool isFriend, bool isHeld)
    {
        using var play = new PlayTest();
        var other = play.Core.Players.First(player => player != play.Me && player.Team == play.Me.Team == isFriend);
        // The player starts two columns to the left of the trapped one, in the same row, and has
        // to catch up with the bubble as it drifts away to the right.
        play.Core.PerformSetPlayerPosition(play.Me, new StCellCoord(3, 4).Center, StFacingAngle.Up, stopped: true, ignorePass: true);
        var cell = new StCellCoord(5, 4);
        Drift(0);
        play.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(other);
        play.Run(0.1f);
        var pixel = play.PixelOf(cell.Center);
        play.Tell(new PointerButtonEvent(PointerButton.Left, true, pixel));
        // In the held case the pointer stays down over the place where the bubble was at first. It
        // must not draw the player back there.
        if (!isHeld)
            play.Tell(new PointerButtonEvent(PointerButton.Left, false, pixel));
        // The bubble moves 0.1 cells every 0.03 seconds, for at most three cells. The loop ends
        // early when the player has reached it and the other one is out of the bubble.
        for (var way = 0f; way < 3 && other.IsInBalloonState; way += 0.1f)
        {
            Drift(way);
            play.Run(0.03f);
        }
        play.Run(1.5f);
        Assert.False(other.IsInBalloonState);
        Assert.True(play.Me.TargetCoord.X > cell.X, "the player doesn't go back to the pointer");

        // The place is worked out from the start cell each time and not from the last place, so
        // whatever the match does to the trapped player in between doesn't add up.
        void Drift(float way) =>
            play.Core.PerformSetPlayerPosition(other, cell.Center + new Vector2(way, 0), StFacingAngle.Up, stopped: true, ignorePass: true);
    }

    [Fact]
    public void A_click_on_the_arrow_to_the_base_leads_there()
    {
        var plan = PlayTest.Quiet.With(["--mode", "2205"]);
        using var play = new PlayTest(plan with { Players = [.. plan.Players.Select(static player => player with { AILevel = 0 })] });
        play.Run(3.7f);
        foreach (var box in play.Core.GetTileObjects<TileObjectBase>().Where(static thing => thing.CanBreak).ToList())
            play.Core.RemoveObjectFromTile(play.Core.TileAt(box.Coordinate), box, isRemoveInMatch: true);
        // The mark for the touchdown is looked up after the player has got the flag and a moment
        // has run. Single would throw if there were no such mark, or several.
        play.Me.SetFlag(true);
        play.Run(0.1f);
        var (guides, goal) = (play.Stage.View.Guides, play.Stage.View.Guides.Marks.Single(IsGoal).Place);
        // This picks the cell that is farthest from the goal among those that can be walked on, so
        // that the goal is out of reach of an ordinary click and its arrow has to lead there.
        var far = (from x in Enumerable.Range(0, play.Core.Width) from y in Enumerable.Range(0, play.Core.Height) select new StCellCoord(x, y))
            .Where(cell => play.Core.TileAt(cell)!.CanMoveThrough(false, out _)).MaxBy(cell => Vector2.Distance(cell.Center, goal));
        play.Core.PerformSetPlayerPosition(play.Me, far.Center, StFacingAngle.Up, stopped: true, ignorePass: true);
        play.Run(2);
        // The mark is read again, because the player has been moved since and the arrow has to be
        // hit where it is now.
        var pixel = play.PixelOf(guides.FindEdge(guides.Marks.Single(IsGoal).Place));
        play.Tell(new PointerButtonEvent(PointerButton.Left, true, pixel));
        play.Run(1);
        // The button goes up after a second. The player has up to 15 seconds to get within 1.5
        // cells of the goal, so the walk has to go on without the pointer.
        play.Tell(new PointerButtonEvent(PointerButton.Left, false, pixel));
        play.Until(() => Vector2.Distance(play.Me.Position, goal) < 1.5f, atMost: 15);

        static bool IsGoal((ENavigationType Kind, Vector2, Sprite?, TextLayout?) mark) => mark.Kind == ENavigationType.kRugbyTouchDown;
    }

    [Fact]
    public void A_click_round_the_corners_of_a_road_walks_there()
    {
        using var play = new PlayTest(PlayTest.Quiet with { Map = 24 });
        play.Run(3.7f);
        // These are pairs of a start and a goal on map 24. All but the last differ in both column
        // and row, so the player has to turn on the way.
        foreach (var (start, goal) in new[] { ((18, 1), (14, 3)), ((0, 8), (1, 6)), ((14, 2), (17, 0)), ((8, 7), (12, 9)), ((9, 2), (4, 2)) })
        {
            var end = new StCellCoord(goal.Item1, goal.Item2);
            play.Core.PerformSetPlayerPosition(play.Me, new StCellCoord(start.Item1, start.Item2).Center, StFacingAngle.Up, stopped: true, ignorePass: true);
            play.Run(1);
            // The pixel is worked out after the player has been moved and a second has run, since
            // it depends on what the view shows by then.
            var pixel = play.PixelOf(end.Center);
            play.Tell(new PointerButtonEvent(PointerButton.Left, true, pixel), new PointerButtonEvent(PointerButton.Left, false, pixel));
            play.Until(() => play.Me.TargetCoord == end, atMost: 8);
            play.Run(1);
            // Until stops at the first moment in the goal cell. Checking again a second later
            // finds a player who walks past it or turns back.
            Assert.Equal(end, play.Me.TargetCoord);
        }
    }

    [Theory]
    [InlineData(4)]
    [InlineData(6)]
    public void A_click_behind_boxes_leads_to_the_first_one_but_not_into_water(int rows)
    {
        using var play = new PlayTest();
        var corner = play.Me.TargetCoord;
        // The boxes stand three to five cells above the start, so the player can get as far as two
        // cells above it. With 4 rows the click hits a box, with 6 the free cell behind the boxes.
        var (beforeBox, behindBoxes) = (corner + (0, 2), corner + (0, rows));
        Click(new StCellCoord(7, 4), corner + (-1, 2));
        Click(behindBoxes, beforeBox);
        // Clicking once more from the cell before the box must leave the player there.
        Click(behindBoxes, beforeBox);
        // The bubble lies right before the first box. The player then steps aside to the cell left
        // of the start, out of its column.
        play.Key(Key.Space);
        Click(corner + (-1, 0), corner + (-1, 0));
        // The player's own bubble is about to flood the cell that comes next.
        Click(behindBoxes, corner);
        // This time the button stays down, so the click still counts when the bubble bursts. The
        // player then walks into the cell that the first box has left, three above the start, and
        // must not be caught by the water.
        play.Tell(new PointerButtonEvent(PointerButton.Left, true, play.PixelOf(behindBoxes.Center)));
        play.Until(() => play.Me.TargetCoord == beforeBox + (0, 1), atMost: 5);
        Assert.False(play.Me.IsInBalloonState);

        void Click(StCellCoord cell, StCellCoord end)
        {
            var pixel = play.PixelOf(cell.Center);
            play.Tell(new PointerButtonEvent(PointerButton.Left, true, pixel), new PointerButtonEvent(PointerButton.Left, false, pixel));
            play.Run(1);
            Assert.Equal(end, play.Me.TargetCoord);
        }
    }

    [Fact]
    public void A_held_click_behind_a_box_makes_it_hop_once_and_leads_on_when_it_bursts()
    {
        using var play = new PlayTest();
        var box = LeaveOneBox(play);
        // The click aims two cells past the box, at a cell that LeaveOneBox has cleared. The
        // button stays down for the rest of the test.
        play.Tell(new PointerButtonEvent(PointerButton.Left, true, play.PixelOf((box.Coordinate + (0, 2)).Center)));
        play.Run(0.1f);
        Assert.NotEqual(default, play.Stage.View.Objects.Sway(box, out _));
        play.Run(1);
        // After a second the box is still again although the button is held, so the hop isn't
        // repeated. The player waits in the cell right before the box.
        Assert.Equal((default, box.Coordinate + (0, -1)), (play.Stage.View.Objects.Sway(box, out _), play.Me.TargetCoord));
        // The box is destroyed through the event that the match uses, without a bubble that could
        // hurt the player. The held click then has to lead on to the cell behind it without a new
        // press.
        play.Core.Events.SendEvent(new DestroyedObjectsEventData([new(box.UID, 0, null, 0)], 0));
        play.Run(1.5f);
        Assert.Equal(box.Coordinate + (0, 2), play.Me.TargetCoord);
    }

    [Fact]
    public void A_player_does_not_set_off_when_a_burst_opens_the_way_to_a_trapped_rival()
    {
        using var play = new PlayTest();
        var (box, rival) = (LeaveOneBox(play), play.Core.Players.First(player => player.Team != play.Me.Team));
        play.Core.SetPlayerPosition(rival, (box.Coordinate + (0, 2)).Center);
        play.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(rival);
        play.Run(0.1f);
        var pixel = play.PixelOf(rival.Position);
        // The button is let go at once, unlike in the test of the held click. The click is used up
        // when the player stops at the box.
        play.Tell(new PointerButtonEvent(PointerButton.Left, true, pixel), new PointerButtonEvent(PointerButton.Left, false, pixel));
        play.Run(1);
        play.Core.Events.SendEvent(new DestroyedObjectsEventData([new(box.UID, 0, null, 0)], 0));
        play.Run(1.5f);
        // When the box is gone the player still waits before it and the rival is still trapped. An
        // old click must not send the player off on their own.
        Assert.Equal((box.Coordinate + (0, -1), true), (play.Me.TargetCoord, rival.IsInBalloonState));
    }

    [Fact]
    public void A_player_who_is_warped_on_the_way_to_a_click_stays_at_the_exit()
    {
        using var play = new PlayTest();
        ClearBoard(play);
        play.Core.SetPlayerPosition(play.Me, new StCellCoord(2, 2).Center);
        play.Run(0.2f);
        var (pixel, exit) = (play.PixelOf(new StCellCoord(8, 2).Center), new StCellCoord(6, 6));
        play.Tell(new PointerButtonEvent(PointerButton.Left, true, pixel), new PointerButtonEvent(PointerButton.Left, false, pixel));
        play.Run(0.3f);
        // The player has to be on the way when the warp comes. If they had already arrived,
        // staying at the exit would prove nothing.
        Assert.NotEqual(EDirectionType.kNone, play.Me.Toward);
        play.Core.SetPlayerPosition(play.Me, exit.Center);
        play.Run(1);
        // The rest of the way to (8, 2) is dropped. The player neither walks on from (6, 6) nor
        // goes back.
        Assert.Equal(exit, play.Me.TargetCoord);
    }

    [Fact]
    public void With_reversed_controls_a_held_click_leads_as_far_as_the_click_and_no_farther()
    {
        using var play = new PlayTest();
        ClearBoard(play);
        var start = new StCellCoord(6, 4);
        play.Core.SetPlayerPosition(play.Me, start.Center);
        play.Core.AppendBuffs(play.Me, skillId: 0, EBuffGoodness.kBad, duration: 8, play.Core.CurrentTimestamp, EBuffType.kReverseController);
        play.Run(0.2f);
        play.Tell(new PointerButtonEvent(PointerButton.Left, true, play.PixelOf((start + (-2, 0)).Center)));
        play.Run(2);
        // The click is two cells to the left, so the player goes two to the right, from (6, 4) to
        // (8, 4). If the held pointer were measured again from there, it would be four cells to
        // the left and would lead on to (12, 4).
        Assert.Equal(start + (2, 0), play.Me.TargetCoord);
    }

    [Fact]
    public void A_player_whose_controls_are_reversed_on_the_way_to_a_click_turns_back()
    {
        using var play = new PlayTest();
        ClearBoard(play);
        play.Core.SetPlayerPosition(play.Me, new StCellCoord(6, 4).Center);
        play.Run(0.2f);
        var pixel = play.PixelOf(new StCellCoord(11, 4).Center);
        play.Tell(new PointerButtonEvent(PointerButton.Left, true, pixel), new PointerButtonEvent(PointerButton.Left, false, pixel));
        play.Run(0.3f);
        // The controls are reversed after 0.3 seconds of walking to the right from column 6. The
        // player has to end to the left of that column, so the way still to go is turned round and
        // not just broken off.
        play.Core.AppendBuffs(play.Me, skillId: 0, EBuffGoodness.kBad, duration: 8, play.Core.CurrentTimestamp, EBuffType.kReverseController);
        play.Run(2);
        Assert.InRange(play.Me.TargetCoord.X, 0, 5);
    }

    [Fact]
    public void An_aimed_skill_is_armed_by_its_button_and_used_or_called_off_by_the_next_click()
    {
        using var play = Aiming(out var pad, out var aimed);
        var cell = new StCellCoord(10, 2);
        Arm();
        Click(new Vector2(640, 700));
        // This click picks no cell, so the skill is called off, which is reported as null.
        Assert.Equal([null], aimed);

        Arm();
        var button = pad.PadController.Model.Skills[0].Place.GetPosition();
        // The button's place counts from the middle of the canvas. Half of the canvas size is
        // added to count from its corner, and the scale then turns canvas units into pixels. The
        // point is 40 units to the left of the button's place, and a click there calls the skill
        // off too.
        Click((new Vector2(button.X - 40, button.Y) + play.Host.Screen.CanvasSize / 2) * play.Host.Screen.CanvasScale);
        Assert.Equal([null, null], aimed);

        Arm();
        // The preparation is cancelled in the match itself and not by a click. The pad has to
        // notice this and disarm, or the next click on the board would be taken for a target.
        play.Me.GetPrepareKivSkill(AimedSkill)!.Cancel(default);
        play.Run(0.1f);
        Assert.False(pad.IsArmed);

        Arm();
        Click(play.PixelOf(cell.Center));
        Assert.Equal(cell, aimed[^1]);
        Assert.False(pad.IsArmed);

        void Arm()
        {
            // The skill has to be ready again before each round, because the rounds before have
            // called it off.
            play.Until(() => pad.PadController.Model.Skills[0].Ready);
            play.Run(0.5f);
            play.Click("skill1");
            play.Run(0.6f);
            play.See("INGAMEUI:MSG_PICK_CELL");
        }

        void Click(Vector2 pixel)
        {
            play.Tell(new PointerButtonEvent(PointerButton.Left, true, pixel));
            play.Tell(new PointerButtonEvent(PointerButton.Left, false, pixel));
        }
    }

    [Fact]
    public void A_skill_that_gets_ready_behind_a_hidden_pad_shows_it_when_the_pad_is_back()
    {
        using var play = new PlayTest();
        var pad = play.Stage.Presentation.Pad!;
        var skill = pad.PadController.Model.Skills[0];
        Assert.True(skill.Cooling.Value);
        pad.IsActivated = false;
        // The charge is read from the match, because the model of a hidden pad doesn't tell. The
        // check below shows that it still isn't ready there.
        play.Until(() => play.Me.TryGetSkillAvailability(play.Me.SuperSkillId, out _, out var ratio) && ratio >= 1, atMost: 60);
        play.Run(0.1f);
        Assert.False(skill.Ready.Value);
        pad.IsActivated = true;
        // A moment after the pad is back, the model has to catch up with what the match knew all
        // along.
        play.Run(0.1f);
        Assert.True(skill.Ready.Value);
    }

    [Fact]
    public void A_skill_is_described_to_a_mouse_that_rests_on_it_but_not_after_a_click()
    {
        using var play = new PlayTest();
        var skill = play.Stage.Presentation.Pad!.PadController.Model.Skills[0];
        play.Click("skill1");
        // The mouse rests on the button for a second after the click, and no text may appear.
        play.Run(1);
        Assert.False(skill.TipShown.Value);
        // The pointer has to leave the button first, so that its return counts as a new rest.
        play.Tell(new PointerMoveEvent(play.PixelOf(play.Me.Position)));
        var place = skill.Place.GetPosition();
        play.Tell(new PointerMoveEvent((new Vector2(place.X, place.Y) + play.Host.Screen.CanvasSize / 2) * play.Host.Screen.CanvasScale));
        // The text is still missing after 0.8 seconds and is there after 1.3. Seven seconds later
        // it has gone by itself, although the mouse hasn't moved.
        play.Run(0.8f);
        Assert.False(skill.TipShown.Value);
        play.Run(0.5f);
        Assert.True(skill.TipShown.Value);
        play.Run(7);
        Assert.False(skill.TipShown.Value);
    }

    [Fact]
    public void A_free_player_who_presses_the_pin_reads_what_it_is_for()
    {
        using var play = new PlayTest();
        var pin = play.Stage.Presentation.Pad!.PadController.Model.Skills[1];
        play.Run(1);
        Assert.False(pin.TipShown);
        // The pin is of use in a bubble. A free player who presses its key gets the text in place
        // of an effect.
        play.Key(Key.D1);
        play.Run(0.2f);
        Assert.True(pin.TipShown);
    }

    [Fact]
    public void A_player_sees_which_skills_work_in_a_bubble_right_after_it_and_in_a_stun()
    {
        const int Dart = 2001011;
        var players = PlayTest.Quiet.Players;
        // The first player is the user's. The others keep the quiet setup, so that the test alone
        // decides when the player is trapped, freed or stunned.
        using var play = new PlayTest(PlayTest.Quiet with { Players = [players[0] with { Skill2 = Dart, IsTraining = true }, .. players.Skip(1)] });
        var (pin, dart) = (play.Stage.Presentation.Pad!.PadController.Model.Skills[1], play.Stage.Presentation.Pad!.PadController.Model.Skills[2]);
        play.Until(() => play.Core.CurrentTime > 1 && dart.Ready && pin.Ready);
        play.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(play.Me);
        play.Run(0.1f);
        Assert.True(pin.Ready && !dart.Ready);
        // The dart can't be used in the bubble, so this press would be answered with a text. The
        // player is freed 0.1 seconds later, and the check further down makes sure that the text
        // doesn't follow then.
        play.Key(Key.D2);
        play.Run(0.1f);
        play.Core.ChangePlayerStateForcibly<Player.PlayerOutBalloonState>(play.Me);
        play.Run(0.1f);
        Assert.True(dart.Dark && !dart.Ready, "a player who has just been freed can't use skills yet");
        Assert.True(play.Stage.Presentation.Pad!.PadController.Model.BubbleDark);
        // Leaving the bubble is a state of its own. The dart and the bubble button stay dark until
        // the player is back in the neutral state.
        play.Until(() => play.Me.State is Player.PlayerNeutralState, atMost: 1);
        play.Run(0.1f);
        Assert.True(dart.Ready);
        Assert.False(dart.TipShown, "the answer to a press in the bubble would come too late");
        play.Core.AppendBuffs(play.Me, 0, EBuffGoodness.kBad, 0.5f, play.Core.CurrentTimestamp, EBuffType.kStun, EBuffType.kDisableMove);
        play.Run(0.1f);
        Assert.True(dart.Dark && !dart.Ready);
        // The stun lasts 0.5 seconds. Together with the 0.1 from above 0.7 have run, so it is
        // over.
        play.Run(0.6f);
        Assert.True(dart.Ready);
    }

    /// <summary>These are the effects of most stuns, and those of the skills Ice Cube and Shell on the player who uses them.</summary>
    [Theory]
    [InlineData(EBuffGoodness.kBad, EBuffType.kStun, EBuffType.kDisableMove, EBuffType.kDisableUseSkill)]
    [InlineData(EBuffGoodness.kGood, EBuffType.kInvincible, EBuffType.kDisableMove, EBuffType.kDisableUseSkillNoPurify, EBuffType.kDisableUseSkill)]
    [InlineData(EBuffGoodness.kGood, EBuffType.kInvincible, EBuffType.kDisableMove)]
    public void A_skill_is_dark_as_long_as_the_match_refuses_it(EBuffGoodness goodness, params EBuffType[] buffs)
    {
        const int Dart = 2001011;
        var players = PlayTest.Quiet.Players;
        using var play = new PlayTest(PlayTest.Quiet with { Players = [players[0] with { Skill2 = Dart, IsTraining = true }, .. players.Skip(1)] });
        var dart = play.Stage.Presentation.Pad!.PadController.Model.Skills[2];
        play.Until(() => play.Core.CurrentTime > 1 && dart.Ready);
        // The last of the three sets has no type that forbids skills by itself, and the button has
        // to be dark with it too. The buffs last 0.5 seconds, so they hold at the first check and
        // are over at the second, after 0.7.
        play.Core.AppendBuffs(play.Me, 0, goodness, 0.5f, play.Core.CurrentTimestamp, buffs);
        play.Run(0.1f);
        Assert.True(dart.Dark && !dart.Ready);
        play.Run(0.6f);
        Assert.True(dart.Ready);
    }

    [Fact]
    public void The_super_skill_is_dark_while_the_player_rides_on_its_toad()
    {
        const int ToadRide = 1016011;
        var players = PlayTest.Quiet.Players;
        using var play = new PlayTest(PlayTest.Quiet with { Players = [players[0] with { SuperSkill = ToadRide, IsTraining = true }, .. players.Skip(1)] });
        var toad = play.Stage.Presentation.Pad!.PadController.Model.Skills[0];
        play.Until(() => play.Core.CurrentTime > 1 && toad.Ready);
        play.Key(Key.D3);
        // Waiting for the neutral state as well makes sure that the button is dark because of the
        // ride, and not because the player is still busy using the skill.
        play.Until(() => play.Me.Riding is not EmptyVehicle && play.Me.State is Player.PlayerNeutralState, atMost: 2);
        play.Run(1);
        Assert.True(toad.Dark && !toad.Ready);
    }

    [Fact]
    public void A_locked_skill_neither_counts_down_nor_gets_ready()
    {
        using var play = new PlayTest();
        var pad = play.Stage.Presentation.Pad!;
        var skill = pad.PadController.Model.Skills[0];
        Assert.True(skill.Cooling.Value);
        // The lock is put on while the skill is cooling down, so the countdown that is already
        // shown has to disappear.
        pad.LockGamepadComponent(GamepadComponentType.kSuperSkill, isForever: true);
        play.Run(0.1f);
        Assert.False(skill.Cooling.Value);
        // The value 1 just gets the loop started, and each pass replaces it with the time that the
        // match still counts. The match goes on counting behind the lock, and the loop ends when
        // nothing is left.
        for (var left = 1f; left > 0; play.Run(0.1f))
        {
            Assert.False(skill.Ready.Value);
            play.Me.TryGetSkillAvailability(play.Me.SuperSkillId, out left, out _);
        }
        Assert.False(skill.Ready.Value || skill.Cooling.Value);
    }

    [Fact]
    public void A_skill_that_gets_ready_while_the_pad_is_locked_is_called_after_it()
    {
        using var play = new PlayTest();
        var pad = play.Stage.Presentation.Pad!;
        var skill = pad.PadController.Model.Skills[0];
        using (pad.Hold())
        {
            // The skill gets ready in the match while the pad is held, and the pad must neither
            // show nor call it yet.
            play.Until(() => play.Me.TryGetSkillAvailability(play.Me.SuperSkillId, out _, out var ratio) && ratio >= 1, atMost: 60);
            play.Run(0.1f);
            Assert.False(skill.Ready || skill.Called);
        }
        play.Run(0.1f);
        // The call has to be made up for after the hold, or the player would miss that the skill
        // got ready.
        Assert.True(skill.Ready && skill.Called);
    }

    [Theory]
    [InlineData("lock", true)]
    [InlineData("menu", false)]
    [InlineData("pop", false)]
    public void A_skill_that_is_ready_is_announced_again_only_after_a_lock(string cause, bool isAnnounced)
    {
        using var play = new PlayTest();
        var pad = play.Stage.Presentation.Pad!;
        var skill = pad.PadController.Model.Skills[1];
        play.Until(() => skill.Ready, atMost: 60);
        // The first announcement has to be over, or it would be taken for a second one below.
        play.Run(1);
        Assert.False(IsAnnounced());
        if (cause == "lock")
            pad.Lock();
        // A menu takes a hold on the pad and the "lock" case calls Lock. Both hide the ready skill
        // for a while, but only after the lock is it announced again.
        var menu = cause == "menu" ? pad.Hold() : null;
        if (cause == "pop")
            Assert.True(((SingleGameCore)play.Core).TryPop(play.Me));
        play.Run(0.1f);
        Assert.False(IsShownReady());
        if (cause == "lock")
            pad.Unlock();
        menu?.Dispose();
        // Nothing in the test brings the pad back after a pop. That is left to the match, so this
        // waits up to 20 seconds.
        play.Until(IsShownReady, atMost: 20);
        Assert.Equal(isAnnounced, IsAnnounced());

        bool IsShownReady() => pad.PadController.Model.Shown && skill.Ready;
        // The name of the clip alone isn't enough, as the animator can rest on it. A speed above
        // zero means that it is playing.
        bool IsAnnounced() => skill.Animator.GetCurrentAnimatorStateInfo() is { Clip: "Ready", Speed: > 0 };
    }

    [Fact]
    public void A_forced_target_also_binds_the_keys()
    {
        using var play = Aiming(out var pad, out var aimed);
        // The target is set before the key goes down. The key picks no cell of its own then, and
        // the skill has to go to (3, 3) when it is let go.
        pad.SetSuperskillTargetForcibly(new StCellCoord(3, 3));
        play.Press(Key.D3);
        play.Run(0.6f);
        play.See("INGAMEUI:MSG_AIM");
        play.Release(Key.D3);
        Assert.Equal([new StCellCoord(3, 3)], aimed);
    }

    [Fact]
    public void While_the_player_aims_the_text_about_another_skill_leaves_the_place_to_the_hint()
    {
        using var play = Aiming(out var pad, out _);
        // The key of the other skill brings up a text first. Without the check that it is shown,
        // its absence later would prove nothing.
        play.Key(Key.D1);
        play.Run(0.2f);
        Assert.True(pad.ShowsTip);
        play.Press(Key.D3);
        play.Run(0.6f);
        play.See("INGAMEUI:MSG_AIM");
        Assert.False(pad.ShowsTip);
    }

    [Fact]
    public void A_skill_whose_key_is_let_go_during_a_pause_is_used_after_it()
    {
        using var play = Aiming(out _, out var aimed);
        play.Press(Key.D3);
        play.Run(0.6f);
        play.Key(Key.Escape);
        play.See("MM_POPUP:WORD_PAUSE");
        // The key goes up while the clock stands still. The release must not get lost, and the
        // skill is used once the match runs again.
        play.Release(Key.D3);
        play.Click("Stay");
        play.Until(() => !play.Host.Clock.IsPaused, atMost: 5);
        play.Run();
        Assert.NotNull(Assert.Single(aimed));
    }

    [Fact]
    public void A_skill_that_was_armed_by_a_click_can_be_used_by_its_key()
    {
        using var play = Aiming(out var pad, out var aimed);
        play.Click("skill1");
        play.Run(0.6f);
        Assert.True(pad.IsArmed);
        play.Key(Key.D3);
        play.Run();
        // A cell and not null shows that the key has used the skill, where calling it off would
        // have reported null.
        Assert.NotNull(Assert.Single(aimed));
        Assert.False(pad.IsArmed, "the next click on the board walks");
    }

    [Fact]
    public void Hints_name_the_keys_that_the_player_has()
    {
        var keys = new GameKeys { Left = [Key.A], Right = [Key.D], Up = [Key.W], Down = [Key.S], Bubble = [Key.F], BasicSkill1 = [Key.R] };
        var players = PlayTest.Quiet.Players;
        using var play = new PlayTest(PlayTest.Quiet with { Keys = keys, Players = [players[0] with { IsTraining = true }, .. players.Skip(1)] });
        // Here the hint names the keys for walking. In the bubble, further down, it has to name R,
        // the key that this player has for the first skill.
        play.See("W A S D");
        play.Until(() => play.Core.CurrentTime > 3);
        play.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(play.Me);
        play.Run(0.1f);
        Assert.Contains("R", play.Stage.Presentation.Info.Hint.Value);
    }

    [Fact]
    public void Arrows_move_the_mark_of_a_charging_skill()
    {
        using var play = Aiming(out _, out var aimed);
        play.Press(Key.Left);
        play.Run(0.1f);
        play.Press(Key.D3);
        // A key that was held for walking doesn't move the mark.
        play.Run(0.8f);
        // The player walked to the left before the skill began to charge, so the cell is read
        // after that. The result is counted from here.
        var start = play.Me.TargetCoord;
        play.Release(Key.Left);
        play.Key(Key.Up);
        play.Key(Key.Up);
        play.Key(Key.Right);
        Assert.Equal(start, play.Me.TargetCoord);
        play.Release(Key.D3);
        // The presses add up to two cells up and one to the right. The skill lands at (-2, 2) from
        // the player, so the mark started three cells to the left, at (-3, 0).
        Assert.Equal([start + (-2, 2)], aimed);
    }

    /// <summary>
    /// The price is 30. Tickets are used first. Without any, 30 is just enough money and 29 is not,
    /// which locks the skill. Once IsPaid returns true there is no cost left in any of these cases.
    /// </summary>
    [Theory]
    [InlineData(2, 0, SkillCost.ECostMode.kTicket)]
    [InlineData(0, 30, SkillCost.ECostMode.kAlternative)]
    [InlineData(0, 29, SkillCost.ECostMode.kLocked)]
    public void Money_pays_once_the_tickets_are_gone(int tickets, long money, SkillCost.ECostMode mode) =>
        Assert.Equal((mode, SkillCost.ECostMode.kNone), (new SkillCost(AimedSkill, () => tickets, () => 30, () => money).Mode,
            new SkillCost(AimedSkill, () => tickets, () => 30, () => money) { IsPaid = () => true }.Mode));

    [Fact]
    public void Another_skill_on_the_button_is_free()
    {
        using var play = new PlayTest();
        var button = EInputType.kNormalSkill01Button;
        // There are no tickets and no money against a price of 30, so the player's own skill on
        // this button is locked.
        var cost = new SkillCost(play.Me.GetSkillIdFromInputType(button), () => 0, () => 30, () => 0);
        // This second pad is made for the test and isn't the one on the stage, so Update has to be
        // called by hand after each change.
        using var pad = new GamePadView(play.Host, play.Stage.View, new() { BasicSkill1 = new(Cost: cost) }) { IsActivated = true };
        var model = pad.PadController.Model.Skills[1];
        pad.Update();
        Assert.Equal((false, true), (model.AlterShown.Value, model.Locked.Value));
        // The cost belongs to the id of the skill and not to the button. Another skill in its
        // place is free, and the lock returns when the player's own skill does.
        play.Core.ChangePlayerSkill(play.Me, button, ESkillClassType.kNormalSkill, AimedSkill);
        pad.Update();
        Assert.Equal((false, false), (model.AlterShown.Value, model.Locked.Value));
        play.Core.ResetPlayerSkill(play.Me, button);
        pad.Update();
        Assert.True(model.Locked);
    }

    [Fact]
    public void F11_and_alt_enter_switch_full_screen_and_press_nothing()
    {
        using var game = new ClientHost();
        game.Key(Key.F11);
        Assert.True(game.Host.Platform.FullScreen);
        game.Tell(new KeyEvent(Key.LeftAlt, true), new KeyEvent(Key.Return, true));
        Assert.False(game.Host.Platform.FullScreen);
        // The Return key has done its work as part of the shortcut and must not count as a press
        // for whatever is on the screen.
        Assert.False(game.Host.Input.WasPressed(Key.Return));
    }

    [Fact]
    public void A_press_on_a_control_of_the_locked_pad_is_none_on_the_board_later()
    {
        using var play = new PlayTest();
        var pad = play.Stage.Presentation.Pad!;
        pad.Lock();
        var (place, button) = (play.Me.Position, pad.PadController.Model.Skills[0].Place.GetPosition());
        var pixel = (new Vector2(button.X, button.Y) + play.Host.Screen.CanvasSize / 2) * play.Host.Screen.CanvasScale;
        // The press begins on a skill button while the pad is locked, and the pointer stays down
        // past the unlocking. The player must not walk to the spot behind the button then.
        play.Tell(new PointerButtonEvent(PointerButton.Left, true, pixel));
        play.Run(0.2f);
        pad.Unlock();
        play.Run(0.5f);
        Assert.Equal(place, play.Me.Position);
    }

    [Fact]
    public void A_friend_at_the_keyboard_plays_on_while_the_user_waits()
    {
        var keys = new GameKeys
        {
            Left = [Key.J], Right = [Key.L], Up = [Key.I], Down = [Key.K],
            Bubble = [Key.U], BasicSkill1 = [Key.O], BasicSkill2 = [Key.P], SuperSkill = [Key.H],
        };
        var players = PlayTest.Quiet.Players;
        // The second player gets keys of their own, none of which the test shares with the user's.
        using var play = new PlayTest(PlayTest.Quiet with { Players = [players[0], players[1] with { Keys = keys }, .. players.Skip(2)] });
        play.Until(() => play.Core.CurrentTime > 0.2f);
        var (pad, friend) = (play.Stage.Presentation.Pad!, play.Core.Players[1]);
        play.Press(Key.I);
        play.Press(Key.Up);
        // The friend has to be well under way before the lock. The positions are read after it, so
        // the user's player has to stay exactly where they are.
        play.Until(() => friend.Position.Y > 0.8f);
        pad.Lock();
        var (mine, its) = (play.Me.Position, friend.Position);
        play.Run(0.3f);
        Assert.Equal(mine, play.Me.Position);
        Assert.True(friend.Position.Y > its.Y + 0.5f);
        play.Key(Key.U);
        play.Run(0.1f);
        Assert.Equal(friend.UID, Assert.Single(play.Core.GetAllBubbles()).OwnerUID);
    }

    [Fact]
    public void The_marks_of_a_held_skill_stay_while_others_are_used_and_follow_the_player()
    {
        const int Umbrella = 2003011, Dart = 2001011;
        var keys = new GameKeys
        {
            Left = [Key.J], Right = [Key.L], Up = [Key.I], Down = [Key.K],
            Bubble = [Key.U], BasicSkill1 = [Key.O], BasicSkill2 = [Key.P], SuperSkill = [Key.H],
        };
        var players = PlayTest.Quiet.Players.Select(player => player with { IsTraining = true, Skill1 = Umbrella, Skill2 = Dart }).ToArray();
        using var play = new PlayTest(PlayTest.Quiet with { Players = [players[0], players[1] with { Keys = keys }, .. players.Skip(2)] });
        StSkillDirectionData? shown = null;
        // This keeps what the view was last asked to show: a show task replaces the aim, a hide
        // task clears it, and any other task leaves it as it is.
        play.Core.OnPushViewTask += task => shown = task is ShowSkillDirectionsViewTask { SkillDirectionData: var aim } ? aim
            : task is HideSkillDirectionsViewTask ? null : shown;
        play.Until(() => play.Me.CanUseSkill(Dart) == PlayerResultType.kSuccess);
        // The player is put in the lowest row, where aiming up has cells to reach and aiming down
        // has none.
        var start = play.Core.Tiles.First(tile => tile.Coordinate.Y == 0 && tile.CanPass);
        play.Core.PerformSetPlayerPosition(play.Me, start.Coordinate.Center, StFacingAngle.Up, stopped: true, ignorePass: true);
        play.Press(Key.D2);
        play.Run(0.7f);
        Assert.Equal(EDirectionType.kUp, shown?.DirectionType);
        // While D2 is held the user uses another skill, and the friend uses the same one with O.
        // Neither may take away the marks of the dart.
        play.Key(Key.D1);
        play.Key(Key.O);
        play.Run(0.3f);
        Assert.Equal((1, 1), (UsesOf(play.Me, Umbrella), UsesOf(play.Core.Players[1], Umbrella)));
        Assert.Equal(EDirectionType.kUp, shown?.DirectionType);
        // Below the lowest row the dart reaches nothing.
        play.Key(Key.Down);
        play.Run(0.1f);
        Assert.Null(shown);
        play.Key(Key.Up);
        play.Run(0.1f);
        // The marks come back when the dart can reach something again, so losing them for a while
        // hasn't ended the charging.
        Assert.Equal(EDirectionType.kUp, shown?.DirectionType);
        play.Release(Key.D2);
        play.Run(0.1f);
        Assert.Null(shown);
        Assert.Equal(1, UsesOf(play.Me, Dart));

        static int UsesOf(Player player, int skill) => player.PlayerSkillStatusInfos[skill].UseCount;
    }

    [Fact]
    public void Two_people_at_one_keyboard_each_see_the_target_of_their_skill()
    {
        var keys = new GameKeys { Left = [Key.J], Right = [Key.L], Up = [Key.I], Down = [Key.K], Bubble = [Key.U], SuperSkill = [Key.H] };
        var players = PlayTest.Quiet.Players.Select(player => player with { IsTraining = true, SuperSkill = AimedSkill }).ToArray();
        using var play = new PlayTest(PlayTest.Quiet with { Players = [players[0], players[1] with { Keys = keys }, .. players.Skip(2)] });
        StCellCoord[] aimed = [default, default];
        // The cells are kept by the player's UID, which has to be 0 or 1 here. An empty area
        // leaves the last cell in place, so that the test can still ask about it after the marks
        // are gone.
        play.Core.Events.RegisterEventCallback<ShowChargingSkillAreaEventData>(area =>
            aimed[area.PlayerUID] = area.AreaCoordList.Count > 0 ? area.AreaCoordList[0] : aimed[area.PlayerUID]);
        play.Until(() => play.Core.Players.Take(2).All(player => player.CanUseSkill(AimedSkill) == PlayerResultType.kSuccess));
        play.Press(Key.D3);
        play.Run(0.2f);
        play.Press(Key.H);
        play.Run(0.2f);
        Assert.Equal([true, true], aimed.Select(IsMarked));
        // The landing itself is marked for a moment.
        play.Release(Key.H);
        // The friend's skill has landed by then and its mark has to be gone. The user still holds
        // D3, so the user's mark has to stay.
        play.Run(2);
        Assert.Equal([true, false], aimed.Select(IsMarked));

        bool IsMarked(StCellCoord cell) => play.Stage.View.Danger.ShadeOf(cell).A > 0;
    }

    /// <summary>Leaves one of the boxes above the user's player, and returns it. Two cells are free before it, and two behind it.</summary>
    private static TileObjectBase LeaveOneBox(PlayTest play)
    {
        // The boxes four and five cells above the player go, and the one at three stays. The cells
        // count from where the player stands, so this has to run before the player moves.
        foreach (var y in (int[])[4, 5])
            play.Core.RemoveObjectFromTile(play.Core.TileAt(play.Me.TargetCoord + (0, y)), BoxAt(y), isRemoveInMatch: true);
        return BoxAt(3);

        // Single throws unless exactly one thing in the cell can break, so a changed board shows
        // up here and not as a puzzling failure later.
        TileObjectBase BoxAt(int y) => play.Core.TileAt(play.Me.TargetCoord + (0, y))!.ObjectCaches.Single(static thing => thing.CanBreak);
    }

    /// <summary>
    /// Removes the objects from all tiles, not just the boxes, so that nothing blocks a straight
    /// way. The list is copied first because removing changes what is being enumerated.
    /// </summary>
    private static void ClearBoard(PlayTest play)
    {
        foreach (var thing in play.Core.GetTileObjects<TileObjectBase>().ToList())
            play.Core.RemoveObjectFromTile(play.Core.TileAt(thing.Coordinate), thing, isRemoveInMatch: true);
    }

    /// <summary>
    /// Starts a match in which the user's super skill is aimed at a cell, and returns when it is
    /// ready. The list fills as skill buttons are let go, with null for a skill that was called
    /// off. The caller has to dispose the match that is returned.
    /// </summary>
    private static PlayTest Aiming(out GamePadView pad, out List<StCellCoord?> aimed)
    {
        var players = PlayTest.Quiet.Players;
        var play = new PlayTest(PlayTest.Quiet with { Players = [players[0] with { SuperSkill = AimedSkill, IsTraining = true }, .. players.Skip(1)] });
        // A lambda can't capture an out parameter, so the callback below writes to the same list
        // through this local variable.
        var cells = aimed = [];
        play.Core.Events.RegisterEventCallback<UserSkillButtonUpEventData>(up => cells.Add(up.SelectedCellCoord));
        var skill = (pad = play.Stage.Presentation.Pad!).PadController.Model.Skills[0];
        play.Until(() => play.Core.CurrentTime > 1 && skill.Ready);
        return play;
    }
}
