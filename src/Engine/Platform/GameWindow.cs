using System.Diagnostics;
using System.Numerics;
using System.Runtime.InteropServices;
using Kiv.Engine.Drawing;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using SDL;
using static SDL.SDL3;

namespace Kiv.Engine.Platform;

public sealed record WindowOptions
{
    public string Title { get; init; } = "";
    public int Width { get; init; } = 1280;
    public int Height { get; init; } = 720;
    public bool FullScreen { get; init; }

    /// <summary>Whether to draw without a display.</summary>
    public bool Offscreen { get; init; }

    /// <summary>
    /// Whether to smooth edges with four samples per pixel. Null does so only if there is a graphics card, because it is slow without one.
    /// </summary>
    public bool? SmoothEdges { get; init; }

    /// <summary>Whether each frame waits for the display.</summary>
    public bool VerticalSync { get; init; } = true;
}

/// <summary>The window, with its OpenGL context. Without a display it draws too, but nothing is visible.</summary>
public sealed unsafe class GameWindow : IPlatform
{
    private readonly SDL_Window* _window;
    private readonly SDL_GLContextState* _context;
    private readonly GlDevice _device;
    private readonly EventReader _events;
    private readonly bool _isOffscreen;
    private long _presented;

    public GameWindow(WindowOptions options)
    {
        _isOffscreen = options.Offscreen;
        if (options.Offscreen)
            SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "offscreen");
        else
            SDL_ResetHint(SDL_HINT_VIDEO_DRIVER);
        if (!SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO))
            throw Failure("No display");
        if (!options.Offscreen)
            SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_GAMEPAD);
        SDL_DisableScreenSaver();

        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, (int)SDL_GLProfile.SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 24);
        var flags = SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY;
        if (options.FullScreen)
            flags |= SDL_WindowFlags.SDL_WINDOW_FULLSCREEN;
        var (width, height) = options.Offscreen ? (options.Width, options.Height) : FitDisplay(options.Width, options.Height);
        _window = SDL_CreateWindow(options.Title, width, height, flags);
        if (_window == null)
            throw Failure("No window");
        if (!options.Offscreen && !options.FullScreen)
            KeepBordersInView();
        _context = SDL_GL_CreateContext(_window);
        if (_context == null)
            throw Failure("No OpenGL 3.3");
        SDL_GL_SetSwapInterval(options.VerticalSync && !options.Offscreen ? 1 : 0);
        _device = new GlDevice(name => SDL_GL_GetProcAddress(name), options.SmoothEdges);
        Measure();
        _events = new EventReader(this);
    }

    public IGraphicsDevice Device => _device;

    /// <summary>The size of the drawn area in pixels.</summary>
    public int Width { get; private set; }
    public int Height { get; private set; }

    /// <summary>How much larger the player wants everything to be, according to the system's settings.</summary>
    public float DisplayScale { get; private set; } = 1;

    public int FrameRateLimit { get; set; }

    public IReadOnlyList<string> Languages => PreferredLanguages();

    public GraphicsFacts Graphics => _device.Facts;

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

    /// <summary>
    /// Returns the size that fits the scale of the player's other windows. It is never larger than the free area of the display.
    /// </summary>
    private static (int Width, int Height) FitDisplay(int width, int height)
    {
        var display = SDL_GetPrimaryDisplay();
        var scale = Math.Max(1, SDL_GetDisplayContentScale(display));
        SDL_Rect free;
        var room = SDL_GetDisplayUsableBounds(display, &free) ? (free.w, free.h) : (int.MaxValue, int.MaxValue);
        return (Math.Min((int)(width * scale), room.Item1), Math.Min((int)(height * scale), room.Item2));
    }

    /// <summary>
    /// Makes the window smaller if its title bar and borders don't fit on the display. Their size is only known after the window was
    /// created.
    /// </summary>
    private void KeepBordersInView()
    {
        SDL_SyncWindow(_window);
        int top, left, bottom, right, width, height;
        SDL_Rect free;
        if (!SDL_GetWindowBordersSize(_window, &top, &left, &bottom, &right) || !SDL_GetWindowSize(_window, &width, &height)
            || !SDL_GetDisplayUsableBounds(SDL_GetDisplayForWindow(_window), &free)
            || width + left + right <= free.w && height + top + bottom <= free.h)
            return;
        (width, height) = (Math.Min(width, free.w - left - right), Math.Min(height, free.h - top - bottom));
        SDL_SetWindowSize(_window, width, height);
        // The position refers to the drawn area, without the borders.
        SDL_SetWindowPosition(_window, free.x + left + (free.w - left - right - width) / 2, free.y + top + (free.h - top - bottom - height) / 2);
        SDL_SyncWindow(_window);
    }

    /// <summary>Converts the system's points, counted from the upper left corner, to pixels counted from the lower left corner.</summary>
    internal Vector2 ToPixels(float x, float y)
    {
        var density = SDL_GetWindowPixelDensity(_window);
        return new Vector2(x * density, Height - y * density);
    }

    public void Pump(List<InputEvent> events) => _events.Read(events);

    /// <summary>Shows the finished frame.</summary>
    public void Present()
    {
        _device.Finish();
        SDL_GL_SwapWindow(_window);
        if (!_isOffscreen)
            Pace();
    }

    /// <summary>
    /// Usually the display limits the number of frames. This wait is for systems where it doesn't, because the game would otherwise run as
    /// fast as the computer can.
    /// </summary>
    private void Pace()
    {
        var mode = SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(_window));
        var rate = mode != null && mode->refresh_rate >= 30 ? mode->refresh_rate : 60;
        if (FrameRateLimit > 0)
            rate = Math.Min(rate, FrameRateLimit);
        var left = TimeSpan.FromSeconds(0.95 / rate) - Stopwatch.GetElapsedTime(_presented);
        if (left > TimeSpan.Zero)
            SDL_DelayPrecise((ulong)left.TotalNanoseconds);
        _presented = Stopwatch.GetTimestamp();
    }

    /// <summary>
    /// Starts text input. The input method shows unfinished text beside <paramref name="caret"/>, in pixels from the lower left corner.
    /// </summary>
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

    /// <summary>Whether the system converts pressed keys to text.</summary>
    internal bool TakesText => SDL_TextInputActive(_window);

    public IDisposable? OpenSound(SoundFiller fill) => _isOffscreen ? null : SoundOutput.Open(fill);

    public bool HasTouchScreen
    {
        get
        {
            int count;
            var devices = SDL_GetTouchDevices(&count);
            var hasScreen = false;
            for (var i = 0; i < count; i++)
                hasScreen |= SDL_GetTouchDeviceType(devices[i]) == SDL_TouchDeviceType.SDL_TOUCH_DEVICE_DIRECT;
            SDL_free((nint)devices);
            return hasScreen;
        }
    }

    public string NameOf(Key key)
    {
        if (key is < Key.A or > Key.Z)
            return $"{key}";
        var sign = (uint)SDL_GetKeyFromScancode(SDL_Scancode.SDL_SCANCODE_A + (key - Key.A), SDL_Keymod.SDL_KMOD_NONE, false);
        // Keyboards for other alphabets also have the Latin letters, in the American order.
        return sign is > ' ' and < 127 ? $"{char.ToUpperInvariant((char)sign)}" : $"{key}";
    }

    public bool HasMicrophone => Microphone.Exists();

    public IMicrophone? OpenMicrophone() => Microphone.Open();

    public bool OpenUrl(string url) => SDL_OpenURL(url);

    public Task<string?> PickPicture() => FileDialog.PickPicture(_window);

    public void Vibrate(TimeSpan duration)
    {
        _events.Rumble(duration);
        if ((SDL_GetWindowFlags(_window) & SDL_WindowFlags.SDL_WINDOW_INPUT_FOCUS) == 0)
            SDL_FlashWindow(_window, SDL_FlashOperation.SDL_FLASH_UNTIL_FOCUSED);
    }

    public void Notify(string title, string text) => DesktopNotice.Show(_window, title, text);

    public void SetIcon(Picture icon)
    {
        fixed (byte* pixels = icon.Pixels)
        {
            var surface = SDL_CreateSurfaceFrom(icon.Width, icon.Height, SDL_PixelFormat.SDL_PIXELFORMAT_ABGR8888, (nint)pixels, icon.Width * 4);
            SDL_SetWindowIcon(_window, surface);
            SDL_DestroySurface(surface);
        }
    }

    /// <summary>
    /// Returns the languages that the player has chosen in the system, such as "ko-KR" or "en", with the preferred one first.
    /// </summary>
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
        _events.Dispose();
        Device.Dispose();
        SDL_GL_DestroyContext(_context);
        SDL_DestroyWindow(_window);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO | SDL_InitFlags.SDL_INIT_GAMEPAD);
    }

    private static InvalidOperationException Failure(string what) => new($"{what}: {SDL_GetError()}");

    internal void Measure()
    {
        int width, height;
        SDL_GetWindowSizeInPixels(_window, &width, &height);
        (Width, Height) = (width, height);
        _device.Resize(width, height);
        DisplayScale = SDL_GetWindowDisplayScale(_window) is > 0 and var scale ? scale : 1;
    }
}
