/*
 * Checks which requests a match's judge grants and which it refuses. Each case is a chain of calls
 * on a fresh test instance: helpers that set up the board or let time pass return the instance
 * itself, and the last call returns the verdict. The constructor builds a match between two remote
 * players and runs it for 30 seconds, so requests meet a match in progress. Steps on the way go
 * through Must, which fails the test on the spot, so that the final result speaks only for the
 * last request. A few tests outside the two dictionaries look at events and at handing a player to
 * the computer.
 */
using System.Numerics;
using System.Text.Json;
using System.Text.Json.Nodes;
using Kiv.Common;
using Kiv.Protocol;
using Kiv.Simulation.Board;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Events;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
using Xunit;

namespace Kiv.Simulation.Tests.Referee;

/// <summary>Tests how the judge answers requests from other machines. A and B are rivals, in the slots 2 and 5.</summary>
public sealed class RequestJudgeTests : IDisposable
{
    /// <summary>
    /// Also the UID under which the player is found, as the indexer passes the slot to
    /// GetPlayerByUID.
    /// </summary>
    private const uint A = 2;
    private const uint B = 5;
    private const int Shield = 2003011;
    /// <summary>
    /// A charged skill: a cast is granted only after PrepareSkill and some time, and refused
    /// without them. The cheats use Bombing + 1 as its follow-up.
    /// </summary>
    private const int Bombing = 1004011;
    private const int Passive = 3001011;
    private const float Tick = TestMatch.Tick;

    /// <summary>
    /// Cells count from the left and from the last line up. So A stands at (1, 1) and B at (8, 1),
    /// the wall is at (1, 2), right above A, and the crate is at (2, 1), to the right of A. Many
    /// cases rely on these cells, so a change here changes what they test.
    /// </summary>
    private const string Board = """
        .........
        .#.......
        .A=.....B
        .........
        """;

    /// <summary>Requests that the judge must refuse. Each function returns whether its last request was granted.</summary>
    private static readonly Dictionary<string, Func<RequestJudgeTests, bool>> Cheats = new()
    {
        ["a bubble without stock"] = t => t.Must(t.Place(1, 1)).Wait(Tick).Place(0, 1),
        ["two bubbles in one tick with a stock of one"] = t => t.Must(t.Place(1, 1)).Place(0, 1),
        ["a bubble on a rival's of the same tick"] = t => t.Put(B, 1, 1).Must(t.Judge.PlaceBubble(B, new(1, 1), 1)).Place(1, 1),
        ["a bubble from a popped player"] = t => t.Force<Player.PlayerDeadState>(A).Place(1, 1),
        ["a bubble from a trapped player"] = t => t.Force<Player.PlayerInBalloonState>(A).Place(1, 1),
        ["a bubble from afar"] = t => t.Place(4, 1),
        ["a bubble in a wall"] = t => t.Place(1, 2),
        ["a bubble off the board"] = t => t.Put(A, 0, 0).Place(-1, 0),
        ["a bubble from an empty slot"] = t => t.Judge.PlaceBubble(0, new(1, 1), 1),
        ["a cast on cooldown"] = t => t.Must(t.Cast(Shield)).Wait(5).Cast(Shield),
        ["two casts in one tick"] = t => t.Must(t.Cast(Shield)).Cast(Shield),
        ["a cast of a skill that was not brought"] = t => t.Cast(1006011),
        ["a cast of a follow-up"] = t => t.Cast(Bombing + 1),
        ["a cast of a passive skill"] = t => t.Cast(Passive),
        ["a cast from a popped player"] = t => t.Force<Player.PlayerDeadState>(A).Cast(Shield),
        ["a charged skill that was never charged"] = t => t.Cast(Bombing),
        ["an item from afar"] = t => t.Judge.TakeItem(A, t.Lay(4, 1)),
        ["an item that is not there"] = t => t.Judge.TakeItem(A, 77),
        ["an item twice"] = t => t.Lay(1, 1) is var item && t.Must(t.Judge.TakeItem(A, item)).Judge.TakeItem(A, item),
        ["a touch from afar"] = t => t.Force<Player.PlayerInBalloonState>(B).Judge.Touch(A, B),
        ["a touch of a free player"] = t => t.Put(B, 0, 1).Judge.Touch(A, B),
        ["a touch from a trapped player"] = t => t.Put(B, 0, 1).Force<Player.PlayerInBalloonState>(A).Force<Player.PlayerInBalloonState>(B).Judge.Touch(A, B),
        ["a move into a wall"] = t => t.Move(1.5f, 2.1f),
        ["a move through a wall"] = t => t.Must(t.Move(1.5f, 1.9f)).Wait(1).Move(1.5f, 3.1f),
        ["a leap"] = t => t.Put(A, 0, 0).Move(5.5f, 0.5f),
        ["a walk at twice the speed"] = t => t.Put(A, 0, 0).Walk(speedFactor: 2),
        ["a move off the board"] = t => t.Put(A, 0, 0).Move(-0.1f, 0.5f),
        ["a move to no number"] = t => t.Move(float.NaN, 1.5f),
        ["a move of a popped player"] = t => t.Force<Player.PlayerDeadState>(A).Move(1.5f, 1.2f),
        ["a kick without shoes"] = t => t.Kick(hasShoes: false, from: 2),
        ["a kick from afar"] = t => t.Kick(hasShoes: true, from: 0),
        ["a push from afar"] = t => t.Put(A, 0, 3).Push(EDirectionType.kRight),
        ["a pull"] = t => t.Push(EDirectionType.kLeft),
        ["a throw without a glove"] = t => t.Must(t.Place(1, 1)).Wait(0.1f).Judge.ThrowBubble(A, EDirectionType.kRight),
    };

    /// <summary>Requests that the judge must grant. Each function returns whether its request was granted and took effect.</summary>
    private static readonly Dictionary<string, Func<RequestJudgeTests, bool>> FairRequests = new()
    {
        ["a bubble"] = t => t.Must(t.Place(1, 1)).Wait(Tick).Core.GetTileObjects<Bubble>().Count() == 1,
        ["a bubble after the first has burst"] = t => t.Must(t.Place(1, 1)).Put(A, 5, 3).Wait(4).Place(5, 3),
        ["a cast"] = t => t.Must(t.Cast(Shield)).Wait(0.2f)[A].HasShield,
        ["a charged cast"] = t => t.Must(t.Judge.PrepareSkill(A, Bombing)).Wait(0.5f).Cast(Bombing),
        ["a charge given up"] = t => !t.Must(t.Judge.PrepareSkill(A, Bombing)).Wait(0.2f).Must(t.Judge.CancelSkill(A, Bombing))[A].IsCharging(Bombing),
        ["an item"] = t => t[A].Power is var before && t.Must(t.Judge.TakeItem(A, t.Lay(1, 1))).Wait(0.1f)[A].Power > before,
        ["a touch"] = t => t.Put(B, 0, 1).Force<Player.PlayerInBalloonState>(B).Must(t.Judge.Touch(A, B)).Wait(0.1f)[B].State is Player.PlayerDeadState,
        ["a walk"] = t => t.Put(A, 0, 0).Walk(speedFactor: 1),
        ["a walk whose moves come in bursts"] = t => t.Put(A, 0, 0).Walk(speedFactor: 1, together: 4),
        ["a move round a corner"] = t => t.Must(t.Move(1.1f, 1.6f)).Move(0.6f, 2.1f),
        ["a kick"] = t => t.Must(t.Kick(hasShoes: true, from: 2)).Wait(0.5f).Core.GetTileObjects<Bubble>().Single().Coordinate.X > 3,
        ["a throw"] = t => (t[A].CanThrow = true) && t.Must(t.Place(1, 1)).Wait(0.1f).Must(t.Judge.ThrowBubble(A, EDirectionType.kRight)).Wait(1)
            .Core.GetTileObjects<Bubble>().Single().Coordinate.X > 2,
        ["a push"] = t => t.Must(t.Push(EDirectionType.kRight)).Wait(0.5f).Crate.Coordinate.X == 3,
        ["a push from inside a bubble"] = t => t.Force<Player.PlayerInBalloonState>(A).Push(EDirectionType.kRight),
    };

    /// <summary>
    /// Belongs to one case only, because xUnit creates a new instance of the class for each case.
    /// Dispose ends it.
    /// </summary>
    private readonly LocalMatch _match;

    /// <summary>
    /// Builds the match by hand instead of through TestMatch, because the players need fixed slots,
    /// remote control and a list of skills.
    /// </summary>
    public RequestJudgeTests()
    {
        // The map is turned into a JSON tree so that single tiles can be replaced before the match
        // reads it.
        var map = JsonSerializer.SerializeToNode(TestMatch.CreateMap(Board, out var starts))!;
        // Tiles lie row after row: with nine columns the cell (1, 1) has the index 1 * 9 + 1 = 10.
        // The new object replaces the whole tile, and the letters A and B become the starting
        // groups 0 and 1.
        foreach (var (letter, cell) in starts)
            map["tiles"]![cell.Y * (int)map["cols"]! + cell.X] = new JsonObject { ["starting"] = true, ["starting_group"] = letter - 'A' };
        // What both players bring. The skill 1006011 is not among these, which is why one of the
        // cheats casts it.
        var skills = GameCore.StSkillConfig.CreateTableBased(Bombing, Shield, 0, Passive) with { CooltimeSpecified = true };
        // The index in Select becomes the team, so A gets team 0 and B team 1. Both are remote, so
        // they stand still unless a request moves them. Anything that the match logs is thrown as
        // an exception and fails the case.
        _match = new(new()
        {
            Mode = GameMode.GM_STANDARD_1V1,
            Map = JsonSerializer.SerializeToElement(map),
            Constants = TestTables.Constants,
            Players = [.. new[] { A, B }.Select((slot, team) => new MatchPlayer(TestTables.Character, team) { Slot = slot, IsRemote = true, Skills = skills })],
            Log = (message, error) => throw new InvalidOperationException(message, error),
        });
        // Has to come last, since it updates the match that was just created.
        Wait(30);
    }

    /// <summary>
    /// Only the names are handed to xUnit, and the test looks up the function by its name. A failed
    /// case is thus reported under a readable name.
    /// </summary>
    public static TheoryData<string> CheatNames => [.. Cheats.Keys];

    public static TheoryData<string> FairNames => [.. FairRequests.Keys];

    private SingleGameCore Core => _match.Core;

    private RequestJudge Judge => _match.Judge;

    /// <summary>
    /// Single throws unless exactly one object on the board can move, so a second crate on the
    /// board would break the push cases.
    /// </summary>
    private TileObject Crate => Core.GetTileObjects<TileObject>().Single(thing => thing.CanMove);

    private Player this[uint slot] => Core.GetPlayerByUID(slot)!;

    /// <summary>
    /// A false result can't come from a failed preparation, because Must throws in that case.
    /// </summary>
    [Theory]
    [MemberData(nameof(CheatNames))]
    public void Refuses(string cheat) => Assert.False(Cheats[cheat](this));

    [Theory]
    [MemberData(nameof(FairNames))]
    public void Grants(string request) => Assert.True(FairRequests[request](this));

    /// <summary>
    /// Sends three requests for the same cell within one tick. The first uses up the cell and the
    /// stock, so the shadows 2 and 3 must come back as refused, in the order of the requests.
    /// </summary>
    [Fact]
    public void Both_verdicts_on_a_bubble_name_its_shadow()
    {
        List<uint> placed = [], refused = [];
        Core.Events.RegisterEventCallback<PlacedBubbleEventData>(verdict => placed.Add(verdict.ShadowId));
        Core.Events.RegisterEventCallback<PlacedBubbleFailureEventData>(verdict => refused.Add(verdict.ShadowId));
        for (uint shadow = 1; shadow <= 3; shadow++)
            Judge.PlaceBubble(A, new(1, 1), shadow);
        // The lists are compared only after some more ticks, so a verdict that came late or twice
        // would show up as well.
        Wait(0.1f);
        Assert.Equal([1], placed);
        Assert.Equal([2, 3], refused);
    }

    /// <summary>
    /// Goes through three phases: remote, led by a computer, and remote again. Only in the second
    /// may the position change without a granted move.
    /// </summary>
    [Fact]
    public void A_remote_player_goes_only_where_it_reports_until_a_computer_takes_over()
    {
        // The report says that A is walking, and yet A must stay on the exact spot for the next
        // second: the simulation doesn't walk on by itself between two reports.
        Assert.True(Judge.Move(A, new(1.5f, 1.4f), StFacingAngle.FromDirectionType(EDirectionType.kDown), isStanding: false));
        Wait(1);
        Assert.Equal(new(1.5f, 1.4f), this[A].Position);

        // With a pattern the computer takes over. From then on the judge refuses moves for A, even
        // a short one that would be fair otherwise.
        _match.HandOver(this[A], new(1, 0, 8));
        Assert.False(Move(1.5f, 1.3f));
        Wait(5);
        Assert.NotEqual(new(1.5f, 1.4f), this[A].Position);

        // Without a pattern the player is remote again, and stays where the computer has left it.
        _match.HandOver(this[A], pattern: null);
        var left = this[A].Position;
        Wait(0.5f);
        Assert.Equal(left, this[A].Position);
    }

    /// <summary>
    /// The charge is begun by a request, and then the player is handed to the computer. The new
    /// position after five seconds shows that the old charge doesn't hold the player in place.
    /// </summary>
    [Fact]
    public void A_change_of_hands_ends_the_charging_of_a_skill()
    {
        Must(Wait(30).Judge.PrepareSkill(A, Bombing)).Wait(0.1f);
        var start = this[A].Position;
        _match.HandOver(this[A], new(1, 0, 8));
        Wait(0.2f);
        Assert.False(this[A].IsCharging(Bombing));
        Wait(5);
        Assert.NotEqual(start, this[A].Position);
    }

    public void Dispose() => _match.Dispose();

    /// <summary>
    /// Lets a chain go on only if the step was granted. C# evaluates what stands before the dot
    /// first, then the argument: in t.Put(B, 1, 1).Must(t.Judge.PlaceBubble(...)) B is moved, then
    /// the request is judged, and then its verdict is checked.
    /// </summary>
    private RequestJudgeTests Must(bool isGranted)
    {
        Assert.True(isGranted, "a fair request on the way was refused");
        return this;
    }

    /// <summary>
    /// Runs the match for the nearest whole number of ticks. Wait(Tick) is one update, and Wait(0)
    /// is none, which Walk uses for moves that arrive together.
    /// </summary>
    private RequestJudgeTests Wait(float seconds)
    {
        for (var ticks = (int)MathF.Round(seconds / Tick); ticks > 0; ticks--)
            _match.Update(Tick);
        return this;
    }

    /// <summary>
    /// Sets the position past the judge, so a chain can start from any cell. The player ends up in
    /// the middle of the cell, for example at (0.5, 0.5) for (0, 0).
    /// </summary>
    private RequestJudgeTests Put(uint slot, int x, int y)
    {
        Core.PerformSetPlayerPosition(this[slot], new StCellCoord(x, y).Center, this[slot].FacingAngle, stopped: true, ignorePass: true);
        return this;
    }

    private RequestJudgeTests Force<TState>(uint slot)
        where TState : Player.PlayerState, new()
    {
        Core.ChangePlayerStateForcibly<TState>(this[slot]);
        return this;
    }

    /// <summary>
    /// Puts a power item straight into the tile and returns its UID, which TakeItem needs.
    /// </summary>
    private uint Lay(int x, int y)
    {
        var item = ItemObject.Create(Core, ItemObject.PowerItemID, UIDHolder.NewLocalUID(Core, UIDBase.Item));
        Core.AddObjectIntoTile(Core.TileAt(new StCellCoord(x, y)), item);
        return item.UID;
    }

    private bool Place(int x, int y) => Judge.PlaceBubble(A, new(x, y), shadowId: 1);

    /// <summary>
    /// Aims at the cell (4, 1), three to the right of where A starts.
    /// </summary>
    private bool Cast(int skillId) => Judge.UseSkill(A, skillId, new(4, 1), EDirectionType.kRight);

    private bool Move(float x, float y) => Judge.Move(A, new Vector2(x, y), StFacingAngle.FromDirectionType(EDirectionType.kRight), isStanding: false);

    /// <summary>
    /// The crate is on A's right, so kRight pushes it away and kLeft would pull it towards A.
    /// </summary>
    private bool Push(EDirectionType direction) => Judge.PushBlock(A, Crate.UID, direction);

    /// <summary>
    /// A places the bubble while standing on (3, 0), and is then put into the column given by from.
    /// From 2 the bubble is in the next cell, from 0 it is three cells away.
    /// </summary>
    private bool Kick(bool hasShoes, int from)
    {
        // The wait gives the bubble time to get onto the board before Single looks for it.
        Put(A, 3, 0).Must(Place(3, 0)).Put(A, from, 0).Wait(0.1f);
        this[A].CanKick = hasShoes;
        return Judge.KickBubble(A, Core.GetTileObjects<Bubble>().Single().UID, EDirectionType.kRight);
    }

    /// <summary>Lets A walk along the lowest row, with ten moves a second. Returns false if the judge refuses one.</summary>
    private bool Walk(float speedFactor, int together = 1)
    {
        // The distance that A covers in a tenth of a second, times the factor. The loop stops
        // before A has gone eight cells, so x stays below 8.5 and within the nine columns.
        var step = this[A].Speed * speedFactor / 10;
        for (var i = 0; (i + 1) * step < 8; i++)
        {
            // Time passes before the moves that it pays for. With together = 4 the match runs for
            // 0.4 seconds at i = 0, 4, 8 and so on, and the four moves that follow come without a
            // tick between them.
            if (!Wait(i % together == 0 ? 0.1f * together : 0).Move(0.5f + (i + 1) * step, 0.5f))
                return false;
        }
        return true;
    }
}
