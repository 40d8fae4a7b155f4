/*
 * Checks where the camera of a match stands and how much of the board it shows, with skills,
 * close-ups, spectators and board edges in play. Most tests run a match on a board of 27 by 27
 * cells, send events or pointer input, let time pass and compare the camera with the player's
 * position. The others call the size calculation directly and check that cells stay clear of the
 * interface.
 */
using System.Numerics;
using Kiv.Client.Match;
using Kiv.Common;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Simulation.Events;
using Xunit;

namespace Kiv.Client.Tests.View;

public sealed class MatchCameraTests
{
    private const int Size = 27;

    [Fact]
    public void While_a_skill_widens_the_view_the_camera_stays_with_a_player_who_walks_on()
    {
        using var match = OnLargeBoard();
        var camera = match.View.Camera.Camera;
        // The height is read before the walk starts, as the tuple is evaluated from left to right.
        var (height, place) = (camera.Height, Walk(match));
        match.Core.Events.SendEvent(new ChangeCameraTypeEventData(pressedSkillId: 0, scrollCameraZoomRatio: 1.3f));
        for (var frame = 0; frame < 60; frame++)
        {
            match.Run(1 / 60f);
            // From one frame to the next the view may only move right, by at most 0.3 cells, so it
            // neither jumps nor falls back while it widens.
            Assert.InRange(camera.Area.Center.X - place, 0, 0.3f);
            place = camera.Area.Center.X;
        }
        Assert.Equal(1.3f * height, camera.Height, 0.01f);
        Assert.Equal(match[0].Motion.Position.X, place, 0.01f);
    }

    [Fact]
    public void A_spectator_who_turns_the_wheel_still_sees_the_player_who_walks_on()
    {
        using var match = OnLargeBoard();
        Watch(match);
        var camera = match.View.Camera.Camera;
        var height = camera.Height;
        Walk(match);
        // One notch of the wheel takes one cell off the height, and the view must still be centred
        // on the walking player.
        match.Program.Tell(new WheelEvent(Vector2.UnitY));
        match.Run(1);
        Assert.Equal(height - 1, camera.Height, 0.01f);
        Assert.Equal(match[0].Motion.Position.X, camera.Area.Center.X, 0.01f);
    }

    [Fact]
    public void The_view_of_a_skill_that_ends_during_a_close_up_goes_back_only_after_it()
    {
        using var match = OnLargeBoard();
        var (camera, height) = (match.View.Camera, match.View.Camera.Camera.Height);
        match.Core.Events.SendEvent(new ChangeCameraTypeEventData(pressedSkillId: 0, scrollCameraZoomRatio: 1.3f));
        match.Run(1);
        camera.Zoom(2, 0);
        match.Core.Events.SendEvent(new ClearAllCameraTypeEventData());
        match.Run(1);
        // The skill is over, but its width still counts under the close-up: 1.3 * height / 2 =
        // 0.65 * height. Only StopZoom lets the view go back.
        Assert.Equal(1.3f * height / 2, camera.Camera.Height, 0.01f);
        camera.StopZoom();
        match.Run(1);
        Assert.Equal(height, camera.Camera.Height, 0.01f);
    }

    [Fact]
    public void The_last_moment_of_a_match_is_shown_to_a_spectator_who_drags_the_board()
    {
        using var match = OnLargeBoard();
        Watch(match);
        var (camera, moment) = (match.View.Camera, new Vector2(15, 14));
        Drag();
        match.Run(0.2f);
        // The drag must have moved the view more than half a cell from the player, or the next
        // step would prove nothing.
        Assert.NotEqual(match[0].Motion.Position.X, camera.Camera.Area.Center.X, 0.5f);
        camera.MoveTo(moment, 0.3f);
        // This drag comes while the camera is on its way and must not turn it aside. The 0.4
        // seconds after it outlast the 0.3 of the move, so the place is reached exactly.
        Drag();
        match.Run(0.4f);
        Assert.Equal(moment, camera.Camera.Area.Center);
        // The next player whom the spectator chooses is shown again.
        camera.IsSteered = false;
        camera.Follow(1);
        match.Run(1);
        Assert.Equal(match[1].Motion.Position.X, camera.Camera.Area.Center.X, 0.01f);

        void Drag()
        {
            // The pointer is pressed in the middle of a 1280 by 720 screen and released 160 pixels
            // further right.
            match.Program.Tell(new PointerButtonEvent(PointerButton.Left, true, new Vector2(640, 360)));
            match.Program.Tell(new PointerMoveEvent(new Vector2(800, 360)));
            match.Program.Tell(new PointerButtonEvent(PointerButton.Left, false, new Vector2(800, 360)));
        }
    }

    /// <summary>
    /// The first three rows share a half width of 9.5 cells: 5.34375 * 16 / 9 and 7.125 * 4 / 3
    /// both give it. At an aspect of 2 the height stays at 5.34375 instead of shrinking to 4.75, so
    /// more is seen at the sides. A taller board raises the height.
    /// </summary>
    [Theory]
    [InlineData(16 / 9f, 15, 9, 5.34375f)]
    [InlineData(16 / 10f, 15, 9, 5.9375f)]
    [InlineData(4 / 3f, 15, 9, 7.125f)]
    [InlineData(2f, 15, 9, 5.34375f)]
    [InlineData(16 / 9f, 15, 13, 7.59375f)]
    public void The_view_fits_the_board_to_the_screen(float aspect, int width, int height, float halfHeight) =>
        Assert.Equal(halfHeight, CameraSize.HalfHeight(aspect, width, height), 0.0001f);

    [Theory]
    [InlineData(1280, 960)]
    [InlineData(1280, 800)]
    [InlineData(1280, 720)]
    [InlineData(1680, 720)]
    public void Small_boards_are_seen_whole_and_clear_of_the_interface(int width, int height)
    {
        var canvas = new Vector2(width, height);
        foreach (var board in new Vector2[] { new(15, 9), new(15, 11), new(15, 12) })
        {
            Assert.True(CameraSize.FitsWhole(canvas, board));
            // Both corners are checked in a single view, so the whole board has to fit between the
            // panels at once.
            AssertClear(canvas, board, CameraSize.WholeHalfHeight(canvas, board), Vector2.Zero, board);
        }
    }

    [Fact]
    public void The_corners_of_large_boards_come_out_from_under_the_interface()
    {
        var (canvas, board) = (new Vector2(1280, 720), new Vector2(27, 27));
        Assert.False(CameraSize.FitsWhole(canvas, board));
        // Low and high are the same corner here, so the view is placed for that corner and only
        // that one has to be clear.
        AssertClear(canvas, board, 5.34f, Vector2.Zero, Vector2.Zero);
        AssertClear(canvas, board, 5.34f, board, board);
    }

    [Fact]
    public void The_frame_around_a_large_board_cuts_off_nobody_at_its_corners()
    {
        using var match = OnLargeBoard();
        foreach (var (x, y) in new[] { (0, 0), (Size - 1, 0), (0, Size - 1), (Size - 1, Size - 1) })
        {
            match.Stand(0, x, y);
            // Two seconds let the camera arrive and settle at the corner.
            match.Run(2);
            var (camera, cell) = (match.View.Camera, new StCellCoord(x, y).Center);
            Assert.True(camera.IsFramed);
            // A full cell around the centre of the player's cell must be inside the window, even
            // beyond the edge of the board.
            Assert.True(camera.Window.Contains(cell - Vector2.One) && camera.Window.Contains(cell + Vector2.One));
            // Something 1 or 3 cells wide above the player must lie wholly inside the window once
            // it is shifted, so its centre keeps half its width from either side.
            foreach (var width in new[] { 1, 3 })
                Assert.InRange(cell.X + camera.ShiftInside(cell.X, width), camera.Window.Left + width / 2f, camera.Window.Right - width / 2f);
        }
    }

    private static ViewedMatch OnLargeBoard()
    {
        var match = new ViewedMatch(string.Join('\n', Enumerable.Repeat(new string('.', Size), Size)), 0, 1);
        // Both players stand near the middle cell, 13, so the edges of the board are far away when
        // one walks. The second that follows lets the camera settle.
        match.Stand(0, 11, 13);
        match.Stand(1, 13, 13);
        match.Run(1);
        return match;
    }

    /// <summary>Lets the user's player walk to the right, and returns where the camera is then.</summary>
    private static float Walk(ViewedMatch match)
    {
        match.Core.Events.SendEvent(new UserMoveInputEventData(0, true, 90));
        // After this moment the camera is already moving, so the caller starts from a view in
        // motion.
        match.Run(0.2f);
        return match.View.Camera.Camera.Area.Center.X;
    }

    /// <summary>
    /// Makes the match a watched one by running the spectator's controller in the match phase of a
    /// frame, where it takes up wheel and pointer input.
    /// </summary>
    private static void Watch(ViewedMatch match) =>
        match.Program.Host.On(FramePhase.Match, new ObserverInputController(match.Program.Host, match.View).Update);

    private static void AssertClear(Vector2 canvas, Vector2 board, float halfHeight, Vector2 low, Vector2 high)
    {
        // The view is placed for the low point alone, and the high point is then checked in that
        // same view.
        var middle = CameraSize.Within(low, board, canvas, halfHeight);
        foreach (var point in new[] { low, high })
        {
            // Turns a place on the board into canvas pixels, measured from the lower edge. With a
            // canvas 720 high and a half height of 5.34, a cell takes 720 / 10.68, about 67
            // pixels.
            var seen = canvas / 2 + (point - middle) * canvas.Y / (2 * halfHeight);
            Assert.InRange(seen.X, CameraSize.SidePanels - 0.1f, canvas.X - CameraSize.SidePanels + 0.1f);
            // The news of the match is below the clock and the scores.
            Assert.InRange(seen.Y, CameraSize.HintRow - 0.1f, canvas.Y - 104 + 0.1f);
        }
    }
}
