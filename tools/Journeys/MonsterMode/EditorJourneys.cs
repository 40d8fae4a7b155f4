/*
 * Drives the room editor through its own windows and compares what the player does with the map
 * that the editor holds. A journey gets the MapEditor from Open and then reads Grid.Map,
 * Grid.Camera and Folder directly, so the checks don't depend on what is drawn. Painting goes
 * through Choose, Point and Click in that order, because Click acts wherever the pointer was last
 * put. SaveAs opens the menu anew each time, and Leave ends a run that was started from the
 * editor.
 */
using System.Numerics;
using Kiv.Client.MonsterMode;
using Kiv.Client.Ui;
using Kiv.Engine.Drawing;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Simulation.MonsterMode;

namespace Kiv.Journeys.MonsterMode;

internal static class EditorJourneys
{
    /// <summary>
    /// Both cells lie inside the 12 by 9 room of the first journey, and they differ, so that the
    /// start and the monster never share a cell.
    /// </summary>
    private static readonly StMMCellCord Start = new(1, 4), Lair = new(8, 6);

    [Journey("MonsterEditor")]
    private static void A_room_is_made_saved_loaded_and_played(Driver game)
    {
        var editor = Open(game);
        game.Click("Themes/village");
        game.Click("Cols/12");
        game.Click("New");
        var map = editor.Grid.Map;
        // Nobody clicked a number of rows, so 9 is what the editor offers by itself. The two
        // neighbouring cells show that the village floor is made of more than one tile.
        game.Equal((12, 9, 3001, 3002), (map.Cols, map.Rows, map[new(0, 0)].Floor, map[new(1, 0)].Floor));

        // Object and monster are separate layers of one cell: painting Blip on the rock must keep
        // the rock, 101, beside the monster, 20001.
        Paint(game, editor, "Rock", Lair);
        Paint(game, editor, "Blip", Lair);
        Point(game, editor, Lair);
        // While R is held, the wheel turns the monster instead of changing the zoom. After two
        // notches and a click the cell must hold the angle 300.
        game.Press(Key.R);
        game.Tell(new WheelEvent(Vector2.UnitY), new WheelEvent(Vector2.UnitY));
        game.Release(Key.R);
        Click(game, PointerButton.Left);
        game.Equal(new MMMapCell(3001, 101, 20001, 300), map[Lair]);
        // Column 20 is outside a room of 12. Point stops the pointer at the last pixel of the
        // window, and the object must land in the last column, 11.
        Paint(game, editor, "Current up", new(20, 4));
        game.Equal(203, map[new(11, 4)].Object);

        // The room has no start for the player yet, so saving is refused. The later attempt with
        // the same name must not ask about overwriting, which shows that nothing was written here.
        SaveAs(game, "Mine 1", "one player position");
        Paint(game, editor, "start", Start);
        game.Shot("painted");
        SaveAs(game, "../out", "A name can't contain");
        SaveAs(game, "Mine 1", "File saved: Mine 1");
        var saved = map.ToJsonString();

        Point(game, editor, Lair);
        // Each right click takes away one layer, first the monster with its angle, then the
        // object. The floor stays.
        Click(game, PointerButton.Right);
        game.Equal(new MMMapCell(3001, 101), map[Lair]);
        Click(game, PointerButton.Right);
        game.Equal(new MMMapCell(3001), map[Lair]);
        // The cell is now emptier than in the file. Since overwriting is cancelled, the load below
        // must bring back the text noted in "saved", with the monster.
        SaveAs(game, "Mine 1", "Confirm overwrite", "Cancel");
        game.Click("Menu");
        game.Shot("menu");
        game.Click("Load");
        game.Equal(("Mine 1", saved), (editor.Filename, editor.Grid.Map.ToJsonString()));

        game.Click("Play");
        game.Until(() => game.Room.Monsters.Any());
        game.Equal((12, 20001), (game.Room.Board.Width, game.Room.Monsters.Single().Row.ID));
        Leave(game);
        game.See(UISlotType.kMMEditor);
    }

    [Journey("MonsterEditor")]
    private static void The_hero_stays_in_the_picture_in_the_highest_room(Driver game)
    {
        var editor = Open(game);
        game.Click("Rows/19");
        game.Click("New");
        var map = editor.Grid.Map;
        // The cells are written straight into the map, which is quicker than painting. "with"
        // keeps the floor that New has laid.
        map[new(1, 1)] = map[new(1, 1)] with { Monster = MonsterInfo.PLAYER_MONSTER_ID };
        map[new(6, 1)] = map[new(6, 1)] with { Monster = 20001 };
        game.Click("Play");
        game.Until(() => game.Room.Monsters.Any());
        game.Run(1);
        game.Shot("the lower end of a high room");
        // These are the centres of the first, the middle and the last of 19 rows. The pause after
        // each move gives the camera time to follow before the hero's pixel is read.
        foreach (var row in (float[])[0.5f, 9.5f, 18.5f])
        {
            game.Hero.Position = game.Hero.Position with { Y = row };
            game.Run(1);
            var pixel = game.Launcher.View!.Camera.Camera.ToPixels(game.Hero.Position);
            game.Check(pixel.Y > 10 && pixel.Y < game.Host.Screen.Height - 10, $"row {row} is at {pixel}");
        }
        game.Shot("the upper end of a high room");
        Leave(game);
    }

    [Journey("MonsterEditor")]
    private static void A_damaged_file_leaves_the_map_alone_and_a_picture_is_taken(Driver game)
    {
        var editor = Open(game);
        game.Click("Stages/02a");
        game.Click("Load");
        var map = editor.Grid.Map;
        editor.Folder.Save("1_01", map);
        // The file claims 3 by 3 cells but lists no tiles, so loading it has to fail after the
        // name was found.
        File.WriteAllText(editor.Folder.PathOf("1_01"), """{"cols":3,"rows":3,"tiles":[]}""");
        game.Click("Menu");
        game.Click("Stages/01");
        game.Click("Load");
        game.See("Error occurred while loading");
        game.Click("Confirm");
        game.Click("Close");
        // Map and name must both still be those of stage 02a. A load that changed one of them
        // before failing would be caught here.
        game.Check(editor.Grid.Map == map && editor.Filename == "1_02a");

        Point(game, editor, Lair);
        // Twenty notches end at a scale of 5. The picture below is taken in this zoom and must
        // show the whole room nevertheless.
        game.Tell([.. Enumerable.Repeat(new WheelEvent(Vector2.UnitY), 20)]);
        game.Equal(5, editor.Grid.CellScale);
        // Without a renderer there are no pixels to save, so the journey ends here.
        if (game.Host.Graphics.Renderer == null)
            return;
        game.Press(Key.LeftControl);
        // The picture needs a frame that is really drawn. Drawing is switched on in the Match
        // phase while the click is handled, and the handler goes away with the using block.
        using (game.Host.On(FramePhase.Match, () => game.Host.Graphics.IsDrawing = true))
            Click(game, PointerButton.Middle);
        var picture = Picture.Decode(File.ReadAllBytes(Path.Combine(Path.GetDirectoryName(editor.Folder.PathOf(""))!, "Screenshot_1_02a.png")))!;
        // The picture has 24 pixels more than the room in both directions, and the room has one
        // cell of border on each side. A room of 12 by 9 would thus have the ratio 14 / 11, about
        // 1.27.
        game.Check(MathF.Abs((picture.Width - 24f) / (picture.Height - 24) - (map.Cols + 2f) / (map.Rows + 2)) < 0.02f, "the whole room is in it");
    }

    [Journey("MonsterEditor")]
    private static void A_press_on_a_button_leaves_the_map_behind_it_alone(Driver game)
    {
        game.Hands = Hands.Mouse;
        var editor = Open(game);
        game.Click("New");
        Choose(game, "Blip");
        game.Click("Menu");
        game.Run(0.5f);
        var map = editor.Grid.Map.ToJsonString();
        // Press and release come in one frame, and the window closes over the map. That click must
        // not also paint the cell behind the button.
        game.ClickInOneFrame(game.Find("Close"));
        game.Until(() => !game.IsShown(UISlotType.kMMEditor_Menu));
        // The press begins on a button and ends over the map, which must paint nothing either.
        game.Press("MMEditor/Menu");
        game.Drag(new Vector2(500, 300));
        game.Release();
        Point(game, editor, Lair);
        // Pressed on one cell and released on another, the button paints neither of them.
        game.Tell(new PointerButtonEvent(PointerButton.Left, true, game.Host.Input.PointerPosition));
        Point(game, editor, Start);
        game.Tell(new PointerButtonEvent(PointerButton.Left, false, game.Host.Input.PointerPosition));
        game.Equal(map, editor.Grid.Map.ToJsonString());
        // An ordinary click does paint. This proves that the brush was ready all along and that
        // the unchanged map above means something.
        Point(game, editor, Lair);
        Click(game, PointerButton.Left);
        game.Equal(20001, editor.Grid.Map[Lair].Monster);
    }

    [Journey("MonsterEditor")]
    private static void Any_stage_is_started_from_the_list(Driver game)
    {
        Open(game);
        // Rows count from zero, so row 5 is the sixth stage, 106.
        game.Row(5, "TestStages").Click("Choice");
        game.Click("StartTestStage");
        game.Equal(106, game.Room.Map.Stage.ID);
        Leave(game);
        game.See(UISlotType.kMMEditor_Menu);
    }

    [Journey("MonsterEditor")]
    private static void Keys_and_a_pad_work_on_the_board(Driver game)
    {
        var editor = Open(game);
        foreach (var hands in (Hands[])[Hands.Keys, Hands.Pad])
        {
            game.Hands = hands;
            game.Click("New");
            // The cursor of the board starts in the middle. In a room of 12 by 9 that is (6, 4),
            // and one step along each axis leads to (7, 5).
            var (map, middle) = (editor.Grid.Map, new StMMCellCord(editor.Grid.Map.Cols / 2, editor.Grid.Map.Rows / 2));
            Choose(game, "Blip");
            game.Find("MMEditor/Board").Hover();
            game.PressArrow(Vector2.UnitX);
            game.PressArrow(Vector2.UnitY);
            game.Submit();
            var cell = new StMMCellCord(middle.X + 1, middle.Y + 1);
            game.Equal(20001, map[cell].Monster);
            var angle = map[cell].Angle;
            game.Press(Key.R, PadButton.North);
            game.Check(map[cell].Angle != angle);
            game.Shot($"{hands}");
            game.Press(Key.Delete, PadButton.West);
            game.Equal(0, map[cell].Monster);
            // The loop makes one step more than there are columns to the left. From column 7 the
            // seventh press reaches column 0, and the eighth leaves the board.
            for (var i = 0; i <= middle.X + 1; i++)
                game.PressArrow(-Vector2.UnitX);
            game.Check(game.Focused?.Object.Name != "Board", "the edge leads back to the palette");
            // The next pass needs the menu open, because New is clicked there.
            game.Click("MMEditor/Menu");
        }
    }

    private static MapEditor Open(Driver game)
    {
        game.Prepare();
        return MapEditor.Open();
    }

    private static void Point(Driver game, MapEditor editor, StMMCellCord cell)
    {
        // The right edge is the one that is clamped. A cell beyond it gives the last pixel inside
        // the window instead of a point outside.
        var pixel = editor.Grid.Camera.ToPixels(cell.Center);
        game.Tell(new PointerMoveEvent(pixel with { X = MathF.Min(pixel.X, game.Host.Screen.Width - 1) }));
    }

    private static void Click(Driver game, PointerButton button)
    {
        game.Tell(new PointerButtonEvent(button, true, game.Host.Input.PointerPosition));
        game.Tell(new PointerButtonEvent(button, false, game.Host.Input.PointerPosition));
    }

    private static void Choose(Driver game, string brush)
    {
        // The name is looked up in all three palettes. Where it is missing, FirstOrDefault gives a
        // null item, the pattern doesn't match, and that palette is left alone.
        foreach (var (palette, brushes) in new[] { ("FloorPalette", Brush.Floors), ("ObjectPalette", Brush.Objects), ("MonsterPalette", Brush.Monsters) })
            if (brushes.Index().FirstOrDefault(one => Driver.Words(brush).Contains(one.Item.Name)) is (var row, { }))
                game.Row(row, palette).Click("Choice");
    }

    private static void Paint(Driver game, MapEditor editor, string brush, StMMCellCord cell)
    {
        Choose(game, brush);
        Point(game, editor, cell);
        Click(game, PointerButton.Left);
    }

    /// <summary>
    /// "answer" is the text that must appear after SaveAs, be it success, refusal or a question,
    /// and "button" is what closes it.
    /// </summary>
    private static void SaveAs(Driver game, string name, string answer, string button = "Confirm")
    {
        game.Click("Menu");
        game.Type("NewFilename", name);
        game.Click("SaveAs");
        game.See(answer);
        game.Click(button);
        game.Run(0.5f);
    }

    private static void Leave(Driver game)
    {
        game.Run(0.5f);
        game.Key(Key.Escape);
        game.Click("QuitGame");
    }
}
