using Kiv.Journeys.Driving;
using Xunit;

// Only one host can run at a time in a process.
[assembly: Xunit.v3.Parallelization(Mode = Xunit.Sdk.ParallelMode.None)]

namespace Kiv.Journeys.Tests;

public class JourneyTests
{
    /// <summary>
    /// The journeys that this process plays. ./test sets two variables for this: KIV_JOURNEYS filters the names, and KIV_SHARD says
    /// which part of them to play, from "0/4" to "3/4".
    /// </summary>
    public static TheoryData<string> Paths()
    {
        var shard = Array.ConvertAll((Environment.GetEnvironmentVariable("KIV_SHARD") ?? "0/1").Split('/'), int.Parse);
        var paths = Journey.Matching(Environment.GetEnvironmentVariable("KIV_JOURNEYS")).Select(journey => journey.Path).Order(StringComparer.Ordinal);
        return [.. paths.Where((_, index) => index % shard[1] == shard[0])];
    }

    [Theory(SkipTestWithoutData = true), MemberData(nameof(Paths))]
    public void Plays(string path)
    {
        var outOfReach = new SortedSet<string>();
        Journey.All.Single(journey => journey.Path == path).Play(new DriverOptions { OnOutOfReach = flaw => outOfReach.Add(flaw) });
        Assert.True(outOfReach.Count == 0, string.Join('\n', outOfReach));
        // After a full run, ./test compares these lists with the table of slots.
        if (Environment.GetEnvironmentVariable("KIV_OPENED") is { } file)
            File.WriteAllLines(file, [.. Driver.EverOpened.Select(slot => $"{slot}"), .. Driver.EverReached.Select(slot => $"{slot} reached")]);
    }
}
