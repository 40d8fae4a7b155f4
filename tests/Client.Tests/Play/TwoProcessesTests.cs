using System.Diagnostics;
using Kiv.Engine.Input;
using Xunit;

namespace Kiv.Client.Tests.Play;

/// <summary>
/// Two real programs play on a real server, with nothing but key presses. This takes as long as a real match, so it runs only on request.
/// </summary>
public sealed class TwoProcessesTests : IDisposable
{
    private static readonly Key[] Steps = [Key.Space, Key.Left, Key.Up, Key.Space, Key.Right, Key.Down];

    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("kiv-two");
    private readonly List<Process> _processes = [];
    private readonly List<VirtualKeyboard> _keyboards = [];

    [Fact]
    public void Two_programs_on_one_server_show_the_same_result()
    {
        Assert.SkipWhen(Environment.GetEnvironmentVariable("KIV_SLOW") == null, "set KIV_SLOW to run it");
        var (serve, play) = (Build("src/Serve"), Build("src/Kiv"));
        var server = Start(serve, ["--port", "0", "--data", Path.Combine(_folder.FullName, "server")]);
        var entry = Enumerable.Range(0, 5).Select(_ => server.StandardOutput.ReadLine()!).First(static line => line.StartsWith('['));
        string[] homes = [StartGame(play, entry, "ann"), StartGame(play, entry, "ben")];

        // Return accepts the name that the sign-up offers. The players sign up one after the other, or
        // the faster one would search for a match alone.
        foreach (var (index, keyboard) in _keyboards.Index())
            Until(() => CountOnline(server) > index, seconds: 90, _ => Tap(Key.Return, pause: 2000, keyboard));
        Thread.Sleep(5000);
        // Now Return presses Play and accepts the match.
        Until(() => homes.All(static home => FindInLog(home, "begins") != null), seconds: 90, _ => Tap(Key.Return, pause: 4000));
        Until(() => homes.All(static home => FindInLog(home, "is over") != null), seconds: 330, round => Tap(Steps[round % Steps.Length]));

        Assert.Equal(FindInLog(homes[0], "is over"), FindInLog(homes[1], "is over"));
        Assert.All(homes, static home => Assert.False(File.Exists(Path.Combine(home, "errors.log")), FindInLog(home, "Exception")));
        Console.WriteLine(FindInLog(homes[0], "is over")!);
    }

    public void Dispose()
    {
        foreach (var process in _processes)
        {
            process.Kill();
            process.WaitForExit();
            process.Dispose();
        }
        _keyboards.ForEach(static keyboard => keyboard.Dispose());
        _folder.Delete(recursive: true);
    }

    private static string Build(string project)
    {
        using var build = Process.Start(new ProcessStartInfo(Path.Combine(RealKeysTests.Project, "tools/build"), project) { RedirectStandardOutput = true })!;
        return Path.Combine(RealKeysTests.Project, build.StandardOutput.ReadToEnd().Trim());
    }

    /// <summary>Returns the first log entry with these words, without its time. The log is written to its file every ten seconds.</summary>
    private static string? FindInLog(string home, string words) => Directory.Exists(Path.Combine(home, "cache/autolog"))
        ? Directory.GetFiles(Path.Combine(home, "cache/autolog")).SelectMany(File.ReadLines)
            .FirstOrDefault(line => line.Contains(words, StringComparison.Ordinal))?.Split("] ", 2)[^1]
        : null;

    private static int CountOnline(Process server)
    {
        server.StandardInput.WriteLine("players");
        for (; ; )
            if (server.StandardOutput.ReadLine()!.Split(' ') is [var count, "online:", ..])
                return int.Parse(count);
    }

    private static void Until(Func<bool> condition, int seconds, Action<int> act)
    {
        var watch = Stopwatch.StartNew();
        for (var round = 0; !condition(); round++)
        {
            Assert.True(watch.Elapsed.TotalSeconds < seconds, $"still waiting after {seconds} s");
            act(round);
        }
    }

    private Process Start(string dll, string[] arguments, params (string Name, string Value)[] variables)
    {
        var start = new ProcessStartInfo("dotnet", [dll, .. arguments]) { RedirectStandardInput = true, RedirectStandardOutput = true };
        foreach (var (name, value) in variables)
            start.Environment[name] = value;
        _processes.Add(Process.Start(start)!);
        return _processes[^1];
    }

    private string StartGame(string dll, string hostEntry, string name)
    {
        var home = _folder.CreateSubdirectory(name).FullName;
        File.WriteAllText(Path.Combine(home, "host_runtime.json"), hostEntry);
        File.WriteAllText(Path.Combine(home, "preferences.json"), """{ "HAS_VIDEO_SHOWN": 0, "TutorialCleared - 1": "" }""");
        // Nothing listens at this address, so the program can't send its log away and keeps it in the file.
        File.WriteAllText(Path.Combine(home, "developer.json"), """{ "LogUrl": "http://127.0.0.1:9/" }""");
        var keyboard = VirtualKeyboard.Open();
        Assert.SkipWhen(keyboard == null, "there is no virtual display here");
        _keyboards.Add(keyboard);
        Start(dll, [], ("KIV_HOME", home), ("DISPLAY", keyboard.DisplayName), ("SDL_VIDEODRIVER", "x11"));
        return home;
    }

    /// <param name="pause">The milliseconds to wait after the key is released.</param>
    private void Tap(Key key, int pause = 300, VirtualKeyboard? only = null)
    {
        foreach (var isDown in new[] { true, false })
        {
            foreach (var keyboard in only == null ? _keyboards : [only])
                keyboard.Set(key, isDown);
            Thread.Sleep(isDown ? 300 : pause);
        }
    }
}
