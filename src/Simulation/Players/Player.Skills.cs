namespace Kiv.Simulation.Players;

/// <summary>The skills a player brings. They come with the skills of the match; until then nobody has any.</summary>
public sealed partial class Player
{
    private readonly Dictionary<int, int> _skillLevels = [];

    public int SuperSkillId { get; set; }

    /// <summary>The skill whose button is held down; 0 for none.</summary>
    public int PressedSkillId { get; private set; }

    public void AddSkillLevel(int skillId, int level) => _skillLevels[skillId] = level;

    public int GetSkillLevel(int skillId) => _skillLevels.GetValueOrDefault(skillId);

    /// <summary>The id under which the player holds a skill that it uses at some level.</summary>
    public int GetInitialSkillId(int applySkillId) => applySkillId;

    public uint GetCoolTimeMs(int skillId) => 0;

    /// <summary>Counts a use; the skill is ready again at that match time.</summary>
    public bool ProcessUsedSkill(int skillId, uint readyAt) => false;

    public PlayerResultType TryCastSkill(int skillId) => PlayerResultType.kPlayerSkillNotEquipped;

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

    public void ApplySuperSkillCooltimeDown(float seconds, bool isLargeEffect)
    {
    }

    public void ApplyNormalSkillCooltimeDown(float seconds, bool isLargeEffect)
    {
    }

    public void RideOffIfVehicleFromSkill(EInputType button)
    {
    }

    internal void ResetSuperSkillButton(int skillId)
    {
    }

    /// <summary>A skill that charges or waits holds the player in place.</summary>
    internal bool CannotMoveForSkill() => false;

    internal void UpdateActiveSkill(float timeDelta)
    {
    }

    internal void HandleDrawSkillDirections(float timeDelta) => IsChangedFacingOrTargetCoord = false;
}
