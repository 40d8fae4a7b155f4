using System.Collections.Concurrent;
using System.Diagnostics;
using Kiv.Engine.Input;
using Xunit;

namespace Kiv.Client.Tests.Play;

/// <summary>The program as a player starts it: its own process, window and server, in real time.</summary>
public class ProgramTests
{
    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(3);

    [Fact]
    public void The_program_signs_up_at_its_first_start_and_knows_the_player_at_the_second()
    {
        using var keyboard = VirtualKeyboard.Open();
        Assert.SkipWhen(keyboard == null, "there is no virtual display here");
        var home = Directory.CreateTempSubdirectory("kiv-program");

        PlayToTheLobby(home, keyboard, meanwhile: stage =>
        {
            // Skips the opening and the first tutorial, and takes the name that the sign-up offers.
            foreach (var key in stage == "Stage kTutorial" ? [Key.Escape, Key.Return] : new[] { Key.Return })
            {
                keyboard.Set(key, true);
                Thread.Sleep(100);
                keyboard.Set(key, false);
                Thread.Sleep(600);
            }
        });
        foreach (var file in home.CreateSubdirectory("cache").GetFiles("*", SearchOption.AllDirectories))
            File.WriteAllText(file.FullName, "damaged");
        PlayToTheLobby(home, keyboard);

        home.Delete(recursive: true);
    }

    private static void PlayToTheLobby(DirectoryInfo home, VirtualKeyboard keyboard, Action<string?>? meanwhile = null)
    {
        using var program = Process.Start(new ProcessStartInfo("dotnet", [typeof(Game).Assembly.Location])
        {
            Environment = { ["KIV_HOME"] = home.FullName, ["KIV_LOG"] = "1", ["DISPLAY"] = keyboard.DisplayName, ["SDL_VIDEODRIVER"] = "x11" },
            RedirectStandardError = true,
        })!;
        var log = new ConcurrentQueue<string?>();
        program.ErrorDataReceived += (_, line) => log.Enqueue(line.Data);
        program.BeginErrorReadLine();
        try
        {
            Until(() => program.HasExited || log.Contains("Stage kLobby"), () =>
                meanwhile?.Invoke(log.LastOrDefault(line => line?.StartsWith("Stage ") == true)));
            Check(!program.HasExited, "It ended by itself.");
            // The close button asks the first time and quits the second.
            Until(() => program.HasExited, keyboard.CloseWindow);
            program.WaitForExit();
            Check(program.ExitCode == 0 && home.GetFiles("errors.log") is [], $"It had errors, and the exit code {program.ExitCode}.");
        }
        finally
        {
            program.Kill();
        }

        void Until(Func<bool> condition, Action? nudge)
        {
            for (var waited = Stopwatch.StartNew(); !condition(); Thread.Sleep(700))
            {
                Check(waited.Elapsed < Patience, "It is stuck.");
                nudge?.Invoke();
            }
        }

        void Check(bool condition, string complaint) => Assert.True(condition, string.Join('\n', log.Prepend(complaint)));
    }
}
