using Kiv.Common;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Match;
using Xunit;

namespace Kiv.Simulation.Tests.Matches;

/// <summary>
/// Short matches. Each one tests something that players know about themselves. The ticks follow from the rules: tick n shows the time (n -
/// 1) / 60 s, a new state begins one tick after its cause, and an effect ends in the first tick after its time. The speed is 3.5 cells a
/// second, and players touch at a distance of 0.6 cells.
/// </summary>
public class PlayerStoryTests
{
    [Theory]
    // The water traps B after 0.5 s. B gets out alone 5 s later, and is safe for another 1 s.
    [InlineData("A..B", "", 400, "1 B water 0.5",
        "32 B trapped\n333 B gets out\n395 B free")]
    // A begins to walk in tick 41 and has 2.4 cells to go.
    [InlineData("A..B", "AB", 180, "1 B water 0.5\n40 A right",
        "32 B trapped\n83 B gets out\n145 B free")]
    [InlineData("A..B", "", 180, "1 B water 0.5\n40 A right",
        "32 B trapped\n83 B popped")]
    // A friend and a rival arrive in the same tick. Only the one who joined the match first counts.
    [InlineData("A..B..C", "AB", 100, "1 B water 0.5\n40 A right\n40 C left",
        "32 B trapped\n83 B gets out")]
    [InlineData("A..B..C", "BC", 100, "1 B water 0.5\n40 A right\n40 C left",
        "32 B trapped\n83 B popped")]
    // B comes back at 3.3 s and is safe for 2 s. So the water at 4.6 s does nothing, but the water at 5.48 s traps B.
    [InlineData("A..B", "", 420, "1 B water 0.5\n40 A right\n90 A left\n200 B respawn\n201 B water 1.3\n300 B water 0.51",
        "32 B trapped\n83 B popped\n200 B back\n201 B free\n331 B trapped")]
    public void Players_are_trapped_freed_and_popped(string board, string teams, int ticks, string script, string expected) =>
        Assert.Equal(expected, Story.Play(TestMatch.On(board, teams), script, ticks));

    [Theory]
    // In 30 steps A walks from 0.55 to a quarter of a cell before the middle of the swirl. A stays in the swirl for half a
    // second, and then goes through three more states.
    [InlineData("A......", "32 A sinks\n63 A gone\n65 A arrives\n67 A free", 6.5f)]
    // Something stands at the swirl's exit. Nobody can come out there, so a player who stands still tries again.
    [InlineData("A.....+", "32 A sinks\n63 A gone\n65 A free\n67 A sinks", 2.3f)]
    public void A_swirl_carries_players_to_its_other_end(string board, string expected, float endX)
    {
        var match = WithSwirls(board);
        Assert.Equal(expected, Story.Play(match, "1 A right\n33 A stop", 66 + 1));
        Assert.Equal(endX, match['A'].Position.X, 0.01f);
    }

    [Fact]
    public void A_player_waiting_on_a_closed_swirl_goes_when_it_opens_but_can_walk_off()
    {
        var waiting = WithSwirls("A.....+");
        Story.Play(waiting, "1 A right\n33 A stop", 100);
        waiting.Core.Events.SendEvent(new DestroyedObjectsEventData([new(waiting.Core.GetTileObjects<TileObject>().Single().UID, 0, [1], 0)], 0));
        Assert.Equal(6, waiting.Run(2)['A'].TargetCoord.X);

        var steering = WithSwirls("A.....+");
        Story.Play(steering, "1 A right", 100);
        Assert.Equal(4, steering['A'].TargetCoord.X);
    }

    [Fact]
    public void A_needle_in_the_tick_of_the_pop_comes_too_late()
    {
        var match = TestMatch.On("A..B");
        match.Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(match['B']);
        Assert.True(match.Core.TryPop(match['B']));
        match.Core.Events.SendEventAndBroadCast(new PlayerEscapeEventData(match['B']));
        Assert.IsType<Player.PlayerDeadState>(match.Run(1)['B'].State);
    }

    [Fact]
    public void A_rescue_makes_fast_for_two_seconds()
    {
        var match = TestMatch.On("A..B", "AB");
        Story.Play(match, "1 B water 0.5\n40 A right", 83);
        Assert.Equal(2, match['A'].SpeedLevel);
        match.Run(2.1f);
        Assert.Equal(1, match['A'].SpeedLevel);
    }

    [Fact]
    public void Water_costs_a_rider_only_the_ride()
    {
        var match = TestMatch.On("A..");
        match['A'].SetVehicle(new FixedSpeedVehicle { FixedSpeedLevel = 2, CanTakeItem = true });
        // In these matches, getting on and falling off take no time. Each state lasts only until the next tick.
        Assert.Equal("2 A mounts\n4 A free\n32 A thrown off\n34 A free", Story.Play(match, "1 A water 0.5", 60));
        Assert.Same(Vehicle.Empty, match['A'].Riding);
    }

    [Fact]
    public void A_player_popped_on_a_ride_comes_back_on_foot()
    {
        var match = TestMatch.On("A..");
        match['A'].SetVehicle(new FixedSpeedVehicle { FixedSpeedLevel = 2 });
        match.Run(0.2f);
        Assert.IsType<FixedSpeedVehicle>(match['A'].Riding);
        Assert.True(match.Core.TryPop(match['A']));
        Assert.Same(Vehicle.Empty, match['A'].Riding);
        Assert.IsType<Player.PlayerDeadState>(match.Run(1)['A'].State);
    }

    [Fact]
    public void A_player_popped_before_mounting_comes_back_on_foot()
    {
        var match = TestMatch.On("A..");
        match['A'].SetVehicle(new FixedSpeedVehicle { FixedSpeedLevel = 2 });
        Assert.True(match.Core.TryPop(match['A']));
        match.Run(1).Core.RespawnPlayer(match['A']);
        Assert.Same(Vehicle.Empty, match.Run(1)['A'].Riding);
    }

    [Fact]
    public void Items_make_stronger_until_the_characters_limit()
    {
        var match = TestMatch.On("A.....");
        var items = new[] { 3009, 3010, 3010, 3011, 3011, 3021 };
        foreach (var item in items)
        {
            match.Core.InjectItem(item, TestMatch.Cell(0, 0));
            match.Run(0.1f);
        }
        var player = match['A'];
        Assert.Equal((2, 3, 2, true), (player.BubbleLevel, player.Power, player.SpeedLevel, player.CanKick));
        Assert.False(match.Core.TileAt(player.TargetCoord)!.HasObject);
    }

    [Fact]
    public void A_flag_brought_home_counts_and_a_trapped_carrier_loses_it()
    {
        var match = TestMatch.On("A..B");
        match.Core.SetGameModeType(EGameModeType.kCaptureTheFlag);
        var home = new CaptureTheFlag.BaseInfo(match['A'].Team, TestMatch.Cell(2, 0));
        match.Core.TileAt(home.Coordinate)!.FlagBase = home;

        match.Core.InjectItem(ItemObject.FlagItemID, TestMatch.Cell(0, 0));
        match.Run(0.1f);
        Assert.True(match['A'].HasFlag);
        match.Hold('A', EDirectionType.kRight).Run(0.6f).Release('A').Run(0.1f);
        Assert.Equal((1, false), (home.FlagCount, match['A'].HasFlag));

        match['B'].SetFlag(true);
        Story.Play(match, "1 B water 0", 5);
        Assert.False(match['B'].HasFlag);
    }

    /// <summary>A menu locks the input, so the match forgets which key was held.</summary>
    [Fact]
    public void A_player_who_opens_a_menu_on_a_swirl_stays_at_its_exit()
    {
        var match = WithSwirls("A........").Hold('A', EDirectionType.kRight);
        while (match['A'].State is not Player.PlayerWarpReadyState)
            match.Run(0.1f);
        match.Core.Events.SendEvent(new LockAllInputEventData(match['A'].UID));
        Assert.Equal(TestMatch.Cell(6, 0), match.Run(3)['A'].TargetCoord);
    }

    private static TestMatch WithSwirls(string board)
    {
        var match = TestMatch.On(board);
        match.Core.WarpGroups[0] = [TestMatch.Cell(2, 0), TestMatch.Cell(6, 0)];
        foreach (var cell in match.Core.WarpGroups[0])
            match.Core.TileAt(cell)!.WarpGroup = 0;
        match['A'].Position = new(0.55f, 0.5f);
        return match;
    }
}
