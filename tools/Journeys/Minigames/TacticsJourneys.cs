/*
 * Plays the turn-based tactics game through its windows and buttons. Both journeys begin with
 * Open, which starts the game with a fixed random seed and closes the welcome. The first one
 * checks names, announcements, the cursor and the reset of a turn. The second one plays a whole
 * game by a simple rule in Play, which reads the state from the logic but acts only through
 * clicks. An open message has to be answered before the next step can go on.
 */
using Kiv.Client.Tactics;
using Kiv.Engine.Input;
using static Kiv.Client.Tactics.TurnTacticsLogic;

namespace Kiv.Journeys.Minigames;

internal static class TacticsJourneys
{
    private const string Feature = "Minigames";

    [Journey(Feature)]
    private static void Tactics_sets_up_and_takes_a_turn_back(Driver game)
    {
        var tactics = Open(game);
        game.Click("User_0/Name");
        // The length is read once, before the text shrinks, so there is one Backspace for each
        // letter and the name ends up empty.
        for (var left = game.Find("User_0/Name").Text.Length; left > 0; left--)
            game.Key(Key.Backspace);
        game.Click("StartButton");
        game.See("Requires player names");
        game.Click("ButtonYes");
        game.Type("User_0/Name", "Ada");
        game.Click("User_0/Previous");
        game.Click("StartButton");
        game.See("Try move and put bubbles");
        game.Check(tactics.Logic.Players.Exists(static player => player.Info is { ID: 0, Name: "Ada" }));
        // Waits for the announcement. Only its button closes it, and the turn doesn't begin before that.
        game.Settle();
        // A press on the board and Escape must both leave the announcement open. Return then
        // presses its button.
        game.MovePointer(Looks.AreaOf(game.Find("Cell(0x11)").Object).Center);
        game.PressPointer();
        game.Release();
        game.Key(Key.Escape);
        game.Run(0.5f);
        game.See("Try move and put bubbles");
        game.Key(Key.Return);

        var start = tactics.Current!.Coord;
        game.Click("Cell(4x5)");
        game.See("Cannot move to (4,5)");
        game.Click("ButtonYes");
        // A click on the piece's own cell puts the cursor there, so that Up and Return move it
        // from a known place.
        Click(game, start);
        game.Key(Key.Up);
        game.Key(Key.Return);
        // Coordinates grow with the row, so a larger one in the same column lies higher up.
        game.Check(tactics.Current.Coord > start && GetLogicColumn(tactics.Current.Coord) == GetLogicColumn(start), "the keys have moved the piece up");
        game.Shot("cursor");
        game.Click("Bubble_0");
        game.See("Burst in 1");
        game.Click("ResetTurn");
        // No must keep the bubble. Only Yes takes back both the bubble and the move.
        game.Click("ButtonNo");
        game.Equal(1, tactics.Current.Bubbles.Count);
        game.Click("ResetTurn");
        game.Click("ButtonYes");
        game.Check(tactics.Current is { Bubbles: [] } && tactics.Current.Coord == start && !game.IsShown("Burst in 1"));

        // Each answer adds its word, and Cancel adds nothing in either window, so "yesno" proves
        // that every button ran its own action or none.
        var answers = "";
        foreach (var button in (string[])["ButtonYes", "ButtonNo", "ButtonCancel"])
        {
            MessagePopupPanel.ShowYesNoCancel("Play on?", () => answers += "yes", () => answers += "no");
            game.Click(button);
        }
        MessagePopupPanel.ShowOkCancel("Play on?", () => answers += "ok");
        game.Click("ButtonCancel");
        game.Equal("yesno", answers);
    }

    /// <summary>
    /// The players of the right team walk to the left team and trap themselves there. The left
    /// team frees nobody, and pops everybody in reach.
    /// </summary>
    [Journey(Feature)]
    private static void Tactics_is_played_to_its_end(Driver game)
    {
        var tactics = Open(game);
        game.Click("StartButton");
        var shots = new HashSet<string>();
        // Each step closes one message, then either plays the current player's turn or asks for
        // the next one. The limit of 200 steps turns a game without an end into a failure.
        for (var step = 0; !tactics.Logic.CheckFinish(); step++)
        {
            game.Check(step < 200, "the game comes to an end");
            if (game.Find("MessageText").Text.Contains("dead", StringComparison.Ordinal))
                ShotOnce("dead");
            game.Click("ButtonYes");
            if (tactics.Current is { } turn)
            {
                Play(game, tactics.Logic, turn);
                ShotOnce(turn.Player.InBubble ? "trapped" : "turn");
                game.Click("FinishTurn");
                game.Click("ButtonYes");
            }
            else if (game.IsShown("NextTurnButton"))
            {
                if (tactics.Logic.Players.Exists(static player => player.InBubble))
                    ShotOnce("action");
                game.Click("NextTurnButton");
            }
        }
        game.See($"Game Over in {tactics.Logic.Turn} turns");
        game.See("Left Team: 3 kill");
        ShotOnce("over");
        // Starting again after the end must reset both the turn and the score.
        game.Click("ButtonYes");
        game.Click("StartButton");
        game.See("Turn 1 - Player");
        game.See("Left Score: 0");

        // Add answers false for a name that is already in the set, so each situation is pictured
        // only the first time.
        void ShotOnce(string name)
        {
            if (!shots.Add(name))
                return;
            game.Run(0.3f);
            game.Shot(name);
        }
    }

    private static TurnTactics Open(Driver game)
    {
        game.Prepare();
        var tactics = TurnTactics.Open(new Random(1), game.Host.Quit);
        game.See("Welcome to Kiv");
        game.Click("ButtonYes");
        return tactics;
    }

    /// <summary>
    /// The cells are named by column and row, so the single number has to be split first.
    /// </summary>
    private static void Click(Driver game, int coord) => game.Click($"Cell({GetLogicColumn(coord)}x{GetLogicRow(coord)})");

    private static void Play(Driver game, TurnTacticsLogic logic, PlayerTurn turn)
    {
        var me = turn.Player;
        // A trapped player can't act, and one who already stands on a bubble stays there.
        if (me.InBubble || turn.BubbleAt(turn.Coord) != null)
            return;
        // False sorts before true, so trapped rivals come first.
        var rival = logic.Players.Where(other => other.Team != me.Team && !other.IsDead).OrderBy(static other => !other.InBubble).FirstOrDefault();
        if (rival == null)
            return;
        // Measures the ways from the rival to all cells, with a limit that no way on the board
        // exceeds and with nothing in between that blocks.
        var ways = logic.PlayerMovableCells(rival.Coord, COLS * ROWS, static _ => false, static _ => false);
        var isBait = me.Team == 1;
        // Both teams keep a few steps apart and stay out of the water until somebody is trapped.
        var gap = !isBait && rival.InBubble ? 0 : 3;
        // Picks the cell whose distance is closest to the gap. With a gap of 3 and cells at 1, 4
        // and 6 steps, the differences are 2, 1 and 3, so the cell at 4 wins. Cells without a way
        // count as very far.
        var best = turn.Movable.Keys.MinBy(coord => Math.Abs(ways.GetValueOrDefault(coord, COLS * ROWS) - gap));
        Click(game, best);
        // The bait places its bubble only at exactly 3 steps. A cell without a way gives 0 here
        // and so never matches.
        if (isBait && ways.GetValueOrDefault(best) == gap && turn.BubbleLeft > 0)
            game.Click("Bubble_0");
    }
}
