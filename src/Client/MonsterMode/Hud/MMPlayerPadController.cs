/*
 * Merges the stick, the pointer walker, the key and pad presses and the on-screen buttons into one
 * MMInput. ReadInput refreshes the movement and adds new presses to those still waiting in _input;
 * TakeInput hands the result to the run and clears the presses. Show works in the other direction
 * and writes the state of the hero's skill and items to the view, mostly only where it differs
 * from what was last shown.
 */
using System.Numerics;
using Kiv.Client.Match;
using Kiv.Engine.Drawing;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Kiv.Simulation.Events;
using Kiv.Simulation.MonsterMode;
using Kiv.Tables.Monster;

namespace Kiv.Client.MonsterMode;

/// <summary>
/// Steers the hero with keys, a game pad or the pointer, and shows the actions of the three buttons. A press is kept until the next step of
/// the run reads it.
/// </summary>
public sealed class MMPlayerPadController : IDisposable
{
    /// <summary>For this many seconds after a window, clicks don't send the hero anywhere, because one may be the second half of a double click.</summary>
    private const double DoubleClick = 0.2;

    private readonly Host _host;
    private readonly GameKeys _keys = new();
    private readonly GamePlayerPadController _stick;
    private readonly MMPointerWalker _walker;
    private readonly ProxyData_MMInGameInfoUI.PadButtons _view;
    /// <summary>
    /// Null until a slot is first shown. It differs from kNone too, so even an empty slot is
    /// written once.
    /// </summary>
    private readonly EGameItemType?[] _items = new EGameItemType?[2];
    private MMInput _input;
    private Device? _named;
    private int _seconds;
    private double _walksFrom;

    public MMPlayerPadController(Host host, ProxyData_MMInGameInfoUI.PadButtons view, MMPlayer hero)
    {
        _host = host;
        _view = view;
        _stick = new GamePlayerPadController(host, _keys);
        _walker = new MMPointerWalker(host, _stick.Joystick);
        // The mouse is left to the walker, which turns clicks into a goal.
        _stick.Joystick.TakesMouse = false;
        view.SkillIcon.Value = JOVResources.Load<Sprite>(hero.Skill?.Row.IconPath);
        view.SkillButton.OnPointerDown = () => _input = _input with { Skill = true };
        view.Items[0].Button.OnPointerDown = () => _input = _input with { Item1 = true };
        view.Items[1].Button.OnPointerDown = () => _input = _input with { Item2 = true };
    }

    /// <param name="isPlaying">False while a window receives the input.</param>
    public void ReadInput(bool isPlaying, MMGameLevel level, Camera camera)
    {
        _stick.JoystickLocked = !isPlaying;
        _stick.UpdateInput();
        var angle = _stick.CurrentJoystickAngle;
        // Moves on with each call while a window is open. If the last such call is at 10.0, clicks
        // count again from 10.2.
        if (!isPlaying)
            _walksFrom = _host.Clock.UnscaledTime + DoubleClick;
        if (!isPlaying || angle != null || _stick.Joystick.IsHeld)
            _walker.Stop();
        // The walker is asked only if the stick gives no angle and the delay is over, so a click
        // during the delay sets no goal.
        var walk = angle == null && _host.Clock.UnscaledTime >= _walksFrom ? _walker.GetMove(level, camera) : Vector2.Zero;
        if (walk != Vector2.Zero)
            SteeringDevice.Remember(Device.Mouse);
        else if (angle != null && !_host.Input.UsesPad)
            SteeringDevice.Remember(Device.Keys);
        // Earlier presses are kept by the "or", while the movement is replaced. An open window
        // drops both, so nothing pressed before it takes effect afterwards.
        _input = !isPlaying ? default : new MMInput(
            angle is { } turn ? Vector2.UnitY.TurnClockwise(turn) : walk,
            _input.Skill || WasPressed(_keys.Bubble, PadButton.South) || _host.Input.WasRightClicked(),
            _input.Item1 || WasPressed(_keys.BasicSkill1, PadButton.West),
            _input.Item2 || WasPressed(_keys.BasicSkill2, PadButton.North));
    }

    public MMInput TakeInput()
    {
        var input = _input;
        // The movement stays for further steps before the next ReadInput, but a press counts for
        // one step only.
        _input = new MMInput(input.Move);
        return input;
    }

    public void Show(MMPlayer hero)
    {
        if (_named != (_named = SteeringDevice.Current))
        {
            var onPad = _named == Device.Pad;
            _view.UsesKeys.Value = _named != Device.Mouse;
            _view.SkillKey.Value = _keys.NameOfBubble(_named.Value);
            _view.Items[0].Key.Value = onPad ? _keys.NameOf(EInputType.kNormalSkill01Button, onPad) : GameKeys.NameOf(_keys.BasicSkill1[^1]);
            _view.Items[1].Key.Value = onPad ? _keys.NameOf(EInputType.kNormalSkill02Button, onPad) : GameKeys.NameOf(_keys.BasicSkill2[^1]);
        }
        if (hero.Skill is { } skill)
            ShowSkill(skill);
        _view.ItemsDark.Value = hero.GameLevel.IsCalm;
        ShowItem(0, hero.GameItem1);
        ShowItem(1, hero.GameItem2);
    }

    public void Dispose() => _stick.Dispose();

    private bool WasPressed(IReadOnlyList<Key> keys, PadButton button) =>
        _host.Input.WasAnyPressed(keys) || _host.Input.WasPressed(button) && EventSystem.Current is not { WasUsedByKey: true };

    private void ShowSkill(MMPlayerSkill skill)
    {
        _view.Cooling.Value = skill.CooltimeLeft > 0;
        _view.ChargeGauge.Value = skill.ChargeRatio;
        // The test for a cooldown of 0 avoids a division by zero.
        _view.SkillButtonDim.SetFillAmount?.Invoke(skill.Cooltime > 0 ? skill.CooltimeLeft / skill.Cooltime : 0);
        // Rounds up, so 2.3 seconds show as 3, and 0 appears only when the cooldown is over. The
        // text is written only when the whole number changes.
        if (_seconds != (_seconds = (int)MathF.Ceiling(skill.CooltimeLeft)))
            _view.SkillCooltimeLeftText.Value = $"{_seconds}";
        // With a ChargeCount of 2, the first two of the three marks are on.
        for (var i = 0; i < _view.AmmoGroup.Length; i++)
            _view.AmmoGroup[i].Value = skill.ChargeCount > i;
    }

    private void ShowItem(int slot, EGameItemType item)
    {
        if (_items[slot] == item)
            return;
        (_items[slot], _view.Items[slot].IsHeld.Value) = (item, item != EGameItemType.kNone);
        _view.Items[slot].Icon.Value = JOVResources.Load<Sprite>(MMGameItemTable.GetTableRow((int)item)?.ButtonIcon);
        _view.Items[slot].Name.Value = item switch
        {
            EGameItemType.kHaeil => I18N.Get("MM_INGAME:WORD_ITEM_WAVE"), EGameItemType.kTurret => I18N.Get("MM_INGAME:WORD_ITEM_TURRET"), _ => "",
        };
    }
}
