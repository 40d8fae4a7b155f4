using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Kiv.Simulation.Events;

namespace Kiv.Client.Match;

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
    private readonly HashSet<PadButton> _spent = [];

    /// <summary>Once a frame, before the match.</summary>
    public void Update()
    {
        // Held, it goes on placing: the match refuses what is too much.
        if (IsDown(PadButton.South))
            player.PressBubble();
        foreach (var (button, skill) in Skills)
        {
            var isHeld = IsDown(button);
            if (isHeld && _held.Add(skill))
                player.PressSkill(skill);
            else if (!isHeld && _held.Remove(skill))
                player.ReleaseSkill(skill, aim.GetCell(skill));
        }
    }

    /// <summary>The press that has answered a window does nothing in the match behind it, however long it is held.</summary>
    private bool IsDown(PadButton button)
    {
        if (!input.IsDown(button))
            _spent.Remove(button);
        else if (EventSystem.Current is { WasUsedByKey: true })
            _spent.Add(button);
        return input.IsDown(button) && !_spent.Contains(button);
    }
}
