using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Interface;

enum Good { Ball, Duckling, Hat, Crab, Flower }

/// <summary>Pictures of the shop's goods. Each one fits into a box of 100 units around 0, 0.</summary>
static class Goods
{
    static readonly Tone Plastic = new(White, Rgb(0xFFFDF8), Rgb(0xC9C0EE));

    public static void Draw(SKCanvas canvas, Good good, float x, float y, float scale, float outline = 2.6f)
    {
        outline /= scale;
        using var place = canvas.At(x, y, scale);
        switch (good)
        {
            case Good.Ball: DrawBall(canvas, outline); break;
            case Good.Duckling: DrawDuckling(canvas, outline); break;
            case Good.Hat: DrawHat(canvas, outline); break;
            case Good.Crab: DrawCrab(canvas, outline); break;
            case Good.Flower: DrawFlower(canvas, outline); break;
        }
    }

    static void DrawBall(SKCanvas canvas, float outline)
    {
        var ball = Circle(0, 0, 38);
        canvas.Toy(ball, Plastic, outline, 6, Coral.Line);
        using (canvas.Inside(ball))
            foreach (var (stripe, tone) in new[]
            {
                ("M-8,-14 C-30,-20 -44,-8 -50,6 L-46,-44 L-20,-48 C-10,-40 -6,-28 -8,-14 Z", Coral),
                ("M-8,-14 C10,-30 24,-34 46,-26 L52,12 C34,-6 14,-12 -8,-14 Z", Blue),
                ("M-8,-14 C-16,8 -10,28 4,44 L36,38 C20,24 4,6 -8,-14 Z", Sun),
            })
                canvas.Fill(Svg(stripe), Radial(-14, -16, 62, Mix(tone.Base, tone.Light, .6f), tone.Base, tone.Dark));
        canvas.Rim(ball, -5, -7, 5, Shade.Alpha(.28f));
        canvas.Fill(Circle(-8, -14, 5), White);
        canvas.Gloss(-19, -23, 7);
    }

    static void DrawDuckling(SKCanvas canvas, float outline)
    {
        Props.LyingRing(canvas, 6, 17, .345f, Sun, outline, striped: false);
        Props.DuckHead(canvas, -17, -7, .7f, outline / .7f);
    }

    static void DrawHat(SKCanvas canvas, float outline)
    {
        var crown = Svg("M-26,14 C-28,-20 -14,-30 0,-30 C14,-30 28,-20 26,14 C14,21 -14,21 -26,14 Z");
        canvas.Toy(Oval(0, 16, 45, 18), Sand, outline, 5);
        canvas.Toy(crown, Sand, outline, 6);
        using (canvas.Inside(crown)) canvas.Stroke(Svg("M-32,3 C-14,12 14,12 32,3"), Coral, 11);
        canvas.Toy(Svg("M16,8 C22,-4 34,-4 32,6 C42,8 38,20 28,16 C20,20 12,16 16,8 Z"), Pink, outline * .8f, 2);
        canvas.Gloss(-12, -17, 6, .7f);
    }

    static void DrawCrab(SKCanvas canvas, float outline)
    {
        foreach (int side in new[] { -1, 1 })
        {
            var legs = Svg($"M{side * 22},20 L{side * 34},30 M{side * 14},24 L{side * 20},36");
            canvas.Stroke(legs, Coral.Line, 6 + outline * 2);
            canvas.Stroke(legs, Coral.Dark, 6);
            canvas.Toy(Tube($"M{side * 26},6 L{side * 38},-6", 8), Coral, outline, 2);
            var claw = Oval(side * 39, -19, 13, 14).Without(Polygon(side * 39 - 5, -36, side * 39, -17, side * 39 + 5, -36));
            canvas.Toy(claw, Coral, outline, 3);
        }
        canvas.Toy(Svg("M-32,8 C-34,-16 -14,-22 0,-22 C14,-22 34,-16 32,8 C30,26 14,30 0,30 C-14,30 -30,26 -32,8 Z"), Coral, outline, 6);
        foreach (int side in new[] { -1, 1 })
        {
            canvas.Fill(Oval(side * 20, 12, 6, 4), Rgb(0xFF3F6A, .6f), 1.5f);
            canvas.Fill(Oval(side * 11, 1, 6.5f, 9), Props.EyeColor);
            canvas.Fill(Circle(side * 11 - 2, -3, 2.8f), White);
        }
        canvas.Stroke(Svg("M-5,13 Q0,18 5,13"), Rgb(0x8A2452), 2.6f);
        canvas.Gloss(-16, -12, 5, .8f);
    }

    static void DrawFlower(SKCanvas canvas, float outline)
    {
        for (int i = 0; i < 6; i++)
        {
            var (sin, cos) = SinCos(i * 60);
            canvas.Toy(Circle(cos * 19, sin * 19, 13), Pink, outline, 3);
        }
        canvas.Toy(Circle(0, 0, 13), Sun, outline, 3);
    }
}
