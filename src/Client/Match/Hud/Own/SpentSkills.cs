using Kiv.Tables.Skills;
using static Kiv.Client.Match.SkillCost.ECostMode;

namespace Kiv.Client.Match;

/// <summary>
/// Shows what each use of a basic skill costs, after the user has used the last one. If a match begins without any, the price on the button
/// is enough.
/// </summary>
public sealed class SpentSkills(ProxyData_InGameInfo info, GamePadView.StConfig pad)
{
    private const float Seconds = 5;

    private readonly List<SkillCost> _untold =
        [.. new[] { pad.BasicSkill1.Cost, pad.BasicSkill2.Cost }.OfType<SkillCost>().Where(static cost => !IsSpent(cost))];
    private float _secondsLeft;

    /// <summary>Call this once a frame while the user plays.</summary>
    public void Update(float delta)
    {
        _secondsLeft -= delta;
        if (_secondsLeft <= 0 && _untold.Find(IsSpent) is { } next)
            Show(next);
        info.SpentSkillActive.Value = _secondsLeft > 0;
    }

    public void Hide() => info.SpentSkillActive.Value = false;

    private static bool IsSpent(SkillCost cost) => cost.Mode is kAlternative or kLocked;

    private void Show(SkillCost cost)
    {
        _untold.Remove(cost);
        info.SpentSkillIcon.Value = Pictures.Skill(cost.Skill);
        info.SpentSkillText.Value = I18N.Format("INGAMEUI:MSG_SKILL_SPENT", I18N.Get(SkillDescriptionTable.GetTableRow(cost.Skill)?.Name ?? ""));
        (info.SpentSkillMoney.Value, info.SpentSkillPrice.Value) = (cost.AlterIcon, $"{cost.GetAlterCost()}");
        _secondsLeft = Seconds;
    }
}
