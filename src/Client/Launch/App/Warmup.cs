using System.Collections;
using System.Diagnostics;
using System.Reflection;
using System.Runtime.CompilerServices;
using Kiv.Client.Match;
using Kiv.Client.Platform;
using Kiv.Engine.Drawing;
using Kiv.Engine.Templates;
using Kiv.Simulation.World;

namespace Kiv.Client.Launch;

/// <summary>
/// Does behind the splash what each screen would else do when it first opens: code and messages get ready on other threads, templates and the
/// pictures that no screen can be without in small steps between the frames. Nothing waits for it.
/// </summary>
public static class Warmup
{
    private const BindingFlags Declared =
        BindingFlags.DeclaredOnly | BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;

    /// <summary>What it takes of a frame, and of one that was long without it.</summary>
    private static readonly TimeSpan Share = TimeSpan.FromMilliseconds(6), SmallShare = TimeSpan.FromMilliseconds(2);

    private static readonly TimeSpan LongFrame = TimeSpan.FromMilliseconds(10);

    private static readonly string[] LoadedFolders = ["ui/", "ingame/", "monstermode/"];

    /// <summary>Controls, and scenery that fills the window.</summary>
    private static readonly string[] KeptPictures =
        ["ui/title/", "ui/kit/", "ui/icon/", "ui/scene/", "ui/jovscenes/maptheme/", "ui/events/art/island", "ingame/plaza/island"];

    /// <summary>For another thread while the window opens: runs the code of the first screens once, since its first run is the slow one.</summary>
    public static void WorkAhead()
    {
        TemplateFactory.LookUp(typeof(Host).Assembly);
        TemplateFactory.LookUp(typeof(Warmup).Assembly);
        DataManager.Rehearse();
        PlatformFile.Rehearse();
        GraphicConstant.Read("{}"u8);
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
        // Until then the tables need all cores.
        yield return Bootstrap.WaitForBootup();
        var workers = Task.WhenAll(OnOwnThread(PrepareMessages), OnOwnThread(PrepareCode), OnOwnThread(GameReplayContext.Rehearse));
        var (frame, start, share) = (0L, Stopwatch.GetTimestamp(), Share);
        using var frames = host.On(FramePhase.Input, () => frame = Stopwatch.GetTimestamp());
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
        // PERF: last, since room on the graphics card costs the first screens time, and they bring their own pictures.
        foreach (var path in KeptPictures.SelectMany(host.Resources.PathsBelow))
            if (host.Resources.Load<Texture>(path) is { } picture)
                host.Graphics.Renderer?.Prepare(picture);
        yield return Wait.Until(() => workers.IsCompleted);
        done.SetResult();
        workers.GetAwaiter().GetResult();
    }

    /// <summary>A picture is only read here; it is decoded when it is drawn.</summary>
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

    /// <summary>Even code that was compiled ahead must be linked, and its types loaded, before its first call.</summary>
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
            // Without an entry point a virtual method would be passed over.
            _ = method.MethodHandle.GetFunctionPointer();
            RuntimeHelpers.PrepareMethod(method.MethodHandle);
        }
    }
}
