/*
 * Plays the monkey for a range of seeds and sums up the outcomes for the report. Without KIV_SEED,
 * Run acts as the parent: PlayAll starts this program again for each seed, and each child writes
 * its Outcome as JSON to the file named in its environment. With KIV_SEED alone, a single watched
 * run is played in this process, which replays a seed from the list of faults.
 */
using System.Collections.Concurrent;
using System.Diagnostics;
using System.Text.Json;
using Kiv.Client.Ui;

namespace Kiv.Bench.Monkey;

/// <summary>Runs a <see cref="Monkey"/> for each seed, in its own process. So a seed behaves the same when it is run again alone.</summary>
internal static class MonkeyBench
{
    private const int Seeds = 25, Processes = 3;
    private const string OneSeed = "KIV_SEED", OutcomeFile = "KIV_OUTCOME";

    [Bench("monkey")]
    private static void Run(Report report)
    {
        // A child gets both variables, so it takes the second branch and never starts children
        // itself.
        if (Setting(OneSeed) is not { } seed)
            Tell(report, PlayAll(Setting("KIV_FIRST_SEED") ?? 1, Setting("KIV_SEEDS") ?? Seeds));
        else if (Environment.GetEnvironmentVariable(OutcomeFile) is { } file)
            File.WriteAllText(file, JsonSerializer.Serialize(Monkey.Play(seed, isWatched: false)));
        else
            Tell(report, [Monkey.Play(seed, isWatched: true)]);
    }

    /// <summary>
    /// Returns null for a variable that is unset or not a number, so the callers' defaults apply.
    /// </summary>
    private static int? Setting(string name) => int.TryParse(Environment.GetEnvironmentVariable(name), out var value) ? value : null;

    /// <summary>
    /// NoBuffering hands out one seed at a time. With chunks, some seeds could wait behind a slow
    /// run while another process is idle. The outcomes come in any order, which is fine as Tell
    /// only sums and merges them.
    /// </summary>
    private static List<Outcome> PlayAll(int first, int count) =>
    [
        .. Partitioner.Create(Enumerable.Range(first, count), EnumerablePartitionerOptions.NoBuffering)
            .AsParallel().WithDegreeOfParallelism(Processes).Select(PlayApart),
    ];

    private static Outcome PlayApart(int seed)
    {
        var file = Path.GetTempFileName();
        using var process = Process.Start(new ProcessStartInfo(Environment.ProcessPath!, [typeof(MonkeyBench).Assembly.Location, "monkey"])
        {
            Environment = { [OneSeed] = $"{seed}", [OutcomeFile] = file },
            RedirectStandardError = true,
        })!;
        // Must come before WaitForExit: a child blocks when the pipe is full, and would never exit
        // if nobody read it.
        var log = process.StandardError.ReadToEnd();
        process.WaitForExit();
        // After a crash the file may be empty or incomplete, so it isn't read. The end of the log
        // becomes a fault instead, and the seed still counts in the report.
        var outcome = process.ExitCode == 0 ? JsonSerializer.Deserialize<Outcome>(File.ReadAllText(file))!
            : new Outcome(0, [], [new Fault(FaultKind.Error, seed, 0, $"The process died: {log[Math.Max(0, log.Length - 3000)..]}", [])]);
        File.Delete(file);
        Console.Error.WriteLine($"Seed {seed}: {outcome.Presses} presses, {outcome.Screens.Length} screens, {outcome.Faults.Count} faults");
        outcome.Faults.ForEach(Console.Error.WriteLine);
        return outcome;
    }

    private static void Tell(Report report, List<Outcome> outcomes)
    {
        var screens = outcomes.SelectMany(outcome => outcome.Screens).ToHashSet();
        int Count(FaultKind kind) => outcomes.Sum(outcome => outcome.Faults.Count(fault => fault.Kind == kind));
        // Left out for a single run, which can't be expected to see all screens.
        if (outcomes.Count > 1)
            Console.Error.WriteLine($"Never seen: {string.Join(' ', Enum.GetValues<UISlotType>().Except(screens))}");
        report.Add("monkey.presses", outcomes.Sum(outcome => outcome.Presses), "presses");
        report.Add("monkey.screens", screens.Count, "screens");
        report.Add("monkey.errors", Count(FaultKind.Error), "errors");
        report.Add("monkey.dead_ends", Count(FaultKind.DeadEnd), "dead ends");
        report.Add("monkey.wrong_balances", Count(FaultKind.WrongBalance), "balances");
        report.Add("monkey.untold_outcomes", Count(FaultKind.UntoldOutcome), "outcomes");
    }
}
