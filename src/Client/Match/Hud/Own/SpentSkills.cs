using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>When the user uses the last one of a basic skill, shows what each further use costs.</summary>
public sealed class SpentSkills(ProxyData_InGameInfo info, GamePadView.StConfig pad)
{
    private const float Seconds = 5;

    private readonly SkillCost[] _costs = [.. new[] { pad.BasicSkill1.Cost, pad.BasicSkill2.Cost }.OfType<SkillCost>()];
    private readonly int[] _left = new int[2];
    private float _secondsLeft;

    public void Update(float delta)
    {
        _secondsLeft -= delta;
        for (var i = 0; i < _costs.Length; i++)
        {
            var left = _costs[i].GetTicketCount();
            if (left == 0 && _left[i] > 0)
                Show(_costs[i]);
            _left[i] = left;
        }
        info.SpentSkillActive.Value = _secondsLeft > 0;
    }

    private void Show(SkillCost cost)
    {
        info.SpentSkillIcon.Value = Pictures.Skill(cost.Skill);
        info.SpentSkillText.Value = I18N.Format("INGAMEUI:MSG_SKILL_SPENT", I18N.Get(SkillDescriptionTable.GetTableRow(cost.Skill)?.Name ?? ""));
        (info.SpentSkillMoney.Value, info.SpentSkillPrice.Value) = (cost.AlterIcon, $"{cost.GetAlterCost()}");
        _secondsLeft = Seconds;
    }
}
