using Kiv.Forge.Drawing;
using Kiv.Forge.Interface;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Match;

/// <summary>
/// Signs for the modes and for what counts in them, drawn in the style of items. Each one fits into a box of 64 units around 0, 0.
/// </summary>
static class ModeIcons
{
    /// <summary>The signs by the rule that decides the match.</summary>
    static readonly Dictionary<string, Action<SKCanvas>> Rules = new()
    {
        ["splash"] = DrawSplash, ["dry"] = DrawUmbrellaStand, ["bounty"] = DrawBounty, ["pearl"] = canvas => Treasures.DrawPearl(canvas, 24),
        ["acorn"] = Treasures.DrawAcorn, ["ball"] = Treasures.DrawBall, ["sandbar"] = DrawSandbar, ["tag"] = Powers.DrawDevil,
        ["survival"] = Treasures.DrawCrown, ["coop"] = DrawHands, ["lives"] = DrawLives,
    };

    public static IEnumerable<Sprite> Sprites(string folder) =>
        Rules.Select(rule => new Sprite($"{folder}/rule_{rule.Key}", canvas => Draw(canvas, rule.Key)) { Scale = 4 });

    static readonly (string Theme, float Column, float Row)[] Places =
        [("forest", 5.6f, 4.9f), ("beach", 10.7f, 6.9f), ("sea", 3, 4.2f), ("forest", 10.4f, 6.8f), ("beach", 6.2f, 4.6f)];

    /// <summary>For each rule, a part of a theme's scene with the rule's sign in the corner.</summary>
    public static IEnumerable<Sprite> Pictures(string folder, SpriteSet sprites)
    {
        foreach (var (index, rule) in Rules.Keys.Index())
        {
            yield return new($"{folder}/mode_{rule}", canvas =>
            {
                DrawPlace(canvas, sprites, Places[index % Places.Length]);
                using (canvas.At(138, 62, 1.7f))
                    Draw(canvas, rule);
            })
            { Frame = new(-200, -120, 200, 120) };
        }
    }

    /// <summary>The pictures for the ways to practise: a part of a scene with a large sign in the middle.</summary>
    public static IEnumerable<Sprite> PracticePictures(string folder, SpriteSet sprites)
    {
        (string Name, int Place, string Sign)[] ways =
            [("custommatch", 1, "skill_slot"), ("trainingroom", 0, "quest"), ("practice", 2, "training")];
        return ways.Select(way => new Sprite($"{folder}/lobby_btn_{way.Name}", canvas =>
        {
            DrawPlace(canvas, sprites, Places[way.Place]);
            canvas.Toy(Circle(0, 0, 72), Paper, 3, 6);
            using (canvas.At(0, -2, 1.7f))
                Supplies.Features.Pictures[way.Sign](canvas);
        })
        { Frame = new(-200, -120, 200, 120) });
    }

    /// <summary>The picture for "any map": parts of four scenes behind a question mark.</summary>
    public static Sprite RandomMap(string path, SpriteSet sprites) => new(path, canvas =>
    {
        using var corners = canvas.Inside(Rect(-200, -120, 400, 240, 22));
        foreach (var (i, place) in Places.Take(4).Index())
        {
            var quarter = Rect(i % 2 * 200 - 200, i / 2 * 120 - 120, 200, 120);
            using (canvas.Inside(quarter))
            using (canvas.At(i % 2 * 200 - 100, i / 2 * 120 - 60))
                DrawPlace(canvas, sprites, place);
        }
        using (canvas.At(0, 0, 2.4f))
            Catalogue.DrawUnknown(canvas);
    })
    { Frame = new(-200, -120, 200, 120) };

    static void DrawPlace(SKCanvas canvas, SpriteSet sprites, (string Theme, float Column, float Row) place)
    {
        var (x, y) = BoardPicture.Middle(place.Column, place.Row);
        using (canvas.At(-x, -y))
            Scene.Draw(new SpriteStage(canvas, sprites), place.Theme);
    }

    public static void Draw(SKCanvas canvas, string rule)
    {
        using var place = canvas.At(-32, -30);
        Rules[rule](canvas);
    }

    static void DrawSplash(SKCanvas canvas)
    {
        var splash = Star(32, 30, 25, 16, 9, 12, 5);
        canvas.Sticker(splash);
        canvas.Stroke(splash, Mix(Blue.Dark, Ink, .42f), 3);
        canvas.Fill(splash, Radial(32, 30, 26, White, Rgb(0xD8F7FF), Blue.Light, Blue));
        canvas.Rim(splash, -1.5f, -3, 2, Blue.Dark.Alpha(.4f));
        var star = Star(32, 30, 9, 5, 5);
        canvas.Stroke(star, Outline(Tangerine), 3);
        canvas.Fill(star, Sun);
    }

    static void DrawUmbrellaStand(SKCanvas canvas)
    {
        var cloth = Svg("M5,32 C6,12 20,5 32,5 C44,5 58,12 59,32 C54,27 46,27 41,32 C37,27 27,27 23,32 C18,27 10,27 5,32 Z");
        const string stick = "M32,26 L32,46 C32,55 44,55 44,46";
        canvas.Sticker(cloth, Tube(stick, 4));
        canvas.Stroke(Svg(stick), Outline(Coral), 8);
        canvas.Stroke(Svg(stick), Sand, 3.4f);
        canvas.Plump(cloth, Coral, 1.1f, 2.8f);
        using (canvas.Inside(cloth))
            canvas.Fill(Svg("M32,2 C23,10 22,22 23,36 L41,36 C42,22 41,10 32,2 Z"), Paper);
        canvas.Stroke(cloth, Outline(Coral), 2.8f);
        canvas.Shine(16, 16, 4, 2, -45);
    }

    /// <summary>Draws a star for points. A coin would look like money.</summary>
    static void DrawBounty(SKCanvas canvas)
    {
        var star = PuffyStar(32, 32, 26, 15);
        canvas.Sticker(star);
        canvas.Plump(star, Sun, 1.2f, 2.8f, Outline(Tangerine));
        canvas.Shine(27, 18, 4, 2, -50);
    }

    static void DrawSandbar(SKCanvas canvas)
    {
        var island = Oval(32, 42, 26, 11);
        var flag = Svg("M30,6 L54,13 L30,21 Z").Puffed(3);
        canvas.Sticker(island, flag, Edges(27, 4, 32, 42, 2));
        canvas.Plump(Oval(32, 44, 26, 10), Blue, .8f, 2.8f);
        canvas.Plump(Oval(32, 40, 20, 7.5f), Sand, .8f, 2.6f);
        canvas.Plump(Edges(27, 4, 32, 41, 2), Wood, .4f, 2.4f);
        canvas.Plump(flag, Coral, .8f, 2.6f);
    }

    static void DrawLives(SKCanvas canvas)
    {
        SKPath[] hearts = [Teams.Heart(32, 17, 12.5f), Teams.Heart(17, 40, 12.5f), Teams.Heart(47, 40, 12.5f)];
        canvas.Sticker(hearts);
        foreach (var heart in hearts)
            canvas.Plump(heart, Coral, 1, 2.6f);
        foreach (var (x, y) in new[] { (25, 11), (10, 34), (40, 34) })
            canvas.Shine(x, y, 2.8f, 1.5f, -40);
    }

    static void DrawHands(SKCanvas canvas)
    {
        var heart = Teams.Heart(32, 30, 20);
        canvas.Sticker(heart);
        canvas.Plump(heart, Pink, 1.2f, 2.8f);
        foreach (int side in new[] { -1, 1 })
        {
            canvas.Fill(Oval(32 + side * 7, 27, 2.6f, 3.8f), Ink);
            canvas.Fill(Circle(32 + side * 7 - .9f, 25.6f, 1), White);
        }
        canvas.Stroke(Curve(28, 34, 32, 38, 36, 34), Ink, 2);
        canvas.Shine(20, 19, 4, 2, -40);
    }
}
