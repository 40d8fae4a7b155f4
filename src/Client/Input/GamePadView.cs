using System.Numerics;
using Kiv.Client.Hud;
using Kiv.Client.Ui.Framework.Root;
using Kiv.Client.Util;
using Kiv.Client.View.Map;
using Kiv.Common;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Skills;
using Command = Kiv.Client.Ui.Framework.Binding.ProxyData.JOVRectTransformField.ERectTransformCommand;

namespace Kiv.Client.Input;

/// <summary>
/// What lies on the screen to steer one player with fingers or mouse, and what it tells: cool times, what is forbidden now,
/// which skill would help. The buttons hang on the edges of the view and so follow the window.
/// </summary>
public sealed class GamePadView : IDisposable
{
    private const int SpringSkill = 2004011;

    private static readonly EInputType[] Inputs = [EInputType.kSuperSkillButton, EInputType.kNormalSkill01Button, EInputType.kNormalSkill02Button];

    private readonly Host _host;
    private readonly MatchView _view;
    private readonly PlayerInput _player;
    private readonly PointerAim _aim;
    private readonly PadJoystick _joystick;
    private readonly PadWalker _walker;
    private readonly ProxyData_GamePad _model;
    private readonly PadSkillButton[] _skills;
    private readonly List<IDisposable> _callbacks = [];
    private readonly HashSet<int> _taken = [];
    private IReadOnlySet<StCellCoord>? _threatened;
    private int _bubbleSkill;

    public GamePadView(Host host, MatchView view, PlayerInput player, PointerAim aim, GameKeys keys)
    {
        (_host, _view, _player, _aim) = (host, view, player, aim);
        _joystick = new PadJoystick(host);
        _walker = new PadWalker(host, player, aim);
        _model = KivUIs.Instance.LoadUI<ProxyData_GamePad>(UISlotType.kInGame_GamePadView)
            ?? throw new InvalidOperationException("the pad has no place in the interface");
        KivUIs.Instance.UpdateProxyAndControls(_model);
        _model.BubbleKey.Value = GameKeys.NameOf(keys.Bubble[0]);
        _model.Bubble.OnPointerDown = player.PressBubble;
        IReadOnlyList<Key>[] names = [keys.SuperSkill, keys.BasicSkill1, keys.BasicSkill2];
        _skills = [.. Inputs.Select((input, i) => new PadSkillButton(_model.Skills[i], player, aim, input, GameKeys.NameOf(names[i][0])))];
        var events = player.Core.Events;
        _callbacks.Add(events.RegisterEventCallback<BurstReservationsUpdatedEventData>(bursts => _threatened = bursts.BurstReservedCoords));
        _callbacks.Add(events.RegisterEventCallback<CoolTimeReductionEventData>(change => Flash(change.TargetPlayer, change.SkillClassType, "Faster")));
        _callbacks.Add(events.RegisterEventCallback<CoolTimeIncreaseEventData>(change => Flash(change.TargetPlayer, change.SkillClassType, "Slower")));
    }

    /// <summary>Hidden altogether, such as in the start show.</summary>
    public bool IsActivated { get; set; }

    /// <summary>What the button for help does that shows while the player is trapped. None hides it.</summary>
    public Action? HelpAction
    {
        get => _model.Help.Value;
        set => _model.Help.Value = value;
    }

    /// <summary>Where fingers or mouse lead, in degrees clockwise from up.</summary>
    public float? Angle => _joystick.Angle ?? _walker.Angle;

    public void SetCost(ESkillButton button, ISkillCost? cost) => _skills[(int)button].Cost = cost;

    /// <summary>Lets an aimed skill go to one cell only, for lessons.</summary>
    public void ForceTarget(ESkillButton button, StCellCoord? cell) => _skills[(int)button].ForceTarget = cell;

    /// <summary>Another device leads the player: the way to a clicked cell is given up.</summary>
    public void StopWalking() => _walker.Stop();

    /// <summary>Once a frame, before the match.</summary>
    public void Update()
    {
        var me = _player.Player;
        _model.Shown.Value = IsActivated && me.State is not Player.PlayerDeadState;
        if (_player.IsLocked || !_model.Shown)
        {
            _joystick.Release();
            _walker.Stop();
            foreach (var skill in _skills)
                skill.Cancel();
        }
        else
            UpdatePointers();
        ShowStick();
        ShowCharge();
        ShowBubble(me);
        foreach (var skill in _skills)
            skill.Show(IsForbidden(me, skill.Type), _threatened);
        _model.HelpShown.Value = HelpAction != null && me.IsInBalloonState;
    }

    public void Dispose()
    {
        foreach (var callback in _callbacks)
            callback.Dispose();
        _callbacks.Clear();
        _walker.Dispose();
        KivUIs.Instance.UnloadUI(UISlotType.kInGame_GamePadView);
    }

    private void UpdatePointers()
    {
        var armed = Array.Find(_skills, static skill => skill.IsArmed);
        foreach (var touch in _host.Input.Touches)
        {
            if (touch.Phase != TouchPhase.Began)
                continue;
            _taken.Remove(touch.Finger);
            if (InputHelper.IsPointerOverUIObject(touch.Position))
                _taken.Add(touch.Finger);
            else if (armed != null)
            {
                _taken.Add(touch.Finger);
                armed.Tap(touch);
                armed = null;
            }
        }
        var byTouch = DevicePreferences.Instance.InterfaceControllerType == DevicePreferences.EControllerType.kTouch;
        if (!byTouch)
            _joystick.Update(touch => _taken.Contains(touch.Finger));
        // The mouse has no thumb for a stick: it always points to where the player shall go.
        _walker.Update(touch => (byTouch || touch.Finger == 0) && !_taken.Contains(touch.Finger));
    }

    private void ShowStick()
    {
        _model.StickShown.Value = _joystick.IsHeld;
        if (!_joystick.IsHeld)
            return;
        _model.StickFrame.SetValue(Command.kPosition, ToCanvas(_joystick.Frame));
        _model.StickThumb.SetValue(Command.kPosition, ToCanvas(_joystick.Thumb));
        _model.StickFrame.SetValue(Command.kSizeDelta, new Vector2(2 * _joystick.FrameRadius / _host.Screen.CanvasScale));
    }

    private void ShowCharge()
    {
        var skill = _aim.Charging;
        var most = skill?.GetMaxChargingLevel() ?? 0;
        _model.ChargeShown.Value = most > 1;
        if (skill == null || most <= 1)
            return;
        var level = skill.CalculateSkillLevelFromCharging(1);
        var progress = skill.CalculateChargingLevelProgress(level, skill.GetPrepareDuration());
        _model.Charge.SetFillAmount?.Invoke(progress);
        _model.ChargeFull.Value = level >= most && progress >= 1;
        var above = _player.Player.Position + new Vector2(0, 1.6f);
        _model.ChargePlace.SetValue(Command.kPosition, (_view.Camera.Camera.ToView(above) - new Vector2(0.5f)) * _host.Screen.CanvasSize);
    }

    private void ShowBubble(Player me)
    {
        var skill = _player.GetSkill(EInputType.kBubbleButton);
        if (skill != _bubbleSkill)
        {
            _bubbleSkill = skill;
            _model.BubbleIcon.Value = SkillTable.GetTableRow(skill) != null ? Pictures.Skill(skill) : Pictures.Item("bubble");
        }
        _model.BubbleForbidden.Value = me.HasDisableBubble || _player.IsLockedButton(EInputType.kBubbleButton);
        _model.BubbleReady.Value = me.CanPutBubble && !_model.BubbleForbidden;
    }

    private bool IsForbidden(Player me, EInputType type)
    {
        var skill = _player.GetSkill(type);
        if (me.CheckPurifyException(skill) || me.CheckCancellableSkillActivating(skill))
            return false;
        var isRiding = skill == SpringSkill && me.Riding is not EmptyVehicle;
        return me.HasSilenceBuff || me.HasDisableUseSkill || isRiding
            || type == EInputType.kSuperSkillButton && me.HasFlag
            || type != EInputType.kSuperSkillButton && me.HasDisableGameItemBuff;
    }

    private void Flash(Player player, ESkillClassType type, string condition)
    {
        if (player != _player.Player)
            return;
        foreach (var skill in _skills)
            if (skill.Type == EInputType.kSuperSkillButton == (type == ESkillClassType.kSuperSkill))
                skill.Flash(condition);
    }

    private Vector2 ToCanvas(Vector2 pixel) => _host.Screen.ToCanvas(pixel) - _host.Screen.CanvasSize / 2;
}
