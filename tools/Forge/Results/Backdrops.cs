/*
 * Paints wide landscapes for the results and cuts season banners from one of them. Themes returns
 * a full picture for each landscape, and Banner shows a strip of the beach by day or in the
 * evening. The scenes share one coordinate space of Width by Height and are painted from back to
 * front, beginning with a fill of the whole canvas. DrawSky, DrawTree and DrawPalm are the parts
 * they are built from. Scatter spreads things out by seed, and adding an offset to the seed gives
 * position and size different values.
 */
using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Results;

/// <summary>The landscapes behind the results, one for each theme of maps. They are soft, so that the figures stand out.</summary>
internal static class Backdrops
{
    private const float Width = 1280, Height = 720;

    public static IEnumerable<Sprite> Themes() => [Theme("forest", DrawForest), Theme("beach", canvas => DrawBeach(canvas, false)), Theme("sea", DrawSea)];

    public static Sprite Banner(string path, bool isEvening) => new(path, canvas =>
    {
        // The clip is set before scaling, so its size and corner radius are in banner units.
        using var cut = canvas.Inside(Rect(0, 0, 732, 240, 20));
        // Shrinks the scene to the banner's width, about .57, which makes it 412 high. Moving it
        // up by 130 shows the scene from about y = 227 to 647, with the sun, the horizon and the
        // shore.
        using var placed = canvas.At(0, -130, 732 / Width);
        DrawBeach(canvas, isEvening);
    }) { Frame = new(0, 0, 732, 240) };

    private static Sprite Theme(string name, Action<SKCanvas> draw) =>
        new($"ui/jovscenes/maptheme/image/background/map_theme_{name}", draw) { Frame = new(0, 0, Width, Height), Scale = 1.25f };

    private static void DrawForest(SKCanvas canvas)
    {
        DrawSky(canvas, Rgb(0x59BDF5), Rgb(0xD9F7EE));
        canvas.Fill(Oval(250, 560, 560, 220).With(Oval(1050, 570, 620, 260)), Rgb(0x9FE0B0));
        // 13 trees, 108 apart, run from x = -10 to 1286, so the row leaves no gap at either edge.
        for (var tree = 0; tree < 13; tree++)
            DrawTree(canvas, tree * 108 - 10, 470 + 30 * Scatter(tree), .7f + .3f * Scatter(tree + 20), Rgb(0x6CCB92));
        canvas.Fill(Oval(640, 790, 1000, 290), Down(500, Height, Rgb(0xA6E87F), Rgb(0x54C468)));
        // The two big trees stand at the sides and leave the middle free for the figures.
        DrawTree(canvas, 30, 610, 2.3f, Rgb(0x3FB573));
        DrawTree(canvas, 1255, 620, 2.1f, Rgb(0x3FB573));
        for (var flower = 0; flower < 30; flower++)
        {
            var (x, y) = (Width * Scatter(flower + 40), 590 + 120 * Scatter(flower + 80));
            canvas.Fill(Star(x, y, 9, 5, 5, -90, 3), flower % 3 == 0 ? Pink.Light : White);
            canvas.Fill(Circle(x, y, 3), Sun.Base);
        }
    }

    /// <summary>
    /// Evening changes the colours of sky and sea and the height of the sun; everything else is
    /// shared, so an edit here shows in the theme and in both banners.
    /// </summary>
    private static void DrawBeach(SKCanvas canvas, bool isEvening)
    {
        DrawSky(canvas, Rgb(isEvening ? 0x7A5CD6u : 0x45B5F5), Rgb(isEvening ? 0xFFB887u : 0xDDF6FF));
        canvas.Fill(Circle(960, isEvening ? 400 : 290, 120), Rgb(0xFFF3B0, .6f), 30);
        canvas.Fill(Circle(960, isEvening ? 400 : 290, 66), Sun.Light);
        // Must follow the sun. In the evening the sun reaches down to y = 466 and the sea, from
        // 410, hides its lower part; by day it ends at 356, clear of the water.
        canvas.Fill(Rect(0, 410, Width, 310), Down(410, 600, Rgb(isEvening ? 0x6A63CFu : 0x2FA8EA), Rgb(isEvening ? 0xE58FB4u : 0x7FE9E4)));
        for (var glint = 0; glint < 26; glint++)
            canvas.Fill(Rect(Width * Scatter(glint), 425 + 130 * Scatter(glint + 50), 30 + 50 * Scatter(glint + 90), 4, 2), Rgb(0xFFFFFF, .45f));
        canvas.Fill(Wave(-40, 572, Width + 200, 9, 210, 200), Rgb(0xFFFFFF, .85f));
        // The sand starts 20 lower than the white wave before it, which leaves a strip of foam
        // along the shore.
        canvas.Fill(Wave(-110, 592, Width + 300, 8, 260, 200), Down(590, Height, Sand.Base, Rgb(0xF7CF8C)));
        DrawPalm(canvas, 70, 650, 8);
        DrawPalm(canvas, 1225, 660, -10);
        for (var star = 0; star < 7; star++)
            canvas.Fill(PuffyStar(120 + star * 175, 640 + 60 * Scatter(star + 7), 14, 7, 70 * Scatter(star)), star % 2 == 0 ? Salmon.Light : White);
    }

    private static void DrawSea(SKCanvas canvas)
    {
        canvas.Fill(Rect(0, 0, Width, Height), Down(0, Height, Rgb(0x4FD0EE), Rgb(0x2B86D8), Rgb(0x3549A8)));
        for (var ray = 0; ray < 7; ray++)
            canvas.Fill(Polygon(ray * 210, -20, ray * 210 + 70, -20, ray * 230 - 10, 600, ray * 230 - 170, 600),
                Down(0, 600, Rgb(0xFFFFFF, .26f), Rgb(0xFFFFFF, 0)));
        canvas.Fill(Oval(220, 680, 460, 170).With(Oval(1080, 690, 480, 200)), Rgb(0x3A5DB8));
        Tone[] corals = [Pink, Teal, Tangerine, Grape];
        for (var plant = 0; plant < 12; plant++)
        {
            // Plants grow towards the sides: the two in the middle get a scale of .81, the
            // outermost 1.91.
            using var placed = canvas.At(plant * 116, 680, .7f + Math.Abs(plant - 5.5f) * .22f, 20 * Scatter(plant) - 10);
            // Shape goes by odd or even and colour by the remainder of 4, so Pink and Tangerine
            // are always the branched coral, Teal and Grape the wavy one.
            canvas.Fill(Tube(plant % 2 == 0 ? "M0,0 L0,-110 M0,-30 Q-40,-35 -38,-85 M0,-50 Q36,-52 34,-100" : "M0,0 Q-22,-40 0,-75 T0,-150", 18),
                Mix(corals[plant % corals.Length].Base, Rgb(0x3A6FCB), .3f));
        }
        // Painted after the plants to cover their feet at y = 680.
        canvas.Fill(Wave(-60, 650, Width + 300, 10, 330, 120), Down(640, Height, Rgb(0xB9C6E8), Rgb(0x8C93D2)));
        for (var bubble = 0; bubble < 34; bubble++)
            canvas.Stroke(Circle(Width * Scatter(bubble + 11), 600 * Scatter(bubble + 61), 5 + 14 * Scatter(bubble + 31)), Rgb(0xFFFFFF, .4f), 2.5f);
    }

    private static void DrawSky(SKCanvas canvas, SKColor top, SKColor horizon)
    {
        canvas.Fill(Rect(0, 0, Width, Height), Down(0, 440, top, horizon));
        for (var cloud = 0; cloud < 6; cloud++)
        {
            using var placed = canvas.At(60 + cloud * 235, 60 + 270 * Scatter(cloud + 3), .7f + .6f * Scatter(cloud));
            canvas.Fill(Union(Rect(-90, 0, 180, 40, 20), Circle(-30, 0, 34), Circle(22, -6, 42)), Rgb(0xFFFFFF, .6f));
        }
    }

    private static void DrawTree(SKCanvas canvas, float x, float y, float size, SKColor leaves)
    {
        // The origin is near the foot of the trunk and the crown reaches about 192 units above it,
        // so size 2.3 makes a tree of some 440 units.
        using var placed = canvas.At(x, y, size);
        canvas.Fill(Rect(-10, -90, 20, 120, 6), Mix(Wood.Base, leaves, .3f));
        canvas.Fill(Union(Circle(-38, -95, 42), Circle(38, -95, 42), Circle(0, -140, 52), Circle(0, -90, 40)), Down(-190, -50, Lit(leaves, .35f), leaves));
    }

    private static void DrawPalm(SKCanvas canvas, float x, float y, float lean)
    {
        using var placed = canvas.At(x, y, 1, lean);
        canvas.Fill(Tube("M0,0 Q-16,-180 0,-350", 30), Wood.Base);
        // Each frond is an oval beside the top of the trunk, turned about that top in steps of 46
        // degrees from 25 to -205.
        for (var frond = 0; frond < 6; frond++)
            canvas.Fill(Oval(80, -350, 88, 24).Turned(25 - frond * 46, 0, -350), frond % 2 == 0 ? Leaf.Base : Rgb(0x36B86C));
    }
}
