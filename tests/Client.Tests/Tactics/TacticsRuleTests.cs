/*
 * Plays small boards through the rules of the turn-based game: bursting bubbles, movement, rescue
 * and return. On builds a game from a drawing whose last line is row 0, so cell 0 is its bottom
 * left corner. Tests then set bubbles and positions directly, or plan a PlayerTurn and apply it
 * with Finish. CommitAction bursts the bubbles that are due, and EndTurn moves on to the next
 * round.
 */
using Kiv.Client.Tactics;
using Xunit;
using static Kiv.Client.Tactics.ObjectType;
using static Kiv.Client.Tactics.TurnTacticsLogic;

namespace Kiv.Client.Tests.Tactics;

public sealed class TacticsRuleTests
{
    [Fact]
    public void Water_comes_a_round_later_breaks_one_thing_and_sets_off_other_bubbles()
    {
        var (game, left, right) = On("""
            ...L.
            .!.x.
            #...x.R
            """);
        game.Bubbles.Add(new(1, left, Power: 5, game.Turn));
        Assert.Empty(game.CommitAction());
        game.EndTurn();
        game.Bubbles.Add(new(2, right, Power: 1, game.Turn));
        (left.Coord, right.Coord) = (GetCoord(1, 1), GetCoord(2, 1));

        // Bubble 1 wets 2 and 3 and stops at the box in 4, at the wall in 0 and at the object
        // above it, where left stays dry. It sets off bubble 2, though that was placed this round,
        // whose upward arm traps right.
        Assert.Equal([1, 2, 3, GetCoord(2, 1)], game.CommitAction().Order());
        Assert.Empty(game.Bubbles);
        Assert.True(game.Cells[4].IsItem());
        Assert.Equal((OT_BLOCK_UNBREAKABLE, OT_NONE), (game.Cells[0], game.Cells[GetCoord(1, 1)]));
        Assert.Equal((false, true), (left.InBubble, right.InBubble));
    }

    [Fact]
    public void A_second_arm_passes_the_box_that_the_first_broke()
    {
        var (game, left, right) = On("L.x.R");
        // The order matters: the upper bubble breaks the box at 2 first, so the lower one reaches
        // 2, 3 and 4, where right stands.
        game.Bubbles.AddRange([new(GetCoord(2, 1), right, Power: 1, PlacedTurn: -1), new(1, left, Power: 3, PlacedTurn: -1)]);
        game.CommitAction();
        Assert.True(right.InBubble);
    }

    [Fact]
    public void Steps_are_charged_where_something_happens()
    {
        var (game, left, _) = On("""
            ##########
            L..*.....R
            """);
        var turn = new PlayerTurn(game, left);
        // Cell 4 is within the speed of 5, but the item at 3 lies between and demands a stop.
        Assert.False(turn.TryMoveTo(4));
        Assert.True(turn.TryMoveTo(2) && turn.TryMoveTo(0) && turn.TryMoveTo(3));
        // Walking to 2 and back to 0 costs nothing. The 3 steps to the item are charged, and it
        // adds 1.
        Assert.Equal(5 + 1 - 3, turn.SpeedLeft);
        Assert.True(turn.TryMoveTo(4) && turn.TryPutBubble());
        Assert.Equal((2, 0), (turn.SpeedLeft, turn.BubbleLeft));
        Assert.Equal(OT_SPEED, game.Cells[3]);

        // Until Finish, the item stays on the board; then it goes, and the player's position and
        // speed are updated.
        turn.Finish();
        Assert.Equal((OT_NONE, 4, 6), (game.Cells[3], left.Coord, left.Stats.Speed));
        Assert.Equal(0, new PlayerTurn(game, left).BubbleLeft);
    }

    [Theory]
    [InlineData(true, 0)]
    [InlineData(false, 1)]
    public void A_trapped_player_takes_one_step_and_a_mate_counts_before_an_opponent(bool isMateThere, int kills)
    {
        var (game, left, right) = On("LR.L");
        game.Players[2].Coord = isMateThere ? right.Coord : 3;
        left.BubbledTurn = game.Turn;
        var turn = new PlayerTurn(game, left);
        // One step allows staying, going right or going up, which is COLS cells further.
        Assert.Equal([0, 1, COLS], turn.Movable.Keys.Order());
        turn.TryMoveTo(right.Coord);
        turn.Finish();
        Assert.Equal((false, !isMateThere, kills), (left.InBubble, left.IsDead, game.GetTeamScore(1)));
    }

    [Fact]
    public void The_popped_miss_a_round_and_a_card_and_return_at_their_start()
    {
        var (game, left, right) = On("L.R");
        (right.Coord, right.BubbledTurn) = (1, game.Turn);
        // Right pops, so the next EndTurn deals a card to left but none to right. The one after
        // that brings right back to cell 2 with a card.
        game.Touch(left, right);
        game.EndTurn();
        Assert.Equal((true, 1, 2), (right.IsDead, right.SkillsInHand.Count, left.SkillsInHand.Count));
        game.EndTurn();
        Assert.Equal((true, 2, 2), (right.CanBeBubbled, right.Coord, right.SkillsInHand.Count));
        for (var round = 0; round < 9; round++)
            game.EndTurn();
        Assert.All(game.Players, static player => Assert.Equal(MAX_SKILL_DECK, player.SkillsInHand.Count));
    }

    /// <summary>Starts a game with a player on the left, one on the right, and a team-mate of the left one.</summary>
    private static (TurnTacticsLogic Game, Player Left, Player Right) On(string letters)
    {
        // Teams are id % 2: players 0 and 2 are mates, player 1 is the opponent.
        var game = new TurnTacticsLogic(new(letters), Enumerable.Range(0, 3).Select(static id => new InitialPlayerInfo(id, id % 2, default, "")), new(1));
        return (game, game.Players[0], game.Players[1]);
    }
}
