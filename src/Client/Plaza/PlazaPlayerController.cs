using System.Numerics;
using Kiv.Client.Input;
using Kiv.Common;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Simulation.Movement;

namespace Kiv.Client.Plaza;

/// <summary>Walks the player's avatar to where he points, or the way his keys and his game pad lead.</summary>
public sealed class PlazaPlayerController(PlazaView view, Action<Vector2> sendMove)
{
    private const float SEND_MOVE_INTERVAL_SEC = 0.5f, Border = 0.2f;

    private readonly DirectionInput _direction = new(Host.Current.Input, new GameKeys());

    /// <summary>Null while no direction is held.</summary>
    private float? _untilSend;

    /// <param name="takesKeys">False while they belong to the interface.</param>
    public void UpdatePlayerController(float delta, bool takesKeys)
    {
        _direction.Update();
        if (view.MyPlayer is not { } me)
            return;
        if (takesKeys && _direction.Angle is { } angle)
        {
            Steer(me, StFacingAngle.From360(angle, StFacingAngle.InputLock).ToVector2() * PlazaPlayer.MOVE_SPEED * delta, delta);
        }
        else if (_untilSend != null)
        {
            _untilSend = null;
            sendMove(me.Position);
        }
        else if (GetCurrentTouchPosition() is { } goal && goal != me.Position && view.Map.CanPass(goal))
        {
            me.TriggerMoveTo(goal);
            sendMove(goal);
        }
    }

    /// <summary>It slides along what is in its way.</summary>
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

    private Vector2? GetCurrentTouchPosition()
    {
        var size = new Vector2(view.Map.Cols, view.Map.Rows);
        foreach (var touch in Host.Current.Input.Touches)
        {
            var point = view.Camera.ToWorld(touch.Position) / new Vector2(1, PlazaView.TILTED_HEIGHT);
            if (touch.Phase is not (TouchPhase.Ended or TouchPhase.Canceled) && VectorUtil.InArea(point, view.Map.Cols, view.Map.Rows)
                && !InputHelper.IsPointerOverUIObject(touch.StartPosition))
                return Vector2.Clamp(point, new Vector2(Border), size - new Vector2(Border));
        }
        return null;
    }
}
