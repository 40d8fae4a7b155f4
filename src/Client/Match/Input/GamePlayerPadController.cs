using System.Numerics;
using Kiv.Engine.Input;
using Command = Kiv.Client.Ui.ProxyData.JOVRectTransformField.ERectTransformCommand;

namespace Kiv.Client.Match;

/// <summary>
/// Says where the user wants to go, by keys, game pad or the stick on the screen. It needs no match: any screen with a figure to
/// move makes one, calls <see cref="UpdateInput()"/> once a frame and reads <see cref="CurrentJoystickAngle"/>.
/// </summary>
public sealed class GamePlayerPadController : IDisposable
{
    private static readonly Func<Touch, bool> IsOnControl = static touch => InputHelper.IsPointerOverUIObject(touch.StartPosition);

    private readonly Host _host;
    private readonly DirectionInput _direction;

    public GamePlayerPadController(Host host, GameKeys? keys = null)
    {
        _host = host;
        _direction = new DirectionInput(host.Input, keys ?? new GameKeys());
        Joystick = new PadJoystick(host);
        Model = KivUIs.Instance.Open<ProxyData_GamePad>(UISlotType.kInGame_GamePadView);
    }

    public PadJoystick Joystick { get; }

    /// <summary>The buttons stay hidden until a match shows them.</summary>
    public ProxyData_GamePad Model { get; }

    public bool JoystickLocked { get; set; }

    /// <summary>Degrees clockwise from up; null to stand.</summary>
    public float? CurrentJoystickAngle => JoystickLocked ? null : _direction.Angle ?? Joystick.Angle;

    public void UpdateInput() => UpdateInput(IsOnControl);

    /// <param name="isTaken">Whether a pointer is busy with something else than the stick.</param>
    public void UpdateInput(Func<Touch, bool> isTaken)
    {
        _direction.Update();
        if (JoystickLocked || _host.Clock.IsPaused)
            Joystick.Release();
        else
            Joystick.Update(isTaken);
        ShowStick();
    }

    public void Dispose() => KivUIs.Instance.UnloadUI(UISlotType.kInGame_GamePadView);

    private void ShowStick()
    {
        var home = Joystick.Anchor;
        Model.StickHome.SetValue(Command.kPosition, InputHelper.ToCanvas(home));
        Model.StickShown.Value = Joystick.IsHeld;
        Model.StickRests.Value = !Joystick.IsHeld && !JoystickLocked && _host.Input.HasBeenTouched
            && DevicePreferences.Instance.InterfaceControllerType == DevicePreferences.EControllerType.kJoystick;
        if (!Joystick.IsHeld && !Model.StickRests)
            return;
        Model.StickFrame.SetValue(Command.kPosition, InputHelper.ToCanvas(Joystick.IsHeld ? Joystick.Frame : home));
        Model.StickThumb.SetValue(Command.kPosition, InputHelper.ToCanvas(Joystick.IsHeld ? Joystick.Thumb : home));
        Model.StickFrame.SetValue(Command.kSizeDelta, new Vector2(2 * Joystick.FrameRadius / _host.Screen.CanvasScale));
    }
}
