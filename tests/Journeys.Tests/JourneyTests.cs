using Kiv.Journeys.Driving;
using Xunit;

// One host runs at a time in a process.
[assembly: Xunit.v3.Parallelization(Mode = Xunit.Sdk.ParallelMode.None)]

namespace Kiv.Journeys.Tests;

public class JourneyTests
{
    /// <summary>./test hands its filter over in KIV_JOURNEYS.</summary>
    public static TheoryData<string> Paths => [.. Journey.Matching(Environment.GetEnvironmentVariable("KIV_JOURNEYS")).Select(journey => journey.Path)];

    [Theory(SkipTestWithoutData = true), MemberData(nameof(Paths))]
    public void Plays(string path) => Journey.All.Single(journey => journey.Path == path).Play(new DriverOptions());
}
