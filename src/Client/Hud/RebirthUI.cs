using Kiv.Client.Input;
using Kiv.Client.Ui.Framework.Binding;
using Kiv.Client.Ui.Framework.Controls;
using Kiv.Client.Ui.Framework.Lists;
using Kiv.Client.Util.Sound;
using Kiv.Simulation.Events;
using Kiv.Simulation.World;
using Kiv.Tables.Skills;
using Kiv.Tables.Texts;

namespace Kiv.Client.Hud;

/// <summary>Which super skills a popped player may come back with, and who is asked for one.</summary>
public interface ISuperSkillChoice
{
    IReadOnlyList<int> Candidates { get; }

    void Request(int skillId);
}

/// <summary>
/// While the own player waits to come back: the seconds left and, where there is a choice, the super skill to come back with.
/// </summary>
public sealed class RebirthUI : IDisposable
{
    public const int SKILL_COUNT_IN_PAGE = 7;

    private readonly GameCore _core;
    private readonly PlayerInput _player;
    private readonly ISuperSkillChoice? _choice;
    private readonly ProxyData_RebirthUI _model;
    private readonly List<SuperSkillData> _skills;
    private readonly IDisposable _callback;
    private float _duration;
    private float _left;
    private int _page;

    public RebirthUI(GameCore core, PlayerInput player, ProxyData_InGameInfo info, ISuperSkillChoice? choice)
    {
        (_core, _player, _choice) = (core, player, choice);
        info.RebirthUIHolder.Load();
        _model = info.RebirthUIHolder.GetProxyData<ProxyData_RebirthUI>()!;
        // One skill is no choice.
        _skills = choice is { Candidates.Count: > 1 } ? [.. choice.Candidates.Select(id => new SuperSkillData(id, Choose))] : [];
        _model.ChangeSkillPageButtonNext.Value = () => SetPage(_page + 1);
        _model.ChangeSkillPageButtonPrev.Value = () => SetPage(_page - 1);
        _callback = core.Events.RegisterEventCallback<PlayerSkillChangedEventData>(change =>
        {
            if (change.TargetPlayer.IsMe && change.SkillButtonType == EInputType.kSuperSkillButton)
                Mark(change.NewSkillId);
        });
    }

    public bool IsActivated => _model.RebirthUIActive;

    private int PageCount => (_skills.Count + SKILL_COUNT_IN_PAGE - 1) / SKILL_COUNT_IN_PAGE;

    public void Activate(float seconds)
    {
        _player.Lock();
        (_duration, _left) = (seconds, seconds);
        _model.RebirthUIActive.Value = true;
        _model.RebirthSuperSkillUIActive.Value = _skills.Count > 0;
        if (_skills.Count == 0)
            return;
        var current = _core.MyPlayer?.SuperSkillId ?? 0;
        Mark(current);
        SetPage(Math.Max(0, _skills.FindIndex(skill => skill.SkillId == current)) / SKILL_COUNT_IN_PAGE);
    }

    public void Inactivate()
    {
        _model.RebirthUIActive.Value = false;
        _player.Unlock();
        _core.Events.SendEvent(new ClearAllCameraTypeEventData(ClearAllCameraTypeEventData.EClearReason.kDefault));
    }

    /// <summary>Away with it, and input stays as it is.</summary>
    public void Hide() => _model.RebirthUIActive.Value = false;

    /// <summary>Once a frame, after the match.</summary>
    public void Update(float delta)
    {
        if (!IsActivated)
            return;
        if (_left <= 0)
        {
            Inactivate();
            return;
        }
        _model.RebirthLeftTimeToRespawnGuage.SetFillAmount?.Invoke(_left / _duration);
        _model.RebirthLeftTimeLabel.Value = I18N.Format("INGAME:MSG_REVIVE_REMAINING", (int)_left + 1);
        _left -= delta;
    }

    public void Dispose() => _callback.Dispose();

    private void Choose(int skillId)
    {
        SoundClipController.Instance.PlayFXClip("btn_positive");
        _core.Events.SendEvent(new SuperSkillSwapSelectedEventData(skillId));
        _choice!.Request(skillId);
    }

    private void Mark(int skillId)
    {
        foreach (var skill in _skills)
            skill.IsSelected = skill.SkillId == skillId;
        _model.RebirthCandidateSkillsDataList.RefreshVisibleItemViews();
        var description = SkillDescriptionTable.GetTableRow(SkillTable.GetTableRow(skillId)?.SkillDescriptionID ?? 0);
        if (description == null)
            return;
        _model.RebirthSkillTooltipName.Value = I18N.Get(description.Name);
        _model.RebirthSkillTooltipDescription.Value = I18N.Get(description.Description);
    }

    private void SetPage(int page)
    {
        _page = (page + PageCount) % PageCount;
        _model.RebirthCandidateSkillsDataList.Value = [.. _skills.Skip(_page * SKILL_COUNT_IN_PAGE).Take(SKILL_COUNT_IN_PAGE)];
        _model.SkillPagesActive.Value = PageCount > 1;
        _model.SkillPageLabel.Value = $"{_page + 1}/{PageCount}";
    }
}

public sealed class ProxyData_RebirthUI : ProxyData
{
    public readonly BoolField RebirthUIActive = new();
    public readonly SpriteField RebirthLeftTimeToRespawnGuage = new();
    public readonly StringField RebirthLeftTimeLabel = new();
    public readonly BoolField RebirthSuperSkillUIActive = new();
    public readonly ItemDataListField RebirthCandidateSkillsDataList = new();
    public readonly StringField RebirthSkillTooltipName = new();
    public readonly StringField RebirthSkillTooltipDescription = new();
    public readonly BoolField SkillPagesActive = new();
    public readonly ButtonField ChangeSkillPageButtonPrev = new();
    public readonly ButtonField ChangeSkillPageButtonNext = new();
    public readonly StringField SkillPageLabel = new();
}

public sealed class SuperSkillData(int skillId, Action<int> choose) : JOVScrollItemData
{
    public int SkillId => skillId;
    public Action<int> Choose => choose;
    public bool IsSelected { get; set; }
}

public sealed class SuperSkillItem : JOVScrollItem
{
    public JOVImage Icon = null!;
    public JOVImage Selected = null!;
    private SuperSkillData? _data;

    public void Choose() => _data?.Choose(_data.SkillId);

    public override void RefreshItemView(JOVScrollItemData? itemData)
    {
        _data = itemData as SuperSkillData;
        Icon.Sprite = Pictures.Skill(_data?.SkillId ?? 0);
        Selected.Object.ActiveSelf = _data is { IsSelected: true };
    }
}
