using System.Numerics;
using Kiv.Engine.Input;
using Kiv.Simulation.Events;
using Kiv.Simulation.Movement;

namespace Kiv.Client.Input;

/// <summary>All connected game pads steer the one player: stick or cross to walk, the lower button for bubbles, the others for skills.</summary>
public sealed class GameControllerView(PlayerInput player, InputState input, PointerAim aim)
{
    private const float DeadZone = 0.5f;

    private static readonly (PadButton Button, EInputType Input)[] Skills =
    [
        (PadButton.West, EInputType.kNormalSkill01Button),
        (PadButton.North, EInputType.kNormalSkill02Button),
        (PadButton.East, EInputType.kSuperSkillButton),
    ];

    private readonly HashSet<EInputType> _held = [];

    public float? Angle { get; private set; }

    /// <summary>Once a frame, before the match.</summary>
    public void Update()
    {
        Angle = GetAngle();
        // Held, it goes on placing: the match refuses what is too much.
        if (IsHeld(PadButton.South))
            player.PressBubble();
        foreach (var (button, skill) in Skills)
        {
            var isHeld = IsHeld(button);
            if (isHeld && _held.Add(skill))
                player.PressSkill(skill);
            else if (!isHeld && _held.Remove(skill))
                player.ReleaseSkill(skill, aim.GetCell(skill));
        }
    }

    private float? GetAngle()
    {
        foreach (var pad in input.Pads)
        {
            var way = new Vector2(pad[PadAxis.LeftX], pad[PadAxis.LeftY]);
            if (Math.Abs(way.X) < DeadZone && Math.Abs(way.Y) < DeadZone)
            {
                way = new Vector2(
                    (pad.IsHeld(PadButton.Right) ? 1 : 0) - (pad.IsHeld(PadButton.Left) ? 1 : 0),
                    (pad.IsHeld(PadButton.Up) ? 1 : 0) - (pad.IsHeld(PadButton.Down) ? 1 : 0));
            }
            if (way != Vector2.Zero)
                return StFacingAngle.FromVector2(way).ToAngle();
        }
        return null;
    }

    private bool IsHeld(PadButton button)
    {
        foreach (var pad in input.Pads)
            if (pad.IsHeld(button) || pad.WasPressed(button))
                return true;
        return false;
    }
}
