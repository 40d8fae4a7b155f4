/*
 * Takes screenshots of clothes and pictures from the tables, and of nine dressed players on a
 * match board. ShowAll gives each group to Pages, which creates a page object, calls a show method
 * for each thing, lets the small figures walk in, takes the shot and destroys the page. The show
 * methods put their objects on the shared _page, so they work only while Pages has one open.
 */
using System.Numerics;
using Kiv.Client.Figures;
using Kiv.Client.Match;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Engine.Templates;
using Kiv.Engine.Text;
using Kiv.Journeys.Board;
using Kiv.Tables.Chat;
using Kiv.Tables.Items;
using Kiv.Tables.Paths;
using Kiv.Tables.Texts;
using static Kiv.Client.Figures.JOVMeshCharacter;
using static Kiv.Tables.Items.ItemTableEnums.ItemType3;

namespace Kiv.Journeys.Wardrobe;

/// <summary>Shows all clothes on pages of the tour: the icon, a large figure as in a shop, and a small one as in a match.</summary>
sealed class WardrobeSheet(Driver game)
{
    const float Cell = 64, MatchSize = 1.15f * Cell;

    /// <summary>
    /// The layer for figures in a match, which must not be on the interface's layer. A camera of its own shows it at the same scale.
    /// </summary>
    const int BoardLayer = Layers.Default;

    /// <summary>
    /// One outfit per row. The position also selects the player on the board, so Rainbow = 5 there
    /// means the sixth row and must follow if rows are moved.
    /// </summary>
    static readonly int[][] Sets =
    [
        [120101, 120201, 120023], [120102, 120202, 120022], [120103, 120203, 120024], [120104, 120204, 120026], [120105, 120205, 120020],
        [900102, 900103, 900105], [900202, 900203, 900205], [900302, 900303], [900402, 900403],
    ];

    /// <summary>
    /// The page being built. Pages replaces it for each screenshot and destroys it afterwards,
    /// together with what was placed on it.
    /// </summary>
    SceneObject _page = null!;

    /// <summary>
    /// Sorts by region; the sort is stable, so items of one region stay in table order.
    /// </summary>
    static IEnumerable<ItemTable.ItemData> Worn(params EPartsEquipRegion[] regions) =>
        ItemTable.Get()!.Rows.Where(row => row.IsPartsItem() && regions.Contains((EPartsEquipRegion)row.Type3)).OrderBy(row => row.Type3);

    [Journey("Widgets")]
    static void Tries_on_the_whole_wardrobe(Driver game)
    {
        game.Prepare();
        // The height of 720 equals that of the layout in Pages, which puts the small figures at
        // the right spot beside the interface's objects.
        var camera = new SceneObject("Camera").Add<Camera>();
        (camera.Background, camera.Height) = (Color.Parse("#CDEFFF"), 720);
        new WardrobeSheet(game).ShowAll();
    }

    [Journey("Widgets")]
    static void Runs_over_a_board_in_every_set(Driver game)
    {
        // Player i gets the effect and the bubble with the ID FirstX + i, so nine sets need nine
        // consecutive IDs of both kinds.
        const int FirstEffect = 123001, FirstBubble = 121001, Rainbow = 5;
        var stage = game.Board(Boards.Open, players: Sets.Length, options: new MatchViewOptions
        {
            Slots = [.. Sets.Select((set, i) => new StSlotInfo((uint)i) { PartIDs = [.. set, FirstEffect + i], BalloonIDs = [FirstBubble + i] })],
        });
        for (var i = 0; i < Sets.Length; i++)
        {
            // Three players per line, four fields apart, with two fields between lines: player 5
            // stands at 9, 3.
            stage.Stand(i, 1 + i % 3 * 4, 1 + i / 3 * 2);
            stage.Bubble(i, 2 + i, 6, 1, 2);
        }
        game.Run(0.8f);
        for (var i = 0; i < Sets.Length; i++)
            stage.Walk(i, 90);
        game.Run(0.6f);
        game.Check(stage.Shown(Rainbow).Figure.Character!.Object.Get<JOVAfterImageMeshStaticBatchedEffect>()!.Copies.Any(), "a trail");
        game.Shot("sets on the board");
    }

    void ShowAll()
    {
        Pages("sets", Sets, 5, 2, (set, number, at) => Dress(set, 1 + number, at));
        // An item with a Type2 is shown on that character. The others go round characters 1 to 12,
        // so number 13 is worn by character 2.
        Pages("worn", Worn([.. JOVMeshCreator.MeshTypes]), 5, 2, (item, number, at) =>
        {
            Dress([item.ID], item.Type2 != 0 ? item.Type2 : 1 + number % 12, at);
            Label(item, at);
        });
        Pages("bubbles and footholds", Worn(EPartsEquipRegion.kBubble, EPartsEquipRegion.kFootHold), 4, 2, ShowDecoration);
        Pages("profile pictures", ResourcePathProfileImagesTable.Get()!.Rows.Where(row => row.Type == 1), 6, 3, ShowProfile);
        Pages("emoji", ChatBubbleEmojisTable.Get()!.Rows, 12, 6, (row, _, at) =>
            Animated($"Ingame/Emoji/images/{row.RootPath}/{row.EmojiPath}", row.FrameCount, at));
        Pages("stickers", ChatEmoticonsTable.Get()!.Rows, 11, 3, (row, _, at) =>
        {
            Picture($"UI/Icons/Emoticons/image/slice/{row.Path}", at + new Vector2(0, 30), 96);
            Picture($"UI/Icons/Emoticons/image/slice/{row.Path}", at - new Vector2(0, 50), 28);
        });
    }

    void Pages<T>(string title, IEnumerable<T> things, int columns, int rows, Action<T, int, Vector2> show)
    {
        // Numbers the things before cutting them into pages, so the number runs on: with ten per
        // page, place 3 of the second page has number 13.
        foreach (var (page, chunk) in things.Index().Chunk(columns * rows).Index())
        {
            _page = new SceneObject("Page") { Layer = Layers.Ui };
            // The origin is the middle of a 1280 by 720 page, and y points up. With five columns
            // and two rows, place 6 is in the second column and row, at -256, -180.
            foreach (var (place, (number, thing)) in chunk.Index())
                show(thing, number, new(1280f / columns * (place % columns + 0.5f) - 640, 360 - 720f / rows * (place / columns + 0.5f)));
            Walk(seconds: 1.3f);
            game.Shot($"{title} {page + 1}");
            _page.Destroy();
        }
    }

    /// <summary>Lets the small figures run in from the left, so that their trails are visible.</summary>
    void Walk(float seconds)
    {
        // The layer tells the small figures from the large ones, which stay where they are.
        var walkers = _page.FindAll<JOVMeshCharacter>().FindAll(figure => figure.Object.Layer == BoardLayer);
        var left = seconds;
        // The handler is removed when the method ends, before the page and its figures are
        // destroyed.
        using var walking = game.Host.On(FramePhase.Match, () =>
        {
            // Stops at 0 so that nobody runs past the goal. The offset is in cells: with 1.3
            // seconds left a figure is 3.9 cells to the left.
            left = MathF.Max(0, left - Driver.Frame);
            walkers.ForEach(walker => walker.Transform.Position = new(-3 * left, 0, 0));
        });
        game.Run(seconds);
    }

    void Dress(int[] items, int character, Vector2 at)
    {
        var large = Figure(character, items, _page, at + new Vector2(-34, -120), 190, facing: 192);
        large.SetLayerAll(Layers.Ui);
        large.SetShadow(JOVPartedMesh.EShadowType.kUI);
        large.PlayAnimation(EState.kStand);
        // Fails if an item was refused or pushed out by another one of the set.
        game.Equal(items.Length, large.ItemIdentifiers.Count());

        // The cell holds the place on the page and the scale of 64, because Walk overwrites the
        // small figure's own position. Inside it the figure's scale is 1.15, which gives 73.6
        // units on the page.
        var cell = new SceneObject("Cell", _page) { Transform = { Position = new(at + new Vector2(86, -150), 0), Scale = new(Cell) } };
        var small = Figure(character, items, cell, default, MatchSize / Cell, facing: 90);
        small.SetLayerAll(BoardLayer);
        small.SetShadow(JOVPartedMesh.EShadowType.kIngame);
        small.PlayAnimation(EState.kWalk);
    }

    /// <summary>
    /// Returns a dressed figure without a layer, shadow or state; the caller sets what it needs.
    /// The facing is in degrees around the vertical axis.
    /// </summary>
    static JOVMeshCharacter Figure(int character, int[] items, SceneObject parent, Vector2 at, float size, float facing)
    {
        var figure = JOVMeshCreator.Instance.CreateCharacter(character)!;
        JOVMeshCreator.Instance.MatchCharacterMeshByItemList(items, figure);
        figure.SetParent(parent);
        (figure.Transform.Position, figure.Transform.Scale) = (new(at, 0), new(size));
        figure.SetCharacterRotation(Quaternion.CreateFromAxisAngle(Vector3.UnitY, float.DegreesToRadians(facing)));
        return figure;
    }

    void ShowDecoration(ItemTable.ItemData item, int number, Vector2 at)
    {
        var isBubble = item.CheckBalloonItem();
        var path = isBubble ? ResourcePathBubblesTable.Get().GetResPath(item.ID) : ResourcePathDecorationUIsTable.GetTableRow(item.ID)!.ResPath;
        var thing = new TemplateFactory(game.Host.Resources, typeof(Host).Assembly).Create(path, _page)!;
        thing.SetLayerBelow(Layers.Ui);
        (thing.Transform.Position, thing.Transform.Scale) = (new(at + new Vector2(-20, isBubble ? -90 : -70), 0), new(isBubble ? 140 : 260));
        Label(item, at);
        if (isBubble)
        {
            // Size 0 keeps the sprite's own size, and the scale enlarges it by the 64 units of a
            // cell instead.
            var sprite = Picture(BubbleResPathTableExtension.GetBubbleSpritePath(item.ID), at + new Vector2(110, -110), 0);
            sprite.Transform.Scale = new(Cell);
            return;
        }
        // Decorations are shown with an undressed figure, again one of characters 1 to 12 in turn.
        var figure = Figure(1 + number % 12, [], _page, at + new Vector2(-20, -70), 170, facing: 180);
        figure.SetLayerAll(Layers.Ui);
        figure.SetSortingOrder(5);
    }

    void ShowProfile(ResourcePathProfileImagesTable.ResourcePathProfileImagesData picture, int number, Vector2 at)
    {
        // Rows of type 1 are the pictures and the rest serve as frames. There may be fewer frames
        // than pictures, so they are used in turn.
        var frames = ResourcePathProfileImagesTable.Get()!.Rows.Where(row => row.Type != 1).ToList();
        var frame = frames[number % frames.Count];
        // Shows the picture with its corners. On cards it is cut to a circle.
        Picture(picture.Path, at, 140);
        // An animated frame is shown by its last image, whose number has two digits: with 8 images
        // the path ends in /08.
        Picture(frame.FrameCount > 0 ? $"{frame.Path}/{frame.FrameCount:00}" : frame.Path, at, 186).SortOrder = 1;
    }

    void Animated(string folder, int frames, Vector2 at)
    {
        // Looks for the last image, so a frame count that is too high for the folder fails, and
        // then shows the first. These numbers have no leading zero.
        game.Check(game.Host.Resources.Exists($"{folder}/{frames}"), folder);
        Picture($"{folder}/1", at, 104);
    }

    void Label(ItemTable.ItemData item, Vector2 at)
    {
        Picture($"UI/Icons/Equipments/image/slice/{item.ID}", at + new Vector2(86, 130), 80).SortOrder = 9;
        var text = Place<TextRenderer>(at + new Vector2(-30, -160));
        text.Layout.Style = TextStyle.Default with { Size = 15, Color = Color.Parse("#22304D") };
        text.Text = I18N.Get(item.Name)!;
    }

    /// <param name="size">The picture's size. 0 keeps its own.</param>
    SpriteRenderer Picture(string path, Vector2 at, float size)
    {
        var picture = Place<SpriteRenderer>(at);
        picture.Sprite = game.Host.Resources.Load<Sprite>(path);
        // The path is the message of the check, so a failure names the missing picture.
        game.Check(picture.Sprite != null, path);
        picture.Size = size > 0 ? new(size) : null;
        return picture;
    }

    T Place<T>(Vector2 at) where T : Component, new() =>
        new SceneObject(typeof(T).Name, _page) { Layer = Layers.Ui, Transform = { Position = new(at, 0) } }.Add<T>();
}
