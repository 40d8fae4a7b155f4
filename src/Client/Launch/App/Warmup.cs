using System.Collections;
using System.Diagnostics;
using System.Reflection;
using System.Runtime.CompilerServices;
using Kiv.Client.Match;
using Kiv.Client.Platform;
using Kiv.Engine.Drawing;
using Kiv.Engine.Templates;
using Kiv.Engine.Text;
using Kiv.Simulation.World;

namespace Kiv.Client.Launch;

/// <summary>
/// Prepares the screens behind the splash, so that each one opens faster. Other threads prepare code and messages; templates and common
/// pictures are loaded in small steps between frames. Nothing waits for this to end.
/// </summary>
public static class Warmup
{
    private const BindingFlags Declared =
        BindingFlags.DeclaredOnly | BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;

    /// <summary>The time that a step may take in a usual frame, and in a frame that was already long.</summary>
    private static readonly TimeSpan Share = TimeSpan.FromMilliseconds(6), SmallShare = TimeSpan.FromMilliseconds(2);

    private static readonly TimeSpan LongFrame = TimeSpan.FromMilliseconds(10);

    private static readonly string[] LoadedFolders = ["ui/", "ingame/", "monstermode/"];

    /// <summary>The folders of the pictures that stay in memory: controls, and backgrounds that fill the window.</summary>
    private static readonly string[] KeptPictures =
        ["ui/title/", "ui/kit/", "ui/icon/", "ui/scene/", "ui/jovscenes/maptheme/", "ui/events/art/island", "ingame/plaza/island"];

    /// <summary>
    /// Runs the code of the first screens once, because the first run is slow. Called on another thread while the window opens.
    /// </summary>
    public static void WorkAhead()
    {
        TemplateFactory.LookUp(typeof(Host).Assembly);
        TemplateFactory.LookUp(typeof(Warmup).Assembly);
        DataManager.Rehearse();
        PlatformFile.Rehearse();
        GraphicConstant.Read("{}");
        AuthProperty.Rehearse();
        Reminders.Rehearse();
    }

    public static Task Start(Host host)
    {
        host.Graphics.Renderer?.Streams = true;
        var done = new TaskCompletionSource();
        host.StartRoutine(Steps(host, done));
        return done.Task;
    }

    private static IEnumerator Steps(Host host, TaskCompletionSource done)
    {
        // Wait, because loading the tables needs all processor cores.
        yield return Bootstrap.WaitForBootup();
        // Without a splash, the player returns to a running match. Nothing may slow it down, so load the screens in the lobby after it.
        var hasSplash = LauncherStartup.Instance.IsHeld;
        if (!hasSplash)
            yield return Wait.Until(static () => GameStageContainer.Instance.CurrentStage == StageEnum.kLobby);
        Action[] preparations = hasSplash ? [LineBreaks.Prepare, PrepareMessages, PrepareCode, GameReplayContext.Rehearse] : [LineBreaks.Prepare];
        var workers = Task.WhenAll(preparations.Select(OnOwnThread));
        var (frame, start, share) = (0L, Stopwatch.GetTimestamp(), Share);
        using var frames = host.On(FramePhase.Input, () => frame = Stopwatch.GetTimestamp());
        Fonts.LoadFiles();
        foreach (var path in LoadedFolders.SelectMany(host.Resources.PathsBelow))
        {
            if (Stopwatch.GetElapsedTime(start) > share)
            {
                yield return Wait.FrameEnd;
                start = Stopwatch.GetTimestamp();
                share = Stopwatch.GetElapsedTime(frame, start) > LongFrame ? SmallShare : Share;
            }
            host.Guard(path, Load);
        }
        // PERF: these pictures come last. Uploading them to the graphics card takes time, and the first screens upload their own.
        foreach (var path in KeptPictures.SelectMany(host.Resources.PathsBelow))
            if (host.Resources.Load<Texture>(path) is { } picture)
                host.Graphics.Renderer?.Prepare(picture);
        yield return Wait.Until(() => workers.IsCompleted);
        done.SetResult();
        workers.GetAwaiter().GetResult();
    }

    /// <summary>Loads a template or a picture's file. The picture is decoded only when it is drawn.</summary>
    private static void Load(string path)
    {
        UiTemplates.Current.Preload(path);
        if (Host.Current.Resources.Exists(path, ".png"))
            JOVResources.Load<Sprite>(path);
    }

    private static Task OnOwnThread(Action work) => Task.Factory.StartNew(work, TaskCreationOptions.LongRunning);

    private static void PrepareMessages()
    {
        foreach (var messageClass in Enum.GetValues<MessageType>().Select(MessageTable.GetType).OfType<Type>())
            MessageFormat.Prepare(messageClass);
    }

    /// <summary>
    /// Prepares methods for their first call. Even code that was compiled in advance must be linked then, and its types loaded.
    /// </summary>
    private static void PrepareCode()
    {
        var methods =
            from assembly in (Assembly[])[typeof(Host).Assembly, typeof(Warmup).Assembly, typeof(GameCore).Assembly]
            from type in assembly.GetTypes()
            from method in type.GetMethods(Declared).Concat<MethodBase>(type.GetConstructors(Declared))
            where !method.ContainsGenericParameters && !method.IsAbstract && method.MethodImplementationFlags != MethodImplAttributes.Runtime
                && !method.Attributes.HasFlag(MethodAttributes.PinvokeImpl)
            select method;
        foreach (var method in methods)
        {
            // Request the entry point first, or PrepareMethod would skip virtual methods.
            _ = method.MethodHandle.GetFunctionPointer();
            RuntimeHelpers.PrepareMethod(method.MethodHandle);
        }
    }
}
