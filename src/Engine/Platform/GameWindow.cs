using System.Numerics;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Kiv.Engine.Platform;

public sealed record WindowOptions
{
    public string Title { get; init; } = "";
    public int Width { get; init; } = 1280;
    public int Height { get; init; } = 720;
    public bool FullScreen { get; init; }

    /// <summary>Draws without any display.</summary>
    public bool Offscreen { get; init; }

    /// <summary>Waits for the display between frames.</summary>
    public bool VerticalSync { get; init; } = true;
}

/// <summary>The window with its OpenGL context. Without a display it draws all the same, only nobody sees it.</summary>
public sealed unsafe class GameWindow : IDisposable
{
    private readonly SDL_Window* _window;
    private readonly SDL_GLContextState* _context;
    private readonly Dictionary<SDL_JoystickID, nint> _gamepads = [];
    private readonly List<PlatformEvent> _events = [];

    public GameWindow(WindowOptions options)
    {
        if (options.Offscreen)
            SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "offscreen");
        else
            SDL_ResetHint(SDL_HINT_VIDEO_DRIVER);
        if (!SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO))
            throw Failure("No display");
        if (!options.Offscreen)
            SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_GAMEPAD);

        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, (int)SDL_GLProfile.SDL_GL_CONTEXT_PROFILE_CORE);

        var flags = SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY;
        if (options.FullScreen)
            flags |= SDL_WindowFlags.SDL_WINDOW_FULLSCREEN;
        _window = SDL_CreateWindow(options.Title, options.Width, options.Height, flags);
        if (_window == null)
            throw Failure("No window");
        _context = SDL_GL_CreateContext(_window);
        if (_context == null)
            throw Failure("No OpenGL 3.3");
        SDL_GL_SetSwapInterval(options.VerticalSync && !options.Offscreen ? 1 : 0);
        Measure();
        Device = new GlDevice(name => SDL_GL_GetProcAddress(name));
    }

    public IGraphicsDevice Device { get; }

    /// <summary>Size of the drawn area in pixels.</summary>
    public int Width { get; private set; }
    public int Height { get; private set; }

    /// <summary>How much larger the user wants things to be than one pixel a point.</summary>
    public float DisplayScale { get; private set; } = 1;

    public string Title { set => SDL_SetWindowTitle(_window, value); }

    public bool FullScreen
    {
        get => (SDL_GetWindowFlags(_window) & SDL_WindowFlags.SDL_WINDOW_FULLSCREEN) != 0;
        set => SDL_SetWindowFullscreen(_window, value);
    }

    public string Clipboard
    {
        get => SDL_GetClipboardText() ?? "";
        set => SDL_SetClipboardText(value);
    }

    public void Resize(int width, int height)
    {
        SDL_SetWindowSize(_window, width, height);
        SDL_SyncWindow(_window);
        Measure();
    }

    /// <summary>What happened since the last call, oldest first. The list is used again by the next call.</summary>
    public IReadOnlyList<PlatformEvent> PollEvents()
    {
        _events.Clear();
        SDL_Event next;
        while (SDL_PollEvent(&next))
            if (Translate(in next) is { } translated)
                _events.Add(translated);
        return _events;
    }

    /// <summary>Shows what was drawn.</summary>
    public void Present() => SDL_GL_SwapWindow(_window);

    /// <summary>Lets the input method compose text beside <paramref name="caret"/>, in pixels from the lower left corner.</summary>
    public void StartTextInput(Vector2 caret, float height)
    {
        var density = SDL_GetWindowPixelDensity(_window);
        var area = new SDL_Rect
        {
            x = (int)(caret.X / density),
            y = (int)((Height - caret.Y - height) / density),
            w = 1,
            h = (int)(height / density),
        };
        SDL_SetTextInputArea(_window, &area, 0);
        SDL_StartTextInput(_window);
    }

    public void StopTextInput() => SDL_StopTextInput(_window);

    public static bool OpenUrl(string url) => SDL_OpenURL(url);

    /// <summary>Languages the user wants, the favourite first, such as "ko-KR" or "en".</summary>
    public static IReadOnlyList<string> PreferredLanguages()
    {
        int count;
        var locales = SDL_GetPreferredLocales(&count);
        var languages = new List<string>();
        for (var i = 0; i < count; i++)
        {
            var language = Marshal.PtrToStringUTF8((nint)locales[i]->language);
            var country = Marshal.PtrToStringUTF8((nint)locales[i]->country);
            languages.Add(string.IsNullOrEmpty(country) ? language ?? "" : $"{language}-{country}");
        }
        SDL_free((nint)locales);
        return languages;
    }

    public void Dispose()
    {
        foreach (var gamepad in _gamepads.Values)
            SDL_CloseGamepad((SDL_Gamepad*)gamepad);
        Device.Dispose();
        SDL_GL_DestroyContext(_context);
        SDL_DestroyWindow(_window);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO | SDL_InitFlags.SDL_INIT_GAMEPAD);
    }

    private static InvalidOperationException Failure(string what) => new($"{what}: {SDL_GetError()}");

    private void Measure()
    {
        int width, height;
        SDL_GetWindowSizeInPixels(_window, &width, &height);
        (Width, Height) = (width, height);
        DisplayScale = SDL_GetWindowDisplayScale(_window) is > 0 and var scale ? scale : 1;
    }

    private Vector2 ToPixels(float x, float y)
    {
        var density = SDL_GetWindowPixelDensity(_window);
        return new Vector2(x * density, Height - y * density);
    }

    private PlatformEvent? Translate(in SDL_Event e)
    {
        switch ((SDL_EventType)e.type)
        {
            case SDL_EventType.SDL_EVENT_QUIT:
                return new QuitEvent();
            case SDL_EventType.SDL_EVENT_KEY_DOWN or SDL_EventType.SDL_EVENT_KEY_UP:
                return new KeyEvent((Key)e.key.scancode, Symbol(e.key.key), Modifiers(e.key.mod), e.key.down, e.key.repeat);
            case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                return new TextEvent(Marshal.PtrToStringUTF8((nint)e.text.text) ?? "");
            case SDL_EventType.SDL_EVENT_TEXT_EDITING:
                return new CompositionEvent(Marshal.PtrToStringUTF8((nint)e.edit.text) ?? "", Math.Max(0, e.edit.start), Math.Max(0, e.edit.length));
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED or SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                return new FocusEvent((SDL_EventType)e.type == SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED);
            case SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED or SDL_EventType.SDL_EVENT_WINDOW_RESTORED:
                return new MinimizeEvent((SDL_EventType)e.type == SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED);
            case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED or SDL_EventType.SDL_EVENT_WINDOW_DISPLAY_SCALE_CHANGED:
                Measure();
                return new ResizeEvent(Width, Height, DisplayScale);
            default:
                return TranslatePointer(in e) ?? TranslateGamepad(in e);
        }
    }

    private PlatformEvent? TranslatePointer(in SDL_Event e)
    {
        switch ((SDL_EventType)e.type)
        {
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                return IsTouch(e.motion.which) ? null : new MouseMoveEvent(ToPixels(e.motion.x, e.motion.y));
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN or SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP:
                return IsTouch(e.button.which)
                    ? null
                    : new MouseButtonEvent((MouseButton)e.button.button, e.button.down, ToPixels(e.button.x, e.button.y), e.button.clicks);
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                return new WheelEvent(new Vector2(e.wheel.x, e.wheel.y), ToPixels(e.wheel.mouse_x, e.wheel.mouse_y));
            case SDL_EventType.SDL_EVENT_FINGER_DOWN:
                return Touch(in e.tfinger, TouchPhase.Began);
            case SDL_EventType.SDL_EVENT_FINGER_MOTION:
                return Touch(in e.tfinger, TouchPhase.Moved);
            case SDL_EventType.SDL_EVENT_FINGER_UP:
                return Touch(in e.tfinger, TouchPhase.Ended);
            case SDL_EventType.SDL_EVENT_FINGER_CANCELED:
                return Touch(in e.tfinger, TouchPhase.Canceled);
            default:
                return null;
        }
    }

    private PlatformEvent? TranslateGamepad(in SDL_Event e)
    {
        switch ((SDL_EventType)e.type)
        {
            case SDL_EventType.SDL_EVENT_GAMEPAD_ADDED:
                var opened = SDL_OpenGamepad(e.gdevice.which);
                if (opened == null)
                    return null;
                _gamepads[e.gdevice.which] = (nint)opened;
                return new GamepadEvent((int)e.gdevice.which, SDL_GetGamepadName(opened) ?? "", Connected: true);
            case SDL_EventType.SDL_EVENT_GAMEPAD_REMOVED:
                if (_gamepads.Remove(e.gdevice.which, out var gamepad))
                    SDL_CloseGamepad((SDL_Gamepad*)gamepad);
                return new GamepadEvent((int)e.gdevice.which, "", Connected: false);
            case SDL_EventType.SDL_EVENT_GAMEPAD_BUTTON_DOWN or SDL_EventType.SDL_EVENT_GAMEPAD_BUTTON_UP:
                return Enum.IsDefined((GamepadButton)e.gbutton.button)
                    ? new GamepadButtonEvent((int)e.gbutton.which, (GamepadButton)e.gbutton.button, e.gbutton.down)
                    : null;
            case SDL_EventType.SDL_EVENT_GAMEPAD_AXIS_MOTION:
                var axis = (GamepadAxis)e.gaxis.axis;
                var value = Math.Max(-1, e.gaxis.value / 32767f);
                return new GamepadAxisEvent((int)e.gaxis.which, axis, axis is GamepadAxis.LeftY or GamepadAxis.RightY ? -value : value);
            default:
                return null;
        }
    }

    // SDL also reports touches as a mouse; they come as touches already.
    private static bool IsTouch(SDL_MouseID mouse) => mouse == SDL_TOUCH_MOUSEID;

    private TouchEvent Touch(in SDL_TouchFingerEvent touch, TouchPhase phase) =>
        new((long)touch.fingerID, phase, new Vector2(touch.x * Width, (1 - touch.y) * Height));

    private static char Symbol(SDL_Keycode key) => (uint)key is >= 32 and < 0xFFFF and not 127 ? (char)key : '\0';

    private static KeyModifiers Modifiers(SDL_Keymod held) =>
        ((held & SDL_Keymod.SDL_KMOD_SHIFT) != 0 ? KeyModifiers.Shift : 0)
        | ((held & SDL_Keymod.SDL_KMOD_CTRL) != 0 ? KeyModifiers.Control : 0)
        | ((held & SDL_Keymod.SDL_KMOD_ALT) != 0 ? KeyModifiers.Alt : 0)
        | ((held & SDL_Keymod.SDL_KMOD_GUI) != 0 ? KeyModifiers.Command : 0);
}
