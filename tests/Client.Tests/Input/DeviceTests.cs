/*
 * Plays raw device events (keys, mouse, game pad, touch) into a match and checks what the
 * simulation makes of them. A test creates its own PlayTest, tells it events, advances time with
 * Run, Until or Step, and then reads the player, the board or the moves that were sent. Record
 * collects those moves from UserMoveInputEventData, so it has to be called before the input that a
 * test wants to see. Pressing and releasing are separate events, so a test can leave a key, button
 * or finger down while something else happens.
 */
using System.Numerics;
using Kiv.Client.Tests.Play;
using Kiv.Client.Tutorials;
using Kiv.Client.Util;
using Kiv.Common;
using Kiv.Engine.Input;
using Kiv.Simulation.Board;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Events;
using Kiv.Tables.Skills;
using Xunit;

namespace Kiv.Client.Tests.Input;

public class DeviceTests
{
    [Fact]
    public void The_direction_follows_from_the_keys_that_are_held()
    {
        using var play = new PlayTest();
        var told = Record(play);

        // Angles count clockwise from up: Right gives 90, Right with W gives 45, and W alone gives
        // 0. Down then cancels W, which is told as a stop. Letting go of Down brings 0 back, and
        // letting go of W ends with another stop.
        play.Press(Key.Right);
        play.Press(Key.W);
        play.Run(0.2f);
        play.Release(Key.Right);
        play.Press(Key.Down);
        play.Release(Key.Down);
        play.Release(Key.W);

        // Two opposite keys cancel each other out. A key that stays down sends no further input.
        Assert.Equal(["90", "45", "0", "stop", "0", "stop"], told);
        // The keys may steer nobody but the user's player.
        Assert.All(play.Core.Players, player => Assert.True(player.IsMe || player.Toward == EDirectionType.kNone));
    }

    [Fact]
    public void Nothing_sticks_when_the_window_loses_its_focus()
    {
        using var play = new PlayTest();
        var told = Record(play);
        // The skill must be fully charged before its key goes down. Otherwise the last check
        // couldn't tell a skill that was called off from one that was used.
        play.Until(() => play.Me.TryGetSkillAvailability(play.Me.SuperSkillId, out _, out var ratio) && ratio >= 1);

        play.Press(Key.Left);
        play.Press(Key.D3);
        // No release is told for Left or D3, so the loss of focus alone has to end the walk and
        // the charging.
        play.Tell(new FocusEvent(false));
        play.Run(0.1f);
        play.Tell(new FocusEvent(true));
        Assert.True(play.Host.Clock.IsPaused, "the match waits for the player");
        play.Click("Stay");
        play.Until(() => !play.Host.Clock.IsPaused, atMost: 5);
        play.Run(0.1f);

        Assert.Equal(["270", "stop"], told);
        Assert.Equal(EDirectionType.kNone, play.Me.Toward);
        // A ratio of 1 shows that the held skill was dropped without being spent.
        play.Me.TryGetSkillAvailability(play.Me.SuperSkillId, out _, out var ready);
        Assert.Equal(1, ready);
    }

    [Fact]
    public void A_key_that_is_held_through_a_lock_works_again_after_it()
    {
        using var play = new PlayTest();
        var told = Record(play);
        play.Press(Key.Left);
        // The lock has to send a stop although Left stays down, and unlocking has to send 270
        // again without a new press.
        play.Stage.Presentation.Pad!.Lock();
        play.Run(0.1f);
        play.Stage.Presentation.Pad.Unlock();
        play.Run();
        Assert.Equal(["270", "stop", "270"], told);
    }

    [Fact]
    public void Space_a_right_click_and_the_game_pads_lower_button_place_a_bubble()
    {
        using (var mouse = new PlayTest())
        {
            // The cell is kept because a right click must place the bubble under the player and
            // not start a walk to the pointer.
            var start = mouse.Me.TargetCoord;
            mouse.Stage.Presentation.Pad!.Lock();
            mouse.RightClick();
            mouse.Run(0.1f);
            Assert.Empty(Bubbles(mouse));
            mouse.Stage.Presentation.Pad.Unlock();
            mouse.RightClick();
            mouse.Run(0.1f);
            Assert.Equal(start, Assert.Single(Bubbles(mouse)).Coordinate);
            Assert.Equal(start, mouse.Me.TargetCoord);
        }
        using (var keys = new PlayTest())
        {
            // Press and release arrive together, so the bubble must not depend on the key still
            // being down when the frame looks at it.
            keys.Tell(new KeyEvent(Key.Space, true), new KeyEvent(Key.Space, false));
            keys.Run(0.1f);
            Assert.Single(Bubbles(keys));
        }
        using var pad = new PlayTest();
        // The game pad has to be connected before its button counts. Later events carry the same
        // number, 1.
        pad.Tell(new PadConnectionEvent(1, true), new PadButtonEvent(1, PadButton.South, true));
        pad.Run(0.1f);
        Assert.Single(Bubbles(pad));
        pad.Tell(new PadButtonEvent(1, PadButton.South, false), new PadAxisEvent(1, PadAxis.LeftX, -0.9f));
        pad.Run();
        Assert.Equal(EDirectionType.kLeft, pad.Me.Toward);
    }

    [Fact]
    public void The_press_that_answers_a_window_places_no_bubble()
    {
        using var play = new PlayTest();
        play.Pad(PadButton.Start);
        play.See("INGAMEUI:WORD_GO_ON");
        play.Run(0.5f);
        // The button stays down for 0.3 seconds. The match must not take the same press, or its
        // release, for a new one after the window has closed.
        play.Tell(new PadButtonEvent(0, PadButton.South, true));
        play.Run(0.3f);
        play.Tell(new PadButtonEvent(0, PadButton.South, false));
        Assert.False(play.IsShown("INGAMEUI:WORD_GO_ON"));
        play.Run(3);
        Assert.Empty(Bubbles(play));
        // A fresh press does place a bubble, so the empty board above doesn't come from a button
        // that has gone dead.
        play.Pad(PadButton.South);
        play.Run(0.1f);
        Assert.Single(Bubbles(play));
    }

    [Fact]
    public void A_click_on_the_board_leads_the_player_there()
    {
        using var play = new PlayTest();
        var target = play.Me.TargetCoord.Offset(EDirectionType.kLeft);
        play.Tell(new PointerButtonEvent(PointerButton.Left, true, play.PixelOf(target.Center)));
        play.Tell(new PointerButtonEvent(PointerButton.Left, false, play.PixelOf(target.Center)));
        play.Run(1.5f);
        Assert.Equal(target, play.Me.TargetCoord);
        Assert.Equal(EDirectionType.kNone, play.Me.Toward);
    }

    [Fact]
    public void A_clicked_way_is_walked_without_zigzag_when_frames_are_slow()
    {
        // At 20 frames a second the way may take up to 15 percent longer than at 60. If the fast
        // run needs 2 seconds, the slow one may need 2.3.
        Assert.InRange(SecondsToWalk(0.05), 0, SecondsToWalk(1 / 60.0) * 1.15);

        static double SecondsToWalk(double frame)
        {
            using var play = new PlayTest();
            TutorialController_Game.SetLevels(play.Me, speed: 10);
            var start = play.Me.TargetCoord;
            // The boxes are destroyed so that they don't decide the way, and the two runs differ
            // in their frame length alone.
            var boxes = play.Core.GetTileObjects<TileObject>().Where(thing => thing.CanBreak);
            play.Core.Events.SendEvent(
                new DestroyedObjectsEventData([.. boxes.Select(box => new DestroyedObjectsEventData.DestroyedObject(box.UID, 0, null, 0))], 0));
            play.Run(1);
            // The target lies six columns and four rows away, on a side that has room: from (8, 2)
            // it is (2, 6). A way in both directions is needed for a zigzag to show.
            var target = new StCellCoord(start.X > 6 ? start.X - 6 : start.X + 6, start.Y > 4 ? start.Y - 4 : start.Y + 4);
            play.Tell(new PointerButtonEvent(PointerButton.Left, true, play.PixelOf(target.Center)));
            play.Tell(new PointerButtonEvent(PointerButton.Left, false, play.PixelOf(target.Center)));
            var seconds = 0.0;
            // This adds up simulated time, not real time. After 20 seconds the loop gives up, and
            // the check below it fails.
            for (; play.Me.TargetCoord != target && seconds < 20; seconds += frame)
                play.Step(frame);
            Assert.Equal(target, play.Me.TargetCoord);
            return seconds;
        }
    }

    /// <summary>The finger's positions count from the lower left corner, as fractions of the view's width, at 1280x720.</summary>
    [Theory]
    [InlineData(DevicePreferences.EJoyStickType.kPad0, 0.2f, 0.15f, 0.27f, 0.15f, "90")]
    [InlineData(DevicePreferences.EJoyStickType.kPad0, 0.2f, 0.15f, 0.201f, 0.15f, null)]
    [InlineData(DevicePreferences.EJoyStickType.kPad1, 0.12f, 0.2f, 0.12f, 0.02f, "180")]
    [InlineData(DevicePreferences.EJoyStickType.kPad2, 0.2f, 0.15f, 0.2f, 0.4f, "0")]
    public void A_finger_near_the_corner_is_a_stick(DevicePreferences.EJoyStickType type, float x, float y, float toX, float toY, string? expected)
    {
        using var play = new PlayTest();
        DevicePreferences.Instance.InterfaceJoyStickType = type;
        var told = Record(play);
        // Both coordinates are multiplied by the width: (0.2, 0.15) becomes (256, 192). Moving to
        // x = 0.27 drags the finger about 90 pixels, but moving to 0.201 drags it little more than
        // one, which gives no direction.
        play.Tell(new TouchEvent(1, TouchPhase.Began, 1280 * new Vector2(x, y)));
        play.Tell(new TouchEvent(1, TouchPhase.Moved, 1280 * new Vector2(toX, toY)));
        Assert.Equal(expected, told.LastOrDefault());
        play.Tell(new TouchEvent(1, TouchPhase.Ended, 1280 * new Vector2(toX, toY)));
        // A finger that has hardly moved has tapped the board, so the player walks there.
        Assert.Equal(expected == null, play.Me.Toward != EDirectionType.kNone);
    }

    /// <summary>Hints tell users of a touch screen to click where they want to go.</summary>
    [Theory]
    [InlineData(0, 1)]
    [InlineData(14, 13)]
    public void A_tap_on_the_board_walks_there_near_the_sticks_corner_and_far_from_it(int from, int to)
    {
        using var play = new PlayTest();
        play.Core.SetPlayerPosition(play.Me, new StCellCoord(from, 0).Center);
        play.Run(0.2f);
        // An arrow that was clicked before has no effect on the tap.
        using (play.Stage.View.Guides.AddArrow(() => (play.Me.Position, play.Me.Position)))
        {
            play.Run();
            // The arrow starts and ends at the player, so this click hits it. It is disposed
            // before the finger comes down.
            var arrow = play.PixelOf(play.Me.Position + new Vector2(0, 0.3f));
            play.Tell(new PointerButtonEvent(PointerButton.Left, true, arrow), new PointerButtonEvent(PointerButton.Left, false, arrow));
        }
        var finger = play.PixelOf(new StCellCoord(to, 0).Center);
        play.Tell(new TouchEvent(1, TouchPhase.Began, finger));
        play.Run(0.1f);
        play.Tell(new TouchEvent(1, TouchPhase.Ended, finger));
        play.Until(() => play.Me.TargetCoord.X == to, atMost: 2);
    }

    [Fact]
    public void Each_tap_near_the_stick_counts_from_where_the_player_stands_while_left_and_right_are_swapped()
    {
        using var play = new PlayTest();
        // The list is a copy, because removing things changes what is being enumerated.
        foreach (var thing in play.Core.GetTileObjects<TileObjectBase>().ToList())
            play.Core.RemoveObjectFromTile(play.Core.TileAt(thing.Coordinate), thing, isRemoveInMatch: true);
        play.Core.SetPlayerPosition(play.Me, new StCellCoord(1, 0).Center);
        play.Core.AppendBuffs(play.Me, skillId: 0, EBuffGoodness.kBad, duration: 8, play.Core.CurrentTimestamp, EBuffType.kReverseController);
        play.Run(0.2f);
        // The tap is on column 0 both times. From column 1 that is one cell to the left, which the
        // reversed controls turn into one to the right, column 2. From there it is two to the
        // left, so the player ends in column 4.
        foreach (var goal in (int[])[2, 4])
        {
            var finger = play.PixelOf(new StCellCoord(0, 0).Center);
            play.Tell(new TouchEvent(1, TouchPhase.Began, finger));
            play.Run(0.1f);
            play.Tell(new TouchEvent(1, TouchPhase.Ended, finger));
            play.Until(() => play.Me.TargetCoord.X == goal, atMost: 2);
            play.Run(0.5f);
        }
    }

    private static List<string> Record(PlayTest play)
    {
        var told = new List<string>();
        // A move that isn't a down input is written as "stop", and others as their angle, so a
        // test can compare the whole sequence as text.
        play.Core.Events.RegisterEventCallback<UserMoveInputEventData>(move => told.Add(move.IsDownInput ? $"{move.Angle}" : "stop"));
        return told;
    }

    private static IEnumerable<Bubble> Bubbles(PlayTest play) => play.Core.AllTiles.ToArray().SelectMany(tile => tile.ObjectCaches).OfType<Bubble>();
}
