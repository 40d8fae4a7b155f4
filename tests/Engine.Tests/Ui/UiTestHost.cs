/*
 * Runs a Host on a HeadlessPlatform, with a clock that Run advances by a sixtieth of a second for
 * each frame. The input helpers end in Send, which queues events on the platform and plays one
 * frame, so a test can check the result right after the call. MoveTo keeps the pointer's place for
 * the Press and Release that follow. Dispose fails the test if errors are left in the log.
 */
using System.Numerics;
using Kiv.Engine.Content;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;

namespace Kiv.Engine.Tests.Ui;

/// <summary>An interface without a window. Positions are canvas units, counted from the middle of the screen.</summary>
internal sealed class UiTestHost : IDisposable
{
    private readonly SteppedTime _time = new();
    /// <summary>
    /// Field initialisers run before the constructor's body, so the log exists before the host
    /// starts.
    /// </summary>
    private readonly Common.ErrorLog _errors = new();
    private readonly HeadlessPlatform _platform;
    private Vector2 _pointer;

    public UiTestHost(int width = 1280, int height = 720)
    {
        _platform = new HeadlessPlatform(width, height);
        Host = new Host(new HostOptions(_platform, new Resources(), new Preferences()) { Time = _time });
        Canvas = Engine.Ui.Canvas.CreateRoot(new SceneObject("Ui")).Object;
        Canvas.Add<EventSystem>();
    }

    public Host Host { get; }
    public SceneObject Canvas { get; }

    /// <summary>
    /// With a parent, the position counts from the middle of that parent instead of the canvas.
    /// </summary>
    public UiRect Add(string name, Vector2 position, Vector2 size, SceneObject? parent = null) =>
        UiRect.Create(name, parent ?? Canvas).At(new Vector2(0.5f), position, size);

    /// <summary>Adds a button that can be pressed.</summary>
    public Button AddButton(string name, Vector2 position, SceneObject? parent = null)
    {
        var rect = Add(name, position, new Vector2(100, 40), parent);
        rect.Object.Add<Image>().IsHit = true;
        return rect.Object.Add<Button>();
    }

    public void Run(int frames = 1)
    {
        for (; frames > 0; frames--)
        {
            _time.Advance(TimeSpan.FromSeconds(1 / 60.0));
            Host.RunFrame();
        }
    }

    public void MoveTo(float x, float y)
    {
        // Kept in pixels, so after a change of window size, call MoveTo again before Press.
        _pointer = ToPixel(x, y);
        Send(new PointerMoveEvent(_pointer));
    }

    public void Press() => Send(new PointerButtonEvent(PointerButton.Left, true, _pointer));

    public void Release() => Send(new PointerButtonEvent(PointerButton.Left, false, _pointer));

    public void Click(float x, float y)
    {
        // Moving, pressing and releasing take a frame each, so the interface sees them one after
        // another.
        MoveTo(x, y);
        Press();
        Release();
    }

    public void Touch(float x, float y)
    {
        Send(new TouchEvent(1, TouchPhase.Began, ToPixel(x, y)));
        Send(new TouchEvent(1, TouchPhase.Ended, ToPixel(x, y)));
    }

    public void Tap(Key key)
    {
        Send(new KeyEvent(key, true));
        Send(new KeyEvent(key, false));
    }

    public void Type(string text) => Send(new TextEvent(text));

    /// <summary>Sends all inputs in the same frame.</summary>
    public void Send(params InputEvent[] inputs)
    {
        _platform.Events.AddRange(inputs);
        Run();
    }

    /// <summary>
    /// With a canvas of 1680 by 720 and a scale of 1.5, the middle (0, 0) becomes (840, 360) * 1.5
    /// = (1260, 540).
    /// </summary>
    private Vector2 ToPixel(float x, float y) => (new Vector2(x, y) + Host.Screen.CanvasSize / 2) * Host.Screen.CanvasScale;

    /// <inheritdoc cref="TestHost.TakeErrors"/>
    public string[] TakeErrors() => _errors.Take();

    public void Dispose()
    {
        // The host goes first, so errors from its shutdown are still found by the check below.
        Host.Dispose();
        _errors.Dispose();
        Xunit.Assert.Empty(TakeErrors());
    }
}
