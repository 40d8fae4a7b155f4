using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Guides;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>Shows the new super skill of the user's player. It appears only once in a match.</summary>
[HudSystem(EGameUISystemType.kChangedSkillTooltip)]
public sealed class SkillChangedTooltipUISystem : GameUISystem
{
    private const float SHOW_DURATION = 2;

    private ProxyData_SkillTooltipUI _model = null!;
    private bool _wasShown;
    private float _left;

    public void ShowSkillAlert(int skillId)
    {
        _wasShown = true;
        if (SkillDescriptionTable.GetTableRow(SkillTable.GetTableRow(skillId)?.SkillDescriptionID ?? skillId) is not { } row)
            return;
        _model.SkillIcon.Value = Pictures.Skill(skillId);
        _model.SkillName.Value = I18N.Get(row.Name);
        _model.SkillDescription.Value = SteeringDevice.Describe(row);
        _left = SHOW_DURATION;
    }

    public override void Update(float delta)
    {
        // While something else is in its place, the message waits.
        var hasRoom = IsActivated && !Info.HintActive && !Info.SkillInfoPopupActive && !Info.HasTutorialTip && Token.PadView?.ShowsTip != true;
        _left -= hasRoom ? delta : 0;
        Info.SkillTooltipActive.Value = hasRoom && _left > 0;
    }

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row)
    {
        _model = Info.SkillTooltipHolder.Open<ProxyData_SkillTooltipUI>();
        // A player's return sets all skill buttons again, usually to the same skills. So the event alone doesn't mean that the skill is
        // new.
        var brought = Core.MyPlayer?.SuperSkillId;
        Listen<PlayerSkillChangedEventData>(change =>
        {
            // While a popped player waits to return, the user chooses the skill in a window that explains it. No message is needed then.
            if (!_wasShown && change.TargetPlayer is { IsMe: true, State: not Player.PlayerDeadState } && change.NewSkillId != brought
                && SkillTable.GetTableRow(change.NewSkillId)?.GetSkillClassType() == ESkillClassType.kSuperSkill)
                ShowSkillAlert(change.NewSkillId);
        });
    }
}

public sealed class ProxyData_SkillTooltipUI : ProxyData
{
    public readonly SpriteField SkillIcon = new();
    public readonly StringField SkillName = new();
    public readonly StringField SkillDescription = new();
}
