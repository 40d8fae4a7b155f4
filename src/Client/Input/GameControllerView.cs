using Kiv.Engine.Input;
using Kiv.Simulation.Events;

namespace Kiv.Client.Input;

/// <summary>The buttons of all connected game pads: the lower one for bubbles, the others for skills.</summary>
public sealed class GameControllerView(PlayerInput player, InputState input, PointerAim aim)
{
    private static readonly (PadButton Button, EInputType Input)[] Skills =
    [
        (PadButton.West, EInputType.kNormalSkill01Button),
        (PadButton.North, EInputType.kNormalSkill02Button),
        (PadButton.East, EInputType.kSuperSkillButton),
    ];

    private readonly HashSet<EInputType> _held = [];

    /// <summary>Once a frame, before the match.</summary>
    public void Update()
    {
        // Held, it goes on placing: the match refuses what is too much.
        if (input.IsDown(PadButton.South))
            player.PressBubble();
        foreach (var (button, skill) in Skills)
        {
            var isHeld = input.IsDown(button);
            if (isHeld && _held.Add(skill))
                player.PressSkill(skill);
            else if (!isHeld && _held.Remove(skill))
                player.ReleaseSkill(skill, aim.GetCell(skill));
        }
    }
}
