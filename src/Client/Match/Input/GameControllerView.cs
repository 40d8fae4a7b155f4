using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Kiv.Simulation.Events;

namespace Kiv.Client.Match;

/// <summary>Reads the buttons of all connected game pads. The lower button places bubbles, the others use skills.</summary>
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

    /// <summary>Call this once a frame, before the match is updated.</summary>
    public void Update()
    {
        // A held button keeps placing bubbles. The match itself ignores the press if the player can't place more.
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

    /// <summary>
    /// Whether a button is held. A press that has closed a window is ignored until the user releases the button, so that it has no effect
    /// on the match behind the window.
    /// </summary>
    private bool IsDown(PadButton button)
    {
        if (!input.IsDown(button))
            _spent.Remove(button);
        else if (EventSystem.Current is { WasUsedByKey: true })
            _spent.Add(button);
        return input.IsDown(button) && !_spent.Contains(button);
    }
}
