namespace Kiv.Simulation.Players;

/// <summary>Using skills. It comes with the skills of the match; until then no cast succeeds.</summary>
public sealed partial class Player
{
    /// <summary>The skill whose button is held down; 0 for none.</summary>
    public int PressedSkillId { get; private set; }

    public PlayerResultType TryCastSkill(int skillId) => PlayerResultType.kUndefined;

    public void TryCancelSkills(bool force)
    {
    }

    public bool TryForceInvokeNextSkill(int skillId) => false;

    public PlayerResultType CastSkillIfWaitForSelectedCell(int skillId, StCellCoord cell) => PlayerResultType.kUndefined;

    public void DrawSkillDirectionsImpl(int skillId, float drawAfterTime)
    {
    }

    public void FinishDrawSkillDirections()
    {
    }

    /// <summary>A skill that charges or waits holds the player in place.</summary>
    internal bool CannotMoveForSkill() => false;

    internal void UpdateActiveSkill(float timeDelta)
    {
    }

    internal void HandleDrawSkillDirections(float timeDelta) => IsChangedFacingOrTargetCoord = false;
}
