/*
 * Checks when game modes count as open, which mode follows, and when the derived times are
 * rebuilt. Tests set the server time, hand User a schedule and query it; the queries themselves
 * refresh outdated data, so the time has to be set before each one. The last theory applies a
 * daily time window to skills lent by an event. Hours are counted from midnight of a fixed day,
 * and values past 24 fall on the next.
 */
using Kiv.Client.Models;
using Kiv.Common;
using Kiv.Protocol;
using Xunit;
using static Kiv.Client.Models.EGameModeOpenState;

namespace Kiv.Client.Tests.Models;

public sealed class ScheduleTests : ModelTest
{
    /// <summary>
    /// The theory below passes modes as numbers; by their windows, 2001 is Pairs, 2002 is Threes
    /// and 2101 is Survival.
    /// </summary>
    private const GameMode Pairs = GameMode.GM_21_STANDARD_2V2, Threes = GameMode.GM_21_STANDARD_3V3, Survival = GameMode.GM_21_INDIV_SURVIVAL_16;

    /// <summary>
    /// Publish gives Pairs 10-12, 12-14 and 18-20, Survival 12-14 and Threes 14-16. At 13 Pairs is
    /// open from 10 to 14, because touching windows are joined. At 15 it opens at 18, but the next
    /// change is at 16, when the Threes window ends. A mode with no window left today gets the
    /// current time as both opening and closing.
    /// </summary>
    [Theory]
    [InlineData(13, 2001, kOpen, 10, 14, 14)]
    [InlineData(13, 2002, kOpenLater, 14, 16, 14)]
    [InlineData(11, 2101, kOpenLater, 12, 14, 12)]
    [InlineData(15, 2101, kOpenTomorrow, 15, 15, 16)]
    [InlineData(15, 2001, kOpenLater, 18, 20, 16)]
    [InlineData(9, 2001, kOpenLater, 10, 14, 10)]
    [InlineData(17, 2001, kOpenLater, 18, 20, 18)]
    [InlineData(17, 2002, kClosed, 17, 17, 18)]
    public void A_mode_is_open_through_the_windows_that_follow_each_other(int hour, int mode, EGameModeOpenState state, int open, int close, int nextChange)
    {
        Publish(hour);
        Assert.Equal(state, User.GetGameModeOpenState((GameMode)mode, out var message));
        Assert.NotEmpty(message);
        Assert.Equal((At(open), At(close)), User.GetGameModeOpenTimes((GameMode)mode));
        Assert.Equal(At(nextChange), User.CustomData.GameModeExpireTime.Value);
    }

    [Fact]
    public void Groups_name_their_mode_now_and_the_next_one_today_or_tomorrow()
    {
        Publish(13);
        Assert.Equal([Pairs, Survival], User.CustomData.CurrentGameModeGroups.Value.Values);
        // Threes follows Pairs within the same group today. Survival has no later window today, so
        // its next mode comes from tomorrow's list.
        Assert.Equal([Threes, Survival], User.CustomData.NextGameModeGroup.Value.Values);
    }

    [Fact]
    public void The_mode_that_follows_the_free_for_all_is_named_although_that_stays_listed()
    {
        // Alone is listed again from 14 beside Team, so the search must pass over it and stop at
        // Team, before Dumplings at 16.
        const GameMode Team = GameMode.GM_SCORING_TEAM, Alone = GameMode.GM_SCORING_INDIV, Dumplings = GameMode.GM_21_TEAM_MOVE_DUMPLING_3V3;
        ServerTime.SetCurrentUtcServerTime(At(13));
        User.SetMatchSchedule(new SCMatchSchedule
        {
            expire_ts = At(24).ToTimestamp(), schedules = { Window(12, Alone), Window(14, Team, Alone), Window(16, Dumplings) },
        });
        Assert.Equal(Team, User.CustomData.NextGameModeGroup.Value[GameMode.GM_21_CASUAL_MODE]);
    }

    [Fact]
    public void The_free_for_all_stays_listed_after_its_turn_but_says_when_that_ends()
    {
        ServerTime.SetCurrentUtcServerTime(At(13));
        User.SetMatchSchedule(new SCMatchSchedule
        {
            expire_ts = At(24).ToTimestamp(),
            schedules = { Window(12, GameMode.GM_SCORING_INDIV, Survival), Window(14, Pairs, GameMode.GM_SCORING_INDIV) },
        });
        User.GetGameModeOpenState(Survival, out var untilTwo);
        Assert.Equal(kOpen, User.GetGameModeOpenState(GameMode.GM_SCORING_INDIV, out var message));
        // Survival closes at 14. Equal messages show that the free-for-all also announces 14,
        // although its second window runs until 16.
        Assert.Equal(untilTwo, message);
        ServerTime.SetCurrentUtcServerTime(At(14.5));
        Assert.Equal(kOpen, User.GetGameModeOpenState(GameMode.GM_SCORING_INDIV, out _));
    }

    [Fact]
    public void Queries_rebuild_once_at_each_boundary_and_once_after_the_end()
    {
        Publish(9);
        var rebuilds = Listen(User.CustomData.GameModeToDatetimes);
        // Opening at 10 costs one rebuild, seen at 10.5 and not repeated at 11. The jump to 25
        // passes several boundaries and the end at 24, and still costs one.
        foreach (var (hour, isOpen, count) in new[] { (9.5, false, 0), (10.5, true, 1), (11, true, 1), (25, false, 2), (26, false, 2) })
        {
            ServerTime.SetCurrentUtcServerTime(At(hour));
            // The tuple is evaluated from left to right, so the query runs before the rebuilds it
            // causes are counted.
            Assert.Equal((isOpen, count), (User.GetGameModeOpenState(Pairs, out _) == kOpen, rebuilds.Count));
        }
    }

    /// <summary>
    /// The start is included and the end is not. With 22 to 2 the window wraps, so 23.5 and 1 are
    /// inside and 2 is outside. Equal bounds of 0 mean the whole day, and an end of 0 after a start
    /// of 20 means midnight.
    /// </summary>
    [Theory]
    [InlineData(22, 2, 23.5, true)]
    [InlineData(22, 2, 1, true)]
    [InlineData(22, 2, 2, false)]
    [InlineData(0, 0, 5, true)]
    [InlineData(20, 0, 23.9, true)]
    [InlineData(20, 0, 0, false)]
    [InlineData(8, 9, 9, false)]
    public void The_daily_window_of_an_event_may_pass_midnight(uint from, uint to, double hour, bool runs)
    {
        // The end date is as late as the type allows, so the daily window alone decides. Its
        // bounds are seconds since midnight.
        var rotation = new PbTimedEventData { end_ts = uint.MaxValue, begin_sec = from * 3600, end_sec = to * 3600, super_skills = { Skill } };
        User.CustomData.RotationSkillData.Value.List = [rotation];
        ServerTime.SetCurrentUtcServerTime(At(hour));
        Assert.Equal(new InventoryData.StSkillLevel(runs ? 1 : 0, runs), Inventory.GetShownSkillLevel(Skill));
    }

    /// <summary>
    /// At(30), for example, is six in the morning of the next day.
    /// </summary>
    private static DateTime At(double hour) => Noon.AddHours(hour - 12);

    private static void Publish(int hour)
    {
        ServerTime.SetCurrentUtcServerTime(At(hour));
        User.SetMatchSchedule(new SCMatchSchedule
        {
            expire_ts = At(24).ToTimestamp(),
            schedules = { Window(10, Pairs), Window(12, Pairs, Survival), Window(14, Threes), Window(18, Pairs) },
            tomorrows = { new() { mode = Survival, has_tomorrow_schedule = true, start_ts = At(30).ToTimestamp() } },
        });
    }

    /// <summary>
    /// Windows last two hours, so those starting at 10 and 12 touch.
    /// </summary>
    private static SCMatchSchedule.ScheduleInfo Window(int hour, params GameMode[] modes)
    {
        var window = new SCMatchSchedule.ScheduleInfo { start_ts = At(hour).ToTimestamp(), end_ts = At(hour + 2).ToTimestamp() };
        window.modes.AddRange(modes);
        return window;
    }
}
