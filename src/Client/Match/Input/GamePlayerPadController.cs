using System.Numerics;
using Kiv.Engine.Input;
using Command = Kiv.Client.Ui.ProxyData.JOVRectTransformField.ERectTransformCommand;

namespace Kiv.Client.Match;

/// <summary>
/// Reads the direction in which the user wants to walk, from the keyboard, a game pad or the stick on the screen. It doesn't need a match.
/// A screen with a character to move creates one, calls <see cref="UpdateInput()"/> once a frame and reads <see
/// cref="CurrentJoystickAngle"/>.
/// </summary>
public sealed class GamePlayerPadController : IDisposable
{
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

    /// <summary>The model of the stick and the buttons. The buttons stay hidden until a match shows them.</summary>
    public ProxyData_GamePad Model { get; }

    public bool JoystickLocked { get; set; }

    /// <summary>In degrees clockwise from up. Null if the player should stand still.</summary>
    public float? CurrentJoystickAngle => JoystickLocked ? null : _direction.Angle ?? Joystick.Angle;

    public void UpdateInput() => UpdateInput(InputHelper.IsForControl);

    /// <param name="isTaken">Returns true for a touch that is used for something other than the stick.</param>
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
