using Kiv.Client.Widgets;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>The super skills that a popped player can choose for the return, and the request that chooses one.</summary>
public interface ISuperSkillChoice
{
    IReadOnlyList<int> Candidates { get; }

    /// <summary>The level that the user has reached with this skill. 0 hides the level.</summary>
    int GetLevel(int skillId);

    void Request(int skillId);
}

/// <summary>
/// Shown while the user's popped player waits to return: the whole board, the seconds left and a light on the spawn point. If there is a
/// choice, the user can also pick the super skill to return with.
/// </summary>
public sealed class RebirthUI : IDisposable
{
    public const int SKILL_COUNT_IN_PAGE = 7;

    private const float SpotLightSeconds = 2.5f, RowHeight = 74;

    private readonly HudToken _token;
    private readonly ISuperSkillChoice? _choice;
    private readonly ProxyData_RebirthUI _model;
    private readonly List<SimpleSkillSlotItemData> _skills;
    private readonly IDisposable[] _callbacks;
    private IDisposable? _hold;
    private StCellCoord? _respawnAt;
    private float _duration;
    private float _left;
    private int _page;
    private int _deadTimeSkill;

    /// <summary>
    /// The last skill that the user asked for. The next key press continues from this one, even if the server hasn't answered yet.
    /// </summary>
    private int? _askedFor;

    public RebirthUI(HudToken token, ISuperSkillChoice? choice)
    {
        (_token, _choice) = (token, choice);
        _model = token.Info.RebirthUIHolder.Open<ProxyData_RebirthUI>();
        // With only one skill there is nothing to choose.
        _skills = choice is { Candidates.Count: > 1 } && token.PadView is { Config.SuperSkill.IsLocked: false }
            ? [.. choice.Candidates.Select(id => new SimpleSkillSlotItemData(id, choice.GetLevel(id), Click))] : [];
        _model.SkillRows.SetPreferredHeight((Math.Min(_skills.Count, SKILL_COUNT_IN_PAGE) + 1) / 2 * RowHeight);
        _model.ChangeSkillPageButtonNext.Value = () => SetPage(_page + 1);
        _model.ChangeSkillPageButtonPrev.Value = () => SetPage(_page - 1);
        _callbacks =
        [
            Core.Events.RegisterEventCallback<PlayerDeathEventData>(death =>
            {
                if (death is { DeadPlayer.IsMe: true, RespawnDelaySec: > 0, IsFinaleDeathEvent: false, IsPermanentDeathEvent: false })
                    Activate(death.RespawnDelaySec);
            }),
            Core.Events.RegisterEventCallback<PlayerInitiallyDeadEventData>(death =>
            {
                // The user has rejoined the match while their player still waits to return.
                var left = ((long)death.DeadPlayer.LastReservedRevivalTs - Core.CurrentTimestamp).MsToSec();
                if (!death.DeadPlayer.IsMe || left <= 0)
                    return;
                _respawnAt = death.DeadPlayer.TargetCoord;
                Activate(left);
            }),
            Core.Events.RegisterEventCallback<RespawnReadyEventData>(ready => _respawnAt = ready.TargetPlayer.IsMe ? ready.RespawnCoord : _respawnAt),
            // After a long frame the player may return before the countdown on the screen has finished. This ends the countdown.
            Core.Events.RegisterEventCallback<RespawnEventData>(back => _left = back.TargetPlayer.IsMe ? 0 : _left),
            Core.Events.RegisterEventCallback<PlayerSkillChangedEventData>(change =>
            {
                if (change.TargetPlayer.IsMe && change.SkillButtonType == EInputType.kSuperSkillButton)
                    Mark(change.NewSkillId);
            }),
        ];
    }

    public bool IsActivated => _model.RebirthUIActive;

    private GameCore Core => _token.Core;
    private int PageCount => (_skills.Count + SKILL_COUNT_IN_PAGE - 1) / SKILL_COUNT_IN_PAGE;

    public void Activate(float seconds)
    {
        _hold ??= _token.PadView?.Hold();
        _duration = seconds;
        _left = seconds;
        _deadTimeSkill = Core.MyPlayer?.SuperSkillId ?? 0;
        _askedFor = null;
        _model.RebirthUIActive.Value = true;
        _model.RebirthSuperSkillUIActive.Value = _skills.Count > 0;
        _model.UsesKeys.Value = SteeringDevice.Current != Device.Mouse;
        Mark(_deadTimeSkill);
        Core.Events.SendEvent(new ChangeCameraTypeEventData(ECameraType.kFixed));
    }

    public void Inactivate()
    {
        Hide();
        Core.Events.SendEvent(new ClearAllCameraTypeEventData(ClearAllCameraTypeEventData.EClearReason.kDefault));
    }

    /// <summary>Hides the window but keeps the camera as it is.</summary>
    public void Hide()
    {
        DisposableHelper.Emptify(ref _hold);
        _model.RebirthUIActive.Value = false;
        _model.RebirthSpotLightActive.Value = false;
        _respawnAt = null;
    }

    /// <summary>Call this once a frame, after the match has been updated.</summary>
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
        _model.RebirthSpotLightActive.Value = _respawnAt != null && _left <= SpotLightSeconds && !_token.View.Options.KeepsWholeBoard;
        if (_respawnAt is { } cell)
            GameViewServant.SpotLightMoveTo(_token.View, cell.Center, _model.RebirthSpotLightTransformControl);
        _left -= delta;
        if (_skills.Count == 0 || Core.MyPlayer is not { } me)
            return;
        ShowCoolTimes(me);
        ReadKeys();
    }

    public void Dispose()
    {
        foreach (var callback in _callbacks)
            callback.Dispose();
    }

    /// <summary>
    /// Lets keys choose the skill. The movement keys are not used, because a player who was just popped is still pressing them.
    /// </summary>
    private void ReadKeys()
    {
        var step = _token.View.Host.Input.Events.Sum(static input => input switch
        {
            KeyEvent { IsDown: true, IsRepeat: false, Key: Key.E } or PadButtonEvent { IsDown: true, Button: PadButton.RightShoulder } => 1,
            KeyEvent { IsDown: true, IsRepeat: false, Key: Key.Q } or PadButtonEvent { IsDown: true, Button: PadButton.LeftShoulder } => -1,
            _ => 0,
        });
        if (step == 0)
            return;
        var from = Math.Max(_skills.FindIndex(skill => _askedFor == null ? skill.IsSelected : skill.SkillId == _askedFor), step > 0 ? -1 : 0);
        Choose(_skills[((from + step) % _skills.Count + _skills.Count) % _skills.Count].SkillId);
    }

    /// <summary>Shows a skill's cooldown only if it will still be running when the player returns.</summary>
    private void ShowCoolTimes(Player me)
    {
        var strategy = (ESkillCooltimeResetStrategy)Core.GameModeConfig.ScoringCooltimeResetAfterRevive;
        foreach (var skill in _skills)
        {
            var goesOn = strategy == ESkillCooltimeResetStrategy.kMaintainCooltimeEvenRevive
                || strategy == ESkillCooltimeResetStrategy.kSetZeroCooltimeForChangedSkillOrMaintainIfNotChanged && skill.SkillId == _deadTimeSkill;
            // The chosen skill takes over the remaining cooldown of the current one.
            skill.CoolTime = goesOn && me.TryGetSkillAvailability(me.SuperSkillId, out var left, out var ratio) ? (left, ratio) : default;
        }
        _model.RebirthCandidateSkillsDataList.RefreshVisibleItemViews();
    }

    /// <summary>The choice opens where the skill buttons are during play, and the player may still be clicking on one of them.</summary>
    private void Click(int skillId)
    {
        if (_duration - _left >= EventSystem.TimeToNotice)
            Choose(skillId);
    }

    private void Choose(int skillId)
    {
        SoundClipController.Instance.PlayFXClip("btn_positive");
        _askedFor = skillId;
        _choice!.Request(skillId);
    }

    private void Mark(int skillId)
    {
        if (_skills.Count == 0)
            return;
        foreach (var skill in _skills)
            skill.IsSelected = skill.SkillId == skillId;
        SetPage(Math.Max(0, _skills.FindIndex(static skill => skill.IsSelected)) / SKILL_COUNT_IN_PAGE);
        if (SkillDescriptionTable.GetTableRow(SkillTable.GetTableRow(skillId)?.SkillDescriptionID ?? 0) is not { } description)
            return;
        _model.RebirthSkillTooltipIcon.Value = Pictures.Skill(skillId);
        _model.RebirthSkillTooltipName.Value = I18N.Get(description.Name);
        _model.RebirthSkillTooltipDescription.Value = SteeringDevice.Describe(description);
        _model.SuperSkillUIAnimator.SendTriggerCondition("SkillChanged");
    }

    private void SetPage(int page)
    {
        _page = (page + PageCount) % PageCount;
        _model.RebirthCandidateSkillsDataList.Value = [.. _skills.Skip(_page * SKILL_COUNT_IN_PAGE).Take(SKILL_COUNT_IN_PAGE)];
        _model.ChangeSkillPageButtonPrev.Enabled.Value = _model.ChangeSkillPageButtonNext.Enabled.Value = PageCount > 1;
        _model.SkillPageLabel.Value = $"{_page + 1}/<color=white>{PageCount}</color>";
    }
}

public sealed class ProxyData_RebirthUI : ProxyData
{
    public readonly BoolField RebirthUIActive = new();
    public readonly SpriteField RebirthLeftTimeToRespawnGuage = new();
    public readonly StringField RebirthLeftTimeLabel = new();
    public readonly BoolField RebirthSpotLightActive = new();
    public readonly JOVRectTransformField RebirthSpotLightTransformControl = new();
    public readonly BoolField RebirthSuperSkillUIActive = new();
    public readonly BoolField UsesKeys = new();
    public readonly ItemDataListField RebirthCandidateSkillsDataList = new();

    /// <summary>Two skills stand side by side.</summary>
    public readonly LayoutElementField SkillRows = new();
    public readonly SpriteField RebirthSkillTooltipIcon = new();
    public readonly StringField RebirthSkillTooltipName = new();
    public readonly StringField RebirthSkillTooltipDescription = new();
    public readonly AnimatorField SuperSkillUIAnimator = new();
    public readonly ButtonField ChangeSkillPageButtonPrev = new();
    public readonly ButtonField ChangeSkillPageButtonNext = new();
    public readonly StringField SkillPageLabel = new();
}

public sealed class SimpleSkillSlotItemData(int skillId, int level, Action<int> choose) : JOVScrollItemData
{
    public int SkillId => skillId;
    public int Level => level;
    public Action<int> Choose => choose;
    public bool IsSelected { get; set; }

    /// <summary>The seconds that the cooldown still lasts, and the fraction of it that has passed.</summary>
    public (float Left, float Ratio) CoolTime { get; set; }
}

public sealed class SimpleSkillSlotItem : JOVScrollItem<SimpleSkillSlotItemData>, IUpdate
{
    private const float MagnificationScale = 1.1f, MagnificationDuration = 0.075f;

    public SceneObject RotationFrame = null!, Clock = null!;
    public JOVImage LevelTag = null!;
    public JOVImage Icon = null!;
    public JOVImage Selected = null!;
    public JOVImage Sweep = null!;
    public JOVText Seconds = null!;
    public JOVText Level = null!;

    private bool _isLarge;
    private float _from = 1, _seconds = MagnificationDuration;

    private static bool IsLent(int skillId) => DataManager.Match.CheckInRotation(skillId) && !DataManager.Inventory.HasSuperSkill(skillId);

    public void Choose() => Data.Choose(Data.SkillId);

    /// <summary>A cell bounces to its new size when it is chosen, and back when another one is.</summary>
    public void Update()
    {
        _seconds = Math.Min(_seconds + Host.Clock.Delta, MagnificationDuration);
        Object.Transform.Scale = new(JOVEasing.BounceOut(_seconds, _from, (_isLarge ? MagnificationScale : 1) - _from, MagnificationDuration));
    }

    protected override void Show(SimpleSkillSlotItemData data)
    {
        RotationFrame.ActiveSelf = DataManager.Match.CheckInRotation(data.SkillId);
        UIResourceWrapper.GetSkillLevelDispAndLoadBgSprite(data.SkillId, data.Level, IsLent(data.SkillId), out var level, out var tag);
        LevelTag.Object.ActiveSelf = data.Level > 0;
        LevelTag.Sprite = tag;
        Level.Text = level;
        Icon.Sprite = Pictures.Skill(data.SkillId);
        Selected.Object.ActiveSelf = data.IsSelected;
        if (_isLarge != data.IsSelected)
            (_isLarge, _from, _seconds) = (data.IsSelected, Object.Transform.Scale.X, 0);
        var (left, ratio) = data.CoolTime;
        Sweep.FillAmount = left > 0 ? 1 - ratio : 0;
        (Clock.ActiveSelf, Seconds.Text) = (left >= 1, $"{(int)left}");
    }
}
