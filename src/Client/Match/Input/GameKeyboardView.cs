using Kiv.Engine.Input;
using Kiv.Simulation.Events;

namespace Kiv.Client.Match;

/// <summary>Reads the keys with which one player places bubbles and uses skills.</summary>
public sealed class GameKeyboardView(PlayerInput player, InputState input, GameKeys keys, PointerAim aim)
{
    private readonly (IReadOnlyList<Key> Keys, EInputType Button)[] _skills =
    [
        (keys.SuperSkill, EInputType.kSuperSkillButton),
        (keys.BasicSkill1, EInputType.kNormalSkill01Button),
        (keys.BasicSkill2, EInputType.kNormalSkill02Button),
    ];

    private readonly HashSet<EInputType> _held = [];

    /// <summary>Call this once a frame, before the match is updated.</summary>
    public void Update()
    {
        if (input.WasAnyPressed(keys.Bubble))
            player.PressBubble();
        foreach (var (skillKeys, button) in _skills)
        {
            if (input.WasAnyPressed(skillKeys))
            {
                player.PressSkill(button);
                _held.Add(button);
            }
            // Doesn't wait for the frame of the release, because that may have passed during a pause.
            if (!input.IsAnyHeld(skillKeys) && _held.Remove(button))
                player.ReleaseSkill(button, aim.GetCell(button));
        }
    }
}
