/*
 * Plays the board game of the plaza on a map of sixteen checker stones, using only PlazaBoard and
 * no loaded tables. The whole state of a game lies in Words, so a board can be rebuilt from them
 * at any time, and null words stand for a new game.
 */
using Kiv.Tables.Menus;
using Xunit;
using static Kiv.Tables.Menus.PlazaMap;

namespace Kiv.Tables.Tests;

public class PlazaBoardTests
{
    private static readonly PlazaMap Map = new(4, 4, [.. Enumerable.Repeat(new TileInfo(default, "checker_stone"), 16)]);

    [Fact]
    public void A_stone_flips_what_it_closes_in_and_passes_the_turn()
    {
        var board = new PlazaBoard(Map, CheckerID, null);
        Assert.Equal((Black, White, null), (board.Turn, board[(2, 1)], board.Last));
        Assert.False(board.CanPlace((0, 0), Black) || board.CanPlace((0, 1), White));
        board.Place((3, 1), Black);
        // Turn, stones and last move must all survive the trip through Words.
        board = new PlazaBoard(Map, CheckerID, board.Words);
        Assert.Equal((White, Black, (3, 1)), (board.Turn, board[(2, 1)], board.Last));
    }

    [Fact]
    public void A_game_goes_on_while_either_colour_can_play_and_clearing_a_stone_begins_the_next()
    {
        var board = new PlazaBoard(Map, CheckerID, null);
        // The loop ends because each move adds one stone to sixteen cells. Turn names a colour
        // only while that colour has a move, or First would throw.
        while (board.Turn != Empty)
        {
            var stones = board.Count(Black) + board.Count(White);
            board.Place(Map.Coords.First(cell => board.CanPlace(cell, board.Turn)), board.Turn);
            Assert.Equal(stones + 1, board.Count(Black) + board.Count(White));
        }
        Assert.DoesNotContain(Map.Coords, cell => board.CanPlace(cell, Black) || board.CanPlace(cell, White));
        // Clearing a stone of a finished game resets the board to its four opening stones with
        // Black to move.
        board.Clear(board.Last!.Value);
        Assert.Equal((Black, 2, 2), (board.Turn, board.Count(Black), board.Count(White)));
    }
}
