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
/// One running program: its scene, clock, input and content. Everything happens on the thread that calls <see cref="RunFrame"/>.
/// Hosts run one after another in a process; disposing one ends all it held.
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

    /// <summary>The running host.</summary>
    public static Host Current => _current ?? throw new InvalidOperationException("No host is running.");

    public static bool IsRunning => _current != null;

    public SceneObject Root { get; }
    public Clock Clock { get; }
    public Screen Screen { get; }
    public InputState Input { get; } = new();
    public Resources Resources { get; }
    public Preferences Preferences { get; }
    public Graphics Graphics { get; }
    public Audio Sound { get; }
    public IPlatform Platform => _platform;

    /// <summary>Where the player's own files are kept. A host that was given none gets a folder that ends with it.</summary>
    public string UserFolder => _userFolder ??= CreateTemporaryFolder();

    /// <summary>For what can be fetched again.</summary>
    public string CacheFolder => Path.Combine(UserFolder, "cache");

    /// <summary>Asked in place of quitting when the player closes the window.</summary>
    public Action? CloseRequested { get; set; }

    /// <summary>Routines that no scene object's deactivation stops.</summary>
    public RoutineRunner Routines { get; }

    /// <summary>Set by <see cref="Quit"/>, when the player closes the window, and while the host ends.</summary>
    public bool IsQuitting { get; private set; }

    internal Callbacks Callbacks { get; } = new();

    /// <summary>Raised once when the host ends, after its scene is gone: singletons drop what they hold.</summary>
    public event Action? Disposed;

    /// <summary>Where errors go that were caught to keep the frame running.</summary>
    public event Action<Exception>? ErrorReported;

    /// <summary>Calls back in that phase of every frame, lower orders first, until the result is disposed.</summary>
    public IDisposable On(FramePhase phase, Action callback, int order = 0) => _phases[(int)phase].Add(callback, order);

    public Routine StartRoutine(IEnumerator steps) => Routines.Start(steps);

    public void Quit() => IsQuitting = true;

    /// <summary>Runs frames until somebody quits.</summary>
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

    /// <summary>What may lead to another text field.</summary>
    internal static bool ChoosesWhereToWrite(InputEvent input) =>
        input is PointerButtonEvent { IsDown: true } or KeyEvent { IsDown: true, Key: Key.Return or Key.KeypadEnter or Key.Tab };

    /// <summary>
    /// A slow frame brings letters together with the click or key that chose where they go. What comes second waits for the next frame,
    /// when the first has been answered.
    /// </summary>
    private void TakeEvents()
    {
        _platform.Pump(_waiting);
        var (count, hasChoice, hasText) = (0, false, false);
        for (; count < _waiting.Count; count++)
        {
            var isChoice = ChoosesWhereToWrite(_waiting[count])
                || InputField.Focused != null && _waiting[count] is KeyEvent { IsDown: true, Key: Key.Up or Key.Down };
            // The key comes right before its letter.
            var isText = _waiting[count] is TextEvent || _waiting[count] is KeyEvent && count + 1 < _waiting.Count && _waiting[count + 1] is TextEvent;
            if (isChoice && hasText || isText && hasChoice)
                break;
            hasChoice |= isChoice;
            hasText |= isText;
        }
        _events.Clear();
        _events.AddRange(CollectionsMarshal.AsSpan(_waiting)[..count]);
        _waiting.RemoveRange(0, count);
    }

    /// <summary>F11 and Alt+Enter. These keys are consumed, or Enter would also press a button.</summary>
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
                _platform.FullScreen = !_platform.FullScreen;
            _events.RemoveAt(i--);
        }
    }

    /// <summary>Logs an error that must not stop the frame.</summary>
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

    /// <summary>An error in the call is reported, and goes no further.</summary>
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
        // Handlers of the end may destroy more.
        for (var i = 0; i < _destroyedComponents.Count; i++)
            _destroyedComponents[i].Finish();
        _destroyedComponents.Clear();
        for (var i = 0; i < _destroyedObjects.Count; i++)
            _destroyedObjects[i].FinishDestruction();
        _destroyedObjects.Clear();
    }
}

/// <summary>The phases of a frame in their order. Components have their callbacks at the start of the phase of that name.</summary>
public enum FramePhase
{
    Input, Fixed,

    /// <summary>Received messages, the match, its interface.</summary>
    Match,
    Update, Streams, Animators, LateUpdate, LateStreams, Layout, Draw, End,
}

public sealed record HostOptions(IPlatform Platform, Resources Resources, Preferences Preferences)
{
    public TimeProvider Time { get; init; } = TimeProvider.System;
    public string? UserFolder { get; init; }
}

/// <summary>The window, or its headless replacement.</summary>
public interface IPlatform : IDisposable
{
    /// <summary>In pixels, as of now.</summary>
    int Width { get; }
    int Height { get; }

    /// <summary>Null where nothing is drawn.</summary>
    IGraphicsDevice? Device => null;

    string Clipboard { get; set; }

    bool FullScreen
    {
        get => false;
        set { }
    }

    /// <summary>Adds what happened since the last call.</summary>
    void Pump(List<InputEvent> events);

    /// <summary>Shows the finished frame.</summary>
    void Present() { }

    /// <summary>Lets the player type text, composed beside <paramref name="caret"/> in pixels from the lower left corner.</summary>
    void StartTextInput(Vector2 caret, float height) { }

    void StopTextInput() { }

    /// <summary>Lets the sound device ask for sound from now on. Null when there is none.</summary>
    IDisposable? OpenSound(SoundFiller fill) => null;

    bool HasTouchScreen => false;

    bool HasMicrophone => false;

    /// <summary>Null when there is none, or the system forbids it.</summary>
    IMicrophone? OpenMicrophone() => null;

    /// <summary>Opens a page in the system's browser.</summary>
    bool OpenUrl(string url) => false;

    /// <summary>Frames a second at most; 0 follows the display.</summary>
    int FrameRateLimit
    {
        get => 0;
        set { }
    }

    /// <summary>Languages the user wants, the favourite first, such as "ko-KR" or "en".</summary>
    IReadOnlyList<string> Languages => [];

    GraphicsFacts Graphics => new("", "", "");

    /// <summary>Lets the player choose a picture file. Returns null after a cancel, and fails where no dialog can be shown.</summary>
    Task<string?> PickPicture() => Task.FromException<string?>(new NotSupportedException("There is no file dialog."));

    /// <summary>Shakes the game pads, and lets a window without focus flash in the task bar.</summary>
    void Vibrate(TimeSpan duration) { }

    /// <summary>Shows a notification of the desktop, where there is such a thing.</summary>
    void Notify(string title, string text) { }
}

public sealed record GraphicsFacts(string Name, string Vendor, string Version);

/// <summary>No window, no drawing, no sound. Tests put their input into <see cref="Events"/>.</summary>
public sealed class HeadlessPlatform(int width = 1280, int height = 720) : IPlatform
{
    public int Width { get; } = width;
    public int Height { get; } = height;

    public IGraphicsDevice? Device { get; init; }

    /// <summary>The window that lent the device, and ends it.</summary>
    public IDisposable? DeviceOwner { get; init; }

    public string Clipboard { get; set; } = "";
    public bool FullScreen { get; set; }
    public bool HasTouchScreen { get; set; }

    public IReadOnlyList<string> Languages { get; init; } = [];

    /// <summary>What the player chooses in a file dialog.</summary>
    public string? PickedFile { get; set; }

    /// <summary>Opens a fake microphone.</summary>
    public Func<IMicrophone>? Microphone { get; set; }

    public bool HasMicrophone => Microphone != null;

    /// <summary>Opens what stands for a sound device. Without one the sound is mixed within the frames.</summary>
    public Func<SoundFiller, IDisposable>? Speaker { get; init; }

    /// <summary>The pages that a browser would have opened.</summary>
    public List<string> OpenedUrls { get; } = [];

    /// <summary>The notifications that the desktop would have shown.</summary>
    public List<string> Notices { get; } = [];

    /// <summary>Taken over at the start of the next frame.</summary>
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

    public bool OpenUrl(string url)
    {
        OpenedUrls.Add(url);
        return true;
    }

    public void Dispose() => (DeviceOwner ?? Device)?.Dispose();
}
