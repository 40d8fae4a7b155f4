using System.Runtime.CompilerServices;
using Kiv.Client.Launch;
using Kiv.Client.Util;
using Kiv.Common;
using Kiv.Engine.Content;
using Kiv.Engine.Platform;
using Kiv.Engine.Scene;
using Kiv.Tables;
using Kiv.Tables.Texts;

namespace Kiv.Journeys.Driving;

/// <summary>
/// Plays the real program by real input events. Its clock moves a sixtieth of a second in each frame. If the program logs an error, the
/// current step fails. More is in docs/journeys.md.
/// </summary>
public partial class Driver : IDisposable
{
    public const float Frame = 1 / 60f;

    private readonly DriverOptions _options;
    private readonly ErrorLog _errors = new();
    private readonly List<string> _expectedErrors = [];
    private readonly HashSet<string> _seenErrors = [];
    private Action<Host>? _program;
    private string? _userFolder;
    private bool _isAbandoned;

    public Driver(DriverOptions? options = null)
    {
        _options = options ?? new DriverOptions();
        Hands = _options.Hands;
        // A fixed seed, so that a journey meets the same rooms and rivals every time.
        GlobalRandom.Seed(1);
        Host = CreateHost();
        WatchLooks();
    }

    public Host Host { get; private set; }

    /// <summary>The clock, which goes on when the program restarts.</summary>
    public SteppedTime Time { get; } = new();

    /// <summary>Replaces the user's own folder. It remains when the program restarts, and is deleted at the end.</summary>
    public string UserFolder => _userFolder ??= Directory.CreateTempSubdirectory("kiv-user").FullName;

    /// <summary>Raised before each frame. Use it for things that run beside the program.</summary>
    public event Action? Stepping;

    /// <summary>Runs the program's part of each step. A benchmark can replace this to time it.</summary>
    public Action<Host> RunFrame { get; set; } = static host => host.RunFrame();

    /// <summary>Loads tables, sounds and the interface, for a journey that opens its screen by itself.</summary>
    public void Prepare() => Start(host => GameStart.Prepare(host, [_options.Language]));

    /// <summary>Runs a program in the host, now and again after each <see cref="Restart"/>.</summary>
    public void Start(Action<Host> program)
    {
        _program = program;

        // The game never chooses this language by itself, so the journey sets it as players do in the settings.
        if (I18N.ToJOVType(_options.Language) is I18N.Localization.kSimplifiedChinese and var chosen)
            DevicePreferences.Instance.Localization = chosen;
        program(Host);
        FailOnErrors();
    }

    /// <summary>Ends the program abruptly, like a crash, and starts it again with the same user folder.</summary>
    public void Restart()
    {
        Settle();
        Host.Dispose();
        Host = CreateHost();
        _program?.Invoke(Host);
        Run();
    }

    public void Run(float seconds = Frame)
    {
        for (var frames = Math.Max(1, (int)MathF.Round(seconds / Frame)); frames > 0; frames--)
            Step(Frame);
    }

    /// <summary>Runs one frame of any length.</summary>
    public void Step(double seconds)
    {
        Time.Advance(TimeSpan.FromSeconds(seconds));
        Stepping?.Invoke();
        RunFrameAndLook();
        FailOnErrors();
    }

    public void Until(Func<bool> condition, float atMost = 30, [CallerArgumentExpression(nameof(condition))] string what = "")
    {
        if (!Wait(condition, atMost))
            throw Failure($"Waited {atMost} s in vain for {what}.");
    }

    public void Check(bool condition, [CallerArgumentExpression(nameof(condition))] string what = "")
    {
        if (!condition && !Forgives(what))
            throw Failure($"Not so: {what}.");
    }

    public void Equal<T>(T expected, T actual, [CallerArgumentExpression(nameof(actual))] string what = "") =>
        Check(EqualityComparer<T>.Default.Equals(expected, actual), $"{what} is {expected}; it is {actual}");

    /// <summary>From now on, errors that contain this text don't fail the journey. At least one such error must be logged.</summary>
    public void ExpectError(string text) => _expectedErrors.Add(text);

    /// <summary>From now on, errors that contain this text don't fail the journey, and such warnings aren't reported.</summary>
    public void AllowError(string text)
    {
        ExpectError(text);
        _seenErrors.Add(text);
    }

    public void Dispose()
    {
        GC.SuppressFinalize(this);
        UnwatchLooks();
        Host.Dispose();
        _errors.Dispose();
        Ended?.Invoke();
        DataTableLoader.Instance.Restore();
        if (_userFolder != null)
            Directory.Delete(_userFolder, recursive: true);
        if (_isAbandoned)
            return;
        FailOnErrors();
        if (_expectedErrors.Except(_seenErrors).FirstOrDefault() is { } missed)
            throw new JourneyException($"No error with '{missed}' was logged.");
    }

    /// <summary>Raised after the program has ended, before the user folder is deleted.</summary>
    public event Action? Ended;

    /// <summary>
    /// Called after a failure. Takes a picture of the screen, and ignores later failures, which would hide the first one.
    /// </summary>
    internal void Abandon()
    {
        _isAbandoned = true;
        TakeLastPicture();
    }

    private bool Wait(Func<bool> condition, float atMost)
    {
        for (var frames = 0; !condition(); frames++)
        {
            if (frames * Frame >= atMost)
                return false;
            Step(Frame);
        }
        return true;
    }

    private Host CreateHost()
    {
        var host = new Host(new HostOptions(CreatePlatform(), _options.Content(), new Preferences(Path.Combine(UserFolder, "preferences.json")))
        {
            Time = Time,
            UserFolder = UserFolder,
        });
        host.Graphics.IsDrawing = false;
        return host;
    }

    private IPlatform CreatePlatform()
    {
        if (_options.Window != null)
            return _options.Window();
        var window = _options.OnPicture == null ? null
            : new GameWindow(new WindowOptions { Width = _options.Width, Height = _options.Height, Offscreen = true, SmoothEdges = true });
        return new HeadlessPlatform(_options.Width, _options.Height) { Device = window?.Device, DeviceOwner = window, Languages = [_options.Language] };
    }

    private void FailOnErrors()
    {
        foreach (var error in _errors.Take())
        {
            if (_expectedErrors.Find(error.Contains) is not { } expected)
                throw Failure($"An error was logged: {error}");
            _seenErrors.Add(expected);
        }
    }

    private JourneyException Failure(string message)
    {
        _isAbandoned = true;
        return new JourneyException($"{message}\n  Shown: {string.Join(", ", ShownSlots.Select(static slot => slot.SlotType))}"
            + $"\n  Controls: {string.Join(", ", View.UsableNames().Take(40))}");
    }
}
