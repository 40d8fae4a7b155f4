using Kiv.Engine.Input;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Skills;

namespace Kiv.Client.Input;

/// <summary>
/// Steers one player by keys. The direction always follows from the keys that are held, so nothing sticks when the
/// window loses its focus or input is locked meanwhile.
/// </summary>
public sealed class GameKeyboardView(GameCore core, Player player, InputState input, GameKeys keys, PointerAim aim)
{
    private const float DrawSkillRangeAfter = 0.5f;

    private readonly (IReadOnlyList<Key> Keys, EInputType Button)[] _skills =
    [
        (keys.SuperSkill, EInputType.kSuperSkillButton),
        (keys.BasicSkill1, EInputType.kNormalSkill01Button),
        (keys.BasicSkill2, EInputType.kNormalSkill02Button),
    ];

    private float? _angle;
    private int _horizontal;
    private int _vertical;

    /// <summary>Starts locked.</summary>
    public bool IsLocked { get; private set; } = true;

    public void Unlock() => IsLocked = false;

    public void Lock()
    {
        IsLocked = true;
        Walk(null);
    }

    /// <summary>Once a frame, before the match.</summary>
    public void Update()
    {
        if (IsLocked)
            return;
        _horizontal = GetDirection(keys.Left, keys.Right, _horizontal);
        _vertical = GetDirection(keys.Down, keys.Up, _vertical);
        Walk((_horizontal, _vertical) == default ? null : (float.RadiansToDegrees(MathF.Atan2(_horizontal, _vertical)) + 360) % 360);
        if (WasPressed(keys.Bubble))
            PressBubble();
        foreach (var (skillKeys, button) in _skills)
            UpdateSkill(skillKeys, button);
    }

    private void Walk(float? angle)
    {
        if (angle == _angle)
            return;
        _angle = angle;
        core.Events.SendEvent(new UserMoveInputEventData(player.UID, angle != null, angle ?? 0));
    }

    private void PressBubble()
    {
        // Some effects put a skill on the bubble's button.
        var skill = player.GetSkillIdFromInputType(EInputType.kBubbleButton);
        if (SkillTable.GetTableRow(skill) != null)
            core.Events.SendEvent(new UserSkillButtonUpEventData(player.UID, EInputType.kBubbleButton, skill, null));
        else
            core.Events.SendEvent(new UserBubbleButtonDownEventData(player.UID));
    }

    private void UpdateSkill(IReadOnlyList<Key> skillKeys, EInputType button)
    {
        var isPressed = WasPressed(skillKeys);
        var isReleased = skillKeys.Any(input.WasReleased) && !skillKeys.Any(input.IsHeld);
        if (!isPressed && !isReleased)
            return;
        var skill = player.GetSkillIdFromInputType(button);
        if (SkillTable.GetTableRow(skill) is not { } row)
            return;
        if (isPressed)
            core.Events.SendEvent(new UserSkillButtonDownEventData(player.UID, button, skill, DrawSkillRangeAfter));
        if (isReleased)
            core.Events.SendEvent(new UserSkillButtonUpEventData(player.UID, button, skill, row.IsChargingSkill() ? aim.GetCell(player) : null));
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
    private bool IsDown(IReadOnlyList<Key> any) => any.Any(input.IsHeld) || WasPressed(any);

    private bool WasPressed(IReadOnlyList<Key> any) => any.Any(input.WasPressed);
}
