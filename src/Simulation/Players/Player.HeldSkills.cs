namespace Kiv.Simulation.Players;

/// <summary>
/// The skills whose buttons the player holds. A skill is used when its button is released, but only if it is still among these. If it then
/// has to wait for the answer to another skill, it stays among them until it is used. Skills that are charged don't need this.
/// </summary>
public sealed partial class Player
{
    private readonly OrderedDictionary<EInputType, int> _heldSkills = [];

    /// <summary>Adds a skill, unless it has to be aimed and the player can't do that now.</summary>
    internal void HoldSkill(EInputType button, int skillId, float drawAfterTime)
    {
        if (Role!.TryDrawSkillDirections(skillId, drawAfterTime))
            _heldSkills[button] = skillId;
    }

    /// <summary>
    /// Removes the skill that the player has held with this button, and returns it; 0 for none. The caller then decides whether to use it.
    /// </summary>
    internal int LetGoOfSkill(EInputType button)
    {
        if (!_heldSkills.Remove(button, out var skillId) || skillId != PressedSkillId)
            return skillId;
        HideSkillDirections();
        foreach (var held in _heldSkills.Values)
        {
            if (CoreLogic!.ShowsSkillDirections && SkillTable.GetTableRow(held) is { DrawDirection: true })
                (PressedSkillId, _drawAfter) = (held, 0);
        }
        return skillId;
    }

    /// <summary>Called when the player is trapped or freed. Only skills that work in a bubble stay held.</summary>
    private void LetGoOfSkillsForFree()
    {
        HideSkillDirections();
        for (var i = _heldSkills.Count - 1; i >= 0; i--)
        {
            if (!SkillConditions.WorksInBubble(SkillTable.GetTableRow(_heldSkills.GetAt(i).Value)))
                _heldSkills.RemoveAt(i);
        }
    }
}
