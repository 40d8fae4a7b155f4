using Kiv.Client.Hud;
using Kiv.Client.Ui.Framework.Root;
using Kiv.Client.Util.Sound;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Skills;

namespace Kiv.Client.Input;

/// <summary>The buttons over a match: they show what one player can do, and do it when pressed.</summary>
public sealed class GamePadView : IDisposable
{
    private const float DrawSkillRangeAfter = 0.5f;

    private static readonly EInputType[] Inputs = [EInputType.kSuperSkillButton, EInputType.kNormalSkill01Button, EInputType.kNormalSkill02Button];

    private readonly GameCore _core;
    private readonly Player _player;
    private readonly ProxyData_GamePad _model;
    private readonly int[] _skills = [-1, -1, -1];

    public GamePadView(GameCore core, Player player, GameKeys keys)
    {
        (_core, _player) = (core, player);
        _model = KivUIs.Instance.LoadUI<ProxyData_GamePad>(UISlotType.kInGame_GamePadView) ?? throw new InvalidOperationException("the pad has no place in the interface");
        KivUIs.Instance.UpdateProxyAndControls(_model);
        _model.BubbleKey.Value = GameKeys.NameOf(keys.Bubble[0]);
        _model.Bubble.OnPointerDown = PressBubble;
        var names = new[] { keys.SuperSkill, keys.BasicSkill1, keys.BasicSkill2 };
        for (var i = 0; i < names.Length; i++)
        {
            var button = i;
            _model.Skills[i].Key.Value = GameKeys.NameOf(names[i][0]);
            _model.Skills[i].Press.OnPointerDown = () => PressSkill(button);
            _model.Skills[i].Press.OnPointerUp = () => ReleaseSkill(button);
        }
    }

    public bool IsLocked { get; private set; } = true;

    public bool IsActivated { get; set; }

    public void Lock()
    {
        IsLocked = true;
        _core.Events.SendEvent(new LockAllInputEventData());
    }

    public void Unlock()
    {
        IsLocked = false;
        _core.Events.SendEvent(new UnlockAllInputEventData());
    }

    /// <summary>Once a frame, before the match.</summary>
    public void Update()
    {
        _model.Shown.Value = IsActivated && _player.State is not Player.PlayerDeadState;
        _model.BubbleReady.Value = _player.CanPutBubble;
        _model.BubblesLeft.Value = $"{_player.BubbleLeft}";
        for (var i = 0; i < _skills.Length; i++)
            ShowSkill(i);
    }

    public void Dispose() => KivUIs.Instance.UnloadUI(UISlotType.kInGame_GamePadView);

    private void ShowSkill(int index)
    {
        var button = _model.Skills[index];
        var skill = _player.GetSkillIdFromInputType(Inputs[index]);
        if (skill != _skills[index])
        {
            _skills[index] = skill;
            button.Shown.Value = SkillTable.GetTableRow(skill) != null;
            button.Icon.Value = Pictures.Skill(skill);
        }
        _player.TryGetSkillAvailability(skill, out var left, out var ratio);
        var isReady = ratio >= 1;
        if (isReady && button.Cooling)
            SoundClipController.Instance.PlayFXClip("superskill_fullBEP");
        button.Ready.Value = isReady;
        button.Cooling.Value = !isReady;
        button.Sweep.SetFillAmount?.Invoke(1 - ratio);
        button.Seconds.Value = isReady ? "" : $"{(int)MathF.Ceiling(left)}";
    }

    private void PressBubble()
    {
        if (!IsLocked)
            _core.Events.SendEvent(new UserBubbleButtonDownEventData(_player.UID));
    }

    private void PressSkill(int index)
    {
        if (!IsLocked && SkillTable.GetTableRow(_skills[index]) != null)
            _core.Events.SendEvent(new UserSkillButtonDownEventData(_player.UID, Inputs[index], _skills[index], DrawSkillRangeAfter));
    }

    private void ReleaseSkill(int index)
    {
        if (!IsLocked && SkillTable.GetTableRow(_skills[index]) != null)
            _core.Events.SendEvent(new UserSkillButtonUpEventData(_player.UID, Inputs[index], _skills[index], null));
    }
}
