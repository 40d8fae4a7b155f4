/*
 * Notes a fixed series of run ends through SavedRuns.NoteEnd and compares the answers; the order
 * of the runs matters, because an answer depends on those noted before.
 */
using Kiv.Client.MonsterMode;
using Kiv.Common;
using Xunit;

namespace Kiv.Client.Tests.MonsterMode;

[Collection("Host")]
public sealed class SavedRunTests
{
    [Fact]
    public void Only_the_best_run_so_far_is_a_record()
    {
        using var host = new ClientHost();
        SodiumStreamEncryption.DeviceId = "0123456789abcdef";
        (int Chapter, int Rooms, bool IsRecord)[] runs =
            [(1, 0, false), (1, 8, true), (1, 3, false), (1, 5, false), (1, 8, false), (1, 10, true), (2, 0, false), (2, 1, true), (1, 10, false)];
        foreach (var run in runs)
            Assert.Equal(run, run with { IsRecord = SavedRuns.NoteEnd("Ann", run.Chapter, run.Rooms) });
        // Ann's runs do not count against another name.
        Assert.True(SavedRuns.NoteEnd("Ben", 1, 1));
    }
}
