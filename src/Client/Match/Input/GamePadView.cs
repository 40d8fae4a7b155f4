using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Input;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Skills;
using Command = Kiv.Client.Ui.ProxyData.JOVRectTransformField.ERectTransformCommand;

namespace Kiv.Client.Match;

public enum GamepadComponentType { kNone, kJoyStick, kLaunchBubble, kSkill1, kSkill2, kSuperSkill }

/// <summary>
/// Lets the user steer one player of a match with any device. The buttons on the screen show the cooldowns, which skills are forbidden, and
/// which would help now. Locked and hidden buttons work on no device. The pad starts locked and hidden.
/// </summary>
public sealed class GamePadView : IDisposable
{
    /// <summary>
    /// Seconds after a call for help in which the bubble button ignores presses. It replaces the help button, so the user's finger may
    /// still be on it.
    /// </summary>
    private const double CallLasts = 0.4;

    private readonly Host _host;
    private readonly MatchView _view;
    private readonly PointerAim _aim;
    private readonly GameKeyboardView _keyboard;
    private readonly GameControllerView _buttons;
    private readonly PadWalker _walker;
    private readonly PadSkillButton[] _skills;
    private readonly IDisposable[] _callbacks;
    private readonly HashSet<int> _taken = [];
    private readonly Func<Touch, bool> _isNotForStick;
    private readonly Func<Touch, bool> _isForWalking;
    private readonly Sprite? _bubble = JOVResources.Load<Sprite>("Ingame/bubble/ball");
    private IReadOnlySet<StCellCoord>? _threatened;
    private int? _bubbleSkill;
    private bool _isBubbleProhibited;
    private double _calledAt = double.NegativeInfinity;
    private Device? _named;

    /// <summary>A cooldown became shorter. The buttons show it in the next frame without a lock.</summary>
    private (bool IsSuperSkill, string Condition)? _faster;

    public GamePadView(Host host, MatchView view, StConfig config)
    {
        (_host, _view, Config) = (host, view, config);
        PadController = new GamePlayerPadController(host, config.Keys);
        PadController.Joystick.TakesMouse = false;
        Input = new PlayerInput(view.Core) { Target = view.Core.MyPlayer };
        _aim = new PointerAim(host, view.Camera.Camera, Input);
        _keyboard = new GameKeyboardView(Input, host.Input, config.Keys, _aim);
        _buttons = new GameControllerView(Input, host.Input, _aim);
        _walker = new PadWalker(host, Input, _aim, view);
        _isForWalking = touch => PadController.Joystick.IsClick(touch) && !_taken.Contains(touch.Finger);
        _isNotForStick = touch => _taken.Contains(touch.Finger);
        _skills =
        [
            CreateButton(ESkillButton.kSuperSkill, EInputType.kSuperSkillButton, config.SuperSkill),
            CreateButton(ESkillButton.kBasicSkill1, EInputType.kNormalSkill01Button, config.BasicSkill1),
            CreateButton(ESkillButton.kBasicSkill2, EInputType.kNormalSkill02Button, config.BasicSkill2),
        ];
        Model.BubbleShown.Value = true;
        Model.Bubble.OnPointerDown = () =>
        {
            if (host.Clock.UnscaledTime - _calledAt > CallLasts)
                Input.PressBubble();
        };
        Model.Help.Value = config.HelpAction;
        var events = view.Core.Events;
        _callbacks =
        [
            events.RegisterEventCallback<BurstReservationsUpdatedEventData>(bursts => _threatened = bursts.BurstReservedCoords),
            events.RegisterEventCallback<CoolTimeReductionEventData>(change =>
            {
                if (change.TargetPlayer == TargetPlayer)
                    _faster = (change.SkillClassType == ESkillClassType.kSuperSkill, change.IsLargeEffect ? "MuchFaster" : "Faster");
            }),
            events.RegisterEventCallback<CoolTimeIncreaseEventData>(change =>
            {
                if (change.TargetPlayer == TargetPlayer && change.SkillClassType is ESkillClassType.kSuperSkill or ESkillClassType.kNormalSkill)
                    Flash(change.SkillClassType == ESkillClassType.kSuperSkill, "Slower", static _ => true);
            }),
        ];
        view.Tasks.OnTask += ProcessViewTask;
    }

    public StConfig Config { get; }
    public GamePlayerPadController PadController { get; }
    public PlayerInput Input { get; }

    /// <summary>The player who is steered, at first the user's own. If it is null, the pad is hidden and sends nothing.</summary>
    public Player? TargetPlayer
    {
        get => Input.Target;
        set
        {
            LetGo();
            Input.Target = value;
        }
    }

    /// <summary>False hides the whole pad, for example during the start sequence.</summary>
    public bool IsActivated { get; set; }

    /// <summary>The menu of the match. Its button is visible while the user can open it, also while they wait to come back.</summary>
    public LeaveMenu? Menu
    {
        get;
        set => Model.Menu.Value = (field = value) is { } menu ? menu.Open : null;
    }

    /// <summary>True while a skill waits for the user to tap its target on the board.</summary>
    public bool IsArmed => Array.Exists(_skills, static skill => skill.IsArmed);

    /// <summary>True while the player reads at the lower edge what a skill does.</summary>
    public bool ShowsTip => Model.Shown && Array.Exists(Model.Skills, static skill => skill.TipShown);

    public bool Locked => Input.IsLocked;

    private ProxyData_GamePad Model => PadController.Model;

    public void Lock() => Input.Lock();

    /// <summary>Unlocks the pad. Buttons that were locked one by one stay locked.</summary>
    public void Unlock() => Input.Unlock();

    /// <inheritdoc cref="PlayerInput.Hold"/>
    public IDisposable Hold() => Input.Hold();

    public void LockGamepadComponent(GamepadComponentType type, bool isForever = false) => Input.Lock(ToInput(type), isForever);

    public void UnlockGamepadComponent(GamepadComponentType type) => Input.Unlock(ToInput(type));

    /// <summary>Hides a button. Its key doesn't work either while the button is hidden.</summary>
    public void HideGamepadComponent(GamepadComponentType type) => Input.Hidden.Add(ToInput(type));

    public void ShowGamepadComponent(GamepadComponentType type) => Input.Hidden.Remove(ToInput(type));

    /// <summary>Shows a button as forbidden, even if the player could use it. Lessons need this.</summary>
    public void SetProhibitionMark(GamepadComponentType type, bool isShown)
    {
        if (type == GamepadComponentType.kLaunchBubble)
            _isBubbleProhibited = isShown;
        Array.Find(_skills, skill => skill.Type == ToInput(type))?.Look.IsProhibited = isShown;
    }

    /// <summary>Allows only this cell as the target of the super skill, on all devices.</summary>
    public void SetSuperskillTargetForcibly(StCellCoord cell) => _aim.ForceTarget = cell;

    public void UnSetForcedSuperskillTarget() => _aim.ForceTarget = null;

    /// <summary>Hides what <see cref="ShowsTip"/> reports, until the next update.</summary>
    public void HideTips() => Array.ForEach(Model.Skills, static skill => skill.TipShown.Value = false);

    /// <summary>Call this once a frame, before the match is updated.</summary>
    public void Update()
    {
        var me = TargetPlayer;
        Model.Shown.Value = IsActivated && me is { State: not Player.PlayerDeadState };
        Model.MenuShown.Value = IsActivated && Menu?.IsAllowed() == true;
        PadController.JoystickLocked = !Model.Shown || !Input.CanUse(EInputType.kMoveController);
        if (me == null)
        {
            UpdateTaps(isOpen: false);
            PadController.UpdateInput(_isNotForStick);
            return;
        }
        UpdateDevices();
        ShowKeys();
        ShowCharge(me);
        Model.HelpShown.Value = !Locked && Config.HelpAction != null && me.IsInBalloonState && OwnPlayerEffects.HasHelpers(me);
        if (Model.HelpShown)
            _calledAt = _host.Clock.UnscaledTime;
        ShowBubble(me);
        if (_faster is var (isSuperSkill, condition) && !Locked && Model.Shown)
        {
            Flash(isSuperSkill, condition, static skill => skill.Look.IsCooling);
            _faster = null;
        }
        var explains = _host.Input.IsHeld(Key.I) && !_host.Input.KeysOfOthers.Contains(Key.I) || _host.Input.IsDown(PadButton.RightStick);
        foreach (var skill in _skills)
            skill.Update(_threatened, explains, Model.Shown);
    }

    public void Dispose()
    {
        foreach (var callback in _callbacks)
            callback.Dispose();
        _view.Tasks.OnTask -= ProcessViewTask;
        _walker.Dispose();
        PadController.Dispose();
    }

    private static EInputType ToInput(GamepadComponentType type) => type switch
    {
        GamepadComponentType.kJoyStick => EInputType.kMoveController,
        GamepadComponentType.kLaunchBubble => EInputType.kBubbleButton,
        GamepadComponentType.kSkill1 => EInputType.kNormalSkill01Button,
        GamepadComponentType.kSkill2 => EInputType.kNormalSkill02Button,
        GamepadComponentType.kSuperSkill => EInputType.kSuperSkillButton,
        _ => EInputType.kNone,
    };

    private PadSkillButton CreateButton(ESkillButton index, EInputType type, StSkillButton config)
    {
        if (config.IsLocked)
            Input.Lock(type, isForGood: true);
        return new PadSkillButton(Model.Skills[(int)index], Input, _aim, type, config);
    }

    private void UpdateDevices()
    {
        _aim.Update();
        if (!_host.Input.HasFocus)
            Input.Release();
        _keyboard.Update();
        _buttons.Update();
        // The pointer is on the way to the next cell, so the right button places the bubble wherever the pointer is.
        if (_host.Input.WasRightClicked())
            Input.PressBubble();
        var isOpen = !Locked && Model.Shown;
        if (!isOpen)
            LetGo();
        UpdateTaps(isOpen);
        PadController.UpdateInput(_isNotForStick);
        var angle = PadController.CurrentJoystickAngle;
        _aim.Steer(angle);
        if (angle != null || PadController.JoystickLocked)
            _walker.Stop();
        else
            _walker.Update(_isForWalking);
        // Not the device that was used last, because a player who walks with keys can place bubbles with the mouse.
        if (_walker.Angle != null || PadController.Joystick.Angle != null)
            SteeringDevice.Remember(Device.Mouse);
        else if (angle != null && !_host.Input.UsesPad)
            SteeringDevice.Remember(Device.Keys);
        Input.Walk(angle ?? _walker.Angle);
    }

    private void LetGo()
    {
        _walker.Stop();
        foreach (var skill in _skills)
            skill.Cancel();
    }

    /// <summary>
    /// Decides for each new press whether it is meant for the board. A press that began on a control never counts for the board, even if
    /// the pad appears while it is held.
    /// </summary>
    private void UpdateTaps(bool isOpen)
    {
        for (var i = 0; i < _host.Input.Touches.Count; i++)
        {
            var touch = _host.Input.Touches[i];
            if (!touch.IsNew)
                continue;
            _taken.Add(touch.Finger);
            if (InputHelper.IsForControl(touch))
                continue;
            if (isOpen && Array.Find(_skills, static skill => skill.IsArmed) is { } armed)
                armed.Tap(touch);
            else
                _taken.Remove(touch.Finger);
        }
    }

    private void ProcessViewTask(ViewTask task)
    {
        if (task is not PlayerViewSkillCancelTask cancel || cancel.UID != TargetPlayer?.UID)
            return;
        foreach (var skill in _skills)
            skill.Disarm();
    }

    private void ShowKeys()
    {
        var device = SteeringDevice.Current;
        if (device == _named)
            return;
        _named = device;
        Model.BubbleKey.Value = Config.Keys.NameOfBubble(device);
        for (var i = 0; i < _skills.Length; i++)
            Model.Skills[i].Key.Value = Config.Keys.NameOf(_skills[i].Type, device == Device.Pad);
    }

    private void ShowCharge(Player me)
    {
        var skill = _aim.Charging;
        var most = skill?.GetMaxChargingLevel() ?? 0;
        Model.ChargeShown.Value = most > 1;
        if (skill == null || most <= 1)
            return;
        var level = skill.CalculateSkillLevelFromCharging(1);
        var progress = skill.CalculateChargingLevelProgress(level, skill.GetPrepareDuration());
        Model.Charge.SetFillAmount?.Invoke(progress);
        Model.ChargeLast.SetFillAmount?.Invoke(level >= most - 1 ? progress : 0);
        Model.ChargeFull.Value = level >= most && progress >= 1;
        Model.ChargePlace.SetValue(Command.kPosition, _view.ToCanvas(me.Position + new Vector2(0, 1.6f)));
    }

    private void ShowBubble(Player me)
    {
        var skill = Input.GetSkill(EInputType.kBubbleButton);
        if (skill != _bubbleSkill)
        {
            _bubbleSkill = skill;
            Model.BubbleIcon.Value = SkillTable.GetTableRow(skill) != null ? Pictures.Skill(skill) : _bubble;
        }
        // The help button replaces the bubble button while the player is trapped and can't place bubbles.
        Model.BubbleShown.Value = !Model.HelpShown && !Input.Hidden.Contains(EInputType.kBubbleButton);
        Model.BubbleForbidden.Value = me.HasDisableBubble || _isBubbleProhibited;
        // A player who can throw the bubble at their feet needs no other one, and neither does a skill on this button.
        var throws = me.State is Player.PlayerNeutralState && _view.Core.CheckThrowBubble(me, out _) == PlayerResultType.kSuccess;
        // A player who has just been freed can't place bubbles yet.
        var isTrapped = me.State is Player.PlayerInBalloonState or Player.PlayerOutBalloonState;
        var isOut = (me.BubbleLeft <= 0 || isTrapped) && !throws && SkillTable.GetTableRow(skill) == null;
        Model.BubbleDark.Value = isOut || Input.IsLockedButton(EInputType.kBubbleButton);
        Model.BubbleReady.Value = !Locked && (me.CanPutBubble || throws) && !Model.BubbleForbidden && !Model.BubbleDark;
    }

    private void Flash(bool isSuperSkill, string condition, Func<PadSkillButton, bool> isMeant)
    {
        foreach (var skill in _skills)
            if (skill.Type == EInputType.kSuperSkillButton == isSuperSkill && isMeant(skill))
                skill.Look.PlayEffect(condition);
    }

    public sealed record StConfig
    {
        public GameKeys Keys { get; init; } = new();
        public StSkillButton SuperSkill { get; init; }
        public StSkillButton BasicSkill1 { get; init; }
        public StSkillButton BasicSkill2 { get; init; }

        /// <summary>Called when a trapped player presses the help button. Null hides this button.</summary>
        public Action? HelpAction { get; init; }
    }

    /// <param name="IsLocked">True if the skill stays locked during the whole match.</param>
    /// <param name="Cost">Null for a skill that is free.</param>
    public readonly record struct StSkillButton(bool IsLocked = false, SkillCost? Cost = null);
}
