using System.Diagnostics;
using Kiv.Engine.Input;
using Xunit;

namespace Kiv.Client.Tests.Play;

/// <summary>The program as a player starts it: its own process, window and server, in real time. Nothing but keys goes in.</summary>
public class ProgramTests
{
    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(3);

    [Fact]
    public void The_program_signs_up_at_its_first_start_and_knows_the_player_at_the_second()
    {
        using var keyboard = VirtualKeyboard.Open();
        Assert.SkipWhen(keyboard == null, "there is no virtual display here");
        var home = Directory.CreateTempSubdirectory("kiv-program");
        var accounts = Path.Combine(home.FullName, "accounts.json");

        Play(first: () =>
        {
            // Skips the opening, and takes the name that the sign-up offers.
            Tap(Key.Return);
            return File.Exists(accounts) && File.ReadAllText(accounts).Contains("\"KIV");
        });
        var signedUp = File.ReadAllText(accounts);
        foreach (var file in home.CreateSubdirectory("cache").GetFiles("*", SearchOption.AllDirectories))
            File.WriteAllText(file.FullName, "damaged");
        Play(first: static () => true);

        Assert.Equal(signedUp, File.ReadAllText(accounts));
        home.Delete(recursive: true);

        void Play(Func<bool> first)
        {
            using var program = Process.Start(new ProcessStartInfo("dotnet", [typeof(Game).Assembly.Location])
            {
                Environment = { ["KIV_HOME"] = home.FullName, ["DISPLAY"] = keyboard.DisplayName, ["SDL_VIDEODRIVER"] = "x11" },
            })!;
            try
            {
                var start = Stopwatch.GetTimestamp();
                for (var isDone = false; !program.HasExited;)
                {
                    Assert.True(Stopwatch.GetElapsedTime(start) < Patience, isDone ? "It never let itself be left." : "It never signed up.");
                    if (!(isDone = isDone || first()))
                        continue;
                    // Only in the lobby does Escape ask whether to quit.
                    Tap(Key.Escape);
                    Tap(Key.Return);
                }
                var errors = Path.Combine(home.FullName, "errors.log");
                Assert.False(File.Exists(errors), File.Exists(errors) ? File.ReadAllText(errors) : "");
                Assert.Equal(0, program.ExitCode);
            }
            finally
            {
                program.Kill();
            }
        }

        void Tap(Key key)
        {
            keyboard.Set(key, true);
            Thread.Sleep(100);
            keyboard.Set(key, false);
            Thread.Sleep(700);
        }
    }
}
