using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Events;

internal static class EventArt
{
    private const float Width = 884, BigHeight = 564, SmallHeight = 178;

    [Forge("events", "tools/Forge/Drawing")]
    private static void Make(ForgeContext context) => SpriteWriter.Write(context,
    [
        Prop("chest", c => c.Chest(Wood, false)), Prop("chest_open", c => c.Chest(Wood, true)), Prop("key", EventProps.Key), Prop("cup", EventProps.Cup),
        Prop("boat", EventProps.Boat), Prop("flag", c => c.Flag(Coral)), Prop("medal", c => c.Medal(Blue)), Prop("medal_premium", c => c.Medal(Grape)),
        Prop("bingo", EventProps.BingoCard), Prop("stamp", c => c.Toy(PuffyStar(0, 2, 46, 28), Sun, 3, 5)), Prop("card", DrawCardBack),
            Prop("fork", DrawSignpost),
        Prop("stop", c => c.Toy(Circle(0, 0, 44), Foam, 3, 6)), Prop("stop_reached", c => c.Toy(Circle(0, 0, 44), Sun, 3, 6)),
        .. Enumerable.Range(1, 6).Select(face => Prop($"die_{face}", c => c.Die(face))),
        .. new[] { Blue, Coral, Grape }.SelectMany((tone, place) =>
            new[] { Prop($"box_{place + 1}", c => c.Chest(tone, false)), Prop($"box_{place + 1}_open", c => c.Chest(tone, true)) }),
        Foothold("plain", Foam), Foothold("battle", Coral), Foothold("fork", Teal), Foothold("key", Grape), Foothold("goal", Sun),
        Banner("banner_comeback", BigHeight, Pink, EventProps.Boat, c => c.Chest(Coral, true), EventProps.Palm),
        Banner("banner_streak", BigHeight, Tangerine, c => c.Flag(Blue), EventProps.Calendar, EventProps.Cup),
        Banner("banner_month", BigHeight, Teal, c => c.Chest(Grape, false), EventProps.Calendar, c => c.Chest(Wood, true)),
        Banner("banner_island", BigHeight, Blue, EventProps.Palm, c => c.Die(5), EventProps.Boat),
        Banner("strip_pass", SmallHeight, Grape, EventProps.Cup, c => c.Medal(Blue), c => c.Chest(Blue, true)),
        Banner("strip_island", SmallHeight, Blue, EventProps.Palm, c => c.Die(5), EventProps.Boat),
        Banner("strip_bingo", SmallHeight, Leaf, EventProps.Key, EventProps.BingoCard, c => c.Chest(Coral, false)),
        new Sprite("ui/events/art/island", DrawIsland) { Frame = new(-1600, -1000, 1600, 1000), Scale = 0.6f },
    ]);

    private static Sprite Prop(string name, Action<SKCanvas> draw) => new($"ui/events/art/{name}", draw) { Frame = new(-54, -54, 54, 54), Scale = 3 };

    private static Sprite Foothold(string name, Tone tone) => new($"ui/events/art/land_{name}", canvas =>
    {
        canvas.Fill(Oval(0, 20, 74, 40), Shade.Alpha(.3f), 5);
        canvas.Toy(Oval(0, 12, 70, 42), Wood, 3, 4);
        canvas.Toy(Oval(0, -4, 70, 42), tone, 3, 7);
    })
    { Frame = new(-85, -70, 85, 70) };

    private static Sprite Banner(string name, float height, Tone tone, params Action<SKCanvas>[] props) => new($"ui/events/art/{name}", canvas =>
    {
        var (area, size) = (Rect(-Width / 2, -height / 2, Width, height, 22), Math.Min(2.9f, height / 125));
        using var inside = canvas.Inside(area);
        canvas.Fill(area, Painting.Radial(0, 0, Width / 1.7f, tone.Light, tone.Base));
        for (var ray = 0; ray < 16; ray++)
            canvas.Fill(Polygon(0, 0, 700, -65, 700, 65).Turned(ray * 22.5f, 0, 0), White.Alpha(.16f));
        for (var bit = 0; bit < height / 9; bit++)
        {
            var (x, y) = ((Painting.Scatter(bit + 1) - .5f) * Width, (Painting.Scatter(bit + 99) - .5f) * height);
            canvas.Fill(bit % 2 == 0 ? Star(x, y, 13, 6, 4) : Circle(x, y, 4 + bit % 7), (bit % 3 == 0 ? Sun.Light : White).Alpha(.7f));
        }
        foreach (var (place, prop) in props.Index())
            canvas.Put((place - 1) * 280, place == 1 ? -height / 16 : 0, place == 1 ? size : size * .72f, (place - 1) * 10, prop);
    })
    { Frame = new(-Width / 2, -height / 2, Width / 2, height / 2), Scale = 1 };

    private static void DrawCardBack(SKCanvas canvas)
    {
        canvas.Toy(Rect(-36, -50, 72, 100, 9), Grape, 2, 3);
        canvas.Stroke(Rect(-30, -44, 60, 87, 6), Sun, 1.5f);
        canvas.Put(0, 0, .6f, 0, EventProps.Key);
    }

    private static void DrawSignpost(SKCanvas canvas)
    {
        canvas.Toy(Rect(-5, -44, 10, 88, 4), Wood, 2.5f, 2);
        canvas.Toy(Polygon(-26, -40, 26, -40, 42, -27, 26, -14, -26, -14), Sun, 3, 3);
        canvas.Toy(Polygon(26, -8, -26, -8, -42, 5, -26, 18, 26, 18), Paper, 3, 3);
    }

    /// <summary>Draws the ring and its two shortcuts. They run below the lands of the template UI/Events/Island/map.</summary>
    private static void DrawIsland(SKCanvas canvas)
    {
        canvas.Fill(Rect(-1600, -1000, 3200, 2000), Painting.Radial(0, 0, 1900, Teal.Light, Blue.Base, Blue.Base));
        for (var wave = 0; wave < 160; wave++)
            canvas.Stroke(Svg("M-30,0 Q-15,14 0,0 Q15,14 30,0").Moved(Painting.Scatter(wave + 1) * 3200 - 1600, Painting.Scatter(wave + 300) * 2000 - 1000),
                White.Alpha(.5f), 6);
        canvas.Fill(Coast(1300, 800), White.Alpha(.45f));
        canvas.Toy(Coast(1250, 750), Sand, 7, 24);
        canvas.Toy(Coast(1150, 670), Leaf, 5, 18);
        foreach (var road in new[] { Oval(0, 0, 1000, 560), Line(-707, 396, -500, -485), Line(707, -396, 500, 485) })
        {
            canvas.Stroke(road, Sand.Dark, 70);
            canvas.Stroke(road, Sand, 58);
            canvas.Dashes(road, Wood, 9, 18, 22, SKStrokeCap.Round);
        }
        canvas.Toy(Oval(0, 40, 330, 190), Sand, 5, 10);
        canvas.Toy(Oval(0, 40, 280, 150), Blue, 5, 14);
        canvas.Toy(Oval(0, 50, 130, 64), Sand, 4, 8);
        canvas.Put(0, -10, 1.9f, 0, c => c.Chest(Wood, true));
        foreach (var (x, y) in new[] { (-300, -270), (-120, -340), (130, -320), (340, -230), (-390, 190), (-200, 320), (220, 300), (-800, -40), (800, 20) })
            canvas.Put(x, y, 1.9f, x % 7, EventProps.Palm);
        canvas.Put(-1330, -640, 2.2f, -6, EventProps.Boat);
        canvas.Put(260, 830, 2.2f, 5, EventProps.Boat);
    }

    private static SKPath Coast(float width, float height) => Blob([.. Enumerable.Range(0, 22).SelectMany(step =>
    {
        var ((sin, cos), bulge) = (SinCos(step * 360f / 22), 1 + Painting.Scatter(step + 7) * .07f);
        return new[] { cos * width * bulge, sin * height * bulge };
    })]);
}
