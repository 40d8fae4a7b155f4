/*
 * Checks the rules that GameCore keeps around a tick: its clock, its end, delayed actions, orders
 * to the view, the order of systems, and the naming and finding of objects. Each test draws a
 * small board with TestMatch.On, where letters are players, then drives time with Run or
 * Core.Update and reads the core's state. In "A.B", A stands at (0, 0), B at (2, 0), and the cell
 * (1, 0) between them is free for items.
 */
using Kiv.Common;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Simulation.World;
using Kiv.Tables.Skills;
using Xunit;

namespace Kiv.Simulation.Tests.World;

public class GameCoreTests
{
    private const int Skyfall = 1001011;

    [Fact]
    public void The_clock_of_a_tick_shows_the_end_of_the_tick_before()
    {
        var match = TestMatch.On("A.B");
        List<float> times = [];
        // The handler runs inside Update and sees the time without the step just passed in. The
        // steps 0.5, 0.25 and 0.25 therefore give 0, 0.5 and 0.75.
        match.Core.OnCoreUpdate += _ => times.Add(match.Core.CurrentTime);

        match.Core.Update(0.5f);
        match.Core.Update(0.25f);
        match.Core.Update(0.25f);

        Assert.Equal([0, 0.5f, 0.75f], times);
        // After a full second of steps the timestamp is still at 750 ms, because the last step
        // only counts from the next tick on.
        Assert.Equal(750u, match.Core.CurrentTimestamp);
    }

    [Fact]
    public void After_the_end_one_more_tick_runs()
    {
        var match = TestMatch.On("A.B");
        int ticks = 0;
        match.Core.OnCoreUpdate += _ => ticks++;
        match.Run(0.1f).Core.Finish();
        // Taken after Finish, so that only later ticks are counted. Run(1) asks for a whole
        // second, but just one tick gets through, and it completes the end of the match.
        int before = ticks;

        match.Run(1);

        Assert.Equal(before + 1, ticks);
        Assert.True(match.Core.DoneFinishing);
        Assert.Throws<InvalidOperationException>(() => match.Core.Start(0));
    }

    [Fact]
    public void Throttled_actions_run_once_with_the_last_action_and_the_longest_delay()
    {
        var match = TestMatch.On("A.B");
        List<string> ran = [];
        match.Core.PushLazyThrottledEvent(GameCore.ELazyEventType.kLostControl, () => ran.Add("first"), 0.5f);
        // Same event type, so this replaces the action but can't shorten the wait. Nothing has run
        // at 0.4 s, although 0.1 s was asked for here, and at 0.8 s only "second" has run.
        match.Core.PushLazyThrottledEvent(GameCore.ELazyEventType.kLostControl, () => ran.Add("second"), 0.1f);

        match.Run(0.4f);
        Assert.Empty(ran);
        match.Run(0.4f);
        Assert.Equal(["second"], ran);
    }

    [Fact]
    public void Orders_to_the_view_wait_until_it_listens()
    {
        var match = TestMatch.On("A.B");
        // Nobody listens yet, so the task is kept in InitViewTasks. The next one goes to the
        // handler alone: subscribing doesn't replay the first, and the second isn't stored as
        // well.
        match.Core.PushViewTask(new PlayerViewKickAnimTask(1));
        List<ViewTask> heard = [];
        match.Core.OnPushViewTask += heard.Add;
        match.Core.PushViewTask(new PlayerViewThrowAnimTask(1));

        Assert.IsType<PlayerViewKickAnimTask>(Assert.Single(match.Core.InitViewTasks));
        Assert.IsType<PlayerViewThrowAnimTask>(Assert.Single(heard));
    }

    [Fact]
    public void The_effect_of_a_cast_is_ended_when_asked_for()
    {
        var match = TestMatch.On("A.B").Run(0.1f);
        List<ViewTask> heard = [];
        match.Core.OnPushViewTask += heard.Add;

        // The delay is 0.5 s: nothing may be heard after 0.4 s, and exactly one stop order after
        // 0.6 s.
        match.Core.RemoveInstiatedParticles(match['A'], Skyfall, 0.5f);
        match.Run(0.4f);
        Assert.Empty(heard);
        match.Run(0.2f);
        Assert.Equal([new StopViewParticleTask(match['A'].UID, SkillTable.GetTableRow(Skyfall)!.PlayerParticleType)], heard);
    }

    [Fact]
    public void Systems_run_in_their_order()
    {
        var match = TestMatch.On("A.B");
        var names = match.Core.Systems.Select(system => system.GetType().Name).ToList();

        // Sorting the names by their place in the list must change nothing. The list may hold
        // systems that this match lacks, as only those present are compared.
        Assert.Equal(names.Order(Comparer<string>.Create((a, b) => RunOrder(a) - RunOrder(b))), names);
        // IndexOf gives -1 for a name that isn't listed. Such a system would pass the check above
        // if it ran first, so it is ruled out here. A new system has to be added to the list.
        Assert.DoesNotContain(names, name => RunOrder(name) < 0);

        static int RunOrder(string name) => Array.IndexOf(
        [
            "InputProcessorSystem", "AISystem", "MagneticFieldSystem", "WarpLogicSystem",
            "CaptureTheFlagProcessorSystem", "CaptureTheFlagJudgementSystem", "TouchLogicSystem", "ObtainItemSystem",
            "RequestTakeItemSystem", "ThrowBubbleSystem", "KickBubbleSystem", "SkillLogicSystem", "SkillResultSystem",
            "PassiveSkillSystem", "ActivateEffectOfSkillSystem", "PlaceBubbleSystem", "PlaceBubbleLogicSystem",
            "SingleGamePlacedBubbleSystem", "SpitBubbleSystem", "SpittedBubbleSystem", "ThrownBubbleStateSystem",
            "KickedBubbleStateSystem", "ExplodeSystem", "BurstSystem", "SingleModeInBurstSystem", "WorldUpdateSystem",
            "ItemTakenSystem", "BurstReservationsUpdateSystem",
        ], name);
    }

    [Fact]
    public void Local_names_count_down_and_skip_those_in_use()
    {
        var match = TestMatch.On("A.B");
        uint next = match.Core.UIDCounter - 1;
        // Occupies the name two below next. The calls then give next - 1 and next - 3, stepping
        // over next - 2. The sums may wrap around the range of uint, hence unchecked.
        var item = ItemObject.Create(match.Core, 1, unchecked(next - 2 + UIDBase.Item));
        match.Core.AddObjectIntoTile(match.Core.TileAt(new StCellCoord(1, 0)), item);

        Assert.Equal(unchecked(next - 1 + UIDBase.Item), match.Core.NewItemUID());
        Assert.Equal(unchecked(next - 3 + UIDBase.Item), match.Core.NewItemUID());
    }

    [Fact]
    public void A_player_takes_the_whole_pile_but_only_one_flag()
    {
        var match = TestMatch.On("A.B");
        foreach (int itemID in (int[])[ItemObject.FlagItemID, ItemObject.PearlItemID, ItemObject.BigPearlItemID, ItemObject.FlagItemID])
            match.Core.AddObjectIntoTile(match.Core.TileAt(new StCellCoord(1, 0)), ItemObject.Create(match.Core, itemID, match.Core.NewItemUID()));

        // A walks onto the pile at (1, 0). Both pearls and one flag are taken, and the other flag
        // stays because A already carries one.
        match.Hold('A', EDirectionType.kRight).Run(0.3f).Release('A').Run(0.3f);

        Assert.True(match['A'].HasFlag);
        Assert.Equal([ItemObject.FlagItemID], match.Core.GetTileObjects<ItemObject>().Select(static item => item.ItemID));
    }

    [Fact]
    public void Rings_round_a_cell_start_at_the_upper_right()
    {
        // The last line of the drawing is row 0, so A is at (0, 0), in the corner. Of the nine
        // cells within distance 1, only four are on the board. The centre comes first, and the
        // cells outside are left out without a gap.
        var core = TestMatch.On("""
            ...
            A.B
            """).Core;
        Assert.Equal(
            [new StCellCoord(0, 0), new(1, 1), new(0, 1), new(1, 0)],
            core.TilesAround(new StCellCoord(0, 0), 1).Select(tile => tile.Coordinate));
    }
}
