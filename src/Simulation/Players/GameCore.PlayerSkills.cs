namespace Kiv.Simulation.World;

/// <summary>The skills on a player's buttons.</summary>
public abstract partial class GameCore
{
    /// <summary>Gives a player the skills it brings.</summary>
    public void SetupPlayerSkills(Player player, StSkillConfig config) => throw new NotImplementedException();

    /// <summary>Puts another skill on a button.</summary>
    public void ChangePlayerSkill(Player player, EInputType button, ESkillClassType type, int skillId) =>
        throw new NotImplementedException();
}
