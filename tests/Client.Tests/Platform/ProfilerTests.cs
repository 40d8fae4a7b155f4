/*
 * Checks how the profiler manager passes calls on, how long times are decorated and how much of a
 * move is too far. The manager is given NotingProfiler as a type, and its overrides write a line
 * for each call into the static list Notes. One comparison of that list therefore proves which
 * calls arrived, with which values and in which order.
 */
using Kiv.Client.Developer;
using Kiv.Client.Match;
using Kiv.Client.Stages;
using Xunit;

namespace Kiv.Client.Tests.Platform;

public sealed class ProfilerTests
{
    /// <summary>
    /// Static because AddProfiler takes a type, which leaves the test no object to ask. It outlives
    /// a test, so it is cleared before use.
    /// </summary>
    private static readonly List<string> Notes = [];

    [Fact]
    public void Registered_profilers_get_the_quality_and_every_notification()
    {
        Notes.Clear();
        var manager = new ApplicationProfilerManager { ApplicationQuality = EApplicationQuality.kBetter };
        // Notifications need Initialize first, and a type that is no ApplicationProfiler is turned
        // away.
        Assert.Throws<InvalidOperationException>(() => manager.NotifyRegion("early"));
        Assert.Throws<ArgumentException>(() => manager.AddProfiler(typeof(ApplicationProfilerManager)));
        manager.AddProfiler(typeof(NotingProfiler));
        // The same type a second time adds nothing, which is why "initialize" is noted once.
        manager.AddProfiler(typeof(NotingProfiler));
        manager.Initialize();
        // No tag is open yet, so this isn't passed on. Later "b" begins while "a" is open, and the
        // manager ends "a" by itself, hence the single "end" between them.
        manager.EndTag();
        manager.BeginTag("a");
        manager.BeginTag("b");
        manager.NotifySceneLoadingStarted(StageEnum.kGamePlay);
        Assert.Equal(["initialize", "kBetter", "begin a", "end", "begin b", "load game_play"], Notes);
    }

    /// <summary>
    /// The cases sit on the edges: 500 is still plain red, and bold starts above it.
    /// </summary>
    [Theory]
    [InlineData(10, "10")]
    [InlineData(50, "<color=orange>50</color>")]
    [InlineData(500, "<color=red>500</color>")]
    [InlineData(501, "<color=red><b>501</b></color>")]
    public void Long_times_stand_out(long ms, string text) => Assert.Equal(text, ProfilingUtil.FormatDecoratedMs(ms));

    /// <summary>
    /// At speed 5, 0.2 seconds allow a distance of 1. A move of 1.5 exceeds that by 0.4999 and not
    /// 0.5, a difference ten times the tolerance, so a small slack is part of the rule. In no time
    /// at all the whole 1.5 exceeds.
    /// </summary>
    [Theory]
    [InlineData(1, 5, 0.2, 0)]
    [InlineData(1.5, 5, 0.2, 0.4999)]
    [InlineData(1.5, 5, 0, 1.5)]
    public void Only_the_part_of_a_move_that_nobody_can_walk_exceeds(float distance, float speed, float seconds, float excess) =>
        Assert.Equal(excess, LocalPlayerMoveValidator.getExceedDistance(distance, speed, seconds), tolerance: 0.00001f);

    private sealed class NotingProfiler : ApplicationProfiler
    {
        public override EApplicationQuality ApplicationQuality
        {
            set => Notes.Add($"{value}");
        }

        public override void Initialize() => Notes.Add("initialize");

        public override void BeginTag(string tag) => Notes.Add($"begin {tag}");

        public override void EndTag() => Notes.Add("end");

        public override void NotifySceneLoadingStarted(string sceneName) => Notes.Add($"load {sceneName}");

        public override void NotifySceneLoadingComplete() { }

        public override void NotifySceneLeavingStarted(string sceneName) { }

        public override void NotifySceneLeavingComplete() { }

        public override void NotifyRegion(string regionName) { }
    }
}
