/*
 * Starts the built program twice on one home folder and plays it with a virtual keyboard. The
 * program writes its stages to standard error, and PlayUntil reads them there to choose the next
 * keys and to see when the goal is reached. It then closes the window as a player would and
 * demands a clean exit. The first run has to get to a match result, and the second to the lobby.
 */
using System.Collections.Concurrent;
using System.Diagnostics;
using Kiv.Client.Stages;
using Kiv.Engine.Input;
using Xunit;

namespace Kiv.Client.Tests.Play;

/// <summary>Tests the program as a player starts it, with its own process, window and server, in real time.</summary>
public class ProgramTests
{
    /// <summary>
    /// Holds for each wait by itself, not for the whole test.
    /// </summary>
    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(12);

    private static readonly Key[] Steps = [Key.Space, Key.Left, Key.Up, Key.Space, Key.Right, Key.Down];

    [Fact]
    public void A_new_player_signs_up_plays_a_match_to_its_result_and_is_known_at_the_second_start()
    {
        using var keyboard = VirtualKeyboard.Open();
        Assert.SkipWhen(keyboard == null, "there is no virtual display here");
        var home = Directory.CreateTempSubdirectory("kiv-program");

        // Return accepts the name that the sign-up offers, and follows the guide into a first match.
        PlayUntil(StageEnum.kGameScoreResult, home, keyboard, keysOf: stage => stage switch
        {
            StageEnum.kTutorial => [Key.Escape, Key.Return],
            StageEnum.kGamePlay => Steps,
            _ => [Key.Return],
        });
        // Every cached file is spoilt between the runs, so the second start must cope with a
        // damaged cache.
        foreach (var file in home.CreateSubdirectory("cache").GetFiles("*", SearchOption.AllDirectories))
            File.WriteAllText(file.FullName, "damaged");
        // No key is pressed this time, so the lobby is reached only if the program knows the
        // player from the first run.
        PlayUntil(StageEnum.kLobby, home, keyboard, keysOf: static _ => []);

        home.Delete(recursive: true);
    }

    private static void PlayUntil(StageEnum goal, DirectoryInfo home, VirtualKeyboard keyboard, Func<StageEnum, Key[]> keysOf)
    {
        using var program = Process.Start(new ProcessStartInfo("dotnet", [typeof(Game).Assembly.Location])
        {
            Environment = { ["KIV_HOME"] = home.FullName, ["KIV_LOG"] = "1", ["DISPLAY"] = keyboard.DisplayName, ["SDL_VIDEODRIVER"] = "x11" },
            RedirectStandardError = true,
        })!;
        var log = new ConcurrentQueue<string?>();
        // Lines arrive on another thread, hence the concurrent queue. The end of the stream is
        // reported as null, which is why the queue allows it.
        program.ErrorDataReceived += (_, line) => log.Enqueue(line.Data);
        program.BeginErrorReadLine();
        try
        {
            // An exit ends the wait too, so a crash is reported at once and not after the full
            // patience. The keys follow the latest stage, or the enum's default before the first
            // one.
            Until(() => program.HasExited || Stages().Contains(goal), () => Array.ForEach(keysOf(Stages().LastOrDefault()), keyboard.Tap));
            Check(!program.HasExited, "It ended by itself.");
            // At the first click, the close button asks the player. At the second it quits.
            Until(() => program.HasExited, keyboard.CloseWindow);
            // Without a time limit, this also waits until standard error has been read to its end,
            // so the log in a complaint is complete.
            program.WaitForExit();
            Check(program.ExitCode == 0 && home.GetFiles("errors.log") is [], $"It had errors, and the exit code {program.ExitCode}.");
        }
        finally
        {
            program.Kill();
        }

        // Evaluated anew at each call, since the log keeps growing. Cutting off the six characters
        // of "Stage " turns "Stage kLobby" into "kLobby", the name in the enum.
        IEnumerable<StageEnum> Stages() =>
            log.Where(static line => line?.StartsWith("Stage k") == true).Select(static line => Enum.Parse<StageEnum>(line![6..]));

        void Until(Func<bool> condition, Action nudge)
        {
            // The nudge comes right after a failed check and is repeated every 0.7 seconds, so a
            // key that was tapped too early is simply tapped again.
            for (var waited = Stopwatch.StartNew(); !condition(); Thread.Sleep(700))
            {
                Check(waited.Elapsed < Patience, "It is stuck.");
                nudge();
            }
        }

        // The complaint is followed by the whole log, because the program runs in another process
        // and leaves no other trace in the test result.
        void Check(bool condition, string complaint) => Assert.True(condition, string.Join('\n', log.Prepend(complaint)));
    }
}
