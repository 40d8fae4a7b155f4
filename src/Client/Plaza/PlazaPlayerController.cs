using System.Numerics;
using Kiv.Client.Match;
using Kiv.Simulation.Movement;

namespace Kiv.Client.Plaza;

/// <summary>
/// Moves the user's avatar to a clicked point, or in the direction of the keys, the game pad or the stick on the screen. On a board, a click
/// on the avatar's own cell places a stone, and so does the key that drops a bubble in a match.
/// </summary>
public sealed class PlazaPlayerController(PlazaView view, Action<Vector2> sendMove, Action placeStone) : IDisposable
{
    private const float SEND_MOVE_INTERVAL_SEC = 0.5f, Border = 0.2f;

    private readonly GamePlayerPadController _pad = new(Host.Current) { Joystick = { TakesMouse = false } };

    /// <summary>The seconds until the next position is sent to the server. Null while the user steers in no direction.</summary>
    private float? _untilSend;

    /// <param name="takesKeys">False while the keys operate the interface.</param>
    public void UpdatePlayerController(float delta, bool takesKeys)
    {
        _pad.JoystickLocked = !takesKeys;
        _pad.UpdateInput();
        if (view.MyPlayer is not { } me)
            return;
        if (takesKeys && GameKey.WasPressed(EGameKeyType.kBubble))
            placeStone();
        me.InputMoveVector = _pad.CurrentJoystickAngle is { } angle ? StFacingAngle.From360(angle, StFacingAngle.InputLock).ToVector2() : default;
        if (me.InputMoveVector != Vector2.Zero)
        {
            Steer(me, me.InputMoveVector * PlazaPlayer.MOVE_SPEED * delta, delta);
        }
        else if (_untilSend != null)
        {
            _untilSend = null;
            sendMove(me.Position);
        }
        else if (GetCurrentTouchPosition() is var (goal, isNew))
        {
            if (IsAtBoardCell(me, goal))
            {
                if (isNew)
                    placeStone();
            }
            else if (goal != me.Position && view.Map.CanPass(goal))
            {
                me.TriggerMoveTo(goal);
                sendMove(goal);
            }
        }
    }

    public void Dispose() => _pad.Dispose();

    private bool IsAtBoardCell(PlazaPlayer me, Vector2 goal) =>
        me.HasArrived && new StCellCoord(goal) == new StCellCoord(me.Position) && view.Map[new StCellCoord(goal)]?.BoardID != null;

    /// <summary>Moves the avatar one step. If an obstacle blocks the way, the avatar slides along it.</summary>
    private void Steer(PlazaPlayer me, Vector2 step, float delta)
    {
        var from = me.VisualGlobalPosition;
        var to = ((Vector2[])[from + step, from + step with { Y = 0 }, from + step with { X = 0 }]).FirstOrDefault(view.Map.CanPass, from);
        me.TriggerMoveTo(to);
        if ((_untilSend = (_untilSend ?? 0) - delta) > 0)
            return;
        _untilSend = SEND_MOVE_INTERVAL_SEC;
        sendMove(to);
    }

    private (Vector2 Position, bool IsNew)? GetCurrentTouchPosition()
    {
        var size = new Vector2(view.Map.Cols, view.Map.Rows);
        foreach (var touch in Host.Current.Input.Touches)
        {
            var point = view.Camera.ToWorld(touch.Position) / new Vector2(1, PlazaView.TILTED_HEIGHT);
            if (_pad.Joystick.IsClick(touch) && VectorUtil.InArea(point, view.Map.Cols, view.Map.Rows)
                && !InputHelper.IsForControl(touch))
                return (Vector2.Clamp(point, new Vector2(Border), size - new Vector2(Border)), PadJoystick.IsNewClick(touch));
        }
        return null;
    }
}
