using Kiv.Tables.Skills;
using static Kiv.Client.Match.SkillCost.ECostMode;

namespace Kiv.Client.Match;

/// <summary>
/// Shows what each use of a basic skill costs, once the user has none left: at the start of the match, or after the last one was used.
/// </summary>
public sealed class SpentSkills(ProxyData_InGameInfo info, GamePadView.StConfig pad)
{
    private const float Seconds = 5;

    private readonly SkillCost[] _costs = [.. new[] { pad.BasicSkill1.Cost, pad.BasicSkill2.Cost }.OfType<SkillCost>()];
    private readonly HashSet<SkillCost> _told = [];
    private float _secondsLeft;

    /// <summary>Call this once a frame while the user plays.</summary>
    public void Update(float delta)
    {
        _secondsLeft -= delta;
        if (_secondsLeft <= 0 && _costs.FirstOrDefault(cost => cost.Mode is kAlternative or kLocked && !_told.Contains(cost)) is { } next)
            Show(next);
        info.SpentSkillActive.Value = _secondsLeft > 0;
    }

    public void Hide() => info.SpentSkillActive.Value = false;

    private void Show(SkillCost cost)
    {
        _told.Add(cost);
        info.SpentSkillIcon.Value = Pictures.Skill(cost.Skill);
        info.SpentSkillText.Value = I18N.Format("INGAMEUI:MSG_SKILL_SPENT", I18N.Get(SkillDescriptionTable.GetTableRow(cost.Skill)?.Name ?? ""));
        (info.SpentSkillMoney.Value, info.SpentSkillPrice.Value) = (cost.AlterIcon, $"{cost.GetAlterCost()}");
        _secondsLeft = Seconds;
    }
}
