using System.Numerics;
using Kiv.Engine.Input;
using Kiv.Simulation.Movement;

namespace Kiv.Client.Match;

/// <summary>
/// The direction in which the user steers by keyboard or game pad. It is read from the keys that are held in each frame, so no direction
/// stays active when the window loses the focus or the input is locked.
/// </summary>
public sealed class DirectionInput(InputState input, GameKeys keys)
{
    private const float DeadZone = 0.5f;

    /// <summary>False for a player who must not use the game pads, because they belong to another player on this computer.</summary>
    public bool TakesPads { get; init; } = true;

    /// <summary>In degrees clockwise from up. Null while no direction is held.</summary>
    public float? Angle { get; private set; }

    /// <summary>Call this once a frame.</summary>
    public void Update()
    {
        var (x, y) = (GetDirection(keys.Left, keys.Right), GetDirection(keys.Down, keys.Up));
        Angle = (x, y) == default ? TakesPads ? GetPadAngle() : null : (float.RadiansToDegrees(MathF.Atan2(x, y)) + 360) % 360;
    }

    /// <summary>Returns -1, 0 or 1. Two opposite directions cancel each other out.</summary>
    private int GetDirection(IReadOnlyList<Key> negative, IReadOnlyList<Key> positive) => (IsDown(positive) ? 1 : 0) - (IsDown(negative) ? 1 : 0);

    /// <summary>Whether one of the keys is held. A key that was pressed and released within one frame still counts in that frame.</summary>
    private bool IsDown(IReadOnlyList<Key> any) => input.IsAnyHeld(any) || input.WasAnyPressed(any);

    private float? GetPadAngle()
    {
        for (var i = 0; i < input.Pads.Count; i++)
        {
            var pad = input.Pads[i];
            var way = new Vector2(pad[PadAxis.LeftX], pad[PadAxis.LeftY]);
            if (Math.Abs(way.X) < DeadZone && Math.Abs(way.Y) < DeadZone)
            {
                way = new Vector2(
                    (pad.IsDown(PadButton.Right) ? 1 : 0) - (pad.IsDown(PadButton.Left) ? 1 : 0),
                    (pad.IsDown(PadButton.Up) ? 1 : 0) - (pad.IsDown(PadButton.Down) ? 1 : 0));
            }
            if (way != Vector2.Zero)
                return StFacingAngle.FromVector2(way).ToAngle();
        }
        return null;
    }
}
