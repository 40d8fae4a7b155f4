using Kiv.Engine.Input;
using Kiv.Simulation.Events;

namespace Kiv.Client.Input;

/// <summary>
/// One player's keys. The direction always follows from the keys that are held, so nothing sticks when the window loses its
/// focus or input is locked meanwhile.
/// </summary>
public sealed class GameKeyboardView(PlayerInput player, InputState input, GameKeys keys, PointerAim aim)
{
    private readonly (IReadOnlyList<Key> Keys, EInputType Button)[] _skills =
    [
        (keys.SuperSkill, EInputType.kSuperSkillButton),
        (keys.BasicSkill1, EInputType.kNormalSkill01Button),
        (keys.BasicSkill2, EInputType.kNormalSkill02Button),
    ];

    private int _horizontal;
    private int _vertical;

    /// <summary>Where the held keys lead, in degrees clockwise from up.</summary>
    public float? Angle { get; private set; }

    /// <summary>Once a frame, before the match.</summary>
    public void Update()
    {
        _horizontal = GetDirection(keys.Left, keys.Right, _horizontal);
        _vertical = GetDirection(keys.Down, keys.Up, _vertical);
        Angle = (_horizontal, _vertical) == default ? null : (float.RadiansToDegrees(MathF.Atan2(_horizontal, _vertical)) + 360) % 360;
        if (WasPressed(keys.Bubble))
            player.PressBubble();
        foreach (var (skillKeys, button) in _skills)
        {
            if (WasPressed(skillKeys))
                player.PressSkill(button);
            if (Any(skillKeys, input.WasReleased) && !Any(skillKeys, input.IsHeld))
                player.ReleaseSkill(button, aim.GetCell(button));
        }
    }

    /// <summary>-1, 0 or 1. Of two opposite directions the later one counts.</summary>
    private int GetDirection(IReadOnlyList<Key> negative, IReadOnlyList<Key> positive, int before)
    {
        var (isNegative, isPositive) = (IsDown(negative), IsDown(positive));
        if (!isNegative || !isPositive)
            return (isPositive ? 1 : 0) - (isNegative ? 1 : 0);
        return WasPressed(negative) ? -1 : WasPressed(positive) ? 1 : before;
    }

    /// <summary>A key that went down and up within a frame counts for that frame.</summary>
    private bool IsDown(IReadOnlyList<Key> any) => Any(any, input.IsHeld) || WasPressed(any);

    private bool WasPressed(IReadOnlyList<Key> any) => Any(any, input.WasPressed);

    private static bool Any(IReadOnlyList<Key> keys, Func<Key, bool> test)
    {
        for (var i = 0; i < keys.Count; i++)
            if (test(keys[i]))
                return true;
        return false;
    }
}
