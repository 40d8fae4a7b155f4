using System.Collections;
using System.Numerics;
using System.Runtime.InteropServices;
using Kiv.Common;
using Kiv.Engine.Content;
using Kiv.Engine.Drawing;
using Kiv.Engine.Input;
using Kiv.Engine.Platform;
using Kiv.Engine.Sound;
using Kiv.Engine.Ui;
using R3;

namespace Kiv.Engine.Scene;

/// <summary>
/// A running program with its scene, clock, input and content. Everything runs on the thread that calls <see cref="RunFrame"/>. A process
/// can have several hosts, but only one at a time. Disposing a host ends everything that belongs to it.
/// </summary>
public sealed class Host : IDisposable
{
    private static Host? _current;
    private readonly PhaseCallbacks[] _phases = [.. Enum.GetValues<FramePhase>().Select(_ => new PhaseCallbacks())];
    private readonly List<SceneObject> _destroyedObjects = [];
    private readonly List<Component> _destroyedComponents = [];
    private readonly List<InputEvent> _waiting = [];
    private readonly List<InputEvent> _events = [];
    private readonly IPlatform _platform;
    private readonly HostTime _timers;
    private string? _userFolder;

    public Host(HostOptions options)
    {
        if (_current != null)
            throw new InvalidOperationException("Another host is running. Dispose it first.");
        _current = this;
        _platform = options.Platform;
        Clock = new Clock(options.Time);
        MonotonicClock.Source = options.Time;
        Screen = new Screen(_platform.Width, _platform.Height);
        Resources = options.Resources;
        Preferences = options.Preferences;
        _userFolder = options.UserFolder;
        Routines = new RoutineRunner(this);
        Root = new SceneObject(this);
        Graphics = new Graphics(this, _platform.Device);
        Sound = new Audio(this);
        _timers = new HostTime(this);
        ObservableSystem.DefaultTimeProvider = _timers;
        ObservableSystem.DefaultFrameProvider = new HostFrames(this, FramePhase.Streams);
        ObservableSystem.RegisterUnhandledExceptionHandler(Report);
    }

    /// <summary>The host that is running now.</summary>
    public static Host Current => _current ?? throw new InvalidOperationException("No host is running.");

    public SceneObject Root { get; }
    public Clock Clock { get; }
    public Screen Screen { get; }
    public InputState Input { get; } = new();
    public Resources Resources { get; }
    public Preferences Preferences { get; }
    public Graphics Graphics { get; }
    public Audio Sound { get; }
    public IPlatform Platform => _platform;

    /// <summary>
    /// The folder for the player's files. If the options contain none, the host uses a temporary folder and deletes it at the end.
    /// </summary>
    public string UserFolder => _userFolder ??= CreateTemporaryFolder();

    /// <summary>The folder for files that can be downloaded again.</summary>
    public string CacheFolder => Path.Combine(UserFolder, "cache");

    /// <summary>If set, this runs when the player closes the window, and the program doesn't quit by itself.</summary>
    public Action? CloseRequested { get; set; }

    /// <summary>Routines that don't depend on any object in the scene.</summary>
    public RoutineRunner Routines { get; }

    /// <summary>True after <see cref="Quit"/>, after the player has closed the window, and while the host shuts down.</summary>
    public bool IsQuitting { get; private set; }

    internal Callbacks Callbacks { get; } = new();

    /// <summary>Raised once when the host ends, after all objects of its scene were destroyed. Singletons clear their data.</summary>
    public event Action? Disposed;

    /// <summary>Raised for each error that was caught so that the frame could continue.</summary>
    public event Action<Exception>? ErrorReported;

    /// <summary>The player has switched to full screen or back by key.</summary>
    public event Action<bool>? FullScreenSwitched;

    /// <summary>Calls back in this phase of every frame until the returned object is disposed. Lower orders run first.</summary>
    public IDisposable On(FramePhase phase, Action callback, int order = 0) => _phases[(int)phase].Add(callback, order);

    public Routine StartRoutine(IEnumerator steps) => Routines.Start(steps);

    public void Quit() => IsQuitting = true;

    /// <summary>Runs frames until the program quits.</summary>
    public void Run()
    {
        while (!IsQuitting)
            RunFrame();
    }

    public void RunFrame()
    {
        Clock.BeginFrame();
        TakeEvents();
        SwitchFullScreen();
        Input.BeginFrame(_events);
        foreach (var input in _events)
        {
            if (input is ResizeEvent size)
                Screen.Resize(size.Width, size.Height, size.DisplayScale);
            if (input is QuitEvent)
                Guard(CloseRequested ?? Quit, static close => close());
        }
        RunPhase(FramePhase.Input);
        Callbacks.Start();
        while (Clock.TakeFixedStep())
        {
            Callbacks.FixedUpdate();
            RunPhase(FramePhase.Fixed);
        }
        RunPhase(FramePhase.Match);
        Callbacks.Update();
        RunPhase(FramePhase.Update);
        _timers.Fire();
        RunPhase(FramePhase.Streams);
        Routines.Step();
        Callbacks.Animate();
        RunPhase(FramePhase.Animators);
        Callbacks.LateUpdate();
        RunPhase(FramePhase.LateUpdate);
        RunPhase(FramePhase.LateStreams);
        Callbacks.Layout();
        RunPhase(FramePhase.Layout);
        RunPhase(FramePhase.Draw);
        Routines.StepFrameEnd();
        RunPhase(FramePhase.End);
        FinishDestroyed();
    }

    /// <summary>Returns whether this input can move the focus to another text field.</summary>
    internal static bool ChoosesWhereToWrite(InputEvent input) =>
        input is PointerButtonEvent { IsDown: true } or KeyEvent { IsDown: true, Key: Key.Return or Key.KeypadEnter or Key.Tab };

    /// <summary>
    /// In a slow frame, letters can arrive together with the click or key that selects their text field. Whatever came second then waits
    /// for the next frame, so that the first can take effect. A click also waits after Escape, which may close the window under it.
    /// </summary>
    private void TakeEvents()
    {
        _platform.Pump(_waiting);
        var (count, hasChoice, hasText, hasEscape) = (0, false, false, false);
        for (; count < _waiting.Count; count++)
        {
            var isChoice = ChoosesWhereToWrite(_waiting[count])
                || InputField.Focused != null && _waiting[count] is KeyEvent { IsDown: true, Key: Key.Up or Key.Down };
            // The event of a key comes directly before that of its letter.
            var isText = _waiting[count] is TextEvent || _waiting[count] is KeyEvent && count + 1 < _waiting.Count && _waiting[count + 1] is TextEvent;
            if (isChoice && hasText || isText && hasChoice || hasEscape && _waiting[count] is PointerButtonEvent)
                break;
            hasChoice |= isChoice;
            hasText |= isText;
            hasEscape |= _waiting[count] is KeyEvent { IsDown: true, Key: Key.Escape };
        }
        _events.Clear();
        _events.AddRange(CollectionsMarshal.AsSpan(_waiting)[..count]);
        _waiting.RemoveRange(0, count);
    }

    /// <summary>Handles F11 and Alt+Enter. Their events are removed, because Enter would otherwise also press a button.</summary>
    private void SwitchFullScreen()
    {
        var isAltHeld = Input.IsHeld(Key.LeftAlt) || Input.IsHeld(Key.RightAlt);
        for (var i = 0; i < _events.Count; i++)
        {
            if (_events[i] is not KeyEvent key)
                continue;
            if (key.Key is Key.LeftAlt or Key.RightAlt)
                isAltHeld = key.IsDown;
            if (!key.IsDown || key.Key != Key.F11 && !(key.Key == Key.Return && isAltHeld))
                continue;
            if (!key.IsRepeat)
            {
                var isOn = _platform.FullScreen = !_platform.FullScreen;
                FullScreenSwitched?.Invoke(isOn);
            }
            _events.RemoveAt(i--);
        }
    }

    /// <summary>Logs an error without stopping the frame.</summary>
    public void Report(Exception error)
    {
        Debug.LogException(error);
        ErrorReported?.Invoke(error);
    }

    public void Dispose()
    {
        if (_current != this)
            return;
        IsQuitting = true;
        Routines.StopAll();
        foreach (var child in Root.Children.ToArray())
            child.Destroy();
        FinishDestroyed();
        var disposed = Disposed;
        Disposed = null;
        foreach (var handler in Delegate.EnumerateInvocationList(disposed))
            Guard(handler, static reset => reset());
        Singletons.ResetAll();
        ObservableSystem.DefaultTimeProvider = MonotonicClock.Source = TimeProvider.System;
        _platform.Dispose();
        _current = null;
    }

    /// <summary>Runs the call. If it throws, the error is reported and the caller continues.</summary>
    public void Guard<T>(T subject, Action<T> call)
    {
        try
        {
            call(subject);
        }
        catch (Exception error)
        {
            Report(error);
        }
    }

    internal void DestroyAtFrameEnd(SceneObject sceneObject) => _destroyedObjects.Add(sceneObject);

    internal void DestroyAtFrameEnd(Component component) => _destroyedComponents.Add(component);

    private string CreateTemporaryFolder()
    {
        var folder = Directory.CreateTempSubdirectory("kiv-user");
        Disposed += () => folder.Delete(recursive: true);
        return folder.FullName;
    }

    private void RunPhase(FramePhase phase) => _phases[(int)phase].Run(this);

    private void FinishDestroyed()
    {
        // The lists can grow during these loops, because OnDestroy may destroy more objects.
        for (var i = 0; i < _destroyedComponents.Count; i++)
            _destroyedComponents[i].Finish();
        _destroyedComponents.Clear();
        for (var i = 0; i < _destroyedObjects.Count; i++)
            _destroyedObjects[i].FinishDestruction();
        _destroyedObjects.Clear();
    }
}

/// <summary>
/// The phases of a frame in their order. Components are called at the start of the phase that has the same name as their callback.
/// </summary>
public enum FramePhase
{
    Input, Fixed,

    /// <summary>Received messages, the match and its interface.</summary>
    Match,
    Update, Streams, Animators, LateUpdate, LateStreams, Layout, Draw, End,
}

public sealed record HostOptions(IPlatform Platform, Resources Resources, Preferences Preferences)
{
    public TimeProvider Time { get; init; } = TimeProvider.System;
    public string? UserFolder { get; init; }
}

/// <summary>The window, or its replacement in tests.</summary>
public interface IPlatform : IDisposable
{
    /// <summary>The current size in pixels.</summary>
    int Width { get; }
    int Height { get; }

    /// <summary>Null if nothing is drawn.</summary>
    IGraphicsDevice? Device => null;

    string Clipboard { get; set; }

    bool FullScreen
    {
        get => false;
        set { }
    }

    /// <summary>
    /// The sign on this key of the player's keyboard. The game reads keys by their place, and in the same place other keyboards can have
    /// another letter.
    /// </summary>
    string NameOf(Key key) => key.ToString();

    /// <summary>Adds the events since the last call.</summary>
    void Pump(List<InputEvent> events);

    /// <summary>Shows the finished frame.</summary>
    void Present() { }

    /// <summary>
    /// Starts text input. The input method shows unfinished text beside <paramref name="caret"/>, in pixels from the lower left corner.
    /// </summary>
    void StartTextInput(Vector2 caret, float height) { }

    void StopTextInput() { }

    /// <summary>
    /// Opens the sound device, which then calls <paramref name="fill"/> whenever it needs sound. Returns null if there is no device.
    /// </summary>
    IDisposable? OpenSound(SoundFiller fill) => null;

    bool HasTouchScreen => false;

    bool HasMicrophone => false;

    /// <summary>Returns null if there is no microphone or the system doesn't allow its use.</summary>
    IMicrophone? OpenMicrophone() => null;

    /// <summary>Opens a page in the system's browser.</summary>
    bool OpenUrl(string url) => false;

    /// <summary>The largest number of frames per second. 0 follows the display.</summary>
    int FrameRateLimit
    {
        get => 0;
        set { }
    }

    /// <summary>The languages that the player has chosen in the system, such as "ko-KR" or "en", with the preferred one first.</summary>
    IReadOnlyList<string> Languages => [];

    GraphicsFacts Graphics => new("", "", "", 0);

    /// <summary>Lets the player choose a picture file. Returns null if they cancel, and fails if the system can't show a dialog.</summary>
    Task<string?> PickPicture() => Task.FromException<string?>(new NotSupportedException("There is no file dialog."));

    /// <summary>Makes gamepads vibrate, unless the duration is 0. If the window doesn't have the focus, it also flashes in the taskbar.</summary>
    void Vibrate(TimeSpan duration) { }

    /// <summary>Shows a notification on the desktop, if the system supports this.</summary>
    void Notify(string title, string text) { }
}

public sealed record GraphicsFacts(string Name, string Vendor, string Version, int MaxTextureSize);

/// <summary>A platform without window, picture and sound. Tests add their input to <see cref="Events"/>.</summary>
public sealed class HeadlessPlatform(int width = 1280, int height = 720) : IPlatform
{
    public int Width { get; } = width;
    public int Height { get; } = height;

    public IGraphicsDevice? Device { get; init; }

    /// <summary>The window to which the device belongs. It is disposed together with this object.</summary>
    public IDisposable? DeviceOwner { get; init; }

    public string Clipboard { get; set; } = "";
    public bool FullScreen { get; set; }
    public bool HasTouchScreen { get; set; }

    public IReadOnlyList<string> Languages { get; init; } = [];

    /// <summary>The file that the player chooses in a file dialog.</summary>
    public string? PickedFile { get; set; }

    /// <summary>Creates a fake microphone.</summary>
    public Func<IMicrophone>? Microphone { get; set; }

    public bool HasMicrophone => Microphone != null;

    /// <summary>Creates a fake sound device. If null, the sound is mixed during the frames.</summary>
    public Func<SoundFiller, IDisposable>? Speaker { get; init; }

    /// <summary>The pages that a browser would have opened.</summary>
    public List<string> OpenedUrls { get; } = [];

    /// <summary>The notifications that the desktop would have shown.</summary>
    public List<string> Notices { get; } = [];

    /// <summary>The keys whose letters differ from those of an American keyboard.</summary>
    public Dictionary<Key, string> KeyNames { get; } = [];

    /// <summary>The calls of <see cref="Vibrate"/>.</summary>
    public List<TimeSpan> Vibrations { get; } = [];

    /// <summary>The input for the start of the next frame.</summary>
    public List<InputEvent> Events { get; } = [];

    public void Pump(List<InputEvent> events)
    {
        events.AddRange(Events);
        Events.Clear();
    }

    public Task<string?> PickPicture() => Task.FromResult(PickedFile);

    public IMicrophone? OpenMicrophone() => Microphone?.Invoke();

    public IDisposable? OpenSound(SoundFiller fill) => Speaker?.Invoke(fill);

    public void Notify(string title, string text) => Notices.Add($"{title}: {text}");

    public string NameOf(Key key) => KeyNames.GetValueOrDefault(key, $"{key}");

    public void Vibrate(TimeSpan duration) => Vibrations.Add(duration);

    public bool OpenUrl(string url)
    {
        OpenedUrls.Add(url);
        return true;
    }

    public void Dispose() => (DeviceOwner ?? Device)?.Dispose();
}
