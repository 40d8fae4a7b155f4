using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Interface;

/// <summary>The parts that carry all others: windows of water with a page of paper, sheets, tooltips, and the bar at the top.</summary>
static class Panels
{
    const string Folder = "ui/kit";

    static Sprite Panel(string name, float width, float height, SKRect border, float outset, Action<SKCanvas> draw, float scale = 2) =>
        new($"{Folder}/{name}", draw)
        {
            Frame = new(-outset, -outset, width + outset, height + outset),
            Border = new(border.Left + outset, border.Top + outset, border.Right + outset, border.Bottom + outset),
            Outset = outset, Scale = scale,
        };

    public static IEnumerable<Sprite> Sprites()
    {
        yield return Panel("sheet", 80, 80, new(36, 36, 36, 38), 32, canvas => canvas.Sheet(0, 0, 80, 80, 32));
        yield return Panel("sheet_small", 60, 62, new(26, 26, 26, 28), 28, canvas => canvas.Sheet(0, 0, 60, 62, 22, null, 2.5f, 4, .8f));
        yield return new(Folder + "/sheet_tail", canvas =>
        {
            canvas.Stroke(Svg("M-11,-5 L0,13 L11,-5"), Blue.Line, 5);
            canvas.Fill(Polygon(-11, -7, 0, 11, 11, -7), Paper.Base);
        });
        yield return Panel("sheet_water", 50, 50, new(20, 20, 20, 22), 28, canvas => canvas.Sheet(0, 0, 50, 50, 18, Blue, 3, 4, .6f));
        // Corners that make a picture look round. There are two colours, for pictures on water and on paper.
        foreach (var (name, top, bottom) in new[] { ("water", Mix(Blue.Base, Blue.Light, .6f), Blue.Base), ("paper", Rgb(0xFFFDF7), Rgb(0xFFFBF2)) })
            yield return Panel("frame_" + name, 50, 50, new(20, 20, 20, 20), 0, canvas =>
            {
                canvas.Fill(Rect(0, 0, 50, 50, 0).Without(Rect(1, 1, 48, 48, 15)), Down(0, 50, top, bottom));
                canvas.Fill(Rect(0, 0, 50, 50, 16).Without(Rect(2.5f, 2.5f, 45, 45, 13.5f)), Blue.Line);
            });
        yield return Panel("list", 50, 60, new(20, 20, 20, 22), 28, canvas => canvas.Sheet(0, 0, 50, 60, 17, null, 2.5f, 3, .8f));
        yield return Panel("page", 60, 60, new(28, 28, 28, 28), 4, canvas => canvas.Page(new SKRect(0, 0, 60, 60)));
        yield return Panel("picture", 44, 44, new(18, 18, 18, 18), 3, canvas =>
        {
            canvas.Fill(Rect(-2.5f, -2.5f, 49, 49, 16.5f), Blue.Line);
            canvas.Fill(Rect(0, 0, 44, 44, 14), Down(0, 44, Rgb(0xE8FBFF), Rgb(0xBDF1FF), Rgb(0x7AD8F8)));
        });

        foreach (var (name, tone) in new[] { ("blue", Blue), ("sun", Sun), ("pink", Pink), ("grape", Grape), ("leaf", Leaf), ("teal", Teal), ("salmon", Salmon),
            ("tangerine", Tangerine) })
            yield return Panel("picture_" + name, 166, 143, new(32, 32, 32, 32), 0, canvas => DrawGlow(canvas, tone));
        yield return Panel("picture_wide", 166, 143, new(32, 32, 32, 32), 0, canvas => DrawGlow(canvas, Blue, hasShadow: false));
        // Rays lie between these two. Over the shadow, they would cut it into pieces.
        yield return Panel("picture_shine", 166, 143, new(32, 32, 32, 32), 0, canvas => DrawGlow(canvas, Sun, hasShadow: false));
        yield return Panel("picture_shadow", 166, 143, new(32, 32, 32, 32), 0, canvas => DrawShadow(canvas, Sun));

        // The waves in the head are stretched with the window, so a wide window has longer waves.
        const float width = 500, height = 190, head = 64;
        yield return Panel("window", width, height, new(44, 112, 44, 36), 42, canvas => DrawWindow(canvas, width, height, head), 1.5f);
        yield return new(Folder + "/window_bubbles", canvas => DrawBubbles(canvas));
        yield return Panel("tooltip", 48, 48, new(18, 18, 18, 18), 20, canvas => DrawTooltip(canvas, Rect(0, 0, 48, 48, 14), 48));
        yield return new(Folder + "/tooltip_tail", canvas =>
        {
            canvas.Stroke(Svg("M-10,-2 L0,13 L10,-2"), White, 5);
            canvas.Fill(Polygon(-10, -4, 0, 11, 10, -4), Ink);
        });
        yield return Panel("top_bar", 360, 60, new(1, 29, 1, 20), 0, DrawTopBar);
    }

    static void DrawWindow(SKCanvas canvas, float width, float height, float head)
    {
        const float corner = 34;
        canvas.Fill(Rect(4, 14, width - 8, height, corner), Shade.Alpha(.5f), 12);
        canvas.Fill(Rect(0, 0, width, height, corner), Blue.Line);
        canvas.Fill(Rect(3, 3, width - 6, height - 6, corner - 3), Mix(Blue.Dark, Shade, .12f));
        var frame = Rect(3, 3, width - 6, height - 13, corner - 3);
        canvas.Fill(frame, Linear(0, 0, 0, height, [Mix(Blue, Blue.Light, .35f), Blue, Mix(Blue, Blue.Dark, .45f)], [0, (head + 48) / height, 1]));
        using (canvas.Inside(frame))
        {
            canvas.Fill(Wave(-19, head * .62f, width + 40, 13, 103, 2000), Blue.Light.Alpha(.3f));
            canvas.Fill(Wave(-55, head * .92f, width + 100, 11, 137, 2000), Mix(Blue, Blue.Dark, .55f).Alpha(.3f));
        }
        canvas.Rim(frame, 0, 3, 0, White.Alpha(.75f));
    }

    static void DrawBubbles(SKCanvas canvas)
    {
        foreach (var (x, y, radius) in new[] { (-96, -10, 7), (-78, 10, 4), (-12, -12, 5), (44, 4, 9), (62, -14, 4), (118, -8, 6) })
        {
            canvas.Stroke(Circle(x, y, radius), White.Alpha(.45f), 2);
            canvas.Fill(Circle(x - radius * .3f, y - radius * .3f, radius * .24f), White.Alpha(.6f));
        }
    }

    static void DrawTooltip(SKCanvas canvas, SKPath box, float height)
    {
        canvas.Fill(box.Moved(0, 6), Shade.Alpha(.4f), 6);
        canvas.Stroke(box, White, 5);
        canvas.Fill(box, Down(0, height, Rgb(0x35467A), Ink));
    }

    static void DrawTopBar(SKCanvas canvas)
    {
        const float width = 360, height = 56;
        canvas.Fill(Rect(0, 0, width, height + 3), Blue.Line);
        canvas.Fill(Rect(0, 0, width, height), Down(0, height, Rgb(0x2AA2E6), Rgb(0x1C83D2), Rgb(0x176FBE)));
        using (canvas.Inside(Rect(0, 0, width, height)))
        {
            canvas.Fill(Wave(0, 36, width, 9, 180, 60), Blue.Light.Alpha(.16f));
            canvas.Fill(Wave(-60, 46, width + 120, 8, 180, 60), Rgb(0x0D4E9C, .25f));
            canvas.Fill(Rect(0, 0, width, 2), White.Alpha(.4f));
        }
    }

    /// <summary>
    /// Draws the ground behind goods. It has light in its middle, a shadow, and some bubbles in the corners, which stay round at any size.
    /// Goods beside the middle need a ground without the shadow.
    /// </summary>
    static void DrawGlow(SKCanvas canvas, Tone tone, bool hasShadow = true)
    {
        const float width = 166, height = 143, middle = width / 2;
        var picture = Rect(0, 0, width, height, 14);
        canvas.Fill(picture, Radial(middle, height * .48f, width * .67f,
            [Mix(tone.Light, White, .72f), Mix(tone.Light, White, .12f), Mix(tone.Light, tone.Base, .62f)], [0, .5f, 1]));
        (float, float, float)[] bubbles = [(14, height - 23, 8), (27, height - 8, 5), (width - 14, 22, 9), (width - 28, 9, 4), (width - 11, height - 26, 5)];
        using (canvas.Inside(picture))
            foreach (var (x, y, radius) in bubbles)
                canvas.Fill(Circle(x, y, radius), White.Alpha(.45f));
        canvas.Rim(picture, 0, 2.5f, 2, tone.Dark.Alpha(.4f));
        if (hasShadow)
            DrawShadow(canvas, tone);
    }

    static void DrawShadow(SKCanvas canvas, Tone tone) => canvas.Fill(Oval(85, 123, 36.5f, 5), Mix(tone.Dark, Shade, .5f).Alpha(.38f), 3);
}
