using Kiv.Forge.Drawing;
using Kiv.Forge.Match;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.HudSigns;

/// <summary>Small signs, gauges and medals for the interface over a match. The game tints those that are white.</summary>
static class HudArt
{
    const string Folder = "ui/ingame/";

    /// <summary>For signs that loading screens show large.</summary>
    const float LargeScale = 6;

    static readonly SKColor Night = Rgb(0x322F7E);
    static readonly Tone Silver = new(White, Rgb(0xD5E2F2), Rgb(0x8E9FC4));

    [Forge("hud", "tools/Forge/Drawing", "tools/Forge/Match")]
    static void Make(ForgeContext context) => SpriteWriter.Write(context, [.. Signs(), .. Gauges(), .. Medals(), .. StatIcons()]);

    static IEnumerable<Sprite> Signs()
    {
        yield return new(Folder + "disc", canvas =>
        {
            canvas.Fill(Circle(0, 0, 21), Rgb(0x505070));
            canvas.Fill(Circle(0, 0, 19), White);
        });
        yield return new(Folder + "heart", canvas => canvas.Toy(Teams.Heart(0, 0, 15), Coral, 3.5f, 1)) { Scale = LargeScale };
        yield return new(Folder + "cross", canvas => Lined(canvas, Coral, 6, Line(-10, -10, 10, 10), Line(-10, 10, 10, -10)));
        yield return new(Folder + "pause", canvas => Lined(canvas, Blue, 6, Line(-6, -9, -6, 9), Line(6, -9, 6, 9)));
        yield return new(Folder + "log_tide", canvas => Lined(canvas, Grape, 3.4f, Ripple(-4), Ripple(5))) { Scale = LargeScale };
        yield return new(Folder + "eye", canvas =>
        {
            canvas.Fill(Oval(0, 0, 12, 7.5f), White);
            canvas.Fill(Circle(0, 0, 4.6f), Ink);
        });
        yield return new(Folder + "right_click", canvas =>
        {
            var (mouse, right) = (Rect(-12, -17, 24, 34, 12), Rect(0, -17, 12, 15, 0));
            canvas.Stroke(mouse, Night, 6);
            canvas.Fill(mouse, White);
            using (canvas.Inside(mouse))
                canvas.Fill(right, Coral.Dark);
            canvas.Stroke(Line(-12, -2, 12, -2), Night, 2.4f);
            canvas.Stroke(Line(0, -17, 0, -2), Night, 2.4f);
        })
        { Frame = new(-20, -20, 20, 20) };
        yield return Round("grow", Line(-6, 0, 6, 0), Line(0, -6, 0, 6));
        yield return Round("shrink", Line(-6, 0, 6, 0));
        yield return new(Folder + "circle", canvas => canvas.Stroke(Circle(0, 0, 149), White, 1.4f)) { Frame = new(-150, -150, 150, 150) };
        yield return new(Folder + "log_own", canvas => canvas.Stroke(Rect(1.5f, 1.5f, 29, 27, 12), Sun, 3))
        { Frame = new(0, 0, 32, 30), Border = new(14, 14, 14, 14) };
    }

    static IEnumerable<Sprite> Gauges()
    {
        yield return new(Folder + "slot", canvas =>
        {
            canvas.Fill(Circle(0, 0, 12), Night);
            canvas.Fill(Circle(0, 0, 9.5f), Rgb(0xDAD8F5));
        });
        yield return new(Folder + "track", canvas =>
        {
            canvas.Fill(Rect(0, 0, 16, 11, 5.5f), Night);
            canvas.Fill(Rect(2, 2, 12, 7, 3.5f), White);
        })
        { Frame = new(0, 0, 16, 11), Border = new(6, 5, 6, 5) };
        yield return new(Folder + "track_fill", canvas => canvas.Fill(Rect(0, 0, 84, 6, 3), White)) { Frame = new(0, 0, 84, 6) };
        yield return new(Folder + "lamp", canvas => canvas.Fill(Rect(.5f, 0, 10, 16, 4), Rgb(0xC9CBE6))) { Frame = new(0, 0, 11, 16) };
        yield return Lamp("lamp_lit", Blue);
        yield return Lamp("lamp_full", Sun);
    }

    static Sprite Lamp(string name, Tone tone) => new(Folder + name, canvas =>
    {
        canvas.Fill(Rect(0, 0, 11, 16, 4.5f), tone.Dark);
        canvas.Fill(Rect(1.4f, 1.4f, 8.2f, 12.4f, 3.2f), Down(0, 14, tone.Light, tone));
    })
    { Frame = new(0, 0, 11, 16) };

    static IEnumerable<Sprite> Medals()
    {
        yield return Medal("medal_gold", Sun, _ => { });
        yield return Medal("medal_silver", Silver, _ => { });
        yield return Medal("medal_bronze", Fur, _ => { });
        yield return Medal("honor/101", Coral, canvas => Splashes(canvas, 2));
        yield return Medal("honor/201", Fur, canvas => Splashes(canvas, 3));
        yield return Medal("honor/202", Silver, canvas => Splashes(canvas, 4));
        yield return Medal("honor/203", Sun, canvas => Splashes(canvas, 5));
        yield return Medal("honor/301", Leaf, canvas => canvas.Toy(Teams.Heart(0, 0, 26), Coral, 4, 1));
        yield return Medal("honor/401", Blue, canvas => canvas.Toy(PuffyStar(0, 0, 32, 17), Sun, 4, 1));
        yield return Medal("honor/501", Pink, canvas => canvas.Toy(Teams.Heart(0, 0, 26), Foam, 4, 1));
        yield return Medal("honor/102", Sun, canvas => canvas.Toy(Svg("M0,-30 L26,-20 C28,8 16,24 0,32 C-16,24 -28,8 -26,-20 Z"), Blue, 4, 1));
        yield return Medal("honor/204", Grape, canvas => Splashes(canvas, 8));
        yield return Medal("honor/302", Silver, canvas => canvas.Toy(Teams.Heart(0, 0, 20), Coral, 4, 1));
        yield return Medal("honor/402", Leaf, canvas =>
        {
            canvas.Toy(Circle(0, 0, 28), Blue, 4, 1);
            canvas.Stroke(Svg("M-17,-4 Q-15,-15 -4,-17"), White, 5);
        });
        yield return Medal("honor/502", Coral, canvas => canvas.Toy(Polygon(0, -32, 28, 0, 12, 0, 12, 27, -12, 27, -12, 0, -28, 0), Foam, 4, 1));
    }

    /// <summary>The pictures of items that raise one of the player's values, or hold it for a while.</summary>
    static IEnumerable<Sprite> StatIcons() => Items.Sprites("")
        .Where(item => item.Path[1..] is "bubble" or "power" or "speed" or "superman" or "ultra_bubble" or "red_devil")
        .Select(item => item with { Path = $"ui/jovscenes/ingame/image/slice/ingame_icon_{item.Path[1..]}" });

    static SKPath Ripple(float y) => Svg($"M-9 {y} q3 -5 6 0 t6 0 t6 0");

    static void Lined(SKCanvas canvas, Tone tone, float width, params SKPath[] lines)
    {
        foreach (var line in lines)
            canvas.Stroke(line, tone.Line, width + 4);
        foreach (var line in lines)
            canvas.Stroke(line, tone.Light, width);
    }

    static Sprite Round(string name, params SKPath[] lines) => new(Folder + name, canvas =>
    {
        canvas.Toy(Circle(0, 0, 13), Foam, 2.5f, 1);
        foreach (var line in lines)
            canvas.Stroke(line, Ink, 3.4f);
    });

    static Sprite Medal(string name, Tone metal, Action<SKCanvas> emblem) => new(Folder + name, canvas =>
    {
        var ribbon = Polygon(8, 30, 34, 20, 50, 72, 33, 66, 24, 82);
        canvas.Toy(ribbon, Coral, 4, 1);
        canvas.Toy(ribbon.Mirrored(), Coral, 4, 1);
        canvas.Toy(Star(0, 0, 60, 52, 14, rounding: 5), metal, 4, 1.5f);
        canvas.Fill(Circle(0, 0, 43), Down(-43, 43, metal.Light, metal));
        canvas.Stroke(Circle(0, 0, 43), metal.Dark, 3);
        emblem(canvas);
    })
    { Frame = new(-75, -65, 75, 85) };

    static void Splashes(SKCanvas canvas, int count)
    {
        for (var i = 0; i < count; i++)
        {
            var (sin, cos) = SinCos(360f * i / count + (count == 2 ? 90 : 0));
            canvas.Toy(Teams.Drop(21 * sin, -21 * cos, 21 - 1.7f * count), Blue, 3, .6f);
        }
    }
}
