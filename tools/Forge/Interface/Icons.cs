using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Interface;

enum Icon
{
    Shop, Skills, Pets, Friends, Club,
    Coin, Gem, Shell,
    Mail, Clock, People, Lock, Sound, Screen, Gamepad, Globe, Gear, Gift, Hat, Ring, Bubble,
    Menu, Plus, Close, Down, Up, Swap, Play, Keyboard, Erase, Brush,
}

/// <summary>Icons in a box of 56 to 64 units around 0, 0. Places and things are small toys, and actions are thick lines.</summary>
static class Icons
{
    public static void DrawIcon(this SKCanvas canvas, Icon icon, float x, float y, float scale, bool disabled = false, float outline = 2.2f)
    {
        Action<SKCanvas, float> draw = icon switch
        {
            Icon.Shop => DrawShop,
            Icon.Skills => DrawSkills,
            Icon.Pets => DrawPets,
            Icon.Friends => DrawFriends,
            Icon.Club => DrawClub,
            Icon.Mail => DrawMail,
            Icon.Coin => DrawCoin,
            Icon.Gem => DrawGem,
            Icon.Shell => DrawShell,
            Icon.Clock => DrawClock,
            Icon.People => DrawPeople,
            Icon.Lock => DrawLock,
            Icon.Sound => DrawSound,
            Icon.Screen => DrawScreen,
            Icon.Gamepad => DrawGamepad,
            Icon.Globe => DrawGlobe,
            Icon.Gear => DrawGear,
            Icon.Gift => DrawGift,
            Icon.Hat => (_, line) => Goods.Draw(canvas, Good.Hat, 0, 1.24f, .62f, 2.6f * .62f),
            Icon.Ring => (_, line) => Props.LyingRing(canvas, 0, 2, .235f, Salmon, line, striped: true),
            Icon.Bubble => (_, line) => Props.Bubble(canvas, 0, 0, 25, Blue, line),
            Icon.Menu => (_, _) => DrawLines(8, "M-18,-15 L18,-15", "M-18,0 L18,0", "M-18,15 L18,15"),
            Icon.Plus => (_, _) => DrawLines(10, "M-13,0 L13,0", "M0,-13 L0,13"),
            Icon.Down => (_, _) => DrawLines(9, "M-14,-7 L0,8 L14,-7"),
            Icon.Up => (_, _) => DrawLines(9, "M-14,7 L0,-8 L14,7"),
            Icon.Swap => (_, _) => DrawLines(7, "M-20,-9 L18,-9 M9,-19 L19,-9 L9,1 M20,11 L-18,11 M-9,1 L-19,11 L-9,21"),
            Icon.Keyboard => (_, _) => DrawLines(
                5, "M-26,-17 L26,-17 L26,17 L-26,17 Z", "M-16,-7 L-15,-7 M-6,-7 L-5,-7 M5,-7 L6,-7 M15,-7 L16,-7", "M-10,7 L10,7"),
            Icon.Erase => (_, _) => DrawLines(6, "M-8,-16 L24,-16 L24,16 L-8,16 L-24,0 Z", "M1,-6 L13,6 M13,-6 L1,6"),
            Icon.Brush => DrawBrush,
            Icon.Close => DrawClose,
            Icon.Play => DrawPlay,
            _ => throw new ArgumentOutOfRangeException(nameof(icon)),
        };
        void DrawLines(float width, params string[] lines)
        {
            foreach (var line in lines) canvas.Stroke(Svg(line), Ink, width);
        }

        using (canvas.At(x, y, scale))
        using (disabled ? canvas.Faded(.42f) : null)
            draw(canvas, Math.Clamp(outline / scale, 2.4f, 4.6f)); // small icons need relatively thicker lines
    }

    // ---- places

    static void DrawShop(SKCanvas canvas, float outline)
    {
        canvas.Toy(Rect(-22, -8, 44, 34, 6), Sand, outline, 4);
        canvas.Toy(Rect(-14, 2, 13, 24, 4), Wood, outline * .7f, 2);
        canvas.Toy(Rect(4, 3, 13, 12, 4), Blue, outline * .7f, 2);

        var awning = Svg("M-20,-27 L20,-27 C24,-27 25,-25 26,-22 L31,-6 C31,4 21,4 20.7,-3 C20,4 10.5,4 10.3,-3 C10,4 .3,4 0,-3 "
            + "C-.3,4 -10,4 -10.3,-3 C-10.5,4 -20,4 -20.7,-3 C-21,4 -31,4 -31,-6 L-26,-22 C-25,-25 -24,-27 -20,-27 Z");
        canvas.Toy(awning, new(White, Rgb(0xFFFDFB), Rgb(0xD8CBEF)), outline, 3, Coral.Line);
        using (canvas.Inside(awning))
            foreach (var stripe in new[]
                { "M-13,-30 L-20.7,5 L-10.3,5 L-6,-30 Z", "M2,-30 L0,5 L10.3,5 L8,-30 Z", "M16,-30 L20.7,5 L36,5 L26,-30 Z" })
                canvas.Fill(Svg(stripe), Down(-28, 4, Coral.Light, Coral.Base, Coral.Dark));
        canvas.Rim(awning, 0, -4, 2, Shade.Alpha(.22f));
        canvas.Gloss(-15, -21, 4, .9f);
    }

    static void DrawSkills(SKCanvas canvas, float outline)
    {
        Props.Bubble(canvas, 0, 0, 27, Blue, outline);
        canvas.Toy(Svg("M5,-21 L-13,3 L-2,4 L-6,21 L13,-4 L2,-5 Z").Puffed(4), Sun, outline * .9f, 3);
        canvas.Gloss(-14, -15, 5, .95f);
    }

    static void DrawPets(SKCanvas canvas, float outline)
    {
        canvas.Toy(Svg("M-5,-22 C-10,-32 -2,-35 1,-29 C4,-36 12,-32 6,-22 Z"), Sun, outline, 2);
        canvas.Toy(Oval(0, 2, 27, 25), Sun, outline, 6);
        foreach (int side in new[] { -1, 1 })
        {
            canvas.Fill(Oval(side * 19, 9, 6, 4), Salmon.Base.Alpha(.8f), 1.5f);
            canvas.Fill(Oval(side * 12, 0, 5, 7), Props.EyeColor);
            canvas.Fill(Circle(side * 12 - 1.5f, -3, 2.2f), White);
        }
        canvas.Toy(Svg("M-7,6 C-4,2 4,2 7,6 C6,12 2,14 0,14 C-2,14 -6,12 -7,6 Z"), Tangerine, outline * .7f, 2);
        canvas.Gloss(-12, -14, 5, .9f);
    }

    static void DrawFriends(SKCanvas canvas, float outline)
    {
        DrawFriend(canvas, 12, -6, .82f, Pink, outline);
        DrawFriend(canvas, -8, 6, 1, Teal, outline);
    }

    static void DrawFriend(SKCanvas canvas, float x, float y, float scale, Tone tone, float outline)
    {
        using var place = canvas.At(x, y, scale);
        outline /= scale;
        foreach (int side in new[] { -1, 1 })
            canvas.Toy(Circle(side * 13, -14, 7.5f), tone, outline, 2);
        canvas.Toy(Oval(0, 0, 21, 19), tone, outline, 4);
        canvas.Fill(Oval(0, 7, 12, 8), Cream);
        foreach (int side in new[] { -1, 1 })
        {
            canvas.Fill(Oval(side * 8, 0, 3.2f, 4.8f), Props.EyeColor);
            canvas.Fill(Circle(side * 8 - 1, -1.8f, 1.4f), White);
        }
        canvas.Fill(Oval(0, 4, 2.6f, 1.8f), Props.EyeColor);
        canvas.Gloss(-9, -11, 3.4f, .8f);
    }

    static void DrawClub(SKCanvas canvas, float outline)
    {
        var shield = Svg("M0,-30 C9,-24 18,-23 25,-23 C28,-2 22,18 0,30 C-22,18 -28,-2 -25,-23 C-18,-23 -9,-24 0,-30 Z");
        canvas.Toy(shield, Grape, outline, 5);
        using (canvas.Inside(shield))
        {
            canvas.Fill(Wave(-40, 9, 80, 6, 26, 40), Blue.Light);
            canvas.Fill(Wave(-34, 16, 80, 5, 26, 40), Blue);
        }
        canvas.Rim(shield, -3, -4, 3, Shade.Alpha(.35f));
        canvas.Toy(PuffyStar(0, -6, 14, 8), Sun, outline * .8f, 2);
        canvas.Gloss(-16, -17, 4, .9f);
    }

    // ---- money

    static void DrawCoin(SKCanvas canvas, float outline)
    {
        canvas.Toy(Circle(0, 0, 26), Sun, outline, 5);
        canvas.Stroke(Circle(0, 0, 18), Sun.Dark, 3.6f);
        canvas.Fill(Svg("M0,-13 C5,-5 9,0 9,5 C9,10 5,13 0,13 C-5,13 -9,10 -9,5 C-9,0 -5,-5 0,-13 Z"), Mix(Sun.Dark, Tangerine.Dark, .35f));
        canvas.Gloss(-12, -14, 5, .95f);
    }

    static void DrawGem(SKCanvas canvas, float outline)
    {
        var gem = Svg("M-16,-23 L16,-23 C18,-23 20,-22 21,-20 L28,-7 C29,-5 29,-3 27,-1 L4,25 C2,27 -2,27 -4,25 L-27,-1 "
            + "C-29,-3 -29,-5 -28,-7 L-21,-20 C-20,-22 -18,-23 -16,-23 Z");
        canvas.Toy(gem, Grape, outline, 4);
        using (canvas.Inside(gem))
        {
            canvas.Fill(Polygon(-12, -5, 0, -25, 12, -5), Rgb(0xD8C9FF, .85f));
            canvas.Fill(Polygon(-12, -5, 12, -5, 0, 26), Rgb(0xB79CFF, .9f));
            canvas.Fill(Polygon(12, -5, 32, -6, 0, 28), Rgb(0x6A4BD8, .5f));
        }
        canvas.Gloss(-14, -14, 5, .95f);
    }

    static void DrawShell(SKCanvas canvas, float outline)
    {
        canvas.Toy(Svg("M0,25 C-8,25 -12,22 -12,18 C-24,12 -30,0 -26,-10 C-24,-16 -18,-18 -16,-16 C-14,-24 -6,-27 0,-24 "
            + "C6,-27 14,-24 16,-16 C18,-18 24,-16 26,-10 C30,0 24,12 12,18 C12,22 8,25 0,25 Z"), Pink, outline, 5);
        canvas.Stroke(Svg("M0,16 L0,-15 M-5,16 Q-12,4 -13,-8 M5,16 Q12,4 13,-8"), Pink.Dark, 3.2f);
        canvas.Gloss(-14, -7, 4.5f, .9f);
    }

    // ---- things

    static void DrawMail(SKCanvas canvas, float outline)
    {
        var letter = Rect(-27, -20, 54, 40, 9);
        canvas.Toy(letter, Paper, outline, 4, Tangerine.Line);
        using (canvas.Inside(letter))
        {
            canvas.Fill(Svg("M-30,-24 L30,-24 L4,4 Q0,7 -4,4 Z"), Rgb(0xFFE2AE));
            canvas.Stroke(Svg("M-29,-20 L-4,4 Q0,7 4,4 L29,-20"), Tangerine.Line, outline * .8f);
        }
        canvas.Toy(Circle(0, 3, 8), Coral, outline * .7f, 2);
    }

    static void DrawClock(SKCanvas canvas, float outline)
    {
        canvas.Toy(Circle(0, 0, 25), Foam, outline, 4, Blue.Line);
        canvas.Stroke(Svg("M0,-13 L0,1 L9,7"), Ink, 5);
    }

    static void DrawPeople(SKCanvas canvas, float outline)
    {
        foreach (var (x, tone) in new[] { (12, Coral), (-11, Blue) })
        {
            canvas.Toy(Svg($"M{x - 15},23 C{x - 15},4 {x + 15},4 {x + 15},23 C{x + 15},27 {x - 15},27 {x - 15},23 Z"), tone, outline, 3);
            canvas.Toy(Circle(x, -9, 12), tone, outline, 3);
        }
    }

    static void DrawLock(SKCanvas canvas, float outline)
    {
        canvas.Stroke(Svg("M-11,-2 L-11,-12 C-11,-26 11,-26 11,-12 L11,-2"), Ink, 8);
        canvas.Toy(Rect(-19, -4, 38, 29, 8), Sun, outline, 3);
    }

    static void DrawSound(SKCanvas canvas, float outline)
    {
        canvas.Toy(Svg("M-24,-9 L-13,-9 L2,-22 C5,-24 8,-23 8,-19 L8,19 C8,23 5,24 2,22 L-13,9 L-24,9 C-27,9 -28,7 -28,5 L-28,-5 "
            + "C-28,-7 -27,-9 -24,-9 Z"), Tangerine, outline, 4);
        canvas.Stroke(Svg("M16,-9 Q22,0 16,9 M23,-16 Q34,0 23,16"), Ink, 5.5f);
    }

    static void DrawScreen(SKCanvas canvas, float outline)
    {
        canvas.Toy(Rect(-8, 12, 16, 12, 3), Wood, outline, 2);
        canvas.Toy(Rect(-27, -22, 54, 37, 9), Grape, outline, 4);
        canvas.Fill(Rect(-20, -15, 40, 23, 5), Down(-16, 9, Rgb(0xDFF6FF), Blue.Light));
    }

    static void DrawGamepad(SKCanvas canvas, float outline)
    {
        canvas.Toy(Svg("M-15,-15 L15,-15 C26,-15 30,4 29,13 C28,21 19,21 15,14 L10,8 L-10,8 L-15,14 C-19,21 -28,21 -29,13 "
            + "C-30,4 -26,-15 -15,-15 Z"), Teal, outline, 4);
        canvas.Stroke(Svg("M-18,-4 L-8,-4 M-13,-9 L-13,1"), Ink, 4.5f);
        canvas.Fill(Circle(10, -1, 4), Sun);
        canvas.Fill(Circle(17, -7, 4), Coral);
    }

    static void DrawGlobe(SKCanvas canvas, float outline)
    {
        Props.Bubble(canvas, 0, 0, 25, Blue, outline);
        using (canvas.Inside(Circle(0, 0, 25)))
            foreach (var land in new[]
            {
                "M-26,-8 C-18,-20 -4,-18 -2,-10 C0,-2 -12,0 -12,8 C-14,14 -24,8 -26,2 Z",
                "M4,4 C12,-2 22,2 24,8 C20,20 10,24 6,18 C2,14 0,8 4,4 Z",
            })
            {
                canvas.Fill(Svg(land), Leaf);
                canvas.Stroke(Svg(land), Leaf.Line, 2);
            }
        canvas.Gloss(-9, -15, 5, .95f);
    }

    static void DrawGear(SKCanvas canvas, float outline)
    {
        var gear = Circle(0, 0, 20);
        for (int tooth = 0; tooth < 8; tooth++) gear = gear.With(Rect(-6, -28, 12, 16, 5).Turned(tooth * 45, 0, 0));
        canvas.Toy(gear.Without(Circle(0, 0, 8)), Tangerine, outline, 4);
    }

    static void DrawGift(SKCanvas canvas, float outline)
    {
        canvas.Toy(Rect(-23, -6, 46, 31, 6), Pink, outline, 4);
        canvas.Toy(Rect(-27, -15, 54, 14, 5), Pink, outline, 3);
        canvas.Fill(SKRect.Create(-5, -15, 10, 40), Sun);
        canvas.Toy(Svg("M0,-15 C-8,-32 -24,-28 -18,-18 C-14,-14 -6,-14 0,-15 C6,-14 14,-14 18,-18 C24,-28 8,-32 0,-15 Z"), Sun, outline, 2);
    }

    // ---- actions

    static void DrawClose(SKCanvas canvas, float outline)
    {
        SKPath falling = Line(-12, -12, 12, 12), rising = Line(12, -12, -12, 12);
        canvas.Stroke(falling, Coral.Line, 17);
        canvas.Stroke(rising, Coral.Line, 17);
        canvas.Stroke(falling, White, 9);
        canvas.Stroke(rising, White, 9);
    }

    static void DrawBrush(SKCanvas canvas, float outline)
    {
        canvas.Toy(Svg("M22,-28 C27,-29 30,-25 28,-20 L9,5 L-1,-4 Z"), Wood, outline, 3);
        canvas.Toy(Svg("M-2,-5 L10,6 L4,12 L-8,1 Z"), Foam, outline, 2);
        canvas.Toy(Svg("M-9,0 C2,2 7,9 4,15 C-1,26 -14,26 -27,24 C-19,20 -22,5 -9,0 Z"), Coral, outline, 3);
    }

    static void DrawPlay(SKCanvas canvas, float outline)
    {
        var triangle = Polygon(-13, -18, 17, 0, -13, 18);
        canvas.Stroke(triangle, Sun.Line, 20);
        canvas.Stroke(triangle, White, 11);
        canvas.Fill(triangle, White);
    }
}
