using Kiv.Forge.Drawing;
using Kiv.Forge.Interface;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Match;

/// <summary>
/// Items that players can pick up, in a box of 64 units. A white edge like a sticker's and a pale glow make them visible on the board.
/// </summary>
static class Items
{
    /// <summary>The pictures by their names in the item table.</summary>
    static readonly Dictionary<string, Action<SKCanvas>> Pictures = new()
    {
        ["bubble"] = DrawBubble, ["power"] = DrawPower, ["speed"] = DrawShoe,
        ["kick"] = Powers.DrawBoot, ["throw"] = Powers.DrawGlove, ["superman"] = DrawStar,
        ["ghost_cape"] = Powers.DrawGhost, ["red_devil"] = Powers.DrawDevil, ["ultra_bubble"] = Powers.DrawRoyalBubble,
        ["drink"] = canvas => Drinks.Draw(canvas, Teal, large: false), ["drink_large"] = canvas => Drinks.Draw(canvas, Teal, large: true),
        ["super_drink"] = canvas => Drinks.Draw(canvas, Grape, large: false), ["super_drink_large"] = canvas => Drinks.Draw(canvas, Grape, large: true),
        ["turtle"] = canvas => Rides.DrawTurtle(canvas, super: false), ["turtle_super"] = canvas => Rides.DrawTurtle(canvas, super: true),
        ["owl"] = Rides.DrawOwl, ["ufo"] = canvas => Rides.DrawSaucer(canvas, broken: false), ["ufo_broken"] = canvas => Rides.DrawSaucer(canvas, broken: true),
        ["pearl"] = canvas => Treasures.DrawPearl(canvas, 12), ["pearl_big"] = Treasures.DrawShell, ["pearl_huge"] = Treasures.DrawCrown,
        ["pearl_star"] = Lucky(DrawStar), ["pearl_devil"] = Lucky(Powers.DrawDevil), ["pearl_shoe"] = Lucky(DrawShoe),
        ["pearl_drink"] = Lucky(canvas => Drinks.Draw(canvas, Teal, large: false)),
        ["pearl_super_drink"] = Lucky(canvas => Drinks.Draw(canvas, Grape, large: false)),
        ["toad"] = Mount("toad"), ["ostrich"] = Mount("ostrich"), ["octopus"] = Mount("octopus"), ["hippo"] = Mount("hippo"),
        ["acorn"] = Treasures.DrawAcorn, ["ball"] = Treasures.DrawBall, ["vaccine"] = DrawVaccine, ["coin"] = DrawCoin,
    };

    public static readonly SKPath Shoe = Blob(13, 38, 15, 24, 24, 19, 29, 24, 38, 30, 50, 33, 53, 41, 46, 46, 20, 46);

    public static IEnumerable<Sprite> Sprites(string folder)
    {
        foreach (var (name, draw) in Pictures)
            yield return new($"{folder}/{name}", canvas =>
            {
                canvas.Translate(-32, -32);
                canvas.Fill(Circle(32, 29, 25), Rgb(0xFFF6C4, .589f), 4);
                draw(canvas);
            });
    }

    /// <summary>Draws the white edge around all parts of an item. Call this first.</summary>
    public static void Sticker(this SKCanvas canvas, params SKPath[] parts) => canvas.Stroke(Union(parts), White, 8.5f);

    /// <summary>Draws a pearl on a lucky leaf. Besides its point it brings a gift, which is shown too.</summary>
    static Action<SKCanvas> Lucky(Action<SKCanvas> gift) => canvas =>
    {
        Treasures.DrawLuckyPearl(canvas, 25, 26);
        using var place = canvas.At(45, 42, .56f);
        canvas.Translate(-32, -30);
        gift(canvas);
    };

    static Action<SKCanvas> Mount(string name) => canvas =>
    {
        using var place = canvas.At(32, 29, .76f);
        Skills.Mounts.Pictures[name](canvas);
    };

    static void DrawBubble(SKCanvas canvas)
    {
        canvas.Sticker(Circle(30, 31, 17), Circle(45, 17, 8.5f));
        Bubbles.Ball(canvas, 30, 31, 16);
        var plus = Union(Edges(42.6f, 10, 47.4f, 24, 1.6f), Edges(38, 14.6f, 52, 19.4f, 1.6f));
        canvas.Stroke(plus, Ink, 3.6f);
        canvas.Fill(plus, Sun);
    }

    static void DrawPower(SKCanvas canvas)
    {
        var drop = Teams.Drop(32, 28, 19);
        canvas.Sticker(drop);
        canvas.Plump(drop, Rgb(0x27B4F2), 1, 2.6f);
        canvas.Fill(Oval(25, 33, 3, 6, 18), White.Alpha(.9f));
        var arrow = Union(
            Edges(30, 22, 34, 42, 2),
            Polygon(32, 16.5f, 39.5f, 26, 24.5f, 26).Rounded(2),
            Polygon(32, 47, 39.5f, 38, 24.5f, 38).Rounded(2));
        canvas.Stroke(arrow, Blue.Dark, 2.4f);
        canvas.Fill(arrow, White);
    }

    static void DrawShoe(SKCanvas canvas)
    {
        canvas.Sticker(Shoe, Blob(6, 22, 14, 15, 24, 17, 22, 26, 12, 29));
        canvas.Plump(Shoe, Coral, 1, 2.6f);
        using (canvas.Inside(Shoe))
        {
            canvas.Fill(Edges(8, 40.5f, 60, 50), Paper);
            canvas.Stroke(Curve(8, 40, 32, 40, 58, 40), Outline(Coral), 1.8f);
        }
        DrawLaces(canvas, White, 2.4f);
        canvas.Stroke(Shoe, Outline(Coral), 2.6f);
        var wing = Blob(21, 31, 10, 30, 5, 24, 11, 24, 6, 18, 14, 19, 12, 13, 20, 17, 25, 24);
        canvas.Plump(wing, FoamWhite, .6f, 2.4f, Outline(Blue));
    }

    public static void DrawLaces(SKCanvas canvas, SKColor color, float width)
    {
        canvas.Stroke(Curve(27, 29, 30, 28, 32, 25), color, width);
        canvas.Stroke(Curve(32, 31.5f, 35, 30.5f, 37, 27.5f), color, width);
    }

    static void DrawCoin(SKCanvas canvas)
    {
        canvas.Sticker(Circle(32, 30, 17));
        canvas.DrawIcon(Icon.Coin, 32, 30, .66f);
    }

    static void DrawVaccine(SKCanvas canvas)
    {
        var (bottle, cork) = (Union(Circle(32, 35, 16), Edges(26, 12, 38, 28, 3)), Edges(24, 7, 40, 15, 3));
        canvas.Sticker(bottle, cork);
        canvas.Plump(bottle, Leaf, 1, 2.6f);
        canvas.Plump(cork, Wood, .5f, 2.4f);
        canvas.Fill(Union(Edges(29, 26, 35, 44, 2), Edges(23, 32, 41, 38, 2)), White);
    }

    static void DrawStar(SKCanvas canvas)
    {
        var star = Star(32, 30, 21, 12.5f, 5, -90, 7);
        canvas.Sticker(star);
        canvas.Plump(star, Sun, 1.1f, 2.8f);
        canvas.Fill(Oval(26.5f, 28, 2, 3), Ink);
        canvas.Fill(Oval(37.5f, 28, 2, 3), Ink);
        canvas.Stroke(Curve(29, 33, 32, 36, 35, 33), Ink, 1.8f);
        canvas.Shine(27, 20, 3.6f, 2, -30);
    }
}
