/*
 * Plays short scripted matches in which the map decides the outcome: thorns, a breakable dam,
 * water pushing a float, a one-way gate, bunting, a plate, a basket and items lying on tiles. Each
 * method builds its own stage with game.Board, places players, lets time pass with Run or Until,
 * and then compares the simulation core, or the view built on it, with what should have happened.
 * Nothing is shared between the methods, but inside one every step relies on the state left by the
 * steps before it.
 */
using System.Numerics;
using Kiv.Protocol;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;

namespace Kiv.Journeys.Board;

/// <summary>Shows how the ground and the objects on it affect players, bubbles and water.</summary>
internal static class GroundJourneys
{
    [Journey("Board")]
    private static void Bursts_thorns_and_a_dam(Driver game)
    {
        var stage = game.Board(GameMode.GM_21_STANDARD_2V2, 22, 4);
        var heard = stage.Sounds();
        stage.Stand(0, 5, 3);
        stage.Stand(1, 9, 7);
        game.Run(0.2f);
        game.Shot("brambles");
        var onThorns = stage.Bubble(0, 6, 4, 1, 30);
        // The bubble was placed with 30 as its last argument, far above this wait of 1, so its
        // early disappearance from the tile has to come from the thorns.
        game.Until(() => !stage.Core.TileAt(onThorns.Coordinate)!.ObjectCaches.Contains(onThorns), 1, "a bubble burst by the thorns");
        game.Run(0.1f);
        game.Shot("bubble on thorns");
        for (var hits = 0; hits < 3; hits++)
        {
            stage.Bubble(0, 5, 2, 2, 0.2f);
            game.Run(0.7f);
            // Columns 6, 7 and 8 of the dam must all stay shut after hits 0 and 1; only after hit
            // 2 may any of them let a player pass. The check after the loop then asks the same of
            // all three.
            game.Equal(hits == 2, Enumerable.Range(6, 3).Any(column => stage.Core.TileAt(stage.Cell(column, 2))!.CanPass));
        }
        game.Check(Enumerable.Range(6, 3).All(column => stage.Core.TileAt(stage.Cell(column, 2))!.CanPass), "a dam that breaks as a whole");
        game.Shot("dam");
    }

    [Journey("Board")]
    private static void Washes_a_float_away(Driver game)
    {
        var stage = game.Board(GameMode.GM_21_STANDARD_3V3, 24, 6);
        stage.Stand(0, 4, 2);
        stage.Stand(1, 14, 2);
        game.Run(0.2f);
        game.Shot("regatta");
        // Single fails unless exactly one object lies on the tile. The reference is taken before
        // the bubble, so the same object can be followed once it has left the cell.
        var floating = stage.Core.TileAt(stage.Cell(9, 1))!.ObjectCaches.Single();
        stage.Bubble(0, 8, 1, 2, 0.3f);
        game.Until(() => floating.Coordinate != stage.Cell(9, 1), 2, "a float that the water pushes on");
        game.Shot("float");
    }

    [Journey("Board")]
    private static void Passes_a_gate_one_way_only(Driver game)
    {
        var stage = game.Board(GameMode.GM_21_ZOMBIE, 23, 12, teams: 1);
        stage.Stand(0, 8, 5);
        game.Run(0.2f);
        game.Shot("fences and gates");
        stage.Walk(0, 0);
        game.Run(0.5f);
        // Core Y grows upwards while stage rows count from the top, so a step towards row 4 raises
        // Y.
        game.Check(stage.Player(0).TargetCoord.Y > stage.Cell(8, 5).Y);
        stage.Walk(0, 180);
        game.Run(1);
        // The way back ends in row 4, one cell short of the start in row 5, because the gate opens
        // in one direction only.
        game.Equal(stage.Cell(8, 4), stage.Player(0).TargetCoord);
    }

    [Journey("Board")]
    private static void Flies_against_bunting_and_walks_under_it(Driver game)
    {
        const int Owl = 2;
        var stage = game.Board(GameMode.GM_STANDARD, 10, 8);
        foreach (var player in new[] { 0, 1 })
            stage.Stand(player, 4, 6);
        stage.Player(1).SetVehicle(Vehicle.Create(Owl, 0, 0));
        game.Run(0.5f);
        game.Shot("bunting");
        foreach (var player in new[] { 0, 1 })
            stage.Walk(player, 90);
        game.Until(() => stage.Player(0).TargetCoord == stage.Cell(6, 6), 3, "a walker under the flags");
        // Both players began on the same cell and walk at the same angle, so the vehicle alone
        // explains why one has reached column 6 and the other is still in column 4.
        game.Equal(stage.Cell(4, 6), stage.Player(1).TargetCoord);
        game.Shot("owl held up");
    }

    [Journey("Board")]
    private static void Steps_on_a_plate(Driver game)
    {
        var stage = game.Board(GameMode.GM_SCORING_INDIV, 25, 8, teams: 8);
        var spat = 0;
        stage.Core.Events.RegisterEventCallback<PlacedBubbleEventData>(_ => spat++);
        stage.Stand(0, 8, 4);
        game.Run(0.2f);
        game.Shot("carnival");
        stage.Walk(0, 270);
        // The script places no bubble itself, so the counter is registered before the walk and has
        // to reach two.
        game.Until(() => spat > 1, 2, "bubbles from the fountain");
        game.Run(0.4f);
        game.Shot("plate");
    }

    [Journey("Board")]
    private static void Carries_an_acorn_to_its_basket(Driver game)
    {
        var stage = game.Board(GameMode.GM_21_TEAM_MOVE_DUMPLING, 26, 8);
        stage.Stand(0, 9, 5);
        game.Run(0.5f);
        game.Shot("reef");
        stage.Stand(0, 10, 5);
        game.Until(() => stage.Player(0).HasFlag, 2);
        game.Run(0.5f);
        // While the acorn is carried there must be exactly one guide mark, at the centre of the
        // basket's cell in column 0. The last walk therefore goes left from column 1.
        game.Equal(new Vector2(0.5f, 5.5f), stage.View.Guides.Marks.Single().Place);
        game.Shot("acorn carried");
        stage.Stand(0, 2, 5);
        game.Run(0.5f);
        game.Shot("baskets");
        stage.Stand(0, 1, 5);
        stage.Walk(0, 270);
        game.Until(() => !stage.Player(0).HasFlag, 2, "the acorn in the basket");
        game.Run(0.4f);
        game.Shot("acorn home");
    }

    [Journey("Board")]
    private static void Tells_finds_apart(Driver game)
    {
        var stage = game.Board(Boards.Open);
        stage.Stand(0, 1, 5);
        int[] items = [3052, 3053, 3054, 3055, 3056, 3042];
        for (var i = 0; i < items.Length; i++)
            stage.Core.AddObjectIntoTile(stage.Core.TileAt(stage.Cell(2 + 2 * i, 3)), ItemObject.Create(stage.Core, items[i], stage.Core.NewItemUID()));
        game.Run(0.5f);
        // OfType drops null sprites and Distinct merges equal ones, so a missing picture and a
        // shared picture both bring the count below the six items laid in columns 2 to 12.
        game.Equal(items.Length, stage.View.Items.Lying.Select(item => stage.View.Items.SpriteOf(item.ItemID)).OfType<object>().Distinct().Count());
        game.Shot("finds");
    }
}
